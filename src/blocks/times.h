// Registers of complex elements, multiplied as they are.
#pragma once

#include "blocks/vec.h"

namespace zeq {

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

// The complex product. Each of the four real products is rounded, then the sum or difference of two.
template <class V> ZEQ_INLINE V times(V a, V b) {
    return subtractAdd(a * realParts(b), swapParts(a) * imaginaryParts(b));
}
template <class V> ZEQ_INLINE V timesConjugate(V a, V b) {
    return subtractAdd(a * realParts(b), -(swapParts(a) * imaginaryParts(b)));
}

// swapParts() for long vectors: one instruction copies v and swaps its parts. In a chain of products that takes longer.
ZEQ_INLINE __m128 swappedCopy(__m128 v) { return (__m128)_mm_shuffle_epi32((__m128i)v, 0xB1); }
ZEQ_INLINE __m128d swappedCopy(__m128d v) { return (__m128d)_mm_shuffle_epi32((__m128i)v, 0x4E); }

// times() in that way.
template <class V> ZEQ_INLINE V timesAbreast(V a, V b) {
    return subtractAdd(a * realParts(b), swappedCopy(a) * imaginaryParts(b));
}

}  // namespace zeq
