// Signals and random numbers.
#ifndef ZEQSP_GENERATORS_H
#define ZEQSP_GENERATORS_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
