// The square root, correctly rounded.
#include "vmath/frame.h"

namespace {

using namespace zeq;

template <class T> struct Sqrt {
    ZEQ_INLINE auto regular(Vec<T> x) const { return ~(x < 0); }

    ZEQ_INLINE Vec<T> fast(Vec<T> x) const {
        if constexpr (sizeof(T) == 4) return (Vec<T>)_mm_sqrt_ps((__m128)x);
        else return (Vec<T>)_mm_sqrt_pd((__m128d)x);
    }

    // The result is a NaN already.
    ZEQ_INLINE VmathStatus special(T, T*) const { return VMATH_DOMAIN; }
};

}  // namespace

const VmathUnary<Zeq32f> zeq::VmathSqrt_32f = vmathVariants<Zeq32f, Sqrt<float>>;
const VmathUnary<Zeq64f> zeq::VmathSqrt_64f = vmathVariants<Zeq64f, Sqrt<double>>;
