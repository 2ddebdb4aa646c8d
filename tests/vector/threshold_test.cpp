// Thresholds on real and complex elements.
#include <math.h>
#include <xmmintrin.h>

#include <functional>
#include <limits>

#include "support.h"

// Tests functions that replace elements lying beyond a level, for real, integer and complex types,
// together with those that invert what they have raised. The real tests pair values with levels
// from one list of edge cases and compare by bits with a rule for one element, which also fixes
// what happens to NaN and to signed zeros. Complex results are compared with magnitudes taken in
// long double, and exact special cases follow. Some tests change the control word of the
// floating-point unit, and must put it back before ordinary code goes on.
constexpr float inf = INFINITY;

// Values around the levels that the tests use, and everything that compares in its own way.
template <class T> std::vector<T> edges() {
    using L = std::numeric_limits<T>;
    // The values surround the levels 2 and 100 and include both ends of the range. Every pair of
    // them gets tried as value and level, so the list grows the tests quadratically.
    std::vector<T> v = {0, 1, 2, 3, 99, 100, 101, L::max(), L::lowest()};
    if (L::is_signed) for (int x : {-1, -2, -3, -99, -100, -101}) v.push_back(x);
    if constexpr (L::has_infinity)
        for (T x : {T(-0.0), L::infinity(), -L::infinity(), L::quiet_NaN(), -L::quiet_NaN(), L::denorm_min(), T(1e-20),
                    T(2.5)})
            v.push_back(x);
    return v;
}

// Runs a threshold function in both forms against the rule for one element.
template <class T, class F, class I, class Rule, class... Args>
void follows(F outOfPlace, I inPlace, Rule rule, Args... args) {
    expectMap<T, T>(edges<T>(), [=](const T* src, T* dst, int len) {
        // The extra arguments follow the length in both forms, which lets one helper serve
        // functions with one level, with a level and a value, or with two of each.
        return src == dst ? inPlace(dst, len, args...) : outOfPlace(src, dst, len, args...);
    }, rule);
    // These calls are refused whatever the levels are, a null pointer before a bad length.
    T x[1] = {5};
    EXPECT_EQ(outOfPlace(nullptr, x, 0, args...), ZEQ_ERR_NULL);
    EXPECT_EQ(outOfPlace(x, nullptr, 1, args...), ZEQ_ERR_NULL);
    EXPECT_EQ(outOfPlace(x, x, 0, args...), ZEQ_ERR_LENGTH);
    EXPECT_EQ(inPlace(nullptr, 0, args...), ZEQ_ERR_NULL);
    EXPECT_EQ(inPlace(x, -1, args...), ZEQ_ERR_LENGTH);
}

// Expands to two arguments, the form with a separate target and then the one in place. The helpers
// below count on that order when they pick functions by index.
#define BOTH(name, code) zeqsThreshold_##name##_##code, zeqsThreshold_##name##_##code##_I

template <class T, class... F> void levels(F... f) {
    auto functions = std::make_tuple(f...);
    for (T level : edges<T>()) {
        SCOPED_TRACE(testing::Message() << "level " << +level);
        // The level wins whenever the comparison is false: a NaN element becomes the level, and a
        // 0 at level -0.0 becomes -0.0.
        follows<T>(std::get<0>(functions), std::get<1>(functions), [=](T x) { return x > level ? x : level; }, level);
        follows<T>(std::get<2>(functions), std::get<3>(functions), [=](T x) { return x < level ? x : level; }, level);
    }
}

TEST(Threshold, LevelReplacesWhatLiesBeyondIt) {
    levels<Zeq16s>(BOTH(LT, 16s), BOTH(GT, 16s));
    levels<Zeq32s>(BOTH(LT, 32s), BOTH(GT, 32s));
    levels<Zeq32f>(BOTH(LT, 32f), BOTH(GT, 32f));
    levels<Zeq64f>(BOTH(LT, 64f), BOTH(GT, 64f));

    Zeq32f x[3] = {1, 2, 3};
    EXPECT_EQ(zeqsThreshold_32f_I(x, 3, 2, ZEQ_CMP_GREATER), ZEQ_OK);
    EXPECT_EQ(x[2], 2);
    // These relations are refused, so level 9 must not reach the vector.
    for (int relation : {-1, 1, 2, 3, 5}) EXPECT_EQ(zeqsThreshold_32f_I(x, 3, 9, relation), ZEQ_ERR_VALUE);
    // A bad length is reported before a bad relation.
    EXPECT_EQ(zeqsThreshold_32f_I(x, 0, 9, 1), ZEQ_ERR_LENGTH);
    EXPECT_EQ(x[0], 1);
}

