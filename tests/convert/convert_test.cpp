// Conversions between element types.
#include <fenv.h>
#include <math.h>
#include <xmmintrin.h>

#include <functional>
#include <limits>

#include "support.h"

namespace {

// What a type holds, as the widest integer. Three-byte integers take part like any other.
template <class T> struct Range {
    // The limits start at lowest(), since min() of a floating-point type is its smallest positive
    // number.
    static constexpr long double low = std::numeric_limits<T>::lowest(), high = std::numeric_limits<T>::max();
};
// The standard library knows no limits for the three-byte types and would report zeros, so they
// are spelled out.
template <> struct Range<Zeq24u> { static constexpr long double low = 0, high = 0xFFFFFF; };
template <> struct Range<Zeq24s> { static constexpr long double low = -0x800000, high = 0x7FFFFF; };

// Drops any fraction, and expects x within the range of T. Three-byte types are stored lowest byte
// first: -0x800000 becomes 00 00 80.
template <class T> T make(long double x) {
    if constexpr (sizeof(T) == 3) {
        Zeq32s bits = (Zeq64s)x;
        return {{Zeq8u(bits), Zeq8u(bits >> 8), Zeq8u(bits >> 16)}};
    } else return T(x);
}
// The inverse of make(), also used to compare and print three-byte results, which have no
// arithmetic of their own.
template <class T> long double value(T x) {
    if constexpr (sizeof(T) == 3) {
        Zeq32s bits = x.bytes[0] | x.bytes[1] << 8 | x.bytes[2] << 16;
        // Shifting left by 8 brings the sign from bit 23 to bit 31, and shifting back spreads it:
        // the bytes FF FF FF give -1 when signed and 0xFFFFFF when not.
        return std::is_same_v<T, Zeq24s> ? bits << 8 >> 8 : bits;
    } else return x;
}

// The rule as it is stated. A long double holds every source exactly, and its product too.
template <class D> D rounded(long double x, ZeqRoundMode mode, int factor) {
    // The factor is negated here, so INT_MIN must be clamped before it arrives. For an infinity
    // the rest is a NaN, every comparison with it fails, and the limits below settle the result.
    long double exact = ldexpl(x, -factor), whole = truncl(exact), rest = fabsl(exact - whole);
    // Under ZEQ_ROUND_NEAR a tie moves only away from an odd number: 2.5 gives 2 and 3.5 gives 4.
    // The last branch turns 2.5 into 3 and -2.5 into -3, and it also serves modes that have no
    // name.
    bool up = mode == ZEQ_ROUND_ZERO   ? false
              : mode == ZEQ_ROUND_NEAR ? rest > 0.5L || (rest == 0.5L && fmodl(whole, 2) != 0)
                                       : rest >= 0.5L;
    // The sign is taken from the exact value, because for -0.7 the whole part is a zero that
    // doesn't compare below 0.
    if (up) whole += exact < 0 ? -1 : 1;
    // Saturation comes after rounding: for a signed byte, 127.5 may first become 128 and is then
    // cut to 127.
    return make<D>(std::min(std::max(whole, Range<D>::low), Range<D>::high));
}

// Sources whose results under the factor lie at and beside every tie and limit of D, and any others.
template <class S, class D> std::vector<S> tellingSources(int factor) {
    std::vector<S> sources = randomBits<S>(40, factor + 1);
    // The centers cover small numbers of either parity, the limits of D, and the powers of two
    // around which 32-bit and 64-bit integers and the whole numbers of a double end.
    for (long double center : {0.L, 1.L, 2.L, 100.L, 12345.L, Range<D>::high, Range<D>::low, -7.L, 0x1p31L,
                               0x1p51L, 0x1p62L, 0x1p63L, -0x1p63L})
        for (int quarters = -6; quarters <= 6; quarters++) {
            // Scaling up by the factor undoes the division under test. With factor 3, center 2 and
            // two quarters, x is 20, and 20 / 8 is the tie 2.5.
            long double x = ldexpl(center + quarters / 4.L, factor);
            // What S can't hold is skipped, since casting it would be undefined for integers.
            if (x < Range<S>::low || x > Range<S>::high) continue;
            S source = make<S>(x);
            sources.push_back(source);
            // For floating-point sources the neighbours on both sides are added, the nearest
            // values that must no longer be treated as a tie or a limit.
            if constexpr (std::is_floating_point_v<S>)
                for (S beyond : {Range<S>::low, Range<S>::high})
                    sources.push_back(nextafter(source, S(beyond)));
        }
    // Integer sources never produce a NaN, which is why their tests may leave out the `nan`
    // argument of expectRounding().
    if constexpr (std::is_floating_point_v<S>)
        for (S x : {S(0.0), S(-0.0), S(INFINITY), S(-INFINITY), S(NAN), S(-NAN)}) sources.push_back(x);
    return sources;
}

// The processor's control word without the flags that arithmetic raises.
unsigned controlBits() { return _mm_getcsr() & ~0x3Fu; }

// Around the width of every type and the reach of every floating-point multiplier.
const std::vector<int> tellingFactors = {
    0, 1, 2, 3, 5, 8, 9, 15, 16, 17, 18, 31, 32, 40, 63, 64, 100, 127, 128, 149, 150, 961, 1022, 1023, 2000,
    INT_MAX, -1, -2, -6, -7, -8, -14, -15, -24, -31, -32, -63, -127, -128, -1008, -1009, -2000, INT_MIN};

// A std::function takes both the library's functions and the lambdas that adapt those without a
// mode.
template <class S, class D> using Scaled = std::function<ZeqStatus(const S*, D*, int, ZeqRoundMode, int)>;

// Every mode and many factors under every rounding mode of the caller. What was inexact before must not show: functions
// may take a shorter way where the flag is raised already. `reach` turns a factor into the
// one that it acts as; `nan` says what a NaN gives.
template <class S, class D>
void expectRounding(Scaled<S, D> call, std::vector<ZeqRoundMode> modes, std::function<int(int)> reach,
                    std::function<D(S, ZeqRoundMode, int)> nan = nullptr) {
    for (int factor : tellingFactors)
        for (ZeqRoundMode mode : modes) {
            // The sources are built for the factor that takes effect, while the call gets the
            // original one. Otherwise the ties would lie where the function doesn't round.
            std::vector<S> sources = tellingSources<S, D>(reach(factor));
            std::vector<D> expected;
            // Only a NaN differs from itself. The expected values are worked out before the
            // rounding mode changes, so they don't depend on the caller's mode.
            for (S x : sources)
                expected.push_back(value(x) != value(x) ? nan(x, mode, factor)
                                                        : rounded<D>(value(x), mode, reach(factor)));
            for (int caller : {FE_TONEAREST, FE_TOWARDZERO, FE_UPWARD, FE_DOWNWARD}) {
                SCOPED_TRACE(testing::Message()
                             << "factor " << factor << ", mode " << mode << ", caller's mode " << caller);
                std::vector<D> results(sources.size());
                fesetround(caller);
                // Even factors start with the inexact flag lowered and odd ones with it raised, so
                // both ways through a function are taken.
                if (factor % 2 == 0) feclearexcept(FE_INEXACT);
                else feraiseexcept(FE_INEXACT);
                // Read after the caller's mode is set, so a function that changes the mode and
                // doesn't put it back is noticed.
                unsigned before = controlBits();
                ZeqStatus status = call(sources.data(), results.data(), sources.size(), mode, factor);
                unsigned after = controlBits();
                // Nearest is restored before the first assertion, because a failing ASSERT returns
                // at once and would leave the mode to later tests.
                fesetround(FE_TONEAREST);
                ASSERT_EQ(status, ZEQ_OK);
                ASSERT_EQ(after, before);
                for (size_t i = 0; i < sources.size(); i++)
                    ASSERT_EQ(value(expected[i]), value(results[i])) << "from " << value(sources[i]);
            }
        }
    // Any length and place.
    for (ZeqRoundMode mode : modes)
        for (int factor : {0, 2}) {
            // Factors 0 and 2 lie within the reach of every function tested here, so they need no
            // translation.
            std::vector<S> sources = tellingSources<S, D>(factor);
            expectMap<S, D>(
                sources, [&](const S* src, D* dst, int len) { return call(src, dst, len, mode, factor); },
                [&](S x) {
                    return value(x) != value(x) ? nan(x, mode, factor) : rounded<D>(value(x), mode, factor);
                });
        }
    // In place, where the results have room.
    if constexpr (sizeof(D) <= sizeof(S)) {
        std::vector<S> sources = tellingSources<S, D>(0);
        std::vector<D> apart(sources.size());
        // The separate result must be computed first, since the next call destroys the sources.
        call(sources.data(), apart.data(), sources.size(), modes[0], 0);
        call(sources.data(), (D*)sources.data(), sources.size(), modes[0], 0);
        // Only the bytes that results occupy are compared. With a narrower D the rest of the
        // buffer still holds old sources.
        EXPECT_EQ(memcmp(apart.data(), sources.data(), apart.size() * sizeof(D)), 0);
    }
}

// Past ±4000 no result changes: the largest double is below 2^1024 and the smallest is 2^-1074, so
// everything has become 0 or saturated long before. The clamp also makes INT_MIN fit to be
// negated.
constexpr auto everyFactor = [](int factor) { return std::clamp(factor, -4000, 4000); };
// Where a single is the source, factors below -127 saturate every value but 0.
constexpr auto fromSingle = [](int factor) { return factor < -127 ? -4000 : std::min(factor, 4000); };
// For most conversions from double the factor stops at the ends of this range: -2000 acts as
// -1008, and 2000 as 1022.
constexpr auto fromDouble = [](int factor) { return std::clamp(factor, -1008, 1022); };
// Here larger factors act as `most`, which shows in the results: INT_MIN with factor 100 is
// divided by 2^31 and gives -1, where a true 2^100 would give 0.
constexpr auto upTo(int most) {
    return [=](int factor) { return std::clamp(factor, -4000, most); };
}

// What a NaN gives: toward zero or to the even neighbour, with halves away, and so with a factor.
template <class S, class D> auto nanGives(D other, D away, D awayScaled) {
    // The sign of the NaN plays no part here. Modes without a name go with rounding halves away,
    // as in rounded().
    return [=](S, ZeqRoundMode mode, int factor) {
        return mode == ZEQ_ROUND_ZERO || mode == ZEQ_ROUND_NEAR ? other : factor == 0 ? away : awayScaled;
    };
}

// The last two modes have no name. Most functions treat them like ZEQ_ROUND_AWAY, and the
// exceptions are tested with lists of their own.
const std::vector<ZeqRoundMode> modes = {ZEQ_ROUND_ZERO, ZEQ_ROUND_NEAR, ZEQ_ROUND_AWAY, -1, 7};

}  // namespace

