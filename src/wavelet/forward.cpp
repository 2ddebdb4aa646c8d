// A signal taken apart: each band filters it and keeps every second result.
#include "blocks/slide.h"
#include "wavelet/state.h"

namespace {

using namespace zeq;

// The oldest sample meets the first tap.
void placeTaps(float* place, const float* taps, int tapsLen) { std::reverse_copy(taps, taps + tapsLen, place); }

// dst[i] = sum of taps[t] * src[2 i + t]. One load of four samples meets two taps for two neighbouring outputs:
// their windows lie two samples apart. The two sums of an output are added at the end.
void decimate(float* dst, int count, const float* taps, int tapsLen, const float* src) {
    inSteps<3, 4>(count, [=]<int registers, bool single>(int i) __attribute__((always_inline)) {
        // One vector of sums serves two outputs, so a register of four results needs two: three
        // registers make 12 outputs from six sums. A single output uses the lower half of one.
        constexpr int pairs = single ? 1 : 2 * registers;
        const float *tap = taps, *x = src + 2 * i;
        Vec<float> sum[pairs] = {};
        for (int rest = tapsLen; rest >= 2; rest -= 2, tap += 2, x += 2) {
            __asm__("" : "+r"(x));      // or the compiler keeps what later taps meet too, and spills the sums
            // The two taps are copied as the bits of one double: the vector holds {tap[0], tap[1],
            // tap[0], tap[1]}, and nothing is converted.
            Vec<float> both = (Vec<float>)_mm_set1_pd(get((const double*)tap));
#pragma GCC unroll 8
            for (int p = 0; p < pairs; p++) sum[p] += both * (single ? loadGroup<2>(x) : load(x + 4 * p));
        }
        // With 5 taps the loop ends at rest = 1, and tap stands on the fifth. A single output
        // reads no sample past its window.
        if (tapsLen % 2) {
            auto apart = [](float a, float b) __attribute__((always_inline)) { return (Vec<float>){a, 0, b, 0}; };
            Vec<float> last = apart(*tap, *tap);
#pragma GCC unroll 8
            for (int p = 0; p < pairs; p++) sum[p] += last * apart(get(x + 4 * p), single ? 0 : get(x + 4 * p + 2));
        }
        if constexpr (single) put(dst + i, sum[0][0] + sum[0][1]);
        else
#pragma GCC unroll 8
            for (int r = 0; r < registers; r++)
                store(dst + i + 4 * r, (Vec<float>)_mm_hadd_ps(sum[2 * r], sum[2 * r + 1]));
    });
}

void filter(WTBand& band, const float* src, float* dst, int count) {
    const int tapsLen = band.tapsLen, before = tapsLen - 1 + band.offset;   // where the first window begins
    // Window i begins at src[2 i - before]. With 4 taps and offset 0, before is 3: outputs 0 and 1
    // begin in the past, and output 2 is the first that lies whole in src, from src[1]. A shorter
    // call ends at the seam.
    const int atSeam = std::min(count, (before + 1) / 2);
    band.join(src, 2 * count, tapsLen);
    for (int i = 0; i < atSeam; i++) put(dst + i, (float)WTExactSum(band.taps(), tapsLen, band.seam() + 2 * i));
    if (atSeam < count) decimate(dst + atSeam, count - atSeam, band.taps(), tapsLen, src + 2 * atSeam - before);
    // Must come last, as it overwrites the samples that the sums at the seam read.
    band.keep(src, 2 * count);
}

template <class T, class Convert>
ZeqStatus transform(const T* pSrc, float* pDstLow, float* pDstHigh, int dstLen, void* pState, Convert convert) {
    ZEQ_REQUIRE(notNull(pState, pSrc, pDstLow, pDstHigh), ZEQ_ERR_NULL);
    ZEQ_REQUIRE((isWTState<WTForward, T>(pState)), ZEQ_ERR_SPEC);
    ZEQ_REQUIRE(isWTLength<T>(dstLen), ZEQ_ERR_LENGTH);
    WTHeader& state = *(WTHeader*)pState;
    // Integers go in rounds of 512 outputs, from the 1024 samples that the buffer holds, floats in
    // a single round: 1300 outputs take 512, 512 and 276. Each round hands its history to the next
    // as calls do.
    const int atOnce = state.bufferLen ? state.bufferLen / 2 : dstLen;
    for (int i = 0; i < dstLen; i += atOnce) {
        int count = std::min(atOnce, dstLen - i);
        const float* src = convert(pSrc + 2 * i, state.converted(), 2 * count);
        filter(state.band(state.low), src, pDstLow + i, count);
        filter(state.band(state.high), src, pDstHigh + i, count);
    }
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsWTFwdGetSize(int dataType, int lenLow, int offsLow, int lenHigh, int offsHigh, int* pSize) {
    return WTGetSize<WTForward>(dataType, lenLow, offsLow, lenHigh, offsHigh, pSize);
}

#define FORWARD(code, T, ...)                                                                                    \
    ZEQ_WAVELET_STATE(Fwd, WTForward, code, T)                                                                   \
    ZeqStatus zeqsWTFwd_##code(const T* pSrc, Zeq32f* pDstLow, Zeq32f* pDstHigh, int dstLen, WTFwdState* pState) { \
        return transform(pSrc, pDstLow, pDstHigh, dstLen, pState,                                                \
                         [](const T* src, float* converted, int len) -> const float* { __VA_ARGS__; });           \
    }

// Floats are filtered where they lie. Their state has no buffer: converted points at its header
// and must stay unused.
FORWARD(32f, Zeq32f, (void)converted, (void)len; return src)
FORWARD(8u32f, Zeq8u, zeqsConvert_8u32f(src, converted, len); return converted)
FORWARD(16s32f, Zeq16s, zeqsConvert_16s32f(src, converted, len); return converted)
FORWARD(16u32f, Zeq16u, zeqsConvert_16u32f(src, converted, len); return converted)
