// What a register of one element type is in another: the steps that every conversion is made of.
//
// A value goes up, to lanes that hold it exactly, and comes down again, saturated. Three-byte integers
// and half precision differ from other types in these two steps only.
#pragma once

#include "blocks/lanes.h"
#include "blocks/order.h"
#include "blocks/scale.h"

namespace zeq {

// Half precision. The public header knows only its bits.
struct Half { Zeq16u bits; };
template <> struct PartOf<Half> { using type = Zeq16u; };

template <class T> constexpr bool is24Bit = sizeof(T) == 3;

// 2^n in every lane, for exponents of normal numbers.
template <class F> ZEQ_INLINE Vec<F> powerOfTwo(int n) {
    using Limits = std::numeric_limits<F>;
    __m128i upper = _mm_set1_epi32((n + Limits::max_exponent - 1) << (Limits::digits - 1) % 32);
    return (Vec<F>)(sizeof(F) == 4 ? upper : _mm_slli_epi64(upper, 32));
}

// v * 2^-scaleFactor for every factor: two multipliers make up any power of two in reach, and neither turns
// 0 or infinity into a NaN.
template <class F> struct ScaledBy {
    Vec<F> first, second;

    explicit ScaledBy(int scaleFactor) {
        constexpr int most = 2 * (std::numeric_limits<F>::max_exponent - 2);
        int factor = std::clamp(scaleFactor, -most, most), half = factor / 2;
        first = powerOfTwo<F>(-half), second = powerOfTwo<F>(half - factor);
    }
    ZEQ_INLINE Vec<F> operator()(Vec<F> v) const { return v * first * second; }
};

// ---- Up ----------------------------------------------------------------------------------------

// Four three-byte elements: each in the upper bytes of a lane, then moved down with its sign or zeros.
template <class S> ZEQ_INLINE __m128i from24Bit(__m128i v) {
    const __m128i upper = _mm_setr_epi8(-1, 0, 1, 2, -1, 3, 4, 5, -1, 6, 7, 8, -1, 9, 10, 11);
    v = _mm_shuffle_epi8(v, upper);
    return std::is_same_v<S, Zeq24s> ? _mm_srai_epi32(v, 8) : _mm_srli_epi32(v, 8);
}

// A single's exponent field has three more bits and starts 112 lower. The product makes up for that,
// for subnormal values too.
ZEQ_INLINE __m128 fromHalf(__m128i v) {
    using Bits = Vec<Zeq32s>;
    constexpr Zeq32s exponent = 31 << 23;
    Bits moved = ((Bits)_mm_cvtepi16_epi32(v) << 13) & (Zeq32s)0x8FFFE000;
    Bits notFinite = (Bits)((moved & exponent) == exponent) & 0x7F800000;
    return (__m128)(moved | notFinite) * 0x1p112f;
}

// The first elements of v, as many as fill a register of D. A 32-bit integer may have to be rounded to
// become a single; nothing else is.
template <class D, class S> ZEQ_INLINE Vec<D> widened(Vec<S> v) {
    __m128i x = (__m128i)v;
    if constexpr (std::is_same_v<S, D>) return v;
    else if constexpr (std::is_same_v<S, Half>) return (Vec<D>)fromHalf(x);
    else if constexpr (std::is_same_v<S, Zeq32f>) return (Vec<D>)_mm_cvtps_pd((__m128)v);
    else if constexpr (std::is_floating_point_v<D>) {
        __m128i integers = (__m128i)widened<Zeq32s, S>(v);
        if constexpr (sizeof(D) == 4) return (Vec<D>)_mm_cvtepi32_ps(integers);
        else return toDoubles((Vec<Zeq32s>)integers).part[0];
    } else {
        if constexpr (is24Bit<S>) return (Vec<D>)from24Bit<S>(x);
        else if constexpr (sizeof(S) == 2) x = isSigned<S> ? _mm_cvtepi16_epi32(x) : _mm_cvtepu16_epi32(x);
        else if constexpr (sizeof(D) == 2) x = isSigned<S> ? _mm_cvtepi8_epi16(x) : _mm_cvtepu8_epi16(x);
        else x = isSigned<S> ? _mm_cvtepi8_epi32(x) : _mm_cvtepu8_epi32(x);
        return (Vec<D>)x;
    }
}

// All elements of v, in two registers with lanes of twice the width.
template <class D, class S> ZEQ_INLINE Wide<D, 2> allWidened(Vec<S> v) {
    return {{widened<D, S>(v), widened<D, S>((Vec<S>)_mm_srli_si128((__m128i)v, 8))}};
}

// ---- Down --------------------------------------------------------------------------------------

// The range of D within 32-bit integers.
template <class D> constexpr Zeq32s bottom = (Zeq32s)lowest<D>;
template <class D> constexpr Zeq32s top = (Zeq32s)highest<D>;
template <> inline constexpr Zeq32s bottom<Zeq24u> = 0;
template <> inline constexpr Zeq32s top<Zeq24u> = 0xFFFFFF;
template <> inline constexpr Zeq32s bottom<Zeq24s> = -0x800000;
template <> inline constexpr Zeq32s top<Zeq24s> = 0x7FFFFF;

template <class D, class V> ZEQ_INLINE Vec<D> to24Bit(V v) {
    v = smaller(v, splat<Lane<V>>(top<D>));
    if constexpr (isSigned<Lane<V>>) v = larger(v, splat<Lane<V>>(bottom<D>));
    const __m128i lower = _mm_setr_epi8(0, 1, 2, 4, 5, 6, 8, 9, 10, 12, 13, 14, -1, -1, -1, -1);
    return (Vec<D>)_mm_shuffle_epi8((__m128i)v, lower);
}

// N elements of D from registers of 32-bit integers; at(k) gives the k-th.
template <class D, int N, class At> ZEQ_INLINE Vec<D> narrowed(At at) {
    if constexpr (is24Bit<D>) return to24Bit<D>(at(0));
    else if constexpr (sizeof(D) == 4) return (Vec<D>)at(0);
    else if constexpr (sizeof(D) == 2) return pack<D>(at(0), at(1));
    else {
        Vec<Zeq16s> low = pack<Zeq16s>(at(0), at(1));
        return pack<D>(low, N == 16 ? pack<Zeq16s>(at(2), at(3)) : low);
    }
}

}  // namespace zeq
