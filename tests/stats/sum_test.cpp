// Sums and means.
#include <xmmintrin.h>

#include <cmath>

#include "scaled.h"
#include "stats/reduce.h"

// Sums and means are compared with a reference added up in long double, which holds the sums of
// the short integers without rounding. Floats may differ from it by a relative error that depends
// on the hint, while short integers must equal it once roundedInMode() has scaled, rounded and
// saturated it. Both helpers hand a call and a check to expectReduced(), which repeats the source
// over many lengths and places, so totalOf() has to wrap around the source in the same way. Wide
// integers have a 64-bit reference and a table of worked means instead.
struct Total { long double re, im; };
template <class T> static Total totalOf(const std::vector<T>& x, int len) {
    Total total{};
    for (int i = 0; i < len; i++) {
        T element = x[i % x.size()];
        if constexpr (requires { element.re; }) total.re += element.re, total.im += element.im;
        else total.re += element;
    }
    return total;
}

// ---- Floats ------------------------------------------------------------------------------------

template <class T, class... Hint>
static void expectSums(ZeqStatus (ZEQCALL *sum)(const T*, int, T*, Hint...),
                       ZeqStatus (ZEQCALL *mean)(const T*, int, T*, Hint...), long double epsilon, Hint... hint) {
    for (bool isMean : {false, true}) {
        // Numbers between 99 and 101 can't cancel, so the sum stays far from 0 and a relative
        // tolerance makes sense.
        auto x = randomNumbers<T>(300, 1, 100);
        expectReduced([=](const T* src, int len) {
            T result;
            EXPECT_EQ((isMean ? mean : sum)(src, len, &result, hint...), ZEQ_OK);
            return result;
        }, [&](T result, int len) {
            // As a vector of one element, the result takes the same shape whether it is real or
            // complex. For real types both imaginary parts are 0, and so is their tolerance.
            Total exact = totalOf(x, len), actual = totalOf<T>({result}, 1);
            long double count = isMean ? len : 1;
            ASSERT_NEAR(actual.re, exact.re / count, epsilon * exact.re / count) << "len " << len;
            ASSERT_NEAR(actual.im, exact.im / count, epsilon * exact.im / count) << "len " << len;
        }, x);
    }
}

TEST(Sum, OfFloatsIsAsNearAsItsHintAsks) {
    const struct { ZeqHint hint; double epsilon; } hints[] = {
        {ZEQ_HINT_FAST, 0x1p-20}, {ZEQ_HINT_ACCURATE, 0x1.01p-24}, {ZEQ_HINT_NONE, 0x1.01p-24}, {-5, 0x1.01p-24}};
    // Rounding to the nearest float costs at most 2^-24 of the value, so 0x1.01p-24 leaves hardly
    // any room for a second error; 0x1p-20 allows 16 times as much. The hint -5 is held to the
    // accurate bound.
    for (auto [hint, epsilon] : hints) {
        expectSums(zeqsSum_32f, zeqsMean_32f, epsilon, hint);
        expectSums(zeqsSum_32fc, zeqsMean_32fc, epsilon, hint);
    }
    expectSums(zeqsSum_64f, zeqsMean_64f, 0x1p-49);
    expectSums(zeqsSum_64fc, zeqsMean_64fc, 0x1p-49);
}

TEST(Sum, KeepsItsDigitsOverLongVectors) {
    // The exact sum, 2^20 + 2^-3, is itself a float, so a mean without error is possible. A
    // running sum in floats misses it: from 2 on floats lie at least 2^-22 apart, too coarse for
    // the 2^-23 in each element.
    std::vector<Zeq32f> x(1 << 20, 1 + 0x1p-23f);
    for (int hint : {ZEQ_HINT_FAST, ZEQ_HINT_ACCURATE}) {
        Zeq32f mean;
        zeqsMean_32f(x.data(), x.size(), &mean, hint);
        EXPECT_NEAR(mean, x[0], hint == ZEQ_HINT_FAST ? 0x1p-20 : 0);
    }
    std::vector<Zeq64f> y(1 << 20, 0.1);
    Zeq64f mean;
    zeqsMean_64f(y.data(), y.size(), &mean);
    EXPECT_NEAR(mean, 0.1, 1e-14);
}

