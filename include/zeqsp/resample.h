// Signals at another sampling rate.
#ifndef ZEQSP_RESAMPLE_H
#define ZEQSP_RESAMPLE_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