TEST(Convert, SingleToInteger) {
    expectRounding<Zeq32f, Zeq8s>(zeqsConvert_32f8s_Sfs, modes, fromSingle,
                                  nanGives<Zeq32f, Zeq8s>(0, 127, 127));
    expectRounding<Zeq32f, Zeq8u>(zeqsConvert_32f8u_Sfs, modes, fromSingle,
                                  nanGives<Zeq32f, Zeq8u>(0, 255, 255));
    expectRounding<Zeq32f, Zeq16s>(zeqsConvert_32f16s_Sfs, modes, fromSingle,
                                   nanGives<Zeq32f, Zeq16s>(0, 32767, 32767));
    expectRounding<Zeq32f, Zeq16u>(zeqsConvert_32f16u_Sfs, modes, fromSingle,
                                   nanGives<Zeq32f, Zeq16u>(0, 0, 0));
    // This function heeds the sign of a NaN, which nanGives() can't express, hence the separate
    // lambda.
    expectRounding<Zeq32f, Zeq32s>(
        zeqsConvert_32f32s_Sfs, modes, fromSingle, [](Zeq32f x, ZeqRoundMode mode, int) {
            return mode == ZEQ_ROUND_ZERO || mode == ZEQ_ROUND_NEAR ? 0 : signbit(x) ? INT_MIN : INT_MAX;
        });
}

