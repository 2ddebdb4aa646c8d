// Recursive filters of several channels.
#include <pthread.h>

#include <memory>

#include "filter/iir.h"

// Calls visit with each kind that has a form for several channels, and that form, in place where dst is src.
template <class Visit> void eachChannelled(Visit visit) {
    eachKind([&]<class T, class D, class V>(const Kind<T, D, V>& kind) {
        if constexpr (std::is_same_v<T, Zeq32f> && std::is_same_v<D, Zeq32f>) {
            // For 32f the arbitrary form is passed over, so visitors meet only the forms made of
            // stages.
            if (kind.form != Form::arbitrary)
                visit(kind, [](auto src, auto dst, int len, int count, IIRState* const* states, const int*) {
                    // This compares the arrays of pointers, not the vectors they point to, so an
                    // in-place call must pass one array twice.
                    return src == dst ? zeqsIIR_32f_IP(dst, len, count, states)
                                      : zeqsIIR_32f_P(src, dst, len, count, states);
                });
        }
        // Samples of 32s go with 64f taps alone, and all three forms are visited.
        if constexpr (std::is_same_v<D, Zeq32s>)
            visit(kind, [](auto src, auto dst, int len, int count, IIRState* const* states, const int* factors) {
                return src == dst ? zeqsIIR64f_32s_IPSfs(dst, len, count, states, factors)
                                  : zeqsIIR64f_32s_PSfs(src, dst, len, count, states, factors);
            });
    });
}

// Whatever stands beside a channel, it comes out as if it were alone.
TEST(IIRChannels, DontMeet) {
    eachChannelled([]<class T, class D, class V>(const Kind<T, D, V>& kind, auto filter) {
        // The numbers are orders or stages, one for each channel. Where channels go in pairs, an
        // odd number of them leaves one over, and {2, 9} puts unequal ones side by side.
        for (std::vector<int> counts : {std::vector{1}, {1, 1}, {3, 1, 2}, {2, 9}, {4, 4, 5, 3, 1}})
            for (int len : {1, 2, 15, 16, 50, 1050}) {
                SCOPED_TRACE(testing::Message() << kind.name << " " << len);
                const int channels = counts.size();
                using State = StateOf<T, D, V>;
                // Three copies of each filter, since a run changes its state. unique_ptr keeps
                // every StateOf in place while the vectors grow, as its state points into its own
                // block.
                std::vector<std::unique_ptr<State>> alone, together, inPlace;
                std::vector<std::vector<D>> x, expected, y;
                std::vector<IIRState*> states, statesInPlace;
                std::vector<const D*> src;
                std::vector<D*> dst, srcDst;
                std::vector<int> factors;
                for (int c = 0; c < channels; c++) {
                    // Seed c gives the three copies of a channel the same taps, and other channels
                    // different ones.
                    for (auto* all : {&alone, &together, &inPlace})
                        all->push_back(std::make_unique<State>(kind, randomTaps(kind, counts[c], c), counts[c]));
                    // Five channels get -1 to 3, so that a factor taken from the wrong channel can
                    // show. Float kinds ignore them.
                    factors.push_back(c - 1);
                    x.emplace_back(len), y.emplace_back(len), expected.emplace_back(len);
                    for (int i = 0; i < len; i++) x[c][i] = D(int(random() % 2000) - 1000);
                    // The single-channel function sets the standard. It works out of place, so x
                    // still holds the inputs for the runs below.
                    ASSERT_EQ(kind.filter(x[c].data(), expected[c].data(), len, *alone[c], factors[c]), ZEQ_OK);
                    states.push_back(*together[c]), statesInPlace.push_back(*inPlace[c]);
                    // These pointers stay valid while x and y grow: moving the inner vectors
                    // leaves their elements where they are.
                    src.push_back(x[c].data()), dst.push_back(y[c].data()), srcDst.push_back(x[c].data());
                }
                auto run = [&](auto src, auto dst, auto& states) {
                    return filter(src, dst, len, channels, states.data(), factors.data());
                };
                // Must come before the run in place, which overwrites the x that src points to.
                ASSERT_EQ(run(src.data(), dst.data(), states), ZEQ_OK);
                ASSERT_EQ(run(srcDst.data(), srcDst.data(), statesInPlace), ZEQ_OK);
                for (int c = 0; c < channels; c++) {
                    ASSERT_TRUE(sameBits(expected[c], y[c])) << c;
                    ASSERT_TRUE(sameBits(expected[c], x[c])) << c << " in place";
                    // Equal outputs don't prove that the next call would go on alike, so the delay
                    // values are compared too, those of the run out of place.
                    std::vector<V> delay(kind.delayLen(counts[c])), delayAlone = delay;
                    kind.getDelay(states[c], delay.data()), kind.getDelay(*alone[c], delayAlone.data());
                    ASSERT_TRUE(sameBits(delayAlone, delay)) << c;
                }
            }
    });
}

