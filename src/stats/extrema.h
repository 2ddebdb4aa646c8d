// What extrema share.
#pragma once

#include "blocks/fold.h"
#include "blocks/lanes.h"
#include "blocks/scale.h"

namespace zeq {

// Of equal values, and where either is a NaN, both give the second one.
constexpr auto Max = [](auto a, auto b) { return larger(a, b); };
constexpr auto Min = [](auto a, auto b) { return smaller(a, b); };

// What is compared.
constexpr auto Element = [](auto x) { return x; };
constexpr auto Magnitude = [](auto x) { return magnitude(x); };

// The place of the first element that is equal to the value, or 0 if none is, as with a NaN.
template <auto of = Element, class T> ZEQ_INLINE int placeOf(T value, const T* src, int len) {
    constexpr int N = lanes<T>;
    Vec<T> v = splat(value);
    auto hits = [=](Vec<T> x) __attribute__((always_inline)) { return (__m128i)(of(x) == v); };
    int i = 0;
    for (; len - i >= 4 * N; i += 4 * N) {
        __m128i four{};
        each<4>([&](int k) __attribute__((always_inline)) { four |= hits(load(src + i + k * N)); });
        if (any(four)) break;
    }
#pragma GCC unroll 1
    for (; i < len; i += N) {
        Vec<T> x = len - i >= N ? load(src + i) : loadFirst<N>(src + i, len - i);
        if (int found = _mm_movemask_epi8(hits(x))) return i + __builtin_ctz(found) / (int)sizeof(T);
    }
    return 0;
}

}  // namespace zeq
