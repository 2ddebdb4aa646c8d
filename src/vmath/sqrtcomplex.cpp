// The principal square root of complex numbers. Its larger part is sqrt((|x| + |x + iy|) / 2), the other
// |y| over twice that. The larger is the real part unless x is negative; the imaginary part has the sign
// of y, where -0 counts as positive.
#include <math.h>

#include "blocks/integers.h"
#include "blocks/order.h"
#include "blocks/parts.h"
#include "vmath/kernel.h"

namespace {

using namespace zeq;

template <class C> struct SqrtComplex {
    using T = Part<C>;
    static constexpr int N = lanes<T>;
    static constexpr bool single = sizeof(T) == 4, keepsFlags = true;

    // Where the squares of both parts are normal numbers, or too small to count.
    static constexpr T least = single ? 0x1p-50 : 0x1p-480, most = single ? 0x1p63 : 0x1p511;

    ZEQ_INLINE auto regular(const Group<C, N>& z) const {
        auto [re, im] = split(z);
        Vec<T> size = larger(absolute(re), absolute(im));
        return ((size >= least) & (size <= most)) | (size == 0);
    }

    ZEQ_INLINE Group<C, N> fast(const Group<C, N>& z) const {
        auto [re, im] = split(z);
        return rootOf(re, im, largerPart(re, im));
    }

    // The larger part of the others comes in between by a power of 4.
    ZEQ_INLINE VmathStatus special(C z, C* y) const {
        Vec<T> re = splat(z.re), im = splat(z.im), size = larger(absolute(re), absolute(im));
        if (absolute(im)[0] == INFINITY) return put(y, {absolute(im)[0], z.im}), 0;
        constexpr T down = single ? 0x1p-33 : 0x1p-257, up = single ? 0x1p50 : 0x1p300;
        T factor = size[0] > 1 ? down : up;
        auto root = rootOf(re, im, largerPart(re * factor * factor, im * factor * factor) / factor).part[0];
        return put(y, {root[0], root[1]}), 0;
    }

private:
    static ZEQ_INLINE Vec<T> largerPart(Vec<T> re, Vec<T> im) {
        return root((absolute(re) + root(re * re + im * im)) * T(0.5));
    }
    static ZEQ_INLINE Group<C, N> rootOf(Vec<T> re, Vec<T> im, Vec<T> larger) {
        Vec<T> smaller = absolute(im) / (larger == 0 ? 1 : larger + larger);
        return join(re < 0 ? smaller : larger, withSignOf((Vec<T>)(im < 0), re < 0 ? larger : smaller));
    }
};

template <class C> ZeqStatus complexRoot(const C* src, C* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    return vmathRun<SqrtComplex<C>::N>(SqrtComplex<C>(), len, src, dst);
}

// ---- 16-bit parts ------------------------------------------------------------------------------

// Both take the parts of four elements and their squared magnitude, which fits its lane as an unsigned
// number, and give the parts of the roots without the sign.

// Scale factor 0: the magnitude is rounded to an integer, and its sum and difference with the real part
// halved to one, upwards.
ZEQ_INLINE Parts<Zeq32s> unscaledRoot(Vec<Zeq32s> re, Vec<Zeq32s> square) {
    Vec<Zeq32s> size = wholeRoot((Vec<Zeq32s>)_mm_min_epu32((__m128i)square, _mm_set1_epi32(INT32_MAX)));
    auto halfRoot = [](Vec<Zeq32s> sum) { return toIntegers(root(toFloats((sum + 1) >> 1))); };
    return {halfRoot(size + re), halfRoot(size - re)};
}

// The others, in double precision. `factor` is 2^(-1 - 2 scaleFactor).
ZEQ_INLINE Parts<Zeq32s> scaledRoot(Vec<Zeq32s> re, Vec<Zeq32s> square, double factor) {
    // 2^31 looks negative, and what saturates has to fit 32 bits.
    Group<double, 4> size = eachPart(toDoubles(square), [](Vec<double> x) { return root(absolute(x)); });
    auto rootOf = [=](Vec<double> sum) { return smaller(root(sum * factor), splat(0x1p16)); };
    Group<double, 4> x = toDoubles(re);
    return {toIntegers({rootOf(size.part[0] + x.part[0]), rootOf(size.part[1] + x.part[1])}),
            toIntegers({rootOf(size.part[0] - x.part[0]), rootOf(size.part[1] - x.part[1])})};
}

ZeqStatus integerRoot(const Zeq16sc* src, Zeq16sc* dst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    MxcsrScope scope(allMasked, allMasked);         // the caller's rounding mode decides
    auto write = [=](auto rootOf) {
        mapBy<4>(dst, len, [=](Vec<Zeq16sc> v) {
            Vec<Zeq32s> z = (Vec<Zeq32s>)v, negative = z >> 31;
            auto [re, im] = rootOf(z << 16 >> 16, (Vec<Zeq32s>)_mm_madd_epi16((__m128i)v, (__m128i)v));
            return join(saturated<Zeq16s>(re), saturated<Zeq16s>((im ^ negative) - negative)).part[0];
        }, src);
    };
    // From factor 9 on everything is 0, and from -24 down saturated.
    double factor = scaleFactor > 8 ? 0 : scaling(2 * std::max(scaleFactor, -24) + 1, -47, 17);
    if (scaleFactor == 0) write(unscaledRoot);
    else write([=](auto re, auto square) { return scaledRoot(re, square, factor); });
    return ZEQ_OK;
}

}  // namespace

ZEQ_UNARY(zeqsSqrt_32fc, Zeq32fc, complexRoot)
ZEQ_UNARY(zeqsSqrt_64fc, Zeq64fc, complexRoot)
ZEQ_UNARY_SCALED(zeqsSqrt_16sc, Zeq16sc, integerRoot)
