// The discrete cosine transform.
#ifndef ZEQSP_DCT_H
#define ZEQSP_DCT_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
