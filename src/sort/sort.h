// What the sorts share.
#pragma once

#include "blocks/order.h"

namespace zeq {

// In ascending order. Floats have to be numbers, and equal ones have to have the same bits. Where so many
// partitions, one within the other, have not done it, the vector is made to defeat them: then comes a slower
// way that none defeats.
template <class T> ZEQ_SHARED void sortAscending(T* v, int len, int partitions);

// By the steps that an index sort is bound to. Floats may be anything: NaNs end up behind all numbers.
template <bool descending, class T> ZEQ_SHARED void sortInSteps(T* v, int len);

// Sorts by a heap, which takes len log2 len steps whatever the vector: for those made to defeat a quicksort.
// before() and exchange() get the places of two elements. What before() says decides the order alone, never
// which places are touched.
template <class Before, class Exchange> void sortByHeap(int len, Before before, Exchange exchange) {
    auto sink = [&](unsigned i, unsigned end) {
        for (unsigned child; (child = 2 * i + 1) < end; i = child) {
            if (child + 1 < end && before(child, child + 1)) child++;
            if (!before(i, child)) return;
            exchange(i, child);
        }
    };
    for (int i = len / 2 - 1; i >= 0; i--) sink(i, len);
    for (int end = len - 1; end > 0; end--) exchange(0, end), sink(0, end);
}

// How far apart two places of a vector are. A difference of pointers has a sign, and fails beyond 2 GB.
inline size_t bytesBetween(const void* low, const void* high) { return (uintptr_t)high - (uintptr_t)low; }

// One bit for each lane of a comparison between elements of T.
template <class T, class Mask> ZEQ_INLINE unsigned lanesWhere(Mask mask) {
    if constexpr (sizeof(T) == 8) return _mm_movemask_pd((__m128d)mask);
    if constexpr (sizeof(T) == 4) return _mm_movemask_ps((__m128)mask);
    if constexpr (sizeof(T) == 2) mask = (Mask)_mm_packs_epi16((__m128i)mask, _mm_setzero_si128());
    return _mm_movemask_epi8((__m128i)mask);
}

}  // namespace zeq
