// Filters of finite response: single-rate, multi-rate, adaptive and sparse, and their design.
#ifndef ZEQSP_FIR_H
#define ZEQSP_FIR_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- Single-rate filters -------------------------------------------------------------------------

// Each result is the sum of the last tapsLen samples, the newest times the first tap:
//
//     dst[i] = taps[0] * src[i] + taps[1] * src[i - 1] + ... + taps[tapsLen - 1] * src[i - tapsLen + 1]
//
// The road to one:
//
//     int specSize, bufSize;
//     zeqsFIRSRGetSize(tapsLen, ZEQ_TYPE_32F, &specSize, &bufSize);
//     ...memory for both, at any address...
//     zeqsFIRSRInit_32f(taps, tapsLen, ZEQ_ALG_AUTO, spec);
//     zeqsFIRSR_32f(src, dst, len, spec, delayLine, delayLine, buffer);
//
// What stands before src[0] comes from pDlySrc: tapsLen - 1 samples, oldest first, or zeros where it is null.
// pDlyDst, if not null, gets the same for the next call. So a signal may come in pieces of any length, and one
// array may serve as both. The spec may serve any number of signals, also at the same time if each has a buffer
// of its own. Its block stays where it is.
//
// Long filters are faster through the Fourier transform, which spreads an error of about the type's precision,
// relative to the largest samples, over all results. ZEQ_ALG_AUTO takes it where it gains time. With
// ZEQ_ALG_DIRECT a result has the same bits however the signal is split.
typedef struct FIRSRSpec FIRSRSpec;

// The bytes of a spec and of a filter's buffer, for 32f, 32fc, 64f or 64fc. The filters of 16s use specs of 32f,
// those of 16sc specs of 32fc.
ZEQAPI(ZeqStatus, zeqsFIRSRGetSize, (int tapsLen, ZeqDataType dataType, int* pSpecSize, int* pBufSize));

ZEQAPI(ZeqStatus, zeqsFIRSRInit_32f, (const Zeq32f* pTaps, int tapsLen, ZeqAlgType algType, FIRSRSpec* pSpec));
ZEQAPI(ZeqStatus, zeqsFIRSRInit_32fc, (const Zeq32fc* pTaps, int tapsLen, ZeqAlgType algType, FIRSRSpec* pSpec));
ZEQAPI(ZeqStatus, zeqsFIRSRInit_64f, (const Zeq64f* pTaps, int tapsLen, ZeqAlgType algType, FIRSRSpec* pSpec));
ZEQAPI(ZeqStatus, zeqsFIRSRInit_64fc, (const Zeq64fc* pTaps, int tapsLen, ZeqAlgType algType, FIRSRSpec* pSpec));

// The destination may be the source. 16-bit results are rounded to nearest, halves to the even neighbour, and
// saturated; these filters are always direct.
ZEQAPI(ZeqStatus, zeqsFIRSR_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int numIters, FIRSRSpec* pSpec,
                                  const Zeq16s* pDlySrc, Zeq16s* pDlyDst, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsFIRSR_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int numIters, FIRSRSpec* pSpec,
                                   const Zeq16sc* pDlySrc, Zeq16sc* pDlyDst, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsFIRSR_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int numIters, FIRSRSpec* pSpec,
                                  const Zeq32f* pDlySrc, Zeq32f* pDlyDst, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsFIRSR_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int numIters, FIRSRSpec* pSpec,
                                   const Zeq32fc* pDlySrc, Zeq32fc* pDlyDst, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsFIRSR_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int numIters, FIRSRSpec* pSpec,
                                  const Zeq64f* pDlySrc, Zeq64f* pDlyDst, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsFIRSR_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int numIters, FIRSRSpec* pSpec,
                                   const Zeq64fc* pDlySrc, Zeq64fc* pDlyDst, Zeq8u* pBuf));

ZEQ_DECLARATIONS_END

#endif
