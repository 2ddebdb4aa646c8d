// Flip, SwapBytes, shifts and bit strings: elements and bits in other places.
#include <algorithm>

#include "support.h"

// Tests functions that put elements, bytes or bits in other places: reversal of vectors, byte
// swaps, shifts and copies of bit strings. Each test has a generic lambda that builds the expected
// result with plain code and is then called for the element types or bit orders. Bit strings get
// buffers of exactly the bytes they occupy, so both lost neighbours and accesses outside are
// noticed.
TEST(Flip, PutsTheLastElementFirst) {
    auto check = []<class T>(T, auto outOfPlace, auto inPlace) {
        for (int len : tellingLengths) {
            std::vector<T> values = randomBits<T>(len), expected(values.rbegin(), values.rend());
            for (Placement at : tellingPlacements) {
                Guarded<T> src(values, at.src), dst(len, at.dst);
                ASSERT_EQ(outOfPlace(src, dst, len), ZEQ_OK);
                ASSERT_TRUE(sameBits(expected, dst.values()) && dst.intact()) << len << " elements";
                // This comes last because it overwrites src, which until then also serves as the
                // source of the call above.
                ASSERT_EQ(inPlace(src, len), ZEQ_OK);
                ASSERT_TRUE(sameBits(expected, src.values()) && src.intact()) << len << " elements in place";
            }
        }
        T x[1];
        EXPECT_EQ(outOfPlace(nullptr, nullptr, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(outOfPlace(x, x, 0), ZEQ_ERR_LENGTH);
        EXPECT_EQ(inPlace(nullptr, 1), ZEQ_ERR_NULL);
    };
    check(Zeq8u{}, zeqsFlip_8u, zeqsFlip_8u_I);
    check(Zeq16u{}, zeqsFlip_16u, zeqsFlip_16u_I);
    check(Zeq32f{}, zeqsFlip_32f, zeqsFlip_32f_I);
    check(Zeq64f{}, zeqsFlip_64f, zeqsFlip_64f_I);
    check(Zeq32fc{}, zeqsFlip_32fc, zeqsFlip_32fc_I);
    check(Zeq64fc{}, zeqsFlip_64fc, zeqsFlip_64fc_I);
}

TEST(SwapBytes, ReversesEachElement) {
    auto check = []<class T>(T, auto outOfPlace, auto inPlace) {
        // The element arrives by value, so reversing its bytes leaves the caller's vector alone.
        expectMap<T, T>(randomBits<T>(300), bothForms(outOfPlace, inPlace), [](T x) {
            unsigned char* bytes = reinterpret_cast<unsigned char*>(&x);
            std::reverse(bytes, bytes + sizeof x);
            return x;
        });
        EXPECT_EQ(outOfPlace(nullptr, nullptr, 0), ZEQ_ERR_NULL);
        T x[1];
        EXPECT_EQ(inPlace(x, 0), ZEQ_ERR_LENGTH);
    };
    check(Zeq16u{}, zeqsSwapBytes_16u, zeqsSwapBytes_16u_I);
    check(Zeq24u{}, zeqsSwapBytes_24u, zeqsSwapBytes_24u_I);
    check(Zeq32u{}, zeqsSwapBytes_32u, zeqsSwapBytes_32u_I);
    check(Zeq64u{}, zeqsSwapBytes_64u, zeqsSwapBytes_64u_I);
}

TEST(Shift, EveryCount) {
    auto check = []<class T>(T, auto outOfPlace, auto inPlace, auto rule) {
        const int width = 8 * sizeof(T);
        // Counts run up to the width and one past it, where no original bit is left.
        for (int count = 0; count <= width + 1; count++) {
            auto call = [=](const T* src, T* dst, int len) {
                return src == dst ? inPlace(count, dst, len) : outOfPlace(src, count, dst, len);
            };
            // The rule works in 64 bits, where a shift by the whole width of T is still defined.
            // Larger counts act like the width: -5 in 16 bits shifted right by 17 becomes -5 >> 16
            // = -1.
            auto shifted = [=](T x) { return T(rule((Zeq64s)x, std::min(count, width))); };
            expectMap<T, T>(randomBits<T>(300, count), call, shifted);
        }
        T x[1] = {3};
        // A bad pointer or length is reported ahead of the negative count, which gets its own
        // error only when the rest is in order.
        for (int count : {-1, 0, 5, 99}) {
            EXPECT_EQ(outOfPlace(nullptr, count, x, 0), ZEQ_ERR_NULL);
            EXPECT_EQ(outOfPlace(x, count, x, 0), ZEQ_ERR_LENGTH);
            EXPECT_EQ(inPlace(count, nullptr, 1), ZEQ_ERR_NULL);
            EXPECT_EQ(inPlace(count, x, 0), ZEQ_ERR_LENGTH);
        }
        EXPECT_EQ(outOfPlace(x, -1, x, 1), ZEQ_ERR_NEGATIVE_SHIFT);
        EXPECT_EQ(inPlace(-2147483647 - 1, x, 1), ZEQ_ERR_NEGATIVE_SHIFT);
        EXPECT_EQ(x[0], 3);
    };
    // Bits pushed above the width disappear in the cast to T: -1 shifted by 4 in 16 bits is
    // 0xFFF0, or -16.
    auto left = [](Zeq64s x, int count) { return (Zeq64s)((Zeq64u)x << count); };
    // Signed elements are widened with their sign and fill up with it; unsigned ones are never
    // negative here and fill up with zeros.
    auto right = [](Zeq64s x, int count) { return x >> count; };
    check(Zeq8u{}, zeqsLShiftC_8u, zeqsLShiftC_8u_I, left);
    check(Zeq16u{}, zeqsLShiftC_16u, zeqsLShiftC_16u_I, left);
    check(Zeq16s{}, zeqsLShiftC_16s, zeqsLShiftC_16s_I, left);
    check(Zeq32s{}, zeqsLShiftC_32s, zeqsLShiftC_32s_I, left);
    check(Zeq8u{}, zeqsRShiftC_8u, zeqsRShiftC_8u_I, right);
    check(Zeq16u{}, zeqsRShiftC_16u, zeqsRShiftC_16u_I, right);
    check(Zeq16s{}, zeqsRShiftC_16s, zeqsRShiftC_16s_I, right);
    check(Zeq32s{}, zeqsRShiftC_32s, zeqsRShiftC_32s_I, right);
}

TEST(BitCopy, MovesBitsAndKeepsTheirNeighbours) {
    Fence fence;
    auto check = [&](auto copy, auto maskOf) {
        // Reads bit i of a string: the byte is i / 8, and maskOf decides which end of the byte
        // counts as first.
        auto bit = [=](const std::vector<Zeq8u>& v, int i) { return (v[i / 8] & maskOf(i % 8)) != 0; };
        for (int len : {1, 2, 7, 8, 9, 15, 16, 17, 48, 49, 63, 64, 130, 200, 1000})
            for (int s = 0; s < 8; s++)
                for (int d = 0; d < 8; d++) {
                    // Exactly the bytes that hold the string: fence and guards tell of any other access.
                    std::vector<Zeq8u> source = randomBits<Zeq8u>((s + len + 7) / 8, len);
                    // A string of 6 bits that starts at bit 3 touches (3 + 6 + 7) / 8 = 2 bytes.
                    std::vector<Zeq8u> expected = randomBits<Zeq8u>((d + len + 7) / 8, len + 1);
                    // The target begins with random bits and expected with the same ones, so the
                    // bits beside the string must survive.
                    Guarded<Zeq8u> dst(expected, 3);
                    Zeq8u* src = fence.atEnd<Zeq8u>(source.size());
                    std::copy(source.begin(), source.end(), src);
                    for (int i = 0; i < len; i++) {
                        // Only len bits from d on are set or cleared in expected.
                        Zeq8u &byte = expected[(d + i) / 8], mask = maskOf((d + i) % 8);
                        byte = bit(source, s + i) ? byte | mask : byte & ~mask;
                    }
                    // The calls pass s + 8 and d + 800 but still mean the bytes at src and dst.
                    ASSERT_EQ(copy(src, s + 8, dst, d + 800, len), ZEQ_OK);   // whole bytes of an offset do not count
                    ASSERT_EQ(dst.values(), expected) << len << " bits from " << s << " to " << d;
                    ASSERT_TRUE(dst.intact());
                }
        Zeq8u x[2] = {1, 2};
        EXPECT_EQ(copy(nullptr, -1, x, 0, 0), ZEQ_ERR_NULL);
        // An empty string and a negative offset share one error, and a null pointer comes before
        // both.
        EXPECT_EQ(copy(x, 0, x + 1, 0, 0), ZEQ_ERR_LENGTH);
        EXPECT_EQ(copy(x, -1, x + 1, 0, 1), ZEQ_ERR_LENGTH);
        EXPECT_EQ(copy(x, 0, x + 1, -1, 1), ZEQ_ERR_LENGTH);
    };
    // Here bit 0 of the string is the lowest bit of a byte; for the other function it is the
    // highest.
    check(zeqsCopyBE_1u, [](int i) { return 1 << i; });
    check(zeqsCopyLE_1u, [](int i) { return 128 >> i; });
}
