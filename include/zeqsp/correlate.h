// Convolution and correlation.
#ifndef ZEQSP_CORRELATE_H
#define ZEQSP_CORRELATE_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
