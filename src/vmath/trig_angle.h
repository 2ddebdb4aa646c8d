// The angle of a vector, for the arctangent and the phases of complex numbers.
#pragma once

#include <limits>
#include <type_traits>

#include "vmath/frame.h"
#include "vmath/trig.h"

namespace zeq {

// atan(u) = u + u^3 P(u^2) for |u| up to tan(1/2): the polynomials with the least largest error.
constexpr float atanSeries32f[] = {-0.333333164f, 0.199988768f, -0.142605901f,
                                   0.108479939f,  -0.0764503404f, 0.0341516212f};
constexpr double atanSeries64f[] = {
    -0.3333333333333317,  0.19999999999956372, -0.14285714281620465, 0.11111110917170117, -0.09090903655051563,
    0.07692209399596665,  -0.06665459085915995, 0.0587195405277192,  -0.05199320838322427, 0.044809412069375686,
    -0.03464539209540481, 0.020371581135024807, -0.0064364527580206415};

template <class V> using Element = std::remove_cvref_t<decltype(V{}[0])>;

template <class V, class T, int n> ZEQ_INLINE V polynomial(V x, const T (&factor)[n]) {
    V square = x * x, even = V{} + factor[(n - 1) & ~1], odd = V{} + factor[(n - 2) | 1];
#pragma GCC unroll 16
    for (int i = ((n - 1) & ~1) - 2; i >= 0; i -= 2) even = even * square + factor[i];
#pragma GCC unroll 16
    for (int i = ((n - 2) | 1) - 2; i >= 0; i -= 2) odd = odd * square + factor[i];
    return odd * x + even;
}

// v where the comparison holds, elsewhere 0.
template <class Mask, class V> ZEQ_INLINE V where(Mask mask, V v) { return (V)((Mask)v & mask); }

// True where either is a NaN, too.
ZEQ_INLINE Vec<int> notLess(Vec<float> a, Vec<float> b) { return (Vec<int>)_mm_cmpnlt_ps(a, b); }
ZEQ_INLINE Vec<Zeq64s> notLess(Vec<double> a, Vec<double> b) {
    return (Vec<Zeq64s>)_mm_cmpnlt_pd(a, b);
}

// The angle from 0 to pi of (x, y), for y >= 0: that of the nearest axis or diagonal, and the arctangent
// of what lies between. x^2 + y^2 may be anything but 0, their sum has to be a number.
template <class V> ZEQ_INLINE V angleOf(V x, V y) {
    using T = Element<V>;
    constexpr T tilt = 0.546302489843790513;        // tan(1/2)
    constexpr precise::PiParts<T, 2> eighth(0.25, std::numeric_limits<T>::digits - 3);
    V width = absolute(x);
    auto alongX = notLess(width, y * tilt), alongY = width * tilt < y;      // both near a diagonal

    V across = where(alongX, withSignOf(x, y)) - where(alongY, x);
    V u = across / (where(alongX, width) + where(alongY, y)), cube = u * u * u, more;
    if constexpr (sizeof(T) == 4) more = polynomial(u * u, atanSeries32f) * cube;
    else more = polynomial(u * u, atanSeries64f) * cube;

    V eighths = T(2) - withSignOf(x, where(alongX, T(2) - where(alongY, V{} + 1)));
    return eighths * eighth[0] + (eighths * eighth[1] + more + u);
}

}  // namespace zeq
