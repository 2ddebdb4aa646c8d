// Resamplers: sines at other rates against the exact ones, streams in pieces, filters to be read and set.
#include <float.h>

#include <algorithm>
#include <cmath>

#include "support.h"

namespace {

// A type of two bytes is taken for 16-bit integers. An amplitude of 20000 leaves room below 32767
// for results that overshoot the sine.
template <class T> constexpr double scale = sizeof(T) == 2 ? 20000 : 1;

template <class T> std::vector<T> sine(double frequency, int from, int len) {
    std::vector<T> x(len);
    for (int i = 0; i < len; i++) {
        double y = scale<T> * std::sin(2 * M_PI * frequency * (from + i) + 0.3);
        // Turning a double into an integer cuts off its fraction, an error of up to a whole step,
        // so 16-bit samples are rounded first.
        x[i] = sizeof(T) == 2 ? std::nearbyint(y) : y;
    }
    return x;
}

// Largest difference from the sine at the new rate, as a part of full scale.
template <class T> double error(const std::vector<T>& y, double frequency, double factor, double start) {
    double most = 0;
    // Result i belongs to the time start + i / factor, counted in samples of the input.
    for (size_t i = 0; i < y.size(); i++)
        most = std::max(most, std::abs(y[i] / scale<T> - std::sin(2 * M_PI * frequency * (start + i / factor) + 0.3)));
    return most;
}

// Resamples 2000 elements in pieces. run(src, len, dst, time, written) gets a vector with room before and behind.
template <class T, class Run> std::vector<T> stream(double frequency, int most, double& time, Run run) {
    // The sine goes on for 300 elements on either side of the 2000, so the filter meets true
    // samples there and no edge disturbs the first and last results.
    const int room = 300, len = 2000;
    std::vector<T> x = sine<T>(frequency, -room, len + 2 * room), y;
    for (int i = 0, piece = 1; i < len; i += piece++) {
        // With most = 0 everything goes in one call. With most = 100 the pieces are 1, 2 and so on
        // up to 62, which makes 1953, and then the last 47.
        if (piece > most || piece > len - i) piece = len - i;
        // `time` counts from the start of the stream and `own` from the start of this piece, which
        // is what a call expects of the pointer it gets.
        double own = time - i;              // a call goes on from the whole part of its time
        const int left = piece - (int)own;
        // The last call may have stepped past this whole piece. At own = 1.7 a piece of 3 has 2
        // samples left, but a piece of 1 has none; then time stays as it is, and a later piece
        // goes on from it.
        if (left < 1) continue;
        std::vector<T> dst(161 * left);          // for the highest factor
        int written;
        // The pointer is to the start of the piece, not to where own lies, while the length leaves
        // out the samples already passed.
        EXPECT_EQ(run(&x[room + i], left, dst.data(), &own, &written), ZEQ_OK);
        time = own + i;
        y.insert(y.end(), dst.begin(), dst.begin() + written);
    }
    return y;
}

}  // namespace

// Gives the first four arguments of the checks below: FUNCTIONS(ResamplePolyphase, 32f) is
// Zeq32f{}, whose value only tells T, and then the functions for the size, the spec and the
// resampling.
#define FUNCTIONS(name, T) Zeq##T{}, zeqs##name##GetSize_##T, zeqs##name##Init_##T, zeqs##name##_##T

