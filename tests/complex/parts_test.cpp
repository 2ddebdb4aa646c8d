// Real and imaginary parts, and squared magnitudes.
#include "complex/complex.h"

namespace {

template <class C, class T>
void expectParts(ZeqStatus (ZEQCALL *real)(const C*, T*, int), ZeqStatus (ZEQCALL *imag)(const C*, T*, int),
                 ZeqStatus (ZEQCALL *toReal)(const C*, T*, T*, int),
                 ZeqStatus (ZEQCALL *toComplex)(const T*, const T*, C*, int)) {
    expectMap<C, T>(randomBits<C>(300), real, [](C z) { return z.re; });
    expectMap<C, T>(randomBits<C>(300), imag, [](C z) { return z.im; });
    everywhere([=](int len, Placement at) {
        std::vector<C> input = randomBits<C>(len), realOnly(len), imaginaryOnly(len);
        std::vector<T> reals(len), imaginaries(len);
        for (int i = 0; i < len; i++) {
            reals[i] = realOnly[i].re = input[i].re;
            imaginaries[i] = imaginaryOnly[i].im = input[i].im;
        }
        Guarded<C> z(input, at.src);
        Guarded<T> re(len, at.dst), im(len, at.src);
        ASSERT_EQ(toReal(z, re, im, len), ZEQ_OK);
        ASSERT_TRUE(sameBits(reals, re.values()));
        ASSERT_TRUE(sameBits(imaginaries, im.values()));
        ASSERT_TRUE(re.intact() && im.intact());
        Guarded<C> joined(len, at.dst);
        ASSERT_EQ(toComplex(re, im, joined, len), ZEQ_OK);
        ASSERT_TRUE(sameBits(input, joined.values()));
        ASSERT_EQ(toComplex(re, nullptr, joined, len), ZEQ_OK);
        ASSERT_TRUE(sameBits(realOnly, joined.values()));
        ASSERT_EQ(toComplex(nullptr, im, joined, len), ZEQ_OK);
        ASSERT_TRUE(sameBits(imaginaryOnly, joined.values()));
        ASSERT_TRUE(joined.intact());
    });
    C z[1] = {};
    T x[1] = {};
    EXPECT_EQ(toReal(z, x, nullptr, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(toReal(z, x, x, 0), ZEQ_ERR_LENGTH);
    EXPECT_EQ(toComplex(x, x, nullptr, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(toComplex(nullptr, nullptr, z, 0), ZEQ_ERR_LENGTH)
        << "both parts missing shows behind the length";
    EXPECT_EQ(toComplex(nullptr, nullptr, z, 1), ZEQ_ERR_NULL);
}

}  // namespace

TEST(ComplexParts, EveryType) {
    expectParts(zeqsReal_16sc, zeqsImag_16sc, zeqsCplxToReal_16sc, zeqsRealToCplx_16s);
    expectParts(zeqsReal_32fc, zeqsImag_32fc, zeqsCplxToReal_32fc, zeqsRealToCplx_32f);
    expectParts(zeqsReal_64fc, zeqsImag_64fc, zeqsCplxToReal_64fc, zeqsRealToCplx_64f);
}

TEST(PowerSpectr, Floats) {
    auto power = [](auto z) { return z.re * z.re + z.im * z.im; };
    expectForms<Zeq32fc, Zeq32f>(
        {{3, 4}, {0.1f, -0.7f}, {1e20f, 0}, {-0.f, -0.f}, {1e-30f, 1}, {12345.678f, 0.3f}},
        zeqsPowerSpectr_32fc, zeqsPowerSpectr_32f, power);
    expectForms<Zeq64fc, Zeq64f>({{3, 4}, {0.1, -0.7}, {1e200, 0}, {-0., -0.}, {1e-30, 1}, {12345.678, 0.3}},
                                 zeqsPowerSpectr_64fc, zeqsPowerSpectr_64f, power);
}

TEST(PowerSpectr, Integers) {
    auto exact = [](Zeq16sc z) { return (Zeq64s)z.re * z.re + (Zeq64s)z.im * z.im; };
    expectForms<Zeq16sc, Zeq32f>(tellingParts(), zeqsPowerSpectr_16sc32f, zeqsPowerSpectr_16s32f,
                                 [=](Zeq16sc z) { return (Zeq32f)(Zeq64f)exact(z); });

    // With a factor, the fraction is lost.
    for (int factor :
         {INT_MIN, -100, -16, -15, -14, -13, -1, 0, 1, 4, 15, 16, 17, 30, 31, 32, 33, 100, INT_MAX}) {
        SCOPED_TRACE(factor);
        expectForms<Zeq16sc, Zeq16s>(
            tellingParts(),
            [=](const Zeq16sc* src, Zeq16s* dst, int len) {
                return zeqsPowerSpectr_16sc_Sfs(src, dst, len, factor);
            },
            [=](const Zeq16s* re, const Zeq16s* im, Zeq16s* dst, int len) {
                return zeqsPowerSpectr_16s_Sfs(re, im, dst, len, factor);
            },
            [=](Zeq16sc z) {
                Zeq64s scaled = factor >= 0 ? exact(z) >> std::min(factor, 40)
                                            : exact(z) << std::min(-(Zeq64s)factor, (Zeq64s)20);
                return (Zeq16s)std::min<Zeq64s>(scaled, 32767);
            });
    }
    Zeq16s x[1];
    EXPECT_EQ(zeqsPowerSpectr_16s_Sfs(x, nullptr, x, 0, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsPowerSpectr_16s_Sfs(x, x, x, 0, 0), ZEQ_ERR_LENGTH);
}
