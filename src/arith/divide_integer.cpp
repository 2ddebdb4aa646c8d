// Quotients of integers, scaled, rounded and saturated. Of two vectors, the first holds the divisors.
#include <algorithm>

#include "arith/rounded.h"
#include "blocks/forms.h"
#include "blocks/fpenv.h"
#include "blocks/lanes.h"
#include "blocks/parts.h"

namespace {

using namespace zeq;

// A scale factor as the number to multiply by. Above `last`, which each function has of its own, nothing is
// left of any quotient in any rounding mode; 2^64 saturates all but 0.
template <class F> ZEQ_INLINE F factorOf(int scaleFactor, int last) {
    return scaleFactor > last ? 0 : powerOfTwo<F>(-std::max(scaleFactor, -64))[0];
}

// ---- Two vectors -------------------------------------------------------------------------------

template <class F> using Mask = decltype(Vec<F>{} == 0);

// The numbers d and n to n / d * factor. A zero divisor is noted; it gives the highest or the lowest
// value by the sign of n, and 0 for 0. Complex elements with one always become 0.
template <class T, class F> class Quotient {
    Vec<F> factor, beyond = splat<F>(0x1p64), one = splat<F>(1);
    Mask<F>* zeros;

public:
    Quotient(F factor, Mask<F>* zeros) : factor(splat(factor)), zeros(zeros) {}

    ZEQ_INLINE Vec<F> operator()(Vec<F> d, Vec<F> n) const {
        Vec<F> size = d;
        if constexpr (isComplex<T>) {
            n = timesConjugate(n, d);
            size = d * d;
            size += swapParts(size);
        }
        Mask<F> zero = size == 0;
        *zeros |= zero;
        size = zero ? one : size;
        if constexpr (isComplex<T>) return n * (factor / size);
        else return n * (zero ? beyond : factor) / size;
    }
};

// What is cut toward zero is rounded to nearest, halves away from it, if it is lifted by a half first. No quotient
// is so close below a half that the caller's rounding mode could matter.
enum class Lift { none, half };

template <Lift lift, class F, class D, class N, class T>
ZeqStatus divideAs(const T* divisors, const N* dividends, D* dst, int len, F factor) {
    Mask<F> zeros{};
    Quotient<T, F> quotient(factor, &zeros);
    constexpr Fraction fraction = lift == Lift::none ? Fraction::rounded : Fraction::cut;
    mapRounded<F, fraction>(dst, len, [=](auto d, auto n) {
        Vec<F> q = quotient(d, n);
        return lift == Lift::none ? q : halfFurther<F>(q);
    }, divisors, dividends);
    return any(zeros) ? ZEQ_WARN_DIVISION_BY_ZERO : ZEQ_OK;
}

// Single precision rounds as the exact quotient does, as long as that has few digits before the point
// or a small divisor: always for 8u, and up to a factor of 2^4 for the types of 16 bits.
template <int last, Lift lift = Lift::none, class D, class N, class T>
ZeqStatus divide(const T* divisors, const N* dividends, D* dst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, divisors, dividends, dst);
    if constexpr (!isComplex<N> && sizeof(N) <= 2)
        if (sizeof(N) == 1 || scaleFactor >= -4)
            return divideAs<lift>(divisors, dividends, dst, len, factorOf<Zeq32f>(scaleFactor, last));
    return divideAs<lift>(divisors, dividends, dst, len, factorOf<Zeq64f>(scaleFactor, last));
}

template <int last, class T> ZeqStatus divideInMode(const T* divisors, const T* dividends, T* dst, int len,
                                                    ZeqRoundMode mode, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, divisors, dividends, dst);
    ZEQ_REQUIRE(mode >= ZEQ_ROUND_ZERO && mode <= ZEQ_ROUND_AWAY, ZEQ_ERR_ROUND_MODE);
    if (mode == ZEQ_ROUND_AWAY) return divide<last, Lift::half>(divisors, dividends, dst, len, scaleFactor);
    ControlScope rounding(mode == ZEQ_ROUND_NEAR ? roundNearest : roundToZero, roundingField);
    return divide<last>(divisors, dividends, dst, len, scaleFactor);
}

// ---- A vector and a constant -------------------------------------------------------------------

