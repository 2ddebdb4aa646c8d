// The first pass: numbers come from the source in bit-reversed order, and go to the area as transforms of 4
// or, for odd orders, of 8.
//
// The pass visits four consecutive numbers of each eighth of the source at a time. That makes four transforms
// of 8, or twice as many of 4, which lie side by side in pairs: either way it writes whole cache lines.
#pragma once

#include <algorithm>

#include "transform/fft/runs.h"

namespace zeq {

// `from` is the first of the numbers, `to` where its transform goes; those of the others go to the same place
// in another quarter of the area. Both count numbers.
struct Visit { int from = 0, to = 0; };

constexpr int reversed(int x, int bits) {
    int result = 0;
    for (; bits > 0; bits--, x >>= 1) result = 2 * result + (x & 1);
    return result;
}

// The visits come in an order that is kind to caches on both sides: up to 32 that read on in the source, then
// those whose results lie beside theirs. The bits of their number move independently, so a table of the first
// ones serves long transforms.
constexpr int mostVisits = 1 << 12;
constexpr Visit visitNumber(int i, int order) {
    int bits = order - 5, run = std::min(5, bits);
    int to = reversed(i & ((1 << run) - 1), run) << (bits - run) | i >> run;
    return {4 * reversed(to, bits), 8 * to};
}

// body(from, to) for each of them. A `large` transform has at least as many as the table can hold.
template <bool large, class Body> ZEQ_INLINE void visitAll(const Visit* visits, int n, Body body) {
    int count = n / 32, inTable = large ? mostVisits : count;
    for (int i = 0; i < count; i += inTable) {
        Visit start = large ? visitNumber(i, __builtin_ctz(n)) : Visit{};
        for (const Visit* visit = visits; visit < visits + inTable; visit++)
            body(start.from + visit->from, start.to + visit->to);
    }
}

// A transform of four numbers is one run in single precision, two in double.
template <class T> constexpr int runsEach = 4 / lanes<T>;

// ---- Sources -------------------------------------------------------------------------------------

// Each kind of data makes the transforms of the first numbers in each quarter, x0 to x3, in its own way,
// and as many of them together as suits it. With
//
//     a0 = x0 + x2,  a1 = x0 - x2,  b0 = x1 + x3,  b1 = x1 - x3
//
// one is a0 + b0, a1 - i b1, a0 - b0, a1 + i b1. The way back is the way forward with real and imaginary
// parts exchanged on the way in and on the way out, so that only the first pass and the last know the
// direction.
template <class Part, Direction direction> struct InterleavedData {
    using T = Part;
    static constexpr Direction d = direction;
    static constexpr int together = lanes<T> / 2;
    const T* src;
    T* dst;

    static ZEQ_INLINE Places quarters(int n) { return Places(n / 2 * sizeof(T)); }
    ZEQ_INLINE InterleavedData from(int number) const { return {src + 2 * number, dst}; }

    ZEQ_INLINE void fourPoints(Places quarter, Run<T> (&out)[2]) const {
        auto numbers = [&](int i) { return load(quarter.at(i, src)); };
        Vec<T> x0 = numbers(0), x1 = numbers(1), x2 = numbers(2), x3 = numbers(3);
        join(x0 + x2, x0 - x2, x1 + x3, x1 - x3, out);
        if constexpr (d == inverse)
            for (Run<T>& run : out) std::swap(run.re, run.im);
    }

private:
    using Floats = Vec<float>;
    using Doubles = Vec<double>;

    static ZEQ_INLINE void join(Floats a0, Floats a1, Floats b0, Floats b1, Run<float> (&out)[2]) {
        auto one = [](Floats a, Floats b) ALWAYS_INLINE -> Run<float> {
            b = flipSigns(b, d == forward ? Floats{0, 0, 0, -0.0f} : Floats{0, 0, -0.0f, 0});
            Floats first = a + b, last = a - b;
            return {_mm_shuffle_ps(first, last, 0x88), _mm_shuffle_ps(first, last, 0xDD)};
        };
        out[0] = one(_mm_movelh_ps(a0, a1), _mm_shuffle_ps(b0, b1, 0x14));
        out[1] = one(_mm_movehl_ps(a1, a0), _mm_shuffle_ps(b0, b1, 0xBE));
    }
    static ZEQ_INLINE void join(Doubles a0, Doubles a1, Doubles b0, Doubles b1, Run<double> (&out)[2]) {
        Run<double> a = {_mm_unpacklo_pd(a0, a1), _mm_unpackhi_pd(a0, a1)};
        Run<double> b = {_mm_shuffle_pd(b0, b1, 2), _mm_shuffle_pd(b0, b1, 1)};
        (d == forward ? b.im : b.re) = flipSigns(d == forward ? b.im : b.re, Doubles{0.0, -0.0});
        out[0] = a + b, out[1] = a - b;
    }
};

// Here the way back exchanges the arrays, so this is always forward.
template <class Part> struct SplitData {
    using T = Part;
    static constexpr Direction d = forward;
    static constexpr int together = lanes<T>;
    const T *srcRe, *srcIm;
    T *dstRe, *dstIm;

    static ZEQ_INLINE Places quarters(int n) { return Places(n / 4 * sizeof(T)); }
    ZEQ_INLINE SplitData from(int number) const { return {srcRe + number, srcIm + number, dstRe, dstIm}; }

    ZEQ_INLINE void fourPoints(Places quarter, Run<T> (&out)[4]) const {
        auto numbers = [&](int i) { return Run<T>{load(quarter.at(i, srcRe)), load(quarter.at(i, srcIm))}; };
        Run<T> x0 = numbers(0), x2 = numbers(2), a0 = x0 + x2, a1 = x0 - x2;
        Run<T> x1 = numbers(1), x3 = numbers(3), b0 = x1 + x3, b1 = turn(x1 - x3);
        Run<T> y[4] = {a0 + b0, a1 + b1, a0 - b0, a1 - b1};

        // Each lane has a transform of its own until here.
        if constexpr (sizeof(T) == 4) transpose(y);
        for (int i = 0; i < 4; i++) {
            Run<T> a = y[i % 2 * 2], b = y[i % 2 * 2 + 1];
            if constexpr (sizeof(T) == 4) out[i] = y[i];
            else if (i < 2) out[i] = {lowHalves(a.re, b.re), lowHalves(a.im, b.im)};
            else out[i] = {highHalves(a.re, b.re), highHalves(a.im, b.im)};
        }
    }
};

// ---- The pass ------------------------------------------------------------------------------------

// The eighth roots of 1 that turn the runs of the odd half.
template <class T> ZEQ_INLINE Run<T> eighthRoots(int run) {
    constexpr T h = 0.7071067811865476;
    if constexpr (sizeof(T) == 4) return {Vec<T>{1, h, 0, -h}, Vec<T>{0, -h, -1, -h}};
    else return run ? Run<T>{Vec<T>{0, -h}, Vec<T>{-1, -h}} : Run<T>{Vec<T>{1, h}, Vec<T>{0, -h}};
}

// Transforms of 4 floats fill half a cache line. Beyond the first cache that has to be written in one go, with
// its `whole` content; before, it costs more to let one half wait for the other.
template <int radix, bool anywhere, bool whole, class Data, class T = typename Data::T>
ZEQ_INLINE void visitOnce(Data first, Places from, int n, T* area, Places to) {
    constexpr int runs = Data::together * runsEach<T>;
    each<4 / Data::together>([&](auto step) ALWAYS_INLINE {
        auto place = [&](auto r) ALWAYS_INLINE {
            constexpr int number = step * Data::together + r / runsEach<T>;
            constexpr int quarter = number == 1 ? 2 : number == 2 ? 1 : number;
            return to.at(quarter, area) + r % runsEach<T> * runSize<T>;
        };
        auto put = [](T* p, Run<T> z) ALWAYS_INLINE {
            setPart<anywhere>(p, z.re), setPart<anywhere>(p + lanes<T>, z.im);
        };
        Data next = first.from(step * Data::together);
        Run<T> even[runs], odd[runs];
        next.from(n / 8).fourPoints(from, odd);
        if constexpr (radix == 8)
            for (int r = 0; r < runs; r++) {
                Run<T> w = eighthRoots<T>(r % runsEach<T>), z = odd[r];
                odd[r] = {held(z.re * w.re - z.im * w.im), held(z.im * w.re + z.re * w.im)};
            }
        if constexpr (!whole)
            each<runs>([&](auto r) ALWAYS_INLINE { put(place(r) + 8, odd[r]); });
        next.fourPoints(from, even);
        each<runs>([&](auto r) ALWAYS_INLINE {
            T* run = place(r);
            if constexpr (radix == 8) put(run, even[r] + odd[r]), put(run + 8, even[r] - odd[r]);
            else put(run, even[r]);
            if constexpr (radix == 4 && whole) put(run + 8, odd[r]);
        });
    });
}

template <int radix, bool anywhere, class Data, class T = typename Data::T>
ZEQ_INLINE void firstPass(Data data, T* area, const Visit* visits, int n) {
    Places from = Data::quarters(n), to(n / 2 * sizeof(T));
    auto pass = [&](auto whole) ALWAYS_INLINE {
        visitAll<anywhere>(visits, n, [&](int source, int place) ALWAYS_INLINE {
            visitOnce<radix, anywhere, whole>(data.from(source), from, n, area + 2 * place, to);
        });
    };
    radix == 8 || (sizeof(T) == 4 && n > 1 << 12) ? pass(std::true_type()) : pass(std::false_type());
}

// The same where the area is the source. Two visits read a square of numbers, eight a side. Their results fill
// another such square, and those of the visits there belong in the first.
template <int radix, class Data, class T = typename Data::T>
ZEQ_INLINE void firstPassInPlace(Data data, T* area, const Visit* visits, int n) {
    constexpr int side = 16;        // in parts
    Places from = Data::quarters(n), to(n / 2 * sizeof(T)), toSquare(2 * side * sizeof(T));
    auto square = [&](int at, T* results, int apart, Places quarter) ALWAYS_INLINE {
        for (int i = 0; i < 2; i++)
            visitOnce<radix, true, true>(data.from(at + 4 * i), from, n, results + i * apart, quarter);
    };
    visitAll<true>(visits, n, [&](int source, int place) ALWAYS_INLINE {
        if (source % 8 || place < source) return;
        alignas(16) T kept[8 * side];
        square(source, kept, side, toSquare);
        if (place != source) square(place, area + 2 * source, n / 4, to);
        for (int i = 0; i < 8; i++)
            for (int j = 0; j < side; j += lanes<T>)
                store(area + 2 * place + i * (n / 4) + j, part(kept + i * side + j));
    });
}

}  // namespace zeq
