// Triangle waves and test vectors.
#include <cfenv>
#include <cmath>

#include "support.h"

namespace {

constexpr double pi = 3.14159265358979323846;

// What call(dst, len) writes: the same at every address, and nothing around it.
template <class T> std::vector<T> written(int len, auto call) {
    // The fence is static, so it is made once for each T and kind of lambda and serves the later
    // calls of that instantiation.
    static Fence fence;
    std::vector<T> first;
    // A length of at least 1 is needed: the first run fills the reference, and an empty one would
    // be filled again by the next run instead of being compared with it.
    for (T* dst : {fence.atStart<T>(), fence.atEnd<T>(len)}) {
        // A failed ASSERT would have to return without a value, which a function that returns a
        // vector can't do, hence EXPECT throughout.
        EXPECT_EQ(call(dst, len), ZEQ_OK);
        if (first.empty()) first.assign(dst, dst + len);
        EXPECT_TRUE(sameBits(first, {dst, dst + len})) << len;
    }
    for (int offset : {1, 4, 8}) {
        Guarded<T> dst(len, offset);
        EXPECT_EQ(call(dst.data(), len), ZEQ_OK);
        EXPECT_TRUE(sameBits(first, dst.values()) && dst.intact()) << len << " at offset " << offset;
    }
    // The caller gets the values of the first run and compares them with its formula; the other
    // four runs had to match them.
    return first;
}

// ---- Triangle ------------------------------------------------------------------------------------

double wave(double asym, double phase) {
    // The cycle falls from 1 to -1 over fall radians and climbs back over rise, which together
    // make 2 pi. With asym = 2 the fall takes about 5.14 and the rise 1.14.
    const double fall = pi + asym, rise = pi - asym;
    // Taking floor brings a phase of any size into one cycle, negative ones too: 7 becomes about
    // 0.717, and -1 about 5.283.
    phase -= floor(phase / (2 * pi)) * 2 * pi;
    // Both branches meet at -1 where phase equals fall: the first tends to 1 - 2, the second
    // starts at 0 - 1.
    return phase < fall ? 1 - 2 * phase / fall : 2 * (phase - fall) / rise - 1;
}

// Callers name T alone. M and P are deduced from the function pointer, and M from the magnitude as
// well, so an integer magnitude has to be cast to the exact type or the deduction fails.
template <class T, class M, class P>
void expectTriangle(ZeqStatus (ZEQCALL *triangle)(T*, int, M, P, P, P*), M magnitude, double error) {
    // The parts of an element: 1 for real types, 2 for complex ones, whose magnitude has the type
    // of a single part.
    constexpr int parts = sizeof(T) / std::min(sizeof(T), sizeof(M));
    for (P rate : {P(0), P(0.001), P(0.13), P(0.25), P(0.4999)})
        for (P asym : {P(0), P(-3), P(2), P(3.1)})
            for (int len : {1, 2, 3, 4, 5, 7, 8, 9, 300}) {
                // Starts between 0 and 4.5, which stays below 2 pi: length 5 starts at 4.5, length
                // 300 at 0.
                const P first = P(len % 6 * 0.9);
                P phase = first;
                std::vector<T> samples = written<T>(len, [&](T* dst, int n) {
                    // Each call moves the phase on and written() calls five times, so the phase is
                    // set back before each run. Without this the runs would differ. The comma
                    // operator hands the status on, and the phase of the last run is left for the
                    // check below.
                    return phase = first, triangle(dst, n, magnitude, rate, asym, &phase);
                });
                for (int n = 0; n < len; n++)
                    for (int part = 0; part < parts; part++) {
                        // The imaginary part is ahead by (3 pi + asym) / 2, the middle between the
                        // end of the fall at pi + asym and the end of the cycle at 2 pi. There the
                        // wave crosses 0 upwards, so with asym = 0 it runs like a sine beside a
                        // cosine.
                        double angle = first + 2 * pi * rate * n + part * (2 * pi + pi + asym) / 2;
                        double exact = magnitude * wave(asym, angle), value = ((const M*)&samples[n])[part];
                        // Integers are rounded toward zero.
                        if (std::is_integral_v<M>) exact -= std::clamp(exact, -0.5, 0.5);
                        // For integers exact has moved half a unit toward zero, into the middle of
                        // the values that truncate alike. An exact 3.7 becomes 3.2, so with an
                        // error of 0.51 the truncated 3 passes and 4 doesn't.
                        ASSERT_NEAR(value, exact, error) << n << " of " << len << ", " << rate << ", " << asym;
                    }
                // Phases are compared around the circle. 0.01 and 6.28 differ by 6.27 as numbers,
                // but by only about 0.013 as angles, and rounding may put the returned phase on
                // either side of the turn.
                double next = fmod(first + 2 * pi * rate * len, 2 * pi), off = fabs(phase - next);
                EXPECT_LE(std::min(off, 2 * pi - off), sizeof(P) == 4 ? 5e-7 : 1e-12);
            }

    T x[4] = {};
    struct Case { ZeqStatus status; T* dst; int len; double magnitude, rate, asym, phase; };
    // Most rows break several rules at once and so fix the order of the checks: magnitude,
    // frequency, asymmetry, phase, null pointer, length. 3.1415927 and 6.2831855 lie just above pi
    // and 2 pi in float as well as in double.
    for (const Case& c : std::vector<Case>{
             {ZEQ_ERR_TRIANGLE_MAGNITUDE, nullptr, 0, 0, 1, 4, 7},
             {ZEQ_ERR_TRIANGLE_FREQUENCY, nullptr, 0, 1, 0.5, 4, 7},
             {ZEQ_ERR_TRIANGLE_FREQUENCY, x, 1, 1, -0.1, 0, 0},
             {ZEQ_ERR_TRIANGLE_ASYMMETRY, nullptr, 0, 1, 0, 3.1415927, 7},
             {ZEQ_ERR_TRIANGLE_ASYMMETRY, x, 1, 1, 0, -3.15, 0},
             {ZEQ_ERR_TRIANGLE_PHASE, nullptr, 0, 1, 0, 0, 6.2831855},
             {ZEQ_ERR_TRIANGLE_PHASE, x, 1, 1, 0, 0, -0.1},
             {ZEQ_ERR_NULL, nullptr, 0, 1, 0, 0, 0},
             {ZEQ_ERR_LENGTH, x, 0, 1, 0, 0, 0}}) {
        P phase = c.phase;
        EXPECT_EQ(triangle(c.dst, c.len, c.magnitude, c.rate, c.asym, &phase), c.status);
        // A refused call leaves the caller's phase as it was.
        EXPECT_EQ(phase, (P)c.phase);
    }
    // A null phase pointer is reported ahead of the bad magnitude, rate and asymmetry that come
    // with it.
    EXPECT_EQ(triangle(nullptr, 0, 0, 1, 4, nullptr), ZEQ_ERR_NULL);
}

}  // namespace

