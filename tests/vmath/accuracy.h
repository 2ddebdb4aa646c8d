// How far the kernels are from the C library's functions in extended precision.
#pragma once

#include "vmath/vmath.h"

#include <math.h>

#include "support.h"

// The error of y in units of the last place that the exact result has in type T.
template <class T> double unitsOff(T y, long double exact) {
    if ((long double)y == exact || (isnan(y) && isnan(exact))) return 0;
    int exponent = std::max(ilogbl(exact), std::numeric_limits<T>::min_exponent - 1);
    return fabsl(y - exact) / ldexpl(1, exponent + 1 - std::numeric_limits<T>::digits);
}

// `count` values from `from` to `to`, which have the same sign: evenly spread over the bit patterns, so
// that every power of two gets as many, and the neighbours of both ends.
template <class T> std::vector<T> spread(T from, T to, int count = 1000000) {
    using Bits = std::conditional_t<sizeof(T) == 4, Zeq32u, Zeq64u>;
    Bits a, b;
    memcpy(&a, &from, sizeof a);
    memcpy(&b, &to, sizeof b);
    if (a > b) std::swap(a, b);
    if (emulated()) count /= 10;
    Bits step = std::max<Bits>((b - a) / count, 1);
    std::vector<T> values;
    auto add = [&](Bits x) { values.emplace_back(), memcpy(&values.back(), &x, sizeof x); };
    std::mt19937_64 random(1);
    for (Bits x = a; x < b && b - x > step; x += step) add(x + random() % step);
    for (Bits i = 0; i < 100 && i < b - a; i++) add(a + i), add(b - i);
    return values;
}

// A row of a test: the kernel, its reference, the largest error that its declaration states, and ranges
// that don't cross zero.
template <class T> struct Accuracy {
    const char* name;
    zeq::VmathStatus (*kernel)(const T*, T*, int);
    long double (*exact)(long double);
    double largest;
    std::vector<std::pair<T, T>> ranges;
};

// In the other rounding modes every step may be off by twice as much.
template <class T> void expectAccuracy(const std::vector<Accuracy<T>>& functions) {
    for (const auto& f : functions)
        for (unsigned mode = 0; mode < 4; mode++) {
            double most = 0;
            T worst = 0;
            for (auto [from, to] : f.ranges) {
                std::vector<T> x = spread(from, to, mode ? 100000 : 1000000), y(x.size());
                unsigned before = _mm_getcsr();
                _mm_setcsr(before | mode << 13);
                f.kernel(x.data(), y.data(), x.size());
                _mm_setcsr(before);
                for (size_t i = 0; i < x.size(); i++)
                    if (double off = unitsOff(y[i], f.exact(x[i])); !(off <= most)) most = off, worst = x[i];
            }
            EXPECT_LE(most, mode ? f.largest + 1 : f.largest)
                << f.name << " of " << testing::PrintToString(worst) << ", rounding mode " << mode;
        }
}

#define KERNEL(name) #name, zeq::Vmath##name
