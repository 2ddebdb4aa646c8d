// Sums of logarithms, with one logarithm for a whole block: that of the product of the elements, whose
// exponents are added up aside.
#include "vmath/integers.h"
#include "vmath/ln.h"

namespace {

using namespace zeq;

ZEQ_INLINE Group<double, 4> doubles(const Group<double, 4>& x) { return x; }
ZEQ_INLINE Group<double, 4> doubles(Vec<float> x) { return widen(x); }
ZEQ_INLINE Group<double, 4> doubles(Vec<Zeq16s> x) { return widen((Vec<float>)_mm_cvtepi32_ps((__m128i)widened<Zeq16s>(x))); }

// The product of the elements that each lane has got.
class Product {
    Group<double, 4> fraction = {splat(1.), splat(1.)};
    Group<Zeq64u, 4> exponent = {};
    int steps = 0;
    Vec<Zeq64s> regular = splat(-1ll);

public:
    // The fractions are below 2, their product below 2^steps.
    static constexpr int most = 1000;

    ZEQ_INLINE void multiply(const Group<double, 4>& x) {
        for (int i = 0; i < 2; i++) {
            Vec<Zeq64u> bits = (Vec<Zeq64u>)x.part[i];
            regular &= isPositiveNormal<double>(x.part[i]);
            exponent.part[i] += bits >> 52;
            fraction.part[i] *= (Vec<double>)((bits & fractionBits) | std::bit_cast<Zeq64u>(1.));
        }
        steps++;
    }

    bool isRegular() const { return _mm_movemask_pd((__m128d)regular) == 3; }

    ZEQ_INLINE double logarithm() const {
        Vec<double> sum = {};
        for (int i = 0; i < 2; i++)
            sum += zeq::logarithm(fraction.part[i], countAbove(1023. * steps, exponent.part[i])).rounded();
        return sum[0] + sum[1];
    }
};

template <class S, class D> ZeqStatus sumLn(const S* src, int len, D* sum) {
    ZEQ_REQUIRE_VECTORS(len, src, sum);
    MxcsrScope scope(allMasked, allMasked);
    double total = 0;
    for (int block; len > 0; src += block, len -= block) {
        Product product;
        int i = 0;
        block = std::min(len, 4 * Product::most);
        for (; i <= block - 4; i += 4) product.multiply(doubles(loadGroup<4>(src + i)));
        if (i < block) {
            S rest[4] = {1, 1, 1, 1};
            for (int j = i; j < block; j++) rest[j - i] = get(src + j);
            product.multiply(doubles(loadGroup<4>(rest)));
        }
        if (product.isRegular()) {
            total += product.logarithm();
            continue;
        }
        for (i = 0; i < block; i++) {
            double x = get(src + i), ln;
            bool negative = std::bit_cast<Zeq64s>(x) < 0;
            if (negative) return put(sum, -std::numeric_limits<D>::quiet_NaN()), ZEQ_WARN_LOG_OF_NEGATIVE;
            if (x == 0) return put(sum, -std::numeric_limits<D>::infinity()), ZEQ_WARN_LOG_OF_ZERO;
            if (x != x) return put(sum, std::numeric_limits<D>::quiet_NaN()), ZEQ_OK;
            VmathLnHA_64f(&x, &ln, 1);
            total += ln;
        }
    }
    put(sum, (D)total);
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsSumLn_16s32f(const Zeq16s* pSrc, int len, Zeq32f* pSum) { return sumLn(pSrc, len, pSum); }
ZeqStatus zeqsSumLn_32f(const Zeq32f* pSrc, int len, Zeq32f* pSum) { return sumLn(pSrc, len, pSum); }
ZeqStatus zeqsSumLn_32f64f(const Zeq32f* pSrc, int len, Zeq64f* pSum) { return sumLn(pSrc, len, pSum); }
ZeqStatus zeqsSumLn_64f(const Zeq64f* pSrc, int len, Zeq64f* pSum) { return sumLn(pSrc, len, pSum); }
