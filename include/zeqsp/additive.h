// Adding and subtracting.
#ifndef ZEQSP_ADDITIVE_H
#define ZEQSP_ADDITIVE_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
