// Norms of 16-bit integers and of the difference of two vectors of them: exact before they are rounded.
#include "stats/extrema.h"
#include "stats/sums.h"

namespace {

using namespace zeq;

// ---- What a norm takes of an element -----------------------------------------------------------

// How far an element is from 0, or from another one. That fills all bits.
ZEQ_INLINE Vec<Zeq16u> distance(Vec<Zeq16s> x) { return (Vec<Zeq16u>)_mm_abs_epi16((__m128i)x); }
// The order is found among signed values, but the subtraction is unsigned, so it holds even where
// the difference leaves the signed range: 32767 and -32768 give 0x7FFF - 0x8000 = 0xFFFF, which is
// 65535.
ZEQ_INLINE Vec<Zeq16u> distance(Vec<Zeq16s> a, Vec<Zeq16s> b) {
    return (Vec<Zeq16u>)larger(a, b) - (Vec<Zeq16u>)smaller(a, b);
}

// ---- The exact norms ---------------------------------------------------------------------------

ZEQ_INLINE Vec<Zeq64s> wide(Vec<Zeq32u> x) { return (Vec<Zeq64s>)_mm_cvtepu32_epi64((__m128i)x); }

template <class... S> ZEQ_INLINE Vec<Zeq64s> Inf(int len, const S*... src) {
    // The unsigned 16-bit maximum becomes an int without a sign and then the lowest 32 bits of a
    // register that is 0 elsewhere. So 65535 reads as 65535 in the 64-bit lane too, the form that
    // the other norms return.
    return (Vec<Zeq64s>)_mm_cvtsi32_si128(across(fold<8>(len, Vec<Zeq16u>{}, [](auto most, auto... x) {
        return larger(most, distance(x...));
    }, Max, src...), Max));
}

// So many distances add up within 32 bits.
template <class... S> ZEQ_INLINE Vec<Zeq64s> L1(int len, const S*... src) {
    Vec<Zeq64s> sum{};
    // At most 65536 * 65535 = 4294901760 comes together in a part, just below 2^32. The 32-bit sum
    // of each part is widened without a sign before it joins the 64-bit one.
    inParts<65536>(len, [&](int count, auto... part) {
        sum += wide(sumOf<Zeq32u, 8>(count, [](auto... x) { return halves(distance(x...)); }, part...));
    }, src...);
    return sum;
}

// Two squares fit into 32 bits.
ZEQ_INLINE Vec<Zeq64s> L2Sqr(int len, const Zeq16s* src) {
    // Two elements of -32768 give 2^30 + 2^30 = 2^31, which would be negative as a signed 32-bit
    // integer. Hence the cast to unsigned before `halves` brings the sums to 64 bits.
    return (Vec<Zeq64s>)sumOf<Zeq64u, 8>(len, [](auto x) {
        return halves((Vec<Zeq32u>)_mm_madd_epi16((__m128i)x, (__m128i)x));
    }, src);
}

// Those of differences don't: their lower and their upper halves add up apart.
ZEQ_INLINE Vec<Zeq64s> L2Sqr(int len, const Zeq16s* src1, const Zeq16s* src2) {
    struct Sums {
        Vec<Zeq32u> low, high;
        Sums operator+(const Sums& s) const { return {low + s.low, high + s.high}; }
    };
    Vec<Zeq64s> sum{};
    inParts<65536>(len, [&](int count, auto... part) {
        Sums sums = fold<8, Rest::zeros, 2>(count, Sums{}, [](Sums sums, auto... x) {
            // A distance can reach 65535, which a signed multiplication would take for -1. The
            // lower half of a product is the same either way, but the upper one needs the unsigned
            // form: 65535 squared is 4294836225, with 65534 above and 1 below.
            __m128i d = (__m128i)distance(x...), low = _mm_mullo_epi16(d, d), high = _mm_mulhi_epu16(d, d);
            return sums + Sums{halves((Vec<Zeq16u>)low), halves((Vec<Zeq16u>)high)};
        }, plus, part...);
        // Each half is at most 65535, so 65536 of them stay within 32 bits. The upper sum has to
        // be widened before the shift, or its top bits would be lost. For a single distance of
        // 65535 this gives 65534 * 65536 + 1 = 4294836225 again.
        sum += wide(total<Zeq32u>(sums.low)) + (wide(total<Zeq32u>(sums.high)) << 16);
    }, src1, src2);
    return sum;
}

// ---- Their results -----------------------------------------------------------------------------

ZEQ_INLINE void deliver(Vec<Zeq64s> norm, Zeq32f* result) { put(result, rounded<Zeq32f>(norm)); }

// Scaled results are rounded towards zero.
template <class R> ZEQ_INLINE void deliver(Vec<Zeq64s> norm, R* result, int scaleFactor) {
    putScaled<ZEQ_ROUND_ZERO>(result, norm, scaleFactor);
}

// Up to here the sum of squares is an exact integer; it is rounded to double once, and then the
// root is taken.
ZEQ_INLINE double rootOf(Vec<Zeq64s> norm) { return root(splat(rounded<double>(norm)))[0]; }
ZEQ_INLINE void deliverRoot(Vec<Zeq64s> norm, Zeq32f* result) { put(result, (Zeq32f)rootOf(norm)); }
ZEQ_INLINE void deliverRoot(Vec<Zeq64s> norm, Zeq32s* result, int scaleFactor) {
    // A root is never negative, so only the upper end needs a limit. It has to apply before the
    // cast, as a double beyond the range of an int has no defined conversion. The cast drops the
    // fraction: 2.75 gives 2.
    put(result, (Zeq32s)std::min(rootOf(norm) * scaling(scaleFactor, -32, 64), 0x1p31 - 1));
}

}  // namespace

