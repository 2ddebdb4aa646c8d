// The integer forms of the elementary functions, against their rules in higher precision.
#include <math.h>

#include <functional>

#include "support.h"

namespace {

// Scale factors around every change of behaviour, and the extreme ones, which must not take long.
std::vector<int> scaleFactors() {
    std::vector<int> all = {INT32_MIN, -100000, -1075, -1022, -128, -127, 100, 127, 128, 1023, 1100, 100000, INT32_MAX};
    for (int s = -35; s <= 35; s++) all.push_back(s);
    return all;
}

// Every value of 16 bits and less; of 32 bits the small ones, powers of e and 2 with their neighbours, and
// random ones.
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
    x.push_back(std::numeric_limits<T>::min()), x.push_back(std::numeric_limits<T>::max());
    return x;
}

template <class D> D saturated(long double y) {
    return y >= std::numeric_limits<D>::max() ? std::numeric_limits<D>::max()
           : y <= std::numeric_limits<D>::min() ? std::numeric_limits<D>::min() : (D)y;
}

template <class S, class D>
void expectRule(ZeqStatus ZEQCALL (*call)(const S*, D*, int, int), ZeqStatus status,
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
