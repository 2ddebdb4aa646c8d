// Adding and subtracting.
#ifndef ZEQSP_ADDITIVE_H
#define ZEQSP_ADDITIVE_H

#include "zeqsp/types.h"

// Declares element-by-element sums and differences of two vectors or of a vector and a constant,
// and products added into a running sum. Each function reports through its ZeqStatus and leaves
// its results in memory that the caller passes; an in-place form reads and overwrites its last
// pointer argument. The order of operands differs between the families and is easy to get wrong:
// Sub takes the first vector from the second, SubC takes the constant from the vector, and SubCRev
// takes the vector from the constant.
ZEQ_DECLARATIONS

// Integer results are exact before they are scaled; from factor 64 on zeqsAdd_64s_Sfs gives zeros.
// Forms without a scale factor only saturate. Complex elements are added part by part.

// ---- Two vectors -------------------------------------------------------------------------------

// pSrc1 + pSrc2, in place pSrcDst + pSrc.
ZEQAPI(ZeqStatus, zeqsAdd_8u_Sfs, (const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq8u* pDst, int len, int scaleFactor));
// With 200 in pSrcDst and 100 in pSrc, factor 0 saturates the sum of 300 to 255, while factor 1
// gives 150.
ZEQAPI(ZeqStatus, zeqsAdd_8u_ISfs, (const Zeq8u* pSrc, Zeq8u* pSrcDst, int len, int scaleFactor));
// Two bytes add up to 510 at most, so the sum always fits and needs no scale factor. The
// destination elements are wider than the sources, so pDst must lie apart from both.
ZEQAPI(ZeqStatus, zeqsAdd_8u16u, (const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq16u* pDst, int len));
// Saturates instead of wrapping: 40000 + 30000 gives 65535, not 4464.
ZEQAPI(ZeqStatus, zeqsAdd_16u, (const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len));
// The sum keeps its 17th bit until it has been scaled: 40000 + 30000 with factor 1 gives 35000.
ZEQAPI(ZeqStatus, zeqsAdd_16u_Sfs, (const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len,
                                    int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAdd_16u_ISfs, (const Zeq16u* pSrc, Zeq16u* pSrcDst, int len, int scaleFactor));
// Saturates at both ends: 30000 + 10000 gives 32767, and -30000 + -10000 gives -32768.
ZEQAPI(ZeqStatus, zeqsAdd_16s, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq16s* pDst, int len));
// pSrc may be equal to pSrcDst, which doubles each element; 20000 then becomes 32767.
ZEQAPI(ZeqStatus, zeqsAdd_16s_I, (const Zeq16s* pSrc, Zeq16s* pSrcDst, int len));
// Halves go to the even neighbour: with factor 1, 3 + 2 gives 2 (from 2.5), and 3 + 4 gives 4
// (from 3.5).
ZEQAPI(ZeqStatus, zeqsAdd_16s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq16s* pDst, int len,
                                    int scaleFactor));