TEST(Triangle, FollowsItsPhase) {
    // The last argument is an absolute error: half a unit for truncation and a little slack for
    // integers. Just below 8, neighbouring floats are about 4.8e-7 apart, so 1e-6 allows two such
    // steps.
    expectTriangle<Zeq16s>(zeqsTriangle_16s, Zeq16s(32767), 0.51);
    expectTriangle<Zeq16sc>(zeqsTriangle_16sc, Zeq16s(100), 0.51);
    expectTriangle<Zeq32f>(zeqsTriangle_32f, 8.f, 1e-6);
    expectTriangle<Zeq32fc>(zeqsTriangle_32fc, 8.f, 1e-6);
    expectTriangle<Zeq64f>(zeqsTriangle_64f, 8., 1e-10);
    expectTriangle<Zeq64fc>(zeqsTriangle_64fc, 8., 1e-10);
}

TEST(Triangle, MeetsItsCorners) {
    Zeq16s x[5];
    Zeq32f phase = 0;
    // A quarter of a cycle per sample meets the corners and the zero crossings alone, so the
    // values can be compared exactly.
    zeqsTriangle_16s(x, 5, 32767, 0.25f, 0, &phase);
    EXPECT_EQ(std::vector(x, x + 5), (std::vector<Zeq16s>{32767, 0, -32767, 0, 32767}));

    // Without a falling part.
    Zeq64f ramp[5], start = 0;
    // With asym = -pi the fall has no length: the wave starts at the bottom and climbs by 8 * 0.25
    // = 2 per sample. The fifth sample begins the next cycle at -4, and the top value 4 doesn't
    // occur.
    zeqsTriangle_64f(ramp, 5, 4, 0.25, -pi, &start);
    EXPECT_EQ(std::vector(ramp, ramp + 5), (std::vector<Zeq64f>{-4, -2, 0, 2, -4}));

    // The largest magnitude stays finite.
    std::vector<Zeq64f> large(1000);
    // An intermediate result such as twice the magnitude would overflow to infinity here. The
    // phase goes on from where the ramp left it.
    zeqsTriangle_64f(large.data(), 1000, std::numeric_limits<double>::max(), 0.1234, 1, &start);
    for (Zeq64f value : large) ASSERT_TRUE(std::isfinite(value));
}

