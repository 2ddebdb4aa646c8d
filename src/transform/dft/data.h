// Data as single complex numbers, for transforms that ask for them in an order of their own. get(i) gives one
// in the low part of a register, put(k, z) takes a result, which it multiplies by the factor. All is read
// before the first result comes.
//
// The transforms go forward. The way back is the same with real and imaginary parts exchanged, before and after.
#pragma once

#include "transform/fft/runs.h"
#include "transform/formats.h"

namespace zeq {

template <class T, Direction d> struct NumbersOf {
    const T* src;
    T* dst;
    T factor;

    ZEQ_INLINE Vec<T> get(int i) const {
        Vec<T> z = loadGroup<2>(src + 2 * i);
        return d == forward ? z : swapParts(z);
    }
    ZEQ_INLINE void put(int k, Vec<T> z) const {
        storeGroup<2>(dst + 2 * k, (d == forward ? z : swapParts(z)) * factor);
    }
};

// In two arrays, which the way back exchanges.
template <class T> struct PartsOf {
    const T *srcRe, *srcIm;
    T *dstRe, *dstIm;
    T factor;

    ZEQ_INLINE Vec<T> get(int i) const { return splatNumber(zeq::get(srcRe + i), zeq::get(srcIm + i)); }
    ZEQ_INLINE void put(int k, Vec<T> z) const {
        z *= factor;
        zeq::put(dstRe + k, z[0]), zeq::put(dstIm + k, z[1]);
    }
};

// An odd number n of real ones, and half their spectrum.
template <class T, Direction d, Format format> struct RealsOf;

template <class T, Format format> struct RealsOf<T, forward, format> {
    const T* src;
    T* dst;
    int n;
    T factor;

    ZEQ_INLINE Vec<T> get(int i) const { return splatNumber(zeq::get(src + i), T(0)); }
    ZEQ_INLINE void put(int k, Vec<T> z) const {
        z *= factor;
        if (k == 0) putEnds<format>(dst, n, z[0], T(0));
        else if (2 * k < n) storeGroup<2>(dst + firstBin(format, n) + 2 * (k - 1), z);
    }
};

// The real numbers are the real part of a transform of the spectrum's conjugates.
template <class T, Format format> struct RealsOf<T, inverse, format> {
    const T* src;
    T* dst;
    int n;
    T factor;

    ZEQ_INLINE Vec<T> get(int k) const {
        if (k == 0) return splatNumber(zeq::get(src), T(0));
        const T* bin = src + firstBin(format, n) + 2 * (2 * k < n ? k - 1 : n - k - 1);
        T im = zeq::get(bin + 1);
        return splatNumber(zeq::get(bin), 2 * k < n ? -im : im);
    }
    ZEQ_INLINE void put(int i, Vec<T> z) const { zeq::put(dst + i, T(z[0] * factor)); }
};

}  // namespace zeq
