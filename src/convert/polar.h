// Complex vectors for rules that see the two parts apart. The parts come from one vector of complex
// elements or from two of real ones:
//
//     mapParts(dst, len, rule, pSrc);             rule(re, im) gets registers of the real and of the
//     mapParts(dst, len, rule, pSrcRe, pSrcIm);   imaginary parts
//
// 16-bit parts, which share a register with ease, reach the rule as one register of complex elements.
#pragma once

#include "blocks/map.h"
#include "blocks/parts.h"

namespace zeq {

// What mapBy() does, for rules so long that one copy of them is enough.
template <int N, class D, class Rule, class... S> ZEQ_INLINE void mapLong(D* dst, int len, Rule rule, const S*... src) {
    for (int i = 0; i < len; i += N) {
        bool whole = len - i >= N;
        Group<D, N> y = rule(whole ? loadGroup<N>(src + i) : loadFirst<N>(src + i, len - i)...);
        if (whole) storeGroup<N>(dst + i, y);
        else storeFirst<N>(dst + i, y, len - i);
    }
}

template <class D, class Rule, class T> ZEQ_INLINE void mapParts(D* dst, int len, Rule rule, const T* re, const T* im) {
    mapLong<lanes<T>>(dst, len, rule, re, im);
}
template <class D, class Rule, class C> ZEQ_INLINE void mapParts(D* dst, int len, Rule rule, const C* src) {
    mapLong<lanes<Part<C>>>(dst, len, [=](auto z) __attribute__((always_inline)) {
        auto [re, im] = split(z);
        return rule(re, im);
    }, src);
}
template <class D, class Rule> ZEQ_INLINE void mapParts(D* dst, int len, Rule rule, const Zeq16sc* src) {
    mapLong<4>(dst, len, rule, src);
}
template <class D, class Rule>
ZEQ_INLINE void mapParts(D* dst, int len, Rule rule, const Zeq16s* re, const Zeq16s* im) {
    mapLong<4>(dst, len, [=](auto re, auto im) __attribute__((always_inline)) {
        return rule((Vec<Zeq16sc>)_mm_unpacklo_epi16((__m128i)re, (__m128i)im));
    }, re, im);
}

}  // namespace zeq

// The argument lists of functions of two parts and of complex elements, for rules that take
// (pDst, len[, scaleFactor], sources).
#define ZEQ_OF_PARTS(name, T, D, ...)                                                       \
    ZeqStatus name(const T* pSrcRe, const T* pSrcIm, D* pDst, int len) {                    \
        return __VA_ARGS__(pDst, len, pSrcRe, pSrcIm);                                      \
    }
#define ZEQ_OF_PARTS_SCALED(name, T, D, ...)                                                \
    ZeqStatus name(const T* pSrcRe, const T* pSrcIm, D* pDst, int len, int scaleFactor) {   \
        return __VA_ARGS__(pDst, len, scaleFactor, pSrcRe, pSrcIm);                         \
    }
#define ZEQ_OF_COMPLEX(name, C, D, ...) \
    ZeqStatus name(const C* pSrc, D* pDst, int len) { return __VA_ARGS__(pDst, len, pSrc); }
#define ZEQ_OF_COMPLEX_SCALED(name, C, D, ...)                                              \
    ZeqStatus name(const C* pSrc, D* pDst, int len, int scaleFactor) {                      \
        return __VA_ARGS__(pDst, len, scaleFactor, pSrc);                                   \
    }
