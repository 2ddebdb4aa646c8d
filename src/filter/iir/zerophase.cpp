// Filtering forwards and backwards, which leaves every frequency where it was in time.
//
// Both passes begin at rest, as if their first sample had been there forever: the delay line is then that of a
// constant 1, times the sample. And they begin and end outside: the signal goes on for a while, turned round its
// first and its last sample.
#include <algorithm>

#include "filter/iir/filter.h"

namespace {

using namespace zeq;

// So much of the signal goes on beyond either end.
constexpr Zeq64s beyond(int order) { return 3 * (Zeq64s)order; }

// What follows the state in the caller's block: the steady delay line and two buffers, with more room than they need.
template <class T, class D> constexpr Zeq64u extraBytes(Zeq64u order) {
    // A buffer needs 3 * order elements and gets 6 * order + 1024; the surplus also covers what
    // atBoundary skips before the steady delay line. For order 4 and 32f that is 16 + 2 * 1048 * 4
    // = 8400 bytes, of which 16 + 2 * 48 = 112 are used.
    return order * sizeof(T) + 2 * (6 * order + 1024) * sizeof(D);
}

template <class T, class D, class GetSize> ZeqStatus getStateSize(int order, int* pSize, GetSize getPlainSize) {
    int plain;
    ZEQ_REQUIRE(notNull(pSize), ZEQ_ERR_NULL);
    // This must come first: it rejects orders below 1, which extraBytes would take for huge
    // unsigned numbers.
    if (ZeqStatus status = getPlainSize(order, &plain)) return status;
    const Zeq64u size = plain + extraBytes<T, D>(order);
    ZEQ_REQUIRE(size <= INT32_MAX, ZEQ_ERR_FILTER_ORDER);
    *pSize = size;
    return ZEQ_OK;
}

// The delay line that a constant 1 leaves: what all past samples add to each coming output.
template <class T> void findSteady(const Recursive<T>& state, T* steady) {
    // The feedback taps are stored negated and divided by a[0], so a[0] counts as 1 and
    // subtracting minusA adds the original taps.
    const T *b = state.taps.forward + lanes<T>, *minusA = state.taps.feedback + lanes<T>;
    double inputs = b[0], outputs = 1, sum = 0;
    for (int k = 1; k <= state.count; k++) inputs += b[k], outputs -= minusA[k];
    const double output = inputs / outputs;
    // Runs from the last tap down, so that one running sum serves all places: steady[k] holds the
    // share of taps k + 1 and up. With b = 0.25, 0.25 and minusA[1] = 0.5, the output is 0.5 / 0.5
    // = 1 and steady[0] = 0.25 + 0.5 = 0.75; the next output, 0.25 + 0.75, is 1 again.
    for (int k = state.count - 1; k >= 0; k--) steady[k] = sum += b[k + 1] + minusA[k + 1] * output;
}

template <class T, class D, class GetSize, class Init>
ZeqStatus init(IIRState** ppState, const T* pTaps, int order, const T* pDlyLine, Zeq8u* pBuf, GetSize getPlainSize,
               Init initPlain) {
    ZEQ_REQUIRE(notNull(pTaps, ppState, pBuf), ZEQ_ERR_NULL);
    int size, plain;
    // Only checks that the whole size is allowed, before anything is written to the buffer.
    if (ZeqStatus status = getStateSize<T, D>(order, &size, getPlainSize)) return status;
    if (ZeqStatus status = initPlain(ppState, pTaps, order, pDlyLine, pBuf)) return status;
    getPlainSize(order, &plain);
    Recursive<T>& state = stateOf<T>(*ppState);
    T* steady = atBoundary<T>(pBuf + plain);
    // Needs the normalised taps, so it can only follow initPlain.
    findSteady(state, steady);
    // The plain Init has left zeros where no delay line was given; here none means the steady one.
    if (!pDlyLine) std::copy_n(steady, order, state.delay);
    // The id is that of the plain filter of the same types, so this pointer alone tells filter
    // that the state was made for zero phase.
    state.steady = steady;
    return ZEQ_OK;
}

template <class T, class D, class Flip>
ZeqStatus filter(const D* pSrc, D* pDst, int len, IIRState* pState, Flip flip) {
    ZEQ_REQUIRE(notNull(pState, pSrc, pDst), ZEQ_ERR_NULL);
    ZEQ_REQUIRE((isKind<T, D, Form::arbitrary>(pState)), ZEQ_ERR_SPEC);
    Recursive<T>& state = stateOf<T>(pState);
    ZEQ_REQUIRE(notNull(state.steady), ZEQ_ERR_SPEC);
    // Three times the order may exceed an int. It is then cut to INT32_MAX, which no len
    // surpasses, so the call ends with ZEQ_ERR_SHORT_INPUT.
    const int order = state.count, extra = std::min<Zeq64s>(beyond(order), INT32_MAX);
    // The extensions read up to pSrc[extra] and down to pSrc[len - 1 - extra]. For order 2, extra
    // is 6 and the shortest input has 7 samples.
    ZEQ_REQUIRE(len > extra, ZEQ_ERR_SHORT_INPUT);
    ZEQ_REQUIRE(isLength(len, pSrc), ZEQ_ERR_LENGTH);

    // Both buffers lie directly behind the steady delay line, where extraBytes has made room.
    D *before = (D*)(state.steady + order), *behind = before + extra;
    const D first = get(pSrc), last = get(pSrc + len - 1);
    for (int i = 0; i < extra; i++) {
        // Turned round the end point in value as well as in time: a signal that starts 1, 2, 4, 7
        // is preceded by -5, -2, 0. Both extensions must be complete before the first run, since
        // pDst may be pSrc.
        before[i] = 2 * first - get(pSrc + extra - i);
        behind[i] = 2 * last - get(pSrc + len - 2 - i);
    }
    auto run = [&](const D* src, D* dst, int count) {
        Signal<D> signal[] = {{src, dst, pState, 0}};
        filterSignals<T>(signal, count);
    };
    // The delay line is kept for a constant 1, also when the caller has set it, and is scaled here
    // to the first sample of the extension. That sample must be read before the run overwrites it.
    for (int k = 0; k < order; k++) state.delay[k] *= before[0];
    // Three runs on one delay line act as a single pass over the extended signal, so their order
    // matters.
    run(before, before, extra), run(pSrc, pDst, len), run(behind, behind, extra);

    // The way back starts at the far end, so the filtered extension comes first, reversed, and
    // then the reversed results. What was filtered in front of the signal is not needed any more.
    std::reverse(behind, behind + extra), flip(pDst, len);
    // The second pass starts from the steady line even if the caller set another, scaled to the
    // last output of the first pass.
    for (int k = 0; k < order; k++) state.delay[k] = state.steady[k] * behind[0];
    run(behind, behind, extra), run(pDst, pDst, len);
    flip(pDst, len);
    // Makes calls independent of each other: a delay line set by the caller serves for one call,
    // after which the steady one is back.
    std::copy_n(state.steady, order, state.delay);
    return ZEQ_OK;
}

// Delay lines are those of the plain filter, but for what stands for none.
template <class T, class D, class Set> ZeqStatus setDelay(IIRState* pState, const T* pDlyLine, Set setPlain) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    ZEQ_REQUIRE((isKind<T, D, Form::arbitrary>(pState)), ZEQ_ERR_SPEC);
    // Null stands for the steady line, not for zeros. In a state from the plain Init steady is
    // null itself, and the plain function then clears the delay line.
    return setPlain(pState, pDlyLine ? pDlyLine : stateOf<T>(pState).steady);
}
template <class T, class D, class Get> ZeqStatus getDelay(const IIRState* pState, T* pDlyLine, Get getPlain) {
    ZEQ_REQUIRE(notNull(pState, pDlyLine), ZEQ_ERR_NULL);
    // Narrower than the test in the plain function, which also accepts cascades.
    ZEQ_REQUIRE((isKind<T, D, Form::arbitrary>(pState)), ZEQ_ERR_SPEC);
    return getPlain(pState, pDlyLine);
}

}  // namespace

