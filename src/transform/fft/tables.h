// The tables that Init builds for a complex transform, each in the order in which the transform reads it.
#pragma once

#include "transform/fft/passes.h"
#include "transform/fft/spec.h"

namespace zeq {

// Up to this order the work area holds all numbers of a transform, so that its passes can always run.
template <class T> constexpr int largestInWork = sizeof(T) == 4 ? 17 : 16;

// Up to this one they can run in the destination, if it is aligned and not the source. The last pass makes up
// most of the tables, and there is no room for all of them then: it gets by with the first of three twiddles.
template <class T> constexpr int largestWhole = largestInWork<T> + 3;

// All other transforms are cut into 2^rows columns and as many rows, which are longer by 2^middle.
struct Cut {
    int rows, middle;
    constexpr int length() const { return rows + middle; }
};
template <class T> constexpr Cut cutOf(int order) {
    // The work area must hold the columns of a cache line, and one more. Where there are tables for the whole transform, the
    // rows share them, and so must begin with the same pass.
    int rows = order / 2;
    for (Zeq64u work = sizesOfTables<T>(order).work; ((64 + 2 * sizeof(T)) << rows) + 1024 > work;) rows--;
    if (order <= largestWhole<T> && (order - rows) % 2) rows--;
    return {rows, order - 2 * rows};
}

// What FFTBuildTables builds for a cut transform.
template <class T> ZEQ_SHARED char* FFTBuildCut(FFTHeader<T>& spec, Cut cut, char* place);

constexpr int reversed(int x, int bits) {
    int result = 0;
    for (; bits > 0; bits--, x >>= 1) result = 2 * result + (x & 1);
    return result;
}

}  // namespace zeq
