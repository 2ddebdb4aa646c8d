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
// of its own. Its block stays where it is; the taps are copied. Complex signals take complex taps, which
// zeqsRealToCplx_32f(taps, NULL, complexTaps, tapsLen) makes of real ones.
//
// Long filters are faster through the Fourier transform, which spreads an error of about the type's precision,
// relative to the largest samples, over all results, and a NaN or an infinity over some before it as well. Every
// call costs a whole transform there, so pieces should be longer than the filter. ZEQ_ALG_AUTO goes this way where
// it gains time. With ZEQ_ALG_DIRECT a result has the same bits however the signal is split.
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

// ---- Multi-rate filters --------------------------------------------------------------------------

// Filters that decimate and upsample: a signal's rate times upFactor / downFactor. One iteration takes downFactor
// samples and makes upFactor:
//
//     dst[m] = sum of taps[j] * up[m * downFactor + downPhase - j]
//
// where up[k * upFactor + upPhase] is src[k], and all other elements of up are zeros, which cost nothing. Phases
// are smaller than their factors. The signal keeps its level where the taps add up to upFactor.
//
// A spec is made and used as that of a single-rate filter. The delay line has
//
//     (tapsLen + upFactor - 1) / upFactor
//
// samples, oldest first; where both factors are 1, its first one has no meaning.
typedef struct FIRMRSpec FIRMRSpec;

ZEQAPI(ZeqStatus, zeqsFIRMRGetSize, (int tapsLen, int upFactor, int downFactor, ZeqDataType dataType,
                                     int* pSpecSize, int* pBufSize));

ZEQAPI(ZeqStatus, zeqsFIRMRInit_32f, (const Zeq32f* pTaps, int tapsLen, int upFactor, int upPhase,
                                      int downFactor, int downPhase, FIRMRSpec* pSpec));
ZEQAPI(ZeqStatus, zeqsFIRMRInit_32fc, (const Zeq32fc* pTaps, int tapsLen, int upFactor, int upPhase,
                                       int downFactor, int downPhase, FIRMRSpec* pSpec));
ZEQAPI(ZeqStatus, zeqsFIRMRInit_64f, (const Zeq64f* pTaps, int tapsLen, int upFactor, int upPhase,
                                      int downFactor, int downPhase, FIRMRSpec* pSpec));
ZEQAPI(ZeqStatus, zeqsFIRMRInit_64fc, (const Zeq64fc* pTaps, int tapsLen, int upFactor, int upPhase,
                                       int downFactor, int downPhase, FIRMRSpec* pSpec));

// The destination may be the source: the array has room for the longer of the two then, and what lies behind the
// results stays. 16-bit results are rounded to nearest, halves to the even neighbour, and saturated. Their factors
// go up to 4096 for 16s and 2048 for 16sc.
ZEQAPI(ZeqStatus, zeqsFIRMR_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int numIters, FIRMRSpec* pSpec,
                                  const Zeq16s* pDlySrc, Zeq16s* pDlyDst, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsFIRMR_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int numIters, FIRMRSpec* pSpec,
                                   const Zeq16sc* pDlySrc, Zeq16sc* pDlyDst, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsFIRMR_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int numIters, FIRMRSpec* pSpec,
                                  const Zeq32f* pDlySrc, Zeq32f* pDlyDst, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsFIRMR_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int numIters, FIRMRSpec* pSpec,
                                   const Zeq32fc* pDlySrc, Zeq32fc* pDlyDst, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsFIRMR_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int numIters, FIRMRSpec* pSpec,
                                  const Zeq64f* pDlySrc, Zeq64f* pDlyDst, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsFIRMR_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int numIters, FIRMRSpec* pSpec,
                                   const Zeq64fc* pDlySrc, Zeq64fc* pDlyDst, Zeq8u* pBuf));

// ---- Adaptive filters ----------------------------------------------------------------------------

// A filter that learns: with h for its taps, for each element in turn
//
//     dst[i] = sum of h[k] * src[i - k]
//     h[k] += 2 * mu * (ref[i] - dst[i]) * src[i - k]
//
// Init makes the state in a block of GetStateSize bytes, which then stays where it is; the number behind tapsLen
// has no meaning. Taps and delay line may be null, for zeros. The same bits come out however a signal is cut into
// calls. pDst may be pRef, and pSrc. A NaN or an infinity gets into the taps, and stays until the next Init.
//
// The delay line is a ring of the last tapsLen elements, the oldest at dlyIndex.
typedef struct FIRLMSState FIRLMSState;

