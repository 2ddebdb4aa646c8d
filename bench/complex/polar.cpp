// Magnitudes, phases and polar forms beside plain loops, VOLK and SLEEF.
#include <math.h>
#include <sleef.h>
#include <volk/volk.h>

#include "bench.h"
#include "zeqsp.h"

namespace {

// Must stay a multiple of the elements in a 16-byte register, 4 floats or 2 doubles, because the
// SLEEF loops have no tail for leftovers.
constexpr int n = 1000;

// Numbers in all directions, together and in parts, and room for results.
template <class C> struct Vectors {
    using T = decltype(C::re);
    // A vector type of the compiler's, which the SSE functions of SLEEF accept and which has * for
    // whole registers.
    typedef T Register __attribute__((vector_size(16)));

    // Taken without benchVector's values, as the constructor sets every element.
    C* z = static_cast<C*>(benchMemory(n * sizeof(C)));
    T *re = benchVector<T>(n), *im = benchVector<T>(n), *d = benchVector<T>(n), *e = benchVector<T>(n);

    Vectors() {
        // 389 and 737 share no factor with 1000, so each part takes every value from -500 to 499
        // once, in a different order. Element 1 is -111 + 237i, and element 500 is zero in both
        // parts.
        for (int i = 0; i < n; i++) z[i] = {re[i] = T(i * 389 % n - 500), im[i] = T(i * 737 % n - 500)};
    }
    // The two runners that most races have: a rule for each element, and one for each register of parts.
    Runner plain(const char* name, auto rule) const {
        // Capturing *this copies the pointers, so a runner stays valid after its Vectors object
        // has gone out of scope, while all runners share the same memory.
        return {name, [=, *this] { for (int i = 0; i < n; i++) d[i] = rule(z[i]); written(d); }};
    }
    // The rule gets the imaginary part first, the order that atan2 wants; for hypot it makes no
    // difference.
    Runner sleef(auto rule) const {
        return {"SLEEF", [=, *this] {
            // Serves for loads and stores alike and needs p on a 16-byte boundary, which holds
            // since vectors start on 64 bytes and i moves by whole registers.
            auto at = [](T* p) -> Register& { return *(Register*)p; };
            for (int i = 0; i < n; i += 16 / sizeof(T)) at(d + i) = rule(at(im + i), at(re + i));
        }};
    }
    // Takes re as the magnitudes and im as the angles in radians, and writes the real parts to d
    // and the imaginary parts to e.
    Runner sleefToCart(auto sineAndCosine) const {
        return {"SLEEF", [=, *this] {
            auto at = [](T* p) -> Register& { return *(Register*)p; };
            for (int i = 0; i < n; i += 16 / sizeof(T)) {
                // SLEEF returns the sine first and the cosine second.
                auto [sine, cosine] = sineAndCosine(at(im + i));
                at(d + i) = cosine * at(re + i), at(e + i) = sine * at(re + i);
            }
        }};
    }
};

}  // namespace

BENCH(Magnitude) {
    Vectors<Zeq32fc> a;
    Vectors<Zeq64fc> b;
    Vectors<Zeq16sc> c;
    // Also used for 16sc, where the squares are summed in int; with parts of at most 500 in size,
    // the sum stays within 500000.
    auto size = [](auto z) { return sqrtf(z.re * z.re + z.im * z.im); };
    race("Magnitude_32fc", n, {
        {"zeqSP", [=] { zeqsMagnitude_32fc(a.z, a.d, n); }}, a.plain("plain", size),
        {"VOLK", [=] { volk_32fc_magnitude_32f_manual(a.d, (lv_32fc_t*)a.z, n, "a_sse3"); }}});
    race("Magnitude_64fc", n, {
        {"zeqSP", [=] { zeqsMagnitude_64fc(b.z, b.d, n); }}, b.sleef(Sleef_hypotd2_u35sse4),
        b.plain("hypot", [](auto z) { return hypot(z.re, z.im); })});
    // lrintf rounds to nearest in the default mode. The largest size is about 707, so no clamp is
    // needed for 16 bits.
    race("Magnitude_16sc_Sfs", n, {
        {"zeqSP", [=] { zeqsMagnitude_16sc_Sfs(c.z, c.d, n, 0); }},
        c.plain("plain", [=](auto z) { return lrintf(size(z)); }),
        {"VOLK", [=] { volk_16ic_magnitude_16i_manual(c.d, (lv_16sc_t*)c.z, n, "a_sse3"); }}});
}

BENCH(Phase) {
    Vectors<Zeq32fc> a;
    Vectors<Zeq64fc> b;
    race("Phase_32fc", n, {{"zeqSP", [=] { zeqsPhase_32fc(a.z, a.d, n); }}, a.sleef(Sleef_atan2f4_u35sse4),
                           a.plain("atan2f", [](auto z) { return atan2f(z.im, z.re); })});
    race("Phase_64fc", n, {{"zeqSP", [=] { zeqsPhase_64fc(b.z, b.d, n); }}, b.sleef(Sleef_atan2d2_u35sse4),
                           b.plain("atan2", [](auto z) { return atan2(z.im, z.re); })});
}

BENCH(PolarToCart) {
    Vectors<Zeq32fc> a;
    Vectors<Zeq64fc> b;
    race("PolarToCart_32f", n, {{"zeqSP", [=] { zeqsPolarToCart_32f(a.re, a.im, a.d, a.e, n); }},
                                a.sleefToCart(Sleef_sincosf4_u35sse4)});
    race("PolarToCart_64f", n, {{"zeqSP", [=] { zeqsPolarToCart_64f(b.re, b.im, b.d, b.e, n); }},
                                b.sleefToCart(Sleef_sincosd2_u35sse4)});
}
