// Adaptive and sparse filters.
#include <algorithm>
#include <cmath>

#include "numbers.h"
#include "support.h"

namespace {

// Binds the functions for each sample type to common names, so adapts() is written once. Other
// types have no definition and fail to compile.
template <class T> struct LMS;
#define LMS_OF(code, T)                                                                                          \
    template <> struct LMS<T> {                                                                                  \
        static constexpr auto size = zeqsFIRLMSGetStateSize##code;                                               \
        static constexpr auto init = zeqsFIRLMSInit##code;                                                       \
        static constexpr auto filter = zeqsFIRLMS##code;                                                         \
        static constexpr auto getTaps = zeqsFIRLMSGetTaps##code;                                                 \
        static constexpr auto getDelay = zeqsFIRLMSGetDlyLine##code;                                             \
        static constexpr auto setDelay = zeqsFIRLMSSetDlyLine##code;                                             \
    };
// The first argument is pasted to the names as it is, so it brings its own underscore where the
// name has one.
LMS_OF(_32f, Zeq32f)
LMS_OF(32f_16s, Zeq16s)

// The rule in double precision. The signal begins with the delay line.
template <class T> void learn(std::vector<double>& taps, const std::vector<T>& signal, const std::vector<T>& ref,
                              std::vector<double>& out, double mu) {
    const int tapsLen = taps.size();
    for (size_t i = 0; i < ref.size(); i++) {
        double y = 0;
        // The first tap meets the newest sample. With 4 taps the first output uses samples 4, 3, 2
        // and 1, so signal[0] never counts.
        for (int k = 0; k < tapsLen; k++) y += taps[k] * signal[tapsLen + i - k];
        out.push_back(y);
        // All taps move by the same error, taken from the output before any of them changed.
        for (int k = 0; k < tapsLen; k++) taps[k] += 2 * mu * (ref[i] - y) * signal[tapsLen + i - k];
    }
}

template <class T> void adapts(double scale) {
    using F = LMS<T>;
    // The lengths include both sides of 80 taps, where the reported index of the delay line begins
    // to behave differently.
    for (int tapsLen : {1, 2, 3, 4, 7, 8, 9, 13, 32, 79, 80, 83}) {
        const int len = tapsLen == 13 ? 5000 : 300;      // beyond what a state has room for
        // Dividing by the square of the scale and by the number of taps keeps the learning equally
        // fast for loud signals and long filters, so it doesn't run away.
        const float mu = 0.2 / scale / scale / tapsLen;
        std::vector<T> signal = noise<T>(tapsLen + len, 1, scale), ref = noise<T>(len, 2, scale);
        std::vector<Zeq32f> taps = noise<Zeq32f>(tapsLen, 3, 1);
        std::vector<double> exactTaps(taps.begin(), taps.end()), exact;
        learn(exactTaps, signal, ref, exact, mu);

        // In one call and in pieces; the delay line begins anywhere in its ring.
        std::vector<T> first;
        std::vector<Zeq32f> firstTaps(tapsLen);
        // Pieces grow as 1, 2, 3 and so on up to `most`, and then the rest goes in one call. So 0
        // means a single call, and 1 means one sample and then all others.
        for (int most : {0, 1, 50}) {
            SCOPED_TRACE(testing::Message() << tapsLen << " taps, pieces to " << most);
            int size, index = tapsLen / 3;
            ASSERT_EQ(F::size(tapsLen, 0, &size), ZEQ_OK);
            Guarded<Zeq8u> block(size, 1);
            std::vector<T> delay(tapsLen), got(tapsLen);
            // The oldest sample stands at index, and the newer ones follow, wrapping round at the
            // end.
            for (int i = 0; i < tapsLen; i++) delay[(index + i) % tapsLen] = signal[i];
            FIRLMSState* state;
            ASSERT_EQ(F::init(&state, taps.data(), tapsLen, delay.data(), index, block), ZEQ_OK);
            int gotIndex;
            ASSERT_EQ(F::getDelay(state, got.data(), &gotIndex), ZEQ_OK);
            ASSERT_TRUE(got == delay && gotIndex == index);

            // The reference and the output share one buffer, so each reference sample must be read
            // before its output is written.
            Guarded<T> src(std::vector<T>(signal.begin() + tapsLen, signal.end()), 1), both(ref, 3);
            for (int i = 0, piece = 1; i < len; i += piece++) {
                if (piece > most || piece > len - i) piece = len - i;
                ASSERT_EQ(F::filter(src + i, both + i, both + i, piece, mu, state), ZEQ_OK);
            }
            ASSERT_TRUE(block.intact() && both.intact());
            // The first round, done in a single call, sets the pattern. The rounds in pieces must
            // match it to the bit, in both outputs and taps.
            if (first.empty()) first = both.values(), F::getTaps(state, firstTaps.data());
            ASSERT_TRUE(sameBits(first, both.values()));
            std::vector<Zeq32f> gotTaps(tapsLen);
            ASSERT_EQ(F::getTaps(state, gotTaps.data()), ZEQ_OK);
            ASSERT_TRUE(sameBits(firstTaps, gotTaps));
            // Integers may be off by their rounding and a little more. For floats the allowance
            // grows with the number of taps, as the rounding errors do.
            for (int i = 0; i < len; i++)
                ASSERT_NEAR(both[i], std::clamp(exact[i], -32768.0, 32767.0),
                            sizeof(T) == 2 ? 0.51 : 1e-5 * tapsLen) << i;

            F::getDelay(state, got.data(), &gotIndex);
            // Below 80 taps the line comes back starting at 0. From 80 on the index has moved on
            // by the samples filtered: with 80 taps, (26 + 300) % 80 is 6.
            ASSERT_EQ(gotIndex, tapsLen < 80 ? 0 : (index + len) % tapsLen);
            // Wherever the index stands, the line holds the last tapsLen samples, oldest first.
            for (int i = 0; i < tapsLen; i++) ASSERT_EQ(got[(gotIndex + i) % tapsLen], signal[len + i]);

            // A used state takes a new delay line and returns it unchanged, index included.
            ASSERT_EQ(F::setDelay(state, delay.data(), index), ZEQ_OK);
            F::getDelay(state, got.data(), &gotIndex);
            ASSERT_TRUE(got == delay && gotIndex == index);
        }
    }
}

}  // namespace

