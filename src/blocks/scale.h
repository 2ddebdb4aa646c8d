// The one rule of all integer arithmetic: the exact result times 2^-scaleFactor, rounded to nearest
// with halves to the even neighbour, saturated to the output type. Every int is a scale factor.
//
// A family states the exact result, and names the lanes that hold it:
//
//     auto rule = [](auto a, auto b) { return product(a, b); };
//     return zeq::applyScaled<Zeq32s>(pDst, len, scaleFactor, rule, pSrc1, pSrc2);
//
// That may be a register of them or a Wide of two; the output has their width or half of it. The loop
// is compiled once for each kind of scaling, so nothing is decided per element.
//   - Products of 8u stand in Zeq16u, of 16s in Zeq32s, of 16u in Zeq32u, of 32s in Zeq64s. Where they
//     leave some of the lanes' range unused, UpTo<Zeq32s, 1 << 30> says so and takes fewer instructions.
//   - Complex products stand there as well. One of them is too large by one: 2^31, or 2^63. The highest
//     value in its place gives the same output for every scale factor.
//   - Sums are a bit longer than their terms: sum() and difference() give a Sum<T>, which keeps that
//     bit, and applyScaled<Sum<T>> takes it from there. The terms may be products.
#pragma once

#include <bit>
#include <type_traits>

#include "blocks/map.h"
#include "blocks/order.h"

