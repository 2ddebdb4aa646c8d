// Ramps.
#include "generate/signal.h"

namespace {

using namespace zeq;

// Four values as elements of type T, whose range they may leave: integers are rounded by the caller's mode.
template <class T, class V> ZEQ_INLINE Group<T, 4> toElements(const V& x) {
    if constexpr (std::is_floating_point_v<T>) return x;
    else if constexpr (sizeof(T) == 4) return toIntegers(eachPart(x, [](auto x) { return inRangeOrNan<T>(x); }));
    else return saturated<T>(toIntegers(inRangeOrNan<T>(x)));
}

// Halves go away from zero.
template <class T, class W> T toElement(W x) {
    x = halfFurther(x);
    return x >= highest<T> ? highest<T> : x > lowest<T> ? (T)x : lowest<T>;
}

template <class T, class W> ZeqStatus slope(T* dst, int len, W offset, W slope) {
    ZEQ_REQUIRE_VECTORS(len, dst);
    if (std::is_integral_v<T> && slope == 0) offset = toElement<T>(offset);
    // Large unsigned elements take the way of signed ones, whose range begins lower.
    constexpr bool isLower = std::is_integral_v<T> && !isSigned<T> && sizeof(T) > 1;
    using E = typename std::conditional_t<isLower, std::make_signed<T>, std::type_identity<T>>::type;
    if (isLower) offset += lowest<E>;
    Vec<Zeq32s> n = {0, 1, 2, 3};
    fill<4>(dst, len, [=, &n]() __attribute__((always_inline)) {
        Vec<Zeq32s> now = n;
        n += 4;
        Group<E, 4> y;
        if constexpr (sizeof(W) == 4) y = toElements<E>(offset + toFloats(now) * slope);
        else y = toElements<E>(eachPart(toDoubles(now), [=](auto n) { return offset + n * slope; }));
        if constexpr (isLower) return (Vec<T>)(y ^ lowest<E>);
        else return y;
    });
    return ZEQ_OK;
}

}  // namespace

#define SLOPE(T, W)                                                                  \
    ZeqStatus zeqsVectorSlope_##T(Zeq##T* pDst, int len, W offset, W slope) {        \
        return ::slope(pDst, len, pushed(offset), pushed(slope));                    \
    }
SLOPE(8u, Zeq32f) SLOPE(16s, Zeq32f) SLOPE(16u, Zeq32f) SLOPE(32f, Zeq32f)
SLOPE(32s, Zeq64f) SLOPE(32u, Zeq64f) SLOPE(64f, Zeq64f)
