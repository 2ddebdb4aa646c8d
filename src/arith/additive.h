// Sums and differences of floats, under the names that those of integers have: an operation that is
// written with them serves every type.
#pragma once

#include "blocks/scale.h"

namespace zeq {

// Where x and y are both NaNs the result is x, which a plain sum does not promise: compilers swap its
// terms.
template <class V> requires std::is_floating_point_v<Lane<V>> ZEQ_INLINE V sum(V x, V y) {
    if constexpr (sizeof(Lane<V>) == 4) __asm__("addps %1, %0" : "+x"(x) : "x"(y));
    else __asm__("addpd %1, %0" : "+x"(x) : "x"(y));
    return x;
}
template <class V> requires std::is_floating_point_v<Lane<V>> ZEQ_INLINE V difference(V x, V y) {
    return x - y;
}

}  // namespace zeq
