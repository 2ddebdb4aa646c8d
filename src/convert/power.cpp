// Squared magnitudes, of complex elements or of separate parts.
#include "blocks/forms.h"
#include "blocks/map.h"
#include "blocks/parts.h"
#include "blocks/scale.h"

namespace {

using namespace zeq;

// Computes re * re + im * im along two paths. Floating-point parts are multiplied and added
// directly, whereas 16-bit parts first form an exact unsigned 32-bit sum, which then becomes a
// float or is scaled to 16 bits. The exported functions only reorder their arguments for powers()
// or scaledPowers(), where the type of the registers selects the overload.
template <class V> ZEQ_INLINE V power(V re, V im) { return re * re + im * im; }
ZEQ_INLINE Vec<Zeq32f> power(const Group<Zeq32fc, 4>& z) { auto [re, im] = split(z); return power(re, im); }
ZEQ_INLINE Vec<Zeq64f> power(const Group<Zeq64fc, 2>& z) { auto [re, im] = split(z); return power(re, im); }

// Of 16-bit parts exactly: the sum fits 32 bits without a sign.
ZEQ_INLINE Vec<Zeq32u> exactPower(Vec<Zeq16sc> z) {
    // The largest sum comes from both parts at -32768: 2^30 + 2^30 = 2^31, which is right only
    // when read as unsigned.
    return (Vec<Zeq32u>)_mm_madd_epi16((__m128i)z, (__m128i)z);
}
ZEQ_INLINE Wide<Zeq32u, 2> exactPower(const Group<Zeq16sc, 8>& z) {
    return {{exactPower(z.part[0]), exactPower(z.part[1])}};
}
ZEQ_INLINE Wide<Zeq32u, 2> exactPower(Vec<Zeq16s> re, Vec<Zeq16s> im) { return exactPower(join(re, im)); }

// As a float. One sum looks negative to the conversion, 2^31, and that only in its sign.
ZEQ_INLINE Vec<Zeq32f> power(Vec<Zeq16sc> z) {
    // Sums above 2^24 may be rounded by the conversion.
    return (Vec<Zeq32f>)((Vec<Zeq32s>)_mm_cvtepi32_ps((__m128i)exactPower(z)) & INT32_MAX);
}
// A step yields four floats, so only the four pairs in the first joined register count.
ZEQ_INLINE Vec<Zeq32f> power(Vec<Zeq16s> re, Vec<Zeq16s> im) { return power(join(re, im).part[0]); }

template <class D, class... S> ZeqStatus powers(D* dst, int len, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    // The step is as many elements as one register of results holds, 4 floats or 2 doubles, which
    // the group sizes of the power() overloads must match.
    mapBy<lanes<D>>(dst, len, [](const auto&... z) { return power(z...); }, src...);
    return ZEQ_OK;
}

template <class... S> ZeqStatus scaledPowers(Zeq16s* dst, int len, int scaleFactor, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    // Fractions are dropped: parts 3 and 4 give 25, and with a factor of 1 the 12.5 becomes 12.
    withScale<Zeq32u, Zeq16s>(scaleFactor, ZEQ_ROUND_ZERO, [=](auto scale) {
        // Eight elements a step, since two registers of 32-bit sums narrow to one of 16-bit
        // results.
        mapBy<8>(dst, len, [=](const auto&... z) { return scale(exactPower(z...)); }, src...);
    });
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsPowerSpectr_32f(const Zeq32f* pSrcRe, const Zeq32f* pSrcIm, Zeq32f* pDst, int len) {
    return powers(pDst, len, pSrcRe, pSrcIm);
}
ZeqStatus zeqsPowerSpectr_64f(const Zeq64f* pSrcRe, const Zeq64f* pSrcIm, Zeq64f* pDst, int len) {
    return powers(pDst, len, pSrcRe, pSrcIm);
}
ZeqStatus zeqsPowerSpectr_16s32f(const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq32f* pDst, int len) {
    return powers(pDst, len, pSrcRe, pSrcIm);
}
ZeqStatus zeqsPowerSpectr_16s_Sfs(const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq16s* pDst, int len,
                                  int scaleFactor) {
    return scaledPowers(pDst, len, scaleFactor, pSrcRe, pSrcIm);
}

ZeqStatus zeqsPowerSpectr_32fc(const Zeq32fc* pSrc, Zeq32f* pDst, int len) { return powers(pDst, len, pSrc); }
ZeqStatus zeqsPowerSpectr_64fc(const Zeq64fc* pSrc, Zeq64f* pDst, int len) { return powers(pDst, len, pSrc); }
ZeqStatus zeqsPowerSpectr_16sc32f(const Zeq16sc* pSrc, Zeq32f* pDst, int len) { return powers(pDst, len, pSrc); }
ZeqStatus zeqsPowerSpectr_16sc_Sfs(const Zeq16sc* pSrc, Zeq16s* pDst, int len, int scaleFactor) {
    return scaledPowers(pDst, len, scaleFactor, pSrc);
}
