// The smallest and the largest element in one pass, and their places.
#include "stats/extrema.h"

namespace {

using namespace zeq;

template <class T> struct Ends {
    Vec<T> least, most;
    ZEQ_INLINE Ends with(const Ends& x) const { return {smaller(least, x.least), larger(most, x.most)}; }
    ZEQ_INLINE Ends with(Vec<T> x) const { return with(Ends{x, x}); }
};

template <class T> ZEQ_INLINE Ends<T> endLanes(const T* src, int len) {
    Vec<T> first = everywhere(src);
    return fold<lanes<T>, Rest::repeated, 2>(len, Ends<T>{first, first}, [](Ends<T> ends, Vec<T> x) {
        return ends.with(x);
    }, [](Ends<T> ends, Ends<T> others) { return ends.with(others); }, src);
}

ZEQ_INLINE Vec<Zeq32s> unordered(Vec<Zeq32f> a, Vec<Zeq32f> b) { return (Vec<Zeq32s>)_mm_cmpunord_ps(a, b); }
ZEQ_INLINE Vec<Zeq32s> unordered(Vec<Zeq64f> a, Vec<Zeq64f> b) { return (Vec<Zeq32s>)_mm_cmpunord_pd(a, b); }

// Among floats the order shows where there are NaNs, or zeros of either sign. It is fixed: the elements pass
// a single register, and those that don't fill two pass its first lane. Without NaNs two may meet before they
// get there, so that fewer steps wait for one another.
template <class T> requires std::is_floating_point_v<T> ZEQ_INLINE Ends<T> endLanes(const T* src, int len) {
    constexpr int N = 2 * lanes<T>;
    Vec<T> x = everywhere(src);
    int whole = len / N * N;
    auto pass = [&](auto step) __attribute__((always_inline)) {
        return fold<N, Rest::zeros, 1>(whole, Ends<T>{x, x}, step, nullptr, src);
    };
    Vec<Zeq32s> nans{};
    Ends<T> ends = pass([&](Ends<T> ends, Group<T, N> x) __attribute__((always_inline)) {
        nans |= unordered(x.part[0], x.part[1]);
        return ends.with(Ends<T>{x.part[0], x.part[0]}.with(x.part[1]));
    });
    if (any(nans)) ends = pass([](Ends<T> ends, Group<T, N> x) { return ends.with(x.part[0]).with(x.part[1]); });
    Ends<T> last = ends;
    for (int i = whole; i < len; i++) last = last.with(everywhere(src + i));
    ends.least[0] = last.least[0], ends.most[0] = last.most[0];
    return ends;
}

template <class T> ZeqStatus minMax(const T* src, int len, T* min, T* max) {
    ZEQ_REQUIRE_VECTORS(len, src, single(min), single(max));
    Ends<T> ends = endLanes(src, len);
    put(min, across(ends.least, [](auto a, auto b) { return smaller(b, a); }));
    put(max, across(ends.most, [](auto a, auto b) { return larger(b, a); }));
    return ZEQ_OK;
}

// `minMax` is the export without places.
template <auto minMax, class T>
ZeqStatus minMaxIndx(const T* src, int len, T* min, int* minIndx, T* max, int* maxIndx) {
    ZEQ_REQUIRE(notNull(minIndx, maxIndx), ZEQ_ERR_NULL);
    ZeqStatus status = minMax(src, len, min, max);
    if (status != ZEQ_OK) return status;
    put(minIndx, placeOf(get(min), src, len));
    put(maxIndx, placeOf(get(max), src, len));
    return ZEQ_OK;
}

}  // namespace

#define MIN_MAX(T)                                                                                       \
    ZeqStatus zeqsMinMax_##T(const Zeq##T* pSrc, int len, Zeq##T* pMin, Zeq##T* pMax) {                  \
        return minMax(pSrc, len, pMin, pMax);                                                            \
    }                                                                                                    \
    ZeqStatus zeqsMinMaxIndx_##T(const Zeq##T* pSrc, int len, Zeq##T* pMin, int* pMinIndx, Zeq##T* pMax, \
                                 int* pMaxIndx) {                                                        \
        return minMaxIndx<zeqsMinMax_##T>(pSrc, len, pMin, pMinIndx, pMax, pMaxIndx);                    \
    }

MIN_MAX(8u) MIN_MAX(16u) MIN_MAX(16s) MIN_MAX(32u) MIN_MAX(32s) MIN_MAX(32f) MIN_MAX(64f)
