// Sums and means.
#include <stdlib.h>

#include "stats/sums.h"

namespace {

using namespace zeq;

// ---- Sums in double precision, in the first element of the register ----------------------------

template <class S> using InDouble = std::conditional_t<isComplex<S>, Zeq64fc, Zeq64f>;

// Each element is widened before it is added, so singles too are summed as doubles. A complex sum
// keeps its real part in the first lane and its imaginary part in the second.
template <class S> ZEQ_INLINE Vec<double> sum(const S* src, int len) {
    return sumOfMany<InDouble<S>>(len, [](auto x) { return widened<double, Part<S>>(x); }, src);
}

// With the fast hint, singles add up as singles within parts of 4096 elements, and only the sums
// of these parts meet as doubles.
template <class S> ZEQ_INLINE Vec<double> sum(const S* src, int len, ZeqHint hint) {
    return hint == ZEQ_HINT_FAST ? sumOfMany<S>(len, [](auto x) { return x; }, src) : sum(src, len);
}

// 16-bit integers: exact. So many of them add up without leaving 32 bits.
template <class S> ZEQ_INLINE Vec<double> sum16(const S* src, int len) {
    using R = std::conditional_t<isComplex<S>, Zeq32sc, Zeq32s>;
    Vec<double> sum{};
    // 65536 times -32768 is -2^31, just the lowest value of 32 bits. The doubles stay exact as
    // well: fewer than 2^31 elements come to less than 2^46, and whole numbers are exact up to
    // 2^53.
    inParts<65536>(len, [&](int count, const S* part) {
        sum += _mm_cvtepi32_pd((__m128i)sumOf<R, lanes<S>>(count, [](auto x) {
            __m128i v = (__m128i)x;
            if constexpr (isComplex<S>)  // like parts side by side
                v = _mm_shuffle_epi8(v, _mm_setr_epi8(0, 1, 4, 5, 2, 3, 6, 7, 8, 9, 12, 13, 10, 11, 14, 15));
            // Products with one, added in pairs, widen to 32 bits: re0, re1, im0, im1 become re0 +
            // re1, im0 + im1.
            return (Vec<R>)_mm_madd_epi16(v, _mm_set1_epi16(1));
        }, part));
    }, src);
    return sum;
}

// Fewer than 2^31 elements of at most 2^31 in magnitude stay below 2^62, so 64 bits hold any sum.
Vec<Zeq64s> sum32(const Zeq32s* src, int len) {
    return sumOf<Zeq64s>(len, [](auto x) { return (Vec<Zeq64s>)_mm_cvtepi32_epi64((__m128i)x); }, src);
}

// ---- What becomes of them ----------------------------------------------------------------------

constexpr auto asSum = [](Vec<double> sum, int) { return sum; };
constexpr auto asMean = [](Vec<double> sum, int len) { return sum / (double)len; };

template <auto result, class S, class... Hint> ZeqStatus deliver(const S* src, int len, S* dst, Hint... hint) {
    ZEQ_REQUIRE_VECTORS(len, src, single(dst));
    putFloats(dst, result(sum(src, len, hint...), len));
    return ZEQ_OK;
}

// Beyond these factors nothing changes any more.
template <auto result, class S, class R> ZeqStatus deliverScaled(const S* src, int len, R* dst, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src, single(dst));
    // Scaling and division work on doubles; the integer is made last, in the rounding mode in
    // force, and saturates there.
    putRounded(dst, result(sum16(src, len) * scaling(scaleFactor, -64, 1000), len));
    return ZEQ_OK;
}

}  // namespace

#define SUM(name, S)                                                        \
    ZeqStatus zeqs##name##_##S(const Zeq##S* pSrc, int len, Zeq##S* pDst) { \
        return deliver<as##name>(pSrc, len, pDst);                          \
    }
#define SUM_HINT(name, S)                                                                 \
    ZeqStatus zeqs##name##_##S(const Zeq##S* pSrc, int len, Zeq##S* pDst, ZeqHint hint) { \
        return deliver<as##name>(pSrc, len, pDst, hint);                                  \
    }
#define SUM_SCALED(name, types, S, R)                                                                  \
    ZeqStatus zeqs##name##_##types##_Sfs(const Zeq##S* pSrc, int len, Zeq##R* pDst, int scaleFactor) { \
        return deliverScaled<as##name>(pSrc, len, pDst, scaleFactor);                                  \
    }

SUM(Sum, 64f) SUM(Sum, 64fc) SUM_HINT(Sum, 32f) SUM_HINT(Sum, 32fc)
SUM(Mean, 64f) SUM(Mean, 64fc) SUM_HINT(Mean, 32f) SUM_HINT(Mean, 32fc)

SUM_SCALED(Sum, 16s, 16s, 16s) SUM_SCALED(Sum, 16s32s, 16s, 32s)
SUM_SCALED(Sum, 16sc, 16sc, 16sc) SUM_SCALED(Sum, 16sc32sc, 16sc, 32sc)
SUM_SCALED(Mean, 16s, 16s, 16s) SUM_SCALED(Mean, 16sc, 16sc, 16sc)

// ---- 32-bit integers ---------------------------------------------------------------------------

ZeqStatus zeqsSum_32s_Sfs(const Zeq32s* pSrc, int len, Zeq32s* pSum, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, pSrc, single(pSum));
    putScaled(pSum, sum32(pSrc, len), scaleFactor);
    return ZEQ_OK;
}

// The quotient, rounded to nearest, halves to even. It has to fit into 32 bits, or the processor refuses to divide.
static Zeq32s divided(Zeq64s x, int len) {
    Zeq32s quotient, rest;
    // Truncates towards zero, and the rest takes the sign of x. A mean of 32-bit values always
    // fits.
    __asm__("idivl %4" : "=a"(quotient), "=d"(rest) : "a"((Zeq32s)x), "d"((Zeq32s)(x >> 32)), "r"(len) : "cc");
    const Zeq32u twice = 2u * std::abs(rest), whole = len;
    // 7 / 2 gives 3, rest 1: a tie with an odd quotient, so 4. 5 / 2 gives 2, rest 1, and stays 2.
    const bool further = twice > whole || (twice == whole && quotient & 1);
    // The rest decides the direction, as a quotient of 0 has no sign: -3 / 4 becomes -1. The
    // highest value stays, or it would wrap around.
    return further && quotient < highest<Zeq32s> ? quotient + (rest < 0 ? -1 : 1) : quotient;
}

// The mean is rounded to an integer and then scaled; but a sum of 32 bits is scaled up first.
ZeqStatus zeqsMean_32s_Sfs(const Zeq32s* pSrc, int len, Zeq32s* pMean, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, pSrc, single(pMean));
    Zeq64s sum = sum32(pSrc, len)[0];
    // For 2 elements with the sum 5 and factor -1, 10 / 2 gives 5; rounding first would give 2,
    // then 4. A 32-bit sum shifted by up to 31 stays within 64 bits.
    if (scaleFactor < 0 && scaleFactor > -32 && sum == (Zeq32s)sum) {
        const Zeq64s beyond = (Zeq64s)len << 31;
        // These limits saturate the mean beforehand: they are the furthest sums whose truncated
        // quotient still fits into 32 bits, as the division demands.
        sum = std::clamp(sum << -scaleFactor, -beyond, beyond - 1), scaleFactor = 0;
    }
    putScaled(pMean, (Vec<Zeq32s>)_mm_cvtsi32_si128(divided(sum, len)), scaleFactor);
    return ZEQ_OK;
}
