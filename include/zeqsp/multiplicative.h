// Multiplying, dividing, squaring, normalising.
#ifndef ZEQSP_MULTIPLICATIVE_H
#define ZEQSP_MULTIPLICATIVE_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
