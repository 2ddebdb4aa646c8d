// Convolution and correlation, by both ways.
#include <algorithm>
#include <cmath>
#include <complex>

#include "numbers.h"
#include "support.h"

namespace {

// Checks convolution, cross-correlation and auto-correlation of real and complex elements against
// plain double loops summed in long double. The two templates, convolves and correlates, take the
// library functions as arguments, run them over many lengths, lags, norms and algorithms with a
// work buffer of the size the library reports, and pass the results to expectNear. The error
// allowed there depends on the way taken, since direct sums and FFTs round differently. The later
// tests cover what such a sweep cannot show: infinities, very long or very large sums, exact
// division, reported sizes and the order of the argument checks.
template <class T> using Exact = std::conditional_t<isComplex<T>, std::complex<long double>, long double>;
template <class T> Exact<T> exact(T x) {
    if constexpr (isComplex<T>) return {x.re, x.im};
    else return x;
}
// A real element takes its own branch because std::conj of a real number returns a complex one,
// which would not fit the real sums.
template <class T> auto conjugate(T x) {
    if constexpr (isComplex<T>) return std::conj(exact(x));
    else return exact(x);
}
// Sixteen bytes means a complex of doubles. A double and a complex of singles both take eight, so
// the size cannot tell them apart and Zeq64f is named.
template <class T> constexpr double epsilon = sizeof(T) == 16 || std::is_same_v<T, Zeq64f> ? 2.2e-16 : 1.2e-7;

// Results against the sum of f(k) over all k for which a[k] and b[at(k)] exist.
template <class T> void expectNear(const std::vector<Exact<T>>& expected, Guarded<T>& dst, double bound) {
    // A fatal failure leaves only this function, so callers go on to their next case.
    ASSERT_TRUE(dst.intact());
    for (size_t i = 0; i < expected.size(); i++)
        ASSERT_LE(std::abs(exact(dst[i]) - expected[i]), bound * epsilon<T>) << i << " of " << expected.size();
}

// The check lambda returns nothing because the ASSERT macros need a void function around them.
template <class T> void convolves(auto convolve, ZeqDataType type) {
    auto check = [=](int len1, int len2, ZeqAlgType way) {
        SCOPED_TRACE(testing::Message() << len1 << " by " << len2 << ", way " << way);
        std::vector<T> a = noise<T>(len1, 1), b = noise<T>(len2, 2);
        // The full convolution has len1 + len2 - 1 elements: 4 by 3 gives 6, and a[3] * b[2] lands
        // in the last one, 5.
        std::vector<Exact<T>> expected(len1 + len2 - 1);
        for (int i = 0; i < len1; i++)
            for (int j = 0; j < len2; j++) expected[i + j] += exact(a[i]) * exact(b[j]);
        int size;
        ASSERT_EQ(zeqsConvolveGetBufferSize(len1, len2, type, way, &size), ZEQ_OK);
        Guarded<Zeq8u> buffer(size, 1);
        Guarded<T> dst(len1 + len2 - 1, 3);
        ASSERT_EQ(convolve(a.data(), len1, b.data(), len2, dst, way, buffer), ZEQ_OK);
        ASSERT_TRUE(buffer.intact());
        // A direct result adds at most min(len1, len2) products, so its bound grows with that: 64
        // by 64 allows 128 epsilons. The FFT's grows with the root of the total length, here 10 *
        // sqrt(128), about 113. AUTO may take either way and gets the FFT's bound.
        expectNear(expected, dst, way == ZEQ_ALG_DIRECT ? 2 * std::min(len1, len2) : 10 * std::sqrt(len1 + len2));
    };
    for (int len1 = 1; len1 <= 12; len1++)
        for (int len2 = 1; len2 <= 12; len2++)
            for (ZeqAlgType way : {ZEQ_ALG_AUTO, ZEQ_ALG_DIRECT, ZEQ_ALG_FFT}) check(len1, len2, way);
    // 448 by 65 gives 512 results, one more than the 511 that SizesAndChecks shows going the
    // direct way under AUTO.
    for (auto [len1, len2] : {std::pair{100, 30}, {29, 101}, {64, 64}, {448, 65}, {65, 3000}, {700, 300}, {25, 24}})
        for (ZeqAlgType way : {ZEQ_ALG_AUTO, ZEQ_ALG_DIRECT, ZEQ_ALG_FFT}) check(len1, len2, way);
}

template <class T> void correlates(auto own, auto other, ZeqDataType type) {
    // The low byte of way is the algorithm and the next one the norm, so the mask keeps a norm
    // from hiding ZEQ_ALG_DIRECT.
    auto bound = [](int products, int lens, ZeqAlgType way) {
        return (way & 0xFF) == ZEQ_ALG_DIRECT ? 3.0 * products : 25 * std::sqrt(lens);
    };
    // Result i belongs to lag lowLag + i and pairs a[k] with b[k + lag], with a conjugated.
    auto checkOther = [=](int len1, int len2, int lowLag, int dstLen, ZeqAlgType way) {
        SCOPED_TRACE(testing::Message() << len1 << " by " << len2 << " from " << lowLag << ", " << dstLen
                                        << " lags, way " << way);
        std::vector<T> a = noise<T>(len1, 1), b = noise<T>(len2, 2);
        std::vector<Exact<T>> expected(dstLen);
        const int norm = way & 0xFF00;
        for (int i = 0; i < dstLen; i++) {
            int products = 0;
            for (int k = 0; k < len1; k++)
                if (int at = k + lowLag + i; at >= 0 && at < len2)
                    expected[i] += conjugate(a[k]) * exact(b[at]), products++;
            // The biased norm divides by the shorter length, the unbiased one by the products at
            // this lag. For 3 by 9 at lag 8 only a[0] * b[8] exists, so they divide by 3 and by 1.
            // A lag without products stays 0 and must not be divided by its count.
            if (norm && products)
                expected[i] /= (long double)(norm == ZEQ_NORM_BIASED ? std::min(len1, len2) : products);
        }
        int size;
        ASSERT_EQ(zeqsCrossCorrNormGetBufferSize(len1, len2, dstLen, lowLag, type, way, &size), ZEQ_OK);
        Guarded<Zeq8u> buffer(size, 1);
        Guarded<T> dst(dstLen, 3);
        // Where the reported size is 0 the function has to work without a buffer, so it is given
        // null.
        Zeq8u* work = size ? buffer.data() : nullptr;
        ASSERT_EQ(other(a.data(), len1, b.data(), len2, dst, dstLen, lowLag, way, work), ZEQ_OK);
        ASSERT_TRUE(buffer.intact());
        expectNear(expected, dst, bound(std::min(len1, len2), len1 + len2, way));
    };
    // The unary plus makes each constant an int like the sum beside it, since a braced list in a
    // for loop needs one type.
    for (ZeqAlgType way : {+ZEQ_ALG_DIRECT, +ZEQ_ALG_FFT, ZEQ_ALG_DIRECT + ZEQ_NORM_UNBIASED}) {
        for (int len1 = 1; len1 <= 9; len1 += 2)
            for (int len2 = 1; len2 <= 9; len2++)
                for (int lowLag = -len1 - 1; lowLag <= len2; lowLag++)
                    for (int dstLen : {1, 7, 20}) checkOther(len1, len2, lowLag, dstLen, way);
    }
    checkOther(4100, 8200, -2, 260, ZEQ_ALG_DIRECT);        // long vectors go in parts
    for (ZeqAlgType norm : {ZEQ_NORM_NONE, ZEQ_NORM_BIASED, ZEQ_NORM_UNBIASED})
        for (ZeqAlgType way : {ZEQ_ALG_AUTO, ZEQ_ALG_DIRECT, ZEQ_ALG_FFT}) {
            // Lags -120 to 379 and -320 to 179 pass both ends of the overlap, while -50 to -11 on
            // the next line lie wholly inside it.
            checkOther(100, 300, -120, 500, way + norm), checkOther(300, 100, -320, 500, way + norm);
            checkOther(300, 100, -50, 40, way + norm), checkOther(500, 600, -50, 700, way + norm);
            checkOther(30, 30, -10, 31, way + norm);
            for (auto [srcLen, dstLen] :
                 {std::pair{1, 3}, {5, 5}, {7, 6}, {40, 30}, {200, 210}, {900, 900}, {500, 20}}) {
                SCOPED_TRACE(testing::Message() << srcLen << " with itself, " << dstLen << " lags, way " << way + norm);
                std::vector<T> x = noise<T>(srcLen, 1);
                std::vector<Exact<T>> expected(dstLen);
                // Lags from srcLen on have no products and must come out as 0, as the last two do
                // for one element and three lags. The limit also keeps srcLen - k above 0 in the
                // division.
                for (int k = 0; k < std::min(srcLen, dstLen); k++) {
                    for (int n = 0; n + k < srcLen; n++) expected[k] += exact(x[n + k]) * conjugate(x[n]);
                    if (norm) expected[k] /= (long double)(norm == ZEQ_NORM_BIASED ? srcLen : srcLen - k);
                }
                int size;
                ASSERT_EQ(zeqsAutoCorrNormGetBufferSize(srcLen, dstLen, type, way + norm, &size), ZEQ_OK);
                Guarded<Zeq8u> buffer(size, 1);
                Guarded<T> dst(dstLen, 3);
                // The buffer is passed for the direct way too: unlike cross-correlation,
                // auto-correlation refuses null there, see SizesAndChecks.
                ASSERT_EQ(own(x.data(), srcLen, dst, dstLen, way + norm, buffer), ZEQ_OK);
                ASSERT_TRUE(buffer.intact());
                expectNear(expected, dst, bound(srcLen, srcLen, way) + 4);
            }
        }
}

}  // namespace

