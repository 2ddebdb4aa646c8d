// Shifts by a constant count.
#include "vector/shift.h"

#include "blocks/bytes.h"
#include "blocks/map.h"

namespace {

using namespace zeq;

// Counts from the width of an element on leave what a shift by one bit after another would.
template <Way way, class T> ZeqStatus shift(const T* src, int count, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(count >= 0, ZEQ_ERR_NEGATIVE_SHIFT);
    if (count == 0) MoveBytes(src, dst, len * sizeof(T));
    else if (count >= 8 * (int)sizeof(T) && !bringsSign<way, T>) SetFill(__m128i{}, dst, len * sizeof(T));
    else map(dst, len, shiftBy<way, T>(count), src);
    return ZEQ_OK;
}

}  // namespace

#define SHIFT(name, T, ...)                                                                               \
    ZeqStatus name(const T* pSrc, int shift, T* pDst, int len) { return __VA_ARGS__(pSrc, shift, pDst, len); } \
    ZeqStatus name##_I(int shift, T* pSrcDst, int len) { return __VA_ARGS__(pSrcDst, shift, pSrcDst, len); }

SHIFT(zeqsLShiftC_8u, Zeq8u, ::shift<Way::left>)
SHIFT(zeqsLShiftC_16u, Zeq16u, ::shift<Way::left>)
SHIFT(zeqsLShiftC_16s, Zeq16s, ::shift<Way::left>)
SHIFT(zeqsLShiftC_32s, Zeq32s, ::shift<Way::left>)
SHIFT(zeqsRShiftC_8u, Zeq8u, ::shift<Way::right>)
SHIFT(zeqsRShiftC_16u, Zeq16u, ::shift<Way::right>)
SHIFT(zeqsRShiftC_16s, Zeq16s, ::shift<Way::right>)
SHIFT(zeqsRShiftC_32s, Zeq32s, ::shift<Way::right>)
