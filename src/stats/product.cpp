// Dot products of floating-point vectors, and of 32-bit integers, which are summed as doubles.
#include "blocks/fpenv.h"
#include "blocks/parts.h"
#include "blocks/times.h"
#include "stats/sums.h"

namespace {

using namespace zeq;

// Elements in the precision of the result.
template <class R, class S> ZEQ_INLINE Vec<R> in(Vec<S> x) { return widened<Part<R>, Part<S>>(x); }

template <class R, class A, class B> ZEQ_INLINE Vec<R> products(const A* src1, const B* src2, int len) {
    return sumOf<R>(len, [](auto a, auto b) { return in<R, A>(a) * in<R, B>(b); }, src1, src2);
}

// A real element meets both parts of a complex one. The complex ones fill two registers.
template <class R, class A, class B> requires(isComplex<B> && !isComplex<A>)
ZEQ_INLINE Vec<R> products(const A* src1, const B* src2, int len) {
    return sumOf<R, lanes<Part<R>>>(len, [](auto a, const auto& b) {
        auto x = in<R, A>(a);
        auto twice = join(x, x);
        if constexpr (sizeof(R) == sizeof(B)) return twice.part[0] * b.part[0] + twice.part[1] * b.part[1];
        else return twice.part[0] * widen(b).part[0] + twice.part[1] * widen(b).part[1];
    }, src1, src2);
}

// Two complex vectors: the products of like parts and those of unlike ones add up apart. Sums have to wait for
// themselves, and the registers hold four: the unlike products of three steps come together first.
template <class R, class A, class B> requires isComplex<A>
ZEQ_INLINE Vec<R> products(const A* src1, const B* src2, int len) {
    constexpr int N = lanes<R>, steps = 3;
    Vec<R> like[steps] = {}, unlike = {};
    int i = 0;
    for (; i <= len - steps * N; i += steps * N) {
        Vec<R> together;
        each<steps>([&](int k) __attribute__((always_inline)) {
            Vec<R> x = in<R, A>(loadGroup<N>(src1 + i + k * N)), y = in<R, B>(loadGroup<N>(src2 + i + k * N));
            Vec<R> product = x * swappedCopy(y);
            together = k == 0 ? product : together + product;
            like[k] += x * y;
            __asm__("" : "+x"(like[k]), "+x"(together));    // before the next step, or registers run short
        });
        unlike += together;
    }
    auto add = [&]<int n>(std::integral_constant<int, n>) __attribute__((always_inline)) {
        Vec<R> x = in<R, A>(loadGroup<n>(src1 + i)), y = in<R, B>(loadGroup<n>(src2 + i));
        like[0] += x * y, unlike += x * swappedCopy(y), i += n;
    };
    while (i <= len - N) add(std::integral_constant<int, N>());
    if (i < len) add(std::integral_constant<int, 1>());
    Vec<R> alike = total<R>(like[0] + (like[1] + like[2])), others = total<R>(unlike);
    return Vec<R>{alike[0] - alike[1], others[0] + others[1]};
}

// Sums lose digits as they grow. So a long vector is taken in parts, whose sums meet as doubles.
// `dotProduct` is the export that this is a part of.
constexpr int longest = 4096;
template <auto dotProduct, class R, class A, class B>
__attribute__((noinline)) void longProduct(const A* src1, const B* src2, int len, R* result) {
    Vec<double> sum{};
    inParts<longest>(len, [&](int count, const A* part1, const B* part2) {
        R product{};
        dotProduct(part1, part2, count, &product);
        sum += widened<double, Part<R>>(loadGroup<1>(&product));
    }, src1, src2);
    putFloats(result, sum);
}

template <auto dotProduct, class R, class A, class B>
ZEQ_INLINE ZeqStatus product(const A* src1, const B* src2, int len, R* result) {
    ZEQ_REQUIRE_VECTORS(len, src1, src2, single(result));
    if (len > longest) longProduct<dotProduct>(src1, src2, len, result);
    else storeGroup<1>(result, products<R>(src1, src2, len));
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
        return product<zeqsDotProd_##types>(pSrc1, pSrc2, len, pResult);                                \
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

ZeqStatus zeqsDotProd_32s_Sfs(const Zeq32s* pSrc1, const Zeq32s* pSrc2, int len, Zeq32s* pResult,
                              int scaleFactor) {
    return scaledProduct(pSrc1, pSrc2, len, pResult, scaleFactor);
}
ZeqStatus zeqsDotProd_16s32s32s_Sfs(const Zeq16s* pSrc1, const Zeq32s* pSrc2, int len, Zeq32s* pResult,
                                    int scaleFactor) {
    return scaledProduct(pSrc1, pSrc2, len, pResult, scaleFactor);
}
