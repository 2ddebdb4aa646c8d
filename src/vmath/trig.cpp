// Sine, cosine, and both at once.
#include <limits>

#include "vmath/frame.h"
#include "vmath/trig.h"

namespace {

using namespace zeq;

// ---- Angles ------------------------------------------------------------------------------------

constexpr unsigned steps = 128;             // of a turn
constexpr precise::Real step = 2 * precise::pi / steps;

// row * step + r + low, with |r| up to half a step and |low| up to the last place of r.
struct Angle {
    unsigned row[2];
    Vec<double> r, low;
};

// The angle of 0 <= x < nearLimit. Two parts of the step are so short that their products with n are exact.
constexpr double nearLimit = 6400;

template <bool accurate> ZEQ_INLINE Angle nearAngle(Vec<double> x) {
    constexpr int digits = 53 - 17;
    constexpr auto first = precise::split<double>(step, digits);
    constexpr auto rest = precise::split<double>(step - first.high, digits);
    constexpr double shifter = 0x1.8p52;            // moves an integer to the lowest bits

    Vec<double> n = nearest(x * (double)(1 / step)), rows = n + shifter;
    Vec<double> most = x - n * first.high, less = n * rest.high, r = most - less;
    unsigned row[] = {((Vec<Zeq32u>)rows)[0] % steps, ((Vec<Zeq32u>)rows)[2] % steps};
    if (!accurate) return {{row[0], row[1]}, r - n * rest.low, Vec<double>{}};
    return {{row[0], row[1]}, r, most - r - less - n * rest.low};
}

// The angle of any finite x from 1 on: its digits times those of 1/step, without whole turns.
ZEQ_INLINE Angle farAngle(double x) {
    static constexpr precise::Fraction inverseTurn = precise::inverseTurn();
    Zeq64u pattern = bits<Zeq64u>(x), digits = (pattern & ~0ull >> 12) | 1ull << 52;
    int skip = (int)(pattern >> 52) - 1011 + 7;     // digits of 1/(2 pi) that make whole turns
    const Zeq32u* turn = inverseTurn.word + skip / 32;
    Zeq64u shifted = digits << skip % 32;
    Zeq32u factor[] = {(Zeq32u)shifted, (Zeq32u)(shifted >> 32), (Zeq32u)(digits >> 32 >> (32 - skip % 32))};

    Zeq32u product[8] = {};                         // a whole number of steps, then the fraction of one
    for (int i = 0; i < 3; i++) {
        Zeq64u carry = 0;
        for (int k = 8; k-- > i; carry >>= 32)
            carry += (Zeq64u)factor[i] * turn[k] + product[k - i], product[k - i] = (Zeq32u)carry;
    }
    unsigned row = product[0];
    Zeq64u high = (Zeq64u)product[1] << 32 | product[2], low = (Zeq64u)product[3] << 32 | product[4];
    double unit = 0x1p-32;
    if (high >> 63) row++, high = ~high, low = ~low, unit = -unit;      // the rest to the next step
    int zeros = __builtin_clzll(high) - 1;
    high = high << zeros | low >> 1 >> (63 - zeros);

    constexpr auto parts = precise::split<double>(step, 53 - 31);
    double upper = (int)(high >> 32), lower = (Zeq32u)high * 0x1p-32;
    double most = upper * parts.high, less = upper * parts.low + lower * (double)step, r = most + less;
    unit *= bits<double>((Zeq64u)(1023 - zeros) << 52);
    return {{row % steps, row % steps}, splat(r * unit), splat((most - r + less) * unit)};
}

// ---- Sine of angles ----------------------------------------------------------------------------

// The sine and the cosine of a row, and what the doubles leave of the sine and of the cosine's distance
// to the nearest of -1, 0 and 1. The cosine of a row is the sine a quarter of the table further on.
struct alignas(32) Row {
    double sine, cosine, sineRest, cosineRest;
};
struct Rows {
    static constexpr int quarter = steps / 4;
    Row row[steps + quarter];

