// Fourier transforms of any length beside FFTW: products of small factors, then primes. The last jobs are the
// transform's Init, whose time counts as well.
#include "transform/fftw.h"
#include "zeqsp.h"

namespace {

constexpr int lengths[] = {12,   15,    60,    96,    100,     240, 360, 480,  1000,  1920,
                           4410, 10000, 44100, 48000, 1000000, 17,  101, 1009, 10007, 100003};

// A transform of the library with its spec and work buffer, and the making of that spec.
struct Own { std::function<void()> run, init; };
template <class Init, class Run, class GetSize, class T>
Own own(GetSize getSize, Init init, Run run, int n, T* src, T* dst) {
    int specSize, initSize, workSize;
    getSize(n, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, &specSize, &initSize, &workSize);
    auto spec = (Zeq8u*)benchMemory(specSize), buffer = (Zeq8u*)benchMemory(initSize + workSize);
    auto make = [=] { init(n, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, spec, buffer); };
    make();
    return {[=] { run(src, dst, spec, buffer); }, make};
}

}  // namespace

#define RACE(name, kind, type, code, job)                                                                    \
    for (int n : lengths) {                                                                                  \
        Own dft = own(zeqsDFTGetSize_##kind, zeqsDFTInit_##kind, zeqsDFT##name, n, (type*)src, (type*)dst);   \
        race("DFT" #name, n, {{"zeqSP", dft.run}, {"Init", dft.init},                                         \
                              {"FFTW-SSE2", runner(sse2_##code, n, src, dst, job)},                          \
                              {"FFTW", runner(all_##code, n, src, dst, job)}});                              \
    }

BENCH(DFT) {
    constexpr size_t bytes = sizeof(Zeq64fc) * 1000001;
    static void *src = benchMemory(bytes), *dst = benchMemory(bytes);
    memset(src, 0, bytes);
    FFTW_RACES(RACE)
}
