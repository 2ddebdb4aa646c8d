// Plans of Fourier transforms, of lengths that no test has the time and the memory to transform.
#include "transform/dft/sizes.h"
#include "transform/dft/spec.h"

#include "support.h"

using namespace zeq;

template <class Kind> static void expectRoom(int n) {
    DFTSizes published = {headerSize, 0, 0};
    if (countBytes<Kind>(n, ZEQ_FFT_SCALE_NONE, published) != ZEQ_OK) return;
    Sections tables(nullptr, headerSize);
    DFTPlan<typename Kind::T>(n, published.spec - headerSize).list(tables);
    EXPECT_LE(tables.bytes(), published.spec) << n << " points of " << sizeof(typename Kind::T) << " bytes";
}

TEST(DFTPlan, FitsThePublishedSize) {
    std::mt19937 random(1);
    const int factors[] = {2, 2, 3, 3, 5, 7, 11, 13, 17};
    for (int i = 0; i < 20000; i++) {
        const unsigned most = 1 + random() % std::size(factors), end = 20 + random() % (1 << 27);
        unsigned n = 1;
        while (true) {
            const unsigned next = n * factors[random() % most];
            if (next >= end) break;
            n = next;
        }
        if (n > longestCodelet && !isPowerOfTwo(n)) expectRoom<DFT_C_32fc>(n), expectRoom<DFT_C_64fc>(n);
    }
    for (int n : {28553472, 85660416}) expectRoom<DFT_C_32fc>(n);      // with little to spare
}

// Passes come in either of two orders, whichever has room. An impulse behind the first number leads to each of the
// results, and what a pass forgets is a NaN.
template <class T> static void expectImpulse(int n, Zeq64u room) {
    DFTPlan<T> plan(n, room);
    Sections measured(nullptr, 0);
    plan.list(measured);
    Guarded<Zeq8u> block(measured.bytes());
    Sections tables(block.data(), 0);
    plan.list(tables), plan.build();

    const std::vector<T> nothing(2 * n, NAN);
    Guarded<T> src(std::vector<T>(2 * n)), dst(nothing), work(nothing);
    src[2] = 1;
    plan.run(src, dst, work, forward, 1);
    double worst = 0;
    for (int k = 0; k < n; k++) {
        const double angle = 2 * M_PI * k / n;
        const double error = fabs(dst[2 * k] - cos(angle)) + fabs(dst[2 * k + 1] + sin(angle));
        if (!(error <= worst)) worst = error;
    }
    EXPECT_LT(worst, 16 * std::numeric_limits<T>::epsilon()) << n << " points of " << sizeof(T) << " bytes";
    EXPECT_TRUE(block.intact() && dst.intact() && work.intact()) << n << " points of " << sizeof(T) << " bytes";
}

TEST(DFTPlan, TransformsInEitherOrder) {
    for (int n = longestCodelet + 1; n < 800; n++)
        for (Zeq64u room : {0, INT_MAX}) {
            if (DFTFactors<float>(n).count > 0) expectImpulse<float>(n, room);
            if (DFTFactors<double>(n).count > 0) expectImpulse<double>(n, room);
        }
}
