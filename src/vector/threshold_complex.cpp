// Thresholds on the magnitude of complex elements. The magnitude is not formed: squares are compared.
#include <math.h>

#include "blocks/bytes.h"
#include "blocks/check.h"
#include "blocks/fpenv.h"
#include "blocks/lanes.h"
#include "blocks/map.h"
#include "blocks/order.h"
#include "blocks/parts.h"
#include "vector/threshold.h"

namespace {

using namespace zeq;

// ---- Squared magnitudes ------------------------------------------------------------------------

// A level and the elements compared with it, both in a measure in which the level lies near 1, so that
// its square and those of elements anywhere near it stay in the range of the type. The measure is a
// power of two and changes no rounding.
template <class T> struct Level {
    using Real = Part<T>;
    Vec<T> scale, square;

    explicit Level(Real level) {
        constexpr int mantissaBits = sizeof(Real) == 4 ? 23 : 52, exponentMask = sizeof(Real) == 4 ? 255 : 2047;
        using Word = std::conditional_t<sizeof(Real) == 4, Zeq32u, Zeq64u>;
        int exponent = int(bits<Word>(level) >> mantissaBits) & exponentMask;
        Real power = bits<Real>(Word(std::max(exponentMask - 1 - exponent, 1)) << mantissaBits);
        scale = splat(power);
        square = splat(level * power * (level * power));
    }

    // The squared magnitude of each element, in the lanes of both its parts.
    ZEQ_INLINE Vec<T> of(Vec<T> z) const {
        z *= scale;
        z *= z;
        return z + swapParts(z);
    }

    // The same for elements taken apart.
    ZEQ_INLINE Vec<T> of(Parts<Real> z) const {
        z = {z.re * scale, z.im * scale};
        return z.re * z.re + z.im * z.im;
    }
};

// Exact integers, one less than the square: that of (-32768, -32768) is 2^31.
template <> struct Level<Zeq16sc> {
    Vec<Zeq32s> square;
    explicit Level(Zeq16s level) : square(splat(level * level - 1)) {}
    ZEQ_INLINE Vec<Zeq32s> of(Vec<Zeq16sc> z) const {
        return (Vec<Zeq32s>)((Vec<Zeq32u>)_mm_madd_epi16((__m128i)z, (__m128i)z) - 1);
    }
};

// ---- To a value --------------------------------------------------------------------------------

template <class T> auto belowTo(Part<T> level, T value) {
    return [l = Level<T>(level), v = splat(value)](Vec<T> z) { return pick(l.of(z) < l.square, v, z); };
}
template <class T> auto aboveTo(Part<T> level, T value) {
    return [l = Level<T>(level), v = splat(value)](Vec<T> z) { return pick(l.of(z) <= l.square, z, v); };
}

// ---- To a level, with the same phase -----------------------------------------------------------

// Two registers of elements, which are one of real and one of imaginary parts when taken apart.
template <class T> using Pair = Wide<T, 2>;

// Squared magnitudes with which single steps of the fast ways below would leave the range of the type, or come
// near it. The bits of floats are moved so that the tame ones begin at the lowest integer: one comparison tells.
ZEQ_INLINE Vec<Zeq32s> isWild(Vec<Zeq32f> m) {
    constexpr Zeq32u sign = 1u << 31, least = (127 - 60) << 23, most = (127 + 60) << 23;    // 2^-60 and 2^60
    Vec<Zeq32s> last = splat(Zeq32s(sign + (most - least - 2)));
    __asm__("" : "+x"(last));       // or the compiler takes two steps for the comparison
    return (Vec<Zeq32s>)((Vec<Zeq32u>)m + (sign - least - 1)) > last;
}
ZEQ_INLINE Vec<Zeq64s> isWild(Vec<Zeq64f> m) { return ~((m > 0x1p-500) & (m < 0x1p500)); }

// The others take a rule for one element: `result` with rule(z) in the elements under the mask.
template <class T, class Rule>
__attribute__((noinline)) Pair<T> patched(Pair<T> result, __m128i mask, Pair<T> z, Rule rule) {
    constexpr int N = 2 * lanes<T>;
    T to[N], from[N];
    storeGroup<N>(to, result), storeGroup<N>(from, z);
    for (int i = 0; i < N; i++)
        if (_mm_movemask_epi8(mask) >> i * sizeof(Part<T>) & 1) to[i] = rule(from[i]);
    return loadGroup<N>(to);
}

// Any element but zero as a direction, which has the magnitude 1, and the inverse of its own magnitude.
struct Direction {
    double re, im, inverseSize;

