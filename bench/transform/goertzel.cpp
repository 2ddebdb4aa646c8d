// Single bins of a spectrum beside the plain recursion, and beside a transform, which gives all of them.
#include <math.h>

#include "bench.h"
#include "zeqsp.h"

static constexpr int n = 1000;

// The recursion whose steps wait for each other.
template <class T> static T recursion(const T* x, T frequency) {
    T c = 2 * cos(2 * M_PI * frequency), last = 0, before = 0;
    for (int i = 0; i < n; i++) {
        T next = x[i] - before + c * last;
        before = last, last = next;
    }
    return last - before;
}

BENCH(Goertzel) {
    auto x = benchVector<Zeq32f>(n), spectrum = benchVector<Zeq32f>(n);
    auto y = benchVector<Zeq64f>(n);
    auto z = benchVector<Zeq32fc>(n);
    auto bin = benchVector<Zeq32fc>(1);
    auto bin64 = benchVector<Zeq64fc>(1);
    int specSize, initSize, workSize;
    zeqsDFTGetSize_R_32f(n, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, &specSize, &initSize, &workSize);
    auto spec = (Zeq8u*)benchMemory(specSize), buffer = (Zeq8u*)benchMemory(initSize + workSize);
    zeqsDFTInit_R_32f(n, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, spec, buffer);
    race("Goertz_32f", n, {{"zeqSP", [=] { zeqsGoertz_32f(x, n, bin, 0.1f); }},
                           {"plain", [=] { bin->re = recursion(x, 0.1f), written(bin); }},
                           {"all bins", [=] { zeqsDFTFwd_RToPack_32f(x, spectrum, spec, buffer); }}});
    race("Goertz_64f", n, {{"zeqSP", [=] { zeqsGoertz_64f(y, n, bin64, 0.1); }},
                           {"plain", [=] { bin64->re = recursion(y, 0.1), written(bin64); }}});
    race("Goertz_32fc", n, {{"zeqSP", [=] { zeqsGoertz_32fc(z, n, bin, 0.1f); }},
                            {"plain real", [=] { bin->re = recursion(x, 0.1f), written(bin); }}});
}
