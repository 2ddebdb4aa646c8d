// The phases of complex numbers.
#include "blocks/check.h"
#include "blocks/fpenv.h"
#include "blocks/order.h"
#include "convert/polar.h"
#include "vmath/trig_angle.h"

namespace {

using namespace zeq;

// The same direction in a handier size, for numbers that are too large, too small or nothing at all.
template <class V> __attribute__((noinline, cold)) Parts<Element<V>> resized(V re, V im) {
    using T = Element<V>;
    constexpr T infinity = std::numeric_limits<T>::infinity();
    V width = absolute(re), height = absolute(im), size = width + height, one = V{} + 1;
    V factor = (width == infinity) | (height == infinity) ? T(0) : size > 1 ? T(0x1p-3) : T(0x1p100);
    auto part = [=](V x) { return absolute(x) == infinity ? withSignOf(x, one) : x * factor; };
    // Zero lies to the right or, with a real part of -0, to the left. In double precision the sign of the
    // imaginary part counts on the left only.
    V none = sizeof(T) == 8 ? im + re : im;
    return {size == 0 ? withSignOf(re, one) : part(re), size == 0 ? none : part(im)};
}

template <class V> ZEQ_INLINE V phase(V re, V im) {
    constexpr Element<V> most = std::numeric_limits<Element<V>>::max() / 4, least = 16 / most;
    V size = absolute(re) + absolute(im);
    if (laneBits((size >= least) & (size <= most)) != (1 << lanes<Element<V>>) - 1) [[unlikely]] {
        auto [width, height] = resized(re, im);
        re = width, im = height;
    }
    return withSignOf(im, angleOf(re, absolute(im)));
}

template <class D, class... S> ZEQ_INLINE ZeqStatus phases(D* dst, int len, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    MxcsrScope scope(allMasked, allMasked);
    mapParts(dst, len, [](auto re, auto im) __attribute__((always_inline)) { return phase(re, im); }, src...);
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsPhase_32fc(const Zeq32fc* pSrc, Zeq32f* pDst, int len) { return phases(pDst, len, pSrc); }
ZeqStatus zeqsPhase_64fc(const Zeq64fc* pSrc, Zeq64f* pDst, int len) { return phases(pDst, len, pSrc); }
ZeqStatus zeqsPhase_32f(const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pDst, int len) { return phases(pDst, len, pSrcRe, pSrcIm); }
ZeqStatus zeqsPhase_64f(const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pDst, int len) { return phases(pDst, len, pSrcRe, pSrcIm); }
