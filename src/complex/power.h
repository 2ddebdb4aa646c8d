// The squared magnitude of a step of complex elements or of their separate parts.
#pragma once

#include "blocks/parts.h"

namespace zeq {

template <class V> ZEQ_INLINE V power(V re, V im) { return re * re + im * im; }
ZEQ_INLINE Vec<Zeq32f> power(const Group<Zeq32fc, 4>& z) { auto [re, im] = split(z); return power(re, im); }
ZEQ_INLINE Vec<Zeq64f> power(const Group<Zeq64fc, 2>& z) { auto [re, im] = split(z); return power(re, im); }

// Of 16-bit parts exactly: the sum fits 32 bits without a sign.
ZEQ_INLINE Vec<Zeq32u> exactPower(Vec<Zeq16sc> z) {
    return (Vec<Zeq32u>)_mm_madd_epi16((__m128i)z, (__m128i)z);
}
ZEQ_INLINE Wide<Zeq32u, 2> exactPower(const Group<Zeq16sc, 8>& z) {
    return {{exactPower(z.part[0]), exactPower(z.part[1])}};
}
ZEQ_INLINE Wide<Zeq32u, 2> exactPower(Vec<Zeq16s> re, Vec<Zeq16s> im) { return exactPower(join(re, im)); }

// As a float. One sum looks negative to the conversion, 2^31, and that only in its sign.
ZEQ_INLINE Vec<Zeq32f> power(Vec<Zeq16sc> z) {
    return (Vec<Zeq32f>)((Vec<Zeq32s>)_mm_cvtepi32_ps((__m128i)exactPower(z)) & INT32_MAX);
}
ZEQ_INLINE Vec<Zeq32f> power(Vec<Zeq16s> re, Vec<Zeq16s> im) { return power(join(re, im).part[0]); }

}  // namespace zeq
