// The Bartlett, Hamming, Hann and Blackman windows.
#include "generate/window.h"

#include "blocks/forms.h"
#include "generate/turns.h"

namespace {

using namespace zeq;

// ---- Weights -----------------------------------------------------------------------------------

// Multiples of a step.
template <class W> class Ramp {
    // Distance between the weights of neighbouring pairs, kept in double even where W is float.
    double step;

public:
    static constexpr int block = 256;
    static constexpr bool amplifies = false;
    // Weights climb from 0 at the ends towards 1 in the middle: a length of 5 has step 0.5, and
    // its two pairs get 0 and 0.5.
    explicit Ramp(int len) : step(2. / (len - 1)) {}

    // Each start is multiplied out in double and only then rounded to W, so rounding doesn't add
    // up from block to block.
    ZEQ_INLINE auto from(int pair) const {
        return [=, count = counted<W>(), start = splat((W)(pair * step)), step = splat((W)step)]() mutable {
            Vec<W> w = start + count * step;
            count += lanes<W>;
            return w;
        };
    }
};

// 0.5 - 0.5 cos(x), with x from 0 to half a turn in the middle.
template <class W> class Arch {
    Turns<W, Rise> turns;

public:
    static constexpr int block = Turns<W, Rise>::block;
    static constexpr bool amplifies = false;
    // Pairs cover only the front half, so len / 2 angles are enough.
    explicit Arch(int len) : turns(1. / (len - 1), 0, len / 2) {}

    // Adds two angles as Rise::by does, but leaves out the sine of the sum, which no weight needs.
    // With the start's parts halved beforehand, the result is (1 - cos) / 2 at once. Blocks must
    // be asked for in order from pair 0, since turns computes their starts in batches. The
    // returned function reads the table inside this object, so it must not outlive it.
    ZEQ_INLINE auto from(int pair) {
        const Rise<double> start = turns.from(pair);
        auto half = [](double x) { return splat(W(x / 2)); };
        return [rise = half(start.rise), sine = half(start.sine), cosine = half(start.cosine()),
                next = turns.ahead()]() mutable {
            const Rise<Vec<W>>& ahead = *next++;
            return rise + (cosine * ahead.rise + sine * ahead.sine);
        };
    }
};

// Weights that follow from those by a rule.
template <class W, bool mayAmplify, class Rule> struct Arched : Arch<W> {
    static constexpr bool amplifies = mayAmplify;
    Rule rule;

    Arched(int len, Rule rule) : Arch<W>(len), rule(rule) {}
    // Hides the from of Arch rather than overriding it, so the loop must be given the window by
    // its exact type.
    ZEQ_INLINE auto from(int pair) {
        return [rule = rule, next = Arch<W>::from(pair)]() mutable { return rule(next()); };
    }
};

// ---- Windows -----------------------------------------------------------------------------------

// Some windows leave zeros at the ends whatever stood there, others multiply it by their weight.
template <class T, class Make> ZeqStatus multiply(const T* src, T* dst, int len, bool clearsEnds, const Make& window) {
    ZEQ_REQUIRE(notNull(src, dst), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(len >= 3 && isLength(len, src), ZEQ_ERR_LENGTH);
    [[maybe_unused]] WindowScope<T> scope;
    // Made only after the checks, because the weights divide by len - 1.
    auto weights = window();
    multiplyPairs(src, dst, len, weights);
    // Must follow the loop, which writes the ends too. It also turns an infinity or NaN there into
    // 0, where a product with weight 0 would give NaN.
    if (clearsEnds) put(dst, T{}), put(dst + len - 1, T{});
    return ZEQ_OK;
}

template <class T> ZeqStatus bartlett(const T* src, T* dst, int len) {
    return multiply(src, dst, len, len == 3, [=] { return Ramp<WeightOf<T>>(len); });
}

template <class T> ZeqStatus hann(const T* src, T* dst, int len) {
    constexpr bool isDouble = sizeof(Part<T>) == 8;
    return multiply(src, dst, len, len == 3 && !isDouble, [=] { return Arch<WeightOf<T>>(len); });
}

template <class T> ZeqStatus hamming(const T* src, T* dst, int len) {
    using W = WeightOf<T>;
    // The same as 0.54 - 0.46 cos(x): 0.08 at the ends, 1 in the middle.
    auto rule = [](auto x) { return x * W(0.92) + W(0.08); };
    return multiply(src, dst, len, false, [=] { return Arched<W, false, decltype(rule)>(len, rule); });
}

// (alpha + 1) / 2 - cos(angle) / 2 - cos(2 angle) alpha / 2
template <bool amplifies = true, class T> ZeqStatus blackman(const T* src, T* dst, int len, WeightOf<T> alpha) {
    using W = WeightOf<T>;
    constexpr bool isFloat = std::is_same_v<Part<T>, Zeq32f>;
    // The order of these operations matters: rest is the rounding error they leave, and
    // simplifying the sum would make it 0.
    const double factor = 4. * alpha, rest = alpha + 0.5 - 0.5 - alpha;
    // With x = (1 - cos) / 2, the formula above becomes x * (1 + 4 alpha - 4 alpha x). For alpha =
    // -0.16, x = 0.5 gives 0.5 * (0.36 + 0.32) = 0.34.
    auto rule = [=, a = W(1 + factor), b = W(factor)](auto x) {
        auto weight = x * (a - x * b);
        // The sum above leaves next to nothing at the ends instead of 0, which doubles keep.
        if constexpr (sizeof(W) == 8) weight += rest;
        return weight;
    };
    // A caller's alpha above 0.25 lifts weights over 1: alpha = 1 gives 1.5625 at x = 0.625.
    auto window = [=] { return Arched<W, amplifies, decltype(rule)>(len, rule); };
    return multiply(src, dst, len, len == 3 || isFloat, window);
}

template <class T> ZeqStatus blackmanStd(const T* src, T* dst, int len) {
    return blackman<false>(src, dst, len, (WeightOf<T>)-0.16);
}

// The alpha that makes the second weight 0 as well.
template <class T> ZeqStatus blackmanOpt(const T* src, T* dst, int len) {
    // Three elements would put the cosine below at a quarter turn, where it vanishes, and 0.5 is
    // divided by it.
    ZEQ_REQUIRE(len >= 4, ZEQ_ERR_LENGTH);
    double cosine = (double)precise::pi / (len - 1);
    VmathCosHA_64f(&cosine, &cosine, 1);
    double root = 0.5 / cosine;
    // For len = 4 the cosine is 0.5 and alpha -1; the second x is 0.75, and 0.75 * (-3 + 4 * 0.75)
    // = 0.
    return blackman<false>(src, dst, len, (WeightOf<T>)-(root * root));
}

}  // namespace

// The forms in place pass one pointer twice, which works because multiplyPairs loads both ends
// before it stores either.
#define WINDOWS(T)                                                                                  \
    ZEQ_UNARY(zeqsWinBartlett_##T, Zeq##T, bartlett)                                                \
    ZEQ_UNARY(zeqsWinHann_##T, Zeq##T, hann)                                                        \
    ZEQ_UNARY(zeqsWinHamming_##T, Zeq##T, hamming)                                                  \
    ZEQ_UNARY(zeqsWinBlackmanStd_##T, Zeq##T, blackmanStd)                                          \
    ZEQ_UNARY(zeqsWinBlackmanOpt_##T, Zeq##T, blackmanOpt)                                          \
    ZeqStatus zeqsWinBlackman_##T(const Zeq##T* pSrc, Zeq##T* pDst, int len, WeightOf<Zeq##T> alpha) { \
        return blackman(pSrc, pDst, len, pushed(alpha));                                            \
    }                                                                                               \
    ZeqStatus zeqsWinBlackman_##T##_I(Zeq##T* pSrcDst, int len, WeightOf<Zeq##T> alpha) {           \
        return blackman(pSrcDst, pSrcDst, len, pushed(alpha));                                      \
    }

WINDOWS(16s) WINDOWS(16sc) WINDOWS(32f) WINDOWS(32fc) WINDOWS(64f) WINDOWS(64fc)