TEST(Resample, AnyFactor) {
    auto check = []<class T>(T, auto getSize, auto init, auto resample, ZeqHint hint, double bound) {
        int size;
        ASSERT_EQ(getSize(40, 256, &size, hint), ZEQ_OK);
        Guarded<Zeq8u> block(size, 4);
        auto spec = (ResamplePolyphaseSpec*)block.data();
        ASSERT_EQ(init(40, 256, 0.9f, 9, spec, hint), ZEQ_OK);
        ASSERT_TRUE(block.intact());
        for (double factor : {0.37, 0.999, 1.0, 1.0884, 3.3}) {
            SCOPED_TRACE(factor);
            // The sine lies at 0.3 of the lower of the two rates, below the half at which it would
            // fold over. For a factor of 0.37 that is 0.111 cycles for each input sample.
            const double frequency = 0.3 * std::min(factor, 1.0);
            auto run = [&](const T* src, int len, T* dst, double* time, int* written) {
                return resample(src, len, dst, factor, 1, time, written, spec);
            };
            double time = 0.25, pieces = 0.25;
            // The same stream runs once in one call and once in pieces, both from 0.25. Each is
            // held against the sine and not against the other; only their end times are compared.
            std::vector<T> y = stream<T>(frequency, 0, time, run), again = stream<T>(frequency, 100, pieces, run);
            EXPECT_LT(error(y, frequency, factor, 0.25), bound);
            EXPECT_NEAR(time, pieces, 1e-9);
            // The steps from 0.25 to the end of the 2000 samples are 1 / factor long, so the count
            // can be off by one at most.
            EXPECT_NEAR(y.size(), 2000 * factor, 1);
            EXPECT_LT(error(again, frequency, factor, 0.25), bound);
        }
    };
    check(FUNCTIONS(ResamplePolyphase, 32f), ZEQ_HINT_FAST, 3e-5);
    check(FUNCTIONS(ResamplePolyphase, 16s), ZEQ_HINT_FAST, 5e-4);
    check(FUNCTIONS(ResamplePolyphase, 16s), ZEQ_HINT_ACCURATE, 8e-5);
}

TEST(Resample, Ratios) {
    auto check = []<class T>(T, auto getSize, auto init, auto resample, ZeqHint hint, double bound) {
        for (int inRate : {1, 3, 7, 160})
            for (int outRate : {1, 2, 5, 147}) {
                if (inRate > 7 * outRate) continue;     // the filter would have to be longer
                SCOPED_TRACE(testing::Message() << inRate << " to " << outRate);
                const double factor = (double)outRate / inRate, frequency = 0.3 * std::min(factor, 1.0);
                // The filter gets longer as the output rate falls. 7 to 1 is the steepest ratio
                // let through, and 40 * 7 = 280 is the cap; 160 to 147 gives 43.
                const int len = std::min(40 / std::min(factor, 1.0), 280.0);
                int size, tapsLen, height;
                ASSERT_EQ(getSize(inRate, outRate, len, &size, &tapsLen, &height, hint), ZEQ_OK);
                Guarded<Zeq8u> block(size, 4);
                auto spec = (ResamplePolyphaseFixedSpec*)block.data();
                ASSERT_EQ(init(inRate, outRate, len, 0.9f, 9, spec, hint), ZEQ_OK);
                ASSERT_TRUE(block.intact());
                // The factor is not passed on, since it is part of the spec.
                auto run = [&](const T* src, int len, T* dst, double* time, int* written) {
                    return resample(src, len, dst, 1, time, written, spec);
                };
                double time = 0, pieces = 0;
                std::vector<T> y = stream<T>(frequency, 0, time, run);
                EXPECT_LT(error(y, frequency, factor, 0), bound);
                // With a fixed ratio the pieces must give the same bits as the single call, which
                // is more than AnyFactor asks.
                EXPECT_TRUE(sameBits(y, stream<T>(frequency, 100, pieces, run)));
                EXPECT_NEAR(time, pieces, 1e-9);
            }
    };
    check(FUNCTIONS(ResamplePolyphaseFixed, 32f), ZEQ_HINT_FAST, 2e-5);
    check(FUNCTIONS(ResamplePolyphaseFixed, 32f), ZEQ_HINT_ACCURATE, 2e-5);
    check(FUNCTIONS(ResamplePolyphaseFixed, 16s), ZEQ_HINT_FAST, 5e-4);
    check(FUNCTIONS(ResamplePolyphaseFixed, 16s), ZEQ_HINT_ACCURATE, 8e-5);
}

