// Conversions to types that hold every value of the source, and to single precision.
#include "blocks/cast.h"
#include "blocks/check.h"
#include "blocks/fpenv.h"
#include "blocks/lanes.h"
#include "blocks/map.h"

namespace {

using namespace zeq;

template <class S, class D> ZeqStatus widen(const S* src, D* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    // A register of the source at once, where it fills two of doubles.
    if constexpr (sizeof(D) == 8) mapBy<4>(dst, len, [](Vec<S> v) { return allWidened<D, S>(v); }, src);
    else mapBy<lanes<D>>(dst, len, [](Vec<S> v) { return widened<D, S>(v); }, src);
    return ZEQ_OK;
}

// Times 2^-scaleFactor. The factor goes as far as the multiplier and every product stay normal.
template <class S, class D> ZeqStatus widenScaled(const S* src, D* dst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    constexpr int most = std::numeric_limits<D>::max_exponent - 2, least = width<S> - 2 - most;
    const Vec<D> multiplier = powerOfTwo<D>(-std::clamp(scaleFactor, least, most));
    mapBy<lanes<D>>(dst, len, [=](Vec<S> v) { return widened<D, S>(v) * multiplier; }, src);
    return ZEQ_OK;
}

// Both halves of a 64-bit integer stand in the fractions of large doubles, exactly. Their sum is the only
// step that rounds.
ZEQ_INLINE Vec<Zeq64f> fromLongIntegers(Vec<Zeq64s> v) {
    __m128i upper = _mm_srli_epi64((__m128i)v, 32) ^ (__m128i)splat(0x1p84 + 0x1p63);
    __m128i lower = _mm_blend_epi16((__m128i)v, (__m128i)splat(0x1p52), 0xCC);
    Vec<Zeq64s> sum = (Vec<Zeq64s>)(((Vec<Zeq64f>)upper - (0x1p84 + 0x1p63 + 0x1p52)) + (Vec<Zeq64f>)lower);
    // Zero has no sign, however the sum is rounded.
    return (Vec<Zeq64f>)((sum & highest<Zeq64s>) | (v & lowest<Zeq64s>));
}

}  // namespace

#define WIDEN(from, to)                                                               \
    ZeqStatus zeqsConvert_##from##to(const Zeq##from* pSrc, Zeq##to* pDst, int len) { \
        return widen(pSrc, pDst, len);                                                \
    }

WIDEN(8s, 16s) WIDEN(16s, 32s) WIDEN(24s, 32s) WIDEN(24u, 32u)
WIDEN(8s, 32f) WIDEN(8u, 32f) WIDEN(16s, 32f) WIDEN(16u, 32f) WIDEN(24s, 32f) WIDEN(24u, 32f) WIDEN(32s, 32f)
WIDEN(32s, 64f) WIDEN(32f, 64f)

ZeqStatus zeqsConvert_16f32f(const Zeq16f* pSrc, Zeq32f* pDst, int len) {
    return widen((const Half*)pSrc, pDst, len);
}

#define WIDEN_SCALED(from, to)                                                                               \
    ZeqStatus zeqsConvert_##from##to##_Sfs(const Zeq##from* pSrc, Zeq##to* pDst, int len, int scaleFactor) { \
        return widenScaled(pSrc, pDst, len, scaleFactor);                                                    \
    }

WIDEN_SCALED(16s, 32f) WIDEN_SCALED(16s, 64f) WIDEN_SCALED(32s, 32f) WIDEN_SCALED(32s, 64f)

ZeqStatus zeqsConvert_64s64f(const Zeq64s* pSrc, Zeq64f* pDst, unsigned int len) {
    ZEQ_REQUIRE_VECTORS((int)len, pSrc, pDst);
    // Callers know this one to round as they told the x87 unit, whose two bits mean the same.
    unsigned short x87;
    __asm__ volatile("fnstcw %0" : "=m"(x87));
    ControlScope word((x87 & 0xC00) << 3 | allMasked, roundingField | allMasked);
    map(pDst, (int)len, fromLongIntegers, pSrc);
    return ZEQ_OK;
}

// What lies beyond single precision saturates, and a NaN gives the upper bound. The bounds are those of
// the decimal 3.402823466e38, a little below the largest single, which shows in directed rounding only.
ZeqStatus zeqsConvert_64f32f(const Zeq64f* pSrc, Zeq32f* pDst, int len) {
    ZEQ_REQUIRE_VECTORS(len, pSrc, pDst);
    ControlScope word(allMasked, allMasked);
    // Singles are compared as integers: as numbers, denormal ones become zeros where the caller has them taken for
    // that. Negative ones are the largest then, in the order of their magnitudes.
    Vec<Zeq64f> most = splat(3.402823466e38);
    __asm__("" : "+x"(most));  // rounded here and now, not by the compiler
    auto rule = [=, least = (Vec<Zeq32u>)narrow({{-most, -most}})](Group<Zeq64f, 4> v) {
        for (auto& part : v.part) part = smaller(part, most);
        return (Vec<Zeq32f>)smaller((Vec<Zeq32u>)narrow(v), least);
    };
    mapBy<4>(pDst, len, rule, pSrc);
    return ZEQ_OK;
}
