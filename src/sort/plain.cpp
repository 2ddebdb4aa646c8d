// Vectors sorted where they are.
#include "sort/sort.h"

#include <algorithm>
#include <bit>

#include "blocks/bytes.h"
#include "blocks/fold.h"
#include "blocks/map.h"
#include "sort/few.h"

namespace zeq {
namespace {

// ---- Quicksort, a register at a time -----------------------------------------------------------

// For each set of lanes, the shuffle that moves them behind the others.
template <int size> struct Deal {
    static constexpr int N = 16 / size;
    alignas(16) unsigned char order[1 << N][16];
    constexpr Deal() : order() {
        for (unsigned set = 0; set < 1 << N; set++)
            for (int i = 0, low = 0, high = N - std::popcount(set); i < N; i++) {
                int place = set >> i & 1 ? high++ : low++;
                for (int byte = 0; byte < size; byte++) order[set][place * size + byte] = i * size + byte;
            }
    }
};
template <int size> constexpr Deal<size> deal;

// Moves the elements above the pivot, or those equal to it as well, behind the others, and counts these
// others. There must be more than a few.
template <bool orEqual, class T> __attribute__((noinline, regparm(3))) int partition(T* v, int len, T at) {
    constexpr int N = lanes<T>, atOnce = 4, step = atOnce * N;
    const Vec<T> pivot = splat(at);
    T *low = v, *high = v + len / N * N;        // what lies outside of them is in its place

    // Both ends wait aside, so that there is always room for the next registers on both sides.
    const int ends = 2 * atOnce + len / N % atOnce;
    Vec<T> aside[3 * atOnce];
    const T *from = v + step, *to = from + (len / N - ends) * N;
    for (int i = 0; i < ends; i++) aside[i] = load(i < atOnce ? v + i * N : to + (i - atOnce) * N);

    auto place = [&](Vec<T> x) __attribute__((always_inline)) {
        unsigned above = lanesWhere<T>(orEqual ? x >= pivot : x > pivot);
        x = (Vec<T>)_mm_shuffle_epi8((__m128i)x, *(const __m128i*)deal<sizeof(T)>.order[above]);
        store(low, x);
        store(high - N, x);
        int count = std::popcount(above);
        low += N - count;
        high -= count;
    };
    while (from != to) {
        const T* next = from;
        if (bytesBetween(low, from) <= bytesBetween(to, high)) from += step;
        else next = to -= step;
        Vec<T> x[atOnce];
#pragma GCC unroll 4
        for (int k = 0; k < atOnce; k++) x[k] = load(next + k * N);
#pragma GCC unroll 4
        for (int k = 0; k < atOnce; k++) place(x[k]);
    }
    for (int i = 0; i < ends; i++) place(aside[i]);

    for (T* last = v + len / N * N; last < v + len; last++) {       // less than a register
        T x = get(last);
        put(last, get(low));
        put(low, x);
        low += !(orEqual ? x >= at : x > at);
    }
    return bytesBetween(v, low) / sizeof(T);
}

template <class T> ZEQ_INLINE T middle(T a, T b, T c) {
    return std::max(std::min(a, b), std::min(std::max(a, b), c));
}

// The median of a sample.
template <class T> ZEQ_INLINE T choosePivot(const T* v, int len) {
    constexpr int N = lanes<T>;
    if (len > 1000) {
        T sample[few<T, 8>];
        for (int i = 0; i < 8; i++) store(sample + i * N, load(v + len / 16 + len / 8 * i));
        sortFew<T, 8>(sample, few<T, 8>);
        return sample[few<T, 8> / 2];
    }
    Vec<T> a = load(v + len / 4), b = load(v + len / 2), c = load(v + len / 4 * 3);
    exchange(a, b);
    b = larger(a, smaller(b, c));
    return N == 2 ? b[0] : middle(b[0], b[1], b[N - 1]);
}

}  // namespace

template <class T> void sortAscending(T* v, int len, int partitions) {
    while (len > few<T>) {
        if (partitions-- == 0) {
            auto* loose = (Loose<T>*)v;
            return sortByHeap(len, [=](int i, int j) { return loose[i].value < loose[j].value; },
                              [=](int i, int j) { std::swap(loose[i], loose[j]); });
        }
        T pivot = choosePivot(v, len);
        int low = partition<false>(v, len, pivot);
        if (low == len) {               // the pivot is the largest element, perhaps many times
            len = partition<true>(v, len, pivot);
        } else if (low < len - low) {
            sortAscending(v, low, partitions);
            v += low, len -= low;
        } else {
            sortAscending(v + low, len - low, partitions);
            len = low;
        }
    }
    if (len > 1) sortFew(v, len);
}
template ZEQ_SHARED void sortAscending(Zeq16u*, int, int);
template ZEQ_SHARED void sortAscending(Zeq16s*, int, int);
template ZEQ_SHARED void sortAscending(Zeq32s*, int, int);
template ZEQ_SHARED void sortAscending(Zeq32f*, int, int);
template ZEQ_SHARED void sortAscending(Zeq64f*, int, int);

// A byte has so few values that counting them is enough.
static void sortBytes(Zeq8u* v, int len, bool descending) {
    unsigned count[4][256] = {};        // in turn: adding to the same one again and again takes longer
    for (int i = 0; i < len; i++) count[i % 4][v[i]]++;
    for (int i = 0; i < 256; i++) {
        int x = descending ? 255 - i : i;
        unsigned n = count[0][x] + count[1][x] + count[2][x] + count[3][x];
        SetFill(_mm_set1_epi8(x), v, n);
        v += n;
    }
}

}  // namespace zeq

