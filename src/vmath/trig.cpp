// Sine, cosine, and both at once.
#include "vmath/kernel.h"
#include "vmath/precise_pi.h"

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

// The angle of x, for |x| < nearLimit. Rows count modulo the table, whatever their sign.
constexpr double nearLimit = 6400;

ZEQ_INLINE Angle nearAngle(Vec<double> x) {
    constexpr precise::PiParts<double, 3> part(2. / steps, 53 - 17);
    constexpr double shifter = 0x1.8p52;            // moves an integer to the lowest bits

    Vec<double> n = nearest(x * (double)(1 / step));
    auto rows = (Vec<Zeq32u>)(n + shifter);
    Vec<double> most = x - n * part[0], less = n * part[1], r = most - less;
    return {{rows[0] % steps, rows[2] % steps}, r, most - r - less - n * part[2]};
}

// The same for |x| < middleLimit: without whole thousands of turns it is near.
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

template <bool accurate> class SineAt {
    const Angle& angle;
    Vec<double> sineMore, cosineMore;       // sin(r) - r and cos(r) - 1

public:
    ZEQ_INLINE explicit SineAt(const Angle& a) : angle(a) {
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

// ---- The functions -----------------------------------------------------------------------------

// Each formula gives both; what a function doesn't want of it is never computed.
template <class V> struct Both {
    V sine, cosine;
};

// The sine of 0 is 0 with the same sign, which a sum would not keep.
template <class V> ZEQ_INLINE V unlessZero(V x, V sine) { return x == 0 ? x : sine; }

template <bool accurate> ZEQ_INLINE Both<Vec<double>> bothOf(Vec<double> x) {
    Angle angle = all(absolute(x) < nearLimit) ? nearAngle(x) : middleAngle(x);
    SineAt<accurate> sineAt(angle);
    return {unlessZero(x, sineAt(0)), sineAt(Rows::quarter)};
}

// What the types have in common: elements from `limit` on, and those that are no numbers.
template <class T, double limit> struct Elements {
    ZEQ_INLINE auto regular(Vec<T> x) const { return absolute(x) < (T)limit; }

    ZEQ_INLINE VmathStatus special(T x, T* sine, T* cosine) const {
        double size = absolute(splat((double)x))[0];
        if (!(size <= highest<double>)) {
            put(sine, x - x), put(cosine, x - x);
            return x != x ? 0 : VMATH_DOMAIN;
        }
        Angle angle = size < middleLimit ? middleAngle(splat(size)) : farAngle(size);
        SineAt<true> sineAt(angle);
        put(sine, (T)withSignOf(splat((double)x), sineAt(0))[0]), put(cosine, (T)sineAt(Rows::quarter)[0]);
        return 0;
    }
};

template <bool accurate> struct Doubles : Elements<double, middleLimit> {
    ZEQ_INLINE Both<Vec<double>> fast(Vec<double> x) const { return bothOf<accurate>(x); }
};

struct FloatsByDoubles : Elements<float, nearLimit> {
    ZEQ_INLINE Both<Vec<float>> fast(Vec<float> x) const {
        auto wide = widen(x);
        auto a = bothOf<false>(wide.part[0]), b = bothOf<false>(wide.part[1]);
        return {narrow({a.sine, b.sine}), narrow({a.cosine, b.cosine})};
    }
};

// From the nearest quarter of a turn.
struct Floats : Elements<float, nearLimit> {
    ZEQ_INLINE Both<Vec<float>> fast(Vec<float> x) const {
        constexpr precise::PiParts<float, 4> part(0.5, 24 - 12);
        Vec<float> n = nearest(x * (float)(2 / precise::pi));
        Vec<float> most = x - n * part[0] - n * part[1], less = n * part[2], r = most - less;
        Vec<float> low = most - r - less - n * part[3];

        // The polynomials with the least largest error up to an eighth of a turn.
        Vec<float> square = r * r, sine = (-1.95152825e-4f * square + 8.33216030e-3f) * square - 0.166666552f;
        sine = sine * (square * r) + low + r;
        Vec<float> cosine = (2.44331568e-5f * square - 1.38873165e-3f) * square + 4.16666456e-2f;
        cosine = (cosine * square - 0.5f) * square + 1;

        // Odd quarters swap the two. The second bit of the quarter is the sign, for cosines that of the next.
        auto quarter = (Vec<Zeq32u>)toIntegers(n);
        auto odd = (__m128)(quarter << 31);
        return {unlessZero(x, withSignOf((Vec<float>)(quarter << 30), _mm_blendv_ps(sine, cosine, odd))),
                withSignOf((Vec<float>)((quarter + 1) << 30), _mm_blendv_ps(cosine, sine, odd))};
    }
};

template <class Formula> struct SineOnly : Formula {
    ZEQ_INLINE auto fast(auto x) const { return Formula::fast(x).sine; }
    template <class T> ZEQ_INLINE VmathStatus special(T x, T* y) const {
        T other;
        return Formula::special(x, y, &other);
    }
};
template <class Formula> struct CosineOnly : Formula {
    ZEQ_INLINE auto fast(auto x) const { return Formula::fast(x).cosine; }
    template <class T> ZEQ_INLINE VmathStatus special(T x, T* y) const {
        T other;
        return Formula::special(x, &other, y);
    }
};

}  // namespace

const VmathUnary<Zeq32f> zeq::VmathSin_32f = VmathVariants<SineOnly<Floats>, SineOnly<FloatsByDoubles>>();
const VmathUnary<Zeq64f> zeq::VmathSin_64f = VmathVariants<SineOnly<Doubles<false>>, SineOnly<Doubles<true>>>();
const VmathUnary<Zeq32f> zeq::VmathCos_32f = VmathVariants<CosineOnly<Floats>, CosineOnly<FloatsByDoubles>>();
const VmathUnary<Zeq64f> zeq::VmathCos_64f = VmathVariants<CosineOnly<Doubles<false>>, CosineOnly<Doubles<true>>>();
const VmathSinCos<Zeq32f> zeq::VmathSinCos_32f = VmathVariants<Floats, FloatsByDoubles>();
const VmathSinCos<Zeq64f> zeq::VmathSinCos_64f = VmathVariants<Doubles<false>, Doubles<true>>();