// The element times the rounded reciprocal of the constant. Products of 8u may miss a half that they
// should meet by two units in the last place, so they take the nearest number without those digits.
template <int last, class T> ZeqStatus divideBy(const T* src, T val, T* dst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(val != 0, ZEQ_ERR_ZERO_DIVISOR);
    if constexpr (std::is_same_v<T, Zeq16u>)
        if (val == 1) return zeqsMulC_16u_Sfs(src, val, dst, len, scaleFactor);  // rounds in no other mode
    Vec<Zeq32f> factor = splat(factorOf<Zeq32f>(scaleFactor, last) / val);
    mapRounded<Zeq32f>(dst, len, [=](auto x) {
        Vec<Zeq32f> q = x * factor;
        return sizeof(T) == 1 ? (Vec<Zeq32f>)(((Vec<Zeq32s>)q + 2) & ~3) : q;
    }, src);
    return ZEQ_OK;
}

template <int last> ZeqStatus divideBy(const Zeq16sc* src, Zeq16sc val, Zeq16sc* dst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(val.re != 0 || val.im != 0, ZEQ_ERR_ZERO_DIVISOR);
    Zeq64f re = val.re, im = val.im;
    Vec<Zeq64f> factor = splat(factorOf<Zeq64f>(scaleFactor, last) / (re * re + im * im));
    auto quotient = [=, d = splat(Zeq64fc{re, im})](auto n) { return timesConjugate(n, d) * factor; };
    const bool inAnyMode = scaleFactor < -16;       // to nearest, whatever the caller has set
    ControlScope rounding(roundNearest, inAnyMode ? roundingField : 0, ControlScope::never);
    mapRounded<Zeq64f>(dst, len, quotient, src);
    return ZEQ_OK;
}

ZeqStatus divideReversed(const Zeq16u* src, Zeq16u val, Zeq16u* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    Mask<Zeq32f> zeros{};
    Quotient<Zeq16u, Zeq32f> quotient(1, &zeros);
    mapRounded<Zeq32f>(dst, len, [=, n = splat<Zeq32f>(val)](auto d) { return quotient(d, n); }, src);
    return any(zeros) ? ZEQ_WARN_DIVISION_BY_ZERO : ZEQ_OK;
}

}  // namespace

// The last factor that may leave anything stands in the brackets.
ZEQ_BINARY_SCALED(zeqsDiv_8u, Zeq8u, divide<8>)
ZEQ_BINARY_SCALED(zeqsDiv_16s, Zeq16s, divide<15>)
ZEQ_BINARY_SCALED(zeqsDiv_16u, Zeq16u, divide<16>)
ZEQ_BINARY_SCALED(zeqsDiv_32s, Zeq32s, divide<32>)
ZEQ_BINARY_SCALED(zeqsDiv_16sc, Zeq16sc, divide<32>)
ZeqStatus zeqsDiv_32s16s_Sfs(const Zeq16s* pSrc1, const Zeq32s* pSrc2, Zeq16s* pDst, int len,
                             int scaleFactor) {
    return divide<31>(pSrc1, pSrc2, pDst, len, scaleFactor);
}

ZEQ_CONSTANT_SCALED(zeqsDivC_8u, Zeq8u, divideBy<8>)
ZEQ_CONSTANT_SCALED(zeqsDivC_16s, Zeq16s, divideBy<15>)
ZEQ_CONSTANT_SCALED(zeqsDivC_16u, Zeq16u, divideBy<16>)
ZEQ_CONSTANT_SCALED(zeqsDivC_16sc, Zeq16sc, divideBy<15>)

ZEQ_CONSTANT(zeqsDivCRev_16u, Zeq16u, divideReversed)

#define DIVIDE_IN_MODE(name, T, last)                                                            \
    ZeqStatus name##_Sfs(const T* pSrc1, const T* pSrc2, T* pDst, int len, ZeqRoundMode rndMode, \
                         int scaleFactor) {                                                      \
        return divideInMode<last>(pSrc1, pSrc2, pDst, len, rndMode, scaleFactor);                \
    }                                                                                            \
    ZeqStatus name##_ISfs(const T* pSrc, T* pSrcDst, int len, ZeqRoundMode rndMode, int scaleFactor) { \
        return divideInMode<last>(pSrc, pSrcDst, pSrcDst, len, rndMode, scaleFactor);            \
    }

DIVIDE_IN_MODE(zeqsDiv_Round_8u, Zeq8u, 8)
DIVIDE_IN_MODE(zeqsDiv_Round_16s, Zeq16s, 16)
DIVIDE_IN_MODE(zeqsDiv_Round_16u, Zeq16u, 16)
