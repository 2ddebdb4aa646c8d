// The largest or the smallest element or magnitude, and its place.
#include "stats/extrema.h"

namespace {

using namespace zeq;

// The extreme of `first` and the vector. Of equal values the earlier one stays in its lane, and a NaN if it
// is the first.
template <auto op, auto of, class T> ZEQ_INLINE T extreme(const T* src, int len, T first) {
    auto keep = [](auto most, auto x) __attribute__((always_inline)) { return op(x, most); };
    return across(fold<lanes<T>, Rest::repeated>(len, splat(first), [=](auto most, auto x) {
        return keep(most, of(x));
    }, keep, src), keep);
}

// Where the place matters, it is sought in one part of the vector alone, the first that holds the extreme.
// Among zeros it tells the sign: that of the first.
template <auto op, auto of = Element, class T>
ZEQ_INLINE ZeqStatus find(const T* src, int len, T* result, int* pIndx = nullptr) {
    ZEQ_REQUIRE_VECTORS(len, src, single(result));
    auto most = +of(everywhere(src))[0];        // at least an int: registers wait long for less from memory
    int place = 0, begin = 0;
    inParts<32768 / sizeof(T)>(len, [&](int count, const T* part) {
        T x = extreme<op, of>(part, count, (T)most);
        if (x < most || x > most) most = x, place = begin;
        begin += count;
    }, src);
    if (pIndx || (std::is_floating_point_v<T> && most == 0)) {
        place += placeOf<of>((T)most, src + place, len - place);
        most = of(everywhere(src + place))[0];
        if (pIndx) put(pIndx, place);
    }
    put(result, (T)most);
    return ZEQ_OK;
}

// Two singles alone: the second, unless the first lies beyond it.
template <auto op> ZeqStatus findOfSingles(const Zeq32f* src, int len, Zeq32f* result) {
    if (len != 2 || !notNull(src, result)) return find<op>(src, len, result);
    storeGroup<1>(result, op(everywhere(src), everywhere(src + 1)));
    return ZEQ_OK;
}

}  // namespace

// Exports with and without the place. Without a pointer for it, the first do the same as the others.
#define EXTREME(name, T, ...)                                               \
    ZeqStatus zeqs##name##_##T(const Zeq##T* pSrc, int len, Zeq##T* pDst) { \
        return __VA_ARGS__(pSrc, len, pDst);                                \
    }
#define EXTREME_INDX(name, T, ...)                                                          \
    ZeqStatus zeqs##name##Indx_##T(const Zeq##T* pSrc, int len, Zeq##T* pDst, int* pIndx) { \
        if (!pIndx) return zeqs##name##_##T(pSrc, len, pDst);                               \
        return __VA_ARGS__(pSrc, len, pDst, pIndx);                                         \
    }
#define EXTREMA(T, form)                     \
    EXTREME(Max, T, find##form<Max>)         \
    EXTREME(Min, T, find##form<Min>)         \
    EXTREME(MaxAbs, T, find<Max, Magnitude>) \
    EXTREME(MinAbs, T, find<Min, Magnitude>) \
    EXTREME_INDX(Max, T, find<Max>)          \
    EXTREME_INDX(Min, T, find<Min>)

EXTREMA(16s, ) EXTREMA(32s, ) EXTREMA(32f, OfSingles) EXTREMA(64f, )
EXTREME_INDX(MaxAbs, 16s, find<Max, Magnitude>) EXTREME_INDX(MinAbs, 16s, find<Min, Magnitude>)
EXTREME_INDX(MaxAbs, 32s, find<Max, Magnitude>) EXTREME_INDX(MinAbs, 32s, find<Min, Magnitude>)
