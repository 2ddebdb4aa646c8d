// Standard deviations, alone and with the mean, from the sum of the elements and the sum of their squares.
#include "blocks/lanes.h"
#include "stats/sums.h"

namespace {

using namespace zeq;

// ---- The two sums ------------------------------------------------------------------------------

struct Sums { double elements, squares; };

// Two registers come together before they meet the sums, as those have to wait for themselves.
template <class F> struct SumLanes {
    Vec<F> elements, squares;
    ZEQ_INLINE SumLanes operator+(const Wide<F, 2>& x) const {
        Vec<F> a = x.part[0], b = x.part[1];
        return {elements + (a + b), squares + (a * a + b * b)};
    }
    ZEQ_INLINE SumLanes operator+(const SumLanes& s) const { return {elements + s.elements, squares + s.squares}; }
    ZEQ_INLINE Sums totals() const { return {total<F>(elements)[0], total<F>(squares)[0]}; }
};

ZEQ_INLINE Sums sums(const Zeq64f* src, int len) {
    return fold<4, Rest::zeros, 2>(len, SumLanes<double>{}, plus, plus, src).totals();
}
ZEQ_INLINE Sums sums(const Zeq32f* src, int len) {
    return fold<4, Rest::zeros, 2>(len, SumLanes<double>{}, [](SumLanes<double> sums, auto x) {
        return sums + widen(x);
    }, plus, src).totals();
}

// Singles lose a deviation that is small beside the mean. Seen from the mean of the first of them it is not.
ZEQ_INLINE Sums sumsOfSingles(const Zeq32f* src, int len) {
    int first = std::min(len, 64), whole = len & -8;
    float middle = (float)(sums(src, first).elements / first);
    Sums sums{};
    inParts<1024>(whole, [&](int count, const Zeq32f* part) {
        Sums more = fold<8, Rest::zeros, 2>(count, SumLanes<float>{}, [=](SumLanes<float> sums, const auto& x) {
            return sums + Wide<float, 2>{x.part[0] - middle, x.part[1] - middle};
        }, plus, part).totals();
        sums.elements += more.elements, sums.squares += more.squares;
    }, src);
    for (int i = whole; i < len; i++) {
        double x = get(src + i) - middle;
        sums.elements += x, sums.squares += x * x;
    }
    return sums;
}

// 16-bit integers: exact. So many of them add up without leaving 32 bits; of squares, only two do.
ZEQ_INLINE Sums sums(const Zeq16s* src, int len) {
    struct Lanes {
        Vec<Zeq32s> elements;
        Vec<Zeq64u> squares;
        Lanes operator+(const Lanes& s) const { return {elements + s.elements, squares + s.squares}; }
    };
    Zeq64s elements = 0, squares = 0;
    inParts<65536>(len, [&](int count, const Zeq16s* part) {
        Lanes lanes = fold<8, Rest::zeros, 2>(count, Lanes{}, [](Lanes sums, auto x) {
            __m128i v = (__m128i)x;
            __m128i pairs = _mm_madd_epi16(v, _mm_set1_epi16(1)), squares = _mm_madd_epi16(v, v);
            return sums + Lanes{(Vec<Zeq32s>)pairs, halves((Vec<Zeq32u>)squares)};
        }, plus, part);
        elements += total<Zeq32s>(lanes.elements)[0], squares += total<Zeq64u>(lanes.squares)[0];
    }, src);
    return {rounded<double>(elements), rounded<double>(squares)};
}

// ---- What they give ----------------------------------------------------------------------------

// Infinite elements give 0, and so does a negative variance, which rounding can lead to. Among doubles a NaN
// does as well; but squares beyond the range give infinity.
template <class T> ZEQ_INLINE double deviation(Sums sums, double n) {
    double variance = n * sums.squares - sums.elements * sums.elements, most = std::numeric_limits<double>::max();
    if constexpr (std::is_same_v<T, Zeq64f>) {
        if (n * sums.squares > most && __builtin_fabs(sums.elements) <= most) return n * sums.squares;
        variance = variance > 0 ? variance : 0;
    }
    variance /= n * (n - 1);
    return __builtin_signbit(variance) ? 0 : root(splat(variance))[0];
}

ZEQ_INLINE void deliver(double x, Zeq64f* result, int = 0) { put(result, x); }
ZEQ_INLINE void deliver(double x, Zeq32f* result, int = 0) { put(result, (Zeq32f)x); }
template <class R> ZEQ_INLINE void deliver(double x, R* result, int scaleFactor) {
    putRounded(result, splat(x * scaling(scaleFactor, -64, 1000)));
}

template <class T, class R> ZeqStatus stdDev(const T* src, int len, R* stdDev, int scaleFactor = 0) {
    ZEQ_REQUIRE_VECTORS(len, src, single(stdDev));
    ZEQ_REQUIRE(len >= 2, ZEQ_ERR_LENGTH);
    deliver(deviation<T>(sums(src, len), len), stdDev, scaleFactor);
    return ZEQ_OK;
}

template <class T, class R> ZeqStatus meanStdDev(const T* src, int len, R* mean, R* stdDev, int scaleFactor = 0) {
    ZEQ_REQUIRE_VECTORS(len, src, single(mean), single(stdDev));
    ZEQ_REQUIRE(len >= 2, ZEQ_ERR_LENGTH);
    Sums both = sums(src, len);
    deliver(both.elements / len, mean, scaleFactor);
    deliver(deviation<T>(both, len), stdDev, scaleFactor);
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsStdDev_32f(const Zeq32f* pSrc, int len, Zeq32f* pStdDev, ZeqHint hint) {
    ZEQ_REQUIRE_VECTORS(len, pSrc, single(pStdDev));
    ZEQ_REQUIRE(len >= 2, ZEQ_ERR_LENGTH);
    Sums both = hint == ZEQ_HINT_FAST ? sumsOfSingles(pSrc, len) : sums(pSrc, len);
    deliver(deviation<Zeq32f>(both, len), pStdDev);
    return ZEQ_OK;
}
ZeqStatus zeqsStdDev_64f(const Zeq64f* pSrc, int len, Zeq64f* pStdDev) { return stdDev(pSrc, len, pStdDev); }
ZeqStatus zeqsStdDev_16s_Sfs(const Zeq16s* pSrc, int len, Zeq16s* pStdDev, int scaleFactor) {
    return stdDev(pSrc, len, pStdDev, scaleFactor);
}
ZeqStatus zeqsStdDev_16s32s_Sfs(const Zeq16s* pSrc, int len, Zeq32s* pStdDev, int scaleFactor) {
    return stdDev(pSrc, len, pStdDev, scaleFactor);
}
ZeqStatus zeqsMeanStdDev_32f(const Zeq32f* pSrc, int len, Zeq32f* pMean, Zeq32f* pStdDev, ZeqHint) {
    return meanStdDev(pSrc, len, pMean, pStdDev);
}
ZeqStatus zeqsMeanStdDev_64f(const Zeq64f* pSrc, int len, Zeq64f* pMean, Zeq64f* pStdDev) {
    return meanStdDev(pSrc, len, pMean, pStdDev);
}
ZeqStatus zeqsMeanStdDev_16s_Sfs(const Zeq16s* pSrc, int len, Zeq16s* pMean, Zeq16s* pStdDev, int scaleFactor) {
    return meanStdDev(pSrc, len, pMean, pStdDev, scaleFactor);
}
ZeqStatus zeqsMeanStdDev_16s32s_Sfs(const Zeq16s* pSrc, int len, Zeq32s* pMean, Zeq32s* pStdDev, int scaleFactor) {
    return meanStdDev(pSrc, len, pMean, pStdDev, scaleFactor);
}
