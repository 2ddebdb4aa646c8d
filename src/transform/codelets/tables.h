// The codelets: one routine for each length, kind of data, direction and scaling, reached through
// tables. How to run one, here the forward transform of 2^order complex numbers, order 0 to 5:
//
//     CodeletTableByOrder<Numbers::interleaved, float, forward>::row[scaled][order](src, dst, scale);
//
// The rows without scaling ignore the scale. A codelet reads all of its source before it writes, so
// dst may be src, and takes any address.
//
// The real ones also take where half a spectrum has its bins: from firstBin on those from 1 on, and at middle,
// if the number is even, the one that is its own conjugate. Bin 0 comes first. (See blocks/spectrum.h.)
#pragma once

#include "transform/codelets/complex.h"

namespace zeq {

// The data of a codelet: complex numbers with their parts in two arrays or side by side in one, or
// real numbers. T is the type of the parts, float or double, in all three.
enum class Numbers { split, interleaved, real };

// Arguments travel in registers.
#define ZEQ_CODELET __attribute__((regparm(3), sseregparm))

template <Numbers kind, class T> struct CodeletForm {
    typedef ZEQ_CODELET void (*Routine)(const T* src, T* dst, T scale);
};
template <class T> struct CodeletForm<Numbers::split, T> {
    typedef ZEQ_CODELET void (*Routine)(const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, T scale);
};

template <class T> struct CodeletForm<Numbers::real, T> {
    typedef ZEQ_CODELET void (*Routine)(const T* src, T* dst, int firstBin, int middle, T scale);
};

template <Numbers kind, class T, Direction d, int... lengths>
struct __attribute__((visibility("hidden"))) CodeletTable {
    static const typename CodeletForm<kind, T>::Routine row[2][sizeof...(lengths)];
};

#define ZEQ_CODELETS_BY_ORDER 1, 2, 4, 8, 16, 32
template <Numbers kind, class T, Direction d>
using CodeletTableByOrder = CodeletTable<kind, T, d, ZEQ_CODELETS_BY_ORDER>;

// Each length lies at its own index less 1.
#define ZEQ_CODELETS_BY_LENGTH 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16
template <Numbers kind, class T, Direction d>
using CodeletTableByLength = CodeletTable<kind, T, d, ZEQ_CODELETS_BY_LENGTH>;

// Interleaved data has longer ones, too, where two factors have no common divisor. Index of a length, or -1.
#define ZEQ_LONGER_CODELETS 20, 21, 22, 24, 26, 28, 30
template <class T, Direction d>
using LongerCodelets = CodeletTable<Numbers::interleaved, T, d, ZEQ_LONGER_CODELETS>;
constexpr int longerCodelet(int length) {
    constexpr signed char index[] = {0, 1, 2, -1, 3, -1, 4, -1, 5, -1, 6};
    return length >= 20 && length <= 30 ? index[length - 20] : -1;
}

}  // namespace zeq
