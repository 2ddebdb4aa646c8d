// Extrema and their places, beside plain loops, VOLK and OpenBLAS.
#include <cblas.h>
#include <volk/volk.h>

#include <algorithm>

#include "bench.h"
#include "zeqsp.h"

template <class T> __attribute__((noinline)) static T plainMax(const T* a, int n) {
    T most = a[0];
    for (int i = 1; i < n; i++) most = a[i] > most ? a[i] : most;
    return most;
}
template <class T> __attribute__((noinline)) static int plainMaxIndx(const T* a, int n, T* max) {
    int indx = 0;
    for (int i = 1; i < n; i++) if (a[i] > a[indx]) indx = i;
    *max = a[indx];
    return indx;
}

// Noise, where the extreme may be anywhere.
template <class T> static T* noise(int n) {
    T* v = benchVector<T>(n);
    unsigned x = 1;
    for (int i = 0; i < n; i++) v[i] = T((int)(x = x * 1664525 + 1013904223) >> 12) / (sizeof(T) == 2 ? 16 : 1);
    return v;
}

template <class T> struct Functions {
    ZeqStatus (ZEQCALL *max)(const T*, int, T*);
    ZeqStatus (ZEQCALL *indx)(const T*, int, T*, int*);
    ZeqStatus (ZEQCALL *both)(const T*, int, T*, T*);
    ZeqStatus (ZEQCALL *bothIndx)(const T*, int, T*, int*, T*, int*);
};

using Peers = std::vector<Runner>;

template <class T>
static void raceExtrema(std::string type, Functions<T> f, Peers (*indexPeers)(const T*, int, int*)) {
    for (int n : {1000, 1000000}) {
        auto a = noise<T>(n), r = benchVector<T>(2);
        auto at = benchVector<int>(2);
        auto ends = [=] {
            auto [min, max] = std::minmax_element(a, a + n);
            r[0] = *min, r[1] = *max, at[0] = min - a, at[1] = max - a;
        };
        race("Max_" + type, n, {{"zeqSP", [=] { f.max(a, n, r); }}, {"plain", [=] { *r = plainMax(a, n); }}});
        Peers runners = {{"zeqSP", [=] { f.indx(a, n, r, at); }}, {"plain", [=] { *at = plainMaxIndx(a, n, r); }}};
        for (Runner& peer : indexPeers(a, n, at)) runners.push_back(peer);
        race("MaxIndx_" + type, n, runners);
        race("MinMax_" + type, n, {{"zeqSP", [=] { f.both(a, n, r, r + 1); }}, {"std", ends}});
        race("MinMaxIndx_" + type, n, {{"zeqSP", [=] { f.bothIndx(a, n, r, at, r + 1, at + 1); }}, {"std", ends}});
    }
}

#define FUNCTIONS(T) Functions<Zeq##T>{zeqsMax_##T, zeqsMaxIndx_##T, zeqsMinMax_##T, zeqsMinMaxIndx_##T}

BENCH(Extrema) {
    raceExtrema("32f", FUNCTIONS(32f), +[](const Zeq32f* a, int n, int* at) -> Peers {
        return {{"VOLK", [=] { volk_32f_index_max_32u_manual((uint32_t*)at, a, n, "a_sse"); }},
                {"OpenBLAS", [=] { *at = cblas_isamax(n, a, 1); }}};
    });
    raceExtrema("64f", FUNCTIONS(64f), +[](const Zeq64f* a, int n, int* at) -> Peers {
        return {{"OpenBLAS", [=] { *at = cblas_idamax(n, a, 1); }}};
    });
    raceExtrema("16s", FUNCTIONS(16s), +[](const Zeq16s*, int, int*) { return Peers(); });
    raceExtrema("32s", FUNCTIONS(32s), +[](const Zeq32s*, int, int*) { return Peers(); });
}

BENCH(ZeroCrossing) {
    for (int n : {1000, 1000000}) {
        auto a = noise<Zeq32f>(n), r = benchVector<Zeq32f>(1);
        auto b = noise<Zeq16s>(n);
        auto plain = [=](auto x) { return Runner{"plain", [=] {        // which knows no zeros
            int count = 0;
            for (int i = 0; i < n - 1; i++) count += (x[i] < 0) != (x[i + 1] < 0);
            *r = count;
        }}; };
        auto halfSteps = [=](auto x) { return Runner{"half steps", [=] {
            auto sign = [](auto x) { return (x > 0) - (x < 0); };
            int count = 0;
            for (int i = 0; i < n - 1; i++) count += std::abs(sign(x[i + 1]) - sign(x[i]));
            *r = count * 0.5f;
        }}; };
        auto all = [=](std::string name, auto function, auto x) {
            for (int type : {ZEQ_CROSSING_PRODUCT, ZEQ_CROSSING_SIGN_BIT, ZEQ_CROSSING_HALF_STEPS}) {
                Peers runners = {{"zeqSP", [=] { function(x, n, r, type); }}, plain(x)};
                if (type == ZEQ_CROSSING_HALF_STEPS) runners.push_back(halfSteps(x));
                race(name + std::to_string(type), n, runners);
            }
        };
        all("ZeroCrossing_32f type ", zeqsZeroCrossing_32f, a);
        all("ZeroCrossing_16s type ", zeqsZeroCrossing_16s32f, b);
    }
}
