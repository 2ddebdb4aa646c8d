// The bytes of every element in reverse order.
#include "blocks/forms.h"
#include "blocks/map.h"

namespace {

using namespace zeq;

// The shuffle that reverses each run of `size` bytes. What is left at the end stays.
template <int size> struct ReverseRuns {
    unsigned char lane[16];
    constexpr ReverseRuns() : lane() {
        for (int i = 0; i < 16; i++) {
            int run = i / size * size;
            lane[i] = run + size <= 16 ? run + size - 1 - i % size : i;
        }
    }
};

template <int size> ZEQ_INLINE __m128i swapped(__m128i v) {
    static constexpr ReverseRuns<size> order;
    return _mm_shuffle_epi8(v, _mm_loadu_si128((const __m128i*)&order));
}

template <class T> ZeqStatus swapBytes(const T* src, T* dst, int len) {
    return apply(dst, len, [](Vec<T> v) { return (Vec<T>)swapped<sizeof(T)>((__m128i)v); }, src);
}

// Five elements of three bytes a step. The sixteenth byte is written as it was read and gets its turn in the next
// step, whose elements are read before that: a register that is read right behind such a write waits for it.
ZeqStatus swapBytes(const Zeq24u* src, Zeq24u* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    int i = 0;
    if (len > 5) {
        __m128i next = (__m128i)load((const Zeq8u*)src);
        for (; i < len - 10; i += 5) {
            __m128i v = next;
            next = (__m128i)load((const Zeq8u*)(src + i + 5));
            _mm_storeu_si128((__m128i*)(dst + i), swapped<3>(v));
        }
        _mm_storeu_si128((__m128i*)(dst + i), swapped<3>(next));
        i += 5;
    }
    for (; i < len; i++) {
        Zeq24u x = src[i];
        dst[i] = {{x.bytes[2], x.bytes[1], x.bytes[0]}};
    }
    return ZEQ_OK;
}

}  // namespace

ZEQ_UNARY(zeqsSwapBytes_16u, Zeq16u, swapBytes)
ZEQ_UNARY(zeqsSwapBytes_24u, Zeq24u, swapBytes)
ZEQ_UNARY(zeqsSwapBytes_32u, Zeq32u, swapBytes)
ZEQ_UNARY(zeqsSwapBytes_64u, Zeq64u, swapBytes)
