// Conversions beside plain loops and VOLK.
#include <math.h>
#include <volk/volk.h>

#include <limits>

#include "bench.h"
#include "zeqsp.h"

namespace {

// CALL and VOLK name this constant themselves or in their arguments, so it must agree with the
// vectors that against() makes.
constexpr int n = 1000;

// One call beside a plain loop over the rule, and beside VOLK where it has such a function.
template <class S, class D, class Call, class Rule, class Volk = std::nullptr_t>
void against(const char* job, Call call, Rule rule, Volk volk = nullptr) {
    // The source holds 1 to 100 over and over for the plain number types, so the races stay far
    // from most saturation limits.
    S* src = benchVector<S>(n);
    D* dst = benchVector<D>(n);
    std::vector<Runner> runners = {{"zeqSP", [=] { call(src, dst); }}, {"plain", [=] {
                                                                            for (int i = 0; i < n; i++)
                                                                                dst[i] = rule(src[i]);
                                                                            written(dst);
                                                                        }}};
    // Without a VOLK function the type is nullptr_t and this branch is dropped at compile time; it
    // could not compile otherwise, as nullptr can't be called.
    if constexpr (!std::is_same_v<Volk, std::nullptr_t>) runners.push_back({"VOLK", [=] { volk(src, dst); }});
    race(job, n, runners);
}

// A lambda for each D, so that as<Zeq32f> can be handed over as a rule like any other value.
template <class D> auto as = [](auto x) { return D(x); };

// Saturated and, if floating point, rounded to nearest.
template <class D>
auto saturated = [](auto x) {
    // D must be an integer type, because min() of a floating-point type is its smallest positive
    // number, not its lowest.
    constexpr D low = std::numeric_limits<D>::min(), high = std::numeric_limits<D>::max();
    // The comparisons include the limits for a reason: the highest 32-bit integer becomes 2^31 as
    // a float, so x = 2^31 is caught by >= and never reaches the cast, which could not hold it.
    // Integers skip lrint, which sends ties to even in the default mode: 2.5 gives 2 and 3.5 gives
    // 4.
    return x <= low ? low : x >= high ? high : D(std::is_integral_v<decltype(x)> ? x : lrint(x));
};

}  // namespace

// The ## before __VA_ARGS__ removes the comma when a conversion takes nothing after the length, as
// with CALL(8s32f).
#define CALL(name, ...) [](auto s, auto d) { zeqsConvert_##name(s, d, n, ##__VA_ARGS__); }
// VOLK wants the destination first, so s and d change places. The caller lists the rest: a scale
// where the function has one, the length and the kernel's name.
#define VOLK(name, ...) [](auto s, auto d) { volk_##name##_manual(d, s, __VA_ARGS__); }

BENCH(ConvertToFloat) {
    against<Zeq8s, Zeq32f>("Convert_8s32f", CALL(8s32f), as<Zeq32f>,
                           VOLK(8i_s32f_convert_32f, 1, n, "a_sse4_1"));
    against<Zeq16s, Zeq32f>("Convert_16s32f", CALL(16s32f), as<Zeq32f>,
                            VOLK(16i_s32f_convert_32f, 1, n, "a_sse4_1"));
    against<Zeq32s, Zeq32f>("Convert_32s32f", CALL(32s32f), as<Zeq32f>,
                            VOLK(32i_s32f_convert_32f, 1, n, "a_sse2"));
    against<Zeq32s, Zeq64f>("Convert_32s64f", CALL(32s64f), as<Zeq64f>);
    against<Zeq64s, Zeq64f>("Convert_64s64f", CALL(64s64f), as<Zeq64f>);
    // These two VOLK functions have no scale, so the length comes straight after the name.
    against<Zeq32f, Zeq64f>("Convert_32f64f", CALL(32f64f), as<Zeq64f>, VOLK(32f_convert_64f, n, "a_sse2"));
    against<Zeq64f, Zeq32f>("Convert_64f32f", CALL(64f32f), as<Zeq32f>, VOLK(64f_convert_32f, n, "a_sse2"));
}

