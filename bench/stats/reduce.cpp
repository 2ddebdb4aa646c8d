// Vectors reduced to a value, beside plain loops, VOLK and OpenBLAS.
#include <cblas.h>
#include <volk/volk.h>

#include <cmath>

#include "bench.h"
#include "zeqsp.h"

// Whatever a function gives.
union Result {
    Zeq32f f;
    Zeq64f d;
    Zeq32s i;
    Zeq64s l;
    Zeq32fc fc;
    Zeq64fc dc;
    Zeq64sc lc;
};

// A loop of its own, so that the compiler knows as much of it as in any caller's function.
template <class R, class S, class Step>
__attribute__((noinline)) static R loop(R r, const S* a, const S* b, long n, Step step) {
    for (long i = 0; i < n; i++) r = step(r, a[i], b[i]);
    return r;
}

// Races over vectors a and b with n elements, few that the nearest cache holds or many; `sum` is the plain
// loop's running result, of the member's type.
#define ZEQSP(...) {"zeqSP", [=] { __VA_ARGS__; }}
#define PEER(name, ...) {name, [=] { __VA_ARGS__; }}
#define PLAIN(member, ...) {"plain", [=] {                                                \
    r->member = loop(decltype(r->member)(), a, b, n, [](auto sum, auto a, auto b) {       \
        return (void)b, decltype(sum)(__VA_ARGS__);                                       \
    });                                                                                   \
    written(r); }}
template <class T, class Race> static void raceBoth(Race race) {
    for (int n : {1000, 1000000})
        race(benchVector<T>(n), benchVector<T>(n), n, (Result*)benchMemory(sizeof(Result)));
}

static Zeq32f larger(Zeq32f a, Zeq32f b) { return a > b ? a : b; }

BENCH(Sum) {
    raceBoth<Zeq32f>([](auto a, auto b, int n, Result* r) {
        race("Sum_32f fast", n, {ZEQSP(zeqsSum_32f(a, n, &r->f, ZEQ_HINT_FAST)), PLAIN(f, sum + a),
                                 PEER("VOLK", volk_32f_accumulator_s32f_manual(&r->f, a, n, "a_sse"))});
        race("Sum_32f accurate", n, {ZEQSP(zeqsSum_32f(a, n, &r->f, ZEQ_HINT_ACCURATE)), PLAIN(d, sum + a)});
        race("StdDev_32f fast", n, {
            ZEQSP(zeqsStdDev_32f(a, n, &r->f, ZEQ_HINT_FAST)), PLAIN(f, sum + a * a),
            PEER("VOLK", volk_32f_stddev_and_mean_32f_x2_manual(&r->fc.re, &r->fc.im, a, n, "a_sse"))});
        race("StdDev_32f accurate", n, {ZEQSP(zeqsStdDev_32f(a, n, &r->f, ZEQ_HINT_ACCURATE)),
                                        PLAIN(d, sum + (Zeq64f)a * a)});
    });
    raceBoth<Zeq64f>([](auto a, auto b, int n, Result* r) {
        race("Sum_64f", n, {ZEQSP(zeqsSum_64f(a, n, &r->d)), PLAIN(d, sum + a)});
        race("StdDev_64f", n, {ZEQSP(zeqsStdDev_64f(a, n, &r->d)), PLAIN(d, sum + a * a)});
    });
    raceBoth<Zeq16s>([](auto a, auto b, int n, Result* r) {
        race("Sum_16s32s", n, {ZEQSP(zeqsSum_16s32s_Sfs(a, n, &r->i, 0)), PLAIN(l, sum + a)});
        race("StdDev_16s32s", n, {ZEQSP(zeqsStdDev_16s32s_Sfs(a, n, &r->i, 0)), PLAIN(l, sum + a * a)});
    });
    raceBoth<Zeq32s>([](auto a, auto b, int n, Result* r) {
        race("Sum_32s", n, {ZEQSP(zeqsSum_32s_Sfs(a, n, &r->i, 0)), PLAIN(l, sum + a)});
    });
}

