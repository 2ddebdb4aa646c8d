// The rule of scaling, on every kind of lanes that a family may bring its exact results in.
#include "blocks/scale.h"

#include "scaled.h"
#include "support.h"

using namespace zeq;

template <class Exact, class D, class Check> void withEveryScale(Check check) {
    for (int factor : everyScaleFactor) {
        withScale<Exact, D>(factor, [&](auto scale) { check(scale, factor, ZEQ_ROUND_NEAR); });
        for (ZeqRoundMode mode : {ZEQ_ROUND_ZERO, ZEQ_ROUND_NEAR, ZEQ_ROUND_AWAY})
            withScale<Exact, D>(factor, mode, [&](auto scale) { check(scale, factor, mode); });
    }
}

template <class Exact, class D> void lanesFollowTheRule() {
    using E = typename ExactRange<Exact>::Lanes;
    std::vector<E> exact = tellingIntegers<E>();
    constexpr Zeq64u most = ExactRange<Exact>::most;
    std::erase_if(exact, [](E x) { return (x < 0 ? -(Zeq64u)x : x) > most; });
    constexpr int N = lanes<D>;
    withEveryScale<Exact, D>([&](auto scale, int factor, ZeqRoundMode mode) {
        for (size_t i = 0; i + N <= exact.size(); i += N) {
            Vec<D> result = scale(loadGroup<N>(&exact[i]));
            for (int k = 0; k < N; k++)
                ASSERT_EQ(result[k], scaled<D>(exact[i + k], factor, mode))
                    << exact[i + k] << ", factor " << factor << ", mode " << mode;
        }
    });
}

TEST(Scale, ExactLanes) {
    lanesFollowTheRule<Zeq8u, Zeq8u>();
    lanesFollowTheRule<Zeq16u, Zeq8u>();
    lanesFollowTheRule<Zeq16s, Zeq8u>();
    lanesFollowTheRule<Zeq16s, Zeq8s>();
    lanesFollowTheRule<Zeq32u, Zeq16u>();
    lanesFollowTheRule<Zeq32s, Zeq16u>();
    lanesFollowTheRule<Zeq32s, Zeq16s>();
    lanesFollowTheRule<Zeq32s, Zeq32s>();
    lanesFollowTheRule<Zeq64s, Zeq32s>();
    lanesFollowTheRule<UpTo<Zeq16u, 255 * 255>, Zeq8u>();
    lanesFollowTheRule<UpTo<Zeq32u, 65535u * 65535u>, Zeq16u>();
    lanesFollowTheRule<UpTo<Zeq32s, 1 << 30>, Zeq16s>();
    lanesFollowTheRule<UpTo<Zeq32s, (1 << 30) + 32767>, Zeq16s>();
    lanesFollowTheRule<UpTo<Zeq32s, 1 << 30>, Zeq32s>();
    lanesFollowTheRule<UpTo<Zeq64s, 1ll << 62>, Zeq32s>();
}
