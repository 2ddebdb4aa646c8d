// Squared magnitudes, of complex elements or of separate parts.
#include "blocks/map.h"
#include "blocks/scale.h"
#include "complex/forms.h"
#include "complex/power.h"

namespace {

using namespace zeq;

// Adds the squares of the two parts of each number. The pack of sources holds either one complex
// vector or two vectors of parts, and the type of the registers picks the overload of power() or
// exactPower(). Float results are stored as they come, while 16-bit ones start from exact 32-bit
// sums.
template <class D, class... S> ZeqStatus powers(D* dst, int len, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    mapBy<lanes<D>>(dst, len, [](const auto&... z) { return power(z...); }, src...);
    return ZEQ_OK;
}

template <class... S> ZeqStatus scaledPowers(Zeq16s* dst, int len, int scaleFactor, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    // Rounding happens just once, on the exact sum.
    withScale<Zeq32u, Zeq16s>(scaleFactor, ZEQ_ROUND_ZERO, [=](auto scale) {
        mapBy<8>(dst, len, [=](const auto&... z) { return scale(exactPower(z...)); }, src...);
    });
    return ZEQ_OK;
}

}  // namespace

ZEQ_TWO_FORMS(zeqsPowerSpectr_32f, zeqsPowerSpectr_32fc, Zeq32fc, Zeq32f, powers)
ZEQ_TWO_FORMS(zeqsPowerSpectr_64f, zeqsPowerSpectr_64fc, Zeq64fc, Zeq64f, powers)
ZEQ_TWO_FORMS(zeqsPowerSpectr_16s32f, zeqsPowerSpectr_16sc32f, Zeq16sc, Zeq32f, powers)
ZEQ_TWO_FORMS(zeqsPowerSpectr_16s_Sfs, zeqsPowerSpectr_16sc_Sfs, Zeq16sc, Zeq16s, scaledPowers, scaleFactor)
