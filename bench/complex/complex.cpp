// Complex vectors and packed spectra beside plain loops, VOLK and a copy.
#include <string.h>
#include <volk/volk.h>

#include "bench.h"
#include "zeqsp.h"

namespace {

// Counts complex elements; the races on packed spectra use 2 * n reals instead.
constexpr int n = 1000;

// Covers Zeq32fc only, so the 16-bit vectors and the packed reals below are cast where they are
// used.
lv_32fc_t* lv(Zeq32fc* p) { return reinterpret_cast<lv_32fc_t*>(p); }

}  // namespace

// The destination must be called d, because written(d) is part of the macro. Braces don't shield
// commas from the preprocessor, which is why complex assignments come in a second pair of round
// brackets.
#define PLAIN(expression) {"plain", [=] { for (int i = 0; i < n; i++) expression; written(d); }}

// The copies read and write as much as a conjugation out of place but do no arithmetic, which
// shows how much of a time is memory traffic.
BENCH(Conj) {
    auto a = benchVector<Zeq32fc>(n), d = benchVector<Zeq32fc>(n);
    auto b = benchVector<Zeq16sc>(n), e = benchVector<Zeq16sc>(n);
    race("Conj_32fc", n,
         {{"zeqSP", [=] { zeqsConj_32fc(a, d, n); }},
          PLAIN((d[i] = {a[i].re, -a[i].im})),
          {"memcpy", [=] { memcpy(d, a, n * sizeof *a); }},
          {"VOLK", [=] { volk_32fc_conjugate_32fc_manual(lv(d), lv(a), n, "a_sse3"); }}});
    // Works in place, so each run flips the signs that the last one left; the sizes of the numbers
    // stay the same.
    race("Conj_32fc_I", n, {{"zeqSP", [=] { zeqsConj_32fc_I(d, n); }}, PLAIN(d[i].im = -d[i].im)});
    race("Conj_16sc", n,
         {{"zeqSP", [=] { zeqsConj_16sc(b, e, n); }}, {"memcpy", [=] { memcpy(e, b, n * sizeof *b); }}});
    // The source is read backwards: d[0] comes from a[999] and d[999] from a[0].
    race("ConjFlip_32fc", n,
         {{"zeqSP", [=] { zeqsConjFlip_32fc(a, d, n); }},
          PLAIN((d[i] = {a[n - 1 - i].re, -a[n - 1 - i].im}))});
    // This source is passed as reals, hence the cast, while the result is complex.
    race("ConjPerm_32fc", n,
         {{"zeqSP", [=] { zeqsConjPerm_32fc((Zeq32f*)a, d, n); }},
          {"memcpy", [=] { memcpy(d, a, n * sizeof *a); }}});
}

// Splits complex vectors into separate parts and joins them again; re and im are results in the
// first two races and sources in the last.
BENCH(Parts) {
    auto a = benchVector<Zeq32fc>(n), d = benchVector<Zeq32fc>(n);
    auto b = benchVector<Zeq16sc>(n);
    auto re = benchVector<Zeq32f>(n), im = benchVector<Zeq32f>(n);
    auto re16 = benchVector<Zeq16s>(n), im16 = benchVector<Zeq16s>(n);
    race("Real_32fc", n,
         {{"zeqSP", [=] { zeqsReal_32fc(a, re, n); }},
          {"VOLK", [=] { volk_32fc_deinterleave_real_32f_manual(re, lv(a), n, "a_sse"); }}});
    race("CplxToReal_32fc", n,
         {{"zeqSP", [=] { zeqsCplxToReal_32fc(a, re, im, n); }},
          {"VOLK", [=] { volk_32fc_deinterleave_32f_x2_manual(re, im, lv(a), n, "a_sse"); }}});
    race("CplxToReal_16sc", n,
         {{"zeqSP", [=] { zeqsCplxToReal_16sc(b, re16, im16, n); }},
          {"VOLK", [=] { volk_16ic_deinterleave_16i_x2_manual(re16, im16, (lv_16sc_t*)b, n, "a_ssse3"); }}});
    race("RealToCplx_32f", n,
         {{"zeqSP", [=] { zeqsRealToCplx_32f(re, im, d, n); }},
          PLAIN((d[i] = {re[i], im[i]})),
          {"VOLK", [=] { volk_32f_x2_interleave_32fc_manual(lv(d), re, im, n, "a_sse"); }}});
}

