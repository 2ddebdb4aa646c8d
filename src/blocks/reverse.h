// Vectors in reverse order.
#pragma once

#include "blocks/vec.h"

namespace zeq {

// The shuffle that turns a register of elements round. Read from further on, it turns round the first few of them
// only. The other lanes repeat the first one, so that arithmetic on them raises no exception of its own.
template <int size> struct Backwards {
    unsigned char lane[32];
    constexpr Backwards() : lane() {
        for (int i = 0; i < 32; i++) lane[i] = (i < 16 ? 16 - size - i / size * size : 0) + i % size;
    }
};

// The first `count` elements of v in reverse order.
template <class T> ZEQ_INLINE Vec<T> reversed(Vec<T> v, int count = lanes<T>) {
    static constexpr Backwards<sizeof(T)> order;
    const unsigned char* lanes = order.lane + 16 - count * sizeof(T);
    return (Vec<T>)_mm_shuffle_epi8((__m128i)v, _mm_loadu_si128((const __m128i*)lanes));
}

// Applies the rule as map() does, to the last element first. The vectors must be apart.
template <class T, class Rule> ZEQ_INLINE void mapReversed(T* dst, int len, Rule rule, const T* src) {
    constexpr int N = lanes<T>;
    if (len < N) {
        if constexpr (N > 1) storeEnds<N>(dst, (Vec<T>)rule(reversed<T>(loadEnds<N>(src, len))), len);
        return;
    }
    const T* back = src + len - N;
#pragma GCC unroll 4
    for (int i = 0; i < len - N; i += N) store(dst + i, (Vec<T>)rule(reversed<T>(load(back - i))));
    store(dst + len - N, (Vec<T>)rule(reversed<T>(load(src))));
}

}  // namespace zeq
