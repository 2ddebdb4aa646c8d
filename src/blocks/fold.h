// The one loop from vectors to a value: sums, norms, products, extrema and counts. The sister of map().
//
//     Vec<float> lanes = fold<4>(len, Vec<float>{}, [](auto sum, auto a, auto b) { return sum + a * b; },
//                                plus, pSrc1, pSrc2);
//     float total = across(lanes, plus);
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

// How sums are joined.
constexpr auto plus = [](auto a, auto b) { return a + b; };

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

// `chains` accumulators of N elements a step. What doesn't fill a step of all of them still spreads over them.
template <int N, Rest rest = Rest::zeros, int chains = 4, class A, class Step, class Join, class... S>
ZEQ_INLINE A fold(int len, A start, Step step, Join join, const S*... src) {
    A chain[chains];
    each<chains>([&](int k) __attribute__((always_inline)) { chain[k] = start; });
    int i = 0;
    auto take = [&](int k) __attribute__((always_inline)) {
        chain[k] = step(chain[k], loadGroup<N>(src + i)...);
        i += N;
    };
#pragma GCC unroll 1
    while (i <= len - chains * N) each<chains>(take);
    each<chains - 1>([&](int k) __attribute__((always_inline)) {
        if (i <= len - N) take(k);
    });
    if (int left = len - i) {
        A& last = chain[chains - 1];
        if constexpr (rest == Rest::zeros)
            last = len >= N ? step(last, loadBehindZeros<N>(src + len - N, left)...)
                            : step(last, loadThenZeros<N>(src, left)...);
        else last = step(last, len >= N ? loadGroup<N>(src + len - N) : loadFirst<N>(src, left)...);
    }
    if constexpr (chains == 4) chain[0] = join(chain[0], chain[2]), chain[1] = join(chain[1], chain[3]);
    if constexpr (chains > 1) chain[0] = join(chain[0], chain[1]);
    return chain[0];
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