TEST(Convolve, GivesTheSum) {
    convolves<Zeq32f>(zeqsConvolve_32f, ZEQ_TYPE_32F);
    convolves<Zeq64f>(zeqsConvolve_64f, ZEQ_TYPE_64F);
}

TEST(Convolve, FromAnyElementOn) {
    for (auto [len1, len2] : {std::pair{4, 45}, {45, 4}, {7, 7}, {31, 70}, {3, 100}})
        for (int bias : {-60, -1, 0, 1, 4, 30, 44, 200})
            for (int dstLen : {1, 5, 41}) {
                std::vector<Zeq32f> a = noise<Zeq32f>(len1, 1), b = noise<Zeq32f>(len2, 2);
                std::vector<long double> expected(dstLen);
                for (int n = 0; n < dstLen; n++)
                    for (int k = 0; k < len1; k++)
                        if (int at = n + bias - k; at >= 0 && at < len2) expected[n] += (long double)a[k] * b[at];
                Guarded<Zeq32f> dst(dstLen, 3);
                // The second source is given by its element number bias, so its first element is
                // bias places before the pointer.
                ASSERT_EQ(zeqsConvBiased_32f(a.data(), len1, b.data() + bias, len2, dst, dstLen, bias), ZEQ_OK);
                expectNear(expected, dst, 2 * std::min(len1, len2));
            }
    Zeq32f x[4] = {1, 1, 1, 1}, y[3];
    // This bias plus any index above 0 overflows an int, yet the result has to be 0.
    EXPECT_EQ(zeqsConvBiased_32f(x, 4, x, 4, y, 3, INT32_MAX), ZEQ_OK);
    EXPECT_EQ(y[2], 0);
    EXPECT_EQ(zeqsConvBiased_32f(x, 0, x, 4, y, 3, 0), ZEQ_ERR_LENGTH);
}

