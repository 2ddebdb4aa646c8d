// Sine, cosine, arctangent and magnitude: the errors that vmath.h states, and what is out of the ordinary.
#include "vmath/accuracy.h"

#include <float.h>

using namespace zeq;

TEST(Trig, ArctangentErrors) {
    // Correct rounding is at most 0.5 units off, so a limit of 0.51 leaves the HA kernel almost no
    // error of its own, while 1.2 leaves the LA kernel 0.7.
    expectAccuracy<float>({{KERNEL(AtanLA_32f), atanl, 1.2, {{0, FLT_MAX}, {-0.3f, -4}}},
                           {KERNEL(AtanHA_32f), atanl, 0.51, {{0, FLT_MAX}, {-0.3f, -4}}}});
    expectAccuracy<double>({{KERNEL(AtanLA_64f), atanl, 1.2, {{0, DBL_MAX}, {-0.3, -4}}}});
}

// Of doubles that are small, near, far and as far as they go.
TEST(Trig, ErrorsOfDoubles) {
    const std::pair<double, double> ranges[] = {
        {1e-9, 0.7}, {-0.7, -10}, {10, 6400}, {-6400, -0x1p30}, {0x1p30, DBL_MAX}};
    // The modes are the values of the rounding field in MXCSR: 0 to nearest, 1 down, 2 up, 3
    // towards zero. The last three get a tenth of the samples.
    for (unsigned mode = 0; mode < 4; mode++) {
        double mostLA = 0, mostHA = 0;
        for (auto [from, to] : ranges) {
            std::vector<double> x = spread(from, to, mode ? 20000 : 200000), sine(x.size()), cosine(x.size());
            std::vector<double> fastSine = sine, fastCosine = sine;
            unsigned before = _mm_getcsr();
            // The rounding field starts at bit 13. OR sets the mode properly as long as the field
            // was 0, to nearest, before.
            _mm_setcsr(before | mode << 13);
            VmathSinCosHA_64f(x.data(), sine.data(), cosine.data(), x.size());
            VmathSinCosLA_64f(x.data(), fastSine.data(), fastCosine.data(), x.size());
            // The old mode must be back before the errors are worked out, or the measuring itself
            // would round in the mode under test.
            _mm_setcsr(before);
            for (size_t i = 0; i < x.size(); i++) {
                long double s = sinl(x[i]), c = cosl(x[i]);
                mostHA = std::max({mostHA, unitsOff(sine[i], s), unitsOff(cosine[i], c)});
                mostLA = std::max({mostLA, unitsOff(fastSine[i], s), unitsOff(fastCosine[i], c)});
            }
        }
        // Rounding in one direction can be off by a whole unit where rounding to nearest is off by
        // half of one, so the limits are wider for modes 1 to 3.
        EXPECT_LE(mostHA, mode ? 1.55 : 0.55) << "rounding mode " << mode;
        EXPECT_LE(mostLA, mode ? 2.9 : 1.6) << "rounding mode " << mode;
    }
}

