// SampleUp and SampleDown.
#include "support.h"

// Works out by plain loops what thinning out and spreading must give, and compares bits.
template <class T> void samples(auto down, auto up) {
    Fence fence;
    for (int factor : {1, 2, 3, 7, 50})
        for (int phase = 0; phase < factor; phase += 1 + factor / 4)
            for (int len : {1, 2, 3, 4, 17, 48, 100}) {
                SCOPED_TRACE(testing::Message() << len << " elements, factor " << factor << ", phase " << phase);
                std::vector<T> x = randomBits<T>(2 * len), kept, spread(len * factor);
                // Nothing may be left: 2 elements with factor 50 and phase 13 keep none.
                for (int i = phase; i < 2 * len; i += factor) kept.push_back(x[i]);
                for (int i = 0; i < len; i++) spread[i * factor + phase] = x[i];

                // Down in two calls, the second of which goes on where the first one stopped.
                T* src = fence.atEnd<T>(2 * len);
                memcpy((void*)src, x.data(), x.size() * sizeof(T));
                Guarded<T> dst(kept.size(), 1);
                // `at` goes in as the place of the next element to keep and comes back counted
                // from the next call's start. With 4 elements, factor 3 and phase 1, the first
                // call keeps x[1] and leaves 0, and the second keeps x[4] and x[7].
                int first, second, at = phase;
                ASSERT_EQ(down(src, len, dst, &first, factor, &at), ZEQ_OK);
                ASSERT_EQ(down(src + len, len, dst + first, &second, factor, &at), ZEQ_OK);
                ASSERT_EQ(first + second, (int)kept.size());
                ASSERT_TRUE(sameBits(kept, dst.values()) && dst.intact());

                Guarded<T> wide(len * factor, 1);
                at = phase;
                ASSERT_EQ(up(src, len, wide, &first, factor, &at), ZEQ_OK);
                // Each element gives a whole group of `factor`, so the phase does not move.
                ASSERT_TRUE(first == len * factor && at == phase);
                ASSERT_TRUE(sameBits(spread, wide.values()) && wide.intact());
            }
    T x[2] = {}, y[2];
    int len = 77, phase = 1;
    // The checks go in the order null, length, factor, phase.
    for (auto f : {down, up}) {
        EXPECT_EQ(f(x, 0, y, &len, 0, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(f(x, 0, y, &len, 0, &phase), ZEQ_ERR_LENGTH);
        EXPECT_EQ(f(x, 1, y, &len, 0, &phase), ZEQ_ERR_SAMPLE_FACTOR);
        EXPECT_EQ(f(x, 1, y, &len, 1, &phase), ZEQ_ERR_SAMPLE_PHASE);
    }
    // The 2 * INT32_MAX results do not fit an int.
    EXPECT_EQ(up(x, 2, y, &len, INT32_MAX, &phase), ZEQ_ERR_LENGTH);
    EXPECT_EQ(len, 77);
    EXPECT_EQ(down(x, 2, y, &len, INT32_MAX, &phase), ZEQ_OK);
    // x[1] is kept. The next place, 1 + INT32_MAX, overflows until the 2 elements passed are taken
    // off.
    EXPECT_TRUE(len == 1 && phase == INT32_MAX - 1);
}

TEST(Sample, UpAndDown) {
    samples<Zeq16s>(zeqsSampleDown_16s, zeqsSampleUp_16s);
    samples<Zeq16sc>(zeqsSampleDown_16sc, zeqsSampleUp_16sc);
    samples<Zeq32f>(zeqsSampleDown_32f, zeqsSampleUp_32f);
    samples<Zeq32fc>(zeqsSampleDown_32fc, zeqsSampleUp_32fc);
    samples<Zeq64f>(zeqsSampleDown_64f, zeqsSampleUp_64f);
    samples<Zeq64fc>(zeqsSampleDown_64fc, zeqsSampleUp_64fc);
}
