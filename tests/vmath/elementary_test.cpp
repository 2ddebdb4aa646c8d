// Elements out of the ordinary, statuses and the caller's control words.
#include <float.h>
#include <math.h>

#include "vmath/control.h"

namespace {

// What a function makes of an element, and its status where the element stands alone.
template <class T> struct Case {
    T x, y;
    // Rows without a warning leave this out.
    ZeqStatus status = ZEQ_OK;
};

template <class T> bool same(T a, T b) {
    // The sign has to agree even for zeros, so -0 does not pass for 0. Beyond that, the adjacent
    // floating-point number is accepted as well; a NaN matches a NaN of either sign.
    return isnan(a) ? isnan(b) : signbit(a) == signbit(b) && (a == b || nextafter(a, b) == b);
}

// Each element at every place of a short vector, in place and out of place: its neighbours stay what they
// are, and of two elements with a status the later one decides.
template <class T>
void expectCases(ZeqStatus (ZEQCALL *call)(const T*, T*, int), const std::vector<Case<T>>& cases) {
    // The filler's result comes from the function under test itself, so the same code serves
    // functions with different values at 1. It has to be an element without a warning, or the
    // expected statuses below would not hold.
    T one = 1, ofOne;
    EXPECT_EQ(call(&one, &ofOne, 1), ZEQ_OK);
    for (const Case<T>& c : cases)
        for (const Case<T>& other : cases)
            for (int len = 1; len < 10; len++) {
                std::vector<T> x(len, one), y(len);
                // The order matters for length 1, where both indexes are 0 and c has to win. With
                // length 2 the two are neighbours at 0 and 1, with length 9 they lie at 4 and 8.
                x[(len - 1) / 2] = other.x, x[len - 1] = c.x;
                // A warning of c wins because c comes last; otherwise that of the other element
                // remains, except at length 1, where the other was overwritten.
                ZeqStatus expected = c.status || len == 1 ? c.status : other.status;
                ASSERT_EQ(call(x.data(), y.data(), len), expected) << other.x << " before " << c.x;
                for (int i = 0; i < len; i++) {
                    // The last index is asked for first, as c also replaced the other element at
                    // length 1.
                    T exact = i == len - 1 ? c.y : i == (len - 1) / 2 ? other.y : ofOne;
                    ASSERT_TRUE(same(y[i], exact)) << x[i] << " gives " << y[i] << ", not " << exact;
                }
                // This overwrites x, so it has to follow the checks above, which print the
                // arguments. In place the results must agree bit for bit, without the tolerance of
                // same.
                ASSERT_EQ(call(x.data(), x.data(), len), expected);
                ASSERT_EQ(memcmp(x.data(), y.data(), len * sizeof(T)), 0) << "in place";
            }
}

}  // namespace

TEST(Elementary, Exp) {
    // The rows come in pairs of adjacent floats around each limit. e^x passes FLT_MAX between
    // 88.7228317 and 88.7228394, and FLT_MIN between -87.3365402 and -87.3365479. The underflow
    // warning thus starts with the first denormal result, long before the result is 0. Infinite
    // arguments give no warning.
    expectCases<float>(zeqsExp_32f, {
        {0, 1}, {-0.f, 1}, {1e-40f, 1}, {NAN, NAN}, {INFINITY, INFINITY}, {-INFINITY, 0},
        {88.72283172607422f, 3.40279851e38f}, {88.72283935546875f, INFINITY, ZEQ_WARN_OVERFLOW},
        {FLT_MAX, INFINITY, ZEQ_WARN_OVERFLOW}, {-87.33654022216797f, (float)expl(-87.33654022216797f)},
        {-87.3365478515625f, (float)expl(-87.3365478515625f), ZEQ_WARN_UNDERFLOW},
        {-103.2789306640625f, 0x1p-149f, ZEQ_WARN_UNDERFLOW},
        {-103.27893829345703f, 0, ZEQ_WARN_UNDERFLOW}, {-FLT_MAX, 0, ZEQ_WARN_UNDERFLOW}});
    // The table puts the step to 0 near -1075 ln 2, where e^x is half the least denormal 2^-1074.
    // In single precision above it lies near -149 ln 2, at the least denormal itself.
    expectCases<double>(zeqsExp_64f, {
        {0, 1}, {-0., 1}, {1e-310, 1}, {NAN, NAN}, {INFINITY, INFINITY}, {-INFINITY, 0},
        {709.782712893384, 1.7976931348622732e308}, {709.7827128933841, INFINITY, ZEQ_WARN_OVERFLOW},
        {DBL_MAX, INFINITY, ZEQ_WARN_OVERFLOW}, {-708.3964185322641, 2.2250738585072626e-308},
        {-708.3964185322642, 2.2250738585070097e-308, ZEQ_WARN_UNDERFLOW},
        {-745.1332191019411, 0x1p-1074, ZEQ_WARN_UNDERFLOW}, {-745.1332191019412, 0, ZEQ_WARN_UNDERFLOW}});
}

