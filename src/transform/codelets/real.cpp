// Real numbers, and half their spectra.
#include "transform/codelets/routines.h"

ZEQ_CODELETS(Numbers::real, ZEQ_CODELETS_BY_ORDER)
ZEQ_CODELETS(Numbers::real, ZEQ_CODELETS_BY_LENGTH)
