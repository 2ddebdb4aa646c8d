// Resampling by a ratio of two whole numbers. A result can stand at as many places between two samples as the second
// number says: each has a filter of its own, and takes one dot product.
#include <stdlib.h>

#include <numeric>

#include "blocks/cast.h"
#include "blocks/check.h"
#include "blocks/fold.h"
#include "blocks/layout.h"
#include "filter/id.h"
#include "filter/resample/lowpass.h"

namespace {

using namespace zeq;

// What stands for 1 in taps of 16 bits.
constexpr float unity = 16384;

// The spec, at any address that holds an int. Behind it, from the next 16-byte boundary on, stands a row of taps for
// each place.
struct Resampler {
    int id;                         // tells what the taps are: of 16 bits, or in single precision
    int inRate, outRate;            // without a common divisor
    int half;                       // samples on either side of a result
    int rowLen;                     // fills whole registers
    float gain;                     // what results are multiplied by
    bool isAccurate;                // sums in double precision
    bool isLoud;                    // sums of 16-bit products may leave 32 bits

    template <class Tap> static constexpr int idOf = filterId<Tap>(FilterKind::ratioResampler);
    bool isRounded() const { return id == idOf<Zeq16s>; }
    bool isValid() const { return isRounded() || id == idOf<float>; }

    int tapsLen() const { return 2 * half; }                // one more where a result meets a sample
    template <class Tap> Tap* row(int place) const {
        return atBoundary<Tap, 16>(this + 1) + (size_t)place * rowLen;
    }
};

// What a caller's numbers come to.
struct Layout {
    int inRate, outRate, tapsLen, rowLen;
    Zeq64u places;                  // of the right half of the filter that the rows are taken from
    int bytesPerPlace;
    Zeq64u bytes;                   // published, like the most that there may be
    static constexpr Zeq64u mostBytes = INT32_MAX - 1;

