// Fourier transforms of any length, and the Hilbert transform.
#ifndef ZEQSP_DFT_H
#define ZEQSP_DFT_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
