// The rule of scaling, on every kind of lanes that a family may bring its exact results in.
#include "blocks/scale.h"

#include "support.h"

using namespace zeq;

// The rule as it is stated, on 64-bit integers.
template <class D> D scaled(Zeq64s exact, int scaleFactor, ZeqRoundMode mode) {
    if (scaleFactor > 0) {
        if (scaleFactor > 64) return 0;
        Zeq64s floor = scaleFactor == 64 ? exact >> 63 : exact >> scaleFactor;
        Zeq64u rest = scaleFactor == 64 ? exact : exact << (64 - scaleFactor), half = (Zeq64u)1 << 63;
        bool tieGoesUp = mode == ZEQ_ROUND_NEAR ? floor % 2 != 0 : exact >= 0;
        bool up = mode == ZEQ_ROUND_ZERO ? exact < 0 && rest != 0 : rest > half || (rest == half && tieGoesUp);
        exact = floor + up;
    }
    Zeq64s from = lowest<D>, to = highest<D>;
    for (int i = 0; i > scaleFactor && exact != 0 && from <= exact && exact <= to; i--) exact *= 2;
    return D(exact < from ? from : exact > to ? to : exact);
}

template <class E> std::vector<E> tellingValues() {
    std::vector<E> values = randomBits<E>(64);
    for (int i = 0; i < width<E>; i++)
        for (int around : {-1, 0, 1}) {
            values.push_back(((Zeq64u)1 << i) + around);
            values.push_back(-((Zeq64u)1 << i) + around);
            values.push_back(((Zeq64u)3 << i) + around);
        }
    for (size_t i = 0; i < 64; i++) values.push_back(values[i] >> i % width<E>);
    values.resize(values.size() / 16 * 16);
    return values;
}

template <class Exact, class D, class Check> void withEveryScale(Check check) {
    std::vector<int> factors = {INT_MIN, INT_MIN + 1, -1000, 1000, INT_MAX};
    for (int i = -70; i <= 70; i++) factors.push_back(i);
    for (int factor : factors) {
        withScale<Exact, D>(factor, [&](auto scale) { check(scale, factor, ZEQ_ROUND_NEAR); });
        for (ZeqRoundMode mode : {ZEQ_ROUND_ZERO, ZEQ_ROUND_NEAR, ZEQ_ROUND_AWAY})
            withScale<Exact, D>(factor, mode, [&](auto scale) { check(scale, factor, mode); });
    }
}

template <class E, class D> void lanesFollowTheRule() {
    std::vector<E> exact = tellingValues<E>();
    constexpr int N = lanes<D>;
    withEveryScale<E, D>([&](auto scale, int factor, ZeqRoundMode mode) {
        for (size_t i = 0; i < exact.size(); i += N) {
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
}

template <class T> void sumsFollowTheRule() {
    std::vector<T> values = tellingValues<T>();
    withEveryScale<Sum<T>, T>([&](auto scale, int factor, ZeqRoundMode mode) {
        for (size_t i = 0; i < values.size(); i += 3)
            for (size_t j = 0; j < values.size(); j += lanes<T>) {
                Vec<T> a = splat(values[i]), b = load(&values[j]);
                Vec<T> up = scale(sum<T>(a, b)), down = scale(difference<T>(a, b));
                for (int k = 0; k < lanes<T>; k++) {
                    Zeq64s x = a[k], y = b[k];
                    ASSERT_EQ(up[k], scaled<T>(x + y, factor, mode))
                        << x << " + " << y << ", factor " << factor << ", mode " << mode;
                    ASSERT_EQ(down[k], scaled<T>(x - y, factor, mode))
                        << x << " - " << y << ", factor " << factor << ", mode " << mode;
                }
            }
    });
}

TEST(Scale, Sums) {
    sumsFollowTheRule<Zeq8u>();
    sumsFollowTheRule<Zeq16u>();
    sumsFollowTheRule<Zeq16s>();
    sumsFollowTheRule<Zeq32s>();
}
