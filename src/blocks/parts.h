// Registers of complex elements, taken apart into real and imaginary parts and put together again.
#pragma once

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
    return {(Vec<float>)_mm_unpacklo_ps((__m128)re, (__m128)im), (Vec<float>)_mm_unpackhi_ps((__m128)re, (__m128)im)};
}
ZEQ_INLINE Group<Zeq64fc, 2> join(Vec<double> re, Vec<double> im) {
    return {(Vec<double>)_mm_unpacklo_pd((__m128d)re, (__m128d)im), (Vec<double>)_mm_unpackhi_pd((__m128d)re, (__m128d)im)};
}

}  // namespace zeq
