// Samples on their way into a filter, to the type in which it calculates, and out again. Complex ones go as
// real ones of twice the number.
#pragma once

#include "blocks/integers.h"

namespace zeq {

// Four samples of type D as F, exactly.
template <class F, class D> ZEQ_INLINE Group<F, 4> widenSamples(Vec<D> v) {
    if constexpr (std::is_same_v<D, Zeq32f>) return widen(v);
    else if constexpr (sizeof(F) == 4) return toFloats(widened<Zeq32s, D>(v));
    else return toDoubles(widened<Zeq32s, D>(v));
}

// Four results of type F as D. Integers are scaled by 2^-scaleFactor, then rounded in the caller's mode and
// saturated; a NaN gives the highest. Every int is a scale factor: what goes down too far gives 0, and what goes
// up takes a second power of two where one doesn't reach.
template <class F, class D> class NarrowSamples {
    static constexpr int largest = std::numeric_limits<F>::max_exponent - 1;
    Vec<F> scale = splat(F(1)), further = splat(F(1));

    ZEQ_INLINE Vec<F> scaled(Vec<F> v) const { return inRange<D>(v * scale * further); }

public:
    explicit NarrowSamples(int scaleFactor) {
        int exponent = -std::clamp(scaleFactor, -2 * largest, largest);
        scale = exponent == -largest ? Vec<F>{} : powerOfTwo<F>(std::min(exponent, largest));
        if (exponent > largest) further = powerOfTwo<F>(exponent - largest);
    }
    ZEQ_INLINE Vec<D> operator()(const Group<F, 4>& v) const {
        if constexpr (std::is_same_v<D, Zeq32f>) return narrow(v);
        else if constexpr (sizeof(F) == 4) return saturated<D>(toIntegers(scaled(v)));
        else return saturated<D>(toIntegers(Group<F, 4>{scaled(v.part[0]), scaled(v.part[1])}));
    }
};

template <class T, class D> void readSamples(const D* src, T* dst, int len) {
    mapBy<4>((Part<T>*)dst, parts<T> * len, widenSamples<Part<T>, Part<D>>, (const Part<D>*)src);
}
template <class T, class D> void writeSamples(const T* src, D* dst, int len, int scaleFactor) {
    mapBy<4>((Part<D>*)dst, parts<T> * len, NarrowSamples<Part<T>, Part<D>>(scaleFactor), (const Part<T>*)src);
}

}  // namespace zeq
