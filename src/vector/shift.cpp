// Shifts by a constant count.
#include "blocks/bytes.h"
#include "blocks/scale.h"

namespace {

using namespace zeq;

// Counts from the width of an element on leave what a shift by one bit after another would: copies of
// the sign on the way right in signed elements, otherwise zeros.
template <template <class> class Shift, class T> ZeqStatus shift(const T* src, int count, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(count >= 0, ZEQ_ERR_NEGATIVE_SHIFT);
    constexpr bool keepsSign = isSigned<T> && std::is_same_v<Shift<T>, ShiftRight<T>>;
    if (count == 0) MoveBytes(src, dst, len * sizeof(T));
    else if (count >= width<T> && !keepsSign) SetFill(__m128i{}, dst, len * sizeof(T));
    else map(dst, len, Shift<T>(count), src);
    return ZEQ_OK;
}

}  // namespace

#define SHIFT(name, T, ...)                                                                               \
    ZeqStatus name(const T* pSrc, int shift, T* pDst, int len) { return __VA_ARGS__(pSrc, shift, pDst, len); } \
    ZeqStatus name##_I(int shift, T* pSrcDst, int len) { return __VA_ARGS__(pSrcDst, shift, pSrcDst, len); }

SHIFT(zeqsLShiftC_8u, Zeq8u, ::shift<ShiftLeft>)
SHIFT(zeqsLShiftC_16u, Zeq16u, ::shift<ShiftLeft>)
SHIFT(zeqsLShiftC_16s, Zeq16s, ::shift<ShiftLeft>)
SHIFT(zeqsLShiftC_32s, Zeq32s, ::shift<ShiftLeft>)
SHIFT(zeqsRShiftC_8u, Zeq8u, ::shift<ShiftRight>)
SHIFT(zeqsRShiftC_16u, Zeq16u, ::shift<ShiftRight>)
SHIFT(zeqsRShiftC_16s, Zeq16s, ::shift<ShiftRight>)
SHIFT(zeqsRShiftC_32s, Zeq32s, ::shift<ShiftRight>)
