// The product of two registers of elements, of any type, real or complex.
//
// Integer products are exact: they stand in lanes of twice the width, two registers of them, in the
// order of the elements. Every floating-point product, and then the sum or difference of two, is
// rounded to the elements' precision.
#pragma once

#include "blocks/scale.h"

namespace zeq {

// The lanes that hold a product of two integers T, or a part of it where T is complex, and its largest
// magnitude.
template <class T> struct ProductOf { using type = void; };
template <> struct ProductOf<Zeq8u> { using type = UpTo<Zeq16u, 255 * 255>; };
template <> struct ProductOf<Zeq16s> { using type = UpTo<Zeq32s, 1 << 30>; };
template <> struct ProductOf<Zeq16u> { using type = UpTo<Zeq32u, 65535u * 65535u>; };
template <> struct ProductOf<Zeq32s> { using type = UpTo<Zeq64s, 1ll << 62>; };
template <> struct ProductOf<Zeq16sc> { using type = Zeq32s; };
template <> struct ProductOf<Zeq32sc> { using type = Zeq64s; };
template <class T> using Product = typename ProductOf<T>::type;
template <class T> using ProductLane = typename ExactRange<Product<T>>::Lanes;

// ---- Integers ----------------------------------------------------------------------------------

// Lanes of 16 bits, from the low and the high halves of their products.
template <class E> ZEQ_INLINE Wide<E, 2> joinHalves(__m128i low, __m128i high) {
    return {{(Vec<E>)_mm_unpacklo_epi16(low, high), (Vec<E>)_mm_unpackhi_epi16(low, high)}};
}

template <class T> ZEQ_INLINE Wide<ProductLane<T>, 2> realProduct(__m128i a, __m128i b) {
    using E = Vec<ProductLane<T>>;
    if constexpr (sizeof(T) == 1) {
        __m128i zero = _mm_setzero_si128();
        return {{(E)_mm_unpacklo_epi8(a, zero) * (E)_mm_unpacklo_epi8(b, zero),
                 (E)_mm_unpackhi_epi8(a, zero) * (E)_mm_unpackhi_epi8(b, zero)}};
    } else if constexpr (sizeof(T) == 2) {
        __m128i high = isSigned<T> ? _mm_mulhi_epi16(a, b) : _mm_mulhi_epu16(a, b);
        return joinHalves<ProductLane<T>>(_mm_mullo_epi16(a, b), high);
    } else {
        return {{(E)_mm_mul_epi32(_mm_unpacklo_epi32(a, a), _mm_unpacklo_epi32(b, b)),
                 (E)_mm_mul_epi32(_mm_unpackhi_epi32(a, a), _mm_unpackhi_epi32(b, b))}};
    }
}

// One imaginary part is too large by one, that of the square of the lowest value in both parts. It
// arrives as the lowest value, which no other product gives, and leaves as the highest.
template <class T> ZEQ_INLINE Wide<ProductLane<T>, 2> complexProduct(__m128i a, __m128i b) {
    using E = Vec<ProductLane<T>>;
    __m128i re, im;
    if constexpr (sizeof(T) == 4) {
        // ai * ~bi + ai is -ai * bi for every bi, even one whose negative has no room.
        __m128i flip = _mm_set1_epi32(0xFFFF0000), swapped = _mm_slli_epi32(b, 16) | _mm_srli_epi32(b, 16);
        re = _mm_add_epi32(_mm_madd_epi16(a, _mm_xor_si128(b, flip)), _mm_srai_epi32(a, 16));
        im = _mm_madd_epi16(a, swapped);
    } else {
        __m128i ai = _mm_srli_epi64(a, 32), bi = _mm_srli_epi64(b, 32);
        re = _mm_sub_epi64(_mm_mul_epi32(a, b), _mm_mul_epi32(ai, bi));
        im = _mm_add_epi64(_mm_mul_epi32(a, bi), _mm_mul_epi32(ai, b));
    }
    im ^= (__m128i)((E)im == lowest<ProductLane<T>>);
    if constexpr (sizeof(T) == 4) return {{(E)_mm_unpacklo_epi32(re, im), (E)_mm_unpackhi_epi32(re, im)}};
    else return {{(E)_mm_unpacklo_epi64(re, im), (E)_mm_unpackhi_epi64(re, im)}};
}

// ---- Floating point ----------------------------------------------------------------------------

// (re, re), (im, im) and (im, re) of every complex element.
ZEQ_INLINE __m128 realParts(__m128 v) { return _mm_moveldup_ps(v); }
ZEQ_INLINE __m128d realParts(__m128d v) { return _mm_movedup_pd(v); }
ZEQ_INLINE __m128 imaginaryParts(__m128 v) { return _mm_movehdup_ps(v); }
ZEQ_INLINE __m128d imaginaryParts(__m128d v) { return _mm_unpackhi_pd(v, v); }
ZEQ_INLINE __m128 swapParts(__m128 v) { return _mm_shuffle_ps(v, v, 0xB1); }
ZEQ_INLINE __m128d swapParts(__m128d v) { return _mm_shuffle_pd(v, v, 1); }

// Subtracts b from the real parts and adds it to the imaginary ones.
ZEQ_INLINE __m128 subtractAdd(__m128 a, __m128 b) { return _mm_addsub_ps(a, b); }
ZEQ_INLINE __m128d subtractAdd(__m128d a, __m128d b) { return _mm_addsub_pd(a, b); }

ZEQ_INLINE __m128d conjugate(__m128d v) { return (__m128d)((__m128i)v ^ _mm_set_epi64x(lowest<Zeq64s>, 0)); }

// ---- Any type ----------------------------------------------------------------------------------

template <class T> ZEQ_INLINE auto product(Vec<T> a, Vec<T> b) {
    if constexpr (std::is_floating_point_v<Part<T>>) {
        if constexpr (isComplex<T>) return subtractAdd(a * realParts(b), swapParts(a) * imaginaryParts(b));
        else return a * b;
    } else {
        if constexpr (isComplex<T>) return complexProduct<T>((__m128i)a, (__m128i)b);
        else return realProduct<T>((__m128i)a, (__m128i)b);
    }
}

}  // namespace zeq
