// Tones against the exact sine.
#include <cfenv>
#include <cmath>

#include "numbers.h"
#include "support.h"

namespace {

using Real = long double;
// Rates count cycles per sample, so a product of rate and n is turned into an angle with this.
constexpr Real fullTurn = 6.28318530717958647692528676655900577L;

// Gives the typed tests one name for the function of an element type, with its magnitude and phase
// types. The primary template has no body, so a type that isn't listed below fails to compile.
template <class T> struct ToneOf;
#define TONE_OF(T, M, P)                                                              \
    template <> struct ToneOf<Zeq##T> {                                               \
        using Magnitude = M;                                                          \
        using Phase = P;                                                              \
        static ZeqStatus call(Zeq##T* dst, int len, M magn, P rate, P* phase, ZeqHint hint) { \
            return zeqsTone_##T(dst, len, magn, rate, phase, hint);                   \
        }                                                                             \
    };
// Complex tones take a single real magnitude, and the integer ones keep rate and phase in float.
TONE_OF(16s, Zeq16s, Zeq32f) TONE_OF(16sc, Zeq16s, Zeq32f)
TONE_OF(32f, Zeq32f, Zeq32f) TONE_OF(32fc, Zeq32f, Zeq32f)
TONE_OF(64f, Zeq64f, Zeq64f) TONE_OF(64fc, Zeq64f, Zeq64f)

template <class T> class Tone : public testing::Test {
public:
    using Part = typename PartOf<T>::type;
    using Magnitude = typename ToneOf<T>::Magnitude;
    using Phase = typename ToneOf<T>::Phase;
    // 1 for real tones, 2 for complex ones, whose second part is the sine.
    static constexpr int parts = sizeof(T) / sizeof(Part);
    static constexpr bool isInteger = std::is_integral_v<Part>;

    // Checks element n of a tone, given the first phase.
    static void expectSample(const T& sample, Real magnitude, Real rate, Real phase, Zeq64s n, ZeqHint hint,
                             Real places = 6) {
        // The product is rounded; fmal computes rate * n - turns with a single rounding and so
        // recovers what was lost.
        Real turns = rate * n, lost = fmal(rate, n, -turns);
        // Whole turns are dropped before the multiplication by 2 pi, so the error of the angle
        // doesn't grow with n: 1234.5 turns count as 0.5. The lost part is added after that, when
        // the remainder is small enough not to swallow it.
        Real angle = phase + (turns - (Zeq64s)turns + lost) * fullTurn;
        for (int part = 0; part < parts; part++) {
            Real exact = magnitude * (part ? sinl(angle) : cosl(angle)), value = ((const Part*)&sample)[part];
            // Unless the hint is FAST, integers are truncated. For an exact 3.7 the value 3 gives
            // -0.7 + 0.5 = -0.2 and passes, while 4 gives 0.8 and fails.
            if (isInteger && hint != ZEQ_HINT_FAST)
                ASSERT_LE(fabsl(value - exact - (exact < 0 ? 0.5L : -0.5L)), 0.5L + 1e-10L) << n;
            else {
                // The allowance follows the magnitude rather than the sample, as samples near a
                // zero crossing are tiny but carry errors of the same size. FAST integers may be
                // off by half a unit and a little more.
                Real place = isInteger ? 0.51L : magnitude * std::numeric_limits<Part>::epsilon() * places;
                ASSERT_LE(fabsl(value - exact), place) << "sample " << n << " of rate " << rate;
            }
        }
    }
};
using Types = testing::Types<Zeq16s, Zeq16sc, Zeq32f, Zeq32fc, Zeq64f, Zeq64fc>;
TYPED_TEST_SUITE(Tone, Types);

}  // namespace