TEST(LMS, LearnsAsDefined) {
    adapts<Zeq32f>(1);
    adapts<Zeq16s>(3000);
}

// The first error is infinite, and so are all taps from then on. None of them is a NaN.
TEST(LMS, GrowsBeyondAllNumbers) {
    auto last = []<class T>(int tapsLen, T) {
        // All samples are 1, so no infinite tap is multiplied by 0, and all taps are infinite with
        // the same sign, so their sum is no NaN either.
        const std::vector<T> ones(tapsLen, 1), src{1, 1}, ref{30000, 0};
        std::vector<Zeq8u> block(20000);
        FIRLMSState* state;
        T dst[2];
        // Without taps the filter starts from zeros, so the first output is 0 and the first error
        // is 30000. Twice 1e38 times that is beyond a single.
        EXPECT_EQ(LMS<T>::init(&state, nullptr, tapsLen, ones.data(), 0, block.data()), ZEQ_OK);
        EXPECT_EQ(LMS<T>::filter(src.data(), ref.data(), dst, 2, 1e38f, state), ZEQ_OK);
        return dst[1];
    };
    for (int tapsLen : {1, 4, 7, 8}) {
        EXPECT_EQ(last(tapsLen, Zeq32f()), INFINITY) << tapsLen;
        EXPECT_EQ(last(tapsLen, Zeq16s()), 32767) << tapsLen;
    }
}

TEST(LMS, SizesAndChecks) {
    struct Case { int tapsLen, floats, integers; };
    // Sizes for small filters differ widely between the two types, but at 339 taps they meet.
    for (Case c : {Case{1, 240, 8312}, {80, 3040, 9248}, {339, 12400, 12400}}) {
        int size;
        EXPECT_EQ(zeqsFIRLMSGetStateSize_32f(c.tapsLen, 0, &size), ZEQ_OK);
        EXPECT_EQ(size, c.floats);
        EXPECT_EQ(zeqsFIRLMSGetStateSize32f_16s(c.tapsLen, 0, &size), ZEQ_OK);
        EXPECT_EQ(size, c.integers);
    }
    int size;
    for (int tapsLen : {0, -1, 1 << 27, INT32_MAX})
        EXPECT_EQ(zeqsFIRLMSGetStateSize_32f(tapsLen, 0, &size), ZEQ_ERR_TAPS_LENGTH);

    // Any index finds a place in the ring; without taps and delay line all is silent.
    std::vector<Zeq8u> block(500);
    FIRLMSState* state;
    Zeq32f x[4] = {1, 2, 3, 4}, y[4] = {9, 9, 9, 9};
    // Both the negative index and the huge one below must be brought into the ring of 4.
    ASSERT_EQ(zeqsFIRLMSInit_32f(&state, nullptr, 4, x, -5, block.data()), ZEQ_OK);
    EXPECT_EQ(zeqsFIRLMSSetDlyLine_32f(state, nullptr, INT32_MAX), ZEQ_OK);
    EXPECT_EQ(zeqsFIRLMS_32f(x, x, y, 1, 0.1f, state), ZEQ_OK);
    EXPECT_EQ(y[0], 0);
    EXPECT_EQ(zeqsFIRLMS_32f(x, x, y, 0, 0.1f, state), ZEQ_ERR_LENGTH);
    // The state remembers the sample type it was made for, and the function for the other type
    // refuses it.
    EXPECT_EQ(zeqsFIRLMS32f_16s((Zeq16s*)x, (Zeq16s*)x, (Zeq16s*)y, 1, 0.1f, state), ZEQ_ERR_SPEC);
    EXPECT_EQ(zeqsFIRLMSInit_32f(&state, x, 0, x, 0, block.data()), ZEQ_ERR_TAPS_LENGTH);
}

