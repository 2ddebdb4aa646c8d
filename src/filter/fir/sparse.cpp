// Filters most of whose taps are zero: only the others are kept, with their places.
#include "blocks/check.h"
#include "blocks/history.h"
#include "blocks/slide.h"
#include "core/zeqcore.h"

namespace {

using namespace zeq;

// The state, at a 16-byte boundary of the caller's block, with its arrays behind it. A call's first `order` windows
// begin in the delay line, which has room for as many new samples.
struct Sparse {
    int tapsLen, order;             // the highest position

    float* taps() { return (float*)(this + 1); }            // the last one first, as the oldest sample meets it
    int* places() { return (int*)(taps() + tapsLen); }      // within a window of order + 1 samples
    float* delay() { return (float*)(places() + tapsLen); } // oldest first
};
constexpr size_t boundary = 16;
Sparse& stateIn(const void* block) { return *(Sparse*)block; }

// Published, with more room than there is need for.
constexpr Zeq64u sizeOf(Zeq64u tapsLen, Zeq64u order) {
    auto up16 = [](Zeq64u x) { return (x + 15) & ~Zeq64u(15); };
    return 16 * tapsLen + 2 * up16(4 * tapsLen) + up16(8 * order) + 48;
}

// Every output adds its products in the same order, and has the same bits however the signal is split.
void filter(Sparse& state, const float* window, float* dst, int count) {
    const float* taps = state.taps();
    const int *places = state.places(), tapsLen = state.tapsLen;
    inSteps<6, 4>(count, [=]<int registers, bool single>(int i) __attribute__((always_inline)) {
        Vec<float> sum[registers] = {};
        for (int t = 0; t < tapsLen; t++) {
            Vec<float> tap = everywhere(taps + t);
            const float* x = window + i + places[t];
#pragma GCC unroll 8
            for (int r = 0; r < registers; r++) sum[r] += tap * (single ? everywhere(x) : load(x + 4 * r));
        }
#pragma GCC unroll 8
        for (int r = 0; r < registers; r++) storeGroup<single ? 1 : 4>(dst + i + 4 * r, sum[r]);
    });
}

void setDelay(Sparse& state, const float* newestFirst) {
    for (int i = 0; i < state.order; i++)
        put(state.delay() + i, newestFirst ? get(newestFirst + state.order - 1 - i) : 0);
}

}  // namespace

ZeqStatus zeqsFIRSparseGetStateSize_32f(int nzTapsLen, int order, int* pSize) {
    ZEQ_REQUIRE(notNull(pSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(nzTapsLen >= 1 && order >= 1, ZEQ_ERR_TAPS_LENGTH);
    ZEQ_REQUIRE(sizeOf(nzTapsLen, order) <= INT32_MAX, ZEQ_ERR_TAPS_LENGTH);
    *pSize = sizeOf(nzTapsLen, order);
    return ZEQ_OK;
}

ZeqStatus zeqsFIRSparseInit_32f(FIRSparseState** ppState, const Zeq32f* pNZTaps, const Zeq32s* pNZTapPos,
                                int nzTapsLen, const Zeq32f* pDlyLine, Zeq8u* pBuffer) {
    ZEQ_REQUIRE(notNull(ppState, pNZTaps, pNZTapPos, pBuffer), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(nzTapsLen >= 1 && sizeOf(nzTapsLen, 1) <= INT32_MAX, ZEQ_ERR_TAPS_LENGTH);
    for (int i = 0, above = -1; i < nzTapsLen; above = pNZTapPos[i++])
        ZEQ_REQUIRE(pNZTapPos[i] > above, ZEQ_ERR_SPARSE_POSITIONS);
    const int order = pNZTapPos[nzTapsLen - 1];
    ZEQ_REQUIRE(sizeOf(nzTapsLen, order) <= INT32_MAX, ZEQ_ERR_TAPS_LENGTH);

    Sparse& state = stateIn(zeqcore::zeqAlignPtr(pBuffer, boundary));
    state = {nzTapsLen, order};
    for (int i = 0; i < nzTapsLen; i++) {
        state.taps()[i] = pNZTaps[nzTapsLen - 1 - i];
        state.places()[i] = order - pNZTapPos[nzTapsLen - 1 - i];
    }
    setDelay(state, pDlyLine);
    *ppState = (FIRSparseState*)&state;
    return ZEQ_OK;
}

ZeqStatus zeqsFIRSparse_32f(const Zeq32f* pSrc, Zeq32f* pDst, int len, FIRSparseState* pState) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    ZEQ_REQUIRE_VECTORS(len, pSrc, pDst);
    Sparse& state = stateIn(pState);
    float* delay = state.delay();
    const int order = state.order, atDelay = std::min(len, order);
    memcpy(delay + order, pSrc, atDelay * sizeof(float));
    filter(state, delay, pDst, atDelay);
    filter(state, pSrc, pDst + atDelay, len - atDelay);
    keepLast(delay, delay, order, pSrc, len);
    return ZEQ_OK;
}

ZeqStatus zeqsFIRSparseGetDlyLine_32f(const FIRSparseState* pState, Zeq32f* pDlyLine) {
    ZEQ_REQUIRE(notNull(pState, pDlyLine), ZEQ_ERR_NULL);
    Sparse& state = stateIn(pState);
    for (int i = 0; i < state.order; i++) put(pDlyLine + i, state.delay()[state.order - 1 - i]);
    return ZEQ_OK;
}

ZeqStatus zeqsFIRSparseSetDlyLine_32f(FIRSparseState* pState, const Zeq32f* pDlyLine) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    setDelay(stateIn(pState), pDlyLine);
    return ZEQ_OK;
}
