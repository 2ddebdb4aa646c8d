// Complex vectors and packed spectra.
#ifndef ZEQSP_COMPLEX_H
#define ZEQSP_COMPLEX_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- Real and imaginary parts ------------------------------------------------------------------

// Take complex vectors, or other interleaved pairs, apart.
ZEQAPI(ZeqStatus, zeqsReal_16sc, (const Zeq16sc* pSrc, Zeq16s* pDstRe, int len));
ZEQAPI(ZeqStatus, zeqsReal_32fc, (const Zeq32fc* pSrc, Zeq32f* pDstRe, int len));
ZEQAPI(ZeqStatus, zeqsReal_64fc, (const Zeq64fc* pSrc, Zeq64f* pDstRe, int len));
ZEQAPI(ZeqStatus, zeqsImag_16sc, (const Zeq16sc* pSrc, Zeq16s* pDstIm, int len));
ZEQAPI(ZeqStatus, zeqsImag_32fc, (const Zeq32fc* pSrc, Zeq32f* pDstIm, int len));
ZEQAPI(ZeqStatus, zeqsImag_64fc, (const Zeq64fc* pSrc, Zeq64f* pDstIm, int len));
ZEQAPI(ZeqStatus, zeqsCplxToReal_16sc, (const Zeq16sc* pSrc, Zeq16s* pDstRe, Zeq16s* pDstIm, int len));
ZEQAPI(ZeqStatus, zeqsCplxToReal_32fc, (const Zeq32fc* pSrc, Zeq32f* pDstRe, Zeq32f* pDstIm, int len));
ZEQAPI(ZeqStatus, zeqsCplxToReal_64fc, (const Zeq64fc* pSrc, Zeq64f* pDstRe, Zeq64f* pDstIm, int len));

