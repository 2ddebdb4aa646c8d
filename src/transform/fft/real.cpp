// The exported transforms of real data, and their tables.
#include "transform/fft/engine.h"
#include "transform/fft/real_passes.h"
#include "transform/fft/roots.h"

namespace zeq {

template <class T> void FFTBuildRealTables(FFTHeader<T>& spec, int order, char* place) {
    T* table = (T*)place;
    spec.realTable = table;
    auto set = [&](int i, double re, double im) { table[2 * i] = re, table[2 * i + 1] = im; };
    int quarter = 1 << order >> 2;
    if (order < twoLevelOrder<T>) {
        for (int k = quarter / 2; k > 0; k--) {
            Point<double> w = circle<double>(k, order);
            set(k - 1, (1 + w.im) / 2, -w.re / 2);
            set(quarter - k - 1, (1 - w.re) / 2, w.im / 2);     // its mirror image in the quarter turn
        }
        set(quarter - 1, 0, 0);
        return;
    }
    constexpr int fineBins = RealTwiddles<T>::fineBins;
    for (int k = 1; k <= fineBins; k++) {
        Point<double> w = circle<double>(k, order);
        set(k - 1, w.im / 2, -w.re / 2);
    }
    for (int j = 0; j < quarter / fineBins; j++) {
        Point<double> w = circle<double>(j * fineBins, order);
        set(fineBins + j, w.re, w.im);
    }
}
template void FFTBuildRealTables(FFTHeader<float>&, int, char*);
template void FFTBuildRealTables(FFTHeader<double>&, int, char*);

}  // namespace zeq

namespace {

using namespace zeq;

// Half the spectrum of N real numbers, N even. R0 comes first, the bins from 1 on follow each other, and
// R(N/2) stands behind them or, in Perm, between. Only CCS has room for the two imaginary parts that are 0.
enum Format { CCS, Pack, Perm };
constexpr int firstBin(Format format) { return format == Pack ? 1 : 2; }
constexpr int middle(Format format, int n) { return format == CCS ? n : format == Pack ? n - 1 : 1; }

template <class T> RealTwiddles<T> twiddles(const FFTHeader<T>& spec) {
    const T* fine = spec.realTable;
    return {fine, spec.order >= twoLevelOrder<T> ? fine + 2 * RealTwiddles<T>::fineBins : nullptr};
}

// The ends of a spectrum: R0 and, from 2 numbers on, R(N/2).
template <Format format, class T> ZEQ_INLINE void putEnds(T* spectrum, int n, T first, T last) {
    put(spectrum, first);
    if constexpr (format == CCS) put(spectrum + 1, T(0));
    if (n == 1) return;
    put(spectrum + middle(format, n), last);
    if constexpr (format == CCS) put(spectrum + n + 1, T(0));
}

// Up to 32 numbers, codelets work in Perm order. It is made a register at a time, because the processor
// hands on what was just stored only whole.
template <Format format, class T> ZEQ_INLINE const T* toPerm(const T* src, T* dst, int n) {
    if (format == Perm) return src;
    constexpr int step = lanes<T>;
    const T* bins = src + firstBin(format);
    T first = get(src), last = n > 1 ? get(src + middle(format, n)) : 0;
    if (n <= 2) {
        putEnds<Perm>(dst, n, first, last);
    } else {
        for (int i = n - step; i > 0; i -= step) store(dst + i, load(bins + i - 2));
        Vec<T> ends = {first, last};
        if constexpr (step > 2) ends = _mm_loadh_pi(ends, (const __m64*)bins);
        store(dst, ends);
    }
    return dst;
}

template <class Kind, Format format, class T>
ZeqStatus forwards(const T* src, T* dst, const FFTSpec* pSpec, Zeq8u* pBuffer) {
    void* work;
    if (ZeqStatus status = FFTEnter<Kind>(pSpec, pBuffer, work, src, dst)) return status;
    auto& spec = *(const FFTHeader<T>*)pSpec;
    int n = 1 << spec.order;
    if (spec.order <= Kind::lastCodelet) {
        CodeletTableByOrder<real, T, forward>::row[spec.fwdScaled][spec.order](src, dst, spec.scale);
        T first = get(dst), last = n > 1 ? get(dst + 1) : 0;
        for (int i = 1; format == Pack && i < n - 1; i++) put(dst + i, get(dst + i + 1));
        putEnds<format>(dst, n, first, last);
        return ZEQ_OK;
    }
    FFTComplex<forward>(spec, spec.order - 1, src, dst, work, Result::plain);
    T factor = spec.factor(forward), re = get(dst) * factor, im = get(dst + 1) * factor;
    FFTRealSplitFwd(dst, dst + firstBin(format) - 2, n / 2, factor, twiddles(spec));
    putEnds<format>(dst, n, re + im, re - im);
    return ZEQ_OK;
}

template <class Kind, Format format, class T>
ZeqStatus backwards(const T* src, T* dst, const FFTSpec* pSpec, Zeq8u* pBuffer) {
    void* work;
    if (ZeqStatus status = FFTEnter<Kind>(pSpec, pBuffer, work, src, dst)) return status;
    auto& spec = *(const FFTHeader<T>*)pSpec;
    int n = 1 << spec.order;
    if (spec.order <= Kind::lastCodelet) {
        src = toPerm<format>(src, dst, n);
        CodeletTableByOrder<real, T, inverse>::row[spec.invScaled][spec.order](src, dst, spec.scale);
        return ZEQ_OK;
    }
    T factor = spec.factor(inverse), first = get(src) * factor, last = get(src + middle(format, n)) * factor;
    FFTRealMergeInv(src + firstBin(format) - 2, dst, n / 2, factor, twiddles(spec));
    put(dst, first + last), put(dst + 1, first - last);
    FFTComplex<inverse>(spec, spec.order - 1, dst, dst, work, Result::plain);
    return ZEQ_OK;
}

}  // namespace

#define REAL(name, T, ...)                                                                  \
    ZeqStatus name(const T* pSrc, T* pDst, const FFTSpec* pSpec, Zeq8u* pBuffer) {          \
        return __VA_ARGS__(pSrc, pDst, pSpec, pBuffer);                                     \
    }                                                                                       \
    ZeqStatus name##_I(T* pSrcDst, const FFTSpec* pSpec, Zeq8u* pBuffer) {                  \
        return __VA_ARGS__(pSrcDst, pSrcDst, pSpec, pBuffer);                               \
    }
#define FORMATS(T)                                                          \
    ZEQ_FFT_SPEC(R_##T)                                                     \
    REAL(zeqsFFTFwd_RToCCS_##T, Zeq##T, forwards<FFT_R_##T, CCS>)           \
    REAL(zeqsFFTFwd_RToPack_##T, Zeq##T, forwards<FFT_R_##T, Pack>)         \
    REAL(zeqsFFTFwd_RToPerm_##T, Zeq##T, forwards<FFT_R_##T, Perm>)         \
    REAL(zeqsFFTInv_CCSToR_##T, Zeq##T, backwards<FFT_R_##T, CCS>)          \
    REAL(zeqsFFTInv_PackToR_##T, Zeq##T, backwards<FFT_R_##T, Pack>)        \
    REAL(zeqsFFTInv_PermToR_##T, Zeq##T, backwards<FFT_R_##T, Perm>)

FORMATS(32f)
FORMATS(64f)
