// Complex numbers with their parts side by side.
#include "transform/codelets/routines.h"

ZEQ_CODELETS(Numbers::interleaved)

namespace zeq {
template struct CodeletTable<Numbers::interleaved, float, forward, 20, 21, 22, 24, 26, 28, 30>;
template struct CodeletTable<Numbers::interleaved, float, inverse, 20, 21, 22, 24, 26, 28, 30>;
template struct CodeletTable<Numbers::interleaved, double, forward, 20, 21, 22, 24, 26, 28, 30>;
template struct CodeletTable<Numbers::interleaved, double, inverse, 20, 21, 22, 24, 26, 28, 30>;
}  // namespace zeq
