// Designed recursive filters, filtering without phase shift, sparse filters.
#include <algorithm>
#include <cmath>
#include <complex>

#include "support.h"

namespace {

// Takes the magnitude of B / A on the unit circle: order + 1 feed-forward taps come first, then
// order + 1 feedback taps beginning with a[0]. Frequency counts cycles per sample, so 0.5 is the
// highest there is. The taps {0.5, 0.5, 1, 0} give 1 at frequency 0 and (0.5 - 0.5) / 1 = 0 at
// 0.5.
double gain(const double* taps, int order, double frequency) {
    std::complex<double> b, a;
    for (int k = 0; k <= order; k++) {
        // This is z to the power -k, a delay by k samples.
        auto turn = std::polar(1.0, -2 * M_PI * frequency * k);
        b += taps[k] * turn, a += taps[order + 1 + k] * turn;
    }
    return std::abs(b / a);
}

}  // namespace

TEST(IIRDesign, KnownTaps) {
    // 16800 bytes is what zeqsIIRGenGetBufferSize asks for at order 12, the highest order there
    // is.
    std::vector<Zeq8u> work(16800);
    // Order 12 needs 2 * 13 = 26 taps.
    double taps[26];
    // Compares only as many taps as the caller lists; 1e-7 suits values written to seven decimals.
    auto near = [&](std::vector<double> expected) {
        for (size_t i = 0; i < expected.size(); i++) EXPECT_NEAR(taps[i], expected[i], 1e-7) << i;
    };
    // A Butterworth design has no ripple, so -1 and 0 must both pass for it. The taps of either
    // half add up to about 1.171573, which makes the gain at frequency 0 equal to 1.
    ASSERT_EQ(zeqsIIRGenLowpass_64f(0.25, -1, 2, taps, zeqDesignButterworth, work.data()), ZEQ_OK);
    near({0.2928932, 0.5857864, 0.2928932, 1, 0, 0.1715729});
    ASSERT_EQ(zeqsIIRGenLowpass_64f(0.25, 0, 1, taps, zeqDesignButterworth, work.data()), ZEQ_OK);
    near({0.5, 0.5, 1, 0});
    // With 1 dB of ripple an even order starts at the bottom of it: about 0.02937 / 0.03295 =
    // 0.891 at frequency 0, which is 10^(-1 / 20).
    ASSERT_EQ(zeqsIIRGenLowpass_64f(0.1, 1, 4, taps, zeqDesignChebyshevI, work.data()), ZEQ_OK);
    near({0.0018356, 0.0073422, 0.0110133, 0.0073422, 0.0018356, 1, -3.0543397, 3.8289992, -2.2924517, 0.5507445});
    // The signs alternate in a highpass filter, so its feed-forward taps cancel out at frequency
    // 0.
    ASSERT_EQ(zeqsIIRGenHighpass_64f(0.1, 0, 3, taps, zeqDesignButterworth, work.data()), ZEQ_OK);
    near({0.5276244, -1.5828731, 1.5828731, -0.5276244, 1, -1.7600419, 1.1828933, -0.2780599});
}

TEST(IIRDesign, ResponsesOfEveryOrder) {
    std::vector<Zeq8u> work(16800);
    for (int order = 1; order <= 12; order++)
        for (double cutOff : {0.1, 0.2, 0.37})
            for (bool isHigh : {false, true}) {
                SCOPED_TRACE(testing::Message() << "order " << order << " at " << cutOff << ", high " << isHigh);
                auto design = isHigh ? zeqsIIRGenHighpass_64f : zeqsIIRGenLowpass_64f;
                // The two ends of the spectrum: a lowpass filter passes 0 and stops 0.5, a
                // highpass filter the other way round.
                const double passed = isHigh ? 0.5 : 0, stopped = 0.5 - passed;
                double taps[26];
                ASSERT_EQ(design(cutOff, 0, order, taps, zeqDesignButterworth, work.data()), ZEQ_OK);
                // gain() divides by the feedback half, so a common factor would go unnoticed
                // there; hence the separate check.
                ASSERT_EQ(taps[order + 1], 1);
                EXPECT_NEAR(gain(taps, order, passed), 1, 1e-9);
                // The cut-off of a Butterworth filter is its half-power point at any order, a gain
                // of about 0.7071.
                EXPECT_NEAR(gain(taps, order, cutOff), std::sqrt(0.5), 1e-6);
                EXPECT_NEAR(gain(taps, order, stopped), 0, 1e-6);

                ASSERT_EQ(design(cutOff, 2, order, taps, zeqDesignChebyshevI, work.data()), ZEQ_OK);
                // 2 dB down: 10^(-2 / 20) is about 0.794.
                const double bottom = std::pow(10, -0.1);
                // The pass band swings between bottom and 1. Odd orders start at the top of the
                // ripple, even ones at the bottom.
                EXPECT_NEAR(gain(taps, order, passed), order % 2 ? 1 : bottom, 1e-8);
                EXPECT_NEAR(gain(taps, order, cutOff), bottom, 1e-6);
                // f gathers rounding errors as it grows and may land a hair inside the cut-off,
                // where the gain is already down to bottom; the margin of 1e-6 allows for that.
                for (double f = 0; f <= 0.5; f += 0.01)
                    if (isHigh ? f > cutOff : f < cutOff) {
                        ASSERT_LT(gain(taps, order, f), 1 + 1e-6);
                        ASSERT_GT(gain(taps, order, f), bottom - 1e-6);
                    }
            }
}

