// A transform of complex numbers that lie side by side, in passes: of any length whose prime factors are small.
//
//     DFTPlan<float> plan(n, room);
//     ...list() tells what tables it needs; if any order of the passes takes less than `room`, this one does...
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
constexpr int largestSmall = 14, largestFactor = 149;

bool DFTHasSmallFactors(int n);

// What a register holds: numbers of one column or of two, or real ones of as many as it has lanes.
enum class Columns { one, two, reals };

template <class T> struct DFTPass {
    int radix, m, s, a;     // see passes.h; m is the number of rows behind the pass
    T* twiddles;            // of the results, see columns.h; none if there is one row
    T* points;              // of the circle in `radix` parts, for large radices only

    DFTPass() = default;
    DFTPass(int radix, int m, int s = 1, int a = 1) : radix(radix), m(m), s(s), a(a), twiddles(), points() {}
    void list(Sections& sections, Columns columns);
    void build(Columns columns) const;
};

template <class T> struct DFTPlan {
    static constexpr int mostPasses = 12;
    int length, count;      // without passes, a codelet does it
    DFTPass<T> passes[mostPasses];

    DFTPlan() = default;
    DFTPlan(int length, Zeq64u room);

    void list(Sections& sections);
    void build() const;
    void run(const T* src, T* dst, T* work, Direction d, T factor) const;
};

}  // namespace zeq
