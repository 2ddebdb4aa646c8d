// Sizes, initialisation and delay lines of all kinds of recursive filters.
#include "filter/iir/state.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "blocks/fpenv.h"
#include "blocks/map.h"

namespace {

using namespace zeq;

// ---- Sizes -------------------------------------------------------------------------------------

// How many values of the delay line a stage has.
constexpr int valuesPerStage(Form form) { return form == Form::DF1 ? 4 : 2; }

// Five taps a stage suffice because a0 is divided out, and 2 n + 1 at arbitrary order for the same
// reason. Three DF1 stages of 32f take 60 bytes of taps, rounded up to 64, then 48 of delay line,
// 3 * 128 and 128: 624. Recursive::list lays out the state on its own, so whatever is added there
// must still fit into this sum.
template <class T> Zeq64u sizeOf(const Kind& kind, int count) {
    const bool any = kind.form == Form::arbitrary;
    constexpr Zeq64u unit = std::is_same_v<T, Zeq32fc> ? 32 : 16;
    Zeq64u n = count, taps = any ? 2 * n + 1 : 5 * n, delay = any ? n + 1 : valuesPerStage(kind.form) * n;
    return upTo(unit, taps * sizeof(T)) + upTo(unit, delay * sizeof(T)) + kind.bytesEach * n + kind.bytesOnce;
}

template <class T> ZeqStatus getSize(const Kind& kind, int count, int* pSize) {
    ZEQ_REQUIRE(notNull(pSize), ZEQ_ERR_NULL);
    // The test for count comes first, since a negative one would become a huge unsigned number in
    // sizeOf. The sum has 64 bits, so a size too large for an int is noticed before it is
    // narrowed.
    ZEQ_REQUIRE(count >= 1 && sizeOf<T>(kind, count) <= INT32_MAX, ZEQ_ERR_FILTER_ORDER);
    *pSize = sizeOf<T>(kind, count);
    return ZEQ_OK;
}

// ---- The delay line, as callers see it ---------------------------------------------------------

// The place of each value of the delay line in turn.
template <class T, class Visit> void eachDelay(const Recursive<T>& state, Visit visit) {
    // At arbitrary order the values lie one behind the other.
    if (state.form == Form::arbitrary) {
        for (int k = 0; k < state.count; k++) visit(state.delay + k);
        return;
    }
    // Callers see all values of stage 0, then those of stage 1, while in memory the same value of
    // neighbouring stages shares a register. With four lanes, stage 5 is lane 1 of stages[1].
    for (int s = 0; s < state.count; s++)
        for (int k = 0; k < valuesPerStage(state.form); k++)
            visit((T*)&state.stages[s / lanes<T>].delay[k] + s % lanes<T>);
}

// Without values the delay line becomes zero, a filter at rest. Otherwise values advances in step
// with the places visited, and integers become T on the way.
template <class T, class V> void setDelay(const Recursive<T>& state, const V* values) {
    eachDelay(state, [&](T* place) {
        if (values) put(place, (T)get(values++));
        else memset((void*)place, 0, sizeof(T));
    });
}

template <class T, class D, Form... forms, class V> ZeqStatus setDelayOf(IIRState* pState, const V* pDlyLine) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    // The id is read through the pointer, so the test for null must come before. A null delay line
    // is allowed here, unlike in getDelayOf, and clears the filter's.
    ZEQ_REQUIRE((isKind<T, D, forms...>(pState)), ZEQ_ERR_SPEC);
    setDelay(stateOf<T>(pState), pDlyLine);
    return ZEQ_OK;
}

template <class T, class D, Form... forms, class V> ZeqStatus getDelayOf(const IIRState* pState, V* pDlyLine) {
    ZEQ_REQUIRE(notNull(pState, pDlyLine), ZEQ_ERR_NULL);
    ZEQ_REQUIRE((isKind<T, D, forms...>(pState)), ZEQ_ERR_SPEC);
    eachDelay(stateOf<T>(pState), [&](const T* place) {
        // Only the DF1 filter of 32s data has callers' values of another type than its own: its
        // doubles are rounded to the nearest integer, one at a time.
        if constexpr (std::is_same_v<T, V>) put(pDlyLine++, get(place));
        else zeqsConvert_64f32s_Sfs(place, pDlyLine++, 1, ZEQ_ROUND_NEAR, 0);
    });
    return ZEQ_OK;
}

// ---- Taps --------------------------------------------------------------------------------------

