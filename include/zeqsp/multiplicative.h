// Multiplying, dividing, squaring, normalising.
#ifndef ZEQSP_MULTIPLICATIVE_H
#define ZEQSP_MULTIPLICATIVE_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- Products ---------------------------------------------------------------------------------------

// pSrc1 times pSrc2. Complex products, like all floating-point arithmetic here, round every operation
// to the type's precision. Integer products are exact before they are scaled, with one exception:
// zeqsMul_32s rounds products of more than 53 bits to double precision first.
ZEQAPI(ZeqStatus, zeqsMul_8u_Sfs, (const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq8u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_8u_ISfs, (const Zeq8u* pSrc, Zeq8u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_16u_Sfs, (const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len,
                                    int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_16u_ISfs, (const Zeq16u* pSrc, Zeq16u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_16s, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_16s_I, (const Zeq16s* pSrc, Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_16s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq16s* pDst, int len,
                                    int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_16s_ISfs, (const Zeq16s* pSrc, Zeq16s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_32s_Sfs, (const Zeq32s* pSrc1, const Zeq32s* pSrc2, Zeq32s* pDst, int len,
                                    int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_32s_ISfs, (const Zeq32s* pSrc, Zeq32s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_16sc_Sfs, (const Zeq16sc* pSrc1, const Zeq16sc* pSrc2, Zeq16sc* pDst, int len,
                                     int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_16sc_ISfs, (const Zeq16sc* pSrc, Zeq16sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_32sc_Sfs, (const Zeq32sc* pSrc1, const Zeq32sc* pSrc2, Zeq32sc* pDst, int len,
                                     int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_32sc_ISfs, (const Zeq32sc* pSrc, Zeq32sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_32f_I, (const Zeq32f* pSrc, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_64f_I, (const Zeq64f* pSrc, Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_32fc, (const Zeq32fc* pSrc1, const Zeq32fc* pSrc2, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_32fc_I, (const Zeq32fc* pSrc, Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_64fc, (const Zeq64fc* pSrc1, const Zeq64fc* pSrc2, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_64fc_I, (const Zeq64fc* pSrc, Zeq64fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_16s32f, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_16s32s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32s* pDst, int len,
                                       int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_16u16s_Sfs, (const Zeq16u* pSrc1, const Zeq16s* pSrc2, Zeq16s* pDst, int len,
                                       int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMul_32f32fc, (const Zeq32f* pSrc1, const Zeq32fc* pSrc2, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_32f32fc_I, (const Zeq32f* pSrc, Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMul_8u16u, (const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq16u* pDst, int len));

// pSrc times val. A real floating-point 1 copies every bit of the source, and a 0 clears the
// destination, whatever the source holds.
ZEQAPI(ZeqStatus, zeqsMulC_8u_Sfs, (const Zeq8u* pSrc, Zeq8u val, Zeq8u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_8u_ISfs, (Zeq8u val, Zeq8u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_16u_Sfs, (const Zeq16u* pSrc, Zeq16u val, Zeq16u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_16u_ISfs, (Zeq16u val, Zeq16u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_16s_I, (Zeq16s val, Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMulC_16s_Sfs, (const Zeq16s* pSrc, Zeq16s val, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_16s_ISfs, (Zeq16s val, Zeq16s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_32s_Sfs, (const Zeq32s* pSrc, Zeq32s val, Zeq32s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_32s_ISfs, (Zeq32s val, Zeq32s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16sc val, Zeq16sc* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_16sc_ISfs, (Zeq16sc val, Zeq16sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_32sc_Sfs, (const Zeq32sc* pSrc, Zeq32sc val, Zeq32sc* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_32sc_ISfs, (Zeq32sc val, Zeq32sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_32f, (const Zeq32f* pSrc, Zeq32f val, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMulC_32f_I, (Zeq32f val, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMulC_64f, (const Zeq64f* pSrc, Zeq64f val, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMulC_64f_I, (Zeq64f val, Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMulC_32fc, (const Zeq32fc* pSrc, Zeq32fc val, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMulC_32fc_I, (Zeq32fc val, Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMulC_64fc, (const Zeq64fc* pSrc, Zeq64fc val, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMulC_64fc_I, (Zeq64fc val, Zeq64fc* pSrcDst, int len));

// 64-bit integers times val, or divided by it below, with 64 significant bits. len is never above INT_MAX.
ZEQAPI(ZeqStatus, zeqsMulC_64s_ISfs, (Zeq64s val, Zeq64s* pSrcDst, unsigned int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMulC_64f64s_ISfs, (Zeq64f val, Zeq64s* pSrcDst, unsigned int len, int scaleFactor));

// Floats times val as integers. The Low form takes no scale factor and rounds in the caller's mode; what
// no 32-bit integer holds becomes -32768 there.
ZEQAPI(ZeqStatus, zeqsMulC_Low_32f16s, (const Zeq32f* pSrc, Zeq32f val, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMulC_32f16s_Sfs, (const Zeq32f* pSrc, Zeq32f val, Zeq16s* pDst, int len, int scaleFactor));

// The square of every element.
ZEQAPI(ZeqStatus, zeqsSqr_8u_Sfs, (const Zeq8u* pSrc, Zeq8u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqr_8u_ISfs, (Zeq8u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqr_16u_Sfs, (const Zeq16u* pSrc, Zeq16u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqr_16u_ISfs, (Zeq16u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqr_16s_Sfs, (const Zeq16s* pSrc, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqr_16s_ISfs, (Zeq16s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqr_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqr_16sc_ISfs, (Zeq16sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqr_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSqr_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSqr_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSqr_64f_I, (Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSqr_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSqr_32fc_I, (Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSqr_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSqr_64fc_I, (Zeq64fc* pSrcDst, int len));

// ---- Quotients --------------------------------------------------------------------------------------

// pSrc2 / pSrc1: the first vector holds the divisors. Where one is 0 the work goes on and the function
// returns ZEQ_WARN_DIVISION_BY_ZERO. Real dividends then give the highest or the lowest value of the
// type, or an infinity, by their sign, and 0 gives 0 or a NaN; complex ones give 0 or NaNs. A complex
// divisor counts as 0 if its squared magnitude is too small for the type. Quotients of floats are
// correctly rounded, of doubles off by a few units in the last place, and so are complex ones, but in
// units of their magnitude. Quotients of integers are rounded in the caller's mode.
ZEQAPI(ZeqStatus, zeqsDiv_8u_Sfs, (const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq8u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_8u_ISfs, (const Zeq8u* pSrc, Zeq8u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_16u_Sfs, (const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len,
                                    int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_16u_ISfs, (const Zeq16u* pSrc, Zeq16u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_16s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq16s* pDst, int len,
                                    int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_16s_ISfs, (const Zeq16s* pSrc, Zeq16s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_32s_Sfs, (const Zeq32s* pSrc1, const Zeq32s* pSrc2, Zeq32s* pDst, int len,
                                    int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_32s_ISfs, (const Zeq32s* pSrc, Zeq32s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_16sc_Sfs, (const Zeq16sc* pSrc1, const Zeq16sc* pSrc2, Zeq16sc* pDst, int len,
                                     int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_16sc_ISfs, (const Zeq16sc* pSrc, Zeq16sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsDiv_32f_I, (const Zeq32f* pSrc, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsDiv_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsDiv_64f_I, (const Zeq64f* pSrc, Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsDiv_32fc, (const Zeq32fc* pSrc1, const Zeq32fc* pSrc2, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsDiv_32fc_I, (const Zeq32fc* pSrc, Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsDiv_64fc, (const Zeq64fc* pSrc1, const Zeq64fc* pSrc2, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsDiv_64fc_I, (const Zeq64fc* pSrc, Zeq64fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsDiv_32s16s_Sfs, (const Zeq16s* pSrc1, const Zeq32s* pSrc2, Zeq16s* pDst, int len,
                                       int scaleFactor));

// The same, rounded as rndMode says.
ZEQAPI(ZeqStatus, zeqsDiv_Round_8u_Sfs, (const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq8u* pDst, int len,
                                         ZeqRoundMode rndMode, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_Round_8u_ISfs, (const Zeq8u* pSrc, Zeq8u* pSrcDst, int len, ZeqRoundMode rndMode,
                                          int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_Round_16u_Sfs, (const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len,
                                          ZeqRoundMode rndMode, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_Round_16u_ISfs, (const Zeq16u* pSrc, Zeq16u* pSrcDst, int len, ZeqRoundMode rndMode,
                                           int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_Round_16s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq16s* pDst, int len,
                                          ZeqRoundMode rndMode, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDiv_Round_16s_ISfs, (const Zeq16s* pSrc, Zeq16s* pSrcDst, int len, ZeqRoundMode rndMode,
                                           int scaleFactor));

// val / pSrc.
ZEQAPI(ZeqStatus, zeqsDivCRev_16u, (const Zeq16u* pSrc, Zeq16u val, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsDivCRev_16u_I, (Zeq16u val, Zeq16u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsDivCRev_32f, (const Zeq32f* pSrc, Zeq32f val, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsDivCRev_32f_I, (Zeq32f val, Zeq32f* pSrcDst, int len));

// pSrc / val, computed as pSrc times the rounded reciprocal of val, which may differ from the true
// quotient in the last place. val must not be 0, nor a complex number whose squared magnitude is too
// small for the type: ZEQ_ERR_ZERO_DIVISOR. Only the 64s form saturates instead and gives the warning.
ZEQAPI(ZeqStatus, zeqsDivC_8u_Sfs, (const Zeq8u* pSrc, Zeq8u val, Zeq8u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDivC_8u_ISfs, (Zeq8u val, Zeq8u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDivC_16u_Sfs, (const Zeq16u* pSrc, Zeq16u val, Zeq16u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDivC_16u_ISfs, (Zeq16u val, Zeq16u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDivC_16s_Sfs, (const Zeq16s* pSrc, Zeq16s val, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDivC_16s_ISfs, (Zeq16s val, Zeq16s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDivC_64s_ISfs, (Zeq64s val, Zeq64s* pSrcDst, unsigned int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDivC_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16sc val, Zeq16sc* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDivC_16sc_ISfs, (Zeq16sc val, Zeq16sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsDivC_32f, (const Zeq32f* pSrc, Zeq32f val, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsDivC_32f_I, (Zeq32f val, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsDivC_64f, (const Zeq64f* pSrc, Zeq64f val, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsDivC_64f_I, (Zeq64f val, Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsDivC_32fc, (const Zeq32fc* pSrc, Zeq32fc val, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsDivC_32fc_I, (Zeq32fc val, Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsDivC_64fc, (const Zeq64fc* pSrc, Zeq64fc val, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsDivC_64fc_I, (Zeq64fc val, Zeq64fc* pSrcDst, int len));

// (pSrc - vSub) / vDiv, computed with the rounded reciprocal of vDiv. That must not be 0, nor a number too
// small for the type to hold with all its digits: ZEQ_ERR_ZERO_DIVISOR.
ZEQAPI(ZeqStatus, zeqsNormalize_16s_Sfs, (const Zeq16s* pSrc, Zeq16s* pDst, int len, Zeq16s vSub, int vDiv,
                                          int scaleFactor));
ZEQAPI(ZeqStatus, zeqsNormalize_16s_ISfs, (Zeq16s* pSrcDst, int len, Zeq16s vSub, int vDiv, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsNormalize_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len, Zeq16sc vSub, int vDiv,
                                           int scaleFactor));
ZEQAPI(ZeqStatus, zeqsNormalize_16sc_ISfs, (Zeq16sc* pSrcDst, int len, Zeq16sc vSub, int vDiv, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsNormalize_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f vSub, Zeq32f vDiv));
ZEQAPI(ZeqStatus, zeqsNormalize_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f vSub, Zeq32f vDiv));
ZEQAPI(ZeqStatus, zeqsNormalize_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f vSub, Zeq64f vDiv));
ZEQAPI(ZeqStatus, zeqsNormalize_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f vSub, Zeq64f vDiv));
ZEQAPI(ZeqStatus, zeqsNormalize_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len, Zeq32fc vSub, Zeq32f vDiv));
ZEQAPI(ZeqStatus, zeqsNormalize_32fc_I, (Zeq32fc* pSrcDst, int len, Zeq32fc vSub, Zeq32f vDiv));
ZEQAPI(ZeqStatus, zeqsNormalize_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len, Zeq64fc vSub, Zeq64f vDiv));
ZEQAPI(ZeqStatus, zeqsNormalize_64fc_I, (Zeq64fc* pSrcDst, int len, Zeq64fc vSub, Zeq64f vDiv));

// ---- Absolute values --------------------------------------------------------------------------------

// The lowest integer gives the highest one.
ZEQAPI(ZeqStatus, zeqsAbs_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAbs_16s_I, (Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAbs_32s, (const Zeq32s* pSrc, Zeq32s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAbs_32s_I, (Zeq32s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAbs_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAbs_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAbs_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAbs_64f_I, (Zeq64f* pSrcDst, int len));

ZEQ_DECLARATIONS_END

#endif
