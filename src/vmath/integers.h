// What the integer forms of elementary functions share.
#pragma once

#include <algorithm>
#include <type_traits>

#include "blocks/fpenv.h"
#include "blocks/map.h"
#include "vmath/lanes.h"

namespace zeq {

// Conversions to integers round to nearest, and nothing traps, whatever the caller has set.
struct NearestScope : MxcsrScope {
    NearestScope() : MxcsrScope(roundNearest | allMasked, roundingField | allMasked) {}
};

// 2^-scaleFactor, where factors beyond the bounds give the same results as these.
inline double scaling(int scaleFactor, int least, int most) {
    return bits<double>((Zeq64s)(1023 - std::clamp(scaleFactor, least, most)) << 52);
}

// ---- 32-bit lanes, where the conversions from and to floating point are -------------------------

// The first four lanes.
template <class T> ZEQ_INLINE Vec<Zeq32s> widened(Vec<T> v) {
    __m128i x = (__m128i)v;
    if constexpr (sizeof(T) == 4) return (Vec<Zeq32s>)x;
    if constexpr (sizeof(T) == 2)
        return (Vec<Zeq32s>)(std::is_signed_v<T> ? _mm_cvtepi16_epi32(x) : _mm_cvtepu16_epi32(x));
    if constexpr (sizeof(T) == 1)
        return (Vec<Zeq32s>)(std::is_signed_v<T> ? _mm_cvtepi8_epi32(x) : _mm_cvtepu8_epi32(x));
}

// The way back, with saturation.
template <class T> ZEQ_INLINE Vec<T> saturated(Vec<Zeq32s> v) {
    __m128i x = (__m128i)v;
    if constexpr (sizeof(T) == 4) return (Vec<T>)x;
    if constexpr (sizeof(T) == 2) return (Vec<T>)(std::is_signed_v<T> ? _mm_packs_epi32(x, x) : _mm_packus_epi32(x, x));
    if constexpr (sizeof(T) == 1) {
        x = _mm_packs_epi32(x, x);
        return (Vec<T>)(std::is_signed_v<T> ? _mm_packs_epi16(x, x) : _mm_packus_epi16(x, x));
    }
}

// The root of x, which is not negative, rounded to an integer. The estimate may be too low by one.
ZEQ_INLINE Vec<Zeq32s> wholeRoot(Vec<Zeq32s> x) {
    Vec<Zeq32u> y = (Vec<Zeq32u>)_mm_cvttps_epi32(root(toFloats(x)));
    Vec<Zeq32s> rest = (Vec<Zeq32s>)((Vec<Zeq32u>)x - y * y), root = (Vec<Zeq32s>)y;
    return root - (rest > root);
}

}  // namespace zeq
