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

// A pass reads as many rows at once as its radix says. The first cache has 32 KiB, but only 8 places for what lies
// multiples of 4 KiB apart: so rows crowd it where their distance is a multiple of a large power of two.
bool crowdsCache(int radix, Zeq64u bytes) {
    constexpr Zeq64u cache = 32 << 10, places = 8;
    const Zeq64u distance = bytes / radix, powerOfTwo = distance & -distance;
    return bytes > cache && radix * std::min(powerOfTwo, cache / places) > cache;
}

// A factor 2 costs least beside a 3, 5 or 7. Other twos make eights. One or two that are left double a 10, a 6 or an 8
// each, which saves a pass. If there are too few of these, they make a 4, for which a single one takes another back.
// Returns the number of radices. Only primes are a radix alone.
int radicesOf(int n, Zeq64u bytes, int* radices) {
    int twos = __builtin_ctz(n), count = 0;
    n >>= twos;
    for (int p = 3; n > 1; p += 2)
        for (; n % p == 0; n /= p) radices[count++] = p;

    int* lender = radices + count;      // of that two: the last one that is doubled here, or else the first 8
    for (int* r = radices; r < radices + count && *r <= 7 && twos > 0; r++) *r *= 2, twos--, lender = r;
    for (; twos > 2; twos -= 3) radices[count++] = 8;
    if (twos == 0) return count;

    int *toDouble[2], found = 0;
    for (int radix : {10, 6, 8})
        for (int* r = radices; r < radices + count && found < twos; r++)
            if (*r == radix && !crowdsCache(2 * radix, bytes)) toDouble[found++] = r;
    if (found == twos && count > 1) {
        while (found > 0) *toDouble[--found] *= 2;
        return count;
    }
    if (twos == 1 && lender < radices + count) *lender /= 2, twos++;
    radices[count++] = 2 * twos;
    return count;
}

// The order of the passes. `pairs` tells that registers take two numbers of a row.
void putInOrder(int* radices, int* end, Zeq64u bytes, bool pairs) {
    auto toFront = [=](int* radix) { std::rotate(radices, radix, radix + 1); };

    // The last pass needs no twiddles, so the largest radix belongs there. But a 16 is a good beginning.
    auto rank = [](int radix) { return radix == 16 ? 0 : radix; };
    std::sort(radices, end, [=](int a, int b) { return rank(a) < rank(b); });

    // The last pass writes as many rows at once as it reads. The first one writes all in a row: there a radix that
    // crowds the cache costs least.
    if (crowdsCache(end[-1], bytes)) toFront(end - 1);

    // An even one first makes all rows even, which pairs gain from if several passes follow.
    int* even = std::find_if(radices, end, [](int radix) { return radix % 2 == 0; });
    if (pairs && end - radices > 2 && even < end) toFront(even);
}

}  // namespace

bool DFTHasSmallFactors(int n) {
    for (int p : {2, 3, 5, 7, 11, 13})
        while (n % p == 0) n /= p;
    return n == 1;
}

template <class T> DFTPlan<T>::DFTPlan(int length, Zeq64u room) : length(length), count(0), passes() {
    if (length <= longestCodelet) return;
    const Zeq64u bytes = (Zeq64u)length * 2 * sizeof(T);
    // With one place to spare, or gcc 16 warns that sorting them might reach beyond.
    int radices[mostPasses + 1], *end = radices + radicesOf(length, bytes, radices);
    putInOrder(radices, end, bytes, sizeof(T) == 4);

    // The first pass needs the most twiddles, and the larger its radix, the less room they all take.
    for (bool largestFirst : {false, true}) {
        if (largestFirst) std::sort(radices, end, std::greater<int>());
        Sections sections(nullptr, 0);
        int s = 1, a = 1;
        count = 0;
        for (const int* r = radices; r < end; r++) {
            passes[count++] = {*r, length / s / *r, s, a};
            a = nextPart(*r, s, a), s *= *r;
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
        const Which which = i < count - 1 ? Which::middle : factor == 1 ? Which::last : Which::lastScaled;
        T* to = (count - i) % 2 ? dst : work;
        if (i == 0) code.first[d](passes[i], from, to);
        else code.later[passes[i].s % 2][(int)which](passes[i], from, to, d, factor);
        from = to;
    }
}

template struct DFTPass<float>;
template struct DFTPass<double>;
template struct DFTPlan<float>;
template struct DFTPlan<double>;

}  // namespace zeq
