// Integer forms beside the loop that one would write.
#include <math.h>

#include <algorithm>

#include "bench.h"
#include "zeqsp.h"

// Times integer functions with a scale factor, sums of logarithms and complex square roots against
// plain loops. Each of the three helpers allocates its vectors and hands `race` a library call and
// a loop over the same input; the benchmarks below them choose types, functions and scale factors.
template <class S, class D> void raceIntegers(const char* name, auto call, int scaleFactor, double (*rule)(double)) {
    constexpr int n = 1000;
    S* x = benchVector<S>(n);
    D* y = benchVector<D>(n);
    // Adding 1 keeps inputs above 0, where the logarithm is finite. Bytes reach at most 127; wider
    // types are multiplied by up to 199, so at most 126 * 199 + 1 = 25075, which fits 16 bits.
    for (int i = 0; i < n; i++) x[i] = i * 32 % 127 * (sizeof(S) > 1 ? i / 5 : 1) + 1;
    // A result is multiplied by 2^-scaleFactor: with -6, the root of 100 becomes 10 * 64 = 640;
    // with 4, e^5 = 148.4 becomes 9.28, stored as 9.
    double factor = ldexp(1, -scaleFactor), most = std::numeric_limits<D>::max();
    race(name, n, {{"zeqSP", [=] { call(x, y, n, scaleFactor); }}, {"plain", [=] {
        // The cap comes before the conversion to D, since e^1000 is infinite as a double and
        // converting that is undefined. No lower cap is needed: for inputs from 1 on, none of
        // these rules is negative.
        for (int i = 0; i < n; i++) y[i] = std::min(rint(rule(x[i]) * factor), most);
        written(y);
    }}});
}

BENCH(Integers) {
    raceIntegers<Zeq8u, Zeq8u>("Sqrt_8u", zeqsSqrt_8u_Sfs, 0, sqrt);
    raceIntegers<Zeq16s, Zeq16s>("Sqrt_16s", zeqsSqrt_16s_Sfs, 0, sqrt);
    raceIntegers<Zeq16s, Zeq16s>("Sqrt_16s factor -6", zeqsSqrt_16s_Sfs, -6, sqrt);
    raceIntegers<Zeq32s, Zeq16s>("Sqrt_32s16s", zeqsSqrt_32s16s_Sfs, 0, sqrt);
    raceIntegers<Zeq32s, Zeq16s>("Cubrt_32s16s", zeqsCubrt_32s16s_Sfs, 0, cbrt);
    raceIntegers<Zeq16s, Zeq16s>("Exp_16s", zeqsExp_16s_Sfs, 4, exp);
    raceIntegers<Zeq32s, Zeq32s>("Exp_32s", zeqsExp_32s_Sfs, 4, exp);
    raceIntegers<Zeq16s, Zeq16s>("Ln_16s", zeqsLn_16s_Sfs, -8, log);
    raceIntegers<Zeq32s, Zeq32s>("Ln_32s", zeqsLn_32s_Sfs, -8, log);
    raceIntegers<Zeq32s, Zeq32s>("Ln_32s factor 0", zeqsLn_32s_Sfs, 0, log);
}

// A sum of logarithms, which the plain loop takes one by one.
template <class S, class D> void raceSumLn(const char* name, auto call) {
    constexpr int n = 1000;
    S* x = benchVector<S>(n);
    D* sum = benchVector<D>(1);
    race(name, n, {{"zeqSP", [=] { call(x, n, sum); }}, {"plain", [=] {
        // Adds in double even where D is float, so the sum is rounded to D only once, at the end.
        double s = 0;
        for (int i = 0; i < n; i++) s += log(x[i]);
        *sum = s;
        written(sum);
    }}});
}
BENCH(SumLn) {
    raceSumLn<Zeq16s, float>("SumLn_16s32f", zeqsSumLn_16s32f);
    raceSumLn<float, float>("SumLn_32f", zeqsSumLn_32f);
    raceSumLn<double, double>("SumLn_64f", zeqsSumLn_64f);
}

// Complex square roots, as one would write them.
template <class C, class T> void raceComplexRoot(const char* name, auto call) {
    constexpr int n = 1000;
    C *z = benchVector<C>(n), *root = benchVector<C>(n);
    race(name, n, {{"zeqSP", [=] { call(z, root, n); }}, {"plain", [=] {
        for (int i = 0; i < n; i++) {
            // Adding |x| instead of x avoids cancellation when x is negative; w is then the larger
            // part of the root and u the other. For -3 + 4i, the magnitude is 5, w = sqrt(4) = 2
            // and u = 4 / 4 = 1.
            T x = z[i].re, y = z[i].im, w = std::sqrt((std::fabs(x) + std::sqrt(x * x + y * y)) / 2), u = y / (2 * w);
            // For negative x the parts trade places, and the imaginary one takes the sign of y: -3
            // + 4i gives 1 + 2i. The real part is not negative either way.
            root[i].re = x >= 0 ? w : std::fabs(u), root[i].im = x >= 0 ? u : y < 0 ? -w : w;
        }
        written(root);
    }}});
}
BENCH(ComplexRoot) {
    raceComplexRoot<Zeq32fc, float>("Sqrt_32fc", zeqsSqrt_32fc);
    raceComplexRoot<Zeq64fc, double>("Sqrt_64fc", zeqsSqrt_64fc);
    raceComplexRoot<Zeq16sc, Zeq16s>("Sqrt_16sc", [](auto z, auto root, int n) { zeqsSqrt_16sc_Sfs(z, root, n, 0); });
}
