#include "filter/iir/stages.h"

#include <algorithm>

namespace zeq {
namespace {

// One lane of all registers of a structure, moved to their lowest lanes, and back.
template <class T, class Lanes> ZEQ_INLINE Lanes takeLane(const Lanes& all, int lane) {
    Lanes one;
    for (int k = 0; k < (int)(sizeof all / 16); k++)
        ((Vec<T>*)&one)[k] = loadGroup<1>((const T*)&all + k * lanes<T> + lane);
    return one;
}
template <class T, class Lanes> ZEQ_INLINE void putLane(Lanes& all, int lane, const Lanes& one) {
    for (int k = 0; k < (int)(sizeof all / 16); k++)
        storeGroup<1>((T*)&all + k * lanes<T> + lane, ((const Vec<T>*)&one)[k]);
}

// One stage alone.
template <class T> ZEQ_INLINE void runAlone(Stages<T>& stage, Running<T>& r, const T* x, T* y, int len) {
#pragma GCC unroll 1
    for (int i = 0; i < len; i++) {
        stage.step(r, loadGroup<1>(x + i));
        storeGroup<1>(y + i, r.last);
    }
}

// A few samples: one stage after the other.
template <class T> void filterShort(const Channel<T>& ch, int len) {
    const T* x = ch.x;
    for (int s = 0; s < ch.count; s++, x = ch.y) {
        Stages<T>& stages = ch.stages[s / lanes<T>];
        Stages<T> one = takeLane<T>(stages, s % lanes<T>);
        Running<T> r = one.begin(ch.direct);
        Vec<T> lastInput = loadGroup<1>(x + len - 1);
        Vec<T> secondLastInput = len > 1 ? (Vec<T>)loadGroup<1>(x + len - 2) : one.delay[1];
        runAlone(one, r, x, ch.y, len);
        one.end(ch.direct, r, secondLastInput, lastInput);
        putLane<T>(stages, s % lanes<T>, one);
    }
}

// Stages side by side, each two samples behind the one before it: those of a cascade from row `from` on, as many as
// `rows` registers hold. Two registers, of one channel or of two, take little longer than one; more have no room.
template <int rows, class T> class SideBySide {
    static constexpr int N = lanes<T>;
    const T* x;
    T* y;
    Stages<T>* stages;
    int len, count;
    bool direct;
    __m128i lowest;  // the shuffle that takes the output from the lane of the last stage
    Running<T> running[rows];
    Vec<T> secondLastInput, lastInput;

    // What every stage has of the one before it, and the first of the channel's input.
    template <Vec<T> Running<T>::*value> ZEQ_INLINE Vec<T> fromBefore(int row, Vec<T> input) const {
        return raisedOnto<T>(row ? spread<N - 1, T>(running[row - 1].*value) : input, running[row].*value);
    }

    __attribute__((noinline)) void alone(int stage, const T* x, T* y, int len) {
        int row = stage / N, lane = stage % N;
        Stages<T> one = takeLane<T>(stages[row], lane);
        Running<T> r = takeLane<T>(running[row], lane);
        runAlone(one, r, x, y, len);
        storeGroup<1>((T*)&stages[row].after + lane, one.after);
        putLane<T>(running[row], lane, r);
    }

public:
    SideBySide(const Channel<T>& ch, int from, int len)
        : x(from ? ch.y : ch.x), y(ch.y), stages(ch.stages + from), len(len),
          count(std::min(ch.count - from * N, rows * N)), direct(ch.direct),
          lowest(_mm_add_epi8(_mm_setr_epi8(0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15),
                              _mm_set1_epi8((count - 1) % N * sizeof(T)))),
          secondLastInput(loadGroup<1>(x + len - 2)), lastInput(loadGroup<1>(x + len - 1)) {
        for (int row = 0; row < rows; row++) running[row] = stages[row].begin(direct);
    }

    // How many samples the last stage is behind the first.
    int lag() const { return 2 * (count - 1); }

    // Until the last stage has something to do, each one runs alone as far as it will be ahead.
    void head(int lead) {
        for (int s = 0; s < count && 2 * s < lead; s++) alone(s, s ? y : x, y, lead - 2 * s);
    }

    // All stages together; the first takes sample i.
    ZEQ_INLINE void step(int i) {
#pragma GCC unroll 2
        for (int row = rows - 1; row >= 0; row--) {
            const Vec<T> input = row ? Vec<T>{} : loadGroup<1>(x + i);     // no earlier, as registers are few
            stages[row].step(running[row], fromBefore<&Running<T>::secondLast>(row, input));
        }
        storeGroup<1>(y + i - lag(), (Vec<T>)_mm_shuffle_epi8((__m128i)running[rows - 1].last, lowest));
    }

    // The first stage has finished; the others take what is left. Every sample waits in its place in the
    // destination for the next stage.
    void tail() {
        for (int s = 1; s < count; s++) {
            Running<T> before = takeLane<T>(running[(s - 1) / N], (s - 1) % N);
            storeGroup<1>(y + len - 2 * s, before.secondLast);
            storeGroup<1>(y + len - 2 * s + 1, before.last);
        }
        for (int s = 1; s < count; s++) alone(s, y + len - 2 * s, y + len - 2 * s, 2 * s);
        for (int row = 0; row < rows; row++)
            stages[row].end(direct, running[row], fromBefore<&Running<T>::secondLast>(row, secondLastInput),
                            fromBefore<&Running<T>::last>(row, lastInput));
    }
};

// On its own, so that its loop has all registers.
template <class... Cascades> __attribute__((noinline)) void runTogether(int len, Cascades... cascades) {
    int lead = std::max({cascades.lag()...});
    (cascades.head(lead), ...);
    [&](auto... inRegisters) {
        for (int i = lead; i < len; i++) (inRegisters.step(i), ...);
        ((cascades = inRegisters), ...);
    }(cascades...);
    (cascades.tail(), ...);
}

// What is left of a cascade from a row on.
template <class T> void filterFrom(int row, const Channel<T>& ch, int len) {
    for (; ch.count > (row + 1) * lanes<T>; row += 2) runTogether(len, SideBySide<2, T>(ch, row, len));
    if (ch.count > row * lanes<T>) runTogether(len, SideBySide<1, T>(ch, row, len));
}

}  // namespace

template <class T> void filterStages(const Channel<T>* channels, int count, int len) {
    if (len < 16) {
        for (int c = 0; c < count; c++) filterShort(channels[c], len);
        return;
    }
    const Channel<T> &a = channels[0], &b = channels[count - 1];
    int row = 0;
    for (; count == 2 && std::min(a.count, b.count) > row * lanes<T>; row++)
        runTogether(len, SideBySide<1, T>(a, row, len), SideBySide<1, T>(b, row, len));
    for (int c = 0; c < count; c++) filterFrom(row, channels[c], len);
}

#define STAGES(T) template ZEQ_SHARED void filterStages<T>(const Channel<T>*, int, int);
STAGES(Zeq32f) STAGES(Zeq64f) STAGES(Zeq32fc) STAGES(Zeq64fc)

}  // namespace zeq
