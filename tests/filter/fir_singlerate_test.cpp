// Single-rate filters.
#include "fir_support.h"

namespace {

// Builds a stream that is ready to run at one result for each sample: asks for the sizes, sets up
// guarded blocks of just those sizes and lets init fill the spec. The delay lines stay empty here,
// since FIRStream::run sets them up from the signal at each call.
template <class Kind, class Init>
FIRStream<Kind> make(Kind kind, Init init, const std::vector<typename Kind::T>& taps, ZeqAlgType algType) {
    FIRStream<Kind> stream{kind, {}};
    int specSize, bufSize;
    // EXPECT and not ASSERT, as ASSERT can only stand in a function that returns void.
    EXPECT_EQ(zeqsFIRSRGetSize(taps.size(), kind.type, &specSize, &bufSize), ZEQ_OK);
    stream.spec = Guarded<Zeq8u>(specSize, 3), stream.buffer = Guarded<Zeq8u>(bufSize, 1);
    EXPECT_EQ(init(taps.data(), taps.size(), algType, (FIRSRSpec*)stream.spec.data()), ZEQ_OK);
    // FIRStream::run looks at the guards of the buffer, the samples and the delay lines but not at
    // those of the spec, so a write past specSize shows only here.
    EXPECT_TRUE(stream.spec.intact());
    return stream;
}

}  // namespace

// Small integers and multiples of 1/4 leave nothing to round on the direct way; 16-bit results pass their range,
// and many are halves.
TEST(FIRSR, IsTheSumOfProducts) {
    // The parentheses around the lambda keep the commas in its body from splitting the macro's
    // arguments.
    FOR_EVERY_FILTER(FIRSR, ([]<class Kind>(Kind kind, auto init) {
        using S = typename Kind::S;
        for (int n : {1, 2, 3, 4, 8, 31, 33, 100})
            for (int most : {1, 7, 1000}) {
                SCOPED_TRACE(testing::Message() << n << " taps, pieces to " << most);
                // Taps reach 15 and samples 1000, so 100 complex products add up to 3,000,000 at
                // most in either part, or 12,000,000 quarters. That is below 2^24, so even single
                // precision holds each sum exactly.
                auto taps = multiples<typename Kind::T>(n, 60, 0.25, n);
                auto signal = multiples<S>(n - 1 + 300, 1000, 1, most);
                std::vector<S> expected;
                for (Exact y : filtered(signal, n - 1, taps)) expected.push_back(stored<S>(y));
                auto stream = make(kind, init, taps, ZEQ_ALG_DIRECT);
                ASSERT_TRUE(sameValues(expected, stream.run(signal, n - 1, most)));
            }
    }));
}

// Through the transform, an error is small against the largest results.
TEST(FIRSR, IsTheSameThroughTheTransform) {
    FOR_EVERY_FILTER(FIRSR, ([]<class Kind>(Kind kind, auto init) {
        using S = typename Kind::S;
        const bool isSingle = kind.type == ZEQ_TYPE_32F || kind.type == ZEQ_TYPE_32FC;
        // The integer kinds have single-precision taps but are allowed no error, as their results
        // are compared after rounding.
        const double precision = Kind::integers ? 0 : isSingle ? 1e-6 : 1e-15;
        for (ZeqAlgType algType : {ZEQ_ALG_FFT, ZEQ_ALG_AUTO})
            for (int n : {1, 7, 17, 64})
                for (int most : {13, 300, 1000}) {
                    SCOPED_TRACE(testing::Message() << n << " taps, pieces to " << most);
                    auto taps = multiples<typename Kind::T>(n, 60, 0.25, n);
                    // Enough for two full pieces and some shorter ones: with `most` at 13, run
                    // cuts the 39 samples into 13, 13, 10 and 3.
                    auto signal = multiples<S>(n - 1 + 3 * most, 1000, 1, most);
                    auto expected = filtered(signal, n - 1, taps);
                    // 15000 is the largest tap times the largest sample. With 64 taps the bound is
                    // 0.12 in single precision and 1.2e-10 in double.
                    const double bound = precision * 15000 * sqrt(n);
                    auto actual = make(kind, init, taps, algType).run(signal, n - 1, most);
                    for (size_t i = 0; i < expected.size(); i++)
                        ASSERT_LE(std::abs(exact(stored<S>(expected[i])) - exact(actual[i])), bound) << i;
                }
    }));
}

