// One bin of a Fourier transform.
#ifndef ZEQSP_GOERTZEL_H
#define ZEQSP_GOERTZEL_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
