// Copy, Move, Set and Zero.
#include "support.h"

// Tests copying, moving and filling, first for short vectors of each element type and then where
// length, overlap or content calls for another path. The struct gathers the functions of one type,
// and its check method compares them with a rule for single elements before trying bad arguments.
// The tests after it compare whole buffers with a reference made by the standard library, so stray
// writes show up too.
template <class T> struct Vectors {
    ZeqStatus (ZEQCALL *copy)(const T*, T*, int);
    ZeqStatus (ZEQCALL *move)(const T*, T*, int);
    ZeqStatus (ZEQCALL *set)(T, T*, int);
    ZeqStatus (ZEQCALL *zero)(T*, int);

    void check() const {
        expectMap<T, T>(randomBits<T>(300), copy, [](T x) { return x; });
        expectMap<T, T>(randomBits<T>(300), move, [](T x) { return x; });
        T value = randomBits<T>(1, 7)[0], none;
        // Clearing the bytes works for real and complex types alike, and gives the bit pattern
        // that zero must produce.
        memset(&none, 0, sizeof none);
        // The source that expectMap passes is ignored, so fills can share the check made for
        // mappings.
        auto setAll = [&](const T*, T* dst, int len) { return set(value, dst, len); };
        auto zeroAll = [&](const T*, T* dst, int len) { return zero(dst, len); };
        expectMap<T, T>(randomBits<T>(300), setAll, [&](T) { return value; });
        expectMap<T, T>(randomBits<T>(300), zeroAll, [&](T) { return none; });

        T x[2] = {value, value};
        // Here both the pointer and the length are bad, and the pointer has to win.
        EXPECT_EQ(copy(nullptr, x, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(copy(x, nullptr, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(copy(x, x + 1, 0), ZEQ_ERR_LENGTH);
        EXPECT_EQ(move(nullptr, x, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(move(x, x + 1, -1), ZEQ_ERR_LENGTH);
        EXPECT_EQ(set(value, nullptr, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(set(none, x, 0), ZEQ_ERR_LENGTH);
        EXPECT_EQ(zero(nullptr, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(zero(x, -5), ZEQ_ERR_LENGTH);
        // None of the refused calls may have written to x.
        EXPECT_EQ(memcmp(&x[0], &value, sizeof value), 0);
    }
};

#define VECTORS(code) Vectors<Zeq##code>{zeqsCopy_##code, zeqsMove_##code, zeqsSet_##code, zeqsZero_##code}.check()

TEST(Copy, MovesAndFillsBitsOfEveryType) {
    VECTORS(8u), VECTORS(16s), VECTORS(32s), VECTORS(64s), VECTORS(32f), VECTORS(64f);
    VECTORS(16sc), VECTORS(32sc), VECTORS(64sc), VECTORS(32fc), VECTORS(64fc);
}

// From a few kilobytes on, the processor's own fill takes over where the pattern allows it.
template <class T, class Set> void expectLongFills(Set set) {
    T value = randomBits<T>(1, 9)[0];
    // The first two sizes lie on either side of 4 KiB. The division rounds down, so 4095 bytes
    // become 255 elements of 16 bytes.
    for (int bytes : {4095, 4096, 5000, 70007})
        for (int offset : {0, 1, 2, 7, 12, 15}) {
            int len = bytes / sizeof(T);
            Guarded<T> dst(len, offset);
            ASSERT_EQ(set(value, dst, len), ZEQ_OK);
            ASSERT_TRUE(sameBits(std::vector<T>(len, value), dst.values())) << len << " elements at " << offset;
            ASSERT_TRUE(dst.intact());
        }
}
TEST(Set, FillsLongVectors) {
    expectLongFills<Zeq8u>(zeqsSet_8u), expectLongFills<Zeq16s>(zeqsSet_16s);
    expectLongFills<Zeq32f>(zeqsSet_32f), expectLongFills<Zeq64f>(zeqsSet_64f), expectLongFills<Zeq64fc>(zeqsSet_64fc);
}

TEST(Move, TakesEveryOverlap) {
    // The lengths sit around 16 and 64. Distances go one by one near zero, where the overlap is
    // tightest, and in steps of 7 further out.
    for (int len : {1, 5, 15, 16, 17, 40, 64, 65, 100, 200, 5000})
        for (int from : {60, 61, 64})
            for (int distance = -60; distance <= 100; distance += distance > -20 && distance < 20 ? 1 : 7) {
                // With 200 spare bytes both ranges stay inside: the lowest target is 60 - 60 = 0,
                // the highest end 64 + 100 + len.
                std::vector<Zeq8u> v = randomBits<Zeq8u>(len + 200), expected = v;
                // A separate copy of the source keeps std::copy from reading bytes that it has
                // already overwritten.
                std::vector<Zeq8u> source(v.begin() + from, v.begin() + from + len);
                std::copy(source.begin(), source.end(), expected.begin() + from + distance);
                ASSERT_EQ(zeqsMove_8u(&v[from], &v[from + distance], len), ZEQ_OK);
                ASSERT_EQ(v, expected) << len << " bytes moved from " << from << " by " << distance;
            }
}

// Blocks that no cache holds take ways of their own, and so do overlapping ones that lie a kilobyte or more apart.
TEST(Move, TakesLargeBlocks) {
    constexpr int MiB = 1 << 20;
    // The first two moves do not overlap; the others do, with the target 2995 bytes or 1 byte
    // before the source, or 2995 after it. The furthest end, 35 MiB + 8, fits the 36 MiB buffer.
    struct { int len, from, to; } const moves[] = {
        {17 * MiB + 5, 1, 18 * MiB + 3}, {17 * MiB, 18 * MiB, 7}, {70001, 3000, 5}, {70001, 3000, 2999},
        {70001, 5, 3000},
    };
    // The buffers are not reset between moves, so each move starts from the result of the one
    // before.
    std::vector<Zeq8u> v = randomBits<Zeq8u>(36 * MiB), expected = v;
    for (auto [len, from, to] : moves) {
        memmove(&expected[to], &expected[from], len);
        ASSERT_EQ(zeqsMove_8u(&v[from], &v[to], len), ZEQ_OK);
        ASSERT_TRUE(v == expected) << len << " bytes moved from " << from << " to " << to;
    }
    const Zeq64f value = 1.25;
    const int len = 33 * MiB / sizeof value;
    ASSERT_EQ(zeqsSet_64f(value, (Zeq64f*)&v[9], len), ZEQ_OK);
    // Position 9 is no multiple of 8, so the reference is written through memcpy rather than as
    // doubles.
    for (int i = 0; i < len; i++) memcpy(&expected[9 + i * sizeof value], &value, sizeof value);
    EXPECT_TRUE(v == expected);
}

TEST(Vectors, AreNoLongerThanMemory) {
    Zeq64f x[4] = {1, 2, 3, 4};
    // 2^29 elements of 8 bytes are 2^32 bytes, which is 0 in 32 bits, and one element more leaves
    // 8. A check of the wrapped size would let that pass.
    const int tooLong = 1 << 29;                    // its bytes wrap around to none
    EXPECT_EQ(zeqsCopy_64f(x, x + 2, tooLong + 1), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsFlip_64f(x, x + 2, tooLong + 1), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsThreshold_GT_64f_I(x, tooLong, 1), ZEQ_ERR_LENGTH);
    EXPECT_EQ(x[2], 3);
}

TEST(Vectors, AreNotTouchedWithoutNeed) {
    static const Zeq32s constant[40] = {1, 2, 3};   // writing here would be a crash
    const auto nowhere = (const Zeq32s*)64;         // and reading there
    auto fixed = const_cast<Zeq32s*>(constant);
    Zeq32s x[40];
    for (int len : {1, 7, 40}) {
        // Moving onto itself, like the zero constant and the zero shift below, changes no bit, so
        // nothing may be stored.
        EXPECT_EQ(zeqsMove_32s(fixed, fixed, len), ZEQ_OK);
        EXPECT_EQ(zeqsXorC_32u_I(0, (Zeq32u*)fixed, len), ZEQ_OK);
        EXPECT_EQ(zeqsLShiftC_32s_I(0, fixed, len), ZEQ_OK);
        EXPECT_EQ(zeqsThreshold_LTAbs_32f_I((Zeq32f*)fixed, len, 0), ZEQ_OK);
        EXPECT_EQ(zeqsThreshold_LT_32fc_I((Zeq32fc*)fixed, len / 2 + 1, 0), ZEQ_OK);
        // Masking with 0 gives 0 whatever the source holds, as does shifting out all 32 bits
        // below, so the source must not be read.
        EXPECT_EQ(zeqsAndC_32u((const Zeq32u*)nowhere, 0, (Zeq32u*)x, len), ZEQ_OK);
        EXPECT_EQ(zeqsLShiftC_32s(nowhere, 32, x, len), ZEQ_OK);
        EXPECT_EQ(x[len - 1], 0);
    }
}
