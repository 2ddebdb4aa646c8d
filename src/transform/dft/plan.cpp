#include "transform/dft/plan.h"

#include <string.h>

#include <algorithm>
#include <functional>

#include "transform/circle.h"
#include "transform/dft/data.h"
#include "transform/dft/passes.h"

namespace zeq {
namespace {

// ---- The code of a pass ----------------------------------------------------------------------------

// By direction and by what the others are, see passes.h. Odd rows have code of their own.
template <class T> struct Code {
    void (*first[2])(const DFTPass<T>& pass, const T* x, T* y);
    void (*later[2][3])(const DFTPass<T>& pass, const T* x, T* y, Direction d, T factor);
};

template <Direction d, class Radix, class T> ONE_FUNCTION void first(const DFTPass<T>& pass, const T* x, T* y) {
    firstPass<d>(radixOf<Radix>(pass), pass, x, y);
}
template <Which which, bool odd, class Radix, class T>
ONE_FUNCTION void later(const DFTPass<T>& pass, const T* x, T* y, Direction d, T factor) {
    if (odd) laterOddPass<which>(radixOf<Radix>(pass), pass, x, y, d, factor);
    else laterPass<which>(radixOf<Radix>(pass), pass, x, y, d, factor);
}

// A single number of double precision fills a register.
template <class Radix, class T, bool odd = sizeof(T) == 4>
constexpr Code<T> code = {{first<forward, Radix, T>, first<inverse, Radix, T>},
                          {{later<Which::middle, false, Radix, T>, later<Which::last, false, Radix, T>,
                            later<Which::lastScaled, false, Radix, T>},
                           {later<Which::middle, odd, Radix, T>, later<Which::last, odd, Radix, T>,
                            later<Which::lastScaled, odd, Radix, T>}}};

// By radix, with gaps for those that aren't worth it.
template <int r, class T> constexpr Code<T> small = code<Small<r, true>, T>;
template <class T> constexpr Code<T> codes[] = {
    {}, {}, small<2, T>, small<3, T>, small<4, T>, small<5, T>, small<6, T>, small<7, T>, small<8, T>, {},
    small<10, T>, small<11, T>, small<12, T>, small<13, T>, small<14, T>, {}, small<16, T>, {}, {}, {}, small<20, T>};
template <class T> constexpr Code<T> primeCode = code<Prime<T, true>, T>;

// ---- The radices -----------------------------------------------------------------------------------

// A pass reads as many rows at once as its radix says. Where their distance is a multiple of a large power of two, the
// first cache has places for 8 of them.
bool crowdsCache(int radix, Zeq64u bytes) {
    constexpr Zeq64u cache = 32768, way = 4096;
    const Zeq64u distance = bytes / radix, apart = std::min(distance & -distance, way);
    return bytes > cache && radix * apart > cache;
}

// A factor 2 costs least beside a 3, 5 or 7. Other twos make eights. One or two that are left double a 10, a 6 or an
// 8, which saves a pass, if there are enough of these, or else make a 4. Only primes are a radix alone.
// Returns the number of radices. The smallest comes first, but a 16 is a good beginning.
int radicesOf(int n, int numberSize, int* radices) {
    const Zeq64u bytes = (Zeq64u)n * numberSize;
    int twos = __builtin_ctz(n), count = 0, *r = radices;
    n >>= twos;
    for (int p = 3; n > 1; p += 2)
        for (; n % p == 0; n /= p) r[count++] = p;

    int alone = count;
    for (int i = 0; i < count && r[i] <= 7 && twos > 0; i++) r[i] *= 2, twos--, alone = i;
    for (; twos > 2; twos -= 3) r[count++] = 8;
    int most = 0, doubled[] = {10, 6, 8};
    for (int& radix : doubled)
        if (crowdsCache(2 * radix, bytes)) radix = 0;
        else most += std::count(r, r + count, radix);
    if (twos <= most && count > 1)
        for (int radix : doubled)
            for (int i = 0; i < count && twos > 0; i++)
                if (r[i] == radix) r[i] *= 2, twos--;
    if (twos == 1 && alone < count) r[alone] /= 2, twos++;
    if (twos > 0) r[count++] = 2 * twos;
    std::sort(r, r + count, [](int a, int b) { return b != 16 && (a == 16 || a < b); });
    return count;
}

}  // namespace

bool DFTHasSmallFactors(int n) {
    for (int p : {2, 3, 5, 7, 11, 13})
        while (n % p == 0) n /= p;
    return n == 1;
}

template <class T> DFTPlan<T>::DFTPlan(int length, Zeq64u room) : length(length), count(0), passes() {
    if (length <= longestCodelet) return;
    constexpr int numberSize = 2 * sizeof(T);
    int radices[32], most = radicesOf(length, numberSize, radices), *end = radices + most;

    // The last pass writes as many rows at once as it reads. The first one writes all in a row: there a radix that crowds
    // the cache costs least.
    if (crowdsCache(end[-1], (Zeq64u)length * numberSize)) std::rotate(radices, end - 1, end);

    // An even one first makes all rows even, which registers with two numbers gain from if several passes follow.
    int* even = std::find_if(radices, end, [](int r) { return r % 2 == 0; });
    if (sizeof(T) == 4 && most > 2) std::rotate(radices, even, std::min(even + 1, end));

    // The last pass needs no twiddles, so the largest radix belongs there. But the first one needs the most of
    // them, and the larger it is, the less room they take together.
    for (bool largestFirst : {false, true}) {
        if (largestFirst) std::sort(radices, end, std::greater<int>());
        Sections sections(nullptr, 0);
        int s = 1, a = 1;
        for (count = 0; count < most; count++) {
            int r = radices[count];
            passes[count] = {r, length / s / r, s, a};
            a = nextPart(r, s, a), s *= r;
        }
        list(sections);
        if (sections.bytes() <= room) return;
    }
}

// ---- Tables ----------------------------------------------------------------------------------------

// Runs body(twiddles) with the kind of twiddles that go with the columns.
template <class T, class Body> void withTwiddles(Columns columns, Body body) {
    if (columns == Columns::one) body(std::type_identity<Twiddles<T, Columns::one>>{});
    if (columns == Columns::two) body(std::type_identity<Twiddles<T, Columns::two>>{});
    if (columns == Columns::reals) body(std::type_identity<Twiddles<T, Columns::reals>>{});
}

template <class T> void DFTPass<T>::list(Sections& sections, Columns columns) {
    withTwiddles<T>(columns, [&]<class Kind>(std::type_identity<Kind>) {
        int groups = m > 1 ? (m + Kind::together - 1) / Kind::together : 0;
        sections(tables, sizeOfPoints() + Zeq64u(groups) * Kind::size(radix));
    });
}

template <class T> void DFTPass<T>::build(Columns columns) const {
    T* to = tables;
    for (int j = 0; j < radix && isLargePrime(radix); j++) {
        Point<double> w = Circle(radix).at(j);
        for (int i = 0; i < lanes<T>; i++) *to++ = 2 * i < lanes<T> ? w.re : -w.im;
    }
    withTwiddles<T>(columns, [&]<class Kind>(std::type_identity<Kind>) {
        Circle circle((double)m * radix);
        bool down = countsDown(radix, s, a);
        for (int p = 0; p < m && m > 1; p += Kind::together, to += Kind::size(radix))
            for (int column = 0; column < Kind::together; column++) {
                int place = std::min(p, m - Kind::together) + column;
                Point<double> first = circle.at(place), w = first;
                for (int k = 1; k <= radix / 2; k++) {
                    // For single precision, products are exact enough.
                    if (k > 1 && sizeof(T) == 8) w = circle.at((double)k * place);
                    else if (k > 1) w = {w.re * first.re - w.im * first.im, w.re * first.im + w.im * first.re};
                    Kind(to, radix).set(k, column, w.re, down && 2 * k == radix ? w.im : -w.im);
                }
            }
    });
}

template <class T> void DFTPlan<T>::list(Sections& sections) {
    for (int i = 0; i < count; i++) passes[i].list(sections, i == 0 ? neighbours<T> : Columns::one);
}
template <class T> void DFTPlan<T>::build() const {
    for (int i = 0; i < count; i++) passes[i].build(i == 0 ? neighbours<T> : Columns::one);
}

// ---- The transform ---------------------------------------------------------------------------------

// What a single routine transforms.
template <Direction d, class T>
void runAlone(const DFTPlan<T>& plan, const T* src, T* dst, T factor) {
    using Codelets = CodeletTableByLength<Numbers::interleaved, T, d>;
    if (plan.count == 1) transformPrime(plan.passes[0], NumbersOf<T, d>{src, dst, factor});
    else if (plan.count == 0) Codelets::row[1][plan.length - 1](src, dst, factor);
    else LongerCodelets<T, d>::row[1][longerCodelet(plan.length)](src, dst, factor);
}

template <class T>
void DFTPlan<T>::run(const T* src, T* dst, T* work, Direction d, T factor) const {
    if (count <= 1 || longerCodelet(length) >= 0)
        return d == forward ? runAlone<forward>(*this, src, dst, factor) : runAlone<inverse>(*this, src, dst, factor);

    // The passes go back and forth between the work area and the destination, where the last one ends.
    const T* from = src;
    if (src == dst && count % 2) from = (T*)memcpy(work, src, 2 * sizeof(T) * length);
    for (int i = 0; i < count; i++) {
        const Code<T>& code = isLargePrime(passes[i].radix) ? primeCode<T> : codes<T>[passes[i].radix];
        T* to = (count - i) % 2 ? dst : work;
        if (i == 0) code.first[d](passes[i], from, to);
        else code.later[passes[i].s % 2][i < count - 1 ? 0 : 1 + (factor != 1)](passes[i], from, to, d, factor);
        from = to;
    }
}

template struct DFTPass<float>;
template struct DFTPass<double>;
template struct DFTPlan<float>;
template struct DFTPlan<double>;

}  // namespace zeq
