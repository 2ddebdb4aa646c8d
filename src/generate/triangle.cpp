// Triangle waves.
#include "generate/signal.h"

namespace {

using namespace zeq;

// One period, from 1 down to -1 and up again, as a function of turns. Of the two lines, the one that holds is
// the upper one.
class Wave {
    double bottom, fall, rise;          // where the lowest point is; the steepness of the lines

public:
    explicit Wave(double asym) : bottom(0.5 + asym / fullTurn), rise(2 / (1 - bottom)) {
        // Without a falling line, the wave is a ramp from -1 to 1.
        fall = bottom > 0 ? 2 / bottom : std::numeric_limits<double>::infinity();
    }
    // How far the imaginary part is ahead of the real one.
    double quadrature() const { return (1 + bottom) / 2; }

    ZEQ_INLINE Vec<double> operator()(Vec<double> turns) const {
        Vec<double> x = turns - _mm_floor_pd(turns);
        return larger(larger(1 - x * fall, 1 - (1 - x) * rise), splat(-1.));
    }
};

template <class T, class M, class P>
ZeqStatus triangle(T* dst, int len, M magnitude, P rate, P asym, P* pPhase) {
    ZEQ_REQUIRE(notNull(pPhase), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(!(magnitude <= 0), ZEQ_ERR_TRIANGLE_MAGNITUDE);
    ZEQ_REQUIRE(!(rate < 0 || rate >= 0.5f), ZEQ_ERR_TRIANGLE_FREQUENCY);
    ZEQ_REQUIRE(!(asym < -fullTurn / 2 || asym >= fullTurn / 2), ZEQ_ERR_TRIANGLE_ASYMMETRY);
    const P phase = get(pPhase);
    ZEQ_REQUIRE(!(phase < 0 || phase >= fullTurn), ZEQ_ERR_TRIANGLE_PHASE);
    ZEQ_REQUIRE_VECTORS(len, dst);
    put(pPhase, phaseAfter(len, rate, phase));

    const Wave wave(asym);
    const Vec<double> factor = splat((double)magnitude);
    // A single's multiples are exact, and lose little when they are added to the phase. So it is enough to compute that
    // afresh for every few elements; for doubles, each has its own.
    constexpr int block = sizeof(P) == 4 ? 64 : INT32_MAX;
    for (int done = 0, count; done < len; done += count) {
        count = std::min(len - done, block);
        const double start = (sizeof(P) == 4 ? turnsAt(rate, done) : 0) + phase / fullTurn;
        Vec<double> n = {0, 1};
        fill<samples<T, double>>(dst + done, count, [=, &n]() __attribute__((always_inline)) {
            auto at = [=](Vec<double> n, double ahead) __attribute__((always_inline)) {
                if constexpr (sizeof(P) == 4) return wave(n * (double)rate + ahead) * factor;
                else return wave(turnsAt<Vec<double>>(rate, n) + ahead) * factor;
            };
            Vec<double> now = n;
            n += samples<T, double>;
            if constexpr (isComplex<T>) return toSamples<T>(at(now, start), at(now, start + wave.quadrature()));
            else return toSamples<T>(at(now, start), at(now + 2, start));
        });
    }
    return ZEQ_OK;
}

}  // namespace

#define TRIANGLE(T, M, P)                                                                         \
    ZeqStatus zeqsTriangle_##T(Zeq##T* pDst, int len, M magn, P rFreq, P asym, P* pPhase) {       \
        return triangle(pDst, len, pushed(magn), pushed(rFreq), pushed(asym), pPhase);            \
    }
TRIANGLE(16s, Zeq16s, Zeq32f) TRIANGLE(16sc, Zeq16s, Zeq32f)
TRIANGLE(32f, Zeq32f, Zeq32f) TRIANGLE(32fc, Zeq32f, Zeq32f)
TRIANGLE(64f, Zeq64f, Zeq64f) TRIANGLE(64fc, Zeq64f, Zeq64f)
