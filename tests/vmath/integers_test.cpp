// The integer forms of the elementary functions, against their rules in higher precision.
#include <math.h>

#include <functional>

#include "support.h"

namespace {

// Scale factors around every change of behaviour, and the extreme ones, which must not take long. That of
// e^32767 is 47262.
std::vector<int> scaleFactors() {
    std::vector<int> all = {INT32_MIN, -100000, -1075, -1022, -128, -127, 100,
                            127, 128, 1023, 1100, 47262, 100000, INT32_MAX};
    for (int s = -35; s <= 35; s++) all.push_back(s);
    return all;
}

// Every value of 16 bits and less; of 32 bits the small ones, random ones, powers of e and 2 with their
// neighbours, and those around which square roots are rounded the other way.
template <class T> std::vector<T> telling() {
    std::vector<T> x;
    if (sizeof(T) <= 2) {
        for (int i = std::numeric_limits<T>::min(); i <= std::numeric_limits<T>::max(); i++) x.push_back(i);
        return x;
    }
    x = randomBits<T>(5000);
    for (int i = -1000; i < 5000; i++) x.push_back(i);
    for (double base : {M_E, 2., sqrt(M_E)})
        for (double power = base; power < 0x1p31; power *= base)
            for (int i = -2; i < 3; i++) x.push_back(std::min(power + i, 0x1p31 - 1));
    for (int i = 1; i < 46340; i += 17) x.push_back(i * i + i), x.push_back(i * i + i + 1);
    x.push_back(std::numeric_limits<T>::min()), x.push_back(std::numeric_limits<T>::max());
    return x;
}

template <class D> D saturated(long double y) {
    return y >= std::numeric_limits<D>::max() ? std::numeric_limits<D>::max()
           : y <= std::numeric_limits<D>::min() ? std::numeric_limits<D>::min() : (D)y;
}

template <class S, class D>
void expectRule(ZeqStatus (ZEQCALL *call)(const S*, D*, int, int), ZeqStatus status,
                std::function<D(S, int)> rule) {
    std::vector<S> x = telling<S>();
    std::vector<D> y(x.size());
    for (int s : scaleFactors()) {
        SCOPED_TRACE(testing::Message() << "scale factor " << s);
        ASSERT_EQ(call(x.data(), y.data(), x.size(), s), status);
        for (size_t i = 0; i < x.size(); i++) ASSERT_EQ(y[i], rule(x[i], s)) << "of " << x[i];
    }
}

// y * 2^-s, rounded to an even integer where it is a half.
template <class D> D rounded(long double y, int s) {
    return saturated<D>(rintl(ldexpl(y, -std::clamp(s, -5000, 5000))));
}

template <class S, class D> D rootRule(S x, int s) { return rounded<D>(sqrtl(std::max<S>(x, 0)), s); }
template <class T> T expRule(T x, int s) {
    // e^x * 2^-s also where e^x itself is out of range
    return saturated<T>(floorl(exp2l(std::clamp(x / M_LN2l - s, -100.L, 100.L)) + 0.5L));
}

}  // namespace

TEST(IntegerSqrt, RoundsTheExactRoot) {
    expectRule<Zeq8u, Zeq8u>(zeqsSqrt_8u_Sfs, 0, rootRule<Zeq8u, Zeq8u>);
    expectRule<Zeq16u, Zeq16u>(zeqsSqrt_16u_Sfs, 0, rootRule<Zeq16u, Zeq16u>);
    expectRule<Zeq16s, Zeq16s>(zeqsSqrt_16s_Sfs, ZEQ_WARN_ROOT_OF_NEGATIVE, rootRule<Zeq16s, Zeq16s>);
    expectRule<Zeq32s, Zeq16s>(zeqsSqrt_32s16s_Sfs, ZEQ_WARN_ROOT_OF_NEGATIVE, rootRule<Zeq32s, Zeq16s>);
}

TEST(IntegerCubrt, RoundsTheSinglePrecisionRoot) {
    expectRule<Zeq32s, Zeq16s>(zeqsCubrt_32s16s_Sfs, 0, [](Zeq32s x, int s) {
        return rounded<Zeq16s>((float)cbrtl((float)x), s);
    });
}

TEST(IntegerExp, RoundsHalvesUp) {
    expectRule<Zeq16s, Zeq16s>(zeqsExp_16s_Sfs, 0, expRule<Zeq16s>);
    expectRule<Zeq32s, Zeq32s>(zeqsExp_32s_Sfs, 0, expRule<Zeq32s>);
}

TEST(IntegerLn, RoundsTheExactLogarithm) {
    expectRule<Zeq16s, Zeq16s>(zeqsLn_16s_Sfs, ZEQ_WARN_LOG_OF_NEGATIVE, [](Zeq16s x, int s) {
        return x > 0 ? rounded<Zeq16s>(logl(x), s) : (Zeq16s)INT16_MIN;
    });
}

