// Half the spectrum of n real numbers, in the formats of blocks/spectrum.h, and the step between such a spectrum and
// that of the n / 2 complex numbers which the real ones are when taken by pairs.
#pragma once

#include "blocks/spectrum.h"
#include "transform/circle.h"
#include "transform/fft/real_passes.h"

namespace zeq {

template <Format format, class T> ZEQ_INLINE void putZeros(T* spectrum, int n) {
    if (format != CCS) return;
    put(spectrum + 1, T(0));
    if (n % 2 == 0) put(spectrum + n + 1, T(0));
}

// What doesn't belong to a pair: R0 and, of an even number, R(n/2).
template <Format format, class T> ZEQ_INLINE void putEnds(T* spectrum, int n, T first, T last) {
    put(spectrum, first);
    if (n % 2 == 0) put(spectrum + middle(format, n), last);
    putZeros<format>(spectrum, n);
}

// ---- Short transforms have codelets --------------------------------------------------------------

template <Direction d, Format format, class Codelet, class T>
ZEQ_INLINE void transformShort(Codelet codelet, const T* src, T* dst, int n, T scale) {
    codelet(src, dst, firstBin(format, n), middle(format, n), scale);
    if (d == forward) putZeros<format>(dst, n);
}

// ---- Long transforms go through half as many complex numbers -------------------------------------

// The factors v of real_passes.h for n pairs: of bins 1 to n / 2, rounded up, and one more where that completes
// a register.
constexpr int pairTwiddles(int n) { return (n / 2 + 1) / 2 * 2; }
template <class T> void buildPairTwiddles(T* to, int n) {
    Circle circle(2.0 * n);
    for (int k = 1; k <= pairTwiddles(n); k++) {
        Point<double> w = circle.at(k);
        *to++ = 0.5 + 0.5 * w.im, *to++ = -0.5 * w.re;
    }
}

// From their spectrum, in dst, to that of the real numbers. It is multiplied by the factor.
template <Format format, class T>
ZEQ_INLINE void splitPairs(T* dst, int n, T factor, RealTwiddles<T> twiddles) {
    T re = get(dst) * factor, im = get(dst + 1) * factor;
    FFTRealSplitFwd(dst, dst + firstBin(format, n) - 2, n / 2, factor, twiddles);
    putEnds<format>(dst, n, re + im, re - im);
}

// And back. An inverse transform that isn't scaled asks for a factor of 2: it has half as many terms.
template <Format format, class T>
ZEQ_INLINE void mergePairs(const T* src, T* dst, int n, T factor, RealTwiddles<T> twiddles) {
    T half = factor / 2, first = get(src) * half, last = get(src + middle(format, n)) * half;
    FFTRealMergeInv(src + firstBin(format, n) - 2, dst, n / 2, factor, twiddles);
    put(dst, first + last), put(dst + 1, first - last);
}

}  // namespace zeq
