// Between Cartesian and polar form.
#include <algorithm>

#include "blocks/check.h"
#include "blocks/order.h"
#include "blocks/map.h"
#include "blocks/parts.h"
#include "vmath/integers.h"
#include "vmath/vmath.h"

namespace {

using namespace zeq;

// Both halves run, even if one of them fails.
ZEQ_INLINE ZeqStatus firstOf(ZeqStatus magnitudes, ZeqStatus phases) { return magnitudes ? magnitudes : phases; }

// Overloads by element type, so that eachBlock() can call either routine under one name.
VmathStatus sineCosine(const float* x, float* sine, float* cosine, int n) { return VmathSinCosLA_32f(x, sine, cosine, n); }
VmathStatus sineCosine(const double* x, double* sine, double* cosine, int n) { return VmathSinCosLA_64f(x, sine, cosine, n); }

// Calls store(i, n, sines, cosines) for one block of n angles after the other. anglesFrom(i, n, buffer)
// says where they are, and may put them into the buffer.
template <class T, class Angles, class Store> ZEQ_INLINE void eachBlock(int len, Angles anglesFrom, Store store) {
    // A buffer holds 1024 bytes, 256 floats or 128 doubles. Both are whole numbers of registers,
    // so only the last block can end in a partial step: 600 floats go as 256, 256 and 88.
    constexpr int most = 1024 / sizeof(T);
    alignas(16) T sines[most], cosines[most];
    for (int i = 0; i < len; i += most) {
        int n = std::min(len - i, most);
        // The array of sines doubles as the buffer for angles. If anglesFrom() fills it, the sines
        // replace the angles in place.
        sineCosine(anglesFrom(i, n, sines), sines, cosines, n);
        store(i, n, sines, cosines);
    }
}

constexpr auto product = [](auto a, auto b) { return a * b; };

// The angles are read where they lie, and a block's sines and cosines are complete before anything
// is stored, so either output may be the phases. The magnitudes are read again for the real parts,
// so im must not be the magnitudes.
template <class T> ZeqStatus toParts(const T* magnitudes, const T* phases, T* re, T* im, int len) {
    ZEQ_REQUIRE_VECTORS(len, magnitudes, phases, re, im);
    eachBlock<T>(len, [=](int i, int, T*) { return phases + i; }, [=](int i, int n, const T* sines, const T* cosines) {
        map(im + i, n, product, magnitudes + i, sines);     // first, so that re may be the magnitudes
        map(re + i, n, product, magnitudes + i, cosines);
    });
    return ZEQ_OK;
}

// An element of dst is twice as wide as one of the sources. Storing a block over the start of a
// source would destroy values that later blocks still have to read.
template <class T, class C> ZeqStatus toComplex(const T* magnitudes, const T* phases, C* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, magnitudes, phases, dst);
    eachBlock<T>(len, [=](int i, int, T*) { return phases + i; }, [=](int i, int n, const T* sines, const T* cosines) {
        // Size and angle meet in one step of 4 floats or 2 doubles: size 2 at angle 0 has cosine 1
        // and sine 0, and gives (2, 0).
        mapBy<lanes<T>>(dst + i, n, [](auto size, auto sine, auto cosine) { return join(size * cosine, size * sine); },
                        magnitudes + i, sines, cosines);
    });
    return ZEQ_OK;
}

}  // namespace

