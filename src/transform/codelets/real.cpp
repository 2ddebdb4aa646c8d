// Real numbers, and half their spectra.
#include "transform/codelets/routines.h"

ZEQ_CODELETS(Numbers::real)
