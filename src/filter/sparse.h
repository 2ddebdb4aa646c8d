// The taps of a filter that aren't zero, with their places and the end of the signal that they need: half of a sparse
// filter's state, or all of it.
#pragma once

#include "blocks/history.h"
#include "blocks/slide.h"
#include "filter/id.h"

namespace zeq {

// Its arrays stand behind it. The last tap comes first, as the oldest element meets it.
struct SparseTaps {
    int id;                         // of the filter, in the first of its states
    int tapsLen, order;             // the highest position

    float* taps() { return (float*)(this + 1); }
    int* places() { return (int*)(taps() + tapsLen); }      // within a window of order + 1 elements
    // The last `order` elements, oldest first, and room for more.
    float* delay() { return (float*)(places() + tapsLen); }
    void* end() { return delay() + 2 * order; }

    void set(const float* values, const int* positions) {
        for (int i = 0, from = tapsLen - 1; i < tapsLen; i++, from--) {
            taps()[i] = get(values + from);
            places()[i] = order - get(positions + from);
        }
    }
    void setDelay(const float* newestFirst) {
        for (int i = 0; i < order; i++) delay()[i] = newestFirst ? get(newestFirst + order - 1 - i) : 0;
    }
    void keep(const float* signal, int len) { keepLast(delay(), delay(), order, signal, len); }

    // Outputs from one window on, or what is added to them. Each has its products in the same order, and the same
    // bits however the signal is split.
    template <bool adds> void filter(const float* window, float* dst, int count) {
        const float* taps = this->taps();
        const int *places = this->places(), tapsLen = this->tapsLen;
        inSteps<6, 4>(count, [=]<int registers, bool single>(int i) __attribute__((always_inline)) {
            auto at = [](const float* p) __attribute__((always_inline)) { return loadGroup<single ? 1 : 4>(p); };
            Vec<float> sum[registers] = {};
            if (adds)
#pragma GCC unroll 8
                for (int r = 0; r < registers; r++) sum[r] = at(dst + i + 4 * r);
            for (int t = 0; t < tapsLen; t++) {
                Vec<float> tap = everywhere(taps + t);
                const float* x = window + i + places[t];
#pragma GCC unroll 8
                for (int r = 0; r < registers; r++) sum[r] += tap * at(x + 4 * r);
            }
#pragma GCC unroll 8
            for (int r = 0; r < registers; r++) storeGroup<single ? 1 : 4>(dst + i + 4 * r, sum[r]);
        });
    }

    // A whole piece of a signal. Windows that begin before it lie in the delay line.
    void filterSignal(const float* src, float* dst, int len) {
        const int atDelay = std::min(len, order);
        memcpy(delay() + order, src, atDelay * sizeof(float));
        filter<false>(delay(), dst, atDelay);
        filter<false>(src, dst + atDelay, len - atDelay);
        keep(src, len);
    }
};

// Whether positions rise from `first` or more.
inline bool areRising(const int* positions, int count, int first) {
    for (int i = 0; i < count; first = get(positions + i++) + 1)
        if (get(positions + i) < first || get(positions + i) == INT32_MAX) return false;
    return true;
}

}  // namespace zeq
