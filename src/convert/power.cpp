// Squared magnitudes, of complex elements or of separate parts.
#include "blocks/forms.h"
#include "blocks/map.h"
#include "blocks/scale.h"
#include "convert/power.h"

namespace {

using namespace zeq;

template <class D, class... S> ZeqStatus powers(D* dst, int len, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    mapBy<lanes<D>>(dst, len, [](const auto&... z) { return power(z...); }, src...);
    return ZEQ_OK;
}

template <class... S> ZeqStatus scaledPowers(Zeq16s* dst, int len, int scaleFactor, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    withScale<Zeq32u, Zeq16s>(scaleFactor, ZEQ_ROUND_ZERO, [=](auto scale) {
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
ZeqStatus zeqsPowerSpectr_16s_Sfs(const Zeq16s* pSrcRe, const Zeq16s* pSrcIm, Zeq16s* pDst, int len, int scaleFactor) {
    return scaledPowers(pDst, len, scaleFactor, pSrcRe, pSrcIm);
}

ZeqStatus zeqsPowerSpectr_32fc(const Zeq32fc* pSrc, Zeq32f* pDst, int len) { return powers(pDst, len, pSrc); }
ZeqStatus zeqsPowerSpectr_64fc(const Zeq64fc* pSrc, Zeq64f* pDst, int len) { return powers(pDst, len, pSrc); }
ZeqStatus zeqsPowerSpectr_16sc32f(const Zeq16sc* pSrc, Zeq32f* pDst, int len) { return powers(pDst, len, pSrc); }
ZeqStatus zeqsPowerSpectr_16sc_Sfs(const Zeq16sc* pSrc, Zeq16s* pDst, int len, int scaleFactor) {
    return scaledPowers(pDst, len, scaleFactor, pSrc);
}
