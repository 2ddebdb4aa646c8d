// Magnitudes, phases and the conversions between the two forms of complex numbers.
#include <fenv.h>
#include <float.h>
#include <limits.h>
#include <math.h>

#include "complex/complex.h"
#include "scaled.h"
#include "vmath/control.h"

namespace {

// Numbers in all directions, among them the axes and the diagonals.
template <class C> std::vector<C> directions() {
    std::vector<C> z = {{1, 0}, {-2, 0}, {0, 3}, {0, -4}, {5, 5}, {-6, 6}, {-7, -7}, {8, -8}, {0, 0}};
    for (int i = 0; i < 141; i++) {
        double size = 100 + i * 200, angle = i * 0.3;
        z.push_back({decltype(C::re)(size * cos(angle)), decltype(C::re)(size * sin(angle))});
    }
    return z;
}

// A function whose elements are right each for itself is right wherever they stand.
template <class C, class D> void expectSameEverywhere(auto ofComplex, auto ofParts) {
    expectForms<C, D>(directions<C>(), ofComplex, ofParts, [=](C z) { D y; ofComplex(&z, &y, 1); return y; });
}

}  // namespace

// ---- Magnitude ---------------------------------------------------------------------------------

TEST(Magnitude, Floats) {
    auto size = [](auto z) { return std::sqrt(z.re * z.re + z.im * z.im); };
    std::vector<Zeq32fc> z = directions<Zeq32fc>();
    z.insert(z.end(), {{1e20f, 0}, {-INFINITY, 1}, {-0.f, -0.f}, {1e-30f, 1e-30f}, {1e-45f, 3}});
    expectForms<Zeq32fc, Zeq32f>(z, zeqsMagnitude_32fc, zeqsMagnitude_32f, size);
    expectForms<Zeq64fc, Zeq64f>(directions<Zeq64fc>(), zeqsMagnitude_64fc, zeqsMagnitude_64f, size);
    expectForms<Zeq16sc, Zeq32f>(tellingParts(), zeqsMagnitude_16sc32f, zeqsMagnitude_16s32f, [](Zeq16sc z) {
        return sqrtf((float)((double)z.re * z.re + (double)z.im * z.im));
    });
    Zeq32fc invalid = {NAN, 1};
    float y;
    EXPECT_EQ(zeqsMagnitude_32fc(&invalid, &y, 1), ZEQ_OK);
    EXPECT_TRUE(isnan(y));
    EXPECT_EQ(zeqsMagnitude_64fc(nullptr, nullptr, 0), ZEQ_ERR_LENGTH) << "the only one to look there first";
    EXPECT_EQ(zeqsMagnitude_32fc(nullptr, nullptr, 0), ZEQ_ERR_NULL);
}

TEST(Magnitude, IntegersAreExact) {
    for (int factor : {INT_MIN, -100, -16, -15, -14, -13, -7, -1, 0, 1, 2, 5, 14, 15, 16, 17, 33, INT_MAX}) {
        SCOPED_TRACE(factor);
        expectForms<Zeq16sc, Zeq16s>(tellingParts(), [=](const Zeq16sc* src, Zeq16s* dst, int len) {
            return zeqsMagnitude_16sc_Sfs(src, dst, len, factor);
        }, [=](const Zeq16s* re, const Zeq16s* im, Zeq16s* dst, int len) {
            return zeqsMagnitude_16s_Sfs(re, im, dst, len, factor);
        }, [=](Zeq16sc z) {
            // Compares squares, which long doubles hold.
            long double square = (Zeq64s)z.re * z.re + (Zeq64s)z.im * z.im;
            square = ldexpl(square, -2 * std::clamp(factor, -100, 100));
            long double root = std::min(floorl(sqrtl(square)), 32767.L), half = (root + 0.5L) * (root + 0.5L);
            bool up = root < 32767 && (square > half || (square == half && (int)root % 2));
            return Zeq16s(root + up);
        });
    }
    std::vector<Zeq32s> parts = tellingIntegers<Zeq32s>();
    std::vector<Zeq32sc> z = {{INT_MIN, INT_MIN}, {INT_MAX, 0}, {3, 4}, {0, 1}, {0, 0}};
    for (int i = 0; i < 300; i++) z.push_back({parts[i], parts[999 - i]});
    for (int factor : {INT_MIN, -31, -30, -3, 0, 1, 2, 31, 32, 33, INT_MAX}) {
        SCOPED_TRACE(factor);
        expectMap<Zeq32sc, Zeq32s>(z, [=](const Zeq32sc* src, Zeq32s* dst, int len) {
            return zeqsMagnitude_32sc_Sfs(src, dst, len, factor);
        }, [=](Zeq32sc z) {
            return (Zeq32s)toNearest([=] {
                double size = sqrt((double)z.re * z.re + (double)z.im * z.im);
                return rint(std::min(ldexp(size, -std::clamp(factor, -100, 100)), 2147483647.));
            });
        });
    }
}

