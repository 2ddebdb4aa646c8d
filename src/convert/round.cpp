// Conversions of floating-point values to integers: times 2^-scaleFactor, rounded, saturated.
#include <limits.h>

#include "blocks/cast.h"
#include "blocks/check.h"
#include "blocks/fpenv.h"
#include "blocks/lanes.h"
#include "blocks/map.h"

namespace {

using namespace zeq;

// What a NaN gives. It differs between functions, and callers may rely on each.
enum Nan { Zero, Lowest, Highest, BySign };

// ---- One register ------------------------------------------------------------------------------
// Toward zero is a matter of the instruction. To nearest, rounding is that of the control word, which the callers
// below set.

template <ZeqRoundMode mode> ZEQ_INLINE __m128i whole(Vec<Zeq32f> v) {
    return mode == ZEQ_ROUND_NEAR ? _mm_cvtps_epi32((__m128)v) : _mm_cvttps_epi32((__m128)v);
}
template <ZeqRoundMode mode> ZEQ_INLINE __m128i whole(Vec<Zeq64f> v) {
    return mode == ZEQ_ROUND_NEAR ? _mm_cvtpd_epi32((__m128d)v) : _mm_cvttpd_epi32((__m128d)v);
}

// Where v is the limit, a positive number, or more. A NaN is so high where its sign counts and is clear.
template <Nan nan, class F> ZEQ_INLINE auto reaches(Vec<F> v, F limit) {
    using Bits = Vec<std::conditional_t<sizeof(F) == 4, Zeq32s, Zeq64s>>;
    if constexpr (nan == BySign) return (Bits)v >= (Bits)splat(limit);
    else return v >= splat(limit);
}

// The processor turns whatever has no room in 32 bits, and every NaN, into the lowest integer. That suits
// what is too low. What is too high is held back before, or mended behind where no float is the bound.
template <class D, Nan nan, ZeqRoundMode mode, class F> ZEQ_INLINE __m128i toIntegers(Vec<F> v) {
    if constexpr (nan == Zero && bottom<D> != 0) v = where(v == v, v);
    if constexpr (sizeof(F) == 4 && std::is_same_v<D, Zeq32s>)
        return whole<mode>(v) ^ (__m128i)reaches<nan, F>(v, 0x1p31f);
    else {
        const Vec<F> most = splat(F(top<D>));
        return whole<mode>(nan == Highest ? smaller(v, most) : smaller(most, v));
    }
}

// The same for 64 bits, which the processor has no instruction for.
template <Nan nan, ZeqRoundMode mode> ZEQ_INLINE Vec<Zeq64s> toLongIntegers(Vec<Zeq64f> v) {
    constexpr int direction = mode == ZEQ_ROUND_NEAR ? _MM_FROUND_CUR_DIRECTION : _MM_FROUND_TO_ZERO;
    __m128d whole = _mm_round_pd((__m128d)larger(v, splat(-0x1p63)), direction);
    // Up to 2^51 the integer shows in the lowest bits of a sum.
    const Vec<Zeq64f> shifter = splat(0x1.8p52);
    if (all(absolute(v) < 0x1p51)) [[likely]]
        return (Vec<Zeq64s>)((Vec<Zeq64f>)whole + shifter) - (Vec<Zeq64s>)shifter;
    // Beyond, a signed upper and an unsigned lower half are exact.
    __m128d upper = _mm_floor_pd(whole * 0x1p-32), lower = whole - upper * 0x1p32;
    __m128i spread = _mm_shuffle_epi32(_mm_cvttpd_epi32(upper), 0x50);
    __m128i halves = _mm_blend_epi16((__m128i)(lower + 0x1p52), spread, 0xCC);
    return reaches<nan, Zeq64f>(v, 0x1p63) ? splat(highest<Zeq64s>) : (Vec<Zeq64s>)halves;
}

// ---- Groups of them ----------------------------------------------------------------------------

template <class F, int n> ZEQ_INLINE bool anyNan(const Wide<F, n>& group) {
    auto either = [](Vec<F> a, Vec<F> b) __attribute__((always_inline)) {
        if constexpr (sizeof(F) == 4) return (__m128i)_mm_cmpunord_ps((__m128)a, (__m128)b);
        else return (__m128i)_mm_cmpunord_pd((__m128d)a, (__m128d)b);
    };
    __m128i found = either(group.part[0], group.part[1]);
    for (int i = 2; i < n; i += 2) found |= either(group.part[i], group.part[i + 1]);
    return any(found);
}

// Elements a step: as many as fill a register, from four registers at most.
template <class F, class D> constexpr int step = is24Bit<D> ? 4 : std::min(lanes<D>, 4 * lanes<F>);

template <class D, Nan nan, ZeqRoundMode mode, class F, class Scale> struct Rounded {
    static constexpr bool away = mode == ZEQ_ROUND_AWAY;
    Scale scale;
    Vec<F> half;    // what takes halves away from zero, where the sum is cut

    // The k-th register of the group, ready to lose its fraction.
    template <class G> ZEQ_INLINE Vec<F> part(const G& group, int k) const {
        Vec<F> v;
        if constexpr (requires { group.part; }) v = scale(group.part[k]);
        else v = scale(group);
        return away ? v + withSignOf(v, half) : v;
    }

    // The k-th four elements.
    template <class G> ZEQ_INLINE Vec<Zeq32s> four(const G& group, int k) const {
        if constexpr (sizeof(F) == 4) return (Vec<Zeq32s>)toIntegers<D, nan, mode, F>(part(group, k));
        else return (Vec<Zeq32s>)_mm_unpacklo_epi64(toIntegers<D, nan, mode, F>(part(group, 2 * k)),
                                                    toIntegers<D, nan, mode, F>(part(group, 2 * k + 1)));
    }

    template <class G> ZEQ_INLINE Vec<D> operator()(const G& group) const {
        // NaNs are rare, so one question for all registers takes less time than care for each.
        if constexpr (nan == Zero && bottom<D> != 0 && !away && requires { group.part; })
            if (!anyNan(group)) [[likely]] return Rounded<D, Highest, mode, F, Scale>{scale, half}(group);
        auto at = [&](int k) __attribute__((always_inline)) { return four(group, k); };
        if constexpr (std::is_same_v<D, Zeq64s>) return toLongIntegers<nan, mode>(part(group, 0));
        else return narrowed<D, step<F, D>>(at);
    }
};

// ---- Whole vectors -----------------------------------------------------------------------------

// The factor within the reach of its function. From singles, every factor below -127 is large enough to
// saturate whatever isn't 0.
template <class S, class D> constexpr int withinReach(int scaleFactor) {
    if constexpr (std::is_same_v<S, Zeq64f>)
        return sizeof(D) < 4 ? std::clamp(scaleFactor, -1008, 1022) : scaleFactor;
    else if constexpr (is24Bit<D>) return std::max(scaleFactor, -127);
    else return scaleFactor < -127 ? INT_MIN : scaleFactor;
}

// When a function forgets the exception flags of its run.
template <class S, class D> constexpr int forgets(ZeqRoundMode mode) {
    using Scope = ControlScope;
    const bool away = mode != ZEQ_ROUND_ZERO && mode != ZEQ_ROUND_NEAR, fromDouble = std::is_same_v<S, Zeq64f>;
    if (sizeof(D) == 8) return Scope::always;
    if (is24Bit<D> || std::is_same_v<S, Half>) return Scope::ifChanged;
    if (fromDouble && (std::is_same_v<D, Zeq16u> || std::is_same_v<D, Zeq8s> || (away && sizeof(D) < 4)))
        return Scope::never;
    bool setsRounding = mode == ZEQ_ROUND_NEAR || (away && !fromDouble && sizeof(D) == 4);
    return Scope::ifInvalid | (setsRounding ? Scope::ifChanged : 0);
}

// Whether these are few elements, all of a magnitude below 2^power: then no conversion is invalid, and this takes
// less time than another look at the flags. Integers are compared, which raises none.
template <class F> ZEQ_INLINE bool fewBelow(int power, const F* src, int len) {
    using Bits = Vec<std::conditional_t<sizeof(F) == 4, Zeq32s, Zeq64s>>;
    constexpr int N = lanes<F>;
    if (len > 64) return false;
    auto beyond = [limit = (Bits)powerOfTwo<F>(power)](Vec<F> x) { return (Bits)absolute(x) >= limit; };
    Bits found = beyond(len < N ? loadFirst<N>(src, len) : load(src + len - N));
    for (int i = 0; i < len - N; i += N) found |= beyond(load(src + i));
    return !any(found);
}

// The type in which S is rounded.
template <class S> using Rounding = std::conditional_t<std::is_same_v<S, Half>, Zeq32f, S>;

template <class D, Nan nan, ZeqRoundMode mode, class S, class Scale>
ZEQ_INLINE void convertBy(Scale scale, const S* src, D* dst, int len,
                          Vec<Rounding<S>> half = Vec<Rounding<S>>{}) {
    Rounded<D, nan, mode, Rounding<S>, Scale> rounded{scale, half};
    mapBy<step<Rounding<S>, D>>(dst, len, [=](const auto& group) __attribute__((always_inline)) {
        if constexpr (std::is_same_v<S, Half>) return rounded(allWidened<Zeq32f, S>(group));
        else return rounded(group);
    }, src);
}

template <Nan nan, Nan nanAway, Nan nanAwayScaled, class S, class D>
ZEQ_INLINE ZeqStatus convert(const S* src, D* dst, int len, ZeqRoundMode mode, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    using F = Rounding<S>;
    const int factor = withinReach<S, D>(scaleFactor);
    const ScaledBy<F> scale(factor);
    const unsigned caller = MxcsrGet(), own = mode == ZEQ_ROUND_NEAR ? roundNearest : roundToZero;
    int flags = forgets<S, D>(mode);
    if constexpr (std::is_same_v<S, F>)
        if (flags & ControlScope::ifInvalid && factor > -90 && factor < 90 && fewBelow(31 + factor, src, len))
            flags &= ~ControlScope::ifInvalid;
    // Toward zero takes no rounding mode. Away from it, a half is added, and the sum cut: in the mode toward zero, or
    // to nearest with a bit less than a half, which may be inexact where the half is not.
    const bool away = mode != ZEQ_ROUND_NEAR && mode != ZEQ_ROUND_ZERO;
    const bool lessWillDo = (caller & (roundingField | inexactFlag)) == (roundNearest | inexactFlag);
    const unsigned sets = mode == ZEQ_ROUND_NEAR || (away && !lessWillDo) ? roundingField : 0;
    if (!sets && flags & ControlScope::ifChanged && (caller & roundingField) != own) flags = ControlScope::always;
    ControlScope word(caller, (own & sets) | allMasked, sets | allMasked, flags);
    auto convertIn = [=]<ZeqRoundMode m>(std::integral_constant<ZeqRoundMode, m>) __attribute__((always_inline)) {
        if (factor == 0) convertBy<D, nan, m>([](auto v) { return v; }, src, dst, len);
        else convertBy<D, nan, m>(scale, src, dst, len);
    };
    if (mode == ZEQ_ROUND_NEAR) convertIn(std::integral_constant<ZeqRoundMode, ZEQ_ROUND_NEAR>());
    else if (mode == ZEQ_ROUND_ZERO) convertIn(std::integral_constant<ZeqRoundMode, ZEQ_ROUND_ZERO>());
    else {
        const Vec<F> half = splat(F(0.5) - (lessWillDo ? std::numeric_limits<F>::epsilon() / 4 : 0));
        if (nanAway != nanAwayScaled && factor == 0) convertBy<D, nanAway, ZEQ_ROUND_AWAY>(scale, src, dst, len, half);
        else convertBy<D, nanAwayScaled, ZEQ_ROUND_AWAY>(scale, src, dst, len, half);
    }
    return ZEQ_OK;
}

}  // namespace

