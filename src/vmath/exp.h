// The exponential of doubles in parts, for the functions that are made of it.
#pragma once

#include <bit>

#include "vmath/kernel.h"
#include "vmath/precise.h"

namespace zeq {

// 2^(j/steps), and what a double leaves of it.
struct ExpTable {
    static constexpr int steps = 128;
    double high[steps], low[steps];

    consteval ExpTable() : high(), low() {
        for (int j = 0; j < steps; j++) {
            precise::Real power = precise::exp(precise::ln2 * j / steps);
            high[j] = (double)power, low[j] = (double)(power - high[j]);
        }
    }
};
inline constexpr ExpTable expTable;

// (y + low) * 2^k, with y between 0.99 and 2.01 and low what y has no room for.
struct Scaled {
    Vec<double> y, low;
    Vec<Zeq64u> k;              // stands in the exponent field; what lies above the field means nothing

    // 2^k, and y * 2^k by adding to the exponent, where they are normal numbers.
    ZEQ_INLINE Vec<double> unit() const { return (Vec<double>)((Vec<Zeq64u>)splat(1.) + k); }
    ZEQ_INLINE Vec<double> normal() const { return (Vec<double>)((Vec<Zeq64u>)y + k); }

    // The first lane, for products that may lie at the end `bound` (2^64 or 2^-64) of the range and
    // beyond: the last step rounds for good.
    ZEQ_INLINE double toward(double bound) const {
        return Scaled{y, low, k + std::bit_cast<Zeq64u>(1.) - std::bit_cast<Zeq64u>(bound)}.normal()[0] * bound;
    }
};

// e^(x + low) for |x| up to 745, to 0.51 units in the last place; `low`, where given, is what the
// double x leaves of the argument.
template <class... Low> ZEQ_INLINE Scaled exponential(Vec<double> x, Low... low) {
    constexpr unsigned steps = ExpTable::steps;
    constexpr auto step = precise::split<double>(precise::ln2 / steps, 34);
    constexpr double shifter = 0x1.8p52;            // moves an integer to the lowest bits

    Vec<double> shifted = x * (double)(steps / precise::ln2) + shifter, n = shifted - shifter;
    Vec<double> r = ((x - n * step.high - n * step.low) + ... + low);
    Vec<double> z = r * r, q = r + z * (0.5 + 1 / 6. * r + z * (1 / 24. + 1 / 120. * r));

    unsigned a = ((Vec<Zeq32u>)shifted)[0] % steps, b = ((Vec<Zeq32u>)shifted)[2] % steps;
    Vec<double> power = {expTable.high[a], expTable.high[b]}, rest = {expTable.low[a], expTable.low[b]};
    Vec<double> curve = power * q + rest, y = power + curve;
    return {y, power - y + curve, (Vec<Zeq64u>)shifted / steps << 52};
}

}  // namespace zeq
