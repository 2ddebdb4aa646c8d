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
