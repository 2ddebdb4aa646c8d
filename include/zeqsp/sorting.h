// Sorted vectors, and the order in which a vector would be sorted.
#ifndef ZEQSP_SORTING_H
#define ZEQSP_SORTING_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- Sorting -----------------------------------------------------------------------------------

// Sort a vector in place, without any further memory. NaNs stand behind all numbers, in either order.
ZEQAPI(ZeqStatus, zeqsSortAscend_8u_I, (Zeq8u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSortAscend_16u_I, (Zeq16u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSortAscend_16s_I, (Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSortAscend_32s_I, (Zeq32s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSortAscend_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSortAscend_64f_I, (Zeq64f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSortDescend_8u_I, (Zeq8u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSortDescend_16u_I, (Zeq16u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSortDescend_16s_I, (Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSortDescend_32s_I, (Zeq32s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSortDescend_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSortDescend_64f_I, (Zeq64f* pSrcDst, int len));

// The same, and pDstIndx receives for every place the place that its element had before: entry k is where
// the element that is now at k came from. Equal elements may come in any order, but always in the same one.
ZEQAPI(ZeqStatus, zeqsSortIndexAscend_8u_I, (Zeq8u* pSrcDst, int* pDstIndx, int len));
ZEQAPI(ZeqStatus, zeqsSortIndexAscend_16u_I, (Zeq16u* pSrcDst, int* pDstIndx, int len));
ZEQAPI(ZeqStatus, zeqsSortIndexAscend_16s_I, (Zeq16s* pSrcDst, int* pDstIndx, int len));
ZEQAPI(ZeqStatus, zeqsSortIndexAscend_32s_I, (Zeq32s* pSrcDst, int* pDstIndx, int len));
ZEQAPI(ZeqStatus, zeqsSortIndexAscend_32f_I, (Zeq32f* pSrcDst, int* pDstIndx, int len));
ZEQAPI(ZeqStatus, zeqsSortIndexAscend_64f_I, (Zeq64f* pSrcDst, int* pDstIndx, int len));
ZEQAPI(ZeqStatus, zeqsSortIndexDescend_8u_I, (Zeq8u* pSrcDst, int* pDstIndx, int len));
ZEQAPI(ZeqStatus, zeqsSortIndexDescend_16u_I, (Zeq16u* pSrcDst, int* pDstIndx, int len));
ZEQAPI(ZeqStatus, zeqsSortIndexDescend_16s_I, (Zeq16s* pSrcDst, int* pDstIndx, int len));
ZEQAPI(ZeqStatus, zeqsSortIndexDescend_32s_I, (Zeq32s* pSrcDst, int* pDstIndx, int len));
ZEQAPI(ZeqStatus, zeqsSortIndexDescend_32f_I, (Zeq32f* pSrcDst, int* pDstIndx, int len));
ZEQAPI(ZeqStatus, zeqsSortIndexDescend_64f_I, (Zeq64f* pSrcDst, int* pDstIndx, int len));

// ---- Radix sorts -------------------------------------------------------------------------------

// From a few thousand elements on these are faster, by half at 100,000, but not for 8 bits. They need a buffer as
// large as the vector and up to 40 KB more: ask for its size with the same length and element type, by the query
// of the same form, with or without _L. Index sorts have queries of their own, below. The buffer can lie at any
// address, and holds nothing between calls.
//
// Floats are ordered by their bits as well: -0.0 stands below 0.0, and NaNs beyond the infinity of their sign.
//
// A size that an int can't hold gives ZEQ_ERR_SIZE.
ZEQAPI(ZeqStatus, zeqsSortRadixGetBufferSize, (int len, ZeqDataType dataType, int* pSize));
ZEQAPI(ZeqStatus, zeqsSortRadixGetBufferSize_L, (ptrdiff_t len, ZeqDataType dataType, ptrdiff_t* pSize));

ZEQAPI(ZeqStatus, zeqsSortRadixAscend_8u_I, (Zeq8u* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixAscend_16u_I, (Zeq16u* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixAscend_16s_I, (Zeq16s* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixAscend_32u_I, (Zeq32u* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixAscend_32s_I, (Zeq32s* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixAscend_32s_I_L, (Zeq32s* pSrcDst, ptrdiff_t len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixAscend_32f_I, (Zeq32f* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixAscend_32f_I_L, (Zeq32f* pSrcDst, ptrdiff_t len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixAscend_64u_I_L, (Zeq64u* pSrcDst, ptrdiff_t len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixAscend_64s_I_L, (Zeq64s* pSrcDst, ptrdiff_t len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixAscend_64f_I, (Zeq64f* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixAscend_64f_I_L, (Zeq64f* pSrcDst, ptrdiff_t len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixDescend_8u_I, (Zeq8u* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixDescend_16u_I, (Zeq16u* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixDescend_16s_I, (Zeq16s* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixDescend_32u_I, (Zeq32u* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixDescend_32s_I, (Zeq32s* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixDescend_32s_I_L, (Zeq32s* pSrcDst, ptrdiff_t len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixDescend_32f_I, (Zeq32f* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixDescend_32f_I_L, (Zeq32f* pSrcDst, ptrdiff_t len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixDescend_64u_I_L, (Zeq64u* pSrcDst, ptrdiff_t len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixDescend_64s_I_L, (Zeq64s* pSrcDst, ptrdiff_t len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixDescend_64f_I, (Zeq64f* pSrcDst, int len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixDescend_64f_I_L, (Zeq64f* pSrcDst, ptrdiff_t len, Zeq8u* pBuffer));

// The places of the elements in sorted order, that of the first one first; equal elements stay in order. The
// elements themselves are only read. They lie strideBytes apart, so they may be members of an array of
// structures, and a negative stride walks downward from pSrc. A stride shorter than an element gives
// ZEQ_ERR_LENGTH. The buffer holds a place for each element, and may be several times as large as the vector:
// take its size from these queries, not from those above.
ZEQAPI(ZeqStatus, zeqsSortRadixIndexGetBufferSize, (int len, ZeqDataType dataType, int* pSize));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexGetBufferSize_L, (ptrdiff_t len, ZeqDataType dataType, ptrdiff_t* pSize));

ZEQAPI(ZeqStatus, zeqsSortRadixIndexAscend_8u, (const Zeq8u* pSrc, int strideBytes, int* pDstIndx, int len,
                                                Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexAscend_16u, (const Zeq16u* pSrc, int strideBytes, int* pDstIndx, int len,
                                                 Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexAscend_16s, (const Zeq16s* pSrc, int strideBytes, int* pDstIndx, int len,
                                                 Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexAscend_32u, (const Zeq32u* pSrc, int strideBytes, int* pDstIndx, int len,
                                                 Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexAscend_32s, (const Zeq32s* pSrc, int strideBytes, int* pDstIndx, int len,
                                                 Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexAscend_32f, (const Zeq32f* pSrc, int strideBytes, int* pDstIndx, int len,
                                                 Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexAscend_64u_L, (const Zeq64u* pSrc, int strideBytes, int* pDstIndx,
                                                   ptrdiff_t len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexAscend_64s_L, (const Zeq64s* pSrc, int strideBytes, int* pDstIndx,
                                                   ptrdiff_t len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexDescend_8u, (const Zeq8u* pSrc, int strideBytes, int* pDstIndx, int len,
                                                 Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexDescend_16u, (const Zeq16u* pSrc, int strideBytes, int* pDstIndx, int len,
                                                  Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexDescend_16s, (const Zeq16s* pSrc, int strideBytes, int* pDstIndx, int len,
                                                  Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexDescend_32u, (const Zeq32u* pSrc, int strideBytes, int* pDstIndx, int len,
                                                  Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexDescend_32s, (const Zeq32s* pSrc, int strideBytes, int* pDstIndx, int len,
                                                  Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexDescend_32f, (const Zeq32f* pSrc, int strideBytes, int* pDstIndx, int len,
                                                  Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexDescend_64u_L, (const Zeq64u* pSrc, int strideBytes, int* pDstIndx,
                                                    ptrdiff_t len, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsSortRadixIndexDescend_64s_L, (const Zeq64s* pSrc, int strideBytes, int* pDstIndx,
                                                    ptrdiff_t len, Zeq8u* pBuffer));

ZEQ_DECLARATIONS_END

#endif
