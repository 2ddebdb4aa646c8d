// Tones beside liquid-dsp's oscillator and the C library's sine, and triangles beside a plain loop.
#include <math.h>

#include <liquid/liquid.h>

#include "bench.h"
#include "zeqsp.h"

namespace {

// Times the library's tones and triangles against liquid-dsp's oscillator, sinf and a plain loop.
// Helpers return closures that fill a vector of their own, and the phase restarts at 0 in each
// run, so the runs do equal work. rate counts periods per sample: a period takes about 81 samples.
constexpr float rate = 0.0123f;

template <class T, class M, class P>
Runner tone(ZeqStatus (ZEQCALL *call)(T*, int, M, P, P*, ZeqHint), int n, ZeqHint hint) {
    T* d = benchVector<T>(n);
    return {"zeqSP", [=] {
        P phase = 0;
        call(d, n, 1000, rate, &phase, hint);
    }};
}

// One sample after the other, as liquid's oscillator gives them.
Runner oscillator(int n, bool isComplex) {
    static nco_crcf nco = nco_crcf_create(LIQUID_NCO);
    float* d = benchVector<float>(2 * n);
    return {"liquid", [=] {
        nco_crcf_set_phase(nco, 0);
        // liquid-dsp wants radians per sample.
        nco_crcf_set_frequency(nco, 2 * (float)M_PI * rate);
        for (int i = 0; i < n; i++) {
            // The sine is written first, so the cosine lands in the even element, the real part.
            if (isComplex) nco_crcf_sincos(nco, d + 2 * i + 1, d + 2 * i);
            else d[i] = nco_crcf_cos(nco);
            nco_crcf_step(nco);
        }
    }};
}

Runner plain(int n) {
    float* d = benchVector<float>(n);
    return {"sinf", [=] {
        for (int i = 0; i < n; i++) d[i] = 1000 * sinf(2 * (float)M_PI * rate * i);
    }};
}

// A line for each half of the period, and a phase that grows by steps.
Runner plainTriangle(int n) {
    float* d = benchVector<float>(n);
    return {"plain", [=] {
        float x = 0;                            // in turns
        for (int i = 0; i < n; i++) {
            // Falls from 1000 at x = 0 to -1000 at 0.5 and rises again, through 0 at 0.75.
            d[i] = x < 0.5f ? 1000 - 4000 * x : 4000 * x - 3000;
            x += rate;
            // rate is below 1, so one subtraction is enough, and it keeps the fraction rather than
            // starting over at 0.
            if (x >= 1) x -= 1;
        }
        written(d);
    }};
}

}  // namespace

BENCH(Triangle) {
    for (int n : {100, 100000}) {
        float* d = benchVector<float>(n);
        race("Triangle_32f", n, {{"zeqSP", [=] {
            float phase = 0;
            zeqsTriangle_32f(d, n, 1000, rate, 0, &phase);
        }}, plainTriangle(n)});
    }
}

BENCH(Tone) {
    for (int n : {100, 1000, 100000}) {
        race("Tone_32f fast", n, {tone(zeqsTone_32f, n, ZEQ_HINT_FAST), oscillator(n, false), plain(n)});
        race("Tone_32f accurate", n, {tone(zeqsTone_32f, n, ZEQ_HINT_ACCURATE), oscillator(n, false), plain(n)});
        race("Tone_32fc fast", n, {tone(zeqsTone_32fc, n, ZEQ_HINT_FAST), oscillator(n, true), plain(n)});
        race("Tone_64f", n, {tone(zeqsTone_64f, n, ZEQ_HINT_NONE), oscillator(n, false), plain(n)});
        race("Tone_16s fast", n, {tone(zeqsTone_16s, n, ZEQ_HINT_FAST), oscillator(n, false), plain(n)});
    }
}
