// The angle of a vector, for the arctangent and the phases of complex numbers.
#pragma once

#include "vmath/kernel.h"
#include "vmath/precise_pi.h"

namespace zeq {

// atan(u) = u + u^3 P(u^2) for |u| up to tan(1/2): the polynomials whose largest relative error is least, as Remez'
// exchange finds them.
constexpr float atanSeries32f[] = {-0.333333164f, 0.199988768f,   -0.142605901f,
                                   0.108479939f,  -0.0764503404f, 0.0341516212f};
constexpr double atanSeries64f[] = {
    -0.3333333333333317,  0.19999999999956372, -0.14285714281620465, 0.11111110917170117, -0.09090903655051563,
    0.07692209399596665,  -0.06665459085915995, 0.0587195405277192, -0.05199320838322427, 0.044809412069375686,
    -0.03464539209540481, 0.020371581135024807, -0.0064364527580206415};

// factor[from] + factor[from + step] x + factor[from + 2 step] x^2 + ..., the even powers beside the odd
// ones so that few steps wait for each other.
template <int from = 0, int step = 1, class V, class T, int n>
ZEQ_INLINE V polynomial(V x, const T (&factor)[n]) {
    if constexpr (from + step >= n) return splat(factor[from]);
    else return polynomial<from, 2 * step>(x * x, factor) +
                polynomial<from + step, 2 * step>(x * x, factor) * x;
}

// `right` where the sign of x is clear, `left` where it is set.
ZEQ_INLINE Vec<float> bySignOf(Vec<float> x, Vec<float> right, Vec<float> left) {
    return _mm_blendv_ps(right, left, x);
}
ZEQ_INLINE Vec<double> bySignOf(Vec<double> x, Vec<double> right, Vec<double> left) {
    return _mm_blendv_pd(right, left, x);
}

// True where either is a NaN, too.
ZEQ_INLINE Vec<int> notLess(Vec<float> a, Vec<float> b) { return (Vec<int>)_mm_cmpnlt_ps(a, b); }
ZEQ_INLINE Vec<Zeq64s> notLess(Vec<double> a, Vec<double> b) { return (Vec<Zeq64s>)_mm_cmpnlt_pd(a, b); }

// The angle from 0 to pi of (x, y), for y >= 0: that of the nearest axis or diagonal, and the arctangent
// of what lies between. The sum |x| + y has to be a number, and not 0.
template <class V> ZEQ_INLINE V angleOf(V x, V y) {
    using T = Lane<V>;
    constexpr T tilt = 0.546302489843790513;        // tan(1/2)
    V size = absolute(x);
    auto nearX = notLess(size, y * tilt);           // both beside a diagonal
    auto nearY = size * tilt < y;

    V across = where(nearX, withSignOf(x, y)) - where(nearY, x);
    V u = across / (where(nearX, size) + where(nearY, y)), square = u * u, more;
    if constexpr (sizeof(T) == 4) more = polynomial(square, atanSeries32f) * (square * u);
    else more = polynomial(square, atanSeries64f) * (square * u);

    // The axis or diagonal, in eighths of a turn: to the right one for each of the two that is not far, to the
    // left what remains of four. The signs are such that an angle of 0 is +0 in every rounding mode.
    constexpr precise::PiParts<T, 2> eighth(0.25, std::numeric_limits<T>::digits - 3);
    const V one = splat(eighth[0]);
    V right = where(nearY, one) + where(~nearX, one), base = bySignOf(x, right, 4 * one - right);
    return base - (base * (-eighth[1] / eighth[0]) - more - u);
}

}  // namespace zeq
