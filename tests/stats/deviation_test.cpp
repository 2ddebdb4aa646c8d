// Standard deviations.
#include <cmath>
#include <functional>

#include "scaled.h"
#include "stats/reduce.h"

// Compares standard deviations, and the means that come with them, with references worked out in
// long double. For random floats, expectSpread hands the calls and a check based on spreadOf to
// expectReduced; the signals far from zero are passed to the functions directly. Integer results
// are compared with the same reference after scaling by a power of two and have to match it
// exactly. The sum of squares is divided by len - 1, so a length of 1 has no reference and the
// checks leave it out.
struct Spread { long double mean, deviation; };
template <class T> static Spread spreadOf(const std::vector<T>& x, int len) {
    long double mean = 0, squares = 0;
    for (int pass = 0; pass < 2; pass++) {      // the second adds the digits that a sum of large elements lacks
        long double sum = 0;
        // x is read as a cycle, so len may exceed its size: with 300 elements, element 300 is x[0]
        // again. In the first pass mean is still 0; in the second the terms are small differences
        // from it, and their average is the correction to add.
        for (int i = 0; i < len; i++) sum += x[i % x.size()] - mean;
        mean += sum / len;
    }
    for (int i = 0; i < len; i++) squares += std::pow(x[i % x.size()] - mean, 2);
    // With len 1 this is 0 / 0, a NaN that would fail any comparison of nearness.
    return {mean, std::sqrt(squares / (len - 1))};
}

// The deviation alone and with the mean. One element has none.
template <class T, class Alone, class Both>
static void expectSpread(Alone alone, Both both, const std::vector<T>& x, long double epsilon) {
    expectReduced([=](const T* src, int len) {
        // The zeros give the array defined values even where a call fails and writes nothing.
        std::array<T, 3> result{};
        EXPECT_EQ(alone(src, len, &result[0]), len > 1 ? ZEQ_OK : ZEQ_ERR_LENGTH);
        EXPECT_EQ(both(src, len, &result[1], &result[2]), len > 1 ? ZEQ_OK : ZEQ_ERR_LENGTH);
        return result;
    }, [&](std::array<T, 3> result, int len) {
        if (len == 1) return;
        Spread exact = spreadOf(x, len);
        ASSERT_NEAR(result[0], exact.deviation, exact.deviation * epsilon) << "len " << len;
        // The mean may lie near 0, where a bound relative to it would shrink to nothing; 1e-12
        // keeps some room.
        ASSERT_NEAR(result[1], exact.mean, std::abs(exact.mean) * epsilon + 1e-12) << "len " << len;
        ASSERT_NEAR(result[2], exact.deviation, exact.deviation * epsilon) << "len " << len;
    }, x);
}

TEST(StdDev, OfFloatsIsAsNearAsTheDataAllow) {
    for (int hint : {ZEQ_HINT_FAST, ZEQ_HINT_ACCURATE})
        for (double offset : {0, 100, 10000})
            expectSpread<Zeq32f>([=](auto... x) { return zeqsStdDev_32f(x..., hint); },
                                 [=](auto... x) { return zeqsMeanStdDev_32f(x..., hint); },
                                 randomNumbers<Zeq32f>(300, 1, offset), hint == ZEQ_HINT_FAST ? 1e-5 : 1e-6);
    expectSpread<Zeq64f>([](auto... x) { return zeqsStdDev_64f(x...); },
                         [](auto... x) { return zeqsMeanStdDev_64f(x...); },
                         randomNumbers<Zeq64f>(300, 1, 3), 1e-12);
}

