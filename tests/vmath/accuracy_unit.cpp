// The largest errors that vmath.h states, against the C library in extended precision.
#include "vmath/vmath.h"

#include <math.h>

#include "support.h"

namespace {

// The error of y in units of the last place that the exact result has in type T.
template <class T> double unitsOff(T y, long double exact) {
    if ((long double)y == exact || (isnan(y) && isnan(exact))) return 0;
    int exponent = std::max(ilogbl(exact), std::numeric_limits<T>::min_exponent - 1);
    return fabsl(y - exact) / ldexpl(1, exponent + 1 - std::numeric_limits<T>::digits);
}

// `count` values from `from` to `to`, which have the same sign: evenly spread over the bit patterns, so
// that every power of two gets as many, and the neighbours of both ends.
template <class T> std::vector<T> spread(T from, T to, int count = 2000000) {
    using Bits = std::conditional_t<sizeof(T) == 4, Zeq32u, Zeq64u>;
    Bits a, b;
    memcpy(&a, &from, sizeof a);
    memcpy(&b, &to, sizeof b);
    if (a > b) std::swap(a, b);
    Bits step = std::max<Bits>((b - a) / count, 1);
    std::vector<T> values;
    auto add = [&](Bits x) { values.emplace_back(), memcpy(&values.back(), &x, sizeof x); };
    std::mt19937_64 random(1);
    for (Bits x = a; x < b && b - x > step; x += step) add(x + random() % step);
    for (Bits i = 0; i < 100 && i < b - a; i++) add(a + i), add(b - i);
    return values;
}

template <class T> struct Accuracy {
    const char* name;
    zeq::VmathStatus (*kernel)(const T*, T*, int);
    long double (*exact)(long double);
    double largest;
    std::vector<std::pair<T, T>> ranges;
};

template <class T> void expectAccuracy(const std::vector<Accuracy<T>>& functions) {
    for (const auto& f : functions) {
        double most = 0;
        T worst = 0;
        for (auto [from, to] : f.ranges) {
            std::vector<T> x = spread(from, to), y(x.size());
            f.kernel(x.data(), y.data(), x.size());
            for (size_t i = 0; i < x.size(); i++)
                if (double off = unitsOff(y[i], f.exact(x[i])); !(off <= most)) most = off, worst = x[i];
        }
        printf("%-20s %.3f at %.17g\n", f.name, most, (double)worst);
        EXPECT_LE(most, f.largest) << f.name << " of " << testing::PrintToString(worst);
    }
}

}  // namespace

// x^b for a few exponents, by way of long doubles.
TEST(VmathAccuracy, Power) {
    double most = 0;
    for (double b : {0.5, -1 / 3., 3., 7.25, -100.1, 1e-3, 1e6}) {
        double end = pow(10, std::min(300., 300 / fabs(b)));
        for (double from : {1 / end, 1.}) {
            std::vector<double> x = spread(from, from * end, 200000), y(x.size());
            ASSERT_EQ(zeq::VmathPowScalarHA_64f(x.data(), b, y.data(), x.size()), 0);
            for (size_t i = 0; i < x.size(); i++) most = std::max(most, unitsOff(y[i], powl(x[i], b)));
        }
        printf("%g %g\n", b, most);
    }
    EXPECT_LE(most, 0.52);
}

#define KERNEL(name) #name, zeq::Vmath##name

TEST(VmathAccuracy, Single) {
    expectAccuracy<float>({
        {KERNEL(ExpLA_32f), expl, 1, {{-0.f, -103.27f}, {0.f, 88.72283f}}},
        {KERNEL(ExpHA_32f), expl, 0.501, {{-0.f, -103.27f}, {0.f, 88.72283f}}},
        {KERNEL(LnLA_32f), logl, 1, {{0x1p-149f, 0x1.fffffep127f}, {0.5f, 2.f}}},
        {KERNEL(LnHA_32f), logl, 0.501, {{0x1p-149f, 0x1.fffffep127f}, {0.5f, 2.f}}},
        {KERNEL(CbrtLA_32f), cbrtl, 0.51, {{0x1p-149f, 0x1.fffffep127f}, {-1.f, -8.f}}},
    });
}

TEST(VmathAccuracy, Double) {
    expectAccuracy<double>({
        {KERNEL(ExpHA_64f), expl, 0.51, {{-0., -745.13}, {0., 709.782712893384}}},
        {KERNEL(SinhHA_64f), sinhl, 0.54, {{0., 0x1.633ce8fb9f87dp+9}, {-0.1, -2.}}},
        {KERNEL(CoshHA_64f), coshl, 0.51, {{-0., -0x1.633ce8fb9f87dp+9}, {0.1, 2.}}},
        {KERNEL(LnHA_64f), logl, 0.58, {{0x1p-1074, 0x1.fffffffffffffp1023}, {0.5, 2.}}},
    });
}
