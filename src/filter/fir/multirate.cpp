// Multi-rate filters: zeros come between the samples, the filter makes them a signal, and some of its results are
// dropped. What meets a zero is left out: a result takes every up-th tap, from one that changes with its place.
#include "filter/fir/multirate.h"
#include "filter/fir/stream.h"

namespace {

using namespace zeq;

// Up to so many taps a result gets their sum in double precision, rounded once, and needs no table.
constexpr int fewTaps = 3;

// ---- Specs -------------------------------------------------------------------------------------

ZEQ_INLINE void putTap(void* place, int lane, auto tap) { ((decltype(tap)*)place)[lane] = tap; }
// A complex tap fills two vectors of its group: the first holds the real part twice for each lane,
// the second the imaginary part twice. So sumMany can multiply whole samples by each, and
// storeTotals joins the two sums into a complex product.
template <class T> requires isComplex<T> void putTap(void* place, int lane, T tap) {
    auto re = (Part<T>*)place + 2 * lane, im = re + 2 * lanes<T>;
    re[0] = re[1] = tap.re, im[0] = im[1] = tap.im;
}

// One row of the table for each of the `up` results of an iteration. After these the same taps
// come round again, with the samples `down` further on, so the rows serve every iteration. A row
// starts with a group for the firstLen() oldest samples, and full groups follow up to the newest.
template <class T> void fillTables(const FIRMRHeader<T>& spec, FIRWindow* windows, Vec<T>* table) {
    // Lanes that get no tap below have to be zero, as sumMany adds all lanes of a group.
    memset((void*)table, 0, spec.up * spec.rowLen() * sizeof *table);
    FIRPlace place(spec.up, spec.upPhase, spec.down, spec.downPhase);
    for (int i = 0; i < spec.up; i++, table += spec.rowLen(), place.next()) {
        windows[i] = {place.newest - spec.kept + 1, 0};
        for (int t = 0; t < spec.kept; t++) {           // from the oldest sample on, which may have no tap
            const int tap = place.tap + (spec.kept - 1 - t) * spec.up, behind = t - spec.firstLen();
            // Only the oldest sample can be without a tap. With 10 taps and up = 4, kept is 3: a
            // result that starts at tap 1 takes taps 9, 5 and 1, one that starts at tap 2 would
            // need tap 10 and takes just 6 and 2.
            if (tap >= spec.tapsLen) continue;
            if (behind >= 0) {
                putTap(table + (1 + behind / lanes<T>) * parts<T>, behind % lanes<T>, get(spec.taps + tap));
            } else {
                putTap(table, t, get(spec.taps + tap));
                // A byte for each lane that has a tap, which ownLanes widens to a mask. An element
                // of 16 bytes fills the vector alone and needs both bytes.
                windows[i].lanes |= sizeof(T) == 16 ? 0xFFFF : 0xFF << 8 * t;
            }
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
    // A factor of zero passes the second check and fails the third, as no phase is below it: the
    // caller gets ZEQ_ERR_RATE_PHASE.
    ZEQ_REQUIRE(tapsLen >= 1, ZEQ_ERR_TAPS_LENGTH);
    ZEQ_REQUIRE(up >= 0 && down >= 0, ZEQ_ERR_RATE_FACTOR);
    ZEQ_REQUIRE(upPhase >= 0 && upPhase < up && downPhase >= 0 && downPhase < down, ZEQ_ERR_RATE_PHASE);
    ZEQ_REQUIRE(notNull(pTaps, pSpec), ZEQ_ERR_NULL);
    // The block then holds a spec of the single-rate filter, which `filter` tells by its id.
    // zeqsFIRMRGetSize has to make the same choice, or the size would be that of another layout.
    if (up == 1 && down == 1) return singleRate(pTaps, tapsLen, ZEQ_ALG_AUTO, (FIRSRSpec*)pSpec);

    auto& spec = *atBoundary<FIRMRHeader<T>>(pSpec);
    static_assert(sizeof spec <= 64);
    // Cleared before the checks that can still fail, so that a block which is used again does not
    // keep the id of its former filter.
    spec.id = 0;
    // Counted in 64 bits, as the product may not fit an int. With equal factors, 23170 is the
    // largest that passes: 4 * 23170 * 23170 is 2147395600, while 23171 gives 2147580964.
    ZEQ_REQUIRE(4ull * up * down + downPhase < INT_MAX, ZEQ_ERR_RATE_PRODUCT);
    FIRMRSizes<T> sizes(tapsLen, up, down);
    ZEQ_REQUIRE(sizes.status == ZEQ_OK, sizes.status);

    // The most taps that a result can meet, rounded up: 10 taps with up = 4 give 3.
    const int kept = (tapsLen + up - 1) / up;
    char* behind = (char*)&spec + 64;
    // The caller's taps stand in the header only while the tables are filled. Afterwards the spec
    // points to its own copy or has no taps at all, so the caller's array may go.
    spec = {0, tapsLen, up, upPhase, down, downPhase, kept, pTaps, nullptr, nullptr};
    // `run` chooses by the same limit. Specs up to it have no windows and no table, those beyond
    // it have no taps. Beyond it, kept is at least 4, so the first load of sumMany, of four floats
    // at most, stays within the window.
    if (kept <= fewTaps) {
        memmove((void*)behind, (const void*)pTaps, tapsLen * sizeof(T));
        spec.taps = (T*)behind;
    } else {
        auto windows = (FIRWindow*)behind;
        auto table = (Vec<T>*)(behind + up64(up * sizeof *windows));
        fillTables(spec, windows, table);
        spec.taps = nullptr, spec.windows = windows, spec.table = table;
    }
    // Set last, when all that the filter reads is in place.
    spec.id = filterId<T>(FilterKind::multiRate);
    return ZEQ_OK;
}

// ---- Few taps ----------------------------------------------------------------------------------

template <class T> struct ExactSum {
    double sum = 0;

    // The product of two floats is exact in double precision, so only the additions round before
    // `store` does.
    ZEQ_INLINE void add(const T* tap, const T* x) { sum += (double)get(tap) * get(x); }
    ZEQ_INLINE void store(T* dst) const { put(dst, (T)sum); }
};
template <class T> requires isComplex<T> struct ExactSum<T> {
    Vec<double> sum{};

    ZEQ_INLINE void add(const T* tap, const T* x) {
        auto exactly = [](const T* p) { return widened<double, Part<T>>(loadGroup<1>(p)); };
        sum += times(exactly(x), exactly(tap));
    }
    ZEQ_INLINE void store(T* dst) const {
        // Qualified, as the member of the same name hides the function for vectors. A Zeq32fc
        // takes just the lower half of the converted vector, so one element is written and the
        // next is left alone.
        if constexpr (sizeof(T) == 16) zeq::store(dst, sum);
        else storeGroup<1>(dst, (Vec<T>)_mm_cvtpd_ps(sum));
    }
};

template <int kept, class T> void sumFew(const FIRMRHeader<T>& spec, T* dst, int count, const T* src) {
    const T* taps = spec.taps;
    const int up = spec.up, tapsLen = spec.tapsLen;
    FIRPlace place(up, spec.upPhase, spec.down, spec.downPhase);
    for (int i = 0; i < count; i++, place.next()) {
        const T* newest = src + place.newest;
        ExactSum<T> sum;
        // The one tap that may lie beyond the end. The others exist, because (kept - 1) * up is
        // less than tapsLen. With fewer taps than `up`, kept is 1 and a result may meet no tap at
        // all: it becomes zero.
        const int oldest = place.tap + (kept - 1) * up;
        if (oldest < tapsLen) sum.add(taps + oldest, newest - (kept - 1));
#pragma GCC unroll 2
        for (int t = kept - 2; t >= 0; t--) sum.add(taps + place.tap + t * up, newest - t);
        sum.store(dst + i);
    }
}

// ---- Many taps ---------------------------------------------------------------------------------

template <class T> ZEQ_INLINE Vec<T> ownLanes(Vec<T> v, int lanes) {
    // Sign extension turns each byte of 0xFF into a lane of ones: 0x00FFFF00 keeps the floats 1
    // and 2. The other samples must be cleared and not just meet a zero tap, as an infinity or NaN
    // times zero is NaN.
    __m128i bytes = _mm_cvtsi32_si128(lanes);
    return (Vec<T>)((__m128i)v & (sizeof(T) == 4 ? _mm_cvtepi8_epi32(bytes) : _mm_cvtepi8_epi64(bytes)));
}

// Results from the lanes of their sums, to places `up` apart.
template <int count> ZEQ_INLINE void storeTotals(Zeq32f* dst, int up, Vec<float> (*sum)[1]) {
    // With a count of 1 all four places name the only sum, so nothing is read beyond the array.
    // Two rounds of horizontal adds leave the total of sum k in lane k.
    auto at = [=](int k) __attribute__((always_inline)) { return sum[k % count][0]; };
    Vec<float> totals = _mm_hadd_ps(_mm_hadd_ps(at(0), at(1)), _mm_hadd_ps(at(2), at(3)));
    for (int k = 0; k < count; k++) put(dst + k * up, totals[k]);
}
template <int count> ZEQ_INLINE void storeTotals(Zeq64f* dst, int up, Vec<double> (*sum)[1]) {
    for (int k = 0; k < count; k++) {
        const Vec<double> both = sum[k][0];     // as both[0] + both[1], gcc 14 would keep all sums in memory
        storeGroup<1>(dst + k * up, (Vec<double>)_mm_add_sd(both, _mm_unpackhi_pd(both, both)));
    }
}
template <int count> ZEQ_INLINE void storeTotals(Zeq32fc* dst, int up, Vec<float> (*sum)[2]) {
    for (int k = 0; k < count; k++) {
        // The sums hold (tr * xr, tr * xi) and (ti * xr, ti * xi) for a tap t and a sample x.
        // Swapping the second and subtracting, then adding, gives (tr * xr - ti * xi, tr * xi + ti
        // * xr). This is done once for a result, not for every product.
        __m128 both = subtractAdd(sum[k][0], swapParts(sum[k][1]));
        storeGroup<1>(dst + k * up, (Vec<float>)(both + _mm_movehl_ps(both, both)));
    }
}
template <int count> ZEQ_INLINE void storeTotals(Zeq64fc* dst, int up, Vec<double> (*sum)[2]) {
    for (int k = 0; k < count; k++) store(dst + k * up, (Vec<double>)subtractAdd(sum[k][0], swapParts(sum[k][1])));
}

// One result of each iteration. They all take the same taps, which a few of them meet at once.
template <class T> __attribute__((noinline))
void sumMany(const FIRMRHeader<T>& spec, int result, T* dst, int iters, const T* src) {
    // The loop below goes from here to zero in whole vectors, so kept less firstLen() has to be a
    // multiple of the lanes.
    const int up = spec.up, down = spec.down, kept = spec.kept, behindFirst = spec.firstLen() - kept;
    const FIRWindow window = spec.windows[result];
    const Vec<T>* taps = spec.table + result * spec.rowLen();
    // One past the newest sample of the first iteration, so that places in the window count from
    // -kept up to zero.
    dst += result, src += window.start + kept;

    constexpr int abreast = isComplex<T> ? 3 : 4;
    inSteps<1, abreast>(iters, [=]<int, bool single>(int i) __attribute__((always_inline)) {
        constexpr int atOnce = single ? 1 : abreast;
        const T* end[atOnce];
        Vec<T> sum[atOnce][parts<T>];
        const Vec<T>* tap = taps;
#pragma GCC unroll 4
        for (int k = 0; k < atOnce; k++) {
            end[k] = src + (i + k) * down;
            // The first group is loaded whole, though some of its samples belong to the next group
            // or have no tap. The mask drops these, so no sample counts twice.
            Vec<T> x = ownLanes<T>(load(end[k] - kept), window.lanes);
#pragma GCC unroll 2
            for (int p = 0; p < parts<T>; p++) sum[k][p] = tap[p] * x;
        }
        tap += parts<T>;
        // A loop of single steps takes a third longer where it begins at the wrong address.
#pragma GCC unroll 2
        for (ptrdiff_t place = behindFirst; place < 0; place += lanes<T>, tap += parts<T>)
#pragma GCC unroll 2
            for (int p = 0; p < parts<T>; p++) {
                // Loaded once for all iterations abreast, whose windows lie `down` samples apart.
                const Vec<T> both = load((const T*)(tap + p));
                __asm__("" : "+r"(place));  // or the compiler keeps what the next part meets too, and spills the sums
#pragma GCC unroll 4
                for (int k = 0; k < atOnce; k++) sum[k][p] += both * load(end[k] + place);
            }
        storeTotals<atOnce>(dst + i * up, up, sum);
    });
}

// ---- The filter --------------------------------------------------------------------------------

template <class T> struct MultiRate {
    const FIRMRHeader<T>& spec;
    const int kept = spec.kept, up = spec.up, down = spec.down;
    // Over so many iterations the window moves on by at least its own length: kept = 10 and down =
    // 3 give 4, which is 12 samples.
    const int atSeam = (kept + down - 1) / down;
    // Iterations whose samples and results take up to 16384 bytes each, but at least one. Floats
    // with up = 2 and down = 3 give 4096 / 3 = 1365.
    const int atOnce = std::max<int>(16384 / sizeof(T) / std::max(up, down), 1);

    void run(T* dst, int iters, const T* src, T*) const {
        switch (kept) {
        case 1: return sumFew<1>(spec, dst, iters * up, src);
        case 2: return sumFew<2>(spec, dst, iters * up, src);
        case fewTaps: return sumFew<fewTaps>(spec, dst, iters * up, src);
        }
        // At least 4 even for large factors, so that sumMany can still take its iterations
        // abreast.
        const int block = std::max(atOnce, 4);      // so much stays in the cache from result to result
        for (int i = 0; i < iters; i += block)
            for (int k = 0; k < up; k++)
                sumMany(spec, k, dst + i * up, std::min(block, iters - i), src + i * down);
    }
};

// S is the type of the signal, T that of the taps and the sums. Ids depend on T, so 16-bit signals
// use the specs of 32-bit floats.
template <class T, auto singleRate, class S>
ZeqStatus filter(const S* pSrc, S* pDst, int numIters, FIRMRSpec* pSpec, const S* pDlySrc, S* pDlyDst,
                 Zeq8u* pBuf) {
    ZEQ_REQUIRE(notNull(pSpec, pSrc, pDst, pBuf), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(numIters >= 1, ZEQ_ERR_LENGTH);
    const auto& spec = *atBoundary<FIRMRHeader<T>>(pSpec);
    // The id and tapsLen of a single-rate spec are read through the multi-rate header, so both
    // headers must have these two at the same places.
    if (spec.id == filterId<T>(FilterKind::singleRate)) {
        // Its delay line begins with one sample more, which nothing reads.
        ZeqStatus status = singleRate(pSrc, pDst, numIters, (FIRSRSpec*)pSpec, pDlySrc ? pDlySrc + 1 : nullptr,
                                      pDlyDst ? pDlyDst + 1 : nullptr, pBuf);
        // Gives the unused first place a defined value, that of its neighbour. With a single tap
        // there is no neighbour to copy.
        if (status == ZEQ_OK && pDlyDst && spec.tapsLen > 1) put(pDlyDst, get(pDlyDst + 1));
        return status;
    }
    ZEQ_REQUIRE(spec.id == filterId<T>(FilterKind::multiRate), ZEQ_ERR_SPEC);
    const int larger = std::max(spec.up, spec.down);
    // Where samples are converted, one iteration has to fit the 16384 bytes that atOnce is
    // reckoned from: factors up to 4096 for Zeq32f, 2048 for Zeq32fc.
    ZEQ_REQUIRE((std::is_same_v<S, T>) || larger <= 16384 / (int)sizeof(T), ZEQ_ERR_RATE_FACTOR);
    ZEQ_REQUIRE(fitsMemory<S>((Zeq64u)numIters * larger), ZEQ_ERR_LENGTH);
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
    // Goes before the check of the factors and matches the choice in `init`.
    if (upFactor == 1 && downFactor == 1) return zeqsFIRSRGetSize(tapsLen, dataType, pSpecSize, pBufSize);
    ZEQ_REQUIRE(upFactor >= 1 && downFactor >= 1, ZEQ_ERR_RATE_FACTOR);
    switch (dataType) {
    case ZEQ_TYPE_32F: return getSize<Zeq32f>(tapsLen, upFactor, downFactor, pSpecSize, pBufSize);
    case ZEQ_TYPE_32FC: return getSize<Zeq32fc>(tapsLen, upFactor, downFactor, pSpecSize, pBufSize);
    case ZEQ_TYPE_64F: return getSize<Zeq64f>(tapsLen, upFactor, downFactor, pSpecSize, pBufSize);
    // Only ZEQ_TYPE_64FC gets here, as other types were turned away above.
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