template <class T, class... F> void values(F... f) {
    auto functions = std::make_tuple(f...);
    // This value is not among the edges, so a replaced element cannot pass for one that was kept.
    const T value = T(-77);
    for (T level : edges<T>()) {
        SCOPED_TRACE(testing::Message() << "level " << +level);
        // A NaN element fails this comparison and is replaced, and a NaN level replaces
        // everything. The rule for the other side, below, keeps elements in both cases.
        follows<T>(std::get<0>(functions), std::get<1>(functions), [=](T x) { return level <= x ? x : value; },
                   level, value);
        follows<T>(std::get<2>(functions), std::get<3>(functions), [=](T x) { return level < x ? value : x; },
                   level, value);
    }
}

template <class T, class F, class I> void twoLevels(F outOfPlace, I inPlace) {
    const T below = T(-77), above = T(55);
    for (T low : edges<T>())
        for (T high : edges<T>()) {
            SCOPED_TRACE(testing::Message() << "levels " << +low << ", " << +high);
            // NaN as either level is not greater, so such pairs go on to the rule instead of being
            // refused.
            if (low > high) {
                T x[1] = {5};
                EXPECT_EQ(inPlace(x, 1, low, below, high, above), ZEQ_ERR_LEVEL_ORDER);
                // The length is checked before the order of the levels.
                EXPECT_EQ(outOfPlace(x, x, 0, low, below, high, above), ZEQ_ERR_LENGTH);
                EXPECT_EQ(x[0], 5);
            } else {
                // Written with a negation so that NaN counts as below: with levels 1 and 3, NaN
                // gives -77, 100 gives 55 and 2 stays.
                auto rule = [=](T x) { return !(low <= x) ? below : high < x ? above : x; };
                follows<T>(outOfPlace, inPlace, rule, low, below, high, above);
            }
        }
}

TEST(Threshold, ValueReplacesWhatLiesBeyondTheLevel) {
    values<Zeq16s>(BOTH(LTVal, 16s), BOTH(GTVal, 16s));
    values<Zeq32f>(BOTH(LTVal, 32f), BOTH(GTVal, 32f));
    values<Zeq64f>(BOTH(LTVal, 64f), BOTH(GTVal, 64f));
    twoLevels<Zeq16s>(BOTH(LTValGTVal, 16s));
    twoLevels<Zeq32s>(BOTH(LTValGTVal, 32s));
    twoLevels<Zeq32f>(BOTH(LTValGTVal, 32f));
    twoLevels<Zeq64f>(BOTH(LTValGTVal, 64f));
}

template <class T, class... F> void absolutes(F... f) {
    using L = std::numeric_limits<T>;
    auto functions = std::make_tuple(f...);
    const T value = T(-77);
    // The sign bit, not a comparison, tells for floating types, so -0.0 and a NaN with the sign
    // set count as negative.
    auto isNegative = [](T x) { return L::is_integer ? x < 0 : signbit((double)x); };
    // The lowest integer has no positive counterpart, so its size is taken as the maximum: -32768
    // counts as 32767.
    auto size = [=](T x) { return x == L::lowest() ? L::max() : isNegative(x) ? T(-x) : x; };
    for (T level : edges<T>()) {
        SCOPED_TRACE(testing::Message() << "level " << +level);
        // This form comes before the checks below because it accepts negative and NaN levels: no
        // size is less than those, and nothing changes.
        follows<T>(std::get<4>(functions), std::get<5>(functions), [=](T x) { return size(x) < level ? value : x; },
                   level, value);
        if (level < 0) {
            T x[1] = {5};
            EXPECT_EQ(std::get<1>(functions)(x, 1, level), ZEQ_ERR_NEGATIVE_LEVEL);
            EXPECT_EQ(std::get<3>(functions)(x, 1, level), ZEQ_ERR_NEGATIVE_LEVEL);
            EXPECT_EQ(x[0], 5);
            continue;
        }
        // The remaining rules are not tried with a NaN level.
        if (level != level) continue;
        follows<T>(std::get<0>(functions), std::get<1>(functions), [=](T x) {
            // Level 0 raises nothing, so even NaN and -0.0 keep their bits. The lowest integer is
            // already further out than any level and stays as well.
            if (level == 0 || (L::is_integer && x == L::lowest())) return x;
            // An element of -3 becomes -100 at level 100 and stays at level 2. NaN takes the level
            // with its own sign.
            T raised = size(x) > level ? size(x) : level;
            return isNegative(x) ? T(-raised) : raised;
        }, level);
        follows<T>(std::get<2>(functions), std::get<3>(functions), [=](T x) {
            // The level is also the upper bound that NaN takes. At level 0 the lower bound is a
            // positive zero, and since capped is never greater than that, the result is positive
            // zero for every element.
            T capped = x < level ? x : level, lowest = level == 0 ? T(0) : T(0 - level);
            return capped > lowest ? capped : lowest;
        }, level);
    }
}

