// Sizes and specs.
#include "transform/dft/spec.h"

#include <limits.h>

#include "transform/formats.h"

namespace zeq {
namespace {

// ---- Sizes -----------------------------------------------------------------------------------------

template <class Kind>
ZeqStatus getSize(int length, int flag, int* pSpecSize, int* pInitSize, int* pWorkSize) {
    ZEQ_REQUIRE(notNull(pSpecSize, pInitSize, pWorkSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(length >= 1, ZEQ_ERR_LENGTH);

    // They are written in any case, with what was counted until something failed.
    DFTSizes sizes = {headerSize, 0, 0};
    ZeqStatus status = countBytes<Kind>(length, flag, sizes);
    for (Zeq64u* size : {&sizes.spec, &sizes.init, &sizes.work}) {
        if (*size) *size += 64;
        if (*size > INT_MAX && status == ZEQ_OK) status = ZEQ_ERR_LENGTH;
    }
    *pSpecSize = sizes.spec, *pInitSize = sizes.init, *pWorkSize = sizes.work;
    return status;
}

// ---- Specs -----------------------------------------------------------------------------------------

// Convolutions serve the lengths that have large factors. What the caller's memory is measured for decides.
template <class T> bool hasLargeFactors(int n) {
    return n > DFTLimits<T>::factor && DFTFactors<T>(n).count == 0;
}

// Decides for a way, and lists the sections in which its tables lie, behind the header. Pairs of real numbers
// count as complex ones; other data that doesn't lie like those has to be cut.
template <class T> Zeq64u choose(DFTHeader<T>& spec, bool real, bool split, DFTSizes room) {
    Sections sections(&spec, headerSize);
    int n = spec.length;
    bool pairs = real && n % 2 == 0;
    if (n <= longestCodelet) return headerSize;
    if (pairs) n /= 2, sections(spec.pairs, 2 * pairTwiddles(n));

    if (hasLargeFactors<T>(n)) {
        spec.way = Way::convolution;
        room.spec -= up64(sections.bytes());
        spec.convolution = DFTConvolution<T>(n, room);
        spec.convolution.list(sections);
        return sections.bytes();
    }
    spec.way = Way::passes;
    spec.plan = DFTPlan<T>(n, room.spec - sections.bytes());
    if ((split || (real && !pairs)) && spec.plan.count > 1) {
        spec.way = Way::cut;
        spec.cut = DFTCut<T>(n, real);
        spec.cut.list(sections, real);
        spec.plan = DFTPlan<T>(spec.cut.pass.m, room.spec - up64(sections.bytes()));
    }
    spec.plan.list(sections);
    return sections.bytes();
}

template <class T> void build(DFTHeader<T>& spec, bool real, Zeq8u* initBuffer) {
    if (spec.pairs) buildPairTwiddles(spec.pairs, spec.length / 2);
    if (spec.way == Way::convolution) return spec.convolution.build(atBoundary<Zeq8u>(initBuffer));
    if (spec.way == Way::cut) spec.cut.build(real);
    spec.plan.build();
}

template <class Kind> ZeqStatus init(int length, int flag, int hint, Zeq8u* pDFTSpec, Zeq8u* pInitBuffer) {
    using T = typename Kind::T;
    ZEQ_REQUIRE(notNull(pDFTSpec), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(length >= 1, ZEQ_ERR_LENGTH);

    // Until all stands, the id is 0 and no transform accepts the block, not even if it held a spec.
    DFTHeader<T>& spec = *atBoundary<DFTHeader<T>>(pDFTSpec);
    static_assert(sizeof(void*) > 4 || sizeof spec <= 572);
    spec = {};
    ZEQ_REQUIRE(isNormFlag(flag), ZEQ_ERR_FFT_FLAG);
    spec.length = length;
    spec.fwdScaled = flag == ZEQ_FFT_SCALE_FORWARD || flag == ZEQ_FFT_SCALE_BOTH;
    spec.invScaled = flag == ZEQ_FFT_SCALE_INVERSE || flag == ZEQ_FFT_SCALE_BOTH;
    spec.scale = flag == ZEQ_FFT_SCALE_BOTH ? T(1 / __builtin_sqrt((double)length)) : T(1) / T(length);

    bool fft = length > longestCodelet && powerOfTwo(length);
    if (fft) {
        Zeq8u* block = (Zeq8u*)&spec + headerSize;
        ZeqStatus status = Kind::FFTInit(&spec.fft, __builtin_ctz(length), flag, hint, block, pInitBuffer);
        if (status != ZEQ_OK) return status;
        spec.way = Way::fft;
    } else if (length > longestCodelet) {
        ZEQ_REQUIRE(length <= DFTLimits<T>::longest, ZEQ_ERR_LENGTH);
        ZEQ_REQUIRE(notNull(pInitBuffer), ZEQ_ERR_NULL);
    }
    int specSize, initSize, workSize;
    if (ZeqStatus status = getSize<Kind>(length, flag, &specSize, &initSize, &workSize)) return status;
    spec.needsWork = workSize > 0;
    if (!fft) {
        choose(spec, Kind::real, Kind::split, {(Zeq64u)specSize - 64, (Zeq64u)initSize - 64, (Zeq64u)workSize - 64});
        build(spec, Kind::real, pInitBuffer);
    }
    spec.id = Kind::id;
    return ZEQ_OK;
}

}  // namespace
}  // namespace zeq

#define SPEC(kind)                                                                                             \
    ZeqStatus zeqsDFTGetSize_##kind(int length, int flag, ZeqHint, int* pSpecSize, int* pInitSize,             \
                                    int* pWorkSize) {                                                          \
        return zeq::getSize<zeq::DFT_##kind>(length, flag, pSpecSize, pInitSize, pWorkSize);                   \
    }                                                                                                          \
    ZeqStatus zeqsDFTInit_##kind(int length, int flag, ZeqHint hint, Zeq8u* pDFTSpec, Zeq8u* pInitBuffer) {    \
        return zeq::init<zeq::DFT_##kind>(length, flag, hint, pDFTSpec, pInitBuffer);                          \
    }
SPEC(C_32fc)
SPEC(C_32f)
SPEC(R_32f)
SPEC(C_64fc)
SPEC(C_64f)
SPEC(R_64f)
