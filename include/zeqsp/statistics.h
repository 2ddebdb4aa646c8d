// Vectors summed up: sums, means, deviations, norms, products, extrema, counts.
#ifndef ZEQSP_STATISTICS_H
#define ZEQSP_STATISTICS_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// ---- Values counted, looked up and replaced ----------------------------------------------------

// How many elements lie between the bounds, neither of which counts.
ZEQAPI(ZeqStatus, zeqsCountInRange_32s, (const Zeq32s* pSrc, int len, int* pCount, Zeq32s lower, Zeq32s upper));

// The entry of an ascending table that is nearest to a value, or to each element of a vector, and its place in
// the table. Of two that are equally near it is the lower one.
ZEQAPI(ZeqStatus, zeqsFindNearestOne_16u, (Zeq16u value, Zeq16u* pNearest, int* pIndex, const Zeq16u* pTable,
                                           int tableLen));
ZEQAPI(ZeqStatus, zeqsFindNearest_16u, (const Zeq16u* pSrc, Zeq16u* pNearest, int* pIndex, int len,
                                        const Zeq16u* pTable, int tableLen));

// NaNs of every kind become the value, which may be one itself. A vector without any is only read.
ZEQAPI(ZeqStatus, zeqsReplaceNAN_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f value));
ZEQAPI(ZeqStatus, zeqsReplaceNAN_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f value));

ZEQ_DECLARATIONS_END

#endif