#define NORM(name, R, norm, deliver)                                                                         \
    ZeqStatus zeqsNorm_##name(const Zeq16s* pSrc, int len, Zeq##R* pNorm) {                                  \
        ZEQ_REQUIRE_VECTORS(len, pSrc, single(pNorm));                                                       \
        return deliver(norm(len, pSrc), pNorm), ZEQ_OK;                                                      \
    }                                                                                                        \
    ZeqStatus zeqsNormDiff_##name(const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq##R* pNorm) {        \
        ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, single(pNorm));                                               \
        return deliver(norm(len, pSrc1, pSrc2), pNorm), ZEQ_OK;                                              \
    }
#define NORM_SCALED(name, R, norm, deliver)                                                                  \
    ZeqStatus zeqsNorm_##name##_Sfs(const Zeq16s* pSrc, int len, Zeq##R* pNorm, int scaleFactor) {           \
        ZEQ_REQUIRE_VECTORS(len, pSrc, single(pNorm));                                                       \
        return deliver(norm(len, pSrc), pNorm, scaleFactor), ZEQ_OK;                                         \
    }                                                                                                        \
    ZeqStatus zeqsNormDiff_##name##_Sfs(const Zeq16s* pSrc1, const Zeq16s* pSrc2, int len, Zeq##R* pNorm,    \
                                        int scaleFactor) {                                                   \
        ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, single(pNorm));                                               \
        return deliver(norm(len, pSrc1, pSrc2), pNorm, scaleFactor), ZEQ_OK;                                 \
    }

// The L2 norms share their exact sum with L2Sqr and differ only in how it is delivered:
// `deliverRoot` takes the root, while `deliver` scales the sum itself.
NORM(Inf_16s32f, 32f, Inf, deliver)      NORM_SCALED(Inf_16s32s, 32s, Inf, deliver)
NORM(L1_16s32f, 32f, L1, deliver)        NORM_SCALED(L1_16s32s, 32s, L1, deliver)
NORM(L2_16s32f, 32f, L2Sqr, deliverRoot) NORM_SCALED(L2_16s32s, 32s, L2Sqr, deliverRoot)
NORM_SCALED(L1_16s64s, 64s, L1, deliver) NORM_SCALED(L2Sqr_16s64s, 64s, L2Sqr, deliver)