TEST(Convert, DoubleToInteger) {
    // With halves away, a NaN gives 0 without a factor but 127 with one, so the two cases are
    // listed apart.
    expectRounding<Zeq64f, Zeq8s>(zeqsConvert_64f8s_Sfs, modes, fromDouble,
                                  nanGives<Zeq64f, Zeq8s>(0, 0, 127));
    expectRounding<Zeq64f, Zeq8u>(zeqsConvert_64f8u_Sfs, modes, fromDouble,
                                  nanGives<Zeq64f, Zeq8u>(0, 0, 255));
    // Unlike its neighbours, this one gives the lowest value, not 0, for a NaN in the first two
    // modes.
    expectRounding<Zeq64f, Zeq16s>(zeqsConvert_64f16s_Sfs, modes, fromDouble,
                                   nanGives<Zeq64f, Zeq16s>(-32768, 32767, 32767));
    expectRounding<Zeq64f, Zeq16u>(zeqsConvert_64f16u_Sfs, modes, fromDouble,
                                   nanGives<Zeq64f, Zeq16u>(0, 0, 65535));
    expectRounding<Zeq64f, Zeq32s>(zeqsConvert_64f32s_Sfs, modes, everyFactor,
                                   nanGives<Zeq64f, Zeq32s>(0, INT_MAX, INT_MAX));
    // Only the named modes are used, since another mode rounds toward zero here and rounded()
    // would expect halves away. The call with mode 3 below covers that case.
    expectRounding<Zeq64f, Zeq64s>(zeqsConvert_64f64s_Sfs, {0, 1, 2}, everyFactor,
                                   [](Zeq64f x, ZeqRoundMode mode, int) {
                                       return mode == ZEQ_ROUND_AWAY || signbit(x) ? INT64_MIN : INT64_MAX;
                                   });
    Zeq64f x[] = {2.7};
    Zeq64s y[1];
    // 2.7 tells the modes apart: both other rules would give 3.
    EXPECT_EQ(zeqsConvert_64f64s_Sfs(x, y, 1, 3, 0), ZEQ_OK);
    EXPECT_EQ(y[0], 2) << "a mode without a name rounds toward zero";
}