    template <class T> explicit Direction(T z) {
        // Quotients have squares in range. An infinite part leaves nothing of a finite one.
        double most = std::max(fabs(z.re), fabs(z.im));
        auto quotient = [=](double x) { return fabs(x) == most ? copysign(1, x) : x / most; };
        re = quotient(z.re), im = quotient(z.im);
        double root = sqrt(re * re + im * im);
        re /= root, im /= root, inverseSize = 1 / root / most;
    }
    template <class T> T withMagnitude(double size) const {
        auto part = [=](double x) { return Part<T>(x == 0 && isinf(size) ? x : x * size); };
        return {part(re), part(im)};
    }
};

template <bool greater, class T> requires (sizeof(T) > 4) auto toLevel(Part<T> level) {
    return [level, l = Level<T>(level)](Pair<T> z) {
        auto [re, im] = split(z);
        Vec<T> m = l.of({re, im});
        auto beyond = greater ? m > l.square : m < l.square;
        if (!any(beyond)) return z;
        Vec<T> factor = root(l.square / (beyond ? m : l.square));
        Parts<Part<T>> scaled = {beyond ? re * factor : re, beyond ? im * factor : im};
        auto wild = beyond & isWild(m);
        if (!any(wild)) return join(scaled.re, scaled.im);
        auto zero = wild & (re == 0) & (im == 0);
        Pair<T> result = join(zero ? splat(level) : scaled.re, zero ? Vec<T>{} : scaled.im);
        if (!any(wild & ~zero)) return result;
        return patched<T>(result, (__m128i)(wild & ~zero), join(re, im), [=](T x) {
            return Direction(x).template withMagnitude<T>(level);
        });
    };
}

// Integer parts are cut toward zero on the way down and go away from zero on the way up, except within
// a hair of an integer.
template <bool greater, class T> requires std::is_same_v<T, Zeq16sc> auto toLevel(Zeq16s level) {
    return [level, l = Level<Zeq16sc>(level), real = splat(Zeq16sc{level, 0})](Vec<Zeq16sc> z) {
        Vec<Zeq32s> m = l.of(z), beyond = greater ? m > l.square : m < l.square;
        if (!any(beyond)) return z;
        __asm__("" : "+x"(beyond));     // or it is put aside before the question
        const __m128d square = _mm_set1_pd(level * level), one = _mm_set1_pd(1);
        const __m128d bias = _mm_set1_pd(greater ? 1.25e-11 : 0.9999999999582077);
        // Two elements: their squared magnitudes less 1, and their parts.
        auto scaled = [=](__m128i squares, __m128i parts) {
            __m128d factor = _mm_sqrt_pd(square / _mm_max_pd(_mm_cvtepi32_pd(squares) + one, one));
            __m128i size = _mm_abs_epi32(parts);
            __m128i first = _mm_cvttpd_epi32(_mm_cvtepi32_pd(size) * _mm_unpacklo_pd(factor, factor) + bias);
            __m128i second = _mm_cvttpd_epi32(
                _mm_cvtepi32_pd(_mm_srli_si128(size, 8)) * _mm_unpackhi_pd(factor, factor) + bias);
            __m128i both = _mm_min_epi32(_mm_unpacklo_epi64(first, second), _mm_set1_epi32(32767));
            return _mm_sign_epi32(both, parts);
        };
        __m128i low = scaled((__m128i)m, _mm_cvtepi16_epi32((__m128i)z));
        __m128i high = scaled(_mm_srli_si128((__m128i)m, 8), _mm_cvtepi16_epi32(_mm_srli_si128((__m128i)z, 8)));
        return pick(beyond, pick(m < 0, real, (Vec<Zeq16sc>)_mm_packs_epi32(low, high)), z);
    };
}

// ---- To a level, then inverted -----------------------------------------------------------------

// The inverse of the level stands for that of a zero, whose sign decides in single precision only.
template <class T> ZEQ_INLINE Vec<T> inverseOfZero(Vec<T> zero, Part<T> inverseLevel) {
    __m128i sign = (__m128i)zero & (__m128i)splat(Part<T>(sizeof(T) == 8 ? -0.0 : 0));
    return (Vec<T>)((__m128i)splat(inverseLevel) | sign);
}

// Level 0 raises nothing. `zeros` notes the elements that have no inverse.
template <class T> auto reciprocal(__m128i& zeros) {
    return [&zeros](Pair<T> z) {
        auto [re, im] = split(z);
        Vec<T> m = re * re + im * im, inverse = 1 / m;
        Parts<Part<T>> inverted = {re * inverse, (0 - im) * inverse};
        auto wild = isWild(m);
        if (!any(wild)) return join(inverted.re, inverted.im);
        auto zero = (re == 0) & (im == 0);      // which a square of 0 alone doesn't tell
        zeros |= (__m128i)zero;
        Vec<T> infinite = inverseOfZero<T>(re, INFINITY);
        Pair<T> result = join(zero ? infinite : inverted.re, zero ? Vec<T>{} : inverted.im);
        if (!any(wild & ~zero)) return result;
        return patched<T>(result, (__m128i)(wild & ~zero), join(re, im), [](T x) {
            Direction way(T{x.re, 0 - x.im});
            return way.template withMagnitude<T>(way.inverseSize);
        });
    };
}

template <class T> auto raisedReciprocal(Part<T> level) {
    constexpr bool single = sizeof(Part<T>) == 4;
    // A double-precision conjugate changes the sign of zeros too.
    constexpr Part<T> none = single ? 0 : -0.0;
    return [=, l = Level<T>(level)](Pair<T> z) {
        auto [re, im] = split(z);
        Vec<T> m = l.of({re, im}), size = m;
        // A level that is no number raises every single-precision element to it.
        auto raised = single ? ~(m >= l.square) : m < l.square;
        if (any(raised)) size = raised ? root(m * l.square) : m;
        Vec<T> inverse = 1 / size;
        Parts<Part<T>> scaled = {re * l.scale * inverse * l.scale,
                                 (none - im) * l.scale * inverse * l.scale};
        auto wild = isWild(m);
        if (!any(wild)) return join(scaled.re, scaled.im);
        auto zero = (re == 0) & (im == 0);
        Pair<T> result = join(zero ? inverseOfZero<T>(re, 1 / level) : scaled.re,
                              zero ? splat(single && level != level ? level : 0) : scaled.im);
        if (!any(wild & ~zero)) return result;
        auto rule = [=](bool isRaised) {
            return [=](T x) {
                Direction way(T{x.re, none - x.im});
                return way.template withMagnitude<T>(isRaised ? 1 / (double)level : way.inverseSize);
            };
        };
        result = patched<T>(result, (__m128i)(wild & raised & ~zero), join(re, im), rule(true));
        return patched<T>(result, (__m128i)(wild & ~raised & ~zero), join(re, im), rule(false));
    };
}

// ---- The checks --------------------------------------------------------------------------------

template <class T, class Rule>
ZEQ_INLINE ZeqStatus replace(const T* src, T* dst, int len, Part<T> level, Rule rule) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(!(level < 0), ZEQ_ERR_NEGATIVE_LEVEL);
    // The squares of elements far from the level leave the range; that is no exception for the caller.
    ControlScope quiet(allMasked, allMasked);
    if constexpr (std::is_invocable_v<Rule, Pair<T>>) mapBy<2 * lanes<T>>(dst, len, rule, src);
    else map(dst, len, rule, src);
    return ZEQ_OK;
}