    Layout(int in, int out, int len, bool isRounded) {
        const int common = std::gcd(in, out);
        inRate = in / common, outRate = out / common;
        const Zeq64u taps = upTo(4, len), row = isRounded ? upTo(8, taps + 1) : taps + 4;
        tapsLen = taps, rowLen = row;
        places = (Zeq64u)roundedToNearest([inRate = inRate, outRate = outRate, taps] {
            const double ratio = (double)outRate / inRate;
            const float most = ratio < 1 ? inRate : outRate, samples = ratio < 1 ? taps * ratio : taps;
            return 0.5f * most * (1e-5f + samples);
        }) + 1;
        const Zeq64u tables = upTo(8, outRate) * 2 + upTo(4, outRate + 1ull) * 4;
        bytesPerPlace = isRounded ? 10 : 8;
        bytes = (isRounded ? 42 + 2 * row * outRate : 36 + 4 * row * outRate) + tables + bytesPerPlace * places;
    }
};

template <class T>
ZeqStatus getSize(int inRate, int outRate, int len, int* pSize, int* pLen, int* pHeight, ZeqHint hint) {
    ZEQ_REQUIRE(notNull(pSize, pLen, pHeight), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(inRate >= 1 && outRate >= 1 && len >= 1, ZEQ_ERR_LENGTH);
    const Layout layout(inRate, outRate, len, isRounded<T>(hint));
    ZEQ_REQUIRE(layout.bytes <= layout.mostBytes, ZEQ_ERR_VALUE);
    *pSize = layout.bytes, *pLen = layout.tapsLen, *pHeight = layout.outRate;
    return ZEQ_OK;
}

// The rows from the filter, whose half stands behind them. A tap for each sample, so many places from the result.
template <class Tap, class Round>
void fillRows(const Resampler& spec, const Loose<double>* filter, int count, Round round) {
    const int outRate = spec.outRate;
    for (int place = 0; place < outRate; place++) {
        Tap* row = spec.row<Tap>(place);
        const int tapsLen = spec.tapsLen() + (place == 0), before = spec.half - (place != 0);
        for (int i = 0; i < spec.rowLen; i++) {
            Zeq64s distance = std::abs((Zeq64s)(i - before) * outRate - place);
            row[i] = i < tapsLen ? round(filter[std::min<Zeq64s>(distance, count - 1)].value) : Tap(0);
        }
    }
}

// Whether a sum of products can leave its 32-bit lane: each takes every fourth pair of them.
bool isLoud(const Resampler& spec) {
    for (int place = 0; place < spec.outRate; place++) {
        const Zeq16s* row = spec.row<Zeq16s>(place);
        int lane[4] = {place == 0 ? std::abs(row[spec.tapsLen()]) : 0};
        for (int i = 0; i < spec.tapsLen(); i++) lane[i % 8 / 2] += std::abs(row[i]);
        if (*std::max_element(lane, lane + 4) > 0xFFFF) return true;
    }
    return false;
}

template <class T>
ZeqStatus init(int inRate, int outRate, int len, float rollf, float alpha,
               ResamplePolyphaseFixedSpec* pSpec, ZeqHint hint) {
    ZEQ_REQUIRE(notNull(pSpec), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(inRate >= 1 && outRate >= 1 && len >= 1, ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(isLowpass(rollf, alpha), ZEQ_ERR_VALUE);
    const bool rounded = isRounded<T>(hint);
    const Layout layout(inRate, outRate, len, rounded);
    ZEQ_REQUIRE(layout.bytes - layout.bytesPerPlace <= layout.mostBytes, ZEQ_ERR_VALUE);    // one place less will do

    Resampler& spec = *(Resampler*)pSpec;
    spec = {0, layout.inRate, layout.outRate, layout.tapsLen / 2, layout.rowLen, rounded ? 1 / unity : 1,
            hint == ZEQ_HINT_ACCURATE, false};
    // The last place may have been lost in the rounding of their number; there is room for it.
    const int count = std::min<Zeq64u>((Zeq64u)spec.half * spec.outRate, layout.places) + 1;
    auto filter = (Loose<double>*)(rounded ? (void*)spec.row<Zeq16s>(spec.outRate) : spec.row<float>(spec.outRate));
    designLowpass(filter, count, std::max(spec.inRate, spec.outRate), rollf, alpha);
    if (rounded) fillRows<Zeq16s>(spec, filter, count, [](double x) { return toNearest16s(x * unity); });
    else fillRows<float>(spec, filter, count, [](double x) { return (float)x; });
    if (rounded) spec.isLoud = isLoud(spec);
    spec.id = rounded ? spec.idOf<Zeq16s> : spec.idOf<float>;
    return ZEQ_OK;
}

// ---- Results -----------------------------------------------------------------------------------

// Ways to add up the products of a result: N of them in a step. Sums have to wait for themselves, so a few steps come
// together before they join. The order is the same in every call, so that streams may be split anywhere.
struct Singles {
    static constexpr int N = 4, together = 2;
    Vec<float> lanes{};
    static ZEQ_INLINE Vec<float> products(Vec<float> x, Vec<float> tap) { return x * tap; }
};
template <class T> struct Doubles {
    static constexpr int N = 2, together = 2;
    Vec<double> lanes{};
    static ZEQ_INLINE Vec<double> products(Vec<T> x, Vec<float> tap) {
        return widened<double, T>(x) * widened<double, float>(tap);
    }
};
struct Integers {
    static constexpr int N = 8, together = 1;
    Vec<Zeq32s> lanes{};
    static ZEQ_INLINE Vec<Zeq32s> products(Vec<Zeq16s> x, Vec<Zeq16s> tap) {
        return (Vec<Zeq32s>)_mm_madd_epi16((__m128i)x, (__m128i)tap);
    }
};

// What four of them come to.
ZEQ_INLINE Group<double, 4> totals(const Singles& a, const Singles& b, const Singles& c, const Singles& d) {
    return widen(_mm_hadd_ps(_mm_hadd_ps(a.lanes, b.lanes), _mm_hadd_ps(c.lanes, d.lanes)));
}
template <class T>
ZEQ_INLINE Group<double, 4> totals(const Doubles<T>& a, const Doubles<T>& b, const Doubles<T>& c, const Doubles<T>& d) {
    return {_mm_hadd_pd(a.lanes, b.lanes), _mm_hadd_pd(c.lanes, d.lanes)};
}
ZEQ_INLINE Group<double, 4> totals(const Integers& a, const Integers& b, const Integers& c, const Integers& d) {
    auto halves = [](const Integers& sum) __attribute__((always_inline)) {
        const auto both = toDoubles(sum.lanes);
        return both.part[0] + both.part[1];
    };
    return {_mm_hadd_pd(halves(a), halves(b)), _mm_hadd_pd(halves(c), halves(d))};
}

// Where the samples and the taps of a result begin.
template <class T, class Tap> struct Meeting { const T* src; const Tap* taps; };

// A few results at once. All share the taps of the first, or each has its own.
template <class Sum, bool shared, class T, class Tap, int count>
ZEQ_INLINE void results(Meeting<T, Tap> (&meeting)[count], int len, bool hasOneMore, T* dst, int apart, double scale) {
    constexpr int N = Sum::N, together = Sum::together, size = sizeof(T);
#pragma GCC unroll 4
    for (int k = 0; k < count; k++) {
        meeting[k].src += len;
        if (k == 0 || !shared) meeting[k].taps += len;
        __asm__("" : "+r"(meeting[k].src), "+r"(meeting[shared ? 0 : k].taps));
    }
    // Places before the end, counted in bytes: an index that needs no scaling is faster.
    Sum sum[count];
    auto add = [&]<int N, int together>(ptrdiff_t at) __attribute__((always_inline)) {
        auto from = [=]<class E>(const E* end, int step) __attribute__((always_inline)) {
            return (const E*)((const char*)end + at * (int)(sizeof(E) / sizeof(T))) + step * N;
        };
        Vec<Tap> tap[together];
#pragma GCC unroll 4
        for (int k = 0; k < count; k++) {
            decltype(sum[k].lanes) products;
#pragma GCC unroll 2
            for (int step = 0; step < together; step++) {
                if (k == 0 || !shared) {
                    if constexpr (N * sizeof(Tap) == 16) tap[step] = *(const Vec<Tap>*)from(meeting[k].taps, step);
                    else tap[step] = loadGroup<N>(from(meeting[k].taps, step));
                }
                auto next = Sum::products(loadGroup<N>(from(meeting[k].src, step)), tap[step]);
                products = step == 0 ? next : products + next;
            }
            sum[k].lanes += products;
        }
    };
    ptrdiff_t at = -len * size;
#pragma GCC unroll 2
    for (; at <= -together * N * size; at += together * N * size) add.template operator()<N, together>(at);
    if constexpr (together * N > 4)
        if (at < 0) add.template operator()<4, 1>(at);
    if (hasOneMore) add.template operator()<1, 1>(0);
    store<count>(dst, apart, totals(sum[0], sum[1 % count], sum[2 % count], sum[3 % count]), scale);
}

// Results one period of the ratio apart stand at the same place between two samples, and share its taps.
template <class Sum, class Tap, class T> __attribute__((noinline))
void periods(Meeting<T, Tap> first, int len, bool hasOneMore, int inRate, T* dst, int outRate, int count,
             double scale) {
    auto step = [=]<int atOnce>(int i) __attribute__((always_inline)) {
        Meeting<T, Tap> meeting[atOnce];
#pragma GCC unroll 4
        for (int k = 0; k < atOnce; k++) meeting[k] = {first.src + (i + k) * inRate, first.taps};
        results<Sum, true>(meeting, len, hasOneMore, dst + i * outRate, outRate, scale);
    };
    int i = 0;
    for (; i <= count - 4; i += 4) step.template operator()<4>(i);
    switch (count - i) {
    case 1: return step.template operator()<1>(i);
    case 2: return step.template operator()<2>(i);
    case 3: return step.template operator()<3>(i);
    }
}

// From result to result: at which place between two samples it stands, and what meets there.
template <class T, class Tap> struct Walk {
    int whole, rest, outRate, rowLen;
    const Tap* rows;
    const T* window;
    int place;

    Walk(const Resampler& spec, const T* sample, int place)
        : whole(spec.inRate / spec.outRate), rest(spec.inRate % spec.outRate), outRate(spec.outRate),
          rowLen(spec.rowLen), rows(spec.row<Tap>(0)), window(sample + 1 - spec.half), place(place) {}

    // On a sample, there is one more tap, before the others.
    ZEQ_INLINE bool hasOneMore() const { return place == 0; }
    ZEQ_INLINE Meeting<T, Tap> meeting() const { return {window - hasOneMore(), rows + (ptrdiff_t)place * rowLen}; }
    ZEQ_INLINE void advance() {
        window += whole, place += rest;
        if (place >= outRate) place -= outRate, window++;
    }
};

// Results of which few share their taps, two at once.
template <class Sum, class Tap, class T> __attribute__((noinline))
void neighbours(const Resampler& spec, const T* src, int place, T* dst, int count, double scale) {
    const int len = spec.tapsLen();
    Walk<T, Tap> walk(spec, src, place);
    for (int i = 0; i < count; i++) {
        Walk<T, Tap> next = walk;
        next.advance();
        if (walk.place == 0 || next.place == 0 || i == count - 1) {
            Meeting<T, Tap> one[] = {walk.meeting()};
            results<Sum, true>(one, len, walk.hasOneMore(), dst + i, 1, scale);
        } else {
            Meeting<T, Tap> two[] = {walk.meeting(), next.meeting()};
            results<Sum, false>(two, len, false, dst + i++, 1, scale);
            next.advance();
        }
        walk = next;
    }
}

template <class Sum, class Tap, class T>
void run(const Resampler& spec, const T* src, int place, T* dst, int count, double scale) {
    const int inRate = spec.inRate, outRate = spec.outRate, len = spec.tapsLen();
    const int atOnce = std::max(32768 / (int)sizeof(T) / std::max(inRate, outRate) & ~3, 4);    // stay in the cache
    for (int i = 0; i < count; i += atOnce * outRate) {
        const int here = std::min(count - i, atOnce * outRate), each = here / outRate, longer = here % outRate;
        const T* from = src + (ptrdiff_t)(i / outRate) * inRate;
        if (each < 2) {
            neighbours<Sum, Tap>(spec, from, place, dst + i, here, scale);
            continue;
        }
        Walk<T, Tap> walk(spec, from, place);
        for (int k = 0; k < outRate; k++, walk.advance())
            periods<Sum>(walk.meeting(), len, walk.hasOneMore(), inRate, dst + i + k, outRate, each + (k < longer),
                         scale);
    }
}

// The same for products of 16 bits that need wider sums.
void runLoud(const Resampler& spec, const Zeq16s* src, int place, Zeq16s* dst, int count, double scale) {
    Walk<Zeq16s, Zeq16s> walk(spec, src, place);
    for (int i = 0; i < count; i++, walk.advance()) {
        const auto [samples, taps] = walk.meeting();
        Zeq64s sum;
        zeqsDotProd_16s64s(samples, taps, spec.tapsLen() + walk.hasOneMore(), &sum);
        put(dst + i, toNearest16s(sum * scale));
    }
}

template <class T>
ZeqStatus resample(const T* pSrc, int len, T* pDst, float norm, double* pTime, int* pOutlen,
                   const ResamplePolyphaseFixedSpec* pSpec) {
    ZEQ_REQUIRE(notNull(pSpec, pSrc, pDst, pOutlen, pTime), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(len, pSrc), ZEQ_ERR_LENGTH);
    const Resampler& spec = *(const Resampler*)pSpec;
    ZEQ_REQUIRE(spec.isValid() && (sizeof(T) == 2 || !spec.isRounded()), ZEQ_ERR_SPEC);
    const double time = get(pTime), before = floor(time), end = len + trunc(time);
    ZEQ_REQUIRE(isInMemory(pSrc, time - spec.half, end + spec.half), ZEQ_ERR_LENGTH);

    // All times are counted in places.
    const Zeq64s outRate = spec.outRate;
    const int place = (time - before) * outRate + 0.5;
    const Zeq64s start = (Zeq64s)before * outRate + place, left = (Zeq64s)end * outRate - start;
    const Zeq64s count = left > 0 ? (left + spec.inRate - 1) / spec.inRate : 0;
    ZEQ_REQUIRE(count <= INT32_MAX && isInMemory(pDst, 0, count), ZEQ_ERR_LENGTH);

    const double scale = (double)norm * spec.gain * std::min((double)spec.outRate / spec.inRate, 1.0);
    using Run = void(const Resampler&, const T*, int, T*, int, double);
    Run* withTaps = run<Doubles<T>, float>;
    if constexpr (sizeof(T) == 4) {
        if (!spec.isAccurate) withTaps = run<Singles, float>;
    } else if (spec.isRounded()) {
        withTaps = run<Integers, Zeq16s>;
        if (spec.isLoud) withTaps = runLoud;
    }
    withTaps(spec, pSrc + (ptrdiff_t)(Zeq64s)before + place / outRate, place % outRate, pDst, count, scale);

    // The time's own distance from its place stays. What rounding left of none would add up from call to call.
    const double distance = time - before - place / (double)outRate, noise = 1e-10 + fabs(time) * 0x1p-52;
    if (count > 0)
        put(pTime, (start + count * spec.inRate) / (double)outRate + (fabs(distance) > noise ? distance : 0));
    *pOutlen = count;
    return ZEQ_OK;
}

// ---- The rows, to be read and replaced -----------------------------------------------------------

// Calls copy(tap, element) for every tap and its element in rows that stand `step` elements apart.
template <class T, class Copy>
ZeqStatus withRows(T* rows, int step, int height, const ResamplePolyphaseFixedSpec* pSpec, Copy copy) {
    ZEQ_REQUIRE(notNull(pSpec, rows), ZEQ_ERR_NULL);
    const Resampler& spec = *(const Resampler*)pSpec;
    ZEQ_REQUIRE(step >= 1 && height >= 1, ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(spec.isValid(), ZEQ_ERR_SPEC);
    ZEQ_REQUIRE(height <= spec.outRate, ZEQ_ERR_LENGTH);
    const int len = std::min(spec.tapsLen() + 4, step);
    ZEQ_REQUIRE(fitsMemory<T>((Zeq64u)(height - 1) * step + len), ZEQ_ERR_LENGTH);
    for (int place = 0; place < height; place++, rows += step)
        for (int i = 0; i < len; i++) {
            if (spec.isRounded()) copy(spec.row<Zeq16s>(place)[i], rows + i);
            else copy(spec.row<float>(place)[i], rows + i);
        }
    return ZEQ_OK;
}
ZEQ_INLINE void convert(Zeq16s from, Zeq16s& to) { to = from; }
ZEQ_INLINE void convert(float from, float& to) { to = from; }
ZEQ_INLINE void convert(float from, Zeq16s& to) { to = toNearest16s(from * unity); }
ZEQ_INLINE void convert(Zeq16s from, float& to) { to = from / unity; }

template <class T> ZeqStatus getRows(T* rows, int step, int height, const ResamplePolyphaseFixedSpec* pSpec) {
    return withRows(rows, step, height, pSpec, [](auto& tap, T* element) {
        T x;
        convert(tap, x), put(element, x);
    });
}
template <class T> ZeqStatus setRows(const T* rows, int step, int height, ResamplePolyphaseFixedSpec* pSpec) {
    ZeqStatus status = withRows(rows, step, height, pSpec, [](auto& tap, const T* element) {
        convert(get(element), tap);
    });
    if (status != ZEQ_OK) return status;
    Resampler& spec = *(Resampler*)pSpec;
    if (spec.isRounded()) spec.isLoud = isLoud(spec);
    return ZEQ_OK;
}

}  // namespace

#define RESAMPLE(T)                                                                                                  \
    ZeqStatus zeqsResamplePolyphaseFixedGetSize_##T(int inRate, int outRate, int len, int* pSize, int* pLen,         \
                                                    int* pHeight, ZeqHint hint) {                                    \
        return getSize<Zeq##T>(inRate, outRate, len, pSize, pLen, pHeight, hint);                                    \
    }                                                                                                                \
    ZeqStatus zeqsResamplePolyphaseFixedInit_##T(int inRate, int outRate, int len, Zeq32f rollf, Zeq32f alpha,       \
                                                 ResamplePolyphaseFixedSpec* pSpec, ZeqHint hint) {                  \
        return init<Zeq##T>(inRate, outRate, len, rollf, alpha, pSpec, hint);                                        \
    }                                                                                                                \
    ZeqStatus zeqsResamplePolyphaseFixed_##T(const Zeq##T* pSrc, int len, Zeq##T* pDst, Zeq32f norm, Zeq64f* pTime,  \
                                             int* pOutlen, const ResamplePolyphaseFixedSpec* pSpec) {                \
        return resample(pSrc, len, pDst, norm, pTime, pOutlen, pSpec);                                               \
    }                                                                                                                \
    ZeqStatus zeqsResamplePolyphaseGetFixedFilter_##T(Zeq##T* pDst, int step, int height,                            \
                                                      const ResamplePolyphaseFixedSpec* pSpec) {                     \
        return getRows(pDst, step, height, pSpec);                                                                   \
    }                                                                                                                \
    ZeqStatus zeqsResamplePolyphaseSetFixedFilter_##T(const Zeq##T* pSrc, int step, int height,                      \
                                                      ResamplePolyphaseFixedSpec* pSpec) {                           \
        return setRows(pSrc, step, height, pSpec);                                                                   \
    }
RESAMPLE(16s)
RESAMPLE(32f)
