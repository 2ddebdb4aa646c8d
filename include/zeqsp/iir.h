// Recursive filters and their design.
#ifndef ZEQSP_IIR_H
#define ZEQSP_IIR_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// A recursive filter computes its outputs from past outputs as well as from inputs:
//
//     y[n] = b0 x[n] + b1 x[n-1] + ... - a1 y[n-1] - a2 y[n-2] - ...
//
// It is given by its taps b0 ... bN, a0 ... aN, all of which are divided by a0, or as a cascade of stages of
// order 2 (BiQuad), with b0, b1, b2, a0, a1, a2 for each. High orders are far more exact as cascades.
//
//     int size;
//     zeqsIIRGetStateSize_BiQuad_32f(numStages, &size);
//     ...memory for the state, at any address...
//     zeqsIIRInit_BiQuad_32f(&state, taps, numStages, NULL, block);
//     zeqsIIR_32f(src, dst, len, state);          // as often as there is signal
//
// The state remembers the signal from call to call, so that it can be cut into calls of any lengths. It stays
// where it is, and serves one call at a time; the taps are copied. The element types in a name are those of the
// samples; where there are two, the first is that of the taps and of the arithmetic: 64f_16s filters 16-bit
// samples in double precision.
//
// A NaN or an infinity stays in a filter until SetDlyLine with a null pointer. After the sound has stopped, a
// filter goes on in denormal numbers, which many processors compute slowly: switch flush-to-zero and
// denormals-are-zero on in threads that filter.
typedef struct IIRState IIRState;

// ---- Sizes and states ----------------------------------------------------------------------------

// The bytes that a state needs. An order or number of stages below 1, or too large for any memory, gives
// ZEQ_ERR_FILTER_ORDER.
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize_32f, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize_64f, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize_32fc, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize_64fc, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64f_32f, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64fc_32fc, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize32f_16s, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64f_16s, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64f_32s, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize32fc_16sc, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64fc_16sc, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64fc_32sc, (int order, int* pSize));

