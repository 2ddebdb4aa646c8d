// The Haar transform: the mean of every two samples and half of their difference, and the way back.
//
// The two samples of a pair lie side by side like the parts of a complex number, and are loaded as such.
#include <limits.h>

#include "blocks/lanes.h"
#include "blocks/parts.h"
#include "blocks/scale.h"

namespace {

using namespace zeq;

template <class T> struct PairOf;
template <> struct PairOf<Zeq16s> { using type = Zeq16sc; };
template <> struct PairOf<Zeq32f> { using type = Zeq32fc; };
template <> struct PairOf<Zeq64f> { using type = Zeq64fc; };

// `bands` makes a register of each band from one of first and one of second samples. A last sample without a partner
// goes through `alone`.
template <class V> struct Bands { V low, high; };
template <class T, class Rule, class Alone>
ZEQ_INLINE ZeqStatus forward(const T* src, int len, T* dstLow, T* dstHigh, Rule bands, Alone alone) {
    ZEQ_REQUIRE_VECTORS(len, src, dstLow, dstHigh);
    constexpr int N = lanes<T>;
    auto pair = (const typename PairOf<T>::type*)src;
    const int pairs = len / 2;
    int i = 0;
    for (; i <= pairs - N; i += N) {
        auto [first, second] = split(loadGroup<N>(pair + i));
        Bands<Vec<T>> made = bands(first, second);
        store(dstLow + i, made.low);
        store(dstHigh + i, made.high);
    }
    if (i < pairs) {
        auto [first, second] = split(loadFirst<N>(pair + i, pairs - i));
        Bands<Vec<T>> made = bands(first, second);
        storeFirst<N>(dstLow + i, made.low, pairs - i);
        storeFirst<N>(dstHigh + i, made.high, pairs - i);
    }
    if (len % 2) storeGroup<1>(dstLow + pairs, (Vec<T>)alone(splat(get(src + len - 1))));
    return ZEQ_OK;
}

template <class T, class First, class Second, class Alone>
ZEQ_INLINE ZeqStatus inverse(const T* srcLow, const T* srcHigh, T* dst, int len, First first, Second second,
                             Alone alone) {
    ZEQ_REQUIRE_VECTORS(len, srcLow, srcHigh, dst);
    auto pair = (typename PairOf<T>::type*)dst;
    const int pairs = len / 2;
    if (pairs > 0) mapBy<lanes<T>>(pair, pairs, [=](auto low, auto high) {
        return join((Vec<T>)first(low, high), (Vec<T>)second(low, high));
    }, srcLow, srcHigh);
    if (len % 2) storeGroup<1>(dst + len - 1, (Vec<T>)alone(splat(get(srcLow + pairs))));
    return ZEQ_OK;
}

constexpr auto same = [](auto x) { return x; };

// The difference of two large samples may have no value, where that of their halves has one. Those of the smallest
// samples are not exact.
template <class T> ZeqStatus forwardFloats(const T* src, int len, T* low, T* high) {
    return forward(src, len, low, high, [](Vec<T> first, Vec<T> second) __attribute__((always_inline)) {
        Vec<T> half = (second - first) * T(0.5);
        auto none = absolute(half) > highest<T>;
        if (__builtin_expect(any(none), false)) half = pick(none, second * T(0.5) - first * T(0.5), half);
        return Bands<Vec<T>>{first + half, half};
    }, same);
}
template <class T> ZeqStatus inverseFloats(const T* low, const T* high, T* dst, int len) {
    return inverse(low, high, dst, len, [](auto low, auto high) { return low - high; },
                   [](auto low, auto high) { return low + high; }, same);
}

}  // namespace

// Integers are exact until they are scaled: forwards, one more power of two makes halves of the sums.
ZeqStatus zeqsWTHaarFwd_16s_Sfs(const Zeq16s* pSrc, int len, Zeq16s* pDstLow, Zeq16s* pDstHigh, int scaleFactor) {
    ZeqStatus status = ZEQ_OK;
    withScale<Sum<Zeq16s>, Zeq16s>(scaleFactor < INT_MAX ? scaleFactor + 1 : INT_MAX, [&](auto scale) {
        status = forward(pSrc, len, pDstLow, pDstHigh, [=](auto first, auto second) {
            return Bands<Vec<Zeq16s>>{scale(sum(first, second)), scale(difference(second, first))};
        }, [=](auto x) { return scale(sum(x, x)); });
    });
    return status;
}
ZeqStatus zeqsWTHaarInv_16s_Sfs(const Zeq16s* pSrcLow, const Zeq16s* pSrcHigh, Zeq16s* pDst, int len, int scaleFactor) {
    ZeqStatus status = ZEQ_OK;
    withScale<Sum<Zeq16s>, Zeq16s>(scaleFactor, [&](auto scale) {
        status = inverse(pSrcLow, pSrcHigh, pDst, len,
                         [=](auto low, auto high) { return scale(difference(low, high)); },
                         [=](auto low, auto high) { return scale(sum(low, high)); },
                         [=](auto x) { return scale(sum(x, x ^ x)); });
    });
    return status;
}

#define HAAR(T)                                                                                                \
    ZeqStatus zeqsWTHaarFwd_##T(const Zeq##T* pSrc, int len, Zeq##T* pDstLow, Zeq##T* pDstHigh) {              \
        return forwardFloats(pSrc, len, pDstLow, pDstHigh);                                                    \
    }                                                                                                          \
    ZeqStatus zeqsWTHaarInv_##T(const Zeq##T* pSrcLow, const Zeq##T* pSrcHigh, Zeq##T* pDst, int len) {        \
        return inverseFloats(pSrcLow, pSrcHigh, pDst, len);                                                    \
    }
HAAR(32f)
HAAR(64f)
