// The order of the passes.
#include "transform/fft/engine.h"

#include "transform/fft/large.h"

namespace zeq {
namespace {

// The transform of `order` 6 to 17. Passes over short spans go through the area block by block, so that
// each block stays in the first cache for all of them.
template <bool scaled, class Data, class T, class Order>
__attribute__((noinline)) ZEQ_SHARED void run(Data data, const FFTHeader<T>& spec, Order order, T* area) {
    // Counted in complex numbers, 16 KB of them: 2048 of floats or 1024 of doubles.
    constexpr int block = 16384 / (2 * sizeof(T));
    // The span is the size of the transforms finished so far. An odd order starts from 8, so that
    // factors of 4 alone remain: order 7 goes 8, 32, 128 and order 6 goes 4, 16, 64.
    int n = 1 << order, span = order % 2 ? 8 : 4;
    if (order % 2) firstPass<8>(data, area, spec.visits, n);
    else firstPass<4>(data, area, spec.visits, n);

    const T* w = spec.twiddles;
    // Every block takes the same spans, so span and w start over for each. What the last block
    // leaves in them is where the passes over the whole area go on. With 2^13 floats, four blocks
    // of 2048 each grow from 8 to 2048, and only the last pass remains.
    if (n > block) {
        int first = span;
        for (T* part = area; part < area + 2 * n; part += 2 * block)
            for (span = first, w = spec.twiddles; 4 * span <= block; span *= 4) w = middlePass(part, block, span, w);
    }
    // Strictly less, because the last pass makes the final step from n / 4 to n.
    for (; 4 * span < n; span *= 4) w = middlePass(area, n, span, w);
    lastPass<scaled>(data, area, w, n, spec.scale);
}

template <class Data, class T>
ZEQ_INLINE void runWhole(Data data, const FFTHeader<T>& spec, int order, T* area, Result result) {
    if (result == Result::scaled) return run<true>(data, spec, order, area);
    // An order known to the compiler fixes n and the number of passes in these short transforms.
    if (order == 6) return run<false>(data, spec, std::integral_constant<int, 6>{}, area);
    if (order == 7) return run<false>(data, spec, std::integral_constant<int, 7>{}, area);
    run<false>(data, spec, order, area);
}

}  // namespace

template <Direction d, class T>
void FFTComplex(const FFTHeader<T>& spec, int order, const T* src, T* dst, void* work, Result result) {
    if (order <= 5) return CodeletTableByOrder<interleaved, T, d>::row[(int)result][order](src, dst, spec.scale);
    if (order > largestWhole<T>) return FFTLarge<d>(spec, cutOf<T>(order), src, dst, (T*)work, result);
    // The destination serves as working area where it can.
    bool apart = src != dst && (uintptr_t)dst % 16 == 0;
    // The first pass reads in bit-reversed order, so with the source as its area it would
    // overwrite numbers not yet read; then work takes them.
    runWhole(InterleavedData<T, d>{src, dst}, spec, order, apart ? dst : (T*)work, result);
}

template <Direction d, class T>
void FFTSplit(const FFTHeader<T>& spec, int order, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, void* work,
              Result result) {
    if (order <= 5)
        return CodeletTableByOrder<split, T, d>::row[(int)result][order](srcRe, srcIm, dstRe, dstIm, spec.scale);
    // Exchanging real and imaginary parts on both sides turns the forward transform into the
    // inverse. The codelets above have a direction of their own, so this must come after them.
    if (d == inverse) std::swap(srcRe, srcIm), std::swap(dstRe, dstIm);
    if (order > largestWhole<T>)
        return FFTLarge(spec, cutOf<T>(order), srcRe, srcIm, dstRe, dstIm, (T*)work, result);
    // The area is one array of 2n parts, which two separate destinations can't replace, so work is
    // needed here even when they lie apart from the source.
    runWhole(SplitData<T>{srcRe, srcIm, dstRe, dstIm}, spec, order, (T*)work, result);
}

// The templates are defined in this file alone, so callers elsewhere link against these instances.
#define ENGINE(T)                                                                                           \
    template void FFTComplex<forward>(const FFTHeader<T>&, int, const T*, T*, void*, Result);                    \
    template void FFTComplex<inverse>(const FFTHeader<T>&, int, const T*, T*, void*, Result);                    \
    template void FFTSplit<forward>(const FFTHeader<T>&, int, const T*, const T*, T*, T*, void*, Result);        \
    template void FFTSplit<inverse>(const FFTHeader<T>&, int, const T*, const T*, T*, T*, void*, Result);
ENGINE(float)
ENGINE(double)

}  // namespace zeq