// Every single float with a sine of its own, beside the doubles.
TEST(Trig, ErrorsOfFloats) {
    constexpr int n = 1 << 14;
    std::vector<float> x(n), sine(n), cosine(n), fastSine(n), fastCosine(n);
    std::vector<double> wide(n), s(n), c(n);
    // Keeping the exponent bits alone gives the power of two at or below |y|, and 2^-23 of that is
    // one unit. For y = 0.75 the power is 0.5, so an error of 2^-25 counts as 2^-25 * 2^23 / 0.5 =
    // 0.5 units.
    auto off = [](float y, double exact) {          // unitsOff() for a normal y, in a hurry
        Zeq32u power;
        memcpy(&power, &y, 4);
        power &= 0x7F800000;
        float unit;
        memcpy(&unit, &power, 4);
        return fabs(y - exact) * 0x1p23 / unit;
    };
    double mostLA = 0, mostHA = 0;
    const int near = emulated() ? 50 * n : n, far = 1000 * n;
    // The bit patterns run from 2^-13 up to the last finite float; below 2^-13 the sine rounds to
    // x itself. Up to 0x45C80000, which is 6400, the batches follow each other without a gap, or
    // one in 50 is taken under emulation. Beyond it one in 1000 is taken. first stays a multiple
    // of n, so no batch runs into the infinities.
    for (Zeq32u first = 0x39000000; first < 0x7F800000; first += first < 0x45C80000 ? near : far) {
        for (int i = 0; i < n; i++) {
            Zeq32u bits = first + i;
            memcpy(&x[i], &bits, 4);
            wide[i] = x[i];
        }
        // The double kernel serves as the reference. Its own error, held to 0.55 units by the test
        // of doubles, is about 2^-29 of that in units of a float and does not show in the limits.
        VmathSinCosHA_64f(wide.data(), s.data(), c.data(), n);
        VmathSinCosHA_32f(x.data(), sine.data(), cosine.data(), n);
        VmathSinCosLA_32f(x.data(), fastSine.data(), fastCosine.data(), n);
        for (int i = 0; i < n; i++) {
            mostHA = std::max({mostHA, off(sine[i], s[i]), off(cosine[i], c[i])});
            mostLA = std::max({mostLA, off(fastSine[i], s[i]), off(fastCosine[i], c[i])});
        }
    }
    EXPECT_LE(mostHA, 0.51);
    EXPECT_LE(mostLA, 1.6);
}

// The doubles that come closest to multiples of pi/2: near, far, and of all.
TEST(Trig, NextToQuarterTurns) {
    // The first x is the double nearest to pi/2. Its cosine is what x lacks to pi/2,
    // 0x1.1a62633145c07p-54, so a reduction with pi rounded to a double would yield 0. The second
    // is twice the first, and so is the small result.
    const struct { double x, sine, cosine; } cases[] = {
        {0x1.921fb54442d18p+0, 1, 0x1.1a62633145c07p-54}, {0x1.921fb54442d18p+1, 0x1.1a62633145c07p-53, -1},
        {0x1.6c6cbc45dc8dep+5, 1, -0x1.6d61b58c99c43p-61}, {0x1.b951f1572eba5p+24, 0x1.f54f5227a4e84p-59, -1},
        {0x1.6ac5b262ca1ffp+849, 1, -0x1.14ae72e6ba22fp-61},
    };
    for (auto kernel : {VmathSinCosHA_64f, VmathSinCosLA_64f})
        for (auto [x, sine, cosine] : cases) {
            double s, c;
            EXPECT_EQ(kernel(&x, &s, &c, 1), 0);
            // Equality is asked of the LA kernel too: a reduction with too few digits of pi would
            // ruin the small result entirely, not just its last place.
            EXPECT_EQ(s, sine) << x;
            EXPECT_EQ(c, cosine) << x;
        }
}

