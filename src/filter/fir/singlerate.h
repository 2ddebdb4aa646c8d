// The spec of a single-rate filter. A multi-rate one whose factors are both 1 is the same.
#pragma once

#include "filter/id.h"
#include "filter/overlap.h"

namespace zeq {

// It lies at the first 64-byte boundary of the caller's block, with the taps behind it. Filters only read it.
template <class T> struct FIRSRHeader {
    int id, tapsLen;
    ZeqAlgType algType;
    const T* taps;
    LongTaps<T> longTaps;           // unless the algorithm is direct
};

// The sizes are part of the interface: programs keep them in their own layouts, so they stay as they are, with
// more room for taps than these take. The transform has twice to four times as many points as there are taps.
template <class T> struct FIRSRSizes {
    ZeqStatus status = ZEQ_ERR_LENGTH;      // where no transform or no block is that large
    int order, fftLen, fftSpec, fftInit, fftWork;
    Zeq64u taps, spec, buffer;

    explicit FIRSRSizes(Zeq64u n) {
        constexpr int N = lanes<T>, size = sizeof(T);
        order = std::bit_width(n) + 1;
        if (FFTOf<T>::getSize(order, &fftSpec, &fftInit, &fftWork) != ZEQ_OK) return;
        fftLen = 1 << order;
        taps = up64(isComplex<T> ? 32 * n : 16 * ((n + 2 * N - 2) / N * N));
        spec = taps + 127 + fftSpec + Zeq64u(size) * fftLen + std::max(fftInit, fftWork);
        buffer = up64(2 * size * n) + up64(2 * size * (n - 1)) + 32768 + Zeq64u(size) * fftLen + fftWork;
        if (spec <= INT_MAX && buffer <= INT_MAX) status = ZEQ_OK;
    }
};

}  // namespace zeq
