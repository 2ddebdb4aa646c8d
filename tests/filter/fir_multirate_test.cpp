// Multi-rate filters.
#include "fir_support.h"

namespace {

// Tests the multi-rate FIR filters for each element kind that FOR_EVERY_FILTER supplies. The
// helper make asks for the sizes, allocates spec and buffer and runs Init, which has to come
// before any filtering. The stream it returns then takes a signal in calls of a chosen length, and
// the results are compared with the plain sums from filtered. Each iteration reads down samples
// and writes up results. Further tests cover delay lines, splitting, long calls in place, reported
// sizes and error codes.
template <class Kind, class Init>
FIRStream<Kind> make(Kind kind, Init init, const std::vector<typename Kind::T>& taps, Rates r) {
    FIRStream<Kind> stream{kind, r};
    int specSize, bufSize;
    EXPECT_EQ(zeqsFIRMRGetSize(taps.size(), r.up, r.down, kind.type, &specSize, &bufSize), ZEQ_OK);
    stream.spec = Guarded<Zeq8u>(specSize, 3), stream.buffer = Guarded<Zeq8u>(bufSize, 1);
    auto spec = (FIRMRSpec*)stream.spec.data();
    EXPECT_EQ(init(taps.data(), taps.size(), r.up, r.upPhase, r.down, r.downPhase, spec), ZEQ_OK);
    EXPECT_TRUE(stream.spec.intact());
    return stream;
}

}  // namespace

// All ratios to 7, with taps that leave nothing to round, see FIRSR.
TEST(FIRMR, IsTheSumOfProducts) {
    FOR_EVERY_FILTER(FIRMR, ([]<class Kind>(Kind kind, auto init) {
        using S = typename Kind::S;
        // The fixed seed gives the same phases and lengths on each run, so a failure can be
        // repeated.
        std::mt19937 random(7);
        for (int up = 1; up <= 7; up++)
            for (int down = 1; down <= 7; down++)
                for (int perResult : {1, 2, 3, 4, 9}) {
                    if (up == 1 && down == 1) continue;
                    // Braces evaluate their elements from left to right, so the draws keep their
                    // order. Each phase stays below its factor, as Init demands.
                    Rates rates = {up, int(random() % up), down, int(random() % down)};
                    // Up to up - 1 taps are left off, so that some phases have one tap fewer than
                    // others. With up = 3, perResult = 2 and a draw of 1 there are 5 taps, and a
                    // result needs (5 + 2) / 3 = 2 earlier samples.
                    const int n = std::max<int>(1, perResult * up - random() % up), before = (n + up - 1) / up;
                    SCOPED_TRACE(testing::Message() << n << " taps, " << up << "/" << down << ", phases "
                                                    << rates.upPhase << ", " << rates.downPhase);
                    auto taps = multiples<typename Kind::T>(n, 60, 0.25, n);
                    auto signal = multiples<S>(before + 30 * down, 1000, 1, n);
                    std::vector<S> expected;
                    for (Exact y : filtered(signal, before, taps, rates)) expected.push_back(stored<S>(y));
                    auto stream = make(kind, init, taps, rates);
                    ASSERT_TRUE(sameValues(expected, stream.run(signal, before, 1 + random() % 30)));
                }
    }));
}

// The bits of a result depend on its own samples alone, whether it stands near a call's end or not.
TEST(FIRMR, GivesTheSameBitsHoweverASignalIsSplit) {
    FOR_EVERY_FILTER(FIRMR, ([]<class Kind>(Kind kind, auto init) {
        using S = typename Kind::S;
        // With 160/147 most phases are far apart in the taps, while the small ratios come round to
        // the same phase quickly.
        for (Rates r : {Rates{1, 0, 3, 1}, Rates{5, 2, 1, 0}, Rates{3, 1, 4, 3}, Rates{160, 9, 147, 11}})
            for (int perResult : {2, 7, 20}) {
                // Half a set of taps is left off: 7 per result at up = 5 gives 35 - 2 = 33, which
                // still takes 7 samples.
                const int n = perResult * r.up - r.up / 2, before = perResult;
                // This makes 300 iterations, or 6 for the large ratio, so that calls of 3 split
                // both.
                const int len = 6 * r.down * (r.up > 100 ? 1 : 50);
                // Multiples of 1e-7 are not exact in binary, unlike those of 0.25 above, so a
                // different order of additions would show in the bits.
                auto taps = multiples<typename Kind::T>(n, 1000000, 1e-7, n);
                auto signal = multiples<S>(before + len, 30000, Kind::integers ? 1 : 1.1, n);
                auto stream = make(kind, init, taps, r);
                auto whole = stream.run(signal, before, len);
                ASSERT_TRUE(sameBits(whole, stream.run(signal, before, 3)));
                ASSERT_TRUE(sameBits(whole, stream.run(signal, before, 40)));

                // Nor does an infinity reach any other, though a register may hold it.
                if constexpr (!Kind::integers) {
                    std::vector<S> pulse(before + len);
                    // The signal itself is changed here, so this has to follow the comparisons
                    // with the undisturbed run.
                    pulse[before + len / 2] = signal[before + len / 2] = from<S>(INFINITY, 0);
                    // With all taps 1, a result in met is not finite exactly where the infinity
                    // lies in its window. The filter with the real taps must agree in each place.
                    std::vector<typename Kind::T> ones(n, from<typename Kind::T>(1, 0));
                    auto met = filtered(pulse, before, ones, r);
                    auto disturbed = stream.run(signal, before, len);
                    for (size_t i = 0; i < met.size(); i++)
                        ASSERT_EQ(isFinite(met[i]), isFinite(exact(disturbed[i]))) << i;
                }
            }
    }));
}

