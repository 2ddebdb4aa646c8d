// The one rule of all integer arithmetic: the exact result times 2^-scaleFactor, rounded to nearest
// with halves to the even neighbour, saturated to the output type. Every int is a scale factor.
//
// A family computes the exact result, in lanes that hold it; `scale` makes the output of it:
//
//     zeq::withScale<Zeq32s, Zeq16s>(scaleFactor, [&](auto scale) {
//         zeq::mapBy<8>(pDst, len, [=](auto a, auto b) { return scale(product(a, b)); }, pSrc1, pSrc2);
//     });
//
// The loop is compiled once for each kind of scaling, so nothing is decided per element. Zeq32s names
// the lanes that `product` gives, a register or a Wide of two. The output has their width or half of it.
//   - Products of 8u stand in Zeq16u, of 16s in Zeq32s, of 16u in Zeq32u, of 32s in Zeq64s.
//   - Complex products stand there as well. One of them is too large by one: 2^31, or 2^63. The highest
//     value in its place gives the same output for every scale factor.
//   - Sums are a bit longer than their terms: sum() and difference() give a Sum<T>, which keeps that
//     bit, and withScale<Sum<T>, T> takes it from there. The terms may be products.
#pragma once

#include <limits>
#include <type_traits>

#include "blocks/vec.h"

