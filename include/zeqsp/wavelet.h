// Wavelet transforms.
#ifndef ZEQSP_WAVELET_H
#define ZEQSP_WAVELET_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// A signal is taken apart into a low and a high band of half its length, each by a filter of its own, and put
// together again by two other filters. With x for the signal so far and t for a band's taps,
//
//     low[k] = sum of t[j] * x[2 k - offset - j]
//
// and on the way back each band, with a zero after every element, is filtered by t, delayed by its offset, and
// added to the other one. An offset of -1 takes a signal apart from its second element on; on the way back it is
// the same as 1. Filters of L taps that belong together give the signal back L - 1 elements late, or L - 2 where
// it was taken apart with offsets of -1. Where the low band is taken apart in turn, it comes late as well: before
// the way back, each high band is delayed by (2^n - 1) * (L - 1) elements, for n levels below it, as in
// examples/denoise.c.
//
// A signal may come in pieces of any even length, since a state keeps what the next call needs:
//
//     zeqsWTFwdGetSize(ZEQ_TYPE_32F, lenLow, 0, lenHigh, 0, &size);
//     ...a block of that size, at any address...
//     zeqsWTFwdInit_32f(state, tapsLow, lenLow, 0, tapsHigh, lenHigh, 0);
//     zeqsWTFwd_32f(src, low, high, len, state);      // 2 * len elements of src, len of each band
//
// The block stays where it is; the taps are copied. Destinations lie apart from sources.
typedef struct WTFwdState WTFwdState;
typedef struct WTInvState WTInvState;

// ---- States --------------------------------------------------------------------------------------

// The bytes of a state for a signal of this type: 32f, 8u, 16u or 16s.
ZEQAPI(ZeqStatus, zeqsWTFwdGetSize, (ZeqDataType dataType, int lenLow, int offsLow, int lenHigh, int offsHigh,
                                     int* pSize));
ZEQAPI(ZeqStatus, zeqsWTInvGetSize, (ZeqDataType dataType, int lenLow, int offsLow, int lenHigh, int offsHigh,
                                     int* pSize));

// Make a state for filters of any length from 1 and offsets from -1 on, with zeros for the signal so far.
ZEQAPI(ZeqStatus, zeqsWTFwdInit_32f, (WTFwdState* pState, const Zeq32f* pTapsLow, int lenLow, int offsLow,
                                      const Zeq32f* pTapsHigh, int lenHigh, int offsHigh));
ZEQAPI(ZeqStatus, zeqsWTFwdInit_8u32f, (WTFwdState* pState, const Zeq32f* pTapsLow, int lenLow, int offsLow,
                                        const Zeq32f* pTapsHigh, int lenHigh, int offsHigh));
ZEQAPI(ZeqStatus, zeqsWTFwdInit_16s32f, (WTFwdState* pState, const Zeq32f* pTapsLow, int lenLow, int offsLow,
                                         const Zeq32f* pTapsHigh, int lenHigh, int offsHigh));
ZEQAPI(ZeqStatus, zeqsWTFwdInit_16u32f, (WTFwdState* pState, const Zeq32f* pTapsLow, int lenLow, int offsLow,
                                         const Zeq32f* pTapsHigh, int lenHigh, int offsHigh));
ZEQAPI(ZeqStatus, zeqsWTInvInit_32f, (WTInvState* pState, const Zeq32f* pTapsLow, int lenLow, int offsLow,
                                      const Zeq32f* pTapsHigh, int lenHigh, int offsHigh));
ZEQAPI(ZeqStatus, zeqsWTInvInit_32f8u, (WTInvState* pState, const Zeq32f* pTapsLow, int lenLow, int offsLow,
                                        const Zeq32f* pTapsHigh, int lenHigh, int offsHigh));
ZEQAPI(ZeqStatus, zeqsWTInvInit_32f16s, (WTInvState* pState, const Zeq32f* pTapsLow, int lenLow, int offsLow,
                                         const Zeq32f* pTapsHigh, int lenHigh, int offsHigh));
ZEQAPI(ZeqStatus, zeqsWTInvInit_32f16u, (WTInvState* pState, const Zeq32f* pTapsLow, int lenLow, int offsLow,
                                         const Zeq32f* pTapsHigh, int lenHigh, int offsHigh));

// ---- Transforms ----------------------------------------------------------------------------------

// Two elements of the signal for each of a band. Integers are exact on the way there; on the way back they are
// rounded to nearest, halves to the even neighbour, and saturated.
ZEQAPI(ZeqStatus, zeqsWTFwd_32f, (const Zeq32f* pSrc, Zeq32f* pDstLow, Zeq32f* pDstHigh, int dstLen,
                                  WTFwdState* pState));
ZEQAPI(ZeqStatus, zeqsWTFwd_8u32f, (const Zeq8u* pSrc, Zeq32f* pDstLow, Zeq32f* pDstHigh, int dstLen,
                                    WTFwdState* pState));
ZEQAPI(ZeqStatus, zeqsWTFwd_16s32f, (const Zeq16s* pSrc, Zeq32f* pDstLow, Zeq32f* pDstHigh, int dstLen,
                                     WTFwdState* pState));
