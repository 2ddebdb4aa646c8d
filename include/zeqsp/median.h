// Medians and sums of a window that slides over a vector.
#ifndef ZEQSP_MEDIAN_H
#define ZEQSP_MEDIAN_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
