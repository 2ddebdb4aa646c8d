// Between Cartesian and polar form.
#include <algorithm>

#include "blocks/bytes.h"
#include "blocks/check.h"
#include "blocks/integers.h"
#include "blocks/order.h"
#include "blocks/parts.h"
#include "vmath/vmath.h"

namespace {

using namespace zeq;

// So many elements lie on the stack between two steps.
template <class T> constexpr int blockLen = 1024 / sizeof(T);

// ---- To polar form -----------------------------------------------------------------------------

// Both halves run, even if one of them fails. Magnitudes that are to lie on a source wait, block after block, until
// the phases are there.
template <class T, class Magnitude, class Phase, class... S>
ZeqStatus toPolar(T* magnitudes, T* phases, int len, Magnitude magnitude, Phase phase, const S*... src) {
    const bool onSource = (((const void*)src == magnitudes) || ...);
    if (onSource && notNull(src..., phases) && isLength(len, src..., phases)) {
        alignas(16) T sizes[blockLen<T>];
        for (int i = 0; i < len; i += blockLen<T>) {
            const int n = std::min(len - i, blockLen<T>);
            magnitude(src + i..., sizes, n);
            phase(src + i..., phases + i, n);
            MoveBytes(sizes, magnitudes + i, n * sizeof(T));
        }
        return ZEQ_OK;
    }
    ZeqStatus first = magnitude(src..., magnitudes, len), second = phase(src..., phases, len);
    return first ? first : second;
}

// ---- And back ----------------------------------------------------------------------------------

// Calls store(i, n, sines, cosines) for block after block of n angles from i on. anglesAt(i, n, buffer)
// says where they are, and may put them into the buffer.
template <class T, class Angles, class Store>
ZEQ_INLINE void eachBlock(int len, Angles anglesAt, Store store) {
    alignas(16) T sines[blockLen<T>], cosines[blockLen<T>];
    for (int i = 0; i < len; i += blockLen<T>) {
        int n = std::min(len - i, blockLen<T>);
        if constexpr (sizeof(T) == 4) VmathSinCosLA_32f(anglesAt(i, n, sines), sines, cosines, n);
        else VmathSinCosLA_64f(anglesAt(i, n, sines), sines, cosines, n);
        store(i, n, sines, cosines);
    }
}

template <class T> ZeqStatus toParts(const T* magnitudes, const T* phases, T* re, T* im, int len) {
    ZEQ_REQUIRE_VECTORS(len, magnitudes, phases, re, im);
    auto anglesAt = [=](int i, int, T*) { return phases + i; };
    auto rule = [](auto size, auto sine, auto cosine) { return Parts<T>{size * cosine, size * sine}; };
    eachBlock<T>(len, anglesAt, [=](int i, int n, const T* sines, const T* cosines) {
        mapParts(re + i, im + i, n, rule, magnitudes + i, sines, cosines);
    });
    return ZEQ_OK;
}

template <class T, class C> ZeqStatus toComplex(const T* magnitudes, const T* phases, C* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, magnitudes, phases, dst);
    auto anglesAt = [=](int i, int, T*) { return phases + i; };
    auto rule = [](auto size, auto sine, auto cosine) { return join(size * cosine, size * sine); };
    eachBlock<T>(len, anglesAt, [=](int i, int n, const T* sines, const T* cosines) {
        mapBy<lanes<T>>(dst + i, n, rule, magnitudes + i, sines, cosines);
    });
    return ZEQ_OK;
}

ZeqStatus toComplex(const Zeq16s* magnitudes, const Zeq16s* phases, Zeq16sc* dst, int len, int sizeFactor,
                    int angleFactor) {
    ZEQ_REQUIRE_VECTORS(len, magnitudes, phases, dst);
    NearestScope scope;
    auto scaledBy = [](int scaleFactor) {
        return [scale = ScaledBy<float>(scaleFactor)](Vec<Zeq16s> x) __attribute__((always_inline)) {
            return scale(widened<float, Zeq16s>(x));
        };
    };
    auto anglesAt = [=, angle = scaledBy(angleFactor)](int i, int n, float* buffer) {
        mapBy<4>(buffer, n, angle, phases + i);
        return buffer;
    };
    // Angles beyond single precision have no direction, and give 0.
    auto rounded = [](Vec<float> x) {
        return saturated<Zeq16s>(where(x == x, toIntegers(smaller(x, splat(0x1p16f)))));
    };
    auto rule = [=, size = scaledBy(sizeFactor)](Vec<Zeq16s> x, Vec<float> sine, Vec<float> cosine) {
        return join(rounded(size(x) * cosine), rounded(size(x) * sine)).part[0];
    };
    eachBlock<float>(len, anglesAt, [=](int i, int n, const float* sines, const float* cosines) {
        mapBy<4>(dst + i, n, rule, magnitudes + i, sines, cosines);
    });
    return ZEQ_OK;
}

}  // namespace

#define POLAR_FORMS(T, C)                                                                                   \
    ZeqStatus zeqsCartToPolar_##T(const Zeq##T* pSrcRe, const Zeq##T* pSrcIm, Zeq##T* pMagnitudes,          \
                                  Zeq##T* pPhases, int len) {                                               \
        return toPolar(pMagnitudes, pPhases, len, zeqsMagnitude_##T, zeqsPhase_##T, pSrcRe, pSrcIm);        \
    }                                                                                                       \
    ZeqStatus zeqsCartToPolar_##C(const Zeq##C* pSrc, Zeq##T* pMagnitudes, Zeq##T* pPhases, int len) {      \
        return toPolar(pMagnitudes, pPhases, len, zeqsMagnitude_##C, zeqsPhase_##C, pSrc);                  \
    }                                                                                                       \
    ZeqStatus zeqsPolarToCart_##T(const Zeq##T* pMagnitudes, const Zeq##T* pPhases, Zeq##T* pDstRe,         \
                                  Zeq##T* pDstIm, int len) {                                                \
        return toParts(pMagnitudes, pPhases, pDstRe, pDstIm, len);                                          \
    }                                                                                                       \
    ZeqStatus zeqsPolarToCart_##C(const Zeq##T* pMagnitudes, const Zeq##T* pPhases, Zeq##C* pDst, int len) { \
        return toComplex(pMagnitudes, pPhases, pDst, len);                                                  \
    }
POLAR_FORMS(32f, 32fc)
POLAR_FORMS(64f, 64fc)

ZeqStatus zeqsCartToPolar_16sc_Sfs(const Zeq16sc* pSrc, Zeq16s* pMagnitudes, Zeq16s* pPhases, int len,
                                   int magnitudeScaleFactor, int phaseScaleFactor) {
    ZEQ_REQUIRE(notNull(pMagnitudes), ZEQ_ERR_NULL);        // here, no phases come without them
    auto magnitude = [=](auto... x) { return zeqsMagnitude_16sc_Sfs(x..., magnitudeScaleFactor); };
    auto phase = [=](auto... x) { return zeqsPhase_16sc_Sfs(x..., phaseScaleFactor); };
    return toPolar(pMagnitudes, pPhases, len, magnitude, phase, pSrc);
}
ZeqStatus zeqsPolarToCart_16sc_Sfs(const Zeq16s* pMagnitudes, const Zeq16s* pPhases, Zeq16sc* pDst, int len,
                                   int magnitudeScaleFactor, int phaseScaleFactor) {
    return toComplex(pMagnitudes, pPhases, pDst, len, magnitudeScaleFactor, phaseScaleFactor);
}
