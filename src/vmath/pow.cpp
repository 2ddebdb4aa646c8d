// Powers with one exponent for the whole vector: e^(b ln x), with ln x and the product in two doubles each.
#include <math.h>

#include "vmath/exp.h"
#include "vmath/ln.h"

namespace {

using namespace zeq;

// A number as the sum of two doubles, the second much the smaller.
struct DoubleDouble {
    Vec<double> high, low;
};

// a + b without an error, where a is 0 or the larger one.
ZEQ_INLINE DoubleDouble add(Vec<double> a, Vec<double> b) {
    Vec<double> sum = a + b;
    return {sum, a - sum + b};
}

// The 26 leading digits of x: products of two such numbers are exact.
ZEQ_INLINE Vec<double> leading(Vec<double> x) { return (Vec<double>)((Vec<Zeq64s>)x & ~0x7FFFFFFll); }

class PowScalar {
    double b;
    bool whole, odd;

public:
    // From 2^64 on every power is 1, 0 or infinite, and b an even number.
    explicit PowScalar(double exponent)
        : b(exponent > 0x1p64 ? 0x1p64 : exponent < -0x1p64 ? -0x1p64 : exponent),
          whole(nearest(splat(b))[0] == b),
          odd(whole && nearest(splat(b / 2))[0] != b / 2) {}

    // b ln x for positive normal numbers; for others x comes multiplied and with the exponent for that.
    template <class... Exponent> ZEQ_INLINE DoubleDouble logarithm(Vec<double> x, Exponent... exponent) const {
        Logarithm ln = zeq::logarithm(x, exponent...);
        Vec<double> u = ln.uHigh + ln.uLow;
        DoubleDouble first = add(ln.high, -0.5 * ln.uHigh * ln.uHigh), second = add(first.high, ln.uLow);
        Vec<double> low = first.low + second.low + ln.low - (ln.uHigh + 0.5 * ln.uLow) * ln.uLow +
                          ln.series<3, 9>() * (u * u * u);
        Vec<double> factor = splat(b), factorTop = leading(factor), top = leading(second.high);
        return {factorTop * top, (factor - factorTop) * top + factor * (second.high - top + low)};
    }

    ZEQ_INLINE auto regular(Vec<double> x) const {
        return isPositiveNormal<double>(x) & (absolute(logarithm(x).high) < 700);
    }

    ZEQ_INLINE Vec<double> fast(Vec<double> x) const {
        DoubleDouble power = logarithm(x);
        return exponential(power.high, power.low).normal();
    }

    ZEQ_INLINE VmathStatus special(double x, double* y) const {
        double size = absolute(splat(x))[0], result;
        if (b == 0 || x == 1) return put(y, 1.), 0;
        if (x != x || b != b) return put(y, x + b), 0;
        if (x < 0 && size < INFINITY && !whole) return put(y, double(-NAN)), VMATH_DOMAIN;
        if (size == 0 || size == INFINITY) {
            result = (size == 0) == (b < 0) ? INFINITY : 0;
        } else {
            bool small = size < 1;
            DoubleDouble power = logarithm(splat(small ? size * 0x1p60 : size), splat(small ? -60. : 0.));
            double high = power.high[0];
            result = high > 710    ? INFINITY
                     : high < -746 ? 0
                                   : exponential(power.high, power.low).toward(high < 0 ? 0x1p-64 : 0x1p64);
        }
        put(y, odd ? withSignOf(splat(x), splat(result))[0] : result);
        return size == 0 && b < 0 ? VMATH_DOMAIN : 0;
    }
};

VmathStatus power(const Zeq64f* pSrc, double b, Zeq64f* pDst, int len) {
    return vmathRun<2>(PowScalar(b), len, pSrc, pDst);
}

}  // namespace

const VmathPower zeq::VmathPowScalar_64f = {power, power, power};
