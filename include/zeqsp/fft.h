// The fast Fourier transform.
#ifndef ZEQSP_FFT_H
#define ZEQSP_FFT_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// Transforms of 2^order numbers in floating point. 16-bit signals are converted first; only for single bins,
// zeqsGoertz takes them as they are. The road to one, here for complex data of single precision:
//
//     int specSize, initSize, workSize;
//     zeqsFFTGetSize_C_32fc(order, ZEQ_FFT_SCALE_INVERSE, ZEQ_HINT_NONE, &specSize, &initSize, &workSize);
//     ...memory for the three, at any address...
//     zeqsFFTInit_C_32fc(&spec, order, ZEQ_FFT_SCALE_INVERSE, ZEQ_HINT_NONE, specBlock, initBuffer);
//     ...the init buffer is free again...
//     zeqsFFTFwd_CToC_32fc(src, dst, spec, workBuffer);
//
// The spec may serve any number of transforms, also at the same time if each has a work buffer of its
// own. Its block stays where it is. Where a size is 0, the buffer may be null. The hint has no effect.

// Which direction multiplies its result, and by what, for N numbers.
typedef int FFTNormFlag;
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
ZEQAPI(ZeqStatus, zeqsFFTGetSize_C_32f, (int order, FFTNormFlag flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                         int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsFFTGetSize_C_64f, (int order, FFTNormFlag flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                         int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsFFTGetSize_C_32fc, (int order, FFTNormFlag flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                          int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsFFTGetSize_C_64fc, (int order, FFTNormFlag flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                          int* pWorkSize));

// Makes a spec in the block and hands out its address. C_32fc and C_64fc are for real and imaginary parts
// interleaved in one array, C_32f and C_64f for parts in two arrays.
ZEQAPI(ZeqStatus, zeqsFFTInit_C_32f, (FFTSpec** ppSpec, int order, FFTNormFlag flag, ZeqHint hint,
                                      Zeq8u* pSpecBlock, Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInit_C_64f, (FFTSpec** ppSpec, int order, FFTNormFlag flag, ZeqHint hint,
                                      Zeq8u* pSpecBlock, Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInit_C_32fc, (FFTSpec** ppSpec, int order, FFTNormFlag flag, ZeqHint hint,
                                       Zeq8u* pSpecBlock, Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInit_C_64fc, (FFTSpec** ppSpec, int order, FFTNormFlag flag, ZeqHint hint,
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

// ---- Real transforms -----------------------------------------------------------------------------

// A real transform takes about half the time of a complex one. Its spec is made like the others, for N
// real numbers, with orders up to 29 for single precision and 28 for double.
ZEQAPI(ZeqStatus, zeqsFFTGetSize_R_32f, (int order, FFTNormFlag flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                         int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsFFTGetSize_R_64f, (int order, FFTNormFlag flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                         int* pWorkSize));

ZEQAPI(ZeqStatus, zeqsFFTInit_R_32f, (FFTSpec** ppSpec, int order, FFTNormFlag flag, ZeqHint hint,
                                      Zeq8u* pSpecBlock, Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInit_R_64f, (FFTSpec** ppSpec, int order, FFTNormFlag flag, ZeqHint hint,
                                      Zeq8u* pSpecBlock, Zeq8u* pInitBuffer));

// The spectrum of real data is symmetric, so half of it says all: bins 0 to N/2, and the first and the
// last of them are real. R and I being the parts of a bin, the formats are
//
//     CCS     R0  0  R1 I1  R2 I2 ... R(N/2) 0      N + 2 elements, ready to use as complex numbers
//     Pack    R0  R1 I1  R2 I2 ... R(N/2)           N elements
//     Perm    R0  R(N/2)  R1 I1  R2 I2 ...          N elements
//
// Forward, from N real numbers. A destination may be its source, which needs room for N + 2 elements of
// CCS.
ZEQAPI(ZeqStatus, zeqsFFTFwd_RToCCS_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const FFTSpec* pSpec,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_RToCCS_32f_I, (Zeq32f* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_RToCCS_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const FFTSpec* pSpec,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_RToCCS_64f_I, (Zeq64f* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));

ZEQAPI(ZeqStatus, zeqsFFTFwd_RToPack_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const FFTSpec* pSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_RToPack_32f_I, (Zeq32f* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_RToPack_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const FFTSpec* pSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_RToPack_64f_I, (Zeq64f* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));

ZEQAPI(ZeqStatus, zeqsFFTFwd_RToPerm_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const FFTSpec* pSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_RToPerm_32f_I, (Zeq32f* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_RToPerm_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const FFTSpec* pSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTFwd_RToPerm_64f_I, (Zeq64f* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));

// Inverse, to N real numbers. CCSToR takes the two imaginary parts that must be 0 for 0, whatever they
// hold; in place it leaves the last two elements as they are.
ZEQAPI(ZeqStatus, zeqsFFTInv_CCSToR_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const FFTSpec* pSpec,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_CCSToR_32f_I, (Zeq32f* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_CCSToR_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const FFTSpec* pSpec,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_CCSToR_64f_I, (Zeq64f* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));

ZEQAPI(ZeqStatus, zeqsFFTInv_PackToR_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const FFTSpec* pSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_PackToR_32f_I, (Zeq32f* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_PackToR_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const FFTSpec* pSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_PackToR_64f_I, (Zeq64f* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));

ZEQAPI(ZeqStatus, zeqsFFTInv_PermToR_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const FFTSpec* pSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_PermToR_32f_I, (Zeq32f* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_PermToR_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const FFTSpec* pSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFFTInv_PermToR_64f_I, (Zeq64f* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer));

ZEQ_DECLARATIONS_END

#endif
