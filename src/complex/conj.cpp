// Conjugates, and the full spectra that the stored halves of real signals' spectra stand for.
#include "blocks/bytes.h"
#include "blocks/forms.h"
#include "blocks/map.h"
#include "blocks/reverse.h"
#include "blocks/spectrum.h"

namespace {

using namespace zeq;

// Floats change a sign bit and nothing else. The lowest integer has no negative and becomes the highest.
template <class C> ZEQ_INLINE Vec<C> conjugate(Vec<C> v) {
    if constexpr (std::is_same_v<C, Zeq16sc>) {
        __m128i imaginary = (__m128i)splat(C{0, -1});
        return (Vec<C>)_mm_subs_epi16((__m128i)v ^ imaginary, imaginary);
    } else return (Vec<C>)((__m128i)v ^ (__m128i)splat(C{0, Part<C>(-0.0)}));
}

template <class C> ZeqStatus conj(const C* src, C* dst, int len) {
    return apply(dst, len, conjugate<C>, src);
}

template <class C> ZeqStatus conjFlip(const C* src, C* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    mapReversed(dst, len, conjugate<C>, src);
    return ZEQ_OK;
}

// ---- Spectra of real signals -------------------------------------------------------------------
// Of the N elements, the one at N - k is the conjugate of the one at k. A stored spectrum holds those
// up to N / 2. The first of them, and the middle one of an even N, are real.

// Fills dst from the pairs 1, 2, ... below the middle. They may lie in dst, as far up as their own place.
template <class C> ZEQ_INLINE void expand(const C* pairs, C first, C middle, C* dst, int len) {
    int count = (len - 1) / 2;
    if (count > 0) {
        mapReversed(dst + len - count, count, conjugate<C>, pairs);
        MoveBytes(pairs, dst + 1, count * sizeof(C));
    }
    if (len % 2 == 0) put(dst + len / 2, middle);
    put(dst, first);
}

template <class C> ZeqStatus conjCcs(const C* src, C* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    expand(src + 1, get(src), get(src + len / 2), dst, len);
    return ZEQ_OK;
}

template <Format format, class C> ZeqStatus conjPacked(const Part<C>* src, C* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    const int last = len % 2 == 0 ? middle(format, len) : 0;
    expand((const C*)(src + firstBin(format, len)), C{get(src), 0}, C{get(src + last), 0}, dst, len);
    return ZEQ_OK;
}

}  // namespace

ZEQ_UNARY(zeqsConj_16sc, Zeq16sc, conj)
ZEQ_UNARY(zeqsConj_32fc, Zeq32fc, conj)
ZEQ_UNARY(zeqsConj_64fc, Zeq64fc, conj)

ZeqStatus zeqsConjFlip_16sc(const Zeq16sc* pSrc, Zeq16sc* pDst, int len) { return conjFlip(pSrc, pDst, len); }
ZeqStatus zeqsConjFlip_32fc(const Zeq32fc* pSrc, Zeq32fc* pDst, int len) { return conjFlip(pSrc, pDst, len); }
ZeqStatus zeqsConjFlip_64fc(const Zeq64fc* pSrc, Zeq64fc* pDst, int len) { return conjFlip(pSrc, pDst, len); }

ZEQ_UNARY(zeqsConjCcs_32fc, Zeq32fc, conjCcs)
ZEQ_UNARY(zeqsConjCcs_64fc, Zeq64fc, conjCcs)

#define CONJ_PACKED(name, C, format)                                                                           \
    ZeqStatus name(const zeq::Part<C>* pSrc, C* pDst, int len) { return conjPacked<format>(pSrc, pDst, len); } \
    ZeqStatus name##_I(C* pSrcDst, int len) { return conjPacked<format>((zeq::Part<C>*)pSrcDst, pSrcDst, len); }

CONJ_PACKED(zeqsConjPack_32fc, Zeq32fc, Pack)
CONJ_PACKED(zeqsConjPack_64fc, Zeq64fc, Pack)
CONJ_PACKED(zeqsConjPerm_32fc, Zeq32fc, Perm)
CONJ_PACKED(zeqsConjPerm_64fc, Zeq64fc, Perm)
