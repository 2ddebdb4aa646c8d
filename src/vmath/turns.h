// Angles that grow by equal steps: those of a frequency, given in turns from one element to the next.
#pragma once

#include "blocks/lanes.h"
#include "vmath/precise_pi.h"

namespace zeq {

constexpr double fullTurn = 2 * (double)precise::pi;

// n times the rate, without whole turns: from -0.5 to 0.5. The rate's first 22 digits make exact products.
template <class V> ZEQ_INLINE V turnsAt(double rate, V n) {
    const double high = ((Vec<double>)((Vec<Zeq64u>)Vec<double>{rate} & ~0ull << 31))[0];
    V turns = n * high;
    return turns - nearest(turns) + n * (rate - high);
}
template <class N> requires std::is_arithmetic_v<N> ZEQ_INLINE double turnsAt(double rate, N n) {
    return turnsAt(rate, splat((double)n))[0];
}

}  // namespace zeq
