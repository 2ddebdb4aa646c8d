// Convolution and correlation.
#ifndef ZEQSP_CORRELATE_H
#define ZEQSP_CORRELATE_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// Sums of products of two vectors in every position that they can have to one another. The destination lies apart.
//
// ZEQ_ALG_AUTO takes the faster way, ZEQ_ALG_DIRECT the sums as they are written, ZEQ_ALG_FFT the fast Fourier
// transform, whose errors are relative to the largest results, and which carries a NaN or an infinity to results
// before it as well. The work buffer is as large as the size query says for the same arguments.

// ---- Convolution ---------------------------------------------------------------------------------

// dst[n] = sum of src1[k] * src2[n - k], src1Len + src2Len - 1 results.
ZEQAPI(ZeqStatus, zeqsConvolveGetBufferSize, (int src1Len, int src2Len, ZeqDataType dataType,
                                              ZeqAlgType algType, int* pBufferSize));
ZEQAPI(ZeqStatus, zeqsConvolve_32f, (const Zeq32f* pSrc1, int src1Len, const Zeq32f* pSrc2, int src2Len,
                                     Zeq32f* pDst, ZeqAlgType algType, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsConvolve_64f, (const Zeq64f* pSrc1, int src1Len, const Zeq64f* pSrc2, int src2Len,
                                     Zeq64f* pDst, ZeqAlgType algType, Zeq8u* pBuffer));

// Results from `bias` on, dstLen of them, where pSrc2 points at element `bias` of its vector: those before it are
// read, and src2Len counts them, too. What would stand outside either vector counts as zero.
ZEQAPI(ZeqStatus, zeqsConvBiased_32f, (const Zeq32f* pSrc1, int src1Len, const Zeq32f* pSrc2, int src2Len,
                                       Zeq32f* pDst, int dstLen, int bias));

// ---- Correlation ---------------------------------------------------------------------------------

// Autocorrelation: dst[n] = sum of src[k + n] * conj(src[k]), for n from 0 on. ZEQ_NORM_BIASED, added to algType,
// divides by the length, ZEQ_NORM_UNBIASED by the number of products.
ZEQAPI(ZeqStatus, zeqsAutoCorrNormGetBufferSize, (int srcLen, int dstLen, ZeqDataType dataType,
                                                  ZeqAlgType algType, int* pBufferSize));
ZEQAPI(ZeqStatus, zeqsAutoCorrNorm_32f, (const Zeq32f* pSrc, int srcLen, Zeq32f* pDst, int dstLen,
                                         ZeqAlgType algType, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsAutoCorrNorm_64f, (const Zeq64f* pSrc, int srcLen, Zeq64f* pDst, int dstLen,
                                         ZeqAlgType algType, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsAutoCorrNorm_32fc, (const Zeq32fc* pSrc, int srcLen, Zeq32fc* pDst, int dstLen,
                                          ZeqAlgType algType, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsAutoCorrNorm_64fc, (const Zeq64fc* pSrc, int srcLen, Zeq64fc* pDst, int dstLen,
                                          ZeqAlgType algType, Zeq8u* pBuffer));

// Cross-correlation: dst[n] = sum of conj(src1[k]) * src2[k + lowLag + n]. Biased results are divided by the
// length of the shorter vector. Where the size is 0, pBuffer may be null.
ZEQAPI(ZeqStatus, zeqsCrossCorrNormGetBufferSize, (int src1Len, int src2Len, int dstLen, int lowLag,
                                                   ZeqDataType dataType, ZeqAlgType algType,
                                                   int* pBufferSize));
ZEQAPI(ZeqStatus, zeqsCrossCorrNorm_32f, (const Zeq32f* pSrc1, int src1Len, const Zeq32f* pSrc2, int src2Len,
                                          Zeq32f* pDst, int dstLen, int lowLag, ZeqAlgType algType,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsCrossCorrNorm_64f, (const Zeq64f* pSrc1, int src1Len, const Zeq64f* pSrc2, int src2Len,
                                          Zeq64f* pDst, int dstLen, int lowLag, ZeqAlgType algType,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsCrossCorrNorm_32fc, (const Zeq32fc* pSrc1, int src1Len, const Zeq32fc* pSrc2,
                                           int src2Len, Zeq32fc* pDst, int dstLen, int lowLag,
                                           ZeqAlgType algType, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsCrossCorrNorm_64fc, (const Zeq64fc* pSrc1, int src1Len, const Zeq64fc* pSrc2,
                                           int src2Len, Zeq64fc* pDst, int dstLen, int lowLag,
                                           ZeqAlgType algType, Zeq8u* pBuffer));

ZEQ_DECLARATIONS_END

#endif
