// Sorts beside the standard library's and Boost's.
#include <string.h>

#include <algorithm>
#include <boost/sort/pdqsort/pdqsort.hpp>
#include <boost/sort/spreadsort/spreadsort.hpp>
#include <numeric>
#include <random>

#include "bench.h"
#include "zeqsp.h"

namespace {

// Every run sorts other elements: a processor remembers the branches of a short vector that it has sorted
// before.
template <class T> class Shuffled {
    int n, count, next = 0;
    T *all, *v;

public:
    explicit Shuffled(int n) : n(n), count(std::max(2, 1000000 / n)), all(benchVector<T>((size_t)n * count)),
                               v(benchVector<T>(n)) {
        std::mt19937 random(1);
        for (int i = 0; i < n * count; i++) all[i] = T(random()) - T(0x7FFFFFFF);
    }
    T* operator()() {
        memcpy(v, all + next * n, n * sizeof(T));
        next = (next + 1) % count;
        return v;
    }
};

template <class T, class Sort, class SortRadix>
void against(const char* type, Sort sort, SortRadix sortRadix) {
    for (int n : {10, 100, 1000, 1000000}) {
        Shuffled<T> fresh(n);
        race(std::string("SortAscend_") + type, n, {
            {"zeqSP", [=]() mutable { sort(fresh(), n); }},
            {"std", [=]() mutable { T* v = fresh(); std::sort(v, v + n); }},
            {"pdqsort", [=]() mutable { T* v = fresh(); boost::sort::pdqsort(v, v + n); }}});
    }
    for (int n : {1000, 100000, 10000000}) {
        Shuffled<T> fresh(n);
        Zeq8u* buffer = benchVector<Zeq8u>(n * sizeof(T) + 40960);
        race(std::string("SortRadixAscend_") + type, n, {
            {"zeqSP", [=]() mutable { sortRadix(fresh(), n, buffer); }},
            {"SortAscend", [=]() mutable { sort(fresh(), n); }},
            {"spreadsort", [=]() mutable { T* v = fresh(); boost::sort::spreadsort::spreadsort(v, v + n); }}});
    }
}

// The places alone, and together with the elements.
template <class T, class Sort, class SortRadix>
void indexAgainst(const char* type, Sort sort, SortRadix sortRadix) {
    struct Pair { T x; int i; };
    for (int n : {100, 1000, 1000000}) {
        Shuffled<T> fresh(n);
        int* index = benchVector<int>(n);
        Pair* pairs = (Pair*)benchMemory(n * sizeof(Pair));
        Zeq8u* buffer = benchVector<Zeq8u>(n * sizeof(int) + 40960);
        race(std::string("SortIndexAscend_") + type, n, {
            {"zeqSP", [=]() mutable { sort(fresh(), index, n); }},
            {"std, pairs", [=]() mutable {
                T* v = fresh();
                for (int i = 0; i < n; i++) pairs[i] = {v[i], i};
                std::sort(pairs, pairs + n, [](const Pair& a, const Pair& b) { return a.x < b.x; });
                for (int i = 0; i < n; i++) v[i] = pairs[i].x, index[i] = pairs[i].i;
                written(v), written(index);
            }}});
        race(std::string("SortRadixIndexAscend_") + type, n, {
            {"zeqSP", [=]() mutable { sortRadix(fresh(), sizeof(T), index, n, buffer); }},
            {"std, places", [=]() mutable {
                T* v = fresh();
                std::iota(index, index + n, 0);
                std::stable_sort(index, index + n, [=](int a, int b) { return v[a] < v[b]; });
            }}});
    }
}

}  // namespace

BENCH(Sort) {
    against<Zeq8u>("8u", zeqsSortAscend_8u_I, zeqsSortRadixAscend_8u_I);
    against<Zeq16s>("16s", zeqsSortAscend_16s_I, zeqsSortRadixAscend_16s_I);
    against<Zeq32s>("32s", zeqsSortAscend_32s_I, zeqsSortRadixAscend_32s_I);
    against<Zeq32f>("32f", zeqsSortAscend_32f_I, zeqsSortRadixAscend_32f_I);
    against<Zeq64f>("64f", zeqsSortAscend_64f_I, zeqsSortRadixAscend_64f_I);
    indexAgainst<Zeq16s>("16s", zeqsSortIndexAscend_16s_I, zeqsSortRadixIndexAscend_16s);
    indexAgainst<Zeq32f>("32f", zeqsSortIndexAscend_32f_I, zeqsSortRadixIndexAscend_32f);
}