// The two calls are arguments of firstOf(), and C++ leaves their order open. Neither output may
// overlap the sources, as the other call may still have to read them.
#define CART_TO_POLAR(code)                                                                                 \
    ZeqStatus zeqsCartToPolar_##code(const Zeq##code* pSrcRe, const Zeq##code* pSrcIm, Zeq##code* pMagnitudes, \
                                     Zeq##code* pPhases, int len) {                                         \
        return firstOf(zeqsMagnitude_##code(pSrcRe, pSrcIm, pMagnitudes, len),                              \
                       zeqsPhase_##code(pSrcRe, pSrcIm, pPhases, len));                                     \
    }                                                                                                       \
    ZeqStatus zeqsCartToPolar_##code##c(const Zeq##code##c* pSrc, Zeq##code* pMagnitudes, Zeq##code* pPhases, \
                                        int len) {                                                          \
        return firstOf(zeqsMagnitude_##code##c(pSrc, pMagnitudes, len), zeqsPhase_##code##c(pSrc, pPhases, len)); \
    }
CART_TO_POLAR(32f)
CART_TO_POLAR(64f)

ZeqStatus zeqsCartToPolar_16sc_Sfs(const Zeq16sc* pSrc, Zeq16s* pMagnitudes, Zeq16s* pPhases, int len,
                                   int magnitudeScaleFactor, int phaseScaleFactor) {
    // Here the order is fixed: the magnitudes come first, and if they fail, pPhases stays
    // untouched.
    ZeqStatus status = zeqsMagnitude_16sc_Sfs(pSrc, pMagnitudes, len, magnitudeScaleFactor);
    return status ? status : zeqsPhase_16sc_Sfs(pSrc, pPhases, len, phaseScaleFactor);
}

ZeqStatus zeqsPolarToCart_32f(const Zeq32f* pMagnitudes, const Zeq32f* pPhases, Zeq32f* pDstRe, Zeq32f* pDstIm, int len) {
    return toParts(pMagnitudes, pPhases, pDstRe, pDstIm, len);
}
ZeqStatus zeqsPolarToCart_64f(const Zeq64f* pMagnitudes, const Zeq64f* pPhases, Zeq64f* pDstRe, Zeq64f* pDstIm, int len) {
    return toParts(pMagnitudes, pPhases, pDstRe, pDstIm, len);
}
ZeqStatus zeqsPolarToCart_32fc(const Zeq32f* pMagnitudes, const Zeq32f* pPhases, Zeq32fc* pDst, int len) {
    return toComplex(pMagnitudes, pPhases, pDst, len);
}
ZeqStatus zeqsPolarToCart_64fc(const Zeq64f* pMagnitudes, const Zeq64f* pPhases, Zeq64fc* pDst, int len) {
    return toComplex(pMagnitudes, pPhases, pDst, len);
}

ZeqStatus zeqsPolarToCart_16sc_Sfs(const Zeq16s* pMagnitudes, const Zeq16s* pPhases, Zeq16sc* pDst, int len,
                                   int magnitudeScaleFactor, int phaseScaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, pMagnitudes, pPhases, pDst);
    // _mm_cvtps_epi32 rounds as the control register says, so the scope has to last until the
    // final block is stored. Halves go to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
    NearestScope scope;
    // So that every product is a finite float.
    float sizeFactor = (float)scaling(magnitudeScaleFactor, -112, 126);
    // At the lower bound -32768 * 2^112 is -2^127, still within a float's range. At the upper one
    // the factor is 2^-126, the smallest normal float.
    float angleFactor = (float)scaling(phaseScaleFactor, -112, 126);
    // Exact, since 16-bit integers fit the 24 bits of a float's significand and the factor is a
    // power of two.
    auto scaled = [](Vec<Zeq16s> x, float factor) __attribute__((always_inline)) {
        return _mm_cvtepi32_ps((__m128i)widened<Zeq16s>(x)) * factor;
    };
    eachBlock<float>(len, [=](int i, int n, float* angles) {
        // Integer phases must become floats first, so this caller does use the buffer.
        mapBy<4>(angles, n, [=](Vec<Zeq16s> x) { return scaled(x, angleFactor); }, pPhases + i);
        return angles;
    }, [=](int i, int n, const float* sines, const float* cosines) {
        mapBy<4>(pDst + i, n, [=](Vec<Zeq16s> x, Vec<float> sine, Vec<float> cosine) {
            Vec<float> size = scaled(x, sizeFactor);
            // Beyond the range of 32 bits the conversion yields INT32_MIN, which would turn a
            // large positive value into -32768. Held to 65536, it is packed to 32767 instead.
            // Large negative values need no bound, as INT32_MIN packs to the right end.
            auto rounded = [](Vec<float> x) { return _mm_cvtps_epi32(smaller(x, Vec<float>{} + 0x1p16f)); };
            // Four real parts land in the lower half and four imaginary ones in the upper. The
            // next line brings the upper half down and interleaves the two into re, im pairs.
            __m128i parts = _mm_packs_epi32(rounded(size * cosine), rounded(size * sine));
            return (Vec<Zeq16sc>)_mm_unpacklo_epi16(parts, _mm_unpackhi_epi64(parts, parts));
        }, pMagnitudes + i, sines, cosines);
    });
    return ZEQ_OK;
}
