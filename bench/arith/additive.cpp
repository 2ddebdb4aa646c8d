// Sums and differences beside plain loops and VOLK.
#include <volk/volk.h>

#include <limits>

#include "bench.h"
#include "zeqsp.h"

// Vectors here have n elements and loop() runs over all n, so a runner that starts at a + 1 has to
// stop after n - 1.
constexpr int n = 1000;

// A loop of its own, so that the compiler knows as much of it as in any caller's function.
template <class T, class S, class Rule>
__attribute__((noinline)) static void loop(T* d, const S* a, const S* b, Rule rule) {
    // The old d[i] goes to the rule as well, so the same loop serves plain sums and the products
    // that accumulate, such as a * b + d.
    for (int i = 0; i < n; i++) d[i] = rule(a[i], b[i], d[i]);
}
// Outside the inner lambda a, b and d are the pointers in scope at the point of use; inside it the
// same names are single elements. The macro is variadic because a rule may hold commas, as in
// down<Zeq16s, int>(...). The casts to void quiet warnings for rules that ignore b or d.
#define PLAIN(...) {"plain", [=] {                                                            \
    loop(d, a, b, [=](auto a, auto b, auto d) { (void)d, (void)b; return __VA_ARGS__; }); }}

// The rule of scaling as such a loop has it, in integers that hold the exact result.
template <class T, class Exact> static inline T saturated(Exact x) {
    // The limits are held as Exact, so the comparison happens before any narrowing: for 8u, 300
    // becomes 255 and -5 becomes 0.
    constexpr Exact from = std::numeric_limits<T>::lowest(), to = std::numeric_limits<T>::max();
    return x < from ? from : x > to ? to : x;
}
template <class T, class Exact> static inline T down(Exact x, int factor) {
    // Adds half a unit less one, plus the lowest bit of the floored quotient, so that only ties
    // next to an odd quotient go up. With factor 3, 12 (1.5) gives (12 + 3 + 1) >> 3 = 2, and 20
    // (2.5) gives (20 + 3 + 0) >> 3 = 2. The factor must be at least 1, or the shift by factor - 1
    // is undefined.
    return saturated<T, Exact>((x + ((Exact)1 << (factor - 1)) - 1 + ((x >> factor) & 1)) >> factor);
}

// The same for sums that no integer holds, from their half and the bit which that has lost.
static inline Zeq64s sumDown(Zeq64s a, Zeq64s b, int factor) {
    // Common bits plus half the differing ones give the floored half of a + b without overflow.
    // The factor must be at least 2, because tie shifts by factor - 2.
    Zeq64s half = (a & b) + ((a ^ b) >> 1), floor = half >> (factor - 1), tie = 1ll << (factor - 2);
    // The remainder rounds up when it is above the tie, or equal to it while floor is odd or the
    // lost bit was set. With factor 3, 10 + 10 has half 10, floor 2, remainder 2 and tie 2, and
    // stays 2; 10 + 11 has the same values but a lost bit, so it becomes 3. No clamp is needed,
    // since an eighth of the sum fits again.
    return floor + ((half & (2 * tie - 1)) > tie - ((floor | (a ^ b)) & 1));
}

// Lets raceIntegers be written once for all element types. The initialisers go by position, and
// add and sub have the same type, so swapping them would still compile.
template <class T> struct Functions {
    // The last two arguments are the length and the scale factor: a positive factor divides by
    // that power of two, a negative one multiplies.
    ZeqStatus (ZEQCALL *add)(const T*, const T*, T*, int, int);
    ZeqStatus (ZEQCALL *sub)(const T*, const T*, T*, int, int);
    ZeqStatus (ZEQCALL *addC)(const T*, T, T*, int, int);
};

// Being volatile, these are read at run time, so the shift counts of the plain loops are not
// constants to the compiler.
static volatile int three = 3, one = 1;

