// What the transforms stand on: the points of the unit circle, and the way of cutting large transforms, here
// on small ones.
#include "transform/circle.h"
#include "transform/fft/large.h"

#include <math.h>

#include "support.h"

namespace zeq {
namespace {

// The bound is 1.125 times the spacing of doubles between 0.5 and 1. Single precision must equal
// the double result rounded to float, bit for bit in value, which rules out a separate and less
// exact calculation.
TEST(Circle, HoldsToTheLastPlace) {
    std::mt19937 random(1);
    for (int order = 0; order <= 30; order++)
        for (int i = 0; i < 2000; i++) {
            // The first eight k are the multiples of an eighth of the circle, where the octants
            // meet; below order 3, n / 8 is 0 and they all are k = 0.
            Zeq32u n = 1u << order, k = i < 8 ? n / 8 * i : random() % n;
            long double angle = 2 * M_PIl * k / n;
            Point<double> fine = circle<double>(k, order);
            Point<float> single = circle<float>(k, order);
            ASSERT_NEAR(fine.re, cosl(angle), 0x1.2p-53) << k << " of " << n;
            ASSERT_NEAR(fine.im, -sinl(angle), 0x1.2p-53) << k << " of " << n;
            ASSERT_EQ(single.re, (float)fine.re);
            ASSERT_EQ(single.im, (float)fine.im);
        }
    // The quarters are exact.
    EXPECT_EQ(circle<double>(1, 2).re, 0);
    EXPECT_EQ(circle<double>(1, 2).im, -1);
    EXPECT_EQ(circle<double>(2, 2).re, -1);
    EXPECT_EQ(circle<double>(2, 2).im, 0);
}

// The memory is one megabyte whatever the order, so larger cuts in the test below have to be
// weighed against it.
template <class T> struct Tables : FFTHeader<T> {
    std::vector<char> memory = std::vector<char>(1 << 20);
    char* place() { return (char*)up64((uintptr_t)memory.data()); }
};

// Runs the same input through the uncut transform and the cut one, each with tables of its own,
// and compares forward, inverse and split results.
template <class T> void expectCut(Cut cut) {
    SCOPED_TRACE(testing::Message() << cut.rows << ", " << cut.middle);
    int order = cut.rows + cut.length(), n = 1 << order;
    Tables<T> whole{}, parts{};
    FFTBuildTables<T>(whole, order, whole.place());
    FFTBuildCut<T>(parts, cut, parts.place());
    // Set by hand after building; Result::scaled needs it, and both must agree.
    whole.scale = parts.scale = 0.5;

    std::vector<T> work(4 * n + 4096), x(2 * n), expected(2 * n), result(2 * n);
    for (int i = 0; i < 2 * n; i++) x[i] = T(i * 7919 % 1009) / 1009;
    T* area = (T*)up64((uintptr_t)work.data());
    auto near = [&](const std::vector<T>& a, const std::vector<T>& b) {
        double largest = n * (sizeof(T) == 4 ? 1e-6 : 2e-15);
        for (int i = 0; i < 2 * n; i++) ASSERT_NEAR(a[i], b[i], largest) << "part " << i;
    };

    FFTComplex<forward>(whole, order, x.data(), expected.data(), area, Result::scaled);
    FFTLarge<forward>(parts, cut, x.data(), result.data(), area, Result::scaled);
    near(expected, result);
    // Each inverse works in place on its own forward result, so errors of both directions are in
    // the comparison.
    FFTComplex<inverse>(whole, order, expected.data(), expected.data(), area, Result::plain);
    FFTLarge<inverse>(parts, cut, result.data(), result.data(), area, Result::plain);
    near(expected, result);

    // Split data, in place: the numbers of the first half as real parts, the others as imaginary ones.
    std::vector<T> split = x;
    T *re = split.data(), *im = re + n, *out = expected.data();
    FFTSplit<forward>(whole, order, x.data(), x.data() + n, out, out + n, area, Result::plain);
    // Overwrites split, while the reference reads x, which is still unchanged.
    FFTLarge<T>(parts, cut, re, im, re, im, area, Result::plain);
    near(expected, split);
}

TEST(LargeFFT, IsThatOfItsRowsAndColumns) {
    for (int rows = 4; rows <= 6; rows++)
        for (int middle = 0; middle <= 3; middle++)
            expectCut<float>({rows, middle}), expectCut<double>({rows, middle});
}

}  // namespace
}  // namespace zeq
