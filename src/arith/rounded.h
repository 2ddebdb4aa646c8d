// Integer vectors whose results are computed in floating point, then rounded and saturated.
//
//     mapRounded<Zeq32f>(pDst, len, [=](auto x) { return x * factor; }, pSrc);
//
// The rule sees registers of the type that is named first; in Zeq64f, one holds a complex element. Its
// results are rounded in the mode that the SSE unit is in, or cut toward zero in any. What map() promises holds
// here too.
#pragma once

#include "blocks/cast.h"
#include "blocks/fpenv.h"
#include "blocks/lanes.h"
#include "blocks/map.h"

namespace zeq {

// Eight parts of elements, integers in lanes of 32 bits.
template <class T> ZEQ_INLINE Wide<Zeq32s, 2> asLanes(Vec<T> v) {
    using P = Part<T>;
    return {{widened<Zeq32s, P>(v), widened<Zeq32s, P>((Vec<P>)_mm_srli_si128((__m128i)v, 4 * sizeof(P)))}};
}
template <class T> ZEQ_INLINE Wide<T, 2> asLanes(Wide<T, 2> v) { return v; }

enum class Fraction { rounded, cut };

template <class F, Fraction fraction = Fraction::rounded, class D, class Rule, class... S>
ZEQ_INLINE void mapRounded(D* dst, int len, Rule rule, const S*... src) {
    // Results for as many lanes of v as F has, and for all four.
    auto low = [=](auto... v) { return inRange<Part<D>>(rule(widened<F, Lane<decltype(v)>>(v)...)); };
    auto four = [=](auto... v) {
        constexpr bool cut = fraction == Fraction::cut;
        if constexpr (sizeof(F) == 4) {
            __m128 results = low(v...);
            return (Vec<Zeq32s>)(cut ? _mm_cvttps_epi32(results) : _mm_cvtps_epi32(results));
        } else {
            auto upper = [](auto v) { return (Vec<Zeq32s>)_mm_srli_si128((__m128i)v, 8); };
            auto whole = [](__m128d v) { return cut ? _mm_cvttpd_epi32(v) : _mm_cvtpd_epi32(v); };
            __m128i first = whole(low(v...)), second = whole(low(upper(v)...));
            return (Vec<Zeq32s>)_mm_unpacklo_epi64(first, second);
        }
    };
    constexpr int parts = std::min(8, lanes<Part<D>>);
    mapBy<isComplex<D> ? parts / 2 : parts>(dst, len, [=](auto... group) {
        return narrowed<Part<D>, parts>([=](int k) { return four(asLanes<S>(group).part[k]...); });
    }, src...);
}

// The same, to nearest whatever mode the SSE unit is in.
template <class F, class D, class Rule, class... S>
ZEQ_INLINE void mapToNearest(D* dst, int len, Rule rule, const S*... src) {
    ControlScope nearest(roundNearest, roundingField, ControlScope::never);
    mapRounded<F>(dst, len, rule, src...);
}

}  // namespace zeq
