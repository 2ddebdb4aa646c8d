// The passes between real and complex spectra at lengths that no power of two has.
#include "transform/fft/real_passes.h"

#include <math.h>

#include <complex>

#include "support.h"

namespace {

using Complex = std::complex<double>;
// Tests the passes that turn the spectrum of n complex numbers into that of 2n real ones and back,
// at lengths from 8 to 23. Both spectra of the same random numbers are summed from the definition,
// a twiddle table is built to match, and each pass must turn one spectrum into the other times a
// gain.
const Complex i(0, 1);

Complex root(long k, int n) { return std::polar(1.0, -2 * M_PI * (k % n) / n); }

template <class T> void expectPassesFor(int n) {
    SCOPED_TRACE(n);
    std::mt19937 random(n);
    std::vector<Complex> x(n + 1), z(n);        // the two spectra of the same 2n numbers
    for (int m = 0; m < 2 * n; m++) {
        double value = random() / 4294967296.0;
        for (int k = 0; k <= n; k++) x[k] += value * root(long(k) * m, 2 * n);
        // Neighbours form one complex number, the even one real and the odd one imaginary: m = 5
        // is the imaginary part of number 2.
        for (int k = 0; k < n; k++) z[k] += (m % 2 ? value * i : value) * root(long(k) * (m / 2), n);
    }
    alignas(16) T table[100] = {};
    // Bins k and n - k share a factor, so half the range is enough; the entry for k = 1 comes
    // first.
    for (int k = 1; k <= (n + 1) / 2; k++) {
        Complex v = (1.0 - i * root(k, 2 * n)) / 2.0;
        table[2 * k - 2] = v.real(), table[2 * k - 1] = v.imag();
    }

    // In place, and with the real spectrum one element before the complex one.
    using Spectrum = std::vector<Complex>;
    auto expectPass = [&](auto pass, const Spectrum& from, const Spectrum& to, double gain, int fromAt,
                          int toAt) {
        std::vector<T> data(2 * n + 1);
        // Bins 0 and n stay out, here and in the comparison.
        for (int k = 1; k < n; k++)
            data[2 * k + fromAt] = from[k].real(), data[2 * k + 1 + fromAt] = from[k].imag();
        pass(&data[fromAt], &data[toAt], zeq::RealTwiddles<T>{table});
        for (int k = 1; k < n; k++) {
            Complex result(data[2 * k + toAt], data[2 * k + 1 + toAt]);
            EXPECT_LT(abs(result - gain * to[k]), sizeof(T) == 4 ? 1e-5 : 1e-13) << "bin " << k;
        }
    };
    auto forwards = [=](const T* src, T* dst, auto twiddles) { FFTRealSplitFwd(src, dst, n, T(3), twiddles); };
    auto backwards = [=](const T* src, T* dst, auto twiddles) { FFTRealMergeInv(src, dst, n, T(3), twiddles); };
    // Place 0 puts bin k at 2k, one element before the complex one, the same shift that separates
    // Pack from CCS.
    for (int place : {1, 0}) {
        expectPass(forwards, z, x, 3, 1, place);
        expectPass(backwards, x, z, 3, place, 1);
    }
}

TEST(RealPasses, TakeAnyLength) {
    for (int n = 8; n < 24; n++) expectPassesFor<float>(n), expectPassesFor<double>(n);
}

}  // namespace