TYPED_TEST(Tone, IsTheSine) {
    using T = TypeParam;
    using P = typename TestFixture::Phase;
    Fence fence;
    for (ZeqHint hint : {ZEQ_HINT_NONE, ZEQ_HINT_FAST, ZEQ_HINT_ACCURATE})
        for (P rate : {P(0), P(1e-9), P(0.01), P(0.25), P(1) / 3, P(0.49999), P(0.77)}) {
            // Real tones take rates below 0.5 and complex ones below 1, so 0.77 is for complex
            // tones alone.
            if (rate >= 0.5 && TestFixture::parts == 1) continue;
            for (int len : {1, 2, 3, 4, 5, 7, 8, 9, 15, 17, 31, 255, 256, 257, 300, 600}) {
                // At most 12 * 0.48 = 5.76, still within a turn.
                const P first = P(len % 13 * 0.48);
                P phase = first;
                T* dst = len % 2 ? fence.atStart<T>() : fence.atEnd<T>(len);
                ASSERT_EQ(ToneOf<T>::call(dst, len, 30000, rate, &phase, hint), ZEQ_OK);
                // Short tones are checked at each sample, longer ones in steps: every 16th of 600.
                for (int n = 0; n < len; n += 1 + len / 40)
                    TestFixture::expectSample(dst[n], 30000, rate, first, n, hint);
                Real next = first + rate * (Real)len * fullTurn;
                next -= floorl(next / fullTurn) * fullTurn;
                Real error = fabsl(phase - next);
                // The distance is taken around the circle, since rounding may leave the phase on
                // the other side of a full turn.
                EXPECT_LE(std::min(error, fullTurn - error), 4 * std::numeric_limits<P>::epsilon()) << phase;
                // A phase below 0 would be refused by the next call.
                EXPECT_GE(phase, 0);
            }
        }
}

