// Signals at another sampling rate.
#ifndef ZEQSP_RESAMPLE_H
#define ZEQSP_RESAMPLE_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- Whole factors -------------------------------------------------------------------------------

// SampleDown keeps every factor-th element, beginning with that at *pPhase; SampleUp puts factor - 1 zeros between
// elements, the first of which goes to *pPhase: its results are srcLen * factor elements, apart from the source.
// Neither filters: to decimate or upsample a signal, take the multi-rate filters of fir.h. *pDstLen tells how many
// elements were written, and *pPhase is right for the next piece of the signal.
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

// ---- Any factor ----------------------------------------------------------------------------------

// A filter of `window` samples, known at nStep places between each two and interpolated. rollf is where it ends
// the pass band, relative to half the lower sampling rate, and alpha, from 1 to some 700, the steepness of its
// Kaiser window: more rejects better, and makes the way down wider. 80 samples, 256 places, 0.92 and 9 suit music.
// ZEQ_HINT_ACCURATE keeps the filter of 16-bit signals in single precision. A spec stays where it is.
//
// The factor is the new rate over the old. *pTime is where the next result stands, in elements from pSrc on. A
// call makes the results for len elements, beginning with that at the whole part of *pTime, multiplies them by
// norm, and leaves the time of the next one. Before and after these elements there must be window / 2 + 1 /
// nStep others, for factors below 1 divided by the factor, rounded up. The destination lies apart, and has room
// for len * factor elements and 2 more.
//
// A signal may come in pieces: before the next call, pSrc moves on by the whole part of *pTime, not by len, and
// *pTime loses as much, as in examples/resample.c.
typedef struct ResamplePolyphaseSpec ResamplePolyphaseSpec;

ZEQAPI(ZeqStatus, zeqsResamplePolyphaseGetSize_16s, (Zeq32f window, int nStep, int* pSize, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsResamplePolyphaseGetSize_32f, (Zeq32f window, int nStep, int* pSize, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsResamplePolyphaseInit_16s, (Zeq32f window, int nStep, Zeq32f rollf, Zeq32f alpha,
                                                  ResamplePolyphaseSpec* pSpec, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsResamplePolyphaseInit_32f, (Zeq32f window, int nStep, Zeq32f rollf, Zeq32f alpha,
                                                  ResamplePolyphaseSpec* pSpec, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsResamplePolyphase_16s, (const Zeq16s* pSrc, int len, Zeq16s* pDst, Zeq64f factor,
                                              Zeq32f norm, Zeq64f* pTime, int* pOutlen,
                                              const ResamplePolyphaseSpec* pSpec));
ZEQAPI(ZeqStatus, zeqsResamplePolyphase_32f, (const Zeq32f* pSrc, int len, Zeq32f* pDst, Zeq64f factor,
                                              Zeq32f norm, Zeq64f* pTime, int* pOutlen,
                                              const ResamplePolyphaseSpec* pSpec));

// ---- Ratios --------------------------------------------------------------------------------------

// The same for a ratio of two whole numbers, ten times as fast: a filter of len samples, rounded up to a multiple
// of 4, for each place where a result can stand. There are as many as outRate is without a common divisor of both
// rates. GetSize gives both numbers as *pLen and *pHeight. Half of *pLen elements must be there before the one at
// *pTime, and after the len elements from there on. This filter grows no longer for lower rates: give it inRate /
// outRate times as many samples there. ZEQ_HINT_ACCURATE adds up in double precision.
typedef struct ResamplePolyphaseFixedSpec ResamplePolyphaseFixedSpec;

ZEQAPI(ZeqStatus, zeqsResamplePolyphaseFixedGetSize_16s, (int inRate, int outRate, int len, int* pSize,
                                                          int* pLen, int* pHeight, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsResamplePolyphaseFixedGetSize_32f, (int inRate, int outRate, int len, int* pSize,
                                                          int* pLen, int* pHeight, ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsResamplePolyphaseFixedInit_16s, (int inRate, int outRate, int len, Zeq32f rollf,
                                                       Zeq32f alpha, ResamplePolyphaseFixedSpec* pSpec,
                                                       ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsResamplePolyphaseFixedInit_32f, (int inRate, int outRate, int len, Zeq32f rollf,
                                                       Zeq32f alpha, ResamplePolyphaseFixedSpec* pSpec,
                                                       ZeqHint hint));
ZEQAPI(ZeqStatus, zeqsResamplePolyphaseFixed_16s, (const Zeq16s* pSrc, int len, Zeq16s* pDst, Zeq32f norm,
                                                   Zeq64f* pTime, int* pOutlen,
                                                   const ResamplePolyphaseFixedSpec* pSpec));
ZEQAPI(ZeqStatus, zeqsResamplePolyphaseFixed_32f, (const Zeq32f* pSrc, int len, Zeq32f* pDst, Zeq32f norm,
                                                   Zeq64f* pTime, int* pOutlen,
                                                   const ResamplePolyphaseFixedSpec* pSpec));

// The filters, to be read or replaced: `height` rows of *pLen + 4 elements, or fewer, each `step` behind the last.
// 16384 stands for 1 in those of 16 bits.
ZEQAPI(ZeqStatus, zeqsResamplePolyphaseGetFixedFilter_16s, (Zeq16s* pDst, int step, int height,
                                                            const ResamplePolyphaseFixedSpec* pSpec));
ZEQAPI(ZeqStatus, zeqsResamplePolyphaseGetFixedFilter_32f, (Zeq32f* pDst, int step, int height,
                                                            const ResamplePolyphaseFixedSpec* pSpec));
ZEQAPI(ZeqStatus, zeqsResamplePolyphaseSetFixedFilter_16s, (const Zeq16s* pSrc, int step, int height,
                                                            ResamplePolyphaseFixedSpec* pSpec));
ZEQAPI(ZeqStatus, zeqsResamplePolyphaseSetFixedFilter_32f, (const Zeq32f* pSrc, int step, int height,
                                                            ResamplePolyphaseFixedSpec* pSpec));

ZEQ_DECLARATIONS_END

#endif
