// The product of two registers of elements, of any type, real or complex.
//
// Integer products are exact: they stand in lanes of twice the width, two registers of them, in the
// order of the elements. Every floating-point product, and then the sum or difference of two, is
// rounded to the elements' precision.
#pragma once

#include "blocks/parts.h"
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

// The products of the elements in the lower halves of two registers.
template <class T> constexpr auto lowProduct = [](Vec<T> a, Vec<T> b) {
    using E = Vec<ProductLane<T>>;
    __m128i x = (__m128i)a, y = (__m128i)b;
    if constexpr (sizeof(T) == 1) return (E)_mm_cvtepu8_epi16(x) * (E)_mm_cvtepu8_epi16(y);
    else return (E)_mm_madd_epi16(_mm_cvtepu16_epi32(x), _mm_cvtepu16_epi32(y));
};

// One imaginary part is too large by one, that of the square of the lowest value in both parts. It
// arrives as the lowest value, which no other product gives, and leaves as the highest.
template <class T> ZEQ_INLINE Wide<ProductLane<T>, 2> complexProduct(__m128i a, __m128i b) {
    using E = Vec<ProductLane<T>>;
    __m128i re, im;
    if constexpr (sizeof(T) == 4) {
        // ai * ~bi + ai is -ai * bi for every bi, even one whose negative has no room.
        __m128i flip = _mm_set1_epi32(0xFFFF0000);
        __m128i swapped = _mm_shufflehi_epi16(_mm_shufflelo_epi16(b, 0xB1), 0xB1);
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

// ---- Any type ----------------------------------------------------------------------------------

template <class T> ZEQ_INLINE auto product(Vec<T> a, Vec<T> b) {
    if constexpr (std::is_floating_point_v<Part<T>>) {
        if constexpr (isComplex<T>) return timesAbreast(a, b);
        else return a * b;
    } else {
        if constexpr (isComplex<T>) return complexProduct<T>((__m128i)a, (__m128i)b);
        else return realProduct<T>((__m128i)a, (__m128i)b);
    }
}

}  // namespace zeq
