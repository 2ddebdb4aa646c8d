// Filters of finite response: single-rate, multi-rate, adaptive and sparse, and their design.
#ifndef ZEQSP_FIR_H
#define ZEQSP_FIR_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
