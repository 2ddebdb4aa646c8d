// Vectors with their last element first.
#include "blocks/forms.h"
#include "blocks/reverse.h"

namespace {

using namespace zeq;

template <class T> void flipInPlace(T* p, int len) {
    constexpr int N = lanes<T>;
    T *front = p, *back = p + len;
    // Both ends are read before either is written, so the last two registers may overlap.
    for (; back - front >= N; front += N, back -= N) {
        Vec<T> first = load(front), last = load(back - N);
        store(front, reversed<T>(last));
        store(back - N, reversed<T>(first));
    }
    for (; back - front > 1; front++, back--) {
        T first = get(front);
        put(front, get(back - 1));
        put(back - 1, first);
    }
}

template <class T> ZeqStatus flip(const T* src, T* dst, int len) {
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
