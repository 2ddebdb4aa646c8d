// Resampling by any factor: the filter is known at many places between two samples, and is interpolated at those
// where samples stand, seen from the time of a result.
#include <algorithm>

#include "blocks/cast.h"
#include "blocks/check.h"
#include "blocks/lanes.h"
#include "blocks/layout.h"
#include "filter/id.h"
#include "filter/resample/lowpass.h"

namespace {

using namespace zeq;

// The spec, at any address that holds an int. Behind it stands the right half of the filter, from its middle on, and
// its last value once more.
struct Resampler {
    int id;                         // one for all: the taps have single precision, rounded as they may be
    int step;                       // places for each sample
    int len;                        // of the half
    float gain;                     // what results are multiplied by

    static constexpr int validId = filterId<float>(FilterKind::resampler);

    const float* half() const { return (const float*)(this + 1); }
};

// Filters of `window` samples. From 2^40 on, all are too long.
Zeq64s lengthOf(float window, int step) {
    const float places = roundedToNearest([=] { return window * 0.5f * (float)step; });
    return (Zeq64s)std::min(places, 0x1p40f) + 1;
}

template <class T> ZeqStatus getSize(float window, int step, int* pSize, ZeqHint hint) {
    ZEQ_REQUIRE(notNull(pSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(step >= 1, ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(2.0 / step <= window, ZEQ_ERR_VALUE);
    const Zeq64s len = lengthOf(window, step);
    const Zeq64s size = up64(8 * (len + 1)) + up64((isRounded<T>(hint) ? 2 : 4) * (len + 1)) + 64;
    ZEQ_REQUIRE(size <= INT32_MAX, ZEQ_ERR_VALUE);
    *pSize = size;
    return ZEQ_OK;
}

template <class T>
ZeqStatus init(float window, int step, float rollf, float alpha, ResamplePolyphaseSpec* pSpec, ZeqHint hint) {
    ZEQ_REQUIRE(notNull(pSpec), ZEQ_ERR_NULL);
    int size;
    if (ZeqStatus status = getSize<T>(window, step, &size, hint)) return status;
    ZEQ_REQUIRE(isLowpass(rollf, alpha), ZEQ_ERR_VALUE);

    // The exact filter is written first. Its single-precision values need half the room, and take its place one
    // by one.
    Resampler& spec = *(Resampler*)pSpec;
    const int len = lengthOf(window, step);
    spec = {0, step, len, 1};
    auto exact = (Loose<double>*)(&spec + 1);
    auto half = (float*)(&spec + 1);
    designLowpass(exact, len, step, rollf, alpha);
    if (isRounded<T>(hint)) {
        double most = 0;
        for (int i = 0; i < len; i++) most = std::max(most, fabs(exact[i].value));
        spec.gain = most / 16383;
        for (int i = 0; i < len; i++) half[i] = toNearest16s(exact[i].value * (16383 / most));
    } else {
        for (int i = 0; i < len; i++) half[i] = exact[i].value;
    }
    half[len] = half[len - 1];
    spec.id = spec.validId;
    return ZEQ_OK;
}

// Two samples from p on, the nearer one first.
template <int way, class T> ZEQ_INLINE Vec<double> twoSamples(const T* p) {
    if (way > 0) return widened<double, T>(loadGroup<2>(p));
    const Vec<double> x = widened<double, T>(loadGroup<2>(p - 1));
    return _mm_shuffle_pd(x, x, 1);
}

// What lies less than this before a place counts as there.
constexpr double tolerance = 1e-5;

// The samples on one side, from p on, times the filter at x, x + distance, and so on.
template <int way, class T> __attribute__((noinline))
double side(const Resampler& spec, const T* p, double x, double distance) {
    const double end = spec.len - tolerance;
    const float* half = spec.half();
    Vec<double> sum{}, at = {x, x + distance};
    for (; at[1] < end; at += 2 * distance, p += 2 * way) {
        // Two pairs of neighbours become their first and their second values.
        const __m128i place = _mm_cvttpd_epi32(at);
        const __m128 first = (__m128)loadGroup<2>(half + _mm_cvtsi128_si32(place));
        const __m128 both = _mm_loadh_pi(first, (const __m64*)(half + _mm_extract_epi32(place, 1)));
        const Vec<double> from = _mm_cvtps_pd(_mm_shuffle_ps(both, both, 0x08));
        const Vec<double> to = _mm_cvtps_pd(_mm_shuffle_ps(both, both, 0x0D));
        sum += (from + (to - from) * (at - (Vec<double>)_mm_cvtepi32_pd(place))) * twoSamples<way>(p);
    }
    if (at[0] < end) {
        const int i = at[0];
        sum[0] += (half[i] + ((double)half[i + 1] - half[i]) * (at[0] - i)) * get(p);
    }
    return sum[0] + sum[1];
}

// The same where the distance is a whole number of places: all samples stand equally far between two of them.
template <int way, class T> double sideOfPlaces(const Resampler& spec, const T* p, double x) {
    int i = x + tolerance;
    const Vec<double> between = {i + 1 - x, x - i};
    auto at = [&](int i) { return between * widened<double, float>(loadGroup<2>(spec.half() + i)); };
    Vec<double> sum{};
    for (; i < spec.len - spec.step; i += 2 * spec.step, p += 2 * way)
        sum += (Vec<double>)_mm_hadd_pd(at(i), at(i + spec.step)) * Vec<double>{(double)get(p), (double)get(p + way)};
    if (i < spec.len) sum += (Vec<double>)_mm_hadd_pd(at(i), Vec<double>{}) * Vec<double>{(double)get(p)};
    return sum[0] + sum[1];
}

template <class T>
ZeqStatus resample(const T* pSrc, int len, T* pDst, double factor, float norm, double* pTime, int* pOutlen,
                   const ResamplePolyphaseSpec* pSpec) {
    ZEQ_REQUIRE(notNull(pSpec, pTime, pSrc, pDst, pOutlen), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(factor > 0 && isLength(len, pSrc), ZEQ_ERR_LENGTH);
    const Resampler& spec = *(const Resampler*)pSpec;
    ZEQ_REQUIRE(spec.id == spec.validId, ZEQ_ERR_SPEC);
    const double first = get(pTime);
    const double end = len + trunc(first), advance = 1 / factor, reach = spec.len / (spec.step * std::min(factor, 1.0));
    ZEQ_REQUIRE(isInMemory(pSrc, first - reach, end + reach), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(first + advance > first && end + advance > end, ZEQ_ERR_LENGTH);
    const double count = (end - first) * factor;
    ZEQ_REQUIRE(count <= INT32_MAX && isInMemory(pDst, 0, count), ZEQ_ERR_LENGTH);

    const bool down = factor < 1;
    const double scale = down ? spec.gain * factor * norm : spec.gain * norm, distance = spec.step * factor;
    // A sum of steps tells how many results there are, as callers count them. Where each stands is a matter of its own:
    // whole samples are counted apart, so that no rounding of long times adds up.
    const Zeq64s whole = advance;
    Zeq64s sample = floor(first);
    double fraction = first - sample;
    int written = 0;
    for (double time = first; time < end; time += advance, written++) {
        const T* p = pSrc + (ptrdiff_t)sample;
        double sum = down ? side<-1>(spec, p, distance * fraction, distance) +
                            side<1>(spec, p + 1, distance * (1 - fraction), distance)
                          : sideOfPlaces<-1>(spec, p, spec.step * fraction) +
                            sideOfPlaces<1>(spec, p + 1, spec.step * (1 - fraction));
        putSample(pDst + written, sum * scale);
        sample += whole, fraction += advance - whole;
        if (fraction >= 1) sample++, fraction--;
    }
    put(pTime, sample + fraction);
    *pOutlen = written;
    return ZEQ_OK;
}

}  // namespace

#define RESAMPLE(T)                                                                                              \
    ZeqStatus zeqsResamplePolyphaseGetSize_##T(Zeq32f window, int nStep, int* pSize, ZeqHint hint) {             \
        return getSize<Zeq##T>(window, nStep, pSize, hint);                                                      \
    }                                                                                                            \
    ZeqStatus zeqsResamplePolyphaseInit_##T(Zeq32f window, int nStep, Zeq32f rollf, Zeq32f alpha,                \
                                            ResamplePolyphaseSpec* pSpec, ZeqHint hint) {                        \
        return init<Zeq##T>(window, nStep, rollf, alpha, pSpec, hint);                                           \
    }                                                                                                            \
    ZeqStatus zeqsResamplePolyphase_##T(const Zeq##T* pSrc, int len, Zeq##T* pDst, Zeq64f factor, Zeq32f norm,   \
                                        Zeq64f* pTime, int* pOutlen, const ResamplePolyphaseSpec* pSpec) {       \
        return resample(pSrc, len, pDst, factor, norm, pTime, pOutlen, pSpec);                                   \
    }
RESAMPLE(16s)
RESAMPLE(32f)
