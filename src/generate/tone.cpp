// Tones: sampled cosines and complex exponentials.
#include "generate/turns.h"

namespace {

using namespace zeq;

// The magnitude times the cosine and, for complex samples, the sine of phase + 2 pi rate n.
template <class T, class W> void writeTone(T* dst, int len, double magnitude, double rate, double phase) {
    Turns<W> turns(rate, phase, len);
    for (int n = 0; n < len;) {
        const Turn<double> start = turns.from(n);
        const Vec<W> re = splat(W(start.cosine() * magnitude)), im = splat(W(start.sine * magnitude));
        const int count = std::min(turns.block, len - n);
        fill<samples<T, W>>(dst + n, count, [=, &turns, j = 0]() mutable __attribute__((always_inline)) {
            auto cosine = [=](Turn<Vec<W>> ahead) { return re - (re * ahead.rise + im * ahead.sine); };
            auto sine = [=](Turn<Vec<W>> ahead) { return im - (im * ahead.rise - re * ahead.sine); };
            Turn<Vec<W>> ahead = turns.ahead(j);
            j += samples<T, W>;
            if constexpr (isComplex<T>) return toSamples<T>(cosine(ahead), sine(ahead));
            else return toSamples<T>(cosine(ahead), cosine(turns.ahead(j - lanes<W>)));
        });
        n += count;
    }
}

// The same where the magnitude is so large that a sum of two products could leave the range.
template <class T> void writeLoudTone(T* dst, int len, Part<T> magnitude, double rate, double phase) {
    writeTone<T, Part<T>>(dst, len, 1, rate, phase);
    const auto one = splat<Part<T>>(1), factor = splat(magnitude);
    auto rule = [=](auto x) { return larger(-one, smaller(one, x)) * factor; };
    map((Part<T>*)dst, len * (sizeof(T) / sizeof(Part<T>)), rule, (const Part<T>*)dst);
}

template <class T, class M, class P>
ZeqStatus tone(T* dst, int len, M magnitude, P rate, P* pPhase, ZeqHint hint) {
    ZEQ_REQUIRE(notNull(pPhase), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(!(magnitude <= 0), ZEQ_ERR_TONE_MAGNITUDE);
    ZEQ_REQUIRE(!(rate < 0 || rate >= (isComplex<T> ? 1 : 0.5f)), ZEQ_ERR_TONE_FREQUENCY);
    const P phase = get(pPhase);
    ZEQ_REQUIRE(!(phase < 0 || phase >= fullTurn), ZEQ_ERR_TONE_PHASE);
    ZEQ_REQUIRE_VECTORS(len, dst);
    put(pPhase, phaseAfter(len, rate, phase));
    if constexpr (sizeof(M) > 2) {
        if (!(magnitude <= std::numeric_limits<M>::max() / 4)) {
            writeLoudTone(dst, len, magnitude, rate, phase);
            return ZEQ_OK;
        }
    }
    if (sizeof(P) == 4 && hint == ZEQ_HINT_FAST) writeTone<T, P>(dst, len, magnitude, rate, phase);
    else writeTone<T, double>(dst, len, magnitude, rate, phase);
    return ZEQ_OK;
}

}  // namespace

#define TONE(T, M, P)                                                                         \
    ZeqStatus zeqsTone_##T(Zeq##T* pDst, int len, M magn, P rFreq, P* pPhase, ZeqHint hint) { \
        return tone(pDst, len, magn, rFreq, pPhase, hint);                                    \
    }
TONE(16s, Zeq16s, Zeq32f) TONE(16sc, Zeq16s, Zeq32f)
TONE(32f, Zeq32f, Zeq32f) TONE(32fc, Zeq32f, Zeq32f)
TONE(64f, Zeq64f, Zeq64f) TONE(64fc, Zeq64f, Zeq64f)