// Exact is named by the caller, while T follows from f. Exact must hold a sum shifted left by 3
// bits.
template <class Exact, class T> static void raceIntegers(std::string type, Functions<T> f) {
    auto a = benchVector<T>(n), b = benchVector<T>(n), d = benchVector<T>(n);
    // Copied once into ordinary variables, so that the loops don't read a volatile for each
    // element.
    int s = three, s1 = one;
    auto add = [=](int factor) { return Runner{"zeqSP", [=] { f.add(a, b, d, n, factor); }}; };
    // The cast comes before the addition; for 32s the sum could otherwise overflow int.
    race("Add_" + type, n, {add(0), PLAIN(saturated<T>((Exact)a + b))});
    race("Add_" + type + " scale 1", n, {add(1), PLAIN(down<T>((Exact)a + b, s1))});
    race("Add_" + type + " scale 3", n, {add(3), PLAIN(down<T>((Exact)a + b, s))});
    // A negative factor shifts left before the clamp: in 8u, 20 + 20 becomes 320 and saturates to
    // 255.
    race("Add_" + type + " scale -3", n, {add(-3), PLAIN(saturated<T>(((Exact)a + b) << s))});
    // The first source is taken from the second, b - a, in the signed Exact, so an unsigned type
    // can go below zero and be clamped to 0.
    race("Sub_" + type + " scale 3", n, {{"zeqSP", [=] { f.sub(a, b, d, n, 3); }},
                                         PLAIN(down<T>((Exact)b - a, s))});
    race("AddC_" + type + " scale 3", n, {{"zeqSP", [=] { f.addC(a, 77, d, n, 3); }},
                                          PLAIN(down<T>((Exact)a + 77, s))});
}

BENCH(AddIntegers) {
    raceIntegers<int>("8u", Functions<Zeq8u>{zeqsAdd_8u_Sfs, zeqsSub_8u_Sfs, zeqsAddC_8u_Sfs});
    raceIntegers<int>("16u", Functions<Zeq16u>{zeqsAdd_16u_Sfs, zeqsSub_16u_Sfs, zeqsAddC_16u_Sfs});
    raceIntegers<int>("16s", Functions<Zeq16s>{zeqsAdd_16s_Sfs, zeqsSub_16s_Sfs, zeqsAddC_16s_Sfs});
    // A sum of two 32-bit numbers needs 33 bits, hence the 64-bit Exact here, where int is enough
    // for the narrower types.
    raceIntegers<Zeq64s>("32s", Functions<Zeq32s>{zeqsAdd_32s_Sfs, zeqsSub_32s_Sfs, zeqsAddC_32s_Sfs});
    auto a = benchVector<Zeq64s>(n), b = benchVector<Zeq64s>(n), d = benchVector<Zeq64s>(n);
    int s = three;
    race("Add_64s scale 3", n, {{"zeqSP", [=] { zeqsAdd_64s_Sfs(a, b, d, n, 3); }}, PLAIN(sumDown(a, b, s))});
}

BENCH(AddFloats) {
    auto a = benchVector<Zeq32f>(n), b = benchVector<Zeq32f>(n), d = benchVector<Zeq32f>(n);
    // The _manual call pins VOLK to the named kernel, while the call without it lets VOLK choose
    // for the machine at hand. Kernels with a_ need aligned pointers, which benchVector gives.
    race("Add_32f", n, {{"zeqSP", [=] { zeqsAdd_32f(a, b, d, n); }}, PLAIN(a + b),
                        {"VOLK", [=] { volk_32f_x2_add_32f_manual(d, a, b, n, "a_sse"); }},
                        {"VOLK's best", [=] { volk_32f_x2_add_32f(d, a, b, n); }}});
    // a + 1 lies 4 bytes past the boundary, so VOLK needs its u_ kernel here.
    race("Add_32f unaligned", n - 1, {{"zeqSP", [=] { zeqsAdd_32f(a + 1, b, d, n - 1); }},
                                      {"VOLK", [=] { volk_32f_x2_add_32f_manual(d, a + 1, b, n - 1, "u_sse"); }}});
    // VOLK takes the minuend first, so b and a change places to give the same b - a.
    race("Sub_32f", n, {{"zeqSP", [=] { zeqsSub_32f(a, b, d, n); }}, PLAIN(b - a),
                        {"VOLK", [=] { volk_32f_x2_subtract_32f_manual(d, b, a, n, "a_sse"); }}});
    race("AddC_32f", n, {{"zeqSP", [=] { zeqsAddC_32f(a, 1.5f, d, n); }}, PLAIN(a + 1.5f),
                         {"VOLK", [=] { volk_32f_s32f_add_32f_manual(d, a, 1.5f, n, "a_sse"); }}});
    // Both runners add to the same d, which nothing here resets, so its values depend on the runs
    // before.
    race("AddProduct_32f", n, {{"zeqSP", [=] { zeqsAddProduct_32f(a, b, d, n); }}, PLAIN(a * b + d)});
    race("AddProductC_32f", n, {{"zeqSP", [=] { zeqsAddProductC_32f(a, 0.5f, d, n); }}, PLAIN(a * 0.5f + d)});
}

