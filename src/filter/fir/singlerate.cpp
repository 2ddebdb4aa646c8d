// Single-rate filters: each result is the sum of the last samples, each multiplied by a tap.
#include "filter/datatype.h"
#include "filter/fir/singlerate.h"
#include "filter/fir/stream.h"

namespace {

using namespace zeq;

// ---- Specs -------------------------------------------------------------------------------------

template <class T> ZeqStatus getSize(int tapsLen, int* pSpecSize, int* pBufSize) {
    ZEQ_REQUIRE(notNull(pSpecSize, pBufSize), ZEQ_ERR_NULL);
    FIRSRSizes<T> sizes(tapsLen);
    ZEQ_REQUIRE(sizes.status == ZEQ_OK, sizes.status);
    *pSpecSize = sizes.spec, *pBufSize = sizes.buffer;
    return ZEQ_OK;
}

template <class T> ZeqStatus init(const T* pTaps, int tapsLen, ZeqAlgType algType, void* pSpec) {
    // Comes before the sizes, which are computed from an unsigned length: a negative one would
    // turn into a huge number.
    ZEQ_REQUIRE(tapsLen >= 1, ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(notNull(pTaps, pSpec), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(algType >= ZEQ_ALG_AUTO && algType <= ZEQ_ALG_FFT, ZEQ_ERR_ALGORITHM);
    FIRSRSizes<T> sizes(tapsLen);
    ZEQ_REQUIRE(sizes.status == ZEQ_OK, sizes.status);

    auto& spec = *atBoundary<FIRSRHeader<T>>(pSpec);
    static_assert(sizeof spec <= 64);
    // Behind the header's 64 bytes follow the taps, the transform's own spec, the spectrum of the
    // taps and scratch space that only this call uses.
    char *taps = (char*)&spec + 64, *fft = taps + sizes.taps, *spectrum = fft + sizes.fftSpec;
    char* work = spectrum + sizeof(T) * sizes.fftLen;
    // The taps are copied before the header is written, and with memmove, so they may overlap the
    // place they go to.
    memmove((void*)taps, (const void*)pTaps, tapsLen * sizeof(T));
    spec = {0, tapsLen, algType, (T*)taps, {nullptr, (T*)spectrum, sizes.fftLen, tapsLen}};
    if (algType != ZEQ_ALG_DIRECT) {
        FFTOf<T>::init((FFTSpec**)&spec.longTaps.fft, sizes.order, fft, work);
        spec.longTaps.set(spec.taps, Order::backwards, work);
    }
    // The id was 0 until now and is set last, once the tables that it vouches for are complete.
    spec.id = filterId<T>(FilterKind::singleRate);
    return ZEQ_OK;
}

// ---- The filter --------------------------------------------------------------------------------

// From so many taps and samples on, the way through the transform is taken. It pays from some 40 taps on, but the last
// places of the results differ between the two ways: so the limits stay where programs know them.
struct Long { int taps, samples; };
// Both limits must be reached: 100 float taps go through the transform for 256 samples, but
// directly for 200.
template <class T> constexpr Long longFrom = {62, 256};
template <> constexpr Long longFrom<Zeq32fc> = {17, 256};
template <> constexpr Long longFrom<Zeq64f> = {48, 384};
template <> constexpr Long longFrom<Zeq64fc> = {18, 256};

template <class T> __attribute__((noinline))
void slideDirect(T* dst, int count, const T* taps, int tapsLen, const T* src) {
    slide<Order::backwards>(dst, count, taps, tapsLen, src);
}

// How filterStream() gets its results. The members are initialized in the order they stand in, and
// the later ones are computed from spec and isLong, so the order matters.
template <class T> struct SingleRate {
    const FIRSRHeader<T>& spec;
    const bool isLong;
    // Short calls go as a whole: a few more samples are copied sooner than filtered in two parts.
    const int kept = spec.tapsLen - 1, atSeam = isLong ? spec.longTaps.fftLen - kept : std::max(kept, 256);
    // The long way takes what one transform has room for beside the older samples: 100 taps have
    // 256 points and keep 99 samples, which leaves 157 new ones. The direct way takes 16384 bytes,
    // or 4096 floats.
    const int atOnce = isLong ? atSeam : 16384 / (int)sizeof(T);
    static constexpr int up = 1, down = 1;

    // Here src is the newest sample of the first result, and both ways begin tapsLen - 1 samples
    // before it. With 3 taps, the first result meets src[-2] to src[0].
    void run(T* dst, int count, const T* src, T* work) const {
        if (!isLong) return slideDirect(dst, count, spec.taps, spec.tapsLen, src - kept);
        // The first fftLen elements from the boundary on are the block; what follows is the
        // transform's own work space.
        T* block = atBoundary<T>(work);
        spec.longTaps.slide(dst, count, src - kept, count + kept, 0, block, block + spec.longTaps.fftLen);
    }
};

template <class T, class S>
ZeqStatus filter(const S* pSrc, S* pDst, int numIters, FIRSRSpec* pSpec, const S* pDlySrc, S* pDlyDst,
                 Zeq8u* pBuf) {
    ZEQ_REQUIRE(notNull(pSpec, pSrc, pDst, pBuf), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(numIters, pSrc), ZEQ_ERR_LENGTH);
    const auto& spec = *atBoundary<FIRSRHeader<T>>(pSpec);
    ZEQ_REQUIRE(spec.id == filterId<T>(FilterKind::singleRate), ZEQ_ERR_SPEC);
    const bool pays = spec.tapsLen >= longFrom<T>.taps && numIters >= longFrom<T>.samples;
    // A direct spec has no transform, and this is never true for it.
    const bool isLong = spec.algType == ZEQ_ALG_AUTO ? pays : spec.algType == ZEQ_ALG_FFT;
    // Input of another type than the taps, such as 16 bits, is filtered directly, even where the
    // spec asks for the transform.
    filterStream<T>(SingleRate<T>{spec, isLong && std::is_same_v<S, T>}, pSrc, pDst, numIters, pDlySrc, pDlyDst, pBuf);
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsFIRSRGetSize(int tapsLen, ZeqDataType dataType, int* pSpecSize, int* pBufSize) {
    // Checked here because getSize() passes the length on to unsigned arithmetic, where 0 - 1
    // would wrap.
    ZEQ_REQUIRE(tapsLen >= 1, ZEQ_ERR_LENGTH);
    return withType(dataType, [=](auto tap) { return getSize<decltype(tap)>(tapsLen, pSpecSize, pBufSize); });
}

#define INIT(T)                                                                                            \
    ZeqStatus zeqsFIRSRInit_##T(const Zeq##T* pTaps, int tapsLen, ZeqAlgType algType, FIRSRSpec* pSpec) {  \
        return init(pTaps, tapsLen, algType, pSpec);                                                       \
    }
// The type of the taps decides the id. Filters for 16-bit samples look for that of 32f or 32fc, so
// their specs are made by these.
INIT(32f) INIT(32fc) INIT(64f) INIT(64fc)

#define FILTER(S, T)                                                                                       \
    ZeqStatus zeqsFIRSR_##S(const Zeq##S* pSrc, Zeq##S* pDst, int numIters, FIRSRSpec* pSpec,              \
                            const Zeq##S* pDlySrc, Zeq##S* pDlyDst, Zeq8u* pBuf) {                         \
        return filter<Zeq##T>(pSrc, pDst, numIters, pSpec, pDlySrc, pDlyDst, pBuf);                        \
    }
FILTER(32f, 32f) FILTER(32fc, 32fc) FILTER(64f, 64f) FILTER(64fc, 64fc)
FILTER(16s, 32f) FILTER(16sc, 32fc)
