// Vectors reduced to a value, beside plain loops, VOLK and OpenBLAS.
#include <cblas.h>
#include <volk/volk.h>

#include <cmath>

#include "bench.h"
#include "zeqsp.h"

// A loop of its own, so that the compiler knows as much of it as in any caller's function.
template <class R, class S, class Step>
__attribute__((noinline)) static R loop(R r, const S* a, const S* b, long n, Step step) {
    for (long i = 0; i < n; i++) r = step(r, a[i], b[i]);
    return r;
}
#define ZEQSP(...) {"zeqSP", [=] { __VA_ARGS__; }}
#define PLAIN(R, ...) {"plain", [=] {                                                                    \
    *(R*)r = loop((R)0, a, b, n, [](R r, auto a, auto b) -> R { (void)b; return __VA_ARGS__; }); written(r); }}
#define PEER(name, ...) {name, [=] { __VA_ARGS__; }}

// Every race with few elements, which the nearest cache holds, and with many.
template <class T, class Race> static void raceBoth(Race race) {
    for (long n : {1000, 1000000}) race(benchVector<T>(n), benchVector<T>(n), n, benchVector<Zeq64f>(2));
}
template <class T> static T larger(T a, T b) { return a > b ? a : b; }

BENCH(Sum) {
    raceBoth<Zeq32f>([](auto a, auto b, int n, Zeq64f* r) {
        race("Sum_32f fast", n, {ZEQSP(zeqsSum_32f(a, n, (Zeq32f*)r, ZEQ_HINT_FAST)), PLAIN(Zeq32f, r + a),
                                 PEER("VOLK", volk_32f_accumulator_s32f_manual((Zeq32f*)r, a, n, "a_sse"))});
        race("Sum_32f accurate", n, {ZEQSP(zeqsSum_32f(a, n, (Zeq32f*)r, ZEQ_HINT_ACCURATE)), PLAIN(Zeq64f, r + a)});
        race("StdDev_32f fast", n, {ZEQSP(zeqsStdDev_32f(a, n, (Zeq32f*)r, ZEQ_HINT_FAST)), PLAIN(Zeq32f, r + a * a),
                 PEER("VOLK", volk_32f_stddev_and_mean_32f_x2_manual((Zeq32f*)r, (Zeq32f*)r + 1, a, n, "a_sse"))});
        race("StdDev_32f accurate", n, {ZEQSP(zeqsStdDev_32f(a, n, (Zeq32f*)r, ZEQ_HINT_ACCURATE)),
                                        PLAIN(Zeq64f, r + (Zeq64f)a * a)});
    });
    raceBoth<Zeq64f>([](auto a, auto b, int n, Zeq64f* r) {
        race("Sum_64f", n, {ZEQSP(zeqsSum_64f(a, n, r)), PLAIN(Zeq64f, r + a)});
        race("StdDev_64f", n, {ZEQSP(zeqsStdDev_64f(a, n, r)), PLAIN(Zeq64f, r + a * a)});
    });
    raceBoth<Zeq16s>([](auto a, auto b, int n, Zeq64f* r) {
        race("Sum_16s32s", n, {ZEQSP(zeqsSum_16s32s_Sfs(a, n, (Zeq32s*)r, 0)), PLAIN(Zeq64s, r + a)});
        race("StdDev_16s32s", n, {ZEQSP(zeqsStdDev_16s32s_Sfs(a, n, (Zeq32s*)r, 0)), PLAIN(Zeq64s, r + a * a)});
    });
    raceBoth<Zeq32s>([](auto a, auto b, int n, Zeq64f* r) {
        race("Sum_32s", n, {ZEQSP(zeqsSum_32s_Sfs(a, n, (Zeq32s*)r, 0)), PLAIN(Zeq64s, r + a)});
    });
}

