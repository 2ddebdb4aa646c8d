// The exported functions of floating-point vectors.
#include "blocks/forms.h"
#include "vmath/vmath.h"

namespace {

// Checks the arguments, runs a kernel fixed at compile time over the whole vector and hands back
// its status. Logarithms and square roots take the same path, then turn the kernel's domain and
// singularity codes into warnings.
template <auto kernel, class T> ZeqStatus elementary(const T* src, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    return kernel(src, dst, len);
}

template <auto kernel, class T> ZeqStatus naturalLogarithm(const T* src, T* dst, int len) {
    ZeqStatus status = elementary<kernel>(src, dst, len);
    // A later element's code replaces an earlier one in the kernel, so {-1, 0} gives the warning
    // for zero, {0, -1} that for negatives.
    return status == zeq::VMATH_SINGULARITY ? +ZEQ_WARN_LOG_OF_ZERO
           : status == zeq::VMATH_DOMAIN    ? +ZEQ_WARN_LOG_OF_NEGATIVE
                                            : status;
}

template <auto kernel, class T> ZeqStatus squareRoot(const T* src, T* dst, int len) {
    ZeqStatus status = elementary<kernel>(src, dst, len);
    return status == zeq::VMATH_DOMAIN ? +ZEQ_WARN_ROOT_OF_NEGATIVE : status;
}

}  // namespace

ZEQ_UNARY(zeqsExp_32f, Zeq32f, elementary<zeq::VmathExpLA_32f>)
ZEQ_UNARY(zeqsExp_64f, Zeq64f, elementary<zeq::VmathExpLA_64f>)

ZEQ_UNARY(zeqsLn_32f, Zeq32f, naturalLogarithm<zeq::VmathLnLA_32f>)
ZEQ_UNARY(zeqsLn_64f, Zeq64f, naturalLogarithm<zeq::VmathLnLA_64f>)

ZEQ_UNARY(zeqsSqrt_32f, Zeq32f, squareRoot<zeq::VmathSqrtLA_32f>)
ZEQ_UNARY(zeqsSqrt_64f, Zeq64f, squareRoot<zeq::VmathSqrtLA_64f>)

ZeqStatus zeqsCubrt_32f(const Zeq32f* pSrc, Zeq32f* pDst, int len) {
    // Negative numbers have real cube roots, so no domain code needs translating.
    return elementary<zeq::VmathCbrtLA_32f>(pSrc, pDst, len);
}