TEST(Convert, IntegerToInteger) {
    expectRounding<Zeq16s, Zeq8s>(zeqsConvert_16s8s_Sfs, modes, everyFactor);
    expectRounding<Zeq8u, Zeq8s>(zeqsConvert_8u8s_Sfs, modes, everyFactor);
    expectRounding<Zeq64s, Zeq32s>(zeqsConvert_64s32s_Sfs, modes, upTo(63));
    // Adapts functions that take no mode. The mode is dropped, so only ZEQ_ROUND_NEAR may be
    // expected of them.
    auto nearest = [](auto call) {
        return [=](auto src, auto dst, int len, ZeqRoundMode, int factor) {
            return call(src, dst, len, factor);
        };
    };
    expectRounding<Zeq32s, Zeq16s>(nearest(zeqsConvert_32s16s_Sfs), {ZEQ_ROUND_NEAR}, upTo(31));
    expectRounding<Zeq32s, Zeq24s>(nearest(zeqsConvert_32s24s_Sfs), {ZEQ_ROUND_NEAR}, upTo(31));
    expectRounding<Zeq32u, Zeq24u>(nearest(zeqsConvert_32u24u_Sfs), {ZEQ_ROUND_NEAR}, upTo(31));
    // Below -127 the factor stays at -127. The smallest single, 2^-149, then becomes 2^-22 and
    // rounds to 0, where fromSingle would have it saturate.
    auto to24 = [](int factor) { return std::clamp(factor, -127, 4000); };
    // A NaN becomes the lowest value of the type, which is 0 for the unsigned one below.
    expectRounding<Zeq32f, Zeq24s>(nearest(zeqsConvert_32f24s_Sfs), {ZEQ_ROUND_NEAR}, to24,
                                   [](auto...) { return make<Zeq24s>(-0x800000); });
    expectRounding<Zeq32f, Zeq24u>(nearest(zeqsConvert_32f24u_Sfs), {ZEQ_ROUND_NEAR}, to24,
                                   [](auto...) { return Zeq24u{}; });
}

// Expects the same value, cut to the limits of D: -1 becomes 0 as an unsigned byte. Both types are
// deduced from the function.
template <class S, class D> void expectValues(ZeqStatus (ZEQCALL *call)(const S*, D*, int)) {
    std::vector<S> sources = randomBits<S>(300);
    // Random bits seldom hit the limits, so they are placed by hand.
    sources[0] = make<S>(Range<S>::low), sources[1] = make<S>(Range<S>::high);
    expectMap<S, D>(sources, call, [](S x) {
        if constexpr (std::is_same_v<S, Zeq32s> && std::is_same_v<D, Zeq32f>) return D(x);  // rounds as it is told
        else return make<D>(std::clamp(value(x), Range<D>::low, Range<D>::high));
    });
}

TEST(Convert, WithoutFactor) {
    expectValues(zeqsConvert_8s8u), expectValues(zeqsConvert_32s16s);
    expectValues(zeqsConvert_8s16s), expectValues(zeqsConvert_16s32s);
    expectValues(zeqsConvert_24s32s), expectValues(zeqsConvert_24u32u);
    // All conversions to floating point from here on are exact, except from 32-bit integers to
    // single: a single has 24 significant bits, which hold any three-byte integer.
    expectValues(zeqsConvert_24s32f), expectValues(zeqsConvert_24u32f);
    expectValues(zeqsConvert_8s32f), expectValues(zeqsConvert_8u32f);
    expectValues(zeqsConvert_16s32f), expectValues(zeqsConvert_16u32f);
    expectValues(zeqsConvert_32s32f), expectValues(zeqsConvert_32s64f);
}