// The digits of a small deviation don't drown in the squares of a large mean, wherever it stands.
TEST(StdDev, IsExactFarFromZero) {
    std::mt19937 random(1);
    // Steps of 1e-4 from -1 to 1. Each call advances the shared generator, so a noisy signal
    // doesn't come out the same twice; the doubles are stored once and the singles copied from
    // them.
    auto noise = [&] { return random() % 20001 / 1e4 - 1; };
    // Three of them are constant over their first 9 elements: the two close levels, the unlike
    // beginning and the loud one. For len 2 and 9 their exact deviation and its bound are
    // therefore 0, and the result must be 0 itself.
    const std::vector<std::pair<const char*, std::function<double(int)>>> signals = {
        {"pressures", [&](int) { return 101325 + 0.04 * noise(); }},
        {"two neighbours", [](int i) { return 1e6 + 0.0625 * (i % 2); }},
        {"two close levels", [](int i) { return i / 30 % 100 == 0 ? 1000000.1 : 1000000.101; }},
        {"thirty deviations away", [&](int) { return 17 + noise(); }},
        {"a beginning unlike the rest", [&](int i) { return i < 100 ? 1e5 : noise(); }},
        {"a loud beginning", [](int i) { return i < 800 ? 1.1 : 0.001; }},
        {"an end unlike the rest", [&](int i) { return i < 49000 ? noise() : 1e5 + noise(); }},
        {"steps", [&](int i) { return i / 5000 * 1000 + noise(); }},
        {"a drift", [&](int i) { return 1e4 + i * 1e-3 + noise(); }},
        {"one element apart", [](int i) { return i ? 0.1 : 1e4; }}};
    for (auto& [name, signal] : signals)
        for (int len : {2, 9, 1000, 50000}) {
            SCOPED_TRACE(testing::Message() << name << ", len " << len);
            std::vector<Zeq64f> doubles(len);
            for (int i = 0; i < len; i++) doubles[i] = signal(i);
            std::vector<Zeq32f> singles(doubles.begin(), doubles.end());
            // The singles need a reference of their own, since rounding changes the signal. Near
            // 1e6 they lie 0.0625 apart, so 1000000.1 and 1000000.101 both become 1000000.125 and
            // their deviation is 0, while the two neighbours stay distinct.
            Spread exact = spreadOf(doubles, len), rounded = spreadOf(singles, len);
            Zeq64f mean, deviation;
            zeqsMeanStdDev_64f(doubles.data(), len, &mean, &deviation);
            EXPECT_NEAR(deviation, exact.deviation, exact.deviation * 2e-14);
            EXPECT_NEAR(mean, exact.mean, std::abs(exact.mean) * 1e-14 + 1e-12);
            Zeq32f singleMean, singleDeviation, fast;
            zeqsMeanStdDev_32f(singles.data(), len, &singleMean, &singleDeviation, ZEQ_HINT_ACCURATE);
            zeqsStdDev_32f(singles.data(), len, &fast, ZEQ_HINT_FAST);
            // Rounding to the nearest single costs up to 6e-8 of the value, so 1e-7 leaves little
            // beyond that last step. The fast hint is given thirty times as much.
            EXPECT_NEAR(singleDeviation, rounded.deviation, rounded.deviation * 1e-7);
            EXPECT_NEAR(singleMean, rounded.mean, std::abs(rounded.mean) * 1e-7 + 1e-12);
            EXPECT_NEAR(fast, rounded.deviation, rounded.deviation * 3e-6);
        }
    // 0.1 has no exact binary form, and a mean that is off by one rounding would leave a deviation
    // above 0.
    std::vector<Zeq64f> equal(5000, 0.1);
    Zeq64f deviation;
    zeqsStdDev_64f(equal.data(), 5000, &deviation);
    EXPECT_EQ(deviation, 0);
}

TEST(StdDev, TakesNumbersThatAreNone) {
    // copysign settles the sign of the NaN, because the table expects different single results for
    // nan and -nan.
    const double nan = std::copysign(NAN, 1), infinite = INFINITY;
    // The deviations expected in single and in double precision when x stands among threes. An
    // infinity gives 0 and not NaN; 1e200 gives infinity, as its square exceeds the range of a
    // double.
    const struct { double x; double single, twice; } cases[] = {
        {infinite, 0, 0}, {-infinite, 0, 0}, {nan, nan, 0}, {-nan, 0, 0}, {3, 0, 0}, {1e200, 0, infinite}};
    for (auto [x, single, twice] : cases)
        for (int place = 0; place < 20; place++) {
            SCOPED_TRACE(testing::Message() << x << " at " << place);
            std::vector<Zeq64f> doubles(20, 3);
            doubles[place] = x;
            Zeq64f deviation;
            zeqsStdDev_64f(doubles.data(), 20, &deviation);
            EXPECT_EQ(deviation, twice);
            // 1e200 is beyond the range of a single, so its entry for singles goes unused.
            if (x == 1e200) continue;
            std::vector<Zeq32f> singles(doubles.begin(), doubles.end());
            for (int hint : {ZEQ_HINT_FAST, ZEQ_HINT_ACCURATE}) {
                Zeq32f deviation;
                zeqsStdDev_32f(singles.data(), 20, &deviation, hint);
                EXPECT_TRUE(std::isnan(single) ? std::isnan(deviation) : deviation == single) << deviation;
            }
        }
}