BENCH(ConvertToInteger) {
    against<Zeq32f, Zeq8s>("Convert_32f8s", CALL(32f8s_Sfs, 1, 0), saturated<Zeq8s>,
                           VOLK(32f_s32f_convert_8i, 1, n, "a_sse2"));
    against<Zeq32f, Zeq16s>("Convert_32f16s", CALL(32f16s_Sfs, 1, 0), saturated<Zeq16s>,
                            VOLK(32f_s32f_convert_16i, 1, n, "a_sse2"));
    // The factor -2 multiplies by 2^2, which the plain rule does with 4 * x and VOLK with its
    // scale of 4: 100 becomes 400 in all three.
    against<Zeq32f, Zeq16s>(
        "Convert_32f16s scaled", CALL(32f16s_Sfs, 1, -2), [](float x) { return saturated<Zeq16s>(4 * x); },
        VOLK(32f_s32f_convert_16i, 4, n, "a_sse2"));
    against<Zeq32f, Zeq16u>("Convert_32f16u", CALL(32f16u_Sfs, 1, 0), saturated<Zeq16u>);
    against<Zeq32f, Zeq32s>("Convert_32f32s", CALL(32f32s_Sfs, 1, 0), saturated<Zeq32s>,
                            VOLK(32f_s32f_convert_32i, 1, n, "a_sse2"));
    against<Zeq64f, Zeq8u>("Convert_64f8u", CALL(64f8u_Sfs, 1, 0), saturated<Zeq8u>);
    against<Zeq64f, Zeq16s>("Convert_64f16s", CALL(64f16s_Sfs, 1, 0), saturated<Zeq16s>);
    against<Zeq64f, Zeq32s>("Convert_64f32s", CALL(64f32s_Sfs, 1, 0), saturated<Zeq32s>);
    // This rule has no clamp; the source values of 1 to 100 don't call for one.
    against<Zeq64f, Zeq64s>("Convert_64f64s", CALL(64f64s_Sfs, 1, 0),
                            [](double x) { return (Zeq64s)rint(x); });
}

BENCH(ConvertIntegers) {
    against<Zeq16s, Zeq32s>("Convert_16s32s", CALL(16s32s), as<Zeq32s>);
    against<Zeq32s, Zeq16s>("Convert_32s16s", CALL(32s16s), saturated<Zeq16s>);
    // Rounds ties to even by adding 3, plus 1 if the quotient is odd: 28 (3.5) gives 32 >> 3 = 4,
    // and 36 (4.5) gives 39 >> 3 = 4.
    against<Zeq32s, Zeq16s>("Convert_32s16s scaled", CALL(32s16s_Sfs, 3),
                            [](Zeq32s x) { return saturated<Zeq16s>((x + 3 + (x >> 3 & 1)) >> 3); });
    against<Zeq16s, Zeq8s>("Convert_16s8s", CALL(16s8s_Sfs, 1, 0), saturated<Zeq8s>);
    against<Zeq24s, Zeq32s>("Convert_24s32s", CALL(24s32s), [](Zeq24s x) {
        // The three bytes, lowest first, go to the top of a 32-bit integer, and the shift back by
        // 8 spreads the sign: FF FF FF becomes 0xFFFFFF00 and then -1.
        return Zeq32s(x.bytes[0] << 8 | x.bytes[1] << 16 | x.bytes[2] << 24) >> 8;
    });
    against<Zeq32s, Zeq24s>("Convert_32s24s", CALL(32s24s_Sfs, 0), [](Zeq32s x) {
        // Clamped to 24 bits first, because the next line keeps just the low three bytes;
        // 0x1000000 would otherwise turn into 0.
        x = x < -0x800000 ? -0x800000 : x > 0x7FFFFF ? 0x7FFFFF : x;
        // Lowest byte first, so 0x123456 is stored as 56 34 12.
        return Zeq24s{{Zeq8u(x), Zeq8u(x >> 8), Zeq8u(x >> 16)}};
    });
}

BENCH(ConvertHalf) {
    Zeq32f* single = benchVector<Zeq32f>(n);
    Zeq16f* half = benchVector<Zeq16f>(n);
    // Fills half with the numbers in single before any race, so that the races reading half get
    // proper half-precision values.
    zeqsConvert_32f16f(single, half, n, ZEQ_ROUND_NEAR);
    race("Convert_32f16f", n, {{"zeqSP", [=] { zeqsConvert_32f16f(single, half, n, ZEQ_ROUND_NEAR); }}});
    // Writes back to single, the source of the race before. Whole numbers from 1 to 100 are exact
    // in half precision, so its contents don't change.
    race("Convert_16f32f", n, {{"zeqSP", [=] { zeqsConvert_16f32f(half, single, n); }}});
    Zeq16s* integer = benchVector<Zeq16s>(n);
    race("Convert_16f16s", n,
         {{"zeqSP", [=] { zeqsConvert_16f16s_Sfs(half, integer, n, ZEQ_ROUND_NEAR, 0); }}});
}
