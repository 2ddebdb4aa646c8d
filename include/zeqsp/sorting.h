// Sorted vectors, and the order in which a vector would be sorted.
#ifndef ZEQSP_SORTING_H
#define ZEQSP_SORTING_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
