// Filters of arbitrary order: y[n] = sum of b[k] x[n - k] + sum of a[k] y[n - k], with the feedback taps negated.
#pragma once

#include "filter/iir/number.h"

namespace zeq {

// Numbers are read a register at a time, from up to a register before the first one to two behind the last:
// everything there is zero.
template <class T> struct Taps {
    int order;
    T* forward;   // b, behind a register of zeros
    T* feedback;  // a, likewise; a[0] is zero
    T* sums;      // for the filter's use
};
template <class T> constexpr Zeq64u roomFor(int order) { return (Zeq64u)order + 1 + 3 * lanes<T>; }

// Filters a block and leaves the delay line behind its last sample: what past samples add to each coming
// output, and zeros behind. The destination may be the source.
template <class T> ZEQ_SHARED void filterArbitrary(const Taps<T>& taps, T* delay, const T* x, T* y, int len);

}  // namespace zeq
