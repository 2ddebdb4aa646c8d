// Butterworth and Chebyshev filters: the poles of an analog low-pass with its cut-off at 1, carried over to the unit
// circle, and zeros where nothing is to pass.
#include <math.h>

#include "blocks/check.h"
#include "blocks/fpenv.h"
#include "blocks/vec.h"

namespace {

using namespace zeq;

constexpr int mostOrder = 12;

// 1 + a[1] / z + a[2] / z^2 + ..., from factors of order 1 and 2.
struct Denominator {
    double a[mostOrder + 1] = {1};
    int order = 0;

    void multiply(double first, double second, int degree) {
        order += degree;
        for (int k = order; k > 0; k--) a[k] += first * a[k - 1] + (k > 1 ? second * a[k - 2] : 0);
    }
};

// Low-passes have their zeros at -1, high-passes at 1, and a gain of 1 at the other end.
constexpr int low = 1, high = -1;

template <int pass>
ZeqStatus design(double relFreq, double ripple, int order, double* pTaps, ZeqIIRDesignType designType, Zeq8u* pWork) {
    ZEQ_REQUIRE(notNull(pTaps, pWork), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(relFreq > 0 && relFreq < 0.5, ZEQ_ERR_DESIGN_FREQUENCY);
    ZEQ_REQUIRE(order >= 1 && order <= mostOrder, ZEQ_ERR_DESIGN_ORDER);
    const bool isChebyshev = designType == zeqDesignChebyshevI;
    ZEQ_REQUIRE(isChebyshev || designType == zeqDesignButterworth, ZEQ_ERR_VALUE);
    FullPrecision precision(relFreq, ripple);
    ZEQ_REQUIRE(!isChebyshev || (ripple <= 29 && pow(10, ripple / 10) > 1), ZEQ_ERR_DESIGN_RIPPLE);

    // Butterworth poles lie on a circle, Chebyshev ones on an ellipse that the ripple makes flat.
    double width = 1, height = 1, gain = 1;
    if (isChebyshev) {
        double flat = asinh(1 / sqrt(expm1(ripple * M_LN10 / 10))) / order;
        width = sinh(flat), height = cosh(flat);
        if (order % 2 == 0) gain = pow(10, -ripple / 20);
    }
    // A pole s, with the cut-off brought to its place, becomes (1 + s) / (1 - s). It stands for its mirror image as
    // well, unless it is real.
    const double cutOff = tan(M_PI * relFreq);
    Denominator denominator;
    for (int k = 0; k < (order + 1) / 2; k++) {
        const bool isReal = 2 * k + 1 == order;
        const double angle = (2 * k + 1) * M_PI / (2 * order);
        double re = -width * sin(angle), im = isReal ? 0 : height * cos(angle), square = re * re + im * im;
        double scale = pass == low ? cutOff : cutOff / square;
        re *= scale, im *= scale, square *= scale * scale;
        if (isReal) denominator.multiply(-(1 + re) / (1 - re), 0, 1);
        else denominator.multiply(2 * (square - 1) / (1 - 2 * re + square),
                                  (1 + 2 * re + square) / (1 - 2 * re + square), 2);
    }

    // Binomial coefficients, with alternating signs for a high-pass; the gain is that of the taps as they are returned.
    const double* a = denominator.a;
    double sum = 0;
    for (int k = order; k >= 0; k--) sum += k % 2 ? pass * a[k] : a[k];
    double choose = 1;
    for (int k = 0; k <= order; k++) {
        put(pTaps + k, ldexp(choose * (gain * sum), -order));
        put(pTaps + order + 1 + k, a[k]);
        choose = choose * pass * (order - k) / (k + 1);
    }
    return ZEQ_OK;
}

}  // namespace

// The designs need no work buffer, but its size is part of the interface.
ZeqStatus zeqsIIRGenGetBufferSize(int order, int* pBufSize) {
    ZEQ_REQUIRE(notNull(pBufSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(order >= 1 && order <= mostOrder, ZEQ_ERR_DESIGN_ORDER);
    *pBufSize = 16800;
    return ZEQ_OK;
}

#define DESIGN(name, pass)                                                                                        \
    ZeqStatus zeqsIIRGen##name##_64f(Zeq64f relFreq, Zeq64f ripple, int order, Zeq64f* pTaps,                     \
                                     ZeqIIRDesignType designType, Zeq8u* pDesignWork) {                           \
        return design<pass>(relFreq, ripple, order, pTaps, designType, pDesignWork);                              \
    }
DESIGN(Lowpass, low)
DESIGN(Highpass, high)
