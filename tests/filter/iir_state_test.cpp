// Sizes, initialisation and errors of recursive filters.
#include <xmmintrin.h>

#include <cmath>
#include <map>

#include "filter/iir.h"

// Sizes and ids are part of the interface. Of each kind: its number, the size of one order or stage and of
// six, and how many can be had.
TEST(IIRState, KeepsItsSizes) {
    struct Published { std::string number; int one, six, most; };
    // Keyed by the name of the kind.
    const std::map<std::string, Published> published = {
        {"_32f", {"01", 4392, 4616, 48806347}}, {"_BiQuad_32f", {"02", 4624, 6192, 6795820}},
        {"_32fc", {"03", 8880, 9648, 14128124}}, {"_BiQuad_32fc", {"04", 9664, 15840, 1731834}},
        {"32f_16s", {"05", 8488, 8712, 48806254}}, {"32f_BiQuad_16s", {"06", 8568, 9496, 11422740}},
        {"32fc_16sc", {"07", 17072, 17840, 14128070}}, {"32fc_BiQuad_16sc", {"08", 17856, 24032, 1731828}},
        {"_64f", {"13", 8528, 8896, 29826044}}, {"_BiQuad_64f", {"14", 8640, 10192, 6882933}},
        {"_64fc", {"15", 16976, 18416, 7456482}}, {"_BiQuad_64fc", {"16", 17632, 23312, 1890376}},
        {"64f_32f", {"17", 16720, 17088, 29825930}}, {"64f_BiQuad_32f", {"18", 16832, 18384, 6882907}},
        {"64fc_32fc", {"19", 33376, 34896, 7063982}}, {"64fc_BiQuad_32fc", {"20", 34016, 39696, 1890361}},
        {"64f_32s", {"21", 16720, 17088, 29825930}}, {"64f_BiQuad_32s", {"22", 16832, 18384, 6882907}},
        {"64fc_32sc", {"23", 33376, 34896, 7063982}}, {"64fc_BiQuad_32sc", {"24", 34016, 39696, 1890361}},
        {"64f_16s", {"25", 16720, 17088, 29825930}}, {"64f_BiQuad_16s", {"26", 16832, 18384, 6882907}},
        {"64fc_16sc", {"27", 33376, 34896, 7063982}}, {"64fc_BiQuad_16sc", {"28", 34016, 39696, 1890361}},
        {"_BiQuad_DF1_32f", {"29", 304, 1120, 13094411}}, {"64f_BiQuad_DF1_32s", {"30", 16784, 18496, 6242637}}};
    // at() throws for a name it does not know, so a new kind needs an entry above before this test
    // can pass.
    eachKind([&]<class T, class D, class V>(const Kind<T, D, V>& kind) {
        auto [number, one, six, most] = published.at(kind.name);
        // A refused call must leave the size alone, so none has to be 7 still at the end.
        int size = -1, none = 7;
        for (auto [count, expected] : {std::pair{1, one}, {6, six}}) {
            EXPECT_EQ(kind.getSize(count, &size), ZEQ_OK);
            EXPECT_EQ(size, expected) << kind.name << " " << count;
        }
        // The last count whose size still fits an int: the result lies within 2000 of INT32_MAX,
        // and one more is refused. For _32f, 48806347 orders at about 44 bytes each come to just
        // under 2^31.
        EXPECT_EQ(kind.getSize(most, &size), ZEQ_OK) << kind.name;
        EXPECT_GT(size, INT32_MAX - 2000) << kind.name;
        for (int count : {most + 1, INT32_MAX, 0, -1}) EXPECT_EQ(kind.getSize(count, &none), ZEQ_ERR_FILTER_ORDER);
        EXPECT_EQ(kind.getSize(0, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(none, 7);

        StateOf state(kind, randomTaps(kind, 1), 1);
        // The id is a 32-bit number with its first letter in the highest byte, so on a
        // little-endian processor it reads backwards: "II01" lies in memory as 1, 0, I, I.
        const char* id = (const char*)state.state;
        EXPECT_EQ((std::string{id[3], id[2], id[1], id[0]}), "II" + number) << kind.name;
    });
}

TEST(IIRState, RefusesWhatItCannotDo) {
    eachKind([]<class T, class D, class V>(const Kind<T, D, V>& kind) {
        SCOPED_TRACE(kind.name);
        std::vector<T> taps = randomTaps(kind, 2);
        StateOf state(kind, taps, 2);
        const bool any = kind.form == Form::arbitrary;

        // Init: what is wrong with its arguments shows before anything is written.
        int size;
        ASSERT_EQ(kind.getSize(2, &size), ZEQ_OK);
        std::vector<Zeq8u> block(size, 0xA5);
        // made starts out pointing at the block, so that a refused init can be seen to have left
        // the pointer alone as well as the bytes.
        IIRState *const none = (IIRState*)block.data(), *made = none;
        // The count of 0 is wrong too, but null pointers are reported first.
        EXPECT_EQ(kind.init(nullptr, taps.data(), 0, nullptr, block.data()), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.init(&made, nullptr, 0, nullptr, block.data()), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.init(&made, taps.data(), 0, nullptr, nullptr), ZEQ_ERR_NULL);
        for (int count : {0, -1, INT32_MAX})
            EXPECT_EQ(kind.init(&made, taps.data(), count, nullptr, block.data()), ZEQ_ERR_FILTER_ORDER);
        EXPECT_EQ(made, none);
        EXPECT_TRUE(sameBits(std::vector<Zeq8u>(size, 0xA5), block));

        // A zero in front, also in a block that held a good state: no filter takes that.
        std::vector<D> x(4, number<D>(1, 1)), y = x;
        std::vector<V> delay(8);
        // Order 2 has its a[0] at index 3. Two stages of six taps have b[0] at 0 and 6 and a[0] at
        // 3 and 9, and there a zero b[0] is refused as well.
        std::vector<int> leading = any ? std::vector{3} : std::vector{0, 3, 6, 9};
        for (int zero : leading) {
            std::vector<T> bad = taps;
            // Negative zero has other bits than zero but must count as zero all the same.
            bad[zero] = number<T>(-0.0, 0);
            // A good state comes first, so the errors below show that the failed init has put it
            // out of use.
            ASSERT_EQ(kind.init(&made, taps.data(), 2, nullptr, block.data()), ZEQ_OK);
            EXPECT_EQ(kind.init(&made, bad.data(), 2, nullptr, block.data()), ZEQ_ERR_ZERO_DIVISOR);
            EXPECT_EQ(kind.filter(x.data(), y.data(), 4, made, 0), ZEQ_ERR_SPEC);
            EXPECT_EQ(kind.getDelay(made, delay.data()), ZEQ_ERR_SPEC);
        }

        EXPECT_EQ(kind.filter(nullptr, y.data(), 0, state, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.filter(x.data(), nullptr, 0, state, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.filter(x.data(), y.data(), 0, nullptr, 0), ZEQ_ERR_NULL);
        // made is the spoiled state here, so this shows that the length is checked before the
        // state.
        EXPECT_EQ(kind.filter(x.data(), y.data(), 0, made, 0), ZEQ_ERR_LENGTH);
        // Two-byte samples are tried with -1 instead of INT32_MAX.
        EXPECT_EQ(kind.filter(x.data(), y.data(), sizeof(D) == 2 ? -1 : INT32_MAX, state, 0), ZEQ_ERR_LENGTH);
        // y began as a copy of x, so none of the refused calls has written to it.
        EXPECT_TRUE(sameBits(x, y));
        EXPECT_EQ(kind.getDelay(state, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.getDelay(nullptr, delay.data()), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.setDelay(nullptr, delay.data()), ZEQ_ERR_NULL);

        // Every function takes its own types only.
        eachKind([&]<class T2, class D2, class V2>(const Kind<T2, D2, V2>& other) {
            // The form does not matter to a filter call: a state for stages also runs through the
            // function of the arbitrary form if taps and samples have the same types. Reading the
            // delay line needs the same type of delay values too.
            bool same = std::is_same_v<T, T2> && std::is_same_v<D, D2>;
            std::vector<D2> z(4);
            std::vector<V2> values(8);
            EXPECT_EQ(other.filter(z.data(), z.data(), 4, state, 0), same ? ZEQ_OK : ZEQ_ERR_SPEC) << other.name;
            same = same && std::is_same_v<V, V2>;
            EXPECT_EQ(other.getDelay(state, values.data()), same ? ZEQ_OK : ZEQ_ERR_SPEC) << other.name;
        });
    });
}

// A common factor in all taps changes nothing, however large or small, and whatever the processor makes of
// subnormal numbers.
TEST(IIRState, TakesTapsOfAnySize) {
    const unsigned before = _mm_getcsr();
    eachKind([&]<class T, class D, class V>(const Kind<T, D, V>& kind) {
        const std::vector<T> taps = randomTaps(kind, 2);
        std::vector<D> x(30, number<D>(1000, 500)), expected(30), y(30);
        StateOf state(kind, taps, 2);
        ASSERT_EQ(kind.filter(x.data(), expected.data(), 30, state, 0), ZEQ_OK);
        // For float, most is 126 and least -118. The middle exponents are 68 and -68: each tap
        // fits, but a product of two reaches 2^136 or 2^-136, outside the normal range of float.
        constexpr int most = std::numeric_limits<Part<T>>::max_exponent - 2, least = 8 - most;
        for (int exponent : {most, most / 2 + 5, -most / 2 - 5, least})
            for (unsigned flush : {0, 0x8040}) {
                std::vector<T> scaled;
                for (T tap : taps) {
                    // A power of two changes only the exponent, so the scaled taps are not rounded
                    // and the results can be asked to match bit for bit.
                    Exact value = exact(tap) * std::pow(2.0L, exponent);
                    scaled.push_back(number<T>(value.real(), value.imag()));
                }
                // 0x8040 flushes subnormal results to zero and reads subnormal operands as zero.
                // It covers init as well as the filter, and is taken back before the assertion can
                // leave the lambda.
                _mm_setcsr(before | flush);
                StateOf other(kind, scaled, 2);
                kind.filter(x.data(), y.data(), 30, other, 0);
                _mm_setcsr(before);
                ASSERT_TRUE(sameBits(expected, y)) << kind.name << " 2^" << exponent;
            }
    });
}
