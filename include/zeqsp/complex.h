// Complex vectors and packed spectra.
#ifndef ZEQSP_COMPLEX_H
#define ZEQSP_COMPLEX_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// zeqsMagnitude
ZEQAPI(ZeqStatus, zeqsMagnitude_16s_Sfs, (const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMagnitude_16s32f, (const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMagnitude_32f, (const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMagnitude_64f, (const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMagnitude_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMagnitude_16sc32f, (const Zeq16sc* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMagnitude_32sc_Sfs, (const Zeq32sc* pSrc, Zeq32s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMagnitude_32fc, (const Zeq32fc* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMagnitude_64fc, (const Zeq64fc* pSrc, Zeq64f* pDst, int len));

// zeqsPhase
ZEQAPI(ZeqStatus, zeqsPhase_16s_Sfs, (const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsPhase_16s32f, (const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPhase_32f, (const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPhase_64f, (const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPhase_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsPhase_16sc32f, (const Zeq16sc* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPhase_32fc, (const Zeq32fc* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPhase_64fc, (const Zeq64fc* pSrc, Zeq64f* pDst, int len));

// zeqsCartToPolar
ZEQAPI(ZeqStatus, zeqsCartToPolar_32f, (const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pMagnitudes, Zeq32f* pPhases, int len));
ZEQAPI(ZeqStatus, zeqsCartToPolar_64f, (const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pMagnitudes, Zeq64f* pPhases, int len));
ZEQAPI(ZeqStatus, zeqsCartToPolar_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16s* pMagnitudes, Zeq16s* pPhases, int len, int magnitudeScaleFactor, int phaseScaleFactor));
ZEQAPI(ZeqStatus, zeqsCartToPolar_32fc, (const Zeq32fc* pSrc, Zeq32f* pMagnitudes, Zeq32f* pPhases, int len));
ZEQAPI(ZeqStatus, zeqsCartToPolar_64fc, (const Zeq64fc* pSrc, Zeq64f* pMagnitudes, Zeq64f* pPhases, int len));

// zeqsPolarToCart
ZEQAPI(ZeqStatus, zeqsPolarToCart_32f, (const Zeq32f* pMagnitudes, const Zeq32f* pPhases, Zeq32f* pDstRe, Zeq32f* pDstIm, int len));
ZEQAPI(ZeqStatus, zeqsPolarToCart_64f, (const Zeq64f* pMagnitudes, const Zeq64f* pPhases, Zeq64f* pDstRe, Zeq64f* pDstIm, int len));
ZEQAPI(ZeqStatus, zeqsPolarToCart_16sc_Sfs, (const Zeq16s* pMagnitudes, const Zeq16s* pPhases, Zeq16sc* pDst, int len, int magnitudeScaleFactor, int phaseScaleFactor));
ZEQAPI(ZeqStatus, zeqsPolarToCart_32fc, (const Zeq32f* pMagnitudes, const Zeq32f* pPhases, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPolarToCart_64fc, (const Zeq64f* pMagnitudes, const Zeq64f* pPhases, Zeq64fc* pDst, int len));

ZEQ_DECLARATIONS_END

#endif
