// Cosine transforms against FFTW's.
#include <fftw3.h>

#include "bench.h"
#include "zeqsp.h"

#define RACE(T, fftw)                                                                                       \
    static void race##T(int len) {                                                                          \
        int sizes[3];                                                                                       \
        Zeq##T *x = benchVector<Zeq##T>(len), *y = benchVector<Zeq##T>(len);                                \
        auto* there = fftw##_plan_r2r_1d(len, x, y, FFTW_REDFT10, FFTW_MEASURE);                            \
        auto* back = fftw##_plan_r2r_1d(len, x, y, FFTW_REDFT01, FFTW_MEASURE);                             \
        for (int i = 0; i < len; i++) x[i] = i % 100 + 1;                                                   \
        DCTFwdSpec* forward;                                                                                \
        DCTInvSpec* inverse;                                                                                \
        zeqsDCTFwdGetSize_##T(len, 0, sizes, sizes + 1, sizes + 2);                                         \
        auto block = [&](int i) { return (Zeq8u*)benchMemory(sizes[i]); };                                  \
        Zeq8u *initBuffer = block(1), *work = block(2);                                                     \
        zeqsDCTFwdInit_##T(&forward, len, 0, block(0), initBuffer);                                         \
        zeqsDCTInvInit_##T(&inverse, len, 0, block(0), initBuffer);                                         \
        race("DCTFwd_" #T, len, {{"zeqSP", [=] { zeqsDCTFwd_##T(x, y, forward, work); }},                   \
                                 {"FFTW", [=] { fftw##_execute(there); }}});                                \
        race("DCTInv_" #T, len, {{"zeqSP", [=] { zeqsDCTInv_##T(x, y, inverse, work); }},                   \
                                 {"FFTW", [=] { fftw##_execute(back); }}});                                 \
    }
RACE(32f, fftwf)
RACE(64f, fftw)

BENCH(DCT) {
    for (int len : {4, 7, 8, 12, 16, 17, 21, 24, 25, 27, 32, 34, 35, 64, 100, 256, 1000, 1024, 4096, 16384, 1 << 18}) race32f(len);
    for (int len : {8, 12, 16, 24, 64, 256, 1000, 1024, 4096, 16384}) race64f(len);
}
