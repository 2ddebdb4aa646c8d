// Conversions of integers to narrower ones: times 2^-scaleFactor, rounded, saturated.
#include "blocks/cast.h"
#include "blocks/check.h"
#include "blocks/map.h"

namespace {

using namespace zeq;

// E is the type of the lanes in which the elements are scaled.
template <class E, class S, class D>
ZeqStatus scaleDown(const S* src, D* dst, int len, ZeqRoundMode mode, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    constexpr int N = is24Bit<D> ? 4 : lanes<D>;
    using Scaled = std::conditional_t<is24Bit<D>, E, D>;
    if constexpr (sizeof(S) == sizeof(D))
        if (scaleFactor == 0)       // there is nothing to shift, and so no need for wider lanes
            return apply(dst, len, [](Vec<S> v) { return (Vec<D>)smaller(v, splat<S>(highest<D>)); }, src);
    withScale<E, Scaled>(scaleFactor, mode, [=](auto scale) {
        mapBy<N>(dst, len, [=](const Group<S, N>& group) {
            if constexpr (is24Bit<D>) return to24Bit<D>(scale(group));
            else if constexpr (sizeof(E) > sizeof(S)) return scale(allWidened<E, S>(group));
            else return scale(group);
        }, src);
    });
    return ZEQ_OK;
}

}  // namespace

// With the rounding of the caller's choice. From 64 bits, factors above 63 act as 63.
#define SCALE_DOWN(from, to, lanes, factor)                                                                  \
    ZeqStatus zeqsConvert_##from##to##_Sfs(const Zeq##from* pSrc, Zeq##to* pDst, int len, ZeqRoundMode mode, \
                                           int scaleFactor) {                                                \
        return scaleDown<Zeq##lanes>(pSrc, pDst, len, mode, factor);                                         \
    }

SCALE_DOWN(8u, 8s, 16s, scaleFactor)
SCALE_DOWN(16s, 8s, 16s, scaleFactor)
SCALE_DOWN(64s, 32s, 64s, std::min(scaleFactor, 63))

// Halves go to the even neighbour, and factors above 31 act as 31.
#define SCALE_DOWN_TO_NEAREST(from, to)                                                                      \
    ZeqStatus zeqsConvert_##from##to##_Sfs(const Zeq##from* pSrc, Zeq##to* pDst, int len, int scaleFactor) { \
        return scaleDown<Zeq##from>(pSrc, pDst, len, ZEQ_ROUND_NEAR, std::min(scaleFactor, 31));             \
    }

SCALE_DOWN_TO_NEAREST(32s, 16s)
SCALE_DOWN_TO_NEAREST(32s, 24s)
SCALE_DOWN_TO_NEAREST(32u, 24u)

ZeqStatus zeqsConvert_32s16s(const Zeq32s* pSrc, Zeq16s* pDst, int len) {
    return zeqsConvert_32s16s_Sfs(pSrc, pDst, len, 0);
}

ZeqStatus zeqsConvert_8s8u(const Zeq8s* pSrc, Zeq8u* pDst, int len) {
    return apply(pDst, len, [](Vec<Zeq8s> v) { return (Vec<Zeq8u>)larger(v, Vec<Zeq8s>{}); }, pSrc);
}