// ---- Phase -------------------------------------------------------------------------------------

TEST(Phase, Floats) {
    expectSameEverywhere<Zeq32fc, Zeq32f>(zeqsPhase_32fc, zeqsPhase_32f);
    expectSameEverywhere<Zeq64fc, Zeq64f>(zeqsPhase_64fc, zeqsPhase_64f);
    expectSameEverywhere<Zeq16sc, Zeq32f>(zeqsPhase_16sc32f, zeqsPhase_16s32f);

    // Parts of any size, signs of zero included; in double precision (0, -0) has the phase +0.
    auto check = []<class C>(auto phase, std::vector<decltype(C::re)> parts, C) {
        using T = decltype(C::re);
        double most = 0;
        auto compare = [&](C z) {
            T y;
            ASSERT_EQ(phase(&z, &y, 1), ZEQ_OK);
            long double exact = atan2l(z.im, z.re);
            if (isnan(exact)) {
                EXPECT_TRUE(isnan(y)) << z.re << ", " << z.im;
                return;
            }
            bool unsignedZero = sizeof(T) == 8 && z.re == 0 && !signbit(z.re) && z.im == 0;
            EXPECT_EQ(signbit(y), !unsignedZero && signbit(exact)) << z.re << ", " << z.im;
            if (exact == 0) return;
            int exponent = std::max(ilogbl(exact), std::numeric_limits<T>::min_exponent - 1);
            long double unit = ldexpl(1, exponent + 1 - std::numeric_limits<T>::digits);
            most = std::max<double>(most, fabsl(y - exact) / unit);
        };
        for (T re : parts)
            for (T im : parts) compare({re, im});
        std::mt19937 random(1);
        for (int i = 0; i < 300000; i++) {
            double angle = random() % 1000003 * 1e-5, ratio = exp(random() % 1000 * 0.01 - 5);
            compare({T(cos(angle)), T(sin(angle) * ratio)});
        }
        EXPECT_LE(most, 1.7);
    };
    check(zeqsPhase_32fc, {0, -0.f, 1, -1, 1e38f, -2e38f, FLT_MAX, FLT_MIN, 1e-40f, -1e-45f,
                           INFINITY, -INFINITY, NAN}, Zeq32fc{});
    check(zeqsPhase_64fc, {0, -0., 1, -1, 1e308, -DBL_MAX, 1e150, 1e-150, DBL_MIN, 1e-310, -5e-324,
                           INFINITY, -INFINITY, NAN}, Zeq64fc{});
}

// On the real axis the phase is 0 or pi with the sign of the imaginary part. In double precision, +0 has none.
TEST(Phase, OfRealNumbers) {
    forEveryControlWord([] {
        auto check = []<class C>(auto phase, C) {
            using T = decltype(C::re);
            for (T re : {T(0), T(-0.), T(3), T(-3)})
                for (T im : {T(0), T(-0.)}) {
                    C z[5] = {{re, im}, {re, im}, {re, im}, {re, im}, {re, im}};
                    T y[5];
                    EXPECT_EQ(phase(z, y, 5), ZEQ_OK);
                    bool negative = signbit(im) && !(sizeof(T) == 8 && re == 0 && !signbit(re));
                    for (T angle : y) {
                        EXPECT_EQ(signbit(angle), negative) << re << ", " << im;
                        EXPECT_NEAR(fabs(angle), signbit(re) ? M_PI : 0, 4 * std::numeric_limits<T>::epsilon());
                    }
                }
        };
        check(zeqsPhase_32fc, Zeq32fc{}), check(zeqsPhase_64fc, Zeq64fc{});
    });
}

