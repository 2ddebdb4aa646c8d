// The FFT beside FFTW, for every order from 2 to 22: its code for the same SSE2 instructions that the
// library uses, and as it is packaged, free to use all that the processor has.
//
// The static library is held to SSE2 by the two functions below. The packaged one comes in beside it, with
// its names kept apart. Both measure their plans before the clock starts.
#include <dlfcn.h>
#include <fftw3.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>

#include "bench.h"
#include "zeqsp.h"

extern "C" int fftwf_have_simd_avx() { return 0; }
extern "C" int fftw_have_simd_avx() { return 0; }

namespace {

// What one precision of FFTW offers, from the program itself or from a library loaded beside it.
template <class Plan, class T, class Complex> struct Peer {
    Plan (*planComplex)(int, Complex*, Complex*, int, unsigned);
    Plan (*planToReal)(int, Complex*, T*, unsigned);
    Plan (*planFromReal)(int, T*, Complex*, unsigned);
    void (*execute)(Plan);
};
template <class Plan, class T, class Complex>
Peer<Plan, T, Complex> packaged(const char* file, std::string prefix, Peer<Plan, T, Complex> peer) {
    void* library = dlopen(file, RTLD_NOW | RTLD_LOCAL | RTLD_DEEPBIND);
    if (!library) fprintf(stderr, "%s\n", dlerror()), abort();
    auto find = [&](auto& f, const char* name) { f = (decltype(+f))dlsym(library, (prefix + name).c_str()); };
    find(peer.planComplex, "plan_dft_1d"), find(peer.execute, "execute");
    find(peer.planToReal, "plan_dft_c2r_1d"), find(peer.planFromReal, "plan_dft_r2c_1d");
    return peer;
}
const Peer<fftwf_plan, float, fftwf_complex> sse2_32f = {
    fftwf_plan_dft_1d, fftwf_plan_dft_c2r_1d, fftwf_plan_dft_r2c_1d, fftwf_execute};
const Peer<fftw_plan, double, fftw_complex> sse2_64f = {
    fftw_plan_dft_1d, fftw_plan_dft_c2r_1d, fftw_plan_dft_r2c_1d, fftw_execute};
const auto all_32f = packaged("libfftw3f.so.3", "fftwf_", sse2_32f);
const auto all_64f = packaged("libfftw3.so.3", "fftw_", sse2_64f);

// The plan is made by the first call. Its measurements overwrite the data, which every transform shares.
enum Job { complexToComplex, realToComplex, complexToReal };
template <class Plan, class T, class Complex>
std::function<void()> runner(Peer<Plan, T, Complex> peer, int order, void* src, void* dst, Job job) {
    return [=, plan = Plan()]() mutable {
        if (!plan) {
            int n = 1 << order;
            plan = job == realToComplex ? peer.planFromReal(n, (T*)src, (Complex*)dst, FFTW_MEASURE) :
                   job == complexToReal ? peer.planToReal(n, (Complex*)src, (T*)dst, FFTW_MEASURE) :
                   peer.planComplex(n, (Complex*)src, (Complex*)dst, FFTW_FORWARD, FFTW_MEASURE);
            memset(src, 0, sizeof(Complex) << order);
        }
        peer.execute(plan);
    };
}

// A transform of the library with its spec and work buffer.
template <class Init, class Run, class GetSize, class T>
std::function<void()> own(GetSize getSize, Init init, Run run, int order, T* src, T* dst) {
    int specSize, initSize, workSize;
    getSize(order, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, &specSize, &initSize, &workSize);
    auto spec = (Zeq8u*)benchMemory(specSize), buffer = (Zeq8u*)benchMemory(initSize + workSize);
    FFTSpec* made = nullptr;
    init(&made, order, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, spec, buffer);
    return [=] { run(src, dst, made, buffer); };
}

}  // namespace

// One row for each order: a transform, the kind of its spec, the type of its data, and the peers' job.
#define RACE(name, kind, type, code, job)                                                                    \
    for (int order = 2; order <= largest; order++)                                                           \
        race("FFT" #name, 1 << order, {                                                                      \
            {"zeqSP", own(zeqsFFTGetSize_##kind, zeqsFFTInit_##kind, zeqsFFT##name, order,                   \
                          (type*)src, (type*)dst)},                                                          \
            {"FFTW-SSE2", runner(sse2_##code, order, src, dst, job)},                                        \
            {"FFTW", runner(all_##code, order, src, dst, job)}});

BENCH(FFT) {
    constexpr int largest = 22;
    constexpr size_t bytes = sizeof(Zeq64fc) << largest;
    static void *src = benchMemory(bytes), *dst = benchMemory(bytes);
    memset(src, 0, bytes);
    RACE(Fwd_CToC_32fc, C_32fc, Zeq32fc, 32f, complexToComplex)
    RACE(Fwd_CToC_64fc, C_64fc, Zeq64fc, 64f, complexToComplex)
    RACE(Fwd_RToCCS_32f, R_32f, Zeq32f, 32f, realToComplex)
    RACE(Inv_CCSToR_32f, R_32f, Zeq32f, 32f, complexToReal)
    RACE(Fwd_RToCCS_64f, R_64f, Zeq64f, 64f, realToComplex)
    RACE(Inv_CCSToR_64f, R_64f, Zeq64f, 64f, complexToReal)
}
