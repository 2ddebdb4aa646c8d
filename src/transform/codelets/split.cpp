// Complex numbers with their parts in two arrays.
#include "transform/codelets/routines.h"

ZEQ_CODELETS(Numbers::split, ZEQ_CODELETS_BY_ORDER)
ZEQ_CODELETS(Numbers::split, ZEQ_CODELETS_BY_LENGTH)
