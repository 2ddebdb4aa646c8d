// The cosine transforms.
#include <string.h>

#include "transform/codelets/tables.h"
#include "transform/dct/spec.h"
#include "transform/fft/runs.h"
#include "transform/formats.h"

namespace {

using namespace zeq;

// ---- 2, 4 and 8 points -------------------------------------------------------------------------

template <class T> void DCTSmall2(const T* x, T* y) {
    T half = 0.7071067811865476, a = get(x) * half, b = get(x + 1) * half;
    put(y, a + b), put(y + 1, a - b);
}

template <class T> void DCTFwdSmall4(const T* x, T* y) {
    const T A = 0.6532814824381883, B = 0.2705980500730985, half = 0.5;
    T x0 = get(x), x1 = get(x + 1), x2 = get(x + 2), x3 = get(x + 3);
    T outer = x0 + x3, inner = x1 + x2, p = x0 - x3, q = x1 - x2;
    put(y, (outer + inner) * half);
    put(y + 1, A * p + B * q);
    put(y + 2, (outer - inner) * half);
    put(y + 3, B * p - A * q);
}

template <class T> void DCTInvSmall4(const T* y, T* x) {
    const T A = 0.6532814824381883, B = 0.2705980500730985, half = 0.5;
    T y0 = get(y), y1 = get(y + 1), y2 = get(y + 2), y3 = get(y + 3);
    T outer = (y0 + y2) * half, inner = (y0 - y2) * half, p = A * y1 + B * y3, q = B * y1 - A * y3;
    put(x, outer + p);
    put(x + 1, inner + q);
    put(x + 2, inner - q);
    put(x + 3, outer - p);
}

// Of 8 points: the constants are 1 / sqrt(8), and half the cosine and sine of pi / 8 and, over sqrt(2),
// of pi / 16 and 3 pi / 16.
template <class T> struct Eight {
    static constexpr T R = 0.3535533905932738, C1 = 0.46193976625564337, S1 = 0.1913417161825449,
                       Q = 1.4142135623730951, P1 = 0.3467599613305369, Q1 = 0.06897484482073575,
                       P3 = 0.29396890060483966, Q3 = 0.19642373959677553;
};

template <class T> void DCTFwdSmall8(const T* x, T* y) {
    using K = Eight<T>;
    T e[4], o[4];
    for (int i = 0; i < 4; i++) e[i] = get(x + i) + get(x + 7 - i), o[i] = get(x + i) - get(x + 7 - i);

    T outer = e[0] + e[3], inner = e[1] + e[2], p = e[0] - e[3], q = e[1] - e[2];
    put(y, (outer + inner) * K::R);
    put(y + 4, (outer - inner) * K::R);
    put(y + 2, K::C1 * p + K::S1 * q);
    put(y + 6, K::S1 * p - K::C1 * q);

    T u = o[0] * K::Q, v = o[3] * K::Q, s = o[2] + o[1], d = o[1] - o[2];
    T g1 = u + s, g2 = v + d, g3 = u - s, g4 = v - d;
    put(y + 1, K::P1 * g1 + K::Q1 * g2);
    put(y + 7, K::Q1 * g1 - K::P1 * g2);
    put(y + 5, K::Q3 * g3 + K::P3 * g4);
    put(y + 3, K::P3 * g3 - K::Q3 * g4);
}

template <class T> void DCTInvSmall8(const T* y, T* x) {
    using K = Eight<T>;
    T y0 = get(y), y1 = get(y + 1), y2 = get(y + 2), y3 = get(y + 3);
    T y4 = get(y + 4), y5 = get(y + 5), y6 = get(y + 6), y7 = get(y + 7);

    T a = K::P1 * y1 + K::Q1 * y7, b = K::Q1 * y1 - K::P1 * y7;
    T c = K::Q3 * y5 + K::P3 * y3, d = K::P3 * y5 - K::Q3 * y3;
    T odd[4] = {(a + c) * K::Q, (a - c) + (b - d), (a - c) - (b - d), (b + d) * K::Q};

    T f1 = (y0 + y4) * K::R, f2 = (y0 - y4) * K::R;
    T p = K::C1 * y2 + K::S1 * y6, q = K::S1 * y2 - K::C1 * y6;
    T even[4] = {f1 + p, f2 + q, f2 - q, f1 - p};
    for (int i = 0; i < 4; i++) put(x + i, even[i] + odd[i]), put(x + 7 - i, even[i] - odd[i]);
}

template <Direction d, class T> void transformSmall(const T* src, T* dst, int len) {
    switch (len) {
    case 1: return put(dst, get(src));
    case 2: return DCTSmall2(src, dst);
    case 4: return d == forward ? DCTFwdSmall4(src, dst) : DCTInvSmall4(src, dst);
    case 8: return d == forward ? DCTFwdSmall8(src, dst) : DCTInvSmall8(src, dst);
    }
}

// ---- A sum for each result ---------------------------------------------------------------------

// The cosines of a multiple of an angle that grows by a constant step, from 4 N around the circle.
template <class T> struct Around {
    const T* cosines;
    int at, step, places;
    ZEQ_INLINE T next() {
        T here = cosines[at];
        int wrapped = at + (step - places);
        at = wrapped < 0 ? at + step : wrapped;
        return here;
    }
};

// Points that mirror each other share a cosine, up to its sign in the odd results. Every second term goes
// into a sum of its own, so that they don't wait for each other.
template <class T> void DCTFwdDirect(const T* src, T* dst, const DCTHeader<T>& spec, T* work) {
    int n = spec.len, half = n / 2;
    T *sums = work, *differences = work + half, middle = n % 2 ? get(src + half) : 0, total = middle;
    for (int i = 0; i < half; i++) {
        T a = get(src + i), b = get(src + n - 1 - i);
        sums[i] = a + b, differences[i] = a - b;
        total += sums[i];
    }
    put(dst, total * spec.first);
    for (int k = 1; k < n; k++) {
        const T* pairs = k % 2 ? differences : sums;
        Around<T> angle = {spec.cosines, k, 2 * k, 4 * n};
        T sum = 0, other = k % 2 ? 0 : k % 4 ? -middle : middle;
        for (int i = 0; i < half - 1; i += 2)
            sum += pairs[i] * angle.next(), other += pairs[i + 1] * angle.next();
        if (half % 2) sum += pairs[half - 1] * angle.next();
        put(dst + k, (sum + other) * spec.others);
    }
}

template <class T> void DCTInvDirect(const T* src, T* dst, const DCTHeader<T>& spec, T* z) {
    int n = spec.len;
    z[0] = get(src) * spec.first;
    for (int k = 1; k < n; k++) z[k] = get(src + k) * spec.others;
    for (int i = 0; i < (n + 1) / 2; i++) {
        Around<T> angle = {spec.cosines, 0, 2 * i + 1, 4 * n};
        T even = 0, odd = 0;
        for (int k = 0; k < n - 1; k += 2) even += z[k] * angle.next(), odd += z[k + 1] * angle.next();
        if (n % 2) even += z[n - 1] * angle.next();
        put(dst + i, even + odd), put(dst + n - 1 - i, even - odd);
    }
}

// ---- The order of the points, and the angles of the bins ---------------------------------------

ZEQ_INLINE Vec<float> reversed(Vec<float> v) { return _mm_shuffle_ps(v, v, 0x1B); }
ZEQ_INLINE Vec<double> reversed(Vec<double> v) { return _mm_shuffle_pd(v, v, 1); }

// body(i) for registers of consecutive i below count, which is at least a register; the last overlaps.
template <class T, class Body> ZEQ_INLINE void registers(int count, Body body) {
    for (int i = 0; i < count - lanes<T>; i += lanes<T>) body(i);
    body(count - lanes<T>);
}

// The even points, then the odd ones backwards.
template <class T> void fold(const T* src, T* points, int n) {
    if (n % 2) points[n / 2] = get(src + n - 1);
    registers<T>(n / 2, [=](int i) {
        auto [even, odd] = loadRun(src + 2 * i);
        store(points + i, even);
        store(points + n - lanes<T> - i, reversed(odd));
    });
}
template <class T> void unfold(const T* points, T* dst, int n) {
    if (n % 2) put(dst + n - 1, points[n / 2]);
    registers<T>(n / 2, [=](int i) {
        storeRun(dst + 2 * i, Run<T>{load(points + i), reversed(load(points + n - lanes<T> - i))});
    });
}

// Where bin 1 stands. An odd number of points has gone through a chirp as complex ones.
template <class T> int placeOfBins(const DCTHeader<T>& spec) {
    return spec.way == DCTWay::chirp ? 2 : firstBin(Perm, spec.len);
}

// Results k and N - k are the two parts of bin k after its turn. Bin 0 is real, as is bin N / 2 of an
// even N, which lies behind it.
template <class T> void turnOut(const T* spectrum, T* dst, const DCTHeader<T>& spec) {
    int n = spec.len;
    put(dst, spectrum[0] * spec.first);
    if (n % 2 == 0) put(dst + n / 2, spectrum[1] * spec.first);
    const T *bins = spectrum + placeOfBins(spec), *cosines = spec.cosines + 1, *sines = spec.sines + 1;
    registers<T>((n - 1) / 2, [=](int i) {
        auto [re, im] = loadRun(bins + 2 * i);
        Vec<T> c = load(cosines + i), s = load(sines + i);
        store(dst + 1 + i, re * c + im * s);
        store(dst + n - lanes<T> - i, reversed(re * s - im * c));
    });
}
template <class T> void turnIn(const T* src, T* spectrum, const DCTHeader<T>& spec) {
    int n = spec.len;
    T* bins = spectrum + placeOfBins(spec);
    const T *cosines = spec.cosines + 1, *sines = spec.sines + 1;
    registers<T>((n - 1) / 2, [=](int i) {
        Vec<T> low = load(src + 1 + i), high = reversed(load(src + n - lanes<T> - i));
        Vec<T> c = load(cosines + i), s = load(sines + i);
        storeRun(bins + 2 * i, Run<T>{low * c + high * s, low * s - high * c});
    });
    spectrum[0] = get(src) * spec.first;
    if (n % 2 == 0) spectrum[1] = get(src + n / 2) * spec.first;
}

// ---- A Fourier transform of any length ---------------------------------------------------------

// Of complex numbers in place, of which the first `given` are not 0; the first `wanted` results will do.
// A convolution does it, see circle.h.
template <class T> ZeqStatus transformByChirp(T* data, int given, int wanted, const DCTHeader<T>& spec) {
    using Complex = ComplexOf<T>;
    using FFT = FFTOf<Complex>;
    Complex *z = (Complex*)data, *chirp = (Complex*)spec.chirp, *spectrum = (Complex*)spec.chirpSpectrum;
    Zeq8u* work = (Zeq8u*)(z + spec.fftLen);

    FFT::multiply(chirp, z, given);
    memset(z + given, 0, (spec.fftLen - given) * sizeof *z);
    if (ZeqStatus status = FFT::forwards(z, z, spec.fft, work)) return status;
    FFT::multiply(spectrum, z, spec.fftLen);
    if (ZeqStatus status = FFT::inverse(z, z, spec.fft, work)) return status;
    FFT::multiply(chirp, z, wanted);
    return ZEQ_OK;
}

// ---- The transforms ----------------------------------------------------------------------------

// Of columns and rows. The longest such transform has 45 points.
template <Direction d, class T> void transformCut(T* data, const DFTCut<T>& cut) {
    alignas(16) T area[2 * 45];
    DFTPlan<T> row(cut.pass.m, 0);
    if (d == forward) cut.runForward(row, data, data, data + 1, area, T(1));
    else cut.runInverse(row, data, data + 1, data, area, T(1));
}

// As many complex numbers as there are pairs of points.
template <Direction d, class T> ZeqStatus transformPairs(T* data, const DCTHeader<T>& spec) {
    int pairs = spec.len / 2;
    if (spec.way == DCTWay::chirp) return transformByChirp(data, pairs, pairs, spec);
    CodeletTableByLength<Numbers::interleaved, T, d>::row[0][pairs - 1](data, data, 1);
    return ZEQ_OK;
}

// An odd number of points as complex ones, of whose bins those up to the middle will do. On the way back each of
// these serves for its conjugate, too, and gives the points as real parts.
template <Direction d, class T> ZeqStatus transformOdd(T* data, const DCTHeader<T>& spec) {
    int n = spec.len, bins = n / 2 + 1;
    if (d == forward) {
        for (int i = n - 1; i >= 0; i--) data[2 * i] = data[i], data[2 * i + 1] = 0;
        return transformByChirp(data, n, bins, spec);
    }
    data[1] = 0;
    ZeqStatus status = transformByChirp(data, bins, n, spec);
    for (int i = 0; i < n; i++) data[i] = data[2 * i];
    return status;
}

// From the points to half their spectrum, or back, in place. The rest of the work area lies behind them.
template <Direction d, class T> ZeqStatus transformPoints(T* data, const DCTHeader<T>& spec) {
    int n = spec.len;
    auto work = (Zeq8u*)(data + n);
    switch (spec.way) {
    case DCTWay::codelet:
        transformShort<d, Perm>(CodeletTableByLength<Numbers::real, T, d>::row[0][n - 1], data, data, n, T(1));
        return ZEQ_OK;
    case DCTWay::cut:
        transformCut<d>(data, *spec.cut);
        return ZEQ_OK;
    case DCTWay::fft:
        return (d == forward ? FFTOf<T>::forwards : FFTOf<T>::inverse)(data, data, spec.fft, work);
    case DCTWay::dft:
        return (d == forward ? DFTOf<T>::forwards : DFTOf<T>::inverse)(data, data, spec.dft, work);
    default:    // halfCodelet or chirp
        if (n % 2) return transformOdd<d>(data, spec);
        if (d == inverse) mergePairs<Perm>(data, data, n, T(2), {spec.pairs});
        ZeqStatus status = transformPairs<d>(data, spec);
        if (d == forward) splitPairs<Perm>(data, n, T(1), {spec.pairs});
        return status;
    }
}

template <Direction d, class T, class Spec>
ZeqStatus transform(const T* src, T* dst, const Spec* pSpec, Zeq8u* pBuffer) {
    ZEQ_REQUIRE(notNull(pSpec, src, dst), ZEQ_ERR_NULL);
    const DCTHeader<T>& spec = *(const DCTHeader<T>*)pSpec;
    ZEQ_REQUIRE(spec.id == spec.idOf(d), ZEQ_ERR_SPEC);
    if (spec.way == DCTWay::small) return transformSmall<d>(src, dst, spec.len), ZEQ_OK;

    ZEQ_REQUIRE(notNull(pBuffer), ZEQ_ERR_NULL);
    T* work = atBoundary<T>(pBuffer);
    if (spec.way == DCTWay::direct)
        return d == forward ? DCTFwdDirect(src, dst, spec, work) : DCTInvDirect(src, dst, spec, work), ZEQ_OK;
    d == forward ? fold(src, work, spec.len) : turnIn(src, work, spec);
    if (ZeqStatus status = transformPoints<d>(work, spec)) return status;
    d == forward ? turnOut(work, dst, spec) : unfold(work, dst, spec.len);
    return ZEQ_OK;
}

}  // namespace

#define DCT(name, T, Spec, d)                                                                   \
    ZeqStatus name(const T* pSrc, T* pDst, const Spec* pSpec, Zeq8u* pBuffer) {                 \
        return transform<d>(pSrc, pDst, pSpec, pBuffer);                                        \
    }                                                                                           \
    ZeqStatus name##_I(T* pSrcDst, const Spec* pSpec, Zeq8u* pBuffer) {                         \
        return name(pSrcDst, pSrcDst, pSpec, pBuffer);                                          \
    }
DCT(zeqsDCTFwd_32f, Zeq32f, DCTFwdSpec, forward)
DCT(zeqsDCTFwd_64f, Zeq64f, DCTFwdSpec, forward)
DCT(zeqsDCTInv_32f, Zeq32f, DCTInvSpec, inverse)
DCT(zeqsDCTInv_64f, Zeq64f, DCTInvSpec, inverse)
