// Magnitudes, of complex elements or of separate parts.
#include "blocks/integers.h"
#include "blocks/order.h"
#include "complex/forms.h"
#include "complex/power.h"
#include "vmath/vmath.h"

namespace {

using namespace zeq;

template <class D, class... S> ZeqStatus magnitudes(D* dst, int len, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    mapBy<lanes<D>>(dst, len, [](const auto&... z) { return root(power(z...)); }, src...);
    return ZEQ_OK;
}

// The one function that takes parts of any size.
ZeqStatus magnitudes(Zeq64f* dst, int len, const Zeq64fc* src) {
    return VmathMagnitudeLA_64fc(src, dst, len);
}

// Integers are the exact root times 2^-scaleFactor, rounded to nearest, halves to the even neighbour.
template <class... S> ZeqStatus scaledMagnitudes(Zeq16s* dst, int len, int scaleFactor, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    NearestScope scope;
    // Negative factors scale the square, as far as the root is not saturated anyway. For the others, all
    // roots beyond 46340.4 are rounded alike.
    int up = -2 * std::clamp(scaleFactor, -15, 0);
    __m128i most = _mm_set1_epi32(up ? 1 << (30 - up) : 46340 * 46341), count = _mm_cvtsi32_si128(up);
    float quarter = (float)scaling(scaleFactor, 0, 20) / 4;
    auto scaledRoot = [=](Vec<Zeq32u> power) __attribute__((always_inline)) {
        auto square = (Vec<Zeq32s>)_mm_sll_epi32(_mm_min_epu32((__m128i)power, most), count);
        // Four times the root, where a remainder counts as 1 or -1: it lies on the same side of every half.
        Vec<Zeq32s> whole = wholeRoot(square), rest = square - whole * whole;
        return toIntegers(toFloats(whole * 4 - (rest > 0) + (rest < 0)) * quarter);
    };
    mapBy<8>(dst, len, [=](const auto&... z) __attribute__((always_inline)) {
        Wide<Zeq32u, 2> power = exactPower(z...);
        return pack<Zeq16s>(scaledRoot(power.part[0]), scaledRoot(power.part[1]));
    }, src...);
    return ZEQ_OK;
}

}  // namespace

ZEQ_TWO_FORMS(zeqsMagnitude_32f, zeqsMagnitude_32fc, Zeq32fc, Zeq32f, magnitudes)
ZEQ_TWO_FORMS(zeqsMagnitude_64f, zeqsMagnitude_64fc, Zeq64fc, Zeq64f, magnitudes)
ZEQ_TWO_FORMS(zeqsMagnitude_16s32f, zeqsMagnitude_16sc32f, Zeq16sc, Zeq32f, magnitudes)
ZEQ_TWO_FORMS(zeqsMagnitude_16s_Sfs, zeqsMagnitude_16sc_Sfs, Zeq16sc, Zeq16s, scaledMagnitudes, scaleFactor)

// The root in double precision decides how these are rounded.
ZeqStatus zeqsMagnitude_32sc_Sfs(const Zeq32sc* pSrc, Zeq32s* pDst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, pSrc, pDst);
    NearestScope scope;
    double factor = scaling(scaleFactor, -31, 33);
    mapBy<4>(pDst, len, [=](const Group<Zeq32sc, 4>& z) __attribute__((always_inline)) {
        auto scaledRoot = [=](Vec<Zeq32sc> two) __attribute__((always_inline)) {
            auto parts = toDoubles((Vec<Zeq32s>)two);
            Vec<double> size = root(power(Group<Zeq64fc, 2>{parts.part[0], parts.part[1]}));
            return smaller(size * factor, splat<double>(INT32_MAX));
        };
        return toIntegers(Group<double, 4>{scaledRoot(z.part[0]), scaledRoot(z.part[1])});
    }, pSrc);
    return ZEQ_OK;
}
