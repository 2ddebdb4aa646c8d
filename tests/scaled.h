// The rule of scaled integer results, as plainly as it can be written: what tests hold the library to.
#pragma once

#include <limits>
#include <random>
#include <vector>

#include "zeqsp.h"

// The exact result 2 * half + odd times 2^-scaleFactor, rounded and saturated.
template <class D, class Half>
D scaledHalf(Half half, bool odd, int scaleFactor, ZeqRoundMode mode = ZEQ_ROUND_NEAR) {
    constexpr Half lowest = std::numeric_limits<Half>::lowest(), highest = std::numeric_limits<Half>::max();
    constexpr D from = std::numeric_limits<D>::lowest(), to = std::numeric_limits<D>::max();
    Half value = half;
    if (scaleFactor > 0) {
        bool firstLost = odd, anyOther = false;
        for (int i = 1; i < scaleFactor && i < 200; i++) {
            anyOther |= firstLost;
            firstLost = value & 1;
            value >>= 1;
        }
        bool tieGoesUp = mode == ZEQ_ROUND_NEAR ? value & 1 : half >= 0;
        bool up = firstLost && (anyOther || tieGoesUp);
        if (mode == ZEQ_ROUND_ZERO) up = half < 0 && (firstLost || anyOther);
        if (value < highest) value += up;
    } else {
        for (int i = 0; i >= scaleFactor && (value != 0 || odd); i--, odd = false) {
            if (value > highest / 2) return to;
            if (value < lowest / 2) return from;
            value = 2 * value + odd;
        }
    }
    return value < (Half)from ? from : value > (Half)to ? to : D(value);
}
template <class D> D scaled(Zeq64s exact, int scaleFactor, ZeqRoundMode mode = ZEQ_ROUND_NEAR) {
    return scaledHalf<D>(exact >> 1, exact & 1, scaleFactor, mode);
}

// All that can make a difference, and the ends of the range.
inline const std::vector<int> everyScaleFactor = [] {
    std::vector<int> factors = {INT32_MIN, INT32_MIN + 1, -1000, 1000, INT32_MAX};
    for (int i = -70; i <= 70; i++) factors.push_back(i);
    return factors;
}();

// Powers of two and sums of two of them, with their neighbours, then random values of any size: 1000.
template <class T> std::vector<T> tellingIntegers() {
    std::vector<T> values;
    constexpr int width = 8 * sizeof(T);
    for (int i = 0; i < width; i++)
        for (Zeq64u bits : {1, 3})
            for (int around : {-1, 0, 1}) {
                values.push_back((bits << i) + around);
                values.push_back(-(bits << i) + around);
            }
    std::mt19937_64 random(1);
    while (values.size() < 1000) values.push_back(T(random()) >> random() % width);
    return values;
}