TEST(Convert, LongIntegerToDouble) {
    std::vector<Zeq64s> values = randomBits<Zeq64s>(100);
    // Powers of two and their neighbours, positive and negative. Beyond 53 bits they need
    // rounding: 2^53 + 1 lies midway between two doubles. Unsigned shifts keep the top bit well
    // defined.
    for (int i = 0; i < 64; i++)
        for (int around : {-1, 0, 1})
            values.push_back(((Zeq64u)1 << i) + around), values.push_back((Zeq64u)-1 << i | around);
    for (int caller : {FE_TONEAREST, FE_TOWARDZERO, FE_UPWARD, FE_DOWNWARD}) {
        fesetround(caller);
        expectMap<Zeq64s, Zeq64f>(values, zeqsConvert_64s64f, [](Zeq64s x) {
            // A long double holds all 64 bits, so the only rounding is the step to double. Being
            // volatile, the value is read at run time, when the caller's mode is in force.
            volatile long double exact = x;
            return (Zeq64f)exact;
        });
        EXPECT_EQ(fegetround(), caller);
    }
    fesetround(FE_TONEAREST);
}

TEST(Convert, IntegerToFloatScaled) {
    // The result is the integer divided by 2^factor, where factors outside least to most act as
    // the nearer bound.
    auto check = []<class S, class D>(ZeqStatus (ZEQCALL *call)(const S*, D*, int, int), int least,
                                      int most) {
        // Each bound is tried together with the factor just past it, which must give the same
        // results.
        for (int factor : {INT_MIN, least - 1, least, -3, 0, 1, 40, most, most + 1, INT_MAX})
            expectMap<S, D>(
                {std::numeric_limits<S>::min(), -1, 0, 1, 12345, std::numeric_limits<S>::max()},
                [=](const S* src, D* dst, int len) { return call(src, dst, len, factor); },
                [=](S x) { return ldexp(D(x), -std::clamp(factor, least, most)); });
    };
    // Within these bounds nothing leaves the normal numbers: -32768 · 2^112 is -2^127, still
    // finite, and 1 / 2^126 is the smallest normal single. The other three pairs follow the same
    // way, up to 2^1023 for double.
    check(zeqsConvert_16s32f_Sfs, -112, 126);
    check(zeqsConvert_32s32f_Sfs, -96, 126);
    check(zeqsConvert_16s64f_Sfs, -1008, 1022);
    check(zeqsConvert_32s64f_Sfs, -992, 1022);
}

TEST(Convert, BetweenFloats) {
    constexpr Zeq32f most = std::numeric_limits<Zeq32f>::max();
    // The largest single to nearest, and the one below it when rounded toward zero.
    static volatile Zeq64f bound = 3.402823466e38;
    // Infinities and numbers too large become the largest finite single, not an infinity.
    expectMap<Zeq64f, Zeq32f>({0.0, -0.0, 1e-50, 1e-40, 0.1, -1.5, most, 1e39, -1e39, INFINITY, -INFINITY},
                              zeqsConvert_64f32f, [](Zeq64f x) {
                                  return Zeq32f(x > bound ? bound : x < -bound ? -bound : x);
                              });
    // NaNs are listed apart because they pass both comparisons above unchanged, while the function
    // gives the upper bound for either sign.
    expectMap<Zeq64f, Zeq32f>({NAN, -NAN}, zeqsConvert_64f32f, [](Zeq64f) { return Zeq32f(bound); });
    // Widening is exact and keeps infinities.
    expectMap<Zeq32f, Zeq64f>({0.f, -0.f, 1e-40f, 0.1f, -1.5f, most, INFINITY, -INFINITY}, zeqsConvert_32f64f,
                              [](Zeq32f x) { return Zeq64f(x); });

    // Rounding that the caller chose holds for values that single precision can't hold.
    Zeq32s integers[] = {(1 << 24) + 3, INT_MAX};
    Zeq64f doubles[] = {1e39, -1e39, 0.1};
    Zeq32f fromIntegers[2], fromDoubles[3];
    fesetround(FE_TOWARDZERO);
    zeqsConvert_32s32f(integers, fromIntegers, 2);
    zeqsConvert_64f32f(doubles, fromDoubles, 3);
    fesetround(FE_TONEAREST);
    // Near 2^24 singles are 2 apart, so 0x1000003 drops to 0x1000002. Below 2^31 they are 128
    // apart, so INT_MAX drops to 0x7FFFFF80. Rounding to nearest would go up in both cases.
    EXPECT_EQ(std::vector<Zeq32f>(fromIntegers, fromIntegers + 2),
              (std::vector<Zeq32f>{0x1000002, 0x7FFFFF80}));
    // The bound is slightly less than the largest single, so toward zero it becomes the one below.
    // 0.1f lies above 0.1, so that result is one step lower too.
    EXPECT_EQ(std::vector<Zeq32f>(fromDoubles, fromDoubles + 3),
              (std::vector<Zeq32f>{nextafterf(most, 0), nextafterf(-most, 0), nextafterf(0.1f, 0)}));
}

