// Windows beside the plain multiplication by a stored window.
#include "bench.h"
#include "zeqsp.h"

namespace {

template <class T> Runner window(ZeqStatus (ZEQCALL *call)(const T*, T*, int), int n) {
    T *s = benchVector<T>(n), *d = benchVector<T>(n);
    return {"zeqSP", [=] { call(s, d, n); }};
}

template <class T, class A> Runner kaiser(ZeqStatus (ZEQCALL *call)(const T*, T*, int, A), int n) {
    T *s = benchVector<T>(n), *d = benchVector<T>(n);
    return {"zeqSP", [=] { call(s, d, n, A(16) / n); }};
}

template <class T, class W> Runner stored(int n) {
    T *s = benchVector<T>(n), *d = benchVector<T>(n);
    W* w = benchVector<W>(n);
    return {"stored", [=] {
        for (int i = 0; i < n; i++) d[i] = T(s[i] * w[i]);
        written(d);
    }};
}

}  // namespace

#define RACE(name, T, W, make) \
    race("Win" #name "_" #T, n, {make(zeqsWin##name##_##T, n), stored<Zeq##T, W>(n)})
#define RACES(name, make) \
    RACE(name, 32f, Zeq32f, make); RACE(name, 64f, Zeq64f, make); RACE(name, 16s, Zeq32f, make)

BENCH(Windows) {
    for (int n : {100, 1000, 100000, 1000000}) {
        RACES(Bartlett, window);
        RACES(Hann, window);
        RACES(BlackmanStd, window);
        RACES(Kaiser, kaiser);
    }
}
