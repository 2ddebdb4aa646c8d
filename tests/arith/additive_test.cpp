// Add, AddC, Sub, SubC and SubCRev.
#include <limits.h>
#include <math.h>
#include <xmmintrin.h>

#include <algorithm>

#include "scaled.h"
#include "support.h"

// A rule for real numbers, applied to both parts where elements are complex.
template <class T, class Rule> T eachPart(T x, T y, Rule rule) {
    // The requires expression decides at compile time, so the other branch need not compile for T.
    // The braces forbid narrowing: for 16sc the rule must return Zeq16s, not int.
    if constexpr (requires { x.re; }) return {rule(x.re, y.re), rule(x.im, y.im)};
    else return rule(x, y);
}

// Real values as elements of type T: themselves, or pairs of them.
template <class T, class Part> std::vector<T> elements(const std::vector<Part>& parts) {
    // Counts by bytes: six parts of 16 bits are 12 bytes, which make six real elements or three
    // pairs. An odd part at the end is dropped.
    std::vector<T> v(parts.size() * sizeof(Part) / sizeof(T));
    memcpy((void*)v.data(), parts.data(), v.size() * sizeof(T));
    return v;
}

// ---- Integers ----------------------------------------------------------------------------------

const auto plus = []<class T>(T x, T y, int factor) { return scaled<T>((Zeq64s)x + y, factor); };
// Widening comes before the subtraction, so scaled gets the exact difference: in 32 bits INT_MIN -
// 1 would overflow, and 0u - 1 would wrap to 4294967295.
const auto minus = []<class T>(T x, T y, int factor) { return scaled<T>((Zeq64s)x - y, factor); };

// `call` gets (src, dst, len, factor) and works in place where both are equal. The rule gets the
// element, the one of `others` at the same place, and the factor.
template <class T, class Call, class Rule>
void expectScaled(const std::vector<T>& values, const std::vector<T>& others, Call call, Rule rule) {
    // others is indexed up to this length without a check, so it must have at least as many
    // elements as values.
    int len = values.size();
    auto result = [&](T x, int i, int factor) {
        return eachPart(x, others[i], [=](auto a, auto b) { return rule(a, b, factor); });
    };
    for (int factor : everyScaleFactor) {
        std::vector<T> expected(len), actual(len);
        for (int i = 0; i < len; i++) expected[i] = result(values[i], i, factor);
        ASSERT_EQ(call(values.data(), actual.data(), len, factor), ZEQ_OK);
        ASSERT_TRUE(sameBits(expected, actual)) << "scale factor " << factor;
    }
    // The loop above works between two distinct buffers. The in-place functions are reached here,
    // where expectMap picks src, dst and the length n and may pass equal pointers.
    for (int factor : {0, 1, 2, 40, -1, -40})
        expectMap<T, T>(values, [&](const T* src, T* dst, int n) { return call(src, dst, n, factor); },
                        [&](T x, int i) { return result(x, i, factor); });
}

