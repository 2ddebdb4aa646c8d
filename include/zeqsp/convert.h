// Conversion between element types.
//
// A vector whose elements don't grow may be converted in place.
#ifndef ZEQSP_CONVERT_H
#define ZEQSP_CONVERT_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- To types that hold every value ------------------------------------------------------------

// Exact but for two: 32s32f rounds in the caller's rounding mode, and 64s64f in that of the x87 unit.
// Memory sets the limit for the unsigned length.
ZEQAPI(ZeqStatus, zeqsConvert_8s16s, (const Zeq8s* pSrc, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_16s32s, (const Zeq16s* pSrc, Zeq32s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_24s32s, (const Zeq24s* pSrc, Zeq32s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_24u32u, (const Zeq24u* pSrc, Zeq32u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_8s32f, (const Zeq8s* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_8u32f, (const Zeq8u* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_16s32f, (const Zeq16s* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_16u32f, (const Zeq16u* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_24s32f, (const Zeq24s* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_24u32f, (const Zeq24u* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_32s32f, (const Zeq32s* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_32s64f, (const Zeq32s* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_64s64f, (const Zeq64s* pSrc, Zeq64f* pDst, unsigned int len));
ZEQAPI(ZeqStatus, zeqsConvert_16f32f, (const Zeq16f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_32f64f, (const Zeq32f* pSrc, Zeq64f* pDst, int len));

// Times 2^-scaleFactor. The factor acts as the nearest one at which no result overflows or becomes
// denormal.
ZEQAPI(ZeqStatus, zeqsConvert_16s32f_Sfs, (const Zeq16s* pSrc, Zeq32f* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_16s64f_Sfs, (const Zeq16s* pSrc, Zeq64f* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_32s32f_Sfs, (const Zeq32s* pSrc, Zeq32f* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_32s64f_Sfs, (const Zeq32s* pSrc, Zeq64f* pDst, int len, int scaleFactor));

// ---- To narrower integers ----------------------------------------------------------------------

// What has no room saturates.
ZEQAPI(ZeqStatus, zeqsConvert_8s8u, (const Zeq8s* pSrc, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConvert_32s16s, (const Zeq32s* pSrc, Zeq16s* pDst, int len));

// Times 2^-scaleFactor, rounded, then saturated: a factor above 0 shifts right, one below 0 left.
// Functions without rndMode round to nearest, halves to the even neighbour. A mode without a name acts
// as ZEQ_ROUND_AWAY.
ZEQAPI(ZeqStatus, zeqsConvert_8u8s_Sfs, (const Zeq8u* pSrc, Zeq8s* pDst, int len, ZeqRoundMode rndMode,
                                         int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_16s8s_Sfs, (const Zeq16s* pSrc, Zeq8s* pDst, int len, ZeqRoundMode rndMode,
                                          int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_32s16s_Sfs, (const Zeq32s* pSrc, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_32s24s_Sfs, (const Zeq32s* pSrc, Zeq24s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_32u24u_Sfs, (const Zeq32u* pSrc, Zeq24u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_64s32s_Sfs, (const Zeq64s* pSrc, Zeq32s* pDst, int len, ZeqRoundMode rndMode,
                                           int scaleFactor));

// ---- From floating point to integers -----------------------------------------------------------

// Times 2^-scaleFactor, rounded as for integers above, then saturated, infinities by their sign. The
// caller's own rounding mode plays no part. In 64f64s a mode without a name rounds toward zero.
//
// A NaN gives 0 if rndMode is ZEQ_ROUND_ZERO or ZEQ_ROUND_NEAR, but the lowest value in 64f16s, 32f24s
// and 32f24u, and the bound of its sign in 64f64s. Don't count on what it gives in other modes.
ZEQAPI(ZeqStatus, zeqsConvert_32f8s_Sfs, (const Zeq32f* pSrc, Zeq8s* pDst, int len, ZeqRoundMode rndMode,
                                          int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_32f8u_Sfs, (const Zeq32f* pSrc, Zeq8u* pDst, int len, ZeqRoundMode rndMode,
                                          int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_32f16s_Sfs, (const Zeq32f* pSrc, Zeq16s* pDst, int len, ZeqRoundMode rndMode,
                                           int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_32f16u_Sfs, (const Zeq32f* pSrc, Zeq16u* pDst, int len, ZeqRoundMode rndMode,
                                           int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_32f24s_Sfs, (const Zeq32f* pSrc, Zeq24s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_32f24u_Sfs, (const Zeq32f* pSrc, Zeq24u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_32f32s_Sfs, (const Zeq32f* pSrc, Zeq32s* pDst, int len, ZeqRoundMode rndMode,
                                           int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_64f8s_Sfs, (const Zeq64f* pSrc, Zeq8s* pDst, int len, ZeqRoundMode rndMode,
                                          int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_64f8u_Sfs, (const Zeq64f* pSrc, Zeq8u* pDst, int len, ZeqRoundMode rndMode,
                                          int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_64f16s_Sfs, (const Zeq64f* pSrc, Zeq16s* pDst, int len, ZeqRoundMode rndMode,
                                           int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_64f16u_Sfs, (const Zeq64f* pSrc, Zeq16u* pDst, int len, ZeqRoundMode rndMode,
                                           int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_64f32s_Sfs, (const Zeq64f* pSrc, Zeq32s* pDst, int len, ZeqRoundMode rndMode,
                                           int scaleFactor));
ZEQAPI(ZeqStatus, zeqsConvert_64f64s_Sfs, (const Zeq64f* pSrc, Zeq64s* pDst, unsigned int len,
                                           ZeqRoundMode rndMode, int scaleFactor));

// ---- To lower precision ------------------------------------------------------------------------

// Rounded in the caller's rounding mode. Infinities and whatever else has no room become the largest
// number of their sign, and a NaN the largest positive one.
ZEQAPI(ZeqStatus, zeqsConvert_64f32f, (const Zeq64f* pSrc, Zeq32f* pDst, int len));

// Half precision, rounded to nearest (ZEQ_ROUND_NEAR) or toward zero (any other mode); ZEQ_ROUND_AWAY is
// an error. To nearest, what has no room becomes infinite; toward zero, the largest number. Halves below
// 0.00006 are rounded twice, with errors up to 0.5001 units of the last place.
ZEQAPI(ZeqStatus, zeqsConvert_16s16f, (const Zeq16s* pSrc, Zeq16f* pDst, int len, ZeqRoundMode rndMode));
ZEQAPI(ZeqStatus, zeqsConvert_32f16f, (const Zeq32f* pSrc, Zeq16f* pDst, int len, ZeqRoundMode rndMode));

// From half precision with a factor, as from other floating-point types; the modes are those above.
ZEQAPI(ZeqStatus, zeqsConvert_16f16s_Sfs, (const Zeq16f* pSrc, Zeq16s* pDst, int len, ZeqRoundMode rndMode,
                                           int scaleFactor));

ZEQ_DECLARATIONS_END

#endif
