// Designed filters by their response, and wherever the x87 unit had a say in them.
#include <cmath>
#include <complex>

#include "support.h"

namespace {

// Checks the FIR design functions by the gain of the taps they return, summed directly at
// frequencies given as fractions of the sampling rate, so that 0.5 is the highest. One test sweeps
// windows, lengths and band shapes, the next compares short filters with taps known from the sinc
// formula and checks sizes and errors. The last runs FIR, recursive and resampling designs twice,
// the second time with the x87 unit set to single precision, and wants the same bits.
double gain(const std::vector<double>& taps, double frequency) {
    std::complex<double> sum;
    for (size_t i = 0; i < taps.size(); i++) sum += taps[i] * std::polar(1.0, -2 * M_PI * frequency * i);
    return std::abs(sum);
}

}  // namespace

TEST(FIRDesign, PassesAndStopsItsBands) {
    struct Window { ZeqWinType type; double width, leak; };         // of the edge, times the length
    // Types -1 and 4 are held to the looser leak of a bare cut-off. KnownTapsAndChecks shows that
    // 4 leaves the sinc as it is.
    for (Window window : {Window{ZEQ_WIN_BARTLETT, 4, 0.06}, {ZEQ_WIN_BLACKMAN, 4, 0.001}, {ZEQ_WIN_HAMMING, 3, 0.003},
                          {ZEQ_WIN_HANN, 3, 0.008}, {-1, 2, 0.1}, {4, 2, 0.1}})
        for (int tapsLen : {101, 100}) {
            SCOPED_TRACE(testing::Message() << "window " << window.type << ", " << tapsLen << " taps");
            int size;
            ASSERT_EQ(zeqsFIRGenGetBufferSize(tapsLen, &size), ZEQ_OK);
            Guarded<Zeq8u> buffer(size);
            const double low = 0.13, high = 0.3, edge = window.width / tapsLen;
            auto check = [&](auto design, auto isPassed, double unit, int symmetry = 1) {
                for (int normal : {0, 1}) {
                    Guarded<double> dst(tapsLen, 3);
                    ASSERT_EQ(design(dst.data(), tapsLen, window.type, normal, buffer.data()), ZEQ_OK);
                    ASSERT_TRUE(dst.intact() && buffer.intact());
                    std::vector<double> taps = dst.values();
                    // The halves must mirror each other to the last bit, not just nearly.
                    for (int i = 0; i < tapsLen / 2; i++) ASSERT_EQ(taps[i], symmetry * taps[tapsLen - 1 - i]);
                    // With normal set, the gain is exactly 1 at one frequency: 0 for low-pass and
                    // band-stop, 0.5 for high-pass, the middle of the band for band-pass.
                    if (normal) {
                        ASSERT_NEAR(gain(taps, unit), 1, 1e-12);
                    }
                    for (double f = 0; f <= 0.5; f += 0.004) {
                        // Frequencies within edge of a cut-off belong to neither band. With an
                        // edge of 0.04 and a cut-off at 0.13, 0.12 is skipped because 0.08 and
                        // 0.16 fall on different sides.
                        if (isPassed(f - edge) != isPassed(f + edge)) continue;
                        // isPassed turns into a wanted gain of 1 or 0. Normalizing moves the whole
                        // response a little, so twice the leak is allowed.
                        ASSERT_NEAR(gain(taps, f), isPassed(f), window.leak * (normal + 1)) << f;
                    }
                }
            };
            auto below = [=](double f) { return f < high; };
            auto above = [=](double f) { return f >= high; };
            auto between = [=](double f) { return f >= low && f < high; };
            auto outside = [=](double f) { return f < low || f >= high; };
            // The rest are the arguments check passes: destination, length, window, normal and
            // buffer.
            check([=](auto... rest) { return zeqsFIRGenLowpass_64f(high, rest...); }, below, 0);
            // Symmetric taps of even number have no gain at 0.5, which a high-pass must pass, so
            // there the second half has the opposite sign.
            check([=](auto... rest) { return zeqsFIRGenHighpass_64f(high, rest...); }, above, 0.5,
                  tapsLen % 2 ? 1 : -1);
            check([=](auto... rest) { return zeqsFIRGenBandpass_64f(low, high, rest...); }, between, (low + high) / 2);
            // A band-stop must pass 0.5 as well, but its taps stay symmetric, so only odd lengths
            // are held to the ideal response.
            if (tapsLen % 2)
                check([=](auto... rest) { return zeqsFIRGenBandstop_64f(low, high, rest...); }, outside, 0);
        }
}