// ---- Integers ----------------------------------------------------------------------------------

// x times 2^-factor as the rounding mode in force rounds it, saturated.
template <class R> static R roundedInMode(long double x, int factor) {
    // The clamp keeps the negation from overflowing at INT_MIN. At its lower end integers other
    // than 0, and their halves, still saturate; at its upper end a tiny rest remains, which
    // rounding up can turn into 1. Long doubles round by the x87 control word, not by the SSE one.
    x = std::nearbyint(std::ldexp(x, -std::clamp(factor, -64, 1000)));
    return std::clamp<long double>(x, std::numeric_limits<R>::lowest(), std::numeric_limits<R>::max());
}

// Part is the type of one component and sets the limits of saturation, since R may be a complex
// type that has none. S and R follow from the function's signature.
template <class Part, class S, class R>
static void expectScaled(ZeqStatus (ZEQCALL *function)(const S*, int, R*, int), bool isMean) {
    auto x = randomBits<S>(300);
    for (int factor : {0, 3})
        expectReduced([=](const S* src, int len) {
            R result;
            EXPECT_EQ(function(src, len, &result, factor), ZEQ_OK);
            return result;
        }, [&](R result, int len) {
            Total exact = totalOf(x, len), actual = totalOf<R>({result}, 1);
            long double count = isMean ? len : 1;
            ASSERT_EQ(actual.re, roundedInMode<Part>(exact.re / count, factor)) << "len " << len;
            ASSERT_EQ(actual.im, roundedInMode<Part>(exact.im / count, factor)) << "len " << len;
        }, x);
}

TEST(Sum, OfShortIntegersIsExactBeforeItIsScaled) {
    expectScaled<Zeq16s>(zeqsSum_16s_Sfs, false);
    expectScaled<Zeq32s>(zeqsSum_16s32s_Sfs, false);
    expectScaled<Zeq16s>(zeqsSum_16sc_Sfs, false);
    expectScaled<Zeq32s>(zeqsSum_16sc32sc_Sfs, false);
    expectScaled<Zeq16s>(zeqsMean_16s_Sfs, true);
    expectScaled<Zeq16s>(zeqsMean_16sc_Sfs, true);

    // 65536 times -32768 is exactly INT32_MIN, the last sum that fits. All 196613 elements go far
    // beyond 32 bits, yet scaled by 2^-15 they give -196613, which a sum kept in 32 bits would
    // miss.
    std::vector<Zeq16s> lowest(3 * 65536 + 5, -32768);
    Zeq32s sum;
    zeqsSum_16s32s_Sfs(lowest.data(), 65536, &sum, 0);
    EXPECT_EQ(sum, INT32_MIN);
    zeqsSum_16s32s_Sfs(lowest.data(), lowest.size(), &sum, 15);
    EXPECT_EQ(sum, -3 * 65536 - 5);
    Zeq16s mean;
    zeqsMean_16s_Sfs(lowest.data(), lowest.size(), &mean, 0);
    EXPECT_EQ(mean, -32768);
}

