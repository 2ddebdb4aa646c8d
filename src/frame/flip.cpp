// Vectors with their last element first.
#include "blocks/forms.h"
#include "blocks/vec.h"

namespace {

using namespace zeq;

// The lanes of a register in reverse order.
template <class T> ZEQ_INLINE Vec<T> reversed(Vec<T> v) {
    struct Order { unsigned char lane[16]; };
    static constexpr Order order = [] {
        Order o = {};
        for (unsigned i = 0; i < 16; i++) o.lane[i] = 16 - sizeof(T) - i / sizeof(T) * sizeof(T) + i % sizeof(T);
        return o;
    }();
    return (Vec<T>)_mm_shuffle_epi8((__m128i)v, _mm_loadu_si128((const __m128i*)&order));
}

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
    if (src == dst) {
        flipInPlace(dst, len);
        return ZEQ_OK;
    }
    constexpr int N = lanes<T>;
    if (len < N) {
        for (int i = 0; i < len; i++) put(dst + i, get(src + len - 1 - i));
        return ZEQ_OK;
    }
    const T* back = src + len - N;
#pragma GCC unroll 4
    for (int i = 0; i < len - N; i += N) store(dst + i, reversed<T>(load(back - i)));
    store(dst + len - N, reversed<T>(load(src)));
    return ZEQ_OK;
}

}  // namespace

ZEQ_UNARY(zeqsFlip_8u, Zeq8u, flip)
ZEQ_UNARY(zeqsFlip_16u, Zeq16u, flip)
ZEQ_UNARY(zeqsFlip_32f, Zeq32f, flip)
ZEQ_UNARY(zeqsFlip_64f, Zeq64f, flip)
ZEQ_UNARY(zeqsFlip_32fc, Zeq32fc, flip)
ZEQ_UNARY(zeqsFlip_64fc, Zeq64fc, flip)
