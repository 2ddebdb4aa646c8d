// Medians and sums of a window that slides over a vector.
#ifndef ZEQSP_MEDIAN_H
#define ZEQSP_MEDIAN_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- Medians -------------------------------------------------------------------------------------

// dst[i] is the median of src[i - maskSize + 1] to src[i]; an even maskSize counts as one less, with the warning
// ZEQ_WARN_EVEN_MASK. What stands before src[0] comes from pDlySrc: maskSize - 1 elements, oldest first, or
// src[0] itself where it is null. pDlyDst, if not null, gets the same for the next call. So a signal may come in
// pieces of any length, and one array may serve as both. The work buffer is as large as GetBufferSize says.
//
// Windows of up to 9 elements are several times as fast as longer ones, which are kept sorted. One that holds a
// NaN may give any of its elements.
ZEQAPI(ZeqStatus, zeqsFilterMedianGetBufferSize, (int maskSize, ZeqDataType dataType, int* pBufferSize));
ZEQAPI(ZeqStatus, zeqsFilterMedian_8u, (const Zeq8u* pSrc, Zeq8u* pDst, int len, int maskSize,
                                        const Zeq8u* pDlySrc, Zeq8u* pDlyDst, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFilterMedian_8u_I, (Zeq8u* pSrcDst, int len, int maskSize, const Zeq8u* pDlySrc,
                                          Zeq8u* pDlyDst, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFilterMedian_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len, int maskSize,
                                         const Zeq16s* pDlySrc, Zeq16s* pDlyDst, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFilterMedian_16s_I, (Zeq16s* pSrcDst, int len, int maskSize, const Zeq16s* pDlySrc,
                                           Zeq16s* pDlyDst, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFilterMedian_32s, (const Zeq32s* pSrc, Zeq32s* pDst, int len, int maskSize,
                                         const Zeq32s* pDlySrc, Zeq32s* pDlyDst, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFilterMedian_32s_I, (Zeq32s* pSrcDst, int len, int maskSize, const Zeq32s* pDlySrc,
                                           Zeq32s* pDlyDst, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFilterMedian_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, int maskSize,
                                         const Zeq32f* pDlySrc, Zeq32f* pDlyDst, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFilterMedian_32f_I, (Zeq32f* pSrcDst, int len, int maskSize, const Zeq32f* pDlySrc,
                                           Zeq32f* pDlyDst, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFilterMedian_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, int maskSize,
                                         const Zeq64f* pDlySrc, Zeq64f* pDlyDst, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFilterMedian_64f_I, (Zeq64f* pSrcDst, int len, int maskSize, const Zeq64f* pDlySrc,
                                           Zeq64f* pDlyDst, Zeq8u* pBuffer));

// ---- Sums ----------------------------------------------------------------------------------------

// dst[i] = src[i] + ... + src[i + maskSize - 1], from len + maskSize - 1 elements: maskSize times a moving
// average. Each sum is exact, and rounded once.
ZEQAPI(ZeqStatus, zeqsSumWindow_8u32f, (const Zeq8u* pSrc, Zeq32f* pDst, int len, int maskSize));
ZEQAPI(ZeqStatus, zeqsSumWindow_16s32f, (const Zeq16s* pSrc, Zeq32f* pDst, int len, int maskSize));

ZEQ_DECLARATIONS_END

#endif
