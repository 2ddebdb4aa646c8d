// What the signal generators share: samples on their way from registers of floats or doubles to elements.
#pragma once

#include "blocks/integers.h"
#include "blocks/parts.h"

namespace zeq {

// How many elements of type T two registers of W make.
template <class T, class W> constexpr int samples = 2 * lanes<W> * (int)sizeof(Part<T>) / (int)sizeof(T);

// The elements of two registers: one after the other, or the real and the imaginary parts. Floats become
// 16-bit integers by the caller's rounding mode, doubles toward zero.
template <class T, class V, class W = Lane<V>> ZEQ_INLINE Group<T, samples<T, W>> toSamples(V a, V b) {
    if constexpr (isComplex<T>) {
        auto both = join(a, b);
        a = both.part[0], b = both.part[1];
    }
    if constexpr (sizeof(Part<T>) == sizeof(W)) return {a, b};
    else if constexpr (sizeof(Part<T>) == 4) return narrow({a, b});
    else if constexpr (sizeof(W) == 4) return pack<Zeq16s>(toIntegers(a), toIntegers(b));
    else return saturated<Zeq16s>((Vec<Zeq32s>)_mm_unpacklo_epi64(_mm_cvttpd_epi32(a), _mm_cvttpd_epi32(b)));
}

}  // namespace zeq
