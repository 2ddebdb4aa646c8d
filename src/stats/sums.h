// What sums, means, products and norms share.
#pragma once

#include "blocks/fold.h"
#include "blocks/integers.h"

namespace zeq {

// Both halves of each lane added up, without a sign.
ZEQ_INLINE Vec<Zeq32u> halves(Vec<Zeq16u> x) {
    Vec<Zeq32u> v = (Vec<Zeq32u>)x;
    return (v & 0xFFFF) + (v >> 16);
}
ZEQ_INLINE Vec<Zeq64u> halves(Vec<Zeq32u> x) {
    Vec<Zeq64u> v = (Vec<Zeq64u>)x;
    return (v & 0xFFFFFFFF) + (v >> 32);
}

// The sum of a register's elements, in its first one; complex elements stay whole. Of four lanes the inner
// two come together first, so that a first element far above the others costs them least.
template <class T> ZEQ_INLINE Vec<T> total(Vec<T> v) {
    if constexpr (sizeof(T) == 16) return v;
    v += (Vec<T>)_mm_shuffle_epi32((__m128i)v, sizeof(T) == 4 ? 0x1B : 0x4E);
    if constexpr (sizeof(T) == 4) v += (Vec<T>)_mm_shuffle_epi32((__m128i)v, 0xB1);
    return v;
}

// The sum of value(x...) over the elements of one or more vectors, in the first element of a register of R.
template <class R, int N = lanes<R>, class Value, class... S>
ZEQ_INLINE Vec<R> sumOf(int len, Value value, const S*... src) {
    auto step = [=](Vec<R> sum, auto... x) __attribute__((always_inline)) { return sum + value(x...); };
    return total<R>(fold<N>(len, Vec<R>{}, step, plus, src...));
}

// The same for many elements, in double precision: few singles meet in one lane before their sum goes there.
// Where it can be, two values come together before they meet a sum, as sums have to wait for themselves.
template <class R, int N = lanes<R>, class Value, class... S>
ZEQ_INLINE Vec<double> sumOfMany(int len, Value value, const S*... src) {
    constexpr bool byTwo = ((N == lanes<S>) && ...);
    auto values = [=](const auto&... x) __attribute__((always_inline)) {
        if constexpr (byTwo) return value(x.part[0]...) + value(x.part[1]...);
        else return value(x...);
    };
    Vec<double> sum{};
    inParts<4096>(len, [&](int count, const S*... part) __attribute__((always_inline)) {
        sum += widened<double, Part<R>>(sumOf<R, byTwo ? 2 * N : N>(count, values, part...));
    }, src...);
    return sum;
}

// Doubles as a result of floats or doubles.
template <class R> ZEQ_INLINE void putFloats(R* result, Vec<double> x) {
    if constexpr (sizeof(Part<R>) == 8) storeGroup<1>(result, x);
    else storeGroup<1>(result, (Vec<R>)_mm_cvtpd_ps(x));
}

// Doubles as integers, saturated, in the rounding mode that is in force.
template <class R> ZEQ_INLINE void putRounded(R* result, Vec<double> x) {
    storeGroup<1>(result, (Vec<R>)saturated<Part<R>>((Vec<Zeq32s>)_mm_cvtpd_epi32(inRange<Zeq32s>(x))));
}

// An exact sum as a float or double, rounded once as the x87 unit's rounding mode says. It stands in the first lane:
// 32-bit code has no other register for it.
template <class F> ZEQ_INLINE F rounded(Vec<Zeq64s> exact) {
    Zeq64s whole;
    F result;
    storeHalf(&whole, exact);
    if constexpr (sizeof(F) == 4) __asm__("fildll %1; fstps %0" : "=m"(result) : "m"(whole) : "st(7)");
    else __asm__("fildll %1; fstpl %0" : "=m"(result) : "m"(whole) : "st(7)");
    return result;
}

// An exact sum times 2^-scaleFactor, rounded and saturated.
template <ZeqRoundMode mode = ZEQ_ROUND_NEAR, class D, class V>
ZEQ_INLINE void putScaled(D* result, V exact, int scaleFactor) {
    withScale<Lane<V>, D>(scaleFactor, mode, [&](auto scale) __attribute__((always_inline)) {
        storeGroup<1>(result, scale(exact));
    });
}

}  // namespace zeq
