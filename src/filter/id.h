// The first word of the specs and states of filters without a published id. By it, a call tells a block that it can't
// use: zeros, one that an Init refused, one of another filter, or one whose taps are of another type.
#pragma once

#include "blocks/vec.h"

namespace zeq {

enum class FilterKind { singleRate, multiRate, sparse, sparseRecursive, resampler, ratioResampler };

// Init writes it last, over a 0 that it wrote first.
template <class Tap> constexpr int filterId(FilterKind kind) {
    return 0x464C5400 + 16 * (int)kind + (int)sizeof(Part<Tap>) + isComplex<Tap>;
}

}  // namespace zeq
