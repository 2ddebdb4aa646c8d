// Elementary functions for the compiler: they make the tables and constants of the kernels, to well
// beyond double precision. Nothing here runs in the library.
#pragma once

namespace zeq::precise {

using Real = __float128;

consteval Real exp(Real x) {
    Real sum = 1, term = 1;
    for (int i = 1; i < 40; i++) term *= x / i, sum += term;
    return sum;
}

// 2 * (u + u^3/3 + u^5/5 + ...) with u = (x - 1) / (x + 1), for x near 1.
consteval Real ln(Real x) {
    Real u = (x - 1) / (x + 1), power = u, sum = 0;
    for (int i = 1; i < 80; i += 2) sum += power / i, power *= u * u;
    return 2 * sum;
}
constexpr Real ln2 = ln(2);

// A constant in two parts: the first keeps only `digits` binary digits, so that its product with an
// integer of the remaining ones is exact.
template <class T> struct Split { T high, low; };
template <class T> consteval Split<T> split(Real x, int digits) {
    Real unit = 1;
    while (x / unit >= 2) unit *= 2;
    while (x / unit < 1) unit /= 2;
    for (int i = 1; i < digits; i++) unit /= 2;
    T high = (T)((Real)(long long)(x / unit) * unit);
    return {high, (T)(x - high)};
}

}  // namespace zeq::precise
