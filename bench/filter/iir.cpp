// Recursive filters beside plain loops and liquid-dsp's.
#include <liquid/liquid.h>

#include <algorithm>

#include "bench.h"
#include "zeqsp.h"

// Times the library's recursive filters against plain loops and liquid-dsp: cascades of
// second-order stages, single filters of higher order, complex samples, several channels and
// integers. Filter states and delay lines are made before a race and carry over from run to run,
// so the closures do nothing but filter.
static constexpr int len = 4096;
// Three feedforward taps, then three feedback taps led by a 1. Both halves sum to 0.7, so a
// constant passes with gain 1 and even 8 stages keep the level.
static const std::vector<double> stage = {0.2, 0.3, 0.2, 1, -0.6, 0.3};

// `times` copies of the taps, in a state.
template <class T, class GetSize, class Init>
static IIRState* stateOf(GetSize getSize, Init init, int count, const std::vector<double>& taps, int times = 1) {
    std::vector<T> all;
    for (int i = 0; i < times; i++) all.insert(all.end(), taps.begin(), taps.end());
    int size;
    getSize(count, &size);
    IIRState* state;
    init(&state, all.data(), count, nullptr, (Zeq8u*)benchMemory(size));
    return state;
}
// count goes in twice, as the number of stages and as the number of copies of their taps. T is the
// type of the taps, not of the samples: CASCADE(64f, 64f_BiQuad_32s, 2) filters integers with taps
// in double.
#define CASCADE(T, name, count) \
    stateOf<Zeq##T>(zeqsIIRGetStateSize##name, zeqsIIRInit##name, count, stage, count)

// One stage after the other, each with all it needs in registers.
template <class T> static void plainStages(const T* x, T* y, T* delay, int count) {
    const T b0 = stage[0], b1 = stage[1], b2 = stage[2], a1 = stage[4], a2 = stage[5];
    // After the first stage, x = y lets the next ones work in place on the results so far.
    for (int s = 0; s < count; s++, x = y) {
        // Kept in locals so that a store to y cannot force them to be reloaded; the values go back
        // after the loop, for the next run.
        T d0 = delay[2 * s], d1 = delay[2 * s + 1];
        for (int i = 0; i < len; i++) {
            // d0 needs the old d1, so it must be updated first. An impulse of 1 gives 0.2 and
            // leaves d0 = 0.3 + 0.6 * 0.2 = 0.42, which is the next result if zeros follow.
            T in = x[i], out = b0 * in + d0;
            d0 = b1 * in - a1 * out + d1;
            d1 = b2 * in - a2 * out;
            y[i] = out;
        }
        delay[2 * s] = d0, delay[2 * s + 1] = d1;
    }
    written(y);
}

// taps holds order + 1 feedforward taps, then as many feedback ones, whose first is not read and
// is taken as 1. delay needs order + 1 elements: the last stays zero, as the callers make it, and
// spares the loop a special case at its end.
template <class T> static void plainOrder(const T* x, T* y, const T* taps, T* delay, int order) {
    const T *b = taps, *a = taps + order + 1;
    for (int i = 0; i < len; i++) {
        T in = x[i], out = b[0] * in + delay[0];
        // Goes upward because delay[k + 1] must still hold its value from the previous sample.
        for (int k = 0; k < order; k++) delay[k] = b[k + 1] * in - a[k + 1] * out + delay[k + 1];
        y[i] = out;
    }
    written(y);
}

BENCH(IIRStages) {
    Zeq32f *x = benchVector<Zeq32f>(len), *y = benchVector<Zeq32f>(len);
    Zeq64f *u = benchVector<Zeq64f>(len), *v = benchVector<Zeq64f>(len);
    for (int count : {1, 2, 4, 8}) {
        std::vector<float> b, a;
        for (int s = 0; s < count; s++)
            b.insert(b.end(), &stage[0], &stage[3]), a.insert(a.end(), &stage[3], &stage[6]);
        IIRState *single = CASCADE(32f, _BiQuad_32f, count), *twice = CASCADE(64f, _BiQuad_64f, count);
        std::string stages = std::to_string(count) + "stages";
        race("IIR_32f_" + stages, len,
             {{"zeqSP", [=] { zeqsIIR_32f(x, y, len, single); }},
              {"plain", [=, delay = new Zeq32f[2 * count]()] { plainStages(x, y, delay, count); }},
              {"liquid", [=, peer = iirfilt_rrrf_create_sos(b.data(), a.data(), count)] {
                   iirfilt_rrrf_execute_block(peer, x, len, y);
               }}});
        race("IIR_64f_" + stages, len,
             {{"zeqSP", [=] { zeqsIIR_64f(u, v, len, twice); }},
              {"plain", [=, delay = new Zeq64f[2 * count]()] { plainStages(u, v, delay, count); }}});
    }
}

