// One bin of a Fourier transform.
#include <cmath>
#include <complex>

#include "numbers.h"
#include "support.h"

namespace {

using Complex = std::complex<long double>;
// Widens real and complex elements alike to a complex number; a real one gets the imaginary part
// 0.
template <class T> Complex value(T x) {
    if constexpr (requires { x.re; }) return {(long double)x.re, (long double)x.im};
    else return (long double)x;
}

// The sum of x[n] exp(2 pi i f (behind - n)), with what single precision adds to real elements.
template <class T> Complex bin(const std::vector<T>& x, long double f, int behind, bool tiny) {
    // With behind = 0 the first element keeps its phase; with behind = len the last one is turned
    // by f. When tiny is set, 1e-7 i is added to each element, except the first one if the length
    // is odd: of 3 elements the last two get it, of 4 all.
    Complex sum;
    for (int n = 0, len = x.size(); n < len; n++) {
        Complex added(0, tiny && (n > 0 || len % 2 == 0) ? 1e-7L : 0);
        // fmod drops whole turns before the multiplication by 2 pi, which keeps the angle small.
        sum += (value(x[n]) + added) * std::polar(1.0L, 2 * acosl(-1) * std::fmod(f * (behind - n), 1.0L));
    }
    return sum;
}

// T is the type of the elements, R that of the result and F that of the frequency. The last
// frequency tried is the largest below 1.
template <class T, class R, class F> void followsTheSum(auto goertzel) {
    constexpr bool isDouble = sizeof(F) == 8, isReal = !requires(T x) { x.re; };
    for (int len : {1, 2, 3, 4, 5, 6, 7, 11, 12, 13, 24, 25, 100, 1001})
        for (F f : {F(0), F(0.1), F(0.25), F(1) / 3, F(0.5), F(0.7071), std::nextafter(F(1), F(0))}) {
            const std::vector<T> x = noise<T>(len, len);
            Fence fence;
            T* src = fence.atEnd<T>(len);
            std::copy(x.begin(), x.end(), src);
            R result{};
            ASSERT_EQ(goertzel(src, len, &result, f), ZEQ_OK);
            // The double versions count phases from just behind the last element, the single ones
            // from the first.
            Complex expected = bin(x, f, isDouble ? len : 0, isReal && !isDouble);
            // The bound grows with the length: for 100 floats it is 204 epsilon, about 2.4e-5.
            const auto bound = std::numeric_limits<F>::epsilon() * (2 + len) * 2;
            ASSERT_LE(std::abs(value(result) - expected), bound) << len << ", " << f;
        }
    T x[1] = {};
    R result;
    // A missing result is reported before the length, and the length before the frequency, which
    // must lie in [0, 1). Minus zero counts as 0, and a NaN is let through and turns up in the
    // result.
    EXPECT_EQ(goertzel(x, 0, nullptr, 2), ZEQ_ERR_NULL);
    EXPECT_EQ(goertzel(x, 0, &result, 2), ZEQ_ERR_LENGTH);
    EXPECT_EQ(goertzel(x, 1, &result, 1), ZEQ_ERR_FREQUENCY);
    EXPECT_EQ(goertzel(x, 1, &result, -1e-9), ZEQ_ERR_FREQUENCY);
    EXPECT_EQ(goertzel(x, 1, &result, F(-0.0)), ZEQ_OK);
    EXPECT_EQ(goertzel(x, 1, &result, NAN), ZEQ_OK);
    EXPECT_TRUE(std::isnan(result.re));
}

}  // namespace

TEST(Goertzel, FollowsTheSum) {
    followsTheSum<Zeq32f, Zeq32fc, Zeq32f>(zeqsGoertz_32f);
    followsTheSum<Zeq32fc, Zeq32fc, Zeq32f>(zeqsGoertz_32fc);
    followsTheSum<Zeq64f, Zeq64fc, Zeq64f>(zeqsGoertz_64f);
    followsTheSum<Zeq64fc, Zeq64fc, Zeq64f>(zeqsGoertz_64fc);
}

// The tone turns at exactly the frequency asked for, since the float f is widened and not replaced
// by 0.1. Every term of the sum is then 1, and the result divided by len has to be 1 + 0i.
TEST(Goertzel, KeepsALongTone) {
    const int len = 300007;
    const Zeq32f f = 0.1f;
    std::vector<Zeq32fc> x(len);
    for (int n = 0; n < len; n++) {
        const double turns = (double)f * n, angle = 2 * M_PI * (turns - std::floor(turns));
        x[n] = {(float)std::cos(angle), (float)std::sin(angle)};
    }
    Zeq32fc result;
    ASSERT_EQ(zeqsGoertz_32fc(x.data(), len, &result, f), ZEQ_OK);
    EXPECT_NEAR(result.re / len, 1, 3e-6);
    EXPECT_NEAR(result.im / len, 0, 3e-6);
}

// The sum is multiplied by 2^-factor, rounded and saturated to 16 bits. At frequency 0 and factor
// 0 the real elements give 1065.
TEST(Goertzel, ScalesIntegers) {
    std::vector<Zeq16s> x = {5, -300, 1200, 77, 32767, -32768, 9, 10, 11, 12, 13, 14, 15};
    std::vector<Zeq16sc> z = {{5, -300}, {1200, 77}, {32767, -32768}, {9, 10}, {11, 12}, {13, 14}, {15, 16}};
    struct Case { Zeq32f f; int factor; };
    for (Case c : {Case{0, 0}, {0.2f, 0}, {0.2f, 5}, {0.2f, -3}, {0.2f, 40}, {0.2f, 200}, {0.2f, INT32_MIN}}) {
        auto check = [&](Complex sum, Zeq16sc result) {
            auto part = [&](long double x) {
                // The factor is clamped before its sign changes, as INT32_MIN has no positive
                // counterpart in an int.
                return std::nearbyint(std::clamp(std::ldexp(x, -std::clamp(c.factor, -127, 126)), -32768.0L, 32767.0L));
            };
            // The tolerance is 0, or 1 for a negative factor, which magnifies the rounding errors
            // of the sum.
            EXPECT_NEAR(result.re, part(sum.real()), c.factor < 0) << c.f << ", " << c.factor;
            EXPECT_NEAR(result.im, part(sum.imag()), c.factor < 0) << c.f << ", " << c.factor;
        };
        Zeq16sc result;
        ASSERT_EQ(zeqsGoertz_16s_Sfs(x.data(), x.size(), &result, c.f, c.factor), ZEQ_OK);
        check(bin(x, c.f, 0, true), result);
        ASSERT_EQ(zeqsGoertz_16sc_Sfs(z.data(), z.size(), &result, c.f, c.factor), ZEQ_OK);
        check(bin(z, c.f, 0, false), result);
    }
    Zeq16sc result;
    EXPECT_EQ(zeqsGoertz_16s_Sfs(x.data(), 3, &result, NAN, 0), ZEQ_OK);
    // With a NaN as frequency the call succeeds, and the real part comes out as the largest 16-bit
    // value.
    EXPECT_EQ(result.re, 32767);
}