// The flip goes by the type of the data, not of the taps: 64f_32f reverses 32f vectors.
#define ZERO_PHASE(name, T, D)                                                                                    \
    ZeqStatus zeqsIIRIIRGetStateSize##name(int order, int* pSize) {                                               \
        return getStateSize<Zeq##T, Zeq##D>(order, pSize, zeqsIIRGetStateSize##name);                             \
    }                                                                                                             \
    ZeqStatus zeqsIIRIIRInit##name(IIRState** ppState, const Zeq##T* pTaps, int order, const Zeq##T* pDlyLine,    \
                                   Zeq8u* pBuf) {                                                                 \
        return init<Zeq##T, Zeq##D>(ppState, pTaps, order, pDlyLine, pBuf, zeqsIIRGetStateSize##name,             \
                                    zeqsIIRInit##name);                                                           \
    }                                                                                                             \
    ZeqStatus zeqsIIRIIR##name(const Zeq##D* pSrc, Zeq##D* pDst, int len, IIRState* pState) {                     \
        return filter<Zeq##T>(pSrc, pDst, len, pState, zeqsFlip_##D##_I);                                         \
    }                                                                                                             \
    ZeqStatus zeqsIIRIIR##name##_I(Zeq##D* pSrcDst, int len, IIRState* pState) {                                  \
        return filter<Zeq##T>(pSrcDst, pSrcDst, len, pState, zeqsFlip_##D##_I);                                   \
    }                                                                                                             \
    ZeqStatus zeqsIIRIIRGetDlyLine##name(const IIRState* pState, Zeq##T* pDlyLine) {                              \
        return getDelay<Zeq##T, Zeq##D>(pState, pDlyLine, zeqsIIRGetDlyLine##name);                               \
    }                                                                                                             \
    ZeqStatus zeqsIIRIIRSetDlyLine##name(IIRState* pState, const Zeq##T* pDlyLine) {                              \
        return setDelay<Zeq##T, Zeq##D>(pState, pDlyLine, zeqsIIRSetDlyLine##name);                               \
    }
ZERO_PHASE(_32f, 32f, 32f)
ZERO_PHASE(_64f, 64f, 64f)
ZERO_PHASE(64f_32f, 64f, 32f)
