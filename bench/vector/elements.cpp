// Bitwise operations, shifts, flips, byte swaps and thresholds beside plain loops.
#include <math.h>

#include "bench.h"
#include "zeqsp.h"

namespace {

// Times operations that treat each element alone, on vectors of 1000. For real types, `against`
// allocates a source and a destination and pairs a library call with a rule applied in a loop; the
// call's lambda hides the differing argument orders. And and Flip are written out, since one reads
// its destination and the other reads backwards. Complex types go through a local helper that also
// fills the source, so that both outcomes of the limit occur.
constexpr int n = 1000;

// One call beside `dst[i] = rule(src[i])`.
template <class T, class Call, class Rule> void against(const char* job, Call call, Rule rule) {
    T *src = benchVector<T>(n), *dst = benchVector<T>(n);
    race(job, n, {{"zeqSP", [=] { call(src, dst); }}, {"plain", [=] {
        for (int i = 0; i < n; i++) dst[i] = rule(src[i]);
        written(dst);
    }}});
}

}  // namespace

BENCH(Elements) {
    Zeq16u* other = benchVector<Zeq16u>(n);
    Zeq16u* dst = benchVector<Zeq16u>(n);
    // dst is both an operand and the result, which is why the plain loop uses &=.
    race("And_16u", n, {{"zeqSP", [=] { zeqsAnd_16u(other, dst, dst, n); }}, {"plain", [=] {
        for (int i = 0; i < n; i++) dst[i] &= other[i];
        written(dst);
    }}});
    against<Zeq8u>("XorC_8u", [](auto s, auto d) { zeqsXorC_8u(s, 77, d, n); }, [](Zeq8u x) { return x ^ 77; });
    // x is widened to int before the shift, and storing keeps the low 8 bits: 200 << 3 is 1600,
    // which is stored as 64.
    against<Zeq8u>("LShiftC_8u", [](auto s, auto d) { zeqsLShiftC_8u(s, 3, d, n); }, [](Zeq8u x) { return x << 3; });
    // Shifting a negative number rounds down, not towards zero: -9 >> 3 is -2, while -9 / 8 would
    // be -1.
    against<Zeq16s>("RShiftC_16s", [](auto s, auto d) { zeqsRShiftC_16s(s, 3, d, n); },
        [](Zeq16s x) { return x >> 3; });
    against<Zeq32s>("RShiftC_32s", [](auto s, auto d) { zeqsRShiftC_32s(s, 3, d, n); },
        [](Zeq32s x) { return x >> 3; });
    against<Zeq32u>("SwapBytes_32u", [](auto s, auto d) { zeqsSwapBytes_32u(s, d, n); },
        [](Zeq32u x) { return __builtin_bswap32(x); });
    against<Zeq24u>("SwapBytes_24u", [](auto s, auto d) { zeqsSwapBytes_24u(s, d, n); },
        [](Zeq24u x) { return Zeq24u{{x.bytes[2], x.bytes[1], x.bytes[0]}}; });

    Zeq32f *a = benchVector<Zeq32f>(n), *b = benchVector<Zeq32f>(n);
    race("Flip_32f", n, {{"zeqSP", [=] { zeqsFlip_32f(a, b, n); }}, {"plain", [=] {
        for (int i = 0; i < n; i++) b[i] = a[n - 1 - i];
        written(b);
    }}});

    against<Zeq16s>("Threshold_LT_16s", [](auto s, auto d) { zeqsThreshold_LT_16s(s, d, n, 50); },
        [](Zeq16s x) { return x < 50 ? 50 : x; });
    // The comparison is false for NaN, so this rule turns NaN into 50. Swapping the branches with
    // x > 50 would let NaN through.
    against<Zeq32f>("Threshold_GT_32f", [](auto s, auto d) { zeqsThreshold_GT_32f(s, d, n, 50); },
        [](Zeq32f x) { return x < 50 ? x : 50; });
    against<Zeq64f>("Threshold_GT_64f", [](auto s, auto d) { zeqsThreshold_GT_64f(s, d, n, 50); },
        [](Zeq64f x) { return x < 50 ? x : 50; });
    // Replaces by 7, not by the level: 49 becomes 7, and 50 stays. NaN fails the comparison and
    // also becomes 7.
    against<Zeq32f>("Threshold_LTVal_32f", [](auto s, auto d) { zeqsThreshold_LTVal_32f(s, d, n, 50, 7); },
        [](Zeq32f x) { return 50 <= x ? x : 7; });
    // Keeps the sign and raises the magnitude to at least 50: 20 becomes 50, -20 becomes -50, -70
    // stays, and 0 counts as positive.
    against<Zeq32s>("Threshold_LTAbs_32s", [](auto s, auto d) { zeqsThreshold_LTAbs_32s(s, d, n, 50); },
        [](Zeq32s x) { return x >= 0 ? (x > 50 ? x : 50) : (x < -50 ? x : -50); });
    // The magnitude is raised before the division, so 0 gives 1 / 50 = 0.02 and -0 gives -0.02,
    // not an infinity.
    against<Zeq32f>("Threshold_LTInv_32f", [](auto s, auto d) { zeqsThreshold_LTInv_32f(s, d, n, 50); },
        [](Zeq32f x) { return 1 / (fabsf(x) < 50 ? copysignf(50, x) : x); });
    against<Zeq64f>("Threshold_LTInv_64f", [](auto s, auto d) { zeqsThreshold_LTInv_64f(s, d, n, 50); },
        [](Zeq64f x) { return 1 / (fabs(x) < 50 ? copysign(50, x) : x); });

    // Compares squared magnitudes with 50 * 50, so that only elements over the limit need a root.
    // 60 + 80i has m = 10000 and f = sqrt(0.25) = 0.5, which gives 30 + 40i. For 16-bit parts m is
    // an int; the cast of 2500 to the type of sqrt(m) prevents an integer division, which would
    // make f zero.
    auto limited = []<class T>(T z) {
        auto m = z.re * z.re + z.im * z.im;
        if (!(m > 2500)) return z;
        auto f = sqrt(decltype(sqrt(m))(2500) / m);
        return T{decltype(z.re)(z.re * f), decltype(z.re)(z.im * f)};
    };
    // The reciprocal is the conjugate over the squared magnitude: 3 + 4i has m = 25 and gives 0.12
    // - 0.16i.
    auto inverted = []<class T>(T z) {
        auto m = z.re * z.re + z.im * z.im;
        return T{z.re / m, -z.im / m};
    };
    // The unnamed second argument only lets T be deduced; its value is not used.
    auto complex = [=]<class T>(const char* job, T, auto call, auto rule) {
        T *src = benchVector<T>(n), *dst = benchVector<T>(n);
        // Real parts run from 0 to 99 and imaginary parts from 0 to 6, so about half of the
        // elements exceed the magnitude 50 and `limited` takes both ways.
        for (int i = 0; i < n; i++) src[i].re = i % 100, src[i].im = i % 7;
        race(job, n, {{"zeqSP", [=] { call(src, dst); }}, {"plain", [=] {
            for (int i = 0; i < n; i++) dst[i] = rule(src[i]);
            written(dst);
        }}});
    };
    complex("Threshold_GT_16sc", Zeq16sc{}, [](auto s, auto d) { zeqsThreshold_GT_16sc(s, d, n, 50); }, limited);
    complex("Threshold_GT_32fc", Zeq32fc{}, [](auto s, auto d) { zeqsThreshold_GT_32fc(s, d, n, 50); }, limited);
    complex("Threshold_GT_64fc", Zeq64fc{}, [](auto s, auto d) { zeqsThreshold_GT_64fc(s, d, n, 50); }, limited);
    // The level is 0 here to match `inverted`, which raises no magnitude.
    complex("Threshold_LTInv_32fc", Zeq32fc{}, [](auto s, auto d) { zeqsThreshold_LTInv_32fc(s, d, n, 0); }, inverted);
    complex("Threshold_LTInv_64fc", Zeq64fc{}, [](auto s, auto d) { zeqsThreshold_LTInv_64fc(s, d, n, 0); }, inverted);
}
