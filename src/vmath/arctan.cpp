// The arctangent.
#include "vmath/trig_angle.h"

namespace {

using namespace zeq;

template <class T> struct Atan {
    // The function is odd: the angle is found for the magnitude and then takes the sign of x, so
    // -1 goes in as 1 and gives -pi/4.
    ZEQ_INLINE Vec<T> fast(Vec<T> x) const { return withSignOf(x, angleOf(splat(T(1)), absolute(x))); }
};

}  // namespace

const VmathUnary<Zeq32f> zeq::VmathAtan_32f =
    VmathVariants<Atan<float>, Widened<Atan<float>, Atan<double>>>();
const VmathUnary<Zeq64f> zeq::VmathAtan_64f = VmathVariants<Atan<double>>();

ZEQ_UNARY(zeqsArctan_32f, Zeq32f, vmathExport<VmathAtanLA_32f>)
ZEQ_UNARY(zeqsArctan_64f, Zeq64f, vmathExport<VmathAtanLA_64f>)