BENCH(DotProd) {
    raceBoth<Zeq32f>([](auto a, auto b, int n, Result* r) {
        race("DotProd_32f", n, {ZEQSP(zeqsDotProd_32f(a, b, n, &r->f)), PLAIN(f, sum + a * b),
                                PEER("VOLK", volk_32f_x2_dot_prod_32f_manual(&r->f, a, b, n, "a_sse")),
                                PEER("OpenBLAS", r->f = cblas_sdot(n, a, 1, b, 1))});
        race("DotProd_32f64f", n, {ZEQSP(zeqsDotProd_32f64f(a, b, n, &r->d)), PLAIN(d, sum + (Zeq64f)a * b)});
        auto x = (lv_32fc_t*)a, y = (lv_32fc_t*)b, z = (lv_32fc_t*)r;
        race("DotProd_32fc", n / 2, {
            ZEQSP(zeqsDotProd_32fc((Zeq32fc*)a, (Zeq32fc*)b, n / 2, &r->fc)),
            PEER("VOLK", volk_32fc_x2_dot_prod_32fc_manual(z, x, y, n / 2, "a_sse3")),
            PEER("OpenBLAS", cblas_cdotu_sub(n / 2, a, 1, b, 1, (openblas_complex_float*)r))});
        race("DotProd_32f32fc", n / 2, {
            ZEQSP(zeqsDotProd_32f32fc(a, (Zeq32fc*)b, n / 2, &r->fc)),
            PEER("VOLK", volk_32fc_32f_dot_prod_32fc_manual(z, y, a, n / 2, "a_sse"))});
    });
    for (int n : {8, 24, 63}) {  // as filters have them
        auto a = benchVector<Zeq32f>(n + 1) + 1, b = benchVector<Zeq32f>(n);
        auto r = (Result*)benchMemory(sizeof(Result));
        race("DotProd_32f apart", n, {ZEQSP(zeqsDotProd_32f(a, b, n, &r->f)), PLAIN(f, sum + a * b),
                                      PEER("VOLK", volk_32f_x2_dot_prod_32f_manual(&r->f, a, b, n, "u_sse")),
                                      PEER("OpenBLAS", r->f = cblas_sdot(n, a, 1, b, 1))});
    }
    raceBoth<Zeq64f>([](auto a, auto b, int n, Result* r) {
        race("DotProd_64f", n, {ZEQSP(zeqsDotProd_64f(a, b, n, &r->d)), PLAIN(d, sum + a * b),
                                PEER("OpenBLAS", r->d = cblas_ddot(n, a, 1, b, 1))});
        race("DotProd_64fc", n / 2, {
            ZEQSP(zeqsDotProd_64fc((Zeq64fc*)a, (Zeq64fc*)b, n / 2, &r->dc)),
            PEER("OpenBLAS", cblas_zdotu_sub(n / 2, a, 1, b, 1, (openblas_complex_double*)r))});
    });
    raceBoth<Zeq16s>([](auto a, auto b, int n, Result* r) {
        race("DotProd_16s64s", n, {ZEQSP(zeqsDotProd_16s64s(a, b, n, &r->l)), PLAIN(l, sum + a * b)});
    });
    raceBoth<Zeq32s>([](auto a, auto b, int n, Result* r) {
        race("DotProd_32s", n, {ZEQSP(zeqsDotProd_32s_Sfs(a, b, n, &r->i, 20)), PLAIN(d, sum + (Zeq64f)a * b)});
    });
}

BENCH(Norm) {
    raceBoth<Zeq32f>([](auto a, auto b, int n, Result* r) {
        race("Norm_L2_32f", n, {ZEQSP(zeqsNorm_L2_32f(a, n, &r->f)), PLAIN(f, sum + a * a),
                                PEER("OpenBLAS", r->f = cblas_snrm2(n, a, 1))});
        race("Norm_L1_32f", n, {ZEQSP(zeqsNorm_L1_32f(a, n, &r->f)), PLAIN(f, sum + std::abs(a)),
                                PEER("OpenBLAS", r->f = cblas_sasum(n, a, 1))});
        race("Norm_Inf_32f", n, {ZEQSP(zeqsNorm_Inf_32f(a, n, &r->f)), PLAIN(f, larger(std::abs(a), sum)),
                                 PEER("OpenBLAS", r->f = a[cblas_isamax(n, a, 1)])});
        race("NormDiff_L2_32f", n, {ZEQSP(zeqsNormDiff_L2_32f(a, b, n, &r->f)), PLAIN(f, sum + (a - b) * (a - b))});
        race("Norm_L2_32fc64f", n / 2, {ZEQSP(zeqsNorm_L2_32fc64f((Zeq32fc*)a, n / 2, &r->d)),
                                        PEER("OpenBLAS", r->d = cblas_scnrm2(n / 2, a, 1))});
    });
    raceBoth<Zeq64f>([](auto a, auto b, int n, Result* r) {
        race("Norm_L2_64f", n, {ZEQSP(zeqsNorm_L2_64f(a, n, &r->d)), PLAIN(d, sum + a * a),
                                PEER("OpenBLAS", r->d = cblas_dnrm2(n, a, 1))});
        race("Norm_L1_64f", n, {ZEQSP(zeqsNorm_L1_64f(a, n, &r->d)), PLAIN(d, sum + std::abs(a)),
                                PEER("OpenBLAS", r->d = cblas_dasum(n, a, 1))});
    });
    raceBoth<Zeq16s>([](auto a, auto b, int n, Result* r) {
        race("Norm_Inf_16s", n, {ZEQSP(zeqsNorm_Inf_16s32s_Sfs(a, n, &r->i, 0)),
                                 PLAIN(i, std::abs(a) > sum ? std::abs(a) : sum)});
        race("Norm_L1_16s", n, {ZEQSP(zeqsNorm_L1_16s64s_Sfs(a, n, &r->l, 0)), PLAIN(l, sum + std::abs(a))});
        race("Norm_L2Sqr_16s", n, {ZEQSP(zeqsNorm_L2Sqr_16s64s_Sfs(a, n, &r->l, 0)), PLAIN(l, sum + a * a)});
        race("NormDiff_L2Sqr_16s", n, {ZEQSP(zeqsNormDiff_L2Sqr_16s64s_Sfs(a, b, n, &r->l, 0)),
                                       PLAIN(l, sum + (Zeq64s)(a - b) * (a - b))});
    });
}
