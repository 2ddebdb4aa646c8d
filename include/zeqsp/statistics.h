// Vectors summed up: sums, means, deviations, norms, products, extrema, counts.
#ifndef ZEQSP_STATISTICS_H
#define ZEQSP_STATISTICS_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- Sums and means ------------------------------------------------------------------------------

// The sum of all elements; of complex ones, each part by itself. Sums of integers are exact before they are
// scaled. With ZEQ_HINT_FAST single-precision elements are added up as singles, a few hundred at a time;
// with any other hint in double precision throughout.
ZEQAPI(ZeqStatus, zeqsSum_16s_Sfs, (const Zeq16s* pSrc, int len, Zeq16s* pSum, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSum_16s32s_Sfs, (const Zeq16s* pSrc, int len, Zeq32s* pSum, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSum_32s_Sfs, (const Zeq32s* pSrc, int len, Zeq32s* pSum, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSum_16sc_Sfs, (const Zeq16sc* pSrc, int len, Zeq16sc* pSum, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSum_16sc32sc_Sfs, (const Zeq16sc* pSrc, int len, Zeq32sc* pSum, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSum_32f, (const Zeq32f* pSrc, int len, Zeq32f* pSum, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsSum_32fc, (const Zeq32fc* pSrc, int len, Zeq32fc* pSum, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsSum_64f, (const Zeq64f* pSrc, int len, Zeq64f* pSum));
ZEQAPI(ZeqStatus, zeqsSum_64fc, (const Zeq64fc* pSrc, int len, Zeq64fc* pSum));

// The same, divided by len. Means of 16-bit integers are rounded once, in the caller's rounding mode, and so are
// their sums. zeqsMean_32s_Sfs rounds the mean to an integer before it scales it, unless it scales up a sum of no
// more than 32 bits.
ZEQAPI(ZeqStatus, zeqsMean_16s_Sfs, (const Zeq16s* pSrc, int len, Zeq16s* pMean, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMean_32s_Sfs, (const Zeq32s* pSrc, int len, Zeq32s* pMean, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMean_16sc_Sfs, (const Zeq16sc* pSrc, int len, Zeq16sc* pMean, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMean_32f, (const Zeq32f* pSrc, int len, Zeq32f* pMean, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsMean_32fc, (const Zeq32fc* pSrc, int len, Zeq32fc* pMean, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsMean_64f, (const Zeq64f* pSrc, int len, Zeq64f* pMean));
ZEQAPI(ZeqStatus, zeqsMean_64fc, (const Zeq64fc* pSrc, int len, Zeq64fc* pMean));

// ---- Standard deviations -------------------------------------------------------------------------

// The root of the variance of a sample: the squares of the distances from the mean, added up and divided by
// len - 1. There must be two elements at least. A scale factor applies to mean and deviation, which are
// rounded in the caller's rounding mode. With ZEQ_HINT_FAST zeqsStdDev_32f computes with singles. Infinite
// elements give a deviation of 0.
ZEQAPI(ZeqStatus, zeqsStdDev_16s_Sfs, (const Zeq16s* pSrc, int len, Zeq16s* pStdDev, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsStdDev_16s32s_Sfs, (const Zeq16s* pSrc, int len, Zeq32s* pStdDev, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsStdDev_32f, (const Zeq32f* pSrc, int len, Zeq32f* pStdDev, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsStdDev_64f, (const Zeq64f* pSrc, int len, Zeq64f* pStdDev));
ZEQAPI(ZeqStatus, zeqsMeanStdDev_16s_Sfs, (const Zeq16s* pSrc, int len, Zeq16s* pMean, Zeq16s* pStdDev,
                                           int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMeanStdDev_16s32s_Sfs, (const Zeq16s* pSrc, int len, Zeq32s* pMean, Zeq32s* pStdDev,
                                              int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMeanStdDev_32f, (const Zeq32f* pSrc, int len, Zeq32f* pMean, Zeq32f* pStdDev, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsMeanStdDev_64f, (const Zeq64f* pSrc, int len, Zeq64f* pMean, Zeq64f* pStdDev));

// ---- Norms ---------------------------------------------------------------------------------------

// The largest magnitude (Inf), the sum of all (L1), the root of the sum of their squares (L2, the RMS times
// sqrt(len)) or that sum itself (L2Sqr). Inf passes over NaNs. Squares, which L2 and all magnitudes of complex
// elements need, have the precision of the source: what is too large for it gives infinity, and what is too small
// counts as 0. Norms of 16-bit integers are exact before they are scaled, and scaled results are rounded toward zero.
ZEQAPI(ZeqStatus, zeqsNorm_Inf_32f, (const Zeq32f* pSrc, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_Inf_64f, (const Zeq64f* pSrc, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_Inf_32fc32f, (const Zeq32fc* pSrc, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_Inf_64fc64f, (const Zeq64fc* pSrc, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_Inf_16s32f, (const Zeq16s* pSrc, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_Inf_16s32s_Sfs, (const Zeq16s* pSrc, int len, Zeq32s* pNorm, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsNorm_L1_32f, (const Zeq32f* pSrc, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_L1_64f, (const Zeq64f* pSrc, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_L1_32fc64f, (const Zeq32fc* pSrc, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_L1_64fc64f, (const Zeq64fc* pSrc, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_L1_16s32f, (const Zeq16s* pSrc, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_L1_16s32s_Sfs, (const Zeq16s* pSrc, int len, Zeq32s* pNorm, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsNorm_L1_16s64s_Sfs, (const Zeq16s* pSrc, int len, Zeq64s* pNorm, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsNorm_L2_32f, (const Zeq32f* pSrc, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_L2_64f, (const Zeq64f* pSrc, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_L2_32fc64f, (const Zeq32fc* pSrc, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_L2_64fc64f, (const Zeq64fc* pSrc, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_L2_16s32f, (const Zeq16s* pSrc, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNorm_L2_16s32s_Sfs, (const Zeq16s* pSrc, int len, Zeq32s* pNorm, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsNorm_L2Sqr_16s64s_Sfs, (const Zeq16s* pSrc, int len, Zeq64s* pNorm, int scaleFactor));

// The same of pSrc1[n] - pSrc2[n].
ZEQAPI(ZeqStatus, zeqsNormDiff_Inf_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_Inf_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_Inf_32fc32f, (const Zeq32fc* pSrc1, const Zeq32fc* pSrc2, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_Inf_64fc64f, (const Zeq64fc* pSrc1, const Zeq64fc* pSrc2, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_Inf_16s32f, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_Inf_16s32s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq32s* pNorm,
                                                int scaleFactor));
ZEQAPI(ZeqStatus, zeqsNormDiff_L1_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_L1_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_L1_32fc64f, (const Zeq32fc* pSrc1, const Zeq32fc* pSrc2, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_L1_64fc64f, (const Zeq64fc* pSrc1, const Zeq64fc* pSrc2, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_L1_16s32f, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_L1_16s32s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq32s* pNorm,
                                               int scaleFactor));
ZEQAPI(ZeqStatus, zeqsNormDiff_L1_16s64s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq64s* pNorm,
                                               int scaleFactor));
ZEQAPI(ZeqStatus, zeqsNormDiff_L2_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_L2_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_L2_32fc64f, (const Zeq32fc* pSrc1, const Zeq32fc* pSrc2, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_L2_64fc64f, (const Zeq64fc* pSrc1, const Zeq64fc* pSrc2, int len, Zeq64f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_L2_16s32f, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq32f* pNorm));
ZEQAPI(ZeqStatus, zeqsNormDiff_L2_16s32s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq32s* pNorm,
                                               int scaleFactor));
ZEQAPI(ZeqStatus, zeqsNormDiff_L2Sqr_16s64s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq64s* pNorm,
                                                  int scaleFactor));

// ---- Dot products --------------------------------------------------------------------------------

// The sum of pSrc1[n] * pSrc2[n]. Complex elements are multiplied as they are, without a conjugate. The types
// are those of the two sources and of the result, in which the products are formed and added up.
ZEQAPI(ZeqStatus, zeqsDotProd_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, int len, Zeq32f* pResult));
ZEQAPI(ZeqStatus, zeqsDotProd_32fc, (const Zeq32fc* pSrc1, const Zeq32fc* pSrc2, int len, Zeq32fc* pResult));
ZEQAPI(ZeqStatus, zeqsDotProd_32f32fc, (const Zeq32f* pSrc1, const Zeq32fc* pSrc2, int len, Zeq32fc* pResult));
ZEQAPI(ZeqStatus, zeqsDotProd_32f64f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, int len, Zeq64f* pResult));
ZEQAPI(ZeqStatus, zeqsDotProd_32fc64fc, (const Zeq32fc* pSrc1, const Zeq32fc* pSrc2, int len, Zeq64fc* pResult));
ZEQAPI(ZeqStatus, zeqsDotProd_32f32fc64fc, (const Zeq32f* pSrc1, const Zeq32fc* pSrc2, int len, Zeq64fc* pResult));
ZEQAPI(ZeqStatus, zeqsDotProd_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, int len, Zeq64f* pResult));
ZEQAPI(ZeqStatus, zeqsDotProd_64fc, (const Zeq64fc* pSrc1, const Zeq64fc* pSrc2, int len, Zeq64fc* pResult));
ZEQAPI(ZeqStatus, zeqsDotProd_64f64fc, (const Zeq64f* pSrc1, const Zeq64fc* pSrc2, int len, Zeq64fc* pResult));

// Of 16-bit integers the sum is exact. zeqsDotProd_16s32f rounds it once, as the x87 unit's rounding mode says;
// zeqsDotProd_16s32s_Sfs takes scale factors up to 31, and higher ones as 31.
ZEQAPI(ZeqStatus, zeqsDotProd_16s64s, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq64s* pResult));
ZEQAPI(ZeqStatus, zeqsDotProd_16s32f, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq32f* pResult));
ZEQAPI(ZeqStatus, zeqsDotProd_16s32s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq32s* pResult,
                                           int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDotProd_16s16sc64sc, (const Zeq16s* pSrc1, const Zeq16sc* pSrc2, int len, Zeq64sc* pResult));
ZEQAPI(ZeqStatus, zeqsDotProd_16sc64sc, (const Zeq16sc* pSrc1, const Zeq16sc* pSrc2, int len, Zeq64sc* pResult));

// These add up in double precision, and take scale factors from -31 to 93; others act as the nearer of the two.
ZEQAPI(ZeqStatus, zeqsDotProd_32s_Sfs, (const Zeq32s* pSrc1, const Zeq32s* pSrc2, int len, Zeq32s* pResult,
                                        int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDotProd_16s32s32s_Sfs, (const Zeq16s* pSrc1, const Zeq32s* pSrc2, int len, Zeq32s* pResult,
                                              int scaleFactor));

// ---- Extrema -------------------------------------------------------------------------------------

// The largest and the smallest element. Of floats, a NaN counts only where it is the first element: then it is
// the result. Of zeros, the first tells the sign. (Of two singles alone the second is the result, unless the
// first lies beyond it.)
ZEQAPI(ZeqStatus, zeqsMax_16s, (const Zeq16s* pSrc, int len, Zeq16s* pMax));
ZEQAPI(ZeqStatus, zeqsMax_32s, (const Zeq32s* pSrc, int len, Zeq32s* pMax));
ZEQAPI(ZeqStatus, zeqsMax_32f, (const Zeq32f* pSrc, int len, Zeq32f* pMax));
ZEQAPI(ZeqStatus, zeqsMax_64f, (const Zeq64f* pSrc, int len, Zeq64f* pMax));
ZEQAPI(ZeqStatus, zeqsMin_16s, (const Zeq16s* pSrc, int len, Zeq16s* pMin));
ZEQAPI(ZeqStatus, zeqsMin_32s, (const Zeq32s* pSrc, int len, Zeq32s* pMin));
ZEQAPI(ZeqStatus, zeqsMin_32f, (const Zeq32f* pSrc, int len, Zeq32f* pMin));
ZEQAPI(ZeqStatus, zeqsMin_64f, (const Zeq64f* pSrc, int len, Zeq64f* pMin));

// The largest and the smallest magnitude. That of the lowest integer counts as one less, which its type holds.
ZEQAPI(ZeqStatus, zeqsMaxAbs_16s, (const Zeq16s* pSrc, int len, Zeq16s* pMaxAbs));
ZEQAPI(ZeqStatus, zeqsMaxAbs_32s, (const Zeq32s* pSrc, int len, Zeq32s* pMaxAbs));
ZEQAPI(ZeqStatus, zeqsMaxAbs_32f, (const Zeq32f* pSrc, int len, Zeq32f* pMaxAbs));
ZEQAPI(ZeqStatus, zeqsMaxAbs_64f, (const Zeq64f* pSrc, int len, Zeq64f* pMaxAbs));
ZEQAPI(ZeqStatus, zeqsMinAbs_16s, (const Zeq16s* pSrc, int len, Zeq16s* pMinAbs));
ZEQAPI(ZeqStatus, zeqsMinAbs_32s, (const Zeq32s* pSrc, int len, Zeq32s* pMinAbs));
ZEQAPI(ZeqStatus, zeqsMinAbs_32f, (const Zeq32f* pSrc, int len, Zeq32f* pMinAbs));
ZEQAPI(ZeqStatus, zeqsMinAbs_64f, (const Zeq64f* pSrc, int len, Zeq64f* pMinAbs));

// The same with the place of the first element that has it. pIndx may be null: then only the value is written.
ZEQAPI(ZeqStatus, zeqsMaxIndx_16s, (const Zeq16s* pSrc, int len, Zeq16s* pMax, int* pIndx));
ZEQAPI(ZeqStatus, zeqsMaxIndx_32s, (const Zeq32s* pSrc, int len, Zeq32s* pMax, int* pIndx));
ZEQAPI(ZeqStatus, zeqsMaxIndx_32f, (const Zeq32f* pSrc, int len, Zeq32f* pMax, int* pIndx));
ZEQAPI(ZeqStatus, zeqsMaxIndx_64f, (const Zeq64f* pSrc, int len, Zeq64f* pMax, int* pIndx));
ZEQAPI(ZeqStatus, zeqsMinIndx_16s, (const Zeq16s* pSrc, int len, Zeq16s* pMin, int* pIndx));
ZEQAPI(ZeqStatus, zeqsMinIndx_32s, (const Zeq32s* pSrc, int len, Zeq32s* pMin, int* pIndx));
ZEQAPI(ZeqStatus, zeqsMinIndx_32f, (const Zeq32f* pSrc, int len, Zeq32f* pMin, int* pIndx));
ZEQAPI(ZeqStatus, zeqsMinIndx_64f, (const Zeq64f* pSrc, int len, Zeq64f* pMin, int* pIndx));
ZEQAPI(ZeqStatus, zeqsMaxAbsIndx_16s, (const Zeq16s* pSrc, int len, Zeq16s* pMaxAbs, int* pIndx));
ZEQAPI(ZeqStatus, zeqsMaxAbsIndx_32s, (const Zeq32s* pSrc, int len, Zeq32s* pMaxAbs, int* pIndx));
ZEQAPI(ZeqStatus, zeqsMinAbsIndx_16s, (const Zeq16s* pSrc, int len, Zeq16s* pMinAbs, int* pIndx));
ZEQAPI(ZeqStatus, zeqsMinAbsIndx_32s, (const Zeq32s* pSrc, int len, Zeq32s* pMinAbs, int* pIndx));

// The smallest and the largest element in one pass. With NaNs among them, either may be a NaN, or miss some
// elements.
ZEQAPI(ZeqStatus, zeqsMinMax_8u, (const Zeq8u* pSrc, int len, Zeq8u* pMin, Zeq8u* pMax));
ZEQAPI(ZeqStatus, zeqsMinMax_16u, (const Zeq16u* pSrc, int len, Zeq16u* pMin, Zeq16u* pMax));
ZEQAPI(ZeqStatus, zeqsMinMax_16s, (const Zeq16s* pSrc, int len, Zeq16s* pMin, Zeq16s* pMax));
ZEQAPI(ZeqStatus, zeqsMinMax_32u, (const Zeq32u* pSrc, int len, Zeq32u* pMin, Zeq32u* pMax));
ZEQAPI(ZeqStatus, zeqsMinMax_32s, (const Zeq32s* pSrc, int len, Zeq32s* pMin, Zeq32s* pMax));
ZEQAPI(ZeqStatus, zeqsMinMax_32f, (const Zeq32f* pSrc, int len, Zeq32f* pMin, Zeq32f* pMax));
ZEQAPI(ZeqStatus, zeqsMinMax_64f, (const Zeq64f* pSrc, int len, Zeq64f* pMin, Zeq64f* pMax));

// The same with their places: those of the first elements that are equal to them, and 0 for a NaN.
ZEQAPI(ZeqStatus, zeqsMinMaxIndx_8u, (const Zeq8u* pSrc, int len, Zeq8u* pMin, int* pMinIndx, Zeq8u* pMax,
                                      int* pMaxIndx));
ZEQAPI(ZeqStatus, zeqsMinMaxIndx_16u, (const Zeq16u* pSrc, int len, Zeq16u* pMin, int* pMinIndx, Zeq16u* pMax,
                                       int* pMaxIndx));
ZEQAPI(ZeqStatus, zeqsMinMaxIndx_16s, (const Zeq16s* pSrc, int len, Zeq16s* pMin, int* pMinIndx, Zeq16s* pMax,
                                       int* pMaxIndx));
ZEQAPI(ZeqStatus, zeqsMinMaxIndx_32u, (const Zeq32u* pSrc, int len, Zeq32u* pMin, int* pMinIndx, Zeq32u* pMax,
                                       int* pMaxIndx));
ZEQAPI(ZeqStatus, zeqsMinMaxIndx_32s, (const Zeq32s* pSrc, int len, Zeq32s* pMin, int* pMinIndx, Zeq32s* pMax,
                                       int* pMaxIndx));
ZEQAPI(ZeqStatus, zeqsMinMaxIndx_32f, (const Zeq32f* pSrc, int len, Zeq32f* pMin, int* pMinIndx, Zeq32f* pMax,
                                       int* pMaxIndx));
ZEQAPI(ZeqStatus, zeqsMinMaxIndx_64f, (const Zeq64f* pSrc, int len, Zeq64f* pMin, int* pMinIndx, Zeq64f* pMax,
                                       int* pMaxIndx));

// The binary order of the largest magnitude: of integers the number of bits that it takes, of floats the exponent
// of the power of two above it, as 1 for 1.0, but -126 or, of doubles, -1022 for all denormal ones; and 0 where
// all elements are 0. Infinities and NaNs count as 0 and give ZEQ_WARN_NOT_FINITE. The length is checked before
// the pointers, and the processor's flag for invalid operations is clear afterwards.
ZEQAPI(ZeqStatus, zeqsMaxOrder_16s, (const Zeq16s* pSrc, int len, int* pOrder));
ZEQAPI(ZeqStatus, zeqsMaxOrder_32s, (const Zeq32s* pSrc, int len, int* pOrder));
ZEQAPI(ZeqStatus, zeqsMaxOrder_32f, (const Zeq32f* pSrc, int len, int* pOrder));
ZEQAPI(ZeqStatus, zeqsMaxOrder_64f, (const Zeq64f* pSrc, int len, int* pOrder));

// ---- Extrema of two vectors ----------------------------------------------------------------------

// The larger or the smaller of two elements with the same index. Where two floats are equal, or either is a
// NaN, the second source's is taken; in place, the destination's, but the source's by zeqsMinEvery_64f_I.
ZEQAPI(ZeqStatus, zeqsMaxEvery_8u, (const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMaxEvery_8u_I, (const Zeq8u* pSrc, Zeq8u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMaxEvery_16u, (const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMaxEvery_16u_I, (const Zeq16u* pSrc, Zeq16u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMaxEvery_16s_I, (const Zeq16s* pSrc, Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMaxEvery_32s_I, (const Zeq32s* pSrc, Zeq32s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMaxEvery_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMaxEvery_32f_I, (const Zeq32f* pSrc, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMaxEvery_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMaxEvery_64f_I, (const Zeq64f* pSrc, Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMinEvery_8u, (const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMinEvery_8u_I, (const Zeq8u* pSrc, Zeq8u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMinEvery_16u, (const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMinEvery_16u_I, (const Zeq16u* pSrc, Zeq16u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMinEvery_16s_I, (const Zeq16s* pSrc, Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMinEvery_32s_I, (const Zeq32s* pSrc, Zeq32s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMinEvery_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMinEvery_32f_I, (const Zeq32f* pSrc, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMinEvery_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMinEvery_64f_I, (const Zeq64f* pSrc, Zeq64f* pSrcDst, int len));

// ---- Zero crossings ------------------------------------------------------------------------------

// How often neighbours lie on different sides of zero, and what counts as that.
typedef int ZeqZeroCrossingType;
enum {
    ZEQ_CROSSING_PRODUCT = 0,       // a product below 0: never beside an element that is 0 itself
    ZEQ_CROSSING_SIGN_BIT = 1,      // different sign bits: 0 is positive, -0.0 is negative
    ZEQ_CROSSING_HALF_STEPS = 2     // a half for each step to 0 or away from it, 1 for one across it
};
ZEQAPI(ZeqStatus, zeqsZeroCrossing_16s32f, (const Zeq16s* pSrc, Zeq32u len, Zeq32f* pResult,
                                            ZeqZeroCrossingType crossingType));
ZEQAPI(ZeqStatus, zeqsZeroCrossing_32f, (const Zeq32f* pSrc, Zeq32u len, Zeq32f* pResult,
                                         ZeqZeroCrossingType crossingType));

// ---- Values counted, looked up and replaced ----------------------------------------------------

// How many elements lie between the bounds, neither of which counts.
ZEQAPI(ZeqStatus, zeqsCountInRange_32s, (const Zeq32s* pSrc, int len, int* pCount, Zeq32s lower, Zeq32s upper));

// The entry of an ascending table that is nearest to a value, or to each element of a vector, and its place in
// the table. Of two that are equally near it is the lower one.
ZEQAPI(ZeqStatus, zeqsFindNearestOne_16u, (Zeq16u value, Zeq16u* pNearest, int* pIndex, const Zeq16u* pTable,
                                           int tableLen));
ZEQAPI(ZeqStatus, zeqsFindNearest_16u, (const Zeq16u* pSrc, Zeq16u* pNearest, int* pIndex, int len,
                                        const Zeq16u* pTable, int tableLen));

// NaNs of every kind become the value, which may be one itself. A vector without any is only read.
ZEQAPI(ZeqStatus, zeqsReplaceNAN_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f value));
ZEQAPI(ZeqStatus, zeqsReplaceNAN_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f value));

ZEQ_DECLARATIONS_END

#endif