TEST(Resample, SizesAndChecks) {
    int size, len, height;
    EXPECT_EQ(zeqsResamplePolyphaseGetSize_32f(4, 16, &size, 0), ZEQ_OK);
    EXPECT_EQ(size, 576);
    EXPECT_EQ(zeqsResamplePolyphaseGetSize_16s(4, 16, &size, ZEQ_HINT_FAST), ZEQ_OK);
    EXPECT_EQ(size, 512);
    EXPECT_EQ(zeqsResamplePolyphaseGetSize_32f(1, 2, &size, 0), ZEQ_OK);
    // A window of 1 with 2 steps passes and 0.9 does not, but the window alone does not decide:
    // SizesInEveryRoundingMode gets sizes for 0.07 with far more steps.
    EXPECT_EQ(zeqsResamplePolyphaseGetSize_32f(0.9f, 2, &size, 0), ZEQ_ERR_VALUE);
    EXPECT_EQ(zeqsResamplePolyphaseGetSize_32f(INFINITY, 2, &size, 0), ZEQ_ERR_VALUE);
    EXPECT_EQ(zeqsResamplePolyphaseGetSize_32f(1e6, 500, &size, 0), ZEQ_ERR_VALUE);     // 3 GB
    // The bad step is reported before the window, which is not a number.
    EXPECT_EQ(zeqsResamplePolyphaseGetSize_32f(NAN, 0, &size, 0), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsResamplePolyphaseFixedGetSize_32f(6, 4, 16, &size, &len, &height, 0), ZEQ_OK);
    // The height is the output rate once the common divisor is gone: 6 to 4 is 3 to 2, which makes
    // 2 rows.
    EXPECT_TRUE(size == 364 && len == 16 && height == 2);
    EXPECT_EQ(zeqsResamplePolyphaseFixedGetSize_16s(6, 4, 16, &size, &len, &height, ZEQ_HINT_FAST), ZEQ_OK);
    EXPECT_EQ(size, 340);
    EXPECT_EQ(zeqsResamplePolyphaseFixedGetSize_32f(2, 3, 5, &size, &len, &height, 0), ZEQ_OK);
    // The 5 taps asked for come back as 8, so a caller has to take the length from here and not
    // from its own request.
    EXPECT_TRUE(size == 316 && len == 8 && height == 3);
    EXPECT_EQ(zeqsResamplePolyphaseFixedGetSize_32f(1, INT32_MAX, 4, &size, &len, &height, 0), ZEQ_ERR_VALUE);

    std::vector<Zeq8u> block(600);
    auto any = (ResamplePolyphaseSpec*)block.data();
    // Values on both sides of the allowed range; 1 passes below, and 700 in SteepWindows.
    for (float alpha : {0.999f, 800.0f, INFINITY, NAN})
        EXPECT_EQ(zeqsResamplePolyphaseInit_32f(4, 16, 1, alpha, any, 0), ZEQ_ERR_VALUE);
    EXPECT_EQ(zeqsResamplePolyphaseInit_32f(4, 16, 0, 1, any, 0), ZEQ_ERR_VALUE);
    ASSERT_EQ(zeqsResamplePolyphaseInit_32f(4, 16, 1, 1, any, 0), ZEQ_OK);
    Zeq32f x[16] = {}, y[16];
    double time = 0;
    int written = 7;
    for (double factor : {0.0, -1.0, (double)NAN, (double)INFINITY, 1e12, 1e20})
        EXPECT_EQ(zeqsResamplePolyphase_32f(x + 8, 1, y, factor, 1, &time, &written, any), ZEQ_ERR_LENGTH) << factor;
    // A refused call leaves the count as it was.
    EXPECT_EQ(written, 7);
    EXPECT_EQ(zeqsResamplePolyphase_32f(x + 8, 1, y, 4, 1, &time, &written, any), ZEQ_OK);
    // One sample at factor 4 has results at 0, 0.25, 0.5 and 0.75; the next step, at 1, belongs to
    // the next call.
    EXPECT_TRUE(written == 4 && time == 1);
    // The call before left time at 1, so it is set back for the result to lie on the infinite
    // sample. That must come through as infinity, not as NaN.
    x[8] = INFINITY, time = 0;
    EXPECT_EQ(zeqsResamplePolyphase_32f(x + 8, 1, y, 1, 1, &time, &written, any), ZEQ_OK);
    EXPECT_EQ(y[0], INFINITY);
}

