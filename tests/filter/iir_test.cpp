// Recursive filters.
#include "filter/iir.h"

#include <cmath>
#include <xmmintrin.h>

// A few whole numbers around 0.
template <class D> std::vector<D> signalOf(int len, int most = 1000) {
    // The seed is fixed, so a shorter signal is the beginning of a longer one, and a second call
    // repeats the first. Tests below rely on both.
    std::mt19937 random(7);
    std::vector<D> x(len);
    // Values run from -most to most - 1. Two random numbers are drawn for each sample, even where
    // the type has no imaginary part.
    for (D& v : x) v = number<D>((int)(random() % (2 * most)) - most, (int)(random() % (2 * most)) - most);
    return x;
}
template <class D> std::vector<Exact> exactly(const std::vector<D>& x) {
    std::vector<Exact> y;
    for (D v : x) y.push_back(exact(v));
    return y;
}

// How far results may be from the exact ones, which lie around 1000.
template <class T, class D> constexpr double tolerance =
    (isInteger<D> ? 0.5 : 0) + (sizeof(Part<T>) == 4 ? 2e-3 : sizeof(Part<D>) == 4 ? 5e-4 : 1e-11);

// Looks at as many samples as actual has, so expected may be longer. T must be named by the
// caller, since no argument carries the type of the taps.
template <class T, class D>
testing::AssertionResult near(const std::vector<Exact>& expected, const std::vector<D>& actual) {
    for (size_t i = 0; i < actual.size(); i++) {
        Exact error = expected[i] - exact(actual[i]);
        // A large result has lost as much to the rounding of its type.
        const long double unit = std::numeric_limits<Part<D>>::epsilon();
        // With float taps and samples the bound is 0.002 until a result passes about 16800, where
        // one epsilon of it becomes more. Integer samples get another 0.5 for rounding to whole
        // numbers.
        long double bound = std::max<long double>(tolerance<T, D>, std::abs(expected[i]) * unit);
        // Written as a negation so that a NaN, which fails every comparison, counts as an error.
        if (!(std::abs(error.real()) <= bound && std::abs(error.imag()) <= bound))
            return testing::AssertionFailure() << "sample " << i << " of " << actual.size() << " is "
                                               << exact(actual[i]) << ", not " << expected[i];
    }
    return testing::AssertionSuccess();
}

TEST(IIR, FollowsItsDefinition) {
    Fence fence;
    eachKind([&]<class T, class D, class V>(const Kind<T, D, V>& kind) {
        // Counts are orders or stages, depending on the kind.
        for (int count : {1, 2, 3, 4, 5, 8, 9, 13, 130}) {
            SCOPED_TRACE(testing::Message() << kind.name << " " << count);
            std::vector<T> taps = randomTaps(kind, count);
            const int most = count == 5 ? 1100 : 40;  // longer than a block, once
            std::vector<D> x = signalOf<D>(most);
            // Filtered once at full length: an output depends on no later input, so each shorter
            // run must match the beginning of it.
            std::vector<Exact> y = filtered(kind, taps, count, exactly(x));
            for (int len : {1, 2, 3, 7, 15, 16, 19, 33, most}) {
                StateOf state(kind, taps, count, len % 32);
                Guarded<D> src({x.begin(), x.begin() + len}, len % 7), dst(len, len % 5);
                ASSERT_EQ(kind.filter(src, dst, len, state, 0), ZEQ_OK);
                ASSERT_TRUE((near<T>(y, dst.values())));
                ASSERT_TRUE(dst.intact());

                // A new state, because the first one now remembers the samples it has seen.
                StateOf again(kind, taps, count);
                D* inPlace = fence.atEnd<D>(len);
                std::copy(x.begin(), x.begin() + len, inPlace);
                ASSERT_EQ(kind.filter(inPlace, inPlace, len, again, 0), ZEQ_OK);
                // Working in place must not change a bit, although the data now lies elsewhere in
                // memory.
                ASSERT_TRUE(sameBits(dst.values(), {inPlace, inPlace + len})) << "in place";
            }
        }
    });
}

