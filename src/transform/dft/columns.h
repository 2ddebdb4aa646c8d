// The transforms of a few numbers that all others are made of.
//
// A column is r numbers of the data; a register holds numbers of several columns, or of one. Bins k and r - k
// of a column are
//
//     C + i S     and     C - i S,
//
// C being what its cosines add up to, and S what its sines do. On the way to the next pass they are turned by
// opposite points of the circle, c - i s and c + i s, and become
//
//     (c C + s S) + i (c S - s C)     and     (c C + s S) - i (c S - s C).
//
// So a pair of bins shares its products, its twiddle, and the exchange of parts that i stands for. The sign
// that i gives to one of the parts is there from the beginning: all sines have it, those in S and those that
// multiply.
#pragma once

#include "transform/codelets/codelets.h"
#include "transform/dft/plan.h"
#include "transform/fft/runs.h"

namespace zeq {

// For what belongs into one function, and compilers would make many of.
#define ONE_FUNCTION __attribute__((noinline, flatten))

// How many complex numbers fill a register.
template <class T> constexpr int numbers = lanes<T> / 2;

// Eight bytes, twice.
template <class T> ZEQ_INLINE Vec<T> loadTwice(const T* p) { return (Vec<T>)_mm_set1_pd(get((const double*)p)); }

// ---- Twiddles ------------------------------------------------------------------------------------

// What a register of complex numbers holds of neighbouring columns.
template <class T> constexpr Columns neighbours = sizeof(T) == 4 ? Columns::two : Columns::one;

// The twiddles of the columns in a register, for bins 1 to r/2: first their sines, a register of them for each
// bin, then their cosines, which take half of that for complex numbers.
template <class T, Columns columns> class Twiddles {
    T* sines;
    int count;

public:
    static constexpr int together = columns == Columns::reals ? lanes<T> : columns == Columns::two ? 2 : 1;
    static constexpr int cosineSize = columns == Columns::reals ? lanes<T> : lanes<T> / 2;
    static constexpr int size(int r) {
        return r / 2 * lanes<T> + (r / 2 * cosineSize + lanes<T> - 1) / lanes<T> * lanes<T>;
    }

    ZEQ_INLINE Twiddles(const T* sines, int r) : sines((T*)sines), count(r / 2) {}
    ZEQ_INLINE Vec<T> sin(int k) const { return part(sines + (k - 1) * lanes<T>); }
    ZEQ_INLINE Vec<T> cos(int k) const {
        const T* p = sines + count * lanes<T> + (k - 1) * cosineSize;
        if constexpr (columns == Columns::reals) return part(p);
        if constexpr (columns == Columns::two)      // two numbers, each twice, out of a register that has four
            return (Vec<T>)(k % 2 ? _mm_shuffle_epi32(*(const __m128i*)p, 0x50) :
                                    _mm_shuffle_epi32(*(const __m128i*)(p - 2), 0xFA));
        return loadTwice(p);
    }

    // Those of one of the columns.
    ZEQ_INLINE void set(int k, int column, T cos, T sin) const {
        constexpr int each = lanes<T> / together, cosines = cosineSize / together;
        T *s = sines + (k - 1) * lanes<T> + column * each;
        T *c = sines + count * lanes<T> + (k - 1) * cosineSize + column * cosines;
        for (int i = 0; i < each; i++) s[i] = i % 2 ? -sin : sin;
        for (int i = 0; i < cosines; i++) c[i] = cos;
    }
};

// ---- Radices -------------------------------------------------------------------------------------

// A radix has a function spectrum(in, out): in(j) are the numbers of a column, out(k, C, S) gets one of each
// pair of bins, and bin r/2 of an even radix, with any S. All is read before the first result goes out.
//
// Real numbers add like complex ones, so registers of them will do as well. `complex` tells whether sines have
// signs.
template <bool complex, class T> ZEQ_INLINE Vec<T> sine(T s) {
    return complex ? splatNumber(s, -s) : splat(s);
}

// An odd one: numbers that mirror each other share their cosines and, with opposite signs, their sines.
template <int n, bool complex> struct Small {
    static constexpr int r = n;

    template <class In, class Out> static ZEQ_INLINE void spectrum(In in, Out out) {
        using V = decltype(in(0));
        using T = Lane<V>;
        V first = in(0), total = first, sums[n / 2], differences[n / 2];
        each<n / 2>([&](auto j) ALWAYS_INLINE {
            V a = in(j + 1), b = in(n - 1 - j);
            sums[j] = a + b, differences[j] = a - b, total += sums[j];
        });
        out(0, total, V{});
        each<n / 2>([&](auto i) ALWAYS_INLINE {
            V C = first, S = {};
            each<n / 2>([&](auto j) ALWAYS_INLINE {
                constexpr Root w = root((i + 1) * (j + 1), n);
                C += sums[j] * T(w.cos);
                V odd = differences[j] * sine<complex>(T(-w.sin));
                S = j == 0 ? odd : S + odd;
            });
            out(i + 1, C, S);
        });
    }
};

template <bool complex> struct Small<5, complex> {
    static constexpr int r = 5;

    template <class In, class Out> static ZEQ_INLINE void spectrum(In in, Out out) {
        using V = decltype(in(0));
        using T = Lane<V>;
        const T difference = (root(1, 5).cos - root(2, 5).cos) / 2, s1 = root(1, 5).sin, s2 = root(2, 5).sin;
        V a = in(1), b = in(4), sum1 = a + b, odd1 = a - b;
        a = in(2), b = in(3);
        V sum2 = a + b, odd2 = a - b, first = in(0), both = sum1 + sum2, apart = (sum1 - sum2) * difference;
        V middle = first - both * T(0.25);
        out(0, first + both, V{});
        out(1, middle + apart, odd1 * sine<complex>(-s1) - odd2 * sine<complex>(s2));
        out(2, middle - apart, odd2 * sine<complex>(s1) - odd1 * sine<complex>(s2));
    }
};

// Twice an odd one: the sums and the differences of opposite numbers are columns of their own.
template <int half, bool complex> struct Twice {
    static constexpr int r = 2 * half;

    template <class In, class Out> static ZEQ_INLINE void spectrum(In in, Out out) {
        using V = decltype(in(0));
        V sums[half], differences[half];
        each<half>([&](auto j) ALWAYS_INLINE {
            V a = in(2 * j), b = in((2 * j + half) % r);
            sums[j] = a + b, differences[j] = a - b;
        });
        using Half = Small<half, complex>;
        Half::spectrum([&](int j) ALWAYS_INLINE { return sums[j]; },
                       [&](int k, V C, V S) ALWAYS_INLINE { out(k % 2 ? k + half : k, C, S); });
        Half::spectrum([&](int j) ALWAYS_INLINE { return differences[j]; },
                       [&](int k, V C, V S) ALWAYS_INLINE { out(k % 2 ? k : k + half, C, S); });
    }
};
template <bool complex> struct Small<6, complex> : Twice<3, complex> {};
template <bool complex> struct Small<10, complex> : Twice<5, complex> {};
template <bool complex> struct Small<14, complex> : Twice<7, complex> {};

// Powers of two, of complex numbers only.
template <> struct Small<2, true> {
    static constexpr int r = 2;
    template <class In, class Out> static ZEQ_INLINE void spectrum(In in, Out out) {
        auto a = in(0), b = in(1);
        out(0, a + b, a), out(1, a - b, a);
    }
};

template <> struct Small<4, true> {
    static constexpr int r = 4;
    template <class In, class Out> static ZEQ_INLINE void spectrum(In in, Out out) {
        auto x0 = in(0), x2 = in(2), a = x0 + x2, b = x0 - x2;
        auto x1 = in(1), x3 = in(3), c = x1 + x3, d = x3 - x1;
        out(0, a + c, a), out(2, a - c, a), out(1, b, conjugate(d));
    }
};

template <> struct Small<8, true> {
    static constexpr int r = 8;
    template <class In, class Out> static ZEQ_INLINE void spectrum(In in, Out out) {
        using V = decltype(in(0));
        using T = Lane<V>;
        const T eighth = root(1, 8).cos;
        V sum[4], difference[4];
        each<4>([&](auto j) ALWAYS_INLINE {
            V a = in(+j), b = in(j + 4);
            sum[j] = a + b, difference[j] = a - b;
        });
        Small<4, true>::spectrum([&](int j) ALWAYS_INLINE { return sum[j]; },
                                 [&](int k, V C, V S) ALWAYS_INLINE { out(2 * k, C, S); });
        V C = (difference[1] - difference[3]) * eighth, S = (difference[1] + difference[3]) * sine<true>(-eighth);
        V last = conjugate(difference[2]);
        out(1, difference[0] + C, S - last);
        out(3, difference[0] - C, S + last);
    }
};

// Four columns of pairs of bins, C[j] + i S[j], which the other bins of a radix come from.
template <class V, class Out> ZEQ_INLINE void fourPairs(const V (&C)[4], const V (&S)[4], Out out) {
    V a = C[0] + C[2], b = C[1] + C[3], c = S[0] + S[2], d = S[1] + S[3];
    out(0, a + b, c + d), out(2, a - b, c - d);
    a = C[0] - C[2], b = conjugate(C[1] - C[3]), c = S[0] - S[2], d = conjugate(S[1] - S[3]);
    out(1, a + d, c - b), out(3, a - d, c + b);
}

// Four times an odd one: in this order, no twiddles come between them. Bin `fourth` is 1 modulo 4 and 0 modulo the
// odd one, and `other` the other way round.
template <int odd> struct FourTimes {
    static constexpr int r = 4 * odd, fourth = odd * odd % r, other = r + 1 - fourth;
    template <class In, class Out> static ZEQ_INLINE void spectrum(In in, Out out) {
        using V = decltype(in(0));
        V C[odd / 2 + 1][4], S[odd / 2 + 1][4];
        each<4>([&](auto i) ALWAYS_INLINE {
            Small<odd, true>::spectrum([&](int j) ALWAYS_INLINE { return in((4 * j + odd * i) % r); },
                                       [&](int k, V c, V s) ALWAYS_INLINE { C[k][i] = c, S[k][i] = s; });
        });
        Small<4, true>::spectrum([&](int j) ALWAYS_INLINE { return C[0][j]; },
                                 [&](int k, V C, V S) ALWAYS_INLINE { out(fourth * k % r, C, S); });
        each<odd / 2>([&](auto q) ALWAYS_INLINE {
            fourPairs(C[q + 1], S[q + 1], [&](int k, V C, V S) ALWAYS_INLINE {
                out(((q + 1) * other + fourth * k) % r, C, S);
            });
        });
    }
};
template <> struct Small<12, true> : FourTimes<3> {};
template <> struct Small<20, true> : FourTimes<5> {};

template <> struct Small<16, true> {
    static constexpr int r = 16;
    template <class In, class Out> static ZEQ_INLINE void spectrum(In in, Out out) {
        using V = decltype(in(0));
        using T = Lane<V>;
        V sum[8], C[4], S[4];
        each<4>([&](auto i) ALWAYS_INLINE {
            V a = in(+i), b = in(i + 8), c = in(i + 4), d = in(i + 12), x = a - b, y = c - d;
            sum[i] = a + b, sum[i + 4] = c + d;
            constexpr Root w = root(i, r);
            if (i == 0) C[i] = x, S[i] = conjugate(d - c);
            else if (i == 2) C[i] = (x - y) * T(w.cos), S[i] = (x + y) * sine<true>(T(-w.cos));
            else C[i] = x * T(w.cos) - y * T(w.sin), S[i] = x * sine<true>(T(-w.sin)) - y * sine<true>(T(w.cos));
        });
        Small<8, true>::spectrum([&](int j) ALWAYS_INLINE { return sum[j]; },
                                 [&](int k, V C, V S) ALWAYS_INLINE { out(2 * k, C, S); });
        fourPairs(C, S, [&](int k, V C, V S) ALWAYS_INLINE { out(4 * k + 1, C, S); });
    }
};

}  // namespace zeq
