// Vectors summed up: sums, means, deviations, norms, products, extrema, counts.
#ifndef ZEQSP_STATISTICS_H
#define ZEQSP_STATISTICS_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