ZEQAPI(ZeqStatus, zeqsWTFwd_16u32f, (const Zeq16u* pSrc, Zeq32f* pDstLow, Zeq32f* pDstHigh, int dstLen,
                                     WTFwdState* pState));
ZEQAPI(ZeqStatus, zeqsWTInv_32f, (const Zeq32f* pSrcLow, const Zeq32f* pSrcHigh, int srcLen, Zeq32f* pDst,
                                  WTInvState* pState));
ZEQAPI(ZeqStatus, zeqsWTInv_32f8u, (const Zeq32f* pSrcLow, const Zeq32f* pSrcHigh, int srcLen, Zeq8u* pDst,
                                    WTInvState* pState));
ZEQAPI(ZeqStatus, zeqsWTInv_32f16s, (const Zeq32f* pSrcLow, const Zeq32f* pSrcHigh, int srcLen, Zeq16s* pDst,
                                     WTInvState* pState));
ZEQAPI(ZeqStatus, zeqsWTInv_32f16u, (const Zeq32f* pSrcLow, const Zeq32f* pSrcHigh, int srcLen, Zeq16u* pDst,
                                     WTInvState* pState));

// ---- The signal so far ---------------------------------------------------------------------------

// What a state keeps of the signal (or, on the way back, of its bands), oldest first, to be stored or set. For a
// filter of L taps there are L - 1 + offset elements, or L - 2 for an offset of -1; on the way back
// (L - 1 + offset) / 2, rounded down, or L / 2.
ZEQAPI(ZeqStatus, zeqsWTFwdGetDlyLine_32f, (const WTFwdState* pState, Zeq32f* pDlyLow, Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTFwdGetDlyLine_8u32f, (const WTFwdState* pState, Zeq32f* pDlyLow, Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTFwdGetDlyLine_16s32f, (const WTFwdState* pState, Zeq32f* pDlyLow, Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTFwdGetDlyLine_16u32f, (const WTFwdState* pState, Zeq32f* pDlyLow, Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTFwdSetDlyLine_32f, (WTFwdState* pState, const Zeq32f* pDlyLow,
                                            const Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTFwdSetDlyLine_8u32f, (WTFwdState* pState, const Zeq32f* pDlyLow,
                                              const Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTFwdSetDlyLine_16s32f, (WTFwdState* pState, const Zeq32f* pDlyLow,
                                               const Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTFwdSetDlyLine_16u32f, (WTFwdState* pState, const Zeq32f* pDlyLow,
                                               const Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTInvGetDlyLine_32f, (const WTInvState* pState, Zeq32f* pDlyLow, Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTInvGetDlyLine_32f8u, (const WTInvState* pState, Zeq32f* pDlyLow, Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTInvGetDlyLine_32f16s, (const WTInvState* pState, Zeq32f* pDlyLow, Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTInvGetDlyLine_32f16u, (const WTInvState* pState, Zeq32f* pDlyLow, Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTInvSetDlyLine_32f, (WTInvState* pState, const Zeq32f* pDlyLow,
                                            const Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTInvSetDlyLine_32f8u, (WTInvState* pState, const Zeq32f* pDlyLow,
                                              const Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTInvSetDlyLine_32f16s, (WTInvState* pState, const Zeq32f* pDlyLow,
                                               const Zeq32f* pDlyHigh));
ZEQAPI(ZeqStatus, zeqsWTInvSetDlyLine_32f16u, (WTInvState* pState, const Zeq32f* pDlyLow,
                                               const Zeq32f* pDlyHigh));

// ---- Haar ----------------------------------------------------------------------------------------

// The simplest wavelet, without a state: low has the mean of every two elements, high half of the second less the
// first. Where len is odd, the last element goes to low as it is. On the way back, pDst lies apart from the
// bands.
ZEQAPI(ZeqStatus, zeqsWTHaarFwd_16s_Sfs, (const Zeq16s* pSrc, int len, Zeq16s* pDstLow, Zeq16s* pDstHigh,
                                          int scaleFactor));
ZEQAPI(ZeqStatus, zeqsWTHaarFwd_32f, (const Zeq32f* pSrc, int len, Zeq32f* pDstLow, Zeq32f* pDstHigh));
ZEQAPI(ZeqStatus, zeqsWTHaarFwd_64f, (const Zeq64f* pSrc, int len, Zeq64f* pDstLow, Zeq64f* pDstHigh));
ZEQAPI(ZeqStatus, zeqsWTHaarInv_16s_Sfs, (const Zeq16s* pSrcLow, const Zeq16s* pSrcHigh, Zeq16s* pDst, int len,
                                          int scaleFactor));
ZEQAPI(ZeqStatus, zeqsWTHaarInv_32f, (const Zeq32f* pSrcLow, const Zeq32f* pSrcHigh, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWTHaarInv_64f, (const Zeq64f* pSrcLow, const Zeq64f* pSrcHigh, Zeq64f* pDst, int len));

ZEQ_DECLARATIONS_END

#endif
