// Vectors with their last element first.
#include "blocks/forms.h"
#include "blocks/reverse.h"

namespace {

using namespace zeq;

template <class T> void flipInPlace(T* p, int len) {
    constexpr int N = lanes<T>;
    // Both ends are read before either is written, so the last two registers may overlap.
    for (; len >= N; p += N, len -= 2 * N) {
        T* back = p + len - N;
        Vec<T> first = load(p), last = load(back);
        store(p, reversed<T>(last));
        store(back, reversed<T>(first));
    }
    for (; len > 1; p++, len -= 2) {
        T first = get(p);
        put(p, get(p + len - 1));
        put(p + len - 1, first);
    }
}

template <class T> ZEQ_INLINE ZeqStatus flip(const T* src, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    if (src == dst) flipInPlace(dst, len);
    else mapReversed(dst, len, [](Vec<T> v) { return v; }, src);
    return ZEQ_OK;
}

}  // namespace

ZEQ_UNARY(zeqsFlip_8u, Zeq8u, flip)
ZEQ_UNARY(zeqsFlip_16u, Zeq16u, flip)
ZEQ_UNARY(zeqsFlip_32f, Zeq32f, flip)
ZEQ_UNARY(zeqsFlip_64f, Zeq64f, flip)
ZEQ_UNARY(zeqsFlip_32fc, Zeq32fc, flip)
ZEQ_UNARY(zeqsFlip_64fc, Zeq64fc, flip)
