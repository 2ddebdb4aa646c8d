// The passes of a transform. Each makes every r transforms into one that is r times as long, and the last one
// leaves the bins in order.
//
// Before a pass with radix r, the data is m r rows of s numbers each. It takes the rows p, p + m, p + 2 m, ...
// as columns and gives r rows for them that follow each other, as one of r s numbers. At the end there is one
// row, the result.
//
// Bins of a column are counted from -r/2 to r/2, and so are those of the result that the places of a row lead
// to: for the first `a` places they are q, q + s, q + 2 s and so on, for the others q - s, q, q + s and so on.
// So the results of the latter lie one row further down. On the way back, each bin k of a column takes the
// place of bin -k.
#pragma once

#include "transform/dft/primes.h"

namespace zeq {

// Registers take two numbers of a row, so a is to be even if s is. To that end, bin r/2 may count as -r/2.
constexpr bool countsDown(int r, int s, int a) { return r % 2 == 0 && (s * (r / 2) + a) % 2; }
constexpr int nextPart(int r, int s, int a) { return s * (r / 2 - countsDown(r, s, a)) + a; }

// Calls put(k, number) for all bins of a column, turned by their twiddles, or not at all. Bins k and r - k take
// opposite turns. Bin r/2 has no other, so there the direction matters: `sign` is 0 on the way forward and -0
// on the way back.
template <bool turns, class T, class Radix, class In, class Twiddles, class Put>
ZEQ_INLINE void transformColumn(Radix radix, In in, Twiddles twiddles, Vec<T> sign, Put put) {
    const int r = radix.r;
    radix.spectrum(in, [&](int k, Vec<T> C, Vec<T> S) ALWAYS_INLINE {
        if (k == 0) return put(k, C);
        if (2 * k == r) {
            if (turns) C = C * twiddles.cos(k) + flipSigns(swapParts(C), sign) * twiddles.sin(k);
            return put(k, C);
        }
        if (turns) {
            bool other = 2 * k > r;
            Vec<T> cos = twiddles.cos(other ? r - k : k), sin = twiddles.sin(other ? r - k : k);
            Vec<T> turned = other ? C * cos - S * sin : C * cos + S * sin;
            S = other ? S * cos + C * sin : S * cos - C * sin;
            C = turned;
        }
        S = swapParts(S);
        put(k, C + S), put(r - k, C - S);
    });
}

// ---- The first pass ------------------------------------------------------------------------------

// Here a row is a single number, and a register holds those of as many rows as it has room for. Their results
// go to rows of r numbers.
ZEQ_INLINE void storeNeighbours(double* y, int, Vec<double> z) { store(y, z); }
ZEQ_INLINE void storeNeighbours(float* y, int r, Vec<float> z) {
    _mm_storel_pi((__m64*)y, z), _mm_storeh_pi((__m64*)(y + 2 * r), z);
}

template <Direction d, class Radix, class T>
ZEQ_INLINE void firstPass(Radix radix, const DFTPass<T>& pass, const T* x, T* y) {
    using Neighbours = Twiddles<T, neighbours<T>>;
    const int r = radix.r, m = pass.m;
    const T* w = pass.twiddles();
    Places from(2 * m * sizeof(T));
    for (int p = 0; p < m; p += numbers<T>, x += lanes<T>, y += lanes<T> * r, w += Neighbours::size(r)) {
        if (p + numbers<T> > m) x -= 2, y -= 2 * r;     // an odd one: the one before it comes along again
        transformColumn<true, T>(radix, [&](int j) ALWAYS_INLINE { return load(from.at(j, x)); }, Neighbours(w, r),
                                 splat(d == forward ? T(0.0) : T(-0.0)), [&](int k, Vec<T> z) ALWAYS_INLINE {
            storeNeighbours(y + 2 * (d == forward || k == 0 ? k : r - k), r, z);
        });
    }
}

// ---- The others ----------------------------------------------------------------------------------

// The last pass turns nothing, but may multiply by a factor.
enum class Which { middle, last, lastScaled };

// One column, or two. place(k) is where bin k goes.
template <Which which, class T, class Radix, class In, class Twiddles, class Place>
ZEQ_INLINE void laterColumn(Radix radix, In in, Twiddles twiddles, Vec<T> sign, Vec<T> gain, Place place) {
    transformColumn<which == Which::middle, T>(radix, in, twiddles, sign, [&](int k, Vec<T> z) ALWAYS_INLINE {
        if (which == Which::lastScaled) z *= gain;
        store(place(k), z);
    });
}

template <class T> ZEQ_INLINE T* moved(T* p, intptr_t bytes) { return (T*)((uintptr_t)p + bytes); }

// Rows that fill registers. The pointers run through both parts of one, of which the second may be empty: short
// transforms would feel it if each part began with places of its own.
template <Which which, class Radix, class T>
ZEQ_INLINE void laterPass(Radix radix, const DFTPass<T>& pass, const T* x, T* y, Direction d, T factor) {
    using One = Twiddles<T, Columns::one>;
    constexpr intptr_t number = 2 * sizeof(T);
    const intptr_t s = pass.s * number, a = pass.a * number, all = radix.r * s;
    const bool back = d == inverse;
    const Vec<T> sign = splat(back ? T(-0.0) : T(0.0)), gain = splat(factor);
    const T* w = pass.twiddles();
    Places from(s * pass.m), to(back ? -s : s);

    // A row's results stand one step before those of bin 1.
    T* results = moved(y, back ? all : 0);
    for (int p = pass.m; p > 0; p--, w += One::size(radix.r), results = moved(results, all)) {
        const T *end = moved(x, a), *last = moved(x, s);
        intptr_t zero = back ? -all : 0;        // from there to bin 0
        y = results;
        for (;; end = last) {
            do {
                __asm__("" : "+r"(x), "+r"(y));     // or compilers keep a pointer for every row
                T* first = moved(y, zero);
                laterColumn<which, T>(
                    radix, [&, x](int j) ALWAYS_INLINE { return load(from.at(j, x)); }, One(w, radix.r), sign, gain,
                    [&, y](int k) ALWAYS_INLINE { return k == 0 ? first : to.at(k, y); });
                x += lanes<T>, y += lanes<T>;
            } while (x < end);
            if (end == last) break;                 // the second part may be empty
            y = moved(y, -s), zero += all;
        }
    }
}

// Others, of single precision. One part has an odd number of places, too, so its last register reaches into the
// other part, which has to follow.
template <Which which, class Radix, class T>
ZEQ_INLINE void laterOddPass(Radix radix, const DFTPass<T>& pass, const T* x, T* y, Direction d, T factor) {
    using One = Twiddles<T, Columns::one>;
    const int r = radix.r, m = pass.m, s = 2 * pass.s, a = 2 * pass.a;
    const bool odd = pass.a % 2, back = d == inverse;
    const Vec<T> sign = splat(back ? T(-0.0) : T(0.0)), gain = splat(factor);
    Places from(s * m * sizeof(T)), to(back ? -s * sizeof(T) : s * sizeof(T));
    for (bool second : {!odd, odd}) {
        int begin = second ? a - 2 * !odd : 0, end = second ? s : a + 2 * odd;
        // From its first place to those of bins 0 and 1 of a column.
        int zero = second ? (r - 1) * s : 0, others = back ? (r - second) * s : second ? -s : 0;
        const T *row = x + begin, *w = pass.twiddles();
        T* result = y + begin;
        for (int p = 0; p < m; p++, row += s, result += r * s, w += One::size(r))
            for (int q = 0; q < end - begin; q += lanes<T>)
                laterColumn<which, T>(
                    radix, [&](int j) ALWAYS_INLINE { return load(from.at(j, row + q)); }, One(w, r), sign, gain,
                    [&](int k) ALWAYS_INLINE {
                        return k == 0 ? result + q + zero : to.at(k, result + q + others);
                    });
    }
}

}  // namespace zeq
