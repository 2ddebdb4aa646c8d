// The complex transforms: the order of the passes, and the exports, which go straight to them.
#include "transform/fft/engine.h"
#include "transform/fft/large.h"
#include "transform/fft/rectangle.h"

namespace zeq {
namespace {

// ---- The order of the passes ---------------------------------------------------------------------

template <int k> constexpr std::integral_constant<int, k> constant{};

// The area holds the numbers between the passes: memory of its own, or the destination. A large transform
// always uses the destination, wherever that lies and even if it is the source. The order may be a
// constant, from which small transforms gain.
template <bool scaled, bool large, class Data, class T, class Order>
__attribute__((noinline)) ZEQ_SHARED void run(Data data, const FFTHeader<T>& spec, Order order, T* area) {
    int n = 1 << order;
    auto first = [&](auto radix) ALWAYS_INLINE {
        if constexpr (large)
            if (data.src == area) return firstPassInPlace<radix>(data, area, spec.visits, n);
        firstPass<radix, large>(data, area, spec.visits, n);
    };
    order % 2 ? first(constant<8>) : first(constant<4>);

    // Passes over short spans go through the area block by block, so that each block stays in the first cache
    // for all of them; and so do longer ones, with the second cache.
    int span = order % 2 ? 8 : 4;
    const T* w = spec.twiddles;
    for (int bytes : {1 << 14, 1 << 19, INT32_MAX}) {
        int block = std::min<int>(n, bytes / (2 * sizeof(T))), shortest = span;
        const T* records = w;
        for (T* part = area; part < area + 2 * n; part += 2 * block)
            for (span = shortest, w = records; 4 * span <= block && 4 * span < n; span *= 4)
                w = middlePass<large>(part, block, span, w);
        if (block == n) break;
    }
    lastPass<scaled, large>(data, area, w, n, spec.scale);
}

// ---- Any order -----------------------------------------------------------------------------------

// Orders for which the work area holds all numbers.
template <class Data, class T>
ZEQ_INLINE void runInWork(Data data, const FFTHeader<T>& spec, int order, T* area, Result result) {
    if (result == Result::scaled) return run<true, false>(data, spec, order, area);
    switch (order) {
    case 6: return run<false, false>(data, spec, constant<6>, area);
    case 7: return run<false, false>(data, spec, constant<7>, area);
    case 8: return run<false, false>(data, spec, constant<8>, area);
    case 9: return run<false, false>(data, spec, constant<9>, area);
    default: return run<false, false>(data, spec, order, area);
    }
}

template <Direction d, class T>
ZEQ_INLINE void transform(const FFTHeader<T>& spec, int order, const T* src, T* dst, void* work,
                          Result result) {
    auto codelets = CodeletTableByOrder<Numbers::interleaved, T, d>::row[(int)result];
    if (order <= 5) return codelets[order](src, dst, spec.scale);
    if constexpr (sizeof(T) == 8)
        if (order <= 7) return rectangles<d>[(int)result][order - 6](src, dst, spec.scale);
    if (order > largestWhole<T>) return FFTLarge<d>(spec, cutOf<T>(order), src, dst, (T*)work, result);
    InterleavedData<T, d> data = {src, dst};
    if (order <= largestInWork<T>) {
        bool fits = src != dst && (uintptr_t)dst % 16 == 0;     // to be the area as well
        return runInWork(data, spec, order, fits ? dst : (T*)work, result);
    }
    if (result == Result::scaled) run<true, true>(data, spec, order, dst);
    else run<false, true>(data, spec, order, dst);
}

template <Direction d, class T>
ZEQ_INLINE void transform(const FFTHeader<T>& spec, int order, const T* srcRe, const T* srcIm, T* dstRe,
                          T* dstIm, void* work, Result result) {
    auto codelets = CodeletTableByOrder<Numbers::split, T, d>::row[(int)result];
    if (order <= 5) return codelets[order](srcRe, srcIm, dstRe, dstIm, spec.scale);
    if (d == inverse) std::swap(srcRe, srcIm), std::swap(dstRe, dstIm);
    if (order > largestInWork<T>)
        return FFTLarge(spec, cutOf<T>(order), srcRe, srcIm, dstRe, dstIm, (T*)work, result);
    runInWork(SplitData<T>{srcRe, srcIm, dstRe, dstIm}, spec, order, (T*)work, result);
}

}  // namespace

template <Direction d, class T>
void FFTComplex(const FFTHeader<T>& spec, int order, const T* src, T* dst, void* work, Result result) {
    transform<d>(spec, order, src, dst, work, result);
}
template <Direction d, class T>
void FFTSplit(const FFTHeader<T>& spec, int order, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm,
              void* work, Result result) {
    transform<d>(spec, order, srcRe, srcIm, dstRe, dstIm, work, result);
}

#define ENGINE(T, d)                                                                                \
    template ZEQ_SHARED void FFTComplex<d>(const FFTHeader<T>&, int, const T*, T*, void*, Result);  \
    template ZEQ_SHARED void FFTSplit<d>(const FFTHeader<T>&, int, const T*, const T*, T*, T*, void*, Result);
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

#define INTERLEAVED(name, T, d)                                                                            \
    ZeqStatus name(const Zeq##T##c* pSrc, Zeq##T##c* pDst, const FFTSpec* pSpec, Zeq8u* pBuffer) {         \
        return zeq::checked<zeq::FFT_C_##T##c, zeq::d>(pSpec, pBuffer, (const Zeq##T*)pSrc, (Zeq##T*)pDst); \
    }                                                                                                      \
    ZeqStatus name##_I(Zeq##T##c* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer) {                         \
        return name(pSrcDst, pSrcDst, pSpec, pBuffer);                                                     \
    }
#define SPLIT(name, T, d)                                                                                  \
    ZeqStatus name(const Zeq##T* pSrcRe, const Zeq##T* pSrcIm, Zeq##T* pDstRe, Zeq##T* pDstIm,             \
                   const FFTSpec* pSpec, Zeq8u* pBuffer) {                                                 \
        return zeq::checked<zeq::FFT_C_##T, zeq::d>(pSpec, pBuffer, pSrcRe, pSrcIm, pDstRe, pDstIm);       \
    }                                                                                                      \
    ZeqStatus name##_I(Zeq##T* pSrcDstRe, Zeq##T* pSrcDstIm, const FFTSpec* pSpec, Zeq8u* pBuffer) {       \
        return name(pSrcDstRe, pSrcDstIm, pSrcDstRe, pSrcDstIm, pSpec, pBuffer);                           \
    }
#define TRANSFORMS(T)                                 \
    INTERLEAVED(zeqsFFTFwd_CToC_##T##c, T, forward)   \
    INTERLEAVED(zeqsFFTInv_CToC_##T##c, T, inverse)   \
    SPLIT(zeqsFFTFwd_CToC_##T, T, forward)            \
    SPLIT(zeqsFFTInv_CToC_##T, T, inverse)            \
    ZEQ_FFT_SPEC(C_##T##c)                            \
    ZEQ_FFT_SPEC(C_##T)

TRANSFORMS(32f)
TRANSFORMS(64f)
