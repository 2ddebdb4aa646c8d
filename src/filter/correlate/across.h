// Taps that slide over a whole signal and beyond its ends: the short way of what LongTaps does through the FFT.
#pragma once

#include <string.h>

#include <algorithm>

#include "blocks/cast.h"
#include "blocks/fold.h"
#include "blocks/slide.h"

namespace zeq {

// A filter of windows of which only a part lies within the signal. Its taps from `begin` to `end` meet an element for
// some of the outputs of a step, and the products of the others don't count.
template <Order order, TapKind kind, int registers, class T>
__attribute__((noinline)) void addPartly(Vec<T>* result, const T* taps, int tapsLen, int begin, int end, const T* src,
                                         int srcLen, ptrdiff_t at) {
    constexpr int N = lanes<T>, room = 2 * registers * N;
    alignas(16) T x[room] = {};
    alignas(16) unsigned char there[sizeof x] = {};
    const ptrdiff_t first = at + begin;
    const int from = std::clamp<ptrdiff_t>(-first, 0, room), to = std::clamp<ptrdiff_t>(srcLen - first, from, room);
    memcpy((void*)(x + from), (const void*)(src + (first + from)), (to - from) * sizeof(T));
    memset(there + from * sizeof(T), 0xFF, (to - from) * sizeof(T));

    Vec<T> sum[parts<T>][registers] = {};
    for (int t = begin, i = 0; t < end; t++, i++) {
        const T* tap = taps + (order == Order::forwards ? t : tapsLen - 1 - t);
#pragma GCC unroll 2
        for (int p = 0; p < parts<T>; p++)
#pragma GCC unroll 8
            for (int r = 0; r < registers; r++) {
                Vec<T> product = everywhere((const Part<T>*)tap + p) * load(x + i + r * N);
                sum[p][r] += (Vec<T>)((__m128i)product & (__m128i)load((const T*)there + i + r * N));
            }
    }
    addTotals<kind>(result, sum);
}

// The sum of taps[t] * src[t], in double precision.
inline double exactProduct(const float* taps, const float* src, int len) {
    double sum;
    zeqsDotProd_32f64f(taps, src, len, &sum);
    return sum;
}
inline double exactProduct(const double* taps, const double* src, int len) {
    double sum;
    zeqsDotProd_64f(taps, src, len, &sum);
    return sum;
}

// The same of complex elements: the products of like parts and those of unlike ones add up apart.
template <TapKind kind, class T> ZEQ_INLINE Zeq64fc exactProduct(const T* taps, const T* src, int len) {
    struct Sums {
        Vec<double> like, unlike;
        ZEQ_INLINE Sums operator+(const Sums& s) const { return {like + s.like, unlike + s.unlike}; }
    };
    const Sums sums = fold<1, Rest::zeros, 2>(len, Sums{}, [](const Sums& sums, auto tap, auto x) {
        const auto a = widened<double, Part<T>>(tap), b = widened<double, Part<T>>(x);
        return sums + Sums{a * b, a * swappedCopy(b)};
    }, plus, taps, src);
    const double sign = kind == TapKind::plain ? -1 : 1;
    return {sums.like[0] + sign * sums.like[1], sums.unlike[0] - sign * sums.unlike[1]};
}

// So many taps, and what they meet for a block of outputs, stay in the cache. Longer sums are made of shorter ones: as
// they grow, they lose digits of what comes.
constexpr int manyTaps = 4096;

template <TapKind kind, class T>
__attribute__((noinline)) Zeq64fc exactLongProduct(const T* taps, const T* src, int len) {
    Zeq64fc sum{};
    inParts<manyTaps>(len, [&](int count, const T* taps, const T* src) __attribute__((always_inline)) {
        const Zeq64fc part = exactProduct<kind>(taps, src, count);
        sum = {sum.re + part.re, sum.im + part.im};
    }, taps, src);
    return sum;
}

// Each output alone, summed in double precision.
template <Order order, TapKind kind, class T>
void addExactly(T* dst, int count, const T* taps, int tapsLen, const T* src, int srcLen, ptrdiff_t first) {
    for (int i = 0; i < count; i++, first++) {
        const int begin = std::clamp<ptrdiff_t>(-first, 0, tapsLen);
        const int end = std::clamp<ptrdiff_t>(srcLen - first, begin, tapsLen);
        const T* x = src + (first + begin);
        if constexpr (isComplex<T>) {
            static_assert(order == Order::forwards);
            const Zeq64fc sum = end - begin > manyTaps ? exactLongProduct<kind>(taps + begin, x, end - begin)
                                                       : exactProduct<kind>(taps + begin, x, end - begin);
            put(dst + i, T{(Part<T>)sum.re, (Part<T>)sum.im});
        } else if (order == Order::forwards && end - begin > 16) {
            put(dst + i, (T)exactProduct(taps + begin, x, end - begin));
        } else {
            double sum = 0;
            for (int t = begin; t < end; t++)
                sum += (double)get(taps + (order == Order::forwards ? t : tapsLen - 1 - t)) * get(x++);
            put(dst + i, (T)sum);
        }
    }
}

// So few outputs are summed exactly, at either end of a signal too, where taps reach beyond it. There that is also the
// faster way with up to twice as many taps.
template <class T> constexpr int fewOutputs = isComplex<T> ? 3 : 6;

template <Order order, TapKind kind, class T>
void addInParts(T* dst, int count, const T* taps, int tapsLen, const T* src, int srcLen, ptrdiff_t first);

// dst[i] = sum of taps[t] * x[first + i + t], with nothing before the signal and behind it. An infinity or a NaN
// reaches only the outputs whose taps meet it. The destination lies apart; there are no fewer elements than taps. The
// first window lies no further outside than all outputs and taps reach, so that positions fit memory as the vectors do.
template <Order order, TapKind kind = TapKind::plain, class T>
void slideAcross(T* dst, int count, const T* taps, int tapsLen, const T* src, int srcLen, ptrdiff_t first) {
    auto exactly = [=](int i, int outputs) {
        addExactly<order, kind>(dst + i, outputs, taps, tapsLen, src, srcLen, first + i);
    };
    int head = std::clamp<ptrdiff_t>(-first, 0, count);
    int tail = std::clamp<ptrdiff_t>(first + count + (tapsLen - 1 - srcLen), 0, count - head);
    if (head > fewOutputs<T> && tapsLen > 2 * fewOutputs<T>) head = 0;
    if (tail > fewOutputs<T> && tapsLen > 2 * fewOutputs<T>) tail = 0;
    if (count - head - tail <= fewOutputs<T>) return exactly(0, count);
    exactly(0, head), exactly(count - tail, tail);
    dst += head, first += head, count -= head + tail;
    if (first >= 0 && first + count + tapsLen - 1 <= srcLen && tapsLen <= manyTaps)
        return slide<order, kind>(dst, count, taps, tapsLen, src + first);
    if (tapsLen > manyTaps) return addInParts<order, kind>(dst, count, taps, tapsLen, src, srcLen, first);
    constexpr int N = lanes<T>;
    inSteps<slideRegisters<T>, N>(count, [=]<int registers, bool single>(int i) __attribute__((always_inline)) {
        constexpr int beside = single ? 0 : registers * N - 1;
        const ptrdiff_t at = first + i;
        auto bound = [=](ptrdiff_t t) { return (int)std::clamp<ptrdiff_t>(t, 0, tapsLen); };
        // Taps from `begin` to `end` meet an element for every output.
        const int begin = bound(-at), end = std::max(begin, bound(srcLen - at - beside));
        Vec<T> result[registers] = {};
        slideStep<order, registers, single, kind>(result, taps + (order == Order::forwards ? begin : tapsLen - end),
                                                  end - begin, src + (at + begin));
        if constexpr (!single) {
            const int before = bound(-at - beside), behind = bound(srcLen - at);
            if (before < begin)
                addPartly<order, kind, registers>(result, taps, tapsLen, before, begin, src, srcLen, at);
            if (end < behind) addPartly<order, kind, registers>(result, taps, tapsLen, end, behind, src, srcLen, at);
        }
#pragma GCC unroll 8
        for (int r = 0; r < registers; r++) storeGroup<single ? 1 : N>(dst + i + r * N, result[r]);
    });
}

// The sums of that many products are added up in double precision: a single that has grown over a long vector would
// lose most of each.
template <Order order, TapKind kind, class T>
void addInParts(T* dst, int count, const T* taps, int tapsLen, const T* src, int srcLen, ptrdiff_t first) {
    constexpr int most = 256;
    for (int i = 0, block = std::min(count, most); i < count; i += block) {
        i = std::min(i, count - block);
        T sums[most];
        double totals[most * parts<T>] = {};
        for (int t = 0; t < tapsLen; t += manyTaps) {
            const int len = std::min(tapsLen - t, manyTaps), from = order == Order::forwards ? t : tapsLen - t - len;
            slideAcross<order, kind>(sums, block, taps + from, len, src, srcLen, first + i + t);
            for (int k = 0; k < block * parts<T>; k++) totals[k] += ((const Part<T>*)sums)[k];
        }
        for (int k = 0; k < block * parts<T>; k++) put((Part<T>*)(dst + i) + k, (Part<T>)totals[k]);
    }
}

}  // namespace zeq
