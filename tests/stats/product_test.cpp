// Dot products.
#include <xmmintrin.h>

#include <cmath>

#include "scaled.h"
#include "stats/reduce.h"

// A number as a complex one of the highest precision, and a sum of products with the sum of their magnitudes.
struct Complex { long double re, im; };
// A real number gets an imaginary part of 0, so one formula for the product serves real, complex
// and mixed sources.
template <class T> static Complex complex(T x) {
    if constexpr (requires { x.re; }) return {(long double)x.re, (long double)x.im};
    else return {(long double)x, 0};
}

// The element types follow from the function's signature. The reference repeats both sources after
// 300 elements, and the bound grows with the length and with the size of the products.
template <class A, class B, class R>
static void expectProduct(ZeqStatus (ZEQCALL *function)(const A*, const B*, int, R*), long double epsilon) {
    auto a = randomNumbers<A>(300);
    auto b = randomNumbers<B>(300, 2);
    expectReduced([=](const A* a, const B* b, int len) {
        R result;
        EXPECT_EQ(function(a, b, len, &result), ZEQ_OK);
        return result;
    }, [&](R result, int len) {
        Complex exact{}, actual = complex(result);
        long double size = 0;
        for (int i = 0; i < len; i++) {
            Complex x = complex(a[i % 300]), y = complex(b[i % 300]);
            // Neither factor is conjugated: (1 + 2i)(3 + 4i) adds -5 to the real part and 10 to
            // the imaginary one.
            exact.re += x.re * y.re - x.im * y.im;
            exact.im += x.re * y.im + x.im * y.re;
            // Products of opposite sign can cancel to a result near 0, so the bound follows the
            // sum of their magnitudes and not the result. For len 300 it is epsilon * (18 + 4) *
            // size.
            size += (std::abs(x.re) + std::abs(x.im)) * (std::abs(y.re) + std::abs(y.im));
        }
        // Of 16 sums or 8 each takes its share of the products, and one rounding for each.
        long double error = epsilon * (len / 16 + 4) * size;
        ASSERT_NEAR(actual.re, exact.re, error) << "len " << len;
        ASSERT_NEAR(actual.im, exact.im, error) << "len " << len;
    }, a, b);
}

// The largest relative error of one rounding to nearest, in single and in double precision.
constexpr long double single = 0x1p-24, twice = 0x1p-53;

TEST(DotProd, OfFloatsIsAsNearAsItsPrecisionAllows) {
    expectProduct(zeqsDotProd_32f, single);
    // Each part of a complex product is itself a sum of two products, which takes further
    // roundings.
    expectProduct(zeqsDotProd_32fc, 2 * single);
    expectProduct(zeqsDotProd_32f32fc, single);
    expectProduct(zeqsDotProd_64f, 2 * twice);
    expectProduct(zeqsDotProd_64fc, 4 * twice);
    expectProduct(zeqsDotProd_64f64fc, 4 * twice);
    expectProduct(zeqsDotProd_32f64f, 2 * twice);  // the products are exact
    expectProduct(zeqsDotProd_32fc64fc, 4 * twice);
    expectProduct(zeqsDotProd_32f32fc64fc, 4 * twice);
}

TEST(DotProd, KeepsSmallProductsBesideALargeOne) {
    std::vector<Zeq32f> x(16, 1), ones(16, 1);
    // From 2^24 on singles are 2 apart, so 2^24 + 1 rounds back to 2^24, and ones added to it in
    // turn would all be lost. For 2^24 + 2 the two ones have to be added up apart from it or with
    // more digits.
    x[0] = 0x1p24;
    Zeq32f result;
    zeqsDotProd_32f(x.data(), ones.data(), 3, &result);
    EXPECT_EQ(result, 0x1p24f + 2);
    zeqsDotProd_32f(x.data(), ones.data(), 16, &result);
    // The exact sum, 2^24 + 15, lies halfway between two singles. The lower one is expected,
    // though a single rounding to even would give 2^24 + 16, so a change in the order of additions
    // can show here.
    EXPECT_EQ(result, 0x1p24f + 14);
}

