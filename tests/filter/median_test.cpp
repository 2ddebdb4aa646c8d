// Medians and sums of sliding windows.
#include <algorithm>
#include <cmath>

#include "support.h"

namespace {

// What a filter has to give: each window sorted. The signal begins with the delay line.
template <class T> std::vector<T> medians(const std::vector<T>& signal, int maskSize) {
    // i is the place just past a window's end, so a signal of n elements has n - maskSize + 1
    // medians, and one shorter than the mask has none.
    std::vector<T> result;
    for (size_t i = maskSize; i <= signal.size(); i++) {
        std::vector<T> window(signal.begin() + i - maskSize, signal.begin() + i);
        // Only the element at maskSize / 2 has to be in its sorted place, which is the middle for
        // the odd masks passed here. The call reorders the window, so it works on a copy.
        std::nth_element(window.begin(), window.begin() + maskSize / 2, window.end());
        result.push_back(window[maskSize / 2]);
    }
    return result;
}

template <class T> std::vector<T> signalWithTies(int len, unsigned seed) {
    std::mt19937 random(seed);
    std::vector<T> x(len);
    const T ends[] = {std::numeric_limits<T>::lowest(), std::numeric_limits<T>::max()};
    // Forty small values make ties common, and about one element in nine is an end of the type's
    // range. The cast to int comes before 20 is taken away, because the generator's numbers are
    // unsigned and 5 - 20 would wrap round.
    for (T& v : x) v = random() % 9 ? T(int(random() % 40) - (std::is_unsigned_v<T> ? 0 : 20)) : ends[random() % 2];
    return x;
}

template <class T> void filters(auto filter, auto inPlace, ZeqDataType type) {
    for (int maskSize : {3, 5, 7, 8, 9, 10, 11, 12, 21, 101, 601})
        for (int most : {0, 1, 5, 40}) {
            SCOPED_TRACE(testing::Message() << "mask " << maskSize << ", pieces to " << most);
            // An even mask counts as the odd one below it: 8 gives 7 | 1 = 7, and 7 gives 6 | 1 =
            // 7. The delay line holds odd - 1 elements, so before + len elements of signal have
            // exactly len medians.
            const int odd = (maskSize - 1) | 1, before = odd - 1, len = 150;
            const ZeqStatus status = maskSize % 2 ? +ZEQ_OK : +ZEQ_WARN_EVEN_MASK;
            int size;
            ASSERT_EQ(zeqsFilterMedianGetBufferSize(maskSize, type, &size), status);
            // The buffer takes 16 bytes for each element of the odd mask, whatever the type: 7 *
            // 16 = 112 for masks 7 and 8.
            ASSERT_EQ(size, odd * 16);
            std::vector<T> signal = signalWithTies<T>(before + len, maskSize), expected = medians(signal, odd);

            // One array carries the delay line from call to call, in place and out of place by turns.
            Guarded<Zeq8u> buffer(size, 3);
            Guarded<T> delay(std::vector<T>(signal.begin(), signal.begin() + before), 5);
            Guarded<T> src(std::vector<T>(signal.begin() + before, signal.end()), 1), dst(len, 3);
            // Pieces grow by one until they pass `most` or what is left, and then the rest goes in
            // one call. With most = 5 they are 1, 2, 3, 4, 5 and 135; with 0 there is a single
            // call of 150.
            for (int i = 0, piece = 1; i < len; i += piece++) {
                if (piece > most || piece > len - i) piece = len - i;
                // Odd lengths go out of place and even ones in place, so each form has to accept
                // the delay line that the other one left.
                if (piece % 2) {
                    ASSERT_EQ(filter(src + i, dst + i, piece, maskSize, delay, delay, buffer), status);
                } else {
                    std::vector<T> copy(src + i, src + i + piece);
                    ASSERT_EQ(inPlace(copy.data(), piece, maskSize, delay, delay, buffer), status);
                    memcpy((void*)(dst + i), copy.data(), piece * sizeof(T));
                }
            }
            ASSERT_TRUE(sameBits(expected, dst.values()));
            // With mask 601 the delay line of 600 is longer than the 150 new elements, so 450 of
            // its first elements must still be there, moved to the front.
            ASSERT_TRUE(sameBits(std::vector<T>(signal.end() - before, signal.end()), delay.values()));
            ASSERT_TRUE(buffer.intact() && dst.intact() && delay.intact());
        }

    // Without a delay line, the first element stands for it.
    for (int maskSize : {1, 3, 9, 13})
        for (int len : {1, 2, 7, 30}) {
            std::vector<T> x = signalWithTies<T>(len, len), signal(maskSize - 1, x[0]), next(maskSize - 1);
            // The expected signal has to be put together before the call, which overwrites x with
            // its results.
            signal.insert(signal.end(), x.begin(), x.end());
            Zeq8u buffer[13 * 16];
            ASSERT_EQ(inPlace(x.data(), len, maskSize, nullptr, next.data(), buffer), ZEQ_OK);
            ASSERT_EQ(x, medians(signal, maskSize));
            ASSERT_EQ(next, std::vector<T>(signal.end() - (maskSize - 1), signal.end()));
        }
}

}  // namespace

