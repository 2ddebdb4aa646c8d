// SampleUp and SampleDown: zeros between elements, and elements left out. Only bits move.
#include <algorithm>

#include "blocks/bytes.h"
#include "blocks/check.h"
#include "blocks/vec.h"

namespace {

using namespace zeq;

// By 2, elements are the real or the imaginary parts of complex ones, which other functions take apart and put
// together. Elements of 16 bytes have none.
template <int size> struct PairsOf {
    static constexpr bool exist = false;
};
// A phase of 0 or 1 is the position within a pair, so it picks the real or the imaginary part.
// Going up, the element array is passed as that part and null as the other, whose places are to
// become the zeros.
#define PAIRS(size, T, C)                                                                                   \
    template <> struct PairsOf<size> {                                                                      \
        static constexpr bool exist = true;                                                                 \
        static void take(const void* src, void* dst, int len, int part) {                                   \
            (part ? zeqsImag_##C : zeqsReal_##C)((const Zeq##C*)src, (Zeq##T*)dst, len);                    \
        }                                                                                                   \
        static void spread(const void* src, void* dst, int len, int part) {                                 \
            auto x = (const Zeq##T*)src;                                                                    \
            zeqsRealToCplx_##T(part ? nullptr : x, part ? x : nullptr, (Zeq##C*)dst, len);                  \
        }                                                                                                   \
    };
// The size of an element picks the entry, not its type: 4 bytes serve 16sc as well as 32f, 8 bytes
// 32fc as well as 64f.
PAIRS(2, 16s, 16sc)
PAIRS(4, 32f, 32fc)
PAIRS(8, 64f, 64fc)

template <class T>
ZeqStatus check(const T* src, int srcLen, T* dst, int* pDstLen, int factor, int* pPhase) {
    // This comes first because the phase is read through its pointer below.
    ZEQ_REQUIRE(notNull(src, dst, pDstLen, pPhase), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(srcLen, src), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(factor >= 1, ZEQ_ERR_SAMPLE_FACTOR);
    ZEQ_REQUIRE(*pPhase >= 0 && *pPhase < factor, ZEQ_ERR_SAMPLE_PHASE);
    return ZEQ_OK;
}

// The phase is the index of the first element to keep, and on return that index within the next
// block. With 10 elements, factor 3 and phase 2, elements 2, 5 and 8 are kept; the next would be
// 11, so the new phase is 1. A signal cut into blocks thus gives the same output as in one piece.
template <class T> ZeqStatus sampleDown(const T* src, int srcLen, T* dst, int* pDstLen, int factor, int* pPhase) {
    if (ZeqStatus status = check(src, srcLen, dst, pDstLen, factor, pPhase)) return status;
    using Pairs = PairsOf<sizeof(T)>;
    const int phase = *pPhase;
    int written = 0;
    // Setting `written` here puts `next` at srcLen, so the loop below has nothing left to do.
    if (factor == 1) MoveBytes(src, dst, (written = srcLen) * sizeof(T));
    if constexpr (Pairs::exist)
        if (factor == 2 && srcLen > 1) Pairs::take(src, dst, written = srcLen / 2, phase);
    // Whole pairs are done by now. Of 5 elements at phase 0, elements 0 and 2 are taken and `next`
    // is 4, which the loop still moves; at phase 1 it is 5 and the loop ends at once.
    Zeq32u next = phase + written * factor;         // stays below 2^32
    for (; next < (Zeq32u)srcLen; next += factor) moveElement(src + next, dst + written++);
    *pDstLen = written, *pPhase = next - srcLen;
    return ZEQ_OK;
}

// Elements with the zeros behind them, in whole registers. Where these reach too far, the next elements come over them.
template <int registers, class T> void putWithZeros(const T* src, int count, T* dst, int factor) {
    // The order must be upward, since each element overwrites the surplus zeros of the one before.
    for (const T* end = src + count; src < end; src++, dst += factor)
        each<registers>([=](int k) __attribute__((always_inline)) {
            store(dst + k * lanes<T>, k == 0 ? (Vec<T>)loadGroup<1>(src) : Vec<T>{});
        });
}

// Elements `factor` apart, the first at `phase`, with zeros between them. By 2, short calls are spared its registers.
template <class T> __attribute__((noinline))
void spread(const T* src, int srcLen, T* dst, int factor, int phase) {
    const size_t bytes = factor * sizeof(T);
    int i = 0;
    if (bytes <= 64) {          // the last elements have too little room behind them
        // The registers start at the first element, so the places before it are cleared here.
        if (phase > 0) zeqsZero_8u((Zeq8u*)dst, phase * sizeof(T));
        const int count = i = std::max(srcLen - 1 - lanes<T> / 2, 0);
        // Rounded up to whole registers: factor 5 with elements of 4 bytes is 20 bytes, hence 2
        // registers, whose last 12 bytes the next element covers.
        switch ((bytes + 15) / 16) {
        case 1: putWithZeros<1>(src, count, dst + phase, factor); break;
        case 2: putWithZeros<2>(src, count, dst + phase, factor); break;
        case 3: putWithZeros<3>(src, count, dst + phase, factor); break;
        default: putWithZeros<4>(src, count, dst + phase, factor);
        }
        // The phase is left out, because the loop below clears whole groups of `factor` places
        // from here and adds the phase itself.
        dst += count * factor;
    }
    // Zeros for a few elements at a time, which are still in the cache when the elements come.
    const int atOnce = std::max(4096 / factor, 1);
    // Takes what the registers left, or everything if a group exceeds 64 bytes. Factor 1000 gives
    // batches of 4 elements, and factors above 4096 go one by one.
    for (; i < srcLen; i += atOnce) {
        const int count = std::min(atOnce, srcLen - i);
        zeqsZero_8u((Zeq8u*)dst, count * bytes);
        for (int k = 0; k < count; k++) storeGroup<1>(dst + k * factor + phase, loadGroup<1>(src + i + k));
        dst += count * factor;
    }
}

template <class T> ZeqStatus sampleUp(const T* src, int srcLen, T* dst, int* pDstLen, int factor, int* pPhase) {
    if (ZeqStatus status = check(src, srcLen, dst, pDstLen, factor, pPhase)) return status;
    using Pairs = PairsOf<sizeof(T)>;
    const int phase = *pPhase;
    // Formed in 64 bits, so that a product too large for int is refused instead of wrapping.
    const Zeq64s dstLen = (Zeq64s)srcLen * factor;
    ZEQ_REQUIRE(dstLen <= INT32_MAX && isLength((int)dstLen, dst), ZEQ_ERR_LENGTH);
    *pDstLen = dstLen;
    if constexpr (Pairs::exist)
        if (factor == 2) {
            Pairs::spread(src, dst, srcLen, phase);
            return ZEQ_OK;
        }
    // Factor 1 admits only phase 0, so a copy is enough. Factor 2 gets to `spread` only with
    // elements of 16 bytes.
    if (factor == 1) MoveBytes(src, dst, srcLen * sizeof(T));
    else spread(src, srcLen, dst, factor, phase);
    // The phase stays as it was: every element fills exactly `factor` places, so the next block
    // begins alike.
    return ZEQ_OK;
}

}  // namespace

#define SAMPLE(T)                                                                                            \
    ZeqStatus zeqsSampleDown_##T(const Zeq##T* pSrc, int srcLen, Zeq##T* pDst, int* pDstLen, int factor,     \
                                 int* pPhase) {                                                              \
        return sampleDown(pSrc, srcLen, pDst, pDstLen, factor, pPhase);                                      \
    }                                                                                                        \
    ZeqStatus zeqsSampleUp_##T(const Zeq##T* pSrc, int srcLen, Zeq##T* pDst, int* pDstLen, int factor,       \
                               int* pPhase) {                                                                \
        return sampleUp(pSrc, srcLen, pDst, pDstLen, factor, pPhase);                                        \
    }
SAMPLE(16s)
SAMPLE(16sc)
SAMPLE(32f)
SAMPLE(32fc)
SAMPLE(64f)
SAMPLE(64fc)
