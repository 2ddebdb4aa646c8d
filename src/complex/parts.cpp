// The real and the imaginary parts of complex vectors, taken apart and put together. Nothing but bits
// move, so every value arrives as it was.
#include "blocks/forms.h"
#include "blocks/map.h"
#include "blocks/parts.h"

namespace {

using namespace zeq;

template <class C, class Choice> ZEQ_INLINE void take(const C* src, Part<C>* dst, int len, Choice choice) {
    mapBy<lanes<Part<C>>>(dst, len, [=](const auto& z) { return choice(split(z)); }, src);
}

template <class C> ZeqStatus real(const C* src, Part<C>* re, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, re);
    take(src, re, len, [](auto parts) { return parts.re; });
    return ZEQ_OK;
}

template <class C> ZeqStatus imag(const C* src, Part<C>* im, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, im);
    take(src, im, len, [](auto parts) { return parts.im; });
    return ZEQ_OK;
}

template <class C> ZeqStatus toReal(const C* src, Part<C>* re, Part<C>* im, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, re, im);
    mapParts(re, im, len, [](const auto& z) { return split(z); }, src);
    return ZEQ_OK;
}

// One of the parts may be missing. It is zero then, which comes to light after the length.
template <class C> ZeqStatus toComplex(const Part<C>* re, const Part<C>* im, C* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, dst);
    ZEQ_REQUIRE(re || im, ZEQ_ERR_NULL);
    constexpr int N = lanes<Part<C>>;
    constexpr Vec<Part<C>> none = {};
    if (!im) mapBy<N>(dst, len, [=](auto re) { return join(re, none); }, re);
    else if (!re) mapBy<N>(dst, len, [=](auto im) { return join(none, im); }, im);
    else mapBy<N>(dst, len, [](auto re, auto im) { return join(re, im); }, re, im);
    return ZEQ_OK;
}

}  // namespace

#define PARTS(C, T)                                                                                         \
    ZeqStatus zeqsReal_##C(const Zeq##C* pSrc, Zeq##T* pDstRe, int len) { return real(pSrc, pDstRe, len); } \
    ZeqStatus zeqsImag_##C(const Zeq##C* pSrc, Zeq##T* pDstIm, int len) { return imag(pSrc, pDstIm, len); } \
    ZeqStatus zeqsCplxToReal_##C(const Zeq##C* pSrc, Zeq##T* pDstRe, Zeq##T* pDstIm, int len) {             \
        return toReal(pSrc, pDstRe, pDstIm, len);                                                           \
    }                                                                                                       \
    ZeqStatus zeqsRealToCplx_##T(const Zeq##T* pSrcRe, const Zeq##T* pSrcIm, Zeq##C* pDst, int len) {       \
        return toComplex(pSrcRe, pSrcIm, pDst, len);                                                        \
    }

PARTS(16sc, 16s)
PARTS(32fc, 32f)
PARTS(64fc, 64f)
