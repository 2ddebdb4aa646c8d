// The exported transforms of complex data.
#include "transform/dft/primes.h"
#include "transform/dft/spec.h"

namespace {

using namespace zeq;

// checked() has already dealt with DFTWay::fft. Of the rest, whatever is neither a codelet nor a
// plan of passes ends in the convolution.
template <Direction d, class T>
void transform(const DFTHeader<T>& spec, const T* src, T* dst, void* work) {
    T factor = spec.factor(d);
    if (spec.way == DFTWay::codelet) {
        // Entry 0 of a row is for length 1, so length 5 takes entry 4.
        auto codelets = CodeletTableByLength<Numbers::interleaved, T, d>::row[spec.scaled(d)];
        codelets[spec.length - 1](src, dst, factor);
    } else if (spec.way == DFTWay::passes) {
        spec.plan.run(src, dst, (T*)work, d, factor);
    } else {
        // The convolution itself runs forward, so d goes into the type of the data, which
        // exchanges the parts on reading and writing for the way back.
        spec.convolution.run(NumbersOf<T, d>{src, dst, factor}, (Zeq8u*)work);
    }
}

template <Direction d, class T>
void transform(const DFTHeader<T>& spec, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, void* work) {
    T factor = spec.factor(d);
    if (spec.way == DFTWay::codelet) {
        auto codelets = CodeletTableByLength<Numbers::split, T, d>::row[spec.scaled(d)];
        // The codelets have their direction from the template argument, so they must get the
        // arrays before the exchange below.
        return codelets[spec.length - 1](srcRe, srcIm, dstRe, dstIm, factor);
    }
    // From here on all goes forward. For example, the source 0, 1, 0, 0 becomes 0, i, 0, 0; its
    // forward bin 1 is i * -i = 1, and exchanged again that is i, as the inverse has it.
    if (d == inverse) std::swap(srcRe, srcIm), std::swap(dstRe, dstIm);
    PartsOf<T> data = {srcRe, srcIm, dstRe, dstIm, factor};
    // With two arrays, this way is a single pass: only passes[0] runs, and it gets no work memory.
    if (spec.way == DFTWay::passes) transformPrime(spec.plan.passes[0], data);
    else if (spec.way == DFTWay::cut) spec.cut.runSplit(spec.plan, srcRe, srcIm, dstRe, dstIm, (T*)work, factor);
    else spec.convolution.run(data, (Zeq8u*)work);
}

// `data` is the source and the destination, in one array each or in two; the FFT takes them as they came.
template <class Kind, Direction d, class FFT, class... Data>
ZEQ_INLINE ZeqStatus checked(const Zeq8u* pDFTSpec, Zeq8u* pBuffer, FFT fft, Data... data) {
    auto spec = atBoundary<const DFTHeader<typename Kind::T>>(pDFTSpec);
    if (ZeqStatus status = DFTEnter<Kind>(spec, pBuffer, data...)) return status;
    // The FFT gets the caller's buffer as it is, while the other ways get it from a boundary on.
    if (spec->way == DFTWay::fft) return fft(spec->fft);
    transform<d>(*spec, data..., atBoundary<void>(pBuffer));
    return ZEQ_OK;
}

}  // namespace

// The lambda keeps the complex pointers for the FFT function, while the other ways take them cast
// to plain numbers.
#define INTERLEAVED(direction, T, d)                                                                           \
    ZeqStatus zeqsDFT##direction##_CToC_##T##c(const Zeq##T##c* pSrc, Zeq##T##c* pDst, const Zeq8u* pDFTSpec,  \
                                               Zeq8u* pBuffer) {                                               \
        auto fft = [=](FFTSpec* spec) { return zeqsFFT##direction##_CToC_##T##c(pSrc, pDst, spec, pBuffer); }; \
        return checked<DFT_C_##T##c, d>(pDFTSpec, pBuffer, fft, (const Zeq##T*)pSrc, (Zeq##T*)pDst);           \
    }
#define SPLIT(direction, T, d)                                                                                 \
    ZeqStatus zeqsDFT##direction##_CToC_##T(const Zeq##T* pSrcRe, const Zeq##T* pSrcIm, Zeq##T* pDstRe,        \
                                            Zeq##T* pDstIm, const Zeq8u* pDFTSpec, Zeq8u* pBuffer) {           \
        auto fft = [=](FFTSpec* spec) {                                                                        \
            return zeqsFFT##direction##_CToC_##T(pSrcRe, pSrcIm, pDstRe, pDstIm, spec, pBuffer);               \
        };                                                                                                     \
        return checked<DFT_C_##T, d>(pDFTSpec, pBuffer, fft, pSrcRe, pSrcIm, pDstRe, pDstIm);                  \
    }
#define TRANSFORMS(T)                                                    \
    INTERLEAVED(Fwd, T, forward) INTERLEAVED(Inv, T, inverse)            \
    SPLIT(Fwd, T, forward) SPLIT(Inv, T, inverse)

TRANSFORMS(32f)
TRANSFORMS(64f)
