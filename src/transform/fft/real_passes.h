// From the spectrum of n complex numbers to that of the 2n real ones they are made of, and back.
//
// Real data x of even length 2n, read as n complex numbers z[m] = x[2m] + i x[2m+1], takes a transform of
// half the length. The bins of the two spectra belong together by pairs, k and n - k. With ' for the
// conjugate, w = exp(-2 pi i / 2n) and v = (1 - i w^k) / 2,
//
//     X[k] = Z[n-k]' + v (Z[k] - Z[n-k]')          X[n-k]' = Z[k] - v (Z[k] - Z[n-k]')
//
// The way back is the same with v', but for a factor of 2. And that is this very rule with the two ends
// exchanged, so one sweep from the ends to the middle does both.
#pragma once

#include "blocks/api.h"

namespace zeq {

// The factors v as pairs of numbers, on a 16-byte boundary.
template <class T> struct RealTwiddles {
    // Of the bins from 1 to n / 2, rounded up.
    const T* fine;

    // Tables that outgrow the caches come in two levels: `fine` then holds v - 1/2 for the first bins, as
    // many as this, and `coarse` the powers of w that turn them on to the next ones.
    static constexpr int fineBins = 4096 / sizeof(T);
    const T* coarse = nullptr;
};

// Bins 1 to n - 1 of src to dst, which both point to the place of bin 0; what becomes of that one, the
// caller knows. The result is the spectrum times the factor; 1 takes least time. It may go to the place it came
// from, or one element before it in FFTRealSplitFwd and one behind it in FFTRealMergeInv. n is 8 or more.
template <class T>
ZEQ_SHARED void FFTRealSplitFwd(const T* src, T* dst, int n, T factor, RealTwiddles<T> twiddles);
template <class T>
ZEQ_SHARED void FFTRealMergeInv(const T* src, T* dst, int n, T factor, RealTwiddles<T> twiddles);

}  // namespace zeq