TEST(Sum, IsRoundedInTheCallersModeAndSaturated) {
    const unsigned before = _mm_getcsr();
    for (unsigned mode = 0; mode < 4; mode++)
        for (int factor : everyScaleFactor)
            for (Zeq32s x : {0, 1, -1, 5, -7, 32767, -32768}) {
                // x / 2 drops its fraction, so 5 gives the pair 5, 2 with sum 7 and mean 3.5. With
                // factor 0 that mean becomes 4 to nearest or upwards, and 3 downwards or towards
                // zero.
                Zeq16s pair[] = {(Zeq16s)x, (Zeq16s)(x / 2)}, mean;
                Zeq32s sum;
                // The rounding mode sits in bits 13 and 14. It is only ORed in, so the word in
                // force before must round to nearest, which is 0 there.
                _mm_setcsr(before | mode << 13);
                zeqsSum_16s32s_Sfs(pair, 2, &sum, factor);
                zeqsMean_16s_Sfs(pair, 2, &mean, factor);
                _mm_setcsr(before);
                unsigned short control, x87;
                __asm__ volatile("fnstcw %0" : "=m"(control));
                // The x87 word numbers its modes as the SSE word does, but in bits 10 and 11. It
                // is changed only around the expected values and put back before the assertions.
                x87 = control | mode << 10;
                __asm__ volatile("fldcw %0" : : "m"(x87));
                Zeq32s expectedSum = roundedInMode<Zeq32s>(x + x / 2, factor);
                Zeq16s expectedMean = roundedInMode<Zeq16s>((x + x / 2) * 0.5L, factor);
                __asm__ volatile("fldcw %0" : : "m"(control));
                ASSERT_EQ(sum, expectedSum) << x << " scaled by " << factor << ", mode " << mode;
                ASSERT_EQ(mean, expectedMean) << x << " scaled by " << factor << ", mode " << mode;
            }
}

TEST(Sum, OfWideIntegersIsExactBeforeItIsScaled) {
    auto x = randomBits<Zeq32s>(300);
    for (int factor : everyScaleFactor) {
        auto function = [=](const Zeq32s* src, int len) {
            Zeq32s sum;
            EXPECT_EQ(zeqsSum_32s_Sfs(src, len, &sum, factor), ZEQ_OK);
            return sum;
        };
        auto expected = [&](int len) {
            Zeq64s sum = 0;
            for (int i = 0; i < len; i++) sum += x[i % 300];
            return scaled<Zeq32s>(sum, factor);
        };
        // Only factor 2 goes through the many lengths and places; the other factors get a single
        // call with 100 elements.
        if (factor == 2) expectReduced(function, [&](Zeq32s sum, int len) { ASSERT_EQ(sum, expected(len)); }, x);
        else ASSERT_EQ(function(x.data(), 100), expected(100)) << "scaled by " << factor;
    }
}

TEST(Mean, OfWideIntegersIsRoundedAndThenScaled) {
    // Halves go to the even neighbour: 2.5 becomes 2, and 3.5 becomes 4. A small negative factor
    // scales before the division rounds: 1, 2 with -1 gives 3, not 4. With -32 the mean is rounded
    // first, so 1/3 ends as 0 and 2/3 as 1, which then saturates. In the last case 3221225472 / 7
    // is rounded to 460175067 before it is doubled; doubling first would give 920350135.
    const Zeq32s least = INT32_MIN, most = INT32_MAX;
    struct { std::vector<Zeq32s> x; int factor; Zeq32s mean; } cases[] = {
        {{1, 2}, 0, 2}, {{-1, -2}, 0, -2}, {{2, 3}, 0, 2}, {{most, most}, 0, most},
        {{least, least, least}, 0, least},
        {{7}, 1, 4}, {{5}, 1, 2}, {{-5}, 1, -2}, {{least}, 31, -1}, {{least}, 32, 0}, {{most}, most, 0},
        {{most, most}, -1, most}, {{1 << 30, 0, 0}, -5, most}, {{-1 << 30, 0, 0}, -5, least},
        {{1, 2}, -1, 3}, {{1, 0, 0}, -4, 5}, {{1, 0, 0}, -32, 0}, {{2, 0, 0}, -32, most},
        {{-2, 0, 0}, least, least},
        // A sum beyond 32 bits is divided first.
        {{1 << 29, 1 << 29, 1 << 29, 1 << 29, 1 << 29, 1 << 29, 0}, -1, 2 * 460175067},
    };
    for (auto& [x, factor, mean] : cases) {
        Zeq32s result;
        EXPECT_EQ(zeqsMean_32s_Sfs(x.data(), x.size(), &result, factor), ZEQ_OK);
        EXPECT_EQ(result, mean) << x[0] << ", ... scaled by " << factor;
    }
}
