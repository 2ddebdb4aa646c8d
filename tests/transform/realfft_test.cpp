// Transforms of real data: the three formats, there and back.
#include <math.h>

#include "numbers.h"
#include "transform/fft_support.h"

namespace {

// Checks the real transforms against spectra worked out separately in long double, for both
// floating-point types and for three layouts of the spectrum. A table of formats for each element
// type carries the functions under test, so the tests loop over it instead of naming the exports.
// The comparisons go through one helper, which transforms forward, compares with the reference
// bins, then hands the computed spectrum to the inverse and compares with the signal. The other
// tests look at memory accesses, the order of the argument checks, and bins near the bottom of the
// range.
template <class T> using Transform = ZeqStatus ZEQCALL(const T*, T*, const FFTSpec*, Zeq8u*);
template <class T> using InPlace = ZeqStatus ZEQCALL(T*, const FFTSpec*, Zeq8u*);

// A format: its exports, the length of a spectrum of n numbers, and where that keeps R(k) and I(k).
template <class T> struct Format {
    const char* name;
    Transform<T>*fwd, *inv;
    InPlace<T>*fwdInPlace, *invInPlace;
    // For n = 8 the lengths are 10, 8 and 8. CCS treats n = 1 apart because its single bin takes 2
    // numbers, where n + 2 would give 3.
    int (*length)(int n);
    // Gives the place of R(k); I(k), where there is one, follows at the next index. For n = 8,
    // R(1) is at 2, 1 and 2 in CCS, Pack and Perm, and R(4) at 8, 7 and 1.
    int (*index)(int k, int n);
};

// The two lambdas arrive together as the variable arguments and fill length and index, in that
// order.
#define FORMAT(format, code, ...)                                                                      \
    Format<Zeq##code>{#format, zeqsFFTFwd_RTo##format##_##code, zeqsFFTInv_##format##ToR_##code,       \
                      zeqsFFTFwd_RTo##format##_##code##_I, zeqsFFTInv_##format##ToR_##code##_I, __VA_ARGS__}
// KeepsItsPrecisionWhenLong picks from this list by position, so its order decides which lengths a
// format gets there.
#define FORMATS(code)                                                                                  \
    FORMAT(CCS, code, [](int n) { return n == 1 ? 2 : n + 2; }, [](int k, int) { return 2 * k; }),     \
    FORMAT(Pack, code, [](int n) { return n; }, [](int k, int) { return k ? 2 * k - 1 : 0; }),         \
    FORMAT(Perm, code, [](int n) { return n; }, [](int k, int n) { return 2 * k == n ? 1 : 2 * k; })

// What differs by type.
template <class T> struct Type;
// The nested Complex offers getSize and init under the same names as the struct around it, so
// either can be the argument of Spec.
#define TYPE(code)                                                                                     \
    template <> struct Type<Zeq##code> {                                                               \
        static constexpr auto getSize = zeqsFFTGetSize_R_##code;                                       \
        static constexpr auto init = zeqsFFTInit_R_##code;                                             \
        struct Complex {                                                                               \
            static constexpr auto getSize = zeqsFFTGetSize_C_##code##c;                                \
            static constexpr auto init = zeqsFFTInit_C_##code##c;                                      \
        };                                                                                             \
        static inline const std::vector<Format<Zeq##code>> formats = {FORMATS(code)};                  \
    };
TYPE(32f)
TYPE(64f)

Complex turn(long long k, int n) {
    // Whole turns are dropped before the multiplication, so a large k costs no precision: k = 11
    // and n = 8 give 3 / 8 of a turn.
    long double angle = 2 * M_PIl * (k % n) / n;
    return {cosl(angle), -sinl(angle)};
}

// What a direction multiplies its result by, given the flag that scales this one alone.
double scaleOf(int flag, int alone, int n) { return flag == alone ? 1.0 / n : flag == 4 ? 1 / sqrt(n) : 1; }

// The largest error that n numbers of this size may show: a rounding each level, and some more.
template <class T> double tolerance(int order, double size) {
    // The factors are half the gap between neighbouring numbers just above 1. Order 3 and size 1
    // allow 5 * 2^-24 for float, about 3e-7.
    return (order + 2) * size * (sizeof(T) == 4 ? 0x1p-24 : 0x1p-53);
}

// Compares as many elements as x has, so y must be at least as long. A NaN in y fails the
// comparison, which expectTransforms relies on.
template <class T>
void expectNear(const std::vector<T>& x, double gain, const std::vector<T>& y, double largest) {
    for (size_t i = 0; i < x.size(); i++) ASSERT_NEAR(x[i] * gain, y[i], largest) << "at " << i;
}

