// The FFT beside FFTW, for every order from 2 to 22.
#include "transform/fftw.h"
#include "zeqsp.h"

extern "C" int fftwf_have_simd_avx() { return 0; }
extern "C" int fftw_have_simd_avx() { return 0; }

namespace {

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
            {"FFTW-SSE2", runner(sse2_##code, 1 << order, src, dst, job)},                                        \
            {"FFTW", runner(all_##code, 1 << order, src, dst, job)}});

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
