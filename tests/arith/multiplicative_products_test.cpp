// Products and squares: integers against exact arithmetic, floating point against its own operations.
#include <math.h>
#include <xmmintrin.h>

#include "arith/multiplicative_reference.h"

// ---- Integers ----------------------------------------------------------------------------------

template <class T> struct Products {
    // Null marks a function that the type does not have or that is tested elsewhere. areExact
    // looks at the out-of-place pointer of a pair, so its in-place twin must be set along with it.
    ZeqStatus (ZEQCALL *vectors)(const T*, const T*, T*, int, int);
    ZeqStatus (ZEQCALL *vectorsInPlace)(const T*, T*, int, int);
    ZeqStatus (ZEQCALL *constant)(const T*, T, T*, int, int);
    ZeqStatus (ZEQCALL *constantInPlace)(T, T*, int, int);
    ZeqStatus (ZEQCALL *square)(const T*, T*, int, int);
    ZeqStatus (ZEQCALL *squareInPlace)(T*, int, int);

    // Pairs of values that matter, at every length and alignment for a few scale factors, and in one
    // long vector for all others.
    void areExact() const {
        auto [as, bs] = pairsThatMatter<T>();
        for (int scaleFactor : everyScaleFactor) {
            SCOPED_TRACE(testing::Message() << "scale factor " << scaleFactor);
            // The product reaches scaled unrounded, so there is a single rounding, after scaling.
            auto exact = [&](T x, T y) { return scaled<T>(number(x) * number(y), scaleFactor); };
            if (vectors) {
                expectRule<T>(scaleFactor, as, [&](const T* src, T* dst, int len) {
                    return src == dst ? vectorsInPlace(bs.data(), dst, len, scaleFactor)
                                      : vectors(src, bs.data(), dst, len, scaleFactor);
                }, [&](T x, int i) { return exact(x, bs[i]); });
            }
            if (square) {
                expectRule<T>(scaleFactor, as, [&](const T* src, T* dst, int len) {
                    return src == dst ? squareInPlace(dst, len, scaleFactor)
                                      : square(src, dst, len, scaleFactor);
                }, [&](T x, int) { return exact(x, x); });
            }
            if (constant) {
                for (T c : valuesThatMatter<T>())
                    expectRule<T>(scaleFactor, as, [&](const T* src, T* dst, int len) {
                        return src == dst ? constantInPlace(c, dst, len, scaleFactor)
                                          : constant(src, c, dst, len, scaleFactor);
                    }, [&](T x, int) { return exact(x, c); });
            }
        }
    }
};

// The order has to match the members of Products. vectorsInPlace and square have the same pointer
// type, so the compiler would accept them swapped.
#define PRODUCTS(code)                                                                                  \
    Products<Zeq##code>{zeqsMul_##code##_Sfs, zeqsMul_##code##_ISfs, zeqsMulC_##code##_Sfs,             \
                        zeqsMulC_##code##_ISfs, zeqsSqr_##code##_Sfs, zeqsSqr_##code##_ISfs}

TEST(Products, IntegersAreExact8u) { PRODUCTS(8u).areExact(); }
TEST(Products, IntegersAreExact16s) { PRODUCTS(16s).areExact(); }
TEST(Products, IntegersAreExact16u) { PRODUCTS(16u).areExact(); }
TEST(Products, IntegersAreExact16sc) { PRODUCTS(16sc).areExact(); }
TEST(Products, IntegersAreExact32s) {
    // The product of two 32s vectors is not exact, so it is left out here and has its own test
    // below. The product with a constant is exact.
    Products<Zeq32s>{nullptr, nullptr, zeqsMulC_32s_Sfs, zeqsMulC_32s_ISfs, nullptr, nullptr}.areExact();
}
TEST(Products, IntegersAreExact32sc) {
    Products<Zeq32sc>{zeqsMul_32sc_Sfs, zeqsMul_32sc_ISfs, zeqsMulC_32sc_Sfs, zeqsMulC_32sc_ISfs,
                      nullptr, nullptr}.areExact();
}

