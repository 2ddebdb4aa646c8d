// Products of two vectors, of a vector and a constant, and squares.
#include <algorithm>

#include "arith/product.h"
#include "arith/rounded.h"
#include "blocks/bytes.h"
#include "blocks/forms.h"
#include "blocks/lanes.h"
#include "blocks/map.h"
#include "blocks/parts.h"

namespace {

using namespace zeq;

// Product<T> names the lanes in which integer products stand exactly, and their largest magnitude,
// so that applyScaled knows what it has to bring down to T. For Zeq8u that is 255 * 255 = 65025 in
// lanes of Zeq16u. For floating-point types it is void.
template <class T> ZeqStatus multiply(const T* src1, const T* src2, T* dst, int len, int scaleFactor = 0) {
    auto rule = [](auto a, auto b) { return product<T>(a, b); };
    return applyScaled<Product<T>>(dst, len, scaleFactor, rule, src1, src2);
}

// Without a scale factor: short code of its own.
ZeqStatus multiplyUnscaled(const Zeq16s* src1, const Zeq16s* src2, Zeq16s* dst, int len) {
    auto rule = [](auto a, auto b) { return product<Zeq16s>(a, b); };
    return applyScaled<Product<Zeq16s>>(dst, len, 0, rule, src1, src2);
}

template <class T> ZeqStatus multiplyBy(const T* src, T val, T* dst, int len, int scaleFactor = 0) {
    auto rule = [c = splat(val)](auto a) { return product<T>(a, c); };
    return applyScaled<Product<T>>(dst, len, scaleFactor, rule, src);
}

// Complex integers come here too; squareComplex is for floating point.
template <class T> ZeqStatus square(const T* src, T* dst, int len, int scaleFactor = 0) {
    return applyScaled<Product<T>>(dst, len, scaleFactor, [](auto a) { return product<T>(a, a); }, src);
}

template <class C> ZeqStatus squareComplex(const C* src, C* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    mapBy<2 * lanes<C>>(dst, len, [](const auto& a) {
        auto [re, im] = split(a);
        // Doubling is exact short of overflow, so the imaginary part is rounded only once. For 3 +
        // 4i the parts are 9 - 16 = -7 and 12 + 12 = 24.
        auto cross = re * im;
        return join(re * re - im * im, cross + cross);
    }, src);
    return ZEQ_OK;
}

// Real floating-point constants: 1 copies bit for bit, and 0 clears whatever stands there.
template <class T> ZeqStatus multiplyByReal(const T* src, T val, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    // MoveBytes takes blocks that overlap in any way and returns at once if they are the same. In
    // the next case -0 counts as 0 too, and an infinity or a NaN in src becomes 0, where a
    // multiplication would give a NaN.
    if (val == 1) MoveBytes(src, dst, len * sizeof(T));
    else if (val == 0) SetFill(__m128i{}, dst, len * sizeof(T));
    else return multiplyBy(src, val, dst, len);
    return ZEQ_OK;
}

// The one integer product that goes through double precision: one of more than 53 bits is rounded to
// them first, to nearest as always.
ZeqStatus multiplyRounded(const Zeq32s* src1, const Zeq32s* src2, Zeq32s* dst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src1, src2, dst);
    // Beyond these limits nothing changes. At 63 even the largest product, 2^62, becomes 0.5,
    // which rounds to the even 0. At -32 even a product of 1 becomes 2^32, more than a Zeq32s
    // holds, and is saturated.
    Vec<Zeq64f> factor = powerOfTwo<Zeq64f>(-std::clamp(scaleFactor, -32, 63));
    // a * factor changes only the exponent and is exact, so double precision rounds just once, in
    // the product with b. With 3, 5 and a scale factor of 1, 1.5 * 5 = 7.5 becomes 8.
    mapToNearest<Zeq64f>(dst, len, [=](auto a, auto b) { return a * factor * b; }, src1, src2);
    return ZEQ_OK;
}

}  // namespace

ZEQ_BINARY(zeqsMul_32f, Zeq32f, multiply)
ZEQ_BINARY(zeqsMul_64f, Zeq64f, multiply)
ZEQ_BINARY(zeqsMul_32fc, Zeq32fc, multiply)
ZEQ_BINARY(zeqsMul_64fc, Zeq64fc, multiply)
ZEQ_BINARY(zeqsMul_16s, Zeq16s, multiplyUnscaled)
ZEQ_BINARY_SCALED(zeqsMul_8u, Zeq8u, multiply)
ZEQ_BINARY_SCALED(zeqsMul_16s, Zeq16s, multiply)
ZEQ_BINARY_SCALED(zeqsMul_16u, Zeq16u, multiply)
ZEQ_BINARY_SCALED(zeqsMul_32s, Zeq32s, multiplyRounded)
ZEQ_BINARY_SCALED(zeqsMul_16sc, Zeq16sc, multiply)
ZEQ_BINARY_SCALED(zeqsMul_32sc, Zeq32sc, multiply)