// Nothing that lies outside a window reaches its result.
TEST(Convolve, InfinitiesStayWithinTheirWindows) {
    for (int at = 0; at < 100; at += 3) {
        std::vector<Zeq32f> x(100, 1), taps(20, 1);
        Zeq32f y[119];
        Zeq8u buffer[64];
        x[at] = INFINITY;
        ASSERT_EQ(zeqsConvolve_32f(x.data(), 100, taps.data(), 20, y, ZEQ_ALG_DIRECT, buffer), ZEQ_OK);
        // x[at] takes part in y[at] to y[at + 19] and in no other. A NaN inside that range fails
        // too, as it does not equal infinity.
        for (int i = 0; i < 119; i++)
            ASSERT_EQ(y[i] == INFINITY, i >= at && i < at + 20) << at << ", " << i << ": " << y[i];
    }
}

TEST(Correlate, GivesTheSum) {
    correlates<Zeq32f>(zeqsAutoCorrNorm_32f, zeqsCrossCorrNorm_32f, ZEQ_TYPE_32F);
    correlates<Zeq32fc>(zeqsAutoCorrNorm_32fc, zeqsCrossCorrNorm_32fc, ZEQ_TYPE_32FC);
    correlates<Zeq64f>(zeqsAutoCorrNorm_64f, zeqsCrossCorrNorm_64f, ZEQ_TYPE_64F);
    correlates<Zeq64fc>(zeqsAutoCorrNorm_64fc, zeqsCrossCorrNorm_64fc, ZEQ_TYPE_64FC);
}

