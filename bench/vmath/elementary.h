// Races an elementary function against SLEEF, one register at a time, and the C library.
#pragma once

#include <math.h>
#include <sleef.h>

#include "bench.h"
#include "zeqsp.h"

// Times one function three ways on the same 1000 inputs: a single library call, SLEEF on 16-byte
// registers, and a scalar function per element. The inputs are spread over the range in scattered
// order. The count must be a multiple of the elements in a register, and both vectors must be
// aligned to 16 bytes.
template <class T> void raceElementary(const char* name, T from, T to, auto call, auto sleef, T (*scalar)(T)) {
    typedef T Register __attribute__((vector_size(16)));
    constexpr int n = 1000;
    T *x = benchVector<T>(n), *y = benchVector<T>(n);
    for (int i = 0; i < n; i++) x[i] = from + (to - from) * (T)(i * 389 % n) / n;
    auto registers = [=] {
        for (int i = 0; i < n; i += 16 / sizeof(T)) *(Register*)(y + i) = sleef(*(Register*)(x + i));
    };
    auto elements = [=] {
        for (int i = 0; i < n; i++) y[i] = scalar(x[i]);
        written(y);
    };
    race(name, n, {{"zeqSP", [=] { call(x, y, n); }}, {"SLEEF", registers}, {"C library", elements}});
}
