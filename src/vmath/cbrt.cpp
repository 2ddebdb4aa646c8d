// The cube root.
#include "blocks/integers.h"
#include "vmath/kernel.h"

namespace {

using namespace zeq;

struct Cbrt32f {
    // What is smaller loses digits on the way.
    ZEQ_INLINE auto regular(Vec<float> x) const {
        Vec<float> size = absolute(x);
        return ((size >= 0x1p-100f) & (size <= highest<float>)) | (x == 0);
    }

    ZEQ_INLINE Vec<float> fast(Vec<float> x) const {
        // 1 / cbrt(x) to a tenth, from a third of the bit pattern; then to 2^-18, by the polynomial that
        // comes closest to (1 - h)^(-1/3).
        constexpr int guess = 0x54A1F000;
        Vec<float> size = absolute(x);
        Vec<float> third = toFloats((Vec<Zeq32s>)size) * (1 / 3.f);
        Vec<float> r = (Vec<float>)(guess - toIntegers(third));
        Vec<float> h = 1 - size * r * r * r;
        r += r * h * ((0.1747226537f * h + 0.2234914056f) * h + 0.3333274868f);

        // One step of Newton's method, with the cube in double precision.
        Vec<float> root = size * r * r;
        Group<double, 4> rest = widen(size), b = widen(root);
        for (int i = 0; i < 2; i++) rest.part[i] = b.part[i] * b.part[i] * b.part[i] - rest.part[i];
        return withSignOf(x, root - narrow(rest) * (r * r * (1 / 3.f)));    // this way round, 0 has no sign
    }

    ZEQ_INLINE VmathStatus special(float x, float* y) const {
        bool finite = x - x == 0;
        put(y, finite ? fast(splat(x * 0x1p90f))[0] * 0x1p-30f : x + x);
        return 0;
    }
};

ZeqStatus integerRoot(const Zeq32s* src, Zeq16s* dst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    NearestScope scope;
    double factor = scaling(scaleFactor, -16, 12);
    mapBy<4>(dst, len, [=](Vec<Zeq32s> x) {
        return saturated<Zeq16s>(toIntegers(Cbrt32f().fast(toFloats(x)) * (float)factor));
    }, src);
    return ZEQ_OK;
}

}  // namespace

const VmathUnary<Zeq32f> zeq::VmathCbrt_32f = VmathVariants<Cbrt32f>();

ZeqStatus zeqsCubrt_32f(const Zeq32f* pSrc, Zeq32f* pDst, int len) {
    return vmathExport<VmathCbrtLA_32f>(pSrc, pDst, len);
}
ZeqStatus zeqsCubrt_32s16s_Sfs(const Zeq32s* pSrc, Zeq16s* pDst, int len, int scaleFactor) {
    return integerRoot(pSrc, pDst, len, scaleFactor);
}
