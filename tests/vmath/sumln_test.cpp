// Sums of logarithms.
#include <math.h>

#include "support.h"

namespace {

template <class S, class D> using Sum = ZeqStatus ZEQCALL(const S*, int, D*);

// The product of these elements lies far outside of the type, both ways, and the sum may be near 0.
template <class S, class D> void expectSums(Sum<S, D>* sumLn, std::vector<S> values) {
    for (int len : {1, 2, 3, 4, 5, 31, 511, 512, 513, 3999, 4000, 4001, 10000}) {
        std::vector<S> x(len);
        // size adds up the magnitudes of the logarithms. Where positive and negative ones cancel,
        // exact comes near 0 and is no measure for the error, so the tolerance grows with size
        // instead.
        long double exact = 0, size = 0;
        for (int i = 0; i < len; i++) {
            x[i] = values[i * 7 % values.size()];
            exact += logl(x[i]), size += fabsl(logl(x[i]));
        }
        D sum = 0;
        ASSERT_EQ(sumLn(x.data(), len, &sum), ZEQ_OK);
        // For 1e30f alone the second term is 8 * 69.08 * 1.19e-7, about 6.6e-5. For the double
        // 0.9999999 alone it is about 1.8e-22, so there the 2^-53 for each element decides.
        EXPECT_NEAR(sum, exact, len * 0x1p-53L + 8 * size * std::numeric_limits<D>::epsilon()) << "len " << len;
    }
}

template <class S, class D> void expectFirstToDecide(Sum<S, D>* sumLn) {
    // The first zero, negative number or NaN settles sum and status, whatever follows: 2, 0, -1
    // ends as -INFINITY with the warning for zero. -0 counts as negative. An infinity does not
    // settle it, since a later 0 still turns the sum into -INFINITY.
    struct { std::vector<double> x; D sum; ZeqStatus status; } cases[] = {
        {{2, 0, -1}, -INFINITY, ZEQ_WARN_LOG_OF_ZERO},
        {{2, -1, 0, NAN}, NAN, ZEQ_WARN_LOG_OF_NEGATIVE},
        {{2, 1, 1, 1, 1, 1, NAN, 0}, NAN, ZEQ_OK},
        {{-0., 0}, NAN, ZEQ_WARN_LOG_OF_NEGATIVE},
        {{0.5, INFINITY, 2}, INFINITY, ZEQ_OK},
        {{INFINITY, 0}, -INFINITY, ZEQ_WARN_LOG_OF_ZERO},
    };
    for (const auto& c : cases) {
        if (std::is_integral_v<S> && c.x[0] != 2) continue;
        std::vector<S> x(c.x.begin(), c.x.end());
        if (std::is_integral_v<S> && c.status == ZEQ_OK) continue;
        // The logarithm of 1 is 0, so 5000 ones leave the sum alone and move the deciding element
        // far from the start.
        x.insert(x.begin(), 5000, 1);
        D sum = 0;
        EXPECT_EQ(sumLn(x.data(), x.size(), &sum), c.status);
        EXPECT_TRUE(isnan(c.sum) ? isnan(sum) : sum == c.sum) << sum << ", not " << c.sum;
    }
    S x = 1;
    D sum = 7;
    // Here the pointer is judged before the length, and a refused call leaves sum at 7.
    EXPECT_EQ(sumLn(&x, 0, nullptr), ZEQ_ERR_NULL);
    EXPECT_EQ(sumLn(&x, 0, &sum), ZEQ_ERR_LENGTH);
    EXPECT_EQ(sum, 7);
}

}  // namespace

TEST(SumLn, IsTheSumOfTheLogarithms) {
    expectSums<Zeq16s, Zeq32f>(zeqsSumLn_16s32f, {1, 2, 3, 32767, 1000, 17, 16384});
    expectSums<Zeq32f, Zeq32f>(zeqsSumLn_32f, {1e30f, 3, 0.1f, 1e-40f, 7e37f, 0.99f, 2e-38f, 1e-3f});
    expectSums<Zeq32f, Zeq64f>(zeqsSumLn_32f64f, {1e30f, 3, 0.1f, 1e-30f, 7e37f, 0.99f, 2e-38f, 1e-3f});
    expectSums<Zeq64f, Zeq64f>(zeqsSumLn_64f, {1e300, 3, 0.1, 1e-310, 7e307, 0.99, 2e-308, 1e-3});
    expectSums<Zeq64f, Zeq64f>(zeqsSumLn_64f, {0.9999999, 1.0000001, 0.99999});
}

// A denormal takes nothing from the precision of the others, whose logarithms are not rounded one by one.
TEST(SumLn, DenormalsCostNoPrecision) {
    std::vector<Zeq64f> x(1000);
    long double exact = 0;
    for (int i = 0; i < 1000; i++) x[i] = i == 500 ? 3e-310 : 1 + i * 1e-3, exact += logl(x[i]);
    Zeq64f sum;
    EXPECT_EQ(zeqsSumLn_64f(x.data(), 1000, &sum), ZEQ_OK);
    // The exact sum is about -327, which allows an error of about 7e-14, hardly more than one unit
    // in the last place of the result.
    EXPECT_NEAR(sum, (double)exact, 2 * 0x1p-53 * fabsl(exact));
}

TEST(SumLn, TheFirstElementWithoutLogarithmDecides) {
    expectFirstToDecide(zeqsSumLn_16s32f);
    expectFirstToDecide(zeqsSumLn_32f);
    expectFirstToDecide(zeqsSumLn_32f64f);
    expectFirstToDecide(zeqsSumLn_64f);
}
