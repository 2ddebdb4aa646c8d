// Quotients of floating-point numbers. Of two vectors, the first holds the divisors.
#include <math.h>

#include "arith/multiplicative/product.h"
#include "arith/multiplicative/rounded.h"
#include "blocks/forms.h"
#include "blocks/map.h"

namespace {

using namespace zeq;

// ---- Real numbers ------------------------------------------------------------------------------

// n / d. A zero divisor, whatever its sign, gives an infinity with the sign of n, or a NaN for 0.
template <class T> ZEQ_INLINE Vec<T> realQuotient(Vec<T> n, Vec<T> d, bool* metZero) {
    auto zero = d == 0;
    if (__builtin_expect(_mm_movemask_epi8((__m128i)zero), 0)) {
        *metZero = true;
        Vec<T> infinite = withSign(splat(T(INFINITY)), n), undefined = splat(T(NAN));
        return zero ? ((n == 0) | (n != n) ? undefined : infinite) : n / (zero ? splat(T(1)) : d);
    }
    return n / d;
}

template <class T> ZeqStatus divideReal(const T* divisors, const T* dividends, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, divisors, dividends, dst);
    bool metZero = false;
    map(dst, len, [&](auto d, auto n) { return realQuotient<T>(n, d, &metZero); }, divisors, dividends);
    return metZero ? ZEQ_WARN_DIVISION_BY_ZERO : ZEQ_OK;
}

ZeqStatus divideReversed(const Zeq32f* src, Zeq32f val, Zeq32f* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    bool metZero = false;
    map(dst, len, [&, n = splat(val)](auto d) { return realQuotient<Zeq32f>(n, d, &metZero); }, src);
    return metZero ? ZEQ_WARN_DIVISION_BY_ZERO : ZEQ_OK;
}

// Multiplies by the rounded reciprocal, unless that is infinite.
template <auto multiply, class T> ZeqStatus divideRealBy(const T* src, T val, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(val != 0, ZEQ_ERR_ZERO_DIVISOR);
    T reciprocal = 1 / val;
    if (!isinf(reciprocal)) return multiply(src, reciprocal, dst, len);
    map(dst, len, [d = splat(val)](auto n) { return n / d; }, src);
    return ZEQ_OK;
}

// ---- Complex numbers ---------------------------------------------------------------------------

// The squared magnitude of each element, in both of its parts.
template <class V> ZEQ_INLINE V squaredMagnitude(V v) {
    v *= v;
    return v + swapParts(v);
}

template <class T> struct WiderThan;
template <> struct WiderThan<Zeq32f> { using type = Zeq64f; };
template <> struct WiderThan<Zeq64f> { using type = long double; };

// n / d in a type that holds the square of every T. What is finite over what is not, is 0.
template <class C> ZEQ_INLINE C wideQuotient(C n, C d) {
    using T = Part<C>;
    using Wider = typename WiderThan<T>::type;
    Wider a = n.re, b = n.im, c = d.re, e = d.im, size = c * c + e * e;
    if (isinf(size) && isfinite(n.re) && isfinite(n.im)) return {0, 0};
    return {T((a * c + b * e) / size), T((b * c - a * e) / size)};
}

// Products and quotients of numbers between 2^-limit and 2^limit are exact to their last digits.
template <class T> constexpr int limit = sizeof(T) == 4 ? 60 : 500;

// True where each part of `sizes`, and the greater part of each element of `numbers`, lies between them.
// Of a double, the upper half decides.
template <class T> ZEQ_INLINE bool ordinary(Vec<T> sizes, Vec<T> numbers) {
    constexpr int one = sizeof(T) == 4 ? 127 << 23 : 1023 << 20, power = sizeof(T) == 4 ? 1 << 23 : 1 << 20;
    __m128i least = _mm_set1_epi32(one - limit<T> * power), span = _mm_set1_epi32(2 * limit<T> * power);
    Vec<T> magnitudes = (Vec<T>)((__m128i)numbers & ~(__m128i)-Vec<T>{});
    __m128i greater = _mm_max_epu32((__m128i)magnitudes, (__m128i)swapParts(magnitudes));
    __m128i above = _mm_max_epu32(_mm_sub_epi32((__m128i)sizes, least), _mm_sub_epi32(greater, least));
    __m128i within = _mm_cmpeq_epi32(_mm_min_epu32(above, span), above);
    return sizeof(T) == 4 ? _mm_movemask_ps((__m128)within) == 15 : _mm_movemask_pd((__m128d)within) == 3;
}

template <class C> ZeqStatus divideComplex(const C* divisors, const C* dividends, C* dst, int len) {
    using T = Part<C>;
    ZEQ_REQUIRE_VECTORS(len, divisors, dividends, dst);
    bool metZero = false;
    map(dst, len, [&](auto d, auto n) {
        Vec<T> size = squaredMagnitude(d), q = product<C>(n, conjugate(d));
        if (__builtin_expect(ordinary<T>(size, q), 1)) return q / size;
        C divisor[lanes<C>], element[lanes<C>];
        store(divisor, d), store(element, n);
        for (int i = 0; i < lanes<C>; i++) {
            bool zero = size[i * 2] == 0;
            metZero |= zero;
            element[i] = zero ? C{T(NAN), T(NAN)} : wideQuotient(element[i], divisor[i]);
        }
        return load(element);
    }, divisors, dividends);
    return metZero ? ZEQ_WARN_DIVISION_BY_ZERO : ZEQ_OK;
}

// Multiplies by the conjugate over the squared magnitude.
template <auto multiply, class C> ZeqStatus divideComplexBy(const C* src, C val, C* dst, int len) {
    using T = Part<C>;
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    T size = val.re * val.re + val.im * val.im;
    ZEQ_REQUIRE(size != 0, ZEQ_ERR_ZERO_DIVISOR);
    T inverse = 1 / size;
    C reciprocal = {val.re * inverse, -(val.im * inverse)};
    if (!(size >= twoTo<T>(-limit<T>) && size <= twoTo<T>(limit<T>))) reciprocal = wideQuotient(C{1, 0}, val);
    return multiply(src, reciprocal, dst, len);
}

}  // namespace

ZEQ_BINARY(zeqsDiv_32f, Zeq32f, divideReal)
ZEQ_BINARY(zeqsDiv_64f, Zeq64f, divideReal)
ZEQ_BINARY(zeqsDiv_32fc, Zeq32fc, divideComplex)
ZEQ_BINARY(zeqsDiv_64fc, Zeq64fc, divideComplex)

ZEQ_CONSTANT(zeqsDivC_32f, Zeq32f, divideRealBy<zeqsMulC_32f>)
ZEQ_CONSTANT(zeqsDivC_64f, Zeq64f, divideRealBy<zeqsMulC_64f>)
ZEQ_CONSTANT(zeqsDivC_32fc, Zeq32fc, divideComplexBy<zeqsMulC_32fc>)
ZEQ_CONSTANT(zeqsDivC_64fc, Zeq64fc, divideComplexBy<zeqsMulC_64fc>)

ZEQ_CONSTANT(zeqsDivCRev_32f, Zeq32f, divideReversed)
