// The exported complex transforms: size queries, Init, forward and inverse.
#include "transform/fft/engine.h"

namespace {

using namespace zeq;

template <class Kind, Direction d, class C>
ZeqStatus transform(const C* src, C* dst, const FFTSpec* pSpec, Zeq8u* pBuffer) {
    using T = typename Kind::T;
    void* work;
    if (ZeqStatus status = FFTEnter<Kind>(pSpec, pBuffer, work, src, dst)) return status;
    auto& spec = *(const FFTHeader<T>*)pSpec;
    if (spec.order <= Kind::lastCodelet)
        CodeletTableByOrder<interleaved, T, d>::row[spec.scaled(d)][spec.order]((const T*)src, (T*)dst, spec.scale);
    else FFTComplex<d, T>(spec, spec.order, (const T*)src, (T*)dst, work, Result(spec.scaled(d)));
    return ZEQ_OK;
}

template <class Kind, Direction d, class T>
ZeqStatus transform(const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, const FFTSpec* pSpec, Zeq8u* pBuffer) {
    void* work;
    if (ZeqStatus status = FFTEnter<Kind>(pSpec, pBuffer, work, srcRe, srcIm, dstRe, dstIm)) return status;
    auto& spec = *(const FFTHeader<T>*)pSpec;
    if (spec.order <= Kind::lastCodelet)
        CodeletTableByOrder<split, T, d>::row[spec.scaled(d)][spec.order](srcRe, srcIm, dstRe, dstIm, spec.scale);
    else FFTSplit<d, T>(spec, spec.order, srcRe, srcIm, dstRe, dstIm, work, Result(spec.scaled(d)));
    return ZEQ_OK;
}

}  // namespace

#define INTERLEAVED(name, C, ...)                                                                       \
    ZeqStatus name(const C* pSrc, C* pDst, const FFTSpec* pSpec, Zeq8u* pBuffer) {                      \
        return transform<__VA_ARGS__>(pSrc, pDst, pSpec, pBuffer);                                      \
    }                                                                                                   \
    ZeqStatus name##_I(C* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer) {                              \
        return transform<__VA_ARGS__>(pSrcDst, pSrcDst, pSpec, pBuffer);                                \
    }
#define SPLIT(name, T, ...)                                                                             \
    ZeqStatus name(const T* pSrcRe, const T* pSrcIm, T* pDstRe, T* pDstIm, const FFTSpec* pSpec,        \
                   Zeq8u* pBuffer) {                                                                    \
        return transform<__VA_ARGS__>(pSrcRe, pSrcIm, pDstRe, pDstIm, pSpec, pBuffer);                  \
    }                                                                                                   \
    ZeqStatus name##_I(T* pSrcDstRe, T* pSrcDstIm, const FFTSpec* pSpec, Zeq8u* pBuffer) {              \
        return transform<__VA_ARGS__>(pSrcDstRe, pSrcDstIm, pSrcDstRe, pSrcDstIm, pSpec, pBuffer);      \
    }

INTERLEAVED(zeqsFFTFwd_CToC_32fc, Zeq32fc, FFT_C_32fc, forward)
INTERLEAVED(zeqsFFTInv_CToC_32fc, Zeq32fc, FFT_C_32fc, inverse)
INTERLEAVED(zeqsFFTFwd_CToC_64fc, Zeq64fc, FFT_C_64fc, forward)
INTERLEAVED(zeqsFFTInv_CToC_64fc, Zeq64fc, FFT_C_64fc, inverse)
SPLIT(zeqsFFTFwd_CToC_32f, Zeq32f, FFT_C_32f, forward)
SPLIT(zeqsFFTInv_CToC_32f, Zeq32f, FFT_C_32f, inverse)
SPLIT(zeqsFFTFwd_CToC_64f, Zeq64f, FFT_C_64f, forward)
SPLIT(zeqsFFTInv_CToC_64f, Zeq64f, FFT_C_64f, inverse)

ZEQ_FFT_SPEC(C_32fc)
ZEQ_FFT_SPEC(C_32f)
ZEQ_FFT_SPEC(C_64fc)
ZEQ_FFT_SPEC(C_64f)
