// Thresholds on the magnitude of complex elements. The magnitude is not formed: squares are compared.
#include <math.h>

#include "blocks/check.h"
#include "blocks/fpenv.h"
#include "blocks/map.h"
#include "blocks/order.h"
#include "frame/block.h"
#include "frame/threshold.h"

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
        scale = power - Vec<T>{};
        square = level * power * (level * power) - Vec<T>{};
    }

    // The squared magnitude of each element, in the lanes of both its parts.
    ZEQ_INLINE Vec<T> of(Vec<T> z) const {
        z *= scale;
        z *= z;
        return z + exchanged(z);
    }

    // The parts of each element in each other's place.
    static ZEQ_INLINE Vec<T> exchanged(Vec<T> z) {
        if constexpr (sizeof(Real) == 4) return (Vec<T>)_mm_shuffle_ps((__m128)z, (__m128)z, 0xB1);
        else return (Vec<T>)_mm_shuffle_pd((__m128d)z, (__m128d)z, 1);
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

// Squared magnitudes with which single steps of the fast ways below stay in the range of the type.
template <class V> ZEQ_INLINE auto tame(V m) {
    constexpr bool single = sizeof(m[0]) == 4;
    return (m > (single ? 0x1p-60f : 0x1p-500)) & (m < (single ? 0x1p60f : 0x1p500));
}

// The others take a rule for one element: `result` with rule(z) in the elements under the mask.
template <class T, class Mask, class Rule>
__attribute__((noinline)) Vec<T> patched(Vec<T> result, Mask mask, Vec<T> z, Rule rule) {
    T to[lanes<T>], from[lanes<T>];
    store(to, result), store(from, z);
    for (int i = 0; i < lanes<T>; i++)
        if (mask[2 * i]) to[i] = rule(from[i]);
    return load(to);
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

// The square roots of a / b, where the lanes of b come in equal pairs: one root serves both parts.
template <class T> ZEQ_INLINE Wide<T, 2> rootsOfQuotients(Vec<T> a, Wide<T, 2> b) {
    if constexpr (sizeof(Part<T>) == 4) {
        __m128 root = _mm_sqrt_ps((__m128)a / _mm_shuffle_ps((__m128)b.part[0], (__m128)b.part[1], 0x88));
        return {(Vec<T>)_mm_unpacklo_ps(root, root), (Vec<T>)_mm_unpackhi_ps(root, root)};
    } else {
        __m128d root = _mm_sqrt_pd((__m128d)a / _mm_unpacklo_pd((__m128d)b.part[0], (__m128d)b.part[1]));
        return {(Vec<T>)_mm_unpacklo_pd(root, root), (Vec<T>)_mm_unpackhi_pd(root, root)};
    }
}

template <bool greater, class T> requires (sizeof(T) > 4) auto toLevel(Part<T> level) {
    return [level, l = Level<T>(level)](Wide<T, 2> z) {
        Vec<T> a = l.of(z.part[0]), b = l.of(z.part[1]);
        auto aBeyond = greater ? a > l.square : a < l.square, bBeyond = greater ? b > l.square : b < l.square;
        if (!any(aBeyond | bBeyond)) return z;
        auto factor = rootsOfQuotients<T>(l.square, {aBeyond ? a : l.square, bBeyond ? b : l.square});
        Wide<T, 2> scaled = {aBeyond ? z.part[0] * factor.part[0] : z.part[0],
                             bBeyond ? z.part[1] * factor.part[1] : z.part[1]};
        auto aWild = aBeyond & ~tame(a), bWild = bBeyond & ~tame(b);
        if (any(aWild | bWild)) {
            auto rule = [=](T x) {
                return x.re == 0 && x.im == 0 ? T{level, 0} : Direction(x).template withMagnitude<T>(level);
            };
            scaled = {patched<T>(scaled.part[0], aWild, z.part[0], rule),
                      patched<T>(scaled.part[1], bWild, z.part[1], rule)};
        }
        return scaled;
    };
}

// Integer parts are cut toward zero on the way down and go away from zero on the way up, except within
// a hair of an integer.
template <bool greater, class T> requires std::is_same_v<T, Zeq16sc> auto toLevel(Zeq16s level) {
    return [level, l = Level<Zeq16sc>(level), real = splat(Zeq16sc{level, 0})](Vec<Zeq16sc> z) {
        Vec<Zeq32s> m = l.of(z), beyond = greater ? m > l.square : m < l.square;
        if (!any(beyond)) return z;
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

// Level 0 raises nothing: there `zeros` notes the elements that have no inverse, those whose squared
// magnitude is 0 in the precision of the type.
template <class T> auto inverse(Part<T> level, bool raises, __m128i& zeros) {
    constexpr bool single = sizeof(Part<T>) == 4;
    const Vec<T> one = 1 - Vec<T>{}, sign = single ? splat(T{Part<T>(-0.0), 0}) : Vec<T>{};
    // Raised in double precision, a conjugate changes the sign of zeros too.
    const Vec<T> zero = splat(Part<T>(raises && !single ? -0.0 : 0)) - Vec<T>{};
    // A level that is no number raises every single-precision element to it.
    const Vec<T> ofZero = splat(T{1 / level, single && level != level ? level : 0});
    return [=, &zeros, l = Level<T>(raises ? level : 1)](Vec<T> z) {
        Vec<T> m = l.of(z), size = m;
        auto isZero = raises ? (z == 0) & (Level<T>::exchanged(z) == 0) : m == 0;
        auto raised = single ? ~(m >= l.square) : m < l.square;
        if (raises) {
            Vec<T> product = m * l.square;
            size = raised ? (single ? (Vec<T>)_mm_sqrt_ps((__m128)product) : (Vec<T>)_mm_sqrt_pd((__m128d)product)) : m;
        }
        Vec<T> conjugate = (Vec<T>)_mm_blend_epi16((__m128i)z, (__m128i)(zero - z), single ? 0xCC : 0xF0);
        Vec<T> result = conjugate * l.scale * (one / size) * l.scale;
        auto wild = ~isZero & ~tame(m);
        if (any(wild)) {
            if (raises) result = patched<T>(result, wild & raised, conjugate, [=](T x) {
                return Direction(x).template withMagnitude<T>(1 / (double)level);
            });
            result = patched<T>(result, raises ? wild & ~raised : wild, conjugate, [](T x) {
                Direction way(x);
                return way.template withMagnitude<T>(way.inverseSize);
            });
        }
        if (!raises) zeros |= (__m128i)isZero;
        return pick(isZero, (Vec<T>)((__m128i)ofZero | ((__m128i)z & (__m128i)sign)), result);
    };
}

// ---- The checks --------------------------------------------------------------------------------

template <class T, class Rule> ZeqStatus replace(const T* src, T* dst, int len, Part<T> level, Rule rule) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(!(level < 0), ZEQ_ERR_NEGATIVE_LEVEL);
    // The squares of elements far from the level leave the range; that is no exception for the caller.
    ControlScope quiet(allMasked, allMasked);
    if constexpr (std::is_invocable_v<Rule, Wide<T, 2>>) mapBy<2 * lanes<T>>(dst, len, rule, src);
    else map(dst, len, rule, src);
    return ZEQ_OK;
}

template <class T> ZeqStatus belowValue(const T* src, T* dst, int len, Part<T> level, T value) {
    return replace(src, dst, len, level, belowTo<T>(level, value));
}
template <class T> ZeqStatus aboveValue(const T* src, T* dst, int len, Part<T> level, T value) {
    return replace(src, dst, len, level, aboveTo<T>(level, value));
}

template <bool greater, class T> ZeqStatus limit(const T* src, T* dst, int len, Part<T> level) {
    if (level != 0) return replace(src, dst, len, level, toLevel<greater, T>(level));
    // No magnitude lies below 0, and all that is not above it is 0, whatever the element was.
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
    // Double-precision levels whose inverse is infinite count as 0.
    bool raises = sizeof(T) == 8 ? level != 0 : !(level < Part<T>(0x1p-1042));
    __m128i zeros = _mm_setzero_si128();
    map(dst, len, inverse<T>(raises ? level : 0, raises, zeros), src);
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
