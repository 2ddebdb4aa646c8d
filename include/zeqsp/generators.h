// Signals and random numbers.
#ifndef ZEQSP_GENERATORS_H
#define ZEQSP_GENERATORS_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- Tones ---------------------------------------------------------------------------------------

// Element n becomes magn cos(phase + 2 pi rFreq n), and for complex elements that plus i times the sine. magn is
// above 0. rFreq is the frequency relative to the sampling rate, from 0 to below 0.5, for complex elements to
// below 1. The phase is *pPhase, from 0 to below 2 pi; the call leaves the one there with which the next call
// goes on. In single precision every call rounds it, by up to 2.4e-7: take long pieces, or 64f, where it must
// hold for hours.
//
// ZEQ_HINT_FAST computes in the precision of the elements, and rounds integers in the caller's rounding mode; any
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

// ---- Triangles -----------------------------------------------------------------------------------

// A wave that falls from magn at phase 0 to -magn at phase pi + asym, and rises again. asym is from -pi to below
// pi, rFreq below 0.5 for complex elements as well, and all else as for a tone. The imaginary parts of complex
// elements are the same wave, ahead by half a turn and half of the falling part.
ZEQAPI(ZeqStatus, zeqsTriangle_16s, (Zeq16s* pDst, int len, Zeq16s magn, Zeq32f rFreq,
                                     Zeq32f asym, Zeq32f* pPhase));
ZEQAPI(ZeqStatus, zeqsTriangle_16sc, (Zeq16sc* pDst, int len, Zeq16s magn, Zeq32f rFreq,
                                      Zeq32f asym, Zeq32f* pPhase));
ZEQAPI(ZeqStatus, zeqsTriangle_32f, (Zeq32f* pDst, int len, Zeq32f magn, Zeq32f rFreq,
                                     Zeq32f asym, Zeq32f* pPhase));
ZEQAPI(ZeqStatus, zeqsTriangle_32fc, (Zeq32fc* pDst, int len, Zeq32f magn, Zeq32f rFreq,
                                      Zeq32f asym, Zeq32f* pPhase));
ZEQAPI(ZeqStatus, zeqsTriangle_64f, (Zeq64f* pDst, int len, Zeq64f magn, Zeq64f rFreq,
                                     Zeq64f asym, Zeq64f* pPhase));
ZEQAPI(ZeqStatus, zeqsTriangle_64fc, (Zeq64fc* pDst, int len, Zeq64f magn, Zeq64f rFreq,
                                      Zeq64f asym, Zeq64f* pPhase));

// ---- Test vectors --------------------------------------------------------------------------------

// Jaehne's vector: magn sin(pi / 2 n^2 / len), a sine whose frequency grows from 0 to half the sampling rate.
// Unsigned elements have magn added.
ZEQAPI(ZeqStatus, zeqsVectorJaehne_8u, (Zeq8u* pDst, int len, Zeq8u magn));
ZEQAPI(ZeqStatus, zeqsVectorJaehne_16u, (Zeq16u* pDst, int len, Zeq16u magn));
ZEQAPI(ZeqStatus, zeqsVectorJaehne_16s, (Zeq16s* pDst, int len, Zeq16s magn));
ZEQAPI(ZeqStatus, zeqsVectorJaehne_32s, (Zeq32s* pDst, int len, Zeq32s magn));
ZEQAPI(ZeqStatus, zeqsVectorJaehne_32f, (Zeq32f* pDst, int len, Zeq32f magn));
ZEQAPI(ZeqStatus, zeqsVectorJaehne_64f, (Zeq64f* pDst, int len, Zeq64f magn));

// A ramp, offset + slope n. Integers are rounded and saturated.
ZEQAPI(ZeqStatus, zeqsVectorSlope_8u, (Zeq8u* pDst, int len, Zeq32f offset, Zeq32f slope));
ZEQAPI(ZeqStatus, zeqsVectorSlope_16u, (Zeq16u* pDst, int len, Zeq32f offset, Zeq32f slope));
ZEQAPI(ZeqStatus, zeqsVectorSlope_16s, (Zeq16s* pDst, int len, Zeq32f offset, Zeq32f slope));
ZEQAPI(ZeqStatus, zeqsVectorSlope_32u, (Zeq32u* pDst, int len, Zeq64f offset, Zeq64f slope));
ZEQAPI(ZeqStatus, zeqsVectorSlope_32s, (Zeq32s* pDst, int len, Zeq64f offset, Zeq64f slope));
ZEQAPI(ZeqStatus, zeqsVectorSlope_32f, (Zeq32f* pDst, int len, Zeq32f offset, Zeq32f slope));
ZEQAPI(ZeqStatus, zeqsVectorSlope_64f, (Zeq64f* pDst, int len, Zeq64f offset, Zeq64f slope));