TEST(Products, OfOtherTypesAreExact) {
    auto [a, b] = pairsThatMatter<Zeq16s>();
    auto [u, s] = pairsThatMatter<Zeq16u>();
    for (int f : everyScaleFactor) {
        SCOPED_TRACE(testing::Message() << "scale factor " << f);
        expectRule<Zeq16s, Zeq32s>(f, a, [&](const Zeq16s* src, Zeq32s* dst, int len) {
            return zeqsMul_16s32s_Sfs(src, b.data(), dst, len, f);
        }, [&](Zeq16s x, int i) { return scaled<Zeq32s>(number(x) * number(b[i]), f); });
        // b was made for 16s but is read at each index of u, so it must be at least as long.
        expectRule<Zeq16u, Zeq16s>(f, u, [&](const Zeq16u* src, Zeq16s* dst, int len) {
            return zeqsMul_16u16s_Sfs(src, b.data(), dst, len, f);
        }, [&](Zeq16u x, int i) { return scaled<Zeq16s>(number(x) * number(b[i]), f); });
    }
    // Products reach 2^30, more than the 24 bits of a float hold. The rule multiplies exactly as
    // int and rounds once, on conversion.
    expectMap<Zeq16s, Zeq32f>(a, [&](const Zeq16s* src, Zeq32f* dst, int len) {
        return zeqsMul_16s32f(src, b.data(), dst, len);
    }, [&](Zeq16s x, int i) { return Zeq32f(x * b[i]); });
    auto [x, y] = pairsThatMatter<Zeq8u>();
    expectMap<Zeq8u, Zeq16u>(x, [&](const Zeq8u* src, Zeq16u* dst, int len) {
        return zeqsMul_8u16u(src, y.data(), dst, len);
    }, [&](Zeq8u x, int i) { return Zeq16u(x * y[i]); });
}

// Without a scale factor, products of 16s saturate.
TEST(Products, WithoutScaleFactor) {
    Zeq16s a[] = {-32768, 300, -300, 7}, b[] = {-32768, 300, 300, -6}, d[4];
    // The exact products are 2^30, 90000, -90000 and -42, of which the first three are limited to
    // 16 bits.
    Zeq16s expected[] = {32767, 32767, -32768, -42};
    EXPECT_EQ(zeqsMul_16s(a, b, d, 4), ZEQ_OK);
    EXPECT_EQ(memcmp(d, expected, sizeof d), 0);
    // The product replaces b; a keeps its values for the next call.
    EXPECT_EQ(zeqsMul_16s_I(a, b, 4), ZEQ_OK);
    EXPECT_EQ(memcmp(b, expected, sizeof b), 0);
    EXPECT_EQ(zeqsMulC_16s_I(-6, a, 4), ZEQ_OK);
    EXPECT_EQ(a[0], 32767);
    EXPECT_EQ(a[1], -1800);
}

// Double precision holds products of 53 bits. Longer ones are rounded to it first, in any caller's mode.
TEST(Products, Of32sGoThroughDoublePrecision) {
    auto [a, b] = pairsThatMatter<Zeq32s>();
    // The mode is set around the library call alone. The expected value is computed to nearest, so
    // the same results are required whatever the mode.
    for (unsigned mode : {_MM_ROUND_NEAREST, _MM_ROUND_TOWARD_ZERO, _MM_ROUND_UP})
        for (int f : everyScaleFactor) {
            SCOPED_TRACE(testing::Message() << "scale factor " << f);
            expectRule<Zeq32s>(f, a, [&](const Zeq32s* src, Zeq32s* dst, int len) {
                return inMode(mode, [&] {
                    return src == dst ? zeqsMul_32s_ISfs(b.data(), dst, len, f)
                                      : zeqsMul_32s_Sfs(src, b.data(), dst, len, f);
                });
            }, [&](Zeq32s x, int i) {
                return scaled<Zeq32s>(toNearest([&] { return Number(Zeq64f(x) * b[i]); }), f);
            });
        }
    // The exact product is 2^53 + 2^30 + 2^23 + 1, one bit too long for a double, which drops the
    // final 1. Divided by 2^24, what remains is 2^29 + 64.5 and goes to the even 64; with the 1 it
    // would lie above the half and give 65.
    Zeq32s x[] = {(1 << 23) + 1}, y[] = {(1 << 30) + 1}, d[1];
    zeqsMul_32s_Sfs(x, y, d, 1, 24);
    EXPECT_EQ(d[0], (1 << 29) + 64) << "65 is what the exact product rounds to";
    // The form with a constant does not pass through a double and gives the exact result.
    zeqsMulC_32s_Sfs(x, y[0], d, 1, 24);
    EXPECT_EQ(d[0], (1 << 29) + 65);
}

