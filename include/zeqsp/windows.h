// Vectors multiplied by a window.
#ifndef ZEQSP_WINDOWS_H
#define ZEQSP_WINDOWS_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

ZEQ_DECLARATIONS_END

#endif
