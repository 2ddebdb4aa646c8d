// The Haar transform: the mean of every two samples and half of their difference, and the way back.
//
// The two samples of a pair lie side by side like the parts of a complex number, and are loaded as such.
#include <limits.h>

#include "blocks/fpenv.h"
#include "blocks/lanes.h"
#include "blocks/parts.h"
#include "blocks/scale.h"

namespace {

using namespace zeq;

// `bands` makes a register of each band from one of first and one of second samples. A last sample without a partner
// goes through `alone`.
template <class V> struct Bands { V low, high; };
template <class T, class Rule, class Alone>
ZEQ_INLINE ZeqStatus forward(const T* src, int len, T* dstLow, T* dstHigh, Rule bands, Alone alone) {
    ZEQ_REQUIRE_VECTORS(len, src, dstLow, dstHigh);
    constexpr int N = lanes<T>;
    auto pair = (const ComplexOf<T>*)src;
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
    if (len % 2) storeGroup<1>(dstLow + pairs, (Vec<T>)alone(everywhere(src + len - 1)));
    return ZEQ_OK;
}

template <class T, class First, class Second, class Alone>
ZEQ_INLINE ZeqStatus inverse(const T* srcLow, const T* srcHigh, T* dst, int len, First first, Second second,
                             Alone alone) {
    ZEQ_REQUIRE_VECTORS(len, srcLow, srcHigh, dst);
    auto pair = (ComplexOf<T>*)dst;
    const int pairs = len / 2;
    if (pairs > 0) mapBy<lanes<T>>(pair, pairs, [=](auto low, auto high) {
        return join((Vec<T>)first(low, high), (Vec<T>)second(low, high));
    }, srcLow, srcHigh);
    if (len % 2) storeGroup<1>(dst + len - 1, (Vec<T>)alone(everywhere(srcLow + pairs)));
    return ZEQ_OK;
}

constexpr auto same = [](auto x) { return x; };

template <class V> ZEQ_INLINE Bands<V> meanAndHalf(V first, V half) { return {first + half, half}; }

// The difference of two large samples may have no value, where that of their halves has one. Those of the smallest
// samples are not exact.
template <class T> ZeqStatus forwardLargeFloats(const T* src, int len, T* low, T* high) {
    return forward(src, len, low, high, [](Vec<T> first, Vec<T> second) __attribute__((always_inline)) {
        Vec<T> half = (second - first) * T(0.5);
        auto none = absolute(half) >= highest<T> / 2;       // what is rounded toward zero doesn't become infinite
        if (__builtin_expect(any(none), false)) half = pick(none, second * T(0.5) - first * T(0.5), half);
        return meanAndHalf(first, half);
    }, same);
}

// Whether n bytes at a and m bytes at b have none in common.
bool areApart(const void* a, size_t n, const void* b, size_t m) {
    size_t ahead = (const char*)b - (const char*)a;
    return ahead >= n && -ahead >= m;
}

// Samples that large are rare. Where the source is still there to begin again, the processor's flag tells of them.
template <class T> ZeqStatus forwardFloats(const T* src, int len, T* low, T* high) {
    constexpr int flagPaysFrom = 256;
    const size_t bytes = len * sizeof(T), half = (len + 1) / 2 * sizeof(T);
    if (len < flagPaysFrom || !areApart(src, bytes, low, half) || !areApart(src, bytes, high, half))
        return forwardLargeFloats(src, len, low, high);
    const unsigned before = MxcsrSetMasked(0, overflowFlag);
    ZeqStatus status = forward(src, len, low, high, [](Vec<T> first, Vec<T> second) {
        return meanAndHalf<Vec<T>>(first, (second - first) * T(0.5));
    }, same);
    __asm__ volatile("" : : : "memory");
    const unsigned after = MxcsrGet();
    if (after & overflowFlag) return forwardLargeFloats(src, len, low, high);
    if (before & overflowFlag) MxcsrRestore(after | overflowFlag);
    return status;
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