// ---- Half precision ----------------------------------------------------------------------------

namespace {

// A finite half, from its parts.
Zeq32f valueOf(Zeq16f half) {
    int exponent = half >> 10 & 31, fraction = half & 0x3FF;
    // A normal half has a hidden leading 1: 0x3C00 has exponent 15 and fraction 0, which gives
    // 1024 · 2^-10 = 1. With exponent 0 there is no hidden bit, and the fraction counts steps of
    // 2^-24.
    Zeq32f magnitude = exponent ? ldexpf(fraction + 1024, exponent - 25) : ldexpf(fraction, -24);
    return half & 0x8000 ? -magnitude : magnitude;
}
// An exponent with all bits set marks infinities and NaNs. The sign is masked out here and in
// isNan().
bool isFinite(Zeq16f half) { return (half & 0x7C00) != 0x7C00; }
bool isNan(Zeq16f half) { return (half & 0x7FFF) > 0x7C00; }

// Each index is its own bit pattern, so a test can read the source of result i from i itself.
std::vector<Zeq16f> everyHalf() {
    std::vector<Zeq16f> all(65536);
    for (int i = 0; i < 65536; i++) all[i] = i;
    return all;
}

}  // namespace

TEST(ConvertHalf, ToSingleAndBack) {
    std::vector<Zeq16f> all = everyHalf(), back(65536);
    std::vector<Zeq32f> singles(65536);
    ASSERT_EQ(zeqsConvert_16f32f(all.data(), singles.data(), 65536), ZEQ_OK);
    // ZEQ_ROUND_AWAY is left out because the conversion to half refuses it. The modes without a
    // name are accepted.
    for (ZeqRoundMode mode : std::vector<ZeqRoundMode>{0, 1, 3, -1}) {
        ASSERT_EQ(zeqsConvert_32f16f(singles.data(), back.data(), 65536, mode), ZEQ_OK);
        for (int i = 0; i < 65536; i++) {
            if (isNan(i)) {
                ASSERT_TRUE(isnan(singles[i]));
                // A NaN keeps its sign. Under ZEQ_ROUND_NEAR all other bits become set, while the
                // other modes only set the quiet bit: 0x7C01 gives 0x7FFF or 0x7E01.
                ASSERT_EQ(back[i], mode == ZEQ_ROUND_NEAR ? i | 0x7FFF : i | 0x200) << i;
            } else {
                if (isFinite(i)) {
                    ASSERT_EQ(singles[i], valueOf(i)) << i;
                } else {
                    ASSERT_EQ(singles[i], i == 0x7C00 ? INFINITY : -INFINITY);
                }
                // A single holds every half exactly, so no mode may change it on the way back.
                // This also catches a lost sign of zero, which the comparison of values above
                // can't see.
                ASSERT_EQ(back[i], i);
            }
        }
    }
}

