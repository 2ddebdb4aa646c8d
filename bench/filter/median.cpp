// Medians and sums of sliding windows beside plain code and GSL.
#include <gsl/gsl_movstat.h>

#include <algorithm>
#include <random>
#include <span>

#include "bench.h"
#include "zeqsp.h"

// Times sliding medians and a sliding sum against a partial sort of each window, GSL and a running
// sum. Small windows run over 1000 elements in four types through one template, large ones over
// 10000 doubles. Both contenders read the same input, and work buffers are allocated before the
// race.
static constexpr int n = 1000;

// Each window by itself.
template <class T> static void sortWindows(const T* x, T* y, int maskSize) {
    // Limits maskSize to 16; the callers go up to 9.
    T window[16];
    for (int i = maskSize - 1; i < n; i++) {
        // nth_element reorders what it is given, so it gets a copy.
        std::copy_n(x + i - maskSize + 1, maskSize, window);
        std::nth_element(window, window + maskSize / 2, window + maskSize);
        y[i] = window[maskSize / 2];
    }
    written(y);
}

template <class T>
static void raceMedian(const char* name, ZeqStatus (ZEQCALL *filter)(const T*, T*, int, int, const T*, T*, Zeq8u*)) {
    T *x = benchVector<T>(n), *y = benchVector<T>(n);
    // Scatters values from 0 to 250, which fit even Zeq8u: 0, 138, 25, 163 and so on.
    for (int i = 0; i < n; i++) x[i] = i * 7919 % 251;
    auto buffer = (Zeq8u*)benchMemory(101 * 16);
    for (int maskSize : {3, 5, 9})
        race(std::string("FilterMedian_") + name + " of " + std::to_string(maskSize), n,
             {{"zeqSP", [=] { filter(x, y, n, maskSize, nullptr, nullptr, buffer); }},
              {"nth_element", [=] { sortWindows(x, y, maskSize); }}});
}

BENCH(Median) {
    raceMedian<Zeq8u>("8u", zeqsFilterMedian_8u);
    raceMedian<Zeq16s>("16s", zeqsFilterMedian_16s);
    raceMedian<Zeq32f>("32f", zeqsFilterMedian_32f);
    raceMedian<Zeq64f>("64f", zeqsFilterMedian_64f);
    for (int maskSize : {11, 31, 101, 1001}) {
        const int len = 10000;
        auto buffer = (Zeq8u*)benchMemory(maskSize * 16);
        gsl_vector *x = gsl_vector_alloc(len), *y = gsl_vector_alloc(len);
        // The default seed gives the same numbers in each pass. The span relies on the stride of 1
        // that gsl_vector_alloc sets.
        for (std::minstd_rand random; double& v : std::span(x->data, len)) v = random();
        race("FilterMedian_64f of " + std::to_string(maskSize), len,
             {{"zeqSP", [=] { zeqsFilterMedian_64f(x->data, y->data, len, maskSize, nullptr, nullptr, buffer); }},
              {"GSL", [=, peer = gsl_movstat_alloc(maskSize)] {
                  gsl_movstat_median(GSL_MOVSTAT_END_PADVALUE, x, y, peer);
              }}});
    }
}

BENCH(SumWindow) {
    Zeq16s* x = benchVector<Zeq16s>(n + 100);
    Zeq32f* y = benchVector<Zeq32f>(n);
    race("SumWindow_16s32f", n, {{"zeqSP", [=] { zeqsSumWindow_16s32f(x, y, n, 50); }},
                                 {"plain", [=] {
                                      int sum = 0;
                                      for (int k = 0; k < 50; k++) sum += x[k];
                                      // y[i] gets the sum of x[i] to x[i + 49] before the window
                                      // moves on, which reads up to x[1049]. The int sum is exact,
                                      // so no rounding error builds up.
                                      for (int i = 0; i < n; i++) y[i] = sum, sum += x[i + 50] - x[i];
                                      written(y);
                                  }}});
}