// The last taps and samples that go the direct way of themselves, for each type of taps.
TEST(FIRSR, ChoosesTheFasterWay) {
    struct Last { ZeqDataType type; int taps, samples; };
    for (Last last : {Last{ZEQ_TYPE_32F, 61, 255}, Last{ZEQ_TYPE_32FC, 16, 255}, Last{ZEQ_TYPE_64F, 47, 383},
                      Last{ZEQ_TYPE_64FC, 17, 255}})
        FOR_EVERY_FILTER(FIRSR, ([&]<class Kind>(Kind kind, auto init) {
            // Leaves this kind, not the test. A row goes by the type of the taps, so 32F covers
            // samples of both 32f and 16s.
            if (kind.type != last.type) return;
            // For 32f taps the turns are 61 taps and 255 samples, 62 and 255, 61 and 256, 62 and
            // 256. Only the last, past both limits, goes through the transform.
            for (int i = 0; i < 4; i++) {
                const int n = last.taps + i % 2, len = last.samples + i / 2;
                // Multiples of 1e-7 are not exact in binary, so with float results the two ways
                // round differently and the bits tell which one ran.
                auto taps = multiples<typename Kind::T>(n, 1000000, 1e-7, n);
                auto signal = multiples<typename Kind::S>(n - 1 + len, 30000, Kind::integers ? 1 : 1.1, n);
                // Pieces of `len` make the whole signal one call, so the choice is made for `len`
                // samples and not for a shorter piece.
                auto run = [&](ZeqAlgType way) { return make(kind, init, taps, way).run(signal, n - 1, len); };
                auto chosen = i == 3 ? ZEQ_ALG_FFT : ZEQ_ALG_DIRECT, other = i == 3 ? ZEQ_ALG_DIRECT : ZEQ_ALG_FFT;
                EXPECT_TRUE(sameBits(run(chosen), run(ZEQ_ALG_AUTO))) << n << " taps, " << len << " samples";
                // Float results of the other way must differ, or the line above would prove
                // nothing. 16-bit results round to the same values either way, so they say nothing
                // about the choice.
                EXPECT_EQ(Kind::integers, (bool)sameBits(run(other), run(ZEQ_ALG_AUTO)));
            }
        }));
}

// The bits of a direct result depend on its own samples alone.
TEST(FIRSR, GivesTheSameBitsHoweverASignalIsSplit) {
    FOR_EVERY_FILTER(FIRSR, ([]<class Kind>(Kind kind, auto init) {
        using S = typename Kind::S;
        for (int n : {3, 40}) {
            auto taps = multiples<typename Kind::T>(n, 1000000, 1e-7, n);
            auto signal = multiples<S>(n - 1 + 4500, 30000, Kind::integers ? 1 : 1.1, n);
            auto stream = make(kind, init, taps, ZEQ_ALG_DIRECT);
            // One piece, out of place. Each run loads the delay lines afresh, so the same stream
            // can serve again for every split.
            auto whole = stream.run(signal, n - 1, 4500);
            // With 40 taps, pieces of at most 9 are shorter than the delay line of 39, so older
            // samples must move along in it and not just be replaced.
            ASSERT_TRUE(sameBits(whole, stream.run(signal, n - 1, 9)));
            ASSERT_TRUE(sameBits(whole, stream.run(signal, n - 1, 60)));
            ASSERT_TRUE(sameBits(whole, stream.run(signal, n - 1, 2250))) << "in place, in blocks";

            // Nor does an infinity or a NaN reach any other.
            if constexpr (!Kind::integers) {
                signal[1000] = from<S>(INFINITY, 0), signal[2000] = from<S>(NAN, 0);
                auto disturbed = stream.run(signal, n - 1, 4500);
                for (int i = 0; i < 4500; i++) {
                    const int at = i + n - 1;
                    // A result takes in the samples from at - n + 1 to at. With 3 taps, the
                    // infinity at 1000 meets the results at 1000, 1001 and 1002, which are i = 998
                    // to 1000.
                    const bool meets = (at >= 1000 && at < 1000 + n) || (at >= 2000 && at < 2000 + n);
                    ASSERT_EQ(!meets, isFinite(exact(disturbed[i]))) << i;
                }
            }
        }
    }));
}

