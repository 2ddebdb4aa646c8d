// The exported transforms of real data.
#include "transform/dft/primes.h"
#include "transform/dft/spec.h"

namespace {

using namespace zeq;

// An even number of them: complex numbers, half as many.
template <Direction d, Format format, class T>
void transformPairs(const DFTHeader<T>& spec, const T* src, T* dst, T* work) {
    T factor = spec.factor(d);
    // Runs on half of spec.length, which is what choose() made the plan or convolution for: 24
    // real numbers go through a plan for 12. The result goes to dst, with work as scratch.
    auto complex = [&](const T* src, T factor) {
        if (spec.way == DFTWay::passes) spec.plan.run(src, dst, work, d, factor);
        else spec.convolution.run(NumbersOf<T, d>{src, dst, factor}, (Zeq8u*)work);
    };
    if (d == forward) {
        // Factor 1 here, since splitPairs takes the real one as it turns dst into the spectrum in
        // place.
        complex(src, 1);
        splitPairs<format>(dst, spec.length, factor, {spec.pairs});
    } else {
        // An odd number of passes begins with one that writes to the destination.
        T* pairs = spec.way == DFTWay::passes && spec.plan.count > 1 && spec.plan.count % 2 ? work : dst;
        // With three passes, run() writes to dst, work, dst. Pairs that lay in dst would first
        // have to be copied to work, so they are put there at once. With two, the first pass
        // writes to work and may read from dst.
        mergePairs<format>(src, pairs, spec.length, T(2), {spec.pairs});
        complex(pairs, factor);
    }
}

// An odd number.
template <Direction d, Format format, class T>
void transformOdd(const DFTHeader<T>& spec, const T* src, T* dst, void* work) {
    int n = spec.length;
    T factor = spec.factor(d);
    RealsOf<T, d, format> data = {src, dst, n, factor};
    constexpr int bins = firstBin(format, 1);
    // Plans with several passes are cut when n is odd, so one prime radix is left here: 17 comes
    // this way, 45 = 3 * 3 * 5 doesn't.
    if (spec.way == DFTWay::passes) return transformPrime(spec.plan.passes[0], data);
    if (spec.way == DFTWay::convolution) return spec.convolution.run(data, (Zeq8u*)work);
    if (d == inverse) return spec.cut.runInverse(spec.plan, src, src + bins, dst, (T*)work, factor);
    spec.cut.runForward(spec.plan, src, dst, dst + bins, (T*)work, factor);
    // Has to follow runForward, as it reads what that left at dst.
    putEnds<format>(dst, n, get(dst), T(0));
}

template <class Kind, Direction d, Format format, class T, class FFT>
ZeqStatus transform(const T* src, T* dst, const Zeq8u* pDFTSpec, Zeq8u* pBuffer, FFT fft) {
    auto spec = atBoundary<const DFTHeader<T>>(pDFTSpec);
    // Comes before anything else relies on the header's fields.
    if (ZeqStatus status = DFTEnter<Kind>(spec, pBuffer, src, dst)) return status;
    int n = spec->length;
    // The sizes told to callers have 64 bytes extra for this step to the boundary.
    void* work = atBoundary<void>(pBuffer);
    if (spec->way == DFTWay::codelet) {
        transformShort<d, format>(CodeletTableByLength<Numbers::real, T, d>::row[spec->scaled(d)][n - 1], src, dst, n,
                                  spec->scale);
    } else if (spec->way == DFTWay::fft) {
        // Powers of two above 16. The FFT gets the caller's own pointer, not the rounded one.
        return fft(src, dst, spec->fft, pBuffer);
    } else if (n % 2) {
        transformOdd<d, format>(*spec, src, dst, work);
    } else {
        transformPairs<d, format>(*spec, src, dst, (T*)work);
    }
    return ZEQ_OK;
}

}  // namespace

#define REAL(name, T, d, format)                                                                               \
    ZeqStatus zeqsDFT##name##_##T(const Zeq##T* pSrc, Zeq##T* pDst, const Zeq8u* pDFTSpec, Zeq8u* pBuffer) {   \
        return transform<DFT_R_##T, d, format>(pSrc, pDst, pDFTSpec, pBuffer, zeqsFFT##name##_##T);            \
    }
#define FORMATS(T)                        \
    REAL(Fwd_RToCCS, T, forward, CCS)     \
    REAL(Fwd_RToPack, T, forward, Pack)   \
    REAL(Fwd_RToPerm, T, forward, Perm)   \
    REAL(Inv_CCSToR, T, inverse, CCS)     \
    REAL(Inv_PackToR, T, inverse, Pack)   \
    REAL(Inv_PermToR, T, inverse, Perm)

FORMATS(32f)
FORMATS(64f)
