// Products, quotients and squares beside plain loops and VOLK.
#include <volk/volk.h>

#include "bench.h"
#include "zeqsp.h"

constexpr int n = 1000;

#define PLAIN(expression) {"plain", [=] { for (int i = 0; i < n; i++) expression; written(d); }}

static lv_32fc_t* lv(Zeq32fc* p) { return reinterpret_cast<lv_32fc_t*>(p); }

BENCH(MulFloat) {
    auto a = benchVector<Zeq32f>(n), b = benchVector<Zeq32f>(n), d = benchVector<Zeq32f>(n);
    race("Mul_32f", n, {{"zeqSP", [=] { zeqsMul_32f(a, b, d, n); }}, PLAIN(d[i] = a[i] * b[i]),
                        {"VOLK", [=] { volk_32f_x2_multiply_32f_manual(d, a, b, n, "a_sse"); }}});
    race("MulC_32f", n, {{"zeqSP", [=] { zeqsMulC_32f(a, 1.5f, d, n); }}, PLAIN(d[i] = a[i] * 1.5f),
                         {"VOLK", [=] { volk_32f_s32f_multiply_32f_manual(d, a, 1.5f, n, "a_sse"); }}});
    race("Sqr_32f", n, {{"zeqSP", [=] { zeqsSqr_32f(a, d, n); }}, PLAIN(d[i] = a[i] * a[i])});
}

BENCH(MulDouble) {
    auto a = benchVector<Zeq64f>(n), b = benchVector<Zeq64f>(n), d = benchVector<Zeq64f>(n);
    race("Mul_64f", n, {{"zeqSP", [=] { zeqsMul_64f(a, b, d, n); }}, PLAIN(d[i] = a[i] * b[i]),
                        {"VOLK", [=] { volk_64f_x2_multiply_64f_manual(d, a, b, n, "a_sse2"); }}});
    race("MulC_64f", n, {{"zeqSP", [=] { zeqsMulC_64f(a, 1.5, d, n); }}, PLAIN(d[i] = a[i] * 1.5)});
    race("Sqr_64f", n, {{"zeqSP", [=] { zeqsSqr_64f(a, d, n); }}, PLAIN(d[i] = a[i] * a[i])});
}

template <class T> static T times(T a, T b) {
    return {a.re * b.re - a.im * b.im, a.im * b.re + a.re * b.im};
}
template <class T> static T* complexVector() {
    using Part = decltype(T::re);
    return reinterpret_cast<T*>(benchVector<Part>(2 * n));
}

BENCH(MulComplexFloat) {
    auto a = complexVector<Zeq32fc>(), b = complexVector<Zeq32fc>(), d = complexVector<Zeq32fc>();
    Zeq32fc c = {1.5f, -0.5f};
    race("Mul_32fc", n, {{"zeqSP", [=] { zeqsMul_32fc(a, b, d, n); }}, PLAIN(d[i] = times(a[i], b[i])),
        {"VOLK", [=] { volk_32fc_x2_multiply_32fc_manual(lv(d), lv(a), lv(b), n, "a_sse3"); }}});
    race("MulC_32fc", n, {{"zeqSP", [=] { zeqsMulC_32fc(a, c, d, n); }}, PLAIN(d[i] = times(a[i], c)),
        {"VOLK", [=] { volk_32fc_s32fc_multiply_32fc_manual(lv(d), lv(a), {1.5f, -0.5f}, n, "a_sse3"); }}});
    race("Sqr_32fc", n, {{"zeqSP", [=] { zeqsSqr_32fc(a, d, n); }}, PLAIN(d[i] = times(a[i], a[i])),
        {"VOLK", [=] { volk_32fc_x2_multiply_32fc_manual(lv(d), lv(a), lv(a), n, "a_sse3"); }}});
}

BENCH(MulComplexDouble) {
    auto a = complexVector<Zeq64fc>(), b = complexVector<Zeq64fc>(), d = complexVector<Zeq64fc>();
    Zeq64fc c = {1.5, -0.5};
    race("Mul_64fc", n, {{"zeqSP", [=] { zeqsMul_64fc(a, b, d, n); }}, PLAIN(d[i] = times(a[i], b[i]))});
    race("MulC_64fc", n, {{"zeqSP", [=] { zeqsMulC_64fc(a, c, d, n); }}, PLAIN(d[i] = times(a[i], c))});
    race("Sqr_64fc", n, {{"zeqSP", [=] { zeqsSqr_64fc(a, d, n); }}, PLAIN(d[i] = times(a[i], a[i]))});
}