TEST(Threshold, AbsoluteValuesKeepTheirSign) {
    absolutes<Zeq16s>(BOTH(LTAbs, 16s), BOTH(GTAbs, 16s), BOTH(LTAbsVal, 16s));
    absolutes<Zeq32s>(BOTH(LTAbs, 32s), BOTH(GTAbs, 32s), BOTH(LTAbsVal, 32s));
    absolutes<Zeq32f>(BOTH(LTAbs, 32f), BOTH(GTAbs, 32f), BOTH(LTAbsVal, 32f));
    absolutes<Zeq64f>(BOTH(LTAbs, 64f), BOTH(GTAbs, 64f), BOTH(LTAbsVal, 64f));
}

TEST(Threshold, LevelZeroLeavesPositiveZeros) {
    // The sign of 0 - 0 depends on the rounding mode, negative when rounding down, so this has to
    // hold under each control word.
    forEveryControlWord([] {
        Zeq32f x[] = {5, -5, 0, -0.f};
        EXPECT_EQ(zeqsThreshold_GTAbs_32f_I(x, 4, -0.f), ZEQ_OK);
        EXPECT_TRUE(sameBits<Zeq32f>({0, 0, 0, 0}, {x, x + 4}));
    });
}

// ---- Inversion ---------------------------------------------------------------------------------

template <class T, class F> void invertsReal(F inPlace) {
    std::vector<T> source = edges<T>();
    for (T level : {T(0), T(-0.0), T(1e-30), T(2), T(inf)})
        for (unsigned word : {0x1F80u, 0x0000u, 0x7F80u, 0x9FC0u}) {   // exceptions unmasked, other modes
            // A fresh copy for each round, as the function works in place.
            Guarded<T> v(source, 4);
            _mm_setcsr(word);
            ZeqStatus status = inPlace(v.data(), (int)source.size(), level);
            // The register must come back exactly as it was, so the function may leave neither a
            // changed mode nor a new exception flag.
            EXPECT_EQ(_mm_getcsr(), word);
            // The usual word returns before the results are looked at, so that the test's own
            // arithmetic and output do not run in another mode.
            _mm_setcsr(0x1F80);
            // Under the other words the test asks only that the call gets through and keeps the
            // register; the results are compared in the usual mode.
            if (word != 0x1F80) continue;
            // The source holds zeros of both signs, which have no inverse unless a level raises
            // them. Level -0.0 counts as 0.
            EXPECT_EQ(status, level == 0 ? ZEQ_WARN_INVERSE_OF_ZERO : ZEQ_OK);
            for (size_t i = 0; i < source.size(); i++) {
                T size = fabs(source[i]);
                // A NaN element is raised to the level like a small one. At level 0 this is
                // skipped, so a zero gives infinity and NaN stays NaN.
                if (level != 0) size = size > level ? size : level;
                EXPECT_TRUE(sameBits<T>({copysign(1 / size, source[i])}, {v.data()[i]}))
                    << source[i] << ", level " << level;
            }
        }
    T none[2] = {4, 5};
    // Level 0 by itself is no reason for the warning; it takes an element that is zero.
    EXPECT_EQ(inPlace(none, 2, 0), ZEQ_OK);
    EXPECT_EQ(none[0], T(0.25));
    EXPECT_EQ(inPlace(none, 2, -1), ZEQ_ERR_NEGATIVE_LEVEL);
}

TEST(Threshold, InversionOfRealElements) {
    invertsReal<Zeq32f>(zeqsThreshold_LTInv_32f_I);
    invertsReal<Zeq64f>(zeqsThreshold_LTInv_64f_I);
}

