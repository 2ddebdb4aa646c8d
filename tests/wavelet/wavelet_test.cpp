// Wavelet transforms with filters: the defining sums, streams in pieces, there and back, states.
#include <algorithm>
#include <cmath>

#include "support.h"

namespace {

using Vector = std::vector<Zeq32f>;
// A filter and its delay in samples. An offset of -1 is allowed and lets the forward filter reach
// the second sample of the current pair.
struct Band {
    Vector taps;
    int offset;
};

// What the exports of a direction and type have in common. T is the type of the signal.
template <class State, class T> struct Kind {
    // The type goes to getSize, which serves several signal types, while the other functions
    // belong to one type each.
    ZeqDataType type;
    ZeqStatus (ZEQCALL *getSize)(ZeqDataType, int, int, int, int, int*);
    ZeqStatus (ZEQCALL *init)(State*, const Zeq32f*, int, int, const Zeq32f*, int, int);
    ZeqStatus (ZEQCALL *get)(const State*, Zeq32f*, Zeq32f*);
    ZeqStatus (ZEQCALL *set)(State*, const Zeq32f*, const Zeq32f*);

    // The state in its block, of exactly the reported size, at an odd address.
    Guarded<Zeq8u> make(const Band& low, const Band& high, int offset = 1) const {
        // The block is as large as getSize says and guarded around, so intact() shows later
        // whether Init or a transform wrote beyond that size.
        int size;
        EXPECT_EQ(getSize(type, low.taps.size(), low.offset, high.taps.size(), high.offset, &size), ZEQ_OK);
        Guarded<Zeq8u> block(size, offset);
        EXPECT_EQ(init((State*)block.data(), low.taps.data(), low.taps.size(), low.offset, high.taps.data(),
                       high.taps.size(), high.offset), ZEQ_OK);
        return block;
    }
};
// The code is pasted into the names of the exports. T and type must fit it, as T decides which
// signal the tests build and type how large the state gets.
#define FORWARD(code, T, type) \
    Kind<WTFwdState, T>{type, zeqsWTFwdGetSize, zeqsWTFwdInit_##code, zeqsWTFwdGetDlyLine_##code, \
                        zeqsWTFwdSetDlyLine_##code}
#define INVERSE(code, T, type) \
    Kind<WTInvState, T>{type, zeqsWTInvGetSize, zeqsWTInvInit_##code, zeqsWTInvGetDlyLine_##code, \
                        zeqsWTInvSetDlyLine_##code}
const auto forward32f = FORWARD(32f, Zeq32f, ZEQ_TYPE_32F);
const auto inverse32f = INVERSE(32f, Zeq32f, ZEQ_TYPE_32F);

// Small whole numbers, whose sums are exact in any order.
template <class T = Zeq32f> std::vector<T> whole(int len, unsigned seed) {
    // Signed types and floats get -7 to 7, unsigned ones 0 to 14. A seed gives the same numbers
    // each time.
    std::mt19937 random(seed);
    std::vector<T> v(len);
    for (T& x : v) x = T(int(random() % 15) - (std::is_unsigned_v<T> ? 0 : 7));
    return v;
}

// The model of the forward transform: out[k] is the sum of taps[j] * x[2k - offset - j]. With 3
// taps and offset 0, out[1] takes x[2], x[1] and x[0]. Elements before the start count as 0, like
// the delay line of a new state. Offsets below -1 would read beyond the end of x.
Vector analysed(const Band& band, const Vector& x) {
    Vector out(x.size() / 2);
    for (int k = 0; k < (int)out.size(); k++)
        for (int j = 0; j < (int)band.taps.size(); j++) {
            int at = 2 * k - band.offset - j;
            if (at >= 0) out[k] += band.taps[j] * x[at];
        }
    return out;
}
// The model of the inverse: zeros are thought between the elements of x, so only even positions
// contribute. With 3 taps and no delay, out[2] is taps[0] * x[1] + taps[2] * x[0]. The result is
// added to out, so two calls bring both bands together. An offset of -1 delays as much as 1 does.
void synthesise(const Band& band, const Vector& x, Vector& out) {
    int delay = band.offset == -1 ? 1 : band.offset;
    for (int m = 0; m < (int)out.size(); m++)
        for (int j = 0; j < (int)band.taps.size(); j++) {
            int at = m - delay - j;
            if (at >= 0 && at % 2 == 0) out[m] += band.taps[j] * x[at / 2];
        }
}

// Calls run(i, count) for pieces of 1, 2, 3, ... and at last all that is left.
void inPieces(int len, int most, auto run) {
    // With len 60 and most 9, the pieces 1 to 9 cover 45 and the last one takes the other 15. With
    // most 0 the first piece is already too long, so everything goes in one call.
    for (int i = 0, piece = 1; i < len; i += piece++) {
        if (piece > most || piece > len - i) piece = len - i;
        run(i, piece);
    }
}

// Feeds one signal through one state, whole or in pieces, and compares both bands with analysed().
// len counts the results of a band, so the signal has twice as many samples.
template <class T, class Transform> void takesApart(const Kind<WTFwdState, T>& kind, Transform transform, int len) {
    for (int tapsLen : {1, 2, 3, 4, 5, 8, 9, 21})
        for (int offset : {-1, 0, 1, 2, 5, 40})
            for (int most : {0, 1, 9}) {
                SCOPED_TRACE(testing::Message() << tapsLen << " taps, offset " << offset << ", pieces to " << most);
                // The filters differ in length and mostly in offset: 1 tap is paired with 21, and
                // offset -1 with 5. A state that mixed up the two bands would show.
                Band low{whole(tapsLen, 1), offset}, high{whole(22 - tapsLen, 2), 4 - offset % 5};
                std::vector<T> x = whole<T>(2 * len, 3);
                Vector signal(x.begin(), x.end());
                Guarded<Zeq8u> state = kind.make(low, high);
                Guarded<T> src(x, 1);
                Guarded<Zeq32f> dstLow(len, 3), dstHigh(len, 4);
                inPieces(len, most, [&](int i, int count) {
                    auto to = (WTFwdState*)state.data();
                    // The same state goes into each piece, so the delay lines must carry the
                    // samples from one call to the next. Source and results move on by 2 and 1
                    // elements for each result.
                    ASSERT_EQ(transform(src + 2 * i, dstLow + i, dstHigh + i, count, to), ZEQ_OK);
                });
                // Exact equality holds because sums of small whole numbers have no rounding error
                // in a float.
                ASSERT_EQ(dstLow.values(), analysed(low, signal));
                ASSERT_EQ(dstHigh.values(), analysed(high, signal));
                ASSERT_TRUE(state.intact() && dstLow.intact() && dstHigh.intact());
            }
}

// The counterpart for the inverse: two bands of len elements become 2 * len samples, which must
// equal the sum of both models.
template <class T, class Transform> void putsTogether(const Kind<WTInvState, T>& kind, Transform transform, int len) {
    for (int tapsLen : {1, 2, 3, 4, 5, 8, 9, 21})
        for (int offset : {-1, 0, 1, 2, 5, 40})
            for (int most : {0, 1, 9}) {
                SCOPED_TRACE(testing::Message() << tapsLen << " taps, offset " << offset << ", pieces to " << most);
                Band low{whole(tapsLen, 1), offset}, high{whole(22 - tapsLen, 2), 4 - offset % 5};
                Vector xLow = whole(len, 3), xHigh = whole(len, 4), sum(2 * len);
                synthesise(low, xLow, sum), synthesise(high, xHigh, sum);
                std::vector<T> expected;
                constexpr float lowest = std::numeric_limits<T>::lowest(), highest = std::numeric_limits<T>::max();
                // Sums outside the range of an integer type are expected at its nearest end: -5
                // becomes 0 in Zeq8u. For floats the limits change nothing here.
                for (float x : sum) expected.push_back(std::clamp(x, lowest, highest));
                Guarded<Zeq8u> state = kind.make(low, high);
                Guarded<Zeq32f> srcLow(xLow, 1), srcHigh(xHigh, 4);
                Guarded<T> dst(2 * len, 3);
                inPieces(len, most, [&](int i, int count) {
                    auto from = (WTInvState*)state.data();
                    ASSERT_EQ(transform(srcLow + i, srcHigh + i, count, dst + 2 * i, from), ZEQ_OK);
                });
                ASSERT_EQ(dst.values(), expected);
                ASSERT_TRUE(state.intact() && dst.intact());
            }
}

}  // namespace

// Integers go through a buffer of 1024.
TEST(Wavelet, TakesASignalApartAsDefined) {
    // A length of 530 means 1060 samples in one call when most is 0, more than the buffer takes at
    // once. The other runs stay at 120 samples.
    takesApart(forward32f, zeqsWTFwd_32f, 60);
    takesApart(FORWARD(8u32f, Zeq8u, ZEQ_TYPE_8U), zeqsWTFwd_8u32f, 60);
    takesApart(FORWARD(16s32f, Zeq16s, ZEQ_TYPE_16S), zeqsWTFwd_16s32f, 530);
    takesApart(FORWARD(16u32f, Zeq16u, ZEQ_TYPE_16U), zeqsWTFwd_16u32f, 60);
}

TEST(Wavelet, PutsASignalTogetherAsDefined) {
    putsTogether(inverse32f, zeqsWTInv_32f, 60);
    putsTogether(INVERSE(32f8u, Zeq8u, ZEQ_TYPE_8U), zeqsWTInv_32f8u, 60);
    putsTogether(INVERSE(32f16s, Zeq16s, ZEQ_TYPE_16S), zeqsWTInv_32f16s, 530);
    putsTogether(INVERSE(32f16u, Zeq16u, ZEQ_TYPE_16U), zeqsWTInv_32f16u, 60);
}

// An element reaches only the results whose windows hold it, also where filters have an odd length.
TEST(Wavelet, InfinitiesStayWithinTheirWindows) {
    for (int tapsLen : {1, 3, 4, 7}) {
        // Taps of 1 let an infinity through unchanged. If a kernel filled up an odd filter with a
        // tap of 0, infinity times 0 would give NaN in a result next to the window.
        Band band{Vector(tapsLen, 1), 0};
        for (int at = 0; at < 64; at++) {
            Vector x(64), low(32), high(32), back(64);
            x[at] = INFINITY;
            // A new state is made for each call, so no infinity is left in a delay line. The
            // temporary block lives until the call is done.
            zeqsWTFwd_32f(x.data(), low.data(), high.data(), 32, (WTFwdState*)forward32f.make(band, band).data());
            // With 3 taps and the infinity at 5, low[3] alone is infinite, since its window is 4
            // to 6. With 1 tap an infinity at an odd place reaches no result.
            for (int k = 0; k < 32; k++)
                ASSERT_EQ(low[k], at <= 2 * k && at > 2 * k - tapsLen ? INFINITY : 0) << at << ", " << k;
            std::fill(x.begin(), x.end(), 0);
            x[at / 2] = INFINITY;
            Vector none(32);
            zeqsWTInv_32f(x.data(), none.data(), 32, back.data(), (WTInvState*)inverse32f.make(band, band).data());
            // An input element at i starts at output 2i and lasts for tapsLen samples. For at = 5
            // that is element 2, so 3 taps give infinities at 4, 5 and 6.
            for (int m = 0; m < 64; m++)
                ASSERT_EQ(back[m], m >= at / 2 * 2 && m < at / 2 * 2 + tapsLen ? INFINITY : 0) << at << ", " << m;
        }
    }
}

// Orthogonal filters: the way back has the same ones in reverse order. Every second tap of the high band changes
// its sign.
TEST(Wavelet, ThereAndBack) {
    const std::vector<Vector> lowPasses = {
        {0.70710678f, 0.70710678f},
        {0.48296291f, 0.83651630f, 0.22414387f, -0.12940952f},
        {0.23037781f, 0.71484657f, 0.63088077f, -0.02798377f, -0.18703481f, 0.03084138f, 0.03288301f, -0.01059740f}};
    // Sends a signal there and back and expects it again late samples later. The first late
    // outputs have no counterpart in x and are not compared.
    auto comesBack = [](const Band& low, const Band& high, const Band& lowBack, const Band& highBack, int late) {
        const int len = 300;
        Guarded<Zeq8u> there = forward32f.make(low, high), back = inverse32f.make(lowBack, highBack);
        Vector x(2 * len), y(2 * len), bandLow(len), bandHigh(len);
        for (int i = 0; i < 2 * len; i++) x[i] = std::sin(0.1f * i) + i % 7;
        // Both states advance piece by piece in turn: 1 to 20 results cover 210 of the 300, then
        // the remaining 90 follow at once.
        inPieces(len, 20, [&](int i, int count) {
            zeqsWTFwd_32f(&x[2 * i], &bandLow[i], &bandHigh[i], count, (WTFwdState*)there.data());
            zeqsWTInv_32f(&bandLow[i], &bandHigh[i], count, &y[2 * i], (WTInvState*)back.data());
        });
        for (int i = late; i < 2 * len; i++) ASSERT_NEAR(y[i], x[i - late], 1e-5) << low.taps.size() << " taps, " << i;
    };
    for (Vector low : lowPasses) {
        const int len = low.size();
        // For the first filter this gives a high band of 0.7071, -0.7071 and its reverse for the
        // way back.
        Vector lowBack(low.rbegin(), low.rend()), high = lowBack;
        for (int i = 1; i < len; i += 2) high[i] = -high[i];
        Vector highBack(high.rbegin(), high.rend());
        // Without offsets the filters together delay by len - 1 samples, 3 for 4 taps. An offset
        // of -1 on the way there saves one sample, and 3 on the way back add three.
        comesBack({low, 0}, {high, 0}, {lowBack, 0}, {highBack, 0}, len - 1);
        comesBack({low, -1}, {high, -1}, {lowBack, 0}, {highBack, 0}, len - 2);
        comesBack({low, 0}, {high, 0}, {lowBack, 3}, {highBack, 3}, len + 2);
    }
    // A biorthogonal pair of 5 and 3 taps.
    Vector low = {-.125f, .25f, .75f, .25f, -.125f}, high = {-.5f, 1, -.5f};
    Vector lowBack = {.5f, 1, .5f}, highBack = {-.125f, -.25f, .75f, -.25f, -.125f};
    // The filters of a band have 5 + 3 taps, so their product has 7 and its middle, the delay, is
    // at 3.
    comesBack({low, 0}, {high, 0}, {lowBack, 0}, {highBack, 0}, 3);
}

TEST(Wavelet, DelayLinesCanBeStoredAndSet) {
    // The last two fields are the expected lengths of the delay lines. Forward it is tapsLen +
    // offset - 1, but not below 0: 5 taps without offset need 4 samples. The inverse stores
    // elements before the zeros go between them, so it needs half of that, rounded down, with -1
    // counting as a delay of 1: 8 taps at -1 need 4.
    struct Case { int tapsLen, offset, forward, inverse; };
    for (Case c : {Case{1, 0, 0, 0}, {1, -1, 0, 0}, {1, 2, 2, 1}, {2, -1, 0, 1}, {5, 0, 4, 2}, {4, 0, 3, 1},
                   {4, 3, 6, 3}, {8, -1, 6, 4}}) {
        // The other band has a single tap and no offset, so its delay line is empty and none needs
        // no room.
        Band band{whole(c.tapsLen, 1), c.offset}, other{{1}, 0};
        Guarded<Zeq8u> there = forward32f.make(band, other), back = inverse32f.make(band, other);
        Vector x = whole(40, 5), low(20), high(20), y(40);
        zeqsWTFwd_32f(x.data(), low.data(), high.data(), 20, (WTFwdState*)there.data());
        zeqsWTInv_32f(x.data(), high.data(), 20, y.data(), (WTInvState*)back.data());
        Guarded<Zeq32f> ofForward(c.forward), ofInverse(c.inverse), none(0);
        ASSERT_EQ(zeqsWTFwdGetDlyLine_32f((WTFwdState*)there.data(), ofForward, none), ZEQ_OK);
        ASSERT_EQ(zeqsWTInvGetDlyLine_32f((WTInvState*)back.data(), ofInverse, none), ZEQ_OK);
        // The line holds the latest samples in the order of the signal, the oldest first. For the
        // inverse these are the latest elements of the low band, here the first 20 of x.
        ASSERT_EQ(ofForward.values(), Vector(x.end() - c.forward, x.end()));
        ASSERT_EQ(ofInverse.values(), Vector(x.begin() + 20 - c.inverse, x.begin() + 20));
        ASSERT_TRUE(ofForward.intact() && ofInverse.intact() && none.intact());

        // Another state goes on where this one stopped.
        Guarded<Zeq8u> next = forward32f.make(band, other);
        // The line was taken before the first state goes on, so both start from the same history
        // and must give the same results for the same new samples.
        zeqsWTFwdSetDlyLine_32f((WTFwdState*)next.data(), ofForward, none);
        Vector more = whole(10, 6), expected(5), got(5);
        zeqsWTFwd_32f(more.data(), expected.data(), high.data(), 5, (WTFwdState*)there.data());
        zeqsWTFwd_32f(more.data(), got.data(), high.data(), 5, (WTFwdState*)next.data());
        ASSERT_EQ(got, expected);
    }
}

TEST(Wavelet, SizesAreThoseOfTheInterface) {
    struct Case { ZeqDataType type; int lenLow, offsLow, lenHigh, offsHigh, status, size; };
    auto check = [](auto getSize, std::initializer_list<Case> cases) {
        for (Case c : cases) {
            // 77 marks a size that was not written. An unknown type leaves it alone, while a bad
            // length or offset still stores a size, such as 64 or 4160.
            int size = 77;
            EXPECT_EQ(getSize(c.type, c.lenLow, c.offsLow, c.lenHigh, c.offsHigh, &size), c.status);
            EXPECT_EQ(size, c.size) << c.lenLow << ", " << c.offsLow;
        }
        // The null pointer is reported first, although type and lengths are wrong too.
        EXPECT_EQ(getSize(99, 0, 0, 0, 0, nullptr), ZEQ_ERR_NULL);
    };
    const int huge = 1 << 29;
    // The same filters take 448 bytes for type 13 and 4544 for type 1; the 4096 between them are
    // room for 1024 floats. The length is judged before the offset: 0 taps with offset -2 give -6.
    // Lengths above 0 can be refused as well, and 89478479 gives the same -6 and 64.
    check(zeqsWTFwdGetSize, {{13, 4, 0, 4, 0, 0, 448}, {1, 4, 0, 4, 0, 0, 4544}, {13, 3, 2, 5, -1, 0, 576},
                             {13, 1, 0, 1, 0, 0, 384}, {13, 16, -1, 16, 0, 0, 1024}, {7, 8, 3, 8, 1, 0, 4864},
                             {13, 0, -2, 1, 0, -6, 64}, {5, 1, 0, 1, -2, -35, 4160}, {9, 1, 0, 1, 0, -59, 77},
                             {13, 89478479, 0, 89478479, 0, -6, 64}, {13, 4, huge, 4, 0, -35, 64}});
    check(zeqsWTInvGetSize, {{13, 1, 0, 1, 0, 0, 448}, {13, 4, 0, 4, 0, 0, 512}, {13, 4, 2, 4, 2, 0, 576},
                             {7, 8, 0, 8, 0, 0, 4800}, {13, 9, 5, 7, 4, 0, 896},
                             {13, 76695839, 0, 76695839, 0, -6, 64}});
}

TEST(Wavelet, RefusesWhatIsNoState) {
    Band band{{1, 2}, 0};
    Zeq32f x[4] = {}, y[4] = {};
    Guarded<Zeq8u> block = forward32f.make(band, band);
    auto state = (WTFwdState*)block.data();
    EXPECT_EQ(zeqsWTFwd_32f(x, y, y, 0, state), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsWTFwd_32f(x, y, y, 1 << 29, state), ZEQ_ERR_LENGTH);
    // A state belongs to the type it was made for. This is judged before the length of 0, and in
    // the next line before the null pointers.
    EXPECT_EQ(zeqsWTFwd_16s32f((Zeq16s*)x, y, y, 0, state), ZEQ_ERR_SPEC);
    EXPECT_EQ(zeqsWTFwdGetDlyLine_16s32f(state, nullptr, nullptr), ZEQ_ERR_SPEC);
    EXPECT_EQ(zeqsWTFwdGetDlyLine_32f(state, x, nullptr), ZEQ_ERR_NULL);
    // A failed Init leaves no state, nor the one before it.
    EXPECT_EQ(zeqsWTFwdInit_32f(state, x, 2, 0, x, 0, -2), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsWTFwd_32f(x, y, y, 1, state), ZEQ_ERR_SPEC);
    EXPECT_EQ(zeqsWTFwdInit_32f(state, x, 2, 0, x, 1, -2), ZEQ_ERR_WAVELET_OFFSET);
    EXPECT_EQ(zeqsWTFwdSetDlyLine_32f(state, x, x), ZEQ_ERR_SPEC);
}
