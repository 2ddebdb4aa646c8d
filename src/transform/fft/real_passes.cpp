/*
 * Rewrites a spectrum by pairs of bins, with two cursors that start at bins 1 and n - 1 and meet
 * in the middle. One sweep serves both directions, which differ only in what is conjugated before
 * and after the shared arithmetic. The two entry points choose the direction and drop the
 * multiplication when the factor is 1. FFTBuildRealTables lays out the factors in the order in
 * which the sweep reads them.
 */
#include "transform/fft/real_passes.h"

#include "transform/circle.h"
#include "transform/fft/passes.h"
#include "transform/fft/spec.h"

namespace zeq {
namespace {

// ---- A register of bins: two of single precision or one of double --------------------------------

ZEQ_INLINE Vec<float> backwards(Vec<float> v) { return (Vec<float>)_mm_shuffle_epi32((__m128i)v, 0x4E); }
ZEQ_INLINE Vec<double> backwards(Vec<double> v) { return v; }

// ---- The sweep -----------------------------------------------------------------------------------

template <Direction d, bool scaled, class T>
ZEQ_INLINE void exchangeBins(const T* src, T* dst, int n, T factor, RealTwiddles<T> twiddles) {
    constexpr int step = lanes<T>, bins = step / 2;
    const Vec<T> gain = splat(factor);

    // Each step loads what the next one needs before it writes, since that may lie in the way.
    int low = 2, high = 2 * n - step;
    // With n = 32 in single precision, a holds bins 1 and 2, and b bins 30 and 31. Turned
    // backwards, b puts 31 beside 1 and 30 beside 2.
    Vec<T> a = load(src + low), b = load(src + high);
    auto pair = [&](Vec<T> v, auto write) ALWAYS_INLINE {
        Vec<T> x = a, y = backwards(b);
        if constexpr (scaled) x *= gain, y *= gain;
        (d == forward ? y : x) = conjugate(d == forward ? y : x);
        // If dst is src + 1, the store at dst + low ends on the first element of this next a, so
        // loading later would read a result.
        a = load(src + low + step), b = load(src + high - step);
        Vec<T> turned = times(x - y, v);
        x -= turned, y += turned;
        write(d == forward ? y : conjugate(y), d == forward ? conjugate(x) : x);
        low += step, high -= step;
    };
    auto pairsUpTo = [&](int end, auto twiddle) ALWAYS_INLINE {
        for (const T* fine = twiddles.fine - low; low < end;)
            pair(twiddle(part(fine + low)), [&](Vec<T> atLow, Vec<T> atHigh) ALWAYS_INLINE {
                store(dst + low, atLow);
                store(dst + high, backwards(atHigh));
            });
    };

    // Bin j * fineBins + k takes fine entry k turned by coarse entry j. The 1/2 is added
    // afterwards, as it must not be turned.
    if (twiddles.coarse) {
        const Vec<T> half = splatNumber<T>(0.5, 0);
        for (const T* coarse = twiddles.coarse; low < n; coarse += 2)
            pairsUpTo(low + 2 * twiddles.fineBins, [=, turn = splatNumber(coarse[0], coarse[1])](Vec<T> fine)
                      ALWAYS_INLINE { return times(fine, turn) + half; });
        return;
    }
    pairsUpTo(2 + n / 2 / bins * step, [](Vec<T> v) { return v; });
    // In single precision, n = 11 leaves bins 5 and 6, and n = 10 leaves bin 5, which is its own
    // partner. Only one bin is written at either end, since the other in the register is already
    // done.
    if (n / 2 % bins)   // a single pair is left, or the bin in the middle
        pair(part(twiddles.fine + low - 2), [&](Vec<T> atLow, Vec<T> atHigh) ALWAYS_INLINE {
            storeGroup<2>(dst + low, atLow);
            storeGroup<2>(dst + high + 2, atHigh);
        });
}

}  // namespace

template <class T> void FFTRealSplitFwd(const T* src, T* dst, int n, T factor, RealTwiddles<T> twiddles) {
    if (factor == 1) exchangeBins<forward, false>(src, dst, n, factor, twiddles);
    else exchangeBins<forward, true>(src, dst, n, factor, twiddles);
}
template <class T> void FFTRealMergeInv(const T* src, T* dst, int n, T factor, RealTwiddles<T> twiddles) {
    if (factor == 1) exchangeBins<inverse, false>(src, dst, n, factor, twiddles);
    else exchangeBins<inverse, true>(src, dst, n, factor, twiddles);
}

// ---- The tables in the spec of a real FFT ----------------------------------------------------------

template <class T> void FFTBuildRealTables(FFTHeader<T>& spec, int order, char* place) {
    T* table = (T*)place;
    spec.realTable = table;
    auto set = [&](int i, double re, double im) { table[2 * i] = re, table[2 * i + 1] = im; };
    int quarter = 1 << order >> 2;
    if (order < twoLevelOrder<T>) {
        // For order 6, k = 8 sets entry 7 twice, to the same value, and k = 1 sets entries 0 and
        // 14. Entry 15 belongs to the quarter turn, where v is exactly 0.
        for (int k = quarter / 2; k > 0; k--) {
            Root w = inFirstEighth((Zeq32u)k << (32 - order));
            set(k - 1, 0.5 - w.sin / 2, -w.cos / 2);
            set(quarter - k - 1, 0.5 - w.cos / 2, -w.sin / 2);      // its mirror image in the quarter turn
        }
        set(quarter - 1, 0, 0);
        return;
    }
    constexpr int fineBins = RealTwiddles<T>::fineBins;
    // Starting from 1 and including fineBins, these bins join the next stretch without gap or
    // overlap.
    for (int k = 1; k <= fineBins; k++) {
        Point<double> w = circle<double>(k, order);
        set(k - 1, w.im / 2, -w.re / 2);
    }
    for (int j = 0; j < quarter / fineBins; j++) {
        Point<double> w = circle<double>(j * fineBins, order);
        set(fineBins + j, w.re, w.im);
    }
}

#define REAL_PASSES(T)                                                                  \
    template ZEQ_SHARED void FFTRealSplitFwd(const T*, T*, int, T, RealTwiddles<T>);    \
    template ZEQ_SHARED void FFTRealMergeInv(const T*, T*, int, T, RealTwiddles<T>);    \
    template ZEQ_SHARED void FFTBuildRealTables(FFTHeader<T>&, int, char*);
REAL_PASSES(float)
REAL_PASSES(double)

}  // namespace zeq
