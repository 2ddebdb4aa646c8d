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

// The angle of |x| < nearLimit.
constexpr double nearLimit = 6400;

ZEQ_INLINE Angle nearAngle(Vec<double> x) {
    constexpr precise::PiParts<double, 3> part(2. / steps, 53 - 17);
    constexpr double shifter = 0x1.8p52;            // moves an integer to the lowest bits

    Vec<double> n = nearest(x * (double)(1 / step));
    auto rows = (Vec<Zeq32u>)(n + shifter);
    Vec<double> most = x - n * part[0], less = n * part[1], r = most - less;
    return {{rows[0] % steps, rows[2] % steps}, r, most - r - less - n * part[2]};
}

// The same for 0 <= x < middleLimit: without whole thousands of turns it is near.
constexpr double middleLimit = 0x1p30;

__attribute__((noinline)) Angle middleAngle(Vec<double> x) {
    constexpr precise::PiParts<double, 4> part(2048, 53 - 18);

    Vec<double> n = nearest(x * (double)(1 / (2048 * precise::pi)));
    Vec<double> most = x - n * part[0], less = n * part[1], whole = most - less;
    Vec<double> rest = most - whole - less - n * part[2];
    Angle angle = nearAngle(whole);
    Vec<double> r = angle.r + rest;
    angle.low += angle.r - r + rest - n * part[3], angle.r = r;
    return angle;
}

// The angle of any finite x from 1 on: its digits times those of 1/step, without whole turns.
__attribute__((noinline)) Angle farAngle(double x) {
    static constexpr precise::Fraction inverseTurn = precise::inverseTurn();
    Zeq64u pattern = bits<Zeq64u>(x), digits = (pattern & ~0ull >> 12) | 1ull << 52;
    int skip = (int)(pattern >> 52) - 1004;         // digits of inverseTurn that make whole turns
    const Zeq32u* turn = inverseTurn.word + skip / 32;
    Zeq64u shifted = digits << skip % 32;
    Zeq32u factor[] = {(Zeq32u)shifted, (Zeq32u)(shifted >> 32), (Zeq32u)(digits >> 32 >> (32 - skip % 32))};

    Zeq32u product[8] = {};                         // the whole number of steps, then the fraction of one
    for (int i = 0; i < 3; i++) {
        Zeq64u carry = 0;
        for (int k = 8; k-- > i; carry >>= 32)
            carry += (Zeq64u)factor[i] * turn[k] + product[k - i], product[k - i] = (Zeq32u)carry;
    }
    unsigned row = product[0];
    Zeq64u high = (Zeq64u)product[1] << 32 | product[2], low = (Zeq64u)product[3] << 32 | product[4];
    double unit = 0x1p-32;
    if (high >> 63) row++, high = ~high, low = ~low, unit = -unit;      // what is left to the next step
    int zeros = __builtin_clzll(high) - 1;          // never many: no double is as close to a step
    high = high << zeros | low >> 1 >> (63 - zeros);
    unit *= bits<double>((Zeq64u)(1023 - zeros) << 52);

    constexpr precise::PiParts<double, 2> part(2. / steps, 53 - 31);
    double upper = (int)(high >> 32), lower = (Zeq32u)high * 0x1p-32;
    double most = upper * part[0], less = upper * part[1] + lower * (double)step, r = most + less;
    return {{row % steps, row % steps}, splat(r * unit), splat((most - r + less) * unit)};
}

// ---- Sines of angles ---------------------------------------------------------------------------

// The sine and the cosine of a row; what the double leaves of the sine; and the distance of the cosine to
// the nearest of -1, 0 and 1. The cosine of a row is the sine a quarter of the table further on.
struct alignas(32) Row {
    double sine, cosine, sineRest, cosineRest;
};
struct Rows {
    static constexpr int quarter = steps / 4;
    Row row[steps + quarter];

