// Integer vectors whose results are computed in floating point, then rounded and saturated.
//
//     mapRounded<Zeq32f>(pDst, len, [=](auto x) { return x * factor; }, pSrc);
//
// The rule sees registers of the type that is named first; in Zeq64f, one holds a complex element. Its
// results are rounded in the mode that the SSE unit is in. What map() promises holds here too.
#pragma once

#include "blocks/fpenv.h"
#include "blocks/map.h"
#include "convert/cast.h"

namespace zeq {

// A number that is not one becomes the highest value of D.
template <class D, class F> ZEQ_INLINE Vec<F> inRange(Vec<F> v) {
    return larger(smaller(v, splat<F>(highest<D>)), splat<F>(lowest<D>));
}

// Eight parts of elements, integers in lanes of 32 bits.
template <class T> ZEQ_INLINE Wide<Zeq32s, 2> asLanes(Vec<T> v) {
    using P = Part<T>;
    return {{widened<Zeq32s, P>(v), widened<Zeq32s, P>((Vec<P>)_mm_srli_si128((__m128i)v, 4 * sizeof(P)))}};
}
template <class T> ZEQ_INLINE Wide<T, 2> asLanes(Wide<T, 2> v) { return v; }

template <class F, class D, class Rule, class... S>
ZEQ_INLINE void mapRounded(D* dst, int len, Rule rule, const S*... src) {
    // Results for as many lanes of v as F has, and for all four.
    auto low = [=](auto... v) { return inRange<Part<D>, F>(rule(widened<F, Lane<decltype(v)>>(v)...)); };
    auto four = [=](auto... v) {
        if constexpr (sizeof(F) == 4) return (Vec<Zeq32s>)_mm_cvtps_epi32(low(v...));
        else {
            auto upper = [](auto v) { return (Vec<Zeq32s>)_mm_srli_si128((__m128i)v, 8); };
            __m128i first = _mm_cvtpd_epi32(low(v...)), second = _mm_cvtpd_epi32(low(upper(v)...));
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
    unsigned before = MxcsrSetRounding(roundNearest);
    mapRounded<F>(dst, len, rule, src...);
    MxcsrSetRounding(before);
}

}  // namespace zeq
