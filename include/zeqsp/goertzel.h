// One bin of a Fourier transform.
#ifndef ZEQSP_GOERTZEL_H
#define ZEQSP_GOERTZEL_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// The bin at rFreq, cycles per element, from 0 to below 1; for k / len it is bin k of a transform of len elements.
// Single precision and integers give
//
//     *pVal = sum of src[n] exp(-2 pi i rFreq n),
//
// double precision the same times exp(2 pi i rFreq len), which is 1 at such a bin. Single precision and integers
// take a real element x for x + 1e-7 i.
//
// A transform gives all bins in the time of a few, or of some dozens where len has a large prime factor.
ZEQAPI(ZeqStatus, zeqsGoertz_32f, (const Zeq32f* pSrc, int len, Zeq32fc* pVal, Zeq32f rFreq));
ZEQAPI(ZeqStatus, zeqsGoertz_64f, (const Zeq64f* pSrc, int len, Zeq64fc* pVal, Zeq64f rFreq));
ZEQAPI(ZeqStatus, zeqsGoertz_32fc, (const Zeq32fc* pSrc, int len, Zeq32fc* pVal, Zeq32f rFreq));
ZEQAPI(ZeqStatus, zeqsGoertz_64fc, (const Zeq64fc* pSrc, int len, Zeq64fc* pVal, Zeq64f rFreq));
ZEQAPI(ZeqStatus, zeqsGoertz_16s_Sfs, (const Zeq16s* pSrc, int len, Zeq16sc* pVal, Zeq32f rFreq,
                                       int scaleFactor));
ZEQAPI(ZeqStatus, zeqsGoertz_16sc_Sfs, (const Zeq16sc* pSrc, int len, Zeq16sc* pVal, Zeq32f rFreq,
                                        int scaleFactor));

ZEQ_DECLARATIONS_END

#endif
