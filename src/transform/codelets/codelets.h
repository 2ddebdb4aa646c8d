// Transforms of 1 to 32 points, in straight-line code.
//
// The chapters: how odd lengths pair their points; how a composite length becomes a rectangle of shorter
// ones; the spectrum of real data, and the way back; complex data, which takes the same road. Each is a
// template over the values it works on, from a single number to a register of four complex ones.
//
// Each operation rounds once, in the order in which it stands here. Results are kept to the last bit, so
// that order stays.
#pragma once

#include <algorithm>
#include <numeric>

#include "transform/codelets/tables.h"

namespace zeq {

template <int k> constexpr std::integral_constant<int, k> at{};

constexpr int largestPrime(int n) {
    int p = 1;
    for (int i = 2; n > 1; i++)
        while (n % i == 0) n /= i, p = i;
    return p;
}

// Multiplies the first sums and differences of a transform by s, if the codelet is a scaled one. The
// type carries what else the rounding depends on: the kind of data and, among the columns of a
// rectangle, which one it is.
template <Numbers kind, class T, bool scaled, int column = 0> struct Scale {
    // Odd lengths add the point without a partner to a sum first or last.
    static constexpr bool centreLast = kind == Numbers::interleaved || (scaled && column > 0);
    static constexpr bool realData = kind == Numbers::real;
    T s;

    template <class V> ZEQ_INLINE V operator()(V x) const {
        if constexpr (scaled) return x * s;
        else return x;
    }
    template <int c> ZEQ_INLINE Scale<kind, T, scaled, c> of() const { return {s}; }
};
using Unscaled = Scale<Numbers::split, int, false>;

// ---- Odd lengths -------------------------------------------------------------------------------

// In a sum over n points, the points j and n - j share a cosine and, with opposite signs, a sine. So
// the sums and differences of such pairs are enough: out(k, cosines, sines) for k from 0 to n / 2.
//
// Of real numbers, registers hold several bins: out gets those that begin with k.
template <int n, class T, class Out, class S>
ZEQ_INLINE void pairwiseInRegisters(T centre, const T (&sum)[n / 2], const T (&difference)[n / 2], Out out, S) {
    each<(n / 2 + lanes<T> - 1) / lanes<T>>([&](auto group) {
        constexpr int k = group * lanes<T> + 1;
        Vec<T> cosines = splat(centre), sines;
        each<n / 2>([&](auto j) {
            constexpr int point = j + 1;
            constexpr Vec<T> cos = constant<T>([=](int i) { return root((k + i) * point, n).cos; });
            constexpr Vec<T> sin = constant<T>([=](int i) { return -root((k + i) * point, n).sin; });
            Vec<T> even = splat(sum[j]) * cos, odd = splat(difference[j]) * sin;
            if constexpr (j == 0) cosines = S::centreLast ? even : cosines + even, sines = odd;
            else cosines = cosines + even, sines = sines + odd;
        });
        if (S::centreLast) cosines = cosines + splat(centre);
        out(at<k>, cosines, sines);
    });
}

template <int n, class R, class Out, class S>
ZEQ_INLINE void pairwise(R centre, const R (&sum)[n / 2], const R (&difference)[n / 2], Out out, S scale) {
    constexpr int together = std::is_floating_point_v<R> && n > 5 ? n / 2 : 0;
    if constexpr (together > 0) pairwiseInRegisters<n>(centre, sum, difference, out, scale);
    each<n / 2 + 1 - together>([&](auto k) {
        R first = centre, last, sine;
        each<n / 2>([&](auto j) {
            constexpr Root w = root(k * (j + 1), n);
            R even = sum[j], odd = difference[j] * Real<R>(-w.sin);
            if constexpr (k > 0) even = even * Real<R>(w.cos);
            first = first + even;
            if constexpr (j == 0) last = even, sine = odd;
            else last = last + even, sine = sine + odd;
        });
        last = last + centre;
        // Complex sums on the way to real data are a case of their own: the two parts differ.
        if constexpr (!S::centreLast) out(k, first, sine);
        else if constexpr (S::realData && !std::is_floating_point_v<R>) out(k, R{last.re, first.im}, sine);
        else out(k, last, sine);
    });
}

// What out gets, bin by bin: use(k, a, b).
template <int n, int k, class V, class Use>
ZEQ_INLINE void eachBin(std::integral_constant<int, k>, V a, V b, Use use) {
    if constexpr (!std::is_same_v<V, Vec<float>> && !std::is_same_v<V, Vec<double>>) use(at<k>, a, b);
    else each<std::min<int>(sizeof a / sizeof a[0], n / 2 + 1 - k)>([&](auto i) { use(at<k + i>, a[i()], b[i()]); });
}

// ---- Composite lengths -------------------------------------------------------------------------

// n points as a rectangle: one transform of each column, then one of each row. In between, points are
// multiplied by powers of the root, unless the sides have no common factor: then there is an order of
// the points in which all these powers are 1.
template <int n, int rows> struct Rectangle {
    static constexpr int columns = n / rows;
    static constexpr bool coprime = std::gcd(rows, columns) == 1;

    static constexpr int input(int row, int column) {
        return coprime ? (columns * row + rows * column) % n : columns * row + column;
    }
    static constexpr int output(int row, int column) {
        if (!coprime) return row + rows * column;
        while (row % columns != column) row += rows;
        return row;
    }
    template <int row, int column, int step = 0, class V> static ZEQ_INLINE V between(V x) {
        if constexpr (coprime) return x;
        else return twist<n, row * column, step>(x);
    }
};

// What follows are transforms of n values: in(i) gives one, of any kind, out(k, x) takes a result. All
// is read before the first result goes out, so both may work on the same memory.
template <int n, class In, class Out, class S = Unscaled> ZEQ_INLINE void dft(In in, Out out, S scale = {});

// ---- The spectrum of real data -----------------------------------------------------------------

// The sum and the difference of opposite points i and i + n / 2. In the second half of these pairs the
// difference is taken the other way round.
template <class R> struct Opposite { R sum, difference; };
template <int n, int i, class R> ZEQ_INLINE Opposite<R> opposite(R a, R b) {
    return {a + b, 4 * i < n ? a - b : b - a};
}

// For a power of two. The sums hold the even bins, which are the spectrum of half as many points. The
// differences hold the odd ones; every second of those is enough, and they come from a quarter as many
// complex points. The loop prepares both at once, so that few values wait outside of registers.
template <int n, bool joinEighths, class Pair, class Out>
ZEQ_INLINE void spectrumOfPairs(Pair pair, Out out) {
    using R = decltype(pair(at<0>).sum);
    if constexpr (n == 2) {
        Opposite<R> x = pair(at<0>);
        out(at<0>, Planar<R>{x.sum, {}});
        out(at<1>, Planar<R>{x.difference, {}});
    } else {
        constexpr int quarter = n / 4;
        Opposite<R> even[quarter];
        Planar<R> odd[quarter];
        each<quarter>([&](auto i) {
            Opposite<R> x = pair(i), y = pair(at<i + quarter>);
            odd[i] = {x.difference, y.difference};
            if constexpr (joinEighths && 8 * i == n) odd[i] = eighth(odd[i]);
            else odd[i] = twist<n, i, 0>(odd[i]);
            even[i] = opposite<n / 2, i>(x.sum, y.sum);
        });
        spectrumOfPairs<n / 2, false>([&](auto i) { return even[i]; },
                                      [&](auto k, Planar<R> bin) { out(at<2 * k>, bin); });
        dft<quarter>([&](auto i) { return odd[i]; }, [&](auto k, Planar<R> bin) { out(at<4 * k + 1>, bin); });
    }
}

// The bins k and n - k are conjugates, so out(k, bin) gets one of the two, with any k from 0 to n - 1.
// The real numbers may be of a complex type: see dft below.
template <int n, class In, class Out, class S = Unscaled>
ZEQ_INLINE void spectrum(In in, Out out, S scale = {}) {
    using R = decltype(in(at<0>));
    if constexpr (n == 1) {
        out(at<0>, Planar<R>{scale(in(at<0>)), {}});
    } else if constexpr (isPowerOfTwo(n)) {
        spectrumOfPairs<n, S::realData>([&](auto i) {
            Opposite<R> x = opposite<n, i>(in(i), in(at<i + n / 2>));
            return Opposite<R>{scale(x.sum), scale(x.difference)};
        }, out);
    } else if constexpr (largestPrime(n) == n) {
        R centre = scale(in(at<0>)), sum[n / 2], difference[n / 2];
        each<n / 2>([&](auto j) {
            R a = in(at<j + 1>), b = in(at<n - 1 - j>);
            sum[j] = scale(a + b), difference[j] = scale(a - b);
        });
        pairwise<n>(centre, sum, difference, [&](auto k, auto cosines, auto sines) {
            eachBin<n>(k, cosines, sines, [&](auto k, R re, R im) { out(k, Planar<R>{re, im}); });
        }, scale);
    } else {
        constexpr int rows = largestPrime(n), columns = n / rows;
        using Shape = Rectangle<n, rows>;
        R first[columns];
        Planar<R> row[rows / 2 + 1][columns];
        each<columns>([&](auto c) {
            spectrum<rows>([&](auto r) { return in(at<Shape::input(r, c)>); }, [&](auto r, Planar<R> bin) {
                if constexpr (r == 0) first[c] = bin.re;
                else row[r][c] = Shape::template between<r, c>(bin);
            }, scale.template of<c>());
        });
        spectrum<columns>([&](auto c) { return first[c]; },
                          [&](auto c, Planar<R> bin) { out(at<Shape::output(0, c)>, bin); });
        each<rows / 2>([&](auto i) {
            constexpr int r = i + 1;
            dft<columns>([&](auto c) { return row[r][c]; },
                         [&](auto c, Planar<R> bin) { out(at<Shape::output(r, c)>, bin); });
        });
    }
}

// The way back: in(k) gives any bin of the spectrum of real data, out(i, x) takes the points. The bins
// that have a conjugate count twice.
template <int n, class In, class Out, class S = Unscaled>
ZEQ_INLINE void signal(In in, Out out, S scale = {}) {
    using C = decltype(in(at<0>));
    using R = decltype(C::re);
    if constexpr (n == 1) {
        out(at<0>, scale(in(at<0>).re));
    } else if constexpr (n == 2) {
        R a = in(at<0>).re, b = in(at<1>).re;
        out(at<0>, scale(a + b));
        out(at<1>, scale(a - b));
    } else if constexpr (isPowerOfTwo(n)) {
        constexpr int half = n / 2, quarter = n / 4;
        R even[half];
        C odd[quarter];
        signal<half>([&](auto k) { return in(at<2 * k>); }, [&](auto i, R x) { even[i] = x; }, scale);
        dft<quarter>([&](auto k) { return in(at<4 * k + 1>); }, [&](auto i, C x) { odd[i] = x; }, scale);
        each<quarter>([&](auto i) {
            C z = odd[i];
            if constexpr (8 * i == n) z = eighth(z);
            else z = twist<n, i, 0>(z);
            z = z + z;
            out(i, even[i] + z.re);
            out(at<i + half>, even[i] - z.re);
            out(at<i + quarter>, even[i + quarter] - z.im);
            out(at<i + half + quarter>, even[i + quarter] + z.im);
        });
    } else if constexpr (largestPrime(n) == n) {
        R centre = scale(in(at<0>).re), twiceRe[n / 2], twiceIm[n / 2];
        each<n / 2>([&](auto j) {
            C z = in(at<j + 1>);
            twiceRe[j] = scale(z.re + z.re), twiceIm[j] = scale(z.im + z.im);
        });
        pairwise<n>(centre, twiceRe, twiceIm, [&](auto k, auto cosines, auto sines) {
            if constexpr (k == 0) out(k, cosines);
            else eachBin<n>(k, cosines + sines, cosines - sines,
                            [&](auto k, R x, R mirrored) { out(k, x), out(at<n - k>, mirrored); });
        }, scale);
    } else {
        constexpr int rows = largestPrime(n), columns = n / rows;
        using Shape = Rectangle<n, rows>;
        C z[columns / 2 + 1][rows];
        each<columns / 2 + 1>([&](auto c) {
            auto column = [&](auto r) { return in(at<Shape::input(r, c)>); };
            if constexpr (2 * c % columns == 0)
                signal<rows>(column, [&](auto r, R x) { z[c][r].re = x; }, scale.template of<c>());
            else
                dft<rows>(column, [&](auto r, C x) { z[c][r] = Shape::template between<r, c>(x); },
                          scale.template of<c>());
        });
        // With so few columns, no bin beyond the middle is asked for.
        static_assert(columns <= 4);
        each<rows>([&](auto r) {
            signal<columns>([&](auto c) { return z[c][r]; },
                            [&](auto c, R x) { out(at<Shape::output(r, c)>, x); });
        });
    }
}

// ---- Complex data ------------------------------------------------------------------------------

template <int n, class In, class Out, class S> ZEQ_INLINE void dft(In in, Out out, S scale) {
    using C = decltype(in(at<0>));
    if constexpr (n == 1) {
        out(at<0>, scale(in(at<0>)));
    } else if constexpr (n == 2) {
        C a = in(at<0>), b = in(at<1>);
        out(at<0>, scale(a + b));
        out(at<1>, scale(a - b));
    } else if constexpr (n == 4) {
        C x0 = in(at<0>), x1 = in(at<1>), x2 = in(at<2>), x3 = in(at<3>);
        C a = scale(x0 + x2), b = scale(x0 - x2), c = scale(x1 + x3), d = turn(scale(x1 - x3));
        out(at<0>, a + c);
        out(at<1>, b + d);
        out(at<2>, a - c);
        out(at<3>, b - d);
    } else if constexpr (n == 8 && C::turnsFreely) {
        C even[4], odd[4];
        dft<4>([&](auto i) { return in(at<2 * i>); }, [&](auto k, C x) { even[k] = x; }, scale);
        dft<4>([&](auto i) { return in(at<2 * i + 1>); }, [&](auto k, C x) { odd[k] = x; }, scale);
        odd[1] = eighth(odd[1]), odd[2] = turn(odd[2]), odd[3] = eighth(turn(odd[3]));
        each<4>([&](auto k) { out(k, even[k] + odd[k]), out(at<k + 4>, even[k] - odd[k]); });
    } else {
        // Complex numbers add like real ones, so the spectrum of real data serves them as well. Its
        // bins have two complex parts, which a turn at the very end puts together.
        spectrum<n>(in, [&](auto k, Planar<C> bin) {
            if constexpr (2 * k % n == 0) {
                out(k, bin.re);
            } else {
                C sines = turn(bin.im);
                out(k, bin.re - sines);
                out(at<n - k>, bin.re + sines);
            }
        }, scale);
    }
}

}  // namespace zeq
