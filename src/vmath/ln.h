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
            reciprocal[i] = (int)(0x1p12 / middle + 0.5) * 0x1p-12;
            precise::Real ln = -precise::ln(reciprocal[i]);
            high[i] = (Zeq64s)(ln / unit) * unit, low[i] = (double)(ln - high[i]);
        }
    }
};
inline constexpr LnTable lnTable;

// ln x = high + low + uLow - u^2/2 + u^3/3 - ..., where u = uHigh + uLow is at most 2^-8.9 and high, uHigh,
// uHigh^2 and uLow are exact.
struct Logarithm {
    Vec<double> high, low, uHigh, uLow;

    // u^from/from - u^(from+1)/(from+1) + ... up to u^last/last, over u^from and with the signs of ln(1 + u).
    template <int from, int last> ZEQ_INLINE Vec<double> series() const {
        Vec<double> u = uHigh + uLow, sum = splat(last % 2 ? 1. / last : -1. / last);
#pragma GCC unroll 8
        for (int n = last - 1; n >= from; n--) sum = sum * u + (n % 2 ? 1. / n : -1. / n);
        return sum;
    }

    ZEQ_INLINE Vec<double> rounded() const {
        Vec<double> u = uHigh + uLow;
        return high + (low + uLow + series<2, 6>() * (u * u));
    }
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
    // u = m * reciprocal - 1, m in two halves
    Vec<double> reciprocal = each(lnTable.reciprocal), top = (Vec<double>)((Vec<Zeq64s>)m & ~0xFFFFFFFFll);
    Vec<double> uHigh = top * reciprocal - 1, uLow = (m - top) * reciprocal;
    return {k * ln2.high + each(lnTable.high) + uHigh, k * ln2.low + each(lnTable.low), uHigh, uLow};
}

}  // namespace zeq
