// Resampling by a ratio of two whole numbers. A result can stand at as many places between two samples as the second
// number says: each has a filter of its own, and takes one dot product.
#include <stdlib.h>

#include <numeric>

#include "blocks/cast.h"
#include "blocks/check.h"
#include "blocks/fold.h"
#include "blocks/lanes.h"
#include "core/zeqcore.h"
#include "filter/fir/lowpass.h"

namespace {

using namespace zeq;

// The spec, at any address that holds an int. Behind it, from the next 16-byte boundary on, stands a row of taps for
// each place.
struct Resampler {
    int inRate, outRate;            // without a common divisor
    int half;                       // samples on either side of a result
    // A multiple of 16 bytes, so every row begins at a 16-byte boundary; twoProducts() reads taps
    // as whole registers in place and relies on it.
    int rowLen;                     // fills whole registers
    // 2^-14 undoes the factor of 16384 in taps of 16 bits; float taps have 1.
    float gain;                     // what results are multiplied by
    bool isAccurate;                // sums in double precision
    bool isRounded;                 // taps of 16 bits

    int tapsLen() const { return 2 * half; }                // one more where a result meets a sample
    // row(outRate) is the end of the last row, where init() puts its filter. Rows are found from
    // the spec's own address, so a copied spec works only at an address with the same remainder by
    // 16.
    template <class Tap> Tap* row(int place) const {
        return zeqcore::zeqAlignPtr((Tap*)(this + 1), 16) + (size_t)place * rowLen;
    }
};

// What a caller's numbers come to.
struct Layout {
    int inRate, outRate, tapsLen, rowLen;
    Zeq64u places;                  // of the right half of the filter that the rows are taken from
    Zeq64u bytes;                   // published