// Denormals are directions like all others where only results are flushed to zero.
TEST(Phase, OfDenormals) {
    Zeq32fc z = {1e-40f, 1e-40f};
    Zeq64fc w = {1e-310, -1e-310};
    float x;
    double y;
    withControlWord(0x9F80, [&] { return zeqsPhase_32fc(&z, &x, 1), zeqsPhase_64fc(&w, &y, 1); });
    EXPECT_NEAR(x, M_PI_4, 1e-6);
    EXPECT_NEAR(y, -M_PI_4, 1e-14);
}

TEST(Phase, Integers) {
    auto phases = [](const std::vector<Zeq16sc>& z, int factor) {
        std::vector<Zeq16s> y(z.size()), separate(z.size()), re, im;
        for (Zeq16sc each : z) re.push_back(each.re), im.push_back(each.im);
        EXPECT_EQ(zeqsPhase_16sc_Sfs(z.data(), y.data(), z.size(), factor), ZEQ_OK);
        EXPECT_EQ(zeqsPhase_16s_Sfs(re.data(), im.data(), separate.data(), z.size(), factor), ZEQ_OK);
        EXPECT_EQ(y, separate);
        return y;
    };
    const struct { int factor; std::vector<Zeq16sc> z; std::vector<Zeq16s> phases; } cases[] = {
        // Without a scale the phases are rough, but for the last ones that fill no step of four.
        {0, {{100, 50}, {1, 15}, {-5, 0}, {0, -7}, {100, 50}, {1, 15}, {0, 0}}, {1, 1, 3, -2, 0, 2, 0}},
        {0, {{0, 0}, {5, 0}, {-1, -1}, {3, -3}, {0, 7}}, {0, 0, -2, -1, 2}},
        {1, {{0, 1}, {-1, 0}, {0, 0}, {-1, -1}, {1, 1}}, {1, 2, 0, -1, 0}},
        {-1, {{0, 1}, {-1, 0}, {0, 0}, {-1, -1}, {1, 1}}, {3, 6, 0, -5, 2}},
        {2, {{-1, 0}, {0, 1}, {-1, -1}, {9, 5}, {-1, 0}}, {0, 0, 0, 0, 0}},
        {INT_MAX, {{-1, 0}, {0, 1}, {-1, -1}, {9, 5}, {-1, 0}}, {0, 0, 0, 0, 0}},
        // Below -13 large phases are saturated, and below -28 halves are rounded away from zero.
        {-28, {{1, 1}, {-1, -1}, {-1, 0}, {32767, 1}, {0, 0}}, {32767, -32768, 32767, 8192, 0}},
        {-29, {{32767, 1}, {32767, -1}, {32767, 2}, {1, 0}, {0, 0}}, {16385, -16385, 32767, 0, 0}},
        {-128, {{32767, 1}, {32767, -1}, {-3, 0}, {1, 0}, {0, 0}}, {32767, -32768, 32767, 0, 0}},
        {INT_MIN, {{32767, 1}, {32767, -1}, {-3, 0}, {1, 0}, {0, 0}}, {32767, -32768, 32767, 0, 0}}};
    for (auto& c : cases) EXPECT_EQ(phases(c.z, c.factor), c.phases) << "by " << c.factor;
    // Without a scale a right angle is 2, in a full step and behind it, however the caller rounds.
    for (int mode : {FE_TOWARDZERO, FE_UPWARD, FE_DOWNWARD}) {
        fesetround(mode);
        std::vector<Zeq16s> y = phases({{0, 7}, {0, -7}, {0, 1}, {0, 0}, {0, 7}, {0, -7}}, 0);
        fesetround(FE_TONEAREST);
        EXPECT_EQ(y, (std::vector<Zeq16s>{2, -2, 2, 0, 2, -2}));
    }

    for (int factor : {-1, -5, -10, -13, -20}) {
        std::vector<Zeq16sc> z = directions<Zeq16sc>();
        std::vector<Zeq16s> y = phases(z, factor);
        for (size_t i = 0; i < z.size(); i++) {
            double exact = std::clamp(ldexp(atan2(z[i].im, z[i].re), -factor), -32768., 32767.);
            EXPECT_NEAR(y[i], exact, 0.502) << z[i].re << ", " << z[i].im << " by " << factor;
        }
    }
}