TEST(Products, Of64sHaveSixtyFourDigits) {
    // 1 * 3 at factor 1 is 1.5 and gives 2. Products of 2^63 are limited to INT64_MAX, also from
    // INT64_MIN * -1. 2^62 + 1 has more digits than a double holds. Factor INT_MIN cannot be
    // negated in an int; it leaves 0 alone and drives other products to the limits.
    struct { Zeq64s x, val; int scaleFactor; Zeq64s result; } cases[] = {
        {1, 3, 1, 2}, {5, 3, 1, 8}, {-1, 3, 1, -2}, {7, 0, -5, 0},
        {2, 1ll << 62, 0, INT64_MAX}, {-3, 1ll << 62, 0, INT64_MIN}, {INT64_MIN, -1, 0, INT64_MAX},
        {INT64_MAX, 1, 0, INT64_MAX}, {(1ll << 62) + 1, 1, 0, (1ll << 62) + 1},
        {0, 5, INT_MIN, 0}, {1, 5, INT_MIN, INT64_MAX}, {-1, 5, -64, INT64_MIN}, {9, 5, INT_MAX, 0}};
    for (auto [x, val, scaleFactor, result] : cases) {
        SCOPED_TRACE(testing::Message() << x << " * " << val << " at " << scaleFactor);
        Guarded<Zeq64s> v({x, x, x}, 1);
        EXPECT_EQ(zeqsMulC_64s_ISfs(val, v, 3, scaleFactor), ZEQ_OK);
        EXPECT_TRUE(sameBits({result, result, result}, v.values()));
        // The form with a double constant can match only where the constant survives the
        // conversion, which 2^53 + 1 would not. It must still keep the last bit of the element
        // 2^62 + 1.
        if (val == Zeq64s(Zeq64f(val))) {
            Zeq64s y = x;
            EXPECT_EQ(zeqsMulC_64f64s_ISfs(val, &y, 1, scaleFactor), ZEQ_OK);
            EXPECT_EQ(y, result);
        }
    }
    Zeq64s v[] = {3, -3, 0};
    EXPECT_EQ(zeqsMulC_64f64s_ISfs(INFINITY, v, 3, 0), ZEQ_OK);
    // 0 * INFINITY is a NaN, which comes out as the lowest integer.
    EXPECT_TRUE(v[0] == INT64_MAX && v[1] == INT64_MIN && v[2] == INT64_MIN);
    EXPECT_EQ(zeqsMulC_64s_ISfs(1, v, 0, 0), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsMulC_64s_ISfs(1, v, -1, 0), ZEQ_ERR_LENGTH) << "a negative length";
    EXPECT_EQ(zeqsMulC_64f64s_ISfs(1, nullptr, 0, 0), ZEQ_ERR_NULL);
}

TEST(Products, FloatsTo16s) {
    std::vector<Zeq32f> x = {1, 3, -1, 1e6, -1e6, 0, NAN, 2.5, INFINITY, -INFINITY, 13107};
    for (int f : {-200, -127, -3, 0, 1, 2, 126, 200})
        for (Zeq32f val : {2.5f, -1.f, 1e30f})
            for (unsigned mode : {_MM_ROUND_NEAREST, _MM_ROUND_DOWN}) {
                // A factor that is too large is infinite only to nearest.
                auto multiply = [=] { return val * ldexpf(1, -std::clamp(f, -127, 126)); };
                // The constant is scaled in the caller's mode. 1e30 * 2^127 is infinite to nearest
                // but the largest float when rounding down, so an element of 0 becomes a NaN in
                // the first case and 0 in the second.
                Zeq32f factor = withControlWord(0x1F80 | mode, multiply);
                expectMap<Zeq32f, Zeq16s>(x, [&](const Zeq32f* src, Zeq16s* dst, int len) {
                    return inMode(mode, [=] { return zeqsMulC_32f16s_Sfs(src, val, dst, len, f); });
                }, [&](Zeq32f x) {
                    // The product itself is rounded to nearest in both modes: 1 * 2.5 at factor 0
                    // gives 2. A NaN gives 32767 here.
                    Zeq32f product = toNearest([=] { return rintf(x * factor); });
                    return isnan(product) ? Zeq16s(32767) : saturated<Zeq16s>(product);
                });
            }
    // Factor 0 multiplies once: where denormals are flushed to zero, one may still be the constant.
    Zeq32f large = 3e38f;
    Zeq16s three;
    // 0x9F80 is the default control word with results flushed to zero. Scaling 1e-38 by 1 in a
    // separate step would flush it to 0, whereas 3e38 * 1e-38 in one step is 3.
    EXPECT_EQ(withControlWord(0x9F80, [&] { return zeqsMulC_32f16s_Sfs(&large, 1e-38f, &three, 1, 0); }), ZEQ_OK);
    EXPECT_EQ(three, 3);

    Zeq32f y[] = {40000, 3e9, NAN, 2.5, -3e9};
    // This function behaves as if converted through 32 bits: 40000 fits and is limited to 32767,
    // but 3e9 and the NaN do not fit and give the lowest value, even though 3e9 is positive.
    Zeq16s d[5], expected[] = {32767, -32768, -32768, 2, -32768};
    EXPECT_EQ(zeqsMulC_Low_32f16s(y, 1, d, 5), ZEQ_OK);
    EXPECT_EQ(memcmp(d, expected, sizeof d), 0);
}

