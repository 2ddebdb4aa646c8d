// Complex numbers as the transforms hold them in registers, and the turns of the unit circle.
//
// A transform multiplies by powers of exp(-2 pi i / N) on the way forward and of exp(+2 pi i / N) on
// the way back. The direction belongs to the type of the values, so the transforms are written once.
#pragma once

#include <utility>

#include "blocks/times.h"

namespace zeq {

enum Direction { forward, inverse };

constexpr bool isPowerOfTwo(int n) { return (n & (n - 1)) == 0; }

// A register whose lane i holds value(i), computed by the compiler.
template <class T, class Value> constexpr Vec<T> constant(Value value) {
    if constexpr (sizeof(T) == 8) return Vec<T>{T(value(0)), T(value(1))};
    else return Vec<T>{T(value(0)), T(value(1)), T(value(2)), T(value(3))};
}

// ---- The unit circle ---------------------------------------------------------------------------

struct Root { double cos, sin; };

// The circle in 32 parts and in 3, 5, 7, 9, 11 and 13. Where a value is not the nearest double, it is
// the sine or cosine of the rounded angle; results rest on it, so it stays.
constexpr double cosines32[] = {1, 0.9807852804032304, 0.9238795325112867, 0.8314696123025452,
    0.7071067811865476, 0.5555702330196022, 0.3826834323650898, 0.19509032201612825, 0};
constexpr Root roots3[] = {{1, 0}, {-0.5, 0.8660254037844386}};
constexpr Root roots5[] = {{1, 0}, {0.30901699437494745, 0.9510565162951535},
    {-0.8090169943749473, 0.5877852522924732}};
constexpr Root roots7[] = {{1, 0}, {0.6234898018587336, 0.7818314824680298},
    {-0.22252093395631434, 0.9749279121818236}, {-0.900968867902419, 0.43388373911755823}};
constexpr Root roots9[] = {{1, 0}, {0.766044443118978, 0.6427876096865394},
    {0.17364817766693036, 0.984807753012208}, {-0.5, 0.8660254037844386},
    {-0.9396926207859084, 0.3420201433256687}};
constexpr Root roots11[] = {{1, 0}, {0.8412535328311812, 0.5406408174555976},
    {0.41541501300188644, 0.9096319953545183}, {-0.142314838273285, 0.9898214418809328},
    {-0.654860733945285, 0.7557495743542583}, {-0.9594929736144974, 0.28173255684142967}};
constexpr Root roots13[] = {{1, 0}, {0.8854560256532099, 0.4647231720437685},
    {0.5680647467311559, 0.8229838658936564}, {0.120536680255323, 0.992708874098054},
    {-0.35460488704253545, 0.9350162426854148}, {-0.7485107481711012, 0.6631226582407952},
    {-0.970941817426052, 0.23931566428755768}};

// exp(2 pi i k / n), k of 0 or more.
constexpr Root root(int k, int n) {
    k %= n;
    if (32 % n == 0) {
        auto cosine = [](int j) {
            j = j % 32 > 16 ? 32 - j % 32 : j % 32;
            return j > 8 ? -cosines32[16 - j] : cosines32[j];
        };
        return {cosine(k * (32 / n)), cosine(k * (32 / n) + 24)};
    }
    const Root* half = n == 3 ? roots3 : n == 5 ? roots5 : n == 7 ? roots7 : n == 9 ? roots9 :
                       n == 11 ? roots11 : roots13;
    return k > n / 2 ? Root{half[n - k].cos, -half[n - k].sin} : half[k];
}

// ---- Real and imaginary part apart -------------------------------------------------------------

// R is a kind of real number: a single one, a register of four, or a value that is complex itself.
template <class R> struct RealOf { using type = R; };
template <> struct RealOf<Vec<float>> { using type = float; };
template <class R> using Real = typename RealOf<R>::type;

template <class R, Direction d = forward> struct Planar {
    static constexpr int lanes = std::is_same_v<R, Vec<float>> ? 4 : 1;
    static constexpr bool turnsFreely = true;
    R re, im;
};
template <class R, Direction d> struct RealOf<Planar<R, d>> { using type = Real<R>; };

#define PLANAR template <class R, Direction d> ZEQ_INLINE Planar<R, d>
PLANAR operator+(Planar<R, d> a, Planar<R, d> b) { return {a.re + b.re, a.im + b.im}; }
PLANAR operator-(Planar<R, d> a, Planar<R, d> b) { return {a.re - b.re, a.im - b.im}; }
PLANAR operator-(Planar<R, d> a) { return {-a.re, -a.im}; }
PLANAR operator*(Planar<R, d> a, Real<R> s) { return {a.re * s, a.im * s}; }

// z times -i on the way forward, i on the way back.
PLANAR turn(Planar<R, d> z) {
    if constexpr (d == forward) return {z.im, -z.re};
    else return {-z.im, z.re};
}
template <class R, Direction d, class S> ZEQ_INLINE Planar<R, d> times(Planar<R, d> z, S cos, S sin) {
    if constexpr (d == forward) return {z.re * cos + z.im * sin, z.im * cos - z.re * sin};
    else return {z.re * cos - z.im * sin, z.im * cos + z.re * sin};
}

// z times the first eighth of a turn, with the sum before the product.
PLANAR eighth(Planar<R, d> z) {
    const Real<R> half = 0.7071067811865476;
    if constexpr (d == forward) return {(z.re + z.im) * half, (z.im - z.re) * half};
    else return {(z.re - z.im) * half, (z.im + z.re) * half};
}
#undef PLANAR

// ---- Real and imaginary part side by side ------------------------------------------------------

// A register of complex numbers: two of single precision or one of double.
template <class T, Direction d = forward> struct Packed {
    static constexpr int lanes = 8 / sizeof(T);
    static constexpr bool turnsFreely = false;
    Vec<T> v;
};
template <class T, Direction d> struct RealOf<Packed<T, d>> { using type = T; };

#define PACKED template <class T, Direction d> ZEQ_INLINE Packed<T, d>
PACKED operator+(Packed<T, d> a, Packed<T, d> b) { return {a.v + b.v}; }
PACKED operator-(Packed<T, d> a, Packed<T, d> b) { return {a.v - b.v}; }
PACKED operator-(Packed<T, d> a) { return {-a.v}; }
PACKED operator*(Packed<T, d> a, T s) { return {a.v * s}; }
#undef PACKED

ZEQ_INLINE Vec<float> flipSigns(Vec<float> v, Vec<float> zeros) { return _mm_xor_ps(v, zeros); }
ZEQ_INLINE Vec<double> flipSigns(Vec<double> v, Vec<double> zeros) { return _mm_xor_pd(v, zeros); }

// True for the lanes whose sign a turn changes.
template <Direction d> constexpr bool turnsNegative(int lane) { return lane % 2 == (d == forward); }

template <class T, Direction d> ZEQ_INLINE Packed<T, d> turn(Packed<T, d> z) {
    constexpr Vec<T> signs = constant<T>([](int i) { return turnsNegative<d>(i) ? -0.0 : 0.0; });
    return {flipSigns(swapParts(z.v), signs)};
}

// Of two values, turns only the second, by a quarter or an eighth.
template <Direction d> ZEQ_INLINE Packed<float, d> turnSecond(Packed<float, d> z) {
    constexpr auto sign = [](int i) { return i > 1 && turnsNegative<d>(i) ? -0.0 : 0.0; };
    return {flipSigns(_mm_shuffle_ps(z.v, z.v, 0xB4), constant<float>(sign))};
}
template <Direction d> ZEQ_INLINE Packed<float, d> eighthSecond(Packed<float, d> z) {
    constexpr Vec<float> scale = constant<float>([](int i) { return i > 1 ? root(1, 8).cos : 1; });
    Vec<float> second = _mm_and_ps(turn(z).v, (Vec<float>)Vec<int>{0, 0, -1, -1});
    return {(z.v + second) * scale};
}

// ---- Powers of the root ------------------------------------------------------------------------

// z times the root's power e, that is exp(-2 pi i e / n) on the way forward and exp(2 pi i e / n) on
// the way back. In a register of several values, the power grows by `step` from one to the next.
template <int n, int e, int step, class R, Direction d> ZEQ_INLINE Planar<R, d> twist(Planar<R, d> z) {
    if constexpr (e == 0) return z;
    else if constexpr (4 * e == n) return turn(z);
    else return times(z, Real<R>(root(e, n).cos), Real<R>(root(e, n).sin));
}

template <int n, int e, int step, Direction d>
ZEQ_INLINE Planar<Vec<float>, d> twist(Planar<Vec<float>, d> z) {
    constexpr Vec<float> cos = constant<float>([](int i) { return root(e + i * step, n).cos; });
    constexpr Vec<float> sin = constant<float>([](int i) { return root(e + i * step, n).sin; });
    return times(z, cos, sin);
}

template <int n, int e, int step, class T, Direction d> ZEQ_INLINE Packed<T, d> twist(Packed<T, d> z) {
    constexpr bool alone = Packed<T, d>::lanes == 1 || step == 0;
    if constexpr (alone && e == 0) return z;
    if constexpr (alone && 4 * e == n) return turn(z);
    if constexpr (!alone && n == 4) return turnSecond(z);
    if constexpr (!alone && n == 8) return eighthSecond(e == 0 ? z : turn(z));

    constexpr Vec<T> cos = constant<T>([](int i) { return root(e + i / 2 * step, n).cos; });
    constexpr Vec<T> sin = constant<T>([](int i) {
        double s = root(e + i / 2 * step, n).sin;
        return turnsNegative<d>(i) ? -s : s;
    });
    return {z.v * cos + swapParts(z.v) * sin};
}

// ---- Registers against registers ---------------------------------------------------------------

// The values of as many registers as each holds, rows for columns.
template <class R, Direction d> ZEQ_INLINE void transpose(Planar<R, d> (&)[1]) {}
template <Direction d> ZEQ_INLINE void transpose(Packed<double, d> (&)[1]) {}
template <Direction d> ZEQ_INLINE void transpose(Packed<float, d> (&z)[2]) {
    Vec<float> a = z[0].v, b = z[1].v;
    z[0].v = __builtin_shufflevector(a, b, 0, 1, 4, 5);
    z[1].v = __builtin_shufflevector(a, b, 2, 3, 6, 7);
}
template <Direction d> ZEQ_INLINE void transpose(Planar<Vec<float>, d> (&z)[4]) {
    _MM_TRANSPOSE4_PS(z[0].re, z[1].re, z[2].re, z[3].re);
    _MM_TRANSPOSE4_PS(z[0].im, z[1].im, z[2].im, z[3].im);
}

}  // namespace zeq