#define ROUND(from, to, ...)                                                                                 \
    ZeqStatus zeqsConvert_##from##to##_Sfs(const Zeq##from* pSrc, Zeq##to* pDst, int len, ZeqRoundMode mode, \
                                           int scaleFactor) {                                                \
        return convert<__VA_ARGS__>(pSrc, pDst, len, mode, scaleFactor);                                     \
    }

// A NaN gives one value toward zero and to the even neighbour, and others with halves away from zero: the
// first of them for factor 0, the second for any other.
ROUND(32f, 8s, Zero, Highest, Highest)
ROUND(32f, 8u, Zero, Highest, Highest)
ROUND(32f, 16s, Zero, Highest, Highest)
ROUND(32f, 16u, Zero, Zero, Zero)
ROUND(32f, 32s, Zero, BySign, BySign)
ROUND(64f, 8s, Zero, Zero, Highest)
ROUND(64f, 8u, Zero, Zero, Highest)
ROUND(64f, 16s, Lowest, Highest, Highest)
ROUND(64f, 16u, Zero, Zero, Highest)
ROUND(64f, 32s, Zero, Highest, Highest)

// ---- Without a choice of rounding: to the even neighbour ----

#define ROUND_TO_24_BITS(to)                                                                           \
    ZeqStatus zeqsConvert_32f##to##_Sfs(const Zeq32f* pSrc, Zeq##to* pDst, int len, int scaleFactor) { \
        return convert<Lowest, Lowest, Lowest>(pSrc, pDst, len, ZEQ_ROUND_NEAR, scaleFactor);          \
    }

