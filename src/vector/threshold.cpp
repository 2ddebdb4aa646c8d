// Thresholds on real elements. Which operand of a comparison comes first decides what becomes of NaNs
// and of zeros of either sign.
#include "blocks/bytes.h"
#include "blocks/check.h"
#include "blocks/fpenv.h"
#include "blocks/lanes.h"
#include "blocks/map.h"
#include "blocks/order.h"
#include "vector/threshold.h"

namespace {

using namespace zeq;

// ---- The rules, for a register x ---------------------------------------------------------------

// Elements below (above) the level become the level.
template <class T> auto atLeast(T level) {
    return [l = splat(level)](Vec<T> x) { return larger(x, l); };
}
template <class T> auto atMost(T level) {
    return [l = splat(level)](Vec<T> x) { return smaller(x, l); };
}

// Elements beyond a level become a value.
template <class T> auto belowTo(T level, T value) {
    return [l = splat(level), v = splat(value)](Vec<T> x) { return x >= l ? x : v; };
}
template <class T> auto aboveTo(T level, T value) {
    return [l = splat(level), v = splat(value)](Vec<T> x) { return x > l ? v : x; };
}
template <class T> auto outsideTo(T low, T lowValue, T high, T highValue) {
    return [l = splat(low), lv = splat(lowValue), h = splat(high), hv = splat(highValue)](Vec<T> x) {
        return x >= l ? x > h ? hv : x : lv;
    };
}

// Elements move toward zero, or away from it, to where their magnitude is the level.
template <class T> auto magnitudeAtMost(T level) {
    const T lowest = level == 0 ? 0 : 0 - level;    // 0 leaves nothing but 0, never -0
    return [l = splat(level), n = splat(lowest)](Vec<T> x) { return larger(smaller(x, l), n); };
}
template <class T> auto magnitudeAtLeast(T level) {
    return [l = splat(level)](Vec<T> x) {
        if constexpr (std::is_floating_point_v<T>) {
            __m128i sign = (__m128i)x & (__m128i)splat(T(-0.0));
            return (Vec<T>)((__m128i)larger(magnitude(x), l) | sign);
        } else {
            return x >= 0 ? larger(x, l) : smaller(x, -l);
        }
    };
}
template <class T> auto magnitudeBelowTo(T level, T value) {
    return [l = splat(level), v = splat(value)](Vec<T> x) { return magnitude(x) < l ? v : x; };
}

// ---- The checks --------------------------------------------------------------------------------

template <class T> ZeqStatus below(const T* src, T* dst, int len, T level) {
    return apply(dst, len, atLeast(level), src);
}
template <class T> ZeqStatus above(const T* src, T* dst, int len, T level) {
    return apply(dst, len, atMost(level), src);
}
template <class T> ZeqStatus beyond(const T* src, T* dst, int len, T level, ZeqCmpOp relOp) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(relOp == ZEQ_CMP_LESS || relOp == ZEQ_CMP_GREATER, ZEQ_ERR_VALUE);
    return relOp == ZEQ_CMP_LESS ? below(src, dst, len, level) : above(src, dst, len, level);
}

template <class T> ZeqStatus belowValue(const T* src, T* dst, int len, T level, T value) {
    return apply(dst, len, belowTo(level, value), src);
}
template <class T> ZeqStatus aboveValue(const T* src, T* dst, int len, T level, T value) {
    return apply(dst, len, aboveTo(level, value), src);
}
template <class T>
ZeqStatus outsideValues(const T* src, T* dst, int len, T low, T lowValue, T high, T highValue) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(!(low > high), ZEQ_ERR_LEVEL_ORDER);
    return apply(dst, len, outsideTo(low, lowValue, high, highValue), src);
}