BENCH(Products) {
    auto a = benchVector<Zeq32f>(2 * n), b = benchVector<Zeq32f>(2 * n), d = benchVector<Zeq32f>(2 * n);
    // Multiplies pairs of neighbouring reals as complex numbers, beginning at `first`. From 2 the
    // pairs are (2, 3) to (1998, 1999), leaving elements 0 and 1 alone; from 1 they are (1, 2) to
    // (1997, 1998), leaving 0 and 1999 alone.
    auto plain = [=](int first) {
        for (int i = first; i < 2 * n - 1; i += 2) {
            // Both parts are computed before either is stored, so the result would hold even with
            // d equal to a or b.
            Zeq32f re = a[i] * b[i] - a[i + 1] * b[i + 1], im = a[i] * b[i + 1] + a[i + 1] * b[i];
            d[i] = re, d[i + 1] = im;
        }
        written(d);
    };
    race("MulPerm_32f", 2 * n,
         {{"zeqSP", [=] { zeqsMulPerm_32f(a, b, d, 2 * n); }},
          {"plain", [=] { plain(2); }},
          {"VOLK", [=] {
               // VOLK gets n complex elements for the same 2 * n reals and multiplies every pair
               // as complex, the first one too.
               volk_32fc_x2_multiply_32fc_manual(lv((Zeq32fc*)d), lv((Zeq32fc*)a), lv((Zeq32fc*)b), n,
                                                 "a_sse3");
           }}});
    race("MulPack_32f", 2 * n,
         {{"zeqSP", [=] { zeqsMulPack_32f(a, b, d, 2 * n); }}, {"plain", [=] { plain(1); }}});
}

BENCH(PowerSpectr) {
    auto z = benchVector<Zeq32fc>(n);
    auto z64 = benchVector<Zeq64fc>(n);
    auto z16 = benchVector<Zeq16sc>(n);
    {
        // Each block has its own d of the result's type, since PLAIN knows the destination only by
        // that name.
        auto d = benchVector<Zeq32f>(n);
        race("PowerSpectr_32fc", n,
             {{"zeqSP", [=] { zeqsPowerSpectr_32fc(z, d, n); }},
              PLAIN(d[i] = z[i].re * z[i].re + z[i].im * z[i].im),
              {"VOLK", [=] { volk_32fc_magnitude_squared_32f_manual(d, lv(z), n, "a_sse3"); }}});
        race("PowerSpectr_16sc32f", n,
             {{"zeqSP", [=] { zeqsPowerSpectr_16sc32f(z16, d, n); }},
              PLAIN(d[i] = z16[i].re * z16[i].re + z16[i].im * z16[i].im)});
    }
    {
        auto d = benchVector<Zeq64f>(n);
        race("PowerSpectr_64fc", n,
             {{"zeqSP", [=] { zeqsPowerSpectr_64fc(z64, d, n); }},
              PLAIN(d[i] = z64[i].re * z64[i].re + z64[i].im * z64[i].im)});
    }
    auto d = benchVector<Zeq16s>(n);
    // The plain loop shifts without rounding or clamping. The parts from benchVector are at most
    // 99 and 100, so the sum is at most 19801 and the result 1237, well inside 16 bits.
    race("PowerSpectr_16sc_Sfs", n,
         {{"zeqSP", [=] { zeqsPowerSpectr_16sc_Sfs(z16, d, n, 4); }},
          PLAIN(d[i] = (z16[i].re * z16[i].re + z16[i].im * z16[i].im) >> 4)});
}
