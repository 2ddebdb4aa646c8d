// Sine, cosine, arctangent and magnitude: the errors that vmath.h states, and what is out of the ordinary.
#include "vmath/accuracy.h"

#include <float.h>

using namespace zeq;

TEST(Trig, ArctangentErrors) {
    expectAccuracy<float>({{KERNEL(AtanLA_32f), atanl, 1.2, {{0, FLT_MAX}, {-0.3f, -4}}},
                           {KERNEL(AtanHA_32f), atanl, 0.51, {{0, FLT_MAX}, {-0.3f, -4}}}});
    expectAccuracy<double>({{KERNEL(AtanLA_64f), atanl, 1.2, {{0, DBL_MAX}, {-0.3, -4}}}});
}

// Of doubles that are small, near, far and as far as they go.
TEST(Trig, ErrorsOfDoubles) {
    for (unsigned mode = 0; mode < 4; mode++) {
        double mostLA = 0, mostHA = 0;
        for (auto [from, to] : {std::pair{1e-9, 0.7}, {-0.7, -10.}, {10., 6400.}, {-6400., -0x1p30}, {0x1p30, DBL_MAX}}) {
            std::vector<double> x = spread(from, to, mode ? 20000 : 200000), sine(x.size()), cosine(x.size());
            std::vector<double> fastSine = sine, fastCosine = sine;
            unsigned before = _mm_getcsr();
            _mm_setcsr(before | mode << 13);
            VmathSinCosHA_64f(x.data(), sine.data(), cosine.data(), x.size());
            VmathSinCosLA_64f(x.data(), fastSine.data(), fastCosine.data(), x.size());
            _mm_setcsr(before);
            for (size_t i = 0; i < x.size(); i++) {
                long double s = sinl(x[i]), c = cosl(x[i]);
                mostHA = std::max({mostHA, unitsOff(sine[i], s), unitsOff(cosine[i], c)});
                mostLA = std::max({mostLA, unitsOff(fastSine[i], s), unitsOff(fastCosine[i], c)});
            }
        }
        EXPECT_LE(mostHA, mode ? 1.55 : 0.55) << "rounding mode " << mode;
        EXPECT_LE(mostLA, mode ? 3 : 2) << "rounding mode " << mode;
    }
}

// Every single float with a sine of its own, beside the doubles.
TEST(Trig, ErrorsOfFloats) {
    constexpr int n = 1 << 14;
    std::vector<float> x(n), sine(n), cosine(n), fastSine(n), fastCosine(n);
    std::vector<double> wide(n), s(n), c(n);
    auto off = [](float y, double exact) {          // unitsOff() for a normal y, in a hurry
        Zeq32u power;
        memcpy(&power, &y, 4);
        power &= 0x7F800000;
        float unit;
        memcpy(&unit, &power, 4);
        return fabs(y - exact) * 0x1p23 / unit;
    };
    double mostLA = 0, mostHA = 0;
    for (Zeq32u first = 0x39000000; first < 0x7F800000; first += first < 0x45C80000 ? n : 1000 * n) {
        for (int i = 0; i < n; i++) {
            Zeq32u bits = first + i;
            memcpy(&x[i], &bits, 4);
            wide[i] = x[i];
        }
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
