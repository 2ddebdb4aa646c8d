// Roots, exponentials, logarithms, arctangents.
#ifndef ZEQSP_VMATH_H
#define ZEQSP_VMATH_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// The errors named below are the largest over all elements, in units of the last place, where the caller
// rounds to nearest. NaNs give NaNs, and infinities their limits.

// ---- Roots -------------------------------------------------------------------------------------

// Correctly rounded. The root of a negative number is a NaN, and the call returns
// ZEQ_WARN_ROOT_OF_NEGATIVE.
ZEQAPI(ZeqStatus, zeqsSqrt_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSqrt_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSqrt_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSqrt_64f_I, (Zeq64f* pSrcDst, int len));

// The root of a complex number whose real part is not negative; its imaginary part has the sign of the
// element's, and that of a negative real number is positive. Error of each part: 2.5.
ZEQAPI(ZeqStatus, zeqsSqrt_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSqrt_32fc_I, (Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSqrt_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSqrt_64fc_I, (Zeq64fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSqrt_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqrt_16sc_ISfs, (Zeq16sc* pSrcDst, int len, int scaleFactor));

// Integer results are rounded to nearest, halves to the even neighbour; a negative number gives 0.
ZEQAPI(ZeqStatus, zeqsSqrt_8u_Sfs, (const Zeq8u* pSrc, Zeq8u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqrt_8u_ISfs, (Zeq8u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqrt_16u_Sfs, (const Zeq16u* pSrc, Zeq16u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqrt_16u_ISfs, (Zeq16u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqrt_16s_Sfs, (const Zeq16s* pSrc, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqrt_16s_ISfs, (Zeq16s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSqrt_32s16s_Sfs, (const Zeq32s* pSrc, Zeq16s* pDst, int len, int scaleFactor));

// The cube root has the sign of the element. Error of 32f: 0.51. A few integer results are off by 1.
ZEQAPI(ZeqStatus, zeqsCubrt_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsCubrt_32s16s_Sfs, (const Zeq32s* pSrc, Zeq16s* pDst, int len, int scaleFactor));

// ---- Exponentials ------------------------------------------------------------------------------

// Errors: 0.99 of 32f; 0.51 of 64f, 0.76 where the result is denormal.
// The last element that overflows gives ZEQ_WARN_OVERFLOW, the last one whose result is denormal or
// too small (0 then) gives ZEQ_WARN_UNDERFLOW; the later of the two decides.
ZEQAPI(ZeqStatus, zeqsExp_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsExp_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsExp_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsExp_64f_I, (Zeq64f* pSrcDst, int len));

// Integer results are rounded to nearest, halves upwards.
ZEQAPI(ZeqStatus, zeqsExp_16s_Sfs, (const Zeq16s* pSrc, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsExp_16s_ISfs, (Zeq16s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsExp_32s_Sfs, (const Zeq32s* pSrc, Zeq32s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsExp_32s_ISfs, (Zeq32s* pSrcDst, int len, int scaleFactor));

// ---- Logarithms --------------------------------------------------------------------------------

// Errors: 0.995 of 32f, 0.75 of 64f.
// Zero gives minus infinity and ZEQ_WARN_LOG_OF_ZERO, a negative number gives a NaN and
// ZEQ_WARN_LOG_OF_NEGATIVE; the last such element decides.
ZEQAPI(ZeqStatus, zeqsLn_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsLn_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsLn_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsLn_64f_I, (Zeq64f* pSrcDst, int len));

// Among integers, zero and negative numbers give the lowest value of the type, and the first of them
// decides the status. From factor 0 on, the 32-bit form rounds the logarithm first and then shifts it right.
ZEQAPI(ZeqStatus, zeqsLn_16s_Sfs, (const Zeq16s* pSrc, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsLn_16s_ISfs, (Zeq16s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsLn_32s_Sfs, (const Zeq32s* pSrc, Zeq32s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsLn_32s_ISfs, (Zeq32s* pSrcDst, int len, int scaleFactor));

// The logarithm of the product of all elements, which itself may be out of range. The first element that
// is zero, negative or a NaN decides: it gives minus infinity and ZEQ_WARN_LOG_OF_ZERO, a NaN and
// ZEQ_WARN_LOG_OF_NEGATIVE, or a NaN.
ZEQAPI(ZeqStatus, zeqsSumLn_16s32f, (const Zeq16s* pSrc, int len, Zeq32f* pSum));
ZEQAPI(ZeqStatus, zeqsSumLn_32f, (const Zeq32f* pSrc, int len, Zeq32f* pSum));
ZEQAPI(ZeqStatus, zeqsSumLn_32f64f, (const Zeq32f* pSrc, int len, Zeq64f* pSum));
ZEQAPI(ZeqStatus, zeqsSumLn_64f, (const Zeq64f* pSrc, int len, Zeq64f* pSum));

// ---- Arctangents -------------------------------------------------------------------------------

// In radians, from -pi/2 to pi/2. Errors: 1.2.
ZEQAPI(ZeqStatus, zeqsArctan_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsArctan_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsArctan_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsArctan_64f_I, (Zeq64f* pSrcDst, int len));

ZEQ_DECLARATIONS_END

#endif
