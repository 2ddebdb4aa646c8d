// Minimum, maximum and choice, lane by lane.
#pragma once

#include <limits>

#include "blocks/vec.h"

namespace zeq {

template <class T> constexpr T lowest = std::numeric_limits<T>::lowest();
template <class T> constexpr T highest = std::numeric_limits<T>::max();

// a where it is the smaller (larger) one, b otherwise: also where both compare equal and, among
// floats, where either is a NaN. The processor's own rule, one instruction. Since version 15, gcc makes a
// comparison and a choice of its builtins, which keep denormals where the instruction takes them for zeros.
#if __GNUC__ < 15
#define ZEQ_ORDER(name, T, instruction) \
    ZEQ_INLINE Vec<T> name(Vec<T> a, Vec<T> b) { return __builtin_ia32_##instruction(a, b); }
#else
#define ZEQ_ORDER(name, T, instruction)                      \
    ZEQ_INLINE Vec<T> name(Vec<T> a, Vec<T> b) {             \
        __asm__(#instruction " %1, %0" : "+x"(a) : "x"(b));  \
        return a;                                            \
    }
#endif
ZEQ_ORDER(smaller, Zeq32f, minps)
ZEQ_ORDER(larger, Zeq32f, maxps)
ZEQ_ORDER(smaller, Zeq64f, minpd)
ZEQ_ORDER(larger, Zeq64f, maxpd)
#undef ZEQ_ORDER
template <class V> ZEQ_INLINE V smaller(V a, V b) { return a < b ? a : b; }
template <class V> ZEQ_INLINE V larger(V a, V b) { return a > b ? a : b; }

template <class V> ZEQ_INLINE V median(V a, V b, V c) { return larger(smaller(a, b), smaller(larger(a, b), c)); }

// a where the comparison that gave the mask was true, b elsewhere; for masks whose lanes are not those
// of the operands, where the compiler's own mask ? a : b does not go.
template <class Mask, class V> ZEQ_INLINE V pick(Mask mask, V a, V b) {
    return (V)_mm_blendv_epi8((__m128i)b, (__m128i)a, (__m128i)mask);
}

// Integers that stand in the order of T's elements: these themselves, or the bits of floats, which give a NaN its
// place, too.
template <class T>
using Key = std::conditional_t<std::is_integral_v<T>, T, std::conditional_t<sizeof(T) == 4, Zeq32s, Zeq64s>>;

// v where the comparison holds, elsewhere 0.
template <class Mask, class V> ZEQ_INLINE V where(Mask mask, V v) { return (V)((Mask)v & mask); }

// The bits of a float count up from 0, but down among the negative ones. Turned round there, all but the sign, they
// are those of a signed integer T that stands in the same order. Turned once more, they are the float again. A
// register of them will do as well.
template <class T, class V> ZEQ_INLINE V turnedBelowZero(V bits) {
    return bits ^ (bits >> (8 * sizeof(T) - 1) & highest<T>);
}

template <class T> ZEQ_INLINE Key<T> keyAt(const T* p) {
    const Key<T> key = get((const Key<T>*)p);
    if constexpr (std::is_integral_v<T>) return key;
    else return turnedBelowZero<Key<T>>(key);
}

// Whether any lane of a comparison's result is true.
template <class Mask> ZEQ_INLINE bool any(Mask mask) { return _mm_movemask_epi8((__m128i)mask) != 0; }

// One bit for each lane of 32 or 64 bits, and whether all of them are true.
template <class Mask> ZEQ_INLINE unsigned laneBits(Mask mask) {
    if constexpr (sizeof(mask[0]) == 4) return _mm_movemask_ps((__m128)mask);
    else return _mm_movemask_pd((__m128d)mask);
}
template <class Mask> ZEQ_INLINE bool all(Mask mask) { return laneBits(mask) == (1 << 16 / sizeof(mask[0])) - 1; }

}  // namespace zeq
