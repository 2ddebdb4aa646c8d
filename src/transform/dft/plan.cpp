#include "transform/dft/plan.h"

#include <string.h>

#include <algorithm>

#include "transform/circle.h"
#include "transform/dft/data.h"
#include "transform/dft/passes.h"

namespace zeq {
namespace {

// ---- The code of a pass ----------------------------------------------------------------------------

// By direction and by what the others are, see passes.h.
template <class T> struct Code {
    void (*first[2])(const DFTPass<T>& pass, const T* x, T* y, int m);
    void (*later[3])(const DFTPass<T>& pass, const T* x, T* y, Stage stage, int m, Direction d, T factor);
};

// A pass belongs into one function, or compilers make many of it.
#define PASS __attribute__((noinline, flatten)) void

template <Direction d, class Radix, class T> PASS first(const DFTPass<T>& pass, const T* x, T* y, int m) {
    firstPass<d>(radixOf<Radix>(pass), x, y, m, pass.twiddles);
}
template <Pass which, class Radix, class T>
PASS later(const DFTPass<T>& pass, const T* x, T* y, Stage stage, int m, Direction d, T factor) {
    laterPass<which>(radixOf<Radix>(pass), x, y, stage, m, d, pass.twiddles, factor);
}

template <class Radix, class T>
constexpr Code<T> code = {{first<forward, Radix, T>, first<inverse, Radix, T>},
                          {later<Pass::middle, Radix, T>, later<Pass::last, Radix, T>,
                           later<Pass::lastScaled, Radix, T>}};

// By radix, with a gap for those that aren't worth it. What lies beyond is a prime.
template <class T> constexpr Code<T> codes[] = {
    {}, {}, code<Small<2, true>, T>, code<Small<3, true>, T>, code<Small<4, true>, T>, code<Small<5, true>, T>,
    code<Small<6, true>, T>, code<Small<7, true>, T>, code<Small<8, true>, T>, {}, code<Small<10, true>, T>,
    code<Small<11, true>, T>, {}, code<Small<13, true>, T>, code<Small<14, true>, T>, code<Prime<T, true>, T>};

// ---- The radices -----------------------------------------------------------------------------------

// What a column takes, by its radix; 0 for those that there are not.
constexpr int costs[] = {0, 0, 5, 6, 8, 14, 16, 26, 22, 0, 34, 66, 0, 93, 64};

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
        if (costs[r] && n % r == 0) {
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

template <class T> DFTPlan<T>::DFTPlan(int length, Zeq64u room) : length(length), count(0), passes() {
    if (length <= longestCodelet) return;
    int large = length;
    for (int p : {2, 3, 5, 7, 11, 13})
        while (large % p == 0) large /= p;
    Radices radices;
    radices.cost = 1e9;
    if (length > large) choose(length / large, largestSmall, {}, radices);
    for (int p = largestSmall + 1; large > 1; p++)
        for (; large % p == 0; large /= p) radices.radix[radices.count++] = p;

    // The last pass needs no twiddles, so the largest radix belongs there. But the first one needs the most: the larger it
    // is, the less room all of them take.
    std::sort(radices.radix, radices.radix + radices.count);
    for (; count < radices.count; count++) passes[count].radix = radices.radix[count];
    Sections sections(nullptr, 0);
    list(sections);
    if (sections.bytes() <= room) return;
    for (int i = 0; i < count; i++) passes[i].radix = radices.radix[count - 1 - i];
}

// ---- Tables ----------------------------------------------------------------------------------------

// The layout of a pass's twiddles, by what its registers hold.
template <class T, class Body> void withLayout(Columns columns, Body body) {
    if (columns == Columns::one) body(Twiddles<T, Columns::one>(nullptr, 0), 1);
    if (columns == Columns::two) body(Twiddles<T, Columns::two>(nullptr, 0), 2);
    if (columns == Columns::reals) body(Twiddles<T, Columns::reals>(nullptr, 0), lanes<T>);
}

template <class T> void DFTPass<T>::list(Sections& sections, int rows, Columns columns) {
    withLayout<T>(columns, [&](auto layout, int together) {
        if (rows > 1) sections(twiddles, Zeq64u(rows + together - 1) / together * layout.size(radix));
    });
    if (radix > largestSmall) sections(points, radix * lanes<T>);
}

template <class T> void DFTPass<T>::build(int rows, Columns columns, bool countsDown) const {
    withLayout<T>(columns, [&](auto layout, int together) {
        Circle circle((double)rows * radix);
        T* to = twiddles;
        for (int p = 0; p < rows && rows > 1; p += together, to += layout.size(radix))
            for (int k = 1; k <= radix / 2; k++) {
                T* sine = to + (k - 1) * lanes<T>;
                T* cosine = to + radix / 2 * lanes<T> + (k - 1) * layout.cosineSize;
                for (int column = 0; column < together; column++) {
                    Point<double> w = circle.at((double)k * (std::min(p, rows - together) + column));
                    double sin = countsDown && 2 * k == radix ? w.im : -w.im;
                    for (int i = 0; i < lanes<T> / together; i++) *sine++ = i % 2 ? -sin : sin;
                    for (int i = 0; i < layout.cosineSize / together; i++) *cosine++ = w.re;
                }
            }
    });
    T* to = points;
    for (int j = 0; j < radix && to; j++) {
        Point<double> w = Circle(radix).at(j);
        for (int i = 0; i < lanes<T>; i++) *to++ = 2 * i < lanes<T> ? w.re : -w.im;
    }
}

template <class T> void DFTPlan<T>::list(Sections& sections) {
    for (int i = 0, rows = length; i < count; i++) {
        rows /= passes[i].radix;
        passes[i].list(sections, rows, i == 0 ? neighbours<T> : Columns::one);
    }
}
template <class T> void DFTPlan<T>::build() const {
    Stage stage;
    for (int i = 0; i < count; i++) {
        int r = passes[i].radix;
        passes[i].build(length / stage.s / r, i == 0 ? neighbours<T> : Columns::one, stage.countsDown(r));
        stage.advance(r);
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
    Stage stage;
    for (int i = 0; i < count; i++) {
        int r = passes[i].radix, m = length / stage.s / r;
        T* to = (count - i) % 2 ? dst : work;
        const Code<T>& code = codes<T>[std::min(r, largestSmall + 1)];
        if (i == 0) code.first[d](passes[i], from, to, m);
        else code.later[i < count - 1 ? 0 : 1 + (factor != 1)](passes[i], from, to, stage, m, d, factor);
        stage.advance(r);
        from = to;
    }
}

template struct DFTPass<float>;
template struct DFTPass<double>;
template struct DFTPlan<float>;
template struct DFTPlan<double>;

}  // namespace zeq
