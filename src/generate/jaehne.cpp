// The test vector of Jaehne: a sine whose frequency grows from 0 to half the sampling rate.
#include "generate/signal.h"
#include "vmath/vmath.h"

namespace {

using namespace zeq;

// Angles and sines have the precision of W. `convert` brings them to T, if that is another type.
template <class W, auto sine, auto convert = nullptr, class T> ZeqStatus jaehne(T* dst, int len, T magnitude) {
    ZEQ_REQUIRE_VECTORS(len, dst);
    ZEQ_REQUIRE(!(magnitude < 0), ZEQ_ERR_NEGATIVE_MAGNITUDE);
    constexpr int block = 256;
    const W rate = fullTurn / 4 / len, factor = magnitude, middle = isSigned<T> ? 0 : factor;
    alignas(16) W values[block];
    for (int i = 0; i < len;) {
        const int count = std::min(block, len - i);
        for (int k = 0; k < count; k++) values[k] = rate * (W)(i + k) * (W)(i + k);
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
        return jaehne<__VA_ARGS__>(pDst, len, magn);                     \
    }
JAEHNE(8u, Zeq32f, VmathSinLA_32f, zeqsConvert_32f8u_Sfs)
JAEHNE(16u, Zeq32f, VmathSinLA_32f, zeqsConvert_32f16u_Sfs)
JAEHNE(16s, Zeq32f, VmathSinLA_32f, zeqsConvert_32f16s_Sfs)
JAEHNE(32s, Zeq64f, VmathSinLA_64f, zeqsConvert_64f32s_Sfs)
JAEHNE(32f, Zeq32f, VmathSinHA_32f)
JAEHNE(64f, Zeq64f, VmathSinHA_64f)
