// What the signal generators share: phases, and samples on their way from registers to elements.
#pragma once

#include "blocks/integers.h"
#include "blocks/parts.h"
#include "vmath/turns.h"

namespace zeq {

// ---- Phases --------------------------------------------------------------------------------------

// Where the next call goes on: below a full turn, also when it is rounded.
template <class P> ZEQ_INLINE P phaseAfter(int len, P rate, P phase) {
    double next = phase + fullTurn * turnsAt(rate, len);
    P rounded = next < 0 ? next + fullTurn : next >= fullTurn ? next - fullTurn : next;
    return rounded >= 0 && rounded < fullTurn ? rounded : 0;
}

// ---- Samples -------------------------------------------------------------------------------------

// How many elements of type T two registers of W make.
template <class T, class W> constexpr int samples = 2 * lanes<W> / parts<T>;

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

// N elements at a time, from next().
template <int N, class T, class Next> ZEQ_INLINE void fill(T* dst, int len, Next next) {
    int i = 0;
    for (; i <= len - N; i += N) storeGroup<N>(dst + i, (Group<T, N>)next());
    if (i < len) storeFirst<N>(dst + i, (Group<T, N>)next(), len - i);
}

}  // namespace zeq
