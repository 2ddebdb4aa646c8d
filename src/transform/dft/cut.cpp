/*
 * Transforms complex data in two arrays, and real data of odd length, by one pass over columns and
 * a given plan for the rows. The constructor picks the pass; list and build provide its twiddles
 * and must be told the same kind of data as the later run. Going forward, the pass fills `work`
 * with complex rows, the plan transforms each in place, and the bins are gathered across the rows.
 * The way back of real data spreads the bins over the rows first and ends with the pass.
 */
#include "transform/dft/cut.h"

#include <algorithm>

#include "transform/circle.h"
#include "transform/dft/passes.h"

namespace zeq {
namespace {

// Runs body(radix) for the pass's radix, which is one of these or a large prime.
template <bool complex, int... r, class T, class Body>
ZEQ_INLINE void withRadix(const DFTPass<T>& pass, Body body) {
    // The fold stops at the first radix that matches, as its term yields true. A radix missing
    // from the list runs as a Prime.
    if (!((pass.radix == r && (body(Small<r, complex>()), true)) || ...)) body(Prime<T, complex>(pass));
}

// The way back from the spectrum of real numbers, see primes.h.
template <int n, class In, class Out> ZEQ_INLINE void signal(Small<n, false>, In in, Out out) {
    using T = Lane<decltype(in(0).re)>;
    // Only rows 0 to n/2 exist, so a bin beyond them is read from its mirror and conjugated: with
    // n = 5, bin 3 comes from row 2 with its imaginary part negated.
    zeq::signal<n>([&](auto k) -> Planar<Packed<T>, inverse> {
        Run<T> z = in(2 * k > n ? n - k : +k);
        return {{z.re}, {2 * k > n ? -z.im : z.im}};
    }, [&](auto j, Packed<T> x) { out(j, x.v); });
}
template <class T, class In, class Out> ZEQ_INLINE void signal(Prime<T, false> prime, In in, Out out) {
    prime.signal(in, out);
}

#define COMPLEX_RADICES 3, 4, 5, 6, 7, 8, 10, 11, 13, 14
#define REAL_RADICES 3, 5, 7, 11, 13

// ---- Two arrays ------------------------------------------------------------------------------------

ZEQ_INLINE Vec<float> together(const float* re, const float* im) {
    return _mm_unpacklo_ps(loadGroup<2>(re), loadGroup<2>(im));
}
ZEQ_INLINE Vec<double> together(const double* re, const double* im) {
    return Vec<double>{get(re), get(im)};
}

template <class T> using Neighbours = Twiddles<T, neighbours<T>>;
template <class T> using Reals = Twiddles<T, Columns::reals>;

template <class Radix, class T>
ONE_FUNCTION void splitToRows(Radix radix, const DFTPass<T>& pass, const T* re, const T* im, T* rows) {
    int m = pass.m;
    const T* w = pass.twiddles();
    for (int p = 0; p < m; p += numbers<T>, w += Neighbours<T>::size(radix.r)) {
        // The last step moves back to fill a register: with m = 5 and two numbers in each, p is 0,
        // 2 and then 3, so column 3 is done twice. The twiddles of that step must be those of the
        // moved columns, and m must not be less than numbers<T>.
        p = std::min(p, m - numbers<T>);
        transformColumn<true, T>(
            radix, [&](int j) ALWAYS_INLINE { return together(re + p + j * m, im + p + j * m); },
            Neighbours<T>(w, radix.r), Vec<T>{},
            [&](int k, Vec<T> z) ALWAYS_INLINE { store(rows + 2 * (p + k * m), z); });
    }
}

ZEQ_INLINE void transpose(Run<double> (&z)[2]) {
    Run<double> a = z[0], b = z[1];
    z[0] = {lowHalves(a.re, b.re), lowHalves(a.im, b.im)}, z[1] = {highHalves(a.re, b.re), highHalves(a.im, b.im)};
}

// Number i of every row, for `count` values of i, to where they follow each other.
template <class T> void rowsToSplit(const T* const* rows, int r, int count, T* re, T* im) {
    constexpr int step = lanes<T>;
    int i = 0;
    // With fewer rows than lanes, the step back below would lead before row 0, so the loop over
    // single numbers does it all.
    for (; r >= step && i + step <= count; i += step)
        for (int row = 0; row < r; row += step) {
            int first = std::min(row, r - step);
            Run<T> z[step];
            for (int j = 0; j < step; j++) z[j] = loadRun(rows[first + j] + 2 * i);
            transpose(z);
            for (int j = 0; j < step; j++) {
                // Register j now holds number i + j of the rows from `first` on. With four lanes,
                // r = 5, i = 4, j = 1 and first = 1, it goes to places 26 to 29.
                int to = (i + j) * r + first;
                store(re + to, z[j].re), store(im + to, z[j].im);
            }
        }
    for (; i < count; i++)
        for (int row = 0; row < r; row++) {
            const T* z = rows[row] + 2 * i;
            put(re + i * r + row, z[0]), put(im + i * r + row, z[1]);
        }
}

// ---- Real numbers ----------------------------------------------------------------------------------

// A register holds real numbers of as many columns.
template <class Radix, class T>
ONE_FUNCTION void realToRows(Radix radix, const DFTPass<T>& pass, const T* x, T* rows) {
    int m = pass.m;
    const T* w = pass.twiddles();
    for (int p = 0; p < m; p += lanes<T>, w += Reals<T>::size(radix.r)) {
        p = std::min(p, m - lanes<T>);
        radix.spectrum([&](int j) ALWAYS_INLINE { return load(x + p + j * m); },
                       [&](int k, Vec<T> C, Vec<T> S) ALWAYS_INLINE {
            // Bins k and r - k of real columns are conjugates, so either one gives the row that is
            // kept.
            if (2 * k > radix.r) k = radix.r - k, S = -S;
            Vec<T> re = C, im = {};
            if (k > 0) {
                Vec<T> cos = Reals<T>(w, radix.r).cos(k), sin = Reals<T>(w, radix.r).sin(k);
                re = C * cos + S * sin, im = S * cos - C * sin;
            }
            storeRun(rows + 2 * (p + k * m), Run<T>{re, im});
        });
    }
}

template <class Radix, class T>
ONE_FUNCTION void rowsToReal(Radix radix, const DFTPass<T>& pass, const T* rows, T* x, T factor) {
    int m = pass.m;
    const T* w = pass.twiddles();
    for (int p = 0; p < m; p += lanes<T>, w += Reals<T>::size(radix.r)) {
        p = std::min(p, m - lanes<T>);
        signal(radix, [&](int k) ALWAYS_INLINE -> Run<T> {
            Run<T> z = loadRun(rows + 2 * (p + k * m));
            if (k == 0) return z;
            Vec<T> cos = Reals<T>(w, radix.r).cos(k), sin = Reals<T>(w, radix.r).sin(k);
            return {z.re * cos - z.im * sin, z.im * cos + z.re * sin};
        }, [&](int j, Vec<T> y) ALWAYS_INLINE { store(x + p + j * m, y * factor); });
    }
}

}  // namespace

// ---- The cut ---------------------------------------------------------------------------------------

// The largest fast radix of the plan that leaves enough columns for registers, or else a large one. With 2, little
// would be won, so there is no code for it. Rows should stay long: so the doubled radices count as their halves, and 10
// comes after 6.
template <class T> DFTCut<T>::DFTCut(const DFTPlan<T>& plan) {
    int best = -1;
    for (int i = 0; i < plan.count; i++) {
        int r = plan.passes[i].radix;
        if (r == 2) continue;
        if (r == 12 || r == 16 || r == 20) r /= 2;
        // Rows too short for a register count 0, less than a large prime. For passes 20 and 7 of
        // length 140, 20 becomes 10 and counts 11, while 7 counts 14, so there are 7 rows of 20.
        int worth = isLargePrime(r) ? 1 : plan.length / r < lanes<T> ? 0 : r == 10 ? 11 : 2 * r;
        if (worth > best) pass = {r, plan.length / r}, best = worth;
    }
}

template <class T> void DFTCut<T>::list(Sections& sections, bool real) {
    pass.list(sections, real ? Columns::reals : neighbours<T>);
}
template <class T> void DFTCut<T>::build(bool real) const { pass.build(real ? Columns::reals : neighbours<T>); }

template <class T>
void DFTCut<T>::runSplit(const DFTPlan<T>& row, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, T* work,
                         T factor) const {
    withRadix<true, COMPLEX_RADICES>(pass, [&](auto radix) { splitToRows(radix, pass, srcRe, srcIm, work); });
    int r = pass.radix, m = pass.m;
    // The source has been read in full, so dstRe can be scratch: with r at least 3, its n numbers
    // have room for the 2 m of a row.
    for (int k = 0; k < r; k++) row.run(work + 2 * k * m, work + 2 * k * m, dstRe, forward, factor);

    // The rows of negative bins begin with the last of theirs.
    const T* rows[largestRadix];
    // For r = 5 and m = 4, row 3 holds bins -2, 3, 8 and 13, and -2 is bin 18, the last. So such
    // rows start at number 1 and leave number 0 for the end.
    for (int k = 0; k < r; k++) rows[k] = work + 2 * (k * m + (k >= nextPart(r, 1, 1)));
    rowsToSplit(rows, r, m - 1, dstRe, dstIm);
    // With the next line, this leads to number 1 - m + m - 1 = 0 of these rows, and to number m -
    // 1 of the others.
    for (int k = nextPart(r, 1, 1); k < r; k++) rows[k] -= 2 * m;
    for (int k = 0; k < r; k++) rows[k] += 2 * (m - 1);
    rowsToSplit(rows, r, 1, dstRe + (m - 1) * r, dstIm + (m - 1) * r);
}

// Bin k + r l is number l of row k. Those of a negative k are the conjugates of others, m - l in row -k.
template <class T>
void DFTCut<T>::runForward(const DFTPlan<T>& row, const T* src, T* first, T* bins, T* work, T factor) const {
    withRadix<false, REAL_RADICES>(pass, [&](auto radix) { realToRows(radix, pass, src, work); });
    int half = pass.radix / 2, m = pass.m;
    T* scratch = work + 2 * (half + 1) * m;
    for (int k = 0; k <= half; k++) row.run(work + 2 * k * m, work + 2 * k * m, scratch, forward, factor);

    put(first, work[0]);
    // This order gives the bins one after another: with r = 3 and m = 5, bin 1, then 2 to 4, then
    // 5 to 7. Bin 2 has k = -1 and l = 1, so it is number 4 of row 1, bin 13, conjugated.
    for (int l = 0; l <= m / 2; l++)
        for (int k = l == 0 ? 1 : -half; k <= half; k++, bins += 2) {
            const T* z = work + 2 * (k < 0 ? m - l - k * m : l + k * m);
            put(bins, z[0]), put(bins + 1, k < 0 ? -z[1] : z[1]);
        }
}

template <class T>
void DFTCut<T>::runInverse(const DFTPlan<T>& row, const T* first, const T* bins, T* dst, T* work, T factor) const {
    int half = pass.radix / 2, m = pass.m;
    work[0] = get(first), work[1] = 0;
    for (int l = 0; l <= m / 2; l++)
        for (int k = l == 0 ? 1 : -half; k <= half; k++, bins += 2) {
            T re = get(bins), im = get(bins + 1);
            T* z = work + 2 * (k < 0 ? m - l - k * m : l + k * m);
            z[0] = re, z[1] = k < 0 ? -im : im;
            // Row 0 has no partner of negative k to fill its upper half, so its bins are stored
            // twice: with r = 3 and m = 5, bin 3 goes to numbers 1 and 4.
            if (k == 0) z = work + 2 * (m - l), z[0] = re, z[1] = -im;
        }
    T* scratch = work + 2 * (half + 1) * m;
    // The factor waits for the last pass, which is also the first to write to dst.
    for (int k = 0; k <= half; k++) row.run(work + 2 * k * m, work + 2 * k * m, scratch, inverse, T(1));
    withRadix<false, REAL_RADICES>(pass, [&](auto radix) { rowsToReal(radix, pass, work, dst, factor); });
}

template struct DFTCut<float>;
template struct DFTCut<double>;

}  // namespace zeq
