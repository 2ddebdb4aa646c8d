// Data as its numbers one by one, for transforms that ask for them in an order of their own. get(i) gives a complex
// number in the low part of a register, put(k, z) takes a result, multiplied by the factor on its way. All is read
// before the first result comes.
//
// The transforms go forward. The way back is the same with real and imaginary parts exchanged, before and after.
#pragma once

#include "transform/dft/columns.h"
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

// ---- A prime number of them --------------------------------------------------------------------------

// Two complex numbers, of which one gathers cosines and the other sines: a register of single precision or two of double.
template <class T> struct Two {
    Vec<T> even, odd;
    ZEQ_INLINE void add(const Two& z, const T* point) {
        even += z.even * loadTwice(point), odd += z.odd * loadTwice(point + 1);
    }
    ZEQ_INLINE Vec<T> first() const { return even; }
    ZEQ_INLINE Vec<T> second() const { return odd; }
};
template <> struct Two<float> {
    Vec<float> both;
    ZEQ_INLINE Two(Vec<float> even, Vec<float> odd) : both(_mm_movelh_ps(even, odd)) {}
    Two() = default;
    ZEQ_INLINE void add(const Two& z, const float* point) { both += z.both * part(point); }
    ZEQ_INLINE Vec<float> first() const { return both; }
    ZEQ_INLINE Vec<float> second() const { return _mm_movehl_ps(both, both); }
};

// Numbers that mirror each other share their cosines and, with opposite signs, their sines.
template <class T, class Data>
__attribute__((noinline, flatten)) void transformPrime(const DFTPass<T>& pass, Data data) {
    int r = pass.radix;
    Vec<T> first = data.get(0), total = first;
    Two<T> pairs[largestFactor / 2];
    for (int j = 1; 2 * j < r; j++) {
        Vec<T> a = data.get(j), b = data.get(r - j);
        pairs[j - 1] = {a + b, a - b}, total += a + b;
    }
    data.put(0, total);
    const T* end = pass.points + r * lanes<T>;
    for (int k = 1; 2 * k < r; k++) {
        Two<T> bin = {first, Vec<T>{}};
        const T* point = pass.points;
        for (int j = 1; 2 * j < r; j++) {
            point += k * lanes<T>;
            if (point >= end) point -= r * lanes<T>;
            bin.add(pairs[j - 1], point);
        }
        Vec<T> S = conjugate(swapParts(bin.second()));      // -i times the sines
        data.put(k, bin.first() + S), data.put(r - k, bin.first() - S);
    }
}

}  // namespace zeq
