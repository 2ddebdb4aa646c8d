// Normalize, (x - vSub) / vDiv, and absolute values.
#include <math.h>

#include <algorithm>

#include "arith/rounded.h"
#include "blocks/forms.h"
#include "blocks/lanes.h"

namespace {

using namespace zeq;

// ---- Normalize: every form multiplies by the rounded reciprocal of vDiv ------------------------

template <class T> ZeqStatus normalize(const T* src, T* dst, int len, T vSub, Part<T> vDiv) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    // Zero and subnormal divisors are refused, so the reciprocal can't overflow: the smallest
    // normal single, 2^-126, gives 2^126. The negated comparison lets a NaN through, which then
    // spreads to the results.
    ZEQ_REQUIRE(!(fabs(vDiv) < std::numeric_limits<Part<T>>::min()), ZEQ_ERR_ZERO_DIVISOR);
    // vDiv is real even where T is complex: its reciprocal fills every lane and scales both parts
    // alike, while sub holds a real and an imaginary part by turns.
    map(dst, len, [sub = splat(vSub), factor = splat(1 / vDiv)](auto x) { return (x - sub) * factor; }, src);
    return ZEQ_OK;
}

// The type of vSub picks the overload, so normalizeScaled needs no case for complex elements.
// Every 16-bit integer is exact as a single.
ZEQ_INLINE Vec<Zeq32f> asFloats(Zeq16s x) { return splat<Zeq32f>(x); }
ZEQ_INLINE Vec<Zeq32f> asFloats(Zeq16sc x) { return splat(Zeq32fc{(Zeq32f)x.re, (Zeq32f)x.im}); }

template <class T>
ZeqStatus normalizeScaled(const T* src, T* dst, int len, T vSub, int vDiv, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(vDiv != 0, ZEQ_ERR_ZERO_DIVISOR);
    // 2^-127 is 0 here. So is all that can't lift a difference to a half.
    Zeq32f reciprocal = 1 / (Zeq32f)vDiv, scale = powerOfTwo<Zeq32f>(-std::clamp(scaleFactor, -127, 127))[0];
    // Differences of 16-bit integers reach 65535 at most, and 65535 * 2^-17 is just below 0.5. A
    // scale of 0 makes such results 0 in every rounding mode, also in one that would round them up
    // to 1. The test multiplies in double precision because the product may be too small for a
    // normal single.
    if (fabs((Zeq64f)reciprocal * scale) < 0x1p-17) scale = 0;
    mapRounded<Zeq32f>(dst, len, [sub = asFloats(vSub), r = splat(reciprocal), s = splat(scale)](auto x) {
        // The difference is exact. s is finite, so a difference of 0 stays 0 however large the
        // scale. With x = 100, vSub = 20, vDiv = 8 and a scale factor of 1: 80 * 0.125 * 0.5 = 5.
        return (x - sub) * r * s;
    }, src);
    return ZEQ_OK;
}

// ---- Absolute values ---------------------------------------------------------------------------

template <class T> ZeqStatus absolute(const T* src, T* dst, int len) {
    // The register type alone tells magnitude whether it holds integers or floating-point numbers.
    return apply(dst, len, [](Vec<T> x) { return magnitude(x); }, src);
}

}  // namespace

ZEQ_UNARY(zeqsAbs_16s, Zeq16s, absolute)
ZEQ_UNARY(zeqsAbs_32s, Zeq32s, absolute)
ZEQ_UNARY(zeqsAbs_32f, Zeq32f, absolute)
ZEQ_UNARY(zeqsAbs_64f, Zeq64f, absolute)

#define NORMALIZE(name, T)                                                   \
    ZeqStatus name(const T* pSrc, T* pDst, int len, T vSub, Part<T> vDiv) {  \
        return normalize(pSrc, pDst, len, pushed(vSub), pushed(vDiv));       \
    }                                                                        \
    ZeqStatus name##_I(T* pSrcDst, int len, T vSub, Part<T> vDiv) {          \
        return normalize(pSrcDst, pSrcDst, len, pushed(vSub), pushed(vDiv)); \
    }
#define NORMALIZE_SCALED(name, T)                                                                  \
    ZeqStatus name##_Sfs(const T* pSrc, T* pDst, int len, T vSub, int vDiv, int scaleFactor) {     \
        return normalizeScaled(pSrc, pDst, len, vSub, vDiv, scaleFactor);                          \
    }                                                                                              \
    ZeqStatus name##_ISfs(T* pSrcDst, int len, T vSub, int vDiv, int scaleFactor) {                \
        return normalizeScaled(pSrcDst, pSrcDst, len, vSub, vDiv, scaleFactor);                    \
    }

NORMALIZE(zeqsNormalize_32f, Zeq32f)
NORMALIZE(zeqsNormalize_64f, Zeq64f)
NORMALIZE(zeqsNormalize_32fc, Zeq32fc)
NORMALIZE(zeqsNormalize_64fc, Zeq64fc)
NORMALIZE_SCALED(zeqsNormalize_16s, Zeq16s)
NORMALIZE_SCALED(zeqsNormalize_16sc, Zeq16sc)