namespace {

// Three kernels that must agree bit for bit: one for both results and one for each result alone.
template <class T> struct Kernels {
    VmathStatus (*both)(const T*, T*, T*, int);
    VmathStatus (*sine)(const T*, T*, int);
    VmathStatus (*cosine)(const T*, T*, int);
};

// Elements of all kinds next to each other: each has its own result, the same from every kernel, at every
// place and in place.
template <class T> void expectIndependence(const Kernels<T>& kernel) {
    // Small, huge and denormal elements stand side by side, with 6399, 6400 and 6401 in a row, so
    // neighbours may need different ways of reduction. The loop below adds 200 more, up to about
    // 2.9 million.
    std::vector<T> x = {0, 1, T(0.5), 6399, 6400, 6401, 1, -7000, 3, 0x1p30, 2, 3, T(1e9), T(-2e9), 1, T(1e30),
                        2, 2, 2, 2, std::numeric_limits<T>::max(), std::numeric_limits<T>::denorm_min(), 6, 5};
    for (int i = 0; i < 200; i++) x.push_back(T(i * i * i) * T(0.37));
    int n = x.size();
    std::vector<T> sine(n), cosine(n), s(n), c(n), x1 = x, x2 = x;
    // sine and cosine from this call are what the later calls are compared with; s and c are
    // overwritten by each round. Status 0 also says that no finite element, however large, is a
    // domain error.
    EXPECT_EQ(kernel.both(x.data(), sine.data(), cosine.data(), n), 0);
    kernel.sine(x.data(), s.data(), n);
    kernel.cosine(x.data(), c.data(), n);
    EXPECT_TRUE(sameBits(sine, s) && sameBits(cosine, c)) << "from the other kernels";
    // One element at a time, so no result can depend on its neighbours or its place in a vector.
    for (int i = 0; i < n; i++) kernel.both(&x[i], &s[i], &c[i], 1);
    EXPECT_TRUE(sameBits(sine, s) && sameBits(cosine, c)) << "alone";
    // x1 is source and sines at once, and in the next call x2 is source and cosines. Each needs a
    // fresh copy of x, since the call destroys its source. A kernel that stored one result before
    // it had read the element for the other would fail here.
    kernel.both(x1.data(), x1.data(), c.data(), n);
    kernel.both(x2.data(), s.data(), x2.data(), n);
    EXPECT_TRUE(sameBits(sine, x1) && sameBits(cosine, c)) << "sines in place";
    EXPECT_TRUE(sameBits(sine, s) && sameBits(cosine, x2)) << "cosines in place";
}

// Results are compared as bit patterns because NaN equals nothing and 0 equals -0. Each type
// brings its own patterns: a signalling NaN, the quiet one it must become, and the NaN for an
// infinite argument.
template <class T, class Bits>
void expectSpecials(const Kernels<T>& kernel, Bits signalling, Bits quiet, Bits invalid) {
    std::vector<T> x(4), sine(4), cosine(4);
    auto bits = [](T x) { Bits b; memcpy(&b, &x, sizeof b); return b; };
    // The pattern is copied as bytes, since handling a signalling NaN as a number may make it
    // quiet. Of 0x7FA00001 the result must be 0x7FE00001: the quiet bit is set and the rest is
    // kept.
    memcpy(&x[0], &signalling, sizeof(T));
    x[1] = 0, x[2] = T(-0.), x[3] = -std::numeric_limits<T>::denorm_min();
    EXPECT_EQ(kernel.both(x.data(), sine.data(), cosine.data(), 4), 0);
    EXPECT_EQ(bits(sine[0]), quiet);
    EXPECT_EQ(bits(cosine[0]), quiet);
    for (int i = 1; i < 4; i++) {
        // For zeros and the smallest denormal the sine is x itself, with its sign, and the cosine
        // is exactly 1.
        EXPECT_EQ(bits(sine[i]), bits(x[i])) << i;
        EXPECT_EQ(cosine[i], 1) << i;
    }
    for (int i = 0; i < 4; i++) {
        // The infinity visits each of the four places among ones, negative at places 0 and 2 and
        // positive at 1 and 3. A single one is enough for the status of the whole call.
        x = {1, 1, 1, 1}, x[i] = i % 2 ? INFINITY : -INFINITY;
        EXPECT_EQ(kernel.both(x.data(), sine.data(), cosine.data(), 4), VMATH_DOMAIN);
        EXPECT_EQ(bits(sine[i]), invalid);
        EXPECT_EQ(bits(cosine[i]), invalid);
        EXPECT_EQ(kernel.sine(x.data(), sine.data(), 4), VMATH_DOMAIN);
    }
    EXPECT_EQ(kernel.both(nullptr, nullptr, nullptr, 0), ZEQ_ERR_LENGTH);
    EXPECT_EQ(kernel.both(x.data(), sine.data(), nullptr, 4), ZEQ_ERR_NULL);
}

}  // namespace