// ---- Test vectors --------------------------------------------------------------------------------

TEST(VectorJaehne, SweepsTheFrequency) {
    // T is deduced from both the function and the magnitude, so the magnitudes below are given in
    // the element's own type.
    auto check = []<class T>(ZeqStatus (ZEQCALL *jaehne)(T*, int, T), T magnitude, double error) {
        constexpr bool isInteger = std::is_integral_v<T>, isUnsigned = std::is_unsigned_v<T>;
        constexpr double least = std::numeric_limits<T>::lowest(), most = std::numeric_limits<T>::max();
        for (int len : {1, 2, 4, 7, 255, 256, 257, 1000, 8000}) {
            std::vector<T> values = written<T>(len, [=](T* dst, int n) { return jaehne(dst, n, magnitude); });
            for (int n = 0; n < len; n++) {
                // The angle is pi / 2 * n * n / len, which repeats whenever n * n grows by 4 *
                // len. Taking the remainder in integers loses nothing and keeps the argument of
                // sin below 2 pi, however long the vector.
                double angle = pi / 2 * ((Zeq64s)n * n % (4 * len)) / len;
                // Unsigned waves are lifted by one magnitude and swing from 0 to twice the
                // magnitude, so 200 in 8 bits reaches 400 and has to saturate at 255.
                double exact = std::clamp<double>(magnitude * (sin(angle) + isUnsigned), least, most);
                ASSERT_NEAR(values[n], exact, isInteger ? 0.5 + error : error) << n << " of " << len;
            }
        }
        T x[1] = {7};
        EXPECT_EQ(jaehne(nullptr, 0, -1), ZEQ_ERR_NULL);
        EXPECT_EQ(jaehne(x, 0, -1), ZEQ_ERR_LENGTH);
        // Null and length are checked before the magnitude. For unsigned types -1 turns into the
        // largest value and isn't negative, so the length of 0 is what gets refused there.
        EXPECT_EQ(jaehne(x, isUnsigned ? 0 : 1, -1), isUnsigned ? ZEQ_ERR_LENGTH : ZEQ_ERR_NEGATIVE_MAGNITUDE);
        EXPECT_EQ(x[0], 7);
    };
    check(zeqsVectorJaehne_8u, Zeq8u(200), 0.002);
    check(zeqsVectorJaehne_16u, Zeq16u(40000), 0.3);
    check(zeqsVectorJaehne_16s, Zeq16s(32767), 0.3);
    check(zeqsVectorJaehne_32s, Zeq32s(INT32_MAX), 0.1);
    check(zeqsVectorJaehne_32f, 1.f, 7e-6);
    check(zeqsVectorJaehne_64f, 1., 2e-14);

    Zeq16s x[4];
    // For n = 3 of 4 the angle is pi / 2 * 9 / 4, whose sine is -0.3827, hence -383.
    zeqsVectorJaehne_16s(x, 4, 1000);
    EXPECT_EQ(std::vector(x, x + 4), (std::vector<Zeq16s>{0, 383, 1000, -383}));
}

