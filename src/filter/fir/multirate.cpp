// Multi-rate filters: zeros come between the samples, the filter makes them a signal, and some of its results are
// dropped. What meets a zero is left out: a result meets every up-th tap, from one that changes from result to result.
#include <numeric>

#include "filter/fir/multirate.h"
#include "filter/fir/stream.h"

namespace {

using namespace zeq;

// Results are made side by side. Complex ones take two sums each, as in slide().
template <class T> constexpr int parts = sizeof(T) / sizeof(Part<T>);
template <class T> constexpr int abreast = 4 / parts<T>;

// Up to so many taps a result gets their sum in double precision, rounded once, and needs no table.
constexpr int fewTaps = 3;

// ---- Specs -------------------------------------------------------------------------------------

// How the taps of a window fill registers. The first one may reach into the second: only the lanes before that count.
// Where a filter only drops results, they all have the same taps.
template <class T> struct Shape {
    int registers, firstLen, rows;

    explicit Shape(const FIRMRHeader<T>& spec)
        : registers((spec.kept + lanes<T> - 1) / lanes<T>), firstLen(spec.kept - (registers - 1) * lanes<T>),
          rows(spec.up == 1 ? 1 : abreast<T>) {}
    int size() const { return registers * rows * parts<T>; }
};

ZEQ_INLINE void putTap(void* place, int lane, auto tap) { ((decltype(tap)*)place)[lane] = tap; }
template <class T> requires isComplex<T> void putTap(void* place, int lane, T tap) {
    auto re = (Part<T>*)place + 2 * lane, im = re + 2 * lanes<T>;
    re[0] = re[1] = tap.re, im[0] = im[1] = tap.im;
}

// The taps of results that are made side by side stand side by side, register after register.
template <class T> void fillTables(const FIRMRHeader<T>& spec, FIRWindow* windows, Vec<T>* table) {
    const Shape<T> shape(spec);
    FIRPlace place(spec.up, spec.upPhase, spec.down, spec.downPhase);
    memset((void*)table, 0, spec.period / abreast<T> * shape.size() * sizeof *table);
    for (int i = 0; i < spec.period; i++, place.next()) {
        const int row = i % abreast<T>;
        Vec<T>* taps = table + i / abreast<T> * shape.size() + row * parts<T>;
        windows[i] = {place.newest - spec.kept + 1, 0};
        for (int t = 0; t < spec.kept; t++) {           // from the oldest sample on, which may have no tap
            const int tap = place.tap + (spec.kept - 1 - t) * spec.up;
            if (tap >= spec.tapsLen) continue;
            const int behind = t - shape.firstLen, lane = behind < 0 ? t : behind % lanes<T>;
            const int at = behind < 0 ? 0 : behind / lanes<T> + 1;
            if (at == 0) windows[i].lanes |= sizeof(T) == 16 ? 0xFFFF : 0xFF << 8 * lane;
            if (row < shape.rows) putTap(taps + at * shape.rows * parts<T>, lane, spec.taps[tap]);
        }
    }
}

template <class T> ZeqStatus getSize(int tapsLen, int upFactor, int downFactor, int* pSpecSize, int* pBufSize) {
    FIRMRSizes<T> sizes(tapsLen, upFactor, downFactor);
    ZEQ_REQUIRE(sizes.status == ZEQ_OK, sizes.status);
    *pSpecSize = sizes.spec, *pBufSize = sizes.buffer;
    return ZEQ_OK;
}

template <auto singleRate, class T>
ZeqStatus init(const T* pTaps, int tapsLen, int up, int upPhase, int down, int downPhase, FIRMRSpec* pSpec) {
    ZEQ_REQUIRE(tapsLen >= 1, ZEQ_ERR_TAPS_LENGTH);
    ZEQ_REQUIRE(up >= 0 && down >= 0, ZEQ_ERR_RATE_FACTOR);
    ZEQ_REQUIRE(upPhase >= 0 && upPhase < up && downPhase >= 0 && downPhase < down, ZEQ_ERR_RATE_PHASE);
    ZEQ_REQUIRE(notNull(pTaps, pSpec), ZEQ_ERR_NULL);
    if (up == 1 && down == 1) return singleRate(pTaps, tapsLen, ZEQ_ALG_AUTO, (FIRSRSpec*)pSpec);

    auto& spec = *atBoundary<FIRMRHeader<T>>(pSpec);
    static_assert(sizeof spec <= 64);
    spec.kind = FIRKind::none;
    ZEQ_REQUIRE(4ull * up * down + downPhase < INT_MAX, ZEQ_ERR_RATE_PRODUCT);
    FIRMRSizes<T> sizes(tapsLen, up, down);
    ZEQ_REQUIRE(sizes.status == ZEQ_OK, sizes.status);

    const int kept = (tapsLen + up - 1) / up, period = std::lcm(up, abreast<T>);
    char* behind = (char*)&spec + 64;
    spec = {FIRKind::none, tapsLen, up, upPhase, down, downPhase, kept, period, pTaps, nullptr, nullptr};
    if (kept <= fewTaps) {
        memmove((void*)behind, (const void*)pTaps, tapsLen * sizeof(T));
        spec.taps = (T*)behind;
    } else {
        auto windows = (FIRWindow*)behind;
        auto table = (Vec<T>*)(behind + up64(period * sizeof *windows));
        fillTables(spec, windows, table);
        spec.taps = nullptr, spec.windows = windows, spec.table = table;
    }
    spec.kind = FIRKind::multiRate;
    return ZEQ_OK;
}

// ---- Few taps ----------------------------------------------------------------------------------

struct ExactSum {
    double re = 0, im = 0;

