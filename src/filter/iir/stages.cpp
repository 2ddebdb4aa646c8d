#include "filter/iir/stages.h"

#include <algorithm>

namespace zeq {
namespace {

// One lane of the registers that a structure begins with, moved to their lowest lanes, and back.
template <int registers, class T, class Lanes> ZEQ_INLINE Lanes takeLane(const Lanes& all, int lane) {
    Lanes one;
    for (int k = 0; k < registers; k++)
        ((Vec<T>*)&one)[k] = loadGroup<1>((const T*)&all + k * lanes<T> + lane);
    return one;
}
template <int registers, class T, class Lanes> ZEQ_INLINE void putLane(Lanes& all, int lane, const Lanes& one) {
    for (int k = 0; k < registers; k++)
        storeGroup<1>((T*)&all + k * lanes<T> + lane, ((const Vec<T>*)&one)[k]);
}

// `rows` registers of stages of every channel, all of which work side by side. Two registers take little longer
// than one, and more have no room.
template <int channels, int rows, class T> class SideBySide {
    static constexpr int N = lanes<T>;
    Channel<T> channel[channels];
    const int len;
    Running<T> running[channels][rows];
    Vec<T> lastInput[channels] = {}, secondLastInput[channels] = {};

    // What stands in the lanes below those of a row.
    template <Vec<T> Running<T>::*value> ZEQ_INLINE Vec<T> raisedRow(int c, int row, Vec<T> input) const {
        return raisedOnto<T>(row ? spread<N - 1, T>(running[c][row - 1].*value) : input, running[c][row].*value);
    }

    void begin(int c) {
        const Channel<T>& ch = channel[c];
        if (ch.direct && len > 1) secondLastInput[c] = loadGroup<1>(ch.x + len - 2);
        if (ch.direct) lastInput[c] = loadGroup<1>(ch.x + len - 1);
        for (int row = 0; row < rows; row++) {
            const Stages<T>& s = ch.stages[row];
            const Vec<T>* d = s.delay;
            if (ch.direct)
                running[c][row] = {product<T>(s.b1, d[1]) + product<T>(s.b2, d[0]), product<T>(s.b2, d[1]), d[3], d[2]};
            else running[c][row] = {d[0], d[1], Vec<T>{}, Vec<T>{}};
        }
    }

    void end(int c) {
        for (int row = 0; row < rows; row++) {
            Stages<T>& s = channel[c].stages[row];
            const Running<T>& r = running[c][row];
            if (channel[c].direct) {
                s.delay[0] = len == 1 ? s.delay[1] : raisedRow<&Running<T>::secondLast>(c, row, secondLastInput[c]);
                s.delay[1] = raisedRow<&Running<T>::last>(c, row, lastInput[c]);
                s.delay[2] = r.secondLast;
                s.delay[3] = r.last;
            } else {
                s.delay[0] = (r.next + product<T>(s.a2, r.secondLast)) + product<T>(s.a1, r.last);
                s.delay[1] = r.after + product<T>(s.a2, r.last);
            }
        }
    }

    // A single stage, which takes `count` samples.
    void alone(int c, int stage, const T* x, T* y, int count) {
        int row = stage / N, lane = stage % N;
        const Stages<T> taps = takeLane<5, T>(channel[c].stages[row], lane);
        Running<T> r = takeLane<4, T>(running[c][row], lane);
        for (int i = 0; i < count; i++) storeGroup<1>(y + i, taps.step(r, loadGroup<1>(x + i)));
        putLane<4, T>(running[c][row], lane, r);
    }

    // Until the last stage has something to do, each one runs alone as far as it will be ahead.
    void head(int c, int lead) {
        const Channel<T>& ch = channel[c];
        for (int s = 0; s < ch.count; s++)
            alone(c, s, s ? ch.y : ch.x, ch.y, len > lead ? lead - 2 * s : len);
    }

    // From sample `from` on, all stages.
    void together(int from) {
        const T* x[channels];
        T* y[channels];
        __m128i lowest[channels];  // the shuffle that moves the last stage's output there
        Running<T> r[channels][rows];
        for (int c = 0; c < channels; c++) {
            const Channel<T>& ch = channel[c];
            x[c] = ch.x, y[c] = ch.y - 2 * (ch.count - 1);
            lowest[c] = _mm_add_epi8(_mm_setr_epi8(0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15),
                                     _mm_set1_epi8((ch.count - 1) % N * sizeof(T)));
            for (int row = 0; row < rows; row++) r[c][row] = running[c][row];
        }
        for (int i = from; i < len; i++)
#pragma GCC unroll 2
            for (int c = 0; c < channels; c++) {
                Vec<T> out;
#pragma GCC unroll 2
                for (int row = rows - 1; row >= 0; row--) {
                    Vec<T> in = row ? spread<N - 1, T>(r[c][row - 1].secondLast) : (Vec<T>)loadGroup<1>(x[c] + i);
                    Vec<T> done = channel[c].stages[row].step(r[c][row], raisedOnto<T>(in, r[c][row].secondLast));
                    if (row == rows - 1) out = done;
                }
                storeGroup<1>(y[c] + i, (Vec<T>)_mm_shuffle_epi8((__m128i)out, lowest[c]));
            }
        for (int c = 0; c < channels; c++)
            for (int row = 0; row < rows; row++) running[c][row] = r[c][row];
    }

    // The first stage has finished; the others take what is left. Every sample waits in its place in the
    // destination for the next stage.
    void tail(int c) {
        const Channel<T>& ch = channel[c];
        T* end = ch.y + len;
        for (int s = 1; s < ch.count; s++) {
            Running<T> before = takeLane<4, T>(running[c][(s - 1) / N], (s - 1) % N);
            storeGroup<1>(end - 2 * s, before.secondLast);
            storeGroup<1>(end - 2 * s + 1, before.last);
        }
        for (int s = 1; s < ch.count; s++) alone(c, s, end - 2 * s, end - 2 * s, 2 * s);
    }

public:
    template <class... Channels> SideBySide(int len, Channels... ch) : channel{ch...}, len(len) {
        int lead = 0;
        for (Channel<T>& c : channel) {
            c.count = std::min(c.count, rows * N);
            lead = std::max(lead, 2 * (c.count - 1));
        }
        for (int c = 0; c < channels; c++) begin(c), head(c, lead);
        if (len > lead) {
            together(lead);
            for (int c = 0; c < channels; c++) tail(c);
        }
        for (int c = 0; c < channels; c++) end(c);
    }
};

// What is left of a cascade, behind the first rows.
template <class T> Channel<T> behind(const Channel<T>& ch, int rows) {
    return {ch.y, ch.y, ch.stages + rows, ch.count - rows * lanes<T>, ch.direct};
}

template <class T> void filterRest(Channel<T> ch, int len) {
    for (; ch.count > lanes<T>; ch = behind(ch, 2)) SideBySide<1, 2, T>(len, ch);
    if (ch.count > 0) SideBySide<1, 1, T>(len, ch);
}

}  // namespace

template <class T> void filterStages(const Channel<T>* channels, int count, int len) {
    Channel<T> a = channels[0], b = channels[count - 1];
    if (count == 2)
        for (; a.count > 0 && b.count > 0; a = behind(a, 1), b = behind(b, 1)) SideBySide<2, 1, T>(len, a, b);
    filterRest(a, len);
    if (count == 2) filterRest(b, len);
}

#define STAGES(T) template void filterStages<T>(const Channel<T>*, int, int);
STAGES(Zeq32f) STAGES(Zeq64f) STAGES(Zeq32fc) STAGES(Zeq64fc)

}  // namespace zeq