template <class T> ZeqStatus nearerToZero(const T* src, T* dst, int len, T level) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(!(level < 0), ZEQ_ERR_NEGATIVE_LEVEL);
    if (level != 0) return apply(dst, len, magnitudeAtLeast(level), src);
    MoveBytes(src, dst, len * sizeof(T));
    return ZEQ_OK;
}
template <class T> ZeqStatus fartherFromZero(const T* src, T* dst, int len, T level) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(!(level < 0), ZEQ_ERR_NEGATIVE_LEVEL);
    return apply(dst, len, magnitudeAtMost(level), src);
}
template <class T> ZeqStatus nearerToZeroValue(const T* src, T* dst, int len, T level, T value) {
    return apply(dst, len, magnitudeBelowTo(level, value), src);
}

// The reciprocals, of elements whose magnitude was raised to the level. Division by zero and the like
// are part of the job, so no exception reaches the caller.
template <class T> ZeqStatus inverse(const T* src, T* dst, int len, T level) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(!(level < 0), ZEQ_ERR_NEGATIVE_LEVEL);
    MxcsrScope quiet(allMasked, allMasked);
    const Vec<T> one = splat(T(1));
    // A level that is no number makes every single-precision result none either; in double precision
    // it counts as zero. Of singles, no other level does, even where the caller takes denormals for zero.
    bool raises = level > 0;
    if constexpr (sizeof(T) == 4) raises = bits<Zeq32u>(level) << 1 != 0;
    if (raises)
        return apply(dst, len, [=, raised = magnitudeAtLeast(level)](Vec<T> x) { return one / raised(x); }, src);
    auto zeros = one < one;
    map(dst, len, [&](Vec<T> x) { return zeros |= x == 0, one / x; }, src);
    return any(zeros) ? ZEQ_WARN_INVERSE_OF_ZERO : ZEQ_OK;
}

}  // namespace

#define TWO_LEVELS(name, T, ...)                                                                                       \
    ZeqStatus name(const T* pSrc, T* pDst, int len, T levelLT, T valueLT, T levelGT, T valueGT) {                      \
        return __VA_ARGS__(pSrc, pDst, len, pushed(levelLT), pushed(valueLT), pushed(levelGT), pushed(valueGT));       \
    }                                                                                                                  \
    ZeqStatus name##_I(T* pSrcDst, int len, T levelLT, T valueLT, T levelGT, T valueGT) {                              \
        return __VA_ARGS__(pSrcDst, pSrcDst, len, pushed(levelLT), pushed(valueLT), pushed(levelGT), pushed(valueGT)); \
    }

#define THRESHOLDS(T)                                                        \
    ZEQ_LEVEL(zeqsThreshold_LT_##T, Zeq##T, below)                               \
    ZEQ_LEVEL(zeqsThreshold_GT_##T, Zeq##T, above)                               \
    TWO_LEVELS(zeqsThreshold_LTValGTVal_##T, Zeq##T, outsideValues)          \
    ZEQ_LEVEL(zeqsThreshold_LTAbs_##T, Zeq##T, nearerToZero)                     \
    ZEQ_LEVEL(zeqsThreshold_GTAbs_##T, Zeq##T, fartherFromZero)                  \
    ZEQ_LEVEL_VALUE(zeqsThreshold_LTAbsVal_##T, Zeq##T, nearerToZeroValue)

THRESHOLDS(16s)
THRESHOLDS(32s)
THRESHOLDS(32f)
THRESHOLDS(64f)

#define THRESHOLDS_BUT_32S(T)                                                \
    ZEQ_LEVEL_RELATION(zeqsThreshold_##T, Zeq##T, beyond)                        \
    ZEQ_LEVEL_VALUE(zeqsThreshold_LTVal_##T, Zeq##T, belowValue)                 \
    ZEQ_LEVEL_VALUE(zeqsThreshold_GTVal_##T, Zeq##T, aboveValue)

THRESHOLDS_BUT_32S(16s)
THRESHOLDS_BUT_32S(32f)
THRESHOLDS_BUT_32S(64f)

ZEQ_LEVEL(zeqsThreshold_LTInv_32f, Zeq32f, inverse)
ZEQ_LEVEL(zeqsThreshold_LTInv_64f, Zeq64f, inverse)