BENCH(DotProd) {
    raceBoth<Zeq32f>([](auto a, auto b, int n, Zeq64f* r) {
        race("DotProd_32f", n, {ZEQSP(zeqsDotProd_32f(a, b, n, (Zeq32f*)r)), PLAIN(Zeq32f, r + a * b),
                                PEER("VOLK", volk_32f_x2_dot_prod_32f_manual((Zeq32f*)r, a, b, n, "a_sse")),
                                PEER("OpenBLAS", *r = cblas_sdot(n, a, 1, b, 1))});
        race("DotProd_32f64f", n, {ZEQSP(zeqsDotProd_32f64f(a, b, n, r)), PLAIN(Zeq64f, r + (Zeq64f)a * b),
                                   PEER("OpenBLAS", *r = cblas_dsdot(n, a, 1, b, 1))});
        auto complexA = (Zeq32fc*)a, complexB = (Zeq32fc*)b;
        race("DotProd_32fc", n / 2, {ZEQSP(zeqsDotProd_32fc(complexA, complexB, n / 2, (Zeq32fc*)r)),
                 PEER("VOLK", volk_32fc_x2_dot_prod_32fc_manual((lv_32fc_t*)r, (lv_32fc_t*)a, (lv_32fc_t*)b, n / 2, "a_sse3")),
                 PEER("OpenBLAS", cblas_cdotu_sub(n / 2, a, 1, b, 1, (openblas_complex_float*)r))});
        race("DotProd_32f32fc", n / 2, {ZEQSP(zeqsDotProd_32f32fc(a, complexB, n / 2, (Zeq32fc*)r)),
                 PEER("VOLK", volk_32fc_32f_dot_prod_32fc_manual((lv_32fc_t*)r, (lv_32fc_t*)b, a, n / 2, "a_sse"))});
    });
    for (int n : {8, 24, 63}) {  // as filters have them
        auto a = benchVector<Zeq32f>(n + 1) + 1, b = benchVector<Zeq32f>(n), r = benchVector<Zeq32f>(1);
        race("DotProd_32f apart", n, {ZEQSP(zeqsDotProd_32f(a, b, n, r)), PLAIN(Zeq32f, r + a * b),
                                      PEER("VOLK", volk_32f_x2_dot_prod_32f_manual(r, a, b, n, "u_sse")),
                                      PEER("OpenBLAS", *r = cblas_sdot(n, a, 1, b, 1))});
    }
    raceBoth<Zeq64f>([](auto a, auto b, int n, Zeq64f* r) {
        race("DotProd_64f", n, {ZEQSP(zeqsDotProd_64f(a, b, n, r)), PLAIN(Zeq64f, r + a * b),
                                PEER("OpenBLAS", *r = cblas_ddot(n, a, 1, b, 1))});
        race("DotProd_64fc", n / 2, {ZEQSP(zeqsDotProd_64fc((Zeq64fc*)a, (Zeq64fc*)b, n / 2, (Zeq64fc*)r)),
                                     PEER("OpenBLAS", cblas_zdotu_sub(n / 2, a, 1, b, 1, (openblas_complex_double*)r))});
    });
    raceBoth<Zeq16s>([](auto a, auto b, int n, Zeq64f* r) {
        race("DotProd_16s64s", n, {ZEQSP(zeqsDotProd_16s64s(a, b, n, (Zeq64s*)r)), PLAIN(Zeq64s, r + a * b)});
        race("DotProd_16sc64sc", n / 2, {ZEQSP(zeqsDotProd_16sc64sc((Zeq16sc*)a, (Zeq16sc*)b, n / 2, (Zeq64sc*)r))});
        race("DotProd_16s16sc64sc", n / 2, {ZEQSP(zeqsDotProd_16s16sc64sc(a, (Zeq16sc*)b, n / 2, (Zeq64sc*)r))});
    });
    raceBoth<Zeq32s>([](auto a, auto b, int n, Zeq64f* r) {
        race("DotProd_32s", n, {ZEQSP(zeqsDotProd_32s_Sfs(a, b, n, (Zeq32s*)r, 20)), PLAIN(Zeq64f, r + (Zeq64f)a * b)});
    });
}

BENCH(Norm) {
    raceBoth<Zeq32f>([](auto a, auto b, int n, Zeq64f* r) {
        race("Norm_L2_32f", n, {ZEQSP(zeqsNorm_L2_32f(a, n, (Zeq32f*)r)), PLAIN(Zeq32f, r + a * a),
                                PEER("OpenBLAS", *r = cblas_snrm2(n, a, 1))});
        race("Norm_L1_32f", n, {ZEQSP(zeqsNorm_L1_32f(a, n, (Zeq32f*)r)), PLAIN(Zeq32f, r + std::abs(a)),
                                PEER("OpenBLAS", *r = cblas_sasum(n, a, 1))});
        race("Norm_Inf_32f", n, {ZEQSP(zeqsNorm_Inf_32f(a, n, (Zeq32f*)r)), PLAIN(Zeq32f, larger(std::abs(a), r)),
                                 PEER("OpenBLAS", *r = a[cblas_isamax(n, a, 1)])});
        race("NormDiff_L2_32f", n, {ZEQSP(zeqsNormDiff_L2_32f(a, b, n, (Zeq32f*)r)), PLAIN(Zeq32f, r + (a - b) * (a - b))});
        race("Norm_L1_32fc64f", n / 2, {ZEQSP(zeqsNorm_L1_32fc64f((Zeq32fc*)a, n / 2, r))});
        race("Norm_L2_32fc64f", n / 2, {ZEQSP(zeqsNorm_L2_32fc64f((Zeq32fc*)a, n / 2, r)),
                                        PEER("OpenBLAS", *r = cblas_scnrm2(n / 2, a, 1))});
    });
    raceBoth<Zeq64f>([](auto a, auto b, int n, Zeq64f* r) {
        race("Norm_L2_64f", n, {ZEQSP(zeqsNorm_L2_64f(a, n, r)), PLAIN(Zeq64f, r + a * a),
                                PEER("OpenBLAS", *r = cblas_dnrm2(n, a, 1))});
        race("Norm_L1_64f", n, {ZEQSP(zeqsNorm_L1_64f(a, n, r)), PLAIN(Zeq64f, r + std::abs(a)),
                                PEER("OpenBLAS", *r = cblas_dasum(n, a, 1))});
    });
    raceBoth<Zeq16s>([](auto a, auto b, int n, Zeq64f* r) {
        race("Norm_Inf_16s", n, {ZEQSP(zeqsNorm_Inf_16s32s_Sfs(a, n, (Zeq32s*)r, 0)), PLAIN(int, larger(std::abs(a), r))});
        race("Norm_L1_16s", n, {ZEQSP(zeqsNorm_L1_16s64s_Sfs(a, n, (Zeq64s*)r, 0)), PLAIN(Zeq64s, r + std::abs(a))});
        race("Norm_L2Sqr_16s", n, {ZEQSP(zeqsNorm_L2Sqr_16s64s_Sfs(a, n, (Zeq64s*)r, 0)), PLAIN(Zeq64s, r + a * a)});
        race("NormDiff_L2Sqr_16s", n, {ZEQSP(zeqsNormDiff_L2Sqr_16s64s_Sfs(a, b, n, (Zeq64s*)r, 0)),
                                       PLAIN(Zeq64s, r + (Zeq64s)(a - b) * (a - b))});
    });
}
