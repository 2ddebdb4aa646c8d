// Add, AddC, Sub, SubC and SubCRev.
#include "arith/additive.h"

#include <limits.h>

#include "blocks/forms.h"
#include "blocks/map.h"
#include "blocks/scale.h"
#include "frame/block.h"

namespace {

using namespace zeq;

// ---- The operations, for registers x and y; a constant is y ------------------------------------

constexpr auto Add = [](auto x, auto y) { return sum(x, y); };
constexpr auto Sub = [](auto x, auto y) { return difference(y, x); };  // the first source from the second
constexpr auto AddC = Add;
constexpr auto SubC = [](auto x, auto y) { return difference(x, y); };
constexpr auto SubCRev = Sub;

constexpr auto FloatAdd = [](auto x, auto y) { return x + y; };
constexpr auto FloatSub = [](auto x, auto y) { return y - x; };
constexpr auto FloatAddC = [](auto x, auto y) { return addInOrder(x, y); };
constexpr auto FloatSubC = [](auto x, auto y) { return x - y; };
constexpr auto FloatSubCRev = FloatSub;

// ---- Two vectors -------------------------------------------------------------------------------

template <auto op, class S1, class S2, class D>
ZeqStatus combine(const S1* src1, const S2* src2, D* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src1, src2, dst);
    map(dst, len, op, src1, src2);
    return ZEQ_OK;
}

template <class T> ZeqStatus clear(T* dst, int len) {
    SetFill(__m128i{}, dst, len * sizeof(T));
    return ZEQ_OK;
}

template <auto op, class T>
ZeqStatus scaled(const T* src1, const T* src2, T* dst, int len, int scaleFactor = 0) {
    ZEQ_REQUIRE_VECTORS(len, src1, src2, dst);
    if (scaleFactor > largestFactor<Sum<T>>) return clear(dst, len);
    withScale<Sum<T>, T>(scaleFactor, [&](auto scale) {
        map(dst, len, [=](auto x, auto y) { return scale(op(x, y)); }, src1, src2);
    });
    return ZEQ_OK;
}

// Complex vectors are real ones of twice the length. Their length is checked before their pointers.
template <auto real, class T, class... ScaleFactor>
ZeqStatus inParts(const T* src1, const T* src2, T* dst, int len, ScaleFactor... scaleFactor) {
    ZEQ_REQUIRE(len >= 1, ZEQ_ERR_LENGTH);
    int parts = (unsigned)len * 2;  // negative, and so refused, where no memory could hold them
    return real((const Part<T>*)src1, (const Part<T>*)src2, (Part<T>*)dst, parts, scaleFactor...);
}

// ---- A vector and a constant -------------------------------------------------------------------

template <auto op, class T> ZeqStatus combineWith(const T* src, T val, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    map(dst, len, [y = splat(val)](auto x) { return op(x, y); }, src);
    return ZEQ_OK;
}

template <auto op, class T>
ZeqStatus scaledWith(const T* src, T val, T* dst, int len, int scaleFactor = 0) {
    using Exact = Sum<Part<T>>;
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    if (scaleFactor > largestFactor<Exact>) return clear(dst, len);
    withScale<Exact, Part<T>>(scaleFactor, [&](auto scale) {
        map(dst, len, [=, y = splat(val)](auto x) { return scale(op(x, y)); }, src);
    });
    return ZEQ_OK;
}

// Real elements plus or minus 0 keep their bits, so that signalling NaNs and negative zeros survive.
template <auto rule, class T, class... ScaleFactor>
ZeqStatus unlessZero(const T* src, T val, T* dst, int len, ScaleFactor... scaleFactor) {
    if (val != 0 || (scaleFactor || ... || false)) return rule(src, val, dst, len, scaleFactor...);
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    if (src == dst) return ZEQ_OK;
    Zeq64u bytes = (Zeq64u)len * sizeof(T);
    ZEQ_REQUIRE(bytes <= INT32_MAX, ZEQ_ERR_LENGTH);  // there is no room for two of them
    MoveBytes(src, dst, bytes);
    return ZEQ_OK;
}

// ---- 64-bit integers and a rounding mode -------------------------------------------------------

