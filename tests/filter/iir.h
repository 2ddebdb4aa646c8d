// What the tests of recursive filters share: the functions of each kind, and the recursion as plainly as it
// can be written, in higher precision.
#pragma once

#include <complex>
#include <functional>

#include "numbers.h"
#include "support.h"

// Lets one generic test run over many recursive filters. eachKind and eachDF1 hand sets of library
// functions to a visitor as a Kind, whose Form settles how taps and delay values are counted:
// arbitrary is one filter of order `count`, the others are chains of `count` second-order stages.
// A test draws taps with randomTaps and gives them to a StateOf, which owns the memory and
// initialises the state, then passes that state to Kind::filter. filtered() reads the same taps in
// the same layout and gives unrounded outputs to compare with.
enum class Form { arbitrary, biquad, DF1 };

using Exact = std::complex<long double>;
inline Exact exact(long double x) { return x; }
template <class T> requires requires(T x) { x.re; } Exact exact(T x) { return Exact(x.re, x.im); }

template <class T> constexpr bool isInteger = std::is_integral_v<Part<T>>;

template <class T> T number(long double re, long double im) {
    if constexpr (isComplex<T>) return {Part<T>(re), Part<T>(im)};
    else return T(re);
}

// The functions of a kind with taps T, samples D and delay values V. Those without a scale factor ignore it.
template <class T, class D, class V = T> struct Kind {
    const char* name;
    Form form;
    ZeqStatus (ZEQCALL *getSize)(int, int*);
    // The state is placed inside the caller's bytes and its address comes back through the first
    // argument. The delay values may be null, as StateOf passes by default.
    ZeqStatus (ZEQCALL *init)(IIRState**, const T*, int, const V*, Zeq8u*);
    std::function<ZeqStatus(const D*, D*, int, IIRState*, int)> filter;  // in place where dst is src
    ZeqStatus (ZEQCALL *getDelay)(const IIRState*, V*);
    ZeqStatus (ZEQCALL *setDelay)(IIRState*, const V*);

    // Order 3 has 2 * 3 + 2 = 8 taps, b0 to b3 and then a0 to a3, while 3 stages have 6 * 3 = 18.
    int tapsLen(int count) const { return form == Form::arbitrary ? 2 * count + 2 : 6 * count; }
    int delayLen(int count) const { return (form == Form::arbitrary ? 1 : form == Form::biquad ? 2 : 4) * count; }
};

// stateName stands apart from name because forms share filter functions: _32f serves all three,
// and only the state can tell it which one to run.
#define FLOATS(name, T, D, stateName, form, V)                                                          \
    Kind<Zeq##T, Zeq##D, Zeq##V>{#stateName, Form::form, zeqsIIRGetStateSize##stateName,                \
        zeqsIIRInit##stateName, [](const Zeq##D* src, Zeq##D* dst, int len, IIRState* state, int) {     \
            return src == dst ? zeqsIIR##name##_I(dst, len, state) : zeqsIIR##name(src, dst, len, state); \
        }, zeqsIIRGetDlyLine##name, zeqsIIRSetDlyLine##name}
#define INTEGERS(name, T, D, stateName, form, V, delayName)                                             \
    Kind<Zeq##T, Zeq##D, Zeq##V>{#stateName, Form::form, zeqsIIRGetStateSize##stateName,                \
        zeqsIIRInit##stateName, [](const Zeq##D* src, Zeq##D* dst, int len, IIRState* state, int factor) { \
            return src == dst ? zeqsIIR##name##_ISfs(dst, len, state, factor)                           \
                              : zeqsIIR##name##_Sfs(src, dst, len, state, factor);                      \
        }, zeqsIIRGetDlyLine##delayName, zeqsIIRSetDlyLine##delayName}

