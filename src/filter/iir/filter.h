// The way of signals through recursive filters, the same for all kinds.
#pragma once

#include "filter/iir/samples.h"
#include "filter/iir/state.h"

namespace zeq {

// One channel: its vectors and its state.
template <class D> struct Signal {
    const D* src;
    D* dst;
    IIRState* state;
    int scaleFactor;
};

// Filters one signal, or two of the same length with states of the same form: these take little longer than
// one. Blocks go straight to the destination or, where the taps have another type, by way of the state's
// buffer.
template <class T, class D, int channels> void filterSignals(Signal<D> (&signals)[channels], int len) {
    constexpr bool converts = !std::is_same_v<T, D>;
    for (int n; len > 0; len -= n) {
        n = std::min(len, blockLen);
        Channel<T> channel[channels];
        for (int c = 0; c < channels; c++) {
            const auto& [src, dst, pState, scaleFactor] = signals[c];
            Recursive<T>& state = stateOf<T>(pState);
            if constexpr (converts) readSamples(src, state.buffer, n);
            const T* x = converts ? state.buffer : (const T*)src;
            T* y = converts ? state.buffer : (T*)dst;
            channel[c] = {x, y, state.stages, state.count, state.form == Form::DF1};
            if (state.form == Form::arbitrary) filterArbitrary(state.taps, state.delay, x, y, n);
        }
        if (channel[0].stages) filterStages(channel, channels, n);
        for (auto& [src, dst, pState, scaleFactor] : signals) {
            if constexpr (converts) writeSamples(stateOf<T>(pState).buffer, dst, n, scaleFactor);
            src += n, dst += n;
        }
    }
}

}  // namespace zeq
