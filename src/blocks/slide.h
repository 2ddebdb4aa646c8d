// Taps that slide over a signal: the one kernel behind filters, convolution, correlation and wavelets.
//
//     slide<Order::forwards>(dst, count, taps, tapsLen, src);        dst[i] = sum of taps[t] * src[i + t]
//     slide<Order::backwards>(dst, count, taps, tapsLen, src);       dst[i] = sum of taps[tapsLen - 1 - t] * src[i + t]
//
// It reads count + tapsLen - 1 elements of the signal. Several registers of neighbouring outputs grow side by
// side, each tap once for all of them. The order of an output's products depends on tapsLen alone, so an
// output has the same bits wherever it stands in a call, and no element outside its own span can reach it.
// The sums of `chunk` products are added up, which keeps the error of long filters that of short ones.
//
// Elements are float, double, or their complex types; the destination must lie apart from the signal.
#pragma once

#include <algorithm>

#include "blocks/map.h"
#include "blocks/times.h"
#include "blocks/vec.h"

namespace zeq {

enum class Order { forwards, backwards };
enum class TapKind { plain, conjugate };

// So many registers of outputs leave room for a tap and an element beside them.
template <class T> constexpr int slideRegisters = isComplex<T> ? 3 : 6;

// Adds what the sums over real taps, or over the real and the imaginary parts of complex ones, come to.
template <TapKind kind, int parts, int registers, class V>
ZEQ_INLINE void addTotals(V* result, const V (&sum)[parts][registers]) {
#pragma GCC unroll 8
    for (int r = 0; r < registers; r++) {
        if constexpr (parts == 1) result[r] += sum[0][r];
        else result[r] += subtractAdd(sum[0][r], kind == TapKind::plain ? swapParts(sum[1][r]) : -swapParts(sum[1][r]));
    }
}

// Adds the products to a few registers of neighbouring outputs. A single output, alone in its register, reads single
// elements. With complex taps, the products with their real parts and those with their imaginary parts stay apart
// until the end: each of the two passes over the registers keeps one number of the tap.
template <Order order, int registers, bool single = false, TapKind kind = TapKind::plain, class T>
ZEQ_INLINE void slideStep(Vec<T>* result, const T* taps, int tapsLen, const T* src) {
    constexpr int chunk = 32, way = order == Order::forwards ? 1 : -1;
    if (order == Order::backwards) taps += tapsLen - 1;
    for (int rest = tapsLen; rest > 0; rest -= chunk) {
        Vec<T> sum[parts<T>][registers] = {};
        for (int t = std::min(rest, chunk); t > 0; t--, taps += way, src++)
#pragma GCC unroll 2
            for (int p = 0; p < parts<T>; p++) {
                Vec<T> tap = everywhere((const Part<T>*)taps + p);
                __asm__("" : "+r"(src));  // or the compiler keeps what the next tap meets too, and spills the sums
#pragma GCC unroll 8
                for (int r = 0; r < registers; r++)
                    sum[p][r] += tap * (single ? everywhere(src) : load(src + r * lanes<T>));
            }
        addTotals<kind>(result, sum);
    }
}

// Calls step.operator()<registers, single>(i) until `count` outputs are made, with N of them in a register. The
// last step overlaps the one before; a short call takes fewer registers, or single outputs.
template <int registers, int N, class Step> ZEQ_INLINE void inSteps(int count, Step step) {
    constexpr int outputs = registers * N;
    if (count >= outputs) {
        for (int i = 0; i < count; i += outputs)
            step.template operator()<registers, false>(std::min(i, count - outputs));
    } else if constexpr (registers > 1) {
        inSteps<registers / 2, N>(count, step);
    } else {
        for (int i = 0; i < count; i++) step.template operator()<1, true>(i);
    }
}

// So few taps stay in registers with all their parts.
template <class T> constexpr int tapsInRegisters = isComplex<T> ? 2 : 4;

// The same products in the same order, one register of outputs after the other.
template <Order order, TapKind kind, int tapsLen, class T>
ZEQ_INLINE void slideFew(T* dst, int count, const T* taps, const T* src) {
    Vec<T> tap[tapsLen][parts<T>];
    for (int i = 0; i < tapsLen; i++)
        for (int p = 0; p < parts<T>; p++)
            tap[i][p] = everywhere((const Part<T>*)(taps + (order == Order::forwards ? i : tapsLen - 1 - i)) + p);
    [=]<int... t>(std::integer_sequence<int, t...>) __attribute__((always_inline)) {
        map(dst, count, [=](auto... x) __attribute__((always_inline)) {
            Vec<T> sum[parts<T>][1] = {}, result[1] = {};
            each<parts<T>>([&](int p) __attribute__((always_inline)) { ((sum[p][0] += tap[t][p] * x), ...); });
            addTotals<kind>(result, sum);
            return result[0];
        }, (src + t)...);
    }(std::make_integer_sequence<int, tapsLen>());
}

template <Order order, TapKind kind = TapKind::plain, int few = 1, class T>
ZEQ_INLINE void slide(T* dst, int count, const T* taps, int tapsLen, const T* src) {
    if constexpr (few <= tapsInRegisters<T>) {
        if (tapsLen == few) slideFew<order, kind, few>(dst, count, taps, src);
        else slide<order, kind, few + 1>(dst, count, taps, tapsLen, src);
    } else {
        constexpr int N = lanes<T>;
        inSteps<slideRegisters<T>, N>(count, [=]<int registers, bool single>(int i) __attribute__((always_inline)) {
            Vec<T> result[registers] = {};
            slideStep<order, registers, single, kind>(result, taps, tapsLen, src + i);
#pragma GCC unroll 8
            for (int r = 0; r < registers; r++) storeGroup<single ? 1 : N>(dst + i + r * N, result[r]);
        });
    }
}

}  // namespace zeq
