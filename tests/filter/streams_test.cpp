// Signals that come in pieces: whatever hands something back for the next call, or keeps it, gives what one call for
// the whole signal gives.
#include <algorithm>
#include <memory>

#include "filter/iir.h"

namespace {

// Both lengths are multiples of 4, the longest step used below, so no element is left over.
const int length = emulated() ? 6000 : 200000;

// Numbers that keep every result within range.
template <class T> std::vector<T> noise(int len) {
    // The seed is the length, so asking twice for as many elements of a type gives the same
    // numbers. Taps and signals can therefore be made anew for each stream.
    std::mt19937 random(len);
    // The limit goes by one part of a complex number, not by the whole: 16-bit parts stay within
    // 3000 whether T has one of them or two.
    const double most = !isInteger<T> ? 1 : sizeof(Part<T>) == 1 ? 100 : sizeof(Part<T>) == 2 ? 3000 : 1e8;
    std::uniform_real_distribution<double> value(std::is_unsigned_v<T> ? 0 : -most, most);
    std::vector<T> v(len);
    for (T& x : v) x = number<T>(value(random), value(random));
    return v;
}

// `start` makes a new stream: a function that takes the next elements, `step` or a multiple of them, and returns how
// many results it gave, up to `most` for each element. Results may differ by so much.
template <class S, class D, class Start>
void flows(const char* name, Start start, double bound = 0, int step = 1, int most = 1) {
    // Runs one stream over the whole signal in a single call and a second one over the same signal
    // in random pieces, and compares the results part by part.
    SCOPED_TRACE(name);
    const std::vector<S> src = noise<S>(length);
    std::vector<D> expected(length * most), actual = expected;
    // The stream made here is used for this call and then dropped. The pieces below need another
    // from start(), with a state of its own, because one that had already seen the signal would go
    // on from its end.
    const int count = start()(src.data(), length / step * step, expected.data());
    ASSERT_GT(count, 0);

    auto stream = start();
    std::mt19937 random(1);
    int done = 0;
    for (int i = 0, steps = length / step, piece; i < steps; i += piece) {
        // First a limit is drawn and then a length up to it, so pieces of a few elements come as
        // often as long ones; the limit 1 alone makes at least a fifth of them single steps.
        // Lengths are counted in steps, so a piece is never a broken one.
        const int longest[] = {1, 8, 50, 300, 5000};
        piece = std::min<int>(1 + random() % longest[random() % 5], steps - i);
        // `done` counts results and not elements, as a stream may give fewer or more of them than
        // it takes, or none at all for a short piece.
        done += stream(&src[i * step], piece * step, &actual[done]);
    }
    // This has to hold before the comparison, which would otherwise read places that one of the
    // two runs never filled.
    ASSERT_EQ(done, count);
    auto a = (const Part<D>*)expected.data(), b = (const Part<D>*)actual.data();
    // Complex results are compared as twice as many real ones. A NaN on either side fails, since
    // no comparison with it is true, and a bound of 0 asks for equal values.
    for (size_t i = 0; i < count * sizeof(D) / sizeof *a; i++) ASSERT_LE(std::abs((double)a[i] - b[i]), bound) << i;
}

// Integers may be one apart, where a sum close to a half rounds either way. The bounds for floats
// and doubles fit signals of up to 1, which is what noise() gives for them.
template <class T> constexpr double lastPlaces = isInteger<T> ? 1 : sizeof(Part<T>) == 4 ? 2e-5 : 1e-13;

using Block = std::vector<Zeq8u>;

// Two results of each element, one after the other.
template <class T> int join(const std::vector<T>& a, const std::vector<T>& b, T* dst) {
    // Writes twice the length of a, so b must not be shorter and dst needs room for both.
    for (size_t i = 0; i < a.size(); i++) dst[2 * i] = a[i], dst[2 * i + 1] = b[i];
    return 2 * a.size();
}

// ---- Filters -----------------------------------------------------------------------------------

// The delay line goes back into the place that it came from.
template <class S, class Spec>
void flowsFIR(const char* name, auto getSize, auto init, auto run, int kept, int up = 1, int down = 1) {
    int specSize, bufferSize;
    // The sizes are asked for once, and each stream then makes a spec, a buffer and a delay line
    // of those sizes for itself.
    ASSERT_EQ(getSize(&specSize, &bufferSize), ZEQ_OK);
    // The step is `down`, so a piece is always a whole number of rounds, each taking `down`
    // elements and giving `up`. flows is left at one result for each element, which is enough only
    // while `up` is not above `down`, as with 3 and 4.
    flows<S, S>(name, [=] {
        Block spec(specSize);
        EXPECT_EQ(init((Spec*)spec.data()), ZEQ_OK);
        // The spec is moved and not copied, so it stays at the address at which Init made it. The
        // delay line starts as zeros, and `kept` is 0 for a single tap; the extra element is there
        // because data() of an empty vector may be null. The function is mutable since each call
        // writes to the delay line.
        return [=, spec = std::move(spec), buffer = Block(bufferSize), delay = std::vector<S>(kept + 1)]
               (const S* src, int len, S* dst) mutable {
            // The length is given in rounds, 2 for 8 elements with down = 4. The delay line is
            // read and written in one place, as a caller with a single array would have it.
            EXPECT_EQ(run(src, dst, len / down, (Spec*)spec.data(), delay.data(), delay.data(), buffer.data()), ZEQ_OK);
            return len / down * up;
        };
    }, lastPlaces<S>, down);
}

// A state that Init places in a block of the right size.
template <class State> auto stateIn(auto getSize, auto init) {
    int size;
    EXPECT_EQ(getSize(&size), ZEQ_OK);
    auto block = std::make_shared<Block>(size);
    State* state;
    EXPECT_EQ(init(&state, block->data()), ZEQ_OK);
    // The pointer returned is to the state but shares the ownership of the block, so the block
    // lives until the last copy is gone. Copies of a lambda that holds it work on the same state,
    // so a new stream needs a new call of stateIn.
    return std::shared_ptr<State>(block, state);
}

TEST(Streams, OfFilters) {
// S is the type of the signal and T that of the taps, which differ for 16-bit signals with float
// taps. FIRSR keeps n - 1 elements. FIRMR puts zeros between elements to triple the rate, so its n
// taps span only (n + 2) / 3 of them, 34 for 100 taps, and each 4 elements give 3 results. The
// taps are made outside of the streams, and so the spec of each stream is made from the same ones.
#define FIR(S, T, type)                                                                                              \
    for (int n : {1, 7, 100}) {                                                                                      \
        const std::vector<Zeq##T> taps = noise<Zeq##T>(n);                                                           \
        flowsFIR<Zeq##S, FIRSRSpec>("FIRSR_" #S,                                                                     \
            [=](int* spec, int* buffer) { return zeqsFIRSRGetSize(n, type, spec, buffer); },                         \
            [=](FIRSRSpec* spec) { return zeqsFIRSRInit_##T(taps.data(), n, ZEQ_ALG_AUTO, spec); },                  \
            zeqsFIRSR_##S, n - 1);                                                                                   \
        flowsFIR<Zeq##S, FIRMRSpec>("FIRMR_" #S,                                                                     \
            [=](int* spec, int* buffer) { return zeqsFIRMRGetSize(n, 3, 4, type, spec, buffer); },                   \
            [=](FIRMRSpec* spec) { return zeqsFIRMRInit_##T(taps.data(), n, 3, 1, 4, 2, spec); },                    \
            zeqsFIRMR_##S, (n + 2) / 3, 3, 4);                                                                       \
    }
    FIR(32f, 32f, ZEQ_TYPE_32F) FIR(32fc, 32fc, ZEQ_TYPE_32FC) FIR(64f, 64f, ZEQ_TYPE_64F)
    FIR(64fc, 64fc, ZEQ_TYPE_64FC) FIR(16s, 32f, ZEQ_TYPE_32F) FIR(16sc, 32fc, ZEQ_TYPE_32FC)

#define LMS(code, S, mu)                                                                                             \
    for (int n : {7, 100})                                                                                           \
        flows<Zeq##S, Zeq##S>("FIRLMS" #code, [=] {                                                                  \
            auto state = stateIn<FIRLMSState>([=](int* size) { return zeqsFIRLMSGetStateSize##code(n, 0, size); },   \
                [=](auto** state, Zeq8u* p) { return zeqsFIRLMSInit##code(state, nullptr, n, nullptr, 0, p); });     \
            return [=](const Zeq##S* src, int len, Zeq##S* dst) {                                                    \
                EXPECT_EQ(zeqsFIRLMS##code(src, src, dst, len, mu, state.get()), ZEQ_OK);                            \
                return len;                                                                                          \
            };                                                                                                       \
        });
    LMS(_32f, 32f, 0.001f) LMS(32f_16s, 16s, 1e-10f)

    const float taps[] = {0.5f, -0.3f, 0.2f, 0.25f, -0.3f, 0.2f};
    // The FIR filter uses the first three places and taps only. The IIR filter takes the other
    // three for its feedback, whose taps add up to 0.25 + 0.3 + 0.2 = 0.75 in size; as this is
    // below 1, the output stays bounded over the whole signal. Delays of 200 and 300 are longer
    // than many pieces, so the state has to carry samples over several calls.
    const int places[] = {0, 3, 200, 2, 9, 300};
    flows<Zeq32f, Zeq32f>("FIRSparse", [&] {
        auto state = stateIn<FIRSparseState>([](int* size) { return zeqsFIRSparseGetStateSize_32f(3, 200, size); },
            [&](auto** state, Zeq8u* p) { return zeqsFIRSparseInit_32f(state, taps, places, 3, nullptr, p); });
        return [=](const float* src, int len, float* dst) {
            // A refused call counts as no results, so flows fails on the count. The same goes for
            // the other streams that return 0.
            return zeqsFIRSparse_32f(src, dst, len, state.get()) == ZEQ_OK ? len : 0;
        };
    });
    // No bound is given, so the pieces must agree exactly with the single call, even though each
    // result feeds back into later ones.
    flows<Zeq32f, Zeq32f>("IIRSparse", [&] {
        auto state = stateIn<IIRSparseState>(
            [](int* size) { return zeqsIIRSparseGetStateSize_32f(3, 3, 200, 300, size); },
            [&](auto** state, Zeq8u* p) { return zeqsIIRSparseInit_32f(state, taps, places, 3, 3, nullptr, p); });
        return [=](const float* src, int len, float* dst) {
            return zeqsIIRSparse_32f(src, dst, len, state.get()) == ZEQ_OK ? len : 0;
        };
    });

// A median is one of the elements and not a rounded sum, so no difference is allowed. Each stream
// owns a delay line, which starts as zeros and is passed both as the old and as the new one; it
// has room for `mask` elements, one more than an odd mask needs. The type code has to match T, as
// the size of the buffer is asked for by it.
#define MEDIAN(T, type)                                                                                              \
    for (int mask : {3, 9, 31})                                                                                      \
        flows<Zeq##T, Zeq##T>("FilterMedian_" #T, [=] {                                                              \
            int size;                                                                                                \
            zeqsFilterMedianGetBufferSize(mask, type, &size);                                                        \
            return [=, delay = std::vector<Zeq##T>(mask), buffer = Block(size)]                                      \
                   (const Zeq##T* src, int len, Zeq##T* dst) mutable {                                               \
                zeqsFilterMedian_##T(src, dst, len, mask, delay.data(), delay.data(), buffer.data());                \
                return len;                                                                                          \
            };                                                                                                       \
        });
    MEDIAN(8u, ZEQ_TYPE_8U) MEDIAN(16s, ZEQ_TYPE_16S) MEDIAN(32s, ZEQ_TYPE_32S)
    MEDIAN(32f, ZEQ_TYPE_32F) MEDIAN(64f, ZEQ_TYPE_64F)
}

// Two channels, the second with more taps than the first.
template <class T, class D, class V> void flowsInChannels(const Kind<T, D, V>& kind, auto run) {
    flows<D, D>(kind.name, [=] {
        // Both states are made anew for each stream, so that the second run starts from the same
        // point as the first. randomTaps is called again as well and has to give the same taps
        // each time, or the two runs could not agree.
        auto first = std::make_shared<StateOf<T, D, V>>(kind, randomTaps(kind, 2), 2);
        auto second = std::make_shared<StateOf<T, D, V>>(kind, randomTaps(kind, 5), 5);
        return [=](const D* src, int len, D* dst) {
            std::vector<D> a(len), b(len);
            // Both channels read the same signal but write to arrays of their own. With different
            // numbers of taps their results differ, so a mix-up of the states would show.
            const D* sources[] = {src, src};
            D* results[] = {a.data(), b.data()};
            IIRState* states[] = {*first, *second};
            EXPECT_EQ(run(sources, results, len, 2, states), ZEQ_OK);
            // The channels are interleaved, x0 of the first, x0 of the second, x1 of the first and
            // so on. This keeps the order the same however the signal is cut; one channel after
            // the other would depend on the length of the pieces. It also makes two results for
            // each element, hence the 2 below.
            return join(a, b, dst);
        };
    }, lastPlaces<D>, 1, 2);
}

TEST(Streams, OfRecursiveFilters) {
    eachKind([]<class T, class D, class V>(const Kind<T, D, V>& kind) {
        for (int count : {1, 3, 8})
            flows<D, D>(kind.name, [=] {
                // The lambda holds the state through a shared pointer, which keeps it alive after
                // this function has returned and lets it change from call to call.
                auto state = std::make_shared<StateOf<T, D, V>>(kind, randomTaps(kind, count), count);
                return [=](const D* src, int len, D* dst) {
                    EXPECT_EQ(kind.filter(src, dst, len, *state, 1), ZEQ_OK);
                    return len;
                };
            }, lastPlaces<D>);
        // The functions for several channels exist here for these types only, and the lambda is
        // compiled for each kind. The test must therefore be made while compiling: a plain if
        // would still have to compile the call with the wrong types.
        if constexpr (std::is_same_v<T, Zeq32f> && std::is_same_v<D, Zeq32f>)
            if (kind.form != Form::arbitrary) flowsInChannels(kind, zeqsIIR_32f_P);
        if constexpr (std::is_same_v<T, Zeq64f> && std::is_same_v<D, Zeq32s>)
            flowsInChannels(kind, [](auto... arguments) {
                // flowsInChannels passes five arguments, and this function takes a sixth: one
                // factor for each of the two channels. They differ, so exchanging them would
                // change the results.
                const int factors[] = {0, 1};
                return zeqsIIR64f_32s_PSfs(arguments..., factors);
            });
    });
}

// ---- Wavelets ----------------------------------------------------------------------------------

TEST(Streams, OfWavelets) {
    const std::vector<float> low = noise<float>(5), high = noise<float>(8);
    // getSize and init have to be given the same lengths and offsets, since the block is just as
    // large as getSize says. The vector is handed on without being copied, so the state stays
    // where init put it.
    auto start = [&](auto getSize, auto init, ZeqDataType type) {
        int size;
        EXPECT_EQ(getSize(type, 5, 3, 8, 0, &size), ZEQ_OK);
        Block block(size);
        EXPECT_EQ(init(block.data(), low.data(), 5, 3, high.data(), 8, 0), ZEQ_OK);
        return block;
    };
// Forwards, 2 elements give one result in each of two bands, so the step is 2 and join writes as
// many results as there were elements. Backwards, the same signal serves as both bands and each
// element gives 2 results, hence the 1 and 2 at the end. The forward results are floats whatever
// the signal is, so their bound is scaled for integers: 1e-6 * 3e4 = 0.03. The inner lambdas only
// turn the pointer to the block into the type of state that each Init wants.
#define WAVELET(forwards, backwards, T, type)                                                                        \
    flows<Zeq##T, Zeq32f>("WTFwd_" #forwards, [&] {                                                                  \
        auto init = [](Zeq8u* p, auto... rest) { return zeqsWTFwdInit_##forwards((WTFwdState*)p, rest...); };        \
        return [state = start(zeqsWTFwdGetSize, init, type)](const Zeq##T* src, int len, float* dst) mutable {       \
            std::vector<float> a(len / 2), b(len / 2);                                                               \
            EXPECT_EQ(zeqsWTFwd_##forwards(src, a.data(), b.data(), len / 2, (WTFwdState*)state.data()), ZEQ_OK);    \
            return join(a, b, dst);                                                                                  \
        };                                                                                                           \
    }, 1e-6 * (isInteger<Zeq##T> ? 3e4 : 1), 2);                                                                     \
    flows<Zeq32f, Zeq##T>("WTInv_" #backwards, [&] {                                                                 \
        auto init = [](Zeq8u* p, auto... rest) { return zeqsWTInvInit_##backwards((WTInvState*)p, rest...); };       \
        return [state = start(zeqsWTInvGetSize, init, type)](const float* src, int len, Zeq##T* dst) mutable {       \
            EXPECT_EQ(zeqsWTInv_##backwards(src, src, len, dst, (WTInvState*)state.data()), ZEQ_OK);                 \
            return 2 * len;                                                                                          \
        };                                                                                                           \
    }, lastPlaces<Zeq##T>, 1, 2);
    // Here T is the type of the signal on the fine side; the bands are floats in each case.
    WAVELET(32f, 32f, 32f, ZEQ_TYPE_32F) WAVELET(8u32f, 32f8u, 8u, ZEQ_TYPE_8U)
    WAVELET(16s32f, 32f16s, 16s, ZEQ_TYPE_16S) WAVELET(16u32f, 32f16u, 16u, ZEQ_TYPE_16U)
}

// ---- Signals that are made, or thinned out -----------------------------------------------------

TEST(Streams, OfGenerators) {
// Nothing is read from the signal, whose bytes only count how many results are due. The phase is
// what one call hands to the next: each stream starts with its own copy at 1, and the function
// changes it through the pointer. It is rounded at each hand-over, which the single call does not
// do, so the bounds are wider than lastPlaces, 1e-3 against 2e-5 for floats.
#define WAVES(T, F, magnitude, bound)                                                                                \
    flows<Zeq8u, Zeq##T>("Tone_" #T, [] {                                                                            \
        return [phase = Zeq##F(1)](const Zeq8u*, int len, Zeq##T* dst) mutable {                                     \
            return zeqsTone_##T(dst, len, magnitude, Zeq##F(0.0123), &phase, ZEQ_HINT_ACCURATE) == ZEQ_OK ? len : 0; \
        };                                                                                                           \
    }, bound);                                                                                                       \
    flows<Zeq8u, Zeq##T>("Triangle_" #T, [] {                                                                        \
        return [phase = Zeq##F(1)](const Zeq8u*, int len, Zeq##T* dst) mutable {                                     \
            return zeqsTriangle_##T(dst, len, magnitude, Zeq##F(0.0123), 1, &phase) == ZEQ_OK ? len : 0;             \
        };                                                                                                           \
    }, bound);
    // The phase has the precision of F and not of T, so the 16-bit waves carry theirs as a float.
    // With a magnitude of 1000 they may be 2 apart.
    WAVES(32f, 32f, 1, 1e-3) WAVES(32fc, 32f, 1, 1e-3) WAVES(64f, 64f, 1, 1e-10) WAVES(64fc, 64f, 1, 1e-10)
    WAVES(16s, 32f, 1000, 2) WAVES(16sc, 32f, 1000, 2)

#define RANDOM(name, T)                                                                                              \
    flows<Zeq8u, Zeq##T>("Rand" #name "_" #T, [] {                                                                   \
        int size;                                                                                                    \
        zeqsRand##name##GetSize_##T(&size);                                                                          \
        Block block(size);                                                                                           \
        EXPECT_EQ(zeqsRand##name##Init_##T((Rand##name##State*)block.data(), 20, 50, 7), ZEQ_OK);                    \
        return [=](const Zeq8u*, int len, Zeq##T* dst) mutable {                                                     \
            return zeqsRand##name##_##T(dst, len, (Rand##name##State*)block.data()) == ZEQ_OK ? len : 0;             \
        };                                                                                                           \
    });
    RANDOM(Uniform, 8u) RANDOM(Uniform, 16s) RANDOM(Uniform, 32f) RANDOM(Uniform, 64f)
    RANDOM(Gauss, 8u) RANDOM(Gauss, 16s) RANDOM(Gauss, 32f) RANDOM(Gauss, 64f)

#define SAMPLE(name, T, most)                                                                                        \
    flows<Zeq##T, Zeq##T>("Sample" #name "_" #T, [] {                                                                \
        return [phase = 1](const Zeq##T* src, int len, Zeq##T* dst) mutable {                                        \
            int count;                                                                                               \
            return zeqsSample##name##_##T(src, len, dst, &count, 3, &phase) == ZEQ_OK ? count : 0;                   \
        };                                                                                                           \
    }, 0, 1, most);
    SAMPLE(Down, 16s, 1) SAMPLE(Down, 64fc, 1) SAMPLE(Up, 32f, 3) SAMPLE(Up, 16sc, 3)
}

}  // namespace