TEST(Trig, EveryElementForItself) {
    for (auto kernel : {Kernels<float>{VmathSinCosHA_32f, VmathSinHA_32f, VmathCosHA_32f},
                        Kernels<float>{VmathSinCosLA_32f, VmathSinLA_32f, VmathCosLA_32f}}) {
        expectIndependence(kernel);
        expectSpecials(kernel, 0x7FA00001u, 0x7FE00001u, 0xFFC00000u);
    }
    for (auto kernel : {Kernels<double>{VmathSinCosHA_64f, VmathSinHA_64f, VmathCosHA_64f},
                        Kernels<double>{VmathSinCosLA_64f, VmathSinLA_64f, VmathCosLA_64f}}) {
        expectIndependence(kernel);
        expectSpecials(kernel, 0x7FF4000000000001ull, 0x7FFC000000000001ull, 0xFFF8000000000000ull);
    }
}

TEST(Trig, Magnitude) {
    constexpr double least = 0x1p-1074;
    // Squaring 3 * 2^600 overflows and squaring 3 * 2^-600 underflows, though both magnitudes are
    // plain doubles, so the kernels have to scale. Twice the smallest denormal gives 1.41 of it,
    // which rounds to 1. An infinite part outweighs a NaN in the other. A magnitude beyond DBL_MAX
    // becomes INFINITY with status 0.
    const struct { Zeq64fc z; double size; } cases[] = {
        {{3, -4}, 5}, {{0, 0}, 0}, {{-0., -0.}, 0}, {{3 * 0x1p600, 4 * 0x1p600}, 5 * 0x1p600},
        {{3 * 0x1p-600, 4 * 0x1p-600}, 5 * 0x1p-600}, {{3 * 0x1p-1070, 4 * 0x1p-1070}, 5 * 0x1p-1070},
        {{DBL_MAX, 0}, DBL_MAX}, {{DBL_MAX, DBL_MAX}, INFINITY}, {{1e308, 1e308}, 1.4142135623730951e308},
        {{least, 0}, least}, {{least, least}, least}, {{1e200, 1}, 1e200}, {{1, 1e-200}, 1},
        {{INFINITY, NAN}, INFINITY}, {{NAN, -INFINITY}, INFINITY}, {{-INFINITY, 1}, INFINITY},
        {{NAN, 1}, NAN}, {{1, NAN}, NAN}};
    std::mt19937_64 random(1);
    std::uniform_real_distribution<double> part(-1, 1), exponent(-900, 900);
    for (auto [kernel, largest] : {std::pair{&VmathMagnitudeLA_64fc, 1.2}, {&VmathMagnitudeHA_64fc, 0.51}}) {
        for (auto& [z, size] : cases)
            for (int i = 0; i < 3; i++) {
                // Each case stands at each of three places between elements of magnitude 5, and
                // the one after it is checked for harm.
                Zeq64fc v[3] = {{3, 4}, {3, 4}, {3, 4}};
                double y[3];
                v[i] = z;
                EXPECT_EQ(kernel(v, y, 3), 0);
                EXPECT_EQ(y[(i + 1) % 3], 5);
                if (isnan(size)) EXPECT_TRUE(isnan(y[i]));
                else EXPECT_EQ(y[i], size) << z.re << ", " << z.im;
            }
        double most = 0;
        for (int i = 0; i < 300000; i++) {
            // ldexp() takes a whole exponent, so the fraction of the random one is cut off. Both
            // parts share the unit, which keeps them near enough in size for both to matter.
            double unit = ldexp(1, exponent(random)), y;
            Zeq64fc z = {part(random) * unit, part(random) * unit};
            kernel(&z, &y, 1);
            // The squares reach about 2^1800, beyond a double, but the wider exponent of long
            // double on x86 holds them.
            most = std::max(most, unitsOff(y, sqrtl((long double)z.re * z.re + (long double)z.im * z.im)));
        }
        EXPECT_LE(most, largest);
    }
}
