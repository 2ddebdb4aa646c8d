// Convolution and correlation beside plain loops, liquid-dsp and, where they go through the Fourier transform, the same
// method on FFTW's code for SSE2.
#include <fftw3.h>
#include <liquid/liquid.h>
#include <string.h>

#include <algorithm>
#include <complex>

#include "bench.h"
#include "zeqsp.h"

namespace {

// A sum for each result, and the loop that compilers can vectorise.
void plain(const float* x, int len, const float* taps, int tapsLen, float* y) {
    // The full convolution has len + tapsLen - 1 results, and y must have room for all of them.
    for (int i = 0; i < len + tapsLen - 1; i++) {
        float sum = 0;
        // The bounds keep both t and i - t inside their vectors. With len 4 and tapsLen 3, the
        // last result, i = 5, has t from 2 to 2 and is taps[2] * x[3] alone.
        for (int t = std::max(0, i - len + 1); t <= std::min(i, tapsLen - 1); t++) sum += taps[t] * x[i - t];
        y[i] = sum;
    }
    written(y);
}
// Adds the whole input once per tap, shifted by t. The inner loop has no sum to carry from one
// element to the next, so several elements can be done at once.
void tapByTap(const float* x, int len, const float* taps, int tapsLen, float* y) {
    // y has to start from zero because every tap adds to it.
    memset(y, 0, (len + tapsLen - 1) * sizeof(float));
    for (int t = 0; t < tapsLen; t++)
        for (int i = 0; i < len; i++) y[i + t] += taps[t] * x[i];
    written(y);
}

// Overlapping blocks of `size` elements. The plans are made beforehand.
struct Blocks {
    const float* taps;
    // size must be greater than tapsLen - 1, or a block would yield no new results and convolve
    // would not advance.
    int size, tapsLen;
    // Time-domain input and output share this one buffer. It and the bins are written even by the
    // const convolve, and copies of the object share them, so two calls must not overlap.
    float* block;
    std::complex<float>*bins, *spectrum;
    fftwf_plan there, back;

    Blocks(const float* taps, int tapsLen, int size) : taps(taps), size(size), tapsLen(tapsLen) {
        block = benchVector<float>(size);
        // A real transform of `size` elements has size / 2 + 1 distinct bins.
        bins = (std::complex<float>*)benchMemory((size / 2 + 1) * sizeof *bins);
        spectrum = (std::complex<float>*)benchMemory((size / 2 + 1) * sizeof *spectrum);
        // Planning with FFTW_MEASURE overwrites the arrays, so nothing may be kept in them before
        // this. The plans stay tied to these very buffers, which is why all data passes through
        // block and bins.
        there = fftwf_plan_dft_r2c_1d(size, block, (fftwf_complex*)bins, FFTW_MEASURE);
        back = fftwf_plan_dft_c2r_1d(size, (fftwf_complex*)bins, block, FFTW_MEASURE);
    }
    void convolve(const float* x, int len, float* y) const {
        // The taps are padded and transformed anew in each call, so this work is part of the
        // measured time.
        std::fill_n(std::copy_n(taps, tapsLen, block), size - tapsLen, 0);
        fftwf_execute(there);
        // FFTW doesn't normalise: there and back multiplies by size. Dividing the spectrum once
        // makes up for it in every block.
        for (int k = 0; k <= size / 2; k++) spectrum[k] = bins[k] / (float)size;
        // Each block gives `step` new results and spends the other `before` elements on the input
        // preceding them. With 300 taps, a size of 2048 and len 10000, before is 299, step 1749
        // and total 10299, which takes six blocks.
        const int before = tapsLen - 1, step = size - before, total = len + before;
        for (int i = 0; i < total; i += step) {
            // The block stands for x from i - before up to i + step. For i = 0 the first 299
            // places of that example lie before the input, so zeros is 299; in the last block,
            // `to` stops at len and the rest is filled with zeros.
            const int from = std::max(i - before, 0), to = std::min(i + step, len), zeros = from - (i - before);
            std::fill_n(block, zeros, 0);
            std::fill(std::copy(x + from, x + std::max(from, to), block + zeros), block + size, 0);
            fftwf_execute(there);
            auto a = (float*)bins, b = (float*)spectrum;
            for (int k = 0; k <= size / 2; k++) {
                // The real part is kept aside, because the old a[2 * k] is still needed for the
                // imaginary part.
                float re = a[2 * k] * b[2 * k] - a[2 * k + 1] * b[2 * k + 1];
                a[2 * k + 1] = a[2 * k] * b[2 * k + 1] + a[2 * k + 1] * b[2 * k], a[2 * k] = re;
            }
            // This may destroy the contents of bins, but the next forward transform fills them
            // again.
            fftwf_execute(back);
            // The first `before` results are mixed with wrapped-around input and are skipped. The
            // last block copies only what is left of total.
            std::copy_n(block + before, std::min(step, total - i), y + i);
        }
    }
};

}  // namespace

