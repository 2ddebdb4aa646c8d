// The fast Fourier transform.
#ifndef ZEQSP_FFT_H
#define ZEQSP_FFT_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
