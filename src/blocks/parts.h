// Registers of complex elements, taken apart into real and imaginary parts and put together again.
#pragma once

#include "blocks/times.h"
#include "blocks/vec.h"

namespace zeq {

template <class T> struct Parts {
    Vec<T> re, im;
};

ZEQ_INLINE Parts<float> split(const Group<Zeq32fc, 4>& z) {
    __m128 a = (__m128)z.part[0], b = (__m128)z.part[1];
    return {(Vec<float>)_mm_shuffle_ps(a, b, 0x88), (Vec<float>)_mm_shuffle_ps(a, b, 0xDD)};
}
ZEQ_INLINE Parts<double> split(const Group<Zeq64fc, 2>& z) {
    __m128d a = (__m128d)z.part[0], b = (__m128d)z.part[1];
    return {(Vec<double>)_mm_unpacklo_pd(a, b), (Vec<double>)_mm_unpackhi_pd(a, b)};
}
ZEQ_INLINE Group<Zeq32fc, 4> join(Vec<float> re, Vec<float> im) {
    __m128 a = (__m128)re, b = (__m128)im;
    return {(Vec<float>)_mm_unpacklo_ps(a, b), (Vec<float>)_mm_unpackhi_ps(a, b)};
}
ZEQ_INLINE Group<Zeq64fc, 2> join(Vec<double> re, Vec<double> im) {
    __m128d a = (__m128d)re, b = (__m128d)im;
    return {(Vec<double>)_mm_unpacklo_pd(a, b), (Vec<double>)_mm_unpackhi_pd(a, b)};
}

// 16-bit parts, eight of each.
ZEQ_INLINE Parts<Zeq16s> split(const Group<Zeq16sc, 8>& z) {
    __m128i a = (__m128i)z.part[0], b = (__m128i)z.part[1], none = _mm_setzero_si128();
    return {(Vec<Zeq16s>)_mm_packus_epi32(_mm_blend_epi16(a, none, 0xAA), _mm_blend_epi16(b, none, 0xAA)),
            (Vec<Zeq16s>)_mm_packus_epi32(_mm_srli_epi32(a, 16), _mm_srli_epi32(b, 16))};
}
ZEQ_INLINE Group<Zeq16sc, 8> join(Vec<Zeq16s> re, Vec<Zeq16s> im) {
    __m128i a = (__m128i)re, b = (__m128i)im;
    return {(Vec<Zeq16s>)_mm_unpacklo_epi16(a, b), (Vec<Zeq16s>)_mm_unpackhi_epi16(a, b)};
}

// The loop from vectors to two of them, which the rule gives as parts. Either may be equal to any source.
template <class T, class Rule, class... S> ZEQ_INLINE void mapParts(T* re, T* im, int len, Rule rule, const S*... src) {
    constexpr int N = lanes<T>;
    int i = 0;
    for (; i <= len - N; i += N) {
        Parts<T> parts = rule(loadGroup<N>(src + i)...);
        store(re + i, parts.re);
        store(im + i, parts.im);
    }
    if (i < len) {
        Parts<T> parts = rule(loadFirst<N>(src + i, len - i)...);
        storeFirst<N>(re + i, parts.re, len - i);
        storeFirst<N>(im + i, parts.im, len - i);
    }
}

}  // namespace zeq
