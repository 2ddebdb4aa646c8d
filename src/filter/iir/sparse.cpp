// Recursive filters most of whose taps are zero.
#include "filter/sparse.h"

#include "blocks/check.h"
#include "blocks/layout.h"

namespace {

using namespace zeq;

// The state lies at a 16-byte boundary of the caller's block: the taps of the inputs with the last of these, then
// those of the outputs likewise. The size is published, and has more room than needed.
Zeq64u sizeOf(Zeq64u forward, Zeq64u feedback, Zeq64u orders) {
    return 2 * up16(4 * forward) + 2 * up16(4 * feedback) + up16(8 * orders + 8) + 64;
}

constexpr int id = filterId<Zeq32f>(FilterKind::sparseRecursive);

// Outputs are independent of one another as far as the nearest of the earlier ones that they need. Steps must not
// overlap, since each adds to what stands there.
void feedBack(SparseTaps& taps, const float* window, float* dst, int count) {
    const int nearest = taps.order - taps.places()[taps.tapsLen - 1];
    for (int i = 0, step; i < count; i += step) {
        const int most = std::min(nearest, count - i);
        step = most >= 24 ? 24 : most >= 12 ? 12 : most >= 4 ? 4 : most;
        taps.filter<true>(window + i, dst + i, step);
    }
}

}  // namespace

ZeqStatus zeqsIIRSparseGetStateSize_32f(int numTapCount, int fbTapCount, int numMaxPos, int fbMaxPos, int* pSize) {
    ZEQ_REQUIRE(notNull(pSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(numTapCount >= 1 && fbTapCount >= 0, ZEQ_ERR_FILTER_ORDER);
    ZEQ_REQUIRE(numMaxPos >= 0 && fbMaxPos >= 0, ZEQ_ERR_SPARSE_POSITIONS);
    const Zeq64u size = sizeOf(numTapCount, fbTapCount, (Zeq64u)numMaxPos + fbMaxPos);
    ZEQ_REQUIRE(size <= INT32_MAX, ZEQ_ERR_SPARSE_POSITIONS);
    *pSize = size;
    return ZEQ_OK;
}

ZeqStatus zeqsIIRSparseInit_32f(IIRSparseState** ppState, const Zeq32f* pSparseTaps, const int* pSparsePos,
                                int numTapCount, int fbTapCount, const Zeq32f* pDlyLine, Zeq8u* pBuf) {
    ZEQ_REQUIRE(notNull(ppState, pSparseTaps, pSparsePos, pBuf), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(numTapCount >= 1 && fbTapCount >= 1, ZEQ_ERR_FILTER_ORDER);
    ZEQ_REQUIRE(sizeOf(numTapCount, fbTapCount, 0) <= INT32_MAX, ZEQ_ERR_SPARSE_POSITIONS);
    const int* fbPos = pSparsePos + numTapCount;
    ZEQ_REQUIRE(areRising(pSparsePos, numTapCount, 0) && areRising(fbPos, fbTapCount, 1), ZEQ_ERR_SPARSE_POSITIONS);
    const int order = get(fbPos - 1), fbOrder = get(fbPos + fbTapCount - 1);
    ZEQ_REQUIRE(sizeOf(numTapCount, fbTapCount, (Zeq64u)order + fbOrder) <= INT32_MAX, ZEQ_ERR_SPARSE_POSITIONS);

    auto& forward = *atBoundary<SparseTaps, 16>(pBuf);
    forward = {0, numTapCount, order};
    forward.set(pSparseTaps, pSparsePos);
    forward.setDelay(pDlyLine);
    auto& feedback = *(SparseTaps*)forward.end();
    feedback = {0, fbTapCount, fbOrder};
    feedback.set(pSparseTaps + numTapCount, fbPos);
    feedback.setDelay(pDlyLine ? pDlyLine + order : nullptr);
    forward.id = id;
    *ppState = (IIRSparseState*)&forward;
    return ZEQ_OK;
}

ZeqStatus zeqsIIRSparse_32f(const Zeq32f* pSrc, Zeq32f* pDst, int len, IIRSparseState* pState) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    ZEQ_REQUIRE_VECTORS(len, pSrc, pDst);
    auto& forward = *(SparseTaps*)pState;
    ZEQ_REQUIRE(forward.id == id, ZEQ_ERR_SPEC);
    auto& feedback = *(SparseTaps*)forward.end();
    forward.filterSignal(pSrc, pDst, len);

    // The first outputs grow behind the earlier ones that they need.
    const int order = feedback.order, atDelay = std::min(len, order);
    float* outputs = feedback.delay() + order;
    memcpy(outputs, pDst, atDelay * sizeof(float));
    feedBack(feedback, feedback.delay(), outputs, atDelay);
    memcpy(pDst, outputs, atDelay * sizeof(float));
    feedBack(feedback, pDst, pDst + atDelay, len - atDelay);
    feedback.keep(pDst, len);
    return ZEQ_OK;
}
