// The exported transforms of real data.
#include "transform/fft/engine.h"
#include "transform/fft/real_passes.h"

namespace {

using namespace zeq;

// Half the spectrum of N real numbers, N even. R0 comes first, the bins from 1 on follow each other, and
// R(N/2) stands behind them or, in Perm, between. Only CCS has room for the two imaginary parts that are 0.
enum Format { CCS, Pack, Perm };
constexpr int firstBin(Format format) { return format == Pack ? 1 : 2; }
constexpr int middle(Format format, int n) { return format == CCS ? n : format == Pack ? n - 1 : 1; }

// The ends of a spectrum: R0 and, from 2 numbers on, R(N/2).
template <Format format, class T> ZEQ_INLINE void putEnds(T* spectrum, int n, T first, T last) {
    put(spectrum, first);
    if constexpr (format == CCS) put(spectrum + 1, T(0));
    if (n == 1) return;
    put(spectrum + middle(format, n), last);
    if constexpr (format == CCS) put(spectrum + n + 1, T(0));
}

// ---- Up to 32 numbers: codelets, which work in Perm order ------------------------------------------

template <Format format, class T> ZEQ_INLINE void fromPerm(T* spectrum, int n) {
    if (format == Perm) return;
    T first = get(spectrum), last = n > 1 ? get(spectrum + 1) : 0;
    for (int i = 1; format == Pack && i < n - 1; i++) put(spectrum + i, get(spectrum + i + 1));
    putEnds<format>(spectrum, n, first, last);
}

// By whole registers, since the processor hands on what was just stored only as it was stored.
template <Format format, class T> ZEQ_INLINE const T* toPerm(const T* src, T* dst, int n) {
    if (format == Perm) return src;
    const T* bins = src + firstBin(format);
    T first = get(src), last = n > 1 ? get(src + middle(format, n)) : 0;
    if (n <= 2) {
        putEnds<Perm>(dst, n, first, last);
        return dst;
    }
    for (int i = n - lanes<T>; i > 0; i -= lanes<T>) store(dst + i, load(bins + i - 2));
    Vec<T> start = {first, last};
    if constexpr (lanes<T> > 2) start = _mm_loadh_pi(start, (const __m64*)bins);
    store(dst, start);
    return dst;
}

template <Direction d, Format format, class T>
ZEQ_INLINE void transformShort(const FFTHeader<T>& spec, const T* src, T* dst, int n) {
    if (d == inverse) src = toPerm<format>(src, dst, n);
    bool scaled = d == forward ? spec.fwdScaled : spec.invScaled;
    CodeletTableByOrder<real, T, d>::row[scaled][spec.order](src, dst, spec.scale);
    if (d == forward) fromPerm<format>(dst, n);
}

// ---- More: a complex transform of half the length --------------------------------------------------

template <Direction d, Format format, class T>
ZEQ_INLINE void transformLong(const FFTHeader<T>& spec, const T* src, T* dst, int n, void* work) {
    const T* table = spec.realTable;
    bool twoLevels = spec.order >= twoLevelOrder<T>;
    RealTwiddles<T> twiddles = {table, twoLevels ? table + 2 * RealTwiddles<T>::fineBins : nullptr};
    constexpr int shift = firstBin(format) - 2;
    if constexpr (d == forward) {
        T factor = spec.factor(d);
        FFTComplex<forward>(spec, spec.order - 1, src, dst, work, Result::plain);
        T re = get(dst) * factor, im = get(dst + 1) * factor;
        FFTRealSplitFwd(dst, dst + shift, n / 2, factor, twiddles);
        putEnds<format>(dst, n, re + im, re - im);
    } else {
        // The result is scaled, not the spectrum, whose small bins could vanish.
        T first = get(src), last = get(src + middle(format, n));
        FFTRealMergeInv(src + shift, dst, n / 2, twiddles);
        put(dst, first + last), put(dst + 1, first - last);
        FFTComplex<inverse>(spec, spec.order - 1, dst, dst, work, Result(spec.scaled(d)));
    }
}

template <class Kind, Direction d, Format format, class T>
ZeqStatus transform(const T* src, T* dst, const FFTSpec* pSpec, Zeq8u* pBuffer) {
    void* work;
    if (ZeqStatus status = FFTEnter<Kind>(pSpec, pBuffer, work, src, dst)) return status;
    auto& spec = *(const FFTHeader<T>*)pSpec;
    int n = 1 << spec.order;
    if (spec.order <= Kind::lastCodelet) transformShort<d, format>(spec, src, dst, n);
    else transformLong<d, format>(spec, src, dst, n, work);
    return ZEQ_OK;
}

}  // namespace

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
