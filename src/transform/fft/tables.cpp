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

// The records of the twiddled passes. Those of the last pass are one run instead of three where the tables
// would be too long.
template <class T> T* buildTwiddles(int order, T* record) {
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

template <class P> P* aligned(void* place) { return (P*)up64((uintptr_t)place); }

}  // namespace

template <class T> char* FFTBuildTables(FFTHeader<T>& spec, int order, char* place) {
    if (order <= 5) return place;
    spec.workSize = sizesOfTables<T>(order).work;
    if (order <= largestWhole<T>) {
        spec.visits = (Visit*)place;
        T* twiddles = aligned<T>(buildVisits(order, (Visit*)place));
        spec.twiddles = twiddles;
        place = aligned<char>(buildTwiddles(order, twiddles));
    }
    return order <= largestInWork<T> ? place : FFTBuildCut(spec, cutOf<T>(order), place);
}

template <class T> char* FFTBuildCut(FFTHeader<T>& spec, Cut cut, char* place) {
    if (cut.rows > 5) {
        spec.rowVisits = (Visit*)place;
        place = aligned<char>(buildVisits(cut.rows, (Visit*)place));
        if (!spec.twiddles) {
            spec.twiddles = (T*)place;
            place = aligned<char>(buildTwiddles(cut.rows, (T*)place));
        }
    }
    T* table = (T*)place;
    spec.halves = table;
    for (int order = cut.rows; order < cut.length(); order++)
        for (int k = 0; k < 1 << order; k++, table += 2) {
            Point<T> w = circle<T>(k, order + 1);
            table[0] = w.re, table[1] = w.im;
        }
    return aligned<char>(table);
}

#define TABLES(T)                                                   \
    template char* FFTBuildTables(FFTHeader<T>&, int, char*);       \
    template char* FFTBuildCut(FFTHeader<T>&, Cut, char*);
TABLES(float)
TABLES(double)

}  // namespace zeq