template <class T> ZEQ_INLINE ZeqStatus belowValue(const T* src, T* dst, int len, Part<T> level, T value) {
    return replace(src, dst, len, level, belowTo<T>(level, value));
}
template <class T> ZEQ_INLINE ZeqStatus aboveValue(const T* src, T* dst, int len, Part<T> level, T value) {
    return replace(src, dst, len, level, aboveTo<T>(level, value));
}

template <bool greater, class T> ZeqStatus limit(const T* src, T* dst, int len, Part<T> level) {
    if (level != 0) return replace(src, dst, len, level, toLevel<greater, T>(level));
    // No magnitude lies below 0, and where none may lie above it, nothing but 0 is left.
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    if (greater) SetFill(__m128i{}, dst, len * sizeof(T));
    else MoveBytes(src, dst, len * sizeof(T));
    return ZEQ_OK;
}
template <class T> ZeqStatus beyond(const T* src, T* dst, int len, Part<T> level, ZeqCmpOp relOp) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(relOp == ZEQ_CMP_LESS || relOp == ZEQ_CMP_GREATER, ZEQ_ERR_VALUE);
    return relOp == ZEQ_CMP_LESS ? limit<false>(src, dst, len, level) : limit<true>(src, dst, len, level);
}

template <class T> ZeqStatus inverse(const T* src, T* dst, int len, Part<T> level) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(!(level < 0), ZEQ_ERR_NEGATIVE_LEVEL);
    MxcsrScope quiet(allMasked, allMasked);
    __m128i zeros = _mm_setzero_si128();
    // Double-precision levels below 2^-1042 count as 0. Their inverse is infinite.
    bool raisesNone = level == 0;
    if constexpr (sizeof(T) == 16) raisesNone = bits<Zeq64u>(level) << 1 >> 33 == 0;
    constexpr int N = 2 * lanes<T>;
    if (raisesNone) mapBy<N>(dst, len, reciprocal<T>(zeros), src);
    else mapBy<N>(dst, len, raisedReciprocal<T>(level), src);
    return any(zeros) ? ZEQ_WARN_INVERSE_OF_ZERO : ZEQ_OK;
}

}  // namespace

#define THRESHOLDS(T)                                          \
    ZEQ_LEVEL_RELATION(zeqsThreshold_##T, Zeq##T, beyond)      \
    ZEQ_LEVEL(zeqsThreshold_LT_##T, Zeq##T, limit<false>)      \
    ZEQ_LEVEL(zeqsThreshold_GT_##T, Zeq##T, limit<true>)       \
    ZEQ_LEVEL_VALUE(zeqsThreshold_LTVal_##T, Zeq##T, belowValue) \
    ZEQ_LEVEL_VALUE(zeqsThreshold_GTVal_##T, Zeq##T, aboveValue)

THRESHOLDS(16sc)
THRESHOLDS(32fc)
THRESHOLDS(64fc)

ZEQ_LEVEL(zeqsThreshold_LTInv_32fc, Zeq32fc, inverse)
ZEQ_LEVEL(zeqsThreshold_LTInv_64fc, Zeq64fc, inverse)
