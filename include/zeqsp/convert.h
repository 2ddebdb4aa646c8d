// Conversion between element types.
#ifndef ZEQSP_CONVERT_H
#define ZEQSP_CONVERT_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
