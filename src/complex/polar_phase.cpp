// Phases, of complex elements or of separate parts.
#include <math.h>

#include "blocks/integers.h"
#include "blocks/order.h"
#include "blocks/parts.h"
#include "complex/forms.h"
#include "vmath/trig_angle.h"

namespace {

using namespace zeq;

// ---- Floats ------------------------------------------------------------------------------------

// What angleOf() takes without overflow or underflow.
template <class T> constexpr T mostSize = highest<T> / 4;
template <class T> constexpr T leastSize = 16 / mostSize<T>;

// The same directions, where a number is too large, too small or nothing at all.
template <class V> __attribute__((noinline, cold)) Parts<Lane<V>> resized(V re, V im) {
    using T = Lane<V>;
    V width = absolute(re), height = absolute(im), size = width + height, one = splat(T(1));
    V factor = size > mostSize<T> ? T(0x1p-3) : size < leastSize<T> ? T(0x1p100) : one;
    factor = ((width == INFINITY) | (height == INFINITY)) ? T(0) : factor;
    auto part = [=](V x) { return absolute(x) == INFINITY ? withSignOf(x, one) : x * factor; };
    // Zero lies to the right or, with a real part of -0, to the left. To the right, the sign of its
    // imaginary part is lost in double precision.
    V none = withSignOf(sizeof(T) == 8 ? (V)((__m128i)re & (__m128i)im) : im, V{});
    auto zero = (re == 0) & (im == 0);      // the sum of two denormals may be 0 as well
    return {zero ? withSignOf(re, one) : part(re), zero ? none : part(im)};
}

template <class V> ZEQ_INLINE V phase(V re, V im) {
    using T = Lane<V>;
    V size = absolute(re) + absolute(im);
    if (!all((size >= leastSize<T>) & (size <= mostSize<T>))) [[unlikely]] {
        auto [width, height] = resized(re, im);
        re = width, im = height;
    }
    return withSignOf(im, angleOf(re, absolute(im)));
}
ZEQ_INLINE Vec<float> phase(const Group<Zeq32fc, 4>& z) { auto [re, im] = split(z); return phase(re, im); }
ZEQ_INLINE Vec<double> phase(const Group<Zeq64fc, 2>& z) { auto [re, im] = split(z); return phase(re, im); }

// ---- 16-bit parts ------------------------------------------------------------------------------

// As floats. The phase of 0 is that of 1.
ZEQ_INLINE Parts<float> direction(Vec<Zeq16sc> z) {
    auto both = (Vec<Zeq32s>)z;
    return {toFloats((both << 16 >> 16) - (both == 0)), toFloats(both >> 16)};
}
ZEQ_INLINE Parts<float> direction(Vec<Zeq16s> re, Vec<Zeq16s> im) { return direction(join(re, im).part[0]); }

ZEQ_INLINE Vec<float> phaseOf(const Parts<float>& z) {
    return withSignOf(z.im, angleOf(z.re, absolute(z.im)));
}
ZEQ_INLINE Vec<float> phase(Vec<Zeq16sc> z) { return phaseOf(direction(z)); }
ZEQ_INLINE Vec<float> phase(Vec<Zeq16s> re, Vec<Zeq16s> im) { return phaseOf(direction(re, im)); }

// Rounded once.
ZEQ_INLINE Vec<float> exactPhaseOf(const Parts<float>& z) {
    auto re = widen(z.re), im = widen(absolute(z.im));
    return withSignOf(z.im, narrow({angleOf(re.part[0], im.part[0]), angleOf(re.part[1], im.part[1])}));
}

// To within 0.0712.
ZEQ_INLINE Vec<float> roughPhaseOf(const Parts<float>& z) {
    return withSignOf(z.im, (float)(precise::pi / 2) * (1 - z.re / (absolute(z.re) + absolute(z.im))));
}

// ---- The functions -----------------------------------------------------------------------------

template <class D, class... S> ZeqStatus phases(D* dst, int len, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    MxcsrScope scope(allMasked, allMasked);
    auto rule = [](const auto&... z) __attribute__((always_inline)) { return phase(z...); };
    mapOnce<lanes<D>>(dst, len, rule, src...);
    return ZEQ_OK;
}

template <class... S> ZeqStatus scaledPhases(Zeq16s* dst, int len, int scaleFactor, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    if (scaleFactor >= 2) return zeqsZero_16s(dst, len);
    MxcsrScope scope(allMasked, allMasked);
    float factor = (float)scaling(scaleFactor, -60, 1);

    if (scaleFactor < -28) {                // halves away from zero
        mapOnce<4>(dst, len, [=](const auto&... z) __attribute__((always_inline)) {
            Vec<float> x = halfFurther<float>(exactPhaseOf(direction(z...)) * factor), most = splat(0x1p16f);
            return saturated<Zeq16s>((Vec<Zeq32s>)_mm_cvttps_epi32(larger(smaller(x, most), -most)));
        }, src...);
        return ZEQ_OK;
    }
    // Without a scale a quarter of a turn is 2 in every rounding mode.
    const float quarter = scaleFactor == 0 ? 2 : float(precise::pi / 2) * factor;
    auto rounded = [=](const Parts<float>& z, Vec<float> phase) __attribute__((always_inline)) {
        return saturated<Zeq16s>(toIntegers(z.re == 0 ? withSignOf(z.im, splat(quarter)) : phase));
    };
    // The others are rough then, but for the last three at most, which fill no step.
    int rough = scaleFactor == 0 ? len / 4 * 4 : 0;
    mapOnce<4>(dst, rough, [=](const auto&... z) __attribute__((always_inline)) {
        auto to = direction(z...);
        return rounded(to, roughPhaseOf(to));
    }, src...);
    mapOnce<4>(dst + rough, len - rough, [=](const auto&... z) __attribute__((always_inline)) {
        auto to = direction(z...);
        return rounded(to, phaseOf(to) * factor);
    }, src + rough...);
    return ZEQ_OK;
}

}  // namespace

ZEQ_TWO_FORMS(zeqsPhase_32f, zeqsPhase_32fc, Zeq32fc, Zeq32f, phases)
ZEQ_TWO_FORMS(zeqsPhase_64f, zeqsPhase_64fc, Zeq64fc, Zeq64f, phases)
ZEQ_TWO_FORMS(zeqsPhase_16s32f, zeqsPhase_16sc32f, Zeq16sc, Zeq32f, phases)
ZEQ_TWO_FORMS(zeqsPhase_16s_Sfs, zeqsPhase_16sc_Sfs, Zeq16sc, Zeq16s, scaledPhases, scaleFactor)