// Which levels raise nothing, so that zeros count, no control word decides.
TEST(Threshold, InverseOfZeroIsReportedAtLevelZero) {
    forEveryControlWord([] {
        constexpr ZeqStatus inverse = ZEQ_WARN_INVERSE_OF_ZERO;
        // As a float 1e-40 is still above zero, while 1e-310 becomes 0 and so warns. For double
        // elements 1e-310 counts as a level, but 1e-315 is treated like zero.
        const struct { double level; ZeqStatus single, twice; } cases[] = {
            {0, inverse, inverse}, {-0., inverse, inverse}, {1e-40, ZEQ_OK, ZEQ_OK}, {1e-310, inverse, ZEQ_OK},
            {1e-315, inverse, inverse}};
        for (auto c : cases) {
            Zeq32f x[3] = {1, 0, 2}, level;
            Zeq64fc z[3] = {{1, 1}, {0, 0}, {2, 0}};
            // The conversion to float is done in rounding to nearest, as rounding up would turn
            // 1e-310 into the smallest positive float.
            toNearest([&] { return level = c.level; });
            EXPECT_EQ(zeqsThreshold_LTInv_32f_I(x, 3, level), c.single) << c.level;
            EXPECT_EQ(zeqsThreshold_LTInv_64fc_I(z, 3, c.level), c.twice) << c.level;
        }
    });
}

// ---- Complex elements --------------------------------------------------------------------------

template <class T> struct Complex {
    using Real = decltype(T{}.re);
    ZeqStatus (ZEQCALL *toLevel)(T*, int, Real, ZeqCmpOp);
    ZeqStatus (ZEQCALL *belowTo)(T*, int, Real, T);
    ZeqStatus (ZEQCALL *aboveTo)(T*, int, Real, T);
    ZeqStatus (ZEQCALL *inverse)(T*, int, Real);

    // Magnitudes over the whole range of the type, levels too, in every direction.
    void check() const {
        // The squares of these leave the range of the type at both ends, so a magnitude taken as
        // re * re + im * im would come out as 0 or infinity.
        const Real least = sizeof(Real) == 4 ? 1e-37 : 1e-300, most = sizeof(Real) == 4 ? 1e37 : 1e300;
        std::vector<T> source;
        for (Real size : {least, Real(1e-20), Real(0.5), Real(3), Real(1e15), most})
            for (int direction = 0; direction < 12; direction++)
                source.push_back({size * (Real)cos(direction * 0.55), size * (Real)sin(direction * 0.55)});
        // The zero has to stay last, because the inversion below leaves it out by shortening the
        // vector.
        source.push_back({0, 0});
        for (Real level : {Real(0), least, Real(1e-18), Real(1), Real(1e20), most / 10})
            for (ZeqCmpOp relation : {ZEQ_CMP_LESS, ZEQ_CMP_GREATER}) {
                SCOPED_TRACE(testing::Message() << "level " << level << ", relation " << relation);
                auto beyond = [=](T z) {
                    long double size = hypotl(z.re, z.im);
                    return relation == ZEQ_CMP_LESS ? size < level : size > level;
                };
                std::vector<T> v = source, w = source, u = source;
                ASSERT_EQ(toLevel(v.data(), (int)v.size(), level, relation), ZEQ_OK);
                const T value = {7, -7};
                // These functions have the relation in their name, so the one that matches is
                // chosen here.
                auto toValue = relation == ZEQ_CMP_LESS ? belowTo : aboveTo;
                ASSERT_EQ(toValue(w.data(), (int)w.size(), level, value), ZEQ_OK);
                const size_t inverses = u.size() - (level == 0);     // zero, the last one, has none then
                ASSERT_EQ(inverse(u.data(), (int)inverses, level), ZEQ_OK);
                for (size_t i = 0; i < source.size(); i++) {
                    T z = source[i];
                    // Within a relative 1e-5 of the level, rounding may put an element on either
                    // side, so those are not judged.
                    if (fabsl(hypotl(z.re, z.im) / level - 1) < 1e-5) continue;
                    EXPECT_TRUE(sameBits<T>({beyond(z) ? value : z}, {w[i]})) << i;
                    long double size = hypotl(z.re, z.im);
                    // A zero has no direction and is taken to point along the real axis, so
                    // raising it gives {level, 0}.
                    long double re = size > 0 ? z.re / size : 1, im = size > 0 ? z.im / size : 0;
                    if (beyond(z)) near(v[i], re * level, im * level, level);
                    else EXPECT_TRUE(sameBits<T>({z}, {v[i]})) << i;
                    if (i == inverses) continue;
                    long double raised = size < level ? level : size;
                    // The inverse has the opposite angle and one over the raised size: {3, 4} at
                    // level 10 gives {0.06, -0.08}, and at level 1 {0.12, -0.16}.
                    near(u[i], re / raised, -im / raised, 1 / raised);
                }
            }
    }

    // The error allowed goes by the size of the whole number, not of each part, since a small part
    // beside a large one may be less exact. The smallest denormal is added for results too tiny
    // for a relative error.
    static void near(T z, long double re, long double im, long double size) {
        long double error = sizeof(Real) == 4 ? 4e-7L : 1e-15L;
        long double smallest = std::numeric_limits<Real>::denorm_min();
        EXPECT_NEAR(z.re, re, size * error + smallest);
        EXPECT_NEAR(z.im, im, size * error + smallest);
    }
};

