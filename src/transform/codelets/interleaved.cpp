// Complex numbers with their parts side by side.
#include "transform/codelets/routines.h"

ZEQ_CODELETS(interleaved)

namespace zeq {
template struct CodeletTable<interleaved, float, forward, 20, 21, 22, 24, 26, 28, 30>;
template struct CodeletTable<interleaved, float, inverse, 20, 21, 22, 24, 26, 28, 30>;
template struct CodeletTable<interleaved, double, forward, 20, 21, 22, 24, 26, 28, 30>;
template struct CodeletTable<interleaved, double, inverse, 20, 21, 22, 24, 26, 28, 30>;
}  // namespace zeq
