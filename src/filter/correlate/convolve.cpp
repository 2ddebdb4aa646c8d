// Convolutions, whole or a part of them.
#include "filter/correlate/across.h"
#include "filter/correlate/way.h"

namespace {

using namespace zeq;

// The longer input and the shorter one, whose elements are the taps.
template <class T> struct Inputs {
    const T *signal, *taps;
    int srcLen, tapsLen;

    Inputs(const T* a, int aLen, const T* b, int bLen)
        : signal(a), taps(b), srcLen(aLen), tapsLen(bLen) {
        // Convolution gives the same results with its inputs exchanged, and slideAcross needs at
        // least as many elements as taps. Pointers and lengths must change places together; equal
        // lengths stay as they are.
        if (srcLen < tapsLen) std::swap(signal, taps), std::swap(srcLen, tapsLen);
    }
    // Where the window of result 0 begins.
    Zeq64s first() const { return 1 - (Zeq64s)tapsLen; }
    // Long results with many taps are faster through the FFT.
    bool isLong() const { return srcLen - first() >= 512 && tapsLen >= 64; }
};

template <class T> ZeqStatus convolve(const T* pSrc1, int src1Len, const T* pSrc2, int src2Len, T* pDst,
                                      ZeqAlgType algType, Zeq8u* pBuffer) {
    ZEQ_REQUIRE(notNull(pSrc1, pSrc2, pDst, pBuffer), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(src1Len, pSrc1) && isLength(src2Len, pSrc2), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(isWay(algType), ZEQ_ERR_ALGORITHM);
    const Inputs<T> in(pSrc1, src1Len, pSrc2, src2Len);
    // This is srcLen + tapsLen - 1, so lengths 5 and 3 give 5 - (-2) = 7 results. It takes 64
    // bits, as two int lengths can add up to more than an int holds.
    const Zeq64s dstLen = in.srcLen - in.first();
    if (isThroughFFT(algType, in.isLong())) {
        LongWay<T> fft;
        if (ZeqStatus status = fft.init(in.srcLen, in.tapsLen, pBuffer)) return status;
        fft.template slide<Order::backwards>(pDst, dstLen, in.taps, in.signal, in.first());
    } else {
        // slideAcross counts its outputs in an int, so a longer result is refused before the cast
        // could cut it.
        ZEQ_REQUIRE(dstLen <= INT32_MAX && isLength((int)dstLen, pDst), ZEQ_ERR_LENGTH);
        // Backwards order makes the sum a convolution: for result 0 the window begins at 1 -
        // tapsLen, and its last position, element 0, meets taps[0].
        slideAcross<Order::backwards>(pDst, dstLen, in.taps, in.tapsLen, in.signal, in.srcLen, in.first());
    }
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsConvolveGetBufferSize(int src1Len, int src2Len, ZeqDataType dataType, ZeqAlgType algType,
                                    int* pBufferSize) {
    ZEQ_REQUIRE(notNull(pBufferSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(src1Len >= 1 && src2Len >= 1, ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(isWay(algType), ZEQ_ERR_ALGORITHM);
    *pBufferSize = 0;
    // An unsupported type leaves the size at 0, while the errors above leave it untouched.
    ZEQ_REQUIRE(dataType == ZEQ_TYPE_32F || dataType == ZEQ_TYPE_64F, ZEQ_ERR_DATA_TYPE);
    // Only the lengths count here, so null pointers and an arbitrary element type will do.
    const Inputs<Zeq8u> in(nullptr, src1Len, nullptr, src2Len);
    // convolve makes the same choice from the same lengths and algType, so both calls must be
    // given equal ones for the buffer to fit.
    if (isThroughFFT(algType, in.isLong()))
        return (dataType == ZEQ_TYPE_32F ? LongWay<Zeq32f>::getSize : LongWay<Zeq64f>::getSize)
            (in.srcLen, in.tapsLen, pBufferSize);
    *pBufferSize = 64;
    return ZEQ_OK;
}

ZeqStatus zeqsConvolve_32f(const Zeq32f* pSrc1, int src1Len, const Zeq32f* pSrc2, int src2Len, Zeq32f* pDst,
                           ZeqAlgType algType, Zeq8u* pBuffer) {
    return convolve(pSrc1, src1Len, pSrc2, src2Len, pDst, algType, pBuffer);
}
ZeqStatus zeqsConvolve_64f(const Zeq64f* pSrc1, int src1Len, const Zeq64f* pSrc2, int src2Len, Zeq64f* pDst,
                           ZeqAlgType algType, Zeq8u* pBuffer) {
    return convolve(pSrc1, src1Len, pSrc2, src2Len, pDst, algType, pBuffer);
}

// pSrc2 points at element `bias` of its vector.
ZeqStatus zeqsConvBiased_32f(const Zeq32f* pSrc1, int src1Len, const Zeq32f* pSrc2, int src2Len, Zeq32f* pDst,
                             int dstLen, int bias) {
    ZEQ_REQUIRE(notNull(pSrc1, pSrc2, pDst), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(src1Len, pSrc1) && isLength(src2Len, pSrc2) && isLength(dstLen, pDst), ZEQ_ERR_LENGTH);
    // Unsigned arithmetic wraps, so a negative bias works too: -2 moves the address up by 8 bytes.
    const auto* src2 = (const Zeq32f*)((uintptr_t)pSrc2 - (size_t)bias * sizeof(Zeq32f));    // whatever the bias
    const Inputs<Zeq32f> in(pSrc1, src1Len, src2, src2Len);
    // With lengths 5 and 3 the whole convolution has results 0 to 6, so a bias of 7 already starts
    // behind them, and -dstLen ends just before result 0.
    bias = std::clamp(bias, -dstLen, src1Len + src2Len - 1);        // beyond, all results are zeros, too
    // Output i is result bias + i of the whole convolution. For lengths 5 and 3, a bias of 2
    // starts the first window at element 0.
    slideAcross<Order::backwards>(pDst, dstLen, in.taps, in.tapsLen, in.signal, in.srcLen, in.first() + bias);
    return ZEQ_OK;
}