BENCH(AddDoubles) {
    auto a = benchVector<Zeq64f>(n), b = benchVector<Zeq64f>(n), d = benchVector<Zeq64f>(n);
    race("Add_64f", n, {{"zeqSP", [=] { zeqsAdd_64f(a, b, d, n); }}, PLAIN(a + b),
                        {"VOLK", [=] { volk_64f_x2_add_64f_manual(d, a, b, n, "a_sse2"); }},
                        {"VOLK's best", [=] { volk_64f_x2_add_64f(d, a, b, n); }}});
    race("AddProduct_64f", n, {{"zeqSP", [=] { zeqsAddProduct_64f(a, b, d, n); }}, PLAIN(a * b + d)});
}

BENCH(AddProductIntegers) {
    auto a = benchVector<Zeq16s>(n), b = benchVector<Zeq16s>(n), d = benchVector<Zeq16s>(n);
    // int is wide enough: a product is at most 2^30 in size, and a 16-bit d and the rounding add
    // little to it.
    race("AddProduct_16s scale 5", n, {{"zeqSP", [=] { zeqsAddProduct_16s_Sfs(a, b, d, n, 5); }},
                                       PLAIN(down<Zeq16s, int>(a * b + d, 5))});
    // The parameter d hides the 16-bit one, so PLAIN finds the 32-bit destination under the name
    // it expects.
    auto wide = [=](Zeq32s* d) {
        // A product of 2^30 plus a 32-bit d can pass the range of int, so this sum is formed in 64
        // bits.
        race("AddProduct_16s32s scale 5", n, {{"zeqSP", [=] { zeqsAddProduct_16s32s_Sfs(a, b, d, n, 5); }},
                                              PLAIN(down<Zeq32s>((Zeq64s)a * b + d, 5))});
    };
    wide(benchVector<Zeq32s>(n));
    auto wider = [](Zeq32s* a, Zeq32s* b, Zeq32s* d) {
        race("AddProduct_32s scale 5", n, {{"zeqSP", [=] { zeqsAddProduct_32s_Sfs(a, b, d, n, 5); }},
                                           PLAIN(down<Zeq32s>((Zeq64s)a * b + d, 5))});
    };
    wider(benchVector<Zeq32s>(n), benchVector<Zeq32s>(n), benchVector<Zeq32s>(n));
}

template <class T, class Function> static void raceComplex(const char* job, Function function) {
    auto a = benchVector<T>(n), b = benchVector<T>(n), d = benchVector<T>(n);
    // Kept in a variable because both races below use it. It adds the complex product to the old
    // d.
    Runner plain = PLAIN(T{d.re + a.re * b.re - a.im * b.im, d.im + a.im * b.re + a.re * b.im});
    race(job, n, {{"zeqSP", [=] { function(a, b, d, n); }}, plain});
    race(job + std::string(" apart"), n - 1, {{"zeqSP", [=] { function(a + 1, b, d, n - 1); }}, plain});
}
BENCH(AddProductComplex) {
    raceComplex<Zeq32fc>("AddProduct_32fc", zeqsAddProduct_32fc);
    raceComplex<Zeq64fc>("AddProduct_64fc", zeqsAddProduct_64fc);
}
