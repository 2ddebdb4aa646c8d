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

#define ALWAYS_INLINE __attribute__((always_inline))

// Calls put(k, number) for all bins of a column, turned by twiddle(k), or not at all. Bins k and r - k take
// opposite turns. Bin r/2 has no other, so there the direction matters: `signs` are those of its sine.
template <bool turns, class T, class Radix, class In, class Twiddles, class Put>
ZEQ_INLINE void transformColumn(Radix radix, In in, Twiddles twiddle, Vec<T> signs, Put put) {
    const int r = radix.r;
    radix.spectrum(in, [&](int k, Vec<T> C, Vec<T> S) ALWAYS_INLINE {
        if (k == 0) return put(k, C);
        bool other = 2 * k > r;
        if (turns) {
            Twiddle<T> w = twiddle(other ? r - k : k);
            if (2 * k == r) return put(k, C * w.cos + flipSigns(swapParts(C), signs) * w.sin);
            Vec<T> turned = other ? C * w.cos - S * w.sin : C * w.cos + S * w.sin;
            S = other ? S * w.cos + C * w.sin : S * w.cos - C * w.sin;
            C = turned;
        }
        if (2 * k == r) return put(k, C);
        S = timesI<T>(S);
        put(k, C + S), put(r - k, C - S);
    });
}
template <class T> ZEQ_INLINE Vec<T> signsOfMiddle(Direction d) {
    return d == forward ? splatNumber(T(0.0), T(-0.0)) : splatNumber(T(-0.0), T(0.0));
}

// ---- The first pass ------------------------------------------------------------------------------

// Here a row is a single number, and a register holds those of as many rows as it has room for. Behind the pass,
// `a` is firstPart(r). That must be even if r is, since registers take two numbers of a row: so bin r/2 counts as
// -r/2 where that helps.
constexpr bool middleCountsDown(int r) { return r % 4 == 0; }
constexpr int firstPart(int r) { return r / 2 + !middleCountsDown(r); }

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
    const int r = radix.r;
    Places from(2 * m * sizeof(T));
    for (int p = 0; p < m; p += numbers<T>, x += lanes<T>, y += lanes<T> * r, w += r / 2 * Twiddle<T>::size) {
        if (p + numbers<T> > m) x -= 2, y -= 2 * r;     // an odd one: the one before it comes along again
        Vec<T> row[Radix::most];
        transformColumn<true, T>(
            radix, [&](int j) ALWAYS_INLINE { return load(from.at(j, x)); },
            [&](int k) ALWAYS_INLINE { return NextTo<T>(w + (k - 1) * Twiddle<T>::size); },
            signsOfMiddle<T>(d),
            [&](int k, Vec<T> z) ALWAYS_INLINE { row[d == forward || k == 0 ? k : r - k] = z; });
        storeRows(row, r, y);
    }
}

// ---- The others ----------------------------------------------------------------------------------

struct Stage {
    int s, a, m;        // of the data before the pass; m of that behind it
    Direction d;
};

// The last pass turns nothing, but multiplies by the factor.
template <bool last, class Radix, class T>
ZEQ_INLINE void laterPass(Radix radix, const T* x, T* y, Stage stage, const T* w, T factor) {
    const int r = radix.r, s = 2 * stage.s, a = 2 * stage.a;
    const bool back = stage.d == inverse;
    const Vec<T> signs = signsOfMiddle<T>(stage.d), gain = splat(factor);

    // The two parts of a row. Of an odd number of places, one part has an odd number, too. Registers of two then
    // reach into the other part, which has to follow.
    struct Part { int begin, end, first, others; } parts[2] = {
        {0, a, 0, back ? r * s : 0},
        {a, s, (r - 1) * s, back ? (r - 1) * s : -s}};
    if (a % lanes<T>) parts[0].end += 2;
    else std::swap(parts[0], parts[1]);
    if (parts[0].begin && (s - a) % lanes<T>) parts[0].begin -= 2;

    Places from(s * stage.m * sizeof(T)), to(back ? -s * sizeof(T) : s * sizeof(T));
    for (int p = 0; p < stage.m; p++, x += s, y += r * s, w += r / 2 * Twiddle<T>::size)
        for (Part part : parts) {
            T *first = y + part.first, *others = y + part.others;
            for (int q = part.begin; q < part.end; q += lanes<T>)
                transformColumn<!last, T>(
                    radix, [&](int j) ALWAYS_INLINE { return load(from.at(j, x + q)); },
                    [&](int k) ALWAYS_INLINE { return Twiddle<T>(w + (k - 1) * Twiddle<T>::size); }, signs,
                    [&](int k, Vec<T> z) ALWAYS_INLINE {
                        store(k == 0 ? first + q : to.at(k, others + q), last ? z * gain : z);
                    });
        }
}

}  // namespace zeq
