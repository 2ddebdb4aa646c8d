// Points of the unit circle: where every table of the transforms takes its values.
//
// A point lies near one of 1024 that stand ready. The short way from there to the point needs no more
// than the first terms of the sine and cosine series, so that no table calls for trigonometry and none
// is ever computed for others to be filled from.
#pragma once

#include "transform/codelets/complex.h"

namespace zeq {

// The first eighth of the circle, in steps of 1/1024 of a turn.
struct Eighth {
    static constexpr int steps = 128;
    Root at[steps + 1];

    constexpr Eighth() : at() {
        for (int i = 0; i <= steps; i++) {
            long double x = 3.14159265358979323846264338L * i / 512, term = 1, sum[2] = {};
            for (int n = 0; n < 24; term = term * x / ++n) sum[n % 2] += n % 4 < 2 ? term : -term;
            at[i] = {(double)sum[0], (double)sum[1]};
        }
    }
};
inline constexpr Eighth firstEighth;

// The point that lies a short way further, in radians.
constexpr ZEQ_INLINE Root further(Root start, double x) {
    double x2 = x * x;
    double sin = x - x * x2 * (1 / 6.0 - x2 * (1 / 120.0)), lessThanOne = x2 * (0.5 - x2 * (1 / 24.0));
    return {start.cos - (start.cos * lessThanOne + start.sin * sin),
            start.sin + (start.cos * sin - start.sin * lessThanOne)};
}

// A point as its real and imaginary part.
template <class T> struct Point { T re, im; };

// ---- The circle in powers of two -----------------------------------------------------------------

// The point of the first eighth at this place, in units of 2^-32 turns.
constexpr ZEQ_INLINE Root inFirstEighth(Zeq32u place) {
    constexpr int stepBits = 22;
    int nearest = (place + (1 << (stepBits - 1))) >> stepBits;
    int way = place - ((Zeq32u)nearest << stepBits);
    Root start = firstEighth.at[nearest];
    if (way == 0) return start;         // always, up to order 10
    return further(start, way * (6.283185307179586 / 4294967296.0));
}

// exp(-2 pi i k / 2^order) for any k and orders up to 32.
template <class T> constexpr ZEQ_INLINE Point<T> circle(Zeq32u k, int order) {
    // The place on the circle as a fraction of a turn, folded into the first eighth.
    constexpr Zeq32u eighthTurn = 1u << 29;
    Zeq32u turn = order ? k << (32 - order) : 0, fold = turn >> 29;
    Zeq32u place = turn % eighthTurn;
    auto [c, s] = inFirstEighth(fold & 1 ? eighthTurn - place : place);
    if ((fold + 1) & 2) std::swap(c, s);
    return {T((fold + 2) & 4 ? -c : c), T(fold & 4 ? s : -s)};
}

// ---- The circle in n parts -----------------------------------------------------------------------

// exp(-2 pi i k / n) for k from 0 to n - 1. Whole numbers of up to 2^53 are exact as doubles.
class Circle {
    double n, steps, stepsPart;

public:
    explicit Circle(double n) : n(n), steps(Eighth::steps / n), stepsPart(6.283185307179586 / 1024 / n) {}

    template <class T = double> ZEQ_INLINE Point<T> at(double k) const {
        double place = 8 * k;                               // in parts of n eighths
        bool low = place > 4 * n, left, steep;
        if (low) place = 8 * n - place;
        if ((left = place > 2 * n)) place = 4 * n - place;
        if ((steep = place > n)) place = 2 * n - place;
        int nearest = (int)(place * steps + 0.5);
        auto [c, s] = further(firstEighth.at[nearest], (place * Eighth::steps - nearest * n) * stepsPart);
        if (steep) std::swap(c, s);
        return {T(left ? -c : c), T(low ? s : -s)};
    }
};

// The chirp exp(-i pi k^2 / n) for k from 0 to n - 1: calls use(k, point). k^2 grows by 2 k + 1, and it counts modulo
// 2 n. As 2 j k = j^2 + k^2 - (k - j)^2, a Fourier transform is a product with it, a convolution with its conjugate,
// and the product again.
template <class T, class Use> void eachOfChirp(int n, Use use) {
    Circle circle(2.0 * n);
    Zeq32u square = 0;
    for (int k = 0; k < n; k++) {
        use(k, circle.at<T>(square));
        square += 2 * k + 1;
        if (square >= 2u * n) square -= 2 * n;
    }
}

}  // namespace zeq
