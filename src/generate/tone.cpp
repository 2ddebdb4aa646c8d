// Tones: sampled cosines and complex exponentials.
#include "generate/turns.h"

namespace {

using namespace zeq;

// The magnitude times the cosine and, for complex samples, the sine of phase + 2 pi rate n.
template <class T, class W> void writeTone(T* dst, int len, double magnitude, double rate, double phase) {
    Turns<W, Turn> turns(rate, phase, len);
    for (int n = 0; n < len;) {
        const Turn<double> first = turns.from(n);
        // The magnitude goes in here, once a block, so that samples need no multiplication beyond
        // the rotation.
        const Turn<Vec<W>> start = {splat(W(first.cosine * magnitude)), splat(W(first.sine * magnitude))};
        const int count = std::min(turns.block, len - n);
        auto ahead = turns.ahead();
        fill<samples<T, W>>(dst + n, count, [=, &ahead]() __attribute__((always_inline)) {
            const Turn<Vec<W>> now = start.by(*ahead++);
            // A complex element takes both parts of one rotation, while real ones fill the second
            // register from the next. With float W, 8 elements of 16s use up two entries of ahead,
            // 4 of 16sc only one.
            return toSamples<T>(now.cosine, isComplex<T> ? now.sine : start.by(*ahead++).cosine);
        });
        n += count;
    }
}

template <class T, class M, class P>
ZeqStatus tone(T* dst, int len, M magnitude, P rate, P* pPhase, ZeqHint hint) {
    ZEQ_REQUIRE(notNull(pPhase), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(!(magnitude <= 0), ZEQ_ERR_TONE_MAGNITUDE);
    // Rates count turns per sample. NaN passes, as the comparison is negated.
    ZEQ_REQUIRE(!(rate < 0 || rate >= (isComplex<T> ? 1 : 0.5f)), ZEQ_ERR_TONE_FREQUENCY);
    const P phase = get(pPhase);
    ZEQ_REQUIRE(!(phase < 0 || phase >= fullTurn), ZEQ_ERR_TONE_PHASE);
    ZEQ_REQUIRE_VECTORS(len, dst);
    // This stands behind the last check, so that a failing call leaves the caller's phase alone.
    // The samples start from the copy read above.
    put(pPhase, phaseAfter(len, rate, phase));
    // Rounding must not lead out of the range.
    const double most = highest<P> * (1 - 4. * std::numeric_limits<P>::epsilon());
    const double size = magnitude > most ? most : magnitude;
    // Only float rates heed the hint. It also changes how 16-bit samples round: by the caller's
    // mode from floats, toward zero from doubles.
    if (sizeof(P) == 4 && hint == ZEQ_HINT_FAST) writeTone<T, P>(dst, len, size, rate, phase);
    else writeTone<T, double>(dst, len, size, rate, phase);
    return ZEQ_OK;
}

}  // namespace

#define TONE(T, M, P)                                                                         \
    ZeqStatus zeqsTone_##T(Zeq##T* pDst, int len, M magn, P rFreq, P* pPhase, ZeqHint hint) { \
        return tone(pDst, len, pushed(magn), pushed(rFreq), pPhase, hint);                    \
    }
TONE(16s, Zeq16s, Zeq32f) TONE(16sc, Zeq16s, Zeq32f)
TONE(32f, Zeq32f, Zeq32f) TONE(32fc, Zeq32f, Zeq32f)
TONE(64f, Zeq64f, Zeq64f) TONE(64fc, Zeq64f, Zeq64f)
