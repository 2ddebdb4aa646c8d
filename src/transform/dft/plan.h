// A transform of complex numbers that lie side by side, in passes: of any length without very large prime
// factors.
//
//     DFTPlan<float> plan(n, room);
//     ...list() tells what tables it needs: less than `room`, if any order of the passes does...
//     plan.build();
//     plan.run(src, dst, work, forward, factor);
//
// The result is multiplied by the factor. `work` has room for n numbers. dst may be src. All of them lie at any
// address, and the result doesn't depend on it.
//
// The book begins with columns.h; passes.h puts columns together. cut.h is for data that lies otherwise, and
// convolution.h for the lengths that have no plan.
#pragma once

#include "blocks/check.h"
#include "blocks/layout.h"
#include "transform/codelets/tables.h"

namespace zeq {

// Codelets transform up to so many numbers.
constexpr int longestCodelet = 16;

// Passes are fast for some radices up to 20. Others can be primes, from 17 on.
constexpr int largestRadix = 149;
constexpr bool isLargePrime(int radix) { return radix > 13 && radix % 2; }

// Whether a length needs only fast ones.
bool DFTHasSmallFactors(int n);

// What a register holds of the columns that a pass transforms: numbers of one or of two, or real ones of as
// many as it has lanes.
enum class Columns { one, two, reals };

template <class T> struct DFTPass {
    int radix, m, s, a;     // see passes.h; m is the number of rows behind the pass
    T* tables;

    DFTPass() = default;
    DFTPass(int radix, int m, int s = 1, int a = 1) : radix(radix), m(m), s(s), a(a), tables() {}

    // A large radix has the points of its circle. Behind them come the twiddles, unless this is the last pass.
    const T* points() const { return tables; }
    const T* twiddles() const { return tables + sizeOfPoints(); }
    int sizeOfPoints() const { return isLargePrime(radix) ? radix * int(16 / sizeof(T)) : 0; }

    void list(Sections& sections, Columns columns);
    void build(Columns columns) const;
};

template <class T> struct DFTPlan {
    static constexpr int mostPasses = 17;       // of the longest power of 3
    int length, count;                          // without passes, a codelet does it
    DFTPass<T> passes[mostPasses];

    DFTPlan() = default;
    DFTPlan(int length, Zeq64u room);

    void list(Sections& sections);
    void build() const;
    void run(const T* src, T* dst, T* work, Direction d, T factor) const;
};

}  // namespace zeq