// A negative factor multiplies before saturation: with factor -2, 100 + 200 gives 1200, but 10000
// + 0 would be 40000 and gives 32767.
ZEQAPI(ZeqStatus, zeqsAdd_16s_ISfs, (const Zeq16s* pSrc, Zeq16s* pSrcDst, int len, int scaleFactor));
// Serves to add up many 16-bit vectors. Starting from zeros, 65536 calls cannot overflow, since
// 65536 * -32768 is just -2^31; beyond that a total may saturate. The totals are wider than the
// source, so the two vectors must lie apart.
ZEQAPI(ZeqStatus, zeqsAdd_16s32s_I, (const Zeq16s* pSrc, Zeq32s* pSrcDst, int len));
// Sums lie between -65536 and 65534, and a float holds each of these integers exactly, so nothing
// is rounded.
ZEQAPI(ZeqStatus, zeqsAdd_16s32f, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAdd_32u, (const Zeq32u* pSrc1, const Zeq32u* pSrc2, Zeq32u* pDst, int len));
// The exact sum can take 33 bits: 2000000000 + 2000000000 gives 2147483647 with factor 0, but
// 2000000000 with factor 1.
ZEQAPI(ZeqStatus, zeqsAdd_32s_Sfs, (const Zeq32s* pSrc1, const Zeq32s* pSrc2, Zeq32s* pDst, int len,
                                    int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAdd_32s_ISfs, (const Zeq32s* pSrc, Zeq32s* pSrcDst, int len, int scaleFactor));
// The exact sum can take 65 bits. Factor 63 can still leave something: 2^62 + 2^62 is 2^63 and
// gives 1.
ZEQAPI(ZeqStatus, zeqsAdd_64s_Sfs, (const Zeq64s* pSrc1, const Zeq64s* pSrc2, Zeq64s* pDst, int len,
                                    int scaleFactor));
// One factor serves both parts, but each is rounded and saturated on its own: (100, 5) + (200, 2)
// with factor 1 gives (150, 4). If only one part saturates, the angle of the result changes.
ZEQAPI(ZeqStatus, zeqsAdd_16sc_Sfs, (const Zeq16sc* pSrc1, const Zeq16sc* pSrc2, Zeq16sc* pDst, int len,
                                     int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAdd_16sc_ISfs, (const Zeq16sc* pSrc, Zeq16sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAdd_32sc_Sfs, (const Zeq32sc* pSrc1, const Zeq32sc* pSrc2, Zeq32sc* pDst, int len,
                                     int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAdd_32sc_ISfs, (const Zeq32sc* pSrc, Zeq32sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAdd_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAdd_32f_I, (const Zeq32f* pSrc, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAdd_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAdd_64f_I, (const Zeq64f* pSrc, Zeq64f* pSrcDst, int len));
// len counts complex elements, not floats: a len of 10 reads 20 floats from each source.
ZEQAPI(ZeqStatus, zeqsAdd_32fc, (const Zeq32fc* pSrc1, const Zeq32fc* pSrc2, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAdd_32fc_I, (const Zeq32fc* pSrc, Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAdd_64fc, (const Zeq64fc* pSrc1, const Zeq64fc* pSrc2, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAdd_64fc_I, (const Zeq64fc* pSrc, Zeq64fc* pSrcDst, int len));

// pSrc2 - pSrc1, in place pSrcDst - pSrc: the first vector is what is taken away.
ZEQAPI(ZeqStatus, zeqsSub_8u_Sfs, (const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq8u* pDst, int len, int scaleFactor));
// A negative difference has no room in an unsigned type and saturates to 0: 50 in pSrcDst less 80
// in pSrc gives 0, whatever the factor.
ZEQAPI(ZeqStatus, zeqsSub_8u_ISfs, (const Zeq8u* pSrc, Zeq8u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSub_16u_Sfs, (const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len,
                                    int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSub_16u_ISfs, (const Zeq16u* pSrc, Zeq16u* pSrcDst, int len, int scaleFactor));
// With 5 in pSrc1 and 12 in pSrc2 the result is 7. Swapping the sources changes the sign.
ZEQAPI(ZeqStatus, zeqsSub_16s, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq16s* pDst, int len));
// pSrc plays the part of pSrc1 above and pSrcDst that of pSrc2, so both forms subtract in the same
// direction.
ZEQAPI(ZeqStatus, zeqsSub_16s_I, (const Zeq16s* pSrc, Zeq16s* pSrcDst, int len));
// Negative halves go to the even neighbour too: 0 - 5 with factor 1 is -2.5 and gives -2, where an
// arithmetic right shift would give -3.
ZEQAPI(ZeqStatus, zeqsSub_16s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq16s* pDst, int len,
                                    int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSub_16s_ISfs, (const Zeq16s* pSrc, Zeq16s* pSrcDst, int len, int scaleFactor));
// Differences lie between -65535 and 65535, which a float holds exactly. pDst must lie apart from
// the sources, as its elements are wider.
ZEQAPI(ZeqStatus, zeqsSub_16s32f, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32f* pDst, int len));
// Rounding comes before saturation: 2147483647 - (-2147483648) with factor 1 is 2147483647.5,
// which rounds to 2147483648 and then saturates to 2147483647.
ZEQAPI(ZeqStatus, zeqsSub_32s_Sfs, (const Zeq32s* pSrc1, const Zeq32s* pSrc2, Zeq32s* pDst, int len,
                                    int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSub_32s_ISfs, (const Zeq32s* pSrc, Zeq32s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSub_16sc_Sfs, (const Zeq16sc* pSrc1, const Zeq16sc* pSrc2, Zeq16sc* pDst, int len,
                                     int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSub_16sc_ISfs, (const Zeq16sc* pSrc, Zeq16sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSub_32sc_Sfs, (const Zeq32sc* pSrc1, const Zeq32sc* pSrc2, Zeq32sc* pDst, int len,
                                     int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSub_32sc_ISfs, (const Zeq32sc* pSrc, Zeq32sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSub_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSub_32f_I, (const Zeq32f* pSrc, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSub_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSub_64f_I, (const Zeq64f* pSrc, Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSub_32fc, (const Zeq32fc* pSrc1, const Zeq32fc* pSrc2, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSub_32fc_I, (const Zeq32fc* pSrc, Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSub_64fc, (const Zeq64fc* pSrc1, const Zeq64fc* pSrc2, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSub_64fc_I, (const Zeq64fc* pSrc, Zeq64fc* pSrcDst, int len));

// ---- A vector and a constant -------------------------------------------------------------------

// pSrc + val. The 64-bit forms round as rndMode says.
ZEQAPI(ZeqStatus, zeqsAddC_8u_Sfs, (const Zeq8u* pSrc, Zeq8u val, Zeq8u* pDst, int len, int scaleFactor));
// In-place forms take val first and the vector second, the reverse of the forms with a pDst. The
// factor divides the whole sum, val included: 10 + 6 with factor 2 gives 4.
ZEQAPI(ZeqStatus, zeqsAddC_8u_ISfs, (Zeq8u val, Zeq8u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAddC_16u_Sfs, (const Zeq16u* pSrc, Zeq16u val, Zeq16u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAddC_16u_ISfs, (Zeq16u val, Zeq16u* pSrcDst, int len, int scaleFactor));
// The unscaled 16-bit sum with a constant comes only in place; for a separate destination,
// zeqsAddC_16s_Sfs with factor 0 gives the same values.
ZEQAPI(ZeqStatus, zeqsAddC_16s_I, (Zeq16s val, Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAddC_16s_Sfs, (const Zeq16s* pSrc, Zeq16s val, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAddC_16s_ISfs, (Zeq16s val, Zeq16s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAddC_32s_Sfs, (const Zeq32s* pSrc, Zeq32s val, Zeq32s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAddC_32s_ISfs, (Zeq32s val, Zeq32s* pSrcDst, int len, int scaleFactor));
// len is unsigned here, so a negative int passed for it turns into a huge count.
ZEQAPI(ZeqStatus, zeqsAddC_64u_Sfs, (const Zeq64u* pSrc, Zeq64u val, Zeq64u* pDst, Zeq32u len, int scaleFactor,
                                     ZeqRoundMode rndMode));
// The mode decides what becomes of a fraction: a sum of 7 with factor 1 is 3.5, which gives 3
// toward zero and 4 to nearest.
ZEQAPI(ZeqStatus, zeqsAddC_64s_Sfs, (const Zeq64s* pSrc, Zeq64s val, Zeq64s* pDst, Zeq32u len, int scaleFactor,
                                     ZeqRoundMode rndMode));
// The real part of val goes to the real parts and the imaginary part to the imaginary ones; a zero
// in either leaves that part unshifted before scaling.
ZEQAPI(ZeqStatus, zeqsAddC_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16sc val, Zeq16sc* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAddC_16sc_ISfs, (Zeq16sc val, Zeq16sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAddC_32sc_Sfs, (const Zeq32sc* pSrc, Zeq32sc val, Zeq32sc* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAddC_32sc_ISfs, (Zeq32sc val, Zeq32sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsAddC_32f, (const Zeq32f* pSrc, Zeq32f val, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAddC_32f_I, (Zeq32f val, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAddC_64f, (const Zeq64f* pSrc, Zeq64f val, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAddC_64f_I, (Zeq64f val, Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAddC_32fc, (const Zeq32fc* pSrc, Zeq32fc val, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAddC_32fc_I, (Zeq32fc val, Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAddC_64fc, (const Zeq64fc* pSrc, Zeq64fc val, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAddC_64fc_I, (Zeq64fc val, Zeq64fc* pSrcDst, int len));

// pSrc - val.
ZEQAPI(ZeqStatus, zeqsSubC_8u_Sfs, (const Zeq8u* pSrc, Zeq8u val, Zeq8u* pDst, int len, int scaleFactor));
// This is the way to lower unsigned elements, since val in zeqsAddC_8u_ISfs cannot be negative.
// Elements below val end at 0.
ZEQAPI(ZeqStatus, zeqsSubC_8u_ISfs, (Zeq8u val, Zeq8u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubC_16u_Sfs, (const Zeq16u* pSrc, Zeq16u val, Zeq16u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubC_16u_ISfs, (Zeq16u val, Zeq16u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubC_16s_I, (Zeq16s val, Zeq16s* pSrcDst, int len));
// Not quite zeqsAddC_16s_Sfs with -val: 32768, the negative of -32768, has no room in 16 bits.
// Here 0 - (-32768) is taken exactly and gives 16384 with factor 1, or 32767 with factor 0.
ZEQAPI(ZeqStatus, zeqsSubC_16s_Sfs, (const Zeq16s* pSrc, Zeq16s val, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubC_16s_ISfs, (Zeq16s val, Zeq16s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubC_32s_Sfs, (const Zeq32s* pSrc, Zeq32s val, Zeq32s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubC_32s_ISfs, (Zeq32s val, Zeq32s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubC_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16sc val, Zeq16sc* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubC_16sc_ISfs, (Zeq16sc val, Zeq16sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubC_32sc_Sfs, (const Zeq32sc* pSrc, Zeq32sc val, Zeq32sc* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubC_32sc_ISfs, (Zeq32sc val, Zeq32sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubC_32f, (const Zeq32f* pSrc, Zeq32f val, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSubC_32f_I, (Zeq32f val, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSubC_64f, (const Zeq64f* pSrc, Zeq64f val, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSubC_64f_I, (Zeq64f val, Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSubC_32fc, (const Zeq32fc* pSrc, Zeq32fc val, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSubC_32fc_I, (Zeq32fc val, Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSubC_64fc, (const Zeq64fc* pSrc, Zeq64fc val, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSubC_64fc_I, (Zeq64fc val, Zeq64fc* pSrcDst, int len));

// val - pSrc.
ZEQAPI(ZeqStatus, zeqsSubCRev_8u_Sfs, (const Zeq8u* pSrc, Zeq8u val, Zeq8u* pDst, int len, int scaleFactor));
// With val 255 and factor 0 this inverts bytes without saturating: 0 becomes 255, and 200 becomes
// 55.
ZEQAPI(ZeqStatus, zeqsSubCRev_8u_ISfs, (Zeq8u val, Zeq8u* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubCRev_16u_Sfs, (const Zeq16u* pSrc, Zeq16u val, Zeq16u* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubCRev_16u_ISfs, (Zeq16u val, Zeq16u* pSrcDst, int len, int scaleFactor));
// With val 0 and factor 0 this negates the vector; -32768 becomes 32767, as 32768 has no room.
ZEQAPI(ZeqStatus, zeqsSubCRev_16s_Sfs, (const Zeq16s* pSrc, Zeq16s val, Zeq16s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubCRev_16s_ISfs, (Zeq16s val, Zeq16s* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubCRev_32s_Sfs, (const Zeq32s* pSrc, Zeq32s val, Zeq32s* pDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubCRev_32s_ISfs, (Zeq32s val, Zeq32s* pSrcDst, int len, int scaleFactor));
// A val of zero negates both parts, unlike zeqsConj_16sc, which changes only the imaginary one.
ZEQAPI(ZeqStatus, zeqsSubCRev_16sc_Sfs, (const Zeq16sc* pSrc, Zeq16sc val, Zeq16sc* pDst, int len,
                                         int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubCRev_16sc_ISfs, (Zeq16sc val, Zeq16sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubCRev_32sc_Sfs, (const Zeq32sc* pSrc, Zeq32sc val, Zeq32sc* pDst, int len,
                                         int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubCRev_32sc_ISfs, (Zeq32sc val, Zeq32sc* pSrcDst, int len, int scaleFactor));
ZEQAPI(ZeqStatus, zeqsSubCRev_32f, (const Zeq32f* pSrc, Zeq32f val, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSubCRev_32f_I, (Zeq32f val, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSubCRev_64f, (const Zeq64f* pSrc, Zeq64f val, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSubCRev_64f_I, (Zeq64f val, Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSubCRev_32fc, (const Zeq32fc* pSrc, Zeq32fc val, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSubCRev_32fc_I, (Zeq32fc val, Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSubCRev_64fc, (const Zeq64fc* pSrc, Zeq64fc val, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSubCRev_64fc_I, (Zeq64fc val, Zeq64fc* pSrcDst, int len));

// ---- Products into a sum -----------------------------------------------------------------------

// pSrcDst + pSrc1 * pSrc2; a scale factor divides the whole sum, with what was in pSrcDst before. In
// floating point the product is rounded before it is added. The 32s form computes in double precision:
// with a positive scale factor a result can be one off where the product takes more than 53 bits, and
// factors from 63 on give zeros.
ZEQAPI(ZeqStatus, zeqsAddProduct_16s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq16s* pSrcDst, int len,
                                           int scaleFactor));
// With 1000 in pSrcDst, 300 * 200 and factor 2 the result is 61000 / 4 = 15250. Over repeated
// calls the older contents are divided each time, so early products count for less and less; use
// factor 0 for a plain running sum.
ZEQAPI(ZeqStatus, zeqsAddProduct_16s32s_Sfs, (const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32s* pSrcDst, int len,
                                              int scaleFactor));
// 2147483647 squared is 2^62 - 2^32 + 1, an odd number of 62 bits, so a double cannot hold it
// exactly.
ZEQAPI(ZeqStatus, zeqsAddProduct_32s_Sfs, (const Zeq32s* pSrc1, const Zeq32s* pSrc2, Zeq32s* pSrcDst, int len,
                                           int scaleFactor));
// As the product is rounded on its own, results can differ in the last bits from those of a fused
// multiply-add such as fmaf.
ZEQAPI(ZeqStatus, zeqsAddProduct_32f, (const Zeq32f* pSrc1, const Zeq32f* pSrc2, Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAddProduct_64f, (const Zeq64f* pSrc1, const Zeq64f* pSrc2, Zeq64f* pSrcDst, int len));
// A full complex product, with neither factor conjugated: (1, 2) * (3, 4) adds (-5, 10) to
// pSrcDst.
ZEQAPI(ZeqStatus, zeqsAddProduct_32fc, (const Zeq32fc* pSrc1, const Zeq32fc* pSrc2, Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAddProduct_64fc, (const Zeq64fc* pSrc1, const Zeq64fc* pSrc2, Zeq64fc* pSrcDst, int len));

// pSrcDst + pSrc * val.
ZEQAPI(ZeqStatus, zeqsAddProductC_32f, (const Zeq32f* pSrc, Zeq32f val, Zeq32f* pSrcDst, int len));

ZEQ_DECLARATIONS_END

#endif
