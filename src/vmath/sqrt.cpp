// The square root of real numbers, correctly rounded in every type.
#include "blocks/integers.h"
#include "vmath/kernel.h"

namespace {

using namespace zeq;

template <class T> struct Sqrt {
    static constexpr bool keepsFlags = true;
    ZEQ_INLINE auto regular(Vec<T> x) const { return ~(x < 0); }
    ZEQ_INLINE Vec<T> fast(Vec<T> x) const { return root(x); }
    ZEQ_INLINE VmathStatus special(T, T*) const { return VMATH_DOMAIN; }      // fast() has given a NaN
};

template <class S, class D> ZeqStatus integerRoot(const S* src, D* dst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    NearestScope scope;

    // At the one end all results are 0, at the other saturated from 1 on.
    double factor = scaling(scaleFactor, isSigned<D> ? -15 : -16, 17);
    Vec<Zeq32s> signs = {};
    auto write = [&](auto rootOf) {
        mapBy<4>(dst, len, [&](Vec<S> v) {
            Vec<Zeq32s> x = widened<Zeq32s, S>(v);
            signs |= x;
            return saturated<D>(rootOf(x > 0 ? x : 0));
        }, src);
    };
    // Single precision tells every root of 16 bits from the halves between integers, up to 1448.
    if (sizeof(S) <= 2 && scaleFactor >= -2)
        write([=](Vec<Zeq32s> x) { return toIntegers(root(toFloats(x)) * (float)factor); });
    else if (scaleFactor == 0)
        write(wholeRoot);
    else
        write([=](Vec<Zeq32s> x) {
            return toIntegers(eachPart(toDoubles(x), [=](Vec<double> x) { return root(x) * factor; }));
        });
    return laneBits(signs) ? +ZEQ_WARN_ROOT_OF_NEGATIVE : +ZEQ_OK;
}

}  // namespace

const VmathUnary<Zeq32f> zeq::VmathSqrt_32f = VmathVariants<Sqrt<float>>();
const VmathUnary<Zeq64f> zeq::VmathSqrt_64f = VmathVariants<Sqrt<double>>();

ZEQ_UNARY(zeqsSqrt_32f, Zeq32f, vmathExport<VmathSqrtLA_32f, ZEQ_WARN_ROOT_OF_NEGATIVE>)
ZEQ_UNARY(zeqsSqrt_64f, Zeq64f, vmathExport<VmathSqrtLA_64f, ZEQ_WARN_ROOT_OF_NEGATIVE>)

ZEQ_UNARY_SCALED(zeqsSqrt_8u, Zeq8u, integerRoot)
ZEQ_UNARY_SCALED(zeqsSqrt_16u, Zeq16u, integerRoot)
ZEQ_UNARY_SCALED(zeqsSqrt_16s, Zeq16s, integerRoot)

ZeqStatus zeqsSqrt_32s16s_Sfs(const Zeq32s* pSrc, Zeq16s* pDst, int len, int scaleFactor) {
    return integerRoot(pSrc, pDst, len, scaleFactor);
}
