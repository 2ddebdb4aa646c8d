// Real and complex numbers in one test: the type of their parts, and random ones.
#pragma once

#include <random>
#include <vector>

template <class T> constexpr bool isComplex = requires(T x) { x.re; };
template <class T> struct PartOf { using type = T; };
template <class T> requires isComplex<T> struct PartOf<T> { using type = decltype(T::re); };
template <class T> using Part = typename PartOf<T>::type;

// From -most to most, in a thousand steps to either side.
template <class T> std::vector<T> noise(int len, unsigned seed, double most = 1) {
    std::mt19937 random(seed);
    auto next = [&] { return most * (int(random() % 2001) - 1000) / 1000; };
    std::vector<T> v(len);
    for (T& x : v) {
        if constexpr (isComplex<T>) x.re = next(), x.im = next();
        else x = T(next());
    }
    return v;
}
