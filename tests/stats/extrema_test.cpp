// Extrema, with and without their places.
#include <cmath>
#include <limits>

#include "stats/reduce.h"

// Checks searches for the largest and smallest element or magnitude, for both ends at once, and
// for the larger or smaller of two elements at each place. The scalar references fix what happens
// in doubt, with equal elements, zeros of both signs and NaNs: reference keeps the first, endsOf
// imitates the lanes of a 16-byte register, and expectEvery is given a comparison that favours one
// operand. They are handed with the functions to expectReduced or expectMap. Values are compared
// there with sameBits, since == takes 0 for -0 and fails for NaN. Two singles alone follow another
// rule and have a test of their own.
template <class T> struct Found { T value; int place; };

// The first element or magnitude that no other lies beyond; a NaN only where it is the first element.
template <class T> static Found<T> reference(const std::vector<T>& x, int len, bool isMax, bool isAbs) {
    // A magnitude saturates: in 16 bits, -32768 is first raised to -32767 and gives 32767, because
    // 32768 has no place in T. It then ties with the magnitudes of -32767 and 32767, and the first
    // of them counts.
    auto at = [&](int i) {
        T v = x[i % x.size()];
        if constexpr (std::is_floating_point_v<T>) return isAbs ? std::abs(v) : v;
        else return isAbs && v < 0 ? T(-std::max<Zeq64s>(v, -std::numeric_limits<T>::max())) : v;
    };
    Found<T> best{at(0), 0};
    // The comparisons are strict, so an equal element doesn't displace an earlier one. A
    // comparison with NaN is false: a later NaN is passed over, and one at place 0 stays to the
    // end.
    for (int i = 1; i < len; i++)
        if (isMax ? at(i) > best.value : at(i) < best.value) best = {at(i), i};
    return best;
}

// One kind of extremum with its functions. `value` gives the extremum alone; `place` gives its
// index as well and is null where there is none to test, in which case follows stops after the
// values.
template <class T> struct Extreme {
    bool isMax, isAbs;
    ZeqStatus (ZEQCALL *value)(const T*, int, T*);
    ZeqStatus (ZEQCALL *place)(const T*, int, T*, int*);

    void follows(const std::vector<T>& x) const {
        expectReduced([this](const T* src, int len) {
            T result;
            EXPECT_EQ(value(src, len, &result), ZEQ_OK);
            return result;
        }, [&](T result, int len) {
            // Here the value functions for singles depart from the reference, which
            // OfTwoSinglesAreTheSecondInDoubt covers. The functions with places keep to it even
            // for two elements, so their check below has no such exception.
            if (std::is_same_v<T, float> && len == 2) return;
            ASSERT_TRUE(sameBits<T>({reference(x, len, isMax, isAbs).value}, {result})) << "len " << len;
        }, x);
        if (!place) return;
        expectReduced([this](const T* src, int len) {
            Found<T> result{};
            EXPECT_EQ(place(src, len, &result.value, &result.place), ZEQ_OK);
            return result;
        }, [&](Found<T> result, int len) {
            Found<T> expected = reference(x, len, isMax, isAbs);
            ASSERT_TRUE(sameBits<T>({expected.value}, {result.value})) << "len " << len;
            ASSERT_EQ(result.place, expected.place) << "len " << len;
        }, x);
        // The index pointer may be null; the value still has to be written.
        T only;
        EXPECT_EQ(place(x.data(), 1, &only, nullptr), ZEQ_OK);
        EXPECT_TRUE(sameBits<T>({reference(x, 1, isMax, isAbs).value}, {only}));
    }
};