// By its bits: where the processor takes subnormal numbers for zero, they are none for all that.
template <class T> bool isZero(T x) {
    using Bits = std::conditional_t<sizeof(Part<T>) == 4, Zeq32u, Zeq64u>;
    // The shift drops the sign bit, so -0.0 counts as zero, while the smallest subnormal number
    // leaves a 2. A complex number is zero only if both parts are.
    Bits all = 0;
    for (int i = 0; i < (int)(sizeof x / sizeof all); i++) all |= get((const Bits*)&x + i) << 1;
    return all == 0;
}

// Divides taps by the one that belongs to y[n]. All are first multiplied by a power of two that brings it near
// 1, which changes no quotient but keeps what leads to it within range.
template <class F> F scaleToOne(F x) {
    using Bits = std::conditional_t<sizeof(F) == 4, Zeq32u, Zeq64u>;
    // For floats shift is 23 and top 254, twice the exponent's bias, so that top - exponent stands
    // for the reciprocal power of two. 8 has the exponent field 130, which gives 124, or 0.125.
    // The clamp keeps the result a normal, finite number: a subnormal x, with field 0, gets 253
    // instead of 254.
    constexpr int shift = std::numeric_limits<F>::digits - 1, top = 2 * std::numeric_limits<F>::max_exponent - 2;
    int exponent = (int)(bits<Bits>(x) >> shift) & (top + 1);
    return bits<F>((Bits)std::clamp(top - exponent, 1, top - 1) << shift);
}

// The reciprocal is calculated from scale, so scale must stay declared before it. For a lead of 6
// the scale is 0.25 and the reciprocal 1 / 1.5; a tap of 3 becomes 0.75 / 1.5 = 0.5.
template <class T> struct Normalize {
    T scale, reciprocal;
    explicit Normalize(T lead) : scale(scaleToOne(lead)), reciprocal(1 / (lead * scale)) {}
    T operator()(T tap) const { return tap * scale * reciprocal; }
};
// Multiplies by the conjugate over the squared magnitude. The larger part sets the scale, so the
// square neither overflows nor vanishes. A lead of 3 + 4i is scaled by 0.25 to 0.75 + 1i, with the
// square 1.5625, which gives re = 0.48 and im = -0.64. Calculation is in doubles even for 32fc,
// and narrowed only at the end.
template <class T> requires isComplex<T> struct Normalize<T> {
    double scale, re, im;
    explicit Normalize(T lead) {
        scale = scaleToOne(std::max(std::abs((double)lead.re), std::abs((double)lead.im)));
        double a = lead.re * scale, b = lead.im * scale, square = a * a + b * b;
        re = a / square, im = -b / square;
    }
    T operator()(T tap) const {
        double a = tap.re * scale, b = tap.im * scale;
        return {Part<T>(a * re - b * im), Part<T>(a * im + b * re)};
    }
};

ZEQ_INLINE auto negated(auto x) {
    if constexpr (requires { x.re; }) return decltype(x){-x.re, -x.im};
    else return -x;
}

// b[0] to b[N], a[0] to a[N].
template <class T> ZeqStatus prepareArbitrary(const Recursive<T>& state, const T* taps) {
    int order = state.count;
    // The taps begin a register's worth into their arrays, and findSteady counts on the same
    // offset. For order 2 the lead is taps[3], behind b0, b1 and b2.
    T *b = state.taps.forward + lanes<T>, *a = state.taps.feedback + lanes<T>, lead = get(taps + order + 1);
    ZEQ_REQUIRE(!isZero(lead), ZEQ_ERR_ZERO_DIVISOR);
    Normalize<T> normal(lead);
    for (int k = 0; k <= order; k++) b[k] = normal(get(taps + k));
    // Starts at 1: a[0] keeps the zero from init, as the lead is used up by the division.
    for (int k = 1; k <= order; k++) a[k] = negated(normal(get(taps + order + 1 + k)));
    return ZEQ_OK;
}

// b0, b1, b2, a0, a1, a2 of every stage.
template <class T> ZeqStatus prepareStages(const Recursive<T>& state, const T* taps) {
    for (int s = 0; s < state.count; s++, taps += 6) {
        T lead = get(taps + 3);
        // A stage whose b0 is zero is refused too. Earlier stages are already written by then,
        // which does no harm as the id is still 0.
        ZEQ_REQUIRE(!isZero(get(taps)) && !isZero(lead), ZEQ_ERR_ZERO_DIVISOR);
        Normalize<T> normal(lead);
        Stages<T>& to = state.stages[s / lanes<T>];
        // The same lane as in eachDelay, so taps and delay line of a stage meet. Lanes behind the
        // last stage keep their zeros from init.
        auto set = [&](Vec<T>& v, T x) { ((T*)&v)[s % lanes<T>] = x; };
        set(to.b0, normal(get(taps))), set(to.b1, normal(get(taps + 1))), set(to.b2, normal(get(taps + 2)));
        set(to.a1, negated(normal(get(taps + 4)))), set(to.a2, negated(normal(get(taps + 5))));
    }
    return ZEQ_OK;
}

