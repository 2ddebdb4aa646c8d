// Roots, exponentials, logarithms, arctangents.
#ifndef ZEQSP_VMATH_H
#define ZEQSP_VMATH_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
