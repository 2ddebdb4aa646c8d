// What the integer forms of elementary functions share.
#pragma once

#include <algorithm>

#include "blocks/cast.h"
#include "blocks/fpenv.h"
#include "blocks/lanes.h"
#include "blocks/map.h"

namespace zeq {

// Conversions to integers round to nearest, and nothing traps, whatever the caller has set.
struct NearestScope : MxcsrScope {
    NearestScope() : MxcsrScope(roundNearest | allMasked, roundingField | allMasked) {}
};

// 2^-scaleFactor, where factors beyond the bounds give the same results as these.
inline double scaling(int scaleFactor, int least, int most) {
    return powerOfTwo<double>(-std::clamp(scaleFactor, least, most))[0];
}

// 32-bit integers as elements of T, saturated.
template <class T> ZEQ_INLINE Vec<T> saturated(Vec<Zeq32s> v) {
    return narrowed<T, 4>([=](int) __attribute__((always_inline)) { return v; });
}

// The root of x, which is not negative, rounded to an integer. The estimate may be too low by one.
ZEQ_INLINE Vec<Zeq32s> wholeRoot(Vec<Zeq32s> x) {
    Vec<Zeq32u> y = (Vec<Zeq32u>)_mm_cvttps_epi32(root(toFloats(x)));
    Vec<Zeq32s> rest = (Vec<Zeq32s>)((Vec<Zeq32u>)x - y * y), root = (Vec<Zeq32s>)y;
    return root - (rest > root);
}

}  // namespace zeq