// With both factors 1 it is a single-rate filter, but for a delay line with one more sample in front.
TEST(FIRMR, IsASingleRateFilterAtOneToOne) {
    FOR_EVERY_FILTER(FIRMR, ([]<class Kind>(Kind kind, auto init) {
        using S = typename Kind::S;
        for (int n : {1, 2, 10}) {
            auto taps = multiples<typename Kind::T>(n, 60, 0.25, n);
            // There are n samples before the first result, though a single-rate filter needs only
            // n - 1.
            auto signal = multiples<S>(n + 30, 1000, 1, 1);
            std::vector<S> expected;
            for (Exact y : filtered(signal, n, taps)) expected.push_back(stored<S>(y));
            auto stream = make(kind, init, taps, {});
            stream.begin(signal, n);
            S result[30], *delay = stream.delay[0], *src = signal.data() + n;
            auto spec = (FIRMRSpec*)stream.spec.data();
            for (int i = 0; i < 30; i += 15) {
                // The same delay line is read and written, so the second call goes on from what
                // the first one left.
                ASSERT_EQ(kind.run(src + i, result + i, 15, spec, delay, delay, stream.buffer), ZEQ_OK);
                std::vector<S> expectedDelay(src + i + 15 - n, src + i + 15);
                // The extra slot in front gets no sample of its own but repeats its neighbour.
                // With 10 taps the line holds samples 6, 6, 7 up to 14 after the first 15. With
                // one tap nothing is written.
                if (n > 1) expectedDelay[0] = expectedDelay[1];
                else expectedDelay[0] = signal[0];      // as it was
                ASSERT_TRUE(sameValues(expectedDelay, stream.delay[0].values()));
            }
            ASSERT_TRUE(sameValues(expected, {result, result + 30}));
            ASSERT_TRUE(stream.delay[0].intact());
        }
    }));
}

// In place, long calls go in blocks, and the results of one iteration may pass those of any block.
TEST(FIRMR, TakesLongCallsAndLargeFactorsInPlace) {
    struct Job { Rates rates; int iters; };
    // The large factors make single iterations long: 5000 results of 16 bytes are 80000 bytes.
    // Phases of 4999 and 9000 are the last ones their factors allow.
    for (Job job : {Job{{5, 0, 3, 2}, 1000}, {{2, 1, 7, 0}, 1000}, {{5000, 4999, 1, 0}, 4}, {{2, 0, 9001, 9000}, 4},
                    {{3001, 0, 3000, 7}, 4}}) {
        FIRKind<Zeq64fc, Zeq64fc, FIRMRSpec> kind = {ZEQ_TYPE_64FC, zeqsFIRMR_64fc};
        for (int perResult : {1, 4}) {
            const Rates r = job.rates;
            auto taps = multiples<Zeq64fc>(perResult * r.up, 60, 0.25, 1);
            auto signal = multiples<Zeq64fc>(perResult + job.iters * r.down, 1000, 1, 1);
            std::vector<Zeq64fc> expected;
            for (Exact y : filtered(signal, perResult, taps, r)) expected.push_back(stored<Zeq64fc>(y));
            auto stream = make(kind, zeqsFIRMRInit_64fc, taps, r);
            // Two calls per job, so that the delay line also has to carry over between long ones.
            ASSERT_TRUE(sameValues(expected, stream.run(signal, perResult, job.iters / 2)));
        }
    }
}

// Programs lay out memory by these sizes.
TEST(FIRMR, ReportsItsSizes) {
    struct Row { int tapsLen, up, down; ZeqDataType type; int spec, buffer; };
    for (Row row : {Row{10, 3, 8, ZEQ_TYPE_32F, 17663, 66751}, Row{9, 2, 7, ZEQ_TYPE_32F, 17471, 66751},
                    Row{9, 2, 7, ZEQ_TYPE_64F, 34687, 66751}, Row{1, 1, 1, ZEQ_TYPE_32F, 359, 32848}}) {
        int spec, buffer;
        EXPECT_EQ(zeqsFIRMRGetSize(row.tapsLen, row.up, row.down, row.type, &spec, &buffer), ZEQ_OK);
        EXPECT_EQ(spec, row.spec);
        EXPECT_EQ(buffer, row.buffer);
    }
}