// Wherever a signal is cut, and whichever state goes on with it.
TEST(IIR, GoesOnWhereItStopped) {
    eachKind([]<class T, class D, class V>(const Kind<T, D, V>& kind) {
        for (int count : {1, 2, 6}) {
            SCOPED_TRACE(testing::Message() << kind.name << " " << count);
            std::vector<T> taps = randomTaps(kind, count);
            std::vector<D> x = signalOf<D>(200), y(x.size());
            std::vector<V> delay(kind.delayLen(count)), again = delay;
            // first takes the signal in many pieces. second stops after 100 samples to hand over
            // its delay line.
            StateOf first(kind, taps, count), second(kind, taps, count);
            int i = 0;
            // The lengths add up to 200 and step around 16, so pieces begin at many different
            // offsets.
            for (int len : {1, 1, 1, 2, 3, 4, 15, 16, 17, 5, 31, 64, 40}) {
                ASSERT_EQ(kind.filter(&x[i], &y[i], len, first, 0), ZEQ_OK);
                i += len;
            }
            ASSERT_EQ(i, 200);
            // Integers for delay values round the past, which the first samples still show.
            std::vector<Exact> expected = filtered(kind, taps, count, exactly(x));
            ASSERT_TRUE((near<T>(expected, y)));

            ASSERT_EQ(kind.filter(&x[0], &y[0], 100, second, 0), ZEQ_OK);
            ASSERT_EQ(kind.getDelay(second, delay.data()), ZEQ_OK);
            // third has never seen the signal; it knows the past only through the delay line,
            // which must come back from it bit for bit.
            StateOf third(kind, taps, count, 5, delay.data());
            ASSERT_EQ(kind.getDelay(third, again.data()), ZEQ_OK);
            ASSERT_TRUE(sameBits(delay, again));
            // first has already run to the end of the signal. Setting the delay line must replace
            // all of its past, or it would part from third below.
            ASSERT_EQ(kind.setDelay(first, delay.data()), ZEQ_OK);
            std::vector<D> rest(100), restToo(100);
            ASSERT_EQ(kind.filter(&x[100], rest.data(), 100, third, 0), ZEQ_OK);
            ASSERT_EQ(kind.filter(&x[100], restToo.data(), 100, first, 0), ZEQ_OK);
            ASSERT_TRUE(sameBits(rest, restToo));
            // Only where delay values have the type of the taps is the past handed over without
            // rounding to integers, so only there is the rest held to the exact results.
            if (std::is_same_v<T, V>) { ASSERT_TRUE((near<T>({expected.begin() + 100, expected.end()}, rest))); }

            // A null pointer puts the filter to rest: each delay value reads as positive zero,
            // since bits are compared.
            ASSERT_EQ(kind.setDelay(first, nullptr), ZEQ_OK);
            ASSERT_EQ(kind.getDelay(first, again.data()), ZEQ_OK);
            ASSERT_TRUE(sameBits(std::vector<V>(delay.size()), again));
        }
    });
}

// In direct form I the delay line holds the last inputs and outputs of each stage.
TEST(IIR, ShowsItsHistory) {
    // Two stages of b0, b1, b2, a0, a1, a2: the first passes its input on, the second halves it.
    const double taps[] = {1, 0, 0, 1, 0, 0, 0.5, 0, 0, 1, 0, 0};
    eachDF1([&]<class T, class D, class V>(const Kind<T, D, V>& kind) {
        for (int len : {1, 2, 30}) {
            StateOf state(kind, std::vector<T>(taps, taps + 12), 2);
            std::vector<D> x(len), y(len);
            // Odd inputs, so that each half is a tie between two integers.
            for (int i = 0; i < len; i++) x[i] = D(5 + 2 * i);
            ASSERT_EQ(kind.filter(x.data(), y.data(), len, state, 0), ZEQ_OK);
            // With one sample there is no earlier input, and the value before it is the 0 of a
            // filter at rest.
            V last = V(x[len - 1]), before = len > 1 ? V(x[len - 2]) : V(0), delay[8];
            ASSERT_EQ(kind.getDelay(state, delay), ZEQ_OK);
            // Halves go to the even neighbour where the values are integers.
            auto half = [](V v) { return std::is_integral_v<V> ? V(std::nearbyint(v / 2.0)) : v / 2; };
            // Each stage shows two inputs and then two outputs, the older one first. After 5 and 7
            // the first stage holds 5, 7, 5, 7 and the second 5, 7, then 2.5 and 3.5, which are 2
            // and 4 as integers.
            V expected[] = {before, last, before, last, before, last, half(before), half(last)};
            for (int i = 0; i < 8; i++) EXPECT_EQ(delay[i], expected[i]) << kind.name << " " << len << " " << i;
        }
    });
}

