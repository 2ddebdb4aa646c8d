// Dot products.
#include <xmmintrin.h>

#include <cmath>

#include "scaled.h"
#include "stats/reduce.h"

// A number as a complex one of the highest precision, and a sum of products with the sum of their magnitudes.
struct Complex { long double re, im; };
template <class T> static Complex complex(T x) {
    if constexpr (requires { x.re; }) return {(long double)x.re, (long double)x.im};
    else return {(long double)x, 0};
}

template <class A, class B, class R>
static void expectProduct(ZeqStatus ZEQCALL (*function)(const A*, const B*, int, R*), long double epsilon) {
    auto a = randomNumbers<A>(300), b = randomNumbers<B>(300, 2);
    expectReduced([=](const A* a, const B* b, int len) {
        R result;
        EXPECT_EQ(function(a, b, len, &result), ZEQ_OK);
        return result;
    }, [&](R result, int len) {
        Complex exact{}, actual = complex(result);
        long double size = 0;
        for (int i = 0; i < len; i++) {
            Complex x = complex(a[i % 300]), y = complex(b[i % 300]);
            exact.re += x.re * y.re - x.im * y.im;
            exact.im += x.re * y.im + x.im * y.re;
            size += (std::abs(x.re) + std::abs(x.im)) * (std::abs(y.re) + std::abs(y.im));
        }
        // Of 16 sums or 8 each takes its share of the products, and one rounding for each.
        long double error = epsilon * (len / 16 + 4) * size;
        ASSERT_NEAR(actual.re, exact.re, error) << "len " << len;
        ASSERT_NEAR(actual.im, exact.im, error) << "len " << len;
    }, a, b);
}

constexpr long double single = 0x1p-24, twice = 0x1p-53;

TEST(DotProd, OfFloatsIsAsNearAsItsPrecisionAllows) {
    expectProduct(zeqsDotProd_32f, single);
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
    x[0] = 0x1p24;
    Zeq32f result;
    zeqsDotProd_32f(x.data(), ones.data(), 3, &result);
    EXPECT_EQ(result, 0x1p24f + 2);
    zeqsDotProd_32f(x.data(), ones.data(), 16, &result);
    EXPECT_EQ(result, 0x1p24f + 14);
}
