// The exported transforms of real data.
#include "transform/fft/engine.h"
#include "transform/formats.h"

namespace {

using namespace zeq;

// ---- More than 32 numbers: a complex transform of half the length ---------------------------------

template <Direction d, Format format, class T>
ZEQ_INLINE void transformLong(const FFTHeader<T>& spec, const T* src, T* dst, int n, void* work) {
    // FFTBuildRealTables wrote this table. From twoLevelOrder on, it holds fineBins pairs of two
    // values each, with the coarse pairs right behind them. Below that order the null pointer
    // tells the sweep that the fine pairs cover all its bins.
    const T* table = spec.realTable;
    bool twoLevels = spec.order >= twoLevelOrder<T>;
    RealTwiddles<T> twiddles = {table, twoLevels ? table + 2 * RealTwiddles<T>::fineBins : nullptr};
    if constexpr (d == forward) {
        // The real numbers are read as half as many complex ones, hence order - 1, and the pairs
        // are then split in place in dst. The scale includes a factor of 2 that only the inverse
        // needs, so half of it goes in here.
        FFTComplex<forward>(spec, spec.order - 1, src, dst, work, Result::plain);
        splitPairs<format>(dst, n, spec.scaled(d) ? spec.scale / 2 : T(1), twiddles);
    } else {
        // The result is scaled, not the spectrum, whose small bins could vanish. The scale has the factor of 2.
        bool scaled = spec.scaled(d);
        mergePairs<format>(src, dst, n, T(scaled ? 1 : 2), twiddles);
        FFTComplex<inverse>(spec, spec.order - 1, dst, dst, work, Result(scaled));
    }
}

// The in-place exports pass one pointer as both src and dst. The spec is read as a header only
// once FFTEnter has returned zero; any other status goes straight back to the caller.
template <class Kind, Direction d, Format format, class T>
ZeqStatus transform(const T* src, T* dst, const FFTSpec* pSpec, Zeq8u* pBuffer) {
    void* work;
    if (ZeqStatus status = FFTEnter<Kind>(pSpec, pBuffer, work, src, dst)) return status;
    auto& spec = *(const FFTHeader<T>*)pSpec;
    int n = 1 << spec.order;
    if (spec.order <= Kind::lastCodelet) {
        using Codelets = CodeletTableByOrder<Numbers::real, T, d>;
        transformShort<d, format>(Codelets::row[spec.scaled(d)][spec.order], src, dst, n, spec.scale);
    } else {
        transformLong<d, format>(spec, src, dst, n, work);
    }
    return ZEQ_OK;
}

}  // namespace

// The arguments are variable because the commas in transform<FFT_R_32f, forward, CCS> divide it
// into three for the preprocessor; __VA_ARGS__ joins them again. Each use defines two functions,
// the second with _I and a single array.
#define REAL(name, T, ...)                                                              \
    ZeqStatus name(const T* pSrc, T* pDst, const FFTSpec* pSpec, Zeq8u* pBuffer) {      \
        return __VA_ARGS__(pSrc, pDst, pSpec, pBuffer);                                 \
    }                                                                                   \
    ZeqStatus name##_I(T* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer) {              \
        return __VA_ARGS__(pSrcDst, pSrcDst, pSpec, pBuffer);                           \
    }
#define FORMATS(T)                                                                      \
    ZEQ_FFT_SPEC(R_##T)                                                                 \
    REAL(zeqsFFTFwd_RToCCS_##T, Zeq##T, transform<FFT_R_##T, forward, CCS>)             \
    REAL(zeqsFFTFwd_RToPack_##T, Zeq##T, transform<FFT_R_##T, forward, Pack>)           \
    REAL(zeqsFFTFwd_RToPerm_##T, Zeq##T, transform<FFT_R_##T, forward, Perm>)           \
    REAL(zeqsFFTInv_CCSToR_##T, Zeq##T, transform<FFT_R_##T, inverse, CCS>)             \
    REAL(zeqsFFTInv_PackToR_##T, Zeq##T, transform<FFT_R_##T, inverse, Pack>)           \
    REAL(zeqsFFTInv_PermToR_##T, Zeq##T, transform<FFT_R_##T, inverse, Perm>)

FORMATS(32f)
FORMATS(64f)
