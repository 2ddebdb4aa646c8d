// The Hilbert transform: to the spectrum and back, without the negative frequencies.
#include <limits.h>

#include <algorithm>

#include "blocks/check.h"
#include "blocks/layout.h"
#include "blocks/vec.h"

namespace {

using namespace zeq;

// It lies at the start of the caller's block, with the two specs behind it.
struct __attribute__((packed)) HilbertSpec {
    int id;                 // 0 in a block whose Init failed
    int length;
    Zeq8u *complex, *real;  // the specs
};
constexpr int hilbertId = 0x434D4145;

struct HilbertSizes { int complex, real, buffer; };

ZeqStatus sizesOf(int length, int hint, HilbertSizes& sizes) {
    ZEQ_REQUIRE(length >= 1, ZEQ_ERR_LENGTH);
    int init[2], work[2];
    constexpr FFTNormFlag flag = ZEQ_FFT_SCALE_INVERSE;
    ZeqStatus status = zeqsDFTGetSize_C_32fc(length, flag, hint, &sizes.complex, &init[0], &work[0]);
    if (status == ZEQ_OK) status = zeqsDFTGetSize_R_32f(length, flag, hint, &sizes.real, &init[1], &work[1]);
    if (status != ZEQ_OK) return status;
    // The sum is made in 64 bits, as two int sizes can exceed INT_MAX. The 48 bytes cover up to 15
    // for the boundary and 32 for the header.
    ZEQ_REQUIRE((Zeq64u)sizes.complex + sizes.real + 48 <= INT_MAX, ZEQ_ERR_LENGTH);
    // The steps run one after another, so one buffer of the largest size serves them all.
    sizes.buffer = std::max({init[0], work[0], init[1], work[1]});
    return ZEQ_OK;
}

Zeq8u* inBlock(Zeq8u* block) { return atBoundary<Zeq8u, 16>(block); }

}  // namespace

ZeqStatus zeqsHilbertGetSize_32f32fc(int length, ZeqHint hint, int* pSpecSize, int* pBufferSize) {
    ZEQ_REQUIRE(notNull(pSpecSize, pBufferSize), ZEQ_ERR_NULL);
    HilbertSizes sizes;
    if (ZeqStatus status = sizesOf(length, hint, sizes)) return status;
    *pSpecSize = sizes.complex + sizes.real + 48, *pBufferSize = sizes.buffer + 16;
    return ZEQ_OK;
}

ZeqStatus zeqsHilbertInit_32f32fc(int length, ZeqHint hint, Zeq8u* pSpec, Zeq8u* pBuffer) {
    ZEQ_REQUIRE(notNull(pSpec, pBuffer), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(length >= 1, ZEQ_ERR_LENGTH);
    HilbertSpec& spec = *(HilbertSpec*)pSpec;
    HilbertSizes sizes;
    // Cleared first and set last, so the transform turns away a block whose sizes were refused.
    spec.id = 0;
    if (ZeqStatus status = sizesOf(length, hint, sizes)) return status;
    spec.length = length;
    // The header lies at pSpec itself, on a boundary or not, and ends before these 32 bytes do.
    // The pointers are absolute: a copied block would still lead to the old specs.
    spec.complex = inBlock(pSpec) + 32, spec.real = spec.complex + sizes.complex;
    zeqsDFTInit_C_32fc(length, ZEQ_FFT_SCALE_INVERSE, hint, spec.complex, inBlock(pBuffer));
    zeqsDFTInit_R_32f(length, ZEQ_FFT_SCALE_INVERSE, hint, spec.real, inBlock(pBuffer));
    spec.id = hilbertId;
    return ZEQ_OK;
}

ZeqStatus zeqsHilbert_32f32fc(const Zeq32f* pSrc, Zeq32fc* pDst, const Zeq8u* pSpec, Zeq8u* pBuffer) {
    ZEQ_REQUIRE(notNull(pSrc, pDst, pSpec, pBuffer), ZEQ_ERR_NULL);
    const HilbertSpec& spec = *(const HilbertSpec*)pSpec;
    ZEQ_REQUIRE(spec.id == hilbertId, ZEQ_ERR_SPEC);
    int n = spec.length, positive = (n - 1) / 2;
    // Here bins 0 and n/2 are all there is, and both stay as they are, so the result is the source
    // with zero imaginary parts.
    if (n <= 2) {
        Zeq32f first = get(pSrc), last = get(pSrc + n - 1);     // the source may be the start of the destination
        put(pDst, {first, 0}), put(pDst + n - 1, {last, 0});
        return ZEQ_OK;
    }
    Zeq8u* work = inBlock(pBuffer);
    // CCS holds bins 0 to n/2 as complex numbers, just where the complex transform below expects
    // them.
    ZeqStatus status = zeqsDFTFwd_RToCCS_32f(pSrc, (Zeq32f*)pDst, spec.real, work);
    if (status != ZEQ_OK) return status;
    // Doubling makes up for the negative bins cleared next, while bin 0 and, for even n, bin n/2
    // stay single. With n = 8, bins 1 to 3 are doubled and 5 to 7 cleared; with n = 7, 4 to 6 are
    // cleared.
    zeqsAdd_32fc_I(pDst + 1, pDst + 1, positive);
    zeqsZero_32fc(pDst + n / 2 + 1, positive);
    return zeqsDFTInv_CToC_32fc(pDst, pDst, spec.complex, work);
}