TEST(IIRDesign, Checks) {
    std::vector<Zeq8u> work(16800);
    double taps[26];
    int size;
    // Order 0 is wrong too, but the null pointer is reported first.
    EXPECT_EQ(zeqsIIRGenGetBufferSize(0, nullptr), ZEQ_ERR_NULL);
    for (int order : {0, 13}) EXPECT_EQ(zeqsIIRGenGetBufferSize(order, &size), ZEQ_ERR_DESIGN_ORDER);
    EXPECT_EQ(zeqsIIRGenGetBufferSize(12, &size), ZEQ_OK);
    EXPECT_EQ(size, 16800);
    // Later arguments are wrong as well, which pins down the order of the checks: frequency, then
    // order, then kind of design.
    for (double f : {0.0, 0.5, (double)NAN})
        EXPECT_EQ(zeqsIIRGenLowpass_64f(f, 1, 0, taps, 9, work.data()), ZEQ_ERR_DESIGN_FREQUENCY);
    EXPECT_EQ(zeqsIIRGenLowpass_64f(0.1, 1, 13, taps, 9, work.data()), ZEQ_ERR_DESIGN_ORDER);
    EXPECT_EQ(zeqsIIRGenLowpass_64f(0.1, 1, 12, taps, 9, work.data()), ZEQ_ERR_VALUE);
    // 29 dB is still accepted and 29.1 is not. 1e-17 is positive, yet 10^(1e-17 / 10) is exactly 1
    // in double, which leaves no ripple to design with.
    for (double ripple : {0.0, -1.0, 29.1, 1e-17, (double)NAN})
        EXPECT_EQ(zeqsIIRGenHighpass_64f(0.1, ripple, 3, taps, zeqDesignChebyshevI, work.data()),
                  ZEQ_ERR_DESIGN_RIPPLE);
    EXPECT_EQ(zeqsIIRGenHighpass_64f(0.1, 29, 3, taps, zeqDesignChebyshevI, work.data()), ZEQ_OK);
}

// The names must come in the order of the last six parameters of check below.
#define FUNCTIONS(types)                                                                                \
    zeqsIIRIIRGetStateSize##types, zeqsIIRIIRInit##types, zeqsIIRIIR##types, zeqsIIRIIR##types##_I,     \
    zeqsIIRIIRGetDlyLine##types, zeqsIIRIIRSetDlyLine##types