ZEQAPI(ZeqStatus, zeqsFIRLMSGetStateSize_32f, (int tapsLen, int reserved, int* pSize));
ZEQAPI(ZeqStatus, zeqsFIRLMSGetStateSize32f_16s, (int tapsLen, int reserved, int* pSize));
ZEQAPI(ZeqStatus, zeqsFIRLMSInit_32f, (FIRLMSState** ppState, const Zeq32f* pTaps, int tapsLen,
                                       const Zeq32f* pDlyLine, int dlyIndex, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFIRLMSInit32f_16s, (FIRLMSState** ppState, const Zeq32f* pTaps, int tapsLen,
                                          const Zeq16s* pDlyLine, int dlyIndex, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFIRLMS_32f, (const Zeq32f* pSrc, const Zeq32f* pRef, Zeq32f* pDst, int len, Zeq32f mu,
                                   FIRLMSState* pState));
ZEQAPI(ZeqStatus, zeqsFIRLMS32f_16s, (const Zeq16s* pSrc, const Zeq16s* pRef, Zeq16s* pDst, int len, Zeq32f mu,
                                      FIRLMSState* pState));
ZEQAPI(ZeqStatus, zeqsFIRLMSGetTaps_32f, (const FIRLMSState* pState, Zeq32f* pTaps));
ZEQAPI(ZeqStatus, zeqsFIRLMSGetTaps32f_16s, (const FIRLMSState* pState, Zeq32f* pTaps));
ZEQAPI(ZeqStatus, zeqsFIRLMSGetDlyLine_32f, (const FIRLMSState* pState, Zeq32f* pDlyLine, int* pDlyIndex));
ZEQAPI(ZeqStatus, zeqsFIRLMSGetDlyLine32f_16s, (const FIRLMSState* pState, Zeq16s* pDlyLine, int* pDlyIndex));
ZEQAPI(ZeqStatus, zeqsFIRLMSSetDlyLine_32f, (FIRLMSState* pState, const Zeq32f* pDlyLine, int dlyIndex));
ZEQAPI(ZeqStatus, zeqsFIRLMSSetDlyLine32f_16s, (FIRLMSState* pState, const Zeq16s* pDlyLine, int dlyIndex));

// ---- Sparse filters ------------------------------------------------------------------------------

// dst[i] = sum of taps[k] * src[i - position[k]], for filters most of whose taps are zero. Positions rise from 0
// or more; the last one is the order. The delay line has as many elements, the newest first, and may be null for
// zeros. pDst lies apart from pSrc.
typedef struct FIRSparseState FIRSparseState;

ZEQAPI(ZeqStatus, zeqsFIRSparseGetStateSize_32f, (int nzTapsLen, int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsFIRSparseInit_32f, (FIRSparseState** ppState, const Zeq32f* pNZTaps,
                                          const Zeq32s* pNZTapPos, int nzTapsLen, const Zeq32f* pDlyLine,
                                          Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFIRSparse_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, FIRSparseState* pState));
ZEQAPI(ZeqStatus, zeqsFIRSparseGetDlyLine_32f, (const FIRSparseState* pState, Zeq32f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsFIRSparseSetDlyLine_32f, (FIRSparseState* pState, const Zeq32f* pDlyLine));

// ---- Design --------------------------------------------------------------------------------------

// The taps of a filter for one band, its edges relative to the sampling rate, above 0 and below 0.5: others give
// ZEQ_ERR_LENGTH. At an edge the gain is 0.5. The phase is linear: a signal is delayed by (tapsLen - 1) / 2
// elements. There are 5 taps or more; the more there are, the steeper the edges. High-passes and band-stops take
// an odd number: an even one turns the phase by a quarter in the first, and stops 0.5 as well in the second.
//
// The window decides how far the rest is rejected: by 25 dB, 61, 53 and 44 dB in the order below, and by 21
// without one. ZEQ_WIN_BLACKMAN is the window of zeqsWinBlackmanOpt. With doNormal, the gain is 1 at 0, at 0.5 or
// in the middle of the band.
typedef int ZeqWinType;             // any other value: none
enum { ZEQ_WIN_BARTLETT = 0, ZEQ_WIN_BLACKMAN = 1, ZEQ_WIN_HAMMING = 2, ZEQ_WIN_HANN = 3 };

ZEQAPI(ZeqStatus, zeqsFIRGenGetBufferSize, (int tapsLen, int* pSize));
ZEQAPI(ZeqStatus, zeqsFIRGenLowpass_64f, (Zeq64f rFreq, Zeq64f* pTaps, int tapsLen, ZeqWinType winType,
                                          int doNormal, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFIRGenHighpass_64f, (Zeq64f rFreq, Zeq64f* pTaps, int tapsLen, ZeqWinType winType,
                                           int doNormal, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFIRGenBandpass_64f, (Zeq64f rLowFreq, Zeq64f rHighFreq, Zeq64f* pTaps, int tapsLen,
                                           ZeqWinType winType, int doNormal, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsFIRGenBandstop_64f, (Zeq64f rLowFreq, Zeq64f rHighFreq, Zeq64f* pTaps, int tapsLen,
                                           ZeqWinType winType, int doNormal, Zeq8u* pBuffer));

ZEQ_DECLARATIONS_END

#endif