template <class T, class V>
ZeqStatus init(const Kind& kind, IIRState** ppState, const T* pTaps, int count, const V* pDlyLine, Zeq8u* pBuf) {
    ZEQ_REQUIRE(notNull(pTaps, ppState, pBuf), ZEQ_ERR_NULL);
    int size;
    // The size itself is not needed, only whether the count is allowed. The length of pBuf is not
    // passed, so callers must provide what getSize told them.
    ZEQ_REQUIRE(getSize<T>(kind, count, &size) == ZEQ_OK, ZEQ_ERR_FILTER_ORDER);
    ControlScope exact(0, flushToZero | denormalsAreZero);

    // Until all stands, the id is 0 and no filter accepts the state.
    auto& state = *atBoundary<Recursive<T>, 32>(pBuf);
    // The header is put together outside the buffer, because list must first hand out the sections
    // and add up their bytes before the buffer can be cleared, and clearing would wipe a header
    // already in place. Taps and delay line are read only afterwards, so they must not lie in
    // pBuf.
    Recursive<T> header = {};
    header.form = kind.form, header.converts = kind.converts;
    header.count = header.taps.order = count;
    Sections sections(&state, sizeof state);
    header.list(sections);
    memset((void*)&state, 0, sections.bytes());
    memcpy((void*)&state, &header, sizeof header);
    *ppState = (IIRState*)&state;

    setDelay(state, pDlyLine);
    // If a lead is zero, *ppState is already set but the id stays 0, so isKind turns the state
    // away in later calls.
    ZeqStatus status = kind.form == Form::arbitrary ? prepareArbitrary(state, pTaps) : prepareStages(state, pTaps);
    if (status == ZEQ_OK) state.id = kind.id();
    return status;
}

// What callers give and get as a delay line: for doubles, integers in one kind.
template <Form form, class T, class D>
using DelayValue = std::conditional_t<form == Form::DF1 && std::is_same_v<D, Zeq32s>, Zeq32s, T>;

}  // namespace

// ---- Exports -----------------------------------------------------------------------------------

#define STATE(number, form, T, D, name, each, once)                                                      \
    ZeqStatus zeqsIIRGetStateSize##name(int count, int* pSize) {                                         \
        return getSize<Zeq##T>(kindOf<Form::form, Zeq##T, Zeq##D>, count, pSize);                        \
    }                                                                                                    \
    ZeqStatus zeqsIIRInit##name(IIRState** ppState, const Zeq##T* pTaps, int count,                      \
                                const DelayValue<Form::form, Zeq##T, Zeq##D>* pDlyLine, Zeq8u* pBuf) {   \
        return init(kindOf<Form::form, Zeq##T, Zeq##D>, ppState, pTaps, count, pDlyLine, pBuf);          \
    }
// Every kind has its own size and Init functions. Those for delay lines, below, serve several
// forms of the same types and tell them apart by the id, so they are listed by types.
ZEQ_IIR_KINDS(STATE)

#define DELAY_LINE(name, V, T, D, ...)                                              \
    ZeqStatus zeqsIIRGetDlyLine##name(const IIRState* pState, Zeq##V* pDlyLine) {   \
        return getDelayOf<Zeq##T, Zeq##D, __VA_ARGS__>(pState, pDlyLine);           \
    }                                                                               \
    ZeqStatus zeqsIIRSetDlyLine##name(IIRState* pState, const Zeq##V* pDlyLine) {   \
        return setDelayOf<Zeq##T, Zeq##D, __VA_ARGS__>(pState, pDlyLine);           \
    }
#define DELAY_LINES(name, T, D) DELAY_LINE(name, T, T, D, Form::arbitrary, Form::biquad)
DELAY_LINE(_32f, 32f, 32f, 32f, Form::arbitrary, Form::biquad, Form::DF1)
DELAY_LINES(_32fc, 32fc, 32fc)
DELAY_LINES(_64f, 64f, 64f)
DELAY_LINES(_64fc, 64fc, 64fc)
DELAY_LINES(32f_16s, 32f, 16s)
DELAY_LINES(32fc_16sc, 32fc, 16sc)
DELAY_LINES(64f_32f, 64f, 32f)
DELAY_LINES(64f_32s, 64f, 32s)
DELAY_LINES(64f_16s, 64f, 16s)
DELAY_LINES(64fc_32fc, 64fc, 32fc)
DELAY_LINES(64fc_32sc, 64fc, 32sc)
DELAY_LINES(64fc_16sc, 64fc, 16sc)
DELAY_LINE(64f_DF1_32s, 32s, 64f, 32s, Form::DF1)
