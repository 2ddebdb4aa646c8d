// The unit circle cut into powers of two: where every table of the transforms takes its values.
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

// The point of the first eighth at this place, in units of 2^-32 turns.
constexpr ZEQ_INLINE Root inFirstEighth(Zeq32u place) {
    constexpr int stepBits = 22;
    int nearest = (place + (1 << (stepBits - 1))) >> stepBits;
    int way = place - ((Zeq32u)nearest << stepBits);
    Root start = firstEighth.at[nearest];
    if (way == 0) return start;         // always, up to order 10
    double x = way * (6.283185307179586 / 4294967296.0), x2 = x * x;
    double sin = x - x * x2 * (1 / 6.0 - x2 * (1 / 120.0)), lessThanOne = x2 * (0.5 - x2 * (1 / 24.0));
    return {start.cos - (start.cos * lessThanOne + start.sin * sin),
            start.sin + (start.cos * sin - start.sin * lessThanOne)};
}

// exp(-2 pi i k / 2^order), as its real and imaginary part, for any k and orders up to 32.
template <class T> struct Point { T re, im; };
template <class T> constexpr ZEQ_INLINE Point<T> circle(Zeq32u k, int order) {
    // The place on the circle as a fraction of a turn, folded into the first eighth.
    constexpr Zeq32u eighthTurn = 1u << 29;
    Zeq32u turn = order ? k << (32 - order) : 0, fold = turn >> 29;
    Zeq32u place = turn % eighthTurn;
    auto [c, s] = inFirstEighth(fold & 1 ? eighthTurn - place : place);
    if ((fold + 1) & 2) std::swap(c, s);
    return {T((fold + 2) & 4 ? -c : c), T(fold & 4 ? s : -s)};
}

}  // namespace zeq
