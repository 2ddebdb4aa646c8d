// The Haar transform.
#include <cmath>

#include "scaled.h"
#include "support.h"

namespace {

// One case of a transform there or back, at every telling length and placement.
template <class T, class Forward, class Inverse, class Low, class High, class First, class Second, class Alone>
void follows(const std::vector<T>& values, Forward forward, Inverse inverse, Low low, High high, First first,
             Second second, Alone alone) {
    for (int len : tellingLengths)
        for (Placement at : tellingPlacements) {
            // An odd length gives the low band one element more than the high one: 5 samples make
            // 2 pairs, 3 lows and 2 highs. values must hold at least the largest length.
            const int pairs = len / 2, half = len - pairs;
            std::vector<T> x(values.begin(), values.begin() + len), a(half), b(pairs), y(len);
            for (int i = 0; i < pairs; i++) {
                a[i] = low(x[2 * i], x[2 * i + 1]), b[i] = high(x[2 * i], x[2 * i + 1]);
                // The inverse is not fed with the results of the forward transform but with x
                // itself, read as the low half followed by the high one. So y is the expected
                // result for any input, and an error in one direction cannot hide one in the
                // other.
                y[2 * i] = first(x[i], x[half + i]), y[2 * i + 1] = second(x[i], x[half + i]);
            }
            // The last sample of an odd length has no partner. It goes through alone() to the end
            // of the low band, and back from there.
            if (len % 2) a[pairs] = alone(x[len - 1]), y[len - 1] = alone(x[half - 1]);
            Guarded<T> src(x, at.src), dstLow(half, at.dst), dstHigh(pairs, at.src), dst(len, at.dst);
            ASSERT_EQ(forward(src, len, dstLow, dstHigh), ZEQ_OK);
            ASSERT_EQ(inverse(src, src + half, dst, len), ZEQ_OK);
            ASSERT_TRUE(sameBits(a, dstLow.values()) && sameBits(b, dstHigh.values())) << len;
            ASSERT_TRUE(sameBits(y, dst.values())) << len;
            ASSERT_TRUE(dstLow.intact() && dstHigh.intact() && dst.intact());
        }
}

}  // namespace

TEST(Haar, Floats) {
    // The first argument only carries the type; its value is not used.
    auto check = []<class T>(T, auto forward, auto inverse) {
        std::vector<T> x;
        for (int i = 0; i < 300; i++) x.push_back(std::sin(T(i) * i) * i);
        // The comparison is by bits, so the order of operations counts: the difference is halved
        // first and then added to x. Going back, low - high gives the first sample and low + high
        // the second.
        follows<T>(x, forward, inverse, [](T x, T y) { return x + (y - x) / 2; }, [](T x, T y) { return (y - x) / 2; },
                   [](T x, T y) { return x - y; }, [](T x, T y) { return x + y; }, [](T x) { return x; });
        const T most = std::numeric_limits<T>::max(), least = std::numeric_limits<T>::denorm_min();
        // The two pairs need opposite orders. Halving first would turn 1 and 3 times the smallest
        // denormal into 0 and 2 and give a high of 2 instead of 1. For -most and most the
        // difference overflows, so there the halves must come first.
        T near[4] = {least, 3 * least, -most, most}, lows[2], highs[2];
        forward(near, 4, lows, highs);      // halves of the smallest samples are not exact
        EXPECT_TRUE(lows[0] == 2 * least && highs[0] == least && highs[1] == most);
        T far[2] = {-most, most}, low = 7, high = 7;
        // The pair that overflows is tried in the four rounding modes, with the overflow flag
        // clear or raised beforehand. A kernel that uses this flag to notice an overflow must not
        // be misled by an old one.
        for (int mode : {_MM_ROUND_NEAREST, _MM_ROUND_DOWN, _MM_ROUND_UP, _MM_ROUND_TOWARD_ZERO})
            for (int flags : {0, (int)_MM_EXCEPT_OVERFLOW})
                for (int len : {2, 600})
                    for (bool inPlace : {false, true}) {
                        SCOPED_TRACE(testing::Message() << mode << " " << flags << " " << len << " " << inPlace);
                        std::vector<T> x(len, 3), lows(len / 2), highs(len / 2);
                        // The pair stands at the end, behind threes that must come out as usual:
                        // low 3.
                        x[len - 2] = -most, x[len - 1] = most;      // their difference has no value
                        // In place, the lows go over the start of the source while the highs have
                        // their own buffer.
                        T* to = inPlace ? x.data() : lows.data();
                        auto run = [&] { return forward(x.data(), len, to, highs.data()); };
                        withControlWord(0x1F80 | mode | flags, run);
                        EXPECT_EQ(highs.back(), most);
                        // Rounding down can make this zero a negative one, which still compares
                        // equal to 0.
                        EXPECT_EQ(to[len / 2 - 1], 0);
                        EXPECT_EQ(to[0], len > 2 ? 3 : 0);
                    }
        EXPECT_EQ(forward(far, 0, &low, &high), ZEQ_ERR_LENGTH);
        // A single sample makes no high element, yet the null pointer is refused. The next line
        // shows that null pointers are judged before the length.
        EXPECT_EQ(forward(far, 1, &low, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(inverse(far, nullptr, far, 0), ZEQ_ERR_NULL);
    };
    check(Zeq32f{}, zeqsWTHaarFwd_32f, zeqsWTHaarInv_32f);
    check(Zeq64f{}, zeqsWTHaarFwd_64f, zeqsWTHaarInv_64f);
}

TEST(Haar, IntegersAtEveryScale) {
    std::vector<Zeq16s> x = randomBits<Zeq16s>(300);
    // The first two pairs have differences of 65535 and -65535, too wide for 16 bits, and the
    // third has two equal samples.
    x[0] = x[3] = -32768, x[1] = x[2] = 32767, x[4] = x[5] = 1;
    for (int factor : everyScaleFactor) {
        SCOPED_TRACE(factor);
        // The half of the forward transform is taken by adding 1 to the scale factor, so that
        // scaling rounds once and not twice. At INT32_MAX this addition would overflow; a sum of
        // two samples shifted that far is 0 anyway.
        auto scale = [=](int sum, int more) {
            Zeq64s exact = (Zeq64s)sum;
            if (more && factor == INT32_MAX) return Zeq16s(0);
            return scaled<Zeq16s>(exact, factor + more);
        };
        follows<Zeq16s>(x, [=](auto&&... args) { return zeqsWTHaarFwd_16s_Sfs(args..., factor); },
                        [=](auto&&... args) { return zeqsWTHaarInv_16s_Sfs(args..., factor); },
                        [=](int x, int y) { return scale(x + y, 1); }, [=](int x, int y) { return scale(y - x, 1); },
                        [=](int x, int y) { return scale(x - y, 0); }, [=](int x, int y) { return scale(x + y, 0); },
                        [=](int x) { return scale(x, 0); });
    }
}
