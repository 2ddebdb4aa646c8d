// Products of real signals' spectra in their packed formats, element by element.
#include "blocks/forms.h"
#include "blocks/map.h"
#include "blocks/parts.h"
#include "blocks/spectrum.h"

namespace {

using namespace zeq;

constexpr auto product = [](auto a, auto b) { return times(a, b); };
constexpr auto productWithConjugate = [](auto a, auto b) { return timesConjugate(a, b); };

template <Format format, auto rule, class T> ZeqStatus multiply(const T* src1, const T* src2, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src1, src2, dst);
    using C = ComplexOf<T>;
    const int pairs = firstBin(format, len), other = middle(format, len);
    if (len % 2 == 0) put(dst + other, get(src1 + other) * get(src2 + other));
    put(dst, get(src1) * get(src2));
    src1 += pairs, src2 += pairs, dst += pairs;
    if (len > 2) map((C*)dst, (len - 1) / 2, rule, (const C*)src1, (const C*)src2);
    return ZEQ_OK;
}

}  // namespace

ZEQ_BINARY(zeqsMulPack_32f, Zeq32f, multiply<Pack, product>)
ZEQ_BINARY(zeqsMulPack_64f, Zeq64f, multiply<Pack, product>)
ZEQ_BINARY(zeqsMulPerm_32f, Zeq32f, multiply<Perm, product>)
ZEQ_BINARY(zeqsMulPerm_64f, Zeq64f, multiply<Perm, product>)

// These conjugate what they write over.
ZeqStatus zeqsMulPackConj_32f_I(const Zeq32f* pSrc, Zeq32f* pSrcDst, int len) {
    return multiply<Pack, productWithConjugate>(pSrc, pSrcDst, pSrcDst, len);
}
ZeqStatus zeqsMulPackConj_64f_I(const Zeq64f* pSrc, Zeq64f* pSrcDst, int len) {
    return multiply<Pack, productWithConjugate>(pSrc, pSrcDst, pSrcDst, len);
}
