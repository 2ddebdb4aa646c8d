// Zero crossings: what a rule counts between neighbours, added up.
#include "stats/sums.h"

namespace {

using namespace zeq;

// ---- The rules. Each gives a small number for every pair, in lanes as wide as the elements ------

struct ProductBelowZero {
    static ZEQ_INLINE auto between(Vec<Zeq16s> a, Vec<Zeq16s> b) {
        const __m128i sign = _mm_sign_epi16(_mm_set1_epi16(1), (__m128i)a);
        return (Vec<Zeq16u>)_mm_sign_epi16(sign, (__m128i)b) >> 15;
    }
    static ZEQ_INLINE auto between(Vec<Zeq32f> a, Vec<Zeq32f> b) { return (Vec<Zeq32u>)(a * b < 0) >> 31; }
};
struct SignBitsDiffer {
    static ZEQ_INLINE auto between(Vec<Zeq16s> a, Vec<Zeq16s> b) { return (Vec<Zeq16u>)(a ^ b) >> 15; }
    static ZEQ_INLINE auto between(Vec<Zeq32f> a, Vec<Zeq32f> b) {
        return ((Vec<Zeq32u>)a ^ (Vec<Zeq32u>)b) >> 31;
    }
};

// ---- Their sum ---------------------------------------------------------------------------------

template <class Rule, class T> Zeq32u count(const T* src, int len) {
    return sumOf<Zeq32u, lanes<T>>(len - 1, [](auto a, auto b) {
        if constexpr (sizeof(T) == 2) return halves(Rule::between(a, b));
        else return Rule::between(a, b);
    }, src, src + 1)[0];
}

// ---- Half steps: from one side to zero, or from there to the other one --------------------------

// Elements below zero as 0, zeros as 1, those above as 2. Saturation keeps signs on the way to bytes.
ZEQ_INLINE __m128i sides(const Group<Zeq16s, 16>& x) {
    const __m128i one = _mm_set1_epi8(1);
    return _mm_add_epi8(_mm_sign_epi8(one, _mm_packs_epi16((__m128i)x.part[0], (__m128i)x.part[1])), one);
}
// As integers floats have the same signs, but for -0. So subnormal ones count whatever the caller has set.
ZEQ_INLINE __m128i sides(const Group<Zeq32f, 16>& x) {
    auto asInteger = [&](int k) __attribute__((always_inline)) {
        Vec<Zeq32s> v = (Vec<Zeq32s>)x.part[k];
        return (__m128i)(v & ~(Vec<Zeq32s>)(v == lowest<Zeq32s>));
    };
    return sides(Group<Zeq16s, 16>{(Vec<Zeq16s>)_mm_packs_epi32(asInteger(0), asInteger(1)),
                                   (Vec<Zeq16s>)_mm_packs_epi32(asInteger(2), asInteger(3))});
}

// Each element meets the one before it, the first one itself.
template <class T> Zeq32u halfSteps(const T* src, int len) {
    Vec<Zeq64u> sum{};
    __m128i last = _mm_shuffle_epi8(sides(loadThenZeros<16>(src, 1)), __m128i{});
    auto add = [&](__m128i x, __m128i unused) __attribute__((always_inline)) {
        sum += (Vec<Zeq64u>)_mm_sad_epu8(x | unused, _mm_alignr_epi8(x, last, 15) | unused);
        last = x;
    };
    int i = 0;
#pragma GCC unroll 1
    for (; i <= len - 16; i += 16) add(sides(loadGroup<16>(src + i)), __m128i{});
    if (int left = len - i) add(sides(loadThenZeros<16>(src + i, left)), (__m128i)load(noneThenAll.none + (16 - left)));
    return total<Zeq64u>(sum)[0];
}

// ---- The exports -------------------------------------------------------------------------------

template <class T> ZeqStatus crossings(const T* src, Zeq32u len, Zeq32f* result, ZeqZeroCrossingType type) {
    ZEQ_REQUIRE(notNull(src, result), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(len <= INT32_MAX && isLength(len, src), ZEQ_ERR_LENGTH);
    double crossings;
    switch (type) {
    case ZEQ_CROSSING_PRODUCT: crossings = count<ProductBelowZero>(src, len); break;
    case ZEQ_CROSSING_SIGN_BIT: crossings = count<SignBitsDiffer>(src, len); break;
    case ZEQ_CROSSING_HALF_STEPS: {
        Zeq32u halves = halfSteps(src, len);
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
