// Products, quotients and squares beside plain loops and VOLK.
#include <volk/volk.h>

#include <limits>

#include "bench.h"
#include "zeqsp.h"

#pragma GCC diagnostic ignored "-Wdeprecated-declarations"      // of VOLK 3, whose new names VOLK 2 lacks

// Both the calls and the loops in PLAIN use this length, so every vector made here has n elements.
constexpr int n = 1000;

// Needs a destination named d in scope, which written() then marks as used. It takes one macro
// argument, so an expression with a comma outside round brackets must be put in brackets of its
// own.
#define PLAIN(expression) {"plain", [=] { for (int i = 0; i < n; i++) expression; written(d); }}

// Works because both types are a float real part followed by a float imaginary part.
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

// T is deduced from both arguments, or from the first alone when the second is a braced list, as
// in the complex division below.
template <class T> static T times(T a, T b) {
    return {a.re * b.re - a.im * b.im, a.im * b.re + a.re * b.im};
}

BENCH(MulComplexFloat) {
    auto a = benchVector<Zeq32fc>(n), b = benchVector<Zeq32fc>(n), d = benchVector<Zeq32fc>(n);
    Zeq32fc c = {1.5f, -0.5f};
    race("Mul_32fc", n, {{"zeqSP", [=] { zeqsMul_32fc(a, b, d, n); }}, PLAIN(d[i] = times(a[i], b[i])),
        {"VOLK", [=] { volk_32fc_x2_multiply_32fc_manual(lv(d), lv(a), lv(b), n, "a_sse3"); }}});
    // The VOLK runner repeats the value of c as a literal, so the two must change together.
    race("MulC_32fc", n, {{"zeqSP", [=] { zeqsMulC_32fc(a, c, d, n); }}, PLAIN(d[i] = times(a[i], c)),
        {"VOLK", [=] { volk_32fc_s32fc_multiply_32fc_manual(lv(d), lv(a), {1.5f, -0.5f}, n, "a_sse3"); }}});
    // VOLK squares here by multiplying a by itself.
    race("Sqr_32fc", n, {{"zeqSP", [=] { zeqsSqr_32fc(a, d, n); }}, PLAIN(d[i] = times(a[i], a[i])),
        {"VOLK", [=] { volk_32fc_x2_multiply_32fc_manual(lv(d), lv(a), lv(a), n, "a_sse3"); }}});
}

BENCH(MulComplexDouble) {
    auto a = benchVector<Zeq64fc>(n), b = benchVector<Zeq64fc>(n), d = benchVector<Zeq64fc>(n);
    Zeq64fc c = {1.5, -0.5};
    race("Mul_64fc", n, {{"zeqSP", [=] { zeqsMul_64fc(a, b, d, n); }}, PLAIN(d[i] = times(a[i], b[i]))});
    race("MulC_64fc", n, {{"zeqSP", [=] { zeqsMulC_64fc(a, c, d, n); }}, PLAIN(d[i] = times(a[i], c))});
    race("Sqr_64fc", n, {{"zeqSP", [=] { zeqsSqr_64fc(a, d, n); }}, PLAIN(d[i] = times(a[i], a[i]))});
}

// An exact product, shifted, rounded to nearest (halves to even) and saturated, as a plain loop does it.
template <class D, class E> static D scaled(E exact, int shift) {
    // Shift 0 is left out because it would shift by -1. With shift 5, 48 (1.5) gives (48 + 15 + 1)
    // >> 5 = 2 and 80 (2.5) gives (80 + 15 + 0) >> 5 = 2.
    if (shift) exact = (exact + ((E(1) << (shift - 1)) - 1 + (exact >> shift & 1))) >> shift;
    constexpr E least = std::numeric_limits<D>::min(), most = std::numeric_limits<D>::max();
    // The clamp follows the rounding, which can itself step over the limit: in 8u with shift 5,
    // 8176 (255.5) rounds to 256 and is brought back to 255.
    return exact < least ? least : exact > most ? most : exact;
}
// E has to be named by the caller, since it can't be deduced from the arguments.
template <class T, class E> static T scaledTimes(T a, T b, int shift) {
    using Part = decltype(T::re);
    // The casts widen each factor before it is multiplied. Four 16-bit parts of -32768 make an
    // imaginary part of 2^30 + 2^30 = 2^31, one more than int holds, so even Mul_16sc is raced
    // with a 64-bit E.
    return {scaled<Part>(E(a.re) * b.re - E(a.im) * b.im, shift), scaled<Part>(E(a.re) * b.im + E(a.im) * b.re, shift)};
}