TEST(DotProd, KeepsItsDigitsOverLongVectors) {
    const int len = 1000001;
    std::vector<Zeq32fc> x(len, {0.1f, 0.7f});
    std::vector<Zeq32f> y(len, 0.3f);
    Zeq32f real;
    zeqsDotProd_32f(y.data(), y.data(), len, &real);
    // The reference uses y[0] and not 0.3, from which the nearest single differs, and multiplies
    // in double to have digits to spare.
    EXPECT_NEAR(real / ((double)len * y[0] * y[0]), 1, 2e-5);
    Zeq32fc result;
    zeqsDotProd_32f32fc(y.data(), x.data(), len, &result);
    EXPECT_NEAR(result.re / ((double)len * y[0] * x[0].re), 1, 2e-5);
    EXPECT_NEAR(result.im / ((double)len * y[0] * x[0].im), 1, 2e-5);
    zeqsDotProd_32fc(x.data(), x.data(), len, &result);
    // Each element adds the product of its two parts twice to the imaginary sum, hence the 2.
    EXPECT_NEAR(result.im / (2. * len * x[0].re * x[0].im), 1, 2e-5);

    std::vector<Zeq64f> z(len, 0.1);
    // Hides the constant of the same name within this test, so the bound below is a plain number.
    Zeq64f twice;
    zeqsDotProd_64f(z.data(), z.data(), len, &twice);
    EXPECT_NEAR(twice / (len * (z[0] * z[0])), 1, 1e-13);
}

// ---- Integers ----------------------------------------------------------------------------------

struct Exact { Zeq64s re, im; };
// Widens before anything is multiplied: two products of -32768 with itself make 2^31, more than a
// signed 32-bit number holds.
template <class T> static Exact exact(T x) {
    if constexpr (requires { x.re; }) return {x.re, x.im};
    else return {x, 0};
}

// Sources with the lowest value in most places, where products are largest, then random ones.
template <class A, class B, class R>
static void expectExact(ZeqStatus (ZEQCALL *function)(const A*, const B*, int, R*)) {
    for (bool extreme : {false, true}) {
        auto a = randomBits<A>(300);
        auto b = randomBits<B>(300, 2);
        if (extreme) {
            // Complex vectors are written as plain 16-bit numbers, so 290 of them cover the first
            // 145 elements; in a real vector the last 10 stay random. The periods 11 and 7 bring
            // all four pairs of the two values together: at i = 0 both are 32767, at i = 7 just y
            // is, at i = 11 just x.
            Zeq16s *x = (Zeq16s*)a.data(), *y = (Zeq16s*)b.data();
            for (int i = 0; i < 290; i++) x[i] = i % 11 ? -32768 : 32767, y[i] = i % 7 ? -32768 : 32767;
        }
        expectReduced([=](const A* a, const B* b, int len) {
            R result;
            EXPECT_EQ(function(a, b, len, &result), ZEQ_OK);
            return result;
        }, [&](R result, int len) {
            Exact expected{}, actual = exact(result);
            for (int i = 0; i < len; i++) {
                Exact x = exact(a[i % 300]), y = exact(b[i % 300]);
                expected.re += x.re * y.re - x.im * y.im;
                expected.im += x.re * y.im + x.im * y.re;
            }
            ASSERT_EQ(actual.re, expected.re) << "len " << len;
            ASSERT_EQ(actual.im, expected.im) << "len " << len;
        }, a, b);
    }
}

TEST(DotProd, OfIntegersIsExact) {
    expectExact(zeqsDotProd_16s64s);
    expectExact(zeqsDotProd_16s16sc64sc);
    expectExact(zeqsDotProd_16sc64sc);
}