// ---- Floating point ----------------------------------------------------------------------------

template <class T> T times(T x, T y) { return x * y; }
// Being constrained, this overload is preferred for complex types. Fusing a product with the
// following sum would skip a rounding and could change the last bit.
template <class T> requires requires(T x) { x.re; } T times(T x, T y) {
    return {x.re * y.re - x.im * y.im, x.im * y.re + x.re * y.im};
}

template <class T> struct FloatProducts {
    ZeqStatus (ZEQCALL *vectors)(const T*, const T*, T*, int);
    ZeqStatus (ZEQCALL *vectorsInPlace)(const T*, T*, int);
    ZeqStatus (ZEQCALL *constant)(const T*, T, T*, int);
    ZeqStatus (ZEQCALL *constantInPlace)(T, T*, int);
    ZeqStatus (ZEQCALL *square)(const T*, T*, int);
    ZeqStatus (ZEQCALL *squareInPlace)(T*, int);

    // Every operation rounds to the type's precision: bit for bit what a plain loop gives.
    void roundOncePerOperation() const {
        auto x = randomNumbers<T>(300), y = randomNumbers<T>(300, 2);
        expectMap<T, T>(x, [&](const T* src, T* dst, int len) {
            return src == dst ? vectorsInPlace(y.data(), dst, len) : vectors(src, y.data(), dst, len);
        }, [&](T a, int i) { return times(a, y[i]); });
        expectMap<T, T>(x, [&](const T* src, T* dst, int len) {
            return src == dst ? constantInPlace(y[0], dst, len) : constant(src, y[0], dst, len);
        }, [&](T a) { return times(a, y[0]); });
        expectMap<T, T>(x, [&](const T* src, T* dst, int len) {
            return src == dst ? squareInPlace(dst, len) : square(src, dst, len);
        }, [&](T a) { return times(a, a); });

        // v is not initialized, so the calls below must fail before they read it.
        T v[1];
        EXPECT_EQ(vectors(v, nullptr, v, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(vectors(v, v, v, 0), ZEQ_ERR_LENGTH);
        EXPECT_EQ(constant(nullptr, T{}, v, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(constant(v, T{}, v, -1), ZEQ_ERR_LENGTH);
        EXPECT_EQ(constantInPlace(T{}, nullptr, 1), ZEQ_ERR_NULL);
        EXPECT_EQ(squareInPlace(v, 0), ZEQ_ERR_LENGTH);
    }
};

#define FLOAT_PRODUCTS(code)                                                                            \
    FloatProducts<Zeq##code>{zeqsMul_##code, zeqsMul_##code##_I, zeqsMulC_##code, zeqsMulC_##code##_I, \
                             zeqsSqr_##code, zeqsSqr_##code##_I}

TEST(Products, FloatsRoundOncePerOperation) {
    FLOAT_PRODUCTS(32f).roundOncePerOperation();
    FLOAT_PRODUCTS(64f).roundOncePerOperation();
    FLOAT_PRODUCTS(32fc).roundOncePerOperation();
    FLOAT_PRODUCTS(64fc).roundOncePerOperation();
}

TEST(Products, RealTimesComplex) {
    auto x = randomNumbers<Zeq32fc>(300);
    auto r = randomNumbers<Zeq32f>(300, 2);
    expectMap<Zeq32fc, Zeq32fc>(x, [&](const Zeq32fc* src, Zeq32fc* dst, int len) {
        // The real factors come first in both forms. Treating r as the pair (r, 0) would not do: 0
        // times an infinite part would add a NaN.
        return src == dst ? zeqsMul_32f32fc_I(r.data(), dst, len) : zeqsMul_32f32fc(r.data(), src, dst, len);
    }, [&](Zeq32fc z, int i) { return Zeq32fc{r[i] * z.re, r[i] * z.im}; });
}

// The constant 1 copies every bit, and 0 clears, whatever the source holds.
TEST(Products, RealConstantsOneAndZero) {
    auto check = []<class T>(T, auto constant, auto inPlace) {
        auto x = randomBits<T>(300);
        x[1] = NAN, x[2] = INFINITY, x[3] = -0.0;
        for (T one : {T(1), T(0), T(-0.0)})
            expectMap<T, T>(x, [&](const T* src, T* dst, int len) {
                // Both zeros test as false, so 0.0 is expected even for NaN, INFINITY and negative
                // elements, where multiplying would give a NaN or -0.0.
                return src == dst ? inPlace(one, dst, len) : constant(src, one, dst, len);
            }, [&](const T& a) { return one ? a : T(0); });
    };
    check(Zeq32f{}, zeqsMulC_32f, zeqsMulC_32f_I);
    check(Zeq64f{}, zeqsMulC_64f, zeqsMulC_64f_I);
}
