// Recursive filters and their design.
#ifndef ZEQSP_IIR_H
#define ZEQSP_IIR_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
