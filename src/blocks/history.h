// Signals that come in pieces: what a filter needs of the elements so far.
#pragma once

#include <string.h>

#include "blocks/vec.h"

namespace zeq {

// The last `count` elements of a signal, oldest first, once `len` more have come: `before` has those until now, and
// may be the same place as `next`. The new ones lie elsewhere.
template <class T> void keepLast(T* next, const T* before, int count, const T* src, int len) {
    if (len >= count) {         // where the count is a constant, without a call
        memcpy((void*)next, (const void*)(src + len - count), count * sizeof(T));
    } else {
        memmove((void*)next, (const void*)(before + len), (count - len) * sizeof(T));
        memcpy((void*)(next + count - len), (const void*)src, len * sizeof(T));
    }
}

}  // namespace zeq
