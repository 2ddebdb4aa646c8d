// Half the spectrum of n real numbers, which says all of it: the formats, and the step between such a spectrum
// and that of the n / 2 complex numbers which the real ones are when taken by pairs.
//
// R0 comes first, the bins from 1 on follow each other, and, if n is even, R(n/2) stands behind them or, in
// Perm, between. Only CCS has room for the imaginary parts that are 0.
#pragma once

#include "transform/circle.h"
#include "transform/fft/real_passes.h"

namespace zeq {

enum Format { CCS, Pack, Perm };
constexpr int firstBin(Format format, int n) { return format == CCS || (format == Perm && n % 2 == 0) ? 2 : 1; }
constexpr int middle(Format format, int n) { return format == CCS ? n : format == Pack ? n - 1 : 1; }

// What doesn't belong to a pair: R0 and, of an even number, R(n/2).
template <Format format, class T> ZEQ_INLINE void putEnds(T* spectrum, int n, T first, T last) {
    put(spectrum, first);
    if constexpr (format == CCS) put(spectrum + 1, T(0));
    if (n % 2) return;
    put(spectrum + middle(format, n), last);
    if constexpr (format == CCS) put(spectrum + n + 1, T(0));
}

// ---- Codelets work in Perm order -----------------------------------------------------------------

template <Format format, class T> ZEQ_INLINE void fromPerm(T* spectrum, int n) {
    if (format == Perm || (format == Pack && n % 2)) return;
    T first = get(spectrum), last = n % 2 ? 0 : get(spectrum + 1);
    for (int i = 1; format == Pack && i < n - 1; i++) put(spectrum + i, get(spectrum + i + 1));
    for (int i = n; n % 2 && i > 1; i--) put(spectrum + i, get(spectrum + i - 1));
    putEnds<format>(spectrum, n, first, last);
}

template <Format format, class T> ZEQ_INLINE const T* toPerm(const T* src, T* dst, int n) {
    if (format == Perm || (format == Pack && n % 2)) return src;
    T first = get(src);
    if (n % 2) {
        put(dst, first);
        for (int i = 1; i < n; i++) put(dst + i, get(src + i + 1));
        return dst;
    }
    const T* bins = src + firstBin(format, n);
    T last = get(src + middle(format, n));
    if (n == 2) {
        putEnds<Perm>(dst, n, first, last);
        return dst;
    }
    // By whole registers, since the processor hands on what was just stored only as it was stored.
    Vec<T> start = {first, last};
    if constexpr (lanes<T> > 2) start = _mm_loadh_pi(start, (const __m64*)bins);
    for (int i = n - lanes<T>; i > 0; i -= lanes<T>) store(dst + i, load(bins + i - 2));
    store(dst, start);
    return dst;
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
