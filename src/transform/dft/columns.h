// The transforms of a few numbers that all others are made of.
//
// A column is r numbers of the data; a register holds a part of several columns, or of one. Bins k and r - k of
// a column are
//
//     C + i S     and     C - i S,
//
// C being what its cosines add up to and S what its sines do. On the way to the next pass they are turned by
// opposite points of the circle, c - i s and c + i s, and become
//
//     (c C + s S) + i (c S - s C)     and     (c C + s S) - i (c S - s C).
//
// So a pair of bins shares its products, its twiddle and the exchange of parts that i asks for.
#pragma once

#include "transform/codelets/codelets.h"
#include "transform/dft/plan.h"
#include "transform/fft/runs.h"

namespace zeq {

// How many complex numbers fill a register.
template <class T> constexpr int numbers = lanes<T> / 2;

template <class T> ZEQ_INLINE Vec<T> timesI(Vec<T> z) {
    return flipSigns(swapParts(z), splatNumber(T(-0.0), T(0.0)));
}

// A point of the circle, its cosine and its sine in every lane. In memory, each of them fills eight bytes.
template <class T> struct Twiddle {
    static constexpr int size = lanes<T>;
    Vec<T> cos, sin;

    ZEQ_INLINE Twiddle(Vec<T> cos, Vec<T> sin) : cos(cos), sin(sin) {}
    ZEQ_INLINE explicit Twiddle(const T* p) : cos(eight(p)), sin(eight(p + lanes<T> / 2)) {}

private:
    static ZEQ_INLINE Vec<T> eight(const T* p) { return (Vec<T>)_mm_loaddup_pd((const double*)p); }
};

// The points for as many numbers as a register holds: their cosines, then their sines.
template <class T> struct NextTo : Twiddle<T> {
    ZEQ_INLINE explicit NextTo(const T* p) : Twiddle<T>(get(p)) {}

private:
    static ZEQ_INLINE Twiddle<T> get(const T* p) {
        if constexpr (numbers<T> == 1) return Twiddle<T>(p);
        else return {lowHalves(part(p), part(p)), highHalves(part(p), part(p))};
    }
};

// A register for the real parts of two with complex numbers, and one for the imaginary parts.
ZEQ_INLINE Run<float> apart(Vec<float> a, Vec<float> b) {
    return {_mm_shuffle_ps(a, b, 0x88), _mm_shuffle_ps(a, b, 0xDD)};
}
ZEQ_INLINE Run<double> apart(Vec<double> a, Vec<double> b) { return {lowHalves(a, b), highHalves(a, b)}; }

// ---- Radices -------------------------------------------------------------------------------------

// A radix has a function spectrum(in, out): in(j) are the numbers of a column, out(k, C, S) gets one of each pair
// of bins, and bin r/2 if r is even. All is read before the first result goes out. Real numbers add like complex
// ones, so a register may hold those as well. The way back from their spectrum is signal(in, out): in(k) gives the
// bins from 0 to r/2, out(j, x) gets the numbers.

// Up to 16, codelets do it.
constexpr int largestSmall = 16;

template <int n> struct Small {
    static constexpr int r = n, most = n;
    template <class Pass> explicit Small(const Pass&) {}

    template <class In, class Out> ZEQ_INLINE void spectrum(In in, Out out) const {
        using T = std::remove_cvref_t<decltype(in(0)[0])>;
        zeq::spectrum<n>([&](auto j) { return Packed<T>{in(j)}; },
                         [&](auto k, auto bin) { out(k, bin.re.v, bin.im.v); });
    }
    template <class In, class Out> ZEQ_INLINE void signal(In in, Out out) const {
        using T = std::remove_cvref_t<decltype(in(0).re[0])>;
        zeq::signal<n>([&](auto k) -> Planar<Packed<T>, inverse> {
            Run<T> z = in(2 * k > n ? n - k : +k);
            return {{z.re}, {2 * k > n ? -z.im : z.im}};
        }, [&](auto j, Packed<T> x) { out(j, x.v); });
    }
};

// Larger primes have a table of the r points of their circle.
template <class T> struct Prime {
    static constexpr int most = largestFactor;
    int r;
    const T* points;
    explicit Prime(const DFTPass<T>& pass) : r(pass.radix), points(pass.points) {}

    template <class In, class Out> ZEQ_INLINE void spectrum(In in, Out out) const {
        Vec<T> first = in(0), sums[most / 2], differences[most / 2], total = first;
        for (int j = 0; j < r / 2; j++) {
            Vec<T> a = in(j + 1), b = in(r - 1 - j);
            sums[j] = a + b, differences[j] = a - b, total += sums[j];
        }
        out(0, total, Vec<T>{});
        join(first, sums, differences, out);
    }
    template <class In, class Out> ZEQ_INLINE void signal(In in, Out out) const {
        Vec<T> first = in(0).re, twiceRe[most / 2], twiceIm[most / 2], total = first;
        for (int k = 0; k < r / 2; k++) {
            Run<T> z = in(k + 1);
            twiceRe[k] = z.re + z.re, twiceIm[k] = z.im + z.im, total += twiceRe[k];
        }
        out(0, total);
        join(first, twiceRe, twiceIm, [&](int j, Vec<T> C, Vec<T> S) { out(j, C + S), out(r - j, C - S); });
    }

private:
    template <class Out> ZEQ_INLINE void join(Vec<T> first, const Vec<T>* even, const Vec<T>* odd, Out out) const {
        for (int k = 1; k <= r / 2; k++) {
            Vec<T> C = first, S = {};
            for (int j = 0, at = k; j < r / 2; j++) {
                Twiddle<T> w(points + at * Twiddle<T>::size);
                C += even[j] * w.cos, S -= odd[j] * w.sin;
                at += at + k < r ? k : k - r;
            }
            out(k, C, S);
        }
    }
};

}  // namespace zeq
