// Zero crossings: what a rule counts between neighbours, added up.
#include "blocks/lanes.h"
#include "stats/sums.h"

namespace {

using namespace zeq;

// ---- The rules. Each gives a small number for every pair, in lanes as wide as the elements ------

constexpr auto sign = [](Vec<Zeq16s> x) { return (Vec<Zeq16s>)_mm_sign_epi16(_mm_set1_epi16(1), (__m128i)x); };

// As integers floats have the same signs, but for -0. So subnormal ones count whatever the caller has set.
constexpr auto signOfFloat = [](Vec<Zeq32f> x) {
    Vec<Zeq32s> v = (Vec<Zeq32s>)x;
    return (Vec<Zeq32s>)_mm_sign_epi32(_mm_set1_epi32(1), (__m128i)(v & ~(Vec<Zeq32s>)(v == lowest<Zeq32s>)));
};

struct ProductBelowZero {
    static ZEQ_INLINE auto between(Vec<Zeq16s> a, Vec<Zeq16s> b) {
        return (Vec<Zeq16u>)_mm_sign_epi16((__m128i)sign(a), (__m128i)b) >> 15;
    }
    static ZEQ_INLINE auto between(Vec<Zeq32f> a, Vec<Zeq32f> b) { return (Vec<Zeq32u>)(a * b < 0) >> 31; }
};
struct SignBitsDiffer {
    static ZEQ_INLINE auto between(Vec<Zeq16s> a, Vec<Zeq16s> b) { return (Vec<Zeq16u>)(a ^ b) >> 15; }
    static ZEQ_INLINE auto between(Vec<Zeq32f> a, Vec<Zeq32f> b) {
        return ((Vec<Zeq32u>)a ^ (Vec<Zeq32u>)b) >> 31;
    }
};
struct HalfSteps {
    static ZEQ_INLINE auto between(Vec<Zeq16s> a, Vec<Zeq16s> b) {
        return (Vec<Zeq16u>)_mm_abs_epi16((__m128i)(sign(a) - sign(b)));
    }
    static ZEQ_INLINE auto between(Vec<Zeq32f> a, Vec<Zeq32f> b) {
        return (Vec<Zeq32u>)_mm_abs_epi32((__m128i)(signOfFloat(a) - signOfFloat(b)));
    }
};

// ---- Their sum ---------------------------------------------------------------------------------

template <class Rule, class T> Zeq32u count(const T* src, int len) {
    return sumOf<Zeq32u, lanes<T>>(len - 1, [](auto a, auto b) {
        if constexpr (sizeof(T) == 2) return halves(Rule::between(a, b));
        else return Rule::between(a, b);
    }, src, src + 1)[0];
}

template <class T> ZeqStatus crossings(const T* src, Zeq32u len, Zeq32f* result, ZeqZeroCrossingType type) {
    ZEQ_REQUIRE(notNull(src, result), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(len <= INT32_MAX && isLength(len, src), ZEQ_ERR_LENGTH);
    double crossings;
    switch (type) {
    case ZEQ_CROSSING_PRODUCT: crossings = count<ProductBelowZero>(src, len); break;
    case ZEQ_CROSSING_SIGN_BIT: crossings = count<SignBitsDiffer>(src, len); break;
    case ZEQ_CROSSING_HALF_STEPS: {
        Zeq32u halves = count<HalfSteps>(src, len);
        crossings = sizeof(T) == 2 ? halves / 2 : halves * 0.5;
        break;
    }
    default: return ZEQ_ERR_OPTION;
    }
    put(result, (Zeq32f)crossings);
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsZeroCrossing_16s32f(const Zeq16s* pSrc, Zeq32u len, Zeq32f* pResult, ZeqZeroCrossingType type) {
    return crossings(pSrc, len, pResult, type);
}
ZeqStatus zeqsZeroCrossing_32f(const Zeq32f* pSrc, Zeq32u len, Zeq32f* pResult, ZeqZeroCrossingType type) {
    return crossings(pSrc, len, pResult, type);
}
