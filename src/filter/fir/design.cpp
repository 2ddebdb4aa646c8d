// Filters by the window method: the response that is wanted, as many of its taps as there is room for, and a window
// that lets them end softly.
#include <math.h>

#include "blocks/check.h"
#include "blocks/fpenv.h"
#include "blocks/layout.h"
#include "blocks/vec.h"
#include "vmath/turns.h"

namespace {

using namespace zeq;

constexpr bool isEdge(double frequency) { return frequency > 0 && frequency < 0.5; }

// The angle of a frequency at this distance, less whole turns.
double angle(double frequency, double distance) { return fullTurn * turnsAt(frequency, distance); }

// The taps of ideal responses by their distance from the middle, which is whole for an odd length and half a tap more
// for an even one: of all frequencies up to an edge, and of all there are.
double below(double edge, double distance) {
    return distance == 0 ? 2 * edge : sin(angle(edge, distance)) / (M_PI * distance);
}
double all(double distance) { return distance == floor(distance) ? distance == 0 : below(0.5, distance); }

// `tap` gives the left half, `other` is the sign of the right one. Where the gain is to be 1, it is so at the frequency
// `unit`.
template <class Tap>
ZeqStatus design(bool isPossible, double* pTaps, int tapsLen, ZeqWinType winType, int doNormal, Zeq8u* pBuffer,
                 double unit, Tap tap, int other = 1) {
    ZEQ_REQUIRE(notNull(pTaps, pBuffer), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(tapsLen >= 5 && isLength(tapsLen, pTaps), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(isPossible, ZEQ_ERR_LENGTH);
    FullPrecision precision(tap);
    for (int left = 0, right = tapsLen - 1; left <= right; left++, right--) {
        const double x = tap((right - left) / 2.0);
        put(pTaps + right, other * x);
        put(pTaps + left, x);
    }
    switch (winType) {
    case ZEQ_WIN_BARTLETT: zeqsWinBartlett_64f_I(pTaps, tapsLen); break;
    case ZEQ_WIN_BLACKMAN: zeqsWinBlackmanOpt_64f_I(pTaps, tapsLen); break;
    case ZEQ_WIN_HAMMING: zeqsWinHamming_64f_I(pTaps, tapsLen); break;
    case ZEQ_WIN_HANN: zeqsWinHann_64f_I(pTaps, tapsLen); break;
    }
    if (doNormal) {
        Zeq64fc gain;
        zeqsGoertz_64f(pTaps, tapsLen, &gain, unit);
        if (fabs(gain.re) + fabs(gain.im) < 0x1p-500) {         // too small for a square
            constexpr double larger = 0x1p600;
            zeqsMulC_64f_I(larger, pTaps, tapsLen);
            gain = {gain.re * larger, gain.im * larger};
        }
        zeqsMulC_64f_I(1 / sqrt(gain.re * gain.re + gain.im * gain.im), pTaps, tapsLen);
    }
    return ZEQ_OK;
}

}  // namespace

// The designs need no work buffer, but its size is part of the interface.
ZeqStatus zeqsFIRGenGetBufferSize(int tapsLen, int* pSize) {
    ZEQ_REQUIRE(notNull(pSize), ZEQ_ERR_NULL);
    const Zeq64s size = upTo(32, 16 * (Zeq64s)(tapsLen / 2) + 15) + 16;
    ZEQ_REQUIRE(tapsLen >= 5 && size <= INT32_MAX, ZEQ_ERR_LENGTH);
    *pSize = size;
    return ZEQ_OK;
}

ZeqStatus zeqsFIRGenLowpass_64f(Zeq64f rFreq, Zeq64f* pTaps, int tapsLen, ZeqWinType winType, int doNormal,
                                Zeq8u* pBuffer) {
    return design(isEdge(rFreq), pTaps, tapsLen, winType, doNormal, pBuffer, 0,
                  [=](double distance) { return below(rFreq, distance); });
}

// With an even length, the middle lies between two taps that have to differ: the response is turned by a quarter.
ZeqStatus zeqsFIRGenHighpass_64f(Zeq64f rFreq, Zeq64f* pTaps, int tapsLen, ZeqWinType winType, int doNormal,
                                 Zeq8u* pBuffer) {
    if (tapsLen % 2 == 0)
        return design(isEdge(rFreq), pTaps, tapsLen, winType, doNormal, pBuffer, 0.5,
                      [=](double distance) { return cos(angle(rFreq, distance)) / (M_PI * distance); }, -1);
    return design(isEdge(rFreq), pTaps, tapsLen, winType, doNormal, pBuffer, 0.5,
                  [=](double distance) { return all(distance) - below(rFreq, distance); });
}

ZeqStatus zeqsFIRGenBandpass_64f(Zeq64f rLowFreq, Zeq64f rHighFreq, Zeq64f* pTaps, int tapsLen, ZeqWinType winType,
                                 int doNormal, Zeq8u* pBuffer) {
    return design(isEdge(rLowFreq) && isEdge(rHighFreq) && rLowFreq < rHighFreq, pTaps, tapsLen, winType, doNormal,
                  pBuffer, (rLowFreq + rHighFreq) / 2,
                  [=](double distance) { return below(rHighFreq, distance) - below(rLowFreq, distance); });
}

ZeqStatus zeqsFIRGenBandstop_64f(Zeq64f rLowFreq, Zeq64f rHighFreq, Zeq64f* pTaps, int tapsLen, ZeqWinType winType,
                                 int doNormal, Zeq8u* pBuffer) {
    return design(isEdge(rLowFreq) && isEdge(rHighFreq) && rLowFreq < rHighFreq, pTaps, tapsLen, winType, doNormal,
                  pBuffer, 0, [=](double distance) {
        return all(distance) - (below(rHighFreq, distance) - below(rLowFreq, distance));
    });
}
