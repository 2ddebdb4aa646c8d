// Large primes, by the definition: numbers that mirror each other share their cosines and, with opposite signs,
// their sines. A table has the points of the circle in r parts, the cosine and the sine of each in eight bytes.
#pragma once

#include "transform/dft/columns.h"

namespace zeq {

// What gathers cosines, and what gathers sines.
template <class T> struct Pair {
    Vec<T> C, S;

    ZEQ_INLINE void add(const Pair& z, const T* point) {
        C += z.C * loadTwice(point), S += z.S * loadTwice(point + lanes<T> / 2);
    }
};

// A complex number for each, in a single register.
struct PairOfNumbers {
    Vec<float> both;

    PairOfNumbers() = default;
    ZEQ_INLINE PairOfNumbers(Vec<float> C, Vec<float> S) : both(_mm_movelh_ps(C, S)) {}
    ZEQ_INLINE operator Pair<float>() const { return {both, _mm_movehl_ps(both, both)}; }
    ZEQ_INLINE void add(const PairOfNumbers& z, const float* point) { both += z.both * part(point); }
};

// Calls out(k, sums) for k from 1 to r / 2, `pairs` being the sums and differences of numbers that mirror each
// other.
template <class T, class Kind, class Out>
ZEQ_INLINE void sumPairs(int r, const T* points, Vec<T> first, const Kind* pairs, Out out) {
    const int size = r * lanes<T>;
    for (int k = 1; 2 * k < r; k++) {
        Kind sums = {first, Vec<T>{}};
        const T* point = points;
        for (const Kind* pair = pairs; pair < pairs + r / 2; pair++) {
            point += k * lanes<T>;
            if (point >= points + size) point -= size;
            sums.add(*pair, point);
        }
        out(k, Pair<T>(sums));
    }
}
constexpr int mostPairs = largestRadix / 2;

// ---- As a radix ----------------------------------------------------------------------------------

template <class T, bool complex> struct Prime {
    int r;
    const T* points;
    explicit Prime(const DFTPass<T>& pass) : r(pass.radix), points(pass.points()) {}

    template <class In, class Out> ZEQ_INLINE void spectrum(In in, Out out) const {
        Vec<T> first = in(0), total = first;
        Pair<T> pairs[mostPairs];
        for (int j = 1; 2 * j < r; j++) {
            Vec<T> a = in(j), b = in(r - j);
            pairs[j - 1] = {a + b, a - b}, total += a + b;
        }
        out(0, total, Vec<T>{});
        sumPairs(r, points, first, pairs, [&](int k, Pair<T> sums) {
            out(k, sums.C, complex ? -conjugate(sums.S) : -sums.S);
        });
    }

    // The way back from the spectrum of real numbers: in(k) gives the bins from 0 to r/2, out(j, x) gets the
    // numbers.
    template <class In, class Out> ZEQ_INLINE void signal(In in, Out out) const {
        Vec<T> first = in(0).re, total = first;
        Pair<T> pairs[mostPairs];
        for (int k = 1; 2 * k < r; k++) {
            Run<T> z = in(k);
            pairs[k - 1] = {z.re + z.re, z.im + z.im}, total += z.re + z.re;
        }
        out(0, total);
        sumPairs(r, points, first, pairs, [&](int j, Pair<T> sums) {
            out(j, sums.C - sums.S), out(r - j, sums.C + sums.S);
        });
    }
};

// The radix of a pass. Small ones know themselves.
template <class Radix, class T> ZEQ_INLINE Radix radixOf(const DFTPass<T>& pass) {
    if constexpr (std::is_constructible_v<Radix, const DFTPass<T>&>) return Radix(pass);
    else return {};
}

// ---- Alone ---------------------------------------------------------------------------------------

// Of data as data.h describes it.
template <class T, class Data> ONE_FUNCTION void transformPrime(const DFTPass<T>& pass, Data data) {
    int r = pass.radix;
    Vec<T> first = data.get(0), total = first;
    std::conditional_t<sizeof(T) == 4, PairOfNumbers, Pair<T>> pairs[mostPairs];
    for (int j = 1; 2 * j < r; j++) {
        Vec<T> a = data.get(j), b = data.get(r - j);
        pairs[j - 1] = {a + b, a - b}, total += a + b;
    }
    data.put(0, total);
    sumPairs(r, pass.points(), first, pairs, [&](int k, Pair<T> sums) {
        Vec<T> S = conjugate(swapParts(sums.S));        // times -i
        data.put(k, sums.C + S), data.put(r - k, sums.C - S);
    });
}

}  // namespace zeq