// ---- The exports -------------------------------------------------------------------------------

namespace {

using namespace zeq;

// Last element first.
void flip(Zeq16u* v, int len) { zeqsFlip_16u_I(v, len); }
void flip(Zeq16s* v, int len) { zeqsFlip_16u_I((Zeq16u*)v, len); }
void flip(Zeq32s* v, int len) { zeqsFlip_32f_I((Zeq32f*)v, len); }
void flip(Zeq32f* v, int len) { zeqsFlip_32f_I(v, len); }
void flip(Zeq64f* v, int len) { zeqsFlip_64f_I(v, len); }

// Whether there are NaNs, or elements that equal zero with other bits: negative zeros, and subnormal
// numbers where the processor takes these for zeros.
template <class T> bool hasTwins(const T* v, int len) {
    using Bits = Vec<std::conditional_t<sizeof(T) == 4, Zeq32s, Zeq64s>>;
    return any(fold<lanes<T>>(len, Bits{}, [](Bits found, Vec<T> x) {
        return found | (Bits)(x != x) | ((Bits)(x == 0) & (Bits)((Bits)x != 0));
    }, [](Bits a, Bits b) { return a | b; }, v));
}

template <bool descending, class T> bool inOrder(const T* v, int len) {
    int i = 1;
    while (i < len && (descending ? get(v + i) <= get(v + i - 1) : get(v + i - 1) <= get(v + i))) i++;
    return i == len;
}

template <bool descending, class T> ZeqStatus sort(T* v, int len) {
    ZEQ_REQUIRE_VECTORS(len, v);
    if constexpr (std::is_floating_point_v<T>)
        if (hasTwins(v, len)) return sortInSteps<descending>(v, len), ZEQ_OK;
    if (len > few<T>) {         // long enough to look first
        if (inOrder<descending>(v, len)) return ZEQ_OK;
        if (inOrder<!descending>(v, len)) return flip(v, len), ZEQ_OK;
    }
    sortAscending(v, len, 2 * std::bit_width((unsigned)len));
    if (descending) flip(v, len);
    return ZEQ_OK;
}

// Bytes are counted, unless they are so few that running through all values takes longer.
template <bool descending> ZeqStatus sort(Zeq8u* v, int len) {
    ZEQ_REQUIRE_VECTORS(len, v);
    constexpr int few = 512;
    if (len > few) return sortBytes(v, len, descending), ZEQ_OK;
    Zeq16u wide[few];
    map(wide, len, [](auto x) { return (Vec<Zeq16u>)_mm_cvtepu8_epi16((__m128i)x); }, v);
    sort<descending>(wide, len);
    map(v, len, [](auto x) { return (Vec<Zeq8u>)_mm_packus_epi16((__m128i)x, (__m128i)x); }, wide);
    return ZEQ_OK;
}

}  // namespace

#define SORT(T)                                                                                             \
    ZeqStatus zeqsSortAscend_##T##_I(Zeq##T* pSrcDst, int len) { return sort<false>(pSrcDst, len); }         \
    ZeqStatus zeqsSortDescend_##T##_I(Zeq##T* pSrcDst, int len) { return sort<true>(pSrcDst, len); }

SORT(8u)
SORT(16u)
SORT(16s)
SORT(32s)
SORT(32f)
SORT(64f)
