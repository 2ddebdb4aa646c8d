// The Kaiser window.
#include "generate/window.h"

namespace {

using namespace zeq;

// I0(x) is the sum of (x/2)^2k / k!^2, so the weights are a polynomial of where x^2 stands between 0 and its
// largest value. None of its terms is negative: small weights are as exact as large ones.
class Series {
    static constexpr int most = 256;            // terms; an argument of 308 takes 237
    double last, scale;
    double factor[most];
    int terms = 0;

public:
    Series(int len, double largest, double negligible) : last(std::max(len - 1, 1)), scale(4 / (last * last)) {
        double term = 1, sum = 0, half = largest / 2;
        do {
            factor[terms++] = term;
            sum += term;
            term *= half / terms * (half / terms);
        } while (terms < most && !(term <= sum * negligible));
        for (int k = 0; k < terms; k++) factor[k] /= sum;
    }

    // Three registers at a time, as each waits for its own terms: there must be room for a step more. Of a short
    // window, that can lie beyond the end: there the series, which could overflow, stays at its first term.
    static constexpr int step = 6;
    void weights(double* to, int count, double first, double apart) const {
        for (int i = 0; i < count; i += step) {
            Vec<double> x[3], sum[3];
#pragma GCC unroll 3
            for (int v = 0; v < 3; v++) {
                Vec<double> n = first + apart * (Vec<double>{0, 1} + (i + 2 * v));
                x[v] = n * (last - n) * scale, sum[v] = splat(factor[terms - 1]);
            }
            if (last < 16)
                for (auto& square : x) square = larger(square, Vec<double>{});
            for (int k = terms - 2; k >= 0; k--)
#pragma GCC unroll 3
                for (int v = 0; v < 3; v++) sum[v] = sum[v] * x[v] + factor[k];
#pragma GCC unroll 3
            for (int v = 0; v < 3; v++) store<double>(to + i + 2 * v, sum[v]);
        }
    }
};

template <class W> constexpr double negligible = sizeof(W) == 4 ? 0x1p-32 : 0x1p-60;

// Every weight from the series.
template <class W> class Bell {
public:
    static constexpr int block = 120;
    static constexpr bool amplifies = false;

    Bell(int len, double largest) : series(len, largest, negligible<W>), pairs((len / 2 + lanes<W> - 1) & -lanes<W>) {}

    ZEQ_INLINE auto from(int pair) {
        series.weights(weight, std::min(block, pairs - pair), pair, 1);
        return [next = weight]() mutable {
            const double* now = next;
            next += lanes<W>;
            if constexpr (sizeof(W) == 8) return load(now);
            else return narrow(loadGroup<4>(now));
        };
    }

private:
    const Series series;
    const int pairs;                            // in whole registers, as they are read
    double weight[block + Series::step];
};

// Long windows are smooth: a curve through a few weights is as good as the series for those between.
template <class W> class SmoothBell {
    static constexpr int degree = sizeof(W) == 4 ? 2 : 5, curves = 32;
    const Series series;
    double factor[degree + 1][curves];

    // The curves of the next blocks.
    void draw(int pair) {
        double weight[degree * curves + 1 + Series::step];
        series.weights(weight, degree * curves + 1, pair, block / degree);
        // Divided differences first, for a step of 1 from weight to weight, and from these the factors.
        for (int i = 0; i < curves; i++)
            for (int k = 0; k <= degree; k++) factor[k][i] = weight[degree * i + k];
        for (int k = 1; k <= degree; k++)
            for (int j = degree; j >= k; j--)
                for (int i = 0; i < curves; i++) factor[j][i] = (factor[j][i] - factor[j - 1][i]) / k;
        for (int k = degree - 1; k > 0; k--)
            for (int j = k; j < degree; j++)
                for (int i = 0; i < curves; i++) factor[j][i] -= factor[j + 1][i] * k;
    }

public:
    static constexpr int block = 120;
    static constexpr bool amplifies = false;

    // Where the curves, before any rounding, are off by less than a unit in the last place of the largest weight.
    static bool serves(int len, double largest) { return len >= 1 << 16 && largest * largest * 256 <= len; }

    SmoothBell(int len, double largest) : series(len, largest, negligible<W>) {}

    ZEQ_INLINE auto from(int pair) {
        const int i = pair / block % curves;
        if (i == 0) draw(pair);
        struct { Vec<W> factor[degree + 1]; } curve;
        double unit = 1;                        // factors were for steps from weight to weight
        for (int k = 0; k <= degree; k++, unit *= (double)degree / block)
            curve.factor[k] = splat(W(factor[k][i] * unit));
        return [=, x = counted<W>()]() mutable {
            Vec<W> w = curve.factor[degree];
#pragma GCC unroll 8
            for (int k = degree - 1; k >= 0; k--) w = w * x + curve.factor[k];
            x += lanes<W>;
            return w;
        };
    }
};

template <class T> ZeqStatus kaiser(const T* src, T* dst, int len, WeightOf<T> alpha) {
    using W = WeightOf<T>;
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    constexpr double limit = std::is_same_v<Part<T>, Zeq32f> ? 38 : 308;       // published
    double largest = std::abs((double)alpha) * (len - 1) * 0.5;
    ZEQ_REQUIRE(!(largest > limit), ZEQ_ERR_KAISER_ALPHA);
    [[maybe_unused]] WindowScope<T> scope;
    auto multiply = [=](auto bell) { multiplyPairs(src, dst, len, bell); };
    if (SmoothBell<W>::serves(len, largest)) multiply(SmoothBell<W>(len, largest));
    else multiply(Bell<W>(len, largest));
    return ZEQ_OK;
}

}  // namespace

#define KAISER(T)                                                                                  \
    ZeqStatus zeqsWinKaiser_##T(const Zeq##T* pSrc, Zeq##T* pDst, int len, WeightOf<Zeq##T> alpha) { \
        return kaiser(pSrc, pDst, len, pushed(alpha));                                             \
    }                                                                                              \
    ZeqStatus zeqsWinKaiser_##T##_I(Zeq##T* pSrcDst, int len, WeightOf<Zeq##T> alpha) {            \
        return kaiser(pSrcDst, pSrcDst, len, pushed(alpha));                                       \
    }

KAISER(16s) KAISER(16sc) KAISER(32f) KAISER(32fc) KAISER(64f) KAISER(64fc)