// Puts two parts together. One of them may be null and counts as zeros.
ZEQAPI(ZeqStatus, zeqsRealToCplx_16s, (const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq16sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsRealToCplx_32f, (const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsRealToCplx_64f, (const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64fc* pDst, int len));

// The squared magnitude. Integers are multiplied by 2^-scaleFactor and lose their fraction.
ZEQAPI(ZeqStatus, zeqsPowerSpectr_16s_Sfs, (const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq16s* pDst, int len,
                                            int scaleFactor));
ZEQAPI(ZeqStatus, zeqsPowerSpectr_16s32f, (const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPowerSpectr_32f, (const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPowerSpectr_64f, (const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPowerSpectr_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsPowerSpectr_16sc32f, (const Zeq16sc* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPowerSpectr_32fc, (const Zeq32fc* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPowerSpectr_64fc, (const Zeq64fc* pSrc, Zeq64f* pDst, int len));

// ---- Conjugates --------------------------------------------------------------------------------

// Only the sign of the imaginary part changes; the lowest integer becomes the highest.
ZEQAPI(ZeqStatus, zeqsConj_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConj_16sc_I, (Zeq16sc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsConj_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConj_32fc_I, (Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsConj_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConj_64fc_I, (Zeq64fc* pSrcDst, int len));

// Last element first. The vectors must be apart.
ZEQAPI(ZeqStatus, zeqsConjFlip_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConjFlip_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConjFlip_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));

// ---- Spectra of real signals -------------------------------------------------------------------

// Of the len bins of such a spectrum, the one at len - k is the conjugate of the one at k. The formats that have
// only half of them, CCS, Pack and Perm, are shown in fft.h, and for an odd len in dft.h.

// Restore all bins. In place, the vector needs room for them.
ZEQAPI(ZeqStatus, zeqsConjCcs_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConjCcs_32fc_I, (Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsConjCcs_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConjCcs_64fc_I, (Zeq64fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsConjPack_32fc, (const Zeq32f* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConjPack_32fc_I, (Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsConjPack_64fc, (const Zeq64f* pSrc, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConjPack_64fc_I, (Zeq64fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsConjPerm_32fc, (const Zeq32f* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConjPerm_32fc_I, (Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsConjPerm_64fc, (const Zeq64f* pSrc, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsConjPerm_64fc_I, (Zeq64fc* pSrcDst, int len));

// Multiply two spectra, bin by bin.
ZEQAPI(ZeqStatus, zeqsMulPack_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMulPack_32f_I, (const Zeq32f* pSrc, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMulPack_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMulPack_64f_I, (const Zeq64f* pSrc, Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMulPerm_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMulPerm_32f_I, (const Zeq32f* pSrc, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMulPerm_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMulPerm_64f_I, (const Zeq64f* pSrc, Zeq64f* pSrcDst, int len));

// Multiplies pSrc by the conjugate of pSrcDst.
ZEQAPI(ZeqStatus, zeqsMulPackConj_32f_I, (const Zeq32f* pSrc, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsMulPackConj_64f_I, (const Zeq64f* pSrc, Zeq64f* pSrcDst, int len));

// ---- Magnitudes and phases ---------------------------------------------------------------------

// sqrt(re^2 + im^2). Integer results are rounded to nearest, halves to the even neighbour. Floats follow
// the formula: squares beyond the largest number give infinity, and those below the smallest are lost. Only
// the 64fc form takes parts of any size. Other errors are up to 1.2 units in the last place.
ZEQAPI(ZeqStatus, zeqsMagnitude_16s_Sfs, (const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq16s* pDst, int len,
                                          int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMagnitude_16s32f, (const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMagnitude_32f, (const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMagnitude_64f, (const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMagnitude_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMagnitude_16sc32f, (const Zeq16sc* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMagnitude_32sc_Sfs, (const Zeq32sc* pSrc, Zeq32s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsMagnitude_32fc, (const Zeq32fc* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMagnitude_64fc, (const Zeq64fc* pSrc, Zeq64f* pDst, int len));

// The angle from the positive real axis, from -pi to pi, with errors up to 1.7 units in the last place. That
// of zero is 0, but pi or -pi where its real part is -0.
//
// Integer results are made for scale factors below 0, where pi is worth more than 3: those for 0 may be off
// by 1, and for 2 and above they are all 0. They follow the caller's rounding mode; below -28 halves are
// rounded away from zero.
ZEQAPI(ZeqStatus, zeqsPhase_16s_Sfs, (const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq16s* pDst, int len,
                                      int scaleFactor));
ZEQAPI(ZeqStatus, zeqsPhase_16s32f, (const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPhase_32f, (const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPhase_64f, (const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPhase_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsPhase_16sc32f, (const Zeq16sc* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPhase_32fc, (const Zeq32fc* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsPhase_64fc, (const Zeq64fc* pSrc, Zeq64f* pDst, int len));

// Both of them. Either destination may be equal to a source.
ZEQAPI(ZeqStatus, zeqsCartToPolar_32f, (const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pMagnitudes,
                                        Zeq32f* pPhases, int len));
ZEQAPI(ZeqStatus, zeqsCartToPolar_64f, (const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pMagnitudes,
                                        Zeq64f* pPhases, int len));
ZEQAPI(ZeqStatus, zeqsCartToPolar_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16s* pMagnitudes, Zeq16s* pPhases, int len,
                                             int magnitudeScaleFactor, int phaseScaleFactor));
ZEQAPI(ZeqStatus, zeqsCartToPolar_32fc, (const Zeq32fc* pSrc, Zeq32f* pMagnitudes, Zeq32f* pPhases, int len));
ZEQAPI(ZeqStatus, zeqsCartToPolar_64fc, (const Zeq64fc* pSrc, Zeq64f* pMagnitudes, Zeq64f* pPhases, int len));

// The way back: magnitude * cos(phase) and magnitude * sin(phase). 16-bit magnitudes and phases count in
// units of 2^-scaleFactor, so the factors are those of CartToPolar with the other sign; the parts that they
// give are rounded to nearest, without a scale.
ZEQAPI(ZeqStatus, zeqsPolarToCart_32f, (const Zeq32f* pMagnitudes, const Zeq32f* pPhases, Zeq32f* pDstRe,
                                        Zeq32f* pDstIm, int len));
ZEQAPI(ZeqStatus, zeqsPolarToCart_64f, (const Zeq64f* pMagnitudes, const Zeq64f* pPhases, Zeq64f* pDstRe,
                                        Zeq64f* pDstIm, int len));
ZEQAPI(ZeqStatus, zeqsPolarToCart_16sc_Sfs, (const Zeq16s* pMagnitudes, const Zeq16s* pPhases, Zeq16sc* pDst,
                                             int len, int magnitudeScaleFactor, int phaseScaleFactor));
ZEQAPI(ZeqStatus, zeqsPolarToCart_32fc, (const Zeq32f* pMagnitudes, const Zeq32f* pPhases, Zeq32fc* pDst,
                                         int len));
ZEQAPI(ZeqStatus, zeqsPolarToCart_64fc, (const Zeq64f* pMagnitudes, const Zeq64f* pPhases, Zeq64fc* pDst,
                                         int len));

ZEQ_DECLARATIONS_END

#endif
