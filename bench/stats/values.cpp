// Values counted, looked up and replaced, beside plain loops and the standard library's search.
#include <math.h>

#include <algorithm>

#include "bench.h"
#include "zeqsp.h"

BENCH(Values) {
    constexpr int n = 1000;
    Zeq32s* integers = benchVector<Zeq32s>(n);
    int* index = benchVector<int>(n);
    race("CountInRange_32s", n, {{"zeqSP", [=] { zeqsCountInRange_32s(integers, n, index, 20, 70); }}, {"plain", [=] {
        int count = 0;
        for (int i = 0; i < n; i++) count += 20 < integers[i] && integers[i] < 70;
        *index = count;
        written(index);
    }}});

    auto replace = [=]<class T>(const char* job, T, auto call) {
        T* v = benchVector<T>(n);
        race(job, n, {{"zeqSP", [=] { call(v, n, 5); }}, {"plain", [=] {
            for (int i = 0; i < n; i++)
                if (isnan(v[i])) v[i] = 5;
            written(v);
        }}});
    };
    replace("ReplaceNAN_32f", Zeq32f{}, zeqsReplaceNAN_32f_I);
    replace("ReplaceNAN_64f", Zeq64f{}, zeqsReplaceNAN_64f_I);

    Zeq16u *table = benchVector<Zeq16u>(n), *values = benchVector<Zeq16u>(n), *nearest = benchVector<Zeq16u>(n);
    for (int i = 0; i < n; i++) table[i] = i * 60, values[i] = i * 40503;
    race("FindNearest_16u", n, {
        {"zeqSP", [=] { zeqsFindNearest_16u(values, nearest, index, n, table, n); }},
        {"std", [=] {
            for (int i = 0; i < n; i++) {
                int above = std::clamp(int(std::upper_bound(table, table + n, values[i]) - table), 1, n - 1);
                index[i] = above - (values[i] - table[above - 1] <= table[above] - values[i]);
                nearest[i] = table[index[i]];
            }
            written(nearest);
        }}});
}
