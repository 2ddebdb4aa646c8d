// Random numbers: the sequences that programs rely on, and how they are spread.
#include <cfenv>
#include <cmath>

#include "support.h"

namespace {

// The generator as it is defined, one word after the other.
template <class Word> struct Words {
    using Signed = std::make_signed_t<Word>;
    static constexpr bool isLong = sizeof(Word) == 8;
    Word x = 1131199209, s1, s2, s3, c = -1;

    static Word successor(Word x) {
        return isLong ? x * (Word)0x5851F42D4C957F2D + (Word)0x14057B7EF767814F : x * 69069 + 1013904243;
    }
    explicit Words(Zeq32u seed) : s1(seed), s2(successor(s1)), s3(successor(s2)) {}
    Signed operator()() {
        Word t = s2 - s3 + c;
        c = 0;
        if ((Signed)t < 0) t -= 18, c = -1;
        s3 = s2, s2 = s1, s1 = t;
        x = successor(x);
        return s1 + x;
    }
};

#define UNIFORM(T) zeqsRandUniformGetSize_##T, zeqsRandUniformInit_##T, zeqsRandUniform_##T
#define GAUSS(T) zeqsRandGaussGetSize_##T, zeqsRandGaussInit_##T, zeqsRandGauss_##T

// A state at an odd address, between guard bytes.
template <class T, class State> struct Source {
    ZeqStatus (ZEQCALL *getSize)(int*);
    ZeqStatus (ZEQCALL *init)(State*, T, T, Zeq32u);
    ZeqStatus (ZEQCALL *generate)(T*, int, State*);
    Guarded<Zeq8u> block{0};

    void start(T first, T second, Zeq32u seed) {
        int size = 0;
        ASSERT_EQ(getSize(&size), ZEQ_OK);
        block = Guarded<Zeq8u>(size, 1);
        ASSERT_EQ(init(state(), first, second, seed), ZEQ_OK);
    }
    State* state() { return (State*)block.data(); }

    // In one call, or in several of growing lengths.
    std::vector<T> take(int count, bool inPortions = false) {
        Guarded<T> numbers(count, sizeof(T));
        for (int i = 0, n = inPortions ? 1 : count; i < count; i += n, n = std::min(n + 1, count - i))
            EXPECT_EQ(generate(numbers.data() + i, n, state()), ZEQ_OK);
        EXPECT_TRUE(numbers.intact() && block.intact());
        return numbers.values();
    }
};

// Each T from the next word, by a rule.
template <class T> void expectUniform(Source<T, RandUniformState> source, int size, T low, T high, auto rule) {
    int reported = 0;
    EXPECT_EQ(source.getSize(&reported), ZEQ_OK);
    EXPECT_EQ(reported, size);
    for (Zeq32u seed : {0u, 1u, 12345u, 0xFFFFFFFFu}) {
        Words<std::conditional_t<sizeof(T) == 8, Zeq64u, Zeq32u>> words(seed);
        std::vector<T> expected(3000);
        for (T& x : expected) x = rule(words());
        source.start(low, high, seed);
        EXPECT_TRUE(sameBits(expected, source.take(expected.size())));
        source.start(low, high, seed);
        EXPECT_TRUE(sameBits(expected, source.take(expected.size(), true)));
    }
}

// The double that is nearest to a * b, which can have more digits than a long double.
double roundedProduct(long double a, long double b) {
    const long double product = a * b, lost = fmal(a, b, -product);
    const double nearest = product, other = 2 * product - nearest;      // two neighbours, if it lies halfway
    return fabsl(other - product - lost) < fabsl(nearest - product - lost) ? other : nearest;
}

}  // namespace

TEST(RandUniform, GivesTheDefinedSequences) {
    Words<Zeq32u> words(0);
    for (int word : {-2143376656, -1588453546, -1238212167}) EXPECT_EQ(words(), word);

    expectUniform<Zeq32f>({UNIFORM(32f)}, 56, 0, 1, [](int word) { return float(word * 0x1p-32 + 0.5); });
    expectUniform<Zeq32f>({UNIFORM(32f)}, 56, 5, -3, [](int word) { return float(word * -0x1p-29 + 1); });
    expectUniform<Zeq8u>({UNIFORM(8u)}, 56, 10, 210, [](int word) { return lrint(word * (200 * 0x1p-32) + 110); });
    expectUniform<Zeq16s>({UNIFORM(16s)}, 56, -32768, 32767,
                          [](int word) { return lrint(word * (65535 * 0x1p-32) - 0.5); });
    for (double high : {1., 0.7, 1e10})
        expectUniform<Zeq64f>({UNIFORM(64f)}, 80, 0, high, [=](Zeq64s word) {
            return roundedProduct(word, high * 0x1p-64) + high * 0.5;
        });
}

