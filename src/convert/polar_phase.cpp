// The phases of complex numbers.
#include "blocks/check.h"
#include "blocks/order.h"
#include "convert/polar.h"
#include "vmath/integers.h"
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

// ---- 16-bit parts ------------------------------------------------------------------------------

// The parts as floats. The phase of 0 is that of 1.
ZEQ_INLINE Parts<float> direction(Vec<Zeq16sc> z) {
    Vec<Zeq32s> both = (Vec<Zeq32s>)z, re = (both << 16 >> 16) - (both == 0), im = both >> 16;
    return {_mm_cvtepi32_ps((__m128i)re), _mm_cvtepi32_ps((__m128i)im)};
}

ZEQ_INLINE Vec<float> phase(Vec<Zeq16sc> z) {
    auto [re, im] = direction(z);
    return withSignOf(im, angleOf(re, absolute(im)));
}

// Rounded once.
ZEQ_INLINE Vec<float> exactPhase(Vec<Zeq16sc> z) {
    auto [re, im] = direction(z);
    Group<double, 4> x = widen(re), y = widen(absolute(im));
    for (int i : {0, 1}) x.part[i] = angleOf(x.part[i], y.part[i]);
    return withSignOf(im, narrow(x));
}

// To within 0.07.
ZEQ_INLINE Vec<float> roughPhase(Vec<Zeq16sc> z) {
    auto [re, im] = direction(z);
    return withSignOf(im, (float)(precise::pi / 2) * (1 - re / (absolute(re) + absolute(im))));
}

// ---- The functions -----------------------------------------------------------------------------

template <class D, class... S> ZEQ_INLINE ZeqStatus phases(D* dst, int len, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    MxcsrScope scope(allMasked, allMasked);
    mapParts(dst, len, [](auto... z) __attribute__((always_inline)) { return phase(z...); }, src...);
    return ZEQ_OK;
}

template <class... S> ZEQ_INLINE ZeqStatus scaledPhases(Zeq16s* dst, int len, int scaleFactor, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    if (scaleFactor >= 2) return zeqsZero_16s(dst, len);
    MxcsrScope scope(allMasked, allMasked);
    float factor = (float)scaling(scaleFactor, -60, 1);
    auto packed = [](__m128i x) { return (Vec<Zeq16s>)_mm_packs_epi32(x, x); };

    if (scaleFactor < -28) {                // halves away from zero
        mapParts(dst, len, [=](auto z) __attribute__((always_inline)) {
            Vec<float> x = exactPhase(z) * factor;
            Vec<float> size = smaller(absolute(x) + 0.5f, Vec<float>{} + 0x1p16f);
            return packed(_mm_cvttps_epi32(withSignOf(x, size)));
        }, src...);
        return ZEQ_OK;
    }
    // Unscaled phases are rough, but for the last three at most, which fill no step.
    int rough = scaleFactor == 0 ? len / 4 * 4 : 0;
    mapParts(dst, rough, [=](auto z) __attribute__((always_inline)) {
        return packed(_mm_cvtps_epi32(roughPhase(z)));
    }, src...);
    mapParts(dst + rough, len - rough, [=](auto z) __attribute__((always_inline)) {
        return packed(_mm_cvtps_epi32((phase(z) * factor)));
    }, src + rough...);
    return ZEQ_OK;
}

}  // namespace

ZEQ_OF_PARTS(zeqsPhase_32f, Zeq32f, Zeq32f, phases)
ZEQ_OF_PARTS(zeqsPhase_64f, Zeq64f, Zeq64f, phases)
ZEQ_OF_PARTS(zeqsPhase_16s32f, Zeq16s, Zeq32f, phases)
ZEQ_OF_PARTS_SCALED(zeqsPhase_16s_Sfs, Zeq16s, Zeq16s, scaledPhases)
ZEQ_OF_COMPLEX(zeqsPhase_32fc, Zeq32fc, Zeq32f, phases)
ZEQ_OF_COMPLEX(zeqsPhase_64fc, Zeq64fc, Zeq64f, phases)
ZEQ_OF_COMPLEX(zeqsPhase_16sc32f, Zeq16sc, Zeq32f, phases)
ZEQ_OF_COMPLEX_SCALED(zeqsPhase_16sc_Sfs, Zeq16sc, Zeq16s, scaledPhases)