    Layout(int in, int out, int len, bool isRounded) {
        const int common = std::gcd(in, out);
        inRate = in / common, outRate = out / common;
        // Taps go up to a multiple of 4, and a row is at least 4 longer, which leaves room for the
        // additional tap of place 0. 10 taps become 12 in rows of 16; 16 taps take rows of 24 when
        // rounded and of 20 as floats.
        const Zeq64u taps = ((Zeq64u)len + 3) & ~3ull, row = isRounded ? (taps + 8) & ~7ull : taps + 4;
        tapsLen = taps, rowLen = row;
        const double ratio = (double)outRate / inRate;
        const float most = ratio < 1 ? inRate : outRate, samples = ratio < 1 ? taps * ratio : taps;
        // Up or down, this comes to about half * outRate + 1. With 16 taps, 147 to 160 gives 80 *
        // 16 + 1 = 1281, and 160 to 147 gives 80 * 14.7 + 1 = 1177.
        places = (Zeq64u)(0.5f * most * (1e-5f + samples)) + 1;
        const Zeq64u tables = ((outRate + 7ull) & ~7ull) * 2 + ((outRate + 4ull) & ~3ull) * 4;
        bytes = isRounded ? 42 + tables + 2 * row * outRate + 10 * places : 36 + tables + 4 * row * outRate + 8 * places;
    }
};
constexpr Zeq64u mostBytes = 0x7FFFFFFE;

// Results of 16 bits take taps of as many, unless accuracy is asked for.
template <class T> constexpr bool isRounded(ZeqHint hint) { return sizeof(T) == 2 && hint != ZEQ_HINT_ACCURATE; }

template <class T>
ZeqStatus getSize(int inRate, int outRate, int len, int* pSize, int* pLen, int* pHeight, ZeqHint hint) {
    ZEQ_REQUIRE(notNull(pSize, pLen, pHeight), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(inRate >= 1 && outRate >= 1 && len >= 1, ZEQ_ERR_LENGTH);
    const Layout layout(inRate, outRate, len, isRounded<T>(hint));
    ZEQ_REQUIRE(layout.bytes <= mostBytes, ZEQ_ERR_VALUE);
    *pSize = layout.bytes, *pLen = layout.tapsLen, *pHeight = layout.outRate;
    return ZEQ_OK;
}

// The rows from the filter, whose half stands behind them. A tap for each sample, so many places from the result.
template <class Tap, class Round> void fillRows(const Resampler& spec, const Loose<double>* filter, int count, Round round) {
    const int outRate = spec.outRate;
    for (int place = 0; place < outRate; place++) {
        Tap* row = spec.row<Tap>(place);
        // At place 0 the result stands on a sample, which takes the middle tap with half on either
        // side. With half = 2 and outRate = 3, the distances in row 0 are 6, 3, 0, 3, 6 and those
        // in row 1 are 4, 1, 2, 5.
        const int tapsLen = spec.tapsLen() + (place == 0), before = spec.half - (place != 0);
        for (int i = 0; i < spec.rowLen; i++) {
            // The filter is symmetric, so the distance without its sign finds the tap in the right
            // half. The product needs 64 bits for long filters with many places.
            Zeq64s distance = std::abs((Zeq64s)(i - before) * outRate - place);
            // Where count came out smaller than the farthest distance, the outermost taps repeat
            // the last value instead of reading past it.
            row[i] = i < tapsLen ? round(filter[std::min<Zeq64s>(distance, count - 1)].value) : Tap(0);
        }
    }
}

template <class T>
ZeqStatus init(int inRate, int outRate, int len, float rollf, float alpha, ResamplePolyphaseFixedSpec* pSpec, ZeqHint hint) {
    ZEQ_REQUIRE(notNull(pSpec), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(inRate >= 1 && outRate >= 1 && len >= 1, ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(isLowpass(rollf, alpha), ZEQ_ERR_VALUE);
    const bool rounded = isRounded<T>(hint);
    const Layout layout(inRate, outRate, len, rounded);
    ZEQ_REQUIRE(layout.bytes - (rounded ? 10 : 8) <= mostBytes, ZEQ_ERR_VALUE);

    Resampler& spec = *(Resampler*)pSpec;
    spec = {layout.inRate, layout.outRate, layout.tapsLen / 2, layout.rowLen, rounded ? 0x1p-14f : 1,
            hint == ZEQ_HINT_ACCURATE, rounded};
    // The last place may have been lost in the rounding of their number; there is room for it.
    const int count = std::min<Zeq64u>((Zeq64u)spec.half * spec.outRate, layout.places) + 1;
    // The filter is needed only until the rows are filled. It starts where the last row ends, so
    // fillRows() can write rows while reading it.
    auto filter = (Loose<double>*)(rounded ? (void*)spec.row<Zeq16s>(spec.outRate) : spec.row<float>(spec.outRate));
    designLowpass(filter, count, std::max(spec.inRate, spec.outRate), rollf, alpha);
    if (rounded) fillRows<Zeq16s>(spec, filter, count, [](double x) { return toNearest16s(x * 16384); });
    else fillRows<float>(spec, filter, count, [](double x) { return (float)x; });
    return ZEQ_OK;
}

// ---- Results -----------------------------------------------------------------------------------

constexpr auto add = [](auto a, auto b) { return a + b; };

// Only floats without the accurate hint are summed in single precision; other input is widened
// before it is multiplied.
template <class T> double product(const T* src, const float* row, int len, bool isAccurate) {
    if constexpr (sizeof(T) == 4)
        if (!isAccurate)
            return across(fold<4>(len, Vec<float>{}, [](auto sum, auto x, auto tap) { return sum + x * tap; }, add, src, row), add);
    return across(fold<2>(len, Vec<double>{}, [](auto sum, auto x, auto tap) {
        return sum + widened<double, T>(x) * widened<double, float>(tap);
    }, add, src, row), add);
}
// Taken for taps of 16 bits. A product is at most 2^30 in size, so 64 bits hold the sum of as many
// as an int can count.
double product(const Zeq16s* src, const Zeq16s* row, int len, bool) {
    Zeq64s sum;
    zeqsDotProd_16s64s(src, row, len, &sum);
    return sum;
}

ZEQ_INLINE void result(Zeq32f* dst, double x) { put(dst, (float)x); }
ZEQ_INLINE void result(Zeq16s* dst, double x) { put(dst, toNearest16s(x)); }

// Two results at once, each in two sums.
ZEQ_INLINE void twoProducts(const float* x, const float* a, const float* y, const float* b, int len, double scale, float* dst) {
    auto taps = [](const float* row) __attribute__((always_inline)) { return *(const Vec<float>*)row; };
    Vec<float> sum[2][2] = {};
    int k = 0;
    for (; k <= len - 8; k += 8)
#pragma GCC unroll 2
        for (int half = 0; half < 2; half++) {
            sum[0][half] += load(x + k + 4 * half) * taps(a + k + 4 * half);
            sum[1][half] += load(y + k + 4 * half) * taps(b + k + 4 * half);
        }
    // The length is a multiple of 4, so one register at most is left.
    if (k < len) sum[0][0] += load(x + k) * taps(a + k), sum[1][0] += load(y + k) * taps(b + k);
    Vec<float> both = _mm_hadd_ps(sum[0][0] + sum[0][1], sum[1][0] + sum[1][1]);
    // Two rounds of pairwise sums bring both results into the low lanes: {1, 2, 3, 4} and {5, 6,
    // 7, 8} give {3, 7, 11, 15}, then {10, 26, 10, 26}. Scaling is done in doubles, as for single
    // results.
    storeGroup<2>(dst, (Vec<float>)_mm_cvtpd_ps(_mm_cvtps_pd(_mm_hadd_ps(both, both)) * splat(scale)));
}

template <class Tap, class T>
void run(const Resampler& spec, const T* src, int place, T* dst, int count, double scale) {
    // Results are inRate places apart. Both place and rest stay below outRate, so one subtraction
    // is enough: from 147 to 160 the places run 0, 147, 134, and the second step moves src on by
    // one.
    const int whole = spec.inRate / spec.outRate, rest = spec.inRate % spec.outRate, tapsLen = spec.tapsLen();
    auto advance = [=](const T*& src, int& place) __attribute__((always_inline)) {
        src += whole, place += rest;
        if (place >= spec.outRate) place -= spec.outRate, src++;
    };
    // From here on src is where the window of a result between two samples begins. With half = 8,
    // a result at 10.25 meets samples 3 to 18 and one at 10 meets 2 to 18, so the signal must
    // extend that far around the results.
    src += 1 - spec.half;
    for (int i = 0; i < count; i++, advance(src, place)) {
        if constexpr (std::is_same_v<T, float>) {
            const T* next = src;
            int nextPlace = place;
            advance(next, nextPlace);
            // A pair needs two results still to come, neither of them on a sample, as
            // twoProducts() has no additional tap.
            if (!spec.isAccurate && i < count - 1 && place != 0 && nextPlace != 0) {
                twoProducts(src, spec.row<Tap>(place), next, spec.row<Tap>(nextPlace), tapsLen, scale, dst + i++);
                // This is the first of two steps; the loop's own advance takes the second.
                src = next, place = nextPlace;
                continue;
            }
        }
        // Where a result meets a sample, there is one more tap, before the others.
        const int meets = place == 0;
        result(dst + i, product(src - meets, spec.row<Tap>(place), tapsLen + meets, spec.isAccurate) * scale);
    }
}

template <class T>
ZeqStatus resample(const T* pSrc, int len, T* pDst, float norm, double* pTime, int* pOutlen,
                   const ResamplePolyphaseFixedSpec* pSpec) {
    ZEQ_REQUIRE(notNull(pSpec, pSrc, pDst, pOutlen, pTime), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(len, pSrc), ZEQ_ERR_LENGTH);
    const Resampler& spec = *(const Resampler*)pSpec;
    const double time = get(pTime), before = floor(time), fraction = time - before;
    // Keeps sample * outRate within 64 bits. A time that is not a number fails the comparison too.
    ZEQ_REQUIRE(fabs(time) * spec.outRate < 0x1p62, ZEQ_ERR_LENGTH);

    // All times are counted in places.
    const Zeq64s sample = before, outRate = spec.outRate, start = sample * outRate;
    // Rounding can reach outRate itself: with 160 places, a time of 3.999 gives 160, which is then
    // split into sample 4 and place 0.
    const int place = fraction * outRate + 0.5;
    // The length counts from the sample at or before the time. Results stand inRate places apart
    // below len * outRate, so the division rounds up: 100 samples from 147 to 160 give 16000 /
    // 147, thus 109 results.
    const Zeq64s left = len * outRate - place, count = left > 0 ? (left + spec.inRate - 1) / spec.inRate : 0;
    ZEQ_REQUIRE(count <= INT32_MAX, ZEQ_ERR_LENGTH);
    const double scale = (double)norm * spec.gain * std::min((double)spec.outRate / spec.inRate, 1.0);
    const T* src = pSrc + (ptrdiff_t)(sample + place / outRate);
    // Samples of 16 bits meet float taps under the accurate hint, so the spec decides. Float
    // samples always take the rows for floats, and need a spec made for them.
    auto withTaps = run<float, T>;
    if constexpr (sizeof(T) == 2)
        if (spec.isRounded) withTaps = run<Zeq16s, T>;
    withTaps(spec, src, place % outRate, pDst, count, scale);
    // The time of the next result, for the next call. It keeps the fraction as it came, not the
    // rounded place, so that this rounding does not add up. From time 0, 109 results lead to 109 *
    // 147 / 160 = 100.14375.
    if (count > 0) put(pTime, (start + count * spec.inRate) / (double)outRate + fraction);
    *pOutlen = count;
    return ZEQ_OK;
}

// ---- The rows, to be read and replaced -----------------------------------------------------------

// Calls copy(tap, element) for every tap and its element in rows that stand `step` elements apart. Where taps have
// single precision and elements 16 bits, one is 16384 of the other.
template <class T, class Copy> ZeqStatus withRows(T* rows, int step, int height, const ResamplePolyphaseFixedSpec* pSpec, Copy copy) {
    ZEQ_REQUIRE(notNull(pSpec, rows), ZEQ_ERR_NULL);
    const Resampler& spec = *(const Resampler*)pSpec;
    ZEQ_REQUIRE(step >= 1 && height >= 1 && height <= spec.outRate, ZEQ_ERR_LENGTH);
    // Rows have at least tapsLen + 4 elements, so this stays inside them. A step of tapsLen leaves
    // out the last tap of row 0; a step one larger includes it.
    const int len = std::min(spec.tapsLen() + 4, step);
    for (int place = 0; place < height; place++, rows += step)
        for (int i = 0; i < len; i++) {
            if (spec.isRounded) copy(spec.row<Zeq16s>(place)[i], rows + i);
            else copy(spec.row<float>(place)[i], rows + i);
        }
    return ZEQ_OK;
}
ZEQ_INLINE void convert(Zeq16s from, Zeq16s& to) { to = from; }
ZEQ_INLINE void convert(float from, float& to) { to = from; }
// The same factor as in init(), so a rounded tap read as a float and set again is unchanged: 4096,
// 0.25, 4096.
ZEQ_INLINE void convert(float from, Zeq16s& to) { to = toNearest16s(from * 16384.0); }
ZEQ_INLINE void convert(Zeq16s from, float& to) { to = from * 0x1p-14f; }

}  // namespace

// Get and Set accept either element type for either kind of taps, since convert() is chosen by
// both. Set changes the spec in place, so it must not run while another call filters with it.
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
        return withRows(pDst, step, height, pSpec, [](auto& tap, Zeq##T* element) {                                  \
            Zeq##T x;                                                                                                \
            convert(tap, x), put(element, x);                                                                        \
        });                                                                                                          \
    }                                                                                                                \
    ZeqStatus zeqsResamplePolyphaseSetFixedFilter_##T(const Zeq##T* pSrc, int step, int height,                      \
                                                      ResamplePolyphaseFixedSpec* pSpec) {                           \
        return withRows(pSrc, step, height, pSpec, [](auto& tap, const Zeq##T* element) { convert(get(element), tap); }); \
    }
RESAMPLE(16s)
RESAMPLE(32f)