// Bounds that are further apart than the largest number, and one that their sum would reach.
TEST(RandUniform, StaysWithinAnyFiniteBounds) {
    auto check = []<class T>(Source<T, RandUniformState> source, T low, T high) {
        source.start(low, high, 7);
        T least = high, most = low;
        for (T x : source.take(10000)) {
            ASSERT_TRUE(x >= low && x <= high) << x;
            least = std::min(least, x), most = std::max(most, x);
        }
        EXPECT_LT(least * 0.5 - low * 0.5, 0.001 * (high * 0.5 - low * 0.5));
        EXPECT_LT(high * 0.5 - most * 0.5, 0.001 * (high * 0.5 - low * 0.5));
    };
    constexpr Zeq32f most32f = std::numeric_limits<Zeq32f>::max();
    constexpr Zeq64f most64f = std::numeric_limits<Zeq64f>::max();
    forEveryControlWord([&] {
        check(Source<Zeq32f, RandUniformState>{UNIFORM(32f)}, -most32f, most32f);
        check(Source<Zeq32f, RandUniformState>{UNIFORM(32f)}, most32f / 2, most32f);
        check(Source<Zeq64f, RandUniformState>{UNIFORM(64f)}, -most64f, most64f);
        check(Source<Zeq64f, RandUniformState>{UNIFORM(64f)}, most64f / 2, most64f);
    });
}

// The polar method, one point after the other.
TEST(RandGauss, GivesTheDefinedSequences) {
    auto check = []<class T>(Source<T, RandGaussState> source, int size, T mean, T deviation, auto convert,
                             double error) {
        int reported = 0;
        EXPECT_EQ(source.getSize(&reported), ZEQ_OK);
        EXPECT_EQ(reported, size);
        for (Zeq32u seed : {0u, 99u, 0x80000000u}) {
            constexpr int count = 3001;
            Words<Zeq32u> words(seed);
            source.start(mean, deviation, seed);
            std::vector<T> numbers = source.take(count);
            for (int i = 0; i < count;) {
                double u1 = words() * 0x1p-31, u2 = words() * 0x1p-31, s = u1 * u1 + u2 * u2;
                if (s >= 1 || s == 0) continue;
                double factor = sqrt(-2 * log(s) / s);
                for (double u : {u2, u1}) {
                    if (i == count) break;
                    ASSERT_NEAR(numbers[i], convert(u * deviation * factor + mean), error) << i;
                    i++;
                }
            }
            source.start(mean, deviation, seed);
            EXPECT_TRUE(sameBits(numbers, source.take(count, true)));
        }
    };
    auto clamped = [](double low, double high) {
        return [=](double x) { return std::clamp(nearbyint(x), low, high); };
    };
    auto same = [](double x) { return x; };
    check(Source<Zeq64f, RandGaussState>{GAUSS(64f)}, 80, 1., 2., same, 1e-14);
    check(Source<Zeq32f, RandGaussState>{GAUSS(32f)}, 72, -3.f, 0.5f, same, 3e-7);
    check(Source<Zeq16s, RandGaussState>{GAUSS(16s)}, 64, Zeq16s(20000), Zeq16s(9000), clamped(-32768, 32767), 0);
    check(Source<Zeq8u, RandGaussState>{GAUSS(8u)}, 64, Zeq8u(250), Zeq8u(50), clamped(0, 255), 0);
    check(Source<Zeq8u, RandGaussState>{GAUSS(8u)}, 64, Zeq8u(7), Zeq8u(0), clamped(0, 255), 0);
}