    consteval Rows() : row() {
        for (unsigned j = 0; j < steps + quarter; j++) {
            precise::Real sine = precise::sineOfTurn(j % steps, steps);
            precise::Real cosine = precise::sineOfTurn((j + quarter) % steps, steps);
            int whole = cosine > 0.5 ? 1 : cosine < -0.5 ? -1 : 0;
            row[j] = {(double)sine, (double)cosine, (double)(sine - (double)sine), (double)(cosine - whole)};
        }
    }
};
constexpr Rows rows;

template <bool accurate> class SineOf {
    const Angle& angle;
    Vec<double> sineMore, cosineMore;       // sin(r) - r and cos(r) - 1

public:
    ZEQ_INLINE explicit SineOf(const Angle& a) : angle(a) {
        Vec<double> square = a.r * a.r;
        sineMore = ((-1 / 5040. * square + 1 / 120.) * square - 1 / 6.) * (square * a.r);
        cosineMore = ((-1 / 720. * square + 1 / 24.) * square - 0.5) * square;
    }
    // sin(row) cos(r) + cos(row) sin(r), `ahead` rows further on. The accurate sum loses nothing of its two
    // large terms: the nearest whole number to the cosine makes its product with r exact.
    ZEQ_INLINE Vec<double> operator()(int ahead) const {
        const Row &a = rows.row[angle.row[0] + ahead], &b = rows.row[angle.row[1] + ahead];
        Vec<double> sine = {a.sine, b.sine}, cosine = {a.cosine, b.cosine};
        if (!accurate) return sine + (cosine * (angle.r + (sineMore + angle.low)) + sine * cosineMore);
        Vec<double> sineRest = {a.sineRest, b.sineRest}, cosineRest = {a.cosineRest, b.cosineRest};
        Vec<double> turned = nearest(cosine) * angle.r, sum = sine + turned;
        return sum + (sine - sum + turned + (cosineRest * angle.r + sineRest +
                                             (cosine * (sineMore + angle.low) + sine * cosineMore)));
    }
};

// ---- What is wanted ----------------------------------------------------------------------------

enum Wanted { sine, cosine, both };
template <class V> struct Both { V sine, cosine; };

// Of x, when its magnitude has this angle.
template <Wanted wanted, bool accurate> ZEQ_INLINE auto valuesAt(const Angle& angle, Vec<double> x) {
    SineOf<accurate> sineOf(angle);
    if constexpr (wanted == sine) return withSignOf(x, sineOf(0));
    else if constexpr (wanted == cosine) return sineOf(Rows::quarter);
    else return Both<Vec<double>>{withSignOf(x, sineOf(0)), sineOf(Rows::quarter)};
}

template <Wanted wanted, bool accurate> ZEQ_INLINE auto nearValues(Vec<double> x) {
    Vec<double> size = absolute(x);
    return valuesAt<wanted, accurate>(laneBits(size < nearLimit) == 3 ? nearAngle(size) : middleAngle(size), x);
}

// Elements that are too large for the formulas, or no numbers.
template <Wanted wanted, class T, class... D> ZEQ_INLINE VmathStatus farValues(T x, D*... y) {
    double size = absolute(splat((double)x))[0];
    if (!(size <= std::numeric_limits<double>::max())) {
        (put(y, x - x), ...);
        return x != x ? 0 : VMATH_DOMAIN;
    }
    Angle angle = size < middleLimit ? middleAngle(splat(size)) : farAngle(size);
    auto values = valuesAt<wanted, true>(angle, splat((double)x));
    if constexpr (wanted == both) {
        [&](T* sine, T* cosine) { put(sine, (T)values.sine[0]), put(cosine, (T)values.cosine[0]); }(y...);
    } else {
        (put(y, (T)values[0]), ...);
    }
    return 0;
}

// ---- The functions -----------------------------------------------------------------------------

template <Wanted wanted, class T> struct Function {
    static constexpr T limit = sizeof(T) == 8 ? middleLimit : nearLimit;
    ZEQ_INLINE auto regular(Vec<T> x) const { return absolute(x) < limit; }
    template <class... D> ZEQ_INLINE VmathStatus special(T x, D*... y) const { return farValues<wanted>(x, y...); }
};