TEST(FIRDesign, KnownTapsAndChecks) {
    double taps[8];
    Zeq8u buffer[200];
    auto near = [&](std::vector<double> expected) {
        for (size_t i = 0; i < expected.size(); i++) EXPECT_NEAR(taps[i], expected[i], 1e-6) << i;
    };
    // The taps are sin(2 * pi * 0.25 * d) / (pi * d) for d from -2 to 2: 0.5 in the middle, 1 / pi
    // beside it and 0 at the ends.
    zeqsFIRGenLowpass_64f(0.25, taps, 5, 4, 0, buffer);
    near({0, 1 / M_PI, 0.5, 1 / M_PI, 0});
    // These are the low-pass taps for 0.5 - 0.25 with alternating signs. At d = 0.5 that is 0.7071
    // / 1.5708 = 0.450158.
    zeqsFIRGenHighpass_64f(0.25, taps, 6, 4, 0, buffer);
    near({-0.090032, -0.150053, 0.450158, -0.450158, 0.150053, 0.090032});
    zeqsFIRGenBandstop_64f(0.1, 0.3, taps, 6, 4, 0, buffer);
    auto sinc = [](double f, double d) { return std::sin(2 * M_PI * f * d) / (M_PI * d); };
    for (int i = 0; i < 6; i++) {
        // Six taps centre on 2.5, so the distance is never 0 and sinc needs no special case.
        const double at = i - 2.5;
        EXPECT_NEAR(taps[i], sinc(0.5, at) + sinc(0.1, at) - sinc(0.3, at), 1e-12);
    }
    // The square of 1e-170 underflows to 0 and the inverse of 1e-315 overflows. Across five taps
    // so slow a wave is flat, so a gain of 1 makes each 0.2.
    for (double narrow : {1e-170, 1e-315}) {        // their gain has no square, and perhaps no inverse
        zeqsFIRGenLowpass_64f(narrow, taps, 5, 4, 1, buffer);
        near({0.2, 0.2, 0.2, 0.2, 0.2});
        zeqsFIRGenBandpass_64f(narrow, 2 * narrow, taps, 5, 4, 1, buffer);
        near({0.2, 0.2, 0.2, 0.2, 0.2});
    }

    int size;
    EXPECT_EQ(zeqsFIRGenGetBufferSize(5, &size), ZEQ_OK);
    EXPECT_EQ(size, 80);
    zeqsFIRGenGetBufferSize(8, &size);
    EXPECT_EQ(size, 112);
    EXPECT_EQ(zeqsFIRGenGetBufferSize(4, &size), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsFIRGenGetBufferSize(INT32_MAX, &size), ZEQ_ERR_LENGTH);
    // The frequency and the length are wrong too, so null is reported first.
    EXPECT_EQ(zeqsFIRGenLowpass_64f(0, taps, 4, 0, 0, nullptr), ZEQ_ERR_NULL);
    for (double f : {0.0, 0.5, -1.0, (double)NAN}) {
        EXPECT_EQ(zeqsFIRGenLowpass_64f(f, taps, 5, 0, 0, buffer), ZEQ_ERR_LENGTH);
        EXPECT_EQ(zeqsFIRGenBandpass_64f(0.1, f, taps, 5, 0, 0, buffer), ZEQ_ERR_LENGTH);
    }
    EXPECT_EQ(zeqsFIRGenBandstop_64f(0.3, 0.3, taps, 5, 0, 0, buffer), ZEQ_ERR_LENGTH);
}

// Some graphics libraries leave the x87 unit with the precision of a float.
TEST(Design, KeepsItsPrecision) {
    std::vector<Zeq8u> work(1 << 15);
    // Both specs share the work memory, which works because each design fills its own anew before
    // reading it.
    auto ratio = (ResamplePolyphaseFixedSpec*)work.data();
    auto any = (ResamplePolyphaseSpec*)work.data();
    auto check = [&](const char* name, auto design) {
        SCOPED_TRACE(name);
        // All 100 elements are compared, so those a design leaves alone have to start equal.
        double taps[2][100] = {};
        unsigned short before, after, single = 0x007F;
        ASSERT_EQ(design(taps[0]), ZEQ_OK);
        __asm__ volatile("fnstcw %0\n\tfldcw %1" : "=m"(before) : "m"(single) : "memory");
        // No assertion may stand between the two control word changes: a failing one would return
        // and leave single precision set for the tests after it. The second change also reads the
        // word back, to show that the design restored it.
        ZeqStatus status = design(taps[1]);
        __asm__ volatile("fnstcw %0\n\tfldcw %1" : "=m"(after) : "m"(before) : "memory");
        ASSERT_EQ(status, ZEQ_OK);
        ASSERT_EQ(after, single);
        ASSERT_TRUE(sameBits(std::vector(taps[0], taps[0] + 100), std::vector(taps[1], taps[1] + 100)));
    };
    for (int len : {99, 100}) {
        check("low-pass", [&](double* taps) {
            return zeqsFIRGenLowpass_64f(0.13, taps, len, ZEQ_WIN_HANN, 1, work.data());
        });
        check("high-pass", [&](double* taps) {
            return zeqsFIRGenHighpass_64f(0.13, taps, len, ZEQ_WIN_BLACKMAN, 1, work.data());
        });
        check("band-pass", [&](double* taps) {
            return zeqsFIRGenBandpass_64f(0.13, 0.3, taps, len, ZEQ_WIN_HAMMING, 1, work.data());
        });
        check("band-stop", [&](double* taps) {
            return zeqsFIRGenBandstop_64f(0.13, 0.3, taps, len, ZEQ_WIN_BARTLETT, 0, work.data());
        });
    }
    for (ZeqIIRDesignType type : {zeqDesignButterworth, zeqDesignChebyshevI}) {
        check("recursive low-pass", [&](double* taps) {
            return zeqsIIRGenLowpass_64f(0.13, 1, 8, taps, type, work.data());
        });
        check("recursive high-pass", [&](double* taps) {
            return zeqsIIRGenHighpass_64f(0.13, 1, 7, taps, type, work.data());
        });
    }
    check("ratio", [&](double* taps) {
        ZeqStatus status = zeqsResamplePolyphaseFixedInit_32f(2, 3, 60, 0.9f, 9, ratio, ZEQ_HINT_ACCURATE);
        zeqsResamplePolyphaseGetFixedFilter_32f((float*)taps, 64, 3, ratio);
        return status;
    });
    // These taps are seen through their effect: the filter is run over a single 1 among zeros, and
    // the output is compared instead.
    check("any factor", [&](double* taps) {
        ZeqStatus status = zeqsResamplePolyphaseInit_32f(20, 50, 0.9f, 9, any, ZEQ_HINT_ACCURATE);
        float x[61] = {};
        x[30] = 1;
        double time = 0;
        int written;
        zeqsResamplePolyphase_32f(x + 20, 20, (float*)taps, 3.3, 1, &time, &written, any);
        return status;
    });
}
