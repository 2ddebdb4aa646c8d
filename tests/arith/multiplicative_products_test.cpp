// Products and squares: integers against exact arithmetic, floating point against its own operations.
#include <fenv.h>
#include <math.h>

#include <complex>
#include <limits>

#include "arith/multiplicative_reference.h"
#include "support.h"

// ---- Integers ----------------------------------------------------------------------------------

template <class T> struct Products {
    ZeqStatus ZEQCALL (*vectors)(const T*, const T*, T*, int, int);
    ZeqStatus ZEQCALL (*vectorsInPlace)(const T*, T*, int, int);
    ZeqStatus ZEQCALL (*constant)(const T*, T, T*, int, int);
    ZeqStatus ZEQCALL (*constantInPlace)(T, T*, int, int);
    ZeqStatus ZEQCALL (*square)(const T*, T*, int, int);
    ZeqStatus ZEQCALL (*squareInPlace)(T*, int, int);

    // Pairs of values that matter, at every length and alignment for a few scale factors, and in one
    // long vector for all others.
    void areExact() const {
        auto [as, bs] = pairsThatMatter<T>();
        for (int scaleFactor : tellingScaleFactors) {
            SCOPED_TRACE(testing::Message() << "scale factor " << scaleFactor);
            auto exact = [&](T x, T y) { return scaled<T>(number(x) * number(y), scaleFactor); };
            if (vectors) {
                expectRule<T>(scaleFactor, as, [&](const T* src, T* dst, int len) {
                    return src == dst ? vectorsInPlace(bs.data(), dst, len, scaleFactor)
                                      : vectors(src, bs.data(), dst, len, scaleFactor);
                }, [&](T x, int i) { return exact(x, bs[i]); });
            }
            if (square) {
                expectRule<T>(scaleFactor, as, [&](const T* src, T* dst, int len) {
                    return src == dst ? squareInPlace(dst, len, scaleFactor) : square(src, dst, len, scaleFactor);
                }, [&](T x, int) { return exact(x, x); });
            }
            if (constant) {
                for (T c : valuesThatMatter<T>())
                    expectRule<T>(scaleFactor, as, [&](const T* src, T* dst, int len) {
                        return src == dst ? constantInPlace(c, dst, len, scaleFactor)
                                          : constant(src, c, dst, len, scaleFactor);
                    }, [&](T x, int) { return exact(x, c); });
            }
        }
    }
};

#define PRODUCTS(code)                                                                                  \
    Products<Zeq##code>{zeqsMul_##code##_Sfs, zeqsMul_##code##_ISfs, zeqsMulC_##code##_Sfs,             \
                        zeqsMulC_##code##_ISfs, zeqsSqr_##code##_Sfs, zeqsSqr_##code##_ISfs}

TEST(Products, IntegersAreExact8u) { PRODUCTS(8u).areExact(); }
TEST(Products, IntegersAreExact16s) { PRODUCTS(16s).areExact(); }
TEST(Products, IntegersAreExact16u) { PRODUCTS(16u).areExact(); }
TEST(Products, IntegersAreExact16sc) { PRODUCTS(16sc).areExact(); }
TEST(Products, IntegersAreExact32s) {
    Products<Zeq32s>{nullptr, nullptr, zeqsMulC_32s_Sfs, zeqsMulC_32s_ISfs, nullptr, nullptr}.areExact();
}
TEST(Products, IntegersAreExact32sc) {
    Products<Zeq32sc>{zeqsMul_32sc_Sfs, zeqsMul_32sc_ISfs, zeqsMulC_32sc_Sfs, zeqsMulC_32sc_ISfs, nullptr, nullptr}
        .areExact();
}
