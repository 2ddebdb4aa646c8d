// Sorts up to sixteen registers of elements without a branch that depends on them.
//
// The registers are the rows of a matrix. Its columns are sorted first, all at once, since exchanging two
// rows lane by lane exchanges two elements of every column. Then neighbouring columns become one, until a
// single column holds everything.
#pragma once

#include <limits>
#include <utility>

#include "blocks/order.h"

namespace zeq {

// The smaller elements to a, the larger ones to b.
template <class V> ZEQ_INLINE void exchange(V& a, V& b) {
    V low = smaller(a, b);
    b = larger(a, b);
    a = low;
}

template <class T, int rows> struct Network {
    static constexpr int N = lanes<T>;
    Vec<T> row[rows];

    void sort() {
        sortColumns<0, rows>();
        mergeColumns<1>();
        transpose<rows>();
    }

private:
    // Lane i takes the lane that choose(i) names: one of a, or from N on one of b.
    template <class Choose> static ZEQ_INLINE Vec<T> shuffle(Vec<T> a, Vec<T> b, Choose) {
        return [=]<size_t... i>(std::index_sequence<i...>) __attribute__((always_inline)) {
            return (Vec<T>)__builtin_shufflevector(a, b, Choose{}((int)i)...);
        }(std::make_index_sequence<N>());
    }
    // Lanes change places where their numbers differ in just these bits.
    template <int bits> static ZEQ_INLINE Vec<T> cross(Vec<T> v) {
        return shuffle(v, v, [](int i) { return i ^ bits; });
    }
    // Lanes of a where the bit of their number is clear, of b where it is set.
    template <int bit> static ZEQ_INLINE Vec<T> blend(Vec<T> a, Vec<T> b) {
        constexpr int fromB = bit == 1 ? 0xAA : bit == 2 ? 0xCC : 0xF0;
        if constexpr (N == 8) return (Vec<T>)_mm_blend_epi16((__m128i)a, (__m128i)b, fromB);    // a step less in gcc 14
        else return shuffle(a, b, [](int i) { return i & bit ? i + N : i; });
    }

    // Batcher's network: sorts two halves, then merges every second row of both, then neighbours.
    template <int first, int count> ZEQ_INLINE void sortColumns() {
        if constexpr (count > 1) {
            sortColumns<first, count / 2>();
            sortColumns<first + count / 2, count / 2>();
            mergeRows<first, count, 1>();
        }
    }
    template <int first, int count, int step> ZEQ_INLINE void mergeRows() {
        if constexpr (2 * step == count) {
            exchange(row[first], row[first + step]);
        } else {
            mergeRows<first, count, 2 * step>();
            mergeRows<first + step, count, 2 * step>();
#pragma GCC unroll 16
            for (int i = first + step; i + step < first + count; i += 2 * step) exchange(row[i], row[i + step]);
        }
    }

    // Two groups of `width` columns, each in order, become one: the first elements of one group meet the
    // last of the other, and so on. What is left are ever smaller halves to be exchanged.
    template <int width> ZEQ_INLINE void mergeColumns() {
        if constexpr (width < N) {
#pragma GCC unroll 16
            for (int r = 0; r < rows / 2; r++) {
                Vec<T> &a = row[r], &b = row[rows - 1 - r];
                Vec<T> low = a, high = cross<2 * width - 1>(b);
                exchange(low, high);
                a = blend<width>(low, high);
                b = cross<2 * width - 1>(blend<width>(high, low));
            }
            exchangeColumns<width / 2>();
            exchangeRows<rows / 2>();
            mergeColumns<2 * width>();
        }
    }
    template <int distance> ZEQ_INLINE void exchangeColumns() {
        if constexpr (distance > 0) {
#pragma GCC unroll 16
            for (auto& r : row) {
                Vec<T> other = cross<distance>(r);
                r = blend<distance>(smaller(r, other), larger(r, other));
            }
            exchangeColumns<distance / 2>();
        }
    }
    template <int distance> ZEQ_INLINE void exchangeRows() {
        if constexpr (distance > 0) {
#pragma GCC unroll 16
            for (int r = 0; r < rows; r++)
                if (!(r & distance)) exchange(row[r], row[r + distance]);
            exchangeRows<distance / 2>();
        }
    }

    // From down the columns to along the rows. To interleave the upper half of the rows with the lower one
    // moves each element to twice its place; doing so until the number of rows is through makes the row of
    // an element its lane.
    template <int left> ZEQ_INLINE void transpose() {
        if constexpr (left > 1) {
            Vec<T> next[rows];
#pragma GCC unroll 16
            for (int r = 0; r < rows / 2; r++) {
                Vec<T> a = row[r], b = row[r + rows / 2];
                next[2 * r] = shuffle(a, b, [](int i) { return i / 2 + i % 2 * N; });
                next[2 * r + 1] = shuffle(a, b, [](int i) { return i / 2 + N / 2 + i % 2 * N; });
            }
#pragma GCC unroll 16
            for (int r = 0; r < rows; r++) row[r] = next[r];
            transpose<left / 2>();
        }
    }
};

// Up to this many elements.
template <class T, int rows = 16> constexpr int few = rows * lanes<T>;

template <class T, int rows = 16> __attribute__((noinline, regparm(3))) void sortFew(T* v, int len) {
    if constexpr (rows > 4)
        if (len <= few<T, rows / 2>) return sortFew<T, rows / 2>(v, len);
    constexpr int N = lanes<T>;
    const int whole = len / N, rest = len % N;

    // The greatest value fills the lanes that are left over, and stays there.
    using Limits = std::numeric_limits<T>;
    const Vec<T> greatest = splat(Limits::has_infinity ? Limits::infinity() : Limits::max());
    Network<T, rows> network;
    auto& row = network.row;
    for (int i = 0; i < rows; i++) row[i] = i < whole ? load(v + i * N) : greatest;
    if (rest > 0) {
        const __m128i byte = _mm_setr_epi8(0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15);
        __m128i filled = _mm_cmplt_epi8(byte, _mm_set1_epi8(rest * sizeof(T)));
        row[whole] = pick(filled, loadFirst<N>(v + whole * N, rest), greatest);
    }
    network.sort();
    for (int i = 0; i < whole; i++) store(v + i * N, row[i]);
    if (rest > 0) storeFirst<N>(v + whole * N, row[whole], rest);
}

}  // namespace zeq