TEST(Threshold, MagnitudesOfEverySize) {
#define COMPLEX(T) Complex<Zeq##T>{zeqsThreshold_##T##_I, zeqsThreshold_LTVal_##T##_I,                              \
                                   zeqsThreshold_GTVal_##T##_I, zeqsThreshold_LTInv_##T##_I}
    COMPLEX(32fc).check(), COMPLEX(64fc).check();
}

TEST(Threshold, ComplexSpecialCases) {
    const Zeq32f nan = NAN;
    Zeq32fc z[4] = {{0, 0}, {-0.0f, 0}, {2, 0}, {inf, 1}};
    EXPECT_EQ(zeqsThreshold_LTInv_32fc_I(z, 4, 0), ZEQ_WARN_INVERSE_OF_ZERO);
    // The sign of a zero real part passes to the infinity in this type; for 64fc, below, -0.0
    // gives positive infinity.
    EXPECT_TRUE(sameBits<Zeq32fc>({{inf, 0}, {-inf, 0}, {0.5f, 0}, {0, -0.0f}}, {z, z + 4}));

    Zeq64fc w[3] = {{3, 4}, {-0.0, 0}, {1e200, 0}};
    EXPECT_EQ(zeqsThreshold_LTInv_64fc_I(w, 3, 0), ZEQ_WARN_INVERSE_OF_ZERO);
    // The square of 1e200 is beyond double, yet its inverse must be exact.
    EXPECT_TRUE(sameBits<Zeq64fc>({{w[0].re, w[0].im}, {inf, 0}, {1e-200, 0}}, {w, w + 3}));
    EXPECT_NEAR(w[0].re, 0.12, 1e-16);

    Zeq32fc v[3] = {{nan, 1}, {3, 4}, {-0.0f, 0}}, value = {9, 9};
    EXPECT_EQ(zeqsThreshold_LTVal_32fc_I(v, 3, 5, value), ZEQ_OK);
    EXPECT_EQ(v[1].re, 3);                          // at the level, so not below it
    EXPECT_EQ(v[2].re, 9);
    // NaN is not below the level and so is kept here, but the opposite relation, two lines on,
    // replaces it.
    EXPECT_NE(v[0].re, 9);
    EXPECT_EQ(zeqsThreshold_GTVal_32fc_I(v, 1, 5, value), ZEQ_OK);
    EXPECT_EQ(v[0].re, 9);

    Zeq32fc u[2] = {{5, 0}, {0, 0}};
    // A NaN level makes every result NaN, and the zero among the elements brings no warning.
    EXPECT_EQ(zeqsThreshold_LTInv_32fc_I(u, 2, nan), ZEQ_OK);
    for (Zeq32fc x : u) EXPECT_TRUE(isnan(x.re) && isnan(x.im));

    // Level -0.0 is accepted as 0 and leaves positive zeros, whatever the elements were.
    EXPECT_EQ(zeqsThreshold_GT_32fc_I(v, 3, -0.0f), ZEQ_OK);
    EXPECT_TRUE(sameBits<Zeq32fc>({{0, 0}, {0, 0}, {0, 0}}, {v, v + 3}));
    EXPECT_EQ(zeqsThreshold_LT_32fc_I(v, 3, -1), ZEQ_ERR_NEGATIVE_LEVEL);
    // Both the level and the relation are bad here, and the relation is reported.
    EXPECT_EQ(zeqsThreshold_32fc_I(v, 3, -1, 7), ZEQ_ERR_VALUE);
}