// A sum of singles that has grown over a long vector would lose much of what comes. At the ends, few lags are exact.
TEST(Correlate, KeepsTheSumsOfLongVectors) {
    const int len = 100003, count = 20, before = 3;
    std::vector<Zeq32f> x(len);
    // The products are about 0.09 and their sum comes to about 9180, where floats lie 0.001 apart.
    // Each addition to a single running float could thus be off by half a percent of the product.
    for (int i = 0; i < len; i++) x[i] = 0.3f + 0.001f * (i % 7);
    Zeq32f y[count];
    auto expectSum = [&](int i, auto product, double bound) {
        double sum = 0;
        for (int k = 0; k < len; k++) sum += product(k);
        ASSERT_NEAR(y[i] / sum, 1, bound * epsilon<Zeq32f>) << i;
    };
    auto at = [&](int i) { return i >= 0 && i < len ? (double)x[i] : 0; };
    ASSERT_EQ(zeqsCrossCorrNorm_32f(x.data(), len, x.data(), len, y, count, -before, ZEQ_ALG_DIRECT, nullptr), ZEQ_OK);
    // Lags -3 to -1 must be the float nearest to the sum: that is off by at most half an epsilon,
    // and the other 0.01 is slack.
    for (int i = 0; i < count; i++)
        expectSum(i, [&](int k) { return at(k) * at(k + i - before); }, i < before ? 0.51 : 10);
    ASSERT_EQ(zeqsConvBiased_32f(x.data(), len, x.data() + len, len, y, count, len), ZEQ_OK);
    for (int i = 0; i < count; i++) expectSum(i, [&](int k) { return at(k) * at(len + i - k); }, 10);
}

// So would sums of doubles, were they to grow in a few registers. Equal elements are rounded the same way each time.
TEST(Correlate, KeepsTheSumsOfLongVectorsOfDoubles) {
    auto check = [](auto own, auto other, auto element, long double square) {
        const int len = 300003;
        const std::vector x(len, element);
        for (int lags : {1, 4, 20}) {           // few lags are summed one by one
            std::vector y(lags, element);
            Zeq8u buffer[64];
            ASSERT_EQ(own(x.data(), len, y.data(), lags, ZEQ_ALG_DIRECT, buffer), ZEQ_OK);
            // With 300003 additions, errors that all go one way would soon pass 200 epsilons.
            EXPECT_LT(std::abs(exact(y[0]) / (len * square) - 1.0L), 200 * epsilon<Zeq64f>) << lags;
            ASSERT_EQ(other(x.data(), len, x.data(), len, y.data(), lags, 0, ZEQ_ALG_DIRECT, nullptr), ZEQ_OK);
            EXPECT_LT(std::abs(exact(y[0]) / (len * square) - 1.0L), 200 * epsilon<Zeq64f>) << lags;
        }
    };
    const long double square = 0.3L * 0.3L;
    check(zeqsAutoCorrNorm_64f, zeqsCrossCorrNorm_64f, Zeq64f(0.3), square);
    // An element times its conjugate is 0.09 + 0.09, hence twice the square.
    check(zeqsAutoCorrNorm_64fc, zeqsCrossCorrNorm_64fc, Zeq64fc{0.3, 0.3}, 2 * square);
}

TEST(Correlate, LargeElementsHaveSumsAsLongAsThereIsRoom) {
    const int len = 1000;
    // Each full sum is 1000 * 1e34 = 1e37, which a float holds. An unscaled spectrum would not do:
    // at frequency 0 it is 1e20, and its square of 1e40 is beyond a float.
    const std::vector<Zeq32f> x(len, 1e17f);
    Zeq32f y[2 * len];
    int size;
    ASSERT_EQ(zeqsAutoCorrNormGetBufferSize(len, len, ZEQ_TYPE_32F, ZEQ_ALG_FFT, &size), ZEQ_OK);
    ASSERT_EQ(zeqsAutoCorrNorm_32f(x.data(), len, y, len, ZEQ_ALG_FFT, std::vector<Zeq8u>(size).data()), ZEQ_OK);
    EXPECT_NEAR(y[0] / 1e37, 1, 1e-5);
    ASSERT_EQ(zeqsConvolveGetBufferSize(len, len, ZEQ_TYPE_32F, ZEQ_ALG_FFT, &size), ZEQ_OK);
    ASSERT_EQ(zeqsConvolve_32f(x.data(), len, x.data(), len, y, ZEQ_ALG_FFT, std::vector<Zeq8u>(size).data()), ZEQ_OK);
    // All 1000 products meet only in the middle element, len - 1.
    EXPECT_NEAR(y[len - 1] / 1e37, 1, 1e-5);
}

TEST(Correlate, DividesExactly) {
    const std::vector<Zeq64f> x(49, 1);         // 49 * (1 / 49) is less than 1
    Zeq64f y[49];
    Zeq8u buffer[64];
    ASSERT_EQ(zeqsAutoCorrNorm_64f(x.data(), 49, y, 49, ZEQ_ALG_DIRECT + ZEQ_NORM_UNBIASED, buffer), ZEQ_OK);
    // Lag k sums 49 - k ones without rounding, so dividing by that count gives exactly 1.
    for (Zeq64f lag : y) EXPECT_EQ(lag, 1);
}

