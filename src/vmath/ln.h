// The logarithm of doubles in two parts, for the functions that are made of it.
#pragma once

#include <bit>

#include "vmath/frame.h"
#include "vmath/precise.h"

namespace zeq {

// x = m * 2^k with m from `start` up to twice that, in equal intervals of the bit pattern. 1 is the
// middle of one, so that logarithms near 0 suffer no cancellation.
struct LnTable {
    static constexpr int steps = 256, intervalBits = 52 - 8;
    static constexpr Zeq64s one = std::bit_cast<Zeq64s>(1.0), interval = 1ll << intervalBits;
    static constexpr Zeq64s start = one - 160 * interval + interval / 2;

    // For each interval the reciprocal of a number near its middle, of few digits, and that number's
    // logarithm: its multiple of `unit`, and the rest.
    static constexpr double unit = 0x1p-38;
    double reciprocal[steps], high[steps], low[steps];

    consteval LnTable() : reciprocal(), high(), low() {
        for (int i = 0; i < steps; i++) {
            double middle = std::bit_cast<double>(start + i * interval + interval / 2);
            reciprocal[i] = (int)(0x1p15 / middle + 0.5) * 0x1p-15;
            precise::Real ln = -precise::ln(reciprocal[i]);
            high[i] = (Zeq64s)(ln / unit) * unit, low[i] = (double)(ln - high[i]);
        }
    }
};
inline constexpr LnTable lnTable;

// ln x = high + low; high is exact, and low nearly always much the smaller.
struct Logarithm {
    Vec<double> high, low;
};

// For positive normal numbers. `exponent`, where given, multiplies x by that power of two.
template <class... Exponent> ZEQ_INLINE Logarithm logarithm(Vec<double> x, Exponent... exponent) {
    constexpr Zeq64s fraction = (1ll << 52) - 1;
    constexpr double biased = 0x1p52;               // with an integer below 2^52 as its fraction: 2^52 more
    constexpr auto ln2 = precise::split<double>(precise::ln2, 38);

    Vec<Zeq64u> place = (Vec<Zeq64u>)x + (LnTable::one - LnTable::start);
    Vec<double> k = (((Vec<double>)(place >> 52 | std::bit_cast<Zeq64s>(biased)) - (biased + 1023)) + ... + exponent);
    Vec<double> m = (Vec<double>)((place & fraction) + LnTable::start);

    Vec<Zeq32u> i = (Vec<Zeq32u>)(place >> LnTable::intervalBits) % LnTable::steps;
    auto each = [a = i[0], b = i[2]](const double* table) __attribute__((always_inline)) {
        return Vec<double>{table[a], table[b]};
    };
    // u = m * reciprocal - 1, in a part that is exact and a small one.
    Vec<double> r = each(lnTable.reciprocal), top = (Vec<double>)((Vec<Zeq64s>)m & ~0xFFFFFFFFll);
    Vec<double> uHigh = top * r - 1, uLow = (m - top) * r, u = uHigh + uLow;

    Vec<double> series = (((-1 / 6. * u + 1 / 5.) * u - 1 / 4.) * u + 1 / 3.) * u - 0.5;
    return {k * ln2.high + each(lnTable.high) + uHigh, k * ln2.low + each(lnTable.low) + uLow + series * (u * u)};
}

}  // namespace zeq