// ---- Both --------------------------------------------------------------------------------------

TEST(Polar, FromCartesian) {
    auto check = []<class C, class T>(auto ofComplex, auto ofParts, auto magnitude, auto phase, C, T) {
        std::vector<C> z = directions<C>();
        int n = z.size();
        std::vector<T> re, im, sizes(n), angles(n), expectedSizes(n), expectedAngles(n);
        for (C each : z) re.push_back(each.re), im.push_back(each.im);
        magnitude(z.data(), expectedSizes.data(), n), phase(z.data(), expectedAngles.data(), n);
        EXPECT_EQ(ofComplex(z.data(), sizes.data(), angles.data(), n), ZEQ_OK);
        EXPECT_TRUE(sameBits(expectedSizes, sizes) && sameBits(expectedAngles, angles));
        EXPECT_EQ(ofParts(re.data(), im.data(), sizes.data(), angles.data(), n), ZEQ_OK);
        EXPECT_TRUE(sameBits(expectedSizes, sizes) && sameBits(expectedAngles, angles));
        // One of the two may be had without the other.
        sizes[0] = angles[0] = 77;
        EXPECT_EQ(ofParts(re.data(), im.data(), sizes.data(), nullptr, n), ZEQ_ERR_NULL);
        EXPECT_EQ(ofParts(re.data(), im.data(), nullptr, angles.data(), n), ZEQ_ERR_NULL);
        EXPECT_TRUE(sameBits(expectedSizes, sizes) && sameBits(expectedAngles, angles));
    };
    check(zeqsCartToPolar_32fc, zeqsCartToPolar_32f, zeqsMagnitude_32fc, zeqsPhase_32fc, Zeq32fc{}, 0.f);
    check(zeqsCartToPolar_64fc, zeqsCartToPolar_64f, zeqsMagnitude_64fc, zeqsPhase_64fc, Zeq64fc{}, 0.);

    Zeq16sc z = {-30, 40};
    Zeq16s size, angle = 77;
    EXPECT_EQ(zeqsCartToPolar_16sc_Sfs(&z, nullptr, &angle, 1, 0, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(angle, 77);
    EXPECT_EQ(zeqsCartToPolar_16sc_Sfs(&z, &size, &angle, 1, 1, -10), ZEQ_OK);
    EXPECT_EQ(size, 25);
    EXPECT_EQ(angle, 2267);
}

TEST(Polar, ToCartesian) {
    auto check = []<class C, class T>(auto toComplex, auto toParts, C, T) {
        for (int n : {1, 2, 3, 5, 127, 128, 129, 255, 256, 257, 1000}) {
            std::vector<T> sizes, angles, re(n), im(n);
            for (int i = 0; i < n; i++) sizes.push_back(T(1 + i % 10)), angles.push_back(T(i) * T(0.37) - 5);
            std::vector<C> z(n);
            ASSERT_EQ(toComplex(sizes.data(), angles.data(), z.data(), n), ZEQ_OK);
            ASSERT_EQ(toParts(sizes.data(), angles.data(), re.data(), im.data(), n), ZEQ_OK);
            for (int i = 0; i < n; i++) {
                ASSERT_TRUE(z[i].re == re[i] && z[i].im == im[i]) << i;
                ASSERT_NEAR(re[i], sizes[i] * cos((double)angles[i]), 10 * std::numeric_limits<T>::epsilon());
                ASSERT_NEAR(im[i], sizes[i] * sin((double)angles[i]), 10 * std::numeric_limits<T>::epsilon());
            }
            toParts(sizes.data(), angles.data(), sizes.data(), angles.data(), n);
            EXPECT_TRUE(sizes == re && angles == im) << "in place";
        }
        T size = 1, angle = INFINITY, re, im;
        EXPECT_EQ(toParts(&size, &angle, &re, &im, 1), ZEQ_OK);
        EXPECT_TRUE(isnan(re) && isnan(im));
    };
    check(zeqsPolarToCart_32fc, zeqsPolarToCart_32f, Zeq32fc{}, 0.f);
    check(zeqsPolarToCart_64fc, zeqsPolarToCart_64f, Zeq64fc{}, 0.);

    auto fromPolar = [](double size, double angle) -> Zeq16sc {
        return {(Zeq16s)rint(size * cos(angle)), (Zeq16s)rint(size * sin(angle))};
    };
    // Angles that no single holds have no direction.
    const struct { Zeq16s size, angle; int sizeFactor, angleFactor; Zeq16sc z; } cases[] = {
        {100, 1, 0, 0, {54, 84}}, {32767, 0, 0, 0, {32767, 0}}, {100, 16384, 0, 14, {54, 84}},
        {3, 0, 1, 0, {2, 0}}, {5, 0, 1, 0, {2, 0}}, {7, 0, 1, 0, {4, 0}},
        {1000, 1, -8, 0, {32767, 32767}}, {-1000, 1, -8, 0, {-32768, -32768}}, {-1000, 0, -31, 0, {-32768, 0}},
        {1000, 0, INT_MIN, INT_MIN, {32767, 0}}, {1000, 1, 0, -120, fromPolar(1000, 0x1p120)},
        {1000, 1, -127, 126, {32767, 32767}}, {1000, 2, 0, -127, {0, 0}}, {32767, 32767, INT_MAX, 31, {0, 0}},
        {1000, 32767, 0, 40, {1000, 0}}};
    for (auto& c : cases)
        for (int n : {1, 6, 300}) {
            std::vector<Zeq16s> sizes(n, c.size), angles(n, c.angle);
            std::vector<Zeq16sc> z(n);
            auto toCart = [&](auto... factors) {
                return zeqsPolarToCart_16sc_Sfs(sizes.data(), angles.data(), z.data(), n, factors...);
            };
            EXPECT_EQ(toCart(c.sizeFactor, c.angleFactor), ZEQ_OK);
            EXPECT_TRUE(sameBits(std::vector<Zeq16sc>(n, c.z), z)) << c.size << " at " << c.angle;
        }
}

// Two destinations, each of them apart or equal to one source or another.
template <class S, class D, class Call> static void expectInAnyPlace(int sources, Call call) {
    for (int len : {1, 2, 3, 7, 8, 9, 300, 1001, 3000}) {
        std::mt19937 random(len);
        std::vector<S> first(len), second(len);
        for (auto* v : {&first, &second})
            for (auto& x : *v) {
                auto set = [&](auto& part) { part = random() % 2001 - 1000.; };
                if constexpr (requires { x.re; }) set(x.re), set(x.im);
                else set(x);
            }
        std::vector<D> one(len), two(len);
        call(first.data(), second.data(), one.data(), two.data(), len);
        for (int place = 0; place < 9; place++) {
            const int at1 = place / 3, at2 = place % 3;         // 2 is apart
            if ((at1 == at2 && at1 < 2) || (sources == 1 && (at1 == 1 || at2 == 1))) continue;
            std::vector<S> src[] = {first, second};
            std::vector<D> apart[] = {std::vector<D>(len), std::vector<D>(len)};
            auto placed = [&](int at, int which) { return at < 2 ? (D*)src[at].data() : apart[which].data(); };
            D *dst1 = placed(at1, 0), *dst2 = placed(at2, 1);
            call(src[0].data(), src[1].data(), dst1, dst2, len);
            EXPECT_TRUE(sameBits(one, {dst1, dst1 + len})) << "len " << len << ", at " << at1 << at2;
            EXPECT_TRUE(sameBits(two, {dst2, dst2 + len})) << "len " << len << ", at " << at1 << at2;
        }
    }
}

TEST(Polar, DestinationsMayBeEqualToAnySource) {
    auto ofTwo = []<class T>(ZeqStatus (ZEQCALL *function)(const T*, const T*, T*, T*, int)) {
        expectInAnyPlace<T, T>(2, function);
    };
    auto ofComplex = []<class C, class T>(ZeqStatus (ZEQCALL *function)(const C*, T*, T*, int)) {
        expectInAnyPlace<C, T>(1, [=](C* src, C*, T* a, T* b, int len) { function(src, a, b, len); });
    };
    ofTwo(zeqsCartToPolar_32f), ofTwo(zeqsCartToPolar_64f), ofTwo(zeqsPolarToCart_32f), ofTwo(zeqsPolarToCart_64f);
    ofComplex(zeqsCartToPolar_32fc), ofComplex(zeqsCartToPolar_64fc);
    ofComplex(zeqsCplxToReal_16sc), ofComplex(zeqsCplxToReal_32fc), ofComplex(zeqsCplxToReal_64fc);
    expectInAnyPlace<Zeq16sc, Zeq16s>(1, [](Zeq16sc* src, Zeq16sc*, Zeq16s* a, Zeq16s* b, int len) {
        zeqsCartToPolar_16sc_Sfs(src, a, b, len, 0, -10);
    });
}

// The sine of 0 has the sign of the angle.
TEST(Polar, OfAnglesWithoutASize) {
    forEveryControlWord([] {
        auto check = []<class T, class C>(ZeqStatus (ZEQCALL *toCart)(const T*, const T*, C*, int), T) {
            T sizes[] = {1, 1, 1, 1, 1}, angles[] = {0, T(-0.), 0, T(-0.), 0};
            C z[5];
            EXPECT_EQ(toCart(sizes, angles, z, 5), ZEQ_OK);
            for (int i = 0; i < 5; i++) EXPECT_TRUE(sameBits<C>({{1, angles[i]}}, {z[i]})) << i;
        };
        check(zeqsPolarToCart_32fc, 0.f), check(zeqsPolarToCart_64fc, 0.);
    });
}

TEST(Polar, LeavesTheControlWordsAlone) {
    static const Zeq32fc z[] = {{0, 0}, {INFINITY, 1}, {1e38f, 2e38f}, {1e-40f, 1}, {NAN, 0}};
    static const Zeq64fc w[] = {{0, 0}, {INFINITY, 1}, {1e308, 1e-300}, {1e-310, 1}, {NAN, 0}};
    static const Zeq16sc n[] = {{0, 0}, {-32768, -32768}, {3, 4}, {0, 1}, {-1, 0}};
    static float x[10];
    static double y[10];
    static Zeq32s m[10];
    expectControlWordsKept({
        {"Arctan_32f", [] { zeqsArctan_32f((float*)z, x, 10); }},
        {"Arctan_64f", [] { zeqsArctan_64f((double*)w, y, 10); }},
        {"Phase_32fc", [] { zeqsPhase_32fc(z, x, 5); }}, {"Phase_64fc", [] { zeqsPhase_64fc(w, y, 5); }},
        {"Phase_16sc32f", [] { zeqsPhase_16sc32f(n, x, 5); }},
        {"Phase_16sc", [] { for (int factor : {0, -5, -40}) zeqsPhase_16sc_Sfs(n, (Zeq16s*)m, 5, factor); }},
        {"Magnitude_64fc", [] { zeqsMagnitude_64fc(w, y, 5); }},
        {"Magnitude_16sc", [] { zeqsMagnitude_16sc_Sfs(n, (Zeq16s*)m, 5, 1); }},
        {"Magnitude_32sc", [] { zeqsMagnitude_32sc_Sfs((Zeq32sc*)n, m, 2, 1); }},
        {"PolarToCart_16sc", [] { zeqsPolarToCart_16sc_Sfs((Zeq16s*)n, (Zeq16s*)n, (Zeq16sc*)m, 10, -9, 3); }},
    });
}
