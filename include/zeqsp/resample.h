// Signals at another sampling rate.
#ifndef ZEQSP_RESAMPLE_H
#define ZEQSP_RESAMPLE_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- Whole factors -------------------------------------------------------------------------------

// SampleDown keeps every factor-th element, beginning with that at *pPhase; SampleUp puts factor - 1 zeros between
// elements, the first of which goes to *pPhase. Neither filters. *pDstLen tells how many elements were written, and
// *pPhase is right for the next piece of the signal.
ZEQAPI(ZeqStatus, zeqsSampleDown_16s, (const Zeq16s* pSrc, int srcLen, Zeq16s* pDst, int* pDstLen, int factor,
                                       int* pPhase));
ZEQAPI(ZeqStatus, zeqsSampleDown_16sc, (const Zeq16sc* pSrc, int srcLen, Zeq16sc* pDst, int* pDstLen,
                                        int factor, int* pPhase));
ZEQAPI(ZeqStatus, zeqsSampleDown_32f, (const Zeq32f* pSrc, int srcLen, Zeq32f* pDst, int* pDstLen, int factor,
                                       int* pPhase));
ZEQAPI(ZeqStatus, zeqsSampleDown_32fc, (const Zeq32fc* pSrc, int srcLen, Zeq32fc* pDst, int* pDstLen,
                                        int factor, int* pPhase));
ZEQAPI(ZeqStatus, zeqsSampleDown_64f, (const Zeq64f* pSrc, int srcLen, Zeq64f* pDst, int* pDstLen, int factor,
                                       int* pPhase));
ZEQAPI(ZeqStatus, zeqsSampleDown_64fc, (const Zeq64fc* pSrc, int srcLen, Zeq64fc* pDst, int* pDstLen,
                                        int factor, int* pPhase));
ZEQAPI(ZeqStatus, zeqsSampleUp_16s, (const Zeq16s* pSrc, int srcLen, Zeq16s* pDst, int* pDstLen, int factor,
                                     int* pPhase));
ZEQAPI(ZeqStatus, zeqsSampleUp_16sc, (const Zeq16sc* pSrc, int srcLen, Zeq16sc* pDst, int* pDstLen, int factor,
                                      int* pPhase));
ZEQAPI(ZeqStatus, zeqsSampleUp_32f, (const Zeq32f* pSrc, int srcLen, Zeq32f* pDst, int* pDstLen, int factor,
                                     int* pPhase));
ZEQAPI(ZeqStatus, zeqsSampleUp_32fc, (const Zeq32fc* pSrc, int srcLen, Zeq32fc* pDst, int* pDstLen, int factor,
                                      int* pPhase));
ZEQAPI(ZeqStatus, zeqsSampleUp_64f, (const Zeq64f* pSrc, int srcLen, Zeq64f* pDst, int* pDstLen, int factor,
                                     int* pPhase));
ZEQAPI(ZeqStatus, zeqsSampleUp_64fc, (const Zeq64fc* pSrc, int srcLen, Zeq64fc* pDst, int* pDstLen, int factor,
                                      int* pPhase));

ZEQ_DECLARATIONS_END

#endif
