// Cascades: stages of order 2, one behind the other.
//
// A stage must have its last output before it can compute the next, so a single one leaves the processor idle
// most of the time. Therefore stages work side by side, one in each lane of a register, each two samples
// behind the one whose outputs it takes. A step advances all of them by a sample.
#pragma once

#include "filter/iir/number.h"

namespace zeq {

// What a stage keeps in registers while it runs: what past inputs add to the next output, and its last two
// outputs.
template <class T> struct Running { Vec<T> next, last, secondLast; };

// As many stages as fill a register. Feedback taps come negated; lanes without a stage hold zeros.
template <class T> struct Stages {
    Vec<T> b0, b1, b2, a1, a2;
    Vec<T> delay[4];  // in direct form I the last inputs and outputs, oldest first; in the other two sums
    Vec<T> after;     // while they run: what past inputs add to the output after the next

    static ZEQ_INLINE Vec<T> times(const Vec<T>& tap, Vec<T> x) {
        if constexpr (lanes<T> == 1) return tapTimes((const T*)&tap, x);
        else return multiplied<T>(tap, x);
    }

    // The products in the order in which their factors become known: only the one with the last output waits.
    ZEQ_INLINE void step(Running<T>& r, Vec<T> x) {
        Vec<T> known = times(b0, x) + (r.next + times(a2, r.secondLast));
        r.next = times(b1, x) + after;
        after = times(b2, x);
        r.secondLast = r.last;
        r.last = known + times(a1, r.last);
    }

    ZEQ_INLINE Running<T> begin(bool direct) {
        after = direct ? multiplied<T>(b2, delay[1]) : delay[1];
        if (!direct) return {delay[0], Vec<T>{}, Vec<T>{}};
        return {multiplied<T>(b1, delay[1]) + multiplied<T>(b2, delay[0]), delay[3], delay[2]};
    }
    ZEQ_INLINE void end(bool direct, const Running<T>& r, Vec<T> secondLastInput, Vec<T> lastInput) {
        if (direct) {
            delay[0] = secondLastInput, delay[1] = lastInput, delay[2] = r.secondLast, delay[3] = r.last;
        } else {
            delay[0] = (r.next + multiplied<T>(a2, r.secondLast)) + multiplied<T>(a1, r.last);
            delay[1] = after + multiplied<T>(a2, r.last);
        }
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
