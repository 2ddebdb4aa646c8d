// Long sums of products through the fast Fourier transform: what slide() is for short ones.
//
// A signal goes through in overlapping blocks, each of which is transformed, multiplied by the spectrum of the
// taps and transformed back. The taps are placed so that the valid results stand at a block's beginning: whole
// blocks are read from the signal and written to the destination without a copy on the way.
//
// Where a filter keeps its spectrum, it has the transform's spec in its own block. A function that needs the
// transform for one call only sets it up in its work area, see FFTArea.
#pragma once

#include <limits.h>
#include <string.h>

#include <algorithm>

#include "blocks/check.h"
#include "blocks/layout.h"
#include "blocks/slide.h"
#include "transform/exports.h"

namespace zeq {

// ---- Taps as a spectrum ------------------------------------------------------------------------

template <class T> struct LongTaps {
    const FFTSpec* fft;
    T* spectrum;                    // fftLen elements
    int fftLen, tapsLen;            // a block gives fftLen - tapsLen + 1 results

    // Computes the spectrum, which holds the factor of the way back too. The order is that of slide(); complex
    // taps may count as their conjugates.
    void set(const T* taps, Order order, void* work, bool conjugate = false) {
        memset((void*)spectrum, 0, fftLen * sizeof(T));
        const Part<T> scale = Part<T>(1) / fftLen;
        for (int t = 0; t < tapsLen; t++) {
            T tap = get(taps + (order == Order::forwards ? t : tapsLen - 1 - t));
            T& place = spectrum[-t & (fftLen - 1)];
            if constexpr (isComplex<T>) place = {tap.re * scale, (conjugate ? -tap.im : tap.im) * scale};
            else place = tap * scale;
        }
        FFTOf<T>::forwards(spectrum, spectrum, fft, (Zeq8u*)work);
    }

    // dst[i] = sum of taps[t] * x[first + i + t], where x is a signal of srcLen elements with zeros before and
    // behind it. The destination lies apart from it; `block` has room for fftLen elements.
    void slide(T* dst, int count, const T* src, int srcLen, int first, T* block, void* work) const {
        // Where a block holds the whole signal and zeros enough, they are what its end meets.
        const bool whole = first <= 1 - tapsLen && srcLen - first <= fftLen;
        const int step = whole ? fftLen : fftLen - tapsLen + 1;
        for (int i = 0; i < count; i += step) {
            const T* window = read(src, srcLen, first + i, block);
            const bool fits = count - i >= fftLen;      // with what the next block writes over
            FFTOf<T>::forwards(window, block, fft, (Zeq8u*)work);
            FFTOf<T>::multiply(spectrum, block, fftLen);
            FFTOf<T>::inverse(block, fits ? dst + i : block, fft, (Zeq8u*)work);
            if (!fits) memcpy((void*)(dst + i), block, std::min(count - i, step) * sizeof(T));
        }
    }

private:
    // The elements from place `at` on, where they lie, or in the block between zeros.
    const T* read(const T* src, int srcLen, int at, T* block) const {
        if (at >= 0 && at <= srcLen - fftLen) return src + at;
        const int begin = std::clamp(-at, 0, fftLen), end = std::clamp(srcLen - at, begin, fftLen);
        memset((void*)block, 0, begin * sizeof(T));
        memcpy((void*)(block + begin), src + at + begin, (end - begin) * sizeof(T));
        memset((void*)(block + end), 0, (fftLen - end) * sizeof(T));
        return block;
    }
};

// ---- A transform for one call ------------------------------------------------------------------

// What a work area holds, from its first boundary on: the spec, the buffers of Init and of the transforms, and
// an array for the caller.
template <class T> struct FFTArea {
    FFTSpec* fft = nullptr;
    Zeq8u* work = nullptr;
    T* array = nullptr;

    // The size of such an area. It is 0 where the transform or the area would be too large.
    static ZeqStatus getSize(int order, Zeq64u arrayLen, int* pSize) {
        int spec, init, work;
        *pSize = 0;
        if (ZeqStatus status = FFTOf<T>::getSize(order, &spec, &init, &work)) return status;
        Zeq64u size = up64(spec) + up64(init) + up64(work) + up64(arrayLen * sizeof(T)) + 64;
        ZEQ_REQUIRE(size <= INT_MAX, ZEQ_ERR_FFT_ORDER);
        *pSize = size;
        return ZEQ_OK;
    }

    ZeqStatus init(int order, Zeq64u arrayLen, void* pBuffer) {
        int spec, init, work, size;
        if (ZeqStatus status = getSize(order, arrayLen, &size)) return status;
        FFTOf<T>::getSize(order, &spec, &init, &work);
        Zeq8u* area = atBoundary<Zeq8u>(pBuffer);
        Zeq8u* initBuffer = area + up64(spec);
        this->work = initBuffer + up64(init);
        array = (T*)(this->work + up64(work));
        return FFTOf<T>::init(&fft, order, area, initBuffer);
    }
};

}  // namespace zeq
