// A vector multiplied by a window of its own length: the one loop behind all windows.
//
// A window is symmetric, so the loop works from both ends at once: pair k is the element k from the front
// and the element k from the back, and both get the same weight. The middle of an odd length keeps its
// value. A window is its weights, stated as a class:
//
//     template <class W> struct Ramp {
//         static constexpr int block = 256;            pairs from one start to the next
//         static constexpr bool amplifies = false;     whether there may be weights above 1
//         auto from(int pair);                         starts a block: a function that gives, at each call,
//                                                      the next register of weights of type W
//     };
//
// No error can grow for longer than a block lasts, so it makes no difference how long the vector is.
#pragma once

#include "blocks/integers.h"
#include "blocks/reverse.h"

namespace zeq {

// The type of the weights, and of their products, for elements of type T.
template <class T> using WeightOf = std::conditional_t<sizeof(Part<T>) == 8, Zeq64f, Zeq32f>;

// For the whole call: 16-bit products are rounded to nearest, whatever the caller has set.
struct CallersRounding {};
template <class T> using WindowScope = std::conditional_t<sizeof(Part<T>) == 2, NearestScope, CallersRounding>;

// What the products become in 16 bits. Among those of amplified elements, what is no number counts as large.
template <bool amplified> ZEQ_INLINE Vec<Zeq32s> toWhole(Vec<float> product) {
    return toIntegers(amplified ? smaller(product, splat(32767.f)) : product);
}

// As many elements as there are weights, times their weights.
template <class T, bool amplified, int N, class V> ZEQ_INLINE Group<T, N> weighted(const Group<T, N>& x, V w) {
    if constexpr (!isComplex<T>) {
        if constexpr (sizeof(T) > 2) return x * w;
        else return saturated<T>(toWhole<amplified>(widened<Zeq32f, T>(x) * w));
    } else {
        V low, high;            // each weight twice, for both parts
        if constexpr (N == 4) low = _mm_unpacklo_ps(w, w), high = _mm_unpackhi_ps(w, w);
        else low = _mm_unpacklo_pd(w, w), high = _mm_unpackhi_pd(w, w);
        if constexpr (sizeof(T) > 4) {
            return {x.part[0] * low, x.part[1] * high};
        } else {
            auto parts = allWidened<Zeq32f, Zeq16s>(x);
            return pack<Zeq16s>(toWhole<amplified>(parts.part[0] * low), toWhole<amplified>(parts.part[1] * high));
        }
    }
}

template <class T, class Window> ZEQ_INLINE void multiplyPairs(const T* src, T* dst, int len, Window& window) {
    constexpr int N = lanes<WeightOf<T>>;
    constexpr bool amplified = Window::amplifies;
    auto step = [=](int front, int count, auto w) __attribute__((always_inline)) {
        auto from = [=](const T* p) __attribute__((always_inline)) {
            return count == N ? loadGroup<N>(p) : loadFirst<N>(p, count);
        };
        auto to = [=](T* p, const auto& x) __attribute__((always_inline)) {
            count == N ? storeGroup<N>(p, x) : storeFirst<N>(p, x, count);
        };
        const int back = len - front - count;
        Group<T, N> x = from(src + front), y = from(src + back);
        to(dst + front, weighted<T, amplified, N>(x, w));
        to(dst + back, weighted<T, amplified, N>(y, reversed<WeightOf<T>>(w, count)));
    };
    const int pairs = len / 2;
    if (len % 2) put(dst + pairs, get(src + pairs));
    for (int k = 0; k < pairs;) {
        const int end = std::min(k + Window::block, pairs);
        auto next = window.from(k);
        for (; k <= end - N; k += N) step(k, N, next());
        if (k < end) step(k, end - k, next()), k = end;
    }
}

}  // namespace zeq
