#include "transform/fft/tables.h"

#include "transform/circle.h"

namespace zeq {
namespace {

constexpr Visit* buildVisits(int order, Visit* visit) {
    int count = 1 << (order - 5);
    for (int i = 0; i < std::min(count, mostVisits); i++) *visit++ = visitNumber(i, order);
    return visit;
}

// The records of the other passes.
template <class T> constexpr T* buildTwiddles(int order, T* record) {
    for (int spanOrder = order % 2 ? 3 : 2; spanOrder < order; spanOrder += 2) {
        int powers = order > largestInWork<T> && spanOrder + 2 == order ? 1 : 3;
        for (int k = 0; k < 1 << spanOrder; k += lanes<T>)
            for (int power = 1; power <= powers; power++, record += runSize<T>)
                for (int i = 0; i < lanes<T>; i++) {
                    Point<T> w = circle<T>((k + i) * power, spanOrder + 2);
                    record[i] = w.re, record[lanes<T> + i] = w.im;
                }
    }
    return record;
}

// Up to order 10 the tables stand ready. An order's records begin with those of smaller ones, if both are
// even or both odd, so there are only two tables of them.
constexpr int largestReady = 10;

template <class T, int order> struct ReadyTwiddles {
    alignas(64) T records[2 << order];
    constexpr ReadyTwiddles() : records() { buildTwiddles(order, records); }
};
template <class T, int order> constexpr ReadyTwiddles<T, order> readyTwiddles;

struct ReadyVisits {
    Visit of[largestReady + 1][1 << (largestReady - 5)];
    constexpr ReadyVisits() : of() {
        for (int order = 6; order <= largestReady; order++) buildVisits(order, of[order]);
    }
};
constexpr ReadyVisits readyVisits;

// The visits of an order, and its records where there are none yet. Those that don't stand ready are built at
// `place`; returns the 64-byte boundary behind them.
template <class T> char* tablesFor(int order, const Visit*& visits, const T*& twiddles, char* place) {
    if (order <= largestReady) {
        visits = readyVisits.of[order];
        if (!twiddles && order % 2) twiddles = readyTwiddles<T, largestReady - 1>.records;
        if (!twiddles) twiddles = readyTwiddles<T, largestReady>.records;
        return place;
    }
    visits = (Visit*)place;
    place = atBoundary<char>(buildVisits(order, (Visit*)place));
    if (twiddles) return place;
    twiddles = (T*)place;
    return atBoundary<char>(buildTwiddles(order, (T*)place));
}

}  // namespace

template <class T> char* FFTBuildTables(FFTHeader<T>& spec, int order, char* place) {
    if (order <= 5) return place;
    if (order <= largestWhole<T>) place = tablesFor(order, spec.visits, spec.twiddles, place);
    return order <= largestInWork<T> ? place : FFTBuildCut(spec, cutOf<T>(order), place);
}

template <class T> char* FFTBuildCut(FFTHeader<T>& spec, Cut cut, char* place) {
    if (cut.rows > 5) place = tablesFor(cut.rows, spec.rowVisits, spec.twiddles, place);
    T* table = (T*)place;
    spec.halves = table;
    for (int order = cut.rows; order < cut.length(); order++)
        for (int k = 0; k < 1 << order; k++, table += 2) {
            Point<T> w = circle<T>(k, order + 1);
            table[0] = w.re, table[1] = w.im;
        }
    return atBoundary<char>(table);
}

#define TABLES(T)                                                           \
    template ZEQ_SHARED char* FFTBuildTables(FFTHeader<T>&, int, char*);    \
    template ZEQ_SHARED char* FFTBuildCut(FFTHeader<T>&, Cut, char*);
TABLES(float)
TABLES(double)

}  // namespace zeq