namespace zeq {

template <class T> constexpr T lowest = std::numeric_limits<T>::lowest();
template <class T> constexpr T highest = std::numeric_limits<T>::max();
template <class T> constexpr bool isSigned = std::is_signed_v<T>;
template <class T> constexpr int width = 8 * sizeof(T);

// ---- What the instruction set lacks ------------------------------------------------------------

// v > limit. Unsigned lanes compare by v >= limit only: there the limit is given one higher.
template <class T> constexpr int orEqual = isSigned<T> ? 0 : 1;
template <class T> ZEQ_INLINE Vec<T> exceeds(Vec<T> v, Vec<T> limit) {
    if constexpr (isSigned<T>) return (Vec<T>)(v > limit);
    else return (Vec<T>)(v >= limit);
}

// v >> count in lanes of any width, by up to the full width where they are unsigned.
template <class T> class ShiftRight {
    __m128i count;
    Vec<T> mask;  // 8-bit lanes: the bits that are no neighbour's; signed 64-bit lanes: the sign's new place

public:
    explicit ShiftRight(int n) : count(_mm_cvtsi32_si128(n)), mask() {
        if constexpr (sizeof(T) == 1) mask = splat(T(0xFF >> n));
        if constexpr (sizeof(T) == 8 && isSigned<T>) mask = splat(T(1) << (63 - n));
    }
    ZEQ_INLINE Vec<T> operator()(Vec<T> v) const {
        __m128i x = (__m128i)v;
        if constexpr (sizeof(T) == 1) return (Vec<T>)_mm_srl_epi16(x, count) & mask;
        if constexpr (sizeof(T) == 2) return (Vec<T>)(isSigned<T> ? _mm_sra_epi16(x, count) : _mm_srl_epi16(x, count));
        if constexpr (sizeof(T) == 4) return (Vec<T>)(isSigned<T> ? _mm_sra_epi32(x, count) : _mm_srl_epi32(x, count));
        if constexpr (sizeof(T) == 8) return ((Vec<T>)_mm_srl_epi64(x, count) ^ mask) - mask;
    }
};

// ---- Exact results, and how they saturate ------------------------------------------------------

// A sum or difference of two T, which takes one bit more than T has.
template <class T> struct Sum {
    Vec<T> saturated;
    Vec<T> half;  // rounded down
    Vec<T> odd;   // the lowest bit, which half has lost; the other bits mean nothing
};

template <class T> ZEQ_INLINE Sum<T> sum(Vec<T> a, Vec<T> b) {
    __m128i x = (__m128i)a, y = (__m128i)b;
    Vec<T> saturated;
    if constexpr (sizeof(T) == 1) saturated = (Vec<T>)(isSigned<T> ? _mm_adds_epi8(x, y) : _mm_adds_epu8(x, y));
    else if constexpr (sizeof(T) == 2) saturated = (Vec<T>)(isSigned<T> ? _mm_adds_epi16(x, y) : _mm_adds_epu16(x, y));
    else {
        static_assert(isSigned<T>);
        saturated = a + b;
        saturated = ((a ^ saturated) & (b ^ saturated)) < 0 ? a >> (width<T> - 1) ^ highest<T> : saturated;
    }
    return {saturated, (a & b) + ((a ^ b) >> 1), a ^ b};
}

// a - b. Where T is unsigned, a negative difference counts as 0, which is what it gives in the end.
template <class T> ZEQ_INLINE Sum<T> difference(Vec<T> a, Vec<T> b) {
    __m128i x = (__m128i)a, y = (__m128i)b;
    Vec<T> saturated;
    if constexpr (sizeof(T) == 1) saturated = (Vec<T>)(isSigned<T> ? _mm_subs_epi8(x, y) : _mm_subs_epu8(x, y));
    else if constexpr (sizeof(T) == 2) saturated = (Vec<T>)(isSigned<T> ? _mm_subs_epi16(x, y) : _mm_subs_epu16(x, y));
    else {
        static_assert(isSigned<T>);
        saturated = a - b;
        saturated = ((a ^ b) & (a ^ saturated)) < 0 ? a >> (width<T> - 1) ^ highest<T> : saturated;
    }
    if constexpr (isSigned<T>) return {saturated, ((a ^ b) >> 1) - (~a & b), a ^ b};
    else return {saturated, saturated >> 1, saturated};
}

template <class V> using Lane = std::remove_cvref_t<decltype(std::declval<V&>()[0])>;

// Two registers as one with lanes of half the width.
template <class D, class V> ZEQ_INLINE Vec<D> pack(V low, V high) {
    using E = Lane<V>;
    static_assert(sizeof(E) == 2 * sizeof(D));
    if constexpr (!isSigned<E>) {  // the instructions below take them as signed
        V most = splat<E>(highest<D>);
        low = low < most ? low : most, high = high < most ? high : most;
    }
    __m128i a = (__m128i)low, b = (__m128i)high;
    if constexpr (sizeof(D) == 1) return (Vec<D>)(isSigned<D> ? _mm_packs_epi16(a, b) : _mm_packus_epi16(a, b));
    if constexpr (sizeof(D) == 2) return (Vec<D>)(isSigned<D> ? _mm_packs_epi32(a, b) : _mm_packus_epi32(a, b));
    if constexpr (sizeof(D) == 4) {
        static_assert(isSigned<D> && isSigned<E>);
        Vec<D> value = (Vec<D>)_mm_shuffle_ps((__m128)a, (__m128)b, 0x88);
        Vec<D> above = (Vec<D>)_mm_shuffle_ps((__m128)a, (__m128)b, 0xDD);
        return above == value >> 31 ? value : above >> 31 ^ highest<D>;
    }
}

// ---- The kinds of scaling ----------------------------------------------------------------------

// Factor 0. Takes whatever holds exact results: a register, two of them, sums.
template <class D> struct Saturate {
    template <class Exact> ZEQ_INLINE Vec<D> operator()(const Exact& exact) const {
        if constexpr (requires { exact.saturated; }) return exact.saturated;
        else if constexpr (requires { exact.part; }) return pack<D>(exact.part[0], exact.part[1]);
        else if constexpr (sizeof(Lane<Exact>) == sizeof(D)) return exact;
        else return pack<D>(exact, exact);
    }
};

// Factors below 0: what saturates before the shift would saturate after it as well.
template <class D> class ScaleUp {
    int shift;
    Vec<D> from, to, ones;  // the values that the shift leaves in range; the bits that it frees

public:
    explicit ScaleUp(int scaleFactor) {
        if (scaleFactor > 0) {  // nothing is left of any value
            shift = 0, from = to = ones = Vec<D>{};
            return;
        }
        int most = isSigned<D> ? width<D> - 1 : width<D>;
        shift = scaleFactor < -most ? most : -scaleFactor;
        from = splat(D(lowest<D> >> shift)), to = splat(D((Zeq64u)highest<D> >> shift));
        ones = splat(D(((Zeq64u)1 << shift) - 1));
    }
    template <class Exact> ZEQ_INLINE Vec<D> operator()(const Exact& exact) const {
        Vec<D> v = Saturate<D>()(exact), kept = v < to ? v : to;
        if constexpr (isSigned<D>) kept = kept > from ? kept : from;
        __m128i x = (__m128i)kept, count = _mm_cvtsi32_si128(shift);
        Vec<D> shifted = (Vec<D>)(sizeof(D) == 8 ? _mm_sll_epi64(x, count) : sizeof(D) == 4 ? _mm_sll_epi32(x, count)
                                                                           : _mm_sll_epi16(x, count));
        if constexpr (sizeof(D) == 1 && isSigned<D>) shifted &= ~ones;  // a negative neighbour's bits
        return shifted | (exceeds<D>(v, to + orEqual<D>) & ones);
    }
};

// Factors above 0, for lanes of type E. A sum comes as its half, so its shift is one less.
template <class D, class E> class ScaleDown {
    ShiftRight<E> shift;
    Vec<E> below, tie;

    ZEQ_INLINE Vec<E> round(Vec<E> v, Vec<E> odd = Vec<E>{}) const {
        Vec<E> floor = shift(v);
        return floor - exceeds<E>(v & below, tie - ((floor | odd) & 1));
    }

public:
    explicit ScaleDown(int count)
        : shift(count), below(splat(E((std::make_unsigned_t<E>)-1 >> (width<E> - count)))),
          tie(splat<E>(((Zeq64u)1 << (count - 1)) + orEqual<E>)) {}

    template <class Exact> ZEQ_INLINE Vec<D> operator()(const Exact& exact) const {
        if constexpr (requires { exact.half; }) return round(exact.half, exact.odd);
        else if constexpr (requires { exact.part; }) return pack<D>(round(exact.part[0]), round(exact.part[1]));
        else return Saturate<D>()(round(exact));
    }
};

// Factor 1 for sums, where a half is all that can be lost.
template <class D> struct Halve {
    ZEQ_INLINE Vec<D> operator()(const Sum<D>& exact) const {
        Vec<D> even = exact.half + (exact.half & exact.odd & 1);
        return even > exact.half ? even : exact.half;  // the highest difference rounds out of range
    }
};

// ---- The rule ----------------------------------------------------------------------------------

// Calls loop(scale) with the scaling that scaleFactor asks for.
template <class Exact, class D, class Loop> ZEQ_INLINE void withScale(int scaleFactor, Loop loop) {
    constexpr bool sums = std::is_same_v<Exact, Sum<D>>;
    using E = std::conditional_t<sums, D, Exact>;
    constexpr int most = isSigned<E> ? width<E> - 1 : width<E>;  // beyond, everything rounds to 0
    if (scaleFactor == 0) return loop(Saturate<D>());
    if constexpr (sums) {
        if (scaleFactor == 1) return loop(Halve<D>());
    }
    if (scaleFactor > 0 && scaleFactor - sums <= most) return loop(ScaleDown<D, E>(scaleFactor - sums));
    loop(ScaleUp<D>(scaleFactor));
}

}  // namespace zeq
