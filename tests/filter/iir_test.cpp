// Recursive filters.
#include "filter/iir.h"

// A few whole numbers around 0.
template <class D> std::vector<D> signalOf(int len, int most = 1000) {
    std::mt19937 random(7);
    std::vector<D> x(len);
    for (D& v : x) v = number<D>((int)(random() % (2 * most)) - most, (int)(random() % (2 * most)) - most);
    return x;
}
template <class D> std::vector<Exact> exactly(const std::vector<D>& x) {
    std::vector<Exact> y;
    for (D v : x) y.push_back(exact(v));
    return y;
}

// How far results may be from the exact ones, which lie around 1000.
template <class T, class D> constexpr double tolerance =
    (isInteger<D> ? 0.5 : 0) + (sizeof(Part<T>) == 4 ? 2e-3 : sizeof(Part<D>) == 4 ? 1e-4 : 1e-11);

template <class T, class D>
testing::AssertionResult near(const std::vector<Exact>& expected, const std::vector<D>& actual) {
    for (size_t i = 0; i < actual.size(); i++) {
        Exact error = expected[i] - exact(actual[i]);
        if (!(std::abs(error.real()) <= tolerance<T, D> && std::abs(error.imag()) <= tolerance<T, D>))
            return testing::AssertionFailure() << "sample " << i << " of " << actual.size() << " is "
                                               << exact(actual[i]) << ", not " << expected[i];
    }
    return testing::AssertionSuccess();
}

TEST(IIR, FollowsItsDefinition) {
    eachKind([]<class T, class D, class V>(const Kind<T, D, V>& kind) {
        for (int count : {1, 2, 3, 4, 5, 6, 7, 8, 9, 12, 17}) {
            SCOPED_TRACE(testing::Message() << kind.name << " " << count);
            std::vector<T> taps = randomTaps(kind, count);
            std::vector<D> x = signalOf<D>(1100);
            std::vector<Exact> y = filtered(kind, taps, count, exactly(x));
            for (int len : {1, 2, 3, 5, 8, 11, 16, 40, 1100}) {
                StateOf state(kind, taps, count, len % 32);
                Guarded<D> src({x.begin(), x.begin() + len}, len % 7), dst(len, len % 5);
                ASSERT_EQ(kind.filter(src, dst, len, state, 0), ZEQ_OK);
                ASSERT_TRUE((near<T>(y, dst.values())));
                ASSERT_TRUE(dst.intact());

                StateOf again(kind, taps, count);
                ASSERT_EQ(kind.filter(src, src, len, again, 0), ZEQ_OK);
                ASSERT_TRUE(sameBits(dst.values(), src.values())) << "in place";
            }
        }
    });
}