// Has no general body: an element type can be used once EXTREMA has specialized it.
template <class T> static std::vector<Extreme<T>> extrema();
// The index functions for magnitudes are parameters because the float types pass nullptr for them;
// the other names are pasted together from the type.
#define EXTREMA(T, maxAbsIndx, minAbsIndx)                       \
    template <> std::vector<Extreme<Zeq##T>> extrema() {         \
        return {{true, false, zeqsMax_##T, zeqsMaxIndx_##T},     \
                {false, false, zeqsMin_##T, zeqsMinIndx_##T},    \
                {true, true, zeqsMaxAbs_##T, maxAbsIndx},        \
                {false, true, zeqsMinAbs_##T, minAbsIndx}};      \
    }
EXTREMA(16s, zeqsMaxAbsIndx_16s, zeqsMinAbsIndx_16s)
EXTREMA(32s, zeqsMaxAbsIndx_32s, zeqsMinAbsIndx_32s)
EXTREMA(32f, nullptr, nullptr)
EXTREMA(64f, nullptr, nullptr)

template <class T> static void expectExtrema(const std::vector<std::vector<T>>& vectors) {
    for (auto& extreme : extrema<T>())
        for (auto& x : vectors) {
            SCOPED_TRACE(testing::Message() << (extreme.isMax ? "max" : "min") << (extreme.isAbs ? " abs" : ""));
            extreme.follows(x);
            // A failed ASSERT leaves just the function or lambda it stands in, so the loops have
            // to ask for it. Otherwise the remaining vectors would run on and could repeat the
            // same failure.
            if (testing::Test::HasFatalFailure()) return;
        }
}

// With a handful of values over 1001 places the extremum occurs many times, so a wrong choice
// among equals shows in the place or, for zeros, in the sign. The seed is fixed, which makes a
// failure repeatable.
template <class T> static std::vector<T> few(std::vector<T> values, unsigned seed = 1) {
    std::mt19937 random(seed);
    std::vector<T> x(1001);
    for (T& v : x) v = values[random() % values.size()];
    return x;
}

TEST(Extrema, OfIntegersAreTheFirstOfTheirValue) {
    auto check = []<class T>(T least) {
        // Gives the greatest value without overflow: -1 + 32768 = 32767.
        T most = -1 - least;
        // least, most and least + 1 all have the same magnitude once it saturates, so for
        // magnitudes the very first element must win. The vector of one 7 is repeated by the
        // reference at greater lengths, and place 0 is expected.
        expectExtrema<T>({randomBits<T>(1001), few<T>({least, most, T(least + 1)}), few<T>({1, 2, -2}), {7}});
    };
    check(Zeq16s(INT16_MIN));
    check(Zeq32s(INT32_MIN));
}

TEST(Extrema, OfFloatsPassOverNaNsButTheFirst) {
    auto check = []<class T>(T) {
        using Limits = std::numeric_limits<T>;
        const T nan = Limits::quiet_NaN(), infinite = Limits::infinity(), tiny = Limits::denorm_min();
        // Place 0 decides what NaNs do, so it is set by hand: with NaN there the result is NaN,
        // and with 1 there the NaNs further on must not count.
        auto nanFirst = few<T>({1, 2, nan});
        nanFirst[0] = nan;
        auto nanLater = few<T>({1, 2, -3, nan, nan});
        nanLater[0] = 1;
        expectExtrema<T>({randomNumbers<T>(1001), few<T>({0, -T(0)}, 5), few<T>({-1, 0, -T(0)}),
                          few<T>({1, 0, -T(0)}), few<T>({1, -infinite, infinite, -tiny}), nanFirst, nanLater});
    };
    check(Zeq32f());
    check(Zeq64f());
}

// The part of a long vector that holds the extreme is searched, and no later one that only equals it.
TEST(Extrema, OfLongVectorsAreFoundWhereverTheyAre) {
    std::vector<Zeq32f> x(50000, 1);
    for (int place : {0, 8191, 8192, 30000, 49999}) {
        x[place] = x[49999] = 3;
        Zeq32f most;
        int indx;
        zeqsMaxIndx_32f(x.data(), x.size(), &most, &indx);
        EXPECT_EQ(most, 3);
        EXPECT_EQ(indx, place);
        // Without this the 3 would stay ahead of the later places and be found again.
        x[place] = 1;
    }
}

// Two singles alone: the second, unless the first lies beyond it.
TEST(Extrema, OfTwoSinglesAreTheSecondInDoubt) {
    const Zeq32f nan = NAN;
    // Max and min are both "first beyond second ? first : second". With {0, -0} neither lies
    // beyond and both give -0; with {nan, 1} the comparison is false and both give 1, where
    // reference would keep the NaN.
    struct { Zeq32f x[2], max, min; } cases[] = {
        {{0, -0.f}, -0.f, -0.f}, {{-0.f, 0}, 0, 0}, {{1, nan}, nan, nan}, {{nan, 1}, 1, 1},
        {{1, 2}, 2, 1}, {{2, 1}, 2, 1}};
    for (auto& [x, max, min] : cases) {
        Zeq32f result[2];
        zeqsMax_32f(x, 2, result);
        zeqsMin_32f(x, 2, result + 1);
        EXPECT_TRUE(sameBits<Zeq32f>({max, min}, {result, result + 2}));
    }
}

// ---- Both at once ------------------------------------------------------------------------------

template <class T> struct Ends { T min, max; int minIndx, maxIndx; };

// Four or two elements of a group side by side, in that many lanes; the rest in the first of them.
template <class T> static Ends<T> endsOf(const std::vector<T>& x, int len) {
    auto at = [&](int i) { return x[i % x.size()]; };
    constexpr int lanes = 16 / sizeof(T);
    auto fold = [&](auto beyond) {
        // In doubt b wins, so a new element replaces an equal one or a NaN, and a NaN replaces
        // what the lane held. A NaN outlasts the loop below only if nothing follows it in its
        // lane.
        auto op = [=](T a, T b) { return beyond(a, b) ? a : b; };
        T lane[lanes];
        // Starting from element 0 brings in no value that the vector lacks, so a lane that
        // receives no element does no harm.
        std::fill(lane, lane + lanes, at(0));
        // For singles and len 21, groups of 8 give whole = 16: elements 0 to 15 go to lanes 0 to 3
        // in turn, and 16 to 20 all to lane 0. Equal integers have equal bits, so their order
        // doesn't matter and whole is 0.
        int whole = std::is_floating_point_v<T> ? len / (2 * lanes) * (2 * lanes) : 0;
        for (int i = 0; i < len; i++) {
            int l = i < whole ? i % lanes : 0;
            lane[l] = op(lane[l], at(i));
        }
        // The upper half is folded onto the lower, which wins in doubt: of 4 lanes, 2 onto 0 and 3
        // onto 1, then 1 onto 0. With the operands swapped, another zero or NaN could be left.
        for (int half = lanes / 2; half > 0; half /= 2)
            for (int l = 0; l < half; l++) lane[l] = op(lane[l + half], lane[l]);
        return lane[0];
    };
    Ends<T> ends{fold(std::less<T>()), fold(std::greater<T>()), 0, 0};
    // NaN equals nothing and so gets place 0. A zero is found at the first zero of either sign,
    // even if its bits differ.
    auto find = [&](T value) {
        for (int i = 0; i < len; i++) if (at(i) == value) return i;
        return 0;
    };
    ends.minIndx = find(ends.min), ends.maxIndx = find(ends.max);
    return ends;
}

template <class T>
static void expectEnds(ZeqStatus (ZEQCALL *values)(const T*, int, T*, T*),
                       ZeqStatus (ZEQCALL *places)(const T*, int, T*, int*, T*, int*), const std::vector<T>& x) {
    expectReduced([=](const T* src, int len) {
        Ends<T> ends{};
        EXPECT_EQ(places(src, len, &ends.min, &ends.minIndx, &ends.max, &ends.maxIndx), ZEQ_OK);
        T min, max;
        EXPECT_EQ(values(src, len, &min, &max), ZEQ_OK);
        // Both functions have to agree to the bit, so the later comparison of ends with the
        // reference holds for the values alone as well.
        EXPECT_TRUE(sameBits<T>({ends.min, ends.max}, {min, max}));
        return ends;
    }, [&](Ends<T> ends, int len) {
        Ends<T> expected = endsOf(x, len);
        ASSERT_TRUE(sameBits<T>({expected.min, expected.max}, {ends.min, ends.max})) << "len " << len;
        ASSERT_EQ(ends.minIndx, expected.minIndx) << "len " << len;
        ASSERT_EQ(ends.maxIndx, expected.maxIndx) << "len " << len;
    }, x);
}

TEST(MinMax, FindsBothEndsAndTheirFirstPlaces) {
// As an unsigned number -1 is the largest there is, as a signed one it is the least of the three,
// so a comparison of the wrong signedness finds wrong ends.
#define INTEGERS(T)                                                                \
    expectEnds(zeqsMinMax_##T, zeqsMinMaxIndx_##T, randomBits<Zeq##T>(1001));      \
    expectEnds(zeqsMinMax_##T, zeqsMinMaxIndx_##T, few<Zeq##T>({5, 9, Zeq##T(-1)}));
    INTEGERS(8u) INTEGERS(16u) INTEGERS(16s) INTEGERS(32u) INTEGERS(32s)
}

TEST(MinMax, MeetsFloatsInAFixedOrder) {
    auto check = []<class T>(auto values, auto places, T) {
        const T nan = std::numeric_limits<T>::quiet_NaN();
        for (auto& x : {randomNumbers<T>(1001), few<T>({0, -T(0)}), few<T>({0, -T(0), 1}),
                        few<T>({1, -2, nan, 3}, 3), std::vector<T>{0, -T(0)}, {1, nan}, {nan, 1}})
            expectEnds<T>(values, places, x);
    };
    check(zeqsMinMax_32f, zeqsMinMaxIndx_32f, Zeq32f());
    check(zeqsMinMax_64f, zeqsMinMaxIndx_64f, Zeq64f());
}

// ---- Element by element ------------------------------------------------------------------------

// `op(a, b)` gives b where neither lies beyond the other.
template <class T, class Call, class Op> static void expectEvery(Call call, Op op) {
    std::vector<T> x = randomBits<T>(300), y = randomBits<T>(300, 2);
    if constexpr (std::is_floating_point_v<T>) {
        const T special[] = {0, -T(0), std::numeric_limits<T>::quiet_NaN(), 1};
        // The 16 pairs of the four values appear in each full run of 16 elements: at i = 6, x is
        // NaN and y is -0.
        for (int i = 0; i < 300; i++) x[i] = special[i % 4], y[i] = special[i / 4 % 4];
    }
    // y isn't repeated as the sources of expectReduced are, so the lengths used here must not
    // exceed its 300 elements.
    expectMap<T, T>(x, [&](const T* src, T* dst, int len) { return call(src, y.data(), dst, len); },
                    [&](T a, int i) { return op(a, y[i]); });
}

// The comparison is false for equal elements and for NaN, and b is the result then; smallerOf
// behaves alike.
template <class T> constexpr auto largerOf = [](T a, T b) { return a > b ? a : b; };
template <class T> constexpr auto smallerOf = [](T a, T b) { return a < b ? a : b; };

TEST(Every, TakesOneOfTwoElements) {
#define OUT_OF_PLACE(T)                                                                       \
    expectEvery<Zeq##T>([](auto... x) { return zeqsMaxEvery_##T(x...); }, largerOf<Zeq##T>);  \
    expectEvery<Zeq##T>([](auto... x) { return zeqsMinEvery_##T(x...); }, smallerOf<Zeq##T>);
    OUT_OF_PLACE(8u) OUT_OF_PLACE(16u) OUT_OF_PLACE(32f) OUT_OF_PLACE(64f)
}

// The vector that is written holds x; the destination keeps its element in doubt, but for the last function.
TEST(Every, TakesOneOfTwoElementsInPlace) {
    // Gives a function of source and destination the shape of one with two sources: x is copied to
    // d, and y becomes the source. Where d is x already the copy is left out, as memcpy must not
    // be given overlapping memory.
    auto inPlace = [](auto function) {
        return [=](auto x, auto y, auto d, int len) {
            if (d != x) memcpy((void*)d, x, len * sizeof *x);
            return function(y, d, len);
        };
    };
    // Swapping the operands puts the destination's element second, where largerOf and smallerOf
    // favour it.
    auto reversed = [](auto op) { return [=](auto x, auto y) { return op(y, x); }; };
#define IN_PLACE(T)                                                                     \
    expectEvery<Zeq##T>(inPlace(zeqsMaxEvery_##T##_I), reversed(largerOf<Zeq##T>));     \
    expectEvery<Zeq##T>(inPlace(zeqsMinEvery_##T##_I), reversed(smallerOf<Zeq##T>));
    IN_PLACE(8u) IN_PLACE(16u) IN_PLACE(16s) IN_PLACE(32s) IN_PLACE(32f)
    expectEvery<Zeq64f>(inPlace(zeqsMaxEvery_64f_I), reversed(largerOf<Zeq64f>));
    // Not reversed: with 0 in the destination and -0 in the source this function gives -0, where
    // the others keep 0.
    expectEvery<Zeq64f>(inPlace(zeqsMinEvery_64f_I), smallerOf<Zeq64f>);
}
