// The complex transforms: the order of the passes, and the exports, which go straight to them.
#include "transform/fft/engine.h"
#include "transform/fft/large.h"

namespace zeq {
namespace {

// ---- The order of the passes ---------------------------------------------------------------------

// Passes over short spans go through the area block by block, so that each block stays in the first cache for
// all of them. The order may be a constant; the smallest transforms gain from it. Large transforms have no work
// area for all their numbers: theirs is the destination, wherever it lies, and even if it is the source.
template <bool scaled, bool large, class Data, class T, class Order>
__attribute__((noinline)) ZEQ_SHARED void run(Data data, const FFTHeader<T>& spec, Order order, T* area) {
    constexpr int block = 16384 / (2 * sizeof(T));
    int n = 1 << order, span = order % 2 ? 8 : 4;
    if constexpr (large) {
        if (data.src != area) order % 2 ? firstPass<8, large>(data, area, spec.visits, n) : firstPass<4, large>(data, area, spec.visits, n);
        else order % 2 ? firstPassInPlace<8>(data, area, spec.visits, n) : firstPassInPlace<4>(data, area, spec.visits, n);
    } else {
        order % 2 ? firstPass<8, large>(data, area, spec.visits, n) : firstPass<4, large>(data, area, spec.visits, n);
    }

    const T* w = spec.twiddles;
    if (n > block) {
        int first = span;
        for (T* part = area; part < area + 2 * n; part += 2 * block)
            for (span = first, w = spec.twiddles; 4 * span <= block; span *= 4) w = middlePass<large>(part, block, span, w);
    }
    for (; 4 * span < n; span *= 4) w = middlePass<large>(area, n, span, w);
    lastPass<scaled, large>(data, area, w, n, spec.scale);
}

template <class Data, class T>
ZEQ_INLINE void runAny(Data data, const FFTHeader<T>& spec, int order, T* area, Result result) {
    if (result == Result::scaled) return run<true, false>(data, spec, order, area);
    switch (order) {
    case 6: return run<false, false>(data, spec, std::integral_constant<int, 6>{}, area);
    case 7: return run<false, false>(data, spec, std::integral_constant<int, 7>{}, area);
    case 8: return run<false, false>(data, spec, std::integral_constant<int, 8>{}, area);
    case 9: return run<false, false>(data, spec, std::integral_constant<int, 9>{}, area);
    default: return run<false, false>(data, spec, order, area);
    }
}

// ---- Any order -----------------------------------------------------------------------------------

template <Direction d, class T>
ZEQ_INLINE void transform(const FFTHeader<T>& spec, int order, const T* src, T* dst, void* work, Result result) {
    if (order <= 5) return CodeletTableByOrder<interleaved, T, d>::row[(int)result][order](src, dst, spec.scale);
    if (order > largestWhole<T>) return FFTLarge<d>(spec, cutOf<T>(order), src, dst, (T*)work, result);
    InterleavedData<T, d> data = {src, dst};
    if (order > largestInWork<T>)
        return result == Result::scaled ? run<true, true>(data, spec, order, dst) : run<false, true>(data, spec, order, dst);
    // The destination serves as working area where it can.
    bool apart = src != dst && (uintptr_t)dst % 16 == 0;
    runAny(data, spec, order, apart ? dst : (T*)work, result);
}

template <Direction d, class T>
ZEQ_INLINE void transform(const FFTHeader<T>& spec, int order, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm,
                          void* work, Result result) {
    if (order <= 5)
        return CodeletTableByOrder<split, T, d>::row[(int)result][order](srcRe, srcIm, dstRe, dstIm, spec.scale);
    if (d == inverse) std::swap(srcRe, srcIm), std::swap(dstRe, dstIm);
    if (order > largestInWork<T>)
        return FFTLarge(spec, cutOf<T>(order), srcRe, srcIm, dstRe, dstIm, (T*)work, result);
    runAny(SplitData<T>{srcRe, srcIm, dstRe, dstIm}, spec, order, (T*)work, result);
}

}  // namespace

template <Direction d, class T>
void FFTComplex(const FFTHeader<T>& spec, int order, const T* src, T* dst, void* work, Result result) {
    transform<d>(spec, order, src, dst, work, result);
}
template <Direction d, class T>
void FFTSplit(const FFTHeader<T>& spec, int order, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, void* work,
              Result result) {
    transform<d>(spec, order, srcRe, srcIm, dstRe, dstIm, work, result);
}

#define ENGINE(T, d)                                                                                    \
    template void FFTComplex<d>(const FFTHeader<T>&, int, const T*, T*, void*, Result);                 \
    template void FFTSplit<d>(const FFTHeader<T>&, int, const T*, const T*, T*, T*, void*, Result);
ENGINE(float, forward) ENGINE(float, inverse)
ENGINE(double, forward) ENGINE(double, inverse)

// ---- The exports ---------------------------------------------------------------------------------

namespace {

// `data` is the source and the destination, in one array each or in two.
template <class Kind, Direction d, class... Data>
ZEQ_INLINE ZeqStatus checked(const FFTSpec* pSpec, Zeq8u* pBuffer, Data... data) {
    void* work;
    if (ZeqStatus status = FFTEnter<Kind>(pSpec, pBuffer, work, data...)) return status;
    auto& spec = *(const FFTHeader<typename Kind::T>*)pSpec;
    transform<d>(spec, spec.order, data..., work, Result(spec.scaled(d)));
    return ZEQ_OK;
}

}  // namespace
}  // namespace zeq

#define INTERLEAVED(name, T, d)                                                                           \
    ZeqStatus name##_##T##c(const Zeq##T##c* pSrc, Zeq##T##c* pDst, const FFTSpec* pSpec, Zeq8u* pBuffer) { \
        return zeq::checked<zeq::FFT_C_##T##c, zeq::d>(pSpec, pBuffer, (const Zeq##T*)pSrc, (Zeq##T*)pDst); \
    }                                                                                                     \
    ZeqStatus name##_##T##c_I(Zeq##T##c* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer) {                 \
        return name##_##T##c(pSrcDst, pSrcDst, pSpec, pBuffer);                                           \
    }
#define SPLIT(name, T, d)                                                                                 \
    ZeqStatus name##_##T(const Zeq##T* pSrcRe, const Zeq##T* pSrcIm, Zeq##T* pDstRe, Zeq##T* pDstIm,      \
                         const FFTSpec* pSpec, Zeq8u* pBuffer) {                                          \
        return zeq::checked<zeq::FFT_C_##T, zeq::d>(pSpec, pBuffer, pSrcRe, pSrcIm, pDstRe, pDstIm);      \
    }                                                                                                     \
    ZeqStatus name##_##T##_I(Zeq##T* pSrcDstRe, Zeq##T* pSrcDstIm, const FFTSpec* pSpec, Zeq8u* pBuffer) { \
        return name##_##T(pSrcDstRe, pSrcDstIm, pSrcDstRe, pSrcDstIm, pSpec, pBuffer);                    \
    }
#define TRANSFORMS(T)                             \
    INTERLEAVED(zeqsFFTFwd_CToC, T, forward)      \
    INTERLEAVED(zeqsFFTInv_CToC, T, inverse)      \
    SPLIT(zeqsFFTFwd_CToC, T, forward)            \
    SPLIT(zeqsFFTInv_CToC, T, inverse)            \
    ZEQ_FFT_SPEC(C_##T##c)                        \
    ZEQ_FFT_SPEC(C_##T)

TRANSFORMS(32f)
TRANSFORMS(64f)