// A program may ask for a size in one rounding mode, and make the spec in another.
TEST(Resample, SizesInEveryRoundingMode) {
    // Collects 43 sizes: two types for 20 numbers of taps, and three windows with the largest
    // step. They are compared as a list, so their order has to stay the same from run to run.
    auto sizes = [] {
        std::vector<int> all;
        int size, len, height;
        for (int taps = 2700; taps < 2720; taps++)
            for (auto getSize : {zeqsResamplePolyphaseFixedGetSize_32f, zeqsResamplePolyphaseFixedGetSize_16s}) {
                EXPECT_EQ(getSize(35, 2, taps, &size, &len, &height, ZEQ_HINT_FAST), ZEQ_OK);
                all.push_back(size);
            }
        for (float window : {0.07f, 0.08f, 0.09f}) {
            EXPECT_EQ(zeqsResamplePolyphaseGetSize_16s(window, INT32_MAX, &size, ZEQ_HINT_FAST), ZEQ_OK);
            all.push_back(size);
        }
        return all;
    };
    // Taken in the mode that the test starts in, and then compared with what each other mode
    // gives.
    const std::vector<int> expected = sizes();
    forEveryControlWord([&] { EXPECT_EQ(sizes(), expected); });
}

// At equal rates the filter is a single tap. Rows can be read and replaced, and 16-bit products are exact at the ends
// of their range.
TEST(Resample, FiltersOfRatios) {
    int size, len, height;
    zeqsResamplePolyphaseFixedGetSize_16s(5, 5, 8, &size, &len, &height, ZEQ_HINT_FAST);
    // The size was asked for with ZEQ_HINT_FAST alone, but the loop makes a spec with the other
    // hint in the same block, so the block is twice as large.
    std::vector<Zeq8u> block(2 * size);
    auto spec = (ResamplePolyphaseFixedSpec*)block.data();
    for (ZeqHint hint : {ZEQ_HINT_FAST, ZEQ_HINT_ACCURATE}) {
        ASSERT_EQ(zeqsResamplePolyphaseFixedInit_16s(5, 5, 8, 1, 5, spec, hint), ZEQ_OK);
        // 16384 stands for a factor of 1: with this row the results equal the samples.
        std::vector<Zeq16s> x(40), y(20), row(12), taps = {0, 0, 0, 0, 16384, 0, 0, 0, 0, 0, 0, 0};
        // The remainder lies between 0 and 65535, so the samples stay within 16 bits while they
        // run down from 32767 and start again near the top: 66000 % 65536 is 464 at i = 22.
        for (int i = 0; i < 40; i++) x[i] = 32767 - 3000 * i % 65536;
        ASSERT_EQ(zeqsResamplePolyphaseGetFixedFilter_16s(row.data(), 12, 1, spec), ZEQ_OK);
        EXPECT_EQ(row, taps);
        double time = 0;
        int written;
        ASSERT_EQ(zeqsResamplePolyphaseFixed_16s(&x[10], 20, y.data(), 1, &time, &written, spec), ZEQ_OK);
        EXPECT_TRUE(std::equal(y.begin(), y.end(), &x[10]) && written == 20 && time == 20);

        std::fill(row.begin(), row.end(), -32768), std::fill(x.begin(), x.end(), -32768);
        ASSERT_EQ(zeqsResamplePolyphaseSetFixedFilter_16s(row.data(), 12, 1, spec), ZEQ_OK);
        // time still stands at 20, so this result lies at x[30]. That does no harm, because the
        // whole of x now holds one value and the taps still find samples on both sides.
        ASSERT_EQ(zeqsResamplePolyphaseFixed_16s(&x[10], 1, y.data(), 0.01f, &time, &written, spec), ZEQ_OK);
        // A tap of -32768 is -2, and nine of the twelve places in the row count. The exact value
        // is 5898.24.
        EXPECT_EQ(y[0], 5898);          // 9 * 2 * 32768 / 100
        // Equal rates have one row, so two are refused.
        EXPECT_EQ(zeqsResamplePolyphaseSetFixedFilter_16s(row.data(), 12, 2, spec), ZEQ_ERR_LENGTH);
    }
}

