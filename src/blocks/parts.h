// Registers of complex elements, taken apart into real and imaginary parts and put together again.
#pragma once

#include "blocks/vec.h"

namespace zeq {

template <class T> struct Parts {
    Vec<T> re, im;
};

ZEQ_INLINE Parts<float> split(const Group<Zeq32fc, 4>& z) {
    __m128 a = z.part[0], b = z.part[1];
    return {_mm_shuffle_ps(a, b, 0x88), _mm_shuffle_ps(a, b, 0xDD)};
}
ZEQ_INLINE Parts<double> split(const Group<Zeq64fc, 2>& z) {
    __m128d a = z.part[0], b = z.part[1];
    return {_mm_unpacklo_pd(a, b), _mm_unpackhi_pd(a, b)};
}
ZEQ_INLINE Group<Zeq32fc, 4> join(Vec<float> re, Vec<float> im) {
    return {_mm_unpacklo_ps(re, im), _mm_unpackhi_ps(re, im)};
}
ZEQ_INLINE Group<Zeq64fc, 2> join(Vec<double> re, Vec<double> im) {
    return {_mm_unpacklo_pd(re, im), _mm_unpackhi_pd(re, im)};
}

}  // namespace zeq
