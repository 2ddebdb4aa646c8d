// The loop from vectors to a value, at every length around its steps.
#include "blocks/fold.h"

#include <algorithm>
#include <numeric>

#include "blocks/scale.h"
#include "support.h"

using namespace zeq;

TEST(Fold, MeetsEveryElementOnceOrHarmlesslyTwice) {
    Fence fence;
    auto add = [](auto a, auto b) { return a + b; };
    auto most = [](auto a, auto b) { return larger(a, b); };
    for (int len = 1; len <= 70; len++) {
        Zeq16s* x = fence.atEnd<Zeq16s>(len);
        std::iota(x, x + len, -100);
        std::shuffle(x, x + len, std::mt19937(len));
        ASSERT_EQ(across(fold<8>(len, Vec<Zeq16s>{}, add, add, x), add), len * (len - 201) / 2);
        Vec<Zeq16s> start = splat(lowest<Zeq16s>);
        ASSERT_EQ((across(fold<8, Rest::repeated>(len, start, most, most, x), most)), len - 101);
    }
}

TEST(Fold, TakesGroupsOfSeveralRegistersFromSourcesOfAnyWidth) {
    Fence narrowFence, wideFence;
    for (int len = 1; len <= 70; len++) {
        Zeq16s* x = narrowFence.atEnd<Zeq16s>(len);
        Zeq32s* y = wideFence.atEnd<Zeq32s>(len);
        std::iota(x, x + len, 1);
        std::iota(y, y + len, 1000);
        auto add = [](auto a, auto b) { return a + b; };
        Vec<Zeq32s> sum = fold<8, Rest::zeros, 2>(len, Vec<Zeq32s>{}, [](auto sum, auto x, const auto& y) {
            return sum + (Vec<Zeq32s>)_mm_madd_epi16((__m128i)x, _mm_set1_epi16(1)) + y.part[0] + y.part[1];
        }, add, x, y);
        ASSERT_EQ(across(sum, add), len * (len + 1000)) << len;
    }
}

TEST(Fold, SplitsLongVectors) {
    const std::vector<Zeq8u> x(1000);
    for (int len : {1, 9, 10, 11, 20, 999}) {
        int seen = 0;
        inParts<10>(len, [&](int count, const Zeq8u* part) {
            EXPECT_EQ(part, x.data() + seen);
            EXPECT_LE(count, 10);
            seen += count;
        }, x.data());
        EXPECT_EQ(seen, len);
    }
}
