// The two ways of convolutions and correlations: as they are defined, or through the FFT.
#pragma once

#include "blocks/check.h"
#include "filter/overlap.h"

namespace zeq {

// The low byte of an algorithm type.
constexpr bool isWay(ZeqAlgType algType) { return (algType & 0xFF) <= ZEQ_ALG_FFT; }
constexpr bool isThroughFFT(ZeqAlgType algType, bool isFaster) {
    return (algType & 0xFF) == ZEQ_ALG_AUTO ? isFaster : (algType & 0xFF) == ZEQ_ALG_FFT;
}

// Taps and a signal that is no shorter, in a work area that holds all that it takes. A signal of three times the
// length goes in blocks, others as a whole.
template <class T> class LongWay {
    LongTaps<T> taps;
    Zeq8u* work;
    int srcLen;

    static int orderOf(Zeq64s srcLen, Zeq64s tapsLen) {
        return srcLen >= 3 * tapsLen ? orderHolding(2 * tapsLen) + 1 : orderHolding(srcLen + tapsLen - 1);
    }

public:
    static ZeqStatus getSize(int srcLen, int tapsLen, int* pSize) {
        const int order = orderOf(srcLen, tapsLen);
        return FFTArea<T>::getSize(order, (Zeq64u)2 << order, pSize);
    }
    ZeqStatus init(int srcLen, int tapsLen, void* pBuffer) {
        const int order = orderOf(srcLen, tapsLen);
        FFTArea<T> area;
        if (ZeqStatus status = area.init(order, (Zeq64u)2 << order, pBuffer)) return status;
        taps = {area.fft, area.array, 1 << order, tapsLen};
        work = area.work, this->srcLen = srcLen;
        return ZEQ_OK;
    }
    template <Order order, TapKind kind = TapKind::plain>
    void slide(T* dst, int count, const T* tapsFrom, const T* src, int first) {
        taps.set(tapsFrom, order, work, kind == TapKind::conjugate);
        taps.slide(dst, count, src, srcLen, first, taps.spectrum + taps.fftLen, work);
    }
};

}  // namespace zeq
