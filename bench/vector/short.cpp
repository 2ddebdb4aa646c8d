// Calls for a few elements, where what stands around the loop counts, beside plain loops.
#include <math.h>

#include "bench.h"
#include "zeqsp.h"

namespace {

// Times calls on 8, 16 and 64 elements. The helper takes separate source and destination types,
// and its rule also receives the old destination element, so in-place operations with two operands
// and plain conversions share one loop; rules with one operand ignore the second argument.
template <class S, class D, class Call, class Rule> void against(const char* job, int n, Call call, Rule rule) {
    S* src = benchVector<S>(n);
    D* dst = benchVector<D>(n);
    race(job, n, {{"zeqSP", [=] { call(src, dst, n); }}, {"plain", [=] {
        for (int i = 0; i < n; i++) dst[i] = rule(src[i], dst[i]);
        written(dst);
    }}});
}

}  // namespace

BENCH(ShortVectors) {
    for (int n : {8, 16, 64}) {
        against<Zeq8u, Zeq8u>("short And_8u", n, zeqsAnd_8u_I, [](Zeq8u x, Zeq8u y) { return x & y; });
        against<Zeq32f, Zeq32f>("short Add_32f", n, zeqsAdd_32f_I, [](Zeq32f x, Zeq32f y) { return x + y; });
        against<Zeq16s, Zeq16s>("short Abs_16s", n, zeqsAbs_16s, [](Zeq16s x, Zeq16s) { return x < 0 ? -x : x; });
        // The wrapper supplies the rounding mode and scale factor. ZEQ_ROUND_ZERO goes with the
        // cast in the rule, which cuts 2.7 to 2 and -2.7 to -2. The limits are tested before the
        // cast, since converting a float that int cannot hold is undefined.
        against<Zeq32f, Zeq16s>("short Convert_32f16s", n, [](auto s, auto d, int n) {
            zeqsConvert_32f16s_Sfs(s, d, n, ZEQ_ROUND_ZERO, 0);
        }, [](Zeq32f x, Zeq16s) { return x > 32767 ? 32767 : x < -32768 ? -32768 : (int)x; });
        against<Zeq32f, Zeq32f>("short Sqrt_32f", n, zeqsSqrt_32f, [](Zeq32f x, Zeq32f) { return sqrtf(x); });
    }
}
