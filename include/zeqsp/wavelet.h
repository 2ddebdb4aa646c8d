// Wavelet transforms.
#ifndef ZEQSP_WAVELET_H
#define ZEQSP_WAVELET_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