ROUND_TO_24_BITS(24s)
ROUND_TO_24_BITS(24u)

// ---- Other rules for modes without a name ----

// Here they round toward zero.
ZeqStatus zeqsConvert_64f64s_Sfs(const Zeq64f* pSrc, Zeq64s* pDst, unsigned int len, ZeqRoundMode rndMode,
                                 int scaleFactor) {
    ZEQ_REQUIRE_VECTORS((int)len, pSrc, pDst);
    if (rndMode != ZEQ_ROUND_NEAR && rndMode != ZEQ_ROUND_AWAY) rndMode = ZEQ_ROUND_ZERO;
    return convert<BySign, Lowest, Lowest>(pSrc, pDst, (int)len, rndMode, scaleFactor);
}

// Here halves don't go away from zero, and what has no name rounds toward it.
ZeqStatus zeqsConvert_16f16s_Sfs(const Zeq16f* pSrc, Zeq16s* pDst, int len, ZeqRoundMode rndMode,
                                 int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, pSrc, pDst);
    ZEQ_REQUIRE(rndMode != ZEQ_ROUND_AWAY, ZEQ_ERR_ROUND_MODE);
    ControlScope subnormalsCount(0, denormalsAreZero);
    if (rndMode != ZEQ_ROUND_NEAR) rndMode = ZEQ_ROUND_ZERO;
    return convert<Zero, Zero, Zero>((const Half*)pSrc, pDst, len, rndMode, scaleFactor);
}
