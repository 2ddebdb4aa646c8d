// The cosine transforms beside FFTW's, which fft.cpp holds to SSE2.
#include <fftw3.h>

#include "bench.h"
#include "zeqsp.h"

// Plans are made by the first call, before the clock counts.
#define RACE(direction, T, fftw, kind)                                                                   \
    static void race##direction##T(int len) {                                                            \
        Zeq##T *x = benchVector<Zeq##T>(len), *y = benchVector<Zeq##T>(len);                             \
        int specSize, initSize, workSize;                                                                \
        zeqsDCT##direction##GetSize_##T(len, ZEQ_HINT_NONE, &specSize, &initSize, &workSize);            \
        auto block = (Zeq8u*)benchMemory(specSize), work = (Zeq8u*)benchMemory(initSize + workSize);     \
        DCT##direction##Spec* spec;                                                                      \
        zeqsDCT##direction##Init_##T(&spec, len, ZEQ_HINT_NONE, block, work);                            \
        race("DCT" #direction "_" #T, len,                                                               \
             {{"zeqSP", [=] { zeqsDCT##direction##_##T(x, y, spec, work); }},                            \
              {"FFTW", [=, plan = (fftw##_plan) nullptr]() mutable {                                     \
                  if (!plan) plan = fftw##_plan_r2r_1d(len, x, y, kind, FFTW_MEASURE);                   \
                  fftw##_execute(plan);                                                                  \
              }}});                                                                                      \
    }
RACE(Fwd, 32f, fftwf, FFTW_REDFT10)
RACE(Inv, 32f, fftwf, FFTW_REDFT01)
RACE(Fwd, 64f, fftw, FFTW_REDFT10)
RACE(Inv, 64f, fftw, FFTW_REDFT01)

// A length or two for every way that a transform can go.
BENCH(DCT) {
    std::vector<int> lengths = {4, 7, 8, 12, 16, 17, 24, 35, 64, 100, 256, 1000, 1024, 4096, 1 << 18};
    for (auto race : {raceFwd32f, raceInv32f, raceFwd64f, raceInv64f})
        for (int len : lengths) race(len);
}
