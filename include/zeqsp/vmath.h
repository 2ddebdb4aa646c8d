// Roots, exponentials, logarithms, arctangents.
#ifndef ZEQSP_VMATH_H
#define ZEQSP_VMATH_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- Roots -------------------------------------------------------------------------------------

// The root of a negative number is a NaN, and the call returns ZEQ_WARN_ROOT_OF_NEGATIVE.
ZEQAPI(ZeqStatus, zeqsSqrt_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSqrt_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSqrt_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSqrt_64f_I, (Zeq64f* pSrcDst, int len));

ZEQAPI(ZeqStatus, zeqsCubrt_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));

// ---- Exponentials ------------------------------------------------------------------------------

// The last element that overflows gives ZEQ_WARN_OVERFLOW, the last one whose result is denormal or
// too small gives ZEQ_WARN_UNDERFLOW; the later of the two decides.
ZEQAPI(ZeqStatus, zeqsExp_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsExp_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsExp_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsExp_64f_I, (Zeq64f* pSrcDst, int len));

// ---- Logarithms --------------------------------------------------------------------------------

// Zero gives minus infinity and ZEQ_WARN_LOG_OF_ZERO, a negative number gives a NaN and
// ZEQ_WARN_LOG_OF_NEGATIVE; the last such element decides.
ZEQAPI(ZeqStatus, zeqsLn_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsLn_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsLn_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsLn_64f_I, (Zeq64f* pSrcDst, int len));

ZEQ_DECLARATIONS_END

#endif