// Part cannot be deduced and is named by the caller. The overload for floats has the same name;
// the int for the scale factor in the pointer types decides between them.
template <class Part, class T, class Rule>
void checkVectors(ZeqStatus (ZEQCALL *apart)(const T*, const T*, T*, int, int),
                  ZeqStatus (ZEQCALL *inPlace)(const T*, T*, int, int), Rule rule) {
    std::vector<T> values = elements<T>(tellingIntegers<Part>()), others = values;
    std::shuffle(others.begin(), others.end(), std::mt19937(2));
    expectScaled(values, others, [&](const T* src, T* dst, int len, int factor) {
        // The operand to subtract is passed first: Sub computes src - first, which is
        // rule(element, other). With 3 in first and 10 in src, or in dst when in place, the result
        // is 7.
        const T* first = others.data();
        return src == dst ? inPlace(first, dst, len, factor) : apart(first, src, dst, len, factor);
    }, rule);

    // Complex vectors have their length checked first, all others their pointers.
    bool isComplex = sizeof(Part) != sizeof(T);
    T x[1] = {values[0]};
    for (int factor : {0, 100, -100}) {
        // Pointer and length are both wrong here, so the status that comes back tells which check
        // ran first.
        EXPECT_EQ(apart(nullptr, x, x, 0, factor), isComplex ? ZEQ_ERR_LENGTH : ZEQ_ERR_NULL);
        EXPECT_EQ(inPlace(x, nullptr, 0, factor), isComplex ? ZEQ_ERR_LENGTH : ZEQ_ERR_NULL);
        EXPECT_EQ(apart(nullptr, x, x, 1, factor), ZEQ_ERR_NULL);
        EXPECT_EQ(apart(x, nullptr, x, 1, factor), ZEQ_ERR_NULL);
        EXPECT_EQ(apart(x, x, nullptr, 1, factor), ZEQ_ERR_NULL);
        EXPECT_EQ(inPlace(nullptr, x, 1, factor), ZEQ_ERR_NULL);
        // INT_MAX takes the place of INT_MIN for complex types, where two parts per element make a
        // count that overflows an int. A call that accepted it would run far past x.
        for (int len : {0, -1, isComplex ? INT_MAX : INT_MIN}) {
            EXPECT_EQ(apart(x, x, x, len, factor), ZEQ_ERR_LENGTH);
            EXPECT_EQ(inPlace(x, x, len, factor), ZEQ_ERR_LENGTH);
        }
    }
    EXPECT_TRUE(sameBits<T>({values[0]}, {x[0]}));
}

template <class Part, class T, class Rule>
void checkConstant(ZeqStatus (ZEQCALL *apart)(const T*, T, T*, int, int),
                   ZeqStatus (ZEQCALL *inPlace)(T, T*, int, int), Rule rule) {
    constexpr Part from = std::numeric_limits<Part>::lowest(), to = std::numeric_limits<Part>::max();
    std::vector<T> values = elements<T>(tellingIntegers<Part>());
    // Real types get six constants, zero twice. Complex types get three pairs: (0, 0), (1, to) and
    // (from, 77). The vector of 1000 equal constants is read at each index of values, which may
    // therefore hold at most 1000 elements.
    for (T constant : elements<T>(std::vector<Part>{0, 0, 1, to, from, 77}))
        expectScaled(values, std::vector<T>(1000, constant), [&](const T* src, T* dst, int len, int factor) {
            return src == dst ? inPlace(constant, dst, len, factor) : apart(src, constant, dst, len, factor);
        }, rule);

    T x[1] = {values[0]};
    for (T constant : {T{}, values[5]})
        for (int factor : {0, 100, -100}) {
            // With a constant, null is expected before length for complex types too, unlike with
            // two vectors.
            EXPECT_EQ(apart(nullptr, constant, x, 0, factor), ZEQ_ERR_NULL);
            EXPECT_EQ(apart(x, constant, nullptr, 0, factor), ZEQ_ERR_NULL);
            EXPECT_EQ(apart(x, constant, x, 0, factor), ZEQ_ERR_LENGTH);
            EXPECT_EQ(inPlace(constant, nullptr, 0, factor), ZEQ_ERR_NULL);
            EXPECT_EQ(inPlace(constant, x, -1, factor), ZEQ_ERR_LENGTH);
        }
    EXPECT_TRUE(sameBits<T>({values[0]}, {x[0]}));
}