TEST(Threshold, ComplexElementsDependOnNoNeighbour) {
    const Zeq32f level = 5;
    for (auto function : {zeqsThreshold_LT_32fc, zeqsThreshold_GT_32fc, zeqsThreshold_LTInv_32fc})
        for (Zeq32fc neighbour : {Zeq32fc{0, 0}, Zeq32fc{1e-30f, 0}, Zeq32fc{0, 1e30f}})
            for (int i = 1; i < 300; i++) {
                // The real part runs from 0.037 to about 11, so magnitudes fall on both sides of
                // level 5. The first element is done once alone and once in a group of four, with
                // the neighbour moving through the other places.
                Zeq32fc z[4] = {{i * 0.037f, 1}, {1, 1}, {2, 2}, {3, 3}}, alone[1], among[4];
                z[i % 3 + 1] = neighbour;
                ASSERT_EQ(function(z, alone, 1, level), ZEQ_OK);
                _mm_setcsr(0);                          // squares that leave the range are no exception
                ASSERT_EQ(function(z, among, 4, level), ZEQ_OK);
                // The usual word is back before the assertion, which may format numbers.
                _mm_setcsr(0x1F80);
                ASSERT_TRUE(sameBits<Zeq32fc>({alone[0]}, {among[0]})) << z[0].re << " beside " << neighbour.re;
            }
}

TEST(Threshold, IntegerMagnitudesRoundTowardTheirSide) {
    // Capping cuts toward zero and raising rounds away from it, so the result does not miss the
    // level on the wrong side. {3, 4} at level 2 is {1.2, 1.6} and becomes {1, 1}; {-1, -1} at
    // level 5 is about -3.54 in each part and becomes {-4, -4}.
    struct { Zeq16sc z; Zeq16s level; ZeqCmpOp relation; Zeq16sc expected; } const cases[] = {
        {{32767, 32767}, 1, ZEQ_CMP_GREATER, {0, 0}},
        {{3, 4}, 2, ZEQ_CMP_GREATER, {1, 1}},
        {{3, 4}, 5, ZEQ_CMP_GREATER, {3, 4}},
        {{-32768, -32768}, 32767, ZEQ_CMP_GREATER, {-23169, -23169}},
        {{-32768, 0}, 32767, ZEQ_CMP_GREATER, {-32767, 0}},
        {{0, 0}, 5, ZEQ_CMP_LESS, {5, 0}},
        {{1, 0}, 5, ZEQ_CMP_LESS, {5, 0}},
        {{-1, -1}, 5, ZEQ_CMP_LESS, {-4, -4}},
        {{0, 1}, 32767, ZEQ_CMP_LESS, {0, 32767}},
        {{-32768, -32768}, 32767, ZEQ_CMP_LESS, {-32768, -32768}},
        {{7, -9}, 0, ZEQ_CMP_GREATER, {0, 0}},
        {{7, -9}, 0, ZEQ_CMP_LESS, {7, -9}},
    };
    for (auto& c : cases)
        for (int len : {1, 3, 4, 9}) {
            // Equal elements at several lengths show that the result does not depend on the place
            // in the vector.
            std::vector<Zeq16sc> v(len, c.z);
            ASSERT_EQ(zeqsThreshold_16sc_I(v.data(), len, c.level, c.relation), ZEQ_OK);
            EXPECT_TRUE(sameBits(std::vector<Zeq16sc>(len, c.expected), v)) << c.z.re << ", " << c.z.im;
        }

    // The squares of -32768 twice add up to 2^31, which a signed 32-bit sum would turn negative
    // and so take for a number below the level.
    Zeq16sc v[2] = {{-32768, -32768}, {3, 4}}, value = {1, 2};
    EXPECT_EQ(zeqsThreshold_LTVal_16sc_I(v, 2, 5, value), ZEQ_OK);
    EXPECT_EQ(v[0].re, -32768);
    // {3, 4} has magnitude 5, exactly the level, and is therefore not below it.
    EXPECT_EQ(v[1].re, 3);
    EXPECT_EQ(zeqsThreshold_GTVal_16sc_I(v, 2, 32767, value), ZEQ_OK);
    EXPECT_EQ(v[0].re, 1);
}