TEST(Sparse, FiltersWithTheTapsThereAre) {
    for (std::vector<Zeq32s> positions : {std::vector<Zeq32s>{0}, {5}, {0, 3, 7}, {1, 2, 40, 41, 100}})
        for (int most : {0, 1, 5, 60}) {
            // The positions ascend, so the last is the largest and tells how many past samples are
            // needed.
            const int order = positions.back(), tapsLen = positions.size(), len = 200;
            SCOPED_TRACE(testing::Message() << "order " << order << ", pieces to " << most);
            std::vector<Zeq32f> taps = noise<Zeq32f>(tapsLen, 1), signal = noise<Zeq32f>(order + len, 2), exact(len);
            // The sum runs from the last tap to the first. The order matters, because float
            // addition depends on it and the results are compared bit by bit.
            for (int i = 0; i < len; i++)
                for (int k = tapsLen - 1; k >= 0; k--) exact[i] += taps[k] * signal[order + i - positions[k]];
            // This delay line is a plain array with the newest sample first, unlike the ring of
            // the adaptive filter. `got` has one element more, to show that nothing is written
            // past the end.
            std::vector<Zeq32f> delay(signal.rend() - order, signal.rend()), got(order + 1);
            int size;
            // The size function refuses an order of 0, which a single tap at position 0 has, so 1
            // is asked for instead.
            ASSERT_EQ(zeqsFIRSparseGetStateSize_32f(tapsLen, std::max(order, 1), &size), ZEQ_OK);
            Guarded<Zeq8u> block(size, 1);
            FIRSparseState* state;
            ASSERT_EQ(zeqsFIRSparseInit_32f(&state, taps.data(), positions.data(), tapsLen, delay.data(), block),
                      ZEQ_OK);
            Guarded<Zeq32f> src(std::vector<Zeq32f>(signal.begin() + order, signal.end()), 1), dst(len, 3);
            for (int i = 0, piece = 1; i < len; i += piece++) {
                if (piece > most || piece > len - i) piece = len - i;
                ASSERT_EQ(zeqsFIRSparse_32f(src + i, dst + i, piece, state), ZEQ_OK);
            }
            ASSERT_TRUE(sameBits(exact, dst.values()));
            ASSERT_TRUE(block.intact() && dst.intact());
            ASSERT_EQ(zeqsFIRSparseGetDlyLine_32f(state, got.data()), ZEQ_OK);
            // After filtering, the line holds the last `order` samples, newest first, and the
            // extra element is still 0.
            ASSERT_TRUE(std::equal(signal.rbegin(), signal.rbegin() + order, got.begin()) && got[order] == 0);
        }
    Zeq32f x[2] = {1, 1};
    Zeq8u block[256];
    FIRSparseState* state;
    int size;
    // Positions must ascend strictly from 0 or more, so a repeated, a falling and a negative one
    // are each refused.
    for (std::vector<Zeq32s> positions : {std::vector<Zeq32s>{2, 2}, {3, 1}, {-1, 5}})
        EXPECT_EQ(zeqsFIRSparseInit_32f(&state, x, positions.data(), 2, nullptr, block), ZEQ_ERR_SPARSE_POSITIONS);
    EXPECT_EQ(zeqsFIRSparseGetStateSize_32f(3, 7, &size), ZEQ_OK);
    EXPECT_EQ(size, 192);
    // Zero and too large a number are refused for the taps and for the order alike.
    for (auto [tapsLen, order] : {std::pair{0, 1}, {1, 0}, {1 << 27, 1}, {1, 1 << 28}})
        EXPECT_EQ(zeqsFIRSparseGetStateSize_32f(tapsLen, order, &size), ZEQ_ERR_TAPS_LENGTH);
}