BENCH(Convolve) {
    struct Case { int len, tapsLen; };
    for (Case c : {Case{1000, 8}, {1000, 32}, {10000, 63}, {10000, 300}, {100000, 1000}, {100000, 10000}}) {
        const auto [len, tapsLen] = c;
        float *x = benchVector<float>(len), *taps = benchVector<float>(tapsLen), *y = benchVector<float>(len + tapsLen);
        int size;
        // The size found here also decides below which rivals take part.
        zeqsConvolveGetBufferSize(len, tapsLen, ZEQ_TYPE_32F, ZEQ_ALG_AUTO, &size);
        auto buffer = (Zeq8u*)benchMemory(size);
        std::vector<Runner> runners = {
            {"zeqSP", [=] { zeqsConvolve_32f(x, len, taps, tapsLen, y, ZEQ_ALG_AUTO, buffer); }}};
        // The plain sum is left out for the long cases unless the size is 64, as its work grows
        // with len times tapsLen.
        if (size == 64 || len <= 10000) runners.push_back({"plain", [=] { plain(x, len, taps, tapsLen, y); }});
        if (size == 64) runners.push_back({"tap by tap", [=] { tapByTap(x, len, taps, tapsLen, y); }});
        // The filter is created once, when the runner is built, and so is not timed. It keeps its
        // state from run to run and writes len results.
        if (size == 64) runners.push_back({"liquid", [=, peer = firfilt_rrrf_create(taps, tapsLen)] {
            firfilt_rrrf_execute_block(peer, x, len, y);
        }});
        else {
            // The smallest power of two that is at least four times the taps, so that over three
            // quarters of each block are new results: 300 taps give 2048.
            int block = 1;
            while (block < 4 * tapsLen) block *= 2;
            // The plans are made here, outside the timed work. Copying the runner copies only the
            // pointers in Blocks, which has no destructor that would release them twice.
            runners.push_back({"FFTW-SSE2", [=, peer = Blocks(taps, tapsLen, block)] { peer.convolve(x, len, y); }});
        }
        race("Convolve_32f by " + std::to_string(tapsLen), len, runners);
    }
}

BENCH(Correlate) {
    for (int lags : {50, 500, 2000}) {
        const int len = 4000;
        float *x = benchVector<float>(len), *y = benchVector<float>(lags);
        auto z = benchVector<Zeq32fc>(len), w = benchVector<Zeq32fc>(lags);
        int size, sizeComplex;
        // Float and complex data each ask for their own size, so each race gets its own buffer.
        zeqsAutoCorrNormGetBufferSize(len, lags, ZEQ_TYPE_32F, ZEQ_ALG_AUTO, &size);
        zeqsAutoCorrNormGetBufferSize(len, lags, ZEQ_TYPE_32FC, ZEQ_ALG_AUTO, &sizeComplex);
        auto buffer = (Zeq8u*)benchMemory(size), bufferComplex = (Zeq8u*)benchMemory(sizeComplex);
        race("AutoCorrNorm_32f of 4000", lags, {
            {"zeqSP", [=] { zeqsAutoCorrNorm_32f(x, len, y, lags, ZEQ_ALG_AUTO, buffer); }},
            {"plain", [=] {
                for (int k = 0; k < lags; k++) {
                    float sum = 0;
                    // Lag k has len - k products, and the sum is not divided by anything. The lags
                    // must stay below len, as they do here: the longest, 1999, still sums 2001
                    // products.
                    for (int i = 0; i < len - k; i++) sum += x[i] * x[i + k];
                    y[k] = sum;
                }
                written(y);
            }}});
        race("AutoCorrNorm_32fc of 4000", lags, {
            {"zeqSP", [=] { zeqsAutoCorrNorm_32fc(z, len, w, lags, ZEQ_ALG_AUTO, bufferComplex); }},
            {"plain", [=] {
                for (int k = 0; k < lags; k++) {
                    float re = 0, im = 0;
                    for (int i = 0; i < len - k; i++) {
                        // The earlier element is conjugated and multiplied by the one k places
                        // later, so at lag 0 the imaginary part cancels to zero.
                        re += z[i].re * z[i + k].re + z[i].im * z[i + k].im;
                        im += z[i].re * z[i + k].im - z[i].im * z[i + k].re;
                    }
                    w[k] = {re, im};
                }
                written(w);
            }}});
    }
}