// Rows so far apart that their places would wrap round.
TEST(Resample, RefusesRowsThatNoMemoryHolds) {
    int size, len, height;
    zeqsResamplePolyphaseFixedGetSize_32f(2, 5, 8, &size, &len, &height, ZEQ_HINT_FAST);
    std::vector<Zeq8u> block(size);
    auto spec = (ResamplePolyphaseFixedSpec*)block.data();
    ASSERT_EQ(zeqsResamplePolyphaseFixedInit_32f(2, 5, 8, 0.9f, 5, spec, ZEQ_HINT_FAST), ZEQ_OK);
    std::vector<Zeq32f> row(len + 4);
    // Rows 2^29 floats apart are 2^31 bytes apart, so the third begins 2^32 bytes on, which in 32
    // bits is the first again. `row` has room for one row only, so the refusal must come before
    // anything is copied.
    EXPECT_EQ(zeqsResamplePolyphaseGetFixedFilter_32f(row.data(), 1 << 29, 3, spec), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsResamplePolyphaseSetFixedFilter_32f(row.data(), 1 << 29, 3, spec), ZEQ_ERR_LENGTH);
}

// Specs in memory that nothing guards, for functions with these names.
#define SPEC(type, name, ...)                                                          \
    std::vector<Zeq64f> name##Block(1 << 12);                                          \
    auto name = (type*)name##Block.data();                                             \
    ASSERT_EQ(__VA_ARGS__, ZEQ_OK)

// A stream in blocks, each from where the last one ended, has the bits of one call: after a day as after a second.
TEST(Resample, LongStreams) {
    const int blocks = 10000, room = 8, block = 49;
    // Both factors used below are under 1.25 or equal to it, so twice the samples is room enough
    // for the results.
    std::vector<Zeq32f> x(blocks * block + 2 * room), whole(2 * x.size()), y(whole.size());
    // As 7919 and 1000 share no divisor, each run of 1000 elements takes every whole number from
    // -500 to 499 once.
    for (Zeq32f& element : x) element = (&element - &x[0]) * 7919 % 1000 - 500;
    // Calls run(src, len, dst, time, written) once, then for all blocks.
    auto check = [&](double first, auto run, auto compare) {
        SCOPED_TRACE(first);
        for (bool equal : {true, false}) {
            std::mt19937 random(1);
            double time = first, inBlocks = first;
            int written, total = 0, end = 0;
            // After a block its length is taken off, so inBlocks counts from the start of the next
            // one. `end` counts the samples so far and later is the length for the single call.
            for (int i = 0, len; i < blocks; i++, end += len, inBlocks -= len) {
                // Random lengths run from 1 to 49, so the blocks never need more samples than x
                // has.
                len = equal ? block : random() % block + 1;
                ASSERT_EQ(run(&x[room + end], len, &y[total], &inBlocks, &written), ZEQ_OK);
                // A block ends at the first step past its last sample, and a step is shorter than
                // one sample here: 441 / 480 or 0.8. The hundredths allow for rounding.
                ASSERT_TRUE(inBlocks > len - 0.01 && inBlocks < len + 1.01) << "block " << i;
                total += written;
            }
            ASSERT_EQ(run(&x[room], end, whole.data(), &time, &written), ZEQ_OK);
            ASSERT_EQ(total, written);
            EXPECT_NEAR(inBlocks, time - end, 1e-9);
            compare(std::vector(whole.begin(), whole.begin() + written), std::vector(y.begin(), y.begin() + written));
        }
    };
    // SPEC declares ratioBlock and the pointer ratio into it before it makes the call, so the call
    // can already name ratio. A failure ends the test.
    SPEC(ResamplePolyphaseFixedSpec, ratio,
         zeqsResamplePolyphaseFixedInit_32f(441, 480, 8, 0.9f, 5, ratio, ZEQ_HINT_FAST));
    for (double first : {0.0, 0.3, 0.001, 0.9999})
        check(first, [&](const Zeq32f* src, int len, Zeq32f* dst, double* time, int* written) {
            return zeqsResamplePolyphaseFixed_32f(src, len, dst, 1, time, written, ratio);
        }, [](const auto& whole, const auto& blocks) { EXPECT_TRUE(sameBits(whole, blocks)); });
    SPEC(ResamplePolyphaseSpec, any, zeqsResamplePolyphaseInit_32f(4, 16, 0.9f, 5, any, ZEQ_HINT_FAST));
    // The steps are 0.8 long, so the times are 0.3, 1.1, 1.9 and so on, odd numbers of tenths and
    // never a whole one. At a whole time, rounding could give a result to one block or to the
    // next, and the counts would differ.
    check(0.3, [&](const Zeq32f* src, int len, Zeq32f* dst, double* time, int* written) {       // none at an end
        return zeqsResamplePolyphase_32f(src, len, dst, 1.25, 1, time, written, any);
    }, [](const auto& whole, const auto& blocks) {
        // Here the times are sums that round differently in blocks, so values of up to 500 may be
        // 0.01 apart.
        for (size_t i = 0; i < whole.size(); i++) ASSERT_NEAR(whole[i], blocks[i], 0.01) << i;
    });
}