TEST(Elementary, Ln) {
    auto check = []<class T>(auto call, T least) {
        // Zero of either sign counts as zero, not as negative, and has its own status. The least
        // denormal is an ordinary argument with a finite logarithm, about -103.28 in single
        // precision.
        expectCases<T>(call, {
            {1, 0}, {NAN, NAN}, {INFINITY, INFINITY}, {least, (T)logl(least)}, {T(M_E), (T)logl(T(M_E))},
            {0, -INFINITY, ZEQ_WARN_LOG_OF_ZERO}, {T(-0.), -INFINITY, ZEQ_WARN_LOG_OF_ZERO},
            {-least, NAN, ZEQ_WARN_LOG_OF_NEGATIVE}, {-1, NAN, ZEQ_WARN_LOG_OF_NEGATIVE},
            {-INFINITY, NAN, ZEQ_WARN_LOG_OF_NEGATIVE}});
    };
    check(zeqsLn_32f, 0x1p-149f);
    check(zeqsLn_64f, 0x1p-1074);
}

TEST(Elementary, Roots) {
    auto sqrt = []<class T>(auto call, T least) {
        // A set sign bit alone is no reason to warn: -0 comes back as -0 and a negative NaN stays
        // a NaN, both with ZEQ_OK, whereas the smallest negative denormal does warn.
        expectCases<T>(call, {
            {4, 2}, {0, 0}, {T(-0.), T(-0.)}, {least, (T)sqrtl(least)},
            {NAN, NAN}, {-T(NAN), NAN}, {INFINITY, INFINITY},
            {-least, NAN, ZEQ_WARN_ROOT_OF_NEGATIVE}, {-INFINITY, NAN, ZEQ_WARN_ROOT_OF_NEGATIVE}});
    };
    sqrt(zeqsSqrt_32f, 0x1p-149f);
    sqrt(zeqsSqrt_64f, 0x1p-1074);
    expectCases<float>(zeqsCubrt_32f, {
        {8, 2}, {-8, -2}, {1000, 10}, {0, 0}, {-0.f, -0.f},
        {INFINITY, INFINITY}, {-INFINITY, -INFINITY}, {NAN, NAN},
        {0x1p-149f, (float)cbrtl(0x1p-149L)}, {-FLT_MIN, -(float)cbrtl(FLT_MIN)}, {FLT_MAX, (float)cbrtl(FLT_MAX)}});
}

