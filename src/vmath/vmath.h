// Elementary functions over vectors, for the rest of the library:
//
//     zeq::VmathSinHA_64f(angles, angles, len);
//
// Each function exists in three variants, HA (the most accurate), LA and EP (the fastest), which may be
// one and the same kernel. The destination may be the source; any address and length will do. Results
// follow the caller's SSE rounding mode; no exception traps, whatever the caller's masks.
#pragma once

#include "blocks/api.h"

namespace zeq {

// What a kernel returns: 0, ZEQ_ERR_LENGTH or ZEQ_ERR_NULL (in this order, and nothing is written), or
// what the last element met that is out of the ordinary.
using VmathStatus = int;
enum {
    VMATH_OVERFLOW = ZEQ_WARN_OVERFLOW,
    VMATH_UNDERFLOW = ZEQ_WARN_UNDERFLOW,
    VMATH_SINGULARITY = 18,         // the logarithm of zero
    VMATH_DOMAIN = 19               // the logarithm of a negative number, the sine of an infinity
};

// The kernels of one function. Arguments are what comes before the length.
template <class... Arguments> struct VmathFunctionRecord {
    using Kernel = VmathStatus(Arguments..., int len);
    Kernel *kernelLA, *kernelHA, *kernelEP;
};
template <class T> using VmathUnary = VmathFunctionRecord<const T*, T*>;
using VmathPower = VmathFunctionRecord<const Zeq64f*, double, Zeq64f*>;

// Declares the record Vmath<name>_<code> and a function for each of its kernels.
#define VMATH_VARIANT(name, variant, code, parameters, ...)                                 \
    inline VmathStatus Vmath##name##variant##_##code parameters {                           \
        return Vmath##name##_##code.kernel##variant(__VA_ARGS__);                           \
    }
#define VMATH_FUNCTION(name, code, Record, parameters, ...)                                 \
    extern const Record Vmath##name##_##code __attribute__((visibility("hidden")));         \
    VMATH_VARIANT(name, LA, code, parameters, __VA_ARGS__)                                  \
    VMATH_VARIANT(name, HA, code, parameters, __VA_ARGS__)                                  \
    VMATH_VARIANT(name, EP, code, parameters, __VA_ARGS__)
#define VMATH_UNARY(name, code)                                                             \
    VMATH_FUNCTION(name, code, VmathUnary<Zeq##code>,                                       \
                   (const Zeq##code* pSrc, Zeq##code* pDst, int len), pSrc, pDst, len)

// The comments give the largest errors in units of the last place, over all elements, where the caller
// rounds to nearest; other rounding modes add up to 1.

// ---- Exponential and logarithm -----------------------------------------------------------------

VMATH_UNARY(Exp, 32f)               // 0.99, HA 0.51
VMATH_UNARY(Exp, 64f)               // 0.51, and 0.76 where the result is denormal
VMATH_UNARY(Ln, 32f)                // 0.995, HA 0.51
VMATH_UNARY(Ln, 64f)                // 0.75
VMATH_UNARY(Sinh, 64f)              // 0.54
VMATH_UNARY(Cosh, 64f)              // 0.51

// pSrc to the power of b, 0.52. Overflow and underflow are silent.
VMATH_FUNCTION(PowScalar, 64f, VmathPower, (const Zeq64f* pSrc, double b, Zeq64f* pDst, int len), pSrc, b, pDst, len)

// ---- Roots -------------------------------------------------------------------------------------

VMATH_UNARY(Cbrt, 32f)              // 0.51
VMATH_UNARY(Sqrt, 32f)              // 0.5, as the next
VMATH_UNARY(Sqrt, 64f)

// ---- Angles ------------------------------------------------------------------------------------

VMATH_UNARY(Sin, 32f)               // 1.6, HA 0.51
VMATH_UNARY(Sin, 64f)               // 1.6, in other rounding modes 2.9; HA 0.55
VMATH_UNARY(Cos, 32f)               // as the sine
VMATH_UNARY(Cos, 64f)               // as the sine
VMATH_UNARY(Atan, 32f)              // 1.2, HA 0.51
VMATH_UNARY(Atan, 64f)              // 1.2

// Sine and cosine at once, with the same results. Either destination may be the source.
template <class T> using VmathSinCos = VmathFunctionRecord<const T*, T*, T*>;
#define VMATH_SINCOS(code)                                                                  \
    VMATH_FUNCTION(SinCos, code, VmathSinCos<Zeq##code>,                                    \
                   (const Zeq##code* pSrc, Zeq##code* pDstSin, Zeq##code* pDstCos, int len), \
                   pSrc, pDstSin, pDstCos, len)
VMATH_SINCOS(32f)
VMATH_SINCOS(64f)

// ---- Magnitude ---------------------------------------------------------------------------------

// Of parts of any size, 1.2, in other rounding modes 2.4; HA 0.51. Infinite where either part is.
using VmathMagnitude = VmathFunctionRecord<const Zeq64fc*, Zeq64f*>;
VMATH_FUNCTION(Magnitude, 64fc, VmathMagnitude, (const Zeq64fc* pSrc, Zeq64f* pDst, int len), pSrc, pDst, len)

}  // namespace zeq