// Factors and products of different types.
ZeqStatus zeqsMul_8u16u(const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq16u* pDst, int len) {
    return apply(pDst, len, lowProduct<Zeq8u>, pSrc1, pSrc2);
}
ZeqStatus zeqsMul_16s32s_Sfs(const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32s* pDst, int len, int scaleFactor) {
    // lowProduct takes four elements at a time, as many as a register of Zeq32s holds. The largest
    // product, 2^30, fits without saturation, so only a negative scale factor can exceed the
    // range.
    return applyScaled<Product<Zeq16s>>(pDst, len, scaleFactor, lowProduct<Zeq16s>, pSrc1, pSrc2);
}
ZeqStatus zeqsMul_16s32f(const Zeq16s* pSrc1, const Zeq16s* pSrc2, Zeq32f* pDst, int len) {
    ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, pDst);
    mapBy<8>(pDst, len, [](auto a, auto b) {
        // These products are exact, but one of more than 24 significant bits is rounded on its way
        // to a float: 32767 * 32767 = 1073676289 has 30.
        auto [low, high] = product<Zeq16s>(a, b).part;
        return Wide<Zeq32f, 2>{toFloats(low), toFloats(high)};
    }, pSrc1, pSrc2);
    return ZEQ_OK;
}
ZeqStatus zeqsMul_16u16s_Sfs(const Zeq16u* pSrc1, const Zeq16s* pSrc2, Zeq16s* pDst, int len, int scaleFactor) {
    return applyScaled<UpTo<Zeq32s, 65535 * 32768>>(pDst, len, scaleFactor, [](auto a, auto b) {
        // Read without its sign, a negative s is too large by 65536, and the product by u * 65536:
        // that is u in the high half. For u = 3 and s = -2, 3 * 65534 has the halves 2 and 0xFFFA;
        // 2 - 3 makes the high one 0xFFFF, and together they are -6.
        __m128i u = (__m128i)a, s = (__m128i)b, tooMuch = _mm_srai_epi16(s, 15) & u;  // where s is negative
        return joinHalves<Zeq32s>(_mm_mullo_epi16(u, s), _mm_sub_epi16(_mm_mulhi_epu16(u, s), tooMuch));
    }, pSrc1, pSrc2);
}

ZeqStatus zeqsMul_32f32fc(const Zeq32f* pSrc1, const Zeq32fc* pSrc2, Zeq32fc* pDst, int len) {
    // Each real factor stands twice, beside both parts of its complex element. Without cross
    // terms, an infinity in one part can't disturb the other.
    auto rule = [](auto real, auto complex) { return _mm_unpacklo_ps(real, real) * complex; };
    return apply(pDst, len, rule, pSrc1, pSrc2);
}
ZeqStatus zeqsMul_32f32fc_I(const Zeq32f* pSrc, Zeq32fc* pSrcDst, int len) {
    return zeqsMul_32f32fc(pSrc, pSrcDst, pSrcDst, len);
}

ZEQ_CONSTANT(zeqsMulC_32f, Zeq32f, multiplyByReal)
ZEQ_CONSTANT(zeqsMulC_64f, Zeq64f, multiplyByReal)
ZEQ_CONSTANT(zeqsMulC_32fc, Zeq32fc, multiplyBy)
ZEQ_CONSTANT(zeqsMulC_64fc, Zeq64fc, multiplyBy)
ZEQ_CONSTANT_SCALED(zeqsMulC_8u, Zeq8u, multiplyBy)
ZEQ_CONSTANT_SCALED(zeqsMulC_16s, Zeq16s, multiplyBy)
ZEQ_CONSTANT_SCALED(zeqsMulC_16u, Zeq16u, multiplyBy)
ZEQ_CONSTANT_SCALED(zeqsMulC_32s, Zeq32s, multiplyBy)
ZEQ_CONSTANT_SCALED(zeqsMulC_16sc, Zeq16sc, multiplyBy)
ZEQ_CONSTANT_SCALED(zeqsMulC_32sc, Zeq32sc, multiplyBy)

ZeqStatus zeqsMulC_16s_I(Zeq16s val, Zeq16s* pSrcDst, int len) {
    auto rule = [c = splat(val)](auto a) { return product<Zeq16s>(a, c); };
    return applyScaled<Product<Zeq16s>>(pSrcDst, len, 0, rule, pSrcDst);
}

// The product is rounded to single precision and then to an integer, both to nearest.
ZeqStatus zeqsMulC_32f16s_Sfs(const Zeq32f* pSrc, Zeq32f val, Zeq16s* pDst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, pSrc, pDst);
    Vec<Zeq32f> factor = splat(val);
    // The scale goes into the constant once, not into every element. The limits keep the exponent
    // between -126 and 127, the normal numbers that powerOfTwo can make. With val = 10 and a scale
    // factor of 3, the factor is 1.25.
    if (scaleFactor != 0) factor *= powerOfTwo<Zeq32f>(-std::clamp(scaleFactor, -127, 126));
    mapToNearest<Zeq32f>(pDst, len, [=](auto x) { return x * factor; }, pSrc);
    return ZEQ_OK;
}

// What no Zeq32s holds becomes its lowest value.
ZeqStatus zeqsMulC_Low_32f16s(const Zeq32f* pSrc, Zeq32f val, Zeq16s* pDst, int len) {
    ZEQ_REQUIRE_VECTORS(len, pSrc, pDst);
    mapBy<8>(pDst, len, [=, c = splat(val)](auto x) {
        // Saturation comes after the conversion to 32 bits, so the two kinds of overflow differ:
        // 40000 becomes 32767, but 3e9 turns into the lowest Zeq32s first and ends as -32768.
        return pack<Zeq16s>(toIntegers(x.part[0] * c), toIntegers(x.part[1] * c));
    }, pSrc);
    return ZEQ_OK;
}

ZEQ_UNARY(zeqsSqr_32f, Zeq32f, square)
ZEQ_UNARY(zeqsSqr_64f, Zeq64f, square)
ZEQ_UNARY(zeqsSqr_32fc, Zeq32fc, squareComplex)
ZEQ_UNARY(zeqsSqr_64fc, Zeq64fc, squareComplex)
ZEQ_UNARY_SCALED(zeqsSqr_8u, Zeq8u, square)
ZEQ_UNARY_SCALED(zeqsSqr_16s, Zeq16s, square)
ZEQ_UNARY_SCALED(zeqsSqr_16u, Zeq16u, square)
ZEQ_UNARY_SCALED(zeqsSqr_16sc, Zeq16sc, square)
