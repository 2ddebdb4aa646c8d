// Elements out of the ordinary, for kernels that no export shows.
#include "vmath/vmath.h"

#include <float.h>
#include <math.h>

#include "support.h"

// The length is judged before the pointers: two null pointers with length 0 give ZEQ_ERR_LENGTH.
// The 7 left in y shows that the refused calls wrote nothing.
TEST(Vmath, ChecksLengthBeforePointers) {
    double x = 1, y = 7;
    EXPECT_EQ(zeq::VmathLnHA_64f(nullptr, nullptr, 0), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeq::VmathLnHA_64f(&x, nullptr, 1), ZEQ_ERR_NULL);
    EXPECT_EQ(zeq::VmathLnHA_64f(nullptr, &y, 1), ZEQ_ERR_NULL);
    EXPECT_EQ(zeq::VmathPowScalarHA_64f(&x, 1, nullptr, 1), ZEQ_ERR_NULL);
    EXPECT_EQ(y, 7);
}

// The C library's rules, with a status for a negative number that has no such power and for one over zero.
TEST(Vmath, PowerOfAnything) {
    const double values[] = {0, -0., 1, -1, 0.5, -0.5, 2, -2, 3, -3, 1.5, -8, 1 / 3., 10, 400, -400, 1022, -1030,
                             1e17, -1e17, 0x1p53 - 1, 0x1p-1074, -0x1p-1070, DBL_MAX, -DBL_MAX, 1 + DBL_EPSILON,
                             INFINITY, -INFINITY, NAN};
    for (double b : values)
        for (double x : values) {
            SCOPED_TRACE(testing::Message() << x << "^" << b);
            // The second element is 1, whose power is 1 for any exponent, NaN included, so y[1]
            // shows whether an odd neighbour disturbs an ordinary element.
            double pair[2] = {x, 1}, y[2], exact = pow(x, b);
            // A domain error is 0 with a negative exponent, or a finite negative number for which
            // pow() has NaN though the exponent is none, such as -8 to the power 1.5.
            bool domain = (x == 0 && b < 0) || (x < 0 && x > -INFINITY && isnan(exact) && !isnan(b));
            ASSERT_EQ(zeq::VmathPowScalarHA_64f(pair, b, y, 2), domain ? zeq::VMATH_DOMAIN : 0);
            EXPECT_EQ(y[1], 1);
            // nextafter() yields exact if y[0] equals it or is its direct neighbour, so one step
            // of error passes. The signs are compared apart because 0 == -0.
            if (isnan(exact)) EXPECT_TRUE(isnan(y[0]));
            else EXPECT_TRUE(signbit(y[0]) == signbit(exact) && nextafter(y[0], exact) == exact) << y[0];
        }
}

TEST(Vmath, HyperbolicEnds) {
    const double over = 710.475860073944;
    constexpr double infinite = INFINITY;
    for (double each : {0., -0., 0x1p-1074, -over, nextafter(over, 0), infinite, -infinite, (double)NAN}) {
        SCOPED_TRACE(each);
        double sine, cosine;
        // At 710.475860073944 both results pass DBL_MAX, while the next double towards 0 still has
        // finite ones. Infinite arguments have infinite results without an overflow, hence status
        // 0.
        int status = fabs(each) == over ? zeq::VMATH_OVERFLOW : 0;
        EXPECT_EQ(zeq::VmathSinhHA_64f(&each, &sine, 1), status);
        EXPECT_EQ(zeq::VmathCoshHA_64f(&each, &cosine, 1), status);
        if (isnan(each)) EXPECT_TRUE(isnan(sine) && isnan(cosine));
        else EXPECT_TRUE(sine == (double)sinhl(each) && signbit(sine) == signbit(each)
                         && cosine == (double)coshl(each));
    }
}