TEST(StdDev, OfIntegersIsExactBeforeItIsScaled) {
    auto x = randomBits<Zeq16s>(300);
    // A factor divides by a power of two: 3 divides by 8, and -3 multiplies by 8.
    for (int factor : {0, 3, -3})
        expectReduced([=](const Zeq16s* src, int len) {
            // The comparisons below run for len 1 too, so the fields need values even if the calls
            // write none.
            struct Results { Zeq32s deviation, mean, again; Zeq16s narrow, narrowMean, narrowAgain; } r{};
            zeqsStdDev_16s32s_Sfs(src, len, &r.deviation, factor);
            zeqsMeanStdDev_16s32s_Sfs(src, len, &r.mean, &r.again, factor);
            zeqsStdDev_16s_Sfs(src, len, &r.narrow, factor);
            zeqsMeanStdDev_16s_Sfs(src, len, &r.narrowMean, &r.narrowAgain, factor);
            EXPECT_EQ(r.deviation, r.again);
            // The narrow result is the wide one saturated: with factor -3 a deviation of 18000
            // becomes 144000 and then 32767. A deviation isn't negative, so it needs no lower
            // bound, unlike the mean.
            EXPECT_EQ(r.narrow, std::min(r.deviation, 32767));
            EXPECT_EQ(r.narrowAgain, r.narrow);
            EXPECT_EQ(r.narrowMean, std::clamp(r.mean, -32768, 32767));
            return r;
        }, [&](auto r, int len) {
            if (len == 1) return;
            Spread exact = spreadOf(x, len);
            ASSERT_EQ(r.deviation, std::nearbyint(std::ldexp(exact.deviation, -factor))) << "len " << len;
            ASSERT_EQ(r.mean, std::nearbyint(std::ldexp(exact.mean, -factor))) << "len " << len;
        }, x);
}

TEST(StdDev, SaturatesAndStaysExactOverLongVectors) {
    std::vector<Zeq16s> x(200000);
    for (int i = 0; i < 200000; i++) x[i] = i % 2 ? 32767 : -32767;
    Zeq32s mean, deviation;
    zeqsMeanStdDev_16s32s_Sfs(x.data(), x.size(), &mean, &deviation, -10);
    EXPECT_EQ(mean, 0);
    // Dividing by len instead of len - 1 would give 33553408, so the last digits tell the two
    // apart.
    EXPECT_EQ(deviation, 33553492);  // 32767 * 1024 * sqrt(200000 / 199999)
    for (int factor : everyScaleFactor) {
        zeqsMeanStdDev_16s32s_Sfs(x.data() + 1, 3, &mean, &deviation, factor);  // 10922.33 and 37836.07
        auto scaled = [=](double x) {
            // Beyond 64 either way the result no longer changes: the two values below 2^16 become
            // 0 or pass 2^31 - 1. Neither is negative, so an upper bound is enough.
            return std::min(std::nearbyint(std::ldexp(x, -std::clamp(factor, -64, 64))), 0x1p31 - 1);
        };
        EXPECT_EQ(mean, scaled(32767 / 3.0));
        EXPECT_EQ(deviation, scaled(32767 * std::sqrt(4 / 3.0)));
        std::vector<Zeq16s> zeros(4);
        zeqsMeanStdDev_16s32s_Sfs(zeros.data(), 4, &mean, &deviation, factor);
        EXPECT_EQ(mean, 0);
        EXPECT_EQ(deviation, 0);
    }
}
