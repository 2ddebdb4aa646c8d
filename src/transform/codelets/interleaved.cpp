// Complex numbers with their parts side by side.
#include "transform/codelets/routines.h"

ZEQ_CODELETS(interleaved)
