// Quotients: integers against exact arithmetic, floating point by its errors, and all that is divided by 0.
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
void expectQuotients(int scaleFactor, const std::vector<T>& divisors, const std::vector<N>& dividends,
                     Divide divide, Rule rule) {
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
template <class T> void dividesExactly(ZeqStatus (ZEQCALL *outOfPlace)(const T*, const T*, T*, int, int),
                                       ZeqStatus (ZEQCALL *inPlace)(const T*, T*, int, int)) {
    auto [ns, ds] = pairsThatMatter<T>();
    for (int f : everyScaleFactor)
        expectQuotients<T>(f, ds, ns, [=](const T* d, const T* n, T* dst, int len) {
            return n == dst ? inPlace(d, dst, len, f) : outOfPlace(d, n, dst, len, f);
        }, [=](T n, T d) { return scaled<T>(exactQuotient(n, d), f, roundedAsTold); });
}

TEST(Quotients, OfShortIntegersAreRoundedExactly) {
    dividesExactly(zeqsDiv_8u_Sfs, zeqsDiv_8u_ISfs);
    dividesExactly(zeqsDiv_16s_Sfs, zeqsDiv_16s_ISfs);
    dividesExactly(zeqsDiv_16u_Sfs, zeqsDiv_16u_ISfs);

    auto [unused, ds] = pairsThatMatter<Zeq16s>();
    auto [ns, unusedToo] = pairsThatMatter<Zeq32s>();
    for (int f : everyScaleFactor)
        expectQuotients<Zeq16s>(f, ds, ns, [=](const Zeq16s* d, const Zeq32s* n, Zeq16s* dst, int len) {
            return zeqsDiv_32s16s_Sfs(d, n, dst, len, f);
        }, [=](Zeq32s n, Zeq16s d) { return scaled<Zeq16s>(exactQuotient(n, d), f, roundedAsTold); });
}

// The product with the conjugate times the rounded reciprocal of the squared magnitude, in doubles.
Zeq16sc timesReciprocal(Zeq16sc n, Zeq16sc d, Zeq64f factor) {
    Number product = number(n) * std::conj(number(d));
    Zeq64f reciprocal = factor / Zeq64f(std::norm(number(d)));
    return scaled<Zeq16sc>({Zeq64f(product.real()) * reciprocal, Zeq64f(product.imag()) * reciprocal}, 0,
                           roundedAsTold);
}

// These are rounded to double precision first.
TEST(Quotients, OfLongAndComplexIntegers) {
    auto [ns, ds] = pairsThatMatter<Zeq32s>();
    auto [cn, cd] = pairsThatMatter<Zeq16sc>();
    for (int f : everyScaleFactor) {
        Zeq64f factor = ldexp(1, -std::clamp(f, -500, 500));
        expectQuotients<Zeq32s>(f, ds, ns, [=](const Zeq32s* d, const Zeq32s* n, Zeq32s* dst, int len) {
            return n == dst ? zeqsDiv_32s_ISfs(d, dst, len, f) : zeqsDiv_32s_Sfs(d, n, dst, len, f);
        }, [=](Zeq32s n, Zeq32s d) {
            return d ? saturated<Zeq32s>(rint(n * factor / d)) : scaled<Zeq32s>(exactQuotient(n, d), 0);
        });
        expectQuotients<Zeq16sc>(f, cd, cn, [=](const Zeq16sc* d, const Zeq16sc* n, Zeq16sc* dst, int len) {
            return n == dst ? zeqsDiv_16sc_ISfs(d, dst, len, f) : zeqsDiv_16sc_Sfs(d, n, dst, len, f);
        }, [=](Zeq16sc n, Zeq16sc d) {
            return d.re || d.im ? timesReciprocal(n, d, factor) : Zeq16sc{0, 0};
        });
    }
}

// Rounded up, the least quotient gives 1 at the last factor of a function's range, and 0 beyond it.
TEST(Quotients, BeyondTheLastFactorAre0) {
    auto check = []<class T, class N, class D>(int last,
                                               ZeqStatus (ZEQCALL *divide)(const T*, const N*, D*, int, int)) {
        T one{};
        N dividend{};
        reinterpret_cast<Part<T>&>(one) = 1, reinterpret_cast<Part<N>&>(dividend) = 1;
        for (int beyond : {0, 1}) {
            D q{};
            EXPECT_EQ(inMode(_MM_ROUND_UP, [&] { return divide(&one, &dividend, &q, 1, last + beyond); }), ZEQ_OK);
            EXPECT_EQ(number(q), Number(1 - beyond)) << "last factor " << last;
        }
    };
    check(8, zeqsDiv_8u_Sfs), check(15, zeqsDiv_16s_Sfs), check(16, zeqsDiv_16u_Sfs), check(32, zeqsDiv_32s_Sfs);
    check(32, zeqsDiv_16sc_Sfs), check(31, zeqsDiv_32s16s_Sfs);
    auto byConstant = []<class T>(int last, T one, ZeqStatus (ZEQCALL *divide)(const T*, T, T*, int, int)) {
        for (int beyond : {0, 1}) {
            T q{};
            inMode(_MM_ROUND_UP, [&] { return divide(&one, one, &q, 1, last + beyond); });
            EXPECT_EQ(number(q), Number(1 - beyond)) << "last factor " << last;
        }
    };
    byConstant(8, Zeq8u(7), zeqsDivC_8u_Sfs), byConstant(15, Zeq16s(7), zeqsDivC_16s_Sfs);
    byConstant(16, Zeq16u(7), zeqsDivC_16u_Sfs), byConstant(15, Zeq16sc{7, 0}, zeqsDivC_16sc_Sfs);
}

template <class T>
void dividesInEveryMode(ZeqStatus (ZEQCALL *outOfPlace)(const T*, const T*, T*, int, ZeqRoundMode, int),
                        ZeqStatus (ZEQCALL *inPlace)(const T*, T*, int, ZeqRoundMode, int)) {
    auto [ns, ds] = pairsThatMatter<T>();
    long double (*rules[])(long double) = {truncl, rintl, roundl};
    for (ZeqRoundMode mode : {ZEQ_ROUND_ZERO, ZEQ_ROUND_NEAR, ZEQ_ROUND_AWAY})
        for (int f : everyScaleFactor)
            expectQuotients<T>(f, ds, ns, [=](const T* d, const T* n, T* dst, int len) {
                return inMode(_MM_ROUND_UP, [=] {  // the caller's mode doesn't matter
                    return n == dst ? inPlace(d, dst, len, mode, f) : outOfPlace(d, n, dst, len, mode, f);
                });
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

// What is raised stays raised, but where the function had to change the caller's rounding mode.
TEST(Quotients, ExceptionFlags) {
    auto flags = [](ZeqRoundMode mode, unsigned caller) {
        return withControlWord(0x1F80 | caller, [=] {
            Zeq16s three = 3, one = 1, q;
            zeqsDiv_Round_16s_Sfs(&three, &one, &q, 1, mode, 0);
            return _mm_getcsr() & 0x3F;
        });
    };
    const unsigned inexact = 0x20;
    EXPECT_EQ(flags(ZEQ_ROUND_NEAR, _MM_ROUND_NEAREST), inexact);
    EXPECT_EQ(flags(ZEQ_ROUND_NEAR, _MM_ROUND_UP), 0u);
    EXPECT_EQ(flags(ZEQ_ROUND_ZERO, _MM_ROUND_TOWARD_ZERO), inexact);
    EXPECT_EQ(flags(ZEQ_ROUND_ZERO, _MM_ROUND_NEAREST), 0u);
    EXPECT_EQ(flags(ZEQ_ROUND_AWAY, _MM_ROUND_NEAREST), inexact);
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
        }, [=](Zeq16u, Zeq16u d) { return scaled<Zeq16u>(exactQuotient(val, d), 0, roundedAsTold); });
}

// ---- Integers by a constant ----------------------------------------------------------------------

template <class T, class Rule> void dividesByConstant(ZeqStatus (ZEQCALL *outOfPlace)(const T*, T, T*, int, int),
                                                      ZeqStatus (ZEQCALL *inPlace)(T, T*, int, int), Rule rule) {
    auto [x, others] = pairsThatMatter<T>();
    std::vector<T> constants = valuesThatMatter<T>();
    constants.insert(constants.end(), others.end() - 20, others.end());
    for (T val : constants) {
        if (number(val) == Number()) continue;
        for (int f : everyScaleFactor) {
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

// The element times the rounded reciprocal, all in single precision. Over 1, 16u are scaled exactly.
template <class T> T timesReciprocal(T x, T val, int f) {
    if (std::is_same_v<T, Zeq16u> && val == 1) return scaled<T>(number(x), f);
    Zeq32f factor = ldexpf(1, -std::clamp(f, -64, 64)) / val;
    return saturated<T>(rintf(x * factor));
}

TEST(Quotients, ByAConstant) {
    dividesByConstant(zeqsDivC_16s_Sfs, zeqsDivC_16s_ISfs, timesReciprocal<Zeq16s>);
    dividesByConstant(zeqsDivC_16u_Sfs, zeqsDivC_16u_ISfs, timesReciprocal<Zeq16u>);
    dividesByConstant(zeqsDivC_16sc_Sfs, zeqsDivC_16sc_ISfs, [](Zeq16sc x, Zeq16sc val, int f) {
        return timesReciprocal(x, val, ldexp(1, -std::clamp(f, -500, 500)));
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

// ---- Floating point ----------------------------------------------------------------------------

// The distance from the true quotient as a multiple of the type's precision. For complex numbers it is
// measured against the greater part: the smaller one may have lost digits in a difference.
template <class T> long double error(T result, T n, T d) {
    Number product = number(n) * std::conj(number(d)), size = std::norm(number(d));
    Number quotient = isComplex<T> ? product / size.real() : number(n).real() / number(d).real();
    Number difference = number(result) - quotient;
    long double most = std::max(fabsl(quotient.real()), fabsl(quotient.imag()));
    long double unit = sizeof(Part<T>) == 4 ? FLT_EPSILON : DBL_EPSILON;
    return std::max(fabsl(difference.real()), fabsl(difference.imag())) / (most * unit);
}

// Numbers of every size over others, as long as their quotient is finite and normal.
template <class T> void dividesFloats(ZeqStatus (ZEQCALL *outOfPlace)(const T*, const T*, T*, int),
                                      ZeqStatus (ZEQCALL *inPlace)(const T*, T*, int), long double tolerance) {
    for (int spread : {4, 60, largestSpread<T>})
        for (int len : tellingLengths)
            for (Placement at : tellingPlacements) {
                auto ns = randomNumbers<T>(len, len, spread), ds = randomNumbers<T>(len, len + 1, spread);
                Guarded<T> n(ns, at.src), d(ds, at.src), q(len, at.dst);
                auto areClose = [&](const std::vector<T>& quotients) {
                    for (int i = 0; i < len; i++)
                        ASSERT_LE(error(quotients[i], ns[i], ds[i]), tolerance)
                            << i << " of " << len << ": " << number(ns[i]) << " / " << number(ds[i]) << " gave "
                            << number(quotients[i]);
                };
                ASSERT_EQ(outOfPlace(d, n, q, len), ZEQ_OK);
                areClose(q.values());
                ASSERT_EQ(inPlace(d, n, len), ZEQ_OK);
                areClose(n.values());
                ASSERT_TRUE(q.intact() && n.intact() && !testing::Test::HasFailure());
            }
    T x[1] = {};
    EXPECT_EQ(outOfPlace(x, nullptr, x, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(outOfPlace(x, x, x, 0), ZEQ_ERR_LENGTH);
    EXPECT_EQ(inPlace(x, x, 0), ZEQ_ERR_LENGTH);
}

TEST(Quotients, OfFloatsAreClose) {
    dividesFloats(zeqsDiv_32f, zeqsDiv_32f_I, 0.5);
    dividesFloats(zeqsDiv_64f, zeqsDiv_64f_I, 5);
    dividesFloats(zeqsDiv_32fc, zeqsDiv_32fc_I, 4);
    dividesFloats(zeqsDiv_64fc, zeqsDiv_64fc_I, 4);
}

// Where other numbers stand beside them doesn't matter, nor does the place in the vector.
template <class T, class Divide>
void expectSpecial(Divide divide, T n, T d, std::type_identity_t<T> expected, ZeqStatus status = ZEQ_OK) {
    T three{}, two{};
    reinterpret_cast<Part<T>&>(three) = 3, reinterpret_cast<Part<T>&>(two) = 2;
    for (int len : {1, 2, 3, 9, 17, 24})
        for (int at = 0; at < len; at++) {
            std::vector<T> ns(len, three), ds(len, two), q(len);
            ns[at] = n, ds[at] = d;
            EXPECT_EQ(divide(ds.data(), ns.data(), q.data(), len), status);
            Number x = number(q[at]), y = number(expected);
            auto same = [](long double a, long double b) { return isnan(b) ? isnan(a) : a == b; };
            ASSERT_TRUE(same(x.real(), y.real()) && same(x.imag(), y.imag()))
                << testing::PrintToString(n) << " / " << testing::PrintToString(d) << " gave " << x;
            q[at] = q[at ? 0 : len - 1];
            for (int i = 0; i < len && len > 1; i++) ASSERT_EQ(number(q[i]), Number(1.5L));
        }
}

TEST(Quotients, OfSpecialRealNumbers) {
    auto check = []<class T>(T, auto divide) {
        T infinity = INFINITY, most = std::numeric_limits<T>::max(), least = std::numeric_limits<T>::min();
        T denormal = std::numeric_limits<T>::denorm_min(), allOnes;
        memset(&allOnes, 0xFF, sizeof allOnes);
        // Over 0, the sign of the dividend decides alone.
        ZeqStatus warning = ZEQ_WARN_DIVISION_BY_ZERO;
        for (T zero : {T(0), T(-0.0)}) {
            expectSpecial<T>(divide, 3, zero, infinity, warning);
            expectSpecial<T>(divide, -3, zero, -infinity, warning);
            expectSpecial<T>(divide, 0, zero, NAN, warning);
            expectSpecial<T>(divide, NAN, zero, NAN, warning);
            expectSpecial<T>(divide, infinity, zero, infinity, warning);
        }
        expectSpecial<T>(divide, 5, infinity, 0);
        expectSpecial<T>(divide, infinity, -2, -infinity);
        expectSpecial<T>(divide, infinity, infinity, NAN);
        expectSpecial<T>(divide, 5, NAN, NAN);
        expectSpecial<T>(divide, allOnes, 7, NAN);
        expectSpecial<T>(divide, most, most, 1);
        expectSpecial<T>(divide, most, 1, most);
        expectSpecial<T>(divide, denormal, denormal, 1);
        expectSpecial<T>(divide, least, most, 0);
        expectSpecial<T>(divide, most, least, infinity);
    };
    check(Zeq32f{}, zeqsDiv_32f);
    check(Zeq64f{}, zeqsDiv_64f);
    check(Zeq32f{}, [](const Zeq32f* d, const Zeq32f* n, Zeq32f* q, int len) {
        ZeqStatus status = ZEQ_OK;
        for (int i = 0; i < len; i++) status |= zeqsDivCRev_32f(d + i, n[i], q + i, 1);
        return status;
    });
}

TEST(Quotients, OfSpecialComplexNumbers) {
    auto check = []<class T>(T, auto divide) {
        using F = decltype(T::re);
        F large = std::numeric_limits<F>::max() / 4, small = 1 / large, infinity = INFINITY;
        expectSpecial<T>(divide, {3, 4}, {0, 0}, {NAN, NAN}, ZEQ_WARN_DIVISION_BY_ZERO);
        expectSpecial<T>(divide, {0, 0}, {0, 0}, {NAN, NAN}, ZEQ_WARN_DIVISION_BY_ZERO);
        expectSpecial<T>(divide, {0, 0}, {3, 4}, {0, 0});
        // Squares of these leave the range of the type; the quotients do not.
        expectSpecial<T>(divide, {large, 0}, {large, 0}, {1, 0});
        expectSpecial<T>(divide, {0, large}, {large, 0}, {0, 1});
        expectSpecial<T>(divide, {large, 0}, {0, 2}, {0, -large / 2});
        expectSpecial<T>(divide, {small, small}, {2, 0}, {small / 2, small / 2});
        expectSpecial<T>(divide, {5, -5}, {infinity, 1}, {0, 0});
    };
    check(Zeq32fc{}, zeqsDiv_32fc);
    check(Zeq64fc{}, zeqsDiv_64fc);
    // A divisor whose squared magnitude is not 0, though it is no ordinary number.
    expectSpecial<Zeq32fc>(zeqsDiv_32fc, {0x1p-70f, 0}, {0x1p-72f, 0}, {4, 0});
    expectSpecial<Zeq64fc>(zeqsDiv_64fc, {0x1p-530, 0}, {0x1p-532, 0}, {4, 0});
}

TEST(Quotients, OfComplexNumbersDependOnNoNeighbour) {
    auto check = []<class T>(auto divide, std::vector<T> neighbours) {
        auto ns = randomNumbers<T>(100, 1, 4), ds = randomNumbers<T>(100, 2, 4);
        for (int i = 0; i < 100; i++)
            for (T neighbour : neighbours) {
                T d[4] = {neighbour, neighbour, neighbour, neighbour}, q[4], alone;
                ASSERT_EQ(divide(&ds[i], &ns[i], &alone, 1), ZEQ_OK);
                d[i % 4] = ds[i];
                std::vector<T> n(4, ns[i]);
                divide(d, n.data(), q, 4);
                ASSERT_TRUE(sameBits<T>({alone}, {q[i % 4]})) << i;
            }
    };
    check(zeqsDiv_32fc, std::vector<Zeq32fc>{{0, 0}, {1e-30f, 0}, {1e30f, 1e30f}, {2, 0}});
    check(zeqsDiv_64fc, std::vector<Zeq64fc>{{0, 0}, {1e-300, 0}, {1e300, 1e300}, {2, 0}});
}

// Squares that leave the range of the type need no other unit, whose precision the caller may have reduced.
TEST(Quotients, DependOnNoX87Precision) {
    Zeq64fc n[] = {{3, -1e300}, {1e-300, 7}}, d[] = {{1e300, 3e300}, {-3e-155, 1e-155}}, q[2], c[2];
    unsigned short before, single;
    __asm__ volatile("fnstcw %0" : "=m"(before));
    single = before & ~0x300;
    __asm__ volatile("fldcw %0" : : "m"(single));
    zeqsDiv_64fc(d, n, q, 2);
    zeqsDivC_64fc(n, d[1], c, 2);
    __asm__ volatile("fldcw %0" : : "m"(before));
    for (int i = 0; i < 2; i++) EXPECT_LE(error(q[i], n[i], d[i]), 4) << i;
    EXPECT_LE(error(c[1], n[1], d[1]), 8);
}

// Blocks of eight doubles share one division, which shows in the last place.
TEST(Quotients, OfDoublesInBlocks) {
    alignas(16) Zeq64f thirds[18], ones[18], q[18];
    for (int i = 0; i < 18; i++) thirds[i] = 3, ones[i] = i == 8 ? 6 : 1;
    EXPECT_EQ(zeqsDiv_64f(thirds + 1, ones + 1, q + 1, 17), ZEQ_OK);
    Zeq64f third = 1 / 3.;
    EXPECT_EQ(q[1], third);
    for (int i = 2; i < 18; i++) EXPECT_EQ(q[i], i == 8 ? 2 : nextafter(third, 0)) << i;

    // The product of four divisors may leave the range of the type, or the range in which it is precise.
    for (int power = -1020; power <= 1020; power++) {
        for (int i = 0; i < 8; i++) thirds[i] = ldexp(3, power), ones[i] = ldexp(1, power);
        EXPECT_EQ(zeqsDiv_64f(thirds, ones, q, 8), ZEQ_OK);
        for (int i = 0; i < 8; i++) ASSERT_NEAR(q[i], third, 4 * DBL_EPSILON) << "2^" << power;
    }
}

// ---- Floating point by a constant ----------------------------------------------------------------

TEST(Quotients, OfRealNumbersByAConstant) {
    auto check = []<class T>(T, auto outOfPlace, auto inPlace) {
        auto x = randomNumbers<T>(300);
        for (unsigned rounding : {0x0000, 0x2000, 0x4000, 0x6000}) {
            T denormal = std::numeric_limits<T>::denorm_min(), least[] = {5 * denormal, -0.f};
            auto divide = [&] { return inPlace(denormal, least, 2); };
            EXPECT_EQ(withControlWord(0x1F80 | rounding, divide), ZEQ_OK) << "its reciprocal has no room";
            EXPECT_TRUE(least[0] == 5 && signbit(least[1])) << "rounding " << rounding;
        }
        for (T val : {T(3), T(1), T(-0x1.8p-20)})
            expectMap<T, T>(x, [=](const T* src, T* dst, int len) {
                return src == dst ? inPlace(val, dst, len) : outOfPlace(src, val, dst, len);
            }, [=](T a) { return a * T(1 / val); });
        T v[] = {NAN, 5};
        for (T zero : {T(0), T(-0.0)}) {
            EXPECT_EQ(outOfPlace(v, zero, v, 2), ZEQ_ERR_ZERO_DIVISOR);
            EXPECT_EQ(inPlace(zero, v, 2), ZEQ_ERR_ZERO_DIVISOR);
            EXPECT_EQ(inPlace(zero, v, 0), ZEQ_ERR_LENGTH);
        }
        EXPECT_EQ(inPlace(T(INFINITY), v, 2), ZEQ_OK);
        EXPECT_TRUE(v[0] == 0 && v[1] == 0);
    };
    check(Zeq32f{}, zeqsDivC_32f, zeqsDivC_32f_I);
    check(Zeq64f{}, zeqsDivC_64f, zeqsDivC_64f_I);
}

TEST(Quotients, OfComplexNumbersByAConstant) {
    auto check = []<class T>(T, auto outOfPlace, auto inPlace) {
        using F = decltype(T::re);
        F large = ldexp(1, std::numeric_limits<F>::max_exponent / 2 + 10);  // its square is infinite
        auto x = randomNumbers<T>(40, 1, 20);
        for (T val : {T{3, 4}, T{0, 1}, T{-7, 0.01}, T{0, large}, T{large, large}, T{0, 512 / large}}) {
            std::vector<T> q(40), same = x;
            EXPECT_EQ(outOfPlace(x.data(), val, q.data(), 40), ZEQ_OK);
            EXPECT_EQ(inPlace(val, same.data(), 40), ZEQ_OK);
            EXPECT_TRUE(sameBits(q, same));
            for (int i = 0; i < 40; i++) EXPECT_LE(error(q[i], x[i], val), 8) << testing::PrintToString(val);
        }
        T v[] = {{1, 2}};
        EXPECT_EQ(inPlace(T{std::numeric_limits<F>::min(), 0}, v, 1), ZEQ_ERR_ZERO_DIVISOR) << "its square is 0";
        EXPECT_EQ(inPlace(T{INFINITY, 0}, v, 1), ZEQ_OK);
        EXPECT_TRUE(v[0].re == 0 && v[0].im == 0);
    };
    check(Zeq32fc{}, zeqsDivC_32fc, zeqsDivC_32fc_I);
    check(Zeq64fc{}, zeqsDivC_64fc, zeqsDivC_64fc_I);
}

}  // namespace
