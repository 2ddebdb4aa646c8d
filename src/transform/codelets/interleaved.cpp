// Complex numbers with their parts side by side.
#include "transform/codelets/routines.h"

ZEQ_CODELETS(Numbers::interleaved, ZEQ_CODELETS_BY_ORDER)
ZEQ_CODELETS(Numbers::interleaved, ZEQ_CODELETS_BY_LENGTH)
ZEQ_CODELETS(Numbers::interleaved, ZEQ_LONGER_CODELETS)
