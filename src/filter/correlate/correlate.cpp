// Correlations of a vector with itself and with another one.
#include "blocks/fpenv.h"
#include "filter/correlate/across.h"
#include "filter/correlate/way.h"

namespace {

using namespace zeq;

// What differs by type: the number of lags from which a correlation with itself goes through the FFT, the measure from
// which others do, and a few exported functions.
template <class T> struct Traits;
#define TRAITS(T, part, ownLags, measure)                                                                     \
    template <> struct Traits<Zeq##T> {                                                                       \
        static constexpr int longOwn = ownLags, longOther = measure;                                          \
        static void clear(Zeq##T* dst, int len) { if (len > 0) zeqsZero_##T(dst, len); }                      \
        static void turnRound(Zeq##T* dst, int len) { zeqsFlip_##T##_I(dst, len); }                           \
        static void multiply(Zeq##T* dst, int len, Part<Zeq##T> x) {                                          \
            zeqsMulC_##part##_I(x, (Part<Zeq##T>*)dst, len * (int)(sizeof(*dst) / sizeof x));                 \
        }                                                                                                     \
    };
TRAITS(32f, 32f, 856, 384)
TRAITS(32fc, 32f, 152, 256)
TRAITS(64f, 64f, 856, 512)
TRAITS(64fc, 64f, 368, 512)

// Calls f with an element of the data type.
template <class F> ZeqStatus withType(ZeqDataType dataType, F f) {
    switch (dataType) {
    case ZEQ_TYPE_32F: return f(Zeq32f{});
    case ZEQ_TYPE_32FC: return f(Zeq32fc{});
    case ZEQ_TYPE_64F: return f(Zeq64f{});
    case ZEQ_TYPE_64FC: return f(Zeq64fc{});
    default: return ZEQ_ERR_DATA_TYPE;
    }
}

// ---- Norms -------------------------------------------------------------------------------------

constexpr int normOf(ZeqAlgType algType) { return algType & 0xFF00; }
constexpr bool isNorm(int norm) {
    return norm == ZEQ_NORM_NONE || norm == ZEQ_NORM_BIASED || norm == ZEQ_NORM_UNBIASED;
}

// Divides results by the number of their products, which grows or falls by one from each to the next.
template <class T> void divide(T* dst, int count, int products, int step) {
    constexpr int parts = isComplex<T> ? 2 : 1;
    auto part = (Part<T>*)dst;
    for (int i = 0; i < count; i++, part += parts)
        for (int p = 0; p < parts; p++) put(part + p, get(part + p) / (Part<T>)(products + step * i));
}

// `first` is where the first result stands among all that have products: these become more one by one, stay at that of
// the shorter vector, and become fewer. An unknown norm is found only now, when the results stand.
template <class T>
ZeqStatus normalize(T* dst, int count, ZeqAlgType algType, Zeq64s first, int shorter, int longer) {
    const Part<T> scale = Part<T>(1) / shorter;
    if (normOf(algType) == ZEQ_NORM_NONE) return ZEQ_OK;
    if (normOf(algType) == ZEQ_NORM_BIASED) return Traits<T>::multiply(dst, count, scale), ZEQ_OK;
    ZEQ_REQUIRE(normOf(algType) == ZEQ_NORM_UNBIASED, ZEQ_ERR_ALGORITHM);
    const int rising = std::clamp<Zeq64s>(shorter - 1 - first, 0, count);
    const int falling = std::clamp<Zeq64s>(longer - first, rising, count);
    divide(dst, rising, first + 1, 1);
    if (rising < falling) Traits<T>::multiply(dst + rising, falling - rising, scale);
    divide(dst + falling, count - falling, (Zeq64s)shorter + longer - 1 - first - falling, -1);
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
    if (isThroughFFT(algType, lags >= Traits<T>::longOwn)) {
        const int order = ownOrder(srcLen), len = 1 << order;
        FFTArea<T> area;
        if (ZeqStatus status = area.init(order, (Zeq64u)arrays<T> << order, pBuffer)) return status;
        T* x = area.array;
        memcpy((void*)x, (const void*)pSrc, srcLen * sizeof(T));
        memset((void*)(x + srcLen), 0, (len - srcLen) * sizeof(T));
        FFTOf<T>::forwards(x, x, area.fft, area.work);
        squareSpectrum(x, len);
        FFTOf<T>::inverse(x, x, area.fft, area.work);
        memcpy((void*)pDst, (const void*)x, lags * sizeof(T));
        Traits<T>::multiply(pDst, lags, Part<T>(1) / len);
    } else {
        slideAcross<Order::forwards, TapKind::conjugate>(pDst, lags, pSrc, srcLen, pSrc, srcLen, 0);
    }
    Traits<T>::clear(pDst + lags, dstLen - lags);
    if (normOf(algType) == ZEQ_NORM_UNBIASED) return divide(pDst, lags, srcLen, -1), ZEQ_OK;
    return normalize(pDst, lags, algType, srcLen - 1, srcLen, srcLen);
}

// ---- With another one --------------------------------------------------------------------------

// The lags that were asked for, less those that have no products: `before` results are zeros, then come `count`
// that are none, and zeros again.
struct Window {
    int before, count;
    Zeq64s lag;

    Window(int src1Len, int src2Len, int dstLen, int lowLag) {
        before = std::clamp<Zeq64s>(1 - (Zeq64s)src1Len - lowLag, 0, dstLen);
        lag = (Zeq64s)lowLag + before;
        count = std::clamp<Zeq64s>(src2Len - lag, 0, dstLen - before);
    }
    bool isLong(int shorter, int longer, int measure) const {
        if (count < measure) return false;          // the quotient is no larger, and this takes no look at its rounding
        return roundedToNearest([=, count = count] {
            return (float)count * (float)shorter / (float)longer >= measure;
        });
    }
};

template <class T>
ZeqStatus crossCorrelate(const T* pSrc1, int src1Len, const T* pSrc2, int src2Len, T* pDst, int dstLen, int lowLag,
                         ZeqAlgType algType, Zeq8u* pBuffer) {
    ZEQ_REQUIRE(notNull(pSrc1, pSrc2, pDst), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(src1Len, pSrc1) && isLength(src2Len, pSrc2) && isLength(dstLen, pDst), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(isWay(algType), ZEQ_ERR_ALGORITHM);
    const Window window(src1Len, src2Len, dstLen, lowLag);
    const int count = window.count;
    Traits<T>::clear(pDst, window.before);
    pDst += window.before;
    Traits<T>::clear(pDst + count, dstLen - window.before - count);
    if (count == 0) return ZEQ_OK;

    // The shorter vector is the taps. Where that is the second one, the results come in reverse order, as conjugates.
    const bool turned = src1Len > src2Len;
    const T *taps = turned ? pSrc2 : pSrc1, *signal = turned ? pSrc1 : pSrc2;
    const int tapsLen = std::min(src1Len, src2Len), srcLen = std::max(src1Len, src2Len);
    const Zeq64s first = turned ? 1 - window.lag - count : window.lag;
    if (isThroughFFT(algType, window.isLong(tapsLen, srcLen, Traits<T>::longOther))) {
        LongWay<T> fft;
        int size;
        if (ZeqStatus status = fft.getSize(srcLen, tapsLen, &size)) return status;
        ZEQ_REQUIRE(notNull(pBuffer), ZEQ_ERR_NULL);
        if (ZeqStatus status = fft.init(srcLen, tapsLen, pBuffer)) return status;
        fft.template slide<Order::forwards, TapKind::conjugate>(pDst, count, taps, signal, first);
    } else {
        slideAcross<Order::forwards, TapKind::conjugate>(pDst, count, taps, tapsLen, signal, srcLen, first);
    }
    if (turned) {
        Traits<T>::turnRound(pDst, count);
        if constexpr (isComplex<T>)
            for (int i = 0; i < count; i++) {
                const T z = get(pDst + i);
                put(pDst + i, {z.re, -z.im});
            }
    }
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
        if (isThroughFFT(algType, std::min(srcLen, dstLen) >= Traits<T>::longOwn))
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
        if (!isThroughFFT(algType, window.isLong(shorter, longer, Traits<T>::longOther))) return ZEQ_OK;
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