// What a filter without phase shift leaves as it is: constants, slopes, and sines of the pass band.
TEST(ZeroPhase, KeepsEverythingInItsPlace) {
    // The first two arguments only carry types: D for samples, T for taps and delay values.
    auto check = []<class D, class T>(D, T, auto getSize, auto init, auto filter, auto inPlace, auto getDelay,
                                      auto setDelay) {
        for (int order : {1, 2, 5}) {
            std::vector<Zeq8u> work(16800);
            double design[26];
            zeqsIIRGenLowpass_64f(0.2, 0, order, design, zeqDesignButterworth, work.data());
            std::vector<T> taps(design, design + 2 * order + 2), delay(order), got(order);
            // Doubling both halves leaves the response alone, provided that init divides by a[0].
            for (T& tap : taps) tap *= 2;       // a[0] is 2
            int size;
            ASSERT_EQ(getSize(order, &size), ZEQ_OK);
            Guarded<Zeq8u> block(size, 1);
            IIRState* state;
            ASSERT_EQ(init(&state, taps.data(), order, nullptr, block), ZEQ_OK);
            // Read straight after an init without a delay line, to be compared once a null pointer
            // has restored it.
            ASSERT_EQ(getDelay(state, delay.data()), ZEQ_OK);

            struct Case { double frequency, slope, error; };
            // 3 * order + 1 is the shortest input accepted: 16 samples at order 5, while 15 are
            // refused below. One state serves all lengths and signals, so nothing of an earlier
            // call may show in a later one.
            for (int len : {3 * order + 1, 100, 1024, 1025, 3000})
                for (Case c : {Case{0, 0, 1e-5}, {0, 0.001, 1e-5}, {0.02, 0, 0.03}}) {
                    if (c.frequency > 0 && len < 1000) continue;
                    SCOPED_TRACE(testing::Message() << "order " << order << ", " << len << " elements");
                    std::vector<D> x(len);
                    // At frequency 0 the cosine is 1, which leaves a constant or a slope. At 0.02
                    // an order 1 filter, run both ways, takes about 0.7 percent off the sine, well
                    // within the 0.03 allowed.
                    for (int i = 0; i < len; i++) x[i] = c.slope * i + std::cos(2 * M_PI * c.frequency * i);
                    Guarded<D> dst(len, 1), both(x, 3);
                    ASSERT_EQ(filter(x.data(), dst.data(), len, state), ZEQ_OK);
                    ASSERT_EQ(inPlace(both.data(), len, state), ZEQ_OK);
                    ASSERT_TRUE(sameBits(dst.values(), both.values()));
                    for (int i = 0; i < len; i++) ASSERT_NEAR(dst[i], x[i], c.error) << i;
                    ASSERT_TRUE(block.intact() && dst.intact() && both.intact());
                }
            // The delay line is back, whoever sets another one.
            std::vector<T> other(order, 7);
            ASSERT_EQ(setDelay(state, other.data()), ZEQ_OK);
            getDelay(state, got.data());
            ASSERT_EQ(got, other);
            ASSERT_EQ(setDelay(state, nullptr), ZEQ_OK);
            getDelay(state, got.data());
            ASSERT_EQ(got, delay);

            D x[16] = {};
            EXPECT_EQ(filter(x, x, 3 * order, state), ZEQ_ERR_SHORT_INPUT);
            EXPECT_EQ(inPlace(nullptr, 0, state), ZEQ_ERR_NULL);
            // With a[0] = 0 init must fail and also spoil the state in the block. Sixteen samples
            // are enough for each order here, so the last error comes from the state and not from
            // the length.
            taps[order + 1] = 0;
            EXPECT_EQ(init(&state, taps.data(), order, nullptr, block), ZEQ_ERR_ZERO_DIVISOR);
            EXPECT_EQ(filter(x, x, 16, state), ZEQ_ERR_SPEC);
        }
    };
    check(Zeq32f{}, Zeq32f{}, FUNCTIONS(_32f));
    check(Zeq64f{}, Zeq64f{}, FUNCTIONS(_64f));
    check(Zeq32f{}, Zeq64f{}, FUNCTIONS(64f_32f));

    // A plain state has no room for it.
    float taps[4] = {1, 0, 1, 0}, x[4] = {};
    int size;
    zeqsIIRGetStateSize_32f(1, &size);
    std::vector<Zeq8u> block(size);
    IIRState* state;
    // Four samples are enough for order 1, so the refusal below is due to the kind of state alone.
    ASSERT_EQ(zeqsIIRInit_32f(&state, taps, 1, nullptr, block.data()), ZEQ_OK);
    EXPECT_EQ(zeqsIIRIIR_32f(x, x, 4, state), ZEQ_ERR_SPEC);
}

