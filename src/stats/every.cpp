// The larger or the smaller of two elements, all along two vectors.
#include "blocks/forms.h"
#include "blocks/map.h"
#include "stats/extrema.h"

namespace {

using namespace zeq;

template <auto op, class T> ZeqStatus every(const T* src1, const T* src2, T* dst, int len) {
    return apply(dst, len, op, src1, src2);
}

}  // namespace

ZEQ_BINARY(zeqsMaxEvery_8u, Zeq8u, every<Max>)
ZEQ_BINARY(zeqsMaxEvery_16u, Zeq16u, every<Max>)
ZEQ_BINARY(zeqsMaxEvery_32f, Zeq32f, every<Max>)
ZEQ_BINARY(zeqsMaxEvery_64f, Zeq64f, every<Max>)
ZEQ_BINARY(zeqsMinEvery_8u, Zeq8u, every<Min>)
ZEQ_BINARY(zeqsMinEvery_16u, Zeq16u, every<Min>)
ZEQ_BINARY(zeqsMinEvery_32f, Zeq32f, every<Min>)

#define IN_PLACE(op, T)                                                        \
    ZeqStatus zeqs##op##Every_##T##_I(const Zeq##T* pSrc, Zeq##T* pSrcDst, int len) { \
        return every<op>(pSrc, pSrcDst, pSrcDst, len);                         \
    }
IN_PLACE(Max, 16s) IN_PLACE(Max, 32s)
IN_PLACE(Min, 16s) IN_PLACE(Min, 32s)

// In place, this one alone compares the destination with the source.
ZeqStatus zeqsMinEvery_64f(const Zeq64f* pSrc1, const Zeq64f* pSrc2, Zeq64f* pDst, int len) {
    return every<Min>(pSrc1, pSrc2, pDst, len);
}
ZeqStatus zeqsMinEvery_64f_I(const Zeq64f* pSrc, Zeq64f* pSrcDst, int len) {
    return every<Min>(pSrcDst, pSrc, pSrcDst, len);
}
