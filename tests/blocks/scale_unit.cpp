// The rule of scaling, on every kind of lanes that a family may bring its exact results in.
#include "blocks/scale.h"

#include "support.h"

using namespace zeq;

// The rule as it is stated, on 64-bit integers.
template <class D> D scaled(Zeq64s exact, int scaleFactor) {
    if (scaleFactor > 0) {
        if (scaleFactor > 63) return 0;
        Zeq64s floor = exact >> scaleFactor;
        Zeq64u rest = (Zeq64u)exact << (64 - scaleFactor), half = (Zeq64u)1 << 63;
        exact = floor + (rest > half || (rest == half && floor % 2 != 0));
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

const std::vector<int> everyFactor = [] {
    std::vector<int> factors = {INT_MIN, INT_MIN + 1, -1000, 1000, INT_MAX};
    for (int i = -70; i <= 70; i++) factors.push_back(i);
    return factors;
}();

template <class E, class D> void lanesFollowTheRule() {
    std::vector<E> exact = tellingValues<E>();
    constexpr int N = lanes<D>;
    for (int factor : everyFactor)
        withScale<E, D>(factor, [&](auto scale) {
            for (size_t i = 0; i < exact.size(); i += N) {
                Vec<D> result = scale(loadGroup<N>(&exact[i]));
                for (int k = 0; k < N; k++)
                    ASSERT_EQ(result[k], scaled<D>(exact[i + k], factor)) << exact[i + k] << " at " << factor;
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
    for (int factor : everyFactor)
        withScale<Sum<T>, T>(factor, [&](auto scale) {
            for (size_t i = 0; i < values.size(); i++) {
                T a = values[i];
                for (size_t j = 0; j < values.size(); j += lanes<T>) {
                    Vec<T> b = load(&values[j]);
                    Vec<T> up = scale(sum<T>(splat(a), b)), down = scale(difference<T>(splat(a), b));
                    for (int k = 0; k < lanes<T>; k++) {
                        Zeq64s x = a, y = b[k];
                        ASSERT_EQ(up[k], scaled<T>(x + y, factor)) << x << " + " << y << " at " << factor;
                        ASSERT_EQ(down[k], scaled<T>(x - y, factor)) << x << " - " << y << " at " << factor;
                    }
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