// A million numbers each: their moments, and how many fall into 100 classes that are equally likely.
TEST(Random, IsSpreadAsStated) {
    constexpr int count = 1'000'000, classes = 100;
    auto check = [](const std::vector<double>& numbers, double mean, double variance, double fourth, auto share) {
        double sums[4] = {}, chiSquare = 0;
        std::vector<int> members(classes);
        for (double x : numbers) {
            double d = x - mean;
            sums[0] += d, sums[1] += d * d, sums[2] += d * d * d, sums[3] += d * d * d * d;
            members[std::min(classes - 1, (int)(share(x) * classes))]++;
        }
        EXPECT_NEAR(sums[0] / count, 0, 4 * sqrt(variance / count));
        EXPECT_NEAR(sums[1] / count / variance, 1, 0.01);
        EXPECT_NEAR(sums[2] / count / pow(variance, 1.5), 0, 0.02);
        EXPECT_NEAR(sums[3] / count / (variance * variance), fourth, 0.05);
        for (int n : members) chiSquare += pow(n - count / classes, 2) / (count / classes);
        EXPECT_GT(chiSquare, 55);       // each is left to chance once in ten thousand times
        EXPECT_LT(chiSquare, 161);
    };
    auto normal = [](double x) { return 0.5 * erfc(-x / sqrt(2)); };
    Source<Zeq64f, RandUniformState> uniform{UNIFORM(64f)};
    uniform.start(0, 1, 5);
    check(uniform.take(count), 0.5, 1 / 12., 1.8, [](double x) { return x; });
    Source<Zeq32f, RandUniformState> shortUniform{UNIFORM(32f)};
    shortUniform.start(0, 1, 5);
    std::vector<Zeq32f> numbers = shortUniform.take(count);
    check({numbers.begin(), numbers.end()}, 0.5, 1 / 12., 1.8, [](double x) { return x; });
    Source<Zeq64f, RandGaussState> gauss{GAUSS(64f)};
    gauss.start(0, 1, 5);
    check(gauss.take(count), 0, 1, 3, normal);
}

TEST(Random, RefusesBadArguments) {
    auto check = []<class T, class State>(Source<T, State> source, auto generateOther) {
        T x[1] = {7};
        source.start(1, 2, 3);
        std::vector<Zeq8u> before = source.block.values();
        EXPECT_EQ(source.getSize(nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(source.init(nullptr, 0, 1, 2), ZEQ_ERR_NULL);
        EXPECT_EQ(source.generate(nullptr, 0, source.state()), ZEQ_ERR_NULL);
        EXPECT_EQ(source.generate(x, 0, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(source.generate(x, 0, source.state()), ZEQ_ERR_LENGTH);
        EXPECT_EQ(source.generate(x, -1, source.state()), ZEQ_ERR_LENGTH);
        Zeq64f other[1] = {7};
        EXPECT_EQ(generateOther(other, source.state()), ZEQ_ERR_SPEC);
        EXPECT_TRUE(x[0] == 7 && other[0] == 7 && source.block.values() == before);
    };
    auto uniform8u = [](void* dst, auto* state) { return zeqsRandUniform_8u((Zeq8u*)dst, 1, state); };
    auto uniform32f = [](void* dst, auto* state) { return zeqsRandUniform_32f((Zeq32f*)dst, 1, state); };
    auto gauss8u = [](void* dst, auto* state) { return zeqsRandGauss_8u((Zeq8u*)dst, 1, state); };
    auto gauss32f = [](void* dst, auto* state) { return zeqsRandGauss_32f((Zeq32f*)dst, 1, state); };
    check(Source<Zeq8u, RandUniformState>{UNIFORM(8u)}, uniform32f);
    check(Source<Zeq16s, RandUniformState>{UNIFORM(16s)}, uniform8u);
    check(Source<Zeq32f, RandUniformState>{UNIFORM(32f)}, uniform8u);
    check(Source<Zeq64f, RandUniformState>{UNIFORM(64f)}, uniform8u);
    check(Source<Zeq8u, RandGaussState>{GAUSS(8u)}, gauss32f);
    check(Source<Zeq16s, RandGaussState>{GAUSS(16s)}, gauss8u);
    check(Source<Zeq32f, RandGaussState>{GAUSS(32f)}, gauss8u);
    check(Source<Zeq64f, RandGaussState>{GAUSS(64f)}, gauss8u);
}