// The spectrum in this format, and 0 where it has room for an imaginary part that can't be anything else.
template <class T>
std::vector<T> formatted(const Format<T>& format, const std::vector<Complex>& bins, double scale) {
    // One bin means n = 1, for which the general formula would give 0.
    int n = bins.size() == 1 ? 1 : 2 * (bins.size() - 1);
    std::vector<T> spectrum(format.length(n));
    for (int k = 0; k <= n / 2; k++) {
        int i = format.index(k, n);
        spectrum[i] = bins[k].real() * scale;
        // The first and last bins must not write a second number: in Pack the next index is R(1)
        // after k = 0 and past the end after k = n / 2, and in Perm index 1 belongs to R(n / 2).
        if (k > 0 && 2 * k < n) spectrum[i + 1] = bins[k].imag() * scale;
    }
    return spectrum;
}

// One spec and one placement: there and back, in place and out of it.
template <class T>
void expectTransforms(const Format<T>& format, const std::vector<T>& x, const std::vector<Complex>& bins,
                      int order, int flag, Placement at) {
    SCOPED_TRACE(testing::Message() << format.name << ", order " << order << ", flag " << flag << ", offsets "
                                    << at.src << ", " << at.dst);
    int n = x.size(), length = format.length(n);
    Spec<Type<T>> spec(order, flag, at.src);
    // The unscaled round trip multiplies by n. Flags 1, 2 and 4 cancel that in one direction or
    // half in each, so gain is 1; flag 8 scales nothing, and n = 8 then comes back 8 times as
    // large.
    double scale = scaleOf(flag, 1, n), gain = scale * scaleOf(flag, 2, n) * n;

    std::vector<T> room = x;
    // In place, the buffer must hold the whole spectrum, which in CCS is longer than the signal.
    room.resize(length);
    Guarded<T> signal(x, at.src), spectrum(length, at.dst), inPlace(room, at.dst);
    ASSERT_EQ(format.fwd(signal, spectrum, spec.spec, spec.work()), ZEQ_OK);
    ASSERT_EQ(format.fwdInPlace(inPlace, spec.spec, spec.work()), ZEQ_OK);
    std::vector<T> result = spectrum.values();
    double size = 0;
    // This builds the root of the sum of squares, which by Parseval's theorem is also the root
    // mean square of the n unscaled bins.
    for (T v : x) size = hypot(size, v);
    expectNear(formatted(format, bins, scale), 1, result, tolerance<T>(order, size * scale));
    ASSERT_TRUE(sameBits(result, inPlace.values()));
    ASSERT_TRUE(sameBits(x, signal.values()));

    // CCS has two elements that nobody looks at, and in place two more than the signal, which stay.
    if (length > n) {
        ASSERT_EQ(result[1], 0);
        ASSERT_EQ(result[length - 1], 0);
        // If the inverse read one of these, the NaN would spread into its result and fail the
        // comparison below. For n = 1 both are the same element.
        result[1] = result[length - 1] = NAN;
    }
    Guarded<T> source(result, at.src), back(n, at.dst), backInPlace(result, at.dst);
    ASSERT_EQ(format.inv(source, back, spec.spec, spec.work()), ZEQ_OK);
    ASSERT_EQ(format.invInPlace(backInPlace, spec.spec, spec.work()), ZEQ_OK);
    // Twice the tolerance, as the errors of both directions add up.
    expectNear(x, gain, back.values(), 2 * tolerance<T>(order, gain));
    std::vector<T> expected = back.values();
    // Nothing is appended for Pack and Perm, whose length is n. For CCS the tail contains a NaN,
    // so the comparison has to be by bits.
    expected.insert(expected.end(), result.begin() + n, result.end());
    ASSERT_TRUE(sameBits(expected, backInPlace.values()));
    ASSERT_TRUE(sameBits(result, source.values()));

    ASSERT_TRUE(signal.intact() && spectrum.intact() && inPlace.intact() && spec.intact());
    ASSERT_TRUE(source.intact() && back.intact() && backInPlace.intact());
}

template <class T> class RealFFT : public testing::Test {};
using Types = testing::Types<Zeq32f, Zeq64f>;
TYPED_TEST_SUITE(RealFFT, Types);

TYPED_TEST(RealFFT, FollowsTheDefinition) {
    for (int order = 0; order <= 12; order++) {
        int n = 1 << order;
        std::vector<TypeParam> x = noise<TypeParam>(n, n, 0.5);
        // A table of roots keeps the quadratic sum affordable. It is enough because the factors
        // repeat after n: i = 3 and k = 4 at n = 8 use root 12 % 8 = 4, which is -1.
        std::vector<Complex> roots(n), bins(n / 2 + 1);
        for (int i = 0; i < n; i++) roots[i] = turn(i, n);
        for (int k = 0; k <= n / 2; k++)
            for (int i = 0; i < n; i++) bins[k] += (long double)x[i] * roots[(long long)i * k % n];

        for (const Format<TypeParam>& format : Type<TypeParam>::formats) {
            for (int flag : {1, 2, 4, 8}) expectTransforms(format, x, bins, order, flag, {0, 0});
            // Flag 4 makes both directions scale, so the placements are tried with scaling in
            // each.
            for (Placement at : tellingPlacements) expectTransforms(format, x, bins, order, 4, at);
        }
    }
}

