#include "transform/fft/tables.h"

#include "transform/fft/roots.h"

namespace zeq {
namespace {

// The visits of the first pass, in an order that is kind to caches on both sides: two visits that complete
// a cache line of the area, then up to 32 that read on in the source.
Visit* buildVisits(int order, Visit* visit) {
    int radixBits = order % 2 ? 3 : 2, bits = order - 2 - radixBits;
    int pair = 3 - radixBits, run = std::min(5, bits - pair);
    for (int i = 0; i < 1 << bits; i++) {
        int first = i & pair, inRun = i >> pair & ((1 << run) - 1), rest = i >> (pair + run);
        int to = first | reversed(inRun, run) << (bits - run) | rest << pair;
        *visit++ = {4 * reversed(to, bits), to << radixBits};
    }
    return visit;
}

template <class T> T* put(T* table, Point<T> w) {
    table[0] = w.re, table[1] = w.im;
    return table + 2;
}

template <class T> T* buildTwiddles(int order, T* record) {
    for (int spanOrder = order % 2 ? 3 : 2; spanOrder < order; spanOrder += 2)
        for (int k = 0; k < 1 << spanOrder; k += lanes<T>)
            for (int power = 1; power <= 3; power++, record += runSize<T>)
                for (int i = 0; i < lanes<T>; i++) {
                    Point<T> w = circle<T>((k + i) * power, spanOrder + 2);
                    record[i] = w.re, record[lanes<T> + i] = w.im;
                }
    return record;
}

template <class T> T* buildPowers(int rows, int columns, T* table) {
    int fine = finePowers(rows), order = rows + columns;
    for (int k = 0; k < 1 << columns; k++) {
        for (int r = 0; r < fine; r++) table = put(table, circle<T>(k * r, order));
        for (int r = 0; r < 1 << rows; r += fine) table = put(table, circle<T>(k * r, order));
    }
    return table;
}

}  // namespace

template <class T> char* FFTBuildWhole(FFTHeader<T>& spec, int order, char* place) {
    if (order <= 5) return place;
    spec.visits = (Visit*)place;
    T* twiddles = (T*)up64((uintptr_t)buildVisits(order, (Visit*)place));
    spec.twiddles = twiddles;
    return (char*)up64((uintptr_t)buildTwiddles(order, twiddles));
}

template <class T> char* FFTBuildCut(FFTHeader<T>& spec, Cut cut, char* place) {
    T* table = (T*)FFTBuildWhole(spec, cut.rows, place);
    spec.halves = table;
    for (int order = cut.rows; order < cut.length(); order++)
        for (int k = 0; k < 1 << order; k++) table = put(table, circle<T>(k, order + 1));
    spec.powers = table;
    return (char*)up64((uintptr_t)buildPowers(cut.rows, cut.length(), table));
}

template <class T> char* FFTBuildTables(FFTHeader<T>& spec, int order, char* place) {
    if (order > 5) spec.workSize = sizesOfTables<T>(order).work;
    return order <= largestWhole<T> ? FFTBuildWhole(spec, order, place) : FFTBuildCut(spec, cutOf<T>(order), place);
}

#define TABLES(T)                                                   \
    template char* FFTBuildTables(FFTHeader<T>&, int, char*);       \
    template char* FFTBuildWhole(FFTHeader<T>&, int, char*);        \
    template char* FFTBuildCut(FFTHeader<T>&, Cut, char*);
TABLES(float)
TABLES(double)

}  // namespace zeq
