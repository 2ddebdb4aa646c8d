// The codelets themselves: data comes in, a transform runs, the result goes out. Each source file of this
// folder makes the tables of one kind of data.
#pragma once

#include "transform/codelets/codelets.h"

namespace zeq {

// ---- Complex data in memory --------------------------------------------------------------------

// Where a codelet's data lies. load and store move the value i and, in a register of several, those
// that follow it. Side by side, the second of two may also lie elsewhere, at `next`, or, if that is i
// again, be missing.
template <class T> struct Interleaved {
    const T* src;
    T* dst;

    template <Direction d> ZEQ_INLINE void load(Packed<double, d>& x, int i, int) const {
        x.v = zeq::load(src + 2 * i);
    }
    template <Direction d> ZEQ_INLINE void load(Packed<float, d>& x, int i, int next) const {
        if (next == i + 1) {
            x.v = zeq::load(src + 2 * i);
        } else {
            x.v = loadGroup<2>(src + 2 * i);
            if (next != i) x.v = _mm_loadh_pi(x.v, (const __m64*)(src + 2 * next));
        }
    }
    template <Direction d> ZEQ_INLINE void store(Packed<double, d> x, int i, int) const {
        zeq::store(dst + 2 * i, x.v);
    }
    template <Direction d> ZEQ_INLINE void store(Packed<float, d> x, int i, int next) const {
        if (next == i + 1) {
            zeq::store(dst + 2 * i, x.v);
        } else {
            storeGroup<2>(dst + 2 * i, x.v);
            if (next != i) _mm_storeh_pi((__m64*)(dst + 2 * next), x.v);
        }
    }
};

template <class T> struct Split {
    const T *srcRe, *srcIm;
    T *dstRe, *dstIm;

    template <Direction d> ZEQ_INLINE void load(Planar<T, d>& x, int i, int) const {
        x = {get(srcRe + i), get(srcIm + i)};
    }
    template <Direction d> ZEQ_INLINE void store(Planar<T, d> x, int i, int) const {
        put(dstRe + i, x.re), put(dstIm + i, x.im);
    }
    template <Direction d> ZEQ_INLINE void load(Planar<Vec<T>, d>& x, int i, int) const {
        x = {zeq::load(srcRe + i), zeq::load(srcIm + i)};
    }
    template <Direction d> ZEQ_INLINE void store(Planar<Vec<T>, d> x, int i, int) const {
        zeq::store(dstRe + i, x.re), zeq::store(dstIm + i, x.im);
    }
    template <Direction d> ZEQ_INLINE void load(Packed<double, d>& x, int i, int) const {
        x.v = Vec<double>{get(srcRe + i), get(srcIm + i)};
    }
    template <Direction d> ZEQ_INLINE void store(Packed<double, d> x, int i, int) const {
        _mm_storel_pd(dstRe + i, x.v), _mm_storeh_pd(dstIm + i, x.v);
    }
    template <Direction d> ZEQ_INLINE void load(Packed<float, d>& x, int i, int next) const {
        if (next == i + 1) x.v = _mm_unpacklo_ps(loadGroup<2>(srcRe + i), loadGroup<2>(srcIm + i));
        else if (next == i) x.v = Vec<float>{get(srcRe + i), get(srcIm + i)};
        else x.v = Vec<float>{get(srcRe + i), get(srcIm + i), get(srcRe + next), get(srcIm + next)};
    }
    template <Direction d> ZEQ_INLINE void store(Packed<float, d> x, int i, int next) const {
        if (next == i + 1) {
            x.v = _mm_shuffle_ps(x.v, x.v, 0xD8);
            _mm_storel_pi((__m64*)(dstRe + i), x.v), _mm_storeh_pi((__m64*)(dstIm + i), x.v);
        } else {
            put(dstRe + i, x.v[0]), put(dstIm + i, x.v[1]);
            if (next != i) put(dstRe + next, x.v[2]), put(dstIm + next, x.v[3]);
        }
    }
};

// ---- Complex transforms ------------------------------------------------------------------------

// Where a codelet multiplies by the scale: each at a place of its own, on which its last bits depend.
enum Place { nowhere, firstSums, betweenStages, lastSums, results };

constexpr Place placeOfScale(Numbers kind, int partSize, int n) {
    if (kind == Numbers::split) return n <= 2 || n == 8 || n >= 16 ? results : firstSums;
    if (partSize == 8) return results;
    return n == 16 ? lastSums : n == 6 || n == 10 || n == 14 ? betweenStages : results;
}

// A rectangle of so many rows, or a single column. V holds `lanes` values, so as many neighbouring
// columns are transformed at a time, and then, after an exchange between registers, as many rows. Where
// the last group is not full, its first value fills the gap.
template <class V, int rows, Numbers kind, bool scaled, int n, class Data, class T>
ZEQ_INLINE void transform(Data data, T s) {
    using Shape = Rectangle<n, rows>;
    constexpr Place place = scaled ? placeOfScale(kind, sizeof(T), n) : nowhere;
    constexpr int columns = Shape::columns, lanes = V::lanes;

    auto load = [&](int i, int next) {
        V x;
        data.load(x, i, next);
        return x;
    };
    auto store = [&](V x, int i, int next) { data.store(place == results ? x * s : x, i, next); };
    if constexpr (columns == 1) {
        dft<n>([&](auto i) { return load(i, i); }, [&](auto k, V x) { store(x, k, k); },
               Scale<kind, T, place == firstSums>{s});
        return;
    }

    // Registers of four take their powers of the root while they hold columns, others when they hold
    // rows. Finite data doesn't show it, but it settles which results an infinite value spoils.
    constexpr bool columnsTwist = lanes == 4;
    constexpr int rowGroups = (rows + lanes - 1) / lanes, columnGroups = (columns + lanes - 1) / lanes;
    V middle[rowGroups][columnGroups * lanes];
    each<columnGroups>([&](auto group) {
        constexpr int c = group * lanes, next = c + 1 < columns ? c + 1 : c;
        V column[rows];
        dft<rows>([&](auto r) { return load(Shape::input(r, c), Shape::input(r, next)); }, [&](auto r, V x) {
            if constexpr (columnsTwist && r > 0) x = Shape::template between<r, c, r>(x);
            column[r] = place == betweenStages ? x * s : x;
        }, Scale<kind, T, place == firstSums, c>{s});
        each<rowGroups>([&](auto h) {
            constexpr int r = h * lanes;
            V block[lanes];
            each<lanes>([&](auto i) { block[i] = column[r + i < rows ? r + i : r]; });
            transpose(block);
            each<lanes>([&](auto i) { middle[h][c + i] = block[i]; });
        });
    });
    each<rowGroups>([&](auto group) {
        constexpr int r = group * lanes, next = r + 1 < rows ? r + 1 : r;
        dft<columns>([&](auto c) {
            if constexpr (columnsTwist) return middle[group][c];
            else return Shape::template between<r, c, c>(middle[group][c]);
        }, [&](auto c, V x) { store(x, Shape::output(r, c), Shape::output(next, c)); },
        Scale<kind, T, place == lastSums>{s});
    });
}

// ---- The codelets ------------------------------------------------------------------------------

template <Numbers kind, class T, Direction d, bool scaled, int n> struct Codelet;

template <class T, Direction d, bool scaled, int n> struct Codelet<Numbers::interleaved, T, d, scaled, n> {
    using V = Packed<T, d>;
    static constexpr int rows = n == 32 ? 4 : n <= 2 || !isPowerOfTwo(n) ? largestPrime(n) :
                                V::lanes == 1 ? n : n == 4 ? 2 : 4;

    static ZEQ_CODELET void run(const T* src, T* dst, T s) {
        transform<V, rows, Numbers::interleaved, scaled, n>(Interleaved<T>{src, dst}, s);
    }
};

template <class T, Direction d, bool scaled, int n> struct Codelet<Numbers::split, T, d, scaled, n> {
    static constexpr int rows = Codelet<Numbers::interleaved, T, d, scaled, n>::rows;
    static constexpr bool byFour = sizeof(T) == 4 && n >= 16;

    // Columns that add in an order of their own (see Scale) can't share a register.
    static constexpr bool alone = n <= 2 || (sizeof(T) == 4 && scaled && n < 16 && rows > 4 && rows < n);
    using V = std::conditional_t<byFour, Planar<Vec<T>, d>,
              std::conditional_t<alone, Planar<T, d>, Packed<T, d>>>;

    static ZEQ_CODELET void run(const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, T s) {
        transform<V, rows, Numbers::split, scaled, n>(Split<T>{srcRe, srcIm, dstRe, dstIm}, s);
    }
};

// Half a spectrum has the bins k up to n / 2, and each of them stands for its conjugate n - k.
template <int n, int k> ZEQ_INLINE int placeOfBin(int firstBin, int middle) {
    constexpr int bin = 2 * k > n ? n - k : k;
    return bin == 0 ? 0 : 2 * bin == n ? middle : firstBin + 2 * (bin - 1);
}

template <class T, bool scaled, int n> struct Codelet<Numbers::real, T, forward, scaled, n> {
    static ZEQ_CODELET void run(const T* src, T* dst, int firstBin, int middle, T s) {
        spectrum<n>([&](auto i) { return get(src + i); }, [&](auto k, Planar<T> bin) {
            T* at = dst + placeOfBin<n, k>(firstBin, middle);
            put(at, bin.re);
            if constexpr (2 * k % n != 0) put(at + 1, 2 * k > n ? -bin.im : bin.im);
        }, Scale<Numbers::real, T, scaled>{s});
    }
};

template <class T, bool scaled, int n> struct Codelet<Numbers::real, T, inverse, scaled, n> {
    static ZEQ_CODELET void run(const T* src, T* dst, int firstBin, int middle, T s) {
        signal<n>([&](auto k) -> Planar<T, inverse> {
            const T* at = src + placeOfBin<n, k>(firstBin, middle);
            if constexpr (2 * k % n == 0) return {get(at), {}};
            else return {get(at), 2 * k > n ? -get(at + 1) : get(at + 1)};
        }, [&](auto i, T x) { put(dst + i, x); }, Scale<Numbers::real, T, scaled>{s});
    }
};

// ---- The tables --------------------------------------------------------------------------------

// Transforms of 1 and 2 complex numbers are the same in both directions.
template <Numbers kind, class T, Direction d, bool scaled, int n>
constexpr auto codelet = Codelet<kind, T, n <= 2 && kind != Numbers::real ? forward : d, scaled, n>::run;

template <Numbers kind, class T, Direction d, int... n>
const typename CodeletForm<kind, T>::Routine CodeletTable<kind, T, d, n...>::row[2][sizeof...(n)] = {
    {codelet<kind, T, d, false, n>...},
    {codelet<kind, T, d, true, n>...},
};

}  // namespace zeq

// The tables of one kind of data for a list of lengths.
#define ZEQ_CODELETS(kind, ...)                                                      \
    template struct zeq::CodeletTable<zeq::kind, float, zeq::forward, __VA_ARGS__>;  \
    template struct zeq::CodeletTable<zeq::kind, float, zeq::inverse, __VA_ARGS__>;  \
    template struct zeq::CodeletTable<zeq::kind, double, zeq::forward, __VA_ARGS__>; \
    template struct zeq::CodeletTable<zeq::kind, double, zeq::inverse, __VA_ARGS__>;
