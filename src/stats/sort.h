// What the sorts share.
#pragma once

#include "blocks/order.h"

namespace zeq {

// In ascending order. Floats have to be numbers, and equal ones have to have the same bits. Where so many
// partitions, one within the other, have not done it, the vector is made to defeat them: then comes a slower
// way that none defeats.
template <class T> ZEQ_SHARED void sortAscending(T* v, int len, int partitions);

// A byte has so few values that counting them is enough.
ZEQ_SHARED void sortBytes(Zeq8u* v, int len, bool descending);

// By the steps that an index sort is bound to. Floats may be anything: NaNs end up behind all numbers.
template <bool descending, class T> ZEQ_SHARED void sortInSteps(T* v, int len);

// One bit for each lane of a comparison between elements of T.
template <class T, class Mask> ZEQ_INLINE unsigned lanesWhere(Mask mask) {
    if constexpr (sizeof(T) == 8) return _mm_movemask_pd((__m128d)mask);
    if constexpr (sizeof(T) == 4) return _mm_movemask_ps((__m128)mask);
    if constexpr (sizeof(T) == 2) mask = (Mask)_mm_packs_epi16((__m128i)mask, _mm_setzero_si128());
    return _mm_movemask_epi8((__m128i)mask);
}

}  // namespace zeq
