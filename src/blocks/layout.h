// Where things lie in the blocks that callers provide: on 64-byte boundaries, wherever a block begins.
#pragma once

#include "core/zeqcore.h"
#include "zeqsp/types.h"

namespace zeq {

// x, or the next multiple of 64 above it: sizes are computed in 64 bits, where none can wrap.
constexpr Zeq64u up64(Zeq64u x) { return (x + 63) & ~Zeq64u(63); }

// The first boundary from `place` on.
template <class T> T* atBoundary(const void* place) { return (T*)zeqcore::zeqAlignPtr((char*)place, 64); }

}  // namespace zeq