TEST(FIRMR, RefusesBadArguments) {
    int a, b;
    // Each call has later faults as well, which fixes the order of the checks: taps length, type,
    // null pointers, then rate factors.
    EXPECT_EQ(zeqsFIRMRGetSize(0, 0, 0, 0, nullptr, nullptr), ZEQ_ERR_TAPS_LENGTH);
    EXPECT_EQ(zeqsFIRMRGetSize(1, 0, 0, ZEQ_TYPE_16S, nullptr, nullptr), ZEQ_ERR_DATA_TYPE);
    EXPECT_EQ(zeqsFIRMRGetSize(1, 0, 0, ZEQ_TYPE_32F, &a, nullptr), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsFIRMRGetSize(1, 0, 1, ZEQ_TYPE_32F, &a, &b), ZEQ_ERR_RATE_FACTOR);
    EXPECT_EQ(zeqsFIRMRGetSize(1 << 28, 2, 1, ZEQ_TYPE_32F, &a, &b), ZEQ_ERR_TAPS_LENGTH);
    EXPECT_EQ(zeqsFIRMRGetSize(1, 1, INT_MAX, ZEQ_TYPE_64FC, &a, &b), ZEQ_ERR_TAPS_LENGTH);
    EXPECT_EQ(zeqsFIRMRGetSize(INT_MAX, 1, 1, ZEQ_TYPE_32F, &a, &b), ZEQ_ERR_LENGTH);

    FOR_EVERY_FILTER(FIRMR, ([]<class Kind>(Kind kind, auto init) {
        using S = typename Kind::S;
        std::vector<typename Kind::T> taps(9);
        S x[8] = {};
        Zeq8u buffer[16];
        // Init checks in another order, with null pointers last, so these calls can do without
        // taps and spec.
        EXPECT_EQ(init(nullptr, 0, -1, 0, 1, 0, nullptr), ZEQ_ERR_TAPS_LENGTH);
        EXPECT_EQ(init(nullptr, 1, -1, -1, 1, 0, nullptr), ZEQ_ERR_RATE_FACTOR);
        // An up factor of 0 counts as a phase error, since no phase is below it. Only a negative
        // one is a factor error here, while zeqsFIRMRGetSize reports 0 as one too.
        EXPECT_EQ(init(nullptr, 1, 0, 0, 1, 0, nullptr), ZEQ_ERR_RATE_PHASE);
        // Phases run from 0 to down - 1, so 3 is one too many for 3, and the 2 in the next call is
        // the last one allowed.
        EXPECT_EQ(init(nullptr, 1, 2, 0, 3, 3, nullptr), ZEQ_ERR_RATE_PHASE);
        EXPECT_EQ(init(taps.data(), 1, 2, 0, 3, 2, nullptr), ZEQ_ERR_NULL);

        auto stream = make(kind, init, taps, {2, 0, 3, 0});
        auto spec = (FIRMRSpec*)stream.spec.data();
        // The length of 0 is wrong too, but the missing spec is reported first.
        EXPECT_EQ(kind.run(x, x, 0, nullptr, nullptr, nullptr, buffer), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.run(nullptr, x, 1, spec, nullptr, nullptr, buffer), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.run(x, nullptr, 1, spec, nullptr, nullptr, buffer), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.run(x, x, 1, spec, nullptr, nullptr, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.run(x, x, 0, spec, nullptr, nullptr, buffer), ZEQ_ERR_LENGTH);
        EXPECT_EQ(kind.run(x, x, INT_MAX, spec, nullptr, nullptr, buffer), ZEQ_ERR_LENGTH);

        // An Init that fails leaves a spec that no filter accepts, even where a good one stood.
        EXPECT_EQ(init(taps.data(), 9, 30000, 0, 30000, 0, spec), ZEQ_ERR_RATE_PRODUCT);
        EXPECT_EQ(kind.run(x, x, 1, spec, nullptr, nullptr, buffer), ZEQ_ERR_SPEC);
        // Only 9 taps exist, so the length has to be refused before any is read.
        EXPECT_EQ(init(taps.data(), 1 << 28, 2, 0, 1, 0, spec), ZEQ_ERR_TAPS_LENGTH);

        // For integer kinds Init accepts an up factor of 4097, as make expects, and the refusal
        // comes from the filter call.
        if (Kind::integers) {
            auto large = make(kind, init, taps, {4097, 0, 1, 0});
            spec = (FIRMRSpec*)large.spec.data();
            EXPECT_EQ(kind.run(x, x, 1, spec, nullptr, nullptr, buffer), ZEQ_ERR_RATE_FACTOR);
        }
    }));
}