TEST(VectorSlope, IsARamp) {
    auto check = []<class T, class W>(ZeqStatus (ZEQCALL *slope)(T*, int, W, W), W offset, W step) {
        constexpr bool isInteger = std::is_integral_v<T>;
        constexpr double least = std::numeric_limits<T>::lowest(), most = std::numeric_limits<T>::max();
        // Unsigned integers are rounded half their range lower, which tells in the mode toward zero.
        constexpr double lower = isInteger && least == 0 && sizeof(T) > 1 ? (most + 1) / 2 : 0;
        for (int mode : {FE_TONEAREST, FE_DOWNWARD, FE_UPWARD, FE_TOWARDZERO})
            for (int len : {1, 2, 3, 4, 5, 15, 16, 17, 33, 1000}) {
                // The mode holds for the expectations below as well, since rint follows it.
                fesetround(mode);
                auto values = written<T>(len, [=](T* dst, int n) { return slope(dst, n, offset, step); });
                for (int n = 0; n < len; n++) {
                    double exact = (double)offset + (double)step * n;
                    // The error is measured by the size of the terms, not of the sum, which may
                    // cancel. -10 + 10 * 1 is 0, yet its terms amount to 20 and allow about 4.8e-6
                    // in float.
                    double terms = fabs((double)offset) + fabs((double)step * n) + lower;
                    double error = 2 * terms * std::numeric_limits<W>::epsilon();
                    double low = exact - error, high = exact + error;
                    if (isInteger) {
                        // In 16 unsigned bits toward zero, 2.5 - 32768 = -32765.5 is rounded to
                        // -32765, which gives 3 where a plain rint would give 2.
                        low = std::clamp(rint(low - lower) + lower, least, most);
                        high = std::clamp(rint(high - lower) + lower, least, most);
                    }
                    // Rounding and clamping keep the order, so a right value lies between the two
                    // bounds. Near a half the bounds round apart and either neighbour passes.
                    ASSERT_GE(values[n], low) << n << " of " << offset << " + n * " << step;
                    ASSERT_LE(values[n], high) << n << " of " << offset << " + n * " << step;
                }
                fesetround(FE_TONEAREST);
            }
        T x[1] = {7};
        EXPECT_EQ(slope(nullptr, 0, 0, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(slope(x, 0, 0, 0), ZEQ_ERR_LENGTH);
        EXPECT_EQ(x[0], 7);
    };
    for (float step : {1.f, -0.37f, 1e-6f, 1000.f, -1e9f, 1e38f})
        for (float offset : {2.5f, -10.f, 255.f, 40000.f, -1e20f}) {
            check(zeqsVectorSlope_8u, offset, step);
            check(zeqsVectorSlope_16s, offset, step);
            check(zeqsVectorSlope_16u, offset, step);
            // The larger offsets use more of the 32 bits: 40000 becomes 4e8 here and 4e9 for the
            // unsigned type, close to its upper end.
            check(zeqsVectorSlope_32s, 1e4 * offset, (double)step);
            check(zeqsVectorSlope_32u, 1e5 * offset, (double)step);
            // With a step of 1e38 the fourth multiple already exceeds the largest float, and no
            // finite bound could hold it. Integers saturate instead, so they keep this step.
            if (step < 1e37f) check(zeqsVectorSlope_32f, offset, step);
            check(zeqsVectorSlope_64f, (double)offset, (double)step);
        }
}

// Without a slope, halves go away from zero in every rounding mode.
TEST(VectorSlope, MayBeLevel) {
    for (int mode : {FE_TONEAREST, FE_DOWNWARD, FE_UPWARD, FE_TOWARDZERO}) {
        fesetround(mode);
        struct Case { double offset; Zeq8u u8; Zeq16s s16; Zeq16u u16; Zeq32s s32; Zeq32u u32; };
        // Each row holds an offset and what it becomes in each type, saturated where it doesn't
        // fit: 3e9 fits the unsigned 32 bits alone.
        for (const Case& c : std::vector<Case>{{2.5, 3, 3, 3, 3, 3}, {-2.5, 0, -3, 0, -3, 0}, {0, 0, 0, 0, 0, 0},
                                               {1e5, 255, 32767, 65535, 100000, 100000}, {0.25, 0, 0, 0, 0, 0},
                                               {-1e10, 0, -32768, 0, INT32_MIN, 0},
                                               {3e9, 255, 32767, 65535, INT32_MAX, 3000000000u},
                                               {1e10, 255, 32767, 65535, INT32_MAX, UINT32_MAX}}) {
            // The type of the expected value also sets the element type of the array, so it must
            // match the function's.
            auto check = [&](auto slope, auto expected) {
                decltype(expected) x[5];
                EXPECT_EQ(slope(x, 5, c.offset, 0), ZEQ_OK);
                for (auto value : x) EXPECT_EQ(value, expected) << c.offset;
            };
            check(zeqsVectorSlope_8u, c.u8), check(zeqsVectorSlope_16s, c.s16), check(zeqsVectorSlope_16u, c.u16);
            check(zeqsVectorSlope_32s, c.s32), check(zeqsVectorSlope_32u, c.u32);
        }
        // The mode belongs to the thread and would otherwise carry over into later tests.
        fesetround(FE_TONEAREST);
    }
}
