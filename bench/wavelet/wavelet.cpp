// Wavelet transforms beside GSL's, level by level, and beside a filter with as many multiplications.
#include <gsl/gsl_wavelet.h>

#include "bench.h"
#include "zeqsp.h"

// Times one level of a wavelet transform, forward and back, for 4, 8 and 20 taps, beside a FIR
// filter and GSL's full transform; then the Haar transform beside a copy. Each state follows the
// same order: ask for the size, allocate that much, initialize, and only then race. Low and high
// bands hold half as many elements as the signal.
BENCH(Wavelet) {
    const int n = 4096;
    auto x = benchVector<Zeq32f>(n), low = benchVector<Zeq32f>(n / 2), high = benchVector<Zeq32f>(n / 2);
    auto y = benchVector<double>(n);
    for (int tapsLen : {4, 8, 20}) {
        auto taps = benchVector<Zeq32f>(tapsLen);
        int size;
        zeqsWTFwdGetSize(ZEQ_TYPE_32F, tapsLen, 0, tapsLen, 0, &size);
        auto there = (WTFwdState*)benchMemory(size);
        // The same taps serve both bands, which suffices for timing but does not make a wavelet
        // pair that restores the signal.
        zeqsWTFwdInit_32f(there, taps, tapsLen, 0, taps, tapsLen, 0);
        zeqsWTInvGetSize(ZEQ_TYPE_32F, tapsLen, 0, tapsLen, 0, &size);
        auto back = (WTInvState*)benchMemory(size);
        zeqsWTInvInit_32f(back, taps, tapsLen, 0, taps, tapsLen, 0);

        int specSize, bufferSize;
        zeqsFIRSRGetSize(tapsLen, ZEQ_TYPE_32F, &specSize, &bufferSize);
        auto spec = (FIRSRSpec*)benchMemory(specSize);
        auto buffer = (Zeq8u*)benchMemory(bufferSize);
        zeqsFIRSRInit_32f(taps, tapsLen, ZEQ_ALG_DIRECT, spec);
        // One run per band gives 2 * (n / 2) * tapsLen multiplications, 16384 for 4 taps, as many
        // as two bands of n / 2 results need.
        auto filter = [=] {
            for (auto* band : {low, high}) zeqsFIRSR_32f(x, band, n / 2, spec, nullptr, nullptr, buffer);
        };

        // All levels of n elements take twice the time of the first.
        auto wavelet = gsl_wavelet_alloc(gsl_wavelet_daubechies, tapsLen);
        // GSL needs a power of two as length, which 4096 is. It transforms y in place, so each run
        // starts from what the last one left there.
        auto work = gsl_wavelet_workspace_alloc(n);
        std::string taken = "_32f " + std::to_string(tapsLen) + " taps";
        race("WTFwd" + taken, n, {{"zeqSP", [=] { zeqsWTFwd_32f(x, low, high, n / 2, there); }},
                                  {"FIR", filter},
                                  {"GSL, all levels", [=] { gsl_wavelet_transform_forward(wavelet, y, 1, n, work); }}});
        // The inverse writes its result over x, the forward transform's input.
        race("WTInv" + taken, n, {{"zeqSP", [=] { zeqsWTInv_32f(low, high, n / 2, x, back); }},
                                  {"FIR", filter},
                                  {"GSL, all levels", [=] { gsl_wavelet_transform_inverse(wavelet, y, 1, n, work); }}});
    }
    // 4096 floats take 16 KiB and 1 << 22 take 16 MiB, so one case is small and the other goes
    // mostly beyond the inner caches. The copy reads and writes len floats, as the Haar transform
    // does, and so shows what moving the data alone costs.
    for (int len : {4096, 1 << 22}) {
        auto x = benchVector<Zeq32f>(len), y = benchVector<Zeq32f>(len);
        auto low = benchVector<Zeq32f>(len / 2), high = benchVector<Zeq32f>(len / 2);
        race("WTHaarFwd_32f", len, {{"zeqSP", [=] { zeqsWTHaarFwd_32f(x, len, low, high); }},
                                    {"Copy", [=] { zeqsCopy_32f(x, y, len); }}});
        race("WTHaarInv_32f", len, {{"zeqSP", [=] { zeqsWTHaarInv_32f(low, high, x, len); }},
                                    {"Copy", [=] { zeqsCopy_32f(x, y, len); }}});
    }
}
