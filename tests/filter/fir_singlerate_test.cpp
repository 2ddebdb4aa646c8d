// Single-rate filters.
#include "fir_support.h"

namespace {

template <class Kind, class Init>
FIRStream<Kind> make(Kind kind, Init init, const std::vector<typename Kind::T>& taps, ZeqAlgType algType) {
    FIRStream<Kind> stream{kind, {}};
    int specSize, bufSize;
    EXPECT_EQ(zeqsFIRSRGetSize(taps.size(), kind.type, &specSize, &bufSize), ZEQ_OK);
    stream.spec = Guarded<Zeq8u>(specSize, 3), stream.buffer = Guarded<Zeq8u>(bufSize, 1);
    EXPECT_EQ(init(taps.data(), taps.size(), algType, (FIRSRSpec*)stream.spec.data()), ZEQ_OK);
    EXPECT_TRUE(stream.spec.intact());
    return stream;
}

}  // namespace

// Small integers and multiples of 1/4 leave nothing to round on the direct way; 16-bit results pass their range,
// and many are halves.
TEST(FIRSR, IsTheSumOfProducts) {
    FOR_EVERY_FILTER(FIRSR, ([]<class Kind>(Kind kind, auto init) {
        using S = typename Kind::S;
        for (int n : {1, 2, 3, 4, 5, 8, 15, 16, 17, 31, 32, 33, 64, 100})
            for (int most : {1, 7, 40, 1000}) {
                SCOPED_TRACE(testing::Message() << n << " taps, pieces to " << most);
                auto taps = multiples<typename Kind::T>(n, 60, 0.25, n);
                auto signal = multiples<S>(n - 1 + 300, 1000, 1, most);
                std::vector<S> expected;
                for (Exact y : filtered(signal, n - 1, taps)) expected.push_back(stored<S>(y));
                auto stream = make(kind, init, taps, ZEQ_ALG_DIRECT);
                ASSERT_TRUE(sameValues(expected, stream.run(signal, n - 1, most)));
            }
    }));
}
