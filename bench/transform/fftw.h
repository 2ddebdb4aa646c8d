// FFTW as a peer: its code for the same SSE2 instructions that the library uses, and as it is packaged, free to use all
// that the processor has.
//
// The program's own copy is held to SSE2 by two functions in fft.cpp. The packaged one comes in beside it, with its names
// kept apart. Both measure their plans before the clock starts.
#pragma once

#include <dlfcn.h>
#include <fftw3.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>

#include "bench.h"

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
inline const Peer<fftwf_plan, float, fftwf_complex> sse2_32f = {
    fftwf_plan_dft_1d, fftwf_plan_dft_c2r_1d, fftwf_plan_dft_r2c_1d, fftwf_execute};
inline const Peer<fftw_plan, double, fftw_complex> sse2_64f = {
    fftw_plan_dft_1d, fftw_plan_dft_c2r_1d, fftw_plan_dft_r2c_1d, fftw_execute};
inline const auto all_32f = packaged("libfftw3f.so.3", "fftwf_", sse2_32f);
inline const auto all_64f = packaged("libfftw3.so.3", "fftw_", sse2_64f);

// The plan is made by the first call. Its measurements overwrite the data, which every transform shares.
enum Job { complexToComplex, realToComplex, complexToReal };
template <class Plan, class T, class Complex>
std::function<void()> runner(Peer<Plan, T, Complex> peer, int n, void* src, void* dst, Job job) {
    return [=, plan = Plan()]() mutable {
        if (!plan) {
            plan = job == realToComplex ? peer.planFromReal(n, (T*)src, (Complex*)dst, FFTW_MEASURE) :
                   job == complexToReal ? peer.planToReal(n, (Complex*)src, (T*)dst, FFTW_MEASURE) :
                   peer.planComplex(n, (Complex*)src, (Complex*)dst, FFTW_FORWARD, FFTW_MEASURE);
            memset(src, 0, sizeof(Complex) * n);
        }
        peer.execute(plan);
    };
}
