// Transforms of real data: the three formats, there and back.
#include <math.h>

#include <complex>

#include "support.h"

namespace {

constexpr int everyFlag[] = {1, 2, 4, 8};

template <class T> using Transform = ZeqStatus ZEQCALL(const T*, T*, const FFTSpec*, Zeq8u*);
template <class T> using InPlace = ZeqStatus ZEQCALL(T*, const FFTSpec*, Zeq8u*);

// A format: its exports, the length of a spectrum of n numbers, and where that keeps R(k) and I(k).
template <class T> struct Format {
    const char* name;
    Transform<T>*fwd, *inv;
    InPlace<T>*fwdInPlace, *invInPlace;
    int (*length)(int n);
    int (*index)(int k, int n);
};

#define FORMAT(format, code, ...)                                                                      \
    Format<Zeq##code>{#format, zeqsFFTFwd_RTo##format##_##code, zeqsFFTInv_##format##ToR_##code,       \
                      zeqsFFTFwd_RTo##format##_##code##_I, zeqsFFTInv_##format##ToR_##code##_I, __VA_ARGS__}
#define FORMATS(code)                                                                                  \
    FORMAT(CCS, code, [](int n) { return n == 1 ? 2 : n + 2; }, [](int k, int) { return 2 * k; }),     \
    FORMAT(Pack, code, [](int n) { return n; }, [](int k, int) { return k ? 2 * k - 1 : 0; }),         \
    FORMAT(Perm, code, [](int n) { return n; }, [](int k, int n) { return 2 * k == n ? 1 : 2 * k; })

// What differs by type.
template <class T> struct Type;
#define TYPE(code, ...)                                                                                \
    template <> struct Type<Zeq##code> {                                                               \
        static constexpr auto getSize = zeqsFFTGetSize_R_##code;                                       \
        static constexpr auto init = zeqsFFTInit_R_##code;                                             \
        static constexpr auto initComplex = zeqsFFTInit_C_##code##c;                                   \
        static inline const std::vector<Format<Zeq##code>> formats = {FORMATS(code)};                  \
    };
TYPE(32f)
TYPE(64f)

// A spec and its work buffer, both between guard bytes and off every boundary.
template <class T> struct Spec {
    int specSize = 0, initSize = 0, workSize = 0;
    FFTSpec* spec = nullptr;
    std::vector<Guarded<Zeq8u>> blocks;

    Spec(int order, int flag, int offset = 0) {
        EXPECT_EQ(Type<T>::getSize(order, flag, 0, &specSize, &initSize, &workSize), ZEQ_OK);
        blocks = {Guarded<Zeq8u>(specSize, offset), Guarded<Zeq8u>(workSize, offset)};
        std::vector<Zeq8u> buffer(initSize);
        EXPECT_EQ(Type<T>::init(&spec, order, flag, 0, blocks[0], buffer.data()), ZEQ_OK);
    }
    Zeq8u* work() { return workSize ? blocks[1].data() : nullptr; }
    bool intact() { return blocks[0].intact() && blocks[1].intact(); }
};

using Complex = std::complex<long double>;
Complex turn(long long k, int n) {
    long double angle = 2 * M_PIl * (k % n) / n;
    return {cosl(angle), -sinl(angle)};
}

template <class T> std::vector<T> noise(int n) {
    std::mt19937 random(n);
    std::vector<T> x(n);
    for (T& v : x) v = random() / 4294967296.0 - 0.5;
    return x;
}

long double scaleOf(int flag, int unscaledFlag, int n) {
    return flag == 4 ? 1 / sqrtl(n) : flag == 8 || flag == unscaledFlag ? 1 : 1.0L / n;
}

// The largest error that n numbers of this size may show: a rounding each level, and some more.
template <class T> double tolerance(int order, double size) {
    return (order + 2) * size * (sizeof(T) == 4 ? 0x1p-24 : 0x1p-53);
}

template <class T> class RealFFT : public testing::Test {};
using Types = testing::Types<Zeq32f, Zeq64f>;
TYPED_TEST_SUITE(RealFFT, Types);

