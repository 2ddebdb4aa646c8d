// The exponential.
#include <math.h>

#include "blocks/integers.h"
#include "vmath/exp.h"

namespace {

using namespace zeq;

// In both types the result is infinite from `overflow` on, denormal from about -`normal` down, and 0 from
// `zero` down.

struct Exp32f {
    static constexpr float normal = 87.3365478515625f, overflow = 88.72283935546875f, zero = -103.27893829345703f;

    ZEQ_INLINE auto regular(Vec<float> x) const { return absolute(x) < normal; }

    ZEQ_INLINE Vec<float> fast(Vec<float> x) const {
        constexpr auto ln2 = precise::split<float>(precise::ln2, 12);
        Vec<float> n = nearest(x * (float)(1 / precise::ln2)), r = x - n * ln2.high - n * ln2.low;
        // The polynomial whose largest error for these r is least, 4.3e-9 of e^r, as Remez' exchange finds it.
        Vec<float> q = (1.38144661e-3f * r + 8.36878043e-3f) * r + 4.16683942e-2f;
        q = (q * r + 0.166665201f) * r + 0.499999934f;
        Vec<float> y = q * (r * r) + r + 1;
        return (Vec<float>)((Vec<Zeq32u>)y + ((Vec<Zeq32u>)toIntegers(n) << 23));
    }

    ZEQ_INLINE VmathStatus special(float x, float* y) const {
        if (x - x != 0) return put(y, x < 0 ? 0 : x + x), 0;
        // All that a float can hold, and somewhat more, is a normal double.
        double bounded = x <= zero ? -700 : x < 700 ? x : 700;
        put(y, (float)exponential(splat(bounded)).normal()[0]);
        return x >= overflow ? VMATH_OVERFLOW : x <= -normal ? VMATH_UNDERFLOW : 0;
    }
};

struct Exp64f {
    static constexpr double normal = 0x1.6232bdd7abcd2p+9, overflow = 0x1.62e42fefa39fp+9, zero = -0x1.74910d52d3052p+9;

    ZEQ_INLINE auto regular(Vec<double> x) const { return absolute(x) < normal; }

    ZEQ_INLINE Vec<double> fast(Vec<double> x) const { return exponential(x).normal(); }

    ZEQ_INLINE VmathStatus special(double x, double* y) const {
        if (x - x != 0) return put(y, x < 0 ? 0 : x + x), 0;
        if (x >= overflow) return put(y, double(INFINITY)), VMATH_OVERFLOW;
        if (x <= zero) return put(y, 0.0), VMATH_UNDERFLOW;
        put(y, exponential(splat(x)).toward(x < 0 ? 0x1p-64 : 0x1p64));
        return x < -normal ? VMATH_UNDERFLOW : 0;
    }
};

// e^x * 2^-scaleFactor is neither 0 nor saturated for a few neighbouring integers only, from `first` on. The results
// there begin with a 0 and end with a saturated one.
template <class T> struct ExpOfIntegers {
    static constexpr int size = sizeof(T) == 2 ? 16 : 28;
    int first;
    double shift;

    explicit ExpOfIntegers(int scaleFactor) {
        constexpr auto ln2 = precise::split<double>(precise::ln2, 22);
        first = std::clamp((int)((scaleFactor - 1.) * (double)precise::ln2) - 2, (int)lowest<T>, highest<T> - size + 1);
        shift = std::clamp(first - scaleFactor * ln2.high - scaleFactor * ln2.low, -600., 600.);
    }
    // The results for first + n, in the lower lanes.
    ZEQ_INLINE Vec<Zeq32s> at(Vec<double> n) const {
        Vec<double> x = n + shift, y = exponential(x, n - x + shift).normal() + 0.5, most = splat(highest<T> + 0.);
        return (Vec<Zeq32s>)_mm_cvttpd_epi32(smaller(y, most));
    }
};

// All of its results, to look them up. They take as long as those of `size` elements.
template <class T> struct ExpResults : ExpOfIntegers<T> {
    using ExpOfIntegers<T>::size;
    int results[size];

    explicit ExpResults(const ExpOfIntegers<T>& exp) : ExpOfIntegers<T>(exp) {
        for (int i = 0; i < size; i += 2) storeGroup<2>(results + i, this->at(Vec<double>{i + 0., i + 1.}));
    }
};

ZEQ_INLINE void lookUp(const ExpResults<Zeq32s>& exp, const Zeq32s* src, Zeq32s* dst, int len) {
    const int* results = exp.results;
    map(dst, len, [=, first = splat(exp.first), last = splat(exp.first + exp.size - 1)](Vec<Zeq32s> x) {
        const Vec<Zeq32s> i = smaller(larger(x, first), last) - first;
        return Vec<Zeq32s>{results[i[0]], results[i[1]], results[i[2]], results[i[3]]};
    }, src);
}

// The table of the 16-bit form fits two registers, one for each byte of the results.
ZEQ_INLINE void lookUp(const ExpResults<Zeq16s>& exp, const Zeq16s* src, Zeq16s* dst, int len) {
    alignas(16) Zeq8u low[16], high[16];
    for (int i = 0; i < 16; i++) low[i] = exp.results[i], high[i] = exp.results[i] >> 8;
    __m128i lows = _mm_load_si128((__m128i*)low), highs = _mm_load_si128((__m128i*)high);
    map(dst, len, [=, first = splat((Zeq16s)exp.first)](Vec<Zeq16s> x) {
        Vec<Zeq16s> i = (Vec<Zeq16s>)_mm_subs_epi16((__m128i)x, (__m128i)first);
        i = i > 0 ? i : 0, i = i < 15 ? i : 15;
        // A shuffle gives 0 for indexes with the highest bit set.
        return (Vec<Zeq16s>)(_mm_shuffle_epi8(lows, (__m128i)(i | -0x8000)) |
                             _mm_shuffle_epi8(highs, (__m128i)(i << 8 | 0x80)));
    }, src);
}

template <class T> ZeqStatus integerExp(const T* src, T* dst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    NearestScope scope;
    const ExpOfIntegers<T> exp(scaleFactor);
    if (len >= exp.size) return lookUp(ExpResults<T>(exp), src, dst, len), ZEQ_OK;
    mapOnce<2>(dst, len, [=, first = splat(exp.first), last = splat(exp.first + exp.size - 1)](Vec<T> v) {
        Vec<Zeq32s> n = smaller(larger(widened<Zeq32s, T>(v), first), last) - first;
        return saturated<T>(exp.at(_mm_cvtepi32_pd((__m128i)n)));
    }, src);
    return ZEQ_OK;
}

}  // namespace

const VmathUnary<Zeq32f> zeq::VmathExp_32f = VmathVariants<Exp32f, Widened<Exp32f, Exp64f>>();
const VmathUnary<Zeq64f> zeq::VmathExp_64f = VmathVariants<Exp64f>();

ZEQ_UNARY(zeqsExp_32f, Zeq32f, vmathExport<VmathExpLA_32f>)
ZEQ_UNARY(zeqsExp_64f, Zeq64f, vmathExport<VmathExpLA_64f>)

ZEQ_UNARY_SCALED(zeqsExp_16s, Zeq16s, integerExp)
ZEQ_UNARY_SCALED(zeqsExp_32s, Zeq32s, integerExp)
