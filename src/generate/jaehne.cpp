// The test vector of Jaehne: a sine whose frequency grows from 0 to half the sampling rate.
#include "generate/signal.h"
#include "vmath/vmath.h"

namespace {

using namespace zeq;

// The angles of some elements, `first` and those behind it: n^2 / period turns. No float holds an angle of many turns.
// So every few elements start afresh within half a turn, and the steps between them grow from there. Writes whole
// rows.
template <class W> void angles(W* angle, int first, int count, double period) {
    constexpr int row = 16;
    const double rate = 1 / period, radians = fullTurn / period;
    const W growth = radians;
    for (int k = 0; k < count; k += row) {
        // Whole turns are taken off while all numbers are integers. This way round, element 0 is a positive zero in
        // every rounding mode.
        const double n = first + k, whole = nearest(splat(n * n * rate))[0];
        const W start = (whole * period - n * n) * -radians, step = 2 * n * radians;
#pragma GCC unroll 8
        for (int i = 0; i < row; i += lanes<W>) {
            const Vec<W> at = counted<W>() + (W)i;
            store(angle + k + i, start + at * (step + at * growth));
        }
    }
}

// Angles and sines have the precision of W. `convert` brings them to T, if that is another type.
template <class W, auto sine, auto convert = nullptr, class T> ZeqStatus jaehne(T* dst, int len, T magnitude) {
    ZEQ_REQUIRE_VECTORS(len, dst);
    ZEQ_REQUIRE(!(magnitude < 0), ZEQ_ERR_NEGATIVE_MAGNITUDE);
    constexpr int block = 256;
    const W factor = magnitude, middle = isSigned<T> ? 0 : factor;
    alignas(16) W values[block];
    for (int i = 0; i < len;) {
        const int count = std::min(block, len - i);
        angles(values, i, count, 4.0 * len);
        sine(values, values, count);
        auto scaled = [=](auto x) { return x * factor + middle; };
        if constexpr (std::is_same_v<T, W>) {
            map(dst + i, count, scaled, values);
        } else {
            map(values, count, scaled, values);
            convert(values, dst + i, count, ZEQ_ROUND_NEAR, 0);
        }
        i += count;
    }
    return ZEQ_OK;
}

}  // namespace

#define JAEHNE(T, ...)                                                   \
    ZeqStatus zeqsVectorJaehne_##T(Zeq##T* pDst, int len, Zeq##T magn) { \
        return jaehne<__VA_ARGS__>(pDst, len, pushed(magn));             \
    }
JAEHNE(8u, Zeq32f, VmathSinLA_32f, zeqsConvert_32f8u_Sfs)
JAEHNE(16u, Zeq32f, VmathSinLA_32f, zeqsConvert_32f16u_Sfs)
JAEHNE(16s, Zeq32f, VmathSinLA_32f, zeqsConvert_32f16s_Sfs)
JAEHNE(32s, Zeq64f, VmathSinLA_64f, zeqsConvert_64f32s_Sfs)
JAEHNE(32f, Zeq32f, VmathSinHA_32f)
JAEHNE(64f, Zeq64f, VmathSinHA_64f)
