// AddProduct and AddProductC: products added into a vector.
#include "arith/additive.h"
#include "arith/product.h"
#include "arith/rounded.h"

namespace {

using namespace zeq;

// A product of floats is rounded, then the sum.
constexpr auto addProduct = [](auto a, auto b, auto c) { return sum(a * b, c); };

// Of complex ones, the order of the sums shows in the last place, and callers rely on it.
constexpr auto accumulatorFirst = [](auto a, auto b, auto c) {
    return subtractAdd(c + a * realParts(b), swapParts(a) * imaginaryParts(b));
};
constexpr auto productsFirst = [](auto a, auto b, auto c) { return c + times(a, b); };

// Integers: the exact results for accumulators of 16 and of 32 bits.
constexpr auto addProduct16 = [](auto a, auto b, auto c) {
    __m128i x = (__m128i)a, y = (__m128i)b, z = (__m128i)c, one = _mm_set1_epi16(1);
    return Wide<Zeq32s, 2>{(Vec<Zeq32s>)_mm_madd_epi16(_mm_unpacklo_epi16(x, one), _mm_unpacklo_epi16(y, z)),
                           (Vec<Zeq32s>)_mm_madd_epi16(_mm_unpackhi_epi16(x, one), _mm_unpackhi_epi16(y, z))};
};
constexpr auto addProduct32 = [](auto a, auto b, auto c) { return sum(lowProduct<Zeq16s>(a, b), c); };

}  // namespace

ZeqStatus zeqsAddProduct_32f(const Zeq32f* pSrc1, const Zeq32f* pSrc2, Zeq32f* pSrcDst, int len) {
    return apply(pSrcDst, len, addProduct, pSrc1, pSrc2, pSrcDst);
}
ZeqStatus zeqsAddProduct_64f(const Zeq64f* pSrc1, const Zeq64f* pSrc2, Zeq64f* pSrcDst, int len) {
    return apply(pSrcDst, len, addProduct, pSrc1, pSrc2, pSrcDst);
}
ZeqStatus zeqsAddProductC_32f(const Zeq32f* pSrc, Zeq32f val, Zeq32f* pSrcDst, int len) {
    auto rule = [b = splat(val)](auto a, auto c) { return addProduct(a, b, c); };
    return apply(pSrcDst, len, rule, pSrc, pSrcDst);
}
ZeqStatus zeqsAddProduct_64fc(const Zeq64fc* pSrc1, const Zeq64fc* pSrc2, Zeq64fc* pSrcDst, int len) {
    return apply(pSrcDst, len, accumulatorFirst, pSrc1, pSrc2, pSrcDst);
}

// Five elements and more that don't all lie on 16-byte boundaries get their products summed first, in
// blocks of four.
ZeqStatus zeqsAddProduct_32fc(const Zeq32fc* pSrc1, const Zeq32fc* pSrc2, Zeq32fc* pSrcDst, int len) {
    ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, pSrcDst);
    auto add = [=](int from, int count, auto rule) {
        if (count > 0) map(pSrcDst + from, count, rule, pSrc1 + from, pSrc2 + from, pSrcDst + from);
    };
    int head = (uintptr_t)pSrcDst % 16 == 8;
    auto onBoundary = [=](const Zeq32fc* p) { return (uintptr_t)(p + head) % 16 == 0; };
    if (len < 5 || (onBoundary(pSrc1) && onBoundary(pSrc2) && onBoundary(pSrcDst))) {
        add(0, len, accumulatorFirst);
    } else {
        int blocks = (len - head) / 4 * 4, tail = head + blocks;
        add(0, head, accumulatorFirst);
        add(head, blocks, productsFirst);
        add(tail, len - tail, accumulatorFirst);
    }
    return ZEQ_OK;
}

ZeqStatus zeqsAddProduct_16s_Sfs(const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq16s* pSrcDst, int len,
                                 int scaleFactor) {
    using Exact = UpTo<Zeq32s, (1 << 30) + highest<Zeq16s>>;
    return applyScaled<Exact>(pSrcDst, len, scaleFactor, addProduct16, pSrc1, pSrc2, pSrcDst);
}
ZeqStatus zeqsAddProduct_16s32s_Sfs(const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32s* pSrcDst, int len,
                                    int scaleFactor) {
    return applyScaled<Sum<Zeq32s>>(pSrcDst, len, scaleFactor, addProduct32, pSrc1, pSrc2, pSrcDst);
}

// In double precision, whose rounding is part of the result.
ZeqStatus zeqsAddProduct_32s_Sfs(const Zeq32s* pSrc1, const Zeq32s* pSrc2, Zeq32s* pSrcDst, int len,
                                 int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, pSrcDst);
    if (scaleFactor > 62) return zeqsZero_32s(pSrcDst, len);
    Vec<Zeq64f> factor = powerOfTwo<Zeq64f>(-std::max(scaleFactor, -32));  // 2^32 saturates all but 0
    auto rule = [=](auto a, auto b, auto c) { return (a * b + c) * factor; };
    mapToNearest<Zeq64f>(pSrcDst, len, rule, pSrc1, pSrc2, pSrcDst);
    return ZEQ_OK;
}