// There are as many results as steps from the first time to the end of the last sample, also where rounding decides
// whether one more fits.
TEST(Resample, CountsSteps) {
    SPEC(ResamplePolyphaseSpec, any, zeqsResamplePolyphaseInit_32f(4, 16, 0.9f, 5, any, ZEQ_HINT_FAST));
    std::vector<Zeq32f> x(1000), y(2000);
    for (auto [in, out] : {std::pair{1, 3}, {1, 6}, {1, 10}, {2, 3}, {3, 2}, {5, 6}, {441, 480}, {480, 441}}) {
        const double factor = (double)out / in;
        double time = 0;
        for (int block = 0; block < 100; block++) {
            // The length is a multiple of `in`, so the steps come back to the end of the block,
            // where rounding decides. It is 500 at most, which with the 200 elements in front
            // stays within x.
            const int len = (1 + block % (500 / std::max(in, out))) * in;
            int written, steps = 0;
            // The steps are added up one by one, as dividing could give another count. From 1 to
            // 10, ten steps of 0.1 in doubles make 0.9999999999999999, which is still below 1, so
            // a single sample has 11 results. The whole part of time is added because the length
            // counts from there.
            for (double t = time; t < len + std::trunc(time); t += 1 / factor) steps++;
            ASSERT_EQ(zeqsResamplePolyphase_32f(&x[200], len, &y[0], factor, 1, &time, &written, any), ZEQ_OK);
            ASSERT_EQ(written, steps) << in << " to " << out << ", block " << block;
            time -= len;
        }
    }
}

// No result reads further than the header says.
TEST(Resample, Reach) {
    Fence memory;
    const int len = 20;
    std::vector<Zeq32f> y(100);
    auto check = [&](int reach, auto run) {
        for (double first : {0.0, 0.001, 0.5, 0.999}) {
            double time = first;
            int written;
            // The first call has `reach` elements between the start of the memory and its signal,
            // and the second has as many between its last sample and the end. Each side is thus
            // tested by a call of its own.
            Zeq32f *start = memory.atStart<Zeq32f>(), *end = memory.atEnd<Zeq32f>(len + reach);
            EXPECT_EQ(run(start + reach, &time, &written), ZEQ_OK);
            // A call moves time on, so the second needs it set back.
            time = first;
            EXPECT_EQ(run(end, &time, &written), ZEQ_OK);
        }
    };
    const struct { float window; int step; double factor; } cases[] = {
        {2.45f, 1, 0.24}, {2.45f, 1, 1}, {2, 1, 3.7}, {4, 16, 0.5}, {4, 16, 1.3}, {40, 256, 0.99}, {40, 64, 2.7}};
    for (auto [window, step, factor] : cases) {
        SCOPED_TRACE(testing::Message() << window << ", " << step << ", " << factor);
        std::vector<Zeq64f> block(1 << 13);
        auto spec = (ResamplePolyphaseSpec*)block.data();
        ASSERT_EQ(zeqsResamplePolyphaseInit_32f(window, step, 0.9f, 5, spec, ZEQ_HINT_FAST), ZEQ_OK);
        // Below a factor of 1 the filter is stretched by 1 / factor. A window of 4 with 16 steps
        // at 0.5 reaches (2 + 0.0625) / 0.5 = 4.125, so 5 elements.
        const int reach = std::ceil((window / 2 + 1.0 / step) / std::min(factor, 1.0));
        check(reach, [&](const Zeq32f* src, double* time, int* written) {
            return zeqsResamplePolyphase_32f(src, len, y.data(), factor, 1, time, written, spec);
        });
    }
    SPEC(ResamplePolyphaseFixedSpec, ratio,
         zeqsResamplePolyphaseFixedInit_32f(2, 3, 12, 0.9f, 5, ratio, ZEQ_HINT_FAST));
    // Twelve taps reach 6 elements to either side.
    check(6, [&](const Zeq32f* src, double* time, int* written) {
        return zeqsResamplePolyphaseFixed_32f(src, len, y.data(), 1, time, written, ratio);
    });
}

