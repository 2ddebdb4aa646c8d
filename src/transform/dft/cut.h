// A transform of data that doesn't consist of complex numbers side by side: cut into r rows of m numbers.
//
// The first pass makes rows of complex numbers out of the data, all bins of a column going to rows of their own. Row
// k, transformed as such, then holds the bins k, k + r, k + 2 r and so on. For an odd number of real ones, half of
// the rows will do; on the way back, the pass comes last.
//
// `work` has room for n numbers. The data may be transformed in place.
#pragma once

#include "transform/dft/plan.h"

namespace zeq {

template <class T> struct DFTCut {
    DFTPass<T> pass;

    // For n numbers in two arrays, or an odd number n of real ones.
    DFTCut() = default;
    DFTCut(int n, bool real);
    void list(Sections& sections, bool real);
    void build(bool real) const;

    // With the plan of a row. The way back of two arrays exchanges them.
    void runSplit(const DFTPlan<T>& row, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, T* work,
                  T factor) const;
    // A spectrum is given by the places of bins 0 and 1.
    void runForward(const DFTPlan<T>& row, const T* src, T* first, T* bins, T* work, T factor) const;
    void runInverse(const DFTPlan<T>& row, const T* first, const T* bins, T* dst, T* work, T factor) const;
};

}  // namespace zeq
