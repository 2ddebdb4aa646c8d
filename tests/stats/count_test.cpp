// Orders of magnitude and zero crossings.
#include <xmmintrin.h>

#include <cmath>

#include "stats/reduce.h"

// ---- MaxOrder ----------------------------------------------------------------------------------

template <class T> struct Ordered { std::vector<T> x; int order; ZeqStatus status = ZEQ_OK; };

// Each vector alone, and its elements at every place in longer ones.
template <class T> static void expectOrders(ZeqStatus (ZEQCALL *function)(const T*, int, int*),
                                            const std::vector<Ordered<T>>& cases) {
    int order = 77;
    // Here the length is reported ahead of the null pointer, and a refused call leaves order
    // alone.
    EXPECT_EQ(function(nullptr, 0, &order), ZEQ_ERR_LENGTH);
    EXPECT_EQ(function(nullptr, 1, &order), ZEQ_ERR_NULL);
    EXPECT_EQ(order, 77);
    for (auto& [x, expected, status] : cases) {
        ASSERT_EQ(function(x.data(), x.size(), &order), status) << x[0];
        ASSERT_EQ(order, expected) << x[0];
        for (int place = 0; place < 70; place++) {
            std::vector<T> longer(71);
            // The rest are zeros, which must not count beside other numbers: 0.25 keeps its order
            // of -1. A single element stands at the end as well, and a pair is split between place
            // and the end.
            longer[place] = x[0], longer[70] = x.back();
            ASSERT_EQ(function(longer.data(), 71, &order), status) << x[0];
            ASSERT_EQ(order, expected) << x[0] << " at " << place;
        }
    }
}

TEST(MaxOrder, CountsTheBitsOfIntegers) {
    // The order is the number of bits in the magnitude: 3 takes 2 and 4 takes 3. -32768 takes 16,
    // since its magnitude is 2^15.
    expectOrders<Zeq16s>(zeqsMaxOrder_16s, {
        {{0, 0}, 0}, {{1}, 1}, {{-1}, 1}, {{2, -3}, 2}, {{-4}, 3}, {{32767}, 15}, {{-32768}, 16}});
    expectOrders<Zeq32s>(zeqsMaxOrder_32s, {
        {{0}, 0}, {{-1, -4}, 3}, {{1 << 30}, 31}, {{INT32_MAX}, 31}, {{INT32_MIN}, 32}});
}

TEST(MaxOrder, TakesTheExponentOfFiniteFloats) {
    const float infinite = INFINITY, nan = NAN;
    constexpr ZeqStatus warning = ZEQ_WARN_NOT_FINITE;
    const unsigned before = _mm_getcsr();
    for (unsigned word : {before, before | 0x8041u}) {  // with the flag of invalid operations set
        _mm_setcsr(word);
        // The order e of a normal number has 2^(e-1) <= |x| < 2^e: 4 gives 3 and 0.75 gives 0.
        // Subnormal numbers give -126, or -1022 in 64f, even where the processor takes them for
        // zeros. NaNs and infinities are left out but bring the warning; with nothing else the
        // order is 0.
        expectOrders<Zeq32f>(zeqsMaxOrder_32f, {
            {{0}, 0}, {{-0.f}, 0}, {{1}, 1}, {{-4, 3}, 3}, {{0.75f}, 0}, {{0.25f}, -1}, {{0x1p-149f}, -126},
            {{0x1p127f}, 128}, {{1, infinite}, 1, warning}, {{nan}, 0, warning}, {{-nan, 8}, 4, warning},
            {{nan, 0x1p-149f}, -126, warning}});
        expectOrders<Zeq64f>(zeqsMaxOrder_64f, {
            {{0}, 0}, {{1}, 1}, {{0x1p-1074}, -1022}, {{-0x1p-1030}, -1022}, {{0x1p1023}, 1024},
            {{-infinite, 0.5}, 0, warning}, {{nan, 3}, 2, warning}, {{nan}, 0, warning},
            {{nan, 0x1p-1074}, -1022, warning}});
        // The control bits must be as they were set, and the flag of invalid operations clear,
        // even if it was set before. The other flags aren't compared.
        EXPECT_EQ(_mm_getcsr() & 0xFFC1, word & 0xFFC0);
    }
    _mm_setcsr(before);
}

// ---- ZeroCrossing ------------------------------------------------------------------------------