template <class T>
ZeqStatus addWithMode(const T* src, T val, T* dst, Zeq32u len, int scaleFactor, ZeqRoundMode mode) {
    ZEQ_REQUIRE(notNull(src, dst), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(len >= 1 && len <= SIZE_MAX / sizeof(T), ZEQ_ERR_LENGTH);
    // A mode without a name rounds halves away from zero, but as ZEQ_ROUND_NEAR at either end.
    if (mode < ZEQ_ROUND_ZERO || mode > ZEQ_ROUND_AWAY)
        mode = scaleFactor > 1 && scaleFactor <= 64 ? ZEQ_ROUND_AWAY : ZEQ_ROUND_NEAR;
    withScale<Sum<T>, T>(scaleFactor, mode, [&](auto scale) {
        map(dst, len, [=, y = splat(val)](auto x) { return scale(sum(x, y)); }, src);
    });
    return ZEQ_OK;
}

// ---- Sources and results of different types ----------------------------------------------------

// x times its factor plus y, of four 16-bit elements.
ZEQ_INLINE __m128i pairwise(Vec<Zeq16s> x, Vec<Zeq16s> y, int factor) {
    __m128i factors = _mm_set1_epi32((factor & 0xFFFF) | 1 << 16);
    return _mm_madd_epi16(_mm_unpacklo_epi16((__m128i)x, (__m128i)y), factors);
}
constexpr auto AddToFloat = [](auto x, auto y) { return _mm_cvtepi32_ps(pairwise(x, y, 1)); };
constexpr auto SubToFloat = [](auto x, auto y) { return _mm_cvtepi32_ps(pairwise(x, y, -1)); };
constexpr auto AddBytes = [](auto x, auto y) {
    return (Vec<Zeq16u>)_mm_cvtepu8_epi16((__m128i)x) + (Vec<Zeq16u>)_mm_cvtepu8_epi16((__m128i)y);
};
constexpr auto AddSaturated = [](auto x, auto y) { return addSaturated(x, y); };
constexpr auto AddShort = [](auto x, auto y) { return addSaturated((Vec<Zeq32s>)_mm_cvtepi16_epi32((__m128i)x), y); };

}  // namespace

