// Normalize and absolute values.
#include <math.h>

#include "arith/multiplicative_reference.h"

namespace {

// Complex elements are shifted by a complex sub but divided by a real div, so both parts share one
// reciprocal.
template <class T> struct Normalize {
    ZeqStatus (ZEQCALL *outOfPlace)(const T*, T*, int, T, Part<T>);
    ZeqStatus (ZEQCALL *inPlace)(T*, int, T, Part<T>);

    // (x - sub) * (1 / div), every step rounded.
    void followsItsRule() const {
        using F = Part<T>;
        auto x = randomNumbers<T>(300, 1, 20);
        T sub = x[7];
        // 1 / 3 is inexact, so multiplying by it can differ from dividing by 3. INFINITY has the
        // reciprocal 0. The smallest normal number is still a valid divisor with a finite
        // reciprocal, while half of it is refused below.
        for (F div : {F(3), F(-0x1p-9), F(INFINITY), std::numeric_limits<F>::min()}) {
            expectMap<T, T>(x, [&](const T* src, T* dst, int len) {
                return src == dst ? inPlace(dst, len, sub, div) : outOfPlace(src, dst, len, sub, div);
            }, [=](T a) {
                auto part = [=](F x, F y) { return (x - y) * (1 / div); };
                if constexpr (isComplex<T>) return T{part(a.re, sub.re), part(a.im, sub.im)};
                else return part(a, sub);
            });
        }
        T v[1] = {x[0]};
        // Pointer, length and divisor are wrong together here: null is reported first, then the
        // length, and the divisor last.
        EXPECT_EQ(outOfPlace(v, nullptr, 0, sub, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(outOfPlace(v, v, 0, sub, 0), ZEQ_ERR_LENGTH);
        for (F div : {F(0), F(-0.0), std::numeric_limits<F>::min() / 2})
            EXPECT_EQ(inPlace(v, 1, sub, div), ZEQ_ERR_ZERO_DIVISOR);
        EXPECT_EQ(memcmp(v, &x[0], sizeof v), 0);
        // A NaN is not a zero divisor. It passes the check and spreads to the result.
        EXPECT_EQ(inPlace(v, 1, sub, NAN), ZEQ_OK);
        EXPECT_TRUE(isnan(number(v[0]).real()));
    }
};

TEST(Normalize, OfFloats) {
    Normalize<Zeq32f>{zeqsNormalize_32f, zeqsNormalize_32f_I}.followsItsRule();
    Normalize<Zeq64f>{zeqsNormalize_64f, zeqsNormalize_64f_I}.followsItsRule();
    Normalize<Zeq32fc>{zeqsNormalize_32fc, zeqsNormalize_32fc_I}.followsItsRule();
    Normalize<Zeq64fc>{zeqsNormalize_64fc, zeqsNormalize_64fc_I}.followsItsRule();
}

template <class T> struct NormalizeScaled {
    ZeqStatus (ZEQCALL *outOfPlace)(const T*, T*, int, T, int, int);
    ZeqStatus (ZEQCALL *inPlace)(T*, int, T, int, int);

    // In single precision, the reciprocal rounded first.
    void followsItsRule() const {
        auto [x, subs] = pairsThatMatter<T>();
        for (int div : {1, -1, 2, 3, -77, 262144, INT_MAX, INT_MIN})
            for (int f : everyScaleFactor)
                for (T sub : {T{}, subs[5], subs.back()}) {
                    SCOPED_TRACE(testing::Message() << "by " << div << ", scale factor " << f);
                    auto part = [=](int a, int b) {
                        // The clamp keeps the scale at 2^127 or below, since 2^128 would be
                        // infinite in single precision and turn a difference of 0 into a NaN. From
                        // factor 127 on the scale is 0 and so is the result.
                        Zeq32f reciprocal = 1 / Zeq32f(div), scale = f >= 127 ? 0 : ldexpf(1, -std::max(f, -127));
                        // Differences reach 65535 at most, and 65535 * 2^-17 is just under a half,
                        // so this gives the 0 that rounding would give. Divisor 262144 at factor 0
                        // is such a case, with 2^-18.
                        if (fabs((Zeq64f)reciprocal * scale) < 0x1p-17) return Zeq16s(0);
                        // Multiplies from left to right, rounding after the reciprocal and again
                        // after the scale. 8 - 3 divided by 2 is 2.5, which rintf takes to the
                        // even 2.
                        return saturated<Zeq16s>(rintf((a - b) * reciprocal * scale));
                    };
                    expectRule<T>(f, x, [&](const T* src, T* dst, int len) {
                        return src == dst ? inPlace(dst, len, sub, div, f)
                                          : outOfPlace(src, dst, len, sub, div, f);
                    }, [=](T a, int) {
                        if constexpr (isComplex<T>) return T{part(a.re, sub.re), part(a.im, sub.im)};
                        else return part(a, sub);
                    });
                }
        T v[1] = {x[3]};
        EXPECT_EQ(outOfPlace(nullptr, v, 0, v[0], 0, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(outOfPlace(v, v, 0, v[0], 0, 0), ZEQ_ERR_LENGTH);
        EXPECT_EQ(inPlace(v, 1, v[0], 0, 0), ZEQ_ERR_ZERO_DIVISOR);
    }
};

TEST(Normalize, OfIntegers) {
    NormalizeScaled<Zeq16s>{zeqsNormalize_16s_Sfs, zeqsNormalize_16s_ISfs}.followsItsRule();
    NormalizeScaled<Zeq16sc>{zeqsNormalize_16sc_Sfs, zeqsNormalize_16sc_ISfs}.followsItsRule();
}

// The lowest integer gives the highest; of floats only the sign bit changes.
TEST(Abs, OfEveryType) {
    auto check = []<class T>(T, auto outOfPlace, auto inPlace) {
        std::vector<T> x = randomBits<T>(300);
        x[0] = std::numeric_limits<T>::lowest(), x[1] = std::numeric_limits<T>::max(), x[2] = T(-0.0);
        expectMap<T, T>(x, bothForms(outOfPlace, inPlace), [](const T& a) {
            // For floats the last byte holds the sign in little-endian order. Clearing its top bit
            // turns -0.0 into 0.0 and keeps the payload of a NaN.
            T result = a;
            // Negating the lowest value would overflow, so its bits are inverted: ~(-32768) is
            // 32767.
            if constexpr (std::is_integral_v<T>) result = a >= 0 ? a : a == std::numeric_limits<T>::min() ? ~a : -a;
            else reinterpret_cast<unsigned char*>(&result)[sizeof(T) - 1] &= 0x7F;
            return result;
        });
        EXPECT_EQ(outOfPlace(nullptr, x.data(), 0), ZEQ_ERR_NULL);
        EXPECT_EQ(inPlace(x.data(), 0), ZEQ_ERR_LENGTH);
    };
    check(Zeq16s{}, zeqsAbs_16s, zeqsAbs_16s_I);
    check(Zeq32s{}, zeqsAbs_32s, zeqsAbs_32s_I);
    check(Zeq32f{}, zeqsAbs_32f, zeqsAbs_32f_I);
    check(Zeq64f{}, zeqsAbs_64f, zeqsAbs_64f_I);
}

}  // namespace
