// Conversions to half precision: to the nearest value with halves to the even neighbour, or toward zero.
#include "blocks/check.h"
#include "blocks/fpenv.h"
#include "blocks/map.h"
#include "convert/cast.h"

namespace {

using namespace zeq;

// Four singles as halves in the lower parts of the lanes. Times 2^-112 a single has the exponent field
// of a half, and the product makes subnormal halves by itself.
template <bool nearest> ZEQ_INLINE __m128i toHalf(Vec<Zeq32f> v) {
    using Bits = Vec<Zeq32s>;
    Bits all = (Bits)v, magnitude = all & 0x7FFFFFFF;
    // What lies beyond the largest half becomes infinite if rounded to nearest, and that half otherwise, but
    // for infinity itself. 65536 has the exponent field of an infinite half.
    Bits most = (Bits)splat(0x1p16f);
    if constexpr (!nearest) most += (Bits)(magnitude < 0x7F800000);
    auto held = smaller((Vec<Zeq32f>)most, (Vec<Zeq32f>)magnitude);
    auto bits = (Vec<Zeq32u>)(held * 0x1p-112f);
    if constexpr (nearest) bits += 0xFFF + (bits >> 13 & 1);    // a NaN may grow into the sign
    auto half = nearest ? smaller(bits >> 13, splat<Zeq32u>(0x7FFF)) : bits >> 13 & 0x7FFF;
    return (__m128i)half | (__m128i)(all >> 16 & 0x8000);
}

template <bool nearest, class S> ZEQ_INLINE void toHalves(const S* src, Half* dst, int len) {
    mapBy<8>(dst, len, [](const Group<S, 8>& group) {
        Wide<Zeq32f, 2> v;
        if constexpr (std::is_same_v<S, Zeq32f>) v = group;
        else v = allWidened<Zeq32f, S>(group);
        return (Vec<Half>)_mm_packus_epi32(toHalf<nearest>(v.part[0]), toHalf<nearest>(v.part[1]));
    }, src);
}

template <class S> ZeqStatus toHalves(const S* src, Zeq16f* dst, int len, ZeqRoundMode mode) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(mode != ZEQ_ROUND_AWAY, ZEQ_ERR_ROUND_MODE);
    bool nearest = mode == ZEQ_ROUND_NEAR;
    unsigned rounding = nearest ? roundNearest : roundToZero;
    ControlScope word(rounding | allMasked, roundingField | flushToZero | allMasked);
    if (nearest) toHalves<true>(src, (Half*)dst, len);
    else toHalves<false>(src, (Half*)dst, len);
    return ZEQ_OK;
}

}  // namespace

#define TO_HALF(from)                                                                                       \
    ZeqStatus zeqsConvert_##from##16f(const Zeq##from* pSrc, Zeq16f* pDst, int len, ZeqRoundMode rndMode) { \
        return toHalves(pSrc, pDst, len, rndMode);                                                          \
    }

TO_HALF(16s)
TO_HALF(32f)
