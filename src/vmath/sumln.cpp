// Sums of logarithms, with one logarithm for a whole block: that of the product of the elements, whose
// exponents are added up aside.
#include <math.h>

#include "blocks/cast.h"
#include "vmath/ln.h"

namespace {

using namespace zeq;

ZEQ_INLINE Group<double, 4> doubles(const Group<double, 4>& x) { return x; }
ZEQ_INLINE Group<double, 4> doubles(Vec<float> x) { return widen(x); }
ZEQ_INLINE Group<double, 4> doubles(Vec<Zeq16s> x) { return toDoubles(widened<Zeq32s, Zeq16s>(x)); }

// The product of many elements, with their exponents aside.
class Product {
    Vec<double> fraction = splat(1.);
    Vec<Zeq32s> exponent = {}, regular = ~exponent;
    int steps = 0;

public:
    // Fractions are below 2, so that the product of four in each step stays below 2^1000.
    static constexpr int most = 250;

    ZEQ_INLINE void multiply(const Group<double, 4>& x) {
        // The upper halves tell normal numbers and have the exponents.
        Vec<Zeq32s> upper = (Vec<Zeq32s>)_mm_shuffle_ps((__m128)x.part[0], (__m128)x.part[1], 0xDD);
        regular &= isBetween<Zeq32s>(upper, 0x00100000, 0x7FF00000);
        exponent += upper >> 20;
        auto fractionOf = [](Vec<double> x) {
            return (Vec<double>)(((Vec<Zeq64s>)x & fractionBits) | std::bit_cast<Zeq64s>(1.));
        };
        fraction *= fractionOf(x.part[0]) * fractionOf(x.part[1]);
        steps++;
    }

    // Whether all elements were positive normal numbers.
    bool isRegular() const { return all(regular); }

    double logarithm() const {
        double power = exponent[0] + exponent[1] + exponent[2] + exponent[3] - 4 * 1023 * steps;
        return zeq::logarithm(splat(fraction[0] * fraction[1]), splat(power)).rounded()[0];
    }
};

template <class S> Product productOf(const S* src, int len) {
    Product product;
    int i = 0;
    for (; i <= len - 4; i += 4) product.multiply(doubles(loadGroup<4>(src + i)));
    if (i < len) {
        S rest[4] = {1, 1, 1, 1};
        for (int j = i; j < len; j++) rest[j - i] = get(src + j);
        product.multiply(doubles(loadGroup<4>(rest)));
    }
    return product;
}

// The same for elements that are not all positive normal numbers, one by one. True if one of them decides the sum
// of logarithms, which it has then, and the status.
template <class S>
__attribute__((noinline)) bool isDecided(const S* src, int len, double* sum, ZeqStatus* status) {
    Product product;
    for (int i = 0; i < len; i++) {
        double x = get(src + i);
        bool negative = std::bit_cast<Zeq64s>(x) < 0;           // -0 as well
        if (negative) return *sum = -NAN, *status = ZEQ_WARN_LOG_OF_NEGATIVE, true;
        if (x == 0) return *sum = -INFINITY, *status = ZEQ_WARN_LOG_OF_ZERO, true;
        if (x != x) return *sum = NAN, true;
        if (x == INFINITY) *sum = x, x = 1;
        // A denormal is the product of two normal numbers.
        double up = x < std::numeric_limits<double>::min() ? 0x1p60 : 1;
        product.multiply({Vec<double>{x * up, 1 / up}, splat(1.)});
    }
    *sum += product.logarithm();
    return false;
}

template <class S, class D> ZeqStatus sumLn(const S* src, int len, D* sum) {
    ZEQ_REQUIRE_VECTORS(len, src, single(sum));
    MxcsrScope scope(allMasked, allMasked);
    ZeqStatus status = ZEQ_OK;
    double total = 0;
    while (len > 0) {
        int block = std::min(len, 4 * Product::most);
        Product product = productOf(src, block);
        if (product.isRegular()) total += product.logarithm();
        else if (isDecided(src, block, &total, &status)) break;
        src += block, len -= block;
    }
    put(sum, (D)total);
    return status;
}

}  // namespace

ZeqStatus zeqsSumLn_16s32f(const Zeq16s* pSrc, int len, Zeq32f* pSum) { return sumLn(pSrc, len, pSum); }
ZeqStatus zeqsSumLn_32f(const Zeq32f* pSrc, int len, Zeq32f* pSum) { return sumLn(pSrc, len, pSum); }
ZeqStatus zeqsSumLn_32f64f(const Zeq32f* pSrc, int len, Zeq64f* pSum) { return sumLn(pSrc, len, pSum); }
ZeqStatus zeqsSumLn_64f(const Zeq64f* pSrc, int len, Zeq64f* pSum) { return sumLn(pSrc, len, pSum); }
