// The Bartlett, Hamming, Hann and Blackman windows.
#include "generate/window.h"

#include "blocks/forms.h"
#include "vmath/trig.h"
#include "vmath/vmath.h"

namespace {

using namespace zeq;

// ---- Weights -----------------------------------------------------------------------------------

// Multiples of a step.
template <class W> class Ramp {
    double step;

public:
    static constexpr int block = 256;
    explicit Ramp(int len) : step(2. / (len - 1)) {}

    ZEQ_INLINE auto from(int pair) const {
        Vec<W> count = {0, 1};
        if constexpr (lanes<W> == 4) count = Vec<W>{0, 1, 2, 3};
        return [=, start = splat((W)(pair * step)), step = splat((W)step)]() mutable {
            Vec<W> w = start + count * step;
            count += lanes<W>;
            return w;
        };
    }
};

// The square of an angle's sine, and sine times cosine. Those of two angles give that of their sum, and up
// to a quarter of a turn nothing cancels out: small weights are as exact as large ones.
template <class V> struct Arch {
    V square, product;

    ZEQ_INLINE V squareOfSum(const Arch& b) const {
        return square + ((1 - 2 * square) * b.square + 2 * product * b.product);
    }
    ZEQ_INLINE V productOfSum(const Arch& b) const {
        return product + ((1 - 2 * square) * b.product - 2 * product * b.square);
    }
};

// The squares of the sines from 0 at the ends to 1 in the middle: an angle is the sum of its block's first one
// and one of a table.
template <class W> class Arches {
    static constexpr int powers = 8, starts = 32;
    const double angle;                         // from one pair to the next
    const int pairs;
    double sine[starts], cosine[starts];        // of the blocks' first angles, so many at a time
    alignas(16) W square[1 << powers], product[1 << powers];

    template <class V> Arch<Vec<V>> at(int i) const {
        return {splat((V)(sine[i] * sine[i])), splat((V)(sine[i] * cosine[i]))};
    }

public:
    static constexpr int block = 1 << powers;

    explicit Arches(int len) : angle((double)precise::pi / (len - 1)), pairs(len / 2) {
        // The table's angles are sums of these.
        int count = std::min<int>(std::bit_width(pairs - 1u), powers);
        for (int i = 0; i < count; i++) sine[i] = angle * (1 << i);
        VmathSinCosHA_64f(sine, sine, cosine, count);
        alignas(16) double squares[block + 1] = {}, products[block + 1] = {};
        for (int i = 0; i < count; i++)
            for (int j = 0; j < 1 << i; j += 2) {
                Arch<Vec<double>> low = {load(squares + j), load(products + j)};
                store<double>(squares + (1 << i) + j, at<double>(i).squareOfSum(low));
                store<double>(products + (1 << i) + j, at<double>(i).productOfSum(low));
            }
        auto copy = [=](const double* from, W* to) {
            if constexpr (sizeof(W) == 8) map(to, 1 << count, [](auto x) { return x; }, from);
            else mapBy<4>(to, 1 << count, [](auto x) { return narrow(x); }, from);
        };
        copy(squares, square), copy(products, product);
    }

    ZEQ_INLINE auto from(int pair) {
        int i = pair / block % starts;
        if (i == 0) {
            int count = std::min(starts, (pairs - pair + block - 1) / block);
            for (int k = 0; k < count; k++) sine[k] = (pair + k * block) * angle;
            VmathSinCosHA_64f(sine, sine, cosine, count);
        }
        return [=, this, start = at<W>(i), j = 0]() mutable {
            Arch<Vec<W>> further = {load(square + j), load(product + j)};
            j += lanes<W>;
            return start.squareOfSum(further);
        };
    }
};

// Weights that follow from those squares by a rule.
template <class W, class Rule> struct Arched : Arches<W> {
    static constexpr bool amplifies = true;
    Rule rule;

    Arched(int len, Rule rule) : Arches<W>(len), rule(rule) {}
    ZEQ_INLINE auto from(int pair) {
        return [rule = rule, next = Arches<W>::from(pair)]() mutable { return rule(next()); };
    }
};

// ---- Windows -----------------------------------------------------------------------------------

// Some windows leave zeros at the ends whatever stood there, others multiply it by their weight.
template <class T, class Make> ZeqStatus apply(const T* src, T* dst, int len, bool clearsEnds, Make window) {
    ZEQ_REQUIRE(notNull(src, dst), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(len >= 3 && isLength(len, src), ZEQ_ERR_LENGTH);
    [[maybe_unused]] WindowScope<T> scope;
    auto weights = window();
    multiplyPairs(src, dst, len, weights);
    if (clearsEnds) put(dst, T{}), put(dst + len - 1, T{});
    return ZEQ_OK;
}

template <class T> ZeqStatus bartlett(const T* src, T* dst, int len) {
    return apply(src, dst, len, len == 3, [=] { return Ramp<WeightOf<T>>(len); });
}

template <class T> ZeqStatus hann(const T* src, T* dst, int len) {
    constexpr bool isDouble = sizeof(Part<T>) == 8;
    return apply(src, dst, len, len == 3 && !isDouble, [=] { return Arches<WeightOf<T>>(len); });
}

template <class T> ZeqStatus hamming(const T* src, T* dst, int len) {
    using W = WeightOf<T>;
    auto rule = [](auto x) { return x * W(0.92) + W(0.08); };
    return apply(src, dst, len, false, [=] { return Arched<W, decltype(rule)>(len, rule); });
}

// (alpha + 1) / 2 - cos(angle) / 2 - cos(2 angle) alpha / 2
template <class T> ZeqStatus blackman(const T* src, T* dst, int len, WeightOf<T> alpha) {
    using W = WeightOf<T>;
    constexpr bool isFloat = std::is_same_v<Part<T>, Zeq32f>;
    // In doubles this sum leaves next to nothing at the ends instead of 0, or no number if alpha is infinite.
    double factor = 4. * alpha, rest = alpha + 0.5 - 0.5 - alpha;
    auto rule = [a = W(1 + factor), b = W(factor), c = W(rest)](auto x) { return x * (a - x * b) + c; };
    return apply(src, dst, len, len == 3 || isFloat, [=] { return Arched<W, decltype(rule)>(len, rule); });
}

template <class T> ZeqStatus blackmanStd(const T* src, T* dst, int len) {
    return blackman(src, dst, len, (WeightOf<T>)-0.16);
}

// The alpha that makes the second weight 0 as well.
template <class T> ZeqStatus blackmanOpt(const T* src, T* dst, int len) {
    ZEQ_REQUIRE(len >= 4, ZEQ_ERR_LENGTH);
    double cosine = (double)precise::pi / (len - 1);
    VmathCosHA_64f(&cosine, &cosine, 1);
    double root = 0.5 / cosine;
    return blackman(src, dst, len, (WeightOf<T>)-(root * root));
}

}  // namespace

#define WINDOWS(T)                                                                                  \
    ZEQ_UNARY(zeqsWinBartlett_##T, Zeq##T, bartlett)                                                \
    ZEQ_UNARY(zeqsWinHann_##T, Zeq##T, hann)                                                        \
    ZEQ_UNARY(zeqsWinHamming_##T, Zeq##T, hamming)                                                  \
    ZEQ_UNARY(zeqsWinBlackmanStd_##T, Zeq##T, blackmanStd)                                          \
    ZEQ_UNARY(zeqsWinBlackmanOpt_##T, Zeq##T, blackmanOpt)                                          \
    ZeqStatus zeqsWinBlackman_##T(const Zeq##T* pSrc, Zeq##T* pDst, int len, WeightOf<Zeq##T> alpha) { \
        return blackman(pSrc, pDst, len, alpha);                                                    \
    }                                                                                               \
    ZeqStatus zeqsWinBlackman_##T##_I(Zeq##T* pSrcDst, int len, WeightOf<Zeq##T> alpha) {           \
        return blackman(pSrcDst, pSrcDst, len, alpha);                                              \
    }

WINDOWS(16s) WINDOWS(16sc) WINDOWS(32f) WINDOWS(32fc) WINDOWS(64f) WINDOWS(64fc)
