// Windows against their formulas.
#include <cfenv>
#include <cmath>
#include <functional>

#include "numbers.h"
#include "support.h"

namespace {

using Real = long double;
constexpr Real pi = 3.14159265358979323846264338327950288L;

// ---- Element types -----------------------------------------------------------------------------

template <class T> constexpr int parts = sizeof(T) / sizeof(Part<T>);
// The type of the alpha parameter: double for double parts, float for the others, integers
// included. Expected weights use it too, so they start from the same rounded alpha as the call.
template <class T> using Alpha = std::conditional_t<sizeof(Part<T>) == 8, Zeq64f, Zeq32f>;

// ---- Windows -----------------------------------------------------------------------------------

// Both forms of a window, and its weight n of a length.
template <class T> struct Window {
    // Functions with and without an alpha fit the same signature, because kaiserOf and blackmanOf
    // bind theirs in lambdas.
    std::function<ZeqStatus(const T*, T*, int)> outOfPlace;
    std::function<ZeqStatus(T*, int)> inPlace;
    // Asked only for lengths from shortest up, as most of the formulas divide by len - 1.
    std::function<Real(int n, int len)> weight;
    // Shorter lengths must be refused with ZEQ_ERR_LENGTH.
    int shortest = 3;
    int places = 4;             // the largest error, in units of the last place
    // If set, the error is measured against the element instead of the weighted result.
    bool cancels = false;       // the terms of small weights are large
};

// Runs from 0 at the first element to 2 pi at the last, so windows are symmetric and include both
// ends. A length of 1 would divide by zero.
Real angle(int n, int len) { return 2 * pi * n / (len - 1); }
// Length 5 gives 0, 0.5, 1, 0.5, 0.
Real bartlett(int n, int len) { return (Real)2 * std::min(n, len - 1 - n) / (len - 1); }
Real hann(int n, int len) { return (1 - cosl(angle(n, len))) / 2; }
// The ends keep a weight of 0.54 - 0.46 = 0.08.
Real hamming(int n, int len) { return 0.54L - 0.46L * cosl(angle(n, len)); }
Real blackman(Real alpha, int n, int len) {
    // Whatever alpha is, the terms cancel to 0 at the ends and add up to 1 in the middle.
    return (alpha + 1) / 2 - cosl(angle(n, len)) / 2 - alpha / 2 * cosl(2 * angle(n, len));
}
Real optimalAlpha(int len) {
    // Length 4 has cos(pi / 3) = 0.5, so root is 1 and alpha -1; long windows approach -0.25. At
    // length 3 the cosine would be that of pi / 2 and the quotient would blow up, which is why
    // this window starts at 4.
    Real root = 0.5L / cosl(angle(1, len) / 2);
    return -root * root;
}

// The Bessel function by its series.
Real bessel(Real x) {
    Real term = 1, sum = 0;
    // Each term is the one before times (x / 2 / k) squared, so the terms are never negative and
    // nothing cancels. For x = 2 they are 1, 1, 1/4, 1/36. They may grow at first, but the loop
    // ends only once a term no longer matters to the sum.
    for (int k = 1; term > sum * 1e-22L; k++) sum += term, term *= x / 2 / k * (x / 2 / k);
    return sum;
}
Real kaiser(Real alpha, int n, int len) {
    // In the middle the root equals (len - 1) / 2 and the weight is 1. The series has even powers
    // alone, so the sign of alpha doesn't matter, and a length of 1 gives 1 / 1.
    return bessel(alpha * sqrtl((Real)n * (len - 1 - n))) / bessel(alpha * (len - 1) / 2);
}

// With the same shape at every length.
template <class T, int beta> Window<T> kaiserOf(auto outOfPlace, auto inPlace) {
    // The divisor of the weights has the argument alpha * (len - 1) / 2, which this keeps just
    // under beta: beta 8 at length 100 gives 0.16 * 99 / 2 = 7.92.
    auto alpha = [](int len) { return Alpha<T>(2. * beta / len); };
    // The Bessel function grows about like an exponential, so a relative error in its argument
    // shows up in the weight multiplied by about beta. The allowed places grow with beta for that
    // reason.
    return {[=](const T* src, T* dst, int len) { return outOfPlace(src, dst, len, alpha(len)); },
            [=](T* srcDst, int len) { return inPlace(srcDst, len, alpha(len)); },
            [=](int n, int len) { return kaiser(alpha(len), n, len); }, 1, 4 + std::abs(beta)};
}
template <class T, int percent> Window<T> blackmanOf(auto outOfPlace, auto inPlace) {
    // The template parameter counts hundredths, so -30 stands for an alpha of -0.3.
    constexpr auto alpha = Alpha<T>(percent / 100.);
    return {[=](const T* src, T* dst, int len) { return outOfPlace(src, dst, len, alpha); },
            [=](T* srcDst, int len) { return inPlace(srcDst, len, alpha); },
            [=](int n, int len) { return blackman(alpha, n, len); }, 3, 6, true};
}

// The alphas of the standard and the optimal window are rounded to the type of the others.
template <class T> Real blackmanStd(int n, int len) { return blackman(Alpha<T>(-0.16), n, len); }
template <class T> Real blackmanOpt(int n, int len) { return blackman(Alpha<T>(optimalAlpha(len)), n, len); }

// Gives two arguments, the out-of-place function and the in-place one: BOTH(Hann, 32f) is
// zeqsWinHann_32f, zeqsWinHann_32f_I.
#define BOTH(name, T) zeqsWin##name##_##T, zeqsWin##name##_##T##_I
// An overload for each element type; the argument merely selects it. The order of the entries is
// the window number that a failure reports, from 0 for Bartlett to 8 for the second Kaiser window.
#define WINDOWS(T)                                                                                        \
    std::vector<Window<Zeq##T>> windowsOf(Zeq##T) {                                                       \
        return {{BOTH(Bartlett, T), bartlett},                                                            \
                {BOTH(Hann, T), hann},                                                                    \
                {BOTH(Hamming, T), hamming},                                                              \
                {BOTH(BlackmanStd, T), blackmanStd<Zeq##T>, 3, 3, true},                                  \
                {BOTH(BlackmanOpt, T), blackmanOpt<Zeq##T>, 4, 3, true},                                  \
                blackmanOf<Zeq##T, -30>(BOTH(Blackman, T)), blackmanOf<Zeq##T, 100>(BOTH(Blackman, T)),   \
                kaiserOf<Zeq##T, 8>(BOTH(Kaiser, T)), kaiserOf<Zeq##T, -30>(BOTH(Kaiser, T))};            \
    }
WINDOWS(16s) WINDOWS(16sc) WINDOWS(32f) WINDOWS(32fc) WINDOWS(64f) WINDOWS(64fc)

template <class T> class Windows : public testing::Test {};
using Types = testing::Types<Zeq16s, Zeq16sc, Zeq32f, Zeq32fc, Zeq64f, Zeq64fc>;
TYPED_TEST_SUITE(Windows, Types);

// Seeded by the length, so a failure repeats with the same elements. Integers cover their whole
// range, floats lie between -1 and 1.
template <class T> std::vector<T> signal(int len) {
    std::vector<T> x(len);
    std::mt19937 random(len);
    Part<T>* part = (Part<T>*)x.data();
    for (int i = 0; i < len * parts<T>; i++)
        part[i] = std::is_integral_v<Part<T>> ? (Part<T>)random() : (Part<T>)((int)random() * 0x1p-31);
    return x;
}

}  // namespace

TYPED_TEST(Windows, FollowTheirFormulas) {
    using T = TypeParam;
    constexpr bool isInteger = std::is_integral_v<Part<T>>;
    constexpr Real place = isInteger ? 0 : std::numeric_limits<Part<T>>::epsilon();
    // Together with the loop below: each length up to 23, for the short cases and their
    // remainders, and a few long ones, one of them beyond 16 bits.
    std::vector<int> lengths = {100, 513, 514, 1500, 70001};
    for (int len = 1; len < 24; len++) lengths.push_back(len);
    int number = 0;
    for (const auto& window : windowsOf(T())) {
        SCOPED_TRACE(testing::Message() << "window " << number++);
        for (int len : lengths) {
            if (len < window.shortest) continue;
            std::vector<T> x = signal<T>(len), y(len);
            ASSERT_EQ(window.outOfPlace(x.data(), y.data(), len), ZEQ_OK);
            // Long windows are checked at about a hundred elements.
            for (int i = 0; i < len; i += 1 + len / 100) {
                Real weight = window.weight(i, len);
                for (int part = 0; part < parts<T>; part++) {
                    Real value = ((Part<T>*)&x[i])[part], result = ((Part<T>*)&y[i])[part], exact = value * weight;
                    // The Blackman window with an alpha of 1 has weights above 1, so loud elements
                    // go out of range and have to saturate.
                    if (isInteger) exact = std::clamp<Real>(exact, -32768, 32767);
                    Real error = fabsl(result - exact);
                    // A small Blackman weight is what remains of much larger terms, so its error
                    // is a fraction of the element and can be large beside the tiny result. The
                    // other windows are held to the result itself.
                    Real bound = window.places * place * fabsl(window.cancels ? value : exact);
                    ASSERT_LE(error, isInteger ? 0.51L : bound)
                        << "element " << i << " of " << len << " is " << result << ", not " << exact;
                }
            }
        }
    }
}

// At every address, in place and out of place, up to the end of the memory there is.
TYPED_TEST(Windows, DependOnTheElementsAlone) {
    using T = TypeParam;
    Fence srcFence, dstFence;
    for (const auto& window : windowsOf(T()))
        for (int len : tellingLengths) {
            if (len < window.shortest) continue;
            std::vector<T> input = signal<T>(len), expected(len);
            // The reference comes from ordinary vectors; whether it is right is the matter of the
            // test above, here the runs just have to agree with it.
            window.outOfPlace(input.data(), expected.data(), len);
            for (bool atEnd : {false, true}) {
                T* src = atEnd ? srcFence.atEnd<T>(len) : srcFence.atStart<T>();
                T* dst = atEnd ? dstFence.atEnd<T>(len) : dstFence.atStart<T>();
                // Each position gets its own copy of the input, since src points elsewhere in the
                // fence each time.
                std::copy(input.begin(), input.end(), src);
                ASSERT_EQ(window.outOfPlace(src, dst, len), ZEQ_OK);
                ASSERT_TRUE(sameBits(expected, {dst, dst + len})) << len;
            }
            for (Placement at : tellingPlacements) {
                Guarded<T> src(input, at.src), dst(len, at.dst);
                // The out-of-place call has to come first: the in-place call below overwrites src,
                // and needs it to hold the input still.
                ASSERT_EQ(window.outOfPlace(src, dst, len), ZEQ_OK);
                ASSERT_TRUE(sameBits(expected, dst.values()) && dst.intact()) << len;
                ASSERT_EQ(window.inPlace(src, len), ZEQ_OK);
                ASSERT_TRUE(sameBits(expected, src.values()) && src.intact()) << len << " in place";
            }
        }
}

TYPED_TEST(Windows, RefuseBadArguments) {
    using T = TypeParam;
    std::vector<T> x = signal<T>(4), before = x;
    constexpr int tooLong = sizeof(T) == 2 ? 0 : INT_MAX;       // where no memory holds so many
    for (const auto& window : windowsOf(T())) {
        // The optimal Blackman window looks at the length first.
        ZeqStatus nullAndShort = window.shortest == 4 ? ZEQ_ERR_LENGTH : ZEQ_ERR_NULL;
        EXPECT_EQ(window.outOfPlace(nullptr, x.data(), 0), nullAndShort);
        EXPECT_EQ(window.outOfPlace(x.data(), nullptr, 0), nullAndShort);
        EXPECT_EQ(window.inPlace(nullptr, 0), nullAndShort);
        // 4 elements are enough for each window, so the null pointer is the one fault left.
        EXPECT_EQ(window.outOfPlace(x.data(), nullptr, 4), ZEQ_ERR_NULL);
        // One below the shortest length, then zero, negative and huge. x has 4 elements, so the
        // huge length must be refused before anything is read or written.
        for (int len : {window.shortest - 1, 0, -5, tooLong}) {
            EXPECT_EQ(window.outOfPlace(x.data(), x.data(), len), ZEQ_ERR_LENGTH) << len;
            EXPECT_EQ(window.inPlace(x.data(), len), ZEQ_ERR_LENGTH) << len;
        }
    }
    EXPECT_TRUE(sameBits(before, x));
}

// Whatever an element is, the middle keeps it; the ends of some windows lose it.
TEST(WindowsOfFloats, TreatTheEndsAndTheMiddle) {
    // T is deduced from x alone, since a braced list offers nothing to deduce from. That lets the
    // expected values be written as plain lists.
    auto check = []<class T>(auto window, std::vector<T> x, std::vector<T> expected) {
        std::vector<T> y(x.size());
        ASSERT_EQ(window(x.data(), y.data(), (int)x.size()), ZEQ_OK);
        for (size_t i = 0; i < x.size(); i++) {
            // The sign is compared as well, which tells -0 from 0. A NaN matches any other NaN.
            bool same = std::signbit(y[i]) == std::signbit(expected[i]) && std::abs(y[i] - expected[i]) < 1e-6;
            EXPECT_TRUE(std::isnan(expected[i]) ? std::isnan(y[i]) : same) << y[i] << ", not " << expected[i];
        }
    };
    constexpr float inf = INFINITY, nan = NAN;
    // With three elements the ends are plain zeros here: -1 gives 0 instead of -0, and infinity
    // gives 0 instead of NaN.
    check(zeqsWinBartlett_32f, std::vector{-1.f, nan, inf}, {0, nan, 0});
    check(zeqsWinBartlett_64f, std::vector{-1., 7., inf * 1.}, {0, 7, 0});
    // With five elements the ends are multiplied by 0, so -1 leaves -0 and infinity gives NaN.
    check(zeqsWinBartlett_32f, std::vector{-1.f, 6.f, nan, 6.f, inf}, {-0.f, 3, nan, 3, nan});
    check(zeqsWinHann_32f, std::vector{-1.f, 7.f, inf}, {0, 7, 0});
    // In double the ends are multiplied even at three elements, unlike in float just above.
    check(zeqsWinHann_64f, std::vector{-1., 7., inf * 1.}, {-0., 7, nan});
    check(zeqsWinHamming_32f, std::vector{-1.f, 7.f, 2.f}, {-0.08f, 7, 0.16f});
    // The weight beside the middle is 0.42 - 0.08 = 0.34.
    check(zeqsWinBlackmanStd_32f, std::vector{nan, 1.f, 7.f, 1.f, -inf}, {0, 0.34f, 7, 0.34f, 0});
    check(zeqsWinBlackmanStd_64f, std::vector{nan * 1., 7., -1.}, {0, 7, 0});

    double ends[] = {1, 1, 1, -8};
    // The rounded terms don't quite cancel in double: the ends have a weight of -2^-55 rather than
    // 0, which the -8 at the end turns into 2^-52.
    zeqsWinBlackmanStd_64f_I(ends, 4);
    EXPECT_EQ(ends[0], -0x1p-55);
    EXPECT_EQ(ends[3], 0x1p-52);
}

TEST(WindowsOfIntegers, RoundToNearestAndSaturate) {
    using Values = std::vector<Zeq16s>;
    for (int mode : {FE_TONEAREST, FE_DOWNWARD, FE_UPWARD, FE_TOWARDZERO}) {
        fesetround(mode);
        // Halves go to the even neighbour.
        for (Zeq16s value : {1, 3, 5, -1, -3, -5}) {
            Zeq16s five[] = {99, value, 7, value, 99};
            zeqsWinBartlett_16s_I(five, 5);
            // The weight is 0.5 at these two places: 1 gives 0.5 and then 0, 3 gives 1.5 and then
            // 2, 5 gives 2.5 and then 2, in each rounding mode.
            EXPECT_EQ(five[1], std::abs(value) == 1 ? 0 : value > 0 ? 2 : -2) << value;
            EXPECT_EQ(five[3], five[1]);
        }
        // The largest weight is 1.5625.
        Values loud(100, 32767), quiet(100, -32768);
        zeqsWinBlackman_16s_I(loud.data(), 100, 1);
        zeqsWinBlackman_16s_I(quiet.data(), 100, 1);
        EXPECT_EQ(*std::max_element(loud.begin(), loud.end()), 32767);
        EXPECT_EQ(*std::min_element(quiet.begin(), quiet.end()), -32768);
        // Element 49 has a weight of about 1.0008, which makes 32792 and just saturates. Element
        // 25, with about 1.51, goes far beyond.
        EXPECT_EQ(loud[49], 32767);
        EXPECT_EQ(quiet[25], -32768);
        fesetround(FE_TONEAREST);
    }
    Values x = {1, 2, 3, 4, 5, 6, 7};
    // A NaN alpha isn't refused. It makes each element but the middle one 32767, the ends too,
    // while the middle keeps its 4. The Kaiser window below then runs on these results and gives
    // the other extreme.
    zeqsWinBlackman_16s_I(x.data(), 7, NAN);
    EXPECT_EQ(x, (Values{32767, 32767, 32767, 4, 32767, 32767, 32767}));
    zeqsWinKaiser_16s_I(x.data(), 7, NAN);
    EXPECT_EQ(x, (Values{-32768, -32768, -32768, 4, -32768, -32768, -32768}));
}

TEST(Kaiser, LimitsItsArgument) {
    Zeq32f x[3] = {1, 2, 3};
    // The limit applies to alpha * (len - 1) / 2, which at length 3 is alpha itself: 38 passes in
    // float and the next step up doesn't.
    EXPECT_EQ(zeqsWinKaiser_32f_I(x, 3, 38.00001f), ZEQ_ERR_KAISER_ALPHA);
    EXPECT_EQ(zeqsWinKaiser_32f_I(x, 2, INFINITY), ZEQ_ERR_KAISER_ALPHA);
    // The length is checked before alpha, and a single element accepts even an infinite one, as
    // the next call shows.
    EXPECT_EQ(zeqsWinKaiser_32f_I(x, 0, INFINITY), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsWinKaiser_32f_I(x, 1, INFINITY), ZEQ_OK);
    EXPECT_EQ(zeqsWinKaiser_32f_I(x, 3, 0), ZEQ_OK);
    // Neither the refused calls, nor the single element, nor an alpha of 0, where each weight is
    // 1, has changed anything.
    EXPECT_EQ(std::vector(x, x + 3), (std::vector<Zeq32f>{1, 2, 3}));
    EXPECT_EQ(zeqsWinKaiser_32f_I(x, 3, 38), ZEQ_OK);
    Zeq64f y[3] = {1, 2, 3};
    // In double the limit is 308, and it holds for negative alphas in the same way.
    EXPECT_EQ(zeqsWinKaiser_64f_I(y, 3, -308.00000001), ZEQ_ERR_KAISER_ALPHA);
    EXPECT_EQ(zeqsWinKaiser_64f_I(y, 3, -308), ZEQ_OK);
    // At the limit the end weight is about 1e-132: tiny, but it must not become 0.
    EXPECT_GT(y[0], 0);
    EXPECT_LT(y[0], 1e-130);
    Zeq16s z[5] = {30000, 30000, 30000, 30000, 30000};
    // The argument is 154 * 4 / 2 = 308, so integers accept far more than the 38 of float.
    EXPECT_EQ(zeqsWinKaiser_16s_I(z, 5, 154), ZEQ_OK);      // beyond single precision
    EXPECT_EQ(std::vector(z, z + 5), (std::vector<Zeq16s>{0, 0, 30000, 0, 0}));
}
