// Blocks of bytes, copied and filled: what Copy, Move, Set and Zero stand on.
#pragma once

#include <smmintrin.h>
#include <stddef.h>

#include "blocks/api.h"

namespace zeq {

// The blocks may be apart or overlap in any way. Equal ones are left alone.
ZEQ_SHARED void MoveBytes(const void* src, void* dst, size_t bytes);

// Writes the pattern over and over, starting at dst with its first byte. The pattern repeats within
// its 16 bytes if what it holds is shorter.
ZEQ_SHARED void SetFill(__m128i pattern, void* dst, size_t bytes);

}  // namespace zeq
