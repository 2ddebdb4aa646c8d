// Signals and random numbers.
#ifndef ZEQSP_GENERATORS_H
#define ZEQSP_GENERATORS_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- Tones ---------------------------------------------------------------------------------------

// Element n becomes magn cos(phase + 2 pi rFreq n), and for complex elements that plus i times the sine. rFreq
// is the frequency relative to the sampling rate, from 0 to below 0.5, for complex elements to below 1; the phase
// is *pPhase, from 0 to below 2 pi. The call leaves the phase there with which the next one goes on.
//
// ZEQ_HINT_FAST computes in the precision of the elements, and rounds integers by the caller's rounding mode; any
// other hint computes in double precision, and rounds integers toward zero.
ZEQAPI(ZeqStatus, zeqsTone_16s, (Zeq16s* pDst, int len, Zeq16s magn, Zeq32f rFreq,
                                 Zeq32f* pPhase, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsTone_16sc, (Zeq16sc* pDst, int len, Zeq16s magn, Zeq32f rFreq,
                                  Zeq32f* pPhase, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsTone_32f, (Zeq32f* pDst, int len, Zeq32f magn, Zeq32f rFreq,
                                 Zeq32f* pPhase, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsTone_32fc, (Zeq32fc* pDst, int len, Zeq32f magn, Zeq32f rFreq,
                                  Zeq32f* pPhase, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsTone_64f, (Zeq64f* pDst, int len, Zeq64f magn, Zeq64f rFreq,
                                 Zeq64f* pPhase, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsTone_64fc, (Zeq64fc* pDst, int len, Zeq64f magn, Zeq64f rFreq,
                                  Zeq64f* pPhase, ZeqHint hint));

ZEQ_DECLARATIONS_END

#endif
