// How the passes hold numbers, and the few tools they share.
//
// Memory has real and imaginary parts side by side, or in two arrays. Between the first pass and the last,
// numbers lie in runs instead, as many in each as a register has lanes: first their real parts, then their
// imaginary parts. So a pass works on whole runs, without a shuffle.
//
// The processor has eight vector registers, and code that needs a ninth pays for it in every loop. So the
// order of operations is chosen with care, and a few tools here make compilers keep to it.
#pragma once

#include "blocks/parts.h"
#include "transform/codelets/complex.h"
#include "transform/exports.h"

#define ALWAYS_INLINE __attribute__((always_inline))

namespace zeq {

template <class T> using Run = Planar<Vec<T>>;
template <class T> constexpr int runSize = 2 * lanes<T>;    // in parts

// The parts of a run that fill a register. Tables and the work area lie on 16-byte boundaries, which lets
// instructions read them as they compute; `anywhere` is for areas that may not.
template <bool anywhere = false, class T> ZEQ_INLINE Vec<T> part(const T* p) {
    if constexpr (anywhere) return load(p);
    else return *(const Vec<T>*)p;
}
template <bool anywhere = false, class T> ZEQ_INLINE void setPart(T* p, Vec<T> v) {
    if constexpr (anywhere) store(p, v);
    else *(Vec<T>*)p = v;
}

// Compilers like to read a value from memory again where it is used a second time. `held` keeps it in its
// register; `released` makes them do read again what was read before; `parked` values wait in memory, where
// instructions take them from.
template <class V> ZEQ_INLINE V held(V v) {
    __asm__("" : "+x"(v));
    return v;
}
ZEQ_INLINE void released() { __asm__ volatile("" : : : "memory"); }
template <class... V> ZEQ_INLINE void park(V&... v) { ([&x = v] { __asm__("" : "+m"(x)); }(), ...); }

// Places at equal distances. They are kept in bytes, since then two registers address most of them.
class Places {
    intptr_t one, three;

public:
    ZEQ_INLINE explicit Places(intptr_t bytes) : one(bytes), three(3 * bytes) {
        if (!__builtin_constant_p(bytes)) __asm__("" : "+r"(one), "+r"(three));
    }
    template <class T> ZEQ_INLINE T* at(int i, T* p) const {
        return (T*)((uintptr_t)p + (i == 3 || i == 6 || i == 12 ? i / 3 * three : i * one));
    }
};

// ---- Numbers side by side ------------------------------------------------------------------------

template <class T> ZEQ_INLINE Vec<T> splatNumber(T re, T im) {
    if constexpr (sizeof(T) == 8) return Vec<T>{re, im};
    else return Vec<T>{re, im, re, im};
}

template <class V> ZEQ_INLINE V conjugate(V z) {
    return flipSigns(z, splatNumber(Lane<V>(0.0), Lane<V>(-0.0)));
}

// z turned by a point of the unit circle, or on the way back, by as much the other way.
template <Direction d, class V> ZEQ_INLINE V turnedBy(V z, V point) {
    return times(z, d == inverse ? conjugate(point) : point);
}

ZEQ_INLINE Vec<float> lowHalves(Vec<float> a, Vec<float> b) { return _mm_unpacklo_ps(a, b); }
ZEQ_INLINE Vec<double> lowHalves(Vec<double> a, Vec<double> b) { return _mm_unpacklo_pd(a, b); }
ZEQ_INLINE Vec<float> highHalves(Vec<float> a, Vec<float> b) { return _mm_unpackhi_ps(a, b); }
ZEQ_INLINE Vec<double> highHalves(Vec<double> a, Vec<double> b) { return _mm_unpackhi_pd(a, b); }

// A run whose numbers lie side by side in memory.
template <class T> ZEQ_INLINE Run<T> loadRun(const T* p) {
    auto [re, im] = split(loadGroup<lanes<T>>((const ComplexOf<T>*)p));
    return {re, im};
}
template <class T> ZEQ_INLINE void storeRun(T* p, Run<T> z) {
    store(p, lowHalves(z.re, z.im)), store(p + lanes<T>, highHalves(z.re, z.im));
}

}  // namespace zeq