// The real part is not negative; the sign of the imaginary part is that of the element's, -0 counting as
// positive. No magnitude is too small or too large.
TEST(Elementary, ComplexRoots) {
    // The unnamed parameter only tells the compiler the complex type; T follows from the two
    // limits.
    auto check = []<class C, class T>(auto call, C, T least, T most) {
        auto same = [](C a, C b) {
            constexpr T error = 2.5 * std::numeric_limits<T>::epsilon();
            // Equality is asked first because the difference of two equal infinities is NaN, which
            // would fail the comparison. The tolerance is relative, so a part that should be 0 has
            // to be exactly 0.
            auto near = [](T a, T b) { return isnan(b) ? isnan(a) : a == b || fabs(a - b) <= error * fabs(b); };
            return near(a.re, b.re) && near(a.im, b.im) && (isnan(b.im) || signbit(a.im) == signbit(b.im));
        };
        // The rows with least and most have squares, and some of them magnitudes, outside the
        // range of T. For -most + most i the magnitude is sqrt(2) * most, yet the parts of the
        // root are finite: the factors are (sqrt(2) - 1) / 2 and (sqrt(2) + 1) / 2.
        struct { C z, root; } cases[] = {
            {{-4, 0}, {0, 2}}, {{-4, T(-0.)}, {0, 2}}, {{3, 4}, {2, 1}}, {{0, -2}, {1, -1}}, {{-3, -4}, {1, -2}},
            {{0, 0}, {0, 0}}, {{T(-0.), T(-0.)}, {0, 0}}, {{least, 0}, {(T)sqrtl(least), 0}},
            {{0, -2 * least}, {(T)sqrtl(least), -(T)sqrtl(least)}}, {{most, 0}, {(T)sqrtl(most), 0}},
            {{-most, most}, {(T)sqrtl(most * 0.20710678118654752440L), (T)sqrtl(most * 1.2071067811865475244L)}},
            {{-most, 16 / sqrt(most)}, {8 / most, sqrt(most)}}, {{NAN, 1}, {NAN, NAN}},
            {{INFINITY, -1}, {INFINITY, T(-0.)}}, {{-INFINITY, 1}, {0, INFINITY}},
            {{1, -INFINITY}, {INFINITY, -INFINITY}},
        };
        for (int len : {1, 2, 3, 4, 5, 9})
            for (auto& c : cases) {
                std::vector<C> z(len, C{3, -4}), y(len);
                // The neighbours 3 - 4i must still give 2 - i, whatever the element in the middle
                // is.
                z[len / 2] = c.z;
                ASSERT_EQ(call(z.data(), y.data(), len), ZEQ_OK);
                for (int i = 0; i < len; i++)
                    EXPECT_TRUE(same(y[i], i == len / 2 ? c.root : C{2, -1}))
                        << z[i].re << " + " << z[i].im << "i gives " << y[i].re << " + " << y[i].im << "i";
            }

        std::mt19937 random(1);
        std::vector<C> z(100000), y(z.size());
        for (C& c : z) {
            int exponent = (int)(random() % 160) - 80;
            // The parts differ in scale by up to about 2^10 beyond their own spread. The largest
            // stay below 2^120, so they are finite in single precision too.
            c = {ldexp(T(int(random())), exponent), ldexp(T(int(random())), exponent + (int)(random() % 20) - 10)};
        }
        call(z.data(), y.data(), z.size());
        for (size_t i = 0; i < z.size(); i++) {
            long double re = z[i].re, im = z[i].im;
            // Adding |re| avoids the cancellation that a difference would bring, and the other
            // part follows from im = 2 * larger * smaller. For -3 - 4i the larger is sqrt((5 + 3)
            // / 2) = 2 and the smaller 4 / 4 = 1; swapped and signed they give 1 - 2i.
            long double larger = sqrtl((hypotl(re, im) + fabsl(re)) / 2), smaller = fabsl(im) / (2 * larger);
            if (re < 0) std::swap(larger, smaller);
            ASSERT_TRUE(same(y[i], {(T)larger, (T)copysignl(smaller, im)})) << z[i].re << " + " << z[i].im << "i";
        }
    };
    check(zeqsSqrt_32fc, Zeq32fc{}, 0x1p-149f, FLT_MAX);
    check(zeqsSqrt_64fc, Zeq64fc{}, 0x1p-1074, DBL_MAX);
}

TEST(Elementary, LeaveTheControlWordsAlone) {
    // The arrays are static so that the lambdas below need no captures and convert to plain
    // function pointers. The values take in errors, denormals, overflow (88.8) and underflow
    // (-100), which could raise exceptions or tempt a function to change its settings.
    static const float x[9] = {-INFINITY, -1, 0, 1e-40f, 0.7f, 88.8f, -100, INFINITY, NAN};
    static const double z[9] = {-INFINITY, -1, 0, 1e-310, 0.7, 709.9, -740, INFINITY, NAN};
    // Seen as 16-bit data these are 18 elements, or 9 complex ones, hence the lengths below.
    static const Zeq32s n[9] = {INT32_MIN, -1, 0, 1, 2, 3, 20, 1000, INT32_MAX};
    static float y[18];
    static double w[18];
    static Zeq32s m[18];
    const std::vector<std::pair<const char*, void (*)()>> calls = {
        {"Exp_32f", [] { zeqsExp_32f(x, y, 9); }}, {"Exp_64f", [] { zeqsExp_64f(z, w, 9); }},
        {"Ln_32f", [] { zeqsLn_32f(x, y, 9); }}, {"Ln_64f", [] { zeqsLn_64f(z, w, 9); }},
        {"Sqrt_32f", [] { zeqsSqrt_32f(x, y, 9); }}, {"Sqrt_64f", [] { zeqsSqrt_64f(z, w, 9); }},
        {"Sqrt_32fc", [] { zeqsSqrt_32fc((Zeq32fc*)x, (Zeq32fc*)y, 4); }},
        {"Sqrt_64fc", [] { zeqsSqrt_64fc((Zeq64fc*)z, (Zeq64fc*)w, 4); }},
        {"Cubrt_32f", [] { zeqsCubrt_32f(x, y, 9); }},
        {"SumLn_32f", [] { zeqsSumLn_32f(x + 3, 5, y); }}, {"SumLn_64f", [] { zeqsSumLn_64f(z + 3, 5, w); }},
        {"Exp_16s", [] { zeqsExp_16s_Sfs((Zeq16s*)n, (Zeq16s*)m, 18, 2000); }},
        {"Exp_32s", [] { zeqsExp_32s_Sfs(n, m, 9, -3); }},
        {"Ln_16s", [] { zeqsLn_16s_Sfs((Zeq16s*)n, (Zeq16s*)m, 18, -3); }},
        {"Ln_32s", [] { zeqsLn_32s_Sfs(n, m, 9, -40), zeqsLn_32s_Sfs(n, m, 9, 0); }},
        {"Sqrt_16s", [] { zeqsSqrt_16s_Sfs((Zeq16s*)n, (Zeq16s*)m, 18, -3); }},
        {"Sqrt_16sc", [] { zeqsSqrt_16sc_Sfs((Zeq16sc*)n, (Zeq16sc*)m, 9, 0); }},
        {"Sqrt_16sc scaled", [] { zeqsSqrt_16sc_Sfs((Zeq16sc*)n, (Zeq16sc*)m, 9, -99); }},
        {"Sqrt_32s16s", [] { zeqsSqrt_32s16s_Sfs(n, (Zeq16s*)m, 9, 1); }},
        {"Cubrt_32s16s", [] { zeqsCubrt_32s16s_Sfs(n, (Zeq16s*)m, 9, 0); }},
    };
    expectControlWordsKept(calls);
}

