// The tables that Init builds for a complex transform, each in the order in which the transform reads it.
#pragma once

#include "transform/fft/passes.h"
#include "transform/fft/spec.h"

namespace zeq {

// Orders up to this run as passes over the whole array; larger ones are cut.
template <class T> constexpr int largestWhole = sizeof(T) == 4 ? 17 : 16;

// How a large transform is cut: into 2^rows columns and as many rows, which are longer by 2^middle.
struct Cut {
    int rows, middle;
    constexpr int length() const { return rows + middle; }
};
template <class T> constexpr Cut cutOf(int order) {
    // The work area must hold a few columns and one more.
    int rows = order / 2;
    for (Zeq64u work = sizesOfTables<T>(order).work; ((5 * 2 * sizeof(T)) << rows) + 1024 > work;) rows--;
    return {rows, order - 2 * rows};
}

constexpr int reversed(int x, int bits) {
    int result = 0;
    for (; bits > 0; bits--, x >>= 1) result = 2 * result + (x & 1);
    return result;
}

template <class T> ZEQ_SHARED char* FFTBuildWhole(FFTHeader<T>& spec, int order, char* place);
template <class T> ZEQ_SHARED char* FFTBuildCut(FFTHeader<T>& spec, Cut cut, char* place);

// The powers of a root that turn the rows' results before the columns run: for column k of 2^columns, with
// w the root of order columns + rows, the numbers w^(k r) for r below 2^rows as products of two. They are
// kept as `fine` consecutive ones and then one for each step of as many.
constexpr int finePowers(int rows) { return 1 << (rows + 1) / 2; }
constexpr int powersEach(int rows) { return finePowers(rows) + (1 << rows / 2); }

}  // namespace zeq