TEST(DotProd, RoundsOnceInTheModeOfTheX87Unit) {
    // 4096 * 4096 + 1 is 2^24 + 1. To nearest, the tie goes to the even neighbour 2^24; upwards it
    // goes to 2^24 + 2.
    Zeq16s x[] = {4096, 1};
    Zeq32f result;
    zeqsDotProd_16s32f(x, x, 2, &result);  // halfway between two singles
    EXPECT_EQ(result, 0x1p24f);
    unsigned short before, upwards;
    __asm__ volatile("fnstcw %0" : "=m"(before));
    // Bits 10 and 11 of the control word choose the rounding, and 0x0800 alone means upwards. The
    // OR yields that as long as both bits were 0, which is the default, to nearest.
    upwards = before | 0x0800;
    __asm__ volatile("fldcw %0" : : "m"(upwards));
    zeqsDotProd_16s32f(x, x, 2, &result);
    // Restored before the comparison, so that nothing after the call runs in the changed mode.
    __asm__ volatile("fldcw %0" : : "m"(before));
    EXPECT_EQ(result, 0x1p24f + 2);
}

// The sum is 2 * x + y; the exact result follows the factor up to its bounds.
TEST(DotProd, IsScaledRoundedAndSaturated) {
    for (int factor : everyScaleFactor)
        for (Zeq32s x : {0, 1, -1, 2, 16383, -16384, 32767, -32768})
            for (Zeq32s y : {0, 1, -1, 3, 32767, -32768}) {
                Zeq16s a[] = {(Zeq16s)x, (Zeq16s)y}, b[] = {2, 1};
                Zeq32s wide[] = {x, y}, wideB[] = {2, 1}, result;
                Zeq64s sum = 2 * x + y;
                zeqsDotProd_16s32s_Sfs(a, b, 2, &result, factor);
                // The sum is at most 3 * 32768 = 98304 in magnitude, so a factor of 31 already
                // leaves far less than a half.
                ASSERT_EQ(result, scaled<Zeq32s>(sum, std::min(factor, 31))) << sum << " scaled by " << factor;
                zeqsDotProd_32s_Sfs(wide, wideB, 2, &result, factor);
                ASSERT_EQ(result, scaled<Zeq32s>(sum, factor)) << sum << " scaled by " << factor;
                // The 16-bit source comes first, so the weights 2 and 1 and the numbers change
                // places; the sum stays the same.
                zeqsDotProd_16s32s32s_Sfs(b, wide, 2, &result, factor);
                ASSERT_EQ(result, scaled<Zeq32s>(sum, factor)) << sum << " scaled by " << factor;
            }
}

TEST(DotProd, OfWideIntegersRoundsToNearestWhateverTheCallerHasSet) {
    auto a = randomBits<Zeq32s>(300), b = randomBits<Zeq32s>(300, 2);
    const unsigned before = _mm_getcsr();
    for (unsigned mode = 0; mode < 4; mode++)
        expectReduced([&](const Zeq32s* a, const Zeq32s* b, int len) {
            Zeq32s result;
            // Bits 13 and 14 of MXCSR hold the rounding mode, and the loop runs through its four
            // values. The mode is set around the call alone and put back before the result is
            // checked.
            _mm_setcsr(before | mode << 13);
            EXPECT_EQ(zeqsDotProd_32s_Sfs(a, b, len, &result, 40), ZEQ_OK);
            // The low six bits are exception flags, which arithmetic may raise; the others have to
            // be as they were before the call.
            EXPECT_EQ(_mm_getcsr() & ~0x3F, (before | mode << 13) & ~0x3F);
            _mm_setcsr(before);
            return result;
        }, [&](Zeq32s result, int len) {
            Zeq64s sum = 0;
            // A product can reach 2^62, so a few of them could overflow the sum. Each is shifted
            // by 10 first and the sum scaled by 2^-30 afterwards, together the factor of 40 in the
            // call. The shift drops less than 1 per product, which after that scaling is far below
            // the bound of 1.
            for (int i = 0; i < len; i++) sum += (Zeq64s)a[i % 300] * b[i % 300] >> 10;
            ASSERT_NEAR(result, std::round(sum * 0x1p-30), 1) << "len " << len;
        }, a, b);
}
