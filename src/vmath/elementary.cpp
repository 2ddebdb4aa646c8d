// The exported functions of floating-point vectors.
#include "blocks/forms.h"
#include "vmath/vmath.h"

namespace {

template <auto kernel, class T> ZeqStatus elementary(const T* src, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    return kernel(src, dst, len);
}

}  // namespace

ZEQ_UNARY(zeqsExp_32f, Zeq32f, elementary<zeq::VmathExpLA_32f>)
ZEQ_UNARY(zeqsExp_64f, Zeq64f, elementary<zeq::VmathExpLA_64f>)