#define INTEGERS(T)                                                              \
    ZEQ_BINARY_SCALED(zeqsAdd_##T, Zeq##T, scaled<Add>)                          \
    ZEQ_BINARY_SCALED(zeqsSub_##T, Zeq##T, scaled<Sub>)                          \
    ZEQ_CONSTANT_SCALED(zeqsAddC_##T, Zeq##T, unlessZero<scaledWith<AddC, Zeq##T>>) \
    ZEQ_CONSTANT_SCALED(zeqsSubC_##T, Zeq##T, unlessZero<scaledWith<SubC, Zeq##T>>) \
    ZEQ_CONSTANT_SCALED(zeqsSubCRev_##T, Zeq##T, scaledWith<SubCRev>)

#define COMPLEX_INTEGERS(T, real)                                                \
    ZEQ_BINARY_SCALED(zeqsAdd_##T, Zeq##T, inParts<zeqsAdd_##real##_Sfs>)        \
    ZEQ_BINARY_SCALED(zeqsSub_##T, Zeq##T, inParts<zeqsSub_##real##_Sfs>)        \
    ZEQ_CONSTANT_SCALED(zeqsAddC_##T, Zeq##T, scaledWith<AddC>)                  \
    ZEQ_CONSTANT_SCALED(zeqsSubC_##T, Zeq##T, scaledWith<SubC>)                  \
    ZEQ_CONSTANT_SCALED(zeqsSubCRev_##T, Zeq##T, scaledWith<SubCRev>)

#define FLOATS(T)                                                                \
    ZEQ_BINARY(zeqsAdd_##T, Zeq##T, combine<FloatAdd>)                           \
    ZEQ_BINARY(zeqsSub_##T, Zeq##T, combine<FloatSub>)                           \
    ZEQ_CONSTANT(zeqsAddC_##T, Zeq##T, unlessZero<combineWith<FloatAddC, Zeq##T>>) \
    ZEQ_CONSTANT(zeqsSubC_##T, Zeq##T, unlessZero<combineWith<FloatSubC, Zeq##T>>) \
    ZEQ_CONSTANT(zeqsSubCRev_##T, Zeq##T, combineWith<FloatSubCRev>)

#define COMPLEX_FLOATS(T, real)                                                  \
    ZEQ_BINARY(zeqsAdd_##T, Zeq##T, inParts<zeqsAdd_##real>)                     \
    ZEQ_BINARY(zeqsSub_##T, Zeq##T, inParts<zeqsSub_##real>)                     \
    ZEQ_CONSTANT(zeqsAddC_##T, Zeq##T, combineWith<FloatAddC>)                   \
    ZEQ_CONSTANT(zeqsSubC_##T, Zeq##T, combineWith<FloatSubC>)                   \
    ZEQ_CONSTANT(zeqsSubCRev_##T, Zeq##T, combineWith<FloatSubCRev>)

INTEGERS(8u)
INTEGERS(16u)
INTEGERS(16s)
INTEGERS(32s)
COMPLEX_INTEGERS(16sc, 16s)
COMPLEX_INTEGERS(32sc, 32s)
FLOATS(32f)
FLOATS(64f)
COMPLEX_FLOATS(32fc, 32f)
COMPLEX_FLOATS(64fc, 64f)

// Without a scale factor.
ZEQ_BINARY(zeqsAdd_16s, Zeq16s, scaled<Add>)
ZEQ_BINARY(zeqsSub_16s, Zeq16s, scaled<Sub>)
ZeqStatus zeqsAddC_16s_I(Zeq16s val, Zeq16s* pSrcDst, int len) { return zeqsAddC_16s_ISfs(val, pSrcDst, len, 0); }
ZeqStatus zeqsSubC_16s_I(Zeq16s val, Zeq16s* pSrcDst, int len) { return zeqsSubC_16s_ISfs(val, pSrcDst, len, 0); }

ZeqStatus zeqsAdd_16u(const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len) {
    return zeqsAdd_16u_Sfs(pSrc1, pSrc2, pDst, len, 0);
}
ZeqStatus zeqsAdd_32u(const Zeq32u* pSrc1, const Zeq32u* pSrc2, Zeq32u* pDst, int len) {
    return combine<AddSaturated>(pSrc1, pSrc2, pDst, len);
}

// Sources and results of different types.
ZeqStatus zeqsAdd_16s32f(const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32f* pDst, int len) {
    return combine<AddToFloat>(pSrc1, pSrc2, pDst, len);
}
ZeqStatus zeqsSub_16s32f(const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32f* pDst, int len) {
    return combine<SubToFloat>(pSrc1, pSrc2, pDst, len);
}
ZeqStatus zeqsAdd_8u16u(const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq16u* pDst, int len) {
    return combine<AddBytes>(pSrc1, pSrc2, pDst, len);
}
ZeqStatus zeqsAdd_16s32s_I(const Zeq16s* pSrc, Zeq32s* pSrcDst, int len) {
    return combine<AddShort>(pSrc, pSrcDst, pSrcDst, len);
}

// 64-bit integers. Add gives zeros from 64 on, though two of the lowest value would still leave -1.
ZeqStatus zeqsAdd_64s_Sfs(const Zeq64s* pSrc1, const Zeq64s* pSrc2, Zeq64s* pDst, int len, int scaleFactor) {
    return scaled<Add>(pSrc1, pSrc2, pDst, len, scaleFactor < 64 ? scaleFactor : INT_MAX);
}
ZeqStatus zeqsAddC_64s_Sfs(const Zeq64s* pSrc, Zeq64s val, Zeq64s* pDst, Zeq32u len, int scaleFactor, ZeqRoundMode rndMode) {
    return addWithMode(pSrc, val, pDst, len, scaleFactor, rndMode);
}
ZeqStatus zeqsAddC_64u_Sfs(const Zeq64u* pSrc, Zeq64u val, Zeq64u* pDst, Zeq32u len, int scaleFactor, ZeqRoundMode rndMode) {
    return addWithMode(pSrc, val, pDst, len, scaleFactor, rndMode);
}