// Every format, normalisation, placement and in-place form against the definition.
TYPED_TEST(RealFFT, FollowsTheDefinition) {
    using T = TypeParam;
    for (int order = 0; order <= 12; order++) {
        int n = 1 << order;
        std::vector<T> x = noise<T>(n);
        std::vector<Complex> roots(n), bins(n / 2 + 1);
        for (int i = 0; i < n; i++) roots[i] = turn(i, n);
        for (int k = 0; k <= n / 2; k++)
            for (int i = 0; i < n; i++) bins[k] += (long double)x[i] * roots[(long long)i * k % n];

        for (int flag : everyFlag)
            for (const Format<T>& format : Type<T>::formats)
                for (Placement at : order < 8 || flag == 4 ? tellingPlacements : std::vector<Placement>{{0, 0}}) {
                    SCOPED_TRACE(testing::Message() << format.name << ", order " << order << ", flag " << flag
                                                    << ", offsets " << at.src << ", " << at.dst);
                    Spec<T> spec(order, flag, at.src);
                    double scale = scaleOf(flag, 2, n), largest = tolerance<T>(order, sqrt(n));

                    Guarded<T> signal(x, at.src), spectrum(format.length(n), at.dst);
                    ASSERT_EQ(format.fwd(signal, spectrum, spec.spec, spec.work()), ZEQ_OK);
                    std::vector<T> result = spectrum.values();
                    for (int k = 0; k <= n / 2; k++) {
                        int i = format.index(k, n);
                        bool isReal = k == 0 || 2 * k == n;
                        ASSERT_NEAR(result[i], bins[k].real() * scale, largest * scale) << "R" << k;
                        if (!isReal) { ASSERT_NEAR(result[i + 1], bins[k].imag() * scale, largest * scale) << "I" << k; }
                        else if (format.length(n) > n) { ASSERT_EQ(result[i + 1], 0) << "I" << k; }
                    }
                    ASSERT_TRUE(sameBits(x, signal.values()));

                    // CCS has more elements than the signal, and the inverse leaves those as they are. The
                    // imaginary parts that must be 0 are never looked at.
                    std::vector<T> room = x;
                    room.resize(result.size());
                    Guarded<T> inPlace(room, at.dst);
                    ASSERT_EQ(format.fwdInPlace(inPlace, spec.spec, spec.work()), ZEQ_OK);
                    ASSERT_TRUE(sameBits(result, inPlace.values()));
                    if (format.length(n) > n) result[1] = result.back() = NAN;

                    Guarded<T> source(result, at.src), back(n, at.dst), backInPlace(result, at.dst);
                    ASSERT_EQ(format.inv(source, back, spec.spec, spec.work()), ZEQ_OK);
                    ASSERT_EQ(format.invInPlace(backInPlace, spec.spec, spec.work()), ZEQ_OK);
                    double gain = flag == 8 ? n : 1;
                    for (int i = 0; i < n; i++)
                        ASSERT_NEAR(back.values()[i], x[i] * gain, 2 * tolerance<T>(order, gain)) << i;
                    std::vector<T> expected = back.values();
                    expected.insert(expected.end(), result.begin() + n, result.end());
                    ASSERT_TRUE(sameBits(expected, backInPlace.values()));
                    ASSERT_TRUE(sameBits(result, source.values()));
                    ASSERT_TRUE(signal.intact() && spectrum.intact() && inPlace.intact() && source.intact() &&
                                back.intact() && backInPlace.intact() && spec.intact());
                }
    }
}

// Long transforms: the spectrum of two impulses is known, and noise comes back.
TYPED_TEST(RealFFT, KeepsItsPrecisionWhenLong) {
    using T = TypeParam;
    for (int order = 13; order <= 21; order++) {
        SCOPED_TRACE(testing::Message() << "order " << order);
        int n = 1 << order, early = 1, late = n / 3;
        Spec<T> spec(order, 2);
        std::vector<T> x(n), result(n + 2);
        x[early] = 3, x[late] = 4;
        for (const Format<T>& format : Type<T>::formats) {
            ASSERT_EQ(format.fwd(x.data(), result.data(), spec.spec, spec.work()), ZEQ_OK);
            for (int k = 1; k < n / 2; k += 1 + k / 1000) {
                Complex expected = 3.0L * turn((long long)k * early, n) + 4.0L * turn((long long)k * late, n);
                int i = format.index(k, n);
                ASSERT_NEAR(result[i], expected.real(), tolerance<T>(order, 4)) << format.name << ", R" << k;
                ASSERT_NEAR(result[i + 1], expected.imag(), tolerance<T>(order, 4)) << format.name << ", I" << k;
            }
        }
        std::vector<T> signal = noise<T>(n);
        std::copy(signal.begin(), signal.end(), result.begin());
        const Format<T>& format = Type<T>::formats[order % 3];
        ASSERT_EQ(format.fwdInPlace(result.data(), spec.spec, spec.work()), ZEQ_OK);
        ASSERT_EQ(format.invInPlace(result.data(), spec.spec, spec.work()), ZEQ_OK);
        for (int i = 0; i < n; i++) ASSERT_NEAR(result[i], signal[i], 2 * tolerance<T>(order, 1)) << i;
        ASSERT_TRUE(spec.intact());
    }
}

// The first thing that is wrong decides, and nothing is written.
TYPED_TEST(RealFFT, ChecksItsArguments) {
    using T = TypeParam;
    Spec<T> small(sizeof(T) == 4 ? 6 : 6, 8), large(7, 8), complex(7, 8);
    EXPECT_EQ(small.workSize, 0);
    FFTSpec* wrong;
    ASSERT_EQ(Type<T>::initComplex(&wrong, 5, 8, 0, complex.blocks[0], nullptr), ZEQ_OK);
    std::vector<T> x(130, 7);
    for (const Format<T>& format : Type<T>::formats) {
        for (Transform<T>* call : {format.fwd, format.inv}) {
            EXPECT_EQ(call(nullptr, nullptr, nullptr, nullptr), ZEQ_ERR_NULL);
            EXPECT_EQ(call(nullptr, nullptr, wrong, nullptr), ZEQ_ERR_SPEC);
            EXPECT_EQ(call(nullptr, x.data(), large.spec, large.work()), ZEQ_ERR_NULL);
            EXPECT_EQ(call(x.data(), nullptr, large.spec, large.work()), ZEQ_ERR_NULL);
            EXPECT_EQ(call(x.data(), x.data(), large.spec, nullptr), ZEQ_ERR_NULL);
        }
        for (InPlace<T>* call : {format.fwdInPlace, format.invInPlace}) {
            EXPECT_EQ(call(nullptr, nullptr, nullptr), ZEQ_ERR_NULL);
            EXPECT_EQ(call(nullptr, wrong, nullptr), ZEQ_ERR_SPEC);
            EXPECT_EQ(call(nullptr, large.spec, large.work()), ZEQ_ERR_NULL);
            EXPECT_EQ(call(x.data(), large.spec, nullptr), ZEQ_ERR_NULL);
        }
    }
    EXPECT_EQ(x, std::vector<T>(130, 7));
}

}  // namespace