TEST(ConvertHalf, RoundsBetweenNeighbours) {
    for (int caller : {FE_TONEAREST, FE_UPWARD}) {
        std::vector<Zeq32f> sources;
        std::vector<Zeq16f> nearest, towardZero;
        for (int i = 0; i < 0x7C00; i++) {
            // After the largest half, 65504, the next pattern is infinity, so 65536 stands in for
            // its value. The tie is then 65520, and from there on nearest gives infinity.
            Zeq32f low = valueOf(i), high = i == 0x7BFF ? 65536 : valueOf(i + 1), middle = (low + high) / 2;
            // A 1024th of the gap is small enough to lie close to the tie, yet a single still
            // holds the sums exactly.
            Zeq32f step = (high - low) / 1024;
            for (Zeq32f x : {middle - step, middle, middle + step, high - step})
                for (int sign : {0, 0x8000}) {
                    sources.push_back(sign ? -x : x);
                    // A tie goes to the even bit pattern. Adding 1 to the pattern is right across
                    // exponents too, since a full fraction carries into the exponent.
                    nearest.push_back((x < middle || (x == middle && i % 2 == 0) ? i : i + 1) | sign);
                    // All four sources lie strictly between the neighbours, so toward zero gives
                    // the lower one every time.
                    towardZero.push_back(i | sign);
                }
        }
        // Far out of range, nearest gives infinity, but toward zero stops at the largest finite
        // half.
        for (Zeq32f x : {1e6f, -1e6f})
            sources.push_back(x), nearest.push_back(x > 0 ? 0x7C00 : 0xFC00),
                towardZero.push_back(x > 0 ? 0x7BFF : 0xFBFF);
        // A NaN stays one, even where all of its bits are set.
        Zeq32f nans[2];
        // With all bits set the sign is set too, so the negation provides the positive NaN.
        memset(nans, 0xFF, sizeof nans), nans[1] = -nans[1];
        for (Zeq32f x : nans)
            sources.push_back(x), nearest.push_back(signbit(x) ? 0xFFFF : 0x7FFF),
                towardZero.push_back(nearest.back());
        std::vector<Zeq16f> halves(sources.size());
        fesetround(caller);
        zeqsConvert_32f16f(sources.data(), halves.data(), sources.size(), ZEQ_ROUND_NEAR);
        EXPECT_TRUE(sameBits(nearest, halves));
        zeqsConvert_32f16f(sources.data(), halves.data(), sources.size(), ZEQ_ROUND_ZERO);
        EXPECT_TRUE(sameBits(towardZero, halves));
        // The results above must not depend on the caller's mode, and that mode must survive the
        // calls.
        EXPECT_EQ(fegetround(), caller);
        fesetround(FE_TONEAREST);
    }
}

TEST(ConvertHalf, Integers) {
    for (ZeqRoundMode mode : std::vector<ZeqRoundMode>{0, 1, 5}) {
        // A half from an integer is the one from the single of the same value.
        expectMap<Zeq16s, Zeq16f>(
            randomBits<Zeq16s>(300),
            [=](const Zeq16s* src, Zeq16f* dst, int len) { return zeqsConvert_16s16f(src, dst, len, mode); },
            [=](Zeq16s x) {
                // A single holds any 16-bit integer exactly, so the only rounding is the one to
                // half.
                Zeq32f single = x;
                Zeq16f half;
                zeqsConvert_32f16f(&single, &half, 1, mode);
                return half;
            });
        std::vector<Zeq16f> all = everyHalf();
        std::vector<Zeq16s> integers(65536);
        // The factors lie around the edges of the format: at -24 the smallest half becomes 1, at
        // 16 the largest one, 65504, still rounds to 1, and at 17 it falls just short of one half.
        for (int factor : {INT_MIN, -40, -30, -24, -15, -14, -1, 0, 1, 5, 16, 17, 18, 200, INT_MAX}) {
            _mm_setcsr(_mm_getcsr() |
                       0x40);  // subnormal halves count, whatever the caller thinks of denormals
            ASSERT_EQ(zeqsConvert_16f16s_Sfs(all.data(), integers.data(), 65536, mode, factor), ZEQ_OK);
            // Whatever the function does to count subnormals, it has to give the caller's bit
            // back.
            EXPECT_EQ(_mm_getcsr() & 0x40, 0x40u);
            // Cleared so that the expected values and later tests don't run with denormals read as
            // zero.
            _mm_setcsr(_mm_getcsr() & ~0x40);
            for (int i = 0; i < 65536; i++) {
                // A NaN counts as 0, and infinities saturate by way of rounded().
                long double x = isNan(i) ? 0 : isFinite(i) ? valueOf(i) : i & 0x8000 ? -INFINITY : INFINITY;
                // Here modes without a name round toward zero, so they are translated before
                // rounded() could take them for halves away.
                ASSERT_EQ(integers[i], rounded<Zeq16s>(x, mode == ZEQ_ROUND_NEAR ? mode : ZEQ_ROUND_ZERO,
                                                       everyFactor(factor)))
                    << i << ", factor " << factor << ", mode " << mode;
            }
        }
    }
}

// ---- Exception flags ---------------------------------------------------------------------------

