// What the additive families share.
#pragma once

#include "blocks/vec.h"

namespace zeq {

// x + y for floats. Where both are NaNs the result is x, which a plain sum does not promise: compilers
// swap its terms.
template <class V> ZEQ_INLINE V addInOrder(V x, V y) {
    if constexpr (sizeof(x[0]) == 4) __asm__("addps %1, %0" : "+x"(x) : "x"(y));
    else __asm__("addpd %1, %0" : "+x"(x) : "x"(y));
    return x;
}

}  // namespace zeq
