// AddProduct and AddProductC: products added into a vector.
#include "arith/additive.h"

#include "blocks/check.h"
#include "blocks/fpenv.h"

namespace {

using namespace zeq;

// ---- Floats ------------------------------------------------------------------------------------

// The product is rounded, then the sum.
template <class T> ZeqStatus addProduct(const T* src1, const T* src2, T* srcDst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src1, src2, srcDst);
    map(srcDst, len, [](auto a, auto b, auto c) { return sum(a * b, c); }, src1, src2, srcDst);
    return ZEQ_OK;
}

// The four real products of complex elements: those that a.re and a.im have with b.re, and those that
// a.im and a.re have with b.im.
template <class V> struct Products { V withRe, withIm; };
ZEQ_INLINE Products<Vec<Zeq32f>> products(Vec<Zeq32f> a, Vec<Zeq32f> b) {
    Vec<Zeq32f> swapped = _mm_shuffle_ps(a, a, 0xB1);
    return {a * (Vec<Zeq32f>)_mm_moveldup_ps(b), swapped * (Vec<Zeq32f>)_mm_movehdup_ps(b)};
}
ZEQ_INLINE Products<Vec<Zeq64f>> products(Vec<Zeq64f> a, Vec<Zeq64f> b) {
    Vec<Zeq64f> swapped = _mm_shuffle_pd(a, a, 1);
    return {a * (Vec<Zeq64f>)_mm_movedup_pd(b), swapped * (Vec<Zeq64f>)_mm_unpackhi_pd(b, b)};
}
// The second is subtracted from real parts and added to imaginary ones.
ZEQ_INLINE Vec<Zeq32f> subtractAdd(Vec<Zeq32f> x, Vec<Zeq32f> y) { return _mm_addsub_ps(x, y); }
ZEQ_INLINE Vec<Zeq64f> subtractAdd(Vec<Zeq64f> x, Vec<Zeq64f> y) { return _mm_addsub_pd(x, y); }

constexpr auto accumulatorFirst = [](auto a, auto b, auto c) {
    auto p = products(a, b);
    return subtractAdd(c + p.withRe, p.withIm);
};
constexpr auto productsFirst = [](auto a, auto b, auto c) {
    auto p = products(a, b);
    return c + subtractAdd(p.withRe, p.withIm);
};

// ---- Integers ----------------------------------------------------------------------------------

constexpr auto AddProduct16 = [](auto a, auto b, auto c) {
    __m128i x = (__m128i)a, y = (__m128i)b, z = (__m128i)c, one = _mm_set1_epi16(1);
    return Wide<Zeq32s, 2>{(Vec<Zeq32s>)_mm_madd_epi16(_mm_unpacklo_epi16(x, one), _mm_unpacklo_epi16(y, z)),
                           (Vec<Zeq32s>)_mm_madd_epi16(_mm_unpackhi_epi16(x, one), _mm_unpackhi_epi16(y, z))};
};
constexpr auto AddProduct16To32 = [](auto a, auto b, auto c) {
    __m128i product = _mm_madd_epi16(_mm_cvtepu16_epi32((__m128i)a), _mm_cvtepu16_epi32((__m128i)b));
    return sum((Vec<Zeq32s>)product, c);
};

template <auto op, class Exact, class S, class D>
ZeqStatus scaled(const S* src1, const S* src2, D* srcDst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src1, src2, srcDst);
    mapScaled<Exact>(srcDst, len, scaleFactor, op, src1, src2, srcDst);
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsAddProduct_32f(const Zeq32f* pSrc1, const Zeq32f* pSrc2, Zeq32f* pSrcDst, int len) {
    return addProduct(pSrc1, pSrc2, pSrcDst, len);
}
ZeqStatus zeqsAddProduct_64f(const Zeq64f* pSrc1, const Zeq64f* pSrc2, Zeq64f* pSrcDst, int len) {
    return addProduct(pSrc1, pSrc2, pSrcDst, len);
}
ZeqStatus zeqsAddProductC_32f(const Zeq32f* pSrc, Zeq32f val, Zeq32f* pSrcDst, int len) {
    ZEQ_REQUIRE_VECTORS(len, pSrc, pSrcDst);
    map(pSrcDst, len, [v = splat(val)](auto a, auto c) { return sum(a * v, c); }, pSrc, pSrcDst);
    return ZEQ_OK;
}

ZeqStatus zeqsAddProduct_64fc(const Zeq64fc* pSrc1, const Zeq64fc* pSrc2, Zeq64fc* pSrcDst, int len) {
    ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, pSrcDst);
    map(pSrcDst, len, accumulatorFirst, pSrc1, pSrc2, pSrcDst);
    return ZEQ_OK;
}

// The order of the sums shows in the last place, and callers rely on it: five elements and more that
// don't all lie on 16-byte boundaries get their products summed first, in blocks of four.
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
    return scaled<AddProduct16, Exact>(pSrc1, pSrc2, pSrcDst, len, scaleFactor);
}
ZeqStatus zeqsAddProduct_16s32s_Sfs(const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32s* pSrcDst, int len,
                                    int scaleFactor) {
    return scaled<AddProduct16To32, Sum<Zeq32s>>(pSrc1, pSrc2, pSrcDst, len, scaleFactor);
}

// In double precision, whose rounding is part of the result. Beyond -64 every sum but 0 saturates.
ZeqStatus zeqsAddProduct_32s_Sfs(const Zeq32s* pSrc1, const Zeq32s* pSrc2, Zeq32s* pSrcDst, int len,
                                 int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, pSrcDst);
    if (scaleFactor > 62) return zeqsZero_32s(pSrcDst, len);
    Vec<Zeq64f> factor = splat(bits<Zeq64f>((Zeq64s)(1023 - std::max(scaleFactor, -64)) << 52));
    Vec<Zeq64f> from = splat<Zeq64f>(lowest<Zeq32s>), to = splat<Zeq64f>(highest<Zeq32s>);
    unsigned before = MxcsrSetRounding(roundNearest);
    map(pSrcDst, len, [=](auto a, auto b, auto c) {
        auto twoOf = [=](auto half) {
            auto number = [=](auto v) { return (Vec<Zeq64f>)_mm_cvtepi32_pd(half((__m128i)v)); };
            Vec<Zeq64f> sum = number(a) * number(b) + number(c);
            return _mm_cvtpd_epi32(larger(smaller(sum * factor, to), from));
        };
        __m128i low = twoOf([](__m128i v) { return v; });
        __m128i high = twoOf([](__m128i v) { return _mm_unpackhi_epi64(v, v); });
        return (Vec<Zeq32s>)_mm_unpacklo_epi64(low, high);
    }, pSrc1, pSrc2, pSrcDst);
    MxcsrSetRounding(before);
    return ZEQ_OK;
}