TEST(IIR, ScalesRoundsAndSaturates) {
    const unsigned before = _mm_getcsr();
    eachKind([&]<class T, class D, class V>(const Kind<T, D, V>& kind) {
        if constexpr (isInteger<D>) {
            using P = Part<D>;
            constexpr P highest = std::numeric_limits<P>::max(), lowest = std::numeric_limits<P>::min();
            // b[0] = a[0] = 1 and zeros elsewhere let the signal through, so only scaling and
            // rounding remain. a[0] is at index 2 for order 1 and at index 3 in a stage.
            std::vector<T> through(kind.tapsLen(1));
            through[0] = through[kind.form == Form::arbitrary ? 2 : 3] = number<T>(1, 0);
            // x times 2^-factor has to come out as y; rounding holds the processor's mode bits: 0
            // to nearest even, 0x2000 down, 0x4000 up, 0x6000 towards zero.
            struct Case { int factor; unsigned rounding; P x, y; };
            // By factor 1, 5 becomes 2.5 and gives 2 to nearest but 3 upwards; by factor 3, 28
            // becomes 3.5 and gives 4. Low factors saturate. 2^1100 and beyond exceed double, yet
            // a zero sample must stay 0, where zero times infinity would be NaN.
            for (Case c : std::vector<Case>{
                     {1, 0, 3, 2}, {1, 0, 5, 2}, {1, 0, -3, -2}, {1, 0x4000, 5, 3}, {1, 0x2000, -5, -3},
                     {1, 0x6000, 7, 3}, {3, 0, 20, 2}, {3, 0, 28, 4}, {-1, 0, 1000, 2000},
                     {-1, 0, highest, highest}, {-1, 0, lowest, lowest}, {-10, 0, highest, highest},
                     {0, 0, lowest, lowest}, {0, 0, 0, 0}, {40, 0, highest, 0},
                     {-40, 0, 1, highest}, {-40, 0, -1, lowest}, {-40, 0, 0, 0}, {127, 0x4000, 1, 0},
                     {-1100, 0, 0, 0}, {1100, 0, lowest, 0}, {INT32_MAX, 0, highest, 0},
                     {INT32_MIN, 0, 1, highest}, {INT32_MIN, 0, -1, lowest}, {INT32_MIN, 0, 0, 0}}) {
                // 2^-127 is below the smallest normal float, 2^-126, but well within double, so
                // the 0 expected when rounding up holds for float taps only.
                if (c.factor == 127 && sizeof(Part<T>) == 8) continue;
                StateOf state(kind, through, 1);
                std::vector<D> x(20, number<D>(c.x, c.x)), y(20);
                _mm_setcsr(before | c.rounding);
                ZeqStatus status = kind.filter(x.data(), y.data(), 20, state, c.factor);
                // The mode goes back before anything is asserted, as a failed assertion leaves the
                // lambda at once.
                _mm_setcsr(before);
                ASSERT_EQ(status, ZEQ_OK);
                ASSERT_TRUE(sameBits(std::vector<D>(20, number<D>(c.y, c.y)), y))
                    << kind.name << ", " << c.x << " by 2^-" << c.factor;
            }

            // However little comes out, a factor can be low enough for it.
            through[0] = number<T>(std::numeric_limits<Part<T>>::min(), 0);
            StateOf state(kind, through, 1);
            D x[] = {number<D>(-1, 1)}, y[1];
            ASSERT_EQ(kind.filter(x, y, 1, state, INT32_MIN), ZEQ_OK);
            ASSERT_EQ(exact(y[0]), exact(number<D>(lowest, highest))) << kind.name;
        }
    });
}

