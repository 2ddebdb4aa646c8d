// Integer vectors whose results are computed in floating point, then rounded and saturated.
//
//     mapRounded<Zeq32f>(pDst, len, [=](auto x) { return x * factor; }, pSrc);
//
// The rule sees registers of the type that is named first; in Zeq64f, one holds a complex element. Its
// results are rounded in the mode that the SSE unit is in. What map() promises holds here too.
#pragma once

#include "blocks/fpenv.h"
#include "blocks/map.h"
#include "blocks/order.h"
#include "blocks/scale.h"

namespace zeq {

// 2^n, for every n that the type can hold.
template <class F> ZEQ_INLINE F twoTo(int n) {
    if constexpr (sizeof(F) == 4) return bits<F>((n + 127) << 23);
    else return bits<F>((Zeq64u)(n + 1023) << 52);
}

// A number that is not negative, with the sign of another.
template <class V> ZEQ_INLINE V withSign(V number, V sign) {
    return (V)((__m128i)number | ((__m128i)sign & (__m128i)-V{}));
}

// ---- Elements as lanes of 32 bits and back, eight parts at a time --------------------------------

template <class T> ZEQ_INLINE Vec<Zeq32s> lowLanes(__m128i v) {
    if constexpr (sizeof(T) == 1) return (Vec<Zeq32s>)_mm_cvtepu8_epi32(v);
    else return (Vec<Zeq32s>)(isSigned<T> ? _mm_cvtepi16_epi32(v) : _mm_cvtepu16_epi32(v));
}
template <class T> ZEQ_INLINE Wide<Zeq32s, 2> asLanes(Vec<T> v) {
    __m128i x = (__m128i)v;
    return {{lowLanes<Part<T>>(x), lowLanes<Part<T>>(_mm_srli_si128(x, 4 * sizeof(Part<T>)))}};
}
template <class T> ZEQ_INLINE Wide<T, 2> asLanes(Wide<T, 2> v) { return v; }

template <class D> ZEQ_INLINE auto asElements(Vec<Zeq32s> low, Vec<Zeq32s> high) {
    if constexpr (sizeof(Part<D>) == 4) return Wide<D, 2>{{low, high}};
    else if constexpr (sizeof(Part<D>) == 2) return pack<Part<D>>(low, high);
    else {
        Vec<Zeq16s> words = pack<Zeq16s>(low, high);
        return pack<D>(words, words);
    }
}

// ---- The loop ----------------------------------------------------------------------------------

// Four integers, or four floats, to F: the lower half of them where two fill a register.
template <class F> ZEQ_INLINE Vec<F> lowAs(Vec<Zeq32s> v) {
    if constexpr (sizeof(F) == 4) return _mm_cvtepi32_ps((__m128i)v);
    else return _mm_cvtepi32_pd((__m128i)v);
}
template <class F> ZEQ_INLINE Vec<F> lowAs(Vec<Zeq32f> v) { return v; }

// A number that is not one becomes the highest value of D.
template <class D, class F> ZEQ_INLINE Vec<F> inRange(Vec<F> v) {
    return larger(smaller(v, splat<F>(highest<Part<D>>)), splat<F>(lowest<Part<D>>));
}

template <class F, class D, class Rule, class... S>
ZEQ_INLINE void mapRounded(D* dst, int len, Rule rule, const S*... src) {
    auto four = [=](auto... v) {
        if constexpr (sizeof(F) == 4) {
            return (Vec<Zeq32s>)_mm_cvtps_epi32(inRange<D, F>(rule(lowAs<F>(v)...)));
        } else {
            auto two = [=](auto... v) { return _mm_cvtpd_epi32(inRange<D, F>(rule(lowAs<F>(v)...))); };
            auto upper = [](auto v) { return (Vec<Zeq32s>)_mm_srli_si128((__m128i)v, 8); };
            return (Vec<Zeq32s>)_mm_unpacklo_epi64(two(v...), two(upper(v)...));
        }
    };
    auto eight = [=](auto... v) { return asElements<D>(four(v.part[0]...), four(v.part[1]...)); };
    mapBy<isComplex<D> ? 4 : 8>(dst, len, [=](auto... group) { return eight(asLanes<S>(group)...); }, src...);
}

// The same, to nearest whatever mode the SSE unit is in.
template <class F, class D, class Rule, class... S>
ZEQ_INLINE void mapToNearest(D* dst, int len, Rule rule, const S*... src) {
    unsigned before = MxcsrSetRounding(roundNearest);
    mapRounded<F>(dst, len, rule, src...);
    MxcsrSetRounding(before);
}

}  // namespace zeq
