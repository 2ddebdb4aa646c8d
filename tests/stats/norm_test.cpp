// Norms of one vector, and of the difference of two.
#include <cmath>

#include "scaled.h"
#include "stats/reduce.h"

// Checks the largest magnitude, the sum of magnitudes and the root of the sum of squares, for one
// vector and for the difference of two. expectNorm works out the exact norm in long double from
// squareOf and leaves the comparison to a check from its caller, so one path serves floats with a
// bound, integers rounded once and integers scaled by a factor. Tests that call the functions
// directly add NaNs, sums beyond 32 bits and saturation.
enum Norm { Inf, L1, L2 };

// The square of an element's magnitude, or of that of a difference in the source's own precision.
template <class T> static long double squareOf(T a, T b) {
    // A complex element counts with both parts: 3 - 4i gives 25. The difference of 16-bit integers
    // is taken in int, where 32767 + 32768 = 65535 fits. That of floats is rounded to T before it
    // is squared, so this rounding isn't held against the function.
    if constexpr (requires { a.re; }) return squareOf(a.re, b.re) + squareOf(a.im, b.im);
    else if constexpr (std::is_integral_v<T>) return (long double)(a - b) * (a - b);
    else return T(a - b) * (long double)T(a - b);
}

// Both functions of a norm with all vectors; `check(exact, result, len)` compares.
template <class T, class R, class Check, class... Factor>
static void expectNorm(Norm norm, ZeqStatus (ZEQCALL *one)(const T*, int, R*, Factor...),
                       ZeqStatus (ZEQCALL *difference)(const T*, const T*, int, R*, Factor...), Check check,
                       const std::vector<T>& a, const std::vector<T>& b, Factor... factor) {
    // All three norms start from squares: L1 takes the root of each, Inf and L2 one root at the
    // end. A single vector is treated as its difference from zeros.
    auto exact = [&](int len, bool ofDifference) {
        long double most = 0, sum = 0, squares = 0;
        for (int i = 0; i < len; i++) {
            long double square = squareOf(a[i % a.size()], ofDifference ? b[i % b.size()] : T{});
            most = std::max(most, square), sum += std::sqrt(square), squares += square;
        }
        return norm == Inf ? std::sqrt(most) : norm == L1 ? sum : std::sqrt(squares);
    };
    expectReduced([=](const T* a, int len) {
        R result;
        // For functions without scaling the pack is empty and adds no argument.
        EXPECT_EQ(one(a, len, &result, factor...), ZEQ_OK);
        return result;
    }, [&](R result, int len) { check(exact(len, false), result, len); }, a);
    expectReduced([=](const T* a, const T* b, int len) {
        R result;
        EXPECT_EQ(difference(a, b, len, &result, factor...), ZEQ_OK);
        return result;
    }, [&](R result, int len) { check(exact(len, true), result, len); }, a, b);
}

// Supplies three arguments at once: NORM(L1, 32f) becomes L1, zeqsNorm_L1_32f,
// zeqsNormDiff_L1_32f.
#define NORM(norm, types) norm, zeqsNorm_##norm##_##types, zeqsNormDiff_##norm##_##types

template <class T, class R>
static void expectFloatNorm(Norm norm, ZeqStatus (ZEQCALL *one)(const T*, int, R*),
                            ZeqStatus (ZEQCALL *difference)(const T*, const T*, int, R*), long double epsilon) {
    expectNorm(norm, one, difference, [=](long double exact, R result, int len) {
        ASSERT_NEAR(result, exact, exact * epsilon) << "norm " << norm << ", len " << len;
    }, randomNumbers<T>(300), randomNumbers<T>(300, 2));
}

TEST(Norm, OfFloatsIsAsNearAsItsPrecisionAllows) {
    // For real elements the largest magnitude is that of one element or one rounded difference, so
    // there is nothing to tolerate. A complex magnitude takes squares, a sum and a root, hence the
    // bounds of the next two.
    expectFloatNorm(NORM(Inf, 32f), 0);
    expectFloatNorm(NORM(Inf, 64f), 0);
    expectFloatNorm(NORM(Inf, 32fc32f), 0x1p-22);
    expectFloatNorm(NORM(Inf, 64fc64f), 0x1p-51);
    expectFloatNorm(NORM(L1, 32f), 0x1p-20);
    expectFloatNorm(NORM(L1, 64f), 0x1p-49);
    expectFloatNorm(NORM(L1, 32fc64f), 0x1p-20);
    expectFloatNorm(NORM(L1, 64fc64f), 0x1p-49);
    expectFloatNorm(NORM(L2, 32f), 0x1p-20);
    expectFloatNorm(NORM(L2, 64f), 0x1p-49);
    expectFloatNorm(NORM(L2, 32fc64f), 0x1p-20);
    expectFloatNorm(NORM(L2, 64fc64f), 0x1p-49);
}

// At every place in a vector, one element of each kind among ordinary ones.
TEST(Norm, BearsNaNsAndTinyElements) {
    const Zeq32f nan = NAN, tiny = 0x1p-75f;
    for (int place = 0; place < 21; place++) {
        std::vector<Zeq32fc> z(21, {3, -4});
        Zeq32f most;
        Zeq64f sum;
        z[place] = {tiny, 0};  // its square is subnormal
        zeqsNorm_L1_32fc64f(z.data(), 21, &sum);
        // Twenty magnitudes of 5; 2^-75 is far too small to change a double near 100.
        EXPECT_EQ(sum, 100);
        z[place] = {nan, 1};
        // The Inf norm passes over the element with the NaN and finds the 5 of the others. In the
        // L2 norm below, a NaN does reach the result.
        zeqsNorm_Inf_32fc32f(z.data(), 21, &most);
        EXPECT_EQ(most, 5);
        std::vector<Zeq64fc> w(21, {3, -4});
        w[place] = {nan, 1};
        zeqsNorm_Inf_64fc64f(w.data(), 21, &sum);
        EXPECT_EQ(sum, 5);
        std::vector<Zeq32f> x(21, -1), zeros(21);
        x[place] = nan;
        zeqsNormDiff_Inf_32f(x.data(), zeros.data(), 21, &most);
        EXPECT_EQ(most, 1);
        zeqsNorm_L2_32f(x.data(), 21, &most);
        EXPECT_TRUE(std::isnan(most));
    }
}

