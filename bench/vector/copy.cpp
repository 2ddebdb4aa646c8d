// Copy, Move, Set and Zero beside the C library.
#include <string.h>

#include "bench.h"
#include "zeqsp.h"

// Times copying, moving and filling bytes against memcpy, memmove and memset, from 16 bytes up to
// 256 MiB. Both buffers are allocated once for the largest size, and the smaller ones use their
// beginning. The 64 spare bytes cover the shifted starts, of which a + 20 reaches furthest past n.
BENCH(Copy) {
    constexpr int most = 256 << 20;
    static Zeq8u* a = benchVector<Zeq8u>(most + 64);
    static Zeq8u* d = benchVector<Zeq8u>(most + 64);
    for (int n : {16, 100, 1000, 4096, 65536, 1 << 20, 16 << 20, most}) {
        race("Copy_8u", n, {{"zeqSP", [=] { zeqsCopy_8u(a, d, n); }}, {"memcpy", [=] { memcpy(d, a, n); }}});
        race("Copy_8u unaligned", n, {{"zeqSP", [=] { zeqsCopy_8u(a + 1, d + 3, n); }},
                                      {"memcpy", [=] { memcpy(d + 3, a + 1, n); }}});
        // The destination begins 20 bytes into the source. From n = 100 on the ranges overlap, so
        // a plain forward copy would overwrite bytes it has yet to read; at n = 16 they do not
        // touch.
        race("Move_8u overlapping", n, {{"zeqSP", [=] { zeqsMove_8u(a, a + 20, n); }},
                                        {"memmove", [=] { memmove(a + 20, a, n); }}});
        race("Set_8u", n, {{"zeqSP", [=] { zeqsSet_8u(7, d, n); }}, {"memset", [=] { memset(d, 7, n); }}});
        race("Zero_8u", n, {{"zeqSP", [=] { zeqsZero_8u(d, n); }}, {"memset", [=] { memset(d, 0, n); }}});
    }
}
BENCH(Call) {
    // The empty volatile asm keeps the peer's body from being optimized away.
    race("empty call", 1, {{"zeqSP", [=] { zeqsZero_8u(nullptr, 1); }}, {"nothing", [=] { __asm__ volatile(""); }}});
}
