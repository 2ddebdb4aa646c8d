// Signals that come in pieces: what a filter needs of the elements so far.
#pragma once

#include <string.h>

#include <algorithm>

#include "blocks/vec.h"

namespace zeq {

// The last `count` elements of a signal, oldest first, once `len` more have come: `before` has those until now, and
// may be the same place as `next`. The new ones lie elsewhere.
template <class T> void keepLast(T* next, const T* before, int count, const T* src, int len) {
    const int old = std::max(count - len, 0), fresh = count - old;
    memmove((void*)next, (const void*)(before + count - old), old * sizeof(T));
    memcpy((void*)(next + old), (const void*)(src + len - fresh), fresh * sizeof(T));
}

}  // namespace zeq