TEST(Norm, OfIntegersIsExactBeforeItIsRounded) {
    auto a = randomBits<Zeq16s>(300), b = randomBits<Zeq16s>(300, 2);
    // Every third pair differs by 65535, more than a signed 16-bit number holds, and the magnitude
    // of -32768 doesn't fit one either.
    for (int i = 0; i < 300; i += 3) a[i] = -32768, b[i] = 32767;
    auto single = [](long double exact, Zeq32f result, int len) {
        ASSERT_EQ(result, (Zeq32f)exact) << "len " << len;
    };
    expectNorm(NORM(Inf, 16s32f), single, a, b);
    expectNorm(NORM(L1, 16s32f), single, a, b);
    expectNorm(NORM(L2, 16s32f), single, a, b);
    for (int factor : {0, 5}) {
        auto down = [=](long double exact, auto result, int len) {
            // Rounded down, so with factor 5 a norm of 65535 gives 2047 and not 2048. The 32-bit
            // maximum is applied to the 64-bit result of L1 as well, which holds while the sum
            // stays below it: at 65535 per element, up to 32768 elements.
            ASSERT_EQ(result, std::min(std::floor(std::ldexp(exact, -factor)), 0x1p31L - 1)) << "len " << len;
        };
        expectNorm(NORM(Inf, 16s32s_Sfs), down, a, b, factor);
        expectNorm(NORM(L1, 16s32s_Sfs), down, a, b, factor);
        expectNorm(NORM(L1, 16s64s_Sfs), down, a, b, factor);
        expectNorm(NORM(L2, 16s32s_Sfs), down, a, b, factor);
        auto squared = [=](long double exact, Zeq64s result, int len) {
            // exact is already a root, so squaring it leaves a small error, which round removes
            // before the shift drops the low bits.
            ASSERT_EQ(result, (Zeq64s)std::round(exact * exact) >> factor) << "len " << len;
        };
        expectNorm(L2, zeqsNorm_L2Sqr_16s64s_Sfs, zeqsNormDiff_L2Sqr_16s64s_Sfs, squared, a, b, factor);
    }
}

TEST(Norm, OfLongVectorsOfIntegersStaysExact) {
    // With 196613 elements the sum of magnitudes is about 6.4e9 and no longer fits 32 bits. A
    // squared difference is 65535 * 65535, just below 2^32, and by itself too large for a signed
    // 32-bit number.
    constexpr int len = 3 * 65536 + 5;
    std::vector<Zeq16s> a(len, -32768), b(len, 32767);
    Zeq64s sum;
    zeqsNorm_L1_16s64s_Sfs(a.data(), len, &sum, 0);
    EXPECT_EQ(sum, 32768ll * len);
    zeqsNorm_L2Sqr_16s64s_Sfs(a.data(), len, &sum, 0);
    EXPECT_EQ(sum, len * 0x1p30);
    zeqsNormDiff_L1_16s64s_Sfs(a.data(), b.data(), len, &sum, 0);
    EXPECT_EQ(sum, 65535ll * len);
    zeqsNormDiff_L2Sqr_16s64s_Sfs(a.data(), b.data(), len, &sum, 0);
    // The ll has to stand on the first factor, because 65535 * 65535 in int would overflow before
    // it is widened.
    EXPECT_EQ(sum, 65535ll * 65535 * len);
}

TEST(Norm, IsScaledTowardsZeroAndSaturated) {
    for (int factor : everyScaleFactor)
        for (Zeq16s x : {0, 3, -7, 32767, -32768}) {
            const Zeq16s pair[] = {x, x}, none[] = {0, 0};
            // Taken in int, as 32768, the magnitude of -32768, isn't a Zeq16s.
            const Zeq64s magnitude = std::abs((int)x);
            Zeq32s result;
            Zeq64s wide;
            SCOPED_TRACE(testing::Message() << x << " scaled by " << factor);
            zeqsNorm_Inf_16s32s_Sfs(pair, 2, &result, factor);
            ASSERT_EQ(result, scaled<Zeq32s>(magnitude, factor, ZEQ_ROUND_ZERO));
            zeqsNormDiff_L1_16s32s_Sfs(pair, none, 2, &result, factor);
            ASSERT_EQ(result, scaled<Zeq32s>(2 * magnitude, factor, ZEQ_ROUND_ZERO));
            zeqsNorm_L1_16s64s_Sfs(pair, 2, &wide, factor);
            ASSERT_EQ(wide, scaled<Zeq64s>(2 * magnitude, factor, ZEQ_ROUND_ZERO));
            zeqsNorm_L2Sqr_16s64s_Sfs(pair, 2, &wide, factor);
            ASSERT_EQ(wide, scaled<Zeq64s>(2 * magnitude * magnitude, factor, ZEQ_ROUND_ZERO));
            // One element here, because two would give the magnitude times the root of 2, which is
            // no integer to hand to scaled.
            zeqsNorm_L2_16s32s_Sfs(pair, 1, &result, factor);
            ASSERT_EQ(result, scaled<Zeq32s>(magnitude, factor, ZEQ_ROUND_ZERO));
        }
}
