// The fast Fourier transform.
#ifndef ZEQSP_FFT_H
#define ZEQSP_FFT_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// Transforms of 2^order numbers. The road to one, here for complex data of single precision:
//
//     int specSize, initSize, workSize;
//     zeqsFFTGetSize_C_32fc(order, ZEQ_FFT_SCALE_INVERSE, ZEQ_HINT_NONE, &specSize, &initSize, &workSize);
//     ...memory for the three, at any address...
//     zeqsFFTInit_C_32fc(&spec, order, ZEQ_FFT_SCALE_INVERSE, ZEQ_HINT_NONE, specBlock, initBuffer);
//     ...the init buffer is free again...
//     zeqsFFTFwd_CToC_32fc(src, dst, spec, workBuffer);
//
// The spec may serve any number of transforms, also at the same time if each has a work buffer of its
// own. Its block stays where it is. Where a size is 0, the buffer may be null.

// Which direction multiplies its result, and by what, for N numbers.
enum {
    ZEQ_FFT_SCALE_FORWARD = 1,      // forward by 1/N
    ZEQ_FFT_SCALE_INVERSE = 2,      // inverse by 1/N
    ZEQ_FFT_SCALE_BOTH = 4,         // both by 1/sqrt(N)
    ZEQ_FFT_SCALE_NONE = 8          // forward and inverse together give N times the input
};

typedef struct FFTSpec FFTSpec;

// ---- Sizes and specs -----------------------------------------------------------------------------

// The bytes that a spec, its Init and a transform need. Orders go up to 28 for complex data of single
// precision, 27 of double.
ZEQAPI(ZeqStatus, zeqsFFTGetSize_C_32f, (int order, int flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                         int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsFFTGetSize_C_64f, (int order, int flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                         int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsFFTGetSize_C_32fc, (int order, int flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                          int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsFFTGetSize_C_64fc, (int order, int flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                          int* pWorkSize));

// Makes a spec in the block and hands out its address. C_32fc and C_64fc are for complex numbers that lie
// side by side in one array, C_32f and C_64f for real and imaginary parts in two arrays.
ZEQAPI(ZeqStatus, zeqsFFTInit_C_32f, (FFTSpec** ppSpec, int order, int flag, ZeqHint hint,
                                      Zeq8u* pSpecBlock, Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInit_C_64f, (FFTSpec** ppSpec, int order, int flag, ZeqHint hint,
                                      Zeq8u* pSpecBlock, Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInit_C_32fc, (FFTSpec** ppSpec, int order, int flag, ZeqHint hint,
                                       Zeq8u* pSpecBlock, Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInit_C_64fc, (FFTSpec** ppSpec, int order, int flag, ZeqHint hint,
                                       Zeq8u* pSpecBlock, Zeq8u* pInitBuffer));

// ---- Complex transforms --------------------------------------------------------------------------

// dst[k] = sum of src[n] exp(-2 pi i n k / N). A destination may be its source.
ZEQAPI(ZeqStatus, zeqsFFTFwd_CToC_32f, (const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pDstRe,
                                        Zeq32f* pDstIm, const FFTSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_CToC_32f_I, (Zeq32f* pSrcDstRe, Zeq32f* pSrcDstIm, const FFTSpec* pSpec,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_CToC_64f, (const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pDstRe,
                                        Zeq64f* pDstIm, const FFTSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_CToC_64f_I, (Zeq64f* pSrcDstRe, Zeq64f* pSrcDstIm, const FFTSpec* pSpec,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_CToC_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, const FFTSpec* pSpec,
                                         Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_CToC_32fc_I, (Zeq32fc* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_CToC_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, const FFTSpec* pSpec,
                                         Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_CToC_64fc_I, (Zeq64fc* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));

// dst[n] = sum of src[k] exp(+2 pi i n k / N).
ZEQAPI(ZeqStatus, zeqsFFTInv_CToC_32f, (const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pDstRe,
                                        Zeq32f* pDstIm, const FFTSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_CToC_32f_I, (Zeq32f* pSrcDstRe, Zeq32f* pSrcDstIm, const FFTSpec* pSpec,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_CToC_64f, (const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pDstRe,
                                        Zeq64f* pDstIm, const FFTSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_CToC_64f_I, (Zeq64f* pSrcDstRe, Zeq64f* pSrcDstIm, const FFTSpec* pSpec,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_CToC_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, const FFTSpec* pSpec,
                                         Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_CToC_32fc_I, (Zeq32fc* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_CToC_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, const FFTSpec* pSpec,
                                         Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_CToC_64fc_I, (Zeq64fc* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));

ZEQ_DECLARATIONS_END

#endif
