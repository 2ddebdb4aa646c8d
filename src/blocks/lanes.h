// What the formulas of elementary functions are written with, beside the operators of vectors.
#pragma once

#include <algorithm>

#include "blocks/order.h"

namespace zeq {

ZEQ_INLINE Vec<float> absolute(Vec<float> x) { return _mm_and_ps((__m128)_mm_set1_epi32(0x7FFFFFFF), x); }
ZEQ_INLINE Vec<double> absolute(Vec<double> x) {
    return _mm_and_pd((__m128d)_mm_set1_epi64x(0x7FFFFFFFFFFFFFFF), x);
}

// The same for any elements with a sign. The lowest integer takes the magnitude of its neighbour, as it has none.
template <class V> ZEQ_INLINE V magnitude(V x) {
    using T = Lane<V>;
    if constexpr (std::is_floating_point_v<T>) return absolute(x);
    else {
        using Bits = Vec<std::make_unsigned_t<T>>;
        __m128i size = sizeof(T) == 2 ? _mm_abs_epi16((__m128i)x) : _mm_abs_epi32((__m128i)x);
        return (V)smaller((Bits)size, (Bits)splat(highest<T>));
    }
}

ZEQ_INLINE Vec<float> root(Vec<float> x) { return _mm_sqrt_ps(x); }
ZEQ_INLINE Vec<double> root(Vec<double> x) { return _mm_sqrt_pd(x); }

// y, negated where the sign of x is set: the sign of x on what is not negative. A sum of 0 is -0 in some
// rounding modes; absolute() tells that it isn't meant.
ZEQ_INLINE Vec<float> withSignOf(Vec<float> x, Vec<float> y) {
    return _mm_xor_ps(_mm_and_ps(x, _mm_set1_ps(-0.0f)), y);
}
ZEQ_INLINE Vec<double> withSignOf(Vec<double> x, Vec<double> y) {
    return _mm_xor_pd(_mm_and_pd(x, _mm_set1_pd(-0.0)), y);
}

// A half away from zero: cut toward it, the sum is x rounded to the nearest integer, halves away from zero.
template <class F> ZEQ_INLINE Vec<F> halfFurther(Vec<F> x) { return x + withSignOf(x, splat(F(0.5))); }
template <class F> requires std::is_floating_point_v<F> ZEQ_INLINE F halfFurther(F x) {
    return x + (F)__builtin_copysign(0.5, x);
}

// x in the range of D, to become an integer of that type. A NaN becomes the highest, or stays one, of which conversions
// make the lowest integer of 32 bits.
template <class D, class V> ZEQ_INLINE V inRange(V x) {
    using F = Lane<V>;
    return larger(smaller(x, splat(F(highest<D>))), splat(F(lowest<D>)));
}
template <class D, class V> ZEQ_INLINE V inRangeOrNan(V x) {
    if constexpr (std::is_floating_point_v<V>) return std::clamp(x, V(lowest<D>), V(highest<D>));
    else return larger(splat(Lane<V>(lowest<D>)), smaller(splat(Lane<V>(highest<D>)), x));
}

// 0, 1 and so on.
template <class T> ZEQ_INLINE Vec<T> counted() {
    if constexpr (lanes<T> == 4) return Vec<T>{0, 1, 2, 3};
    else return Vec<T>{0, 1};
}

// The nearest integer in every rounding mode.
ZEQ_INLINE Vec<float> nearest(Vec<float> x) {
    return _mm_round_ps(x, _MM_FROUND_TO_NEAREST_INT | _MM_FROUND_NO_EXC);
}
ZEQ_INLINE Vec<double> nearest(Vec<double> x) {
    return _mm_round_pd(x, _MM_FROUND_TO_NEAREST_INT | _MM_FROUND_NO_EXC);
}

// Between types: four elements of each. To integers, the rounding mode in force decides.
ZEQ_INLINE Vec<float> toFloats(Vec<Zeq32s> x) { return _mm_cvtepi32_ps((__m128i)x); }
ZEQ_INLINE Vec<Zeq32s> toIntegers(Vec<float> x) { return (Vec<Zeq32s>)_mm_cvtps_epi32(x); }
ZEQ_INLINE Group<double, 4> toDoubles(Vec<Zeq32s> x) {
#ifdef __clang__
    __asm__("" : "+x"(x));      // or it converts two in memory, of which Debian's emulator reads four
#endif
    return {_mm_cvtepi32_pd((__m128i)x), _mm_cvtepi32_pd(_mm_srli_si128((__m128i)x, 8))};
}
ZEQ_INLINE Vec<Zeq32s> toIntegers(const Group<double, 4>& x) {
    return (Vec<Zeq32s>)_mm_unpacklo_epi64(_mm_cvtpd_epi32(x.part[0]), _mm_cvtpd_epi32(x.part[1]));
}
template <class Rule> ZEQ_INLINE Group<double, 4> eachPart(const Group<double, 4>& x, Rule rule) {
    return {rule(x.part[0]), rule(x.part[1])};
}
ZEQ_INLINE Group<double, 4> widen(Vec<float> x) {
    return {_mm_cvtps_pd(x), _mm_cvtps_pd(_mm_movehl_ps(x, x))};
}
ZEQ_INLINE Vec<float> narrow(const Group<double, 4>& x) {
    return _mm_movelh_ps(_mm_cvtpd_ps(x.part[0]), _mm_cvtpd_ps(x.part[1]));
}

}  // namespace zeq