    consteval Rows() : row() {
        for (int j = 0; j < (int)steps + quarter; j++) {
            precise::Real sine = precise::sineOfTurn(j % steps, steps);
            precise::Real cosine = precise::sineOfTurn((j + quarter) % steps, steps);
            int whole = cosine > 0.5 ? 1 : cosine < -0.5 ? -1 : 0;
            row[j] = {(double)sine, (double)cosine, (double)(sine - (double)sine), (double)(cosine - whole)};
        }
    }
};
constexpr Rows rows;

// The sines of a whole vector of rows and what lies behind them.
template <bool accurate> class Sine {
    const Angle& angle;
    Vec<double> sineMore, cosineMore;       // sin(r) - r and cos(r) - 1

public:
    ZEQ_INLINE explicit Sine(const Angle& a) : angle(a) {
        Vec<double> square = a.r * a.r;
        sineMore = ((-1 / 5040. * square + 1 / 120.) * square - 1 / 6.) * (square * a.r);
        cosineMore = ((-1 / 720. * square + 1 / 24.) * square - 0.5) * square;
    }
    // sin(row + r) = sin(row) cos(r) + cos(row) sin(r); the two large terms lose nothing in their sum.
    ZEQ_INLINE Vec<double> operator()(int ahead) const {
        const Row &a = rows.row[angle.row[0] + ahead], &b = rows.row[angle.row[1] + ahead];
        Vec<double> sine = {a.sine, b.sine}, cosine = {a.cosine, b.cosine};
        if (!accurate) return sine + (cosine * (angle.r + sineMore) + sine * cosineMore);
        Vec<double> sineRest = {a.sineRest, b.sineRest}, cosineRest = {a.cosineRest, b.cosineRest};
        Vec<double> turned = nearest(cosine) * angle.r, sum = sine + turned;
        return sum + (sine - sum + turned + (cosineRest * angle.r + sineRest + (cosine * (sineMore + angle.low) + sine * cosineMore)));
    }
};

// ---- The functions -----------------------------------------------------------------------------

enum Wanted : unsigned { sine = 1, cosine = 2, both = 3 };

template <class V> struct Both { V sine, cosine; };

ZEQ_INLINE Vec<float> xorSign(Vec<float> y, Vec<float> x) {
    return (Vec<float>)_mm_xor_ps((__m128)y, _mm_and_ps((__m128)x, _mm_set1_ps(-0.0f)));
}
ZEQ_INLINE Vec<double> xorSign(Vec<double> y, Vec<double> x) {
    return (Vec<double>)_mm_xor_pd((__m128d)y, _mm_and_pd((__m128d)x, _mm_set1_pd(-0.0)));
}

// What is wanted of x, whose magnitude has this angle.
template <Wanted wanted, bool accurate> ZEQ_INLINE auto valuesAt(const Angle& angle, Vec<double> x) {
    Sine<accurate> sineAt(angle);
    if constexpr (wanted == sine) return xorSign(sineAt(0), x);
    if constexpr (wanted == cosine) return sineAt(Rows::quarter);
    if constexpr (wanted == both) return Both<Vec<double>>{xorSign(sineAt(0), x), sineAt(Rows::quarter)};
}

// Any element, of either type.
template <Wanted wanted, class T, class... D> ZEQ_INLINE VmathStatus valuesOf(T x, D*... y) {
    if (!(absolute(splat(x))[0] <= std::numeric_limits<T>::max())) {
        (put(y, x - x), ...);
        return x != x ? 0 : VMATH_DOMAIN;
    }
    Vec<double> at = splat((double)x), magnitude = absolute(at);
    auto values = valuesAt<wanted, true>(magnitude[0] < nearLimit ? nearAngle<true>(magnitude) : farAngle(magnitude[0]), at);
    if constexpr (wanted == both) {
        auto store = [&](T* sine, T* cosine) { put(sine, (T)values.sine[0]), put(cosine, (T)values.cosine[0]); };
        store(y...);
    } else {
        (put(y, (T)values[0]), ...);
    }
    return 0;
}

template <Wanted wanted, bool accurate> struct Trig64f {
    ZEQ_INLINE auto regular(Vec<double> x) const { return absolute(x) < nearLimit; }
    ZEQ_INLINE auto fast(Vec<double> x) const {
        return valuesAt<wanted, accurate>(nearAngle<accurate>(absolute(x)), x);
    }
    template <class... D> ZEQ_INLINE VmathStatus special(double x, D*... y) const { return valuesOf<wanted>(x, y...); }
};

template <Wanted wanted> struct Trig32f {
    static constexpr float limit = 10000;

    ZEQ_INLINE auto regular(Vec<float> x) const { return absolute(x) <= limit; }

    ZEQ_INLINE auto fast(Vec<float> x) const {
        // Quarters of a turn, in parts whose products with any n are exact.
        constexpr precise::Real quarter = precise::pi / 2;
        constexpr auto first = precise::split<float>(quarter, 11), second = precise::split<float>(quarter - first.high, 11);
        constexpr auto third = precise::split<float>(quarter - first.high - second.high, 11);
        Vec<float> a = absolute(x), n = nearest(a * (float)(1 / quarter));
        Vec<float> most = a - n * first.high - n * second.high, less = n * third.high, r = most - less;
        Vec<float> low = most - r - less - n * third.low;

        // The polynomials with the least largest error up to pi/4.
        Vec<float> square = r * r;
        Vec<float> sin = r + (((-1.95152825e-4f * square + 8.33216030e-3f) * square - 0.166666552f) * (square * r) + low);
        Vec<float> cos = (((2.44331568e-5f * square - 1.38873165e-3f) * square + 4.16666456e-2f) * square - 0.5f) * square + 1;

        // Odd quarters swap the two; every second one of them, and of the next, turns the sign.
        Vec<Zeq32u> quarters = (Vec<Zeq32u>)_mm_cvtps_epi32((__m128)n), odd = quarters << 31;
        auto choose = [=](Vec<float> even, Vec<float> other) { return (Vec<float>)_mm_blendv_ps((__m128)even, (__m128)other, (__m128)odd); };
        auto sineOf = [=]() { return xorSign(choose(sin, cos), (Vec<float>)(quarters << 30 ^ (Vec<Zeq32u>)x)); };
        auto cosineOf = [=]() { return xorSign(choose(cos, sin), (Vec<float>)((quarters + 1) << 30)); };
        if constexpr (wanted == sine) return sineOf();
        if constexpr (wanted == cosine) return cosineOf();
        if constexpr (wanted == both) return Both<Vec<float>>{sineOf(), cosineOf()};
    }
    template <class... D> ZEQ_INLINE VmathStatus special(float x, D*... y) const { return valuesOf<wanted>(x, y...); }
};

// The same in double precision.
template <Wanted wanted> struct Accurate32f {
    ZEQ_INLINE auto regular(Vec<float> x) const { return absolute(x) < (float)nearLimit; }

    ZEQ_INLINE auto fast(Vec<float> x) const {
        auto half = [](Vec<float> x) {
            Vec<double> wide = (Vec<double>)_mm_cvtps_pd((__m128)x);
            return valuesAt<wanted, false>(nearAngle<false>(absolute(wide)), wide);
        };
        auto join = [](Vec<double> a, Vec<double> b) {
            return (Vec<float>)_mm_movelh_ps(_mm_cvtpd_ps((__m128d)a), _mm_cvtpd_ps((__m128d)b));
        };
        auto a = half(x), b = half((Vec<float>)_mm_movehl_ps((__m128)x, (__m128)x));
        if constexpr (wanted == both) return Both<Vec<float>>{join(a.sine, b.sine), join(a.cosine, b.cosine)};
        else return join(a, b);
    }
    template <class... D> ZEQ_INLINE VmathStatus special(float x, D*... y) const { return valuesOf<wanted>(x, y...); }
};

template <class Function, class T> VmathStatus pairKernel(const T* pSrc, T* pDstSin, T* pDstCos, int len) {
    return vmathRun<lanes<T>>(Function(), len, pSrc, pDstSin, pDstCos);
}

}  // namespace

const VmathUnary<Zeq32f> zeq::VmathSin_32f = vmathVariants<Zeq32f, Trig32f<sine>, Accurate32f<sine>, Trig32f<sine>>;
const VmathUnary<Zeq32f> zeq::VmathCos_32f = vmathVariants<Zeq32f, Trig32f<cosine>, Accurate32f<cosine>, Trig32f<cosine>>;
const VmathUnary<Zeq64f> zeq::VmathSin_64f = vmathVariants<Zeq64f, Trig64f<sine, false>, Trig64f<sine, true>, Trig64f<sine, false>>;
const VmathUnary<Zeq64f> zeq::VmathCos_64f = vmathVariants<Zeq64f, Trig64f<cosine, false>, Trig64f<cosine, true>, Trig64f<cosine, false>>;
const VmathSinCos<Zeq32f> zeq::VmathSinCos_32f = {pairKernel<Trig32f<both>>, pairKernel<Accurate32f<both>>, pairKernel<Trig32f<both>>};
const VmathSinCos<Zeq64f> zeq::VmathSinCos_64f = {pairKernel<Trig64f<both, false>>, pairKernel<Trig64f<both, true>>, pairKernel<Trig64f<both, false>>};
