// The hyperbolic sine and cosine: half of e^|x| and half of e^-|x|, one less or plus the other.
#include <math.h>

#include "vmath/exp.h"

namespace {

using namespace zeq;

template <bool sine> struct Hyperbolic {
    static constexpr double overflow = 0x1.633ce8fb9f87ep+9;

    // Farther out e^-|x| counts for nothing, and soon is denormal.
    ZEQ_INLINE auto regular(Vec<double> x) const { return absolute(x) < 700; }

    ZEQ_INLINE Vec<double> fast(Vec<double> x) const {
        Vec<double> size = absolute(x);
        Scaled up = halved(exponential(size)), down = halved(exponential(-size));
        Vec<double> a = up.normal(), b = down.normal(), aLow = up.low * up.unit(), bLow = down.low * down.unit();
        if constexpr (sine) b = -b, bLow = -bLow;
        Vec<double> y = a + b;
        y += a - y + b + (aLow + bLow);
        if constexpr (!sine) return y;

        // Near 0 the two are too close to each other.
        Vec<double> z = x * x, series = splat(0.);
        for (int n = 13; n > 1; n -= 2) series = (series + 1) * z * (1. / (n * (n - 1)));
        return size < 0.25 ? x + x * series : withSignOf(x, y);
    }

    ZEQ_INLINE VmathStatus special(double x, double* y) const {
        Vec<double> size = absolute(splat(x)), result = size + size;        // an infinity or a NaN
        bool finite = x - x == 0, large = size[0] >= overflow;
        if (finite) result = splat(large ? INFINITY : halved(exponential(size)).toward(0x1p64));
        put(y, (sine ? withSignOf(splat(x), result) : result)[0]);
        return finite && large ? VMATH_OVERFLOW : 0;
    }

private:
    static ZEQ_INLINE Scaled halved(Scaled e) { return {e.y, e.low, e.k - (1ull << 52)}; }
};

}  // namespace

const VmathUnary<Zeq64f> zeq::VmathSinh_64f = VmathVariants<Hyperbolic<true>>();
const VmathUnary<Zeq64f> zeq::VmathCosh_64f = VmathVariants<Hyperbolic<false>>();