ZEQAPI(ZeqStatus, zeqsIIRGetStateSize_BiQuad_32f, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize_BiQuad_64f, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize_BiQuad_32fc, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize_BiQuad_64fc, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64f_BiQuad_32f, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64fc_BiQuad_32fc, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize32f_BiQuad_16s, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64f_BiQuad_16s, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64f_BiQuad_32s, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize32fc_BiQuad_16sc, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64fc_BiQuad_16sc, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64fc_BiQuad_32sc, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize_BiQuad_DF1_32f, (int numStages, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRGetStateSize64f_BiQuad_DF1_32s, (int numStages, int* pSize));

// Makes a state in the block and hands out its address. Without a delay line, the filter starts at rest. An a0 of
// zero gives ZEQ_ERR_ZERO_DIVISOR, and so does a b0 of zero in a stage.
ZEQAPI(ZeqStatus, zeqsIIRInit_32f, (IIRState** ppState, const Zeq32f* pTaps, int order,
                                    const Zeq32f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit_64f, (IIRState** ppState, const Zeq64f* pTaps, int order,
                                    const Zeq64f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit_32fc, (IIRState** ppState, const Zeq32fc* pTaps, int order,
                                     const Zeq32fc* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit_64fc, (IIRState** ppState, const Zeq64fc* pTaps, int order,
                                     const Zeq64fc* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64f_32f, (IIRState** ppState, const Zeq64f* pTaps, int order,
                                       const Zeq64f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64fc_32fc, (IIRState** ppState, const Zeq64fc* pTaps, int order,
                                         const Zeq64fc* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit32f_16s, (IIRState** ppState, const Zeq32f* pTaps, int order,
                                       const Zeq32f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64f_16s, (IIRState** ppState, const Zeq64f* pTaps, int order,
                                       const Zeq64f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64f_32s, (IIRState** ppState, const Zeq64f* pTaps, int order,
                                       const Zeq64f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit32fc_16sc, (IIRState** ppState, const Zeq32fc* pTaps, int order,
                                         const Zeq32fc* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64fc_16sc, (IIRState** ppState, const Zeq64fc* pTaps, int order,
                                         const Zeq64fc* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64fc_32sc, (IIRState** ppState, const Zeq64fc* pTaps, int order,
                                         const Zeq64fc* pDlyLine, Zeq8u* pBuf));

ZEQAPI(ZeqStatus, zeqsIIRInit_BiQuad_32f, (IIRState** ppState, const Zeq32f* pTaps, int numStages,
                                           const Zeq32f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit_BiQuad_64f, (IIRState** ppState, const Zeq64f* pTaps, int numStages,
                                           const Zeq64f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit_BiQuad_32fc, (IIRState** ppState, const Zeq32fc* pTaps, int numStages,
                                            const Zeq32fc* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit_BiQuad_64fc, (IIRState** ppState, const Zeq64fc* pTaps, int numStages,
                                            const Zeq64fc* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64f_BiQuad_32f, (IIRState** ppState, const Zeq64f* pTaps, int numStages,
                                              const Zeq64f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64fc_BiQuad_32fc, (IIRState** ppState, const Zeq64fc* pTaps, int numStages,
                                                const Zeq64fc* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit32f_BiQuad_16s, (IIRState** ppState, const Zeq32f* pTaps, int numStages,
                                              const Zeq32f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64f_BiQuad_16s, (IIRState** ppState, const Zeq64f* pTaps, int numStages,
                                              const Zeq64f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64f_BiQuad_32s, (IIRState** ppState, const Zeq64f* pTaps, int numStages,
                                              const Zeq64f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit32fc_BiQuad_16sc, (IIRState** ppState, const Zeq32fc* pTaps, int numStages,
                                                const Zeq32fc* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64fc_BiQuad_16sc, (IIRState** ppState, const Zeq64fc* pTaps, int numStages,
                                                const Zeq64fc* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64fc_BiQuad_32sc, (IIRState** ppState, const Zeq64fc* pTaps, int numStages,
                                                const Zeq64fc* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit_BiQuad_DF1_32f, (IIRState** ppState, const Zeq32f* pTaps, int numStages,
                                               const Zeq32f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRInit64f_BiQuad_DF1_32s, (IIRState** ppState, const Zeq64f* pTaps, int numStages,
                                                  const Zeq32s* pDlyLine, Zeq8u* pBuf));

// ---- Filtering -----------------------------------------------------------------------------------

// Filters len samples. The state may be of any form that has these types. A state of other types gives
// ZEQ_ERR_SPEC.
ZEQAPI(ZeqStatus, zeqsIIR_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIR_32f_I, (Zeq32f* pSrcDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIR_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIR_64f_I, (Zeq64f* pSrcDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIR_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIR_32fc_I, (Zeq32fc* pSrcDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIR_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIR_64fc_I, (Zeq64fc* pSrcDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIR64f_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIR64f_32f_I, (Zeq32f* pSrcDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIR64fc_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIR64fc_32fc_I, (Zeq32fc* pSrcDst, int len, IIRState* pState));

// The same for integer samples: results are multiplied by 2^-scaleFactor, rounded in the caller's rounding mode
// and saturated. The state keeps them as they were before that.
ZEQAPI(ZeqStatus, zeqsIIR32f_16s_Sfs, (const Zeq16s* pSrc, Zeq16s* pDst, int len, IIRState* pState,
                                       int scaleFactor));
ZEQAPI(ZeqStatus, zeqsIIR32f_16s_ISfs, (Zeq16s* pSrcDst, int len, IIRState* pState, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsIIR64f_16s_Sfs, (const Zeq16s* pSrc, Zeq16s* pDst, int len, IIRState* pState,
                                       int scaleFactor));
ZEQAPI(ZeqStatus, zeqsIIR64f_16s_ISfs, (Zeq16s* pSrcDst, int len, IIRState* pState, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsIIR64f_32s_Sfs, (const Zeq32s* pSrc, Zeq32s* pDst, int len, IIRState* pState,
                                       int scaleFactor));
ZEQAPI(ZeqStatus, zeqsIIR64f_32s_ISfs, (Zeq32s* pSrcDst, int len, IIRState* pState, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsIIR32fc_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len, IIRState* pState,
                                         int scaleFactor));
ZEQAPI(ZeqStatus, zeqsIIR32fc_16sc_ISfs, (Zeq16sc* pSrcDst, int len, IIRState* pState, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsIIR64fc_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len, IIRState* pState,
                                         int scaleFactor));
ZEQAPI(ZeqStatus, zeqsIIR64fc_16sc_ISfs, (Zeq16sc* pSrcDst, int len, IIRState* pState, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsIIR64fc_32sc_Sfs, (const Zeq32sc* pSrc, Zeq32sc* pDst, int len, IIRState* pState,
                                         int scaleFactor));
ZEQAPI(ZeqStatus, zeqsIIR64fc_32sc_ISfs, (Zeq32sc* pSrcDst, int len, IIRState* pState, int scaleFactor));

// Several channels of the same length, each with a state of its own, all of the same form: cascades, or for 32s
// any. Two of 32f take a fifth more time than one. Where a channel's pointers or state are wrong, the pairs of
// channels before it have been filtered.
ZEQAPI(ZeqStatus, zeqsIIR_32f_P, (const Zeq32f* const* ppSrc, Zeq32f* const* ppDst, int len, int nChannels,
                                  IIRState* const* ppState));
ZEQAPI(ZeqStatus, zeqsIIR_32f_IP, (Zeq32f* const* ppSrcDst, int len, int nChannels,
                                   IIRState* const* ppState));
ZEQAPI(ZeqStatus, zeqsIIR64f_32s_PSfs, (const Zeq32s* const* ppSrc, Zeq32s* const* ppDst, int len,
                                        int nChannels, IIRState* const* ppState, const int* pScaleFactor));
ZEQAPI(ZeqStatus, zeqsIIR64f_32s_IPSfs, (Zeq32s* const* ppSrcDst, int len, int nChannels,
                                         IIRState* const* ppState, const int* pScaleFactor));

// ---- Delay lines ---------------------------------------------------------------------------------

// What a filter remembers of its signal, to store it and to go on from there later. An order N has N values, what
// past samples add to each of the next N outputs; a stage has two in the same way. DF1 stages have four, their
// last inputs and outputs: x[n-2], x[n-1], y[n-2], y[n-1].
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine_32f, (const IIRState* pState, Zeq32f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine_64f, (const IIRState* pState, Zeq64f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine_32fc, (const IIRState* pState, Zeq32fc* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine_64fc, (const IIRState* pState, Zeq64fc* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine64f_32f, (const IIRState* pState, Zeq64f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine64fc_32fc, (const IIRState* pState, Zeq64fc* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine32f_16s, (const IIRState* pState, Zeq32f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine64f_16s, (const IIRState* pState, Zeq64f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine64f_32s, (const IIRState* pState, Zeq64f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine32fc_16sc, (const IIRState* pState, Zeq32fc* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine64fc_16sc, (const IIRState* pState, Zeq64fc* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine64fc_32sc, (const IIRState* pState, Zeq64fc* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRGetDlyLine64f_DF1_32s, (const IIRState* pState, Zeq32s* pDlyLine));

// Without values, the filter is at rest again.
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine_32f, (IIRState* pState, const Zeq32f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine_64f, (IIRState* pState, const Zeq64f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine_32fc, (IIRState* pState, const Zeq32fc* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine_64fc, (IIRState* pState, const Zeq64fc* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine64f_32f, (IIRState* pState, const Zeq64f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine64fc_32fc, (IIRState* pState, const Zeq64fc* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine32f_16s, (IIRState* pState, const Zeq32f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine64f_16s, (IIRState* pState, const Zeq64f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine64f_32s, (IIRState* pState, const Zeq64f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine32fc_16sc, (IIRState* pState, const Zeq32fc* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine64fc_16sc, (IIRState* pState, const Zeq64fc* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine64fc_32sc, (IIRState* pState, const Zeq64fc* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRSetDlyLine64f_DF1_32s, (IIRState* pState, const Zeq32s* pDlyLine));

// ---- Zero-phase filters --------------------------------------------------------------------------

// Filters a whole vector forwards and then backwards: nothing moves in time, and the gain counts twice. The vector
// has more than 3 * order elements. It is continued beyond its ends, where the filter begins as if the signal had
// been constant until then. So constants come out as they are if the gain is 1 for them, and slopes bend near the
// ends.
//
// A state of its own, with a delay line that stands for a signal of ones: the first pass multiplies it by its
// first element. One that is set serves the next call only, and a null pointer puts the usual one back.
ZEQAPI(ZeqStatus, zeqsIIRIIRGetStateSize_32f, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRIIRGetStateSize_64f, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRIIRGetStateSize64f_32f, (int order, int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRIIRInit_32f, (IIRState** ppState, const Zeq32f* pTaps, int order,
                                       const Zeq32f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRIIRInit_64f, (IIRState** ppState, const Zeq64f* pTaps, int order,
                                       const Zeq64f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRIIRInit64f_32f, (IIRState** ppState, const Zeq64f* pTaps, int order,
                                          const Zeq64f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRIIR_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIRIIR_32f_I, (Zeq32f* pSrcDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIRIIR_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIRIIR_64f_I, (Zeq64f* pSrcDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIRIIR64f_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIRIIR64f_32f_I, (Zeq32f* pSrcDst, int len, IIRState* pState));
ZEQAPI(ZeqStatus, zeqsIIRIIRGetDlyLine_32f, (const IIRState* pState, Zeq32f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRIIRGetDlyLine_64f, (const IIRState* pState, Zeq64f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRIIRGetDlyLine64f_32f, (const IIRState* pState, Zeq64f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRIIRSetDlyLine_32f, (IIRState* pState, const Zeq32f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRIIRSetDlyLine_64f, (IIRState* pState, const Zeq64f* pDlyLine));
ZEQAPI(ZeqStatus, zeqsIIRIIRSetDlyLine64f_32f, (IIRState* pState, const Zeq64f* pDlyLine));

// ---- Sparse filters ------------------------------------------------------------------------------

// For filters most of whose taps are zero. Taps and their positions: first those of the inputs, from position 0
// on, then those of the outputs, from 1 on, both rising; the latter are added as they are:
//
//     y[n] = b0 x[n - p0] + ... + f0 y[n - q0] + ...
//
// The delay line, null for silence, has the past inputs as far as the highest position, newest first, then the
// past outputs likewise. pDst lies apart from pSrc. A NaN or an infinity stays until the next Init.
typedef struct IIRSparseState IIRSparseState;

ZEQAPI(ZeqStatus, zeqsIIRSparseGetStateSize_32f, (int numTapCount, int fbTapCount, int numMaxPos, int fbMaxPos,
                                                  int* pSize));
ZEQAPI(ZeqStatus, zeqsIIRSparseInit_32f, (IIRSparseState** ppState, const Zeq32f* pSparseTaps,
                                          const int* pSparsePos, int numTapCount, int fbTapCount,
                                          const Zeq32f* pDlyLine, Zeq8u* pBuf));
ZEQAPI(ZeqStatus, zeqsIIRSparse_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, IIRSparseState* pState));

// ---- Design --------------------------------------------------------------------------------------

// The taps of a low-pass or high-pass, b0 ... bN, a0 ... aN, for orders of 1 to 12. relFreq, above 0 and below
// 0.5, is the cut-off relative to the sampling rate: there the gain of a Butterworth filter is 0.707, and that of
// a Chebyshev filter leaves the pass band, in which it falls by up to `ripple` dB, at most 29. A Butterworth
// filter has none, whatever the argument.
//
// Taps of high orders don't have the digits for a cut-off near 0 or 0.5. The gain is right to 1 % where it is at
// least so far from both:
//
//     order               2         4       6      8     10    12
//     single precision    0.0005    0.02    0.07   0.1   0.2   0.2
//     double precision    0.000001  0.0002  0.003  0.01  0.03  0.05
//
// Nearer to them, filters become unstable, though the status is 0: use a cascade of stages with taps of its own.
// Below some 0.0005 singles don't have the digits for a stage either, and a 10 Hz low-pass at 192 kHz is off by a
// factor of 2: there the 64f_32f forms are right.
//
// A band-pass is a high-pass and a low-pass in a row. A notch at relFreq is a single stage, 1, -2c, 1, 1 + d, -2c,
// 1 - d, where c = cos(2 pi relFreq), and d = tan(pi w) for a gap as wide as w, relative as well.
typedef int ZeqIIRDesignType;
enum { zeqDesignButterworth = 0, zeqDesignChebyshevI = 1 };

ZEQAPI(ZeqStatus, zeqsIIRGenGetBufferSize, (int order, int* pBufSize));
ZEQAPI(ZeqStatus, zeqsIIRGenLowpass_64f, (Zeq64f relFreq, Zeq64f ripple, int order, Zeq64f* pTaps,
                                          ZeqIIRDesignType designType, Zeq8u* pDesignWork));
ZEQAPI(ZeqStatus, zeqsIIRGenHighpass_64f, (Zeq64f relFreq, Zeq64f ripple, int order, Zeq64f* pTaps,
                                           ZeqIIRDesignType designType, Zeq8u* pDesignWork));

ZEQ_DECLARATIONS_END

#endif