namespace zeq {

template <class T> constexpr bool isSigned = std::is_signed_v<T>;
template <class T> constexpr int width = 8 * sizeof(T);

// ---- What the instruction set lacks ------------------------------------------------------------

// The same lanes without a sign: their sums and differences wrap around, those of signed ones must not
// leave the range.
template <class V> using Unsigned = Vec<std::make_unsigned_t<Lane<V>>>;

// v > limit. Unsigned lanes compare by v >= limit only: there the limit is given one higher.
template <class T> constexpr int orEqual = isSigned<T> ? 0 : 1;
template <class T> ZEQ_INLINE Vec<T> exceeds(Vec<T> v, Vec<T> limit) {
    if constexpr (isSigned<T>) return (Vec<T>)(v > limit);
    else return (Vec<T>)(v >= limit);
}

// v << count and v >> count in lanes of any width, by up to the full width where they are unsigned. Moved right by that
// and more, signed lanes of 16 and 32 bits hold copies of the sign. Signed 8-bit lanes must not be moved right: they
// would lose it.
template <class T> class ShiftLeft {
    __m128i count;
    Vec<T> mask;  // 8-bit lanes: the bits that are no neighbour's

public:
    explicit ShiftLeft(int n) : count(_mm_cvtsi32_si128(n)), mask() {
        if constexpr (sizeof(T) == 1) mask = splat(T(0xFF << n));
    }
    ZEQ_INLINE Vec<T> operator()(Vec<T> v) const {
        __m128i x = (__m128i)v;
        if constexpr (sizeof(T) == 1) return (Vec<T>)_mm_sll_epi16(x, count) & mask;
        if constexpr (sizeof(T) == 2) x = _mm_sll_epi16(x, count);
        if constexpr (sizeof(T) == 4) x = _mm_sll_epi32(x, count);
        if constexpr (sizeof(T) == 8) x = _mm_sll_epi64(x, count);
        return (Vec<T>)x;
    }
};
template <class T> class ShiftRight {
    __m128i count;
    Vec<T> mask;  // 8-bit lanes: the bits that are no neighbour's; signed 64-bit lanes: the sign's new place

public:
    explicit ShiftRight(int n) : count(_mm_cvtsi32_si128(n)), mask() {
        if constexpr (sizeof(T) == 1) mask = splat(T(0xFF >> n));
        if constexpr (sizeof(T) == 8 && isSigned<T>) mask = (Vec<T>)_mm_srl_epi64((__m128i)splat(lowest<T>), count);
    }
    ZEQ_INLINE Vec<T> operator()(Vec<T> v) const {
        __m128i x = (__m128i)v;
        if constexpr (sizeof(T) == 1) return (Vec<T>)_mm_srl_epi16(x, count) & mask;
        if constexpr (sizeof(T) == 2) x = isSigned<T> ? _mm_sra_epi16(x, count) : _mm_srl_epi16(x, count);
        if constexpr (sizeof(T) == 4) x = isSigned<T> ? _mm_sra_epi32(x, count) : _mm_srl_epi32(x, count);
        if constexpr (sizeof(T) == 8) return ((Vec<T>)_mm_srl_epi64(x, count) ^ mask) - mask;
        return (Vec<T>)x;
    }
};

// The bits of x, moved down in every lane, with zeros above them. Numbers that depend on a scale factor are made so, as
// 32-bit code takes long to shift 64 bits in other registers.
template <class T> ZEQ_INLINE Vec<T> moveDown(T x, int count) {
    using U = std::make_unsigned_t<T>;
    return (Vec<T>)ShiftRight<U>(count)(splat((U)x));
}

// The highest value where a + b left the range upwards, the lowest where it left it downwards. It has
// left the range unless it is below a where b is negative, and only there.
template <class V> ZEQ_INLINE V addSaturated(V a, V b) {
    using T = Lane<V>;
    __m128i x = (__m128i)a, y = (__m128i)b;
    if constexpr (sizeof(T) == 1) return (V)(isSigned<T> ? _mm_adds_epi8(x, y) : _mm_adds_epu8(x, y));
    else if constexpr (sizeof(T) == 2) return (V)(isSigned<T> ? _mm_adds_epi16(x, y) : _mm_adds_epu16(x, y));
    else if constexpr (!isSigned<T>) return a + smaller(b, ~a);
    else {
        V sum = (V)((Unsigned<V>)a + (Unsigned<V>)b), negative = b >> (width<T> - 1);
        return ((sum < a) ^ negative) < 0 ? negative ^ highest<T> : sum;
    }
}
template <class V> ZEQ_INLINE V subtractSaturated(V a, V b) {
    using T = Lane<V>;
    __m128i x = (__m128i)a, y = (__m128i)b;
    if constexpr (sizeof(T) == 1) return (V)(isSigned<T> ? _mm_subs_epi8(x, y) : _mm_subs_epu8(x, y));
    else if constexpr (sizeof(T) == 2) return (V)(isSigned<T> ? _mm_subs_epi16(x, y) : _mm_subs_epu16(x, y));
    else if constexpr (!isSigned<T>) return a - smaller(b, a);
    else {
        V difference = (V)((Unsigned<V>)a - (Unsigned<V>)b), negative = b >> (width<T> - 1);
        return ((difference > a) ^ negative) < 0 ? negative ^ lowest<T> : difference;
    }
}

// ---- Exact results -----------------------------------------------------------------------------

// A sum or difference of two T, which takes one bit more than T has.
template <class T> struct Sum {
    Vec<T> saturated;
    Vec<T> half;  // rounded down
    Vec<T> odd;   // the lowest bit, which half has lost; the other bits mean nothing
};

template <class V> ZEQ_INLINE Sum<Lane<V>> sum(V a, V b) {
    return {addSaturated(a, b), (a & b) + ((a ^ b) >> 1), a ^ b};
}

// a - b. Where T is unsigned, a negative difference counts as 0, which is what it gives in the end.
template <class V> ZEQ_INLINE Sum<Lane<V>> difference(V a, V b) {
    V saturated = subtractSaturated(a, b);
    if constexpr (isSigned<Lane<V>>) return {saturated, ((a ^ b) >> 1) - (~a & b), a ^ b};
    else return {saturated, saturated >> 1, saturated};
}

// Lanes of type E whose magnitudes are `most` or less.
template <class E, E most> struct UpTo;

// What a family's name for its exact results says: their lanes and their largest magnitude.
template <class E> struct ExactRange {
    using Lanes = E;
    static constexpr Zeq64u most = isSigned<E> ? (Zeq64u)highest<E> + 1 : highest<E>;
};
template <class E, E limit> struct ExactRange<UpTo<E, limit>> {
    using Lanes = E;
    static constexpr Zeq64u most = limit;
};

// Two registers as one with lanes of half the width.
template <class D, class V> ZEQ_INLINE Vec<D> pack(V low, V high) {
    using E = Lane<V>;
    static_assert(sizeof(E) == 2 * sizeof(D));
    if constexpr (!isSigned<E>) {  // the instructions below take them as signed
        V most = splat<E>(highest<D>);
        low = smaller(low, most), high = smaller(high, most);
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
    ShiftLeft<D> shift;
    Vec<D> to;  // the highest value that the shift leaves in range; the lowest is ~to, or 0

public:
    explicit ScaleUp(int count) : shift(count), to(moveDown(highest<D>, count)) {}

    template <class Exact> ZEQ_INLINE Vec<D> operator()(const Exact& exact) const {
        Vec<D> v = Saturate<D>()(exact), above = exceeds<D>(v, to + orEqual<D>);
        if constexpr (isSigned<D>) return above ? splat(highest<D>) : shift(larger(v, ~to));
        else return shift(v) | above;
    }
};

// Factors so high that nothing is left.
template <class D> struct ScaleAway {
    template <class Exact> ZEQ_INLINE Vec<D> operator()(const Exact&) const { return Vec<D>{}; }
};

// Bit 0 says that an exact half goes up to the higher neighbour. `floor` is the lower one.
template <ZeqRoundMode mode, class E> ZEQ_INLINE Vec<E> halfGoesUp(Vec<E> value, Vec<E> floor) {
    if constexpr (mode == ZEQ_ROUND_NEAR) return floor;
    Vec<E> negative = (Vec<E>)(value < 0);
    return mode == ZEQ_ROUND_ZERO ? negative : ~negative;
}

// Factors above 0, for lanes of type E. A sum comes as its half, so its shift is one less.
template <class D, class E, ZeqRoundMode mode> class ScaleDown {
    static constexpr bool truncates = mode == ZEQ_ROUND_ZERO;
    ShiftRight<E> shift;
    Vec<E> below, almostHalf;

    ZEQ_INLINE Vec<E> round(Vec<E> v, Vec<E> odd = Vec<E>{}) const {
        Vec<E> floor = shift(v);
        if constexpr (truncates && !isSigned<E>) return floor;
        else if constexpr (truncates) return floor - ((v < 0) & ((v & below) > -(odd & 1)));
        else {
            Vec<E> halfStays = ~(halfGoesUp<mode, E>(v, floor) | odd) & 1;
            return floor - exceeds<E>(v & below, almostHalf + halfStays);
        }
    }

public:
    explicit ScaleDown(int count)
        : shift(count), below(moveDown<E>(-1, width<E> - count)),
          almostHalf((Vec<E>)((Unsigned<Vec<E>>)below >> 1) + orEqual<E>) {}

    template <class Exact> ZEQ_INLINE Vec<D> operator()(const Exact& exact) const {
        if constexpr (requires { exact.half; }) return round(exact.half, exact.odd);
        else if constexpr (requires { exact.part; }) return pack<D>(round(exact.part[0]), round(exact.part[1]));
        else return Saturate<D>()(round(exact));
    }
};

// The same to nearest, for exact results to which half a unit of the output can be added within range.
template <class D, class E> class ScaleDownQuickly {
    ShiftRight<E> shift;
    Vec<E> unit, almostHalf;

    // A half goes up from an odd output alone. An output has lost a bit at least, so that it is no longer
    // large enough to look negative.
    ZEQ_INLINE auto round(Vec<E> v) const {
        Vec<E> odd = (Vec<E>)((v & unit) == unit);
        return (Vec<std::make_signed_t<E>>)shift(v + almostHalf - odd);
    }

public:
    explicit ScaleDownQuickly(int count)
        : shift(count), unit(moveDown<E>(-1, width<E> - count) + 1),
          almostHalf(moveDown<E>(-1, width<E> - count + 1)) {}

    template <class Exact> ZEQ_INLINE Vec<D> operator()(const Exact& exact) const {
        if constexpr (requires { exact.part; }) return pack<D>(round(exact.part[0]), round(exact.part[1]));
        else return Saturate<D>()(round(exact));
    }
};

// Factor 1 for sums, where a half is all that can be lost.
template <class D, ZeqRoundMode mode> struct Halve {
    ZEQ_INLINE Vec<D> operator()(const Sum<D>& exact) const {
        Vec<D> half = exact.half, up = halfGoesUp<mode, D>(half, half) & exact.odd & 1;
        Vec<D> rounded = (Vec<D>)((Unsigned<Vec<D>>)half + (Unsigned<Vec<D>>)up);
        return larger(rounded, half);  // the highest difference leaves the range
    }
};

// ---- The rule ----------------------------------------------------------------------------------

// The largest factor at which a result can differ from 0.
template <class Exact> constexpr int largestFactor = std::bit_width(ExactRange<Exact>::most - 1);
template <class T> constexpr int largestFactor<Sum<T>> = largestFactor<T> + 1;

template <class D, ZeqRoundMode mode, class Exact, class Loop>
ZEQ_INLINE void withScaleDown(int scaleFactor, Loop loop) {
    if constexpr (std::is_same_v<Exact, Sum<D>>) {
        if (scaleFactor == 1) loop(Halve<D, mode>());
        else loop(ScaleDown<D, D, mode>(scaleFactor - 1));
    } else {
        using E = typename ExactRange<Exact>::Lanes;
        constexpr Zeq64u most = ExactRange<Exact>::most, room = most < highest<E> ? highest<E> - most : 0;
        if constexpr (mode == ZEQ_ROUND_NEAR && room > 0) {
            constexpr int largestQuick = std::bit_width(room);
            if (scaleFactor <= largestQuick) return loop(ScaleDownQuickly<D, E>(scaleFactor));
        }
        loop(ScaleDown<D, E, mode>(scaleFactor));
    }
}

// Calls loop(scale) with the scaling that scaleFactor asks for.
template <class Exact, class D, class Loop> ZEQ_INLINE void withScale(int scaleFactor, Loop loop) {
    if (scaleFactor == 0) loop(Saturate<D>());
    else if (scaleFactor < 0) loop(ScaleUp<D>(-std::max(scaleFactor, -std::numeric_limits<D>::digits)));
    else if (scaleFactor <= largestFactor<Exact>) withScaleDown<D, ZEQ_ROUND_NEAR, Exact>(scaleFactor, loop);
    else loop(ScaleAway<D>());
}

// The same with the rounding of the caller's choice; modes without a name round as ZEQ_ROUND_AWAY.
template <class Exact, class D, class Loop>
ZEQ_INLINE void withScale(int scaleFactor, ZeqRoundMode mode, Loop loop) {
    constexpr int largest = largestFactor<Exact>;
    if (mode != ZEQ_ROUND_NEAR && mode != ZEQ_ROUND_ZERO && scaleFactor == largest + 1 && isSigned<D>)
        scaleFactor = largest, mode = ZEQ_ROUND_ZERO;  // only the lowest value is a half there, and gives -1
    if (mode == ZEQ_ROUND_NEAR || scaleFactor <= 0 || scaleFactor > largest)
        withScale<Exact, D>(scaleFactor, loop);
    else if (mode == ZEQ_ROUND_ZERO) withScaleDown<D, ZEQ_ROUND_ZERO, Exact>(scaleFactor, loop);
    else withScaleDown<D, ZEQ_ROUND_AWAY, Exact>(scaleFactor, loop);
}

// apply() with the rule's results scaled, unless Exact is void: floats have no scale factor.
template <class Exact, class D, class Rule, class... S>
ZEQ_INLINE ZeqStatus applyScaled(D* dst, int len, int scaleFactor, Rule rule, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    if constexpr (std::is_void_v<Exact>) map(dst, len, rule, src...);
    else withScale<Exact, Part<D>>(scaleFactor, [=](auto scale) {
        map(dst, len, [=](auto... v) { return scale(rule(v...)); }, src...);
    });
    return ZEQ_OK;
}

}  // namespace zeq
