// Complex vectors and packed spectra.
#ifndef ZEQSP_COMPLEX_H
#define ZEQSP_COMPLEX_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
