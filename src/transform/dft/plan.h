// A transform of complex numbers that lie side by side, in passes: of any length whose prime factors are small.
//
//     DFTPlan<float> plan(n);
//     ...list() tells what tables it needs; with a place for them:...
//     plan.build();
//     plan.run(src, dst, work, forward, factor);
//
// The result is multiplied by the factor. `work` has room for n numbers. dst may be src. All data lies at any
// address, and the result doesn't depend on it.
#pragma once

#include "blocks/check.h"
#include "blocks/layout.h"
#include "transform/codelets/tables.h"

namespace zeq {

// Codelets transform up to so many numbers.
constexpr int longestCodelet = 16;

// The largest prime factor that a pass can have. A pass takes the longer, the larger it is.
constexpr int largestFactor = 149;

bool DFTHasSmallFactors(int n);

template <class T> struct DFTPass {
    int radix;
    T* twiddles;            // of the results, see columns.h; the last pass needs none
    T* points;              // of the circle in `radix` parts, for large radices only

    // The twiddles of `rows` columns, so many of them together. One that is alone fills eight bytes. In the first pass
    // of a transform, bin r/2 may count as -r/2.
    void list(Sections& sections, int rows, int together);
    void build(int rows, int together, bool first) const;
};

template <class T> struct DFTPlan {
    static constexpr int mostPasses = 12;
    int length, count;      // without passes, a codelet does it
    DFTPass<T> passes[mostPasses];

    DFTPlan() = default;
    explicit DFTPlan(int length);

    void list(Sections& sections);
    void build() const;
    void run(const T* src, T* dst, T* work, Direction d, T factor) const;
};

}  // namespace zeq
