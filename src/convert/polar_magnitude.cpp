// The magnitudes of complex numbers.
#include "blocks/check.h"
#include "blocks/order.h"
#include "convert/polar.h"
#include "vmath/frame.h"
#include "vmath/integers.h"

namespace {

using namespace zeq;

template <class V> ZEQ_INLINE V magnitude(V re, V im) { return root(re * re + im * im); }

// The squared magnitude, which fits its lane as an unsigned number.
ZEQ_INLINE __m128i squared(Vec<Zeq16sc> z) { return _mm_madd_epi16((__m128i)z, (__m128i)z); }
ZEQ_INLINE Vec<float> toFloat(__m128i square) {
    return absolute(_mm_cvtepi32_ps(square));       // 2^31 looks negative
}
ZEQ_INLINE Vec<float> magnitude(Vec<Zeq16sc> z) { return root(toFloat(squared(z))); }

template <class D, class... S> ZEQ_INLINE ZeqStatus magnitudes(D* dst, int len, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    mapParts(dst, len, [](auto... z) __attribute__((always_inline)) { return magnitude(z...); }, src...);
    return ZEQ_OK;
}

// Rounded to nearest, halves to the even neighbour, exactly.
template <class... S> ZEQ_INLINE ZeqStatus scaledMagnitudes(Zeq16s* dst, int len, int scaleFactor, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    NearestScope scope;
    // Negative factors scale the square, as far as its root is not saturated.
    int left = -2 * std::clamp(scaleFactor, -15, 0);
    __m128i most = _mm_set1_epi32(left ? 1 << (30 - left) : -1), count = _mm_cvtsi32_si128(left);
    float quarter = (float)scaling(scaleFactor, 0, 20) / 4;
    mapParts(dst, len, [=](Vec<Zeq16sc> z) __attribute__((always_inline)) {
        __m128i square = _mm_sll_epi32(_mm_min_epu32(squared(z), most), count);
        // The integer next to the root, or below one that ends in .5 or little more.
        Vec<Zeq32s> whole = (Vec<Zeq32s>)_mm_cvtps_epi32((root(toFloat(square)) - 0x1p-7f));
        Vec<Zeq32s> rest = (Vec<Zeq32s>)square - whole * whole;
        // Four times the root, as far as rounding takes notice: 1 or 3 more than the integer's, or 1 less.
        Vec<Zeq32s> fourfold = whole * 4 - (rest > 0) + (rest < 0) - (rest > whole) * 2;
        __m128i y = _mm_cvtps_epi32((_mm_cvtepi32_ps((__m128i)fourfold) * quarter));
        return (Vec<Zeq16s>)_mm_packs_epi32(y, y);
    }, src...);
    return ZEQ_OK;
}

ZeqStatus scaledMagnitudes(Zeq32s* dst, int len, int scaleFactor, const Zeq32sc* src) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    NearestScope scope;
    double factor = scaling(scaleFactor, -31, 33);
    mapBy<2>(dst, len, [=](Vec<Zeq32sc> z) __attribute__((always_inline)) {
        auto part = [=](__m128i x) { return _mm_cvtepi32_pd(x); };
        __m128i parts = _mm_shuffle_epi32((__m128i)z, 0xD8);
        Vec<double> y = magnitude(part(parts), part(_mm_unpackhi_epi64(parts, parts))) * factor;
        return (Vec<Zeq32s>)_mm_cvtpd_epi32(smaller(y, Vec<double>{} + INT32_MAX));
    }, src);
    return ZEQ_OK;
}

}  // namespace

ZEQ_OF_PARTS(zeqsMagnitude_32f, Zeq32f, Zeq32f, magnitudes)
ZEQ_OF_PARTS(zeqsMagnitude_64f, Zeq64f, Zeq64f, magnitudes)
ZEQ_OF_PARTS(zeqsMagnitude_16s32f, Zeq16s, Zeq32f, magnitudes)
ZEQ_OF_PARTS_SCALED(zeqsMagnitude_16s_Sfs, Zeq16s, Zeq16s, scaledMagnitudes)
ZEQ_OF_COMPLEX(zeqsMagnitude_32fc, Zeq32fc, Zeq32f, magnitudes)
ZEQ_OF_COMPLEX(zeqsMagnitude_16sc32f, Zeq16sc, Zeq32f, magnitudes)
ZEQ_OF_COMPLEX_SCALED(zeqsMagnitude_16sc_Sfs, Zeq16sc, Zeq16s, scaledMagnitudes)
ZEQ_OF_COMPLEX_SCALED(zeqsMagnitude_32sc_Sfs, Zeq32sc, Zeq32s, scaledMagnitudes)

// The one that takes parts of any size.
ZeqStatus zeqsMagnitude_64fc(const Zeq64fc* pSrc, Zeq64f* pDst, int len) { return VmathMagnitudeLA_64fc(pSrc, pDst, len); }
