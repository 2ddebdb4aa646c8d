// The magnitude of complex doubles of any size.
#include <math.h>

#include "blocks/order.h"
#include "blocks/parts.h"
#include "vmath/kernel.h"

namespace {

using namespace zeq;

// x^2 in two parts, of which the first is exact: it comes from half of the digits.
struct Square {
    Vec<double> high, low;
    ZEQ_INLINE explicit Square(Vec<double> x) {
        Vec<double> most = (Vec<double>)((Vec<Zeq64u>)x & ~0ull << 27);
        high = most * most, low = (x - most) * (x + most);
    }
};

template <bool accurate> ZEQ_INLINE Vec<double> length(Vec<double> x, Vec<double> y) {
    if (!accurate) return root(x * x + y * y);
    Square a(x), b(y);
    Vec<double> sum = a.high + b.high;
    Vec<double> rest = larger(a.high, b.high) - sum + smaller(a.high, b.high) + (a.low + b.low);
    // One step of Newton's method, from what the square of the root leaves.
    Vec<double> near = larger(root(sum + rest), splat(__DBL_MIN__));
    Square back(near);
    return near + (sum - back.high - back.low + rest) * 0.5 / near;
}

template <bool accurate> struct Magnitude {
    ZEQ_INLINE Vec<double> fast(const Group<Zeq64fc, 2>& z) const {
        auto [re, im] = split(z);
        Vec<double> square = re * re + im * im;
        if (all((square >= 0x1p-960) & (square <= 0x1p1020))) [[likely]] return length<accurate>(re, im);

        // The others come in between by a power of 2.
        Vec<double> x = absolute(re), y = absolute(im), size = larger(x, y);
        Vec<double> factor = size > 0x1p500 ? 0x1p-600 : size < 0x1p-470 ? 0x1p600 : splat(1.);
        Vec<double> result = length<accurate>(x * factor, y * factor) / factor;
        return ((x == INFINITY) | (y == INFINITY)) ? INFINITY : result;
    }
};

}  // namespace

const VmathMagnitude zeq::VmathMagnitude_64fc = VmathVariants<Magnitude<false>, Magnitude<true>>();