// Times and factors for which a result would read what no memory holds, with results that wrap around to the signal.
TEST(Resample, TimesOutOfMemory) {
    SPEC(ResamplePolyphaseSpec, any, zeqsResamplePolyphaseInit_32f(4, 16, 0.9f, 5, any, ZEQ_HINT_FAST));
    SPEC(ResamplePolyphaseFixedSpec, ratio,
         zeqsResamplePolyphaseFixedInit_32f(2, 3, 8, 0.9f, 5, ratio, ZEQ_HINT_FAST));
    Zeq32f x[40] = {}, y[40];
    Zeq16s shorts[40] = {}, results[40];
    int written = 7;
    // At 2^30 floats the distance is 2^32 bytes, which in 32 bits leads back to the signal itself.
    // A refused call must leave time alone, as the next one is given the same variable.
    for (double time : {1e10, -1e10, 0x1p30, -0x1p30, 0x1p31, 0x1p32, 1e300, (double)INFINITY, (double)NAN}) {
        SCOPED_TRACE(time);
        EXPECT_EQ(zeqsResamplePolyphase_32f(x + 20, 1, y, 1, 1, &time, &written, any), ZEQ_ERR_LENGTH);
        EXPECT_EQ(zeqsResamplePolyphaseFixed_32f(x + 20, 1, y, 1, &time, &written, ratio), ZEQ_ERR_LENGTH);
        if (std::abs(time) == 0x1p30) continue;     // there may be 2 GB
        EXPECT_EQ(zeqsResamplePolyphase_16s(shorts + 20, 1, results, 1, 1, &time, &written, any), ZEQ_ERR_LENGTH);
        EXPECT_EQ(zeqsResamplePolyphaseFixed_16s(shorts + 20, 1, results, 1, &time, &written, ratio), ZEQ_ERR_LENGTH);
    }
    double time = 0;
    // The filter is stretched by 1e10 here and would reach about 2e10 samples to either side,
    // although the time itself is good.
    EXPECT_EQ(zeqsResamplePolyphase_32f(x + 20, 1, y, 1e-10, 1, &time, &written, any), ZEQ_ERR_LENGTH);
    EXPECT_TRUE(written == 7 && time == 0);
}

// Whatever the rounding mode, windows that are too steep are refused, and at once.
TEST(Resample, SteepWindows) {
    std::vector<Zeq64f> block(1 << 12);
    auto any = (ResamplePolyphaseSpec*)block.data();
    auto ratio = (ResamplePolyphaseFixedSpec*)block.data();
    forEveryControlWord([&] {
        for (float alpha : {720.0f, 1e9f, FLT_MAX}) {
            EXPECT_EQ(zeqsResamplePolyphaseInit_32f(4, 16, 0.9f, alpha, any, 0), ZEQ_ERR_VALUE);
            EXPECT_EQ(zeqsResamplePolyphaseFixedInit_16s(2, 3, 8, 0.9f, alpha, ratio, 0), ZEQ_ERR_VALUE);
        }
        // The largest value tried that has to pass, in each mode, so that the limit does not creep
        // down.
        EXPECT_EQ(zeqsResamplePolyphaseInit_32f(4, 16, 0.9f, 700, any, 0), ZEQ_OK);
    });
}
