// A signal put together again: zeros go between the samples of each band, its filter makes them a signal, and the
// sum of both is the result. As the zeros need no multiplication, every second result meets the taps of even
// index, and the others those of odd index.
#include "blocks/parts.h"
#include "blocks/slide.h"
#include "wavelet/state.h"

namespace {

using namespace zeq;

// The taps of even index, then those of odd index: the last ones first, as the oldest sample meets them.
void placeTaps(float* place, const float* taps, int tapsLen) {
    for (int parity = 0; parity < 2; parity++)
        for (int k = (tapsLen + 1 - parity) / 2 - 1; k >= 0; k--) *place++ = taps[2 * k + parity];
}

// Results 2 i or 2 i + 1 of a band.
struct Phase {
    const float* taps;
    int tapsLen, start;             // where in a window the oldest sample lies

    float exactSum(const float* window) const { return WTExactSum(taps, tapsLen, window + start); }
    template <int registers, bool single> ZEQ_INLINE void add(Vec<float>* result, const float* window) const {
        slideStep<Order::forwards, registers, single>(result, taps, tapsLen, window + start);
    }
};

// A band on its way through a call. The two phases of a pair of results share a window.
struct Side {
    WTBand& band;
    const float* src;
    Phase phase[2];

    Side(WTBand& band, const float* src, int count) : band(band), src(src) {
        const int even = (band.tapsLen + 1) / 2, odd = band.tapsLen / 2, windowLen = band.kept + 1 - band.offset / 2;
        phase[0] = {band.taps(), even, windowLen - even};
        phase[1] = {band.taps() + even, odd, windowLen - odd};
        if (band.offset % 2) std::swap(phase[0], phase[1]), phase[0].start--;
        band.join(src, count, windowLen);
    }
    const float* window(int i) const { return i < band.kept ? band.seam() + i : src + i - band.kept; }
};

void combine(const WTHeader& state, const float* srcLow, const float* srcHigh, float* dst, int count) {
    Side low(state.band(state.low), srcLow, count), high(state.band(state.high), srcHigh, count);

    // Windows that begin before the call are summed in double precision.
    const int atSeam = std::min(count, std::max(low.band.kept, high.band.kept));
    for (int i = 0; i < atSeam; i++)
        for (int p = 0; p < 2; p++)
            put(dst + 2 * i + p, low.phase[p].exactSum(low.window(i)) + high.phase[p].exactSum(high.window(i)));

    dst += 2 * atSeam;
    const float *lowWindow = low.window(atSeam), *highWindow = high.window(atSeam);
    inSteps<slideRegisters<float>, 4>(count - atSeam, [&]<int registers, bool single>(int i)
                                          __attribute__((always_inline)) {
        Vec<float> result[2][registers] = {};
#pragma GCC unroll 2
        for (int p = 0; p < 2; p++) {
            low.phase[p].add<registers, single>(result[p], lowWindow + i);
            high.phase[p].add<registers, single>(result[p], highWindow + i);
        }
#pragma GCC unroll 8
        for (int r = 0; r < registers; r++) {
            auto pairs = join(result[0][r], result[1][r]);
            if (single) storeGroup<2>(dst + 2 * i, pairs.part[0]);
            else storeGroup<8>(dst + 2 * i + 8 * r, Group<float, 8>{pairs.part[0], pairs.part[1]});
        }
    });
    low.band.keep(srcLow, count);
    high.band.keep(srcHigh, count);
}

template <class T, class Convert>
ZeqStatus transform(const float* pSrcLow, const float* pSrcHigh, int srcLen, T* pDst, void* pState, Convert convert) {
    ZEQ_REQUIRE(notNull(pState, pSrcLow, pSrcHigh, pDst), ZEQ_ERR_NULL);
    ZEQ_REQUIRE((isWTState<WTInverse, T>(pState)), ZEQ_ERR_SPEC);
    ZEQ_REQUIRE(isWTLength<T>(srcLen), ZEQ_ERR_LENGTH);
    const WTHeader& state = *(const WTHeader*)pState;
    const int atOnce = state.bufferLen ? state.bufferLen / 2 : srcLen;
    for (int i = 0; i < srcLen; i += atOnce) {
        int count = std::min(atOnce, srcLen - i);
        float* dst = state.bufferLen ? state.converted() : (float*)pDst;
        combine(state, pSrcLow + i, pSrcHigh + i, dst, count);
        convert(dst, pDst + 2 * i, 2 * count);
    }
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsWTInvGetSize(ZeqDataType dataType, int lenLow, int offsLow, int lenHigh, int offsHigh, int* pSize) {
    return WTGetSize<WTInverse>(dataType, lenLow, offsLow, lenHigh, offsHigh, pSize);
}

#define INVERSE(code, T, ...)                                                                                     \
    ZEQ_WAVELET_STATE(Inv, WTInverse, code, T)                                                                    \
    ZeqStatus zeqsWTInv_##code(const Zeq32f* pSrcLow, const Zeq32f* pSrcHigh, int srcLen, T* pDst,                \
                               WTInvState* pState) {                                                              \
        return transform(pSrcLow, pSrcHigh, srcLen, pDst, pState, __VA_ARGS__);                                   \
    }
#define ROUNDED(code, T)                                             \
    INVERSE(code, T, [](const float* sum, T* dst, int len) {         \
        zeqsConvert_##code##_Sfs(sum, dst, len, ZEQ_ROUND_NEAR, 0);  \
    })

INVERSE(32f, Zeq32f, [](const float*, float*, int) {})
ROUNDED(32f8u, Zeq8u)
ROUNDED(32f16s, Zeq16s)
ROUNDED(32f16u, Zeq16u)