// Two impulses have a spectrum that is known for any length.
TYPED_TEST(RealFFT, KeepsItsPrecisionWhenLong) {
    for (int order = 13; order <= 20; order++) {
        int n = 1 << order, early = 1, late = n / 3;
        std::vector<TypeParam> x(n);
        x[early] = 0.5, x[late] = 0.75;
        std::vector<Complex> bins(n / 2 + 1);
        // k must be long long, since k * late reaches about 1.8e11 at order 20.
        for (long long k = 0; k <= n / 2; k++)
            bins[k] = 0.5L * turn(k * early, n) + 0.75L * turn(k * late, n);
        // One format for each order saves time; orders 13 to 20 still bring each format round at
        // least twice.
        expectTransforms(Type<TypeParam>::formats[order % 3], x, bins, order, 2, {0, 0});
    }
}

TYPED_TEST(RealFFT, ReadsNothingAroundItsData) {
    using T = TypeParam;
    Fence signal, spectrum;
    for (int order = 0; order <= 10; order++) {
        Spec<Type<T>> spec(order, 4);
        for (const Format<T>& format : Type<T>::formats)
            for (bool atEnd : {false, true}) {
                // The data touch one end of the fenced room or the other, so a step too far is
                // caught on both sides.
                T* x = atEnd ? signal.atEnd<T>(1 << order) : signal.atStart<T>();
                T* bins = atEnd ? spectrum.atEnd<T>(format.length(1 << order)) : spectrum.atStart<T>();
                ASSERT_EQ(format.fwd(x, bins, spec.spec, spec.work()), ZEQ_OK);
                // The inverse writes back into x, and with flag 4 the round trip has gain 1, so
                // values do not grow as the buffers are reused.
                ASSERT_EQ(format.inv(bins, x, spec.spec, spec.work()), ZEQ_OK);
            }
    }
}

// The first thing that is wrong decides, and nothing is written.
TYPED_TEST(RealFFT, ChecksItsArguments) {
    using T = TypeParam;
    Spec<Type<T>> spec(7, 8);
    Spec<typename Type<T>::Complex> wrong(5, 8);
    // Order 7 means 128 numbers, and CCS needs 2 more.
    std::vector<T> x(130, 7);
    for (const Format<T>& format : Type<T>::formats) {
        for (Transform<T>* call : {format.fwd, format.inv}) {
            EXPECT_EQ(call(nullptr, nullptr, nullptr, nullptr), ZEQ_ERR_NULL);
            // A spec made for complex transforms is reported before the missing pointers, while a
            // null spec, as in the call above, counts as a null pointer.
            EXPECT_EQ(call(nullptr, nullptr, wrong.spec, nullptr), ZEQ_ERR_SPEC);
            EXPECT_EQ(call(nullptr, x.data(), spec.spec, spec.work()), ZEQ_ERR_NULL);
            EXPECT_EQ(call(x.data(), nullptr, spec.spec, spec.work()), ZEQ_ERR_NULL);
            EXPECT_EQ(call(x.data(), x.data(), spec.spec, nullptr), ZEQ_ERR_NULL);
        }
        for (InPlace<T>* call : {format.fwdInPlace, format.invInPlace}) {
            EXPECT_EQ(call(nullptr, nullptr, nullptr), ZEQ_ERR_NULL);
            EXPECT_EQ(call(nullptr, wrong.spec, nullptr), ZEQ_ERR_SPEC);
            EXPECT_EQ(call(nullptr, spec.spec, spec.work()), ZEQ_ERR_NULL);
            EXPECT_EQ(call(x.data(), spec.spec, nullptr), ZEQ_ERR_NULL);
        }
    }
    EXPECT_EQ(x, std::vector<T>(130, 7));
}

// The result is scaled, not the spectrum: its bins may be as small as numbers get.
TYPED_TEST(RealFFT, KeepsSmallBins) {
    using T = TypeParam;
    constexpr T least = std::numeric_limits<T>::min();
    for (int order : {6, 9, 13}) {       // below, scaled codelets do it in another way
        Spec<Type<T>> spec(order, 2);
        for (const Format<T>& format : Type<T>::formats) {
            int n = 1 << order;
            std::vector<T> spectrum(format.length(n)), x(n);
            // Equal real bins are the spectrum of one impulse: x[0] is their sum over n, so 2 *
            // least, and the rest is 0. Dividing the bins first would make them least / 32 at n =
            // 64, below the normal range.
            for (int k = 0; k <= n / 2; k++) spectrum[format.index(k, n)] = 2 * least;
            withControlWord(0x9FC0, [&] { return format.inv(spectrum.data(), x.data(), spec.spec, spec.work()); });
            EXPECT_EQ(x[0], 2 * least) << format.name << ", order " << order;
            x[0] = 0;
            EXPECT_EQ(x, std::vector<T>(n)) << format.name << ", order " << order;
        }
    }
}

}  // namespace
