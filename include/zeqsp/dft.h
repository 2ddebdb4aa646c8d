// Fourier transforms of any length, and the Hilbert transform.
#ifndef ZEQSP_DFT_H
#define ZEQSP_DFT_H

#include "zeqsp/fft.h"

ZEQ_DECLARATIONS

// The transforms of fft.h for any number of elements, not only for powers of two. The road to one, here for
// complex data of single precision:
//
//     int specSize, initSize, workSize;
//     zeqsDFTGetSize_C_32fc(length, ZEQ_FFT_SCALE_INVERSE, ZEQ_HINT_NONE, &specSize, &initSize, &workSize);
//     ...memory for the three, at any address...
//     zeqsDFTInit_C_32fc(length, ZEQ_FFT_SCALE_INVERSE, ZEQ_HINT_NONE, spec, initBuffer);
//     ...the init buffer is free again...
//     zeqsDFTFwd_CToC_32fc(src, dst, spec, workBuffer);
//
// The spec may serve any number of transforms, also at the same time if each has a work buffer of its own. Its
// block stays where it is. Where a size is 0, the buffer may be null. The flag is one of ZEQ_FFT_SCALE_... in
// fft.h; the hint has no effect.
//
// Lengths with small prime factors are the fastest, powers of two above all; a large prime takes 3 to 10 times
// as long.

// ---- Sizes and specs -----------------------------------------------------------------------------

// The bytes that a spec, its Init and a transform need. C_32fc and C_64fc are for real and imaginary parts
// interleaved in one array, C_32f and C_64f for parts in two arrays, R_32f and R_64f for real numbers. Lengths
// that are no powers of two go up to 134217727 for single and 67108863 for double precision, but some with a
// large prime factor only to 39 and 19.5 million. ZEQ_ERR_LENGTH also stands for sizes that an int doesn't hold.
ZEQAPI(ZeqStatus, zeqsDFTGetSize_C_32fc, (int length, FFTNormFlag flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                          int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsDFTGetSize_C_64fc, (int length, FFTNormFlag flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                          int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsDFTGetSize_C_32f, (int length, FFTNormFlag flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                         int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsDFTGetSize_C_64f, (int length, FFTNormFlag flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                         int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsDFTGetSize_R_32f, (int length, FFTNormFlag flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                         int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsDFTGetSize_R_64f, (int length, FFTNormFlag flag, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                         int* pWorkSize));

// Makes a spec in the block.
ZEQAPI(ZeqStatus, zeqsDFTInit_C_32fc, (int length, FFTNormFlag flag, ZeqHint hint, Zeq8u* pDFTSpec,
                                       Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInit_C_64fc, (int length, FFTNormFlag flag, ZeqHint hint, Zeq8u* pDFTSpec,
                                       Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInit_C_32f, (int length, FFTNormFlag flag, ZeqHint hint, Zeq8u* pDFTSpec,
                                      Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInit_C_64f, (int length, FFTNormFlag flag, ZeqHint hint, Zeq8u* pDFTSpec,
                                      Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInit_R_32f, (int length, FFTNormFlag flag, ZeqHint hint, Zeq8u* pDFTSpec,
                                      Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInit_R_64f, (int length, FFTNormFlag flag, ZeqHint hint, Zeq8u* pDFTSpec,
                                      Zeq8u* pInitBuffer));

// ---- Complex transforms --------------------------------------------------------------------------

// dst[k] = sum of src[n] exp(-2 pi i n k / N). A destination may be its source; of split data, the source's
// real parts may also be the destination's imaginary ones, and the reverse.
ZEQAPI(ZeqStatus, zeqsDFTFwd_CToC_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, const Zeq8u* pDFTSpec,
                                         Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTFwd_CToC_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, const Zeq8u* pDFTSpec,
                                         Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTFwd_CToC_32f, (const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pDstRe,
                                        Zeq32f* pDstIm, const Zeq8u* pDFTSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTFwd_CToC_64f, (const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pDstRe,
                                        Zeq64f* pDstIm, const Zeq8u* pDFTSpec, Zeq8u* pBuffer));

// dst[n] = sum of src[k] exp(+2 pi i n k / N).
ZEQAPI(ZeqStatus, zeqsDFTInv_CToC_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, const Zeq8u* pDFTSpec,
                                         Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInv_CToC_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, const Zeq8u* pDFTSpec,
                                         Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInv_CToC_32f, (const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pDstRe,
                                        Zeq32f* pDstIm, const Zeq8u* pDFTSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInv_CToC_64f, (const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pDstRe,
                                        Zeq64f* pDstIm, const Zeq8u* pDFTSpec, Zeq8u* pBuffer));

// ---- Real transforms -----------------------------------------------------------------------------

// Half the spectrum of N real numbers, in the formats of fft.h. An odd N has no R(N/2): then CCS has N + 1
// elements, and Pack and Perm are the same,
//
//     CCS         R0  0  R1 I1  R2 I2 ...
//     Pack, Perm  R0  R1 I1  R2 I2 ...
//
// Forward, from N real numbers. A destination may be its source, if that has room for the result.
ZEQAPI(ZeqStatus, zeqsDFTFwd_RToCCS_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const Zeq8u* pDFTSpec,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTFwd_RToCCS_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const Zeq8u* pDFTSpec,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTFwd_RToPack_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const Zeq8u* pDFTSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTFwd_RToPack_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const Zeq8u* pDFTSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTFwd_RToPerm_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const Zeq8u* pDFTSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTFwd_RToPerm_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const Zeq8u* pDFTSpec,
                                           Zeq8u* pBuffer));

// Inverse, to N real numbers. CCSToR takes the imaginary parts that must be 0 for 0, whatever they hold.
ZEQAPI(ZeqStatus, zeqsDFTInv_CCSToR_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const Zeq8u* pDFTSpec,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInv_CCSToR_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const Zeq8u* pDFTSpec,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInv_PackToR_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const Zeq8u* pDFTSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInv_PackToR_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const Zeq8u* pDFTSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInv_PermToR_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const Zeq8u* pDFTSpec,
                                           Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDFTInv_PermToR_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const Zeq8u* pDFTSpec,
                                           Zeq8u* pBuffer));

// ---- The Hilbert transform -----------------------------------------------------------------------

// The analytic signal of N real numbers: they are its real part, their Hilbert transform is the imaginary part.
// Its magnitude is the envelope, its negative frequencies are 0. The spec is made like the others; its buffer
// serves Init and the transforms, and is always needed. The source may lie at the start of the destination.
ZEQAPI(ZeqStatus, zeqsHilbertGetSize_32f32fc, (int length, ZeqHint hint, int* pSpecSize, int* pBufferSize));
ZEQAPI(ZeqStatus, zeqsHilbertInit_32f32fc, (int length, ZeqHint hint, Zeq8u* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsHilbert_32f32fc, (const Zeq32f* pSrc, Zeq32fc* pDst, const Zeq8u* pSpec,
                                        Zeq8u* pBuffer));

ZEQ_DECLARATIONS_END

#endif