// In a sharp filter, past outputs weigh a thousand times what comes out, and rounding moves the poles. The plain
// recursion in the taps' precision is the measure.
template <class T, class GetSize, class Init, class Filter>
static void expectPlainError(int order, double cutoff, GetSize getSize, Init init, Filter filter) {
    std::vector<Zeq8u> work(17000), block;
    double designed[26];
    ASSERT_EQ(zeqsIIRGenLowpass_64f(cutoff, 0, order, designed, zeqDesignButterworth, work.data()), ZEQ_OK);
    // The taps are rounded to T first and all three recursions use these, so the errors measured
    // are those of filtering, not of storing the design. A constant input of 1 gives the step
    // response.
    const std::vector<T> taps(designed, designed + 2 * order + 2), x(3000, 1);
    const T *b = &taps[0], *a = &taps[order + 1];
    std::vector<T> y(3000), plain(3000);
    std::vector<long double> exact(3000);
    int size;
    ASSERT_EQ(getSize(order, &size), ZEQ_OK);
    block.resize(size);
    IIRState* state;
    ASSERT_EQ(init(&state, taps.data(), order, nullptr, block.data()), ZEQ_OK);
    ASSERT_EQ(filter(x.data(), y.data(), 3000, state), ZEQ_OK);

    long double error = 0, plainError = 0;
    for (int n = 0; n < 3000; n++) {
        // The input is 1, so b[k] stands for its own product. The limit of n leaves out samples
        // before the start, which are 0.
        for (int k = 0; k <= std::min(order, n); k++) exact[n] += b[k], plain[n] += b[k];
        for (int k = 1; k <= std::min(order, n); k++)
            exact[n] -= a[k] * exact[n - k], plain[n] -= a[k] * plain[n - k];
        error = std::max(error, std::abs(y[n] - exact[n]));
        plainError = std::max(plainError, std::abs(plain[n] - exact[n]));
    }
    // Twice the error of the plain recursion is allowed. The fixed limit below keeps the test
    // meaningful should the plain recursion itself drift far off.
    EXPECT_LE(error, 2 * plainError) << order;
    EXPECT_LT(error, 0.1) << order;
}
TEST(IIR, StaysExactWhereFiltersAreSharp) {
    // Double is tried with cut-offs down to 0.01, float only down to 0.05.
    for (auto [order, cutoff] : {std::pair{4, 0.01}, {8, 0.01}, {12, 0.02}})
        expectPlainError<Zeq64f>(order, cutoff, zeqsIIRGetStateSize_64f, zeqsIIRInit_64f, zeqsIIR_64f);
    for (auto [order, cutoff] : {std::pair{3, 0.05}, {4, 0.05}, {5, 0.05}, {8, 0.1}})
        expectPlainError<Zeq32f>(order, cutoff, zeqsIIRGetStateSize_32f, zeqsIIRInit_32f, zeqsIIR_32f);
}

// What came before an infinity keeps its bits.
TEST(IIR, KeepsInfinitiesBehind) {
    eachKind([]<class T, class D, class V>(const Kind<T, D, V>& kind) {
        if constexpr (!isInteger<D>)
            for (int count : {1, 3, 6})
                for (int at : {3, 17, 30}) {
                    std::vector<T> taps = randomTaps(kind, count);
                    std::vector<D> x = signalOf<D>(40), y(40), z(40);
                    StateOf first(kind, taps, count), second(kind, taps, count);
                    ASSERT_EQ(kind.filter(x.data(), y.data(), 40, first, 0), ZEQ_OK);
                    // A filter that works on several samples at once could let this one reach
                    // earlier outputs, for instance as zero times infinity, which is NaN.
                    x[at] = number<D>(INFINITY, 0);
                    ASSERT_EQ(kind.filter(x.data(), z.data(), 40, second, 0), ZEQ_OK);
                    // Infinity and NaN are both accepted at the sample itself.
                    EXPECT_FALSE(std::isfinite(exact(z[at]).real()));
                    // Only outputs before the infinity are compared; those after it are free to
                    // differ.
                    y.resize(at), z.resize(at);
                    ASSERT_TRUE(sameBits(y, z)) << kind.name << " " << count;
                    // And a filter that is put to rest has forgotten it.
                    std::vector<D> again = signalOf<D>(at);
                    // The delay line may hold infinities or NaN by now, and clearing it must
                    // replace them by zeros. Scaling the old values down to zero would leave NaN
                    // behind.
                    ASSERT_EQ(kind.setDelay(second, nullptr), ZEQ_OK);
                    ASSERT_EQ(kind.filter(again.data(), again.data(), at, second, 0), ZEQ_OK);
                    ASSERT_TRUE(near<T>(filtered(kind, taps, count, exactly(signalOf<D>(at))), again));
                }
    });
}
