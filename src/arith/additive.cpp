// Add, AddC, Sub, SubC and SubCRev.
#include "arith/additive.h"

#include <limits.h>

#include "blocks/bytes.h"
#include "blocks/forms.h"

namespace {

using namespace zeq;

// ---- The operations, for registers x and y; a constant is y ------------------------------------

constexpr auto Add = [](auto x, auto y) { return sum(x, y); };
constexpr auto Sub = [](auto x, auto y) { return difference(y, x); };  // the first source from the second
constexpr auto AddC = Add;
constexpr auto SubC = [](auto x, auto y) { return difference(x, y); };
constexpr auto SubCRev = Sub;

// ---- Their arguments ---------------------------------------------------------------------------

// Integers are scaled, floats are not.
template <class T>
using Exact = std::conditional_t<std::is_floating_point_v<Part<T>>, void, Sum<Part<T>>>;

template <auto op, class T>
ZeqStatus combine(const T* src1, const T* src2, T* dst, int len, int scaleFactor = 0) {
    return applyScaled<Exact<T>>(dst, len, scaleFactor, op, src1, src2);
}

template <auto op, class T>
ZeqStatus combineWith(const T* src, T val, T* dst, int len, int scaleFactor = 0) {
    return applyScaled<Exact<T>>(dst, len, scaleFactor, [y = splat(val)](auto x) { return op(x, y); }, src);
}

// Two complex vectors are real ones of twice the length, which is checked before the pointers.
template <auto op, class T>
ZeqStatus combineParts(const T* src1, const T* src2, T* dst, int len, int scaleFactor = 0) {
    ZEQ_REQUIRE(len >= 1, ZEQ_ERR_LENGTH);
    int parts = (unsigned)len * 2;  // negative, and so refused, where no memory could hold them
    return combine<op>((const Part<T>*)src1, (const Part<T>*)src2, (Part<T>*)dst, parts, scaleFactor);
}

// Real elements plus or minus 0 keep their bits, so that signalling NaNs and negative zeros survive.
template <class T> ZeqStatus combineWithZero(const T* src, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    if (src == dst) return ZEQ_OK;
    Zeq64u bytes = (Zeq64u)len * sizeof(T);
    ZEQ_REQUIRE(bytes <= INT32_MAX, ZEQ_ERR_LENGTH);  // there is no room for two of them
    MoveBytes(src, dst, bytes);
    return ZEQ_OK;
}

template <auto op, class T>
ZeqStatus combineUnlessZero(const T* src, T val, T* dst, int len, int scaleFactor = 0) {
    if (val == 0 && scaleFactor == 0) return combineWithZero(src, dst, len);
    return combineWith<op>(src, val, dst, len, scaleFactor);
}

}  // namespace

// `form` is _SCALED for integers.
#define REAL(T, form)                                                      \
    ZEQ_BINARY##form(zeqsAdd_##T, Zeq##T, combine<Add>)                    \
    ZEQ_BINARY##form(zeqsSub_##T, Zeq##T, combine<Sub>)                    \
    ZEQ_CONSTANT##form(zeqsAddC_##T, Zeq##T, combineUnlessZero<AddC>)      \
    ZEQ_CONSTANT##form(zeqsSubC_##T, Zeq##T, combineUnlessZero<SubC>)      \
    ZEQ_CONSTANT##form(zeqsSubCRev_##T, Zeq##T, combineWith<SubCRev>)

#define COMPLEX(T, form)                                                   \
    ZEQ_BINARY##form(zeqsAdd_##T, Zeq##T, combineParts<Add>)               \
    ZEQ_BINARY##form(zeqsSub_##T, Zeq##T, combineParts<Sub>)               \
    ZEQ_CONSTANT##form(zeqsAddC_##T, Zeq##T, combineWith<AddC>)            \
    ZEQ_CONSTANT##form(zeqsSubC_##T, Zeq##T, combineWith<SubC>)            \
    ZEQ_CONSTANT##form(zeqsSubCRev_##T, Zeq##T, combineWith<SubCRev>)

REAL(8u, _SCALED) REAL(16u, _SCALED) REAL(16s, _SCALED) REAL(32s, _SCALED)
COMPLEX(16sc, _SCALED) COMPLEX(32sc, _SCALED)
REAL(32f, ) REAL(64f, )
COMPLEX(32fc, ) COMPLEX(64fc, )

// ---- Integers without a scale factor: short code of their own ----------------------------------

namespace {

template <auto op, class T> ZeqStatus combineUnscaled(const T* src1, const T* src2, T* dst, int len) {
    return applyScaled<Sum<T>>(dst, len, 0, op, src1, src2);
}

template <auto op, class T> ZeqStatus combineUnscaledUnlessZero(T val, T* srcDst, int len) {
    if (val == 0) return combineWithZero(srcDst, srcDst, len);
    return applyScaled<Sum<T>>(srcDst, len, 0, [y = splat(val)](auto x) { return op(x, y); }, srcDst);
}

}  // namespace

