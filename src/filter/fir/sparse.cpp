// Filters most of whose taps are zero.
#include "filter/sparse.h"

#include "blocks/check.h"
#include "blocks/layout.h"

namespace {

using namespace zeq;

// The state lies at a 16-byte boundary of the caller's block. The size is published, and has more room than needed.
constexpr Zeq64u sizeOf(Zeq64u tapsLen, Zeq64u order) {
    // In 64 bits, so that isSize() can compare sums beyond an int. 5 taps of order 10 take 80 + 2
    // * 32 + 80 + 48 = 272 bytes.
    return 16 * tapsLen + 2 * up16(4 * tapsLen) + up16(8 * order) + 48;
}
constexpr bool isSize(int tapsLen, int order) { return tapsLen >= 1 && sizeOf(tapsLen, order) <= INT32_MAX; }

constexpr int id = filterId<Zeq32f>(FilterKind::sparse);

}  // namespace

ZeqStatus zeqsFIRSparseGetStateSize_32f(int nzTapsLen, int order, int* pSize) {
    ZEQ_REQUIRE(notNull(pSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(order >= 1 && isSize(nzTapsLen, order), ZEQ_ERR_TAPS_LENGTH);
    *pSize = sizeOf(nzTapsLen, order);
    return ZEQ_OK;
}

ZeqStatus zeqsFIRSparseInit_32f(FIRSparseState** ppState, const Zeq32f* pNZTaps, const Zeq32s* pNZTapPos,
                                int nzTapsLen, const Zeq32f* pDlyLine, Zeq8u* pBuffer) {
    ZEQ_REQUIRE(notNull(ppState, pNZTaps, pNZTapPos, pBuffer), ZEQ_ERR_NULL);
    // The order is not known yet, so 1 stands in for it. The number of taps must be checked before
    // the positions are read.
    ZEQ_REQUIRE(isSize(nzTapsLen, 1), ZEQ_ERR_TAPS_LENGTH);
    ZEQ_REQUIRE(areRising(pNZTapPos, nzTapsLen, 0), ZEQ_ERR_SPARSE_POSITIONS);
    // Positions rise, so the last is the largest and says how many earlier samples a result
    // reaches back to.
    const int order = get(pNZTapPos + nzTapsLen - 1);
    ZEQ_REQUIRE(isSize(nzTapsLen, order), ZEQ_ERR_TAPS_LENGTH);
    auto& state = *atBoundary<SparseTaps, 16>(pBuffer);
    state = {0, nzTapsLen, order};
    state.set(pNZTaps, pNZTapPos);
    state.setDelay(pDlyLine);
    // Set last: until then the id is 0, and the other calls compare it before they use the state.
    state.id = id;
    *ppState = (FIRSparseState*)&state;
    return ZEQ_OK;
}

ZeqStatus zeqsFIRSparse_32f(const Zeq32f* pSrc, Zeq32f* pDst, int len, FIRSparseState* pState) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    ZEQ_REQUIRE_VECTORS(len, pSrc, pDst);
    // This is the aligned address that Init stored in ppState, not the caller's buffer, so it
    // isn't aligned again.
    auto& state = *(SparseTaps*)pState;
    ZEQ_REQUIRE(state.id == id, ZEQ_ERR_SPEC);
    state.filterSignal(pSrc, pDst, len);
    return ZEQ_OK;
}

ZeqStatus zeqsFIRSparseGetDlyLine_32f(const FIRSparseState* pState, Zeq32f* pDlyLine) {
    ZEQ_REQUIRE(notNull(pState, pDlyLine), ZEQ_ERR_NULL);
    auto& state = *(SparseTaps*)pState;
    ZEQ_REQUIRE(state.id == id, ZEQ_ERR_SPEC);
    // The state holds the samples in the opposite order: with order 3, the caller gets elements 2,
    // 1, 0.
    for (int i = 0; i < state.order; i++) put(pDlyLine + i, state.delay()[state.order - 1 - i]);
    return ZEQ_OK;
}

ZeqStatus zeqsFIRSparseSetDlyLine_32f(FIRSparseState* pState, const Zeq32f* pDlyLine) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    auto& state = *(SparseTaps*)pState;
    ZEQ_REQUIRE(state.id == id, ZEQ_ERR_SPEC);
    // A null delay line is not refused here but passed on, as in Init.
    state.setDelay(pDlyLine);
    return ZEQ_OK;
}