    void add(double a, double b) { re += a * b; }
    template <class T> requires isComplex<T> void add(T a, T b) {
        re += (double)a.re * b.re - (double)a.im * b.im;
        im += (double)a.re * b.im + (double)a.im * b.re;
    }
    void store(auto* dst) const { put(dst, (std::remove_reference_t<decltype(*dst)>)re); }
    template <class T> requires isComplex<T> void store(T* dst) const { put(dst, {(Part<T>)re, (Part<T>)im}); }
};

// `before` and `src` are where the first sample of the call lies behind those so far, and where it lies itself.
template <class T>
void sumFew(const FIRMRHeader<T>& spec, T* dst, int count, const T* before, const T* src) {
    FIRPlace place(spec.up, spec.upPhase, spec.down, spec.downPhase);
    for (int i = 0; i < count; i++, place.next()) {
        const T* newest = (place.newest < spec.kept - 1 ? before : src) + place.newest;
        ExactSum sum;
        for (int t = spec.kept - 1; t >= 0; t--) {
            const int tap = place.tap + t * spec.up;
            if (tap < spec.tapsLen) sum.add(spec.taps[tap], get(newest - t));
        }
        sum.store(dst + i);
    }
}

// ---- Many taps ---------------------------------------------------------------------------------

template <class T> ZEQ_INLINE Vec<T> ownLanes(Vec<T> v, int lanes) {
    __m128i bytes = _mm_cvtsi32_si128(lanes);
    return (Vec<T>)((__m128i)v & (sizeof(T) == 4 ? _mm_cvtepi8_epi32(bytes) : _mm_cvtepi8_epi64(bytes)));
}

// Each result from the lanes of its sums.
ZEQ_INLINE void storeSums(float* dst, Vec<float> (*sum)[4]) {
    store(dst, (Vec<float>)_mm_hadd_ps(_mm_hadd_ps(sum[0][0], sum[0][1]), _mm_hadd_ps(sum[0][2], sum[0][3])));
}
ZEQ_INLINE void storeSums(double* dst, Vec<double> (*sum)[4]) {
    store(dst, (Vec<double>)_mm_hadd_pd(sum[0][0], sum[0][1]));
    store(dst + 2, (Vec<double>)_mm_hadd_pd(sum[0][2], sum[0][3]));
}
ZEQ_INLINE void storeSums(Zeq32fc* dst, Vec<float> (*sum)[2]) {
    __m128 a = subtractAdd(sum[0][0], swapParts(sum[1][0])), b = subtractAdd(sum[0][1], swapParts(sum[1][1]));
    store(dst, (Vec<float>)(_mm_movelh_ps(a, b) + _mm_movehl_ps(b, a)));
}
ZEQ_INLINE void storeSums(Zeq64fc* dst, Vec<double> (*sum)[2]) {
    for (int i = 0; i < 2; i++) store(dst + i, (Vec<double>)subtractAdd(sum[0][i], swapParts(sum[1][i])));
}

// The windows of a few results at once, each multiplied by its own row of taps or all by the same.
template <int rows, class T>
ZEQ_INLINE void sumMany(const FIRMRHeader<T>& spec, T* dst, int count, const T* before, const T* src) {
    constexpr int N = abreast<T>, step = rows * parts<T>;
    const Shape<T> shape(spec);
    const FIRWindow *windows = spec.windows, *end = windows + spec.period;
    const Vec<T>* taps = spec.table;
    for (int i = 0, sample = 0; i < count; i += N) {
        // Behind the last result, there may be no samples for others.
        const bool whole = count - i >= N;
        FIRWindow last[N];
        for (int k = 0; k < N && !whole; k++) last[k] = windows[std::min(k, count - i - 1)];
        const FIRWindow* window = whole ? windows : last;

        const T *x[N], *start = sample + (sample + window->start < 0 ? before : src);
        Vec<T> sum[parts<T>][N];
#pragma GCC unroll 4
        for (int k = 0; k < N; k++) {
            x[k] = start + window[k].start;
            Vec<T> v = ownLanes<T>(load(x[k]), window[k].lanes);
            x[k] += shape.firstLen;
#pragma GCC unroll 2
            for (int p = 0; p < parts<T>; p++) sum[p][k] = taps[k % rows * parts<T> + p] * v;
        }
        taps += step;
        for (int r = 1; r < shape.registers; r++, taps += step)
#pragma GCC unroll 4
            for (int k = 0; k < N; k++) {
                Vec<T> v = load(x[k]);
                x[k] += lanes<T>;
#pragma GCC unroll 2
                for (int p = 0; p < parts<T>; p++) sum[p][k] += taps[k % rows * parts<T> + p] * v;
            }

        T results[N];
        storeSums(whole ? dst + i : results, sum);
        if (!whole) std::copy_n(results, count - i, dst + i);
        windows += N;
        if (windows == end) {
            windows = spec.windows, taps = spec.table;
            sample += spec.period / spec.up * spec.down;
        }
    }
}

// ---- The filter --------------------------------------------------------------------------------

template <class T> __attribute__((noinline))
void results(const FIRMRHeader<T>& spec, T* dst, int count, const T* before, const T* src) {
    if (spec.kept <= fewTaps) sumFew(spec, dst, count, before, src);
    else if (spec.up == 1) sumMany<1>(spec, dst, count, before, src);
    else sumMany<abreast<T>>(spec, dst, count, before, src);
}

template <class T> struct MultiRate {
    const FIRMRHeader<T>& spec;
    const int kept = spec.kept, up = spec.up, down = spec.down;
    // Results that are made side by side all read the seam, or none does.
    const int joined = kept + (abreast<T> - 1) * down / up + 1;
    const int atOnce = std::max<int>(16384 / sizeof(T) / std::max(up, down), 1);

    void run(T* dst, int iters, const T* seam, const T* src, T*) const {
        results(spec, dst, iters * up, seam + kept, src);
    }
};

template <class T, auto singleRate, class S>
ZeqStatus filter(const S* pSrc, S* pDst, int numIters, FIRMRSpec* pSpec, const S* pDlySrc, S* pDlyDst, Zeq8u* pBuf) {
    ZEQ_REQUIRE(notNull(pSpec, pSrc, pDst, pBuf), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(numIters >= 1, ZEQ_ERR_LENGTH);
    const auto& spec = *atBoundary<FIRMRHeader<T>>(pSpec);
    if (spec.kind == FIRKind::singleRate) {
        // Its delay line begins with one sample more, which nothing reads.
        ZeqStatus status = singleRate(pSrc, pDst, numIters, (FIRSRSpec*)pSpec, pDlySrc ? pDlySrc + 1 : nullptr,
                                      pDlyDst ? pDlyDst + 1 : nullptr, pBuf);
        if (status == ZEQ_OK && pDlyDst && spec.tapsLen > 1) pDlyDst[0] = pDlyDst[1];
        return status;
    }
    ZEQ_REQUIRE(spec.kind == FIRKind::multiRate, ZEQ_ERR_SPEC);
    const int larger = std::max(spec.up, spec.down);
    ZEQ_REQUIRE((std::is_same_v<S, T>) || larger <= 16384 / (int)sizeof(T), ZEQ_ERR_RATE_FACTOR);
    ZEQ_REQUIRE((Zeq64u)numIters * larger <= SIZE_MAX / sizeof(S), ZEQ_ERR_LENGTH);
    filterStream<T>(MultiRate<T>{spec}, pSrc, pDst, numIters, pDlySrc, pDlyDst, pBuf);
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsFIRMRGetSize(int tapsLen, int upFactor, int downFactor, ZeqDataType dataType, int* pSpecSize,
                           int* pBufSize) {
    ZEQ_REQUIRE(tapsLen >= 1, ZEQ_ERR_TAPS_LENGTH);
    const bool isReal = dataType == ZEQ_TYPE_32F || dataType == ZEQ_TYPE_64F;
    ZEQ_REQUIRE(isReal || dataType == ZEQ_TYPE_32FC || dataType == ZEQ_TYPE_64FC, ZEQ_ERR_DATA_TYPE);
    ZEQ_REQUIRE(notNull(pSpecSize, pBufSize), ZEQ_ERR_NULL);
    if (upFactor == 1 && downFactor == 1) return zeqsFIRSRGetSize(tapsLen, dataType, pSpecSize, pBufSize);
    ZEQ_REQUIRE(upFactor >= 1 && downFactor >= 1, ZEQ_ERR_RATE_FACTOR);
    switch (dataType) {
    case ZEQ_TYPE_32F: return getSize<Zeq32f>(tapsLen, upFactor, downFactor, pSpecSize, pBufSize);
    case ZEQ_TYPE_32FC: return getSize<Zeq32fc>(tapsLen, upFactor, downFactor, pSpecSize, pBufSize);
    case ZEQ_TYPE_64F: return getSize<Zeq64f>(tapsLen, upFactor, downFactor, pSpecSize, pBufSize);
    default: return getSize<Zeq64fc>(tapsLen, upFactor, downFactor, pSpecSize, pBufSize);
    }
}

#define INIT(T)                                                                                              \
    ZeqStatus zeqsFIRMRInit_##T(const Zeq##T* pTaps, int tapsLen, int upFactor, int upPhase, int downFactor, \
                                int downPhase, FIRMRSpec* pSpec) {                                           \
        return init<zeqsFIRSRInit_##T>(pTaps, tapsLen, upFactor, upPhase, downFactor, downPhase, pSpec);     \
    }
INIT(32f) INIT(32fc) INIT(64f) INIT(64fc)

#define FILTER(S, T)                                                                                         \
    ZeqStatus zeqsFIRMR_##S(const Zeq##S* pSrc, Zeq##S* pDst, int numIters, FIRMRSpec* pSpec,                \
                            const Zeq##S* pDlySrc, Zeq##S* pDlyDst, Zeq8u* pBuf) {                           \
        return filter<Zeq##T, zeqsFIRSR_##S>(pSrc, pDst, numIters, pSpec, pDlySrc, pDlyDst, pBuf);           \
    }
FILTER(32f, 32f) FILTER(32fc, 32fc) FILTER(64f, 64f) FILTER(64fc, 64fc)
FILTER(16s, 32f) FILTER(16sc, 32fc)
