// Products and quotients of 64-bit integers. Only the x87 unit computes with as many digits.
#include <math.h>

#include <algorithm>

#include "blocks/check.h"
#include "blocks/fpenv.h"
#include "blocks/scale.h"

namespace {

using namespace zeq;

// Factors beyond these leave nothing but 0 or saturate everything else.
int withinReach(int scaleFactor) { return std::clamp(scaleFactor, -2000, 2000); }

// A product that is no number becomes the lowest value.
ZEQ_INLINE void scaleBy(long double factor, Zeq64s* v, unsigned len) {
    const long double most = highest<Zeq64s>, least = lowest<Zeq64s>;
    for (unsigned i = 0; i < len; i++) {
        long double x = get(v + i) * factor;
        x = x >= most ? most : x;
        x = x >= least ? x : least;
        put(v + i, (Zeq64s)llrintl(x));
    }
}

}  // namespace

ZeqStatus zeqsMulC_64s_ISfs(Zeq64s val, Zeq64s* pSrcDst, unsigned int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS((int)len, pSrcDst);
    FullPrecision precision(val);
    scaleBy(ldexpl(val, -withinReach(scaleFactor)), pSrcDst, len);
    return ZEQ_OK;
}

ZeqStatus zeqsMulC_64f64s_ISfs(Zeq64f val, Zeq64s* pSrcDst, unsigned int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS((int)len, pSrcDst);
    FullPrecision precision(val);
    scaleBy(ldexpl(val, -withinReach(scaleFactor)), pSrcDst, len);
    return ZEQ_OK;
}

// A zero divisor leaves 0 and saturates the other elements.
ZeqStatus zeqsDivC_64s_ISfs(Zeq64s val, Zeq64s* pSrcDst, unsigned int len, int scaleFactor) {
    ZEQ_REQUIRE_VECTORS((int)len, pSrcDst);
    FullPrecision precision(val);
    scaleBy(val ? 1 / ldexpl(val, withinReach(scaleFactor)) : 0x1p64L, pSrcDst, len);
    return val ? ZEQ_OK : ZEQ_WARN_DIVISION_BY_ZERO;
}
