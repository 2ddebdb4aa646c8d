// Magnitudes, phases and polar forms beside plain loops, VOLK and SLEEF.
#include <math.h>
#include <sleef.h>
#include <volk/volk.h>

#include "bench.h"
#include "zeqsp.h"

namespace {

// Divisible by 4 and by 2, as the SLEEF loops need: they go on by whole registers of floats or
// doubles and never handle a remainder.
constexpr int n = 1000;

// Numbers in all directions, together and in parts, and room for results.
template <class C> struct Vectors {
    using T = decltype(C::re);
    // Sixteen bytes of T, so four floats or two doubles, passed straight to SLEEF's functions for
    // SSE.
    typedef T Register __attribute__((vector_size(16)));

    C *z = static_cast<C*>(benchMemory(n * sizeof(C))), *back = static_cast<C*>(benchMemory(n * sizeof(C)));
    T *re = benchVector<T>(n), *im = benchVector<T>(n), *d = benchVector<T>(n), *e = benchVector<T>(n);

    Vectors() {
        // Each multiplier has no factor in common with 1000, so i * 389 % n and i * 737 % n pass
        // through 0 to 999 without repeating, and the parts cover -500 to 499. For i = 2 they are
        // 278 and -26; at i = 500 both are zero. The inner assignments fill re and im with the
        // same numbers as z.
        for (int i = 0; i < n; i++) z[i] = {re[i] = T(i * 389 % n - 500), im[i] = T(i * 737 % n - 500)};
    }
    // The two runners that most races have: a rule for each element, and one for each register of parts.
    Runner plain(const char* name, auto rule) const {
        // The lambda owns a copy of the object, which is only pointers, so it can outlive the
        // local Vectors while still writing to the shared d.
        return {name, [=, *this] { for (int i = 0; i < n; i++) d[i] = rule(z[i]); written(d); }};
    }
    Runner sleef(auto rule) const {
        // Steps by 16 / sizeof(T) elements, so every address stays on the 16-byte boundary that
        // these register accesses need.
        return {"SLEEF", [=, *this] {
            // im goes before re because the arc tangent takes y and then x; a hypotenuse doesn't
            // depend on the order.
            for (int i = 0; i < n; i += 16 / sizeof(T)) *(Register*)(d + i) = rule(*(Register*)(im + i), *(Register*)(re + i));
        }};
    }
};

// Accepts a pointer to any type without a check, so the caller must see to it that C is a pair of
// floats.
template <class C> lv_32fc_t* lv(C* z) { return reinterpret_cast<lv_32fc_t*>(z); }

}  // namespace

// The 16sc vectors have no SLEEF runner here, as SLEEF is used for float and double registers
// only.
BENCH(Magnitude) {
    Vectors<Zeq32fc> a;
    Vectors<Zeq64fc> b;
    Vectors<Zeq16sc> c;
    race("Magnitude_32fc", n, {{"zeqSP", [=] { zeqsMagnitude_32fc(a.z, a.d, n); }},
                               a.plain("plain", [](auto z) { return sqrtf(z.re * z.re + z.im * z.im); }),
                               {"VOLK", [=] { volk_32fc_magnitude_32f_manual(a.d, lv(a.z), n, "a_sse3"); }}});
    race("Magnitude_64fc", n, {{"zeqSP", [=] { zeqsMagnitude_64fc(b.z, b.d, n); }}, b.sleef(Sleef_hypotd2_u35sse4),
                               b.plain("hypot", [](auto z) { return hypot(z.re, z.im); })});
    // The squares are added in int and reach at most 250000 + 250000, and the rounded root of at
    // most 707 fits in 16 bits.
    race("Magnitude_16sc_Sfs", n, {{"zeqSP", [=] { zeqsMagnitude_16sc_Sfs(c.z, c.d, n, 0); }},
                                   c.plain("plain", [](auto z) { return lrintf(sqrtf(z.re * z.re + z.im * z.im)); }),
                                   {"VOLK", [=] { volk_16ic_magnitude_16i_manual(c.d, (lv_16sc_t*)c.z, n, "a_sse3"); }}});
}

// Includes all four quadrants as well as the zero at element 500, for which atan2 gives 0.
BENCH(Phase) {
    Vectors<Zeq32fc> a;
    Vectors<Zeq64fc> b;
    race("Phase_32fc", n, {{"zeqSP", [=] { zeqsPhase_32fc(a.z, a.d, n); }}, a.sleef(Sleef_atan2f4_u35sse4),
                           a.plain("atan2f", [](auto z) { return atan2f(z.im, z.re); })});
    race("Phase_64fc", n, {{"zeqSP", [=] { zeqsPhase_64fc(b.z, b.d, n); }}, b.sleef(Sleef_atan2d2_u35sse4),
                           b.plain("atan2", [](auto z) { return atan2(z.im, z.re); })});
}

// Here re serves as the magnitude and im as the angle in radians. The two loops are written out
// because each has a register type and step of its own.
BENCH(PolarToCart) {
    Vectors<Zeq32fc> a;
    Vectors<Zeq64fc> b;
    race("PolarToCart_32f", n, {{"zeqSP", [=] { zeqsPolarToCart_32f(a.re, a.im, a.d, a.e, n); }}, {"SLEEF", [=] {
        for (int i = 0; i < n; i += 4) {
            // The pair comes back as sine, then cosine. The cosine times the magnitude is the real
            // part, in d, and the sine times it the imaginary part, in e.
            auto [sine, cosine] = Sleef_sincosf4_u35sse4(*(__m128*)(a.im + i));
            *(__m128*)(a.d + i) = cosine * *(__m128*)(a.re + i), *(__m128*)(a.e + i) = sine * *(__m128*)(a.re + i);
        }
    }}});
    race("PolarToCart_64f", n, {{"zeqSP", [=] { zeqsPolarToCart_64f(b.re, b.im, b.d, b.e, n); }}, {"SLEEF", [=] {
        // A register holds two doubles, so the step is 2 where the float loop has 4.
        for (int i = 0; i < n; i += 2) {
            auto [sine, cosine] = Sleef_sincosd2_u35sse4(*(__m128d*)(b.im + i));
            *(__m128d*)(b.d + i) = cosine * *(__m128d*)(b.re + i), *(__m128d*)(b.e + i) = sine * *(__m128d*)(b.re + i);
        }
    }}});
}
