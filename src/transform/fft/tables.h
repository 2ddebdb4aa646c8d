// The tables that Init builds for a complex transform, each in the order in which the transform reads it.
#pragma once

#include "transform/fft/passes.h"
#include "transform/fft/spec.h"

namespace zeq {

// Orders up to this run as passes over the whole array; larger ones are cut.
template <class T> constexpr int largestWhole = sizeof(T) == 4 ? 17 : 16;

// How a large transform is cut: into rows of 2^rows numbers, as many as that times 2^middle.
struct Cut {
    int rows, middle;
    constexpr int order() const { return 2 * rows + middle; }
};
template <class T> constexpr Cut cutOf(int order) {
    // As many columns as a cache line holds of their numbers, and one more, must fit the work area.
    int rows = order / 2;
    Zeq64u work = sizesOfTables<T>(order).work;
    while ((Zeq64u(64 + 2 * sizeof(T)) << rows) + 1024 > work && order - 2 * rows < 4) rows--;
    return {rows, order - 2 * rows};
}

template <class T> ZEQ_SHARED char* FFTBuildWhole(FFTHeader<T>& spec, int order, char* place);
template <class T> ZEQ_SHARED char* FFTBuildCut(FFTHeader<T>& spec, Cut cut, char* place);

// The powers of a root that turn the rows' results before the columns run: for column k of 2^columns, with
// w the root of order columns + rows, the numbers w^(k r) for r below 2^rows as products of two. They are
// kept as `fine` consecutive ones and then one for each step of as many.
constexpr int finePowers(int rows) { return 1 << (rows + 1) / 2; }
constexpr int powersEach(int rows) { return finePowers(rows) + (1 << rows / 2); }

}  // namespace zeq
