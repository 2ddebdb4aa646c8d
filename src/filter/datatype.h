// The types of taps and signals that size queries are asked about.
#pragma once

#include "blocks/api.h"

namespace zeq {

// Calls f with an element of the data type.
template <class F> ZeqStatus withType(ZeqDataType dataType, F f) {
    switch (dataType) {
    case ZEQ_TYPE_32F: return f(Zeq32f{});
    case ZEQ_TYPE_32FC: return f(Zeq32fc{});
    case ZEQ_TYPE_64F: return f(Zeq64f{});
    case ZEQ_TYPE_64FC: return f(Zeq64fc{});
    default: return ZEQ_ERR_DATA_TYPE;
    }
}

}  // namespace zeq
