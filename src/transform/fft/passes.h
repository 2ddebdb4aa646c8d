// The passes of a complex transform of n = 2^order numbers.
//
// Decimation in time: the first pass takes the numbers in bit-reversed order and makes transforms of 4, or
// of 8 for odd orders; each further pass makes one out of four neighbours, until one is left:
//
//     firstPass(data, area, visits, n)       from the source to the working area
//     middlePass(area, n, span, twiddles)    in place, `span` the length of the transforms it finds
//     lastPass(data, area, twiddles, n)      from the working area to the destination
//
// The working area holds the numbers in runs, one for each lane of a register: first the real parts of a
// run, then its imaginary parts. So a butterfly works on whole runs, without a shuffle; only the ends
// change the layout. The way back is the way forward with real and imaginary parts exchanged, on the way in
// and on the way out. So only the ends know the direction.
//
// The order of the operations is chosen for a processor with eight vector registers.
#pragma once

#include "transform/codelets/complex.h"

// Each pass is a function of its own, so that it has all registers to itself.
#define ZEQ_PASS ZEQ_INLINE

namespace zeq {

template <class T> using Run = Planar<Vec<T>>;
template <class T> constexpr int runSize = 2 * lanes<T>;    // in parts

// A register of parts. Tables and the work area lie on 16-byte boundaries, which lets instructions read them
// as they compute; with `anywhere`, so may the area.
template <bool anywhere = false, class T> ZEQ_INLINE Vec<T> part(const T* p) {
    if constexpr (anywhere) return load(p);
    else return *(const Vec<T>*)p;
}
template <bool anywhere = false, class T> ZEQ_INLINE void setPart(T* p, Vec<T> v) {
    if constexpr (anywhere) store(p, v);
    else *(Vec<T>*)p = v;
}

// Compilers like to read a value from memory again where it is used a second time. `held` keeps it in its
// register; `released` makes them do read again what was read before.
template <class V> ZEQ_INLINE V held(V v) {
    __asm__("" : "+x"(v));
    return v;
}
ZEQ_INLINE void released() { __asm__ volatile("" : : : "memory"); }

// Four places at equal distances: the quarters of something. Distances are kept in bytes, since then two
// registers address all four.
class Quarters {
    int one, three;

public:
    ZEQ_INLINE explicit Quarters(int bytes) : one(bytes), three(3 * bytes) {
        if (!__builtin_constant_p(bytes)) __asm__("" : "+r"(one), "+r"(three));
    }
    template <class T> ZEQ_INLINE T* at(int i, T* p) const {
        return (T*)((uintptr_t)p + (i == 3 ? three : i * one));
    }
};

// The product of complex numbers that lie side by side; on the way back, with b's conjugate.
template <Direction d> ZEQ_INLINE Vec<float> product(Vec<float> a, Vec<float> b) {
    if constexpr (d == inverse) b = flipSigns(b, Vec<float>{0, -0.0f, 0, -0.0f});
    return _mm_addsub_ps(a * _mm_moveldup_ps(b), swapParts(a) * _mm_movehdup_ps(b));
}
template <Direction d> ZEQ_INLINE Vec<double> product(Vec<double> a, Vec<double> b) {
    if constexpr (d == inverse) b = flipSigns(b, Vec<double>{0, -0.0});
    return _mm_addsub_pd(a * _mm_unpacklo_pd(b, b), swapParts(a) * _mm_unpackhi_pd(b, b));
}

template <class T> ZEQ_INLINE Vec<T> splatNumber(T re, T im) {
    if constexpr (sizeof(T) == 8) return Vec<T>{re, im};
    else return Vec<T>{re, im, re, im};
}

// ---- The first pass ----------------------------------------------------------------------------

// The pass visits four consecutive numbers of each quarter of the source at a time. `from` is the first of
// them, `to` where their transforms begin: that of the first number there, the others' a quarter of the
// area apart. Both count numbers.
struct Visit { int from = 0, to = 0; };

// The transform of four numbers is one run in single precision, two in double.
template <class T> constexpr int runsEach = 4 / lanes<T>;

template <class Part, Direction direction> struct InterleavedData {
    using T = Part;
    static constexpr Direction d = direction;
    static constexpr int together = lanes<T> / 2;
    const T* src;
    T* dst;

    static ZEQ_INLINE Quarters quarters(int n) { return Quarters(n / 2 * sizeof(T)); }
    ZEQ_INLINE InterleavedData from(int number) const { return {src + 2 * number, dst}; }

    // The transforms of the first numbers in each quarter, as many as fit a register. With
    //     a0 = x0 + x2,  a1 = x0 - x2,  b0 = x1 + x3,  b1 = x1 - x3
    // one is a0 + b0, a1 - i b1, a0 - b0, a1 + i b1.
    ZEQ_INLINE void fourPoints(Quarters quarter, Run<T> (&out)[2]) const {
        auto numbers = [&](int i) { return load(quarter.at(i, src)); };
        Vec<T> x0 = numbers(0), x1 = numbers(1), x2 = numbers(2), x3 = numbers(3);
        join(x0 + x2, x0 - x2, x1 + x3, x1 - x3, out);
        if constexpr (d == inverse)
            for (Run<T>& run : out) std::swap(run.re, run.im);
    }

private:
    static ZEQ_INLINE void join(Vec<float> a0, Vec<float> a1, Vec<float> b0, Vec<float> b1, Run<float> (&out)[2]) {
        auto one = [](Vec<float> a, Vec<float> b) __attribute__((always_inline)) -> Run<float> {
            b = flipSigns(b, d == forward ? Vec<float>{0, 0, 0, -0.0f} : Vec<float>{0, 0, -0.0f, 0});
            Vec<float> first = a + b, last = a - b;
            return {_mm_shuffle_ps(first, last, 0x88), _mm_shuffle_ps(first, last, 0xDD)};
        };
        out[0] = one(_mm_movelh_ps(a0, a1), _mm_shuffle_ps(b0, b1, 0x14));
        out[1] = one(_mm_movehl_ps(a1, a0), _mm_shuffle_ps(b0, b1, 0xBE));
    }
    static ZEQ_INLINE void join(Vec<double> a0, Vec<double> a1, Vec<double> b0, Vec<double> b1, Run<double> (&out)[2]) {
        Vec<double> aRe = _mm_unpacklo_pd(a0, a1), aIm = _mm_unpackhi_pd(a0, a1);
        Vec<double> bRe = _mm_shuffle_pd(b0, b1, 2), bIm = _mm_shuffle_pd(b0, b1, 1);
        (d == forward ? bIm : bRe) = flipSigns(d == forward ? bIm : bRe, Vec<double>{0.0, -0.0});
        out[0] = {aRe + bRe, aIm + bIm}, out[1] = {aRe - bRe, aIm - bIm};
    }
};

// The way back exchanges the arrays, so this is always forward.
template <class Part> struct SplitData {
    using T = Part;
    static constexpr Direction d = forward;
    static constexpr int together = lanes<T>;
    const T *srcRe, *srcIm;
    T *dstRe, *dstIm;

    static ZEQ_INLINE Quarters quarters(int n) { return Quarters(n / 4 * sizeof(T)); }
    ZEQ_INLINE SplitData from(int number) const { return {srcRe + number, srcIm + number, dstRe, dstIm}; }

    // As many transforms as a register has lanes, side by side until the end.
    ZEQ_INLINE void fourPoints(Quarters quarter, Run<T> (&out)[4]) const {
        auto numbers = [&](int i) { return Run<T>{load(quarter.at(i, srcRe)), load(quarter.at(i, srcIm))}; };
        Run<T> x0 = numbers(0), x2 = numbers(2), a0 = x0 + x2, a1 = x0 - x2;
        Run<T> x1 = numbers(1), x3 = numbers(3), b0 = x1 + x3, b1 = x1 - x3;
        b1 = {b1.im, -b1.re};
        out[0] = a0 + b0, out[1] = a1 + b1, out[2] = a0 - b0, out[3] = a1 - b1;
        if constexpr (sizeof(T) == 4) {
            transpose(out);
        } else {
            Run<T> y[4] = {out[0], out[1], out[2], out[3]};
            for (int i = 0; i < 4; i += 2) {
                out[i / 2] = {_mm_unpacklo_pd(y[i].re, y[i + 1].re), _mm_unpacklo_pd(y[i].im, y[i + 1].im)};
                out[i / 2 + 2] = {_mm_unpackhi_pd(y[i].re, y[i + 1].re), _mm_unpackhi_pd(y[i].im, y[i + 1].im)};
            }
        }
    }
};

// The eighth roots of 1 that turn the runs of the odd half.
template <class T> ZEQ_INLINE Run<T> eighthRoots(int run) {
    constexpr T h = 0.7071067811865476;
    if constexpr (sizeof(T) == 4) return {Vec<T>{1, h, 0, -h}, Vec<T>{0, -h, -1, -h}};
    else return run ? Run<T>{Vec<T>{0, -h}, Vec<T>{-1, -h}} : Run<T>{Vec<T>{1, h}, Vec<T>{0, -h}};
}

template <int radix, bool anywhere, class Data, class T = typename Data::T>
ZEQ_INLINE void visitOnce(Data first, Quarters from, int n, T* area, Quarters to) {
    constexpr int runs = Data::together * runsEach<T>;
    each<4 / Data::together>([&](auto step) __attribute__((always_inline)) {
        Data next = first.from(step * Data::together);
        Run<T> even[runs], odd[runs];
        if constexpr (radix == 8) {
            next.from(n / 8).fourPoints(from, odd);
            for (int r = 0; r < runs; r++) {
                Run<T> w = eighthRoots<T>(r % runsEach<T>), z = odd[r];
                odd[r] = {held(z.re * w.re - z.im * w.im), held(z.im * w.re + z.re * w.im)};
            }
        }
        next.fourPoints(from, even);
        each<runs>([&](auto r) __attribute__((always_inline)) {
            constexpr int number = step * Data::together + r / runsEach<T>;
            constexpr int place = number == 1 ? 2 : number == 2 ? 1 : number;
            T* run = to.at(place, area) + r % runsEach<T> * runSize<T>;
            auto put = [](T* p, Run<T> z) __attribute__((always_inline)) {
                setPart<anywhere>(p, z.re), setPart<anywhere>(p + lanes<T>, z.im);
            };
            if constexpr (radix == 4) put(run, even[r]);
            else put(run, even[r] + odd[r]), put(run + 8, even[r] - odd[r]);
        });
    });
}

template <int radix, bool anywhere, class Data, class T = typename Data::T>
ZEQ_PASS void firstPass(Data data, T* area, const Visit* visit, int n) {
    Quarters from = Data::quarters(n), to(n / 2 * sizeof(T));
    for (const Visit* end = visit + n / (4 * radix); visit < end; visit++)
        visitOnce<radix, anywhere>(data.from(visit->from), from, n, area + 2 * visit->to, to);
}

// The same where the area is the source. One visit, or two in radix 8, read a square of numbers, as many a side
// as the radix; the results fill another one, and those of the visits there belong in the first.
template <int radix, class Data, class T = typename Data::T>
ZEQ_PASS void firstPassInPlace(Data data, T* area, const Visit* visit, int n) {
    constexpr int side = 2 * radix;
    Quarters from = Data::quarters(n), to(n / 2 * sizeof(T)), toSquare(radix / 4 * side * sizeof(T));
    auto square = [&](int at, T* results, int apart, Quarters quarter) __attribute__((always_inline)) {
        for (int i = 0; i < radix / 4; i++)
            visitOnce<radix, true>(data.from(at + 4 * i), from, n, results + i * apart, quarter);
    };
    for (const Visit* end = visit + n / (4 * radix); visit < end; visit++) {
        if (visit->from % radix || visit->to < visit->from) continue;
        alignas(16) T kept[radix * side];
        square(visit->from, kept, side, toSquare);
        if (visit->to != visit->from) square(visit->to, area + 2 * visit->from, n / 4, to);
        for (int i = 0; i < radix; i++)
            for (int j = 0; j < side; j += lanes<T>)
                store(area + 2 * visit->to + i * (2 * n / radix) + j, part(kept + i * side + j));
    }
}

// ---- The other passes --------------------------------------------------------------------------

// Twiddles come in records, one for each run of the transforms to join: w, w^2 and w^3 for its numbers.
template <class T> constexpr int recordSize = 3 * runSize<T>;

template <bool anywhere, class T> ZEQ_INLINE Run<T> turned(const T* z, const T* w) {
    Vec<T> cos = held(part(w)), sin = held(part(w + lanes<T>));
    Vec<T> re = held(part<anywhere>(z)), im = held(part<anywhere>(z + lanes<T>));
    // In this order the products take one register more than the factors.
    Vec<T> x = held(re * cos);
    cos = held(cos * im), re = held(re * sin), sin = held(sin * im);
    return {x - sin, re + cos};
}

// One run of each of four transforms: the sums and differences of the odd
// ones, and of the even ones, from which the results follow. The transforms lie in bit-reversed order, so
// the second is the even one.
//
//     out(0, e + s)  out(1, f - i d)  out(2, e - s)  out(3, f + i d)
//
// The real parts are finished before the imaginary ones are begun.
template <bool anywhere, class T, class Out>
ZEQ_INLINE void butterfly(const T* p, Quarters quarter, const T* w, Out out) {
    auto part = [](const T* p) __attribute__((always_inline)) { return zeq::part<anywhere>(p); };
    constexpr int im = lanes<T>;
    const T *p1 = quarter.at(1, p), *p2 = quarter.at(2, p), *p3 = quarter.at(3, p);
    const T* w2 = w + runSize<T>;
    Run<T> a = turned<anywhere>(p2, w), b = turned<anywhere>(p3, w + 2 * runSize<T>);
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

template <bool anywhere, class T> struct InPlace {
    T* p;
    Quarters quarter;
    ZEQ_INLINE void re(int i, Vec<T> v) const { setPart<anywhere>(quarter.at(i, p), v); }
    ZEQ_INLINE void im(int i, Vec<T> v) const { setPart<anywhere>(quarter.at(i, p) + lanes<T>, v); }
};

// Joins four transforms of `span` numbers each, all over the n numbers of the area; gives back where the
// twiddles of the next pass begin. Short ones go through the area with one record after the other.
template <bool anywhere, class T> ZEQ_PASS const T* middlePass(T* area, int n, int span, const T* w) {
    auto join = [&](T* p, Quarters quarter, const T* w) __attribute__((always_inline)) {
        butterfly<anywhere>(p, quarter, w, InPlace<anywhere, T>{p, quarter});
    };
    const T* end = area + 2 * n;
    int parts = 2 * span;
    Quarters quarter(parts * sizeof(T));
    if (span <= 16) {
        for (T* first = area; first < area + parts; first += runSize<T>, w += recordSize<T>)
            for (T* p = first; p < end; p += 4 * parts) join(p, quarter, w);
        return w;
    }
    const T* record = w;
    for (T* first = area; first < end; first += 4 * parts) {
        record = w;
        for (T* p = first; p < first + parts; p += runSize<T>, record += recordSize<T>) join(p, quarter, record);
    }
    return record;
}

// The last four transforms become one, in the destination's layout, times the factor if there is one.
template <bool scaled, class T> ZEQ_INLINE void putScaled(T* p, Vec<T> v, Vec<T> factor) {
    if constexpr (scaled) v *= factor;
    store(p, v);
}

ZEQ_INLINE Vec<float> lowHalves(Vec<float> a, Vec<float> b) { return _mm_unpacklo_ps(a, b); }
ZEQ_INLINE Vec<double> lowHalves(Vec<double> a, Vec<double> b) { return _mm_unpacklo_pd(a, b); }
ZEQ_INLINE Vec<float> highHalves(Vec<float> a, Vec<float> b) { return _mm_unpackhi_ps(a, b); }
ZEQ_INLINE Vec<double> highHalves(Vec<double> a, Vec<double> b) { return _mm_unpackhi_pd(a, b); }

template <class T> ZEQ_INLINE const T* complete(const T* first, T (&record)[recordSize<T>]) {
    Run<T> w = {part(first), part(first + lanes<T>)}, power = w;
    each<3>([&](auto i) __attribute__((always_inline)) {
        setPart(record + i * runSize<T>, power.re), setPart(record + i * runSize<T> + lanes<T>, power.im);
        power = {power.re * w.re - power.im * w.im, power.re * w.im + power.im * w.re};
    });
    return record;
}

// Side by side, the parts change layout before the last sums, where there are fewer values to hold.
//
// `large` is for areas that may lie anywhere, and for records that hold only the first of three twiddles.
template <bool scaled, bool large, class T, Direction d>
ZEQ_PASS void lastPass(InterleavedData<T, d> data, const T* p, const T* record, int n, T factor) {
    constexpr int im = lanes<T>, powers = large ? 1 : 3;
    auto part = [](const T* p) __attribute__((always_inline)) { return zeq::part<large>(p); };
    const Vec<T> k = splat(factor);
    Quarters quarter = data.quarters(n);
    T* to = data.dst;
    for (const T* end = p + n / 2; p < end; p += runSize<T>, record += powers * runSize<T>, to += runSize<T>) {
        alignas(16) T all[recordSize<T>];
        const T* w = record;
        if constexpr (large) w = complete(record, all);
        const T *p1 = quarter.at(1, p), *p2 = quarter.at(2, p), *p3 = quarter.at(3, p);
        const T* w2 = w + runSize<T>;
        auto low = [](Vec<T> re, Vec<T> im) { return d == forward ? lowHalves(re, im) : lowHalves(im, re); };
        auto high = [](Vec<T> re, Vec<T> im) { return d == forward ? highHalves(re, im) : highHalves(im, re); };
        auto put = [&](int i, int half, Vec<T> v) __attribute__((always_inline)) {
            putScaled<scaled>(quarter.at(i, to) + half * lanes<T>, v, k);
        };

        Run<T> a = turned<large>(p2, w), b = turned<large>(p3, w + 2 * runSize<T>);
        Run<T> s = a + b, turn = {a.im - b.im, b.re - a.re};
        Vec<T> s0 = held(low(s.re, s.im)), s1 = held(high(s.re, s.im));
        Vec<T> d0 = low(turn.re, turn.im), d1 = high(turn.re, turn.im);
        __asm__("" : "+m"(d0), "+m"(d1));

        Vec<T> c = part(p1) * part(w2) - part(p1 + im) * part(w2 + im), x = held(part(p));
        Vec<T> e = held(x + c), f = held(x - c);
        released();
        c = part(p1) * part(w2 + im) + part(p1 + im) * part(w2), x = held(part(p + im));
        Vec<T> eIm = held(x + c), fIm = held(x - c);
        Vec<T> even = low(e, eIm);
        put(0, 0, even + s0), put(2, 0, even - s0);
        even = high(e, eIm);
        put(0, 1, even + s1), put(2, 1, even - s1);
        even = low(f, fIm);
        put(1, 0, even + d0), put(3, 0, even - d0);
        even = high(f, fIm);
        put(1, 1, even + d1), put(3, 1, even - d1);
    }
}

template <bool scaled, bool, class T>
ZEQ_PASS void lastPass(SplitData<T> data, const T* p, const T* w, int n, T factor) {
    struct Out {
        T *dstRe, *dstIm;
        Quarters quarter;
        Vec<T> k;
        ZEQ_INLINE void re(int i, Vec<T> v) const { putScaled<scaled>(quarter.at(i, dstRe), v, k); }
        ZEQ_INLINE void im(int i, Vec<T> v) const { putScaled<scaled>(quarter.at(i, dstIm), v, k); }
    } out = {data.dstRe, data.dstIm, data.quarters(n), splat(factor)};
    Quarters quarter(n / 2 * sizeof(T));
    for (const T* end = p + n / 2; p < end; p += runSize<T>, w += recordSize<T>) {
        butterfly<false>(p, quarter, w, out);
        out.dstRe += lanes<T>, out.dstIm += lanes<T>;
    }
}

}  // namespace zeq
