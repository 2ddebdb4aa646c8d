// The natural logarithm.
#include <math.h>

#include "blocks/integers.h"
#include "vmath/ln.h"

namespace {

using namespace zeq;

// What becomes of all but positive normal numbers, in either type.
template <class T> struct Ln {
    ZEQ_INLINE auto regular(Vec<T> x) const { return isPositiveNormal<T>(x); }

    ZEQ_INLINE VmathStatus special(T x, T* y) const {
        if (x == 0) return put(y, T(-INFINITY)), VMATH_SINGULARITY;
        if (x < 0) return put(y, T(-NAN)), VMATH_DOMAIN;
        if (!(x < T(INFINITY))) return put(y, x + x), 0;
        return put(y, (T)logarithm(splat(x * 0x1p60), splat(-60.)).rounded()[0]), 0;
    }
};

struct Ln64f : Ln<double> {
    ZEQ_INLINE Vec<double> fast(Vec<double> x) const { return logarithm(x).rounded(); }
};

struct Ln32f : Ln<float> {
    ZEQ_INLINE Vec<float> fast(Vec<float> x) const {
        auto [high, low] = logarithm(x);
        return high + low;
    }
};

// ---- Integers ----------------------------------------------------------------------------------

// What the first element without a logarithm says.
template <class T> ZeqStatus firstWithoutLogarithm(const T* src, int len) {
    int i = 0;
    while (i <= len - lanes<T> && !any(load(src + i) < 1)) i += lanes<T>;
    for (; i < len; i++)
        if (T x = get(src + i); x <= 0) return x == 0 ? +ZEQ_WARN_LOG_OF_ZERO : +ZEQ_WARN_LOG_OF_NEGATIVE;
    return ZEQ_OK;
}

// ln x rounded to an integer, exactly.
ZEQ_INLINE Vec<Zeq32s> wholeLogarithm(Vec<Zeq32s> x) {
    return toIntegers(eachPart(toDoubles(x), [](Vec<double> x) { return logarithm(x).rounded(); }));
}

// ln x * factor, where the largest result is the largest float below 2^31.
ZEQ_INLINE Vec<Zeq32s> scaledLogarithm(Vec<Zeq32s> x, float factor) {
    constexpr float most = 0x1.fffffep30f;
    auto [high, low] = logarithm(toFloats(x));
    high *= factor, low *= factor;
    // Integers have more digits than floats: what the first conversion leaves is converted as well.
    Vec<Zeq32s> whole = toIntegers(high + low), rest = toIntegers(high - toFloats(whole) + low);
    return high + low < most ? (Vec<Zeq32s>)((Vec<Zeq32u>)whole + (Vec<Zeq32u>)rest) : (int)most;
}

template <class T> ZeqStatus integerLn(const T* src, T* dst, int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZeqStatus status = firstWithoutLogarithm(src, len);
    // Negative factors leave the rounding to the caller's mode; of 16-bit results, those down to -13.
    bool inCallersMode = scaleFactor < 0 && (sizeof(T) == 4 || scaleFactor >= -13);
    MxcsrScope scope(roundNearest | allMasked, (inCallersMode ? 0 : roundingField) | allMasked);
    auto write = [=](auto ln) {
        mapBy<4>(dst, len, [=](Vec<T> v) {
            Vec<Zeq32s> x = widened<Zeq32s, T>(v);
            return saturated<T>(x > 0 ? ln(x) : INT32_MIN);
        }, src);
    };
    // The 32-bit form shifts the rounded logarithm.
    if (sizeof(T) == 4 && scaleFactor >= 0)
        write([shift = ShiftRight<Zeq32s>(std::min(scaleFactor, 31))](auto x) { return shift(wholeLogarithm(x)); });
    else
        write([factor = (float)scaling(scaleFactor, -8 * (int)sizeof(T), 5)](auto x) {
            return scaledLogarithm(x, factor);
        });
    return status;
}

}  // namespace

const VmathUnary<Zeq32f> zeq::VmathLn_32f = VmathVariants<Ln32f, Widened<Ln32f, Ln64f>>();
const VmathUnary<Zeq64f> zeq::VmathLn_64f = VmathVariants<Ln64f>();

ZEQ_UNARY(zeqsLn_32f, Zeq32f, vmathExport<VmathLnLA_32f, ZEQ_WARN_LOG_OF_NEGATIVE>)
ZEQ_UNARY(zeqsLn_64f, Zeq64f, vmathExport<VmathLnLA_64f, ZEQ_WARN_LOG_OF_NEGATIVE>)

ZEQ_UNARY_SCALED(zeqsLn_16s, Zeq16s, integerLn)
ZEQ_UNARY_SCALED(zeqsLn_32s, Zeq32s, integerLn)
