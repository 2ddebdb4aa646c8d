// Filters that adapt: after every sample, the taps move a little towards what would have given the reference.
#include <algorithm>

#include "blocks/check.h"
#include "blocks/fold.h"
#include "blocks/layout.h"
#include "filter/fir/stream.h"

namespace {

using namespace zeq;

// The state, at a 64-byte boundary of the caller's block. Behind it stand the taps, the last one first, and the delay
// line: the last samples, as many as there are taps, oldest first, with room for new ones.
struct LMS {
    int id, tapsLen;
    int room;                       // for new samples
    int index;                      // where the oldest sample stands in the delay line that callers see

    float* taps() { return (float*)(this + 1); }
    float* delay() { return taps() + tapsLen; }
};

// Published: "LMS1", and "LMS" with a zero behind it.
template <class T> constexpr int idOf = std::is_same_v<T, Zeq32f> ? 0x4C4D5331 : 0x4C4D5300;

// Published: 96 bytes with the way to the boundary, the taps, the rest for the delay line.
template <class T> struct LMSSize {
    Zeq64u taps, delay;
    explicit LMSSize(Zeq64u tapsLen) : taps(up16(4 * tapsLen)), delay(up64(32 * tapsLen + 45)) {
        if (sizeof(T) == 2) delay = std::max(delay, 8 * tapsLen + 8192);
    }
    Zeq64u bytes() const { return taps + delay + 96; }
};

// What programs see counts round from `index` on. From this many taps on it moves with the samples.
constexpr int movingIndex = 80;

// Up to three steps in one walk over the taps: they learn from the window before, and meet the next one. Eight sums
// grow side by side.
template <bool learns, bool meets>
ZEQ_INLINE float walk(float* taps, int tapsLen, const float* window, float error) {
    auto step = [=](float* tap, const float* x, Vec<float>& sum) __attribute__((always_inline)) {
        Vec<float> t = load(tap);
        if constexpr (learns) t += load(x) * splat(error), store(tap, t);
        if constexpr (meets) sum += t * load(x + learns);
    };
    Vec<float> sum[2] = {};
    int i = 0;
    for (; i <= tapsLen - 8; i += 8)
#pragma GCC unroll 2
        for (int k = 0; k < 2; k++) step(taps + i + 4 * k, window + i + 4 * k, sum[k]);
    if (i <= tapsLen - 4) step(taps + i, window + i, sum[0]), i += 4;
    // The last ones alone, as an infinite error would make NaNs of empty lanes. (For sum[1][0] += ..., gcc 14 would
    // keep the sums in memory.)
    for (; i < tapsLen; i++) {
        if constexpr (learns) taps[i] += window[i] * error;
        if constexpr (meets) sum[1] = _mm_add_ss(sum[1], _mm_set_ss(taps[i] * window[i + learns]));
    }
    return across(sum[0] + sum[1], plus);
}

// A result in the type of the signal, rounded in the caller's mode.
ZEQ_INLINE void putSample(Zeq32f* dst, float y) { put(dst, y); }
ZEQ_INLINE void putSample(Zeq16s* dst, float y) {
    put(dst, (Zeq16s)_mm_cvtss_si32(_mm_set_ss(inRangeOrNan<Zeq16s>(y))));
}

template <class T> ZeqStatus filter(const T* pSrc, const T* pRef, T* pDst, int len, float mu, FIRLMSState* pState) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    ZEQ_REQUIRE_VECTORS(len, pSrc, pRef, pDst);
    LMS& state = *(LMS*)pState;
    ZEQ_REQUIRE(state.id == idOf<T>, ZEQ_ERR_SPEC);

    const int tapsLen = state.tapsLen;
    float *taps = state.taps(), *delay = state.delay();
    for (int done = 0; done < len; ) {
        const int count = std::min(len - done, state.room);
        convert(pSrc + done, delay + tapsLen, count);
        const float* window = delay + 1;
        float y = walk<false, true>(taps, tapsLen, window, 0);
        for (int i = 1; ; i++, window++) {
            float reference = get(pRef + done);
            putSample(pDst + done++, y);
            float error = (reference - y) * (mu + mu);
            if (i == count) {
                walk<true, false>(taps, tapsLen, window, error);
                break;
            }
            y = walk<true, true>(taps, tapsLen, window, error);
        }
        memmove(delay, delay + count, tapsLen * sizeof(float));
    }
    state.index = tapsLen < movingIndex ? 0 : (state.index + (Zeq64s)len) % tapsLen;
    return ZEQ_OK;
}

