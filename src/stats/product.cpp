// Dot products of floating-point vectors, and of 32-bit integers, which are summed as doubles.
#include "blocks/fpenv.h"
#include "blocks/parts.h"
#include "stats/sums.h"

namespace {

using namespace zeq;

// Elements in the precision of the result.
template <class R, class S> ZEQ_INLINE Vec<R> in(Vec<S> x) { return widened<Part<R>, Part<S>>(x); }

// The sum of the products. A real element meets both parts of a complex one.
template <class R, class A, class B> ZEQ_INLINE Vec<R> products(const A* src1, const B* src2, int len) {
    return sumOf<R>(len, [](auto a, auto b) {
        Vec<R> x = in<R, A>(a), y = in<R, B>(b);
        return isComplex<B> ? bothParts(x) * y : x * y;
    }, src1, src2);
}

// Two complex vectors: the products of like parts and those of unlike ones add up apart.
template <class R, class A, class B> requires isComplex<A>
ZEQ_INLINE Vec<R> products(const A* src1, const B* src2, int len) {
    struct Sums {
        Vec<R> like, unlike;
        ZEQ_INLINE Sums operator+(const Sums& s) const { return {like + s.like, unlike + s.unlike}; }
    };
    Sums sums = fold<lanes<R>, Rest::zeros, 2>(len, Sums{}, [](Sums sums, auto a, auto b) {
        Vec<R> x = in<R, A>(a), y = in<R, B>(b);
        return sums + Sums{x * y, x * swapParts(y)};
    }, plus, src1, src2);
    Vec<R> like = total<R>(sums.like), unlike = total<R>(sums.unlike);
    return Vec<R>{like[0] - like[1], unlike[0] + unlike[1]};
}

template <class R, class A, class B> ZeqStatus dotProduct(const A* src1, const B* src2, int len, R* result) {
    ZEQ_REQUIRE_VECTORS(len, src1, src2, single(result));
    storeGroup<1>(result, products<R>(src1, src2, len));
    return ZEQ_OK;
}

// The scaled forms round to nearest, whatever the caller has set.
template <class A>
ZeqStatus scaledProduct(const A* src1, const Zeq32s* src2, int len, Zeq32s* result, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src1, src2, single(result));
    ControlScope nearest(roundNearest, roundingField);
    putRounded(result, products<double>(src1, src2, len) * scaling(scaleFactor, -31, 93));
    return ZEQ_OK;
}

}  // namespace

#define PRODUCT(types, A, B, R)                                                                         \
    ZeqStatus zeqsDotProd_##types(const Zeq##A* pSrc1, const Zeq##B* pSrc2, int len, Zeq##R* pResult) { \
        return dotProduct(pSrc1, pSrc2, len, pResult);                                                  \
    }

PRODUCT(32f, 32f, 32f, 32f)
PRODUCT(32fc, 32fc, 32fc, 32fc)
PRODUCT(32f32fc, 32f, 32fc, 32fc)
PRODUCT(32f64f, 32f, 32f, 64f)
PRODUCT(32fc64fc, 32fc, 32fc, 64fc)
PRODUCT(32f32fc64fc, 32f, 32fc, 64fc)
PRODUCT(64f, 64f, 64f, 64f)
PRODUCT(64fc, 64fc, 64fc, 64fc)
PRODUCT(64f64fc, 64f, 64fc, 64fc)

ZeqStatus zeqsDotProd_32s_Sfs(const Zeq32s* pSrc1, const Zeq32s* pSrc2, int len, Zeq32s* pResult, int scaleFactor) {
    return scaledProduct(pSrc1, pSrc2, len, pResult, scaleFactor);
}
ZeqStatus zeqsDotProd_16s32s32s_Sfs(const Zeq16s* pSrc1, const Zeq32s* pSrc2, int len, Zeq32s* pResult,
                                    int scaleFactor) {
    return scaledProduct(pSrc1, pSrc2, len, pResult, scaleFactor);
}
