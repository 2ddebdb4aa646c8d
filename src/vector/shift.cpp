// Shifts by a constant count.
#include "blocks/bytes.h"
#include "blocks/forms.h"
#include "blocks/map.h"

namespace {

using namespace zeq;

constexpr auto Left = [](auto v, int count) { return v << count; };
constexpr auto Right = [](auto v, int count) { return v >> count; };

// Counts from the width of an element on leave what a shift by one bit after another would: copies of
// the sign on the way right in signed elements, otherwise zeros.
template <auto op, class T> ZeqStatus shift(const T* src, int count, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(count >= 0, ZEQ_ERR_NEGATIVE_SHIFT);
    constexpr int width = 8 * sizeof(T);
    constexpr bool keepsSign = T(-1) < 0 && T(op(T(-1), 1)) == T(-1);
    if (count == 0) MoveBytes(src, dst, len * sizeof(T));
    else if (count >= width && !keepsSign) SetFill(__m128i{}, dst, len * sizeof(T));
    else map(dst, len, [n = std::min(count, width - 1)](Vec<T> v) { return op(v, n); }, src);
    return ZEQ_OK;
}

}  // namespace

#define SHIFT(name, T, ...)                                                                               \
    ZeqStatus name(const T* pSrc, int shift, T* pDst, int len) { return __VA_ARGS__(pSrc, shift, pDst, len); } \
    ZeqStatus name##_I(int shift, T* pSrcDst, int len) { return __VA_ARGS__(pSrcDst, shift, pSrcDst, len); }

SHIFT(zeqsLShiftC_8u, Zeq8u, ::shift<Left>)
SHIFT(zeqsLShiftC_16u, Zeq16u, ::shift<Left>)
SHIFT(zeqsLShiftC_16s, Zeq16s, ::shift<Left>)
SHIFT(zeqsLShiftC_32s, Zeq32s, ::shift<Left>)
SHIFT(zeqsRShiftC_8u, Zeq8u, ::shift<Right>)
SHIFT(zeqsRShiftC_16u, Zeq16u, ::shift<Right>)
SHIFT(zeqsRShiftC_16s, Zeq16s, ::shift<Right>)
SHIFT(zeqsRShiftC_32s, Zeq32s, ::shift<Right>)