TYPED_TEST(Tone, StaysInPhase) {
    using T = TypeParam;
    using P = typename TestFixture::Phase;
    // Within one call.
    const int veryLong = (TestFixture::isInteger ? 2'000'000 : 10'000'000) / TestFixture::parts;
    std::vector<T> samples(veryLong);
    const P rate = P(0.123456789);
    P phase = 1;
    ASSERT_EQ(ToneOf<T>::call(samples.data(), veryLong, 1000, rate, &phase, ZEQ_HINT_FAST), ZEQ_OK);
    // The wide step samples the tone from its start to near its end, enough to show a drift that
    // builds up with n.
    for (int n = 0; n < veryLong; n += 99'991)
        TestFixture::expectSample(samples[n], 1000, rate, 1, n, ZEQ_HINT_FAST);

    // Over many calls, as far as their phases can tell.
    phase = 1;
    Zeq64s n = 0;
    for (int call = 0; call < 1000; call++) {
        // 7 and 100 share no factor, so each length from 1 to 100 comes up once in a hundred
        // calls: 1, 8, 15 and so on.
        const int len = 1 + call * 7 % 100;
        ASSERT_EQ(ToneOf<T>::call(samples.data(), len, 1000, rate, &phase, ZEQ_HINT_FAST), ZEQ_OK);
        // Each call hands on a rounded phase, so the allowance grows by 2 places per call, from 6
        // to 2004. For integer tones the status alone is checked here.
        if (!TestFixture::isInteger)
            TestFixture::expectSample(samples[len - 1], 1000, rate, 1, n + len - 1, ZEQ_HINT_FAST, 6 + 2 * call);
        // n counts the samples of the earlier calls, so the expectation runs on from the very
        // first phase and not from the one handed over.
        n += len;
    }
}

TYPED_TEST(Tone, RefusesBadArguments) {
    using T = TypeParam;
    using P = typename TestFixture::Phase;
    using M = typename TestFixture::Magnitude;
    // The lowest rate that is too high.
    constexpr P top = TestFixture::parts == 1 ? 0.5 : 1;
    T x[2] = {};
    struct Case { ZeqStatus status; T* dst; int len; M magnitude; P rate, phase; };
    // Rows with several faults fix the order of the checks: magnitude, frequency, phase, null
    // pointer, length.
    for (const Case& c : std::vector<Case>{
             {ZEQ_ERR_TONE_MAGNITUDE, nullptr, 0, 0, -1, -1}, {ZEQ_ERR_TONE_MAGNITUDE, x, 2, -1, 0, 0},
             {ZEQ_ERR_TONE_FREQUENCY, nullptr, 0, 1, top, -1}, {ZEQ_ERR_TONE_FREQUENCY, x, 2, 1, P(-1e-9), 0},
             {ZEQ_ERR_TONE_PHASE, nullptr, 0, 1, 0, P(-1e-9)}, {ZEQ_ERR_TONE_PHASE, x, 2, 1, 0, P(6.2831855)},
             {ZEQ_ERR_NULL, nullptr, 0, 1, 0, 0},
             {ZEQ_ERR_LENGTH, x, 0, 1, 0, 0}, {ZEQ_ERR_LENGTH, x, -1, 1, 0, 0}}) {
        P phase = c.phase;
        EXPECT_EQ(ToneOf<T>::call(c.dst, c.len, c.magnitude, c.rate, &phase, ZEQ_HINT_FAST), c.status);
        // The phase must come back untouched from a refused call.
        EXPECT_EQ(phase, c.phase);
    }
    // A null phase pointer comes before the other faults, magnitude included.
    EXPECT_EQ(ToneOf<T>::call(nullptr, 0, 0, -1, nullptr, ZEQ_HINT_FAST), ZEQ_ERR_NULL);
}

TEST(ToneOfFloats, ReachesTheLargestMagnitude) {
    // These are the top of the float range, where a sum or product that briefly exceeds the
    // magnitude would become infinite. Samples are divided by the magnitude to be compared near 1.
    for (Zeq32f magnitude : {0x1p126f, 0x1p127f, std::numeric_limits<float>::max()}) {
        Zeq32f phase = 0, x[1000];
        ASSERT_EQ(zeqsTone_32f(x, 1000, magnitude, 0.005f, &phase, ZEQ_HINT_FAST), ZEQ_OK);
        for (int n = 0; n < 1000; n++)
            ASSERT_NEAR(x[n] / magnitude, cos(n * (double)0.005f * (double)fullTurn), 1e-6) << n;
    }
}

TEST(ToneOfIntegers, RoundsByTheCallersModeOrTowardZero) {
    for (int mode : {FE_TONEAREST, FE_DOWNWARD, FE_UPWARD, FE_TOWARDZERO}) {
        Zeq16s fast[300], accurate[300];
        float phase = 0;
        fesetround(mode);
        zeqsTone_16s(fast, 300, 32767, 0.0123f, &phase, ZEQ_HINT_FAST);
        phase = 0;
        zeqsTone_16s(accurate, 300, 32767, 0.0123f, &phase, ZEQ_HINT_ACCURATE);
        for (int n = 0; n < 300; n++) {
            double exact = 32767 * cos(n * (double)0.0123f * (double)fullTurn);
            // The rounding of nearbyint follows the mode set above. A hundredth to either side
            // lets a value close to a rounding boundary go either way.
            EXPECT_GE(fast[n], nearbyint(exact - 0.01));
            EXPECT_LE(fast[n], nearbyint(exact + 0.01));
            // The cast truncates in each mode: under FE_UPWARD an exact 3.2 gives 4 in fast but 3
            // here.
            EXPECT_EQ(accurate[n], (int)exact);
        }
        fesetround(FE_TONEAREST);
    }
    // Full scale, and nothing wraps round.
    std::vector<Zeq16s> x(2'000'000);
    float phase = 0;
    zeqsTone_16s(x.data(), x.size(), 32767, 0.4999999f, &phase, ZEQ_HINT_ACCURATE);
    // At a rate just below one half, neighbours are nearly opposite and their sum stays near 0. If
    // 32767 wrapped to -32768 beside -32767, the sum would be -65535.
    for (size_t n = 1; n < x.size(); n++) ASSERT_LT(abs(x[n] + x[n - 1]), 2) << n;
}
