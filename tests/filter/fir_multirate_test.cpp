// Multi-rate filters.
#include "fir_support.h"

namespace {

template <class Kind, class Init>
FIRStream<Kind> make(Kind kind, Init init, const std::vector<typename Kind::T>& taps, Rates r) {
    FIRStream<Kind> stream{kind, r};
    int specSize, bufSize;
    EXPECT_EQ(zeqsFIRMRGetSize(taps.size(), r.up, r.down, kind.type, &specSize, &bufSize), ZEQ_OK);
    stream.spec = Guarded<Zeq8u>(specSize, 3), stream.buffer = Guarded<Zeq8u>(bufSize, 1);
    auto spec = (FIRMRSpec*)stream.spec.data();
    EXPECT_EQ(init(taps.data(), taps.size(), r.up, r.upPhase, r.down, r.downPhase, spec), ZEQ_OK);
    EXPECT_TRUE(stream.spec.intact());
    return stream;
}

}  // namespace

// All ratios to 7, with taps that leave nothing to round, see FIRSR.
TEST(FIRMR, IsTheSumOfProducts) {
    FOR_EVERY_FILTER(FIRMR, ([]<class Kind>(Kind kind, auto init) {
        using S = typename Kind::S;
        std::mt19937 random(7);
        for (int up = 1; up <= 7; up++)
            for (int down = 1; down <= 7; down++)
                for (int perResult : {1, 3, 4, 5, 9, 16}) {
                    if (up == 1 && down == 1) continue;
                    Rates rates = {up, int(random() % up), down, int(random() % down)};
                    const int n = std::max<int>(1, perResult * up - random() % up), before = (n + up - 1) / up;
                    SCOPED_TRACE(testing::Message() << n << " taps, " << up << "/" << down << ", phases "
                                                    << rates.upPhase << ", " << rates.downPhase);
                    auto taps = multiples<typename Kind::T>(n, 60, 0.25, n);
                    auto signal = multiples<S>(before + 50 * down, 1000, 1, n);
                    std::vector<S> expected;
                    for (Exact y : filtered(signal, before, taps, rates)) expected.push_back(stored<S>(y));
                    ASSERT_TRUE(sameValues(expected, make(kind, init, taps, rates).run(signal, before, 1 + random() % 30)));
                }
    }));
}