template <Wanted wanted, bool accurate> struct Double : Function<wanted, double> {
    ZEQ_INLINE auto fast(Vec<double> x) const { return nearValues<wanted, accurate>(x); }
};

// From the nearest quarter of a turn.
template <Wanted wanted> struct Single : Function<wanted, float> {
    ZEQ_INLINE auto fast(Vec<float> x) const {
        constexpr precise::PiParts<float, 4> part(0.5, 24 - 12);
        Vec<float> size = absolute(x), n = nearest(size * (float)(2 / precise::pi));
        Vec<float> most = size - n * part[0] - n * part[1], less = n * part[2], r = most - less;
        Vec<float> low = most - r - less - n * part[3];

        // The polynomials with the least largest error up to an eighth of a turn.
        Vec<float> square = r * r;
        Vec<float> sin = ((-1.95152825e-4f * square + 8.33216030e-3f) * square - 0.166666552f) * (square * r) + low + r;
        Vec<float> cos = (((2.44331568e-5f * square - 1.38873165e-3f) * square + 4.16666456e-2f) * square - 0.5f) * square + 1;

        // Odd quarters swap the two. The second bit of the quarter is the sign, for cosines that of the next.
        auto quarters = (Vec<Zeq32u>)toIntegers(n);
        auto at = [=](Vec<float> even, Vec<float> odd) { return _mm_blendv_ps(even, odd, (__m128)(quarters << 31)); };
        auto sineOf = [=] { return withSignOf((Vec<float>)(quarters << 30 ^ (Vec<Zeq32u>)x), at(sin, cos)); };
        auto cosineOf = [=] { return withSignOf((Vec<float>)((quarters + 1) << 30), at(cos, sin)); };
        if constexpr (wanted == sine) return sineOf();
        else if constexpr (wanted == cosine) return cosineOf();
        else return Both<Vec<float>>{sineOf(), cosineOf()};
    }
};

// As Widened makes one function of floats accurate.
struct WidenedBoth : Single<both> {
    ZEQ_INLINE auto fast(Vec<float> x) const {
        auto wide = widen(x);
        auto a = nearValues<both, false>(wide.part[0]), b = nearValues<both, false>(wide.part[1]);
        return Both<Vec<float>>{narrow({a.sine, b.sine}), narrow({a.cosine, b.cosine})};
    }
};

template <class Function, class T> VmathStatus pairKernel(const T* pSrc, T* pDstSin, T* pDstCos, int len) {
    return vmathRun<lanes<T>>(Function(), len, pSrc, pDstSin, pDstCos);
}
template <class T, class LA, class HA>
constexpr VmathSinCos<T> pairVariants = {pairKernel<LA, T>, pairKernel<HA, T>, pairKernel<LA, T>};

}  // namespace

const VmathUnary<Zeq32f> zeq::VmathSin_32f = vmathVariants<Zeq32f, Single<sine>, Widened<Single<sine>, Double<sine, false>>, Single<sine>>;
const VmathUnary<Zeq32f> zeq::VmathCos_32f = vmathVariants<Zeq32f, Single<cosine>, Widened<Single<cosine>, Double<cosine, false>>, Single<cosine>>;
const VmathUnary<Zeq64f> zeq::VmathSin_64f = vmathVariants<Zeq64f, Double<sine, false>, Double<sine, true>, Double<sine, false>>;
const VmathUnary<Zeq64f> zeq::VmathCos_64f = vmathVariants<Zeq64f, Double<cosine, false>, Double<cosine, true>, Double<cosine, false>>;
const VmathSinCos<Zeq32f> zeq::VmathSinCos_32f = pairVariants<Zeq32f, Single<both>, WidenedBoth>;
const VmathSinCos<Zeq64f> zeq::VmathSinCos_64f = pairVariants<Zeq64f, Double<both, false>, Double<both, true>>;