// The 32-bit form works in single precision below factor 0, and shifts the rounded logarithm from there on.
TEST(IntegerLn, Of32Bits) {
    std::vector<Zeq32s> x = telling<Zeq32s>(), y(x.size());
    for (int s : scaleFactors()) {
        SCOPED_TRACE(testing::Message() << "scale factor " << s);
        ASSERT_EQ(zeqsLn_32s_Sfs(x.data(), y.data(), x.size(), s), ZEQ_WARN_LOG_OF_NEGATIVE);
        for (size_t i = 0; i < x.size(); i++) {
            if (x[i] <= 0) {
                ASSERT_EQ(y[i], INT32_MIN);
            } else if (s >= 0) {
                ASSERT_EQ(y[i], (int)rintl(logl(x[i])) >> std::min(s, 31)) << "of " << x[i];
            } else {
                double exact = std::min<double>(rounded<Zeq32s>(logl(x[i]), s), 2147483520);
                ASSERT_NEAR(y[i], exact, 1 + exact * 0x1p-25) << "of " << x[i];
            }
        }
    }
}

TEST(IntegerSqrt, OfComplexNumbers) {
    // Factor 0 rounds on the way; these are its results.
    const struct { Zeq16sc z; int scaleFactor; Zeq16sc root; } cases[] = {
        {{0, 2}, 0, {1, 1}}, {{-4, 0}, 0, {0, 2}}, {{0, -2}, 0, {1, -1}}, {{3, 4}, 0, {2, 1}}, {{0, 0}, 0, {0, 0}},
        {{-32768, -32768}, 0, {82, -199}}, {{32767, 0}, 0, {181, 0}}, {{5, 7}, 0, {3, 1}}, {{1, 0}, 1, {0, 0}},
        {{9, 0}, 1, {2, 0}}, {{32767, 0}, 8, {1, 0}}, {{32767, 0}, 9, {0, 0}}, {{0, -1}, -23, {32767, -32768}},
        {{1, -1}, -24, {32767, -32768}}, {{-1, 0}, -24, {0, 32767}}, {{5, 0}, INT32_MIN, {32767, 0}},
        {{0, 0}, -600, {0, 0}}, {{-5, 1}, INT32_MAX, {0, 0}},
    };
    for (const auto& c : cases) {
        Zeq16sc y[5], z[5] = {c.z, c.z, c.z, c.z, c.z};
        EXPECT_EQ(zeqsSqrt_16sc_Sfs(z, y, 5, c.scaleFactor), ZEQ_OK);
        for (Zeq16sc root : y)
            EXPECT_TRUE(root.re == c.root.re && root.im == c.root.im)
                << c.z.re << " + " << c.z.im << "i, factor " << c.scaleFactor << ": " << root.re << ", " << root.im;
    }
    // The others round the root itself.
    std::vector<Zeq16sc> z = randomBits<Zeq16sc>(10000), y(z.size());
    for (int s = -23; s <= 8; s++) {
        ASSERT_EQ(zeqsSqrt_16sc_Sfs(z.data(), y.data(), z.size(), s), ZEQ_OK);
        for (size_t i = 0; i < z.size(); i++) {
            long double re = z[i].re, im = z[i].im, size = sqrtl(re * re + im * im);
            long double larger = sqrtl((size + fabsl(re)) / 2), smaller = fabsl(im) / (2 * larger);
            if (re < 0) std::swap(larger, smaller);
            double most = s ? 0.501 : 1.1;
            ASSERT_NEAR(y[i].re, std::min(32767.L, ldexpl(larger, -s)), most) << re << " + " << im << "i, factor " << s;
            smaller = ldexpl(smaller, -s);
            ASSERT_NEAR(y[i].im, im < 0 ? -std::min(32768.L, smaller) : std::min(32767.L, smaller), most);
        }
    }
}

// Most forms round to nearest whatever the caller's mode; logarithms with negative factors down to -13 and
// complex roots follow it.
TEST(IntegerForms, InARoundingModeOfTheCaller) {
    const unsigned before = _mm_getcsr();
    _mm_setcsr(before | 0x2000);
    Zeq16s x[] = {4, 5, 3, 1, 2, 2}, y[6];
    Zeq16sc z = {3, 0}, root;
    zeqsLn_16s_Sfs(x, y, 1, -1);
    zeqsLn_16s_Sfs(x + 1, y + 1, 1, 0);
    zeqsSqrt_16s_Sfs(x + 2, y + 2, 1, 0);
    zeqsExp_16s_Sfs(x + 3, y + 3, 1, 0);
    zeqsLn_16s_Sfs(x + 4, y + 4, 1, -13);
    zeqsLn_16s_Sfs(x + 5, y + 5, 1, -14);
    zeqsSqrt_16sc_Sfs(&z, &root, 1, 0);
    _mm_setcsr(before);
    EXPECT_EQ(y[0], 2);
    EXPECT_EQ(y[1], 2);
    EXPECT_EQ(y[2], 2);
    EXPECT_EQ(y[3], 3);
    EXPECT_EQ(y[4], 5678);      // of 5678.26
    EXPECT_EQ(y[5], 11357);     // of 11356.52
    EXPECT_EQ(root.re, 1);
}
