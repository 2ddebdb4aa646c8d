// Sizes and specs.
#include "transform/dft/spec.h"

#include <limits.h>

#include <algorithm>

#include "transform/formats.h"

namespace zeq {
namespace {

// ---- Sizes -----------------------------------------------------------------------------------------

// Of what lies behind the first 64-byte boundary, and with the way there.
template <class Kind> ZeqStatus measure(int length, FFTNormFlag flag, DFTSizes& sizes) {
    sizes = {headerSize, 0, 0};
    if (ZeqStatus status = countBytes<Kind>(length, flag, sizes)) return status;
    bool fit = std::max({sizes.spec, sizes.init, sizes.work}) <= INT_MAX - 64;
    return fit ? ZEQ_OK : ZEQ_ERR_LENGTH;
}
int withSlack(Zeq64u size) { return size ? size + 64 : 0; }

template <class Kind>
ZeqStatus getSize(int length, FFTNormFlag flag, int* pSpecSize, int* pInitSize, int* pWorkSize) {
    ZEQ_REQUIRE(notNull(pSpecSize, pInitSize, pWorkSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(length >= 1, ZEQ_ERR_LENGTH);

    // They are written in any case, with what was counted until something failed.
    DFTSizes sizes;
    ZeqStatus status = measure<Kind>(length, flag, sizes);
    *pSpecSize = withSlack(sizes.spec), *pInitSize = withSlack(sizes.init), *pWorkSize = withSlack(sizes.work);
    return status;
}

// ---- Specs -----------------------------------------------------------------------------------------

// Convolutions serve the lengths with large factors. What the caller's memory is measured for decides.
template <class T> bool hasLargeFactors(int n) {
    return n > DFTLimits<T>::factor && DFTFactors<T>(n).count == 0;
}

// Decides for a way, and lists the sections with its tables, behind the header. An even number of real ones
// counts as half as many complex numbers. What doesn't lie like those has to be cut.
template <class T> Zeq64u choose(DFTHeader<T>& spec, bool real, bool split, DFTSizes room) {
    Sections sections(&spec, headerSize);
    int n = spec.length;
    bool pairs = real && n % 2 == 0;
    auto left = [&] { return room.spec - up64(sections.bytes()); };
    if (pairs) n /= 2, sections(spec.pairs, 2 * pairTwiddles(n));

    if (hasLargeFactors<T>(n)) {
        spec.way = DFTWay::convolution;
        spec.convolution = DFTConvolution<T>(n, {left(), room.init, room.work});
        spec.convolution.list(sections);
        return sections.bytes();
    }
    spec.way = DFTWay::passes;
    spec.plan = DFTPlan<T>(n, left());
    if ((split || (real && !pairs)) && spec.plan.count > 1) {
        spec.way = DFTWay::cut;
        spec.cut = DFTCut<T>(spec.plan);
        spec.cut.list(sections, real);
        spec.plan = DFTPlan<T>(spec.cut.pass.m, left());
    }
    spec.plan.list(sections);
    return sections.bytes();
}

template <class T> void build(DFTHeader<T>& spec, bool real, Zeq8u* initBuffer) {
    if (spec.pairs) buildPairTwiddles(spec.pairs, spec.length / 2);
    if (spec.way == DFTWay::convolution) return spec.convolution.build(atBoundary<Zeq8u>(initBuffer));
    if (spec.way == DFTWay::cut) spec.cut.build(real);
    spec.plan.build();
}

template <class Kind> ZeqStatus init(int length, FFTNormFlag flag, int hint, Zeq8u* pDFTSpec, Zeq8u* pInitBuffer) {
    using T = typename Kind::T;
    ZEQ_REQUIRE(notNull(pDFTSpec), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(length >= 1, ZEQ_ERR_LENGTH);

    // Until all stands, the id is 0 and no transform accepts the block, not even if it held a spec.
    DFTHeader<T>& spec = *atBoundary<DFTHeader<T>>(pDFTSpec);
    static_assert(sizeof spec <= headerSize);
    spec = {};
    ZEQ_REQUIRE(isNormFlag(flag), ZEQ_ERR_FFT_FLAG);
    spec.length = length;
    spec.fwdScaled = scales(flag, forward), spec.invScaled = scales(flag, inverse);
    spec.scale = flag == ZEQ_FFT_SCALE_BOTH ? T(1 / __builtin_sqrt((double)length)) : T(1) / T(length);

    bool isLong = length > longestCodelet, fft = isLong && isPowerOfTwo(length);
    if (fft) {
        Zeq8u* block = (Zeq8u*)&spec + headerSize;
        ZeqStatus status = Kind::FFTInit(&spec.fft, __builtin_ctz(length), flag, hint, block, pInitBuffer);
        if (status != ZEQ_OK) return status;
    } else if (isLong) {
        ZEQ_REQUIRE(length <= DFTLimits<T>::longest, ZEQ_ERR_LENGTH);
        ZEQ_REQUIRE(notNull(pInitBuffer), ZEQ_ERR_NULL);
    }
    DFTSizes sizes;
    if (ZeqStatus status = measure<Kind>(length, flag, sizes)) return status;
    spec.needsWork = sizes.work > 0;
    spec.way = fft ? DFTWay::fft : DFTWay::codelet;
    if (isLong && !fft) {
        choose(spec, Kind::real, Kind::split, sizes);
        build(spec, Kind::real, pInitBuffer);
    }
    spec.id = Kind::id;
    return ZEQ_OK;
}

}  // namespace
}  // namespace zeq

#define SPEC(kind)                                                                                             \
    ZeqStatus zeqsDFTGetSize_##kind(int length, FFTNormFlag flag, ZeqHint, int* pSpecSize, int* pInitSize,     \
                                    int* pWorkSize) {                                                          \
        return zeq::getSize<zeq::DFT_##kind>(length, flag, pSpecSize, pInitSize, pWorkSize);                   \
    }                                                                                                          \
    ZeqStatus zeqsDFTInit_##kind(int length, FFTNormFlag flag, ZeqHint hint, Zeq8u* pDFTSpec,                  \
                                 Zeq8u* pInitBuffer) {                                                         \
        return zeq::init<zeq::DFT_##kind>(length, flag, hint, pDFTSpec, pInitBuffer);                          \
    }
SPEC(C_32fc)
SPEC(C_32f)
SPEC(R_32f)
SPEC(C_64fc)
SPEC(C_64f)
SPEC(R_64f)
