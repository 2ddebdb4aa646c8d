// The exponential.
#include "vmath/exp.h"

namespace {

using namespace zeq;

// For both types: from `overflow` on the result is infinite, below -`normal` it is denormal, from `zero`
// down it is 0.

struct Exp32f {
    static constexpr float normal = 87.3365478515625f, overflow = 88.72283935546875f, zero = -103.27893829345703f;

    ZEQ_INLINE auto regular(Vec<float> x) const { return absolute(x) < normal; }

    ZEQ_INLINE Vec<float> fast(Vec<float> x) const {
        constexpr auto ln2 = precise::split<float>(precise::ln2, 12);
        Vec<float> n = nearest(x * (float)(1 / precise::ln2)), r = x - n * ln2.high - n * ln2.low;
        // The polynomial with the least largest error, 3e-9 of e^r.
        Vec<float> q = (((1.38144661e-3f * r + 8.36878043e-3f) * r + 4.16683942e-2f) * r + 0.166665201f) * r + 0.499999934f;
        Vec<float> y = q * (r * r) + r + 1;
        return (Vec<float>)((Vec<int>)y + ((Vec<int>)_mm_cvtps_epi32((__m128)n) << 23));
    }

    ZEQ_INLINE VmathStatus special(float x, float* y) const {
        if (x - x != 0) return put(y, x < 0 ? 0 : x + x), 0;
        double bounded = x <= zero ? -700 : x < 700 ? x : 700;
        put(y, (float)exponential(splat(bounded)).normal()[0]);
        return x >= overflow ? VMATH_OVERFLOW : x <= -normal ? VMATH_UNDERFLOW : 0;
    }
};

struct Exp64f {
    static constexpr double normal = 0x1.6232bdd7abcd2p+9, overflow = 0x1.62e42fefa39fp+9, zero = -0x1.74910d52d3052p+9;

    ZEQ_INLINE auto regular(Vec<double> x) const { return absolute(x) < normal; }

    ZEQ_INLINE Vec<double> fast(Vec<double> x) const { return exponential(x).normal(); }

    ZEQ_INLINE VmathStatus special(double x, double* y) const {
        if (x - x != 0) return put(y, x < 0 ? 0 : x + x), 0;
        if (x >= overflow) return put(y, __builtin_inf()), VMATH_OVERFLOW;
        if (x <= zero) return put(y, 0.0), VMATH_UNDERFLOW;
        put(y, exponential(splat(x)).toward(x < 0 ? 0x1p-64 : 0x1p64));
        return x < -normal ? VMATH_UNDERFLOW : 0;
    }
};

}  // namespace

const VmathUnary<Zeq32f> zeq::VmathExp_32f = vmathVariants<Zeq32f, Exp32f, Widened<Exp32f, Exp64f>>;
const VmathUnary<Zeq64f> zeq::VmathExp_64f = vmathVariants<Zeq64f, Exp64f>;