template <class T> ZeqStatus getStateSize(int tapsLen, int* pSize) {
    ZEQ_REQUIRE(notNull(pSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(tapsLen >= 1 && LMSSize<T>(tapsLen).bytes() <= INT32_MAX, ZEQ_ERR_TAPS_LENGTH);
    *pSize = LMSSize<T>(tapsLen).bytes();
    return ZEQ_OK;
}

template <class T> void setDelay(LMS& state, const T* pDlyLine, int index) {
    const int len = state.tapsLen;
    state.index = index % len + (index % len < 0 ? len : 0);
    for (int i = 0; i < len; i++)
        state.delay()[i] = pDlyLine ? get(pDlyLine + (state.index + (Zeq32u)i) % len) : 0;
}

template <class T>
ZeqStatus init(FIRLMSState** ppState, const float* pTaps, int tapsLen, const T* pDlyLine, int dlyIndex,
               Zeq8u* pBuffer) {
    ZEQ_REQUIRE(notNull(ppState, pBuffer), ZEQ_ERR_NULL);
    const LMSSize<T> size(tapsLen);
    ZEQ_REQUIRE(tapsLen >= 1 && size.bytes() <= INT32_MAX, ZEQ_ERR_TAPS_LENGTH);
    LMS& state = *atBoundary<LMS>(pBuffer);
    state = {0, tapsLen, int(size.delay / sizeof(float)) - tapsLen, 0};
    for (int i = 0; i < tapsLen; i++) state.taps()[i] = pTaps ? get(pTaps + tapsLen - 1 - i) : 0;
    setDelay(state, pDlyLine, dlyIndex);
    state.id = idOf<T>;
    *ppState = (FIRLMSState*)&state;
    return ZEQ_OK;
}

template <class T> ZeqStatus getTaps(const FIRLMSState* pState, float* pTaps) {
    ZEQ_REQUIRE(notNull(pState, pTaps), ZEQ_ERR_NULL);
    LMS& state = *(LMS*)pState;
    ZEQ_REQUIRE(state.id == idOf<T>, ZEQ_ERR_SPEC);
    for (int i = 0; i < state.tapsLen; i++) put(pTaps + i, state.taps()[state.tapsLen - 1 - i]);
    return ZEQ_OK;
}

template <class T> ZeqStatus getDlyLine(const FIRLMSState* pState, T* pDlyLine, int* pDlyIndex) {
    ZEQ_REQUIRE(notNull(pState, pDlyLine, pDlyIndex), ZEQ_ERR_NULL);
    LMS& state = *(LMS*)pState;
    ZEQ_REQUIRE(state.id == idOf<T>, ZEQ_ERR_SPEC);
    for (int i = 0; i < state.tapsLen; i++)
        put(pDlyLine + (state.index + (Zeq32u)i) % state.tapsLen, (T)state.delay()[i]);
    *pDlyIndex = state.index;
    return ZEQ_OK;
}

template <class T> ZeqStatus setDlyLine(FIRLMSState* pState, const T* pDlyLine, int dlyIndex) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    LMS& state = *(LMS*)pState;
    ZEQ_REQUIRE(state.id == idOf<T>, ZEQ_ERR_SPEC);
    setDelay(state, pDlyLine, dlyIndex);
    return ZEQ_OK;
}

}  // namespace

#define ADAPTIVE(code, T)                                                                                      \
    ZeqStatus zeqsFIRLMSGetStateSize##code(int tapsLen, int, int* pSize) { return getStateSize<T>(tapsLen, pSize); } \
    ZeqStatus zeqsFIRLMSInit##code(FIRLMSState** ppState, const Zeq32f* pTaps, int tapsLen, const T* pDlyLine,  \
                                   int dlyIndex, Zeq8u* pBuffer) {                                             \
        return init(ppState, pTaps, tapsLen, pDlyLine, dlyIndex, pBuffer);                                     \
    }                                                                                                          \
    ZeqStatus zeqsFIRLMS##code(const T* pSrc, const T* pRef, T* pDst, int len, Zeq32f mu, FIRLMSState* pState) { \
        return filter(pSrc, pRef, pDst, len, mu, pState);                                                      \
    }                                                                                                          \
    ZeqStatus zeqsFIRLMSGetTaps##code(const FIRLMSState* pState, Zeq32f* pTaps) { return getTaps<T>(pState, pTaps); } \
    ZeqStatus zeqsFIRLMSGetDlyLine##code(const FIRLMSState* pState, T* pDlyLine, int* pDlyIndex) {             \
        return getDlyLine(pState, pDlyLine, pDlyIndex);                                                        \
    }                                                                                                          \
    ZeqStatus zeqsFIRLMSSetDlyLine##code(FIRLMSState* pState, const T* pDlyLine, int dlyIndex) {               \
        return setDlyLine(pState, pDlyLine, dlyIndex);                                                         \
    }
ADAPTIVE(_32f, Zeq32f)
ADAPTIVE(32f_16s, Zeq16s)
