// Bitwise operations beside plain loops.
#include "bench.h"
#include "zeqsp.h"

// Times the library's And of two vectors and its XorC with the constant 77 against plain loops, on
// 1000 elements of 16 bits that both contenders share.
BENCH(Logic) {
    constexpr int n = 1000;
    auto a = benchVector<Zeq16u>(n), b = benchVector<Zeq16u>(n), d = benchVector<Zeq16u>(n);
    race("And_16u", n, {{"zeqSP", [=] { zeqsAnd_16u(a, b, d, n); }},
                        {"plain", [=] { for (int i = 0; i < n; i++) d[i] = a[i] & b[i]; written(d); }}});
    race("XorC_16u", n, {{"zeqSP", [=] { zeqsXorC_16u(a, 77, d, n); }},
                         {"plain", [=] { for (int i = 0; i < n; i++) d[i] = a[i] ^ 77; written(d); }}});
}