TEST(Correlate, SizesAndChecks) {
    // Starts at a value other than 0 so that the failing call is seen to clear it.
    int size = 5;
    // More than an int can tell is refused, where the FFT is needed.
    EXPECT_EQ(zeqsAutoCorrNormGetBufferSize((1 << 26) + 1, 1, ZEQ_TYPE_32FC, ZEQ_ALG_FFT, &size), ZEQ_ERR_FFT_ORDER);
    EXPECT_EQ(size, 0);
    EXPECT_EQ(zeqsConvolveGetBufferSize(INT32_MAX, INT32_MAX, ZEQ_TYPE_32F, ZEQ_ALG_AUTO, &size), ZEQ_ERR_FFT_ORDER);
    EXPECT_EQ(zeqsConvolveGetBufferSize(INT32_MAX, INT32_MAX, ZEQ_TYPE_32F, ZEQ_ALG_DIRECT, &size), ZEQ_OK);
    EXPECT_EQ(size, 64);
    EXPECT_EQ(zeqsConvolveGetBufferSize(448, 64, ZEQ_TYPE_32F, ZEQ_ALG_AUTO, &size), ZEQ_OK);
    EXPECT_EQ(size, 64);                // 511 results go the direct way
    EXPECT_EQ(zeqsConvolveGetBufferSize(449, 64, ZEQ_TYPE_32F, ZEQ_ALG_AUTO, &size), ZEQ_OK);
    EXPECT_GT(size, 64);
    EXPECT_EQ(zeqsConvolveGetBufferSize(9, 9, ZEQ_TYPE_32FC, ZEQ_ALG_DIRECT, &size), ZEQ_ERR_DATA_TYPE);
    // Both type and algorithm are unknown here, and the algorithm is reported. The
    // cross-correlation size below keeps the same order.
    EXPECT_EQ(zeqsConvolveGetBufferSize(9, 9, 99, 3, &size), ZEQ_ERR_ALGORITHM);
    // Just too few lags for the FFT: in every rounding mode, since the call may come in another one.
    forEveryControlWord([&] {
        EXPECT_EQ(zeqsCrossCorrNormGetBufferSize(5719, 32780, 2201, 0, ZEQ_TYPE_32F, ZEQ_ALG_AUTO, &size), ZEQ_OK);
        EXPECT_EQ(size, 0);
    });
    EXPECT_EQ(zeqsCrossCorrNormGetBufferSize(9, 9, 9, INT32_MIN, ZEQ_TYPE_16S, 0, &size), ZEQ_ERR_DATA_TYPE);
    EXPECT_EQ(zeqsCrossCorrNormGetBufferSize(9, 9, 9, 0, ZEQ_TYPE_16S, 0x300, &size), ZEQ_ERR_ALGORITHM);

    // An unknown norm shows when the result stands.
    Zeq32f x[2] = {2, 3}, y[3] = {9, 9, 9};
    Zeq8u buffer[64];
    // The sums are there without a norm: 3 * 2 = 6 at lag -1 and 4 + 9 = 13 at lag 0.
    EXPECT_EQ(zeqsCrossCorrNorm_32f(x, 2, x, 2, y, 3, -1, ZEQ_ALG_DIRECT + 0x300, nullptr), ZEQ_ERR_ALGORITHM);
    EXPECT_TRUE(y[0] == 6 && y[1] == 13 && y[2] == 6);
    // No lag here has a product, so the unknown norm goes unreported and the results are zeros.
    EXPECT_EQ(zeqsCrossCorrNorm_32f(x, 2, x, 2, y, 3, INT32_MIN, 0x300, nullptr), ZEQ_OK);
    EXPECT_TRUE(y[0] == 0 && y[1] == 0 && y[2] == 0);
    EXPECT_EQ(zeqsCrossCorrNorm_32f(x, 2, x, 2, y, 3, -1, ZEQ_ALG_FFT, nullptr), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsAutoCorrNorm_32f(x, 2, y, 3, ZEQ_ALG_DIRECT, nullptr), ZEQ_ERR_NULL);
    // The 3 stands in the algorithm's place and is unknown as well, so the length is checked
    // first.
    EXPECT_EQ(zeqsConvolve_32f(x, 0, x, 2, y, 3, buffer), ZEQ_ERR_LENGTH);
}
