// Dot products of 16-bit integers, exact whatever their length.
#include <algorithm>

#include "blocks/parts.h"
#include "stats/sums.h"

namespace {

using namespace zeq;

// ---- Two products in each 32-bit lane ----------------------------------------------------------

struct Pairs { __m128i re, im{}; };

ZEQ_INLINE Pairs pairs(Vec<Zeq16s> a, Vec<Zeq16s> b) { return {_mm_madd_epi16((__m128i)a, (__m128i)b)}; }

ZEQ_INLINE Pairs pairs(Vec<Zeq16s> a, const Group<Zeq16sc, 8>& b) {
    Parts<Zeq16s> parts = split(b);
    return {pairs(a, parts.re).re, pairs(a, parts.im).re};
}

// Where the lowest value would leave the range when negated, ~y is -y - 1, and x is added once more.
struct Complex { Vec<Zeq16sc> parts; };
ZEQ_INLINE Pairs pairs(Complex a, Complex b) {
    const __m128i imaginary = _mm_set1_epi32(0xFFFF0000), one = _mm_set1_epi32(0x00010000);
    const __m128i swapped = _mm_setr_epi8(2, 3, 0, 1, 6, 7, 4, 5, 10, 11, 8, 9, 14, 15, 12, 13);
    __m128i x = (__m128i)a.parts, y = (__m128i)b.parts;
    return {_mm_add_epi32(_mm_madd_epi16(x, _mm_xor_si128(y, imaginary)), _mm_madd_epi16(x, one)),
            _mm_madd_epi16(x, _mm_shuffle_epi8(y, swapped))};
}

// ---- Sums of them ------------------------------------------------------------------------------

// Such a lane holds up to 2^31, which looks negative, and no less than -2^31 + 2^15. With this on top, all are
// numbers without a sign and add up as the halves of 64-bit lanes.
constexpr Zeq32u bias = 0x7FFFFFFF;

struct Sums {
    Vec<Zeq64u> re, im;
    ZEQ_INLINE Sums operator+(const Pairs& p) const {
        return {re + halves((Vec<Zeq32u>)p.re + bias), im + halves((Vec<Zeq32u>)p.im + bias)};
    }
    ZEQ_INLINE Sums operator+(const Sums& s) const { return {re + s.re, im + s.im}; }
};

template <int N, int chains = 1, class A, class B, class Products>
ZEQ_INLINE Sums products(const A* src1, const B* src2, int len, Products pairs) {
    Sums sums = fold<N, Rest::zeros, chains>(len, Sums{}, [=](Sums sums, auto a, auto b) {
        return sums + pairs(a, b);
    }, plus, src1, src2);
    const int steps = (len - 1) / N + 1;        // each has added the bias four times
    Vec<Zeq64u> above = (Vec<Zeq64u>)_mm_mul_epu32(_mm_cvtsi32_si128(2 * steps), _mm_cvtsi32_si128(2 * bias));
    return {total<Zeq64u>(sums.re) - above, total<Zeq64u>(sums.im) - above};
}

Vec<Zeq64s> product(const Zeq16s* src1, const Zeq16s* src2, int len) {
    return (Vec<Zeq64s>)products<8, 4>(src1, src2, len, [](auto a, auto b) { return pairs(a, b); }).re;
}

ZEQ_INLINE void deliver(const Sums& sums, Zeq64sc* result) {
    store(result, (Vec<Zeq64sc>)_mm_unpacklo_epi64((__m128i)sums.re, (__m128i)sums.im));
}

}  // namespace

ZeqStatus zeqsDotProd_16s64s(const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq64s* pResult) {
    ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, single(pResult));
    storeGroup<1>(pResult, product(pSrc1, pSrc2, len));
    return ZEQ_OK;
}
ZeqStatus zeqsDotProd_16s32f(const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq32f* pResult) {
    ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, single(pResult));
    put(pResult, rounded<Zeq32f>(product(pSrc1, pSrc2, len)));
    return ZEQ_OK;
}
ZeqStatus zeqsDotProd_16s32s_Sfs(const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq32s* pResult,
                                 int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, single(pResult));
    putScaled(pResult, product(pSrc1, pSrc2, len), std::min(scaleFactor, 31));
    return ZEQ_OK;
}
ZeqStatus zeqsDotProd_16s16sc64sc(const Zeq16s* pSrc1, const Zeq16sc* pSrc2, int len, Zeq64sc* pResult) {
    ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, single(pResult));
    deliver(products<8>(pSrc1, pSrc2, len, [](auto a, const auto& b) { return pairs(a, b); }), pResult);
    return ZEQ_OK;
}
ZeqStatus zeqsDotProd_16sc64sc(const Zeq16sc* pSrc1, const Zeq16sc* pSrc2, int len, Zeq64sc* pResult) {
    ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, single(pResult));
    deliver(products<4>(pSrc1, pSrc2, len, [](auto a, auto b) { return pairs(Complex{a}, Complex{b}); }), pResult);
    return ZEQ_OK;
}
