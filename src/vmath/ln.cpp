// The natural logarithm.
#include <limits>

#include "vmath/ln.h"

namespace {

using namespace zeq;

// Whatever is no positive normal number.
template <class T> struct Ln {
    using Bits = std::conditional_t<sizeof(T) == 4, Zeq32s, Zeq64s>;
    static constexpr Bits least = std::bit_cast<Bits>(std::numeric_limits<T>::min());
    static constexpr Bits infinity = std::bit_cast<Bits>(std::numeric_limits<T>::infinity());

    // least <= x < infinity, in one comparison
    ZEQ_INLINE auto regular(Vec<T> x) const {
        constexpr Bits lowest = std::numeric_limits<Bits>::min();
        return (Vec<Bits>)((Vec<std::make_unsigned_t<Bits>>)x - least + lowest) < infinity - least + lowest;
    }

    ZEQ_INLINE VmathStatus special(T x, T* y) const {
        if (x == 0) return put(y, -std::numeric_limits<T>::infinity()), VMATH_SINGULARITY;
        if (x < 0) return put(y, -std::numeric_limits<T>::quiet_NaN()), VMATH_DOMAIN;
        if (!(x < std::numeric_limits<T>::infinity())) return put(y, x + x), 0;
        return put(y, (T)logarithm(splat(x * 0x1p60), splat(-60.)).rounded()[0]), 0;
    }
};

struct Ln64f : Ln<double> {
    ZEQ_INLINE Vec<double> fast(Vec<double> x) const { return logarithm(x).rounded(); }
};

struct Ln32f : Ln<float> {
    ZEQ_INLINE Vec<float> fast(Vec<float> x) const {
        // x = (1 + r) * 2^k with r from -1/3 to 1/3
        constexpr int pivot = std::bit_cast<int>(2 / 3.f);
        constexpr auto ln2 = precise::split<float>(precise::ln2, 16);
        Vec<int> t = (Vec<int>)x - pivot;
        Vec<float> k = (Vec<float>)_mm_cvtepi32_ps((__m128i)(t >> 23));
        Vec<float> r = (Vec<float>)((t & 0x7FFFFF) + pivot) - 1;

        // With s = r / (2 + r), ln(1 + r) = 2s + 2/3 s^3 + 2/5 s^5 + ..., and 2s = r - rs
        Vec<float> s = r / (r + 2), z = s * s;
        Vec<float> curve = s * (z * ((0.3036519967f * z + 0.3995761078f) * z + 0.6666694947f) - r);
        Vec<float> high = k * ln2.high + r, lost = k * ln2.high - high + r;
        return high + (lost + k * ln2.low + curve);
    }
};

}  // namespace

const VmathUnary<Zeq32f> zeq::VmathLn_32f = vmathVariants<Zeq32f, Ln32f, Widened<Ln32f, Ln64f>>;
const VmathUnary<Zeq64f> zeq::VmathLn_64f = vmathVariants<Zeq64f, Ln64f>;
