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
