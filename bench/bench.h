// Races: one job, done by the library and by others, in one run.
//
//     BENCH(And) {
//         race("And_16u", 1000, {{"zeqSP", [=] { zeqsAnd_16u(a, b, d, 1000); }},
//                                {"plain", [=] { for (int i = 0; i < 1000; i++) d[i] = a[i] & b[i]; }}});
//     }
//
// The first runner is the library; the closing table gives every other one's time as a multiple of
// its time, so above 1 the library is ahead.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct Runner {
    const char* name;
    std::function<void()> work;
};

void race(const std::string& job, long elements, std::vector<Runner> runners);

// Memory for `count` elements of type T, on a 64-byte boundary, filled with small values other than
// zero. It is never released: runners use it until the end.
void* benchMemory(size_t bytes);
template <class T> T* benchVector(size_t count) {
    T* v = static_cast<T*>(benchMemory(count * sizeof(T)));
    if constexpr (requires { v->re; })
        for (size_t i = 0; i < count; i++) v[i].re = 2 * i % 100 + 1, v[i].im = 2 * i % 100 + 2;
    else if constexpr (requires { T(1); })
        for (size_t i = 0; i < count; i++) v[i] = T(i % 100 + 1);
    else
        for (size_t i = 0; i < count * sizeof(T); i++) reinterpret_cast<unsigned char*>(v)[i] = i % 100 + 1;
    return v;
}

// Keeps the compiler from dropping or merging what a plain loop writes.
inline void written(void* p) { __asm__ volatile("" : : "r"(p) : "memory"); }

int addBench(void (*define)());
#define BENCH(name)                                       \
    static void bench##name();                            \
    static int added##name = (addBench(bench##name));     \
    static void bench##name()
