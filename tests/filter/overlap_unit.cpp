// Long sums of products against the defining sum.
#include "filter/overlap.h"

#include "fir_support.h"

using namespace zeq;

// Holds LongTaps against sums worked out tap by tap, with samples outside of src counting as
// zeros. The bound grows with the square root of the number of taps.
template <class T> void slidesBetweenZeros(double precision) {
    for (int order : {2, 5, 8})
        for (int tapsLen : {1, 3, 1 << (order - 1), 1 << order}) {
            const int fftLen = 1 << order;
            int size;
            // The area has room for two blocks of fftLen: the taps are given the first, and slide
            // works in the second, from area.array + fftLen.
            ASSERT_EQ(FFTArea<T>::getSize(order, 2 * fftLen, &size), ZEQ_OK);
            Guarded<Zeq8u> buffer(size, 5);
            FFTArea<T> area;
            ASSERT_EQ(area.init(order, 2 * fftLen, buffer), ZEQ_OK);
            LongTaps<T> taps = {area.fft, area.array, fftLen, tapsLen};
            auto h = multiples<T>(tapsLen, 100, 0.01, order);
            // A block of fftLen samples holds fftLen - tapsLen + 1 whole places of the taps, 30
            // for 32 points and 3 taps. The lengths are one sample, that number, and several
            // blocks.
            for (int srcLen : {1, fftLen - tapsLen + 1, 3 * fftLen + 5})
                for (int first : {1 - tapsLen, -2, 0, 3}) {
                    SCOPED_TRACE(testing::Message() << fftLen << " points, " << tapsLen << " taps, " << srcLen
                                                    << " samples from " << first);
                    // The last result begins at the last sample. One sample and first = 3 would
                    // give -2, so at least one result is asked for, which is then zero.
                    const int count = std::max(srcLen - first, 1);
                    Guarded<T> src(multiples<T>(srcLen, 100, 0.01, srcLen)), dst(count, 3);
                    auto check = [&](Order order, bool conjugate) {
                        taps.set(h.data(), order, area.work, conjugate);
                        taps.slide(dst, count, src, srcLen, first, area.array + fftLen, area.work);
                        const std::vector<T> result = dst.values();
                        for (int i = 0; i < count; i++) {
                            Exact sum = 0;
                            for (int t = 0; t < tapsLen; t++) {
                                // Backwards, the first sample of a window meets the last tap.
                                Exact tap = exact(h[order == Order::forwards ? t : tapsLen - 1 - t]);
                                const int at = first + i + t;
                                if (at >= 0 && at < srcLen) sum += (conjugate ? conj(tap) : tap) * exact(src[at]);
                            }
                            ASSERT_LE(std::abs(sum - exact(result[i])), precision * sqrt(tapsLen)) << i;
                        }
                        ASSERT_TRUE(dst.intact() && buffer.intact());
                    };
                    check(Order::forwards, false), check(Order::backwards, true);
                }
        }
}

TEST(LongTaps, GiveTheSumOfProducts) {
    slidesBetweenZeros<Zeq32f>(2e-6);
    slidesBetweenZeros<Zeq64f>(4e-15);
    slidesBetweenZeros<Zeq32fc>(2e-6);
    slidesBetweenZeros<Zeq64fc>(4e-15);
}
