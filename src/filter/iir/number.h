// Registers of numbers, real or complex: what the recursions are written with, so that one of each serves
// all four types of taps.
#pragma once

#include "blocks/times.h"
#include "blocks/vec.h"

namespace zeq {

template <class T> ZEQ_INLINE Vec<T> multiplied(Vec<T> a, Vec<T> b) {
    if constexpr (isComplex<T>) return times(a, b);
    else return a * b;
}

// The same where a is a tap in memory. One that fills a register comes from there part by part, already spread.
template <class T> ZEQ_INLINE Vec<T> tapTimes(const T* a, Vec<T> b) {
    if constexpr (lanes<T> > 1) return multiplied<T>(load(a), b);
    else return subtractAdd(b * everywhere(&a->re), swapParts(b) * everywhere(&a->im));
}

// The number in lane i, in every lane.
template <int i, class T> ZEQ_INLINE Vec<T> spread(Vec<T> v) {
    if constexpr (sizeof(T) == 4) return (Vec<T>)_mm_shuffle_ps((__m128)v, (__m128)v, i * 0x55);
    if constexpr (sizeof(T) == 8) return (Vec<T>)_mm_shuffle_pd((__m128d)v, (__m128d)v, i * 3);
    if constexpr (sizeof(T) == 16) return v;
}

// Every number i lanes up, with zeros below.
template <int i, class T> ZEQ_INLINE Vec<T> raised(Vec<T> v) {
    if constexpr (i == 0) return v;
    return (Vec<T>)_mm_slli_si128((__m128i)v, i * sizeof(T));
}

// Every number one lane up, with the lowest of `below` at the bottom.
template <class T> ZEQ_INLINE Vec<T> raisedOnto(Vec<T> below, Vec<T> v) {
    if constexpr (sizeof(T) == 4) {
        __m128 up = _mm_shuffle_ps((__m128)v, (__m128)v, 0x90);
        return (Vec<T>)_mm_move_ss(up, (__m128)below);
    }
    if constexpr (sizeof(T) == 8) return (Vec<T>)_mm_shuffle_pd((__m128d)below, (__m128d)v, 0);
    if constexpr (sizeof(T) == 16) return below;
}

}  // namespace zeq
