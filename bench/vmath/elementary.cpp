// Elementary functions beside the C library's and those of SLEEF that are the nearest in accuracy.
#include <math.h>
#include <sleef.h>

#include "bench.h"
#include "zeqsp.h"

// SLEEF's work on one register at a time.
template <class T> void raceElementary(const char* name, T from, T to, auto call, auto sleef, T (*scalar)(T)) {
    // 16 bytes hold four floats or two doubles, the width that the SLEEF functions passed in take.
    typedef T Register __attribute__((vector_size(16)));
    // Must stay a multiple of four: the register loop has no remainder step and would otherwise
    // write past the end of y.
    constexpr int n = 1000;
    T *x = benchVector<T>(n), *y = benchVector<T>(n);
    // 389 and 1000 share no factor, so the indices visit each of the 1000 steps once, in scattered
    // order. From -80 to 80, i = 1 gives -80 + 160 * 0.389 = -17.76. `to` itself is not reached.
    for (int i = 0; i < n; i++) x[i] = from + (to - from) * (T)(i * 389 % n) / n;
    auto registers = [=] {
        // Dereferencing a Register assumes 16-byte alignment, so x and y must have it.
        for (int i = 0; i < n; i += 16 / sizeof(T)) *(Register*)(y + i) = sleef(*(Register*)(x + i));
    };
    auto elements = [=] {
        for (int i = 0; i < n; i++) y[i] = scalar(x[i]);
        written(y);
    };
    race(name, n, {{"zeqSP", [=] { call(x, y, n); }}, {"SLEEF", registers}, {"C library", elements}});
}

// The ranges keep results finite and normal: e^80 is about 5.5e34, below the largest float, and
// e^700 about 1e304, below the largest double.
BENCH(Exp) {
    raceElementary<float>("Exp_32f", -80, 80, zeqsExp_32f, Sleef_expf4_u10sse4, expf);
    raceElementary<double>("Exp_64f", -700, 700, zeqsExp_64f, Sleef_expd2_u10sse4, exp);
}
// Inputs start above 0, where the logarithm is finite. In SLEEF's names u10 and u35 stand for
// error bounds of 1.0 and 3.5 units in the last place, so the same call meets a more accurate and
// a faster peer.
BENCH(Ln) {
    raceElementary<float>("Ln_32f", 0.01f, 100, zeqsLn_32f, Sleef_logf4_u10sse4, logf);
    raceElementary<float>("Ln_32f u35", 0.01f, 100, zeqsLn_32f, Sleef_logf4_u35sse4, logf);
    raceElementary<double>("Ln_64f", 0.01, 100, zeqsLn_64f, Sleef_logd2_u10sse4, log);
    raceElementary<double>("Ln_64f u35", 0.01, 100, zeqsLn_64f, Sleef_logd2_u35sse4, log);
}
BENCH(Root) {
    raceElementary<float>("Sqrt_32f", 0.01f, 100, zeqsSqrt_32f, Sleef_sqrtf4_sse4, sqrtf);
    raceElementary<double>("Sqrt_64f", 0.01, 100, zeqsSqrt_64f, Sleef_sqrtd2_sse4, sqrt);
    // Unlike the square root, the cube root is defined below 0, so the range has both signs.
    raceElementary<float>("Cubrt_32f", -100, 100, zeqsCubrt_32f, Sleef_cbrtf4_u35sse4, cbrtf);
}
BENCH(Arctan) {
    raceElementary<float>("Arctan_32f", -5, 5, zeqsArctan_32f, Sleef_atanf4_u10sse4, atanf);
    raceElementary<float>("Arctan_32f u35", -5, 5, zeqsArctan_32f, Sleef_atanf4_u35sse4, atanf);
    raceElementary<double>("Arctan_64f", -5, 5, zeqsArctan_64f, Sleef_atand2_u10sse4, atan);
    raceElementary<double>("Arctan_64f u35", -5, 5, zeqsArctan_64f, Sleef_atand2_u35sse4, atan);
}
