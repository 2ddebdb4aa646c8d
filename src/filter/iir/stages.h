// Cascades: stages of order 2, one behind the other.
//
// A stage must have its last output before it can compute the next, so a single one leaves the processor idle
// most of the time. Therefore stages work side by side, one in each lane of a register, each two samples
// behind the one whose outputs it takes. A step advances all of them by a sample.
#pragma once

#include "filter/iir/number.h"

namespace zeq {

// What a stage remembers while it runs: what past inputs add to the next output and to the one after it, and
// its last two outputs.
template <class T> struct Running { Vec<T> next, after, last, secondLast; };

// As many stages as fill a register. Feedback taps come negated; lanes without a stage hold zeros.
template <class T> struct Stages {
    Vec<T> b0, b1, b2, a1, a2;
    Vec<T> delay[4];  // see Form; two of them in the transposed form

    // Only the product with the last output waits for it.
    ZEQ_INLINE Vec<T> step(Running<T>& r, Vec<T> x) const {
        Vec<T> known = product<T>(b0, x) + (r.next + product<T>(a2, r.secondLast));
        r.next = product<T>(b1, x) + r.after;
        r.after = product<T>(b2, x);
        r.secondLast = r.last;
        return r.last = known + product<T>(a1, r.last);
    }
};

// One channel on its way through a cascade. The destination may be the source.
template <class T> struct Channel {
    const T* x;
    T* y;
    Stages<T>* stages;
    int count;
    bool direct;  // whether the delay line is that of direct form I
};

// One channel, or two, which run in little more than the time of one.
template <class T> ZEQ_SHARED void filterStages(const Channel<T>* channels, int count, int len);

}  // namespace zeq