TEST(Median, IsThatOfTheSortedWindow) {
    filters<Zeq8u>(zeqsFilterMedian_8u, zeqsFilterMedian_8u_I, ZEQ_TYPE_8U);
    filters<Zeq16s>(zeqsFilterMedian_16s, zeqsFilterMedian_16s_I, ZEQ_TYPE_16S);
    filters<Zeq32s>(zeqsFilterMedian_32s, zeqsFilterMedian_32s_I, ZEQ_TYPE_32S);
    filters<Zeq32f>(zeqsFilterMedian_32f, zeqsFilterMedian_32f_I, ZEQ_TYPE_32F);
    filters<Zeq64f>(zeqsFilterMedian_64f, zeqsFilterMedian_64f_I, ZEQ_TYPE_64F);
}

// Only the windows that hold a NaN may show it.
TEST(Median, RecoversFromNaNs) {
    for (int maskSize : {3, 5, 7, 9, 11, 31}) {
        std::vector<Zeq32f> x = signalWithTies<Zeq32f>(200, 7), y(200);
        // Elements 50 and 52 share a window even with a mask of 3, and the NaNs come with both
        // signs. Without a delay line, the NaN at 0 also stands for what came before.
        for (int at : {0, 50, 52, 120}) x[at] = at % 4 ? -NAN : NAN;
        std::vector<Zeq8u> buffer(maskSize * 16);
        zeqsFilterMedian_32f(x.data(), y.data(), 200, maskSize, nullptr, nullptr, buffer.data());
        // The window that ends at maskSize begins at 1, and so is the first one clear of element
        // 0.
        for (int i = maskSize; i < 200; i++) {
            std::vector<Zeq32f> window(x.begin() + i - maskSize + 1, x.begin() + i + 1);
            if (std::any_of(window.begin(), window.end(), [](float v) { return v != v; })) continue;
            ASSERT_EQ(y[i], medians(window, maskSize)[0]) << maskSize << ", " << i;
        }
    }
}

