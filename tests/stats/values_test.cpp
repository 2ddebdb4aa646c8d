// Values counted, looked up and replaced.
#include <limits.h>

#include <algorithm>
#include <cmath>

#include "support.h"

// Functions that count, look up and replace values are compared with plain reference code over
// random data, then with picked cases whose answers are written out. Fences and guard bytes around
// the data reveal access beyond the ends. Calls with bad arguments come last in each part: a null
// pointer is reported ahead of a bad length, and the outputs checked afterwards must be unchanged.
TEST(Values, CountInRange) {
    Fence fence;
    for (int len : tellingLengths) {
        std::vector<Zeq32s> v = randomBits<Zeq32s>(len);
        // Random 32-bit values would hardly ever fall into the narrow ranges below, so every other
        // element becomes a number from -3 to 3.
        for (int i = 0; i < len; i += 2) v[i] = i % 7 - 3;
        Zeq32s* end = fence.atEnd<Zeq32s>(len);
        std::copy(v.begin(), v.end(), end);
        // Both bounds are exclusive: between 0 and 1 lies no integer, and a lower bound above the
        // upper one also counts nothing.
        for (auto [lower, upper] : {std::pair{-2, 2}, {2, -2}, {0, 1}, {INT_MIN, INT_MAX}, {INT_MIN, -1}}) {
            int count = -1;
            ASSERT_EQ(zeqsCountInRange_32s(end, len, &count, lower, upper), ZEQ_OK);
            ASSERT_EQ(count, std::count_if(v.begin(), v.end(), [&](int x) { return lower < x && x < upper; }))
                << len << " elements between " << lower << " and " << upper;
        }
    }
    // With the extreme values as bounds, elements equal to them still don't count, which leaves
    // only the 0.
    const Zeq32s ends[] = {INT_MIN, INT_MAX, 0};
    int count = 7;
    EXPECT_EQ(zeqsCountInRange_32s(nullptr, 0, &count, 0, 1), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsCountInRange_32s(ends, 0, nullptr, 0, 1), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsCountInRange_32s(ends, 0, &count, 0, 1), ZEQ_ERR_LENGTH);
    EXPECT_EQ(count, 7);
    EXPECT_EQ(zeqsCountInRange_32s(ends, 3, &count, INT_MIN, INT_MAX), ZEQ_OK);
    EXPECT_EQ(count, 1);
}