// With all exceptions masked, square roots neither raise nor clear an error flag; the others clear them.
TEST(Elementary, ErrorFlags) {
    // As two doubles, -1 is invalid for a root or logarithm and 1e-310 is denormal, so both could
    // raise flags.
    static Zeq64fc x = {-1, 1e-310}, y;
    // 4 is the flag for division by zero, set beforehand to see whether it survives.
    for (unsigned flag : {0, 4}) {
        auto after = [=](void (*call)()) {
            _mm_setcsr(0x1F80 | flag);
            call();
            unsigned word = _mm_getcsr();
            _mm_setcsr(0x1F80);
            // Only the five error flags count; the one for inexact results, 0x20, is left out.
            return word & 0x1F;
        };
        EXPECT_EQ(after([] { zeqsSqrt_64f(&x.re, &y.re, 2); }), flag);
        EXPECT_EQ(after([] { zeqsSqrt_64fc(&x, &y, 1); }), flag);
        EXPECT_EQ(after([] { zeqsLn_64f(&x.re, &y.re, 2); }), 0);
    }
}

// An element's result depends on nothing but the element, wherever the vectors lie.
TEST(Elementary, EveryPlaceIsTheSame) {
    auto check = []<class T>(ZeqStatus (ZEQCALL *call)(const T*, T*, int), const std::vector<T>& x) {
        expectMap<T, T>(x, call, [=](T x) {
            // The reference is the same function on the element alone, so this test checks
            // consistency, not accuracy.
            T y;
            call(&x, &y, 1);
            return y;
        });
    };
    std::vector<float> x;
    // The largest element is about 80.5, so its exponential still fits a float. Every fiftieth is
    // 0, a special case amid ordinary neighbours.
    for (int i = 0; i < 300; i++) x.push_back(i % 50 ? i * i * 0.0009f : 0.f);
    std::vector<double> w(x.begin(), x.end());
    std::vector<Zeq32fc> c32(150);
    std::vector<Zeq64fc> c64(150);
    for (int i = 0; i < 150; i++) c32[i] = {x[i], 1 - x[299 - i]}, c64[i] = {w[i], 1 - w[299 - i]};
    check(zeqsExp_32f, x), check(zeqsExp_64f, w);
    check(zeqsSqrt_32f, x), check(zeqsSqrt_64f, w), check(zeqsCubrt_32f, x);
    check(zeqsSqrt_32fc, c32), check(zeqsSqrt_64fc, c64);
    // Only now, after the other functions are done, are the elements raised to at least 1: the
    // logarithm of the zeros would be -infinity.
    for (float& each : x) each += 1;
    for (double& each : w) each += 1;
    check(zeqsLn_32f, x), check(zeqsLn_64f, w);
}

TEST(Elementary, ZeroKeepsItsSign) {
    forEveryControlWord([] {
        auto check = []<class T>(ZeqStatus (ZEQCALL *call)(const T*, T*, int)) {
            T x[] = {0, T(-0.), 0, T(-0.), T(-0.)}, y[5];
            EXPECT_EQ(call(x, y, 5), ZEQ_OK);
            // Compares bits, since 0 == -0 would hide a lost sign.
            EXPECT_EQ(memcmp(x, y, sizeof x), 0);
        };
        check(zeqsArctan_32f), check(zeqsArctan_64f), check(zeqsCubrt_32f), check(zeqsSqrt_32f), check(zeqsSqrt_64f);
    });
}