TEST(Median, RefusesBadMasks) {
    Zeq8u x[16] = {}, y[16];
    int size = 5;
    // A null pointer is reported before a bad mask, and a bad mask before a bad type: here all
    // three are wrong, and in the loop below the last two.
    EXPECT_EQ(zeqsFilterMedianGetBufferSize(0, 99, nullptr), ZEQ_ERR_NULL);
    // 134217729 is 2^27 + 1, the first mask whose 16 bytes for each element pass INT32_MAX: they
    // come to 2^31 + 16.
    for (int maskSize : {0, -1, 134217729, INT32_MAX}) {
        EXPECT_EQ(zeqsFilterMedianGetBufferSize(maskSize, 99, &size), ZEQ_ERR_MASK_SIZE);
        EXPECT_EQ(zeqsFilterMedian_8u(x, y, 1, maskSize, nullptr, nullptr, x), ZEQ_ERR_MASK_SIZE);
    }
    EXPECT_EQ(zeqsFilterMedianGetBufferSize(3, ZEQ_TYPE_32FC, &size), ZEQ_ERR_DATA_TYPE);
    EXPECT_EQ(size, 5);
    // A length of 0 is reported before the bad mask and the null buffer.
    EXPECT_EQ(zeqsFilterMedian_8u(x, y, 0, 0, nullptr, nullptr, nullptr), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsFilterMedian_8u(x, y, 1, 3, nullptr, nullptr, nullptr), ZEQ_ERR_NULL);
}

TEST(SumWindow, AddsWhatTheWindowHolds) {
    // The first argument only tells the lambda its T; its value is not used.
    auto check = []<class T>(T, auto sumWindow, std::initializer_list<int> masks) {
        for (int maskSize : masks)
            for (int len : {1, 2, 4, 5, 6, 17, 100}) {
                Fence fence;
                // The windows cover len + maskSize - 1 elements and src holds no more: 10 for 4
                // sums of 7.
                std::vector<T> x = randomBits<T>(len + maskSize - 1, maskSize);
                T* src = fence.atEnd<T>(x.size());
                memcpy(src, x.data(), x.size() * sizeof(T));
                Guarded<Zeq32f> dst(len, 3);
                ASSERT_EQ(sumWindow(src, dst, len, maskSize), ZEQ_OK);
                ASSERT_TRUE(dst.intact());
                for (int i = 0; i < len; i++) {
                    double sum = 0;
                    for (int k = 0; k < maskSize; k++) sum += x[i + k];
                    // The sums are of whole numbers far below 2^53, so the double is exact and the
                    // only rounding is the one to float.
                    ASSERT_EQ(dst[i], (float)sum) << maskSize << ", " << i;
                }
            }
        T x[2] = {};
        Zeq32f y[1];
        EXPECT_EQ(sumWindow(nullptr, y, 0, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(sumWindow(x, y, 0, 0), ZEQ_ERR_LENGTH);
        EXPECT_EQ(sumWindow(x, y, 1, 0), ZEQ_ERR_MASK_SIZE);
    };
    check(Zeq8u{}, zeqsSumWindow_8u32f, {1, 2, 7, 100, 512});
    check(Zeq16s{}, zeqsSumWindow_16s32f, {1, 2, 7, 100, 512, 513, 4000});

    Zeq16s x[1];
    Zeq32f y[3];
    // Three windows of this mask need 2^31 + 1 elements, a count that overflows an int, and x has
    // one. The call has to refuse before it reads.
    EXPECT_EQ(zeqsSumWindow_16s32f(x, y, 3, INT32_MAX), ZEQ_ERR_MASK_SIZE);     // more than memory holds

    // The longest sums of 32 bits, and longer ones.
    for (int maskSize : {65535, 65536, 200000}) {
        // 65536 * -32768 is -2^31, the lowest number of 32 bits; 200000 * -32768 is about -6.6e9
        // and needs more.
        std::vector<Zeq16s> x(maskSize + 9, -32768);
        x[maskSize + 2] = 32767;
        Zeq32f y[10];
        ASSERT_EQ(zeqsSumWindow_16s32f(x.data(), y, 10, maskSize), ZEQ_OK);
        // Window i ends at i + maskSize - 1 and so takes in the odd element at maskSize + 2 from i
        // = 3 on. Putting 32767 in the place of -32768 adds 65535.
        for (int i = 0; i < 10; i++) EXPECT_EQ(y[i], float(-32768.0 * maskSize + (i < 3 ? 0 : 65535))) << maskSize;
    }
}
