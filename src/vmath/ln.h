// The logarithm of doubles in two parts, for the functions that are made of it.
#pragma once

#include <math.h>

#include <bit>
#include <limits>

#include "vmath/kernel.h"
#include "vmath/precise.h"

namespace zeq {

// first <= x < end, where first is not negative, in one comparison.
template <class T> ZEQ_INLINE auto isBetween(Vec<T> x, T first, T end) {
    return (Vec<T>)((Vec<std::make_unsigned_t<T>>)x - first + lowest<T>) < end - first + lowest<T>;
}

// For positive numbers the order of the floats is that of their bits.
template <class T> ZEQ_INLINE auto isPositiveNormal(Vec<T> x) {
    using Bits = std::conditional_t<sizeof(T) == 4, Zeq32s, Zeq64s>;
    return isBetween<Bits>((Vec<Bits>)x, std::bit_cast<Bits>(std::numeric_limits<T>::min()),
                           std::bit_cast<Bits>(T(INFINITY)));
}

constexpr Zeq64s fractionBits = (1ll << 52) - 1;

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
    constexpr auto ln2 = precise::split<double>(precise::ln2, 38);
    constexpr double unit = 0x1p52;                 // whose fraction counts by 1

    Vec<Zeq64u> place = (Vec<Zeq64u>)x + (LnTable::one - LnTable::start);
    Vec<double> k = (((Vec<double>)(place >> 52 | std::bit_cast<Zeq64s>(unit)) - (unit + 1023)) + ... + exponent);
    Vec<double> m = (Vec<double>)((place & fractionBits) + LnTable::start);

    Vec<Zeq32u> i = (Vec<Zeq32u>)(place >> LnTable::intervalBits) % LnTable::steps;
    auto from = [a = i[0], b = i[2]](const double* table) { return Vec<double>{table[a], table[b]}; };
    // u = m * reciprocal - 1, with m in two halves: the upper one the nearest, so that the two parts of a
    // small u don't cancel each other.
    Vec<double> reciprocal = from(lnTable.reciprocal);
    Vec<double> top = (Vec<double>)(((Vec<Zeq64s>)m + (1ll << 31)) & ~0xFFFFFFFFll);
    Vec<double> uHigh = top * reciprocal - 1, uLow = (m - top) * reciprocal;
    return {k * ln2.high + from(lnTable.high) + uHigh, k * ln2.low + from(lnTable.low), uHigh, uLow};
}

// The same in single precision, where high + low is all there is.
struct SingleLogarithm {
    Vec<float> high, low;
};

ZEQ_INLINE SingleLogarithm logarithm(Vec<float> x) {
    // x = (1 + r) * 2^k with r from -1/3 to 1/3
    constexpr Zeq32u pivot = std::bit_cast<Zeq32u>(2 / 3.f);
    constexpr auto ln2 = precise::split<float>(precise::ln2, 16);
    Vec<Zeq32u> t = (Vec<Zeq32u>)x - pivot;
    Vec<float> k = toFloats((Vec<Zeq32s>)t >> 23);
    Vec<float> r = (Vec<float>)((t & 0x7FFFFF) + pivot) - 1;

    // With s = r / (2 + r), ln(1 + r) = 2s + 2/3 s^3 + 2/5 s^5 + ..., and 2s = r - rs. With
    // these factors, found by Remez' exchange, three terms come closest: to 3e-9 of the logarithm.
    Vec<float> s = r / (r + 2), z = s * s;
    Vec<float> curve = s * (z * ((0.3036519967f * z + 0.3995761078f) * z + 0.6666694947f) - r);
    Vec<float> high = k * ln2.high + r, lost = k * ln2.high - high + r;
    return {high, lost + k * ln2.low + curve};
}

}  // namespace zeq
