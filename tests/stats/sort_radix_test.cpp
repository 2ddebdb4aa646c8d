// Radix sorts, of vectors and of the places of their elements.
#include <limits.h>

#include <algorithm>
#include <numeric>

#include "support.h"

namespace {

// An element's rank among all of its type: floats in the order of their bits, the negative ones turned round.
template <class T> Zeq64s rank(T x) {
    if constexpr (std::is_integral_v<T>) return x ^ (std::is_signed_v<T> || sizeof(T) < 8 ? 0 : Zeq64s(1) << 63);
    std::conditional_t<sizeof(T) == 4, Zeq32s, Zeq64s> bits;
    memcpy(&bits, &x, sizeof x);
    return bits < 0 ? ~bits ^ std::numeric_limits<Zeq64s>::min() : bits;
}

}  // namespace
