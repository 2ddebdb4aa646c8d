// Complex vectors and packed spectra.
#ifndef ZEQSP_COMPLEX_H
#define ZEQSP_COMPLEX_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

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

// Of the len elements of such a spectrum, the one at len - k is the conjugate of the one at k. Three forms
// store the rest only, where R and I are the parts of an element:
//
//     CCS   the complex elements 0 to len / 2
//     Pack  len real numbers: R0, R1, I1, R2, I2, ..., and for an even len R(len/2) at the end
//     Perm  the same, but for an even len R(len/2) stands right behind R0

// Restore the whole spectrum. In place, the vector needs room for all of it.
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

// Multiply two spectra in their packed form.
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

ZEQ_DECLARATIONS_END

#endif