// Several calls here have two faults at once, and the status tells which one is checked first.
TEST(FIRSR, KeepsItsSizesAndRefusesBadArguments) {
    int a, b;
    EXPECT_EQ(zeqsFIRSRGetSize(1, ZEQ_TYPE_32F, &a, &b), ZEQ_OK);
    EXPECT_EQ(a, 359);
    EXPECT_EQ(b, 32848);
    a = b = 7;
    EXPECT_EQ(zeqsFIRSRGetSize(0, ZEQ_TYPE_16S, nullptr, &b), ZEQ_ERR_LENGTH);
    // The type is that of the taps, so 16S is refused although there are filters for 16-bit
    // samples.
    EXPECT_EQ(zeqsFIRSRGetSize(1, ZEQ_TYPE_16S, nullptr, &b), ZEQ_ERR_DATA_TYPE);
    EXPECT_EQ(zeqsFIRSRGetSize(1, ZEQ_TYPE_32F, &a, nullptr), ZEQ_ERR_NULL);
    // Sizes are ints: 2^28 taps of 16 bytes take 2^32 bytes, which would wrap to 0 in 32 bits.
    for (int tapsLen : {1 << 25, 1 << 28, INT_MAX})
        for (ZeqDataType type : {ZEQ_TYPE_32FC, ZEQ_TYPE_64F, ZEQ_TYPE_64FC})
            EXPECT_EQ(zeqsFIRSRGetSize(tapsLen, type, &a, &b), ZEQ_ERR_LENGTH);
    // The refused calls that were given `a` have left it alone.
    EXPECT_EQ(a, 7);

    FOR_EVERY_FILTER(FIRSR, ([]<class Kind>(Kind kind, auto init) {
        using S = typename Kind::S;
        using T = typename Kind::T;
        std::vector<T> taps = {from<T>(1, 0)};
        S x[4] = {}, y[4] = {};
        Zeq8u buffer[40000];
        FIRSRSpec* spec = (FIRSRSpec*)buffer;
        EXPECT_EQ(init(nullptr, 0, 3, nullptr), ZEQ_ERR_LENGTH);
        // Algorithm 3 is a fault as well, so null pointers are found before it.
        EXPECT_EQ(init(nullptr, 1, 3, spec), ZEQ_ERR_NULL);
        EXPECT_EQ(init(taps.data(), 1, 3, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(init(taps.data(), 1, 3, spec), ZEQ_ERR_ALGORITHM);
        EXPECT_EQ(init(taps.data(), 1, 0x100, spec), ZEQ_ERR_ALGORITHM);
        EXPECT_EQ(init(taps.data(), INT_MAX, 0, spec), ZEQ_ERR_LENGTH);

        auto stream = make(kind, init, taps, ZEQ_ALG_DIRECT);
        spec = (FIRSRSpec*)stream.spec.data();
        EXPECT_EQ(kind.run(x, y, 0, nullptr, nullptr, nullptr, buffer), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.run(nullptr, y, 1, spec, nullptr, nullptr, buffer), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.run(x, nullptr, 1, spec, nullptr, nullptr, buffer), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.run(x, y, 1, spec, nullptr, nullptr, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.run(x, y, 0, spec, nullptr, nullptr, buffer), ZEQ_ERR_LENGTH);
        // Samples of 16s are left out: were the length accepted, the filter would run far past the
        // four elements of x.
        if (sizeof(S) > 2) {
            EXPECT_EQ(kind.run(x, y, INT_MAX, spec, nullptr, nullptr, buffer), ZEQ_ERR_LENGTH);
        }
    }));
}
