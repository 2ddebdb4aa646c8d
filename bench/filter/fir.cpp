// Filters beside dot products in a loop, other filters, and what the processor can do at all.
//
// VOLK's dot products are called as its kernels for SSE, since its own choice by name takes longer than short ones.
// "peak" multiplies and adds as often as the filter must, on registers alone: below 1, it is the part of the
// processor's power that the filter uses.
#include <algorithm>
#include <complex>

#include <fftw3.h>
#include <liquid/liquid.h>
#include <smmintrin.h>
#include <volk/volk.h>
#define LV_HAVE_SSE3
#define LV_HAVE_SSE4_1
#include <volk/volk_32f_x2_dot_prod_32f.h>
#include <volk/volk_32fc_x2_dot_prod_32fc.h>

#include "bench.h"
#include "zeqsp.h"

namespace {

// Times FIR filters of zeqSP against VOLK, liquid-dsp, FFTW and plain loops. Each benchmark
// allocates its vectors, wraps the contenders in closures and hands these to race with the number
// of results that one run gives. The closures refer to taps, specs and delay lines by bare
// pointers, so that memory must outlive the race.
constexpr int len = 4096;

// Six sums advance independently, so an addition need not wait for the one just before it, which
// would show latency instead of throughput. The count is rounded up to a multiple of 6: 8192
// registers run as 8196.
std::function<void()> peak(long registers) {
    return [=] {
        __m128 sum[6] = {}, x = _mm_set1_ps(1);
        for (long i = 0; i < registers; i += 6)
#pragma GCC unroll 6
            for (int k = 0; k < 6; k++) {
                // Tells the compiler that x may have changed; otherwise it could compute x * x
                // once and reuse it in all rounds.
                __asm__("" : "+x"(x));
                sum[k] = _mm_add_ps(sum[k], _mm_mul_ps(x, x));
            }
        // Counts as a use of the sums, without which the whole loop could be dropped as dead code.
        for (__m128& s : sum) __asm__ volatile("" : : "x"(s));
    };
}

// A filter of the library over one call: out of place, with one delay line.
template <class T, class Init, class Run>
std::function<void()> own(ZeqDataType type, Init init, Run run, int n, ZeqAlgType alg, const T* src, T* dst,
                          int count) {
    int specSize, bufSize;
    zeqsFIRSRGetSize(n, type, &specSize, &bufSize);
    auto spec = (FIRSRSpec*)benchMemory(specSize);
    auto buffer = (Zeq8u*)benchMemory(bufSize);
    T *taps = benchVector<T>(n), *delay = benchVector<T>(n);
    init(taps, n, alg, spec);
    return [=] { run(src, dst, count, spec, delay, delay, buffer); };
}

}  // namespace

// Pastes the type into the library's names: OWN(32f, ...) calls own<Zeq32f> with zeqsFIRSRInit_32f
// and zeqsFIRSR_32f. It takes src and dst from the place of use, so both must be in scope there.
#define OWN(T, type, n, alg, count) \
    own<Zeq##T>(type, zeqsFIRSRInit_##T, zeqsFIRSR_##T, n, alg, src, dst, count)

BENCH(FIRSR_32f) {
    // Starting 1024 in leaves room for windows that reach back before src[0]: with 128 taps the
    // first one begins at src[-127].
    static float *src = benchVector<float>(2 * len) + 1024, *dst = benchVector<float>(len);
    static float* taps = benchVector<float>(1024);
    // A register holds 4 floats, so peak gets len * n / 4 of them: 4096 * 8 / 4 = 8192 for 8 taps.
    for (int n : {8, 32, 128})
        race("FIRSR_32f " + std::to_string(n) + " taps", len, {
            {"zeqSP", OWN(32f, ZEQ_TYPE_32F, n, ZEQ_ALG_DIRECT, len)},
            {"peak", peak((long)len * n / 4)},
            {"VOLK", [=] {
                for (int i = 0; i < len; i++) volk_32f_x2_dot_prod_32f_u_sse4_1(dst + i, src + i - n + 1, taps, n);
            }},
            {"liquid-dsp", [=, q = firfilt_rrrf_create(taps, n)] { firfilt_rrrf_execute_block(q, src, len, dst); }},
            {"plain", [=] {
                for (int i = 0; i < len; i++) {
                    float sum = 0;
                    for (int t = 0; t < n; t++) sum += taps[t] * src[i - t];
                    dst[i] = sum;
                }
            }}});
}

BENCH(FIRSR_32fc) {
    using C = std::complex<float>;
    static Zeq32fc *src = benchVector<Zeq32fc>(2 * len) + 1024, *dst = benchVector<Zeq32fc>(len);
    static C *x = (C*)src, *y = (C*)dst, *taps = benchVector<C>(1024);
    // One complex product takes four real ones, a full register, hence a peak of len * n registers
    // without a division.
    for (int n : {8, 32, 128})
        race("FIRSR_32fc " + std::to_string(n) + " taps", len, {
            {"zeqSP", OWN(32fc, ZEQ_TYPE_32FC, n, ZEQ_ALG_DIRECT, len)},
            {"peak", peak((long)len * n)},
            {"VOLK", [=] {
                for (int i = 0; i < len; i++) volk_32fc_x2_dot_prod_32fc_u_sse3(y + i, x + i - n + 1, taps, n);
            }},
            {"liquid-dsp", [=, q = firfilt_cccf_create(taps, n)] { firfilt_cccf_execute_block(q, x, len, y); }}});
}