// Calls visit with the kinds in direct form I, or with every kind.
template <class Visit> void eachDF1(Visit visit) {
    visit(FLOATS(_32f, 32f, 32f, _BiQuad_DF1_32f, DF1, 32f));
    // The delay values are 32s samples here although the taps are 64f. The other kinds keep them
    // in the type of the taps.
    visit(INTEGERS(64f_32s, 64f, 32s, 64f_BiQuad_DF1_32s, DF1, 32s, 64f_DF1_32s));
}
template <class Visit> void eachKind(Visit visit) {
    eachDF1(visit);
    visit(FLOATS(_32f, 32f, 32f, _32f, arbitrary, 32f)), visit(FLOATS(_32f, 32f, 32f, _BiQuad_32f, biquad, 32f));
    visit(FLOATS(_64f, 64f, 64f, _64f, arbitrary, 64f)), visit(FLOATS(_64f, 64f, 64f, _BiQuad_64f, biquad, 64f));
    visit(FLOATS(_32fc, 32fc, 32fc, _32fc, arbitrary, 32fc));
    visit(FLOATS(_32fc, 32fc, 32fc, _BiQuad_32fc, biquad, 32fc));
    visit(FLOATS(_64fc, 64fc, 64fc, _64fc, arbitrary, 64fc));
    visit(FLOATS(_64fc, 64fc, 64fc, _BiQuad_64fc, biquad, 64fc));
    visit(FLOATS(64f_32f, 64f, 32f, 64f_32f, arbitrary, 64f));
    visit(FLOATS(64f_32f, 64f, 32f, 64f_BiQuad_32f, biquad, 64f));
    visit(FLOATS(64fc_32fc, 64fc, 32fc, 64fc_32fc, arbitrary, 64fc));
    visit(FLOATS(64fc_32fc, 64fc, 32fc, 64fc_BiQuad_32fc, biquad, 64fc));
#define BOTH(name, T, D, biquadName)                                                     \
    visit(INTEGERS(name, T, D, name, arbitrary, T, name));                               \
    visit(INTEGERS(name, T, D, biquadName, biquad, T, name));
    BOTH(32f_16s, 32f, 16s, 32f_BiQuad_16s)
    BOTH(64f_16s, 64f, 16s, 64f_BiQuad_16s)
    BOTH(64f_32s, 64f, 32s, 64f_BiQuad_32s)
    BOTH(32fc_16sc, 32fc, 16sc, 32fc_BiQuad_16sc)
    BOTH(64fc_16sc, 64fc, 16sc, 64fc_BiQuad_16sc)
    BOTH(64fc_32sc, 64fc, 32sc, 64fc_BiQuad_32sc)
#undef BOTH
}

// A state in memory of just the published size, `offset` bytes past a 64-byte boundary, with all around it
// guarded.
template <class T, class D, class V> class StateOf {
    // Only a reference, so the kind must outlive this object. The temporaries of eachKind last
    // until visit returns.
    const Kind<T, D, V>& kind;
    Guarded<Zeq8u> block;

    static int sizeOf(const Kind<T, D, V>& kind, int count) {
        int size = 0;
        EXPECT_EQ(kind.getSize(count, &size), ZEQ_OK);
        return size;
    }

public:
    IIRState* state = nullptr;
    // type_identity_t keeps V from being deduced from `delay`, so a plain nullptr can be passed.
    StateOf(const Kind<T, D, V>& kind, const std::vector<T>& taps, int count, int offset = 1,
            const std::type_identity_t<V>* delay = nullptr)
        : kind(kind), block(sizeOf(kind, count), offset) {
        EXPECT_EQ(kind.init(&state, taps.data(), count, delay, block), ZEQ_OK) << kind.name << " " << count;
        // The first multiple of 32 at or after the block: one byte past a boundary, (1 + 31) / 32
        // * 32 gives 32.
        EXPECT_EQ((size_t)state, ((size_t)block.data() + 31) / 32 * 32);
    }
    // A write outside the block by any call made during this object's life is found here.
    ~StateOf() { EXPECT_TRUE(block.intact()) << kind.name; }
    operator IIRState*() { return state; }
};

// Random taps of a filter that is stable with a wide margin.
template <class T, class D, class V>
std::vector<T> randomTaps(const Kind<T, D, V>& kind, int count, unsigned seed = 1) {
    // Equal seeds give equal taps, which tests rely on to make several copies of one filter.
    std::mt19937 random(seed);
    std::uniform_real_distribution<double> value(-1, 1);
    int order = kind.form == Form::arbitrary ? count : 2, filters = kind.form == Form::arbitrary ? 1 : count;
    std::vector<T> taps;
    for (int f = 0; f < filters; f++)
        for (double lead : {1.25, 1.5})  // b0 and a0
            for (int k = 0; k <= order; k++) {
                // The taps after a0 are each below 1.42 / order in size, even complex ones, so
                // together they stay below 1.5 and the poles lie inside the unit circle.
                double re = value(random) / order, im = value(random) / order;
                taps.push_back(number<T>(k ? re : lead, im));
            }
    return taps;
}

// The filter by its definition, from inputs to outputs, both of them exact.
template <class T, class D, class V>
std::vector<Exact> filtered(const Kind<T, D, V>& kind, const std::vector<T>& taps, int count,
                            std::vector<Exact> x) {
    int order = kind.form == Form::arbitrary ? count : 2, filters = kind.form == Form::arbitrary ? 1 : count;
    for (int f = 0; f < filters; f++) {
        // Stage 2 of a chain has b at taps[12] and a at taps[15].
        const T *b = &taps[f * (2 * order + 2)], *a = b + order + 1;
        std::vector<Exact> y(x.size());
        for (int n = 0; n < (int)x.size(); n++) {
            // Inputs and outputs before the first count as zero, so k stops at n.
            for (int k = 0; k <= order && k <= n; k++) y[n] += exact(b[k]) * x[n - k];
            for (int k = 1; k <= order && k <= n; k++) y[n] -= exact(a[k]) * y[n - k];
            // Comes last, so that the y[n - k] used above are finished outputs. Taps need not be
            // scaled to make a0 1.
            y[n] /= exact(a[0]);
        }
        // The next stage takes these outputs as its inputs, with no rounding to a sample type
        // between.
        x = y;
    }
    return x;
}
