// The Kaiser window.
#include "generate/window.h"

namespace {

using namespace zeq;

// I0(x) is the sum of (x/2)^2k / k!^2, so the weights are a polynomial of where x^2 stands between 0 and its
// largest value. None of its terms is negative: small weights are as exact as large ones.
template <class W> class Bell {
    static constexpr int most = 256;            // terms; an argument of 308 takes 238
    double last, scale;
    double factor[most];
    int terms = 0;

public:
    static constexpr int block = 1 << 30;       // all of them: every weight is computed afresh

    Bell(int len, double largest) : last(std::max(len - 1, 1)), scale(4 / (last * last)) {
        constexpr double negligible = sizeof(W) == 4 ? 0x1p-32 : 0x1p-60;
        double term = 1, sum = 0, half = largest / 2;
        do {
            factor[terms++] = term;
            sum += term;
            term *= half / terms * (half / terms);
        } while (terms < most && !(term <= sum * negligible));
        for (int k = 0; k < terms; k++) factor[k] /= sum;
    }

    ZEQ_INLINE Vec<double> at(Vec<double> n) const {
        Vec<double> x = n * (last - n) * scale, sum = splat(factor[terms - 1]);
        for (int k = terms - 2; k >= 0; k--) sum = sum * x + factor[k];
        return sum;
    }

    ZEQ_INLINE auto from(int pair) const {
        return [this, n = Vec<double>{0, 1} + pair]() mutable {
            Vec<double> w = at(n), more = n + 2;
            n += lanes<W>;
            if constexpr (sizeof(W) == 8) return w;
            else return narrow({w, at(more)});
        };
    }
};

template <class T> ZeqStatus kaiser(const T* src, T* dst, int len, WeightOf<T> alpha) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    constexpr double limit = std::is_same_v<Part<T>, Zeq32f> ? 38 : 308;
    double largest = std::abs((double)alpha) * (len - 1) * 0.5;
    ZEQ_REQUIRE(!(largest > limit), ZEQ_ERR_KAISER_ALPHA);
    [[maybe_unused]] WindowScope<T> scope;
    Bell<WeightOf<T>> bell(len, largest);
    multiplyPairs(src, dst, len, bell);
    return ZEQ_OK;
}

}  // namespace

#define KAISER(T)                                                                                  \
    ZeqStatus zeqsWinKaiser_##T(const Zeq##T* pSrc, Zeq##T* pDst, int len, WeightOf<Zeq##T> alpha) { \
        return kaiser(pSrc, pDst, len, alpha);                                                     \
    }                                                                                              \
    ZeqStatus zeqsWinKaiser_##T##_I(Zeq##T* pSrcDst, int len, WeightOf<Zeq##T> alpha) {            \
        return kaiser(pSrcDst, pSrcDst, len, alpha);                                               \
    }

KAISER(16s) KAISER(16sc) KAISER(32f) KAISER(32fc) KAISER(64f) KAISER(64fc)
