// Vectors multiplied by a window.
#ifndef ZEQSP_WINDOWS_H
#define ZEQSP_WINDOWS_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// Each function multiplies element n of a vector by the weight n of a window that is as long as the vector,
// from 3 elements on. Windows are symmetric, with a weight of 1 in the middle; the middle element of an odd
// length stays as it is. Complex elements have both parts multiplied. Products of 16 bits are rounded to
// nearest, halves to the even neighbour, and saturated.

// Bartlett: a triangle, 0 at the ends.
ZEQAPI(ZeqStatus, zeqsWinBartlett_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBartlett_16s_I, (Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBartlett_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBartlett_16sc_I, (Zeq16sc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBartlett_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBartlett_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBartlett_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBartlett_32fc_I, (Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBartlett_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBartlett_64f_I, (Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBartlett_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBartlett_64fc_I, (Zeq64fc* pSrcDst, int len));

// Hann: 0.5 - 0.5 cos(2 pi n / (len - 1)), 0 at the ends.
ZEQAPI(ZeqStatus, zeqsWinHann_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHann_16s_I, (Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHann_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHann_16sc_I, (Zeq16sc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHann_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHann_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHann_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHann_32fc_I, (Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHann_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHann_64f_I, (Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHann_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHann_64fc_I, (Zeq64fc* pSrcDst, int len));

// Hamming: 0.54 - 0.46 cos(2 pi n / (len - 1)), 0.08 at the ends.
ZEQAPI(ZeqStatus, zeqsWinHamming_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHamming_16s_I, (Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHamming_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHamming_16sc_I, (Zeq16sc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHamming_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHamming_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHamming_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHamming_32fc_I, (Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHamming_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHamming_64f_I, (Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHamming_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinHamming_64fc_I, (Zeq64fc* pSrcDst, int len));

// The usual Blackman window, with an alpha of -0.16.
ZEQAPI(ZeqStatus, zeqsWinBlackmanStd_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanStd_16s_I, (Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanStd_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanStd_16sc_I, (Zeq16sc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanStd_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanStd_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanStd_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanStd_32fc_I, (Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanStd_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanStd_64f_I, (Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanStd_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanStd_64fc_I, (Zeq64fc* pSrcDst, int len));

// The Blackman window whose second and last but one weights are 0 as well, for lengths from 4 on, of which 4
// gives zeros only.
ZEQAPI(ZeqStatus, zeqsWinBlackmanOpt_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanOpt_16s_I, (Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanOpt_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanOpt_16sc_I, (Zeq16sc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanOpt_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanOpt_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanOpt_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanOpt_32fc_I, (Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanOpt_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanOpt_64f_I, (Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanOpt_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsWinBlackmanOpt_64fc_I, (Zeq64fc* pSrcDst, int len));

// Blackman: (alpha + 1) / 2 - 0.5 cos(x) - alpha / 2 cos(2 x) with x = 2 pi n / (len - 1), 0 at the ends. Any
// alpha will do; weights leave the range from -1 to 1 where alpha lies outside of -1.457 to 0.25.
ZEQAPI(ZeqStatus, zeqsWinBlackman_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinBlackman_16s_I, (Zeq16s* pSrcDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinBlackman_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinBlackman_16sc_I, (Zeq16sc* pSrcDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinBlackman_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinBlackman_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinBlackman_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinBlackman_32fc_I, (Zeq32fc* pSrcDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinBlackman_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f alpha));
ZEQAPI(ZeqStatus, zeqsWinBlackman_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f alpha));
ZEQAPI(ZeqStatus, zeqsWinBlackman_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len, Zeq64f alpha));
ZEQAPI(ZeqStatus, zeqsWinBlackman_64fc_I, (Zeq64fc* pSrcDst, int len, Zeq64f alpha));

// Kaiser: I0(alpha sqrt(n (len - 1 - n))) / I0(alpha (len - 1) / 2), where I0 is the modified Bessel function of
// order 0. The argument of the divisor, often called beta, must be below 38 for elements of single precision
// and 308 for others: ZEQ_ERR_KAISER_ALPHA. For a given beta, alpha is 2 * beta / (len - 1). Any length from 1
// on will do.
ZEQAPI(ZeqStatus, zeqsWinKaiser_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinKaiser_16s_I, (Zeq16s* pSrcDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinKaiser_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinKaiser_16sc_I, (Zeq16sc* pSrcDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinKaiser_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinKaiser_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinKaiser_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinKaiser_32fc_I, (Zeq32fc* pSrcDst, int len, Zeq32f alpha));
ZEQAPI(ZeqStatus, zeqsWinKaiser_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f alpha));
ZEQAPI(ZeqStatus, zeqsWinKaiser_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f alpha));
ZEQAPI(ZeqStatus, zeqsWinKaiser_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len, Zeq64f alpha));
ZEQAPI(ZeqStatus, zeqsWinKaiser_64fc_I, (Zeq64fc* pSrcDst, int len, Zeq64f alpha));

ZEQ_DECLARATIONS_END

#endif