// Runs `work` in a thread with a stack of 64 KiB and waits for its end, so `work` may refer to the
// caller's locals. A stack overflow can end the whole process, not just fail a test.
static void runWithLittleStack(std::function<void()> work) {
    pthread_attr_t attributes;
    pthread_attr_init(&attributes);
    pthread_attr_setstacksize(&attributes, 64 << 10);
    // A lambda without captures converts to the plain function pointer that pthread_create takes,
    // and `work` reaches it through the one pointer argument.
    auto start = [](void* work) -> void* { return (*(std::function<void()>*)work)(), nullptr; };
    pthread_t thread;
    ASSERT_EQ(pthread_create(&thread, &attributes, start, &work), 0);
    pthread_join(thread, nullptr);
    pthread_attr_destroy(&attributes);
}

// A cascade may be as long as memory allows, alone and beside another one.
static constexpr int manyStages = 4000;
// Just 17 bytes of stack for each of 4000 stages would make 68,000, more than the thread's 65,536.
TEST(IIRChannels, TakeNoStackForTheirStages) {
    eachKind([]<class T, class D, class V>(const Kind<T, D, V>& kind) {
        // The count would be an order here, not a number of stages.
        if (kind.form == Form::arbitrary) return;
        StateOf state(kind, randomTaps(kind, manyStages), manyStages);
        D x[16] = {};
        runWithLittleStack([&] { EXPECT_EQ(kind.filter(x, x, 16, state, 0), ZEQ_OK) << kind.name; });
    });
    eachChannelled([]<class T, class D, class V>(const Kind<T, D, V>& kind, auto filter) {
        if (kind.form == Form::arbitrary) return;
        const std::vector<T> taps = randomTaps(kind, manyStages);
        // Channels may have equal taps, but each needs a state of its own for its delay values.
        StateOf a(kind, taps, manyStages), b(kind, taps, manyStages);
        IIRState* states[] = {a, b};
        D x[16] = {}, y[16] = {}, *vectors[] = {x, y};
        const int factors[] = {0, 0};
        // The same array is source and destination, so the pair is filtered in place. Taps and
        // states were made on the ordinary stack, and only this call runs on the small one.
        runWithLittleStack([&] { EXPECT_EQ(filter(vectors, vectors, 16, 2, states, factors), ZEQ_OK) << kind.name; });
    });
}

