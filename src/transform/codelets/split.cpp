// Complex numbers with their parts in two arrays.
#include "transform/codelets/routines.h"

ZEQ_CODELETS(Numbers::split)