TEST(SparseIIR, FiltersWithTheTapsThereAre) {
    // The first forward positions are delays of the input, the rest delays of the output. {0, 3,
    // 1, 2} with forward 2 means y[i] = t0 x[i] + t1 x[i - 3] + t2 y[i - 1] + t3 y[i - 2].
    struct Case { std::vector<int> positions; int forward; };
    for (Case c : {Case{{0, 1}, 1}, {{0, 3, 1, 2}, 2}, {{2, 5, 90, 30, 31, 60}, 3}, {{7, 100}, 1}})
        for (int most : {0, 1, 7, 50}) {
            // The last position of each group is its longest delay and so the length of history it
            // needs.
            const int count = c.positions.size(), forward = c.forward, order = c.positions[forward - 1];
            const int fbOrder = c.positions.back(), len = 300;
            SCOPED_TRACE(testing::Message() << count << " taps, pieces to " << most);
            std::mt19937 random(count);
            // Values stay within 0.25 of 0. With at most three feedback taps their sizes add up to
            // 0.75 or less, so the output cannot grow without bound.
            auto some = [&] { return (int(random() % 2001) - 1000) / 4000.0f; };
            std::vector<Zeq32f> taps(count), delay(order + fbOrder), x(order + len), y(fbOrder + len);
            std::generate(taps.begin(), taps.end(), some), std::generate(x.begin(), x.end(), some);
            std::generate(y.begin(), y.begin() + fbOrder, some);
            // The delay line runs backwards in time: the latest input first, and after order
            // inputs the latest output.
            std::reverse_copy(x.begin(), x.begin() + order, delay.begin());
            std::reverse_copy(y.begin(), y.begin() + fbOrder, delay.begin() + order);
            for (int i = 0; i < len; i++) {
                // Results are compared bit for bit, so this sum has to round as the filter does:
                // in float, from the longest delay to the shortest, inputs before outputs.
                float sum = 0;
                for (int k = forward - 1; k >= 0; k--) sum += taps[k] * x[order + i - c.positions[k]];
                for (int k = count - 1; k >= forward; k--) sum += taps[k] * y[fbOrder + i - c.positions[k]];
                y[fbOrder + i] = sum;
            }
            int size;
            ASSERT_EQ(zeqsIIRSparseGetStateSize_32f(forward, count - forward, order, fbOrder, &size), ZEQ_OK);
            Guarded<Zeq8u> block(size, 1);
            IIRSparseState* state;
            ASSERT_EQ(zeqsIIRSparseInit_32f(&state, taps.data(), c.positions.data(), forward, count - forward,
                                            delay.data(), block), ZEQ_OK);
            Guarded<Zeq32f> dst(len, 3);
            // Pieces grow by one sample until they would exceed most, then one piece takes the
            // rest. With most 7 they are 1 to 7, 28 samples, and then 272; with 50 they run from 1
            // to 24, which is just 300.
            for (int i = 0, piece = 1; i < len; i += piece++) {
                if (piece > most || piece > len - i) piece = len - i;
                ASSERT_EQ(zeqsIIRSparse_32f(&x[order + i], dst + i, piece, state), ZEQ_OK);
            }
            ASSERT_TRUE(sameBits(std::vector<Zeq32f>(y.begin() + fbOrder, y.end()), dst.values()));
            ASSERT_TRUE(block.intact() && dst.intact());
        }
    Zeq32f taps[3] = {1, 1, 1};
    Zeq8u block[256];
    IIRSparseState* state;
    int size;
    // In turn: a repeated position, a falling one, a negative one, feedback from the output still
    // being computed, and two delays whose floats alone take 2^31 bytes or more.
    for (std::vector<int> positions :
         {std::vector<int>{0, 0, 1}, {2, 1, 1}, {-1, 1, 1}, {0, 1, 0}, {0, 1, 1 << 29}, {0, 1, INT32_MAX}})
        EXPECT_EQ(zeqsIIRSparseInit_32f(&state, taps, positions.data(), 2, 1, nullptr, block),
                  ZEQ_ERR_SPARSE_POSITIONS);
    // Init insists on a feedback tap, although the size function below accepts none.
    EXPECT_EQ(zeqsIIRSparseInit_32f(&state, taps, (const int*)block, 2, 0, nullptr, block), ZEQ_ERR_FILTER_ORDER);
    EXPECT_EQ(zeqsIIRSparseGetStateSize_32f(1, 0, 0, 1 << 29, &size), ZEQ_ERR_SPARSE_POSITIONS);
    EXPECT_EQ(zeqsIIRSparseGetStateSize_32f(1, 0, 0, 0, &size), ZEQ_OK);
    EXPECT_EQ(size, 112);
}