// Arguments that concern all channels are checked first, each channel when its turn comes.
TEST(IIRChannels, AreCheckedInTurn) {
    eachChannelled([]<class T, class D, class V>(const Kind<T, D, V>& kind, auto filter) {
        SCOPED_TRACE(kind.name);
        constexpr bool floats = std::is_same_v<T, D>;
        const std::vector<T> taps = randomTaps(kind, 1);
        StateOf a(kind, taps, 1), b(kind, taps, 1), c(kind, taps, 1), d(kind, taps, 1);
        // The number of channels already filtered when channel 1 is refused: channel 0 in
        // arbitrary form, but none in the other forms, where 0 and 1 are checked together.
        const int alone = kind.form == Form::arbitrary;  // others are checked in pairs
        std::vector<D> x(20, 100), y[4];
        const D* src[4];
        D* dst[4];
        IIRState* states[4];
        const int factors[4] = {};
        auto reset = [&] {
            // The 7s mark an output as untouched. States keep their delay values from call to
            // call, which does no harm, as only a change of the output is looked for.
            for (int i = 0; i < 4; i++) y[i].assign(20, 7), src[i] = x.data(), dst[i] = y[i].data();
            states[0] = a, states[1] = b, states[2] = c, states[3] = d;
        };
        // `filtered` counts the leading channels whose output must have changed; those after them
        // must still hold 7s. The reset at the end lets each line below set up only its own fault.
        auto expect = [&](ZeqStatus status, int filtered, int count = 4, int len = 20) {
            EXPECT_EQ(filter(src, dst, len, count, states, factors), status);
            for (int i = 0; i < 4; i++) EXPECT_EQ(y[i] != std::vector<D>(20, 7), i < filtered) << i;
            reset();
        };
        reset();
        expect(ZEQ_OK, 4);
        expect(ZEQ_OK, 3, 3);
        // A count of 0 is a fault too, so the length is checked before it.
        expect(ZEQ_ERR_LENGTH, 0, 0, 0);
        expect(ZEQ_ERR_LENGTH, 0, 4, INT32_MAX);
        // Float and integer functions report the same fault with different codes.
        expect(floats ? ZEQ_ERR_CHANNEL_COUNT : ZEQ_ERR_CHANNELS, 0, 0);
        states[0] = nullptr, expect(ZEQ_ERR_NULL, 0);
        src[0] = nullptr, expect(ZEQ_ERR_NULL, 0);
        states[1] = nullptr, expect(ZEQ_ERR_NULL, alone);
        src[1] = nullptr, expect(ZEQ_ERR_NULL, alone);
        // Channel 3 takes its partner 2 down with it, which leaves 2 filtered. In arbitrary form
        // channel 2 is done by then, which makes 3.
        dst[3] = nullptr, expect(ZEQ_ERR_NULL, 2 + alone);
        // The third of three channels has no partner, so the count is 2 for every form.
        dst[2] = nullptr, expect(ZEQ_ERR_NULL, 2, 3);

        // States of another form for the same types.
        eachChannelled([&]<class T2, class D2, class V2>(const Kind<T2, D2, V2>& other, auto) {
            if (!std::is_same_v<D, D2> || other.form == kind.form) return;
            StateOf foreign(other, randomTaps(other, 1), 1);
            states[1] = foreign, expect(ZEQ_ERR_SPEC, alone);
            states[2] = foreign, expect(ZEQ_ERR_SPEC, 2, 3);
            // Of float channels, both have their pointers checked first.
            states[2] = foreign, src[3] = nullptr, expect(floats ? ZEQ_ERR_NULL : ZEQ_ERR_SPEC, 2);
        });
    });
    IIRState* states[1];
    Zeq32s x[1], *vectors[] = {x};
    const int factors[1] = {};
    // Length and count are 0 as well, so null arrays are found before either.
    EXPECT_EQ(zeqsIIR64f_32s_IPSfs(nullptr, 0, 0, states, factors), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsIIR64f_32s_IPSfs(vectors, 0, 0, nullptr, factors), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsIIR64f_32s_IPSfs(vectors, 0, 0, states, nullptr), ZEQ_ERR_NULL);
}

// Where the last stage has no tap for an output, a pair leaves 0 for it.
TEST(IIRChannels, ForgetOutputsWithoutTap) {
    // a1 weighs the last output and a2 the one before. With a2 at 0 the older one is left as 0,
    // and with both at 0 so is the last.
    for (auto [a1, a2, last, secondLast] : {std::tuple{0.5, 0.25, 4, 4}, {0.5, 0.0, 4, 0}, {0.0, 0.0, 0, 0}}) {
        const Zeq64f taps[] = {1, 0, 0, 1, a1, a2};
        Zeq8u blocks[2][20000];
        IIRState* states[2];
        for (int c : {0, 1}) zeqsIIRInit64f_BiQuad_DF1_32s(&states[c], taps, 1, nullptr, blocks[c]);
        Zeq32s x[2][50], *vectors[] = {x[0], x[1]}, delay[4];
        // A steady input of 7, 6 or 4 brings the output to 4, since 4 = x - a1 * 4 - a2 * 4. Fifty
        // samples are ample for it to settle.
        for (auto& channel : x) std::fill(channel, channel + 50, int(4 * (1 + a1 + a2)));
        const int factors[2] = {};
        EXPECT_EQ(zeqsIIR64f_32s_IPSfs(vectors, 50, 2, states, factors), ZEQ_OK);
        EXPECT_EQ(zeqsIIRGetDlyLine64f_DF1_32s(states[1], delay), ZEQ_OK);
        // delay[2] holds the older of the two outputs and delay[3] the last one.
        EXPECT_EQ(delay[2], secondLast) << a1 << " " << a2;
        EXPECT_EQ(delay[3], last) << a1 << " " << a2;
    }
}
