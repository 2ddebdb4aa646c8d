// The one loop from vectors to a value: sums, norms, products, extrema and counts. The sister of map().
//
//     Vec<float> lanes = fold<4>(len, Vec<float>{}, [](auto sum, auto a, auto b) { return sum + a * b; },
//                                [](auto sum, auto other) { return sum + other; }, pSrc1, pSrc2);
//     float total = across(lanes, [](auto a, auto b) { return a + b; });
//
// A function is its step, which takes N more elements of each source into an accumulator, its way of
// joining two accumulators, and what it does with the last one. Several accumulators run side by side, so
// that no step waits for the one before; they are joined in one fixed order, and which of them an element
// meets depends on its place in the vector alone, never on an address. An accumulator may be any struct of
// registers.
//
// The last elements may fill less than a step. The other lanes hold zeros then, which change no sum; with
// Rest::repeated they hold elements of the vector once more, which change no extremum. Either way there are
// as many steps as it takes to hold all elements.
#pragma once

#include <algorithm>

#include "blocks/check.h"
#include "blocks/vec.h"

namespace zeq {

enum class Rest { zeros, repeated };

// The first `count` elements at p, fewer than N, and zeros behind them.
template <int N, class T> ZEQ_INLINE Group<T, N> loadThenZeros(const T* p, int count) {
    if constexpr (N > lanes<T>) {
        Group<T, N> group{};
        for (auto& v : group.part) {
            if (count >= lanes<T>) v = load(p);
            else if (count > 0) v = loadThenZeros<lanes<T>>(p, count);
            p += lanes<T>, count -= lanes<T>;
        }
        return group;
    } else {
        return (Vec<T>)loadBytes(p, count * sizeof(T));
    }
}

alignas(16) inline constexpr struct { unsigned char none[16], all[16]; } noneThenAll = {
    {}, {255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255, 255}};

// The last `count` of the N elements at p, fewer than N, and zeros in place of those before them.
template <int N, class T> ZEQ_INLINE Group<T, N> loadBehindZeros(const T* p, int count) {
    Group<T, N> group = loadGroup<N>(p);
    auto keepLast = [](Vec<T>& v, int count) __attribute__((always_inline)) {
        constexpr int unused = 16 - std::min(N, lanes<T>) * (int)sizeof(T);
        v = (Vec<T>)((__m128i)v & (__m128i)load(noneThenAll.none + unused + count * sizeof(T)));
    };
    if constexpr (N > lanes<T>) {
        count -= N;
        for (auto& v : group.part) keepLast(v, std::clamp(count += lanes<T>, 0, lanes<T>));
    } else {
        keepLast(group, count);
    }
    return group;
}

// `chains` accumulators of N elements a step. Five registers of them leave room for the step's own.
template <int N, Rest rest = Rest::zeros, int chains = 4, class A, class Step, class Join, class... S>
ZEQ_INLINE A fold(int len, A start, Step step, Join join, const S*... src) {
    constexpr int atOnce = chains * N;
    A total = start;
    int i = 0;
    if constexpr (chains > 1) if (len >= atOnce) {
        A chain[chains];
#pragma GCC unroll 8
        for (A& a : chain) a = start;
        for (; i <= len - atOnce; i += atOnce)
#pragma GCC unroll 8
            for (int k = 0; k < chains; k++) chain[k] = step(chain[k], loadGroup<N>(src + i + k * N)...);
#pragma GCC unroll 8
        for (int distance = chains / 2; distance > 0; distance /= 2)
#pragma GCC unroll 8
            for (int k = 0; k < distance; k++) chain[k] = join(chain[k], chain[k + distance]);
        total = chain[0];
    }
#pragma GCC unroll 1
    for (; i <= len - N; i += N) total = step(total, loadGroup<N>(src + i)...);
    int left = len - i;
    if (left == 0) return total;
    if constexpr (rest == Rest::zeros)
        return len >= N ? step(total, loadBehindZeros<N>(src + len - N, left)...)
                        : step(total, loadThenZeros<N>(src, left)...);
    else return step(total, len >= N ? loadGroup<N>(src + len - N) : loadFirst<N>(src, left)...);
}

// Calls part(count, src...) for one stretch of `most` elements after the other, the last of which may be
// shorter: for accumulators that would overflow or lose precision over a long vector.
template <int most, class Part, class... S> ZEQ_INLINE void inParts(int len, Part part, const S*... src) {
    while (true) {
        int count = std::min(len, most);
        part(count, src...);
        len -= count;
        if (len == 0) return;
        ((src += count), ...);
    }
}

// One lane from all of a register's, joined two by two. `join` is the rule that fold() got: it sees whole
// registers, of which the first lane counts in the end.
template <class V, class Join> ZEQ_INLINE auto across(V v, Join join) {
    constexpr int size = sizeof(v[0]);
    v = join(v, (V)_mm_shuffle_epi32((__m128i)v, 0x4E));
    if constexpr (size <= 4) v = join(v, (V)_mm_shuffle_epi32((__m128i)v, 0xB1));
    if constexpr (size <= 2) v = join(v, (V)_mm_srli_epi32((__m128i)v, 16));
    if constexpr (size <= 1) v = join(v, (V)_mm_srli_epi16((__m128i)v, 8));
    return v[0];
}

}  // namespace zeq
