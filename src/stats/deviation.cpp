// Standard deviations, alone and with the mean, from the sum of the elements and the sum of their squares.
#include "blocks/lanes.h"
#include "stats/sums.h"

namespace {

using namespace zeq;

// What is known of n elements: their sum, and n times the sum of their squared distances from the mean.
struct Spread {
    double n, sum, squares;

    // Of the elements of both.
    ZEQ_INLINE Spread operator+(const Spread& s) const {
        if (n == 0) return s;
        const double all = n + s.n, apart = sum / n - s.sum / s.n;
        return {all, sum + s.sum, all * (squares / n + s.squares / s.n) + apart * apart * n * s.n};
    }
};

ZEQ_INLINE bool isFinite(double x) { return __builtin_fabs(x) <= std::numeric_limits<double>::max(); }

// ---- Floats ------------------------------------------------------------------------------------

// The sums of the elements and of their squares.
struct Sums {
    double elements, squares;
    ZEQ_INLINE Sums operator+(const Sums& s) const { return {elements + s.elements, squares + s.squares}; }
    ZEQ_INLINE double spread(double n) const { return n * squares - elements * elements; }
    // Whether the squares have cancelled out but for less than this share of them.
    ZEQ_INLINE bool lackDigits(double n, double least) const { return spread(n) < n * squares * least; }
};

// Two registers come together before they meet the sums, as those have to wait for themselves.
template <class F> struct SumLanes {
    Vec<F> elements, squares;
    ZEQ_INLINE SumLanes operator+(const Wide<F, 2>& x) const {
        Vec<F> a = x.part[0], b = x.part[1];
        return {elements + (a + b), squares + (a * a + b * b)};
    }
    ZEQ_INLINE SumLanes operator+(const SumLanes& s) const { return {elements + s.elements, squares + s.squares}; }
};

// Of the values that a rule makes of the elements, in the precision of F.
template <class F, class T, class Rule> ZEQ_INLINE Sums sums(const T* src, int len, Rule rule) {
    SumLanes<F> all = fold<2 * lanes<F>, Rest::zeros, 2>(len, SumLanes<F>{}, [=](SumLanes<F> sums, const auto& x) {
        Wide<F, 2> y;
        if constexpr (std::is_same_v<F, T>) y = x;
        else y = widen(x);
        return sums + Wide<F, 2>{rule(y.part[0]), rule(y.part[1])};
    }, plus, src);
    return {total<F>(all.elements)[0], total<F>(all.squares)[0]};
}

template <class F, class T> ZEQ_INLINE Sums sums(const T* src, int len) {
    return sums<F>(src, len, [](Vec<F> x) { return x; });
}

// Seen from elsewhere than 0.
template <class F, class T> __attribute__((noinline, regparm(3))) Sums sumsFrom(F middle, const T* src, int len) {
    const int whole = len & -(2 * lanes<F>);
    Sums all = sums<F>(src, whole, [=](Vec<F> x) { return x - middle; });
    for (int i = whole; i < len; i++) {
        double x = get(src + i) - middle;
        all.elements += x, all.squares += x * x;
    }
    return all;
}

// Far from 0, the squares have no digits left for the spread. So a vector is taken in parts, and one that leaves the
// sums without them is taken once more, seen from its mean, as those behind it are from then on. The first part is
// short, for that is where most vectors show where they lie. F is the precision of the sums.
template <class F, class T> ZEQ_INLINE Spread spread(const T* src, int len) {
    constexpr double least = sizeof(F) == 4 ? 0x1p-3 : sizeof(T) == 4 ? 0x1p-20 : 0x1p-6;  // share of the squares
    Spread before{};                            // of the parts that were seen from elsewhere
    Sums all{};                                 // of the n elements behind them
    double n = 0;
    F middle = 0;                               // where all sums count from, or two close means would lose their digits
    auto together = [&] { return n > 0 ? before + Spread{n, all.elements, all.spread(n)} : before; };
    for (int most = 64; len > 0; most = 1024) {
        const int count = std::min(len, most);
        Sums part = middle == 0 ? sums<F>(src, count) : sumsFrom(middle, src, count);
        Sums next = all + part;
        // Quiet parts behind loud ones lack digits only when judged alone. They may lack twice as many, or whatever
        // drifts would be taken twice.
        if (next.lackDigits(n + count, least) || part.lackDigits(count, least * least)) [[unlikely]] {
            const F from = middle;
            middle += F(part.elements / count);
            before = together();
            before.sum -= before.n * ((double)middle - from);
            next = sumsFrom(middle, src, count), n = 0;
        }
        all = next, n += count;
        src += count, len -= count;
    }
    Spread whole = together();
    whole.sum += whole.n * middle;
    return whole;
}

ZEQ_INLINE Spread spread(const Zeq64f* src, int len) { return spread<double>(src, len); }
ZEQ_INLINE Spread spread(const Zeq32f* src, int len, ZeqHint hint = ZEQ_HINT_ACCURATE) {
    if (hint == ZEQ_HINT_FAST) {
        Spread all = spread<float>(src, len);
        if (isFinite(all.squares)) return all;      // singles may hold the elements, but not their squares
    }
    return spread<double>(src, len);
}

// ---- 16-bit integers ---------------------------------------------------------------------------

// Exact. So many of them add up without leaving 32 bits; of squares, only two do.
ZEQ_INLINE Spread spread(const Zeq16s* src, int len) {
    struct Lanes {
        Vec<Zeq32s> elements;
        Vec<Zeq64u> squares;
        Lanes operator+(const Lanes& s) const { return {elements + s.elements, squares + s.squares}; }
    };
    Vec<double> elements{};
    Vec<Zeq64u> squares{};
    inParts<65536>(len, [&](int count, const Zeq16s* part) {
        Lanes lanes = fold<8, Rest::zeros, 2>(count, Lanes{}, [](Lanes sums, auto x) {
            __m128i v = (__m128i)x;
            __m128i pairs = _mm_madd_epi16(v, _mm_set1_epi16(1)), squares = _mm_madd_epi16(v, v);
            return sums + Lanes{(Vec<Zeq32s>)pairs, halves((Vec<Zeq32u>)squares)};
        }, plus, part);
        elements += _mm_cvtepi32_pd((__m128i)total<Zeq32s>(lanes.elements)), squares += total<Zeq64u>(lanes.squares);
    }, src);
    const Sums exact = {elements[0], rounded<double>((Vec<Zeq64s>)squares)};
    return {(double)len, exact.elements, exact.spread(len)};
}

// ---- What they give ----------------------------------------------------------------------------

// Rounding can make a spread negative, which gives 0. So do infinite elements, and NaNs but for positive ones
// among singles; squares of finite elements beyond the range give infinity.
template <class T> ZEQ_INLINE double deviation(const Spread& all) {
    if (isFinite(all.squares)) [[likely]]
        return all.squares > 0 ? root(splat(all.squares / (all.n * (all.n - 1))))[0] : 0;
    if (isFinite(all.sum)) return std::numeric_limits<double>::infinity();
    return std::is_same_v<T, Zeq32f> && !__builtin_signbit(all.sum) && all.sum != all.sum ? all.sum : 0;
}

template <class R> ZEQ_INLINE void deliver(double x, R* result, int scaleFactor) {
    if constexpr (std::is_floating_point_v<R>) put(result, (R)x);
    else putRounded(result, splat(x * scaling(scaleFactor, -64, 1000)));
}

template <class T, class R, class... Hint>
ZEQ_INLINE ZeqStatus stdDev(const T* src, int len, R* stdDev, int scaleFactor = 0, Hint... hint) {
    ZEQ_REQUIRE_VECTORS(len, src, single(stdDev));
    ZEQ_REQUIRE(len >= 2, ZEQ_ERR_LENGTH);
    deliver(deviation<T>(spread(src, len, hint...)), stdDev, scaleFactor);
    return ZEQ_OK;
}

template <class T, class R> ZeqStatus meanStdDev(const T* src, int len, R* mean, R* stdDev, int scaleFactor = 0) {
    ZEQ_REQUIRE_VECTORS(len, src, single(mean), single(stdDev));
    ZEQ_REQUIRE(len >= 2, ZEQ_ERR_LENGTH);
    const Spread all = spread(src, len);
    deliver(all.sum / len, mean, scaleFactor);
    deliver(deviation<T>(all), stdDev, scaleFactor);
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsStdDev_32f(const Zeq32f* pSrc, int len, Zeq32f* pStdDev, ZeqHint hint) {
    return stdDev(pSrc, len, pStdDev, 0, hint);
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
