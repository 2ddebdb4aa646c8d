// The passes of a transform. Each makes every r transforms into one that is r times as long, and the last one
// leaves the bins in order.
//
// Before a pass with radix r, the data is m r rows of s numbers each. It takes the rows p, p + m, p + 2 m, ... as
// columns and gives r rows for them that follow each other, as one of r s numbers. At the end there is one row,
// the result.
//
// Bins of a column are counted from -r/2 to r/2, and so are those of the result that the places of a row lead to:
// for the first `a` places they are q, q + s, q + 2 s and so on, for the others q - s, q, q + s and so on. So the
// latter go one step further down. On the way back, each bin k of a column takes the place of bin -k.
#pragma once

#include "transform/dft/columns.h"

namespace zeq {

// Where a transform stands: rows of s numbers, and a as above. Since registers take two numbers of a row, a is even if s
// is. To that end, bin r/2 of an even radix may count as -r/2.
struct Stage {
    int s = 1, a = 1;

    bool countsDown(int r) const { return r % 2 == 0 && (s * (r / 2) + a) % 2; }
    void advance(int r) {
        a += s * (r / 2 - countsDown(r));
        s *= r;
    }
};

// Places at equal distances. They are kept in bytes, since then two registers address most of them.
class Places {
    intptr_t one, three;

public:
    ZEQ_INLINE explicit Places(intptr_t bytes) : one(bytes), three(3 * bytes) {
        __asm__("" : "+r"(one), "+r"(three));
    }
    template <class T> ZEQ_INLINE T* at(int i, T* p) const {
        return (T*)((uintptr_t)p + (i == 3 || i == 6 || i == 12 ? i / 3 * three : i * one));
    }
};

// Calls put(k, number) for all bins of a column, turned by their twiddles, or not at all. Bins k and r - k take opposite
// turns. Bin r/2 has no other, so there the direction matters: `sign` is 0 on the way forward and -0 on the way back.
template <bool turns, class T, class Radix, class In, class Twiddles, class Put>
ZEQ_INLINE void transformColumn(Radix radix, In in, Twiddles twiddles, Vec<T> sign, Put put) {
    const int r = radix.r;
    radix.spectrum(in, [&](int k, Vec<T> C, Vec<T> S) ALWAYS_INLINE {
        if (k == 0) return put(k, C);
        if (2 * k == r) return put(k, turns ? C * twiddles.cos(k) + flipSigns(swapParts(C), sign) * twiddles.sin(k) : C);
        bool other = 2 * k > r;
        if (turns) {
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

// Here a row is a single number, and a register holds those of as many rows as it has room for.

ZEQ_INLINE void storeRows(const Vec<double>* row, int r, double* y) {
    for (int k = 0; k < r; k++) store(y + 2 * k, row[k]);
}
ZEQ_INLINE void storeRows(const Vec<float>* row, int r, float* y) {
    auto put = [&](int k, __m128 v) ALWAYS_INLINE { store(y + 2 * k, (Vec<float>)v); };
    for (int k = 0; k < r - 1; k += 2) put(k, _mm_movelh_ps(row[k], row[k + 1]));
    if (r % 2) put(r - 1, _mm_shuffle_ps(row[r - 1], row[0], 0xE4));
    for (int k = r % 2; k < r - 1; k += 2) put(r + k, _mm_movehl_ps(row[k + 1], row[k]));
}

template <Direction d, class Radix, class T>
ZEQ_INLINE void firstPass(Radix radix, const T* x, T* y, int m, const T* w) {
    using Neighbours = Twiddles<T, neighbours<T>>;
    const int r = radix.r;
    Places from(2 * m * sizeof(T));
    for (int p = 0; p < m; p += numbers<T>, x += lanes<T>, y += lanes<T> * r, w += Neighbours::size(r)) {
        if (p + numbers<T> > m) x -= 2, y -= 2 * r;     // an odd one: the one before it comes along again
        Vec<T> row[Radix::most];
        transformColumn<true, T>(
            radix, [&](int j) ALWAYS_INLINE { return load(from.at(j, x)); },
            Neighbours(w, r), splat(d == forward ? T(0.0) : T(-0.0)),
            [&](int k, Vec<T> z) ALWAYS_INLINE { row[d == forward || k == 0 ? k : r - k] = z; });
        storeRows(row, r, y);
    }
}

// ---- The others ----------------------------------------------------------------------------------

// The last pass turns nothing, but may multiply by a factor.
enum class Pass { middle, last, lastScaled };

template <Pass pass, class Radix, class T>
ZEQ_INLINE void laterPass(Radix radix, const T* x, T* y, Stage stage, int m, Direction d, const T* twiddles, T factor) {
    using One = Twiddles<T, Columns::one>;
    const int r = radix.r, s = 2 * stage.s, a = 2 * stage.a;
    const bool back = d == inverse;
    const Vec<T> sign = splat(back ? T(-0.0) : T(0.0)), gain = splat(factor);
    Places from(s * m * sizeof(T)), to(back ? -s * sizeof(T) : s * sizeof(T));

    // Of the two parts of a row: where it begins and ends, and how far it is from there to bins 0 and 1 of a column.
    // Of an odd number of places, one part has an odd number, too. Registers of two then reach into the other part, which
    // has to follow.
    struct Part { int begin, end, first, others; };
    Part parts[2] = {{0, a, 0, back ? r * s : 0}, {a, s, (r - 1) * s, back ? (r - 1) * s : -s}};
    if (a % lanes<T>) parts[0].end += 2;
    else std::swap(parts[0], parts[1]);
    if (parts[0].begin && (s - a) % lanes<T>) parts[0].begin -= 2;

    for (auto [begin, end, first, others] : parts) {
        const T *row = x + begin, *w = twiddles;
        T* result = y + begin;
        for (int p = 0; p < m; p++, row += s, result += r * s, w += One::size(r))
            for (int q = 0; q < end - begin; q += lanes<T>)
                transformColumn<pass == Pass::middle, T>(
                    radix, [&](int j) ALWAYS_INLINE { return load(from.at(j, row + q)); }, One(w, r), sign,
                    [&, first = first, others = others](int k, Vec<T> z) ALWAYS_INLINE {
                        store(k == 0 ? result + q + first : to.at(k, result + q + others), pass == Pass::lastScaled ? z * gain : z);
                    });
    }
}

}  // namespace zeq
