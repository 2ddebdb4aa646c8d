// The processor's floating-point control words.
//
// Code that needs a rounding mode or masked exceptions of its own holds an MxcsrScope, which gives the
// caller's word back exactly as it was:
//
//     zeq::MxcsrScope nearest(zeq::roundNearest, zeq::roundingField);
//
// Compilers know nothing of the word and move arithmetic across its changes. The scope keeps loads and
// stores on their side of it, so what is loaded, computed and stored within is safe; values that only
// pass through registers are not. Prefer instructions that carry their own rounding, as roundps does.
#pragma once

#include <xmmintrin.h>

namespace zeq {

constexpr unsigned roundingField = 0x6000;
constexpr unsigned roundNearest = 0x0000, roundDown = 0x2000, roundUp = 0x4000, roundToZero = 0x6000;
constexpr unsigned flushToZero = 0x8000, denormalsAreZero = 0x0040;
constexpr unsigned allMasked = 0x1F80, allFlags = 0x003F, invalidFlag = 0x0001, overflowFlag = 0x0008,
    inexactFlag = 0x0020;

inline unsigned MxcsrGet() { return _mm_getcsr(); }

inline void MxcsrRestore(unsigned word) {
    __asm__ volatile("" : : : "memory");
    _mm_setcsr(word);
    __asm__ volatile("" : : : "memory");
}

// Sets the bits under the mask and returns the word as it was. A look at the word waits for all arithmetic before it
// and takes longer than anything else here, above all right after a change. So one that is right is left alone.
inline unsigned MxcsrSetMasked(unsigned bits, unsigned mask) {
    unsigned before = MxcsrGet(), after = (before & ~mask) | (bits & mask);
    if (after != before) MxcsrRestore(after);
    return before;
}

inline unsigned MxcsrSetRounding(unsigned mode) { return MxcsrSetMasked(mode, roundingField); }

class MxcsrScope {
    unsigned before;

public:
    MxcsrScope(unsigned bits, unsigned mask) : before(MxcsrSetMasked(bits, mask)) {}
    ~MxcsrScope() { MxcsrRestore(before); }
    MxcsrScope(const MxcsrScope&) = delete;
    void operator=(const MxcsrScope&) = delete;
};

// The same for short work: where the control bits are right already, it costs one look at the word. Flags
// that are raised within stay raised, but for the cases in which a function is known to forget them.
class ControlScope {
    unsigned before;
    bool changed;
    int forgets;

public:
    enum Forgets { never = 0, ifChanged = 1, ifInvalid = 2, always = 4 };

    ControlScope(unsigned bits, unsigned mask, int forgets = ifChanged)
        : ControlScope(MxcsrGet(), bits, mask, forgets) {}
    // For callers who have looked at the word already.
    ControlScope(unsigned before, unsigned bits, unsigned mask, int forgets)
        : before(before), changed((before & mask) != bits), forgets(forgets) {
        if (changed) MxcsrRestore((before & ~mask) | bits);
    }
    ~ControlScope() {
        if (!changed && forgets <= ifChanged) return;
        if (forgets & (changed ? always | ifChanged : always)) {
            MxcsrRestore(before);
            return;
        }
        unsigned now = MxcsrGet(), raised = now & ~before & allFlags;
        unsigned after = forgets & ifInvalid && raised & invalidFlag ? before : before | raised;
        if (after != now) MxcsrRestore(after);
    }
    ControlScope(const ControlScope&) = delete;
    void operator=(const ControlScope&) = delete;
};

// Everything that x is made from is computed before this, and all that follows from it is computed behind.
template <class T> void settle(T& x) { __asm__ volatile("" : : "r"(&x) : "memory"); }

// What compute() gives with every operation rounded to nearest. Sizes are computed so: programs ask for them in one
// mode, and may go on in another. The function has to hold the numbers that it starts from.
template <class Compute> auto roundedToNearest(Compute compute) {
    MxcsrScope nearest(roundNearest, roundingField);
    settle(compute);
    auto result = compute();
    settle(result);
    return result;
}

// The x87 unit with its full precision, which some graphics libraries take from it: the C library's mathematics
// rests on that. The rounding mode stays the caller's. It takes what the arithmetic starts from: numbers, or a
// function that holds them.
class FullPrecision {
    unsigned short before;

public:
    template <class... T> explicit FullPrecision(T&... first) {
        __asm__ volatile("fnstcw %0" : "=m"(before));
        unsigned short word = before | 0x300;
        __asm__ volatile("fldcw %0" : : "m"(word) : "memory");
        (settle(first), ...);
    }
    ~FullPrecision() { __asm__ volatile("fldcw %0" : : "m"(before) : "memory"); }
    FullPrecision(const FullPrecision&) = delete;
    void operator=(const FullPrecision&) = delete;
};

}  // namespace zeq
