// Correlations of a vector with itself and with another one.
#include "blocks/fpenv.h"
#include "filter/correlate/across.h"
#include "filter/correlate/way.h"
#include "filter/datatype.h"

namespace {

using namespace zeq;

// From so many lags on, a correlation with itself goes through the FFT; others do by what Window::isLong() measures.
struct Long { int lags, measure; };
template <class T> constexpr Long longFrom = {856, 384};
template <> constexpr Long longFrom<Zeq32fc> = {152, 256};
template <> constexpr Long longFrom<Zeq64f> = {856, 512};
template <> constexpr Long longFrom<Zeq64fc> = {368, 512};

// ---- Norms -------------------------------------------------------------------------------------

constexpr int normOf(ZeqAlgType algType) { return algType & 0xFF00; }
constexpr bool isNorm(int norm) {
    return norm == ZEQ_NORM_NONE || norm == ZEQ_NORM_BIASED || norm == ZEQ_NORM_UNBIASED;
}

void multiply(const Zeq32f* src, Zeq32f factor, Zeq32f* dst, int len) { zeqsMulC_32f(src, factor, dst, len); }
void multiply(const Zeq64f* src, Zeq64f factor, Zeq64f* dst, int len) { zeqsMulC_64f(src, factor, dst, len); }
template <class T> requires isComplex<T> void multiply(const T* src, Part<T> factor, T* dst, int len) {
    multiply((const Part<T>*)src, factor, (Part<T>*)dst, parts<T> * len);
}

// Divides results by the number of their products, which grows or falls by one from each to the next.
template <class T> void divide(T* dst, int count, int products, int step) {
    auto part = (Part<T>*)dst;
    for (int i = 0; i < count; i++, part += parts<T>)
        for (int p = 0; p < parts<T>; p++) put(part + p, get(part + p) / (Part<T>)(products + step * i));
}

// `first` is where the first result stands among all that have products: these become more one by one, stay at that of
// the shorter vector, and become fewer. An unknown norm is found only now, when the results stand.
template <class T>
ZeqStatus normalize(T* dst, int count, ZeqAlgType algType, ptrdiff_t first, int shorter, int longer) {
    const Part<T> scale = Part<T>(1) / shorter;
    if (normOf(algType) == ZEQ_NORM_NONE) return ZEQ_OK;
    if (normOf(algType) == ZEQ_NORM_BIASED) return multiply(dst, scale, dst, count), ZEQ_OK;
    ZEQ_REQUIRE(normOf(algType) == ZEQ_NORM_UNBIASED, ZEQ_ERR_ALGORITHM);
    const int rising = std::clamp<ptrdiff_t>(shorter - 1 - first, 0, count);
    const int falling = std::clamp<ptrdiff_t>(longer - first, rising, count);
    divide(dst, rising, first + 1, 1);
    if (rising < falling) multiply(dst + rising, scale, dst + rising, falling - rising);
    divide(dst + falling, count - falling, shorter - first + longer - 1 - falling, -1);
    return ZEQ_OK;
}

// ---- With itself -------------------------------------------------------------------------------

// The FFT holds the vector and as many zeros. One array is enough for real elements, complex ones have two.
template <class T> constexpr int arrays = isComplex<T> ? 2 : 1;
constexpr int ownOrder(int srcLen) { return orderHolding(2 * (Zeq64u)srcLen); }

// The square of each bin's magnitude is the spectrum of the correlation. Behind the first of its two real bins, a
// spectrum in Perm order is one of an odd length in Pack order.
void squareSpectrum(Zeq32f* x, int len) { *x *= *x, zeqsMulPackConj_32f_I(x + 1, x + 1, len - 1); }
void squareSpectrum(Zeq64f* x, int len) { *x *= *x, zeqsMulPackConj_64f_I(x + 1, x + 1, len - 1); }
void squareSpectrum(Zeq32fc* x, int len) { zeqsConj_32fc(x, x + len, len), zeqsMul_32fc_I(x + len, x, len); }
void squareSpectrum(Zeq64fc* x, int len) { zeqsConj_64fc(x, x + len, len), zeqsMul_64fc_I(x + len, x, len); }

template <class T>
ZeqStatus autoCorrelate(const T* pSrc, int srcLen, T* pDst, int dstLen, ZeqAlgType algType, Zeq8u* pBuffer) {
    ZEQ_REQUIRE(notNull(pSrc, pDst, pBuffer), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(srcLen, pSrc) && isLength(dstLen, pDst), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(isWay(algType), ZEQ_ERR_ALGORITHM);
    const int lags = std::min(srcLen, dstLen);
    if (isThroughFFT(algType, lags >= longFrom<T>.lags)) {
        const int order = ownOrder(srcLen), len = 1 << order;
        FFTArea<T> area;
        if (ZeqStatus status = area.init(order, (Zeq64u)arrays<T> << order, pBuffer)) return status;
        T* x = area.array;
        // Squares of large elements would leave the type's range before their sums do: they are scaled beforehand.
        const Part<T> scale = Part<T>(1) / (1 << order / 2);
        multiply(pSrc, scale, x, srcLen);
        memset((void*)(x + srcLen), 0, (len - srcLen) * sizeof(T));
        FFTOf<T>::forwards(x, x, area.fft, area.work);
        squareSpectrum(x, len);
        FFTOf<T>::inverse(x, x, area.fft, area.work);
        multiply(x, 1 / (scale * scale * len), pDst, lags);
    } else {
        slideAcross<Order::forwards, TapKind::conjugate>(pDst, lags, pSrc, srcLen, pSrc, srcLen, 0);
    }
    memset((void*)(pDst + lags), 0, (dstLen - lags) * sizeof(T));
    if (normOf(algType) == ZEQ_NORM_UNBIASED) return divide(pDst, lags, srcLen, -1), ZEQ_OK;
    return normalize(pDst, lags, algType, srcLen - 1, srcLen, srcLen);
}

// ---- With another one --------------------------------------------------------------------------

// The lags that were asked for, less those that have no products: `before` results are zeros, then come `count`
// that are none, and zeros again.
struct Window {
    int before, lag, count;

    Window(int src1Len, int src2Len, int dstLen, int lowLag) {
        before = std::clamp<Zeq64s>(1 - src1Len - (Zeq64s)lowLag, 0, dstLen);
        lag = lowLag + before;
        count = std::clamp<Zeq64s>(src2Len - (Zeq64s)lag, 0, dstLen - before);
    }
    bool isLong(int shorter, int longer, int measure) const {
        if (count < measure) return false;          // the quotient is no larger, and this takes no look at its rounding
        return roundedToNearest([=, count = count] {
            return (float)count * (float)shorter / (float)longer >= measure;
        });
    }
};

// The same results with the vectors exchanged.
void turnRound(Zeq32f* x, int len) { zeqsFlip_32f_I(x, len); }
void turnRound(Zeq64f* x, int len) { zeqsFlip_64f_I(x, len); }
void turnRound(Zeq32fc* x, int len) { zeqsFlip_32fc_I(x, len), zeqsConj_32fc_I(x, len); }
void turnRound(Zeq64fc* x, int len) { zeqsFlip_64fc_I(x, len), zeqsConj_64fc_I(x, len); }

template <class T>
ZeqStatus crossCorrelate(const T* pSrc1, int src1Len, const T* pSrc2, int src2Len, T* pDst, int dstLen, int lowLag,
                         ZeqAlgType algType, Zeq8u* pBuffer) {
    ZEQ_REQUIRE(notNull(pSrc1, pSrc2, pDst), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(src1Len, pSrc1) && isLength(src2Len, pSrc2) && isLength(dstLen, pDst), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(isWay(algType), ZEQ_ERR_ALGORITHM);
    const Window window(src1Len, src2Len, dstLen, lowLag);
    const int count = window.count;
    memset((void*)pDst, 0, window.before * sizeof(T));
    pDst += window.before;
    memset((void*)(pDst + count), 0, (dstLen - window.before - count) * sizeof(T));
    if (count == 0) return ZEQ_OK;

    // The shorter vector is the taps. Where that is the second one, the results come in reverse order, as conjugates.
    const bool turned = src1Len > src2Len;
    const T *taps = turned ? pSrc2 : pSrc1, *signal = turned ? pSrc1 : pSrc2;
    const int tapsLen = std::min(src1Len, src2Len), srcLen = std::max(src1Len, src2Len);
    const int first = turned ? 1 - window.lag - count : window.lag;
    if (isThroughFFT(algType, window.isLong(tapsLen, srcLen, longFrom<T>.measure))) {
        LongWay<T> fft;
        int size;
        if (ZeqStatus status = fft.getSize(srcLen, tapsLen, &size)) return status;
        ZEQ_REQUIRE(notNull(pBuffer), ZEQ_ERR_NULL);
        if (ZeqStatus status = fft.init(srcLen, tapsLen, pBuffer)) return status;
        fft.template slide<Order::forwards, TapKind::conjugate>(pDst, count, taps, signal, first);
    } else {
        slideAcross<Order::forwards, TapKind::conjugate>(pDst, count, taps, tapsLen, signal, srcLen, first);
    }
    if (turned) turnRound(pDst, count);
    return normalize(pDst, count, algType, window.lag + src1Len - 1, tapsLen, srcLen);
}

}  // namespace

// ---- Exports -----------------------------------------------------------------------------------

ZeqStatus zeqsAutoCorrNormGetBufferSize(int srcLen, int dstLen, ZeqDataType dataType, ZeqAlgType algType,
                                        int* pBufferSize) {
    ZEQ_REQUIRE(notNull(pBufferSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(srcLen >= 1 && dstLen >= 1, ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(isNorm(normOf(algType)) && isWay(algType), ZEQ_ERR_ALGORITHM);
    *pBufferSize = 0;
    return withType(dataType, [=]<class T>(T) -> ZeqStatus {
        if (isThroughFFT(algType, std::min(srcLen, dstLen) >= longFrom<T>.lags))
            return FFTArea<T>::getSize(ownOrder(srcLen), (Zeq64u)arrays<T> << ownOrder(srcLen), pBufferSize);
        *pBufferSize = 64;
        return ZEQ_OK;
    });
}

ZeqStatus zeqsCrossCorrNormGetBufferSize(int src1Len, int src2Len, int dstLen, int lowLag, ZeqDataType dataType,
                                         ZeqAlgType algType, int* pBufferSize) {
    ZEQ_REQUIRE(notNull(pBufferSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(src1Len >= 1 && src2Len >= 1 && dstLen >= 1, ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(isNorm(normOf(algType)) && isWay(algType), ZEQ_ERR_ALGORITHM);
    *pBufferSize = 0;
    const Window window(src1Len, src2Len, dstLen, lowLag);
    const int shorter = std::min(src1Len, src2Len), longer = std::max(src1Len, src2Len);
    return withType(dataType, [=]<class T>(T) -> ZeqStatus {
        if (!isThroughFFT(algType, window.isLong(shorter, longer, longFrom<T>.measure))) return ZEQ_OK;
        return LongWay<T>::getSize(longer, shorter, pBufferSize);
    });
}

#define CORRELATE(T)                                                                                              \
    ZeqStatus zeqsAutoCorrNorm_##T(const Zeq##T* pSrc, int srcLen, Zeq##T* pDst, int dstLen, ZeqAlgType algType,  \
                                   Zeq8u* pBuffer) {                                                              \
        return autoCorrelate(pSrc, srcLen, pDst, dstLen, algType, pBuffer);                                       \
    }                                                                                                             \
    ZeqStatus zeqsCrossCorrNorm_##T(const Zeq##T* pSrc1, int src1Len, const Zeq##T* pSrc2, int src2Len,           \
                                    Zeq##T* pDst, int dstLen, int lowLag, ZeqAlgType algType, Zeq8u* pBuffer) {   \
        return crossCorrelate(pSrc1, src1Len, pSrc2, src2Len, pDst, dstLen, lowLag, algType, pBuffer);            \
    }
CORRELATE(32f)
CORRELATE(32fc)
CORRELATE(64f)
CORRELATE(64fc)