// What is raised stays raised, but not where the function had to change the rounding mode, or an operation was
// invalid; some functions don't look.
TEST(Convert, ExceptionFlags) {
    // Bits of the SSE control word: two exception flags and the rounding mode toward positive
    // infinity.
    const unsigned inexact = 0x20, invalid = 0x01, up = 0x4000;
    auto flags = [](auto convert, auto x, auto y, ZeqRoundMode mode, unsigned caller) {
        // 0x1F80 is the default word: every exception masked, no flag raised, rounding to nearest.
        // The flags are read within the same callback, while that word is in use.
        return withControlWord(0x1F80 | caller, [&] { convert(&x, &y, 1, mode, 0); return _mm_getcsr() & 0x3F; });
    };
    for (ZeqRoundMode mode : {ZEQ_ROUND_ZERO, ZEQ_ROUND_NEAR, ZEQ_ROUND_AWAY}) {
        SCOPED_TRACE(mode);
        bool nearest = mode == ZEQ_ROUND_NEAR, away = mode == ZEQ_ROUND_AWAY;
        EXPECT_EQ(flags(zeqsConvert_32f16s_Sfs, 2.3f, Zeq16s{}, mode, 0), inexact);
        // Rounding to nearest must override the caller's upward mode here, and no flag remains.
        // The other modes leave the flag.
        EXPECT_EQ(flags(zeqsConvert_32f16s_Sfs, 2.3f, Zeq16s{}, mode, up), nearest ? 0 : inexact);
        // A NaN leaves no invalid flag in this conversion, unlike in the one from double to Zeq16u
        // below.
        EXPECT_EQ(flags(zeqsConvert_32f16s_Sfs, NAN, Zeq16s{}, mode, 0), 0u);
        EXPECT_EQ(flags(zeqsConvert_32f32s_Sfs, 2.3f, Zeq32s{}, mode, 0), away ? 0 : inexact);
        EXPECT_EQ(flags(zeqsConvert_64f32s_Sfs, 2.3, Zeq32s{}, mode, 0), inexact);
        EXPECT_EQ(flags(zeqsConvert_64f16u_Sfs, 2.3, Zeq16u{}, mode, up), inexact);
        // Only the invalid flag is checked here, and others may accompany it.
        EXPECT_EQ(flags(zeqsConvert_64f16u_Sfs, (double)NAN, Zeq16u{}, mode, 0) & invalid, invalid);
        EXPECT_EQ(flags(zeqsConvert_64f64s_Sfs, 2.3, Zeq64s{}, mode, 0), 0u);
    }
}

// ---- Arguments ---------------------------------------------------------------------------------

TEST(Convert, Arguments) {
    Zeq64f doubles[1] = {1};
    Zeq64s longs[1] = {1};
    Zeq32f singles[1] = {1};
    Zeq16s shorts[1] = {1};
    Zeq16f halves[1] = {1};
    // A null pointer is reported before a bad length.
    EXPECT_EQ(zeqsConvert_16s32f(nullptr, singles, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsConvert_32f16s_Sfs(singles, nullptr, 0, 1, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsConvert_32f16s_Sfs(singles, shorts, 0, 1, 0), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsConvert_16s32f_Sfs(shorts, singles, -1, 1), ZEQ_ERR_LENGTH);

    // These two take unsigned lengths. No memory holds what a negative one stands for.
    for (unsigned len : {0u, 1u << 29, (unsigned)-1}) {
        EXPECT_EQ(zeqsConvert_64s64f(longs, doubles, len), ZEQ_ERR_LENGTH);
        EXPECT_EQ(zeqsConvert_64f64s_Sfs(doubles, longs, len, 1, 0), ZEQ_ERR_LENGTH);
    }

    // Half precision doesn't round halves away from zero, and says so after the other checks.
    EXPECT_EQ(zeqsConvert_16s16f(shorts, halves, 0, ZEQ_ROUND_AWAY), ZEQ_ERR_LENGTH);
    // Length 0 above yields the length error although the mode is wrong too. With a valid length
    // the mode is reported.
    EXPECT_EQ(zeqsConvert_16s16f(shorts, halves, 1, ZEQ_ROUND_AWAY), ZEQ_ERR_ROUND_MODE);
    EXPECT_EQ(zeqsConvert_32f16f(singles, halves, 1, ZEQ_ROUND_AWAY), ZEQ_ERR_ROUND_MODE);
    EXPECT_EQ(zeqsConvert_16f16s_Sfs(halves, shorts, 1, ZEQ_ROUND_AWAY, 0), ZEQ_ERR_ROUND_MODE);
}
