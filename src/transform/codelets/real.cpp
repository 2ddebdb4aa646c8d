// Real numbers, and their spectra in the Perm order.
#include "transform/codelets/routines.h"

ZEQ_CODELETS(real)