// For Add, 16sc and 16s this calls check<Zeq16s>(zeqsAdd_16sc_Sfs, zeqsAdd_16sc_ISfs, rule). The
// braces end the trace with its own check, so a failure names one function.
#define CHECK(check, op, T, part, rule) \
    { SCOPED_TRACE(#op "_" #T); check<Zeq##part>(zeqs##op##_##T##_Sfs, zeqs##op##_##T##_ISfs, rule); }
#define EVERY_INTEGER(check, op, rule) \
    CHECK(check, op, 8u, 8u, rule) CHECK(check, op, 16u, 16u, rule) CHECK(check, op, 16s, 16s, rule) \
    CHECK(check, op, 32s, 32s, rule) CHECK(check, op, 16sc, 16s, rule) CHECK(check, op, 32sc, 32s, rule)

// The rule gets the element first and the constant second: element 3 and constant 10 have to give
// 7.
const auto reversed = [](auto x, auto y, int factor) { return minus(y, x, factor); };

TEST(Additive, ScaledAdd) { EVERY_INTEGER(checkVectors, Add, plus) }
TEST(Additive, ScaledSub) { EVERY_INTEGER(checkVectors, Sub, minus) }
TEST(Additive, ScaledAddC) { EVERY_INTEGER(checkConstant, AddC, plus) }
TEST(Additive, ScaledSubC) { EVERY_INTEGER(checkConstant, SubC, minus) }
TEST(Additive, ScaledSubCRev) { EVERY_INTEGER(checkConstant, SubCRev, reversed) }

// 64-bit sums take 65 bits.
Zeq64s sum64(Zeq64s x, Zeq64s y, int factor, ZeqRoundMode mode) {
    // Splits the sum into its half, rounded down, and the bit below, so that nothing overflows. 5
    // + 4 gives 2 + 2 + 0 = 4 and bit 1, for 9. Signed shifts round down too: -5 + 2 gives -3 + 1
    // = -2 and bit 1, for -3.
    return scaledHalf<Zeq64s>((x >> 1) + (y >> 1) + (x & y & 1), (x ^ y) & 1, factor, mode);
}
Zeq64u sum64(Zeq64u x, Zeq64u y, int factor, ZeqRoundMode mode) {
    // Here the shifts are logical. Twice 2^64 - 1, the largest sum, has the half 2^64 - 1 and bit
    // 0, which still fits.
    return scaledHalf<Zeq64u>((x >> 1) + (y >> 1) + (x & y & 1), (x ^ y) & 1, factor, mode);
}

TEST(Additive, Add64s) {
    std::vector<Zeq64s> values = tellingIntegers<Zeq64s>(), others = values;
    std::shuffle(others.begin(), others.end(), std::mt19937(2));
    // Added after the shuffle so that the two stay paired. Their sum, -2^64, would be -1 at factor
    // 64, but the rule below expects 0 for factors above 63.
    values.push_back(INT64_MIN), others.push_back(INT64_MIN);
    expectScaled(values, others, [&](const Zeq64s* src, Zeq64s* dst, int len, int factor) {
        return zeqsAdd_64s_Sfs(others.data(), src, dst, len, factor);
    }, [](Zeq64s x, Zeq64s y, int factor) { return factor > 63 ? 0 : sum64(x, y, factor, ZEQ_ROUND_NEAR); });
    Zeq64s x = 1;
    EXPECT_EQ(zeqsAdd_64s_Sfs(&x, nullptr, &x, 0, 64), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsAdd_64s_Sfs(&x, &x, &x, 0, 64), ZEQ_ERR_LENGTH);
}

// Modes without a name round halves away from zero, and to even where only one bit is lost or where
// nothing is left of a signed sum.
template <class T> void checkAddC64(ZeqStatus (ZEQCALL *call)(const T*, T, T*, Zeq32u, int, ZeqRoundMode)) {
    std::vector<T> values = tellingIntegers<T>();
    values[0] = std::numeric_limits<T>::lowest();
    for (ZeqRoundMode mode : {0, 1, 2, -1, 7})
        for (T constant : {T(0), T(3), std::numeric_limits<T>::max(), std::numeric_limits<T>::lowest()})
            expectScaled(values, std::vector<T>(1000, constant), [&](const T* src, T* dst, int len, int factor) {
                return call(src, constant, dst, len, factor, mode);
            }, [&](T x, T y, int factor) {
                // Outside the named range the factor decides. 5 at factor 1 is 2.5 and goes to the
                // even 2, whereas 10 at factor 2 is also 2.5 and goes away from zero to 3. At
                // factor 65 a sum of -2^64 is -0.5 and becomes 0.
                bool named = mode >= ZEQ_ROUND_ZERO && mode <= ZEQ_ROUND_AWAY, toEven = factor == 1 || factor > 64;
                return sum64(x, y, factor, named ? mode : toEven ? ZEQ_ROUND_NEAR : ZEQ_ROUND_AWAY);
            });
    T x = 1;
    EXPECT_EQ(call(nullptr, x, &x, 0, 0, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(call(&x, x, nullptr, 0, 0, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(call(&x, x, &x, 0, 0, 0), ZEQ_ERR_LENGTH);
}
TEST(Additive, AddC64s) { checkAddC64(zeqsAddC_64s_Sfs); }
TEST(Additive, AddC64u) { checkAddC64(zeqsAddC_64u_Sfs); }

TEST(Additive, WithoutScaleFactor) {
    std::vector<Zeq16s> a = tellingIntegers<Zeq16s>(), b = a;
    std::shuffle(b.begin(), b.end(), std::mt19937(2));
    auto both = [&](auto apart, auto inPlace, auto rule) {
        expectMap<Zeq16s, Zeq16s>(a, [&](const Zeq16s* src, Zeq16s* dst, int len) {
            return src == dst ? inPlace(b.data(), dst, len) : apart(b.data(), src, dst, len);
        }, [&](Zeq16s x, int i) { return rule(x, b[i], 0); });
    };
    both(zeqsAdd_16s, zeqsAdd_16s_I, plus);
    both(zeqsSub_16s, zeqsSub_16s_I, minus);

    Zeq16s x[2] = {30000, -5};
    // 30000 + 10000 is limited to 32767, and -5 becomes 9995. The next call starts at x + 1 and
    // must leave x[0] alone.
    EXPECT_EQ(zeqsAddC_16s_I(10000, x, 2), ZEQ_OK);
    EXPECT_EQ(zeqsSubC_16s_I(20000, x + 1, 1), ZEQ_OK);
    EXPECT_EQ(x[0], 32767);
    EXPECT_EQ(x[1], 9995 - 20000);

    auto same = [](auto call, auto values, auto rule) {
        using T = typename decltype(values)::value_type;
        std::vector<T> others(values.rbegin(), values.rend());
        expectMap<T, T>(values, [&](const T* src, T* dst, int len) {
            return call(others.data(), src, dst, len);
        }, [&](T x, int i) { return rule(x, others[i], 0); });
    };
    same(zeqsAdd_16u, tellingIntegers<Zeq16u>(), plus);
    same(zeqsAdd_32u, tellingIntegers<Zeq32u>(), plus);
}

TEST(Additive, WiderResults) {
    std::vector<Zeq16s> a = tellingIntegers<Zeq16s>(), b = a;
    std::shuffle(b.begin(), b.end(), std::mt19937(2));
    // Pairs the extremes by hand: the sums -65536 and 65534 and the difference -65535 exceed 16
    // bits, but a float holds them exactly.
    a[0] = b[0] = -32768, a[1] = b[1] = 32767, a[2] = -32768, b[2] = 32767;
    expectMap<Zeq16s, Zeq32f>(a, [&](const Zeq16s* src, Zeq32f* dst, int len) {
        return zeqsAdd_16s32f(b.data(), src, dst, len);
    }, [&](Zeq16s x, int i) { return Zeq32f(x + b[i]); });
    expectMap<Zeq16s, Zeq32f>(a, [&](const Zeq16s* src, Zeq32f* dst, int len) {
        return zeqsSub_16s32f(b.data(), src, dst, len);
    }, [&](Zeq16s x, int i) { return Zeq32f(x - b[i]); });

    std::vector<Zeq8u> c = tellingIntegers<Zeq8u>(), d(c.rbegin(), c.rend());
    expectMap<Zeq8u, Zeq16u>(c, [&](const Zeq8u* src, Zeq16u* dst, int len) {
        return zeqsAdd_8u16u(src, d.data(), dst, len);
    }, [&](Zeq8u x, int i) { return Zeq16u(x + d[i]); });

    std::vector<Zeq32s> sums = tellingIntegers<Zeq32s>();
    expectMap<Zeq32s, Zeq32s>(sums, [&](const Zeq32s* src, Zeq32s* dst, int len) {
        // The function adds into dst, so the source has to be there first. memmove is permitted
        // where dst equals src, memcpy is not.
        memmove(dst, src, len * sizeof *src);
        return zeqsAdd_16s32s_I(a.data(), dst, len);
    }, [&](Zeq32s x, int i) { return scaled<Zeq32s>((Zeq64s)x + a[i], 0); });
}

// ---- Floats ------------------------------------------------------------------------------------

template <class Part> std::vector<Part> numbers(unsigned seed) {
    std::vector<Part> v = randomBits<Part>(600, seed);
    // With two NaN operands x86 returns the payload of the first, so the bits would depend on
    // operand order. NaNs therefore become 1/3 for seed 1 and 2/3 for seed 2.
    for (Part& x : v)
        if (isnan(x)) x = Part(seed) / 3;
    // Vectors of both seeds have these values at the same places, so that INFINITY - INFINITY at
    // index 3 yields a NaN made by the operation itself.
    v[0] = v[1] = 0, v[2] = Part(-0.0), v[3] = Part(INFINITY);
    return v;
}

template <class Part, class T, class Rule>
void checkVectors(ZeqStatus (ZEQCALL *apart)(const T*, const T*, T*, int),
                  ZeqStatus (ZEQCALL *inPlace)(const T*, T*, int), Rule rule) {
    std::vector<T> others = elements<T>(numbers<Part>(2));
    expectMap<T, T>(elements<T>(numbers<Part>(1)), [&](const T* src, T* dst, int len) {
        return src == dst ? inPlace(others.data(), dst, len) : apart(others.data(), src, dst, len);
    }, [&](T x, int i) { return eachPart(x, others[i], rule); });
    T x[1] = {};
    bool isComplex = sizeof(Part) != sizeof(T);
    EXPECT_EQ(apart(x, nullptr, x, 0), isComplex ? ZEQ_ERR_LENGTH : ZEQ_ERR_NULL);
    EXPECT_EQ(inPlace(nullptr, x, 1), ZEQ_ERR_NULL);
    EXPECT_EQ(inPlace(x, x, 0), ZEQ_ERR_LENGTH);
}

template <class Part, class T, class Rule>
void checkConstant(ZeqStatus (ZEQCALL *apart)(const T*, T, T*, int),
                   ZeqStatus (ZEQCALL *inPlace)(T, T*, int), Rule rule) {
    for (T constant : elements<T>(std::vector<Part>{Part(0.7), Part(-3e10), INFINITY, 1}))
        expectMap<T, T>(elements<T>(numbers<Part>(1)), [&](const T* src, T* dst, int len) {
            return src == dst ? inPlace(constant, dst, len) : apart(src, constant, dst, len);
        }, [&](T x) { return eachPart(x, constant, rule); });
    T x[1] = {};
    for (T constant : {T{}, elements<T>(numbers<Part>(1))[5]}) {
        EXPECT_EQ(apart(nullptr, constant, x, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(apart(x, constant, x, 0), ZEQ_ERR_LENGTH);
        EXPECT_EQ(inPlace(constant, nullptr, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(inPlace(constant, x, 0), ZEQ_ERR_LENGTH);
    }
}

#define CHECK_FLOAT(check, op, T, part, rule) \
    { SCOPED_TRACE(#op "_" #T); check<Zeq##part>(zeqs##op##_##T, zeqs##op##_##T##_I, rule); }
#define EVERY_FLOAT(check, op, rule) \
    CHECK_FLOAT(check, op, 32f, 32f, rule) CHECK_FLOAT(check, op, 64f, 64f, rule) \
    CHECK_FLOAT(check, op, 32fc, 32f, rule) CHECK_FLOAT(check, op, 64fc, 64f, rule)

TEST(Additive, Floats) {
    auto sum = [](auto x, auto y) { return x + y; };
    auto difference = [](auto x, auto y) { return x - y; };
    EVERY_FLOAT(checkVectors, Add, sum)
    EVERY_FLOAT(checkVectors, Sub, difference)
    EVERY_FLOAT(checkConstant, AddC, sum)
    EVERY_FLOAT(checkConstant, SubC, difference)
    EVERY_FLOAT(checkConstant, SubCRev, ([](auto x, auto y) { return y - x; }))
}

// A constant of zero leaves the bits of real elements alone: those of signalling NaNs, negative zeros
// and denormals too, whatever the caller's mode. Complex elements are added to as always.
TEST(Additive, ZeroConstantsOfFloats) {
    const std::vector<Zeq32u> single = {0x80000000, 0x7F800001, 0x00000001, 0x3F800000};
    const std::vector<Zeq64u> twice = {0x8000000000000000, 0x7FF0000000000001, 1, 0x3FF0000000000000};
    unsigned before = _mm_getcsr();
    // 0x0040 applies to operands and 0x8000 to results, so an actual addition would turn
    // 0x00000001 into 0. It would also set the quiet bit of 0x7F800001.
    _mm_setcsr(before | 0x8040);  // denormals count as zero
    auto keeps = []<class T, class Bits>(const std::vector<Bits>& bits,
                                         ZeqStatus (ZEQCALL *apart)(const T*, T, T*, int),
                                         ZeqStatus (ZEQCALL *inPlace)(T, T*, int)) {
        // Adding 0.0 turns -0.0 into 0.0 and adding -0.0 keeps it; for subtraction it is the other
        // way round. Both signs are needed to show that no arithmetic takes place.
        for (T zero : {T(0.0), T(-0.0)}) {
            std::vector<Bits> copy(bits.size());
            EXPECT_EQ(apart((const T*)bits.data(), zero, (T*)copy.data(), bits.size()), ZEQ_OK);
            // Compared as integers, since as floats a NaN differs from itself and -0.0 equals 0.0.
            EXPECT_EQ(copy, bits);
            EXPECT_EQ(inPlace(zero, (T*)copy.data(), bits.size()), ZEQ_OK);
            EXPECT_EQ(copy, bits);
        }
    };
    keeps(single, zeqsAddC_32f, zeqsAddC_32f_I);
    keeps(single, zeqsSubC_32f, zeqsSubC_32f_I);
    keeps(twice, zeqsAddC_64f, zeqsAddC_64f_I);
    keeps(twice, zeqsSubC_64f, zeqsSubC_64f_I);
    // Later tests on this thread would inherit the changed mode. EXPECT does not return on
    // failure, so this line is still reached.
    _mm_setcsr(before);

    Zeq32fc c = {-0.0f, -0.0f};
    EXPECT_EQ(zeqsAddC_32fc_I({0.0f, 0.0f}, &c, 1), ZEQ_OK);
    EXPECT_FALSE(signbit(c.re) || signbit(c.im));

    // Memory has no room for two vectors of 2 GiB.
    Zeq64f x[2] = {1, 2}, y[2] = {3, 4};
    EXPECT_EQ(zeqsAddC_64f(x, 0, y, 1 << 28), ZEQ_ERR_LENGTH);
    // 2^29 + 1 doubles are 2^32 + 8 bytes, which 32 bits would cut to 8, a single element. That
    // y[0] stays 3 and does not become 1 shows that nothing was copied.
    EXPECT_EQ(zeqsAddC_64f(x, 0, y, (1 << 29) + 1), ZEQ_ERR_LENGTH);
    EXPECT_EQ(y[0], 3);
}

// Where element and constant are both NaNs, the element's payload stays.
TEST(Additive, NaNsOfElementsWin) {
    if (emulated()) GTEST_SKIP() << "an emulator keeps the other one";
    auto nan32 = [](Zeq32u payload) { Zeq32f x; payload |= 0x7FC00000; memcpy(&x, &payload, 4); return x; };
    std::vector<Zeq32f> x(40, nan32(7)), y(40);
    // x86 keeps the NaN of the first operand, so the element has to be that operand: payload 7
    // must come out, not 9.
    EXPECT_EQ(zeqsAddC_32f(x.data(), nan32(9), y.data(), 40), ZEQ_OK);
    EXPECT_TRUE(sameBits(x, y));
    EXPECT_EQ(zeqsAddC_32f_I(nan32(9), y.data(), 3), ZEQ_OK);
    EXPECT_TRUE(sameBits(x, y));
}
