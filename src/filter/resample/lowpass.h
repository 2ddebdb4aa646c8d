// What resamplers share: the low-pass that they cut their filters from, a sinc under a Kaiser window, and how they
// round.
#pragma once

#include <float.h>
#include <math.h>
#include <stdint.h>

#include "blocks/fpenv.h"
#include "blocks/lanes.h"

namespace zeq {

// The modified Bessel function of order 0. DBL_MAX, infinite or not a number for arguments from about 714 on: some
// rounding modes never get beyond the first.
inline double bessel(double x) {
    double sum = 1, term = 1, half = x / 2;
    for (int k = 1; term >= 1e-21 * sum && sum < DBL_MAX; k++) term *= half / k * (half / k), sum += term;
    return sum;
}

// Whether a filter can have this cut-off, relative to half the sampling rate, and this Kaiser window.
inline bool isLowpass(float rollf, float alpha) {
    return rollf > 0 && rollf <= 1 && alpha >= 1 && bessel(alpha) < DBL_MAX;
}

// The right half from the middle on, `step` places for each sample: h[0] to h[count - 1]. At whole samples, both
// halves together sum up to 1.
inline void designLowpass(Loose<double>* h, int count, int step, float rollf, float alpha) {
    FullPrecision precision(rollf);
    const double turn = M_PI / step, most = 1 / bessel(alpha), end = 1.0 / (count - 1);
    double sum = h[0].value = rollf;
    for (int i = 1; i < count; i++) {
        double place = i * end, left = 1 - place * place;
        h[i].value = bessel(alpha * sqrt(left > 0 ? left : 0)) * most * sin(rollf * turn * i) / (turn * i);
        if (i % step == 0) sum += 2 * h[i].value;
    }
    for (int i = 0; i < count; i++) h[i].value /= sum;
}

// Whether there can be elements from one place to another, counted from p on.
template <class T> bool isInMemory(const T* p, double from, double to) {
    const double start = (size_t)p;
    return start + from * sizeof(T) >= 0 && start + to * sizeof(T) <= (double)SIZE_MAX;
}

// Rounded to the nearest integer of 16 bits, halves away from zero.
ZEQ_INLINE Zeq16s toNearest16s(double x) {
    return (Zeq16s)halfFurther(inRangeOrNan<Zeq16s>(x));
}
ZEQ_INLINE void putSample(Zeq32f* dst, double x) { put(dst, (float)x); }
ZEQ_INLINE void putSample(Zeq16s* dst, double x) { put(dst, toNearest16s(x)); }

// Up to four results to places `apart` from each other.
template <int count> ZEQ_INLINE void store(Zeq32f* dst, int apart, const Group<double, 4>& x, double scale) {
    Vec<float> y[2];
#pragma GCC unroll 4
    for (int k = 0; k < count; k++) {
        if (k % 2 == 0) y[k / 2] = _mm_cvtpd_ps(x.part[k / 2] * scale);
        put(dst + k * apart, y[k / 2][k % 2]);
    }
}
template <int count> ZEQ_INLINE void store(Zeq16s* dst, int apart, const Group<double, 4>& x, double scale) {
    Vec<Zeq32s> y[2];
#pragma GCC unroll 4
    for (int k = 0; k < count; k++) {
        if (k % 2 == 0) {
            const Vec<double> exact = x.part[k / 2] * scale;
            y[k / 2] = (Vec<Zeq32s>)_mm_cvttpd_epi32(halfFurther<double>(inRangeOrNan<Zeq16s>(exact)));
        }
        put(dst + k * apart, (Zeq16s)y[k / 2][k % 2]);
    }
}

// Results of 16 bits take taps of as many, unless accuracy is asked for.
template <class T> constexpr bool isRounded(ZeqHint hint) { return sizeof(T) == 2 && hint != ZEQ_HINT_ACCURATE; }

}  // namespace zeq
