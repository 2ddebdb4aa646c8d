// The passes behind the first: each makes one transform out of four neighbours, until one is left.
//
// Decimation in time: the four are those of every fourth number, and lie in bit-reversed order, so that the
// second holds the even half's odd numbers. Their results are turned by powers of the new root w and summed.
#pragma once

#include "transform/fft/first_pass.h"

namespace zeq {

// Twiddles come in records, one for each run of the transforms to join: w^k, w^2k and w^3k for its numbers k.
template <class T> constexpr int recordSize = 3 * runSize<T>;

// ---- The butterfly -------------------------------------------------------------------------------

template <bool anywhere, class T> ZEQ_INLINE Run<T> turned(const T* z, const T* w) {
    Vec<T> cos = held(part(w)), sin = held(part(w + lanes<T>));
    Vec<T> re = held(part<anywhere>(z)), im = held(part<anywhere>(z + lanes<T>));
    // In this order the products take one register more than the factors.
    Vec<T> x = held(re * cos);
    cos = held(cos * im), re = held(re * sin), sin = held(sin * im);
    return {x - sin, re + cos};
}

// One run of each of the four at p. With the odd ones' sum s and difference d, and the even ones' e and f,
// the results are e + s, f - i d, e - s and f + i d. The real parts are finished before the imaginary ones
// begin.
template <bool anywhere, class T, class Out>
ZEQ_INLINE void butterfly(const T* p, Places quarter, const T* w, Out out) {
    auto part = [](const T* p) ALWAYS_INLINE { return zeq::part<anywhere>(p); };
    constexpr int im = lanes<T>;
    const T *p1 = quarter.at(1, p), *w2 = w + runSize<T>, *w3 = w2 + runSize<T>;
    Run<T> a = turned<anywhere>(quarter.at(2, p), w), b = turned<anywhere>(quarter.at(3, p), w3);
    Run<T> s = a + b, d = a - b;
    s = {held(s.re), held(s.im)}, d = {held(d.re), held(d.im)};

    Vec<T> c = part(p1) * part(w2) - part(p1 + im) * part(w2 + im), x = held(part(p));
    Vec<T> e = held(x + c), f = held(x - c);
    released();
    c = part(p1) * part(w2 + im) + part(p1 + im) * part(w2);
    out.re(0, e + s.re), out.re(2, e - s.re), out.re(1, f + d.im), out.re(3, f - d.im);
    x = held(part(p + im));
    e = x + c, f = x - c;
    out.im(0, e + s.im), out.im(2, e - s.im), out.im(1, f - d.re), out.im(3, f + d.re);
}

// ---- In place ------------------------------------------------------------------------------------

template <bool anywhere, class T> struct InPlace {
    T* p;
    Places quarter;
    ZEQ_INLINE void re(int i, Vec<T> v) const { setPart<anywhere>(quarter.at(i, p), v); }
    ZEQ_INLINE void im(int i, Vec<T> v) const { setPart<anywhere>(quarter.at(i, p) + lanes<T>, v); }
};

// Joins transforms of `span` numbers each, all over the n numbers of the area; gives back where the
// twiddles of the next pass begin. Short ones go through the area with one record after the other.
template <bool anywhere, class T> ZEQ_INLINE const T* middlePass(T* area, int n, int span, const T* w) {
    auto join = [](T* p, Places quarter, const T* w) ALWAYS_INLINE {
        butterfly<anywhere>(p, quarter, w, InPlace<anywhere, T>{p, quarter});
    };
    const T* end = area + 2 * n;
    int parts = 2 * span;
    Places quarter(parts * sizeof(T));
    if (span <= 16) {
        for (T* first = area; first < area + parts; first += runSize<T>, w += recordSize<T>)
            for (T* p = first; p < end; p += 4 * parts) join(p, quarter, w);
        return w;
    }
    const T* record = w;
    for (T* first = area; first < end; first += 4 * parts) {
        record = w;
        for (T* p = first; p < first + parts; p += runSize<T>, record += recordSize<T>)
            join(p, quarter, record);
    }
    return record;
}

// ---- To the destination --------------------------------------------------------------------------

template <bool scaled, class T> ZEQ_INLINE void putScaled(T* p, Vec<T> v, Vec<T> factor) {
    if constexpr (scaled) v *= factor;
    store(p, v);
}

// The record that follows from its first powers.
template <class T> ZEQ_INLINE void complete(const T* first, T (&record)[recordSize<T>]) {
    Run<T> w = {part(first), part(first + lanes<T>)}, power = w;
    each<3>([&](auto i) ALWAYS_INLINE {
        setPart(record + i * runSize<T>, power.re), setPart(record + i * runSize<T> + lanes<T>, power.im);
        power = {power.re * w.re - power.im * w.im, power.re * w.im + power.im * w.re};
    });
}

// The last butterfly, in which real and imaginary parts come together. They do so before the last sums, where
// there are fewer values to hold. `large` is for areas that may lie anywhere, and for records that hold only
// their first powers.
template <bool scaled, bool large, class T, Direction d>
ZEQ_INLINE void lastPass(InterleavedData<T, d> data, const T* p, const T* record, int n, T factor) {
    auto part = [](const T* p) ALWAYS_INLINE { return zeq::part<large>(p); };
    auto low = [](Vec<T> re, Vec<T> im) { return d == forward ? lowHalves(re, im) : lowHalves(im, re); };
    auto high = [](Vec<T> re, Vec<T> im) { return d == forward ? highHalves(re, im) : highHalves(im, re); };
    constexpr int im = lanes<T>, step = large ? runSize<T> : recordSize<T>;
    const Vec<T> k = splat(factor);
    Places quarter = data.quarters(n);
    T* to = data.dst;
    for (const T* end = p + n / 2; p < end; p += runSize<T>, record += step, to += runSize<T>) {
        alignas(16) T completed[recordSize<T>];
        if constexpr (large) complete(record, completed);
        const T *w = large ? completed : record, *w2 = w + runSize<T>, *w3 = w2 + runSize<T>;
        const T* p1 = quarter.at(1, p);
        auto put = [&](int i, int half, Vec<T> v) ALWAYS_INLINE {
            putScaled<scaled>(quarter.at(i, to) + half * lanes<T>, v, k);
        };

        Run<T> a = turned<large>(quarter.at(2, p), w), b = turned<large>(quarter.at(3, p), w3);
        Run<T> s = a + b, t = {a.im - b.im, b.re - a.re};   // t = -i d
        Vec<T> s0 = held(low(s.re, s.im)), s1 = held(high(s.re, s.im));
        Vec<T> t0 = low(t.re, t.im), t1 = high(t.re, t.im);
        park(t0, t1);

        Vec<T> c = part(p1) * part(w2) - part(p1 + im) * part(w2 + im), x = held(part(p));
        Vec<T> e = held(x + c), f = held(x - c);
        released();
        c = part(p1) * part(w2 + im) + part(p1 + im) * part(w2), x = held(part(p + im));
        Vec<T> eIm = held(x + c), fIm = held(x - c);
        x = low(e, eIm), put(0, 0, x + s0), put(2, 0, x - s0);
        x = high(e, eIm), put(0, 1, x + s1), put(2, 1, x - s1);
        x = low(f, fIm), put(1, 0, x + t0), put(3, 0, x - t0);
        x = high(f, fIm), put(1, 1, x + t1), put(3, 1, x - t1);
    }
}

// Split data keeps them apart.
template <bool scaled, bool, class T>
ZEQ_INLINE void lastPass(SplitData<T> data, const T* p, const T* record, int n, T factor) {
    struct Out {
        T *dstRe, *dstIm;
        Places quarter;
        Vec<T> k;
        ZEQ_INLINE void re(int i, Vec<T> v) const { putScaled<scaled>(quarter.at(i, dstRe), v, k); }
        ZEQ_INLINE void im(int i, Vec<T> v) const { putScaled<scaled>(quarter.at(i, dstIm), v, k); }
    } out = {data.dstRe, data.dstIm, data.quarters(n), splat(factor)};
    Places quarter(n / 2 * sizeof(T));
    for (const T* end = p + n / 2; p < end; p += runSize<T>, record += recordSize<T>) {
        butterfly<false>(p, quarter, record, out);
        out.dstRe += lanes<T>, out.dstIm += lanes<T>;
    }
}

}  // namespace zeq
