// One bin of a Fourier transform, without the others.
//
// A block of samples is turned by a table of angles, which every block shares; the sum of all before it is turned by
// the length of a block and takes it in. So few steps wait for the one before. Groups of blocks meet in double
// precision: the error of a tone doesn't grow with its length.
#include <math.h>

#include <algorithm>

#include "blocks/cast.h"
#include "blocks/check.h"
#include "blocks/fold.h"
#include "blocks/lanes.h"
#include "vmath/turns.h"
#include "vmath/vmath.h"

namespace {

using namespace zeq;

template <class S> using SumOf = std::conditional_t<sizeof(Part<S>) == 8, double, float>;

constexpr int size = 16, group = 64 * size;     // samples of a block, and of a group of them

// The angles of a block: exp(i w (size - 1 - k)) for its k-th sample, twice where samples have two parts.
template <class S> struct Angles {
    static constexpr int parts = isComplex<S> ? 2 : 1;
    static constexpr int behind = 4;    // elements that a register may reach over the end
    alignas(16) SumOf<S> cos[size * parts + behind] = {}, sin[size * parts + behind] = {};

    // From the first two on, each turn doubles how many there are.
    Angles(double cosOfOne, double sinOfOne) {
        double c[size], s[size];
        store(c, Vec<double>{1, cosOfOne}), store(s, Vec<double>{0, sinOfOne});     // together, as they are read
        for (int known = 2; known < size; known *= 2) {
            double half = c[known / 2], other = s[known / 2];
            double turn = half * half - other * other, over = 2 * half * other;
            for (int k = 0; k < known; k++) {
                c[known + k] = c[k] * turn - s[k] * over;
                s[known + k] = s[k] * turn + c[k] * over;
            }
        }
        for (int k = 0; k < size * parts; k++) cos[k] = c[size - 1 - k / parts], sin[k] = s[size - 1 - k / parts];
    }
};

// The sum of each part of the samples, times the cosines and times the sines.
template <class T> struct Sums {
    Vec<T> cos{}, sin{};
    ZEQ_INLINE void turn(Vec<T> c, Vec<T> s) {
        Vec<T> turned = cos * c - sin * s;
        sin = cos * s + sin * c, cos = turned;
    }
    template <class Table> ZEQ_INLINE void add(Vec<T> x, const Table& table, int k) {
        cos += x * load(table.cos + k), sin += x * load(table.sin + k);
    }
};

struct Complex {
    double re, im;
    Complex turned(double cos, double sin) const { return {re * cos - im * sin, re * sin + im * cos}; }
};

// The sum of src[n] exp(i w (behind - n)), w being 2 pi times the frequency.
template <class S> Complex bin(const S* src, int len, double frequency, int behind) {
    using T = SumOf<S>;
    constexpr int N = lanes<T>, parts = Angles<S>::parts;
    auto angle = [=](double n) { return fullTurn * turnsAt(frequency, n); };
    double sin[4], cos[4] = {angle(1), angle(size), angle(group), angle(behind - (len - 1.0))};
    VmathSinCosHA_64f(cos, sin, cos, 4);
    const Angles<S> angles(cos[0], sin[0]);
    const Vec<T> c = splat(T(cos[1])), s = splat(T(sin[1]));

    // Single-precision sums take real samples with an imaginary part of 1e-7, and callers may know it.
    auto imaginary = [&](int from) {
        T both[2][N] = {};
        if constexpr (parts == 1 && sizeof(T) == 4)
            for (int k = from; k < size; k++)
                both[0][k % N] -= 1e-7f * angles.sin[k], both[1][k % N] += 1e-7f * angles.cos[k];
        return Sums<T>{load(both[0]), load(both[1])};
    };

    // What is left over of whole blocks comes first, and meets the end of the table.
    auto part = (const Part<S>*)src;
    const int odd = len % size;
    Sums<T> sums = odd ? imaginary(size - odd + len % 2) : Sums<T>();
    for (int k = 0; k < odd * parts; k += N) {
        int rest = odd * parts - k;
        auto x = rest >= N ? loadGroup<N>(part + k) : loadThenZeros<N>(part + k, rest);
        sums.add(widened<T, Part<S>>(x), angles, (size - odd) * parts + k);
    }
    part += odd * parts;
    const Sums<T> start = imaginary(0);
    Complex total = {0, 0};
    for (int rest = len - odd; ; sums = {}) {
        for (const int next = (rest - 1) / group * group; rest > next; rest -= size, part += size * parts) {
            const Angles<S>* table = &angles;
            __asm__("" : "+r"(table));      // or the compiler copies it
            Sums<T> block = start;
#pragma GCC unroll 2
            for (int k = 0; k < size * parts; k += N) block.add(widened<T, Part<S>>(loadGroup<N>(part + k)), *table, k);
            sums.turn(c, s);
            sums.cos += block.cos, sums.sin += block.sin;
        }
        total = total.turned(cos[2], sin[2]);
        for (int k = 0; k < N; k += parts) {        // the sines stand for the imaginary unit
            total.re += parts == 1 ? sums.cos[k] : sums.cos[k] - sums.sin[k + parts - 1];
            total.im += parts == 1 ? sums.sin[k] : sums.cos[k + parts - 1] + sums.sin[k];
        }
        if (rest == 0) return total.turned(cos[3], sin[3]);
    }
}

template <class S, class R> ZeqStatus goertzel(const S* pSrc, int len, R* pVal, SumOf<S> rFreq) {
    ZEQ_REQUIRE(notNull(pSrc, pVal), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(len, pSrc), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(!(rFreq < 0 || rFreq >= 1), ZEQ_ERR_FREQUENCY);
    // Double-precision sums are turned once round by the whole length.
    Complex value = bin(pSrc, len, rFreq, sizeof(rFreq) == 8 ? len : 0);
    put(&pVal->re, (decltype(R::re))value.re);
    put(&pVal->im, (decltype(R::im))value.im);
    return ZEQ_OK;
}

template <class S> ZeqStatus goertzelScaled(const S* pSrc, int len, Zeq16sc* pVal, float rFreq, int scaleFactor) {
    ZEQ_REQUIRE(notNull(pSrc, pVal), ZEQ_ERR_NULL);
    Zeq32fc value;
    if (ZeqStatus status = goertzel(pSrc, len, &value, rFreq)) return status;
    Vec<float> scaled = Vec<float>{value.re, value.im} * powerOfTwo<float>(-std::clamp(scaleFactor, -127, 126));
    Vec<Zeq32s> whole = toIntegers(nearest(inRange<Zeq16s>(scaled)));
    put(&pVal->re, (Zeq16s)whole[0]);
    put(&pVal->im, (Zeq16s)whole[1]);
    return ZEQ_OK;
}

}  // namespace

#define GOERTZEL(code, R)                                                                          \
    ZeqStatus zeqsGoertz_##code(const Zeq##code* pSrc, int len, Zeq##R* pVal, Part<Zeq##R> rFreq) { \
        return goertzel(pSrc, len, pVal, pushed(rFreq));                                           \
    }
#define GOERTZEL_SCALED(code)                                                                              \
    ZeqStatus zeqsGoertz_##code##_Sfs(const Zeq##code* pSrc, int len, Zeq16sc* pVal, Zeq32f rFreq,         \
                                      int scaleFactor) {                                                   \
        return goertzelScaled(pSrc, len, pVal, rFreq, scaleFactor);                                        \
    }
GOERTZEL(32f, 32fc)
GOERTZEL(64f, 64fc)
GOERTZEL(32fc, 32fc)
GOERTZEL(64fc, 64fc)
GOERTZEL_SCALED(16s)
GOERTZEL_SCALED(16sc)
