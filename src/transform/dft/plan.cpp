#include "transform/dft/plan.h"

#include <string.h>

#include <algorithm>

#include "transform/circle.h"
#include "transform/dft/data.h"
#include "transform/dft/passes.h"

namespace zeq {
namespace {

// ---- The code of a pass ----------------------------------------------------------------------------

template <class T> struct Code {
    void (*first[2])(const DFTPass<T>& pass, const T* x, T* y, int m);
    void (*middle)(const DFTPass<T>& pass, const T* x, T* y, Stage stage, T factor);
    void (*last)(const DFTPass<T>& pass, const T* x, T* y, Stage stage, T factor);
};

// A pass belongs into one function, or compilers make many of it.
#define PASS __attribute__((noinline, flatten)) void

template <Direction d, class Radix, class T> PASS first(const DFTPass<T>& pass, const T* x, T* y, int m) {
    firstPass<d>(Radix(pass), x, y, m, pass.twiddles);
}
template <bool last, class Radix, class T>
PASS later(const DFTPass<T>& pass, const T* x, T* y, Stage stage, T factor) {
    laterPass<last>(Radix(pass), x, y, stage, pass.twiddles, factor);
}

template <class Radix, class T>
constexpr Code<T> code = {{first<forward, Radix, T>, first<inverse, Radix, T>}, later<false, Radix, T>,
                          later<true, Radix, T>};

template <class T, class Radices> struct CodeOf;
template <class T, int... r> struct CodeOf<T, std::integer_sequence<int, r...>> {
    static constexpr Code<T> small[] = {code<Small<r + 2>, T>...}, large = code<Prime<T>, T>;
};
template <class T> const Code<T>& codeOf(int radix) {
    using All = CodeOf<T, std::make_integer_sequence<int, largestSmall - 1>>;
    return radix <= largestSmall ? All::small[radix - 2] : All::large;
}

// ---- The radices -----------------------------------------------------------------------------------

// What a column takes, by its radix.
constexpr int costs[] = {0, 0, 5, 7, 9, 15, 17, 28, 24, 40, 39, 75, 45, 95, 62, 70, 83};

struct Radices {
    int radix[32], count = 0;
    float cost = 0;             // of a number

    void add(int r) { radix[count++] = r, cost += costs[r] / (float)r; }
};

// Tries all ways to make n of radices up to r, behind those chosen so far.
void choose(int n, int r, Radices chosen, Radices& best) {
    if (chosen.cost >= best.cost) return;
    if (n == 1) best = chosen;
    for (; r >= 2; r--)
        if (n % r == 0) {
            Radices more = chosen;
            more.add(r);
            choose(n / r, r, more, best);
        }
}

}  // namespace

bool DFTHasSmallFactors(int n) {
    for (int p = 2; p * p <= n; p++)
        while (n % p == 0 && n > p) n /= p;
    return n <= largestFactor;
}

template <class T> DFTPlan<T>::DFTPlan(int length) : length(length), count(0), passes() {
    if (length <= longestCodelet) return;
    int large = length;
    for (int p : {2, 3, 5, 7, 11, 13})
        while (large % p == 0) large /= p;
    Radices radices;
    radices.cost = 1e9;
    if (length > large) choose(length / large, largestSmall, {}, radices);

    // The first radix is even if one of them is: the first pass asks for it.
    int* end = radices.radix + radices.count;
    std::sort(radices.radix, end);
    int* even = std::find_if(radices.radix, end, [](int r) { return r % 2 == 0; });
    if (even != end) std::rotate(radices.radix, even, even + 1);
    for (int p = largestSmall + 1; large > 1; p++)
        for (; large % p == 0; large /= p) radices.radix[radices.count++] = p;
    for (; count < radices.count; count++) passes[count].radix = radices.radix[count];
}

// ---- Tables ----------------------------------------------------------------------------------------

template <class T> constexpr int copies(int together) { return std::max(1, numbers<T> / together); }

template <class T> void DFTPass<T>::list(Sections& sections, int rows, int together) {
    int groups = (rows + together - 1) / together;
    if (rows > 1) sections(twiddles, Zeq64u(groups) * (radix / 2) * 2 * together * copies<T>(together));
    if (radix > largestSmall) sections(points, radix * Twiddle<T>::size);
}

template <class T> void DFTPass<T>::build(int rows, int together, bool first) const {
    auto put = [](T*& to, double x, int times) { while (times--) *to++ = x; };
    T* to = twiddles;
    Circle circle((double)rows * radix);
    for (int p = 0; p < rows && rows > 1; p += together)
        for (int k = 1; k <= radix / 2; k++) {
            Point<double> w[4] = {};
            bool down = first && 2 * k == radix && middleCountsDown(radix);
            for (int j = 0; j < together; j++) w[j] = circle.at((double)k * (std::min(p, rows - together) + j));
            for (int j = 0; j < together; j++) put(to, w[j].re, copies<T>(together));
            for (int j = 0; j < together; j++) put(to, down ? w[j].im : -w[j].im, copies<T>(together));
        }
    to = points;
    for (int j = 0; j < radix && to; j++) {
        Point<double> w = Circle(radix).at(j);
        put(to, w.re, lanes<T> / 2), put(to, -w.im, lanes<T> / 2);
    }
}

template <class T> void DFTPlan<T>::list(Sections& sections) {
    for (int i = 0, rows = length; i < count; i++) {
        rows /= passes[i].radix;
        passes[i].list(sections, rows, i == 0 ? numbers<T> : 1);
    }
}
template <class T> void DFTPlan<T>::build() const {
    for (int i = 0, rows = length; i < count; i++) {
        rows /= passes[i].radix;
        passes[i].build(rows, i == 0 ? numbers<T> : 1, i == 0);
    }
}

// ---- The transform ---------------------------------------------------------------------------------

template <class T>
void DFTPlan<T>::run(const T* src, T* dst, T* work, Direction d, T factor) const {
    if (count == 0) {
        auto codelets = d == forward ? CodeletTableByLength<interleaved, T, forward>::row[1]
                                     : CodeletTableByLength<interleaved, T, inverse>::row[1];
        return codelets[length - 1](src, dst, factor);
    }
    if (count == 1)
        return d == forward ? transformPrime(passes[0], NumbersOf<T, forward>{src, dst, factor})
                            : transformPrime(passes[0], NumbersOf<T, inverse>{src, dst, factor});

    // The passes go back and forth between the work area and the destination, where the last one ends.
    const T* from = src;
    if (src == dst && count % 2) from = (T*)memcpy(work, src, 2 * sizeof(T) * length);
    Stage stage = {1, 1, length, d};
    for (int i = 0; i < count; i++) {
        int r = passes[i].radix;
        T* to = (count - i) % 2 ? dst : work;
        const Code<T>& code = codeOf<T>(r);
        stage.m /= r;
        if (i == 0) code.first[d](passes[i], from, to, stage.m);
        else (i < count - 1 ? code.middle : code.last)(passes[i], from, to, stage, factor);
        stage.a = i == 0 ? firstPart(r) : stage.s * (r / 2) + stage.a;
        stage.s *= r;
        from = to;
    }
}

template struct DFTPass<float>;
template struct DFTPass<double>;
template struct DFTPlan<float>;
template struct DFTPlan<double>;

}  // namespace zeq