TEST(Values, FindNearest) {
    // Against the distance to every entry; of equal distances the lower entry counts.
    for (int tableLen : {1, 2, 3, 10, 1000}) {
        // The second seed matters: with the table's own seed the values would start with the very
        // entries of the table.
        std::vector<Zeq16u> table = randomBits<Zeq16u>(tableLen), values = randomBits<Zeq16u>(300, 2);
        std::sort(table.begin(), table.end());
        // Thirty values are exact entries, so distance 0 occurs at any table length.
        for (int i = 0; i < 30; i++) values[i] = table[i * 7 % tableLen];
        std::vector<Zeq16u> expected;
        for (int x : values)
            expected.push_back(*std::min_element(table.begin(), table.end(), [=](int a, int b) {
                // As ints the differences can be negative, where 16 unsigned bits would wrap.
                // min_element() keeps the first of equals, which in a sorted table is the lower
                // entry.
                return abs(a - x) < abs(b - x);
            }));
        Guarded<Zeq16u> nearest(300, 1);
        Guarded<int> index(300, 3);
        ASSERT_EQ(zeqsFindNearest_16u(values.data(), nearest, index, 300, table.data(), tableLen), ZEQ_OK);
        ASSERT_TRUE(sameBits(expected, nearest.values()));
        ASSERT_TRUE(nearest.intact() && index.intact());
        // The index is judged by the entry it points to, because a random table may hold an entry
        // twice.
        for (int i = 0; i < 300; i++) ASSERT_EQ(table[index.values()[i]], expected[i]);
        // This run overwrites the values with their results, so it has to follow the checks that
        // need them.
        ASSERT_EQ(zeqsFindNearest_16u(values.data(), values.data(), index, 300, table.data(), tableLen), ZEQ_OK);
        ASSERT_TRUE(sameBits(expected, values));
    }

    // Among equal entries, and in a table that is out of order, the steps of the search decide.
    struct Case { std::vector<Zeq16u> table; Zeq16u value; int index; };
    // 15 is as far from 10 as from 20 and takes the lower. Equal entries give neither always the
    // first nor always the last: 5 is found at index 2 in one table and at 0 in another. In the
    // unordered table 4 yields the entry 2, although 3 is nearer.
    for (const Case& c : {Case{{10, 20, 30, 40}, 15, 0}, {{10, 20, 30, 40}, 16, 1}, {{10, 20, 30, 40}, 65535, 3},
                          {{1, 5, 5, 9}, 5, 2}, {{5, 5, 9}, 5, 0}, {{1, 9, 9}, 9, 2}, {{1, 8, 3, 2, 9}, 4, 3}}) {
        Zeq16u nearest = 0;
        int index = -1;
        EXPECT_EQ(zeqsFindNearestOne_16u(c.value, &nearest, &index, c.table.data(), c.table.size()), ZEQ_OK);
        EXPECT_EQ(index, c.index) << c.value;
        EXPECT_EQ(nearest, c.table[index]);
    }

    Zeq16u x[1] = {7};
    int index[1] = {7};
    EXPECT_EQ(zeqsFindNearestOne_16u(1, nullptr, index, x, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsFindNearestOne_16u(1, x, nullptr, x, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsFindNearestOne_16u(1, x, index, nullptr, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsFindNearestOne_16u(1, x, index, x, 0), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsFindNearest_16u(x, x, index, 0, nullptr, 1), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsFindNearest_16u(x, x, index, 0, x, 1), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsFindNearest_16u(x, x, index, 1, x, 0), ZEQ_ERR_LENGTH);
    EXPECT_EQ(index[0], 7);
}

// By their bits, which a signalling NaN doesn't keep everywhere.
template <class T, class Bits> void expectNaNsReplaced(ZeqStatus (ZEQCALL *replace)(T*, int, T), Bits infinity) {
    const Bits sign = Bits(1) << (8 * sizeof(T) - 1);
    // Four of these are NaNs: the one just above infinity with either sign, all bits set, and the
    // one with the top fraction bit set. The others come close without being one: both infinities,
    // both zeros, the smallest denormal and the largest finite number.
    const Bits some[] = {infinity, infinity | sign, infinity + 1, (infinity + 1) | sign, Bits(~Bits(0)),
                         infinity | infinity >> 1, 0, sign, 1, infinity - 1};
    // The second replacement is a NaN itself, and its bits must arrive unchanged.
    for (Bits value : {Bits(infinity - 5), Bits(infinity + 3)})
        for (int len : tellingLengths)
            for (int offset : {0, 4, 1}) {
                std::vector<Bits> v(len), expected;
                // Stretches of 20 special values alternate with 20 tiny denormals, so blocks
                // without a NaN occur too. Adding len shifts which special value comes first.
                for (int i = 0; i < len; i++) v[i] = i % 40 < 20 ? some[(i + len) % 10] : i;
                // Without the sign, the bits of a NaN are an integer above those of infinity:
                // 0xFF800001 becomes 0x7F800001, which exceeds 0x7F800000.
                for (Bits x : v) expected.push_back((x & ~sign) > infinity ? value : x);
                Guarded<Bits> actual(v, offset);
                T by;
                memcpy(&by, &value, sizeof by);
                ASSERT_EQ(replace((T*)actual.data(), len, by), ZEQ_OK);
                ASSERT_TRUE(sameBits(expected, actual.values())) << len << " elements, offset " << offset;
                ASSERT_TRUE(actual.intact());
            }

    // Memory that can't be written will do where there is nothing to replace.
    static const T constants[100] = {1, 2, 3};
    EXPECT_EQ(replace(const_cast<T*>(constants), 100, 5), ZEQ_OK);
    T x = NAN;
    EXPECT_EQ(replace(nullptr, 0, 5), ZEQ_ERR_NULL);
    EXPECT_EQ(replace(&x, 0, 5), ZEQ_ERR_LENGTH);
    // Only a NaN differs from itself, so the rejected calls have left x alone.
    EXPECT_TRUE(x != x);
}

TEST(Values, ReplaceNAN) {
    expectNaNsReplaced<Zeq32f, Zeq32u>(zeqsReplaceNAN_32f_I, 0x7F800000);
    expectNaNsReplaced<Zeq64f, Zeq64u>(zeqsReplaceNAN_64f_I, 0x7FF0000000000000);
}
