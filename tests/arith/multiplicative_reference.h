// The rules of integer products and quotients, stated with the x87 unit's 64 digits, which hold every
// product of two 32-bit complex numbers.
#pragma once

#include <limits.h>
#include <math.h>

#include <complex>
#include <limits>

#include "numbers.h"
#include "scaled.h"
#include "support.h"

using Number = std::complex<long double>;

template <class T> Number number(T x) {
    if constexpr (isComplex<T>) return {(long double)x.re, (long double)x.im};
    else return (long double)x;
}

template <class T> T saturated(long double x) {
    constexpr T least = std::numeric_limits<T>::min(), most = std::numeric_limits<T>::max();
    return x <= least ? least : x >= most ? most : T(x);
}

// exact * 2^-scaleFactor, rounded and saturated. Halves go to the even neighbour unless told otherwise.
template <class T> T scaled(Number exact, int scaleFactor, long double (*round)(long double) = rintl) {
    auto part = [=](long double x) { return round(ldexpl(x, -std::clamp(scaleFactor, -500, 500))); };
    if constexpr (isComplex<T>) return {saturated<Part<T>>(part(exact.real())), saturated<Part<T>>(part(exact.imag()))};
    else return saturated<T>(part(exact.real()));
}

// Calls the function in a rounding mode of the caller's, which has to stay.
template <class Call> ZeqStatus inMode(unsigned mode, Call call) {
    return withControlWord(0x1F80 | mode, [=] {
        ZeqStatus status = call();
        EXPECT_EQ(_MM_GET_ROUNDING_MODE(), mode);
        return status;
    });
}

template <class T> std::vector<T> valuesThatMatter() {
    constexpr Part<T> least = std::numeric_limits<Part<T>>::min(), most = std::numeric_limits<Part<T>>::max();
    if constexpr (isComplex<T>)
        return {{0, 0}, {1, 0}, {0, 1}, {-1, 3}, {least, least},
                {least, most}, {most, least}, {0, least}, {least, 5}};
    else
        return {0, 1, 2, 3, T(-1), T(-5), T(least + 1), T(most - 1), least, most, T(most / 2 + 1)};
}

// Each of those with each, small values, whose products and quotients fall between two integers, and
// random ones.
template <class T> std::pair<std::vector<T>, std::vector<T>> pairsThatMatter() {
    std::vector<T> as, bs;
    for (T a : valuesThatMatter<T>())
        for (T b : valuesThatMatter<T>()) as.push_back(a), bs.push_back(b);
    std::vector<T> a = randomBits<T>(300), b = randomBits<T>(300, 2);
    for (size_t i = 0; i < a.size(); i++) {
        if constexpr (!isComplex<T>)
            if (i % 2) a[i] = T(a[i]) % 64, b[i] = T(b[i]) % 16;
        as.push_back(a[i]), bs.push_back(b[i]);
    }
    return {as, bs};
}

// Checks one function for one scale factor. expectMap tries lengths and alignments, which takes time:
// a few scale factors stand for all.
template <class S, class D = S, class Call, class Rule>
void expectRule(int scaleFactor, const std::vector<S>& source, Call call, Rule rule) {
    if (scaleFactor == 0 || scaleFactor == 1 || scaleFactor == 3 || scaleFactor == -2) {
        expectMap<S, D>(std::vector<S>(source.begin(), source.begin() + 300), call, rule);
        return;
    }
    std::vector<D> expected, actual(source.size());
    for (size_t i = 0; i < source.size(); i++) expected.push_back(rule(source[i], i));
    ASSERT_EQ(call(source.data(), actual.data(), source.size()), ZEQ_OK);
    ASSERT_TRUE(sameBits(expected, actual));
    if constexpr (std::is_same_v<S, D>) {
        actual = source;
        ASSERT_EQ(call(actual.data(), actual.data(), source.size()), ZEQ_OK);
        ASSERT_TRUE(sameBits(expected, actual)) << "in place";
    }
}

// Random numbers from 2^-spread to 2^spread, by default of every size whose square is finite.
template <class T> constexpr int largestSpread = std::numeric_limits<Part<T>>::max_exponent / 2 - 2;
template <class T> std::vector<T> randomNumbers(int len, unsigned seed = 1, int spread = largestSpread<T>) {
    std::mt19937 random(seed);
    std::vector<Part<T>> parts(len * sizeof(T) / sizeof(Part<T>));
    for (Part<T>& x : parts) x = ldexp((int(random()) | 1) / 0x1p31, int(random() % (2 * spread)) - spread);
    std::vector<T> v(len);
    memcpy((void*)v.data(), parts.data(), len * sizeof(T));
    return v;
}