BENCH(IIROrder) {
    Zeq32f *x = benchVector<Zeq32f>(len), *y = benchVector<Zeq32f>(len);
    Zeq64f *u = benchVector<Zeq64f>(len), *v = benchVector<Zeq64f>(len);
    for (int order : {2, 4, 8, 12}) {
        // The feedback taps after the first sum to 0.5 at any order, which keeps the recursion
        // stable. Order 4 has ten taps of 0.125, of which taps[5] then becomes 1.
        std::vector<double> taps(2 * order + 2, 0.5 / order);
        taps[order + 1] = 1;
        Zeq32f* single = benchVector<Zeq32f>(taps.size());
        Zeq64f* twice = benchVector<Zeq64f>(taps.size());
        std::copy(taps.begin(), taps.end(), single), std::copy(taps.begin(), taps.end(), twice);
        IIRState* state = stateOf<Zeq32f>(zeqsIIRGetStateSize_32f, zeqsIIRInit_32f, order, taps);
        IIRState* state64 = stateOf<Zeq64f>(zeqsIIRGetStateSize_64f, zeqsIIRInit_64f, order, taps);
        race("IIR_32f_order" + std::to_string(order), len,
             {{"zeqSP", [=] { zeqsIIR_32f(x, y, len, state); }},
              {"plain", [=, delay = new Zeq32f[order + 1]()] { plainOrder(x, y, single, delay, order); }},
              {"liquid", [=, peer = iirfilt_rrrf_create(single, order + 1, single + order + 1, order + 1)] {
                   iirfilt_rrrf_execute_block(peer, x, len, y);
               }}});
        race("IIR_64f_order" + std::to_string(order), len,
             {{"zeqSP", [=] { zeqsIIR_64f(u, v, len, state64); }},
              {"plain", [=, delay = new Zeq64f[order + 1]()] { plainOrder(u, v, twice, delay, order); }}});
    }
}

// These let plainOrder take Zeq64fc as its T.
static Zeq64fc operator+(Zeq64fc a, Zeq64fc b) { return {a.re + b.re, a.im + b.im}; }
static Zeq64fc operator-(Zeq64fc a, Zeq64fc b) { return {a.re - b.re, a.im - b.im}; }
static Zeq64fc operator*(Zeq64fc a, Zeq64fc b) { return {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re}; }

BENCH(IIRComplex) {
    auto *x = (Zeq64fc*)benchVector<Zeq64f>(2 * len), *y = (Zeq64fc*)benchVector<Zeq64f>(2 * len);
    for (int order : {2, 8, 30}) {
        auto taps = benchVector<Zeq64fc>(2 * order + 2);
        for (int k = 0; k < 2 * order + 2; k++) taps[k] = {k == order + 1 ? 1 : 0.5 / order, 0};
        int size;
        zeqsIIRGetStateSize_64fc(order, &size);
        IIRState* state;
        zeqsIIRInit_64fc(&state, taps, order, nullptr, (Zeq8u*)benchMemory(size));
        race("IIR_64fc_order" + std::to_string(order), len,
             {{"zeqSP", [=] { zeqsIIR_64fc(x, y, len, state); }},
              {"plain", [=, delay = new Zeq64fc[order + 1]()] { plainOrder(x, y, taps, delay, order); }}});
    }
}

// Two channels beside one of them, and integer samples beside floats.
BENCH(IIRForms) {
    Zeq32f *x = benchVector<Zeq32f>(len), *y = benchVector<Zeq32f>(len), *z = benchVector<Zeq32f>(len);
    Zeq32s *i = benchVector<Zeq32s>(len), *j = benchVector<Zeq32s>(len), *k = benchVector<Zeq32s>(len);
    Zeq16s *s = benchVector<Zeq16s>(len), *t = benchVector<Zeq16s>(len);
    Zeq64f *u = benchVector<Zeq64f>(len), *v = benchVector<Zeq64f>(len);
    for (int count : {1, 2, 4}) {
        std::string stages = std::to_string(count) + "stages";
        // The library takes one state per channel through an array, and the closures keep that
        // array's address, so it is allocated rather than local.
        auto floats = new IIRState*[2], integers = new IIRState*[2];
        for (int c : {0, 1}) {
            floats[c] = CASCADE(32f, _BiQuad_32f, count);
            integers[c] = CASCADE(64f, 64f_BiQuad_32s, count);
        }
        auto dst = new Zeq32f*[2]{y, z};
        auto src = new const Zeq32f*[2]{x, x};
        auto dst32s = new Zeq32s*[2]{j, k};
        auto src32s = new const Zeq32s*[2]{i, i};
        auto factors = new int[2]();
        // Filters one channel where zeqsIIR_32f_P filters two over the same len, so equal speed
        // per channel shows as half the time.
        Runner one = {"one", [=] { zeqsIIR_32f(x, y, len, floats[0]); }};
        race("IIR_32f_P_" + stages, len, {{"zeqSP", [=] { zeqsIIR_32f_P(src, dst, len, 2, floats); }}, one});
        race("IIR64f_32s_PSfs_" + stages, len,
             {{"zeqSP", [=] { zeqsIIR64f_32s_PSfs(src32s, dst32s, len, 2, integers, factors); }},
              {"one", [=] { zeqsIIR64f_32s_Sfs(i, j, len, integers[0], 0); }}});

        IIRState *from16s = CASCADE(32f, 32f_BiQuad_16s, count), *from16s64f = CASCADE(64f, 64f_BiQuad_16s, count);
        IIRState *from32f = CASCADE(64f, 64f_BiQuad_32f, count), *from64f = CASCADE(64f, _BiQuad_64f, count);
        // A cascade with the same taps on doubles throughout; what the other forms take beyond it
        // is mainly the price of converting samples.
        Runner doubles = {"64f", [=] { zeqsIIR_64f(u, v, len, from64f); }};
        race("IIR32f_16s_Sfs_" + stages, len,
             {{"zeqSP", [=] { zeqsIIR32f_16s_Sfs(s, t, len, from16s, 1); }}, {"32f", one.work}});
        race("IIR64f_16s_Sfs_" + stages, len,
             {{"zeqSP", [=] { zeqsIIR64f_16s_Sfs(s, t, len, from16s64f, 1); }}, doubles});
        race("IIR64f_32s_Sfs_" + stages, len,
             {{"zeqSP", [=] { zeqsIIR64f_32s_Sfs(i, j, len, integers[0], 1); }}, doubles});
        race("IIR64f_32f_" + stages, len, {{"zeqSP", [=] { zeqsIIR64f_32f(x, y, len, from32f); }}, doubles});
    }
}