BENCH(FIRSR_64f) {
    static double *src = benchVector<double>(2 * len) + 1024, *dst = benchVector<double>(len);
    static double* taps = benchVector<double>(1024);
    for (int n : {8, 32, 128})
        race("FIRSR_64f " + std::to_string(n) + " taps", len, {
            {"zeqSP", OWN(64f, ZEQ_TYPE_64F, n, ZEQ_ALG_DIRECT, len)},
            {"peak", peak((long)len * n / 2)},
            {"plain", [=] {
                for (int i = 0; i < len; i++) {
                    double sum = 0;
                    for (int t = 0; t < n; t++) sum += taps[t] * src[i - t];
                    dst[i] = sum;
                }
            }}});
}

// The same method on FFTW, held to the same instructions (see bench/transform/fft.cpp): blocks of as many points,
// read and written where they lie.
BENCH(FIRSRLong_32f) {
    constexpr int count = 1 << 16;
    static float *src = benchVector<float>(2 * count) + count, *dst = benchVector<float>(2 * count);
    for (int n : {100, 500, 2000, 8000}) {
        // The smallest power of two above 2 * n: 256 for 100 taps, 16384 for 8000, which fits the
        // 1 << 16 elements of the static work arrays.
        int fftLen = 4;
        while (fftLen <= 2 * n) fftLen *= 2;
        race("FIRSRLong_32f " + std::to_string(n) + " taps", count, {
            {"zeqSP", OWN(32f, ZEQ_TYPE_32F, n, ZEQ_ALG_FFT, count)},
            {"direct", OWN(32f, ZEQ_TYPE_32F, n, ZEQ_ALG_DIRECT, count)},
            {"FFTW", [=, there = fftwf_plan(), back = fftwf_plan()]() mutable {
                static float* block = benchVector<float>(1 << 16);
                using C = std::complex<float>;
                static C *bins = benchVector<C>(1 << 16), *taps = benchVector<C>(1 << 16);
                if (!there) {
                    // Blocks start at any sample, so this plan must accept unaligned input; the
                    // way back uses the same two arrays every time.
                    there = fftwf_plan_dft_r2c_1d(fftLen, src, (fftwf_complex*)bins, FFTW_MEASURE | FFTW_UNALIGNED);
                    back = fftwf_plan_dft_c2r_1d(fftLen, (fftwf_complex*)bins, block, FFTW_MEASURE);
                }
                // A block holds fftLen - n + 1 full windows, so neighbours overlap by n - 1
                // samples: 256 points and 100 taps give steps of 157.
                const int step = fftLen - n + 1;
                for (int i = 0; i < count; i += step) {
                    fftwf_execute_dft_r2c(there, src + i - n + 1, (fftwf_complex*)bins);
                    volk_32fc_x2_multiply_32fc_manual(bins, bins, taps, fftLen / 2 + 1, "a_sse3");
                    fftwf_execute(back);
                    // The last block may have more results than are left: for 100 taps it starts
                    // at 65469, and only 67 of 157 are copied.
                    std::copy_n(block, std::min(step, count - i), dst + i);
                }
            }}});
    }
}

// Other rates: taps for each sample that a result meets, and iterations of so many samples and results.
BENCH(FIRMR_32f) {
    static float *src = benchVector<float>(8 * len), *dst = benchVector<float>(8 * len);
    static float *taps = benchVector<float>(1 << 14), *delay = benchVector<float>(1024);
    struct Job { int up, down, perResult; };
    for (Job job : {Job{1, 2, 32}, Job{1, 4, 64}, Job{2, 1, 8}, Job{2, 1, 16}, Job{4, 1, 32}, Job{3, 2, 16},
                    Job{160, 147, 32}}) {
        // For one result only every up-th tap meets a sample, as the others fall on inserted
        // zeros. An iteration reads `down` samples and gives `up` results: 160/147 has 5120 taps
        // and 25 iterations, with 3675 samples in and 4000 results out.
        const int n = job.perResult * job.up, iters = len / job.up;
        const auto [up, down, perResult] = job;
        int specSize, bufSize;
        zeqsFIRMRGetSize(n, up, down, ZEQ_TYPE_32F, &specSize, &bufSize);
        auto spec = (FIRMRSpec*)benchMemory(specSize);
        auto buffer = (Zeq8u*)benchMemory(bufSize);
        zeqsFIRMRInit_32f(taps, n, up, 0, down, 0, spec);
        std::vector<Runner> runners = {
            {"zeqSP", [=] { zeqsFIRMR_32f(src, dst, iters, spec, delay, delay, buffer); }},
            {"peak", peak((long)len * perResult / 4)}};
        if (down == 1) runners.push_back({"liquid-dsp", [=, q = firinterp_rrrf_create(up, taps, n)] {
            firinterp_rrrf_execute_block(q, src, iters, dst);
        }});
        else if (up == 1) runners.push_back({"liquid-dsp", [=, q = firdecim_rrrf_create(down, taps, n)] {
            firdecim_rrrf_execute_block(q, src, iters, dst);
        }});
        else runners.push_back({"liquid-dsp", [=, q = rresamp_rrrf_create(up, down, perResult / 2, taps)] {
            rresamp_rrrf_execute_block(q, src, iters, dst);
        }});
        auto text = [](int x) { return std::to_string(x); };
        race("FIRMR_32f " + text(up) + "/" + text(down) + ", " + text(perResult) + " taps", iters * up, runners);
    }
}