// ---- Random numbers -------------------------------------------------------------------------------

// The same seed always gives the same numbers, in whatever portions they are taken. Ask for the size of a state,
// allocate it at any address, fill it by Init, then generate as often as you like. A state serves one call at a
// time, of the type that it was made for.
typedef struct RandUniformState RandUniformState;
typedef struct RandGaussState RandGaussState;

// Evenly spread from low to high; of integers, these two come half as often as the others. Neighbouring seeds
// begin alike (from 0 to 1, the second float of seeds 0 to 100 is 0.13): take seeds that are far apart.
ZEQAPI(ZeqStatus, zeqsRandUniformGetSize_8u, (int* pSize));
ZEQAPI(ZeqStatus, zeqsRandUniformGetSize_16s, (int* pSize));
ZEQAPI(ZeqStatus, zeqsRandUniformGetSize_32f, (int* pSize));
ZEQAPI(ZeqStatus, zeqsRandUniformGetSize_64f, (int* pSize));

ZEQAPI(ZeqStatus, zeqsRandUniformInit_8u, (RandUniformState* pState, Zeq8u low, Zeq8u high, Zeq32u seed));
ZEQAPI(ZeqStatus, zeqsRandUniformInit_16s, (RandUniformState* pState, Zeq16s low, Zeq16s high, Zeq32u seed));
ZEQAPI(ZeqStatus, zeqsRandUniformInit_32f, (RandUniformState* pState, Zeq32f low, Zeq32f high, Zeq32u seed));
ZEQAPI(ZeqStatus, zeqsRandUniformInit_64f, (RandUniformState* pState, Zeq64f low, Zeq64f high, Zeq32u seed));

ZEQAPI(ZeqStatus, zeqsRandUniform_8u, (Zeq8u* pDst, int len, RandUniformState* pState));
ZEQAPI(ZeqStatus, zeqsRandUniform_16s, (Zeq16s* pDst, int len, RandUniformState* pState));
ZEQAPI(ZeqStatus, zeqsRandUniform_32f, (Zeq32f* pDst, int len, RandUniformState* pState));
ZEQAPI(ZeqStatus, zeqsRandUniform_64f, (Zeq64f* pDst, int len, RandUniformState* pState));

// Of a normal distribution with this mean and standard deviation. Integers are rounded and saturated.
ZEQAPI(ZeqStatus, zeqsRandGaussGetSize_8u, (int* pSize));
ZEQAPI(ZeqStatus, zeqsRandGaussGetSize_16s, (int* pSize));
ZEQAPI(ZeqStatus, zeqsRandGaussGetSize_32f, (int* pSize));
ZEQAPI(ZeqStatus, zeqsRandGaussGetSize_64f, (int* pSize));

ZEQAPI(ZeqStatus, zeqsRandGaussInit_8u, (RandGaussState* pState, Zeq8u mean, Zeq8u stdDev, Zeq32u seed));
ZEQAPI(ZeqStatus, zeqsRandGaussInit_16s, (RandGaussState* pState, Zeq16s mean, Zeq16s stdDev, Zeq32u seed));
ZEQAPI(ZeqStatus, zeqsRandGaussInit_32f, (RandGaussState* pState, Zeq32f mean, Zeq32f stdDev, Zeq32u seed));
ZEQAPI(ZeqStatus, zeqsRandGaussInit_64f, (RandGaussState* pState, Zeq64f mean, Zeq64f stdDev, Zeq32u seed));

ZEQAPI(ZeqStatus, zeqsRandGauss_8u, (Zeq8u* pDst, int len, RandGaussState* pState));
ZEQAPI(ZeqStatus, zeqsRandGauss_16s, (Zeq16s* pDst, int len, RandGaussState* pState));
ZEQAPI(ZeqStatus, zeqsRandGauss_32f, (Zeq32f* pDst, int len, RandGaussState* pState));
ZEQAPI(ZeqStatus, zeqsRandGauss_64f, (Zeq64f* pDst, int len, RandGaussState* pState));

ZEQ_DECLARATIONS_END

#endif
