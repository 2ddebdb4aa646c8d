// From the spectrum of n complex numbers to that of the 2n real ones they are made of, and back.
//
// Real data x of even length 2n, read as n complex numbers z[m] = x[2m] + i x[2m+1], takes a transform
// of half the length. The spectra belong together by pairs of bins, k and n - k. With
// v = (1 - i w^k) / 2, where w = exp(-2 pi i / 2n), and ' for the conjugate,
//
//     X[k] = Z[n-k]' + v (Z[k] - Z[n-k]')          X[n-k]' = Z[k] - v (Z[k] - Z[n-k]')
//
// The way back is the same with v', but for a factor of 2, and that is this very rule with the two
// ends exchanged. So both are one sweep from the ends to the middle.
#pragma once

#include "transform/codelets/complex.h"

namespace zeq {

// The factors v of the bins 1 to n / 2, rounded up, on a 16-byte boundary. In two levels, for lengths
// whose table would outgrow the caches, fine[k] holds v - 1/2 for as many bins as `fineBins`, and
// coarse[j] turns them on by j times as many.
template <class T> struct RealTwiddles {
    static constexpr int fineBins = 4096 / sizeof(T);
    const T* fine;
    const T* coarse = nullptr;
};

ZEQ_INLINE Vec<float> backwards(Vec<float> v) { return (Vec<float>)_mm_shuffle_epi32((__m128i)v, 0x4E); }
ZEQ_INLINE Vec<double> backwards(Vec<double> v) { return v; }

// The product of complex numbers.
ZEQ_INLINE Vec<float> product(Vec<float> a, Vec<float> b) {
    return _mm_addsub_ps(a * _mm_moveldup_ps(b), swapParts(a) * _mm_movehdup_ps(b));
}
ZEQ_INLINE Vec<double> product(Vec<double> a, Vec<double> b) {
    return _mm_addsub_pd(a * _mm_unpacklo_pd(b, b), swapParts(a) * _mm_unpackhi_pd(b, b));
}

template <class T> ZEQ_INLINE Vec<T> everyBin(T re, T im) {
    if constexpr (sizeof(T) == 8) return Vec<T>{re, im};
    else return Vec<T>{re, im, re, im};
}

// Bins 1 to n - 1 of src, times the factor, to dst. Both point to the place of bin 0; dst may be src,
// or lie one element before it on the way forward and one behind it on the way back.
template <Direction d, class T>
ZEQ_INLINE void exchangeBins(const T* src, T* dst, int n, T factor, RealTwiddles<T> twiddles) {
    constexpr int bins = 8 / sizeof(T), step = 2 * bins;
    const Vec<T> plain = splat(factor), conjugate = everyBin<T>(factor, -factor), zeros = everyBin<T>(0.0, -0.0);
    const T *low = src + 2, *high = src + 2 * n - step;
    T *lowDst = dst + 2, *highDst = dst + 2 * n - step;
    Vec<T> a = load(low), b = load(high);

    // Every step reads what the next one needs before it writes.
    auto pair = [&](Vec<T> v, auto write) __attribute__((always_inline)) {
        Vec<T> x = a * (d == forward ? plain : conjugate);
        Vec<T> y = backwards(b) * (d == forward ? conjugate : plain);
        low += step, high -= step;
        a = load(low), b = load(high);
        Vec<T> turned = product(x - y, v);
        x -= turned, y += turned;
        if constexpr (d == forward) x = flipSigns(x, zeros);
        else y = flipSigns(y, zeros);
        write(y, x);
        lowDst += step, highDst -= step;
    };
    auto pairs = [&](int count, auto twiddle) __attribute__((always_inline)) {
        const T* fine = twiddles.fine;
        for (const T* end = fine + 2 * count; fine < end; fine += step)
            pair(twiddle(*(const Vec<T>*)fine), [&](Vec<T> atLow, Vec<T> atHigh) {
                store(lowDst, atLow);
                store(highDst, backwards(atHigh));
            });
    };
    if (twiddles.coarse) {
        const Vec<T> half = everyBin<T>(0.5, 0);
        for (int j = 0; j < n / 2 / twiddles.fineBins; j++) {
            Vec<T> coarse = everyBin(twiddles.coarse[2 * j], twiddles.coarse[2 * j + 1]);
            pairs(twiddles.fineBins, [=](Vec<T> fine) { return product(fine, coarse) + half; });
        }
        return;
    }
    pairs(n / 2 / bins * bins, [](Vec<T> v) { return v; });
    if (n / 2 % bins)   // one pair is left, or the middle bin alone
        pair(*(const Vec<T>*)(twiddles.fine + n / 2 * 2 - 2), [&](Vec<T> atLow, Vec<T> atHigh) {
            storeGroup<2>(lowDst, atLow);
            storeGroup<2>(highDst + 2, atHigh);
        });
}

}  // namespace zeq