BENCH(MulInteger) {
    // Shift 0 runs scaled() without its rounding step, and shift 5 with it.
    for (int shift : {0, 5}) {
        // The unnamed arguments only carry types: T is the element and E the type that the exact
        // product is formed in.
        auto real = [=]<class T, class E>(const char* job, T, E, auto mul) {
            auto a = benchVector<T>(n), b = benchVector<T>(n), d = benchVector<T>(n);
            race(job + std::string(shift ? " scaled" : ""), n,
                 {{"zeqSP", [=] { mul(a, b, d, n, shift); }}, PLAIN(d[i] = (scaled<T, E>(E(a[i]) * b[i], shift)))});
        };
        real("Mul_8u", Zeq8u{}, 0, zeqsMul_8u_Sfs);
        real("Mul_16s", Zeq16s{}, 0, zeqsMul_16s_Sfs);
        // 65535 * 65535 = 4294836225 is too large for int but fits in unsigned, even with the
        // rounding added, hence 0u.
        real("Mul_16u", Zeq16u{}, 0u, zeqsMul_16u_Sfs);
        real("Mul_32s", Zeq32s{}, 0ll, zeqsMul_32s_Sfs);
        auto complex = [=]<class T, class E>(const char* job, T, E, auto mul) {
            auto a = benchVector<T>(n), b = benchVector<T>(n), d = benchVector<T>(n);
            // The extra brackets around scaledTimes keep the comma between its template arguments
            // from splitting the macro argument.
            race(job + std::string(shift ? " scaled" : ""), n,
                 {{"zeqSP", [=] { mul(a, b, d, n, shift); }}, PLAIN(d[i] = (scaledTimes<T, E>(a[i], b[i], shift)))});
        };
        complex("Mul_16sc", Zeq16sc{}, 0ll, zeqsMul_16sc_Sfs);
        complex("Mul_32sc", Zeq32sc{}, 0ll, zeqsMul_32sc_Sfs);
    }
}

BENCH(Div) {
    // div is called with three pointers only; the lambdas passed below supply the length and, for
    // 16s, a scale factor of 0.
    auto real = []<class T>(const char* job, T, auto div) {
        auto a = benchVector<T>(n), b = benchVector<T>(n), d = benchVector<T>(n);
        // The first source is the divisor. benchVector fills it with 1 to 100, so the integer loop
        // never divides by zero.
        race(job, n, {{"zeqSP", [=] { div(a, b, d); }}, PLAIN(d[i] = b[i] / a[i])});
    };
    real("Div_32f", Zeq32f{}, [](auto a, auto b, auto d) { zeqsDiv_32f(a, b, d, n); });
    real("Div_64f", Zeq64f{}, [](auto a, auto b, auto d) { zeqsDiv_64f(a, b, d, n); });
    real("Div_16s", Zeq16s{}, [](auto a, auto b, auto d) { zeqsDiv_16s_Sfs(a, b, d, n, 0); });
    // Here div takes the length too, so the library functions can be passed as they are.
    auto complex = []<class T>(const char* job, T, auto div) {
        auto a = benchVector<T>(n), b = benchVector<T>(n), d = benchVector<T>(n);
        // Multiplies b by the conjugate of a, then divides both parts by the squared size of a.
        // For a = b = 1 + 2i the product is 5 + 0i, and dividing by 1 + 4 gives 1. The real parts
        // from benchVector are at least 1, so the divisor is never zero.
        race(job, n, {{"zeqSP", [=] { div(a, b, d, n); }}, PLAIN(
            (d[i] = times(b[i], {a[i].re, -a[i].im}), d[i].re /= a[i].re * a[i].re + a[i].im * a[i].im,
             d[i].im /= a[i].re * a[i].re + a[i].im * a[i].im))});
    };
    complex("Div_32fc", Zeq32fc{}, zeqsDiv_32fc);
    complex("Div_64fc", Zeq64fc{}, zeqsDiv_64fc);
}