ZEQ_BINARY(zeqsAdd_16s, Zeq16s, combineUnscaled<Add>)
ZEQ_BINARY(zeqsSub_16s, Zeq16s, combineUnscaled<Sub>)
ZeqStatus zeqsAddC_16s_I(Zeq16s val, Zeq16s* pSrcDst, int len) {
    return combineUnscaledUnlessZero<AddC>(val, pSrcDst, len);
}
ZeqStatus zeqsSubC_16s_I(Zeq16s val, Zeq16s* pSrcDst, int len) {
    return combineUnscaledUnlessZero<SubC>(val, pSrcDst, len);
}
ZeqStatus zeqsAdd_16u(const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len) {
    return combineUnscaled<Add>(pSrc1, pSrc2, pDst, len);
}
ZeqStatus zeqsAdd_32u(const Zeq32u* pSrc1, const Zeq32u* pSrc2, Zeq32u* pDst, int len) {
    return combineUnscaled<Add>(pSrc1, pSrc2, pDst, len);
}

// ---- Wider results than elements ---------------------------------------------------------------

namespace {

// y plus or minus x, of four 16-bit elements.
template <int sign> Vec<Zeq32f> toFloat(Vec<Zeq16s> x, Vec<Zeq16s> y) {
    __m128i signs = _mm_set1_epi32((sign & 0xFFFF) | 1 << 16);
    return _mm_cvtepi32_ps(_mm_madd_epi16(_mm_unpacklo_epi16((__m128i)x, (__m128i)y), signs));
}

}  // namespace

ZeqStatus zeqsAdd_16s32f(const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32f* pDst, int len) {
    return apply(pDst, len, toFloat<1>, pSrc1, pSrc2);
}
ZeqStatus zeqsSub_16s32f(const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32f* pDst, int len) {
    return apply(pDst, len, toFloat<-1>, pSrc1, pSrc2);
}
ZeqStatus zeqsAdd_8u16u(const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq16u* pDst, int len) {
    return apply(pDst, len, [](auto x, auto y) {
        return (Vec<Zeq16u>)_mm_cvtepu8_epi16((__m128i)x) + (Vec<Zeq16u>)_mm_cvtepu8_epi16((__m128i)y);
    }, pSrc1, pSrc2);
}
ZeqStatus zeqsAdd_16s32s_I(const Zeq16s* pSrc, Zeq32s* pSrcDst, int len) {
    return apply(pSrcDst, len, [](auto x, auto y) {
        return addSaturated((Vec<Zeq32s>)_mm_cvtepi16_epi32((__m128i)x), y);
    }, pSrc, pSrcDst);
}

// ---- 64-bit integers ---------------------------------------------------------------------------

// From 64 on this gives zeros, though the greatest sums would still leave 1 or -1.
ZeqStatus zeqsAdd_64s_Sfs(const Zeq64s* pSrc1, const Zeq64s* pSrc2, Zeq64s* pDst, int len, int scaleFactor) {
    return combine<Add>(pSrc1, pSrc2, pDst, len, scaleFactor < 64 ? scaleFactor : INT_MAX);
}

namespace {

template <class T>
ZeqStatus addRounded(const T* src, T val, T* dst, Zeq32u len, int scaleFactor, ZeqRoundMode mode) {
    ZEQ_REQUIRE_VECTORS((int)len, src, dst);
    // A mode without a name rounds halves away from zero, but as ZEQ_ROUND_NEAR at either end.
    if (mode < ZEQ_ROUND_ZERO || mode > ZEQ_ROUND_AWAY)
        mode = scaleFactor > 1 && scaleFactor <= 64 ? ZEQ_ROUND_AWAY : ZEQ_ROUND_NEAR;
    withScale<Sum<T>, T>(scaleFactor, mode, [=](auto scale) {
        map(dst, len, [=, y = splat(val)](auto x) { return scale(sum(x, y)); }, src);
    });
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsAddC_64s_Sfs(const Zeq64s* pSrc, Zeq64s val, Zeq64s* pDst, Zeq32u len, int scaleFactor,
                           ZeqRoundMode rndMode) {
    return addRounded(pSrc, val, pDst, len, scaleFactor, rndMode);
}
ZeqStatus zeqsAddC_64u_Sfs(const Zeq64u* pSrc, Zeq64u val, Zeq64u* pDst, Zeq32u len, int scaleFactor,
                           ZeqRoundMode rndMode) {
    return addRounded(pSrc, val, pDst, len, scaleFactor, rndMode);
}
