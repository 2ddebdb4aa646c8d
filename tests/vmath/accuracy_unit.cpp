// The largest errors that vmath.h states.
#include "vmath/accuracy.h"

TEST(VmathAccuracy, Single) {
    // Ranges below zero start at -0.f because spread walks the bit patterns between its ends: from
    // 0.f to -103.27f it would pass through the positive numbers, infinity and NaNs.
    expectAccuracy<float>({
        {KERNEL(ExpLA_32f), expl, 0.99, {{-0.f, -103.27f}, {0.f, 88.72283f}}},
        {KERNEL(ExpHA_32f), expl, 0.51, {{-0.f, -103.27f}, {0.f, 88.72283f}}},
        {KERNEL(LnLA_32f), logl, 0.995, {{0x1p-149f, 0x1.fffffep127f}, {0.5f, 2.f}}},
        {KERNEL(LnHA_32f), logl, 0.51, {{0x1p-149f, 0x1.fffffep127f}, {0.5f, 2.f}}},
        {KERNEL(CbrtLA_32f), cbrtl, 0.51, {{0x1p-149f, 0x1.fffffep127f}, {-1.f, -8.f}}},
    });
}

TEST(VmathAccuracy, Double) {
    // The second exponential row has its own bound because e^x is denormal from -708.4 down, where
    // unitsOff keeps the unit at 2^-1074.
    expectAccuracy<double>({
        {KERNEL(ExpHA_64f), expl, 0.51, {{-0., -708.39}, {0., 709.782712893384}}},
        {KERNEL(ExpHA_64f), expl, 0.76, {{-708.4, -745.13}}},
        {KERNEL(SinhHA_64f), sinhl, 0.54, {{0., 0x1.633ce8fb9f87dp+9}, {-0.1, -2.}}},
        {KERNEL(CoshHA_64f), coshl, 0.51, {{-0., -0x1.633ce8fb9f87dp+9}, {0.1, 2.}}},
        {KERNEL(LnHA_64f), logl, 0.75, {{0x1p-1074, 0x1.fffffffffffffp1023}, {0.5, 2.}, {1 - 0x1p-19, 1 + 0x1p-19},
                                        {1 - 0x1p-40, 1.}}},
    });
}

// x^b for a few exponents, by way of long doubles.
TEST(VmathAccuracy, Power) {
    double most = 0;
    for (int shift = 1; shift < 53; shift++)            // the bases next to 1 as well
        for (double x : {1 - ldexp(0.7, -shift), 1 + ldexp(1.3, -shift)}) {
            // This exponent makes x^b about e^100 for each base, while b grows to about 9e17 in
            // size, so a relative error in the logarithm of x counts a hundredfold.
            double b = 100 / log(x), y;
            ASSERT_EQ(zeq::VmathPowScalarHA_64f(&x, b, &y, 1), 0);
            most = std::max(most, unitsOff(y, powl(x, b)));
        }
    for (double b : {0.5, -1 / 3., 3., 7.25, -100.1, 1e-3, 1e6}) {
        // Keeps x^b roughly within 1e-300 and 1e300: for b = -100.1 the bases end near 993, for
        // 0.5 the cap of 300 applies.
        double end = pow(10, std::min(300., 300 / fabs(b)));
        for (double from : {1 / end, 1.}) {
            std::vector<double> x = spread(from, from * end, 200000), y(x.size());
            ASSERT_EQ(zeq::VmathPowScalarHA_64f(x.data(), b, y.data(), x.size()), 0);
            for (size_t i = 0; i < x.size(); i++) most = std::max(most, unitsOff(y[i], powl(x[i], b)));
        }
    }
    EXPECT_LE(most, 0.52);
}
