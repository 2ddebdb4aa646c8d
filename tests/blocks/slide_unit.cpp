// Sliding taps against the defining sum in higher precision.
#include "blocks/slide.h"

#include <complex>

#include "support.h"

using namespace zeq;

template <class T, class Exact> void slidesLikeTheSum(auto exact) {
    Fence signal, taps;
    for (int tapsLen : {1, 2, 3, 31, 32, 33, 70})
        for (int count : {1, 2, 3, 4, 5, 7, 8, 11, 12, 13, 23, 24, 25, 49}) {
            int srcLen = count + tapsLen - 1;
            T *src = signal.atEnd<T>(srcLen), *h = taps.atEnd<T>(tapsLen);
            std::mt19937 random(count);
            auto fill = [&](T* p, int len) {
                for (int i = 0; i < len * int(sizeof(T) / sizeof(Part<T>)); i++)
                    ((Part<T>*)p)[i] = int(random() % 2001 - 1000) / Part<T>(1000);
            };
            fill(src, srcLen), fill(h, tapsLen);
            Guarded<T> forwards(count, 3), backwards(count);
            slide<Order::forwards>(forwards.data(), count, h, tapsLen, src);
            slide<Order::backwards>(backwards.data(), count, h, tapsLen, src);
            for (int i = 0; i < count; i++) {
                Exact sum[2] = {};
                for (int t = 0; t < tapsLen; t++) {
                    sum[0] += exact(h[t]) * exact(src[i + t]);
                    sum[1] += exact(h[tapsLen - 1 - t]) * exact(src[i + t]);
                }
                double bound = 2 * tapsLen * std::numeric_limits<Part<T>>::epsilon();
                ASSERT_LE(std::abs(sum[0] - exact(forwards.values()[i])), bound) << tapsLen << ", " << count;
                ASSERT_LE(std::abs(sum[1] - exact(backwards.values()[i])), bound) << tapsLen << ", " << count;
            }
            ASSERT_TRUE(forwards.intact() && backwards.intact());
        }
}

TEST(Slide, GivesTheSumOfProducts) {
    auto real = [](auto x) { return (long double)x; };
    auto complex = [](auto z) { return std::complex<long double>(z.re, z.im); };
    slidesLikeTheSum<float, long double>(real);
    slidesLikeTheSum<double, long double>(real);
    slidesLikeTheSum<Zeq32fc, std::complex<long double>>(complex);
    slidesLikeTheSum<Zeq64fc, std::complex<long double>>(complex);
}
