// Quotients, Normalize and absolute values.
#include <float.h>
#include <math.h>
#include <xmmintrin.h>

#include "arith/multiplicative_reference.h"

namespace {

// ---- Integers ----------------------------------------------------------------------------------

// Over 0, a real number is as large as its sign allows, and a complex one 0.
template <class N, class D> Number exactQuotient(N n, D d) {
    return d != 0 ? (long double)n / d : n == 0 ? 0 : copysignl(0x1p1000L, n);
}

// Calls divide(divisors, dividends, dst, len) for a scale factor, first without and then with zeros
// among the divisors, and expects rule(n, d) of every element, and the warning where it is due.
template <class D, class N, class T, class Divide, class Rule>
void expectQuotients(int scaleFactor, std::vector<T> divisors, const std::vector<N>& dividends, Divide divide, Rule rule) {
    SCOPED_TRACE(testing::Message() << "scale factor " << scaleFactor);
    auto isZero = [](T x) { return number(x) == Number(); };
    std::vector<T> noZeros = divisors;
    for (T& x : noZeros)
        if (isZero(x)) memset(&x, 1, 1);
    for (const std::vector<T>& ds : {noZeros, divisors})
        expectRule<N, D>(scaleFactor, dividends, [&](const N* src, D* dst, int len) {
            bool warn = std::any_of(ds.begin(), ds.begin() + len, isZero);
            EXPECT_EQ(divide(ds.data(), src, dst, len), warn ? ZEQ_WARN_DIVISION_BY_ZERO : ZEQ_OK);
            return ZEQ_OK;
        }, [&](N n, int i) { return rule(n, ds[i]); });
}

// Rounded as the exact quotient.
template <class T> void dividesExactly(ZeqStatus ZEQCALL outOfPlace(const T*, const T*, T*, int, int),
                                       ZeqStatus ZEQCALL inPlace(const T*, T*, int, int)) {
    auto [ns, ds] = pairsThatMatter<T>();
    for (int f : tellingScaleFactors)
        expectQuotients<T>(f, ds, ns, [=](const T* d, const T* n, T* dst, int len) {
            return n == dst ? inPlace(d, dst, len, f) : outOfPlace(d, n, dst, len, f);
        }, [=](T n, T d) { return scaled<T>(exactQuotient(n, d), f); });
}

TEST(Quotients, OfShortIntegersAreRoundedExactly) {
    dividesExactly(zeqsDiv_8u_Sfs, zeqsDiv_8u_ISfs);
    dividesExactly(zeqsDiv_16s_Sfs, zeqsDiv_16s_ISfs);
    dividesExactly(zeqsDiv_16u_Sfs, zeqsDiv_16u_ISfs);

    auto [unused, ds] = pairsThatMatter<Zeq16s>();
    auto [ns, unusedToo] = pairsThatMatter<Zeq32s>();
    for (int f : tellingScaleFactors)
        expectQuotients<Zeq16s>(f, ds, ns, [=](const Zeq16s* d, const Zeq32s* n, Zeq16s* dst, int len) {
            return zeqsDiv_32s16s_Sfs(d, n, dst, len, f);
        }, [=](Zeq32s n, Zeq16s d) { return scaled<Zeq16s>(exactQuotient(n, d), f); });
}

// These are rounded to double precision first.
TEST(Quotients, OfLongAndComplexIntegers) {
    auto [ns, ds] = pairsThatMatter<Zeq32s>();
    auto [cn, cd] = pairsThatMatter<Zeq16sc>();
    for (int f : tellingScaleFactors) {
        Zeq64f factor = ldexp(1, -std::clamp(f, -500, 500));
        expectQuotients<Zeq32s>(f, ds, ns, [=](const Zeq32s* d, const Zeq32s* n, Zeq32s* dst, int len) {
            return n == dst ? zeqsDiv_32s_ISfs(d, dst, len, f) : zeqsDiv_32s_Sfs(d, n, dst, len, f);
        }, [=](Zeq32s n, Zeq32s d) { return d ? saturated<Zeq32s>(rint(n * factor / d)) : scaled<Zeq32s>(exactQuotient(n, d), 0); });
        expectQuotients<Zeq16sc>(f, cd, cn, [=](const Zeq16sc* d, const Zeq16sc* n, Zeq16sc* dst, int len) {
            return n == dst ? zeqsDiv_16sc_ISfs(d, dst, len, f) : zeqsDiv_16sc_Sfs(d, n, dst, len, f);
        }, [=](Zeq16sc n, Zeq16sc d) {
            Number product = number(n) * std::conj(number(d));
            Zeq64f reciprocal = d.re || d.im ? factor / Zeq64f(std::norm(number(d))) : 0;
            return scaled<Zeq16sc>({rint(Zeq64f(product.real()) * reciprocal), rint(Zeq64f(product.imag()) * reciprocal)}, 0);
        });
    }
}

template <class T> void dividesInEveryMode(ZeqStatus ZEQCALL outOfPlace(const T*, const T*, T*, int, ZeqRoundMode, int),
                                           ZeqStatus ZEQCALL inPlace(const T*, T*, int, ZeqRoundMode, int)) {
    auto [ns, ds] = pairsThatMatter<T>();
    long double (*rules[])(long double) = {truncl, rintl, roundl};
    for (ZeqRoundMode mode : {ZEQ_ROUND_ZERO, ZEQ_ROUND_NEAR, ZEQ_ROUND_AWAY})
        for (int f : tellingScaleFactors)
            expectQuotients<T>(f, ds, ns, [=](const T* d, const T* n, T* dst, int len) {
                _MM_SET_ROUNDING_MODE(_MM_ROUND_UP);  // the caller's mode doesn't matter, and stays
                ZeqStatus status = n == dst ? inPlace(d, dst, len, mode, f) : outOfPlace(d, n, dst, len, mode, f);
                EXPECT_EQ(_MM_GET_ROUNDING_MODE(), (unsigned)_MM_ROUND_UP);
                _MM_SET_ROUNDING_MODE(_MM_ROUND_NEAREST);
                return status;
            }, [&](T n, T d) { return scaled<T>(exactQuotient(n, d), f, rules[mode]); });

    T x[1] = {5};
    EXPECT_EQ(outOfPlace(nullptr, x, x, 0, 5, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(outOfPlace(x, x, x, 0, 5, 0), ZEQ_ERR_LENGTH);
    EXPECT_EQ(outOfPlace(x, x, x, 1, 3, 40), ZEQ_ERR_ROUND_MODE);
    EXPECT_EQ(inPlace(x, x, 1, -1, 0), ZEQ_ERR_ROUND_MODE);
    EXPECT_EQ(x[0], 5);
}

TEST(Quotients, RoundInEveryMode) {
    dividesInEveryMode(zeqsDiv_Round_8u_Sfs, zeqsDiv_Round_8u_ISfs);
    dividesInEveryMode(zeqsDiv_Round_16s_Sfs, zeqsDiv_Round_16s_ISfs);
    dividesInEveryMode(zeqsDiv_Round_16u_Sfs, zeqsDiv_Round_16u_ISfs);
}

TEST(Quotients, OfAConstantBy16u) {
    auto [ds, unused] = pairsThatMatter<Zeq16u>();
    for (Zeq16u val : {0, 1, 7, 32767, 32768, 65535})
        expectQuotients<Zeq16u>(0, ds, ds, [=](const Zeq16u* d, const Zeq16u*, Zeq16u* dst, int len) {
            std::vector<Zeq16u> inPlace(d, d + len);
            ZeqStatus status = zeqsDivCRev_16u_I(val, inPlace.data(), len);
            EXPECT_EQ(zeqsDivCRev_16u(d, val, dst, len), status);
            EXPECT_TRUE(sameBits(inPlace, {dst, dst + len}));
            return status;
        }, [=](Zeq16u, Zeq16u d) { return scaled<Zeq16u>(exactQuotient(val, d), 0); });
}

// ---- Integers by a constant ----------------------------------------------------------------------

template <class T, class Rule> void dividesByConstant(ZeqStatus ZEQCALL outOfPlace(const T*, T, T*, int, int),
                                                      ZeqStatus ZEQCALL inPlace(T, T*, int, int), Rule rule) {
    auto [x, others] = pairsThatMatter<T>();
    std::vector<T> constants = valuesThatMatter<T>();
    constants.insert(constants.end(), others.end() - 20, others.end());
    for (T val : constants) {
        if (number(val) == Number()) continue;
        for (int f : tellingScaleFactors) {
            SCOPED_TRACE(testing::Message() << "by " << testing::PrintToString(val) << ", scale factor " << f);
            expectRule<T>(f, x, [=](const T* src, T* dst, int len) {
                return src == dst ? inPlace(val, dst, len, f) : outOfPlace(src, val, dst, len, f);
            }, [=](T a, int) { return rule(a, val, f); });
        }
    }
    T zero{}, some[1] = {x.back()};
    EXPECT_EQ(outOfPlace(some, zero, nullptr, 0, 99), ZEQ_ERR_NULL);
    EXPECT_EQ(outOfPlace(some, zero, some, 0, 99), ZEQ_ERR_LENGTH);
    for (int f : {-99, 0, 99}) {
        EXPECT_EQ(outOfPlace(some, zero, some, 1, f), ZEQ_ERR_ZERO_DIVISOR);
        EXPECT_EQ(inPlace(zero, some, 1, f), ZEQ_ERR_ZERO_DIVISOR);
    }
    EXPECT_EQ(memcmp(some, &x.back(), sizeof(T)), 0);
}

// The element times the rounded reciprocal, all in single precision.
template <class T> T timesReciprocal(T x, T val, int f) {
    Zeq32f factor = ldexpf(1, -std::clamp(f, -64, 64)) / val;
    return saturated<T>(rintf(x * factor));
}

TEST(Quotients, ByAConstant) {
    dividesByConstant(zeqsDivC_16s_Sfs, zeqsDivC_16s_ISfs, timesReciprocal<Zeq16s>);
    dividesByConstant(zeqsDivC_16u_Sfs, zeqsDivC_16u_ISfs, timesReciprocal<Zeq16u>);
    dividesByConstant(zeqsDivC_16sc_Sfs, zeqsDivC_16sc_ISfs, [](Zeq16sc x, Zeq16sc val, int f) {
        Number product = number(x) * std::conj(number(val));
        Zeq64f reciprocal = ldexp(1, -std::clamp(f, -500, 500)) / Zeq64f(std::norm(number(val)));
        return scaled<Zeq16sc>({rint(Zeq64f(product.real()) * reciprocal), rint(Zeq64f(product.imag()) * reciprocal)}, 0);
    });
}

// Every quotient of 8u by a constant is rounded exactly.
TEST(Quotients, Of8uByEveryConstant) {
    std::vector<Zeq8u> all(256), expected(256), actual(256);
    for (int x = 0; x < 256; x++) all[x] = x;
    for (int val = 1; val < 256; val++)
        for (int f = -18; f <= 10; f++) {
            for (int x = 0; x < 256; x++) expected[x] = scaled<Zeq8u>(exactQuotient(x, val), f);
            ASSERT_EQ(zeqsDivC_8u_Sfs(all.data(), val, actual.data(), 256, f), ZEQ_OK);
            ASSERT_TRUE(sameBits(expected, actual)) << "by " << val << ", scale factor " << f;
        }
    EXPECT_EQ(zeqsDivC_8u_ISfs(0, actual.data(), 1, 0), ZEQ_ERR_ZERO_DIVISOR);
}

TEST(Quotients, Of64s) {
    struct { Zeq64s x, val; int scaleFactor; Zeq64s result; } cases[] = {
        {3, 2, 0, 2}, {-3, 2, 0, -2}, {INT64_MIN, -1, 0, INT64_MAX}, {INT64_MAX, 1, 0, INT64_MAX},
        {7, 3, -1, 5}, {0, 3, INT_MIN, 0}, {1, 3, INT_MIN, INT64_MAX}, {INT64_MIN, 1, INT_MAX, 0}};
    for (auto [x, val, scaleFactor, result] : cases) {
        Zeq64s v[] = {x, x};
        EXPECT_EQ(zeqsDivC_64s_ISfs(val, v, 2, scaleFactor), ZEQ_OK);
        EXPECT_TRUE(v[0] == result && v[1] == result) << x << " / " << val << " at " << scaleFactor << " gave " << v[0];
    }
    Zeq64s v[] = {0, 5, -5};
    EXPECT_EQ(zeqsDivC_64s_ISfs(0, v, 3, 40), ZEQ_WARN_DIVISION_BY_ZERO);
    EXPECT_TRUE(v[0] == 0 && v[1] == INT64_MAX && v[2] == INT64_MIN);
    EXPECT_EQ(zeqsDivC_64s_ISfs(0, v, 0, 0), ZEQ_ERR_LENGTH);
}

}  // namespace