template <class T> static float crossings(const std::vector<T>& x, int len, ZeqZeroCrossingType type) {
    // Counted in half crossings, so that all three rules can add up integers.
    Zeq64s count = 0;
    auto at = [&](int i) { return x[i % x.size()]; };
    auto sign = [](T v) { return (v > 0) - (v < 0); };
    for (int i = 0; i + 1 < len; i++) {
        T a = at(i), b = at(i + 1);
        // Float products are rounded to T and may underflow: 1e-20 * -1e-20 is still a subnormal
        // number below 0, but 1e-30 * -1e-30 becomes -0 and doesn't count. Integers go by their
        // signs, as a product cast to 16 bits could wrap.
        bool isBelow = std::is_integral_v<T> ? sign(a) * sign(b) < 0 : T(a * b) < 0;
        if (type == ZEQ_CROSSING_PRODUCT) count += 2 * isBelow;
        if (type == ZEQ_CROSSING_SIGN_BIT) count += 2 * (std::signbit((double)a) != std::signbit((double)b));
        if (type == ZEQ_CROSSING_HALF_STEPS) count += std::abs(sign(a) - sign(b));
    }
    // Integers drop a half that is left over: by half steps, 1 followed by 0 gives 0 in 16s but
    // 0.5 in 32f.
    return std::is_integral_v<T> ? count / 2 : count * 0.5f;
}

template <class T>
static void expectCrossings(ZeqStatus (ZEQCALL *function)(const T*, Zeq32u, Zeq32f*, ZeqZeroCrossingType),
                            const std::vector<T>& x) {
    for (int type : {ZEQ_CROSSING_PRODUCT, ZEQ_CROSSING_SIGN_BIT, ZEQ_CROSSING_HALF_STEPS})
        expectReduced([=](const T* src, int len) {
            Zeq32f result;
            EXPECT_EQ(function(src, len, &result, type), ZEQ_OK);
            return result;
        }, [&](Zeq32f result, int len) {
            ASSERT_EQ(result, crossings(x, len, type)) << "len " << len << ", type " << type;
        }, x);
    Zeq32f result = 77;
    EXPECT_EQ(function(x.data(), 0, &result, 5), ZEQ_ERR_LENGTH);
    EXPECT_EQ(function(x.data(), 1, &result, 3), ZEQ_ERR_OPTION);
    EXPECT_EQ(function(x.data(), 1, &result, -1), ZEQ_ERR_OPTION);
    EXPECT_EQ(result, 77);
}

TEST(ZeroCrossing, FollowsItsRuleBetweenAllNeighbours) {
    std::mt19937 random(1);
    const Zeq16s integers[] = {0, 0, 1, -1, 32767, -32768};
    const Zeq32f floats[] = {0, -0.f, 1, -1, 1e-30f, -1e-30f, 1e-20f, -1e-20f, 0x1p-149f, -0x1p-149f,
                             INFINITY, -INFINITY};
    std::vector<Zeq16s> x(1001);
    std::vector<Zeq32f> y(1001);
    for (Zeq16s& v : x) v = integers[random() % 6];
    for (Zeq32f& v : y) v = floats[random() % 12];
    expectCrossings(zeqsZeroCrossing_16s32f, x);
    expectCrossings(zeqsZeroCrossing_32f, y);
    // Taken once, these six give 1 crossing by products, 3 by sign bits and 6 half steps, which
    // make 3.
    expectCrossings<Zeq32f>(zeqsZeroCrossing_32f, {5, -5, 0, 5, 0, -5});
}

// Whatever the caller has set, -0 is 0 and subnormal elements lie on their side of it.
TEST(ZeroCrossing, KnowsSignsInEveryMode) {
    const unsigned before = _mm_getcsr();
    // 0x2000 makes SSE round down, where x - x is -0 instead of 0.
    for (unsigned word : {before, before | 0x2000, before | 0x8040}) {
        const Zeq32f x[] = {-0.f, 0, 0x1p-149f, -0x1p-149f, -0.f};
        Zeq32f result;
        _mm_setcsr(word);
        zeqsZeroCrossing_32f(x, 5, &result, ZEQ_CROSSING_HALF_STEPS);
        _mm_setcsr(before);
        // The half steps are 0, 1, 2 and 1, together 4, which make 2 crossings.
        EXPECT_EQ(result, 2);
    }
}
