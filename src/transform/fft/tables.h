// The tables that Init builds for a complex transform, each in the order in which the transform reads it.
#pragma once

#include "transform/fft/passes.h"
#include "transform/fft/spec.h"

namespace zeq {

// Up to this order interleaved data that the work area can't hold has its passes in the destination. There
// is no room for all of their tables: the records of the last pass, the longest, hold only their first
// powers.
template <class T> constexpr int largestWhole = largestInWork<T> + 5;

// Other transforms are cut into 2^rows columns and as many rows, which are longer by 2^middle.
struct Cut {
    int rows, middle;
    constexpr int length() const { return rows + middle; }
};
template <class T> constexpr Cut cutOf(int order) {
    // The columns of a cache line must fit the work area, and one more.
    int rows = order / 2;
    for (Zeq64u work = sizesOfTables<T>(order).work; ((64 + 2 * sizeof(T)) << rows) + 1024 > work;) rows--;
    // Split data is cut where other data isn't, and has the same spec. So the rows share the tables of the
    // whole transform, which begins with the same pass if both orders are even or both odd.
    if (order <= largestWhole<T> && (order - rows) % 2) rows--;
    return {rows, order - 2 * rows};
}

// What FFTBuildTables builds for a cut transform.
template <class T> ZEQ_SHARED char* FFTBuildCut(FFTHeader<T>& spec, Cut cut, char* place);

}  // namespace zeq
