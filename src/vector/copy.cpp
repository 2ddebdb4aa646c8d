// Copy, Move, Set and Zero.
#include "blocks/bytes.h"
#include "blocks/check.h"
#include "blocks/vec.h"

namespace {

// Copy and Move both end here, so the two can't differ in how they treat overlapping ranges; a
// change made for one changes the other.
template <class T> ZeqStatus copy(const T* src, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    // The product is unsigned, so a negative len would turn into a huge byte count; the check has
    // to come first.
    zeq::MoveBytes(src, dst, len * sizeof(T));
    return ZEQ_OK;
}

// The type of an element only gives its size here. The value arrives as 16 bytes of pattern, so
// one fill serves integers, floats and complex numbers.
template <class T> ZeqStatus set(__m128i pattern, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, dst);
    zeq::SetFill(pattern, dst, len * sizeof(T));
    return ZEQ_OK;
}

}  // namespace

// The cast to __m128i keeps the bits of the splatted value and converts nothing. Zero needs no
// splat, since all bits clear is 0 in integers and +0.0 in floating point.
#define VECTORS(code)                                                                                 \
    ZeqStatus zeqsCopy_##code(const Zeq##code* pSrc, Zeq##code* pDst, int len) {                      \
        return copy(pSrc, pDst, len);                                                                 \
    }                                                                                                 \
    ZeqStatus zeqsMove_##code(const Zeq##code* pSrc, Zeq##code* pDst, int len) {                      \
        return copy(pSrc, pDst, len);                                                                 \
    }                                                                                                 \
    ZeqStatus zeqsSet_##code(Zeq##code val, Zeq##code* pDst, int len) {                               \
        return set((__m128i)zeq::splat(zeq::pushed(val)), pDst, len);                                 \
    }                                                                                                 \
    ZeqStatus zeqsZero_##code(Zeq##code* pDst, int len) { return set(__m128i{}, pDst, len); }

// Each entry defines four exports: VECTORS(8u) makes zeqsCopy_8u, which bitcopy.cpp calls for
// whole bytes, and its Move, Set and Zero.
VECTORS(8u) VECTORS(16s) VECTORS(32s) VECTORS(64s) VECTORS(32f) VECTORS(64f)
VECTORS(16sc) VECTORS(32sc) VECTORS(64sc) VECTORS(32fc) VECTORS(64fc)
