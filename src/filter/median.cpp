// Medians of a window that slides over a vector.
//
// Windows of 3, 5, 7 and 9 elements are loaded as that many registers, of which the same lanes belong together:
// fixed networks of minima and maxima give a register of medians. Longer windows are kept in order, the longest in two
// heaps.
#include <algorithm>

#include "blocks/bytes.h"
#include "blocks/check.h"
#include "blocks/history.h"
#include "blocks/order.h"

namespace {

using namespace zeq;

// ---- Short windows -----------------------------------------------------------------------------

// Three elements in order.
template <class V> struct Triple {
    V low, mid, high;
    ZEQ_INLINE Triple(V a, V b, V c) {
        V least = smaller(a, b), most = larger(a, b), rest = larger(least, c);
        low = smaller(least, c), mid = smaller(most, rest), high = larger(most, rest);
    }
};

// The median of maskSize registers: w(k) gives the k-th.
template <int maskSize, class W> ZEQ_INLINE auto medianOf(W w) {
    if constexpr (maskSize == 3) return median(w(0), w(1), w(2));
    else if constexpr (maskSize == 9) {
        Triple a(w(0), w(1), w(2)), b(w(3), w(4), w(5)), c(w(6), w(7), w(8));
        return median(larger(larger(a.low, b.low), c.low), median(a.mid, b.mid, c.mid),
                      smaller(smaller(a.high, b.high), c.high));
    } else {
        // Without their lowest and highest, four elements leave the two in the middle.
        auto least = smaller(w(0), w(1)), most = larger(w(0), w(1));
        auto least2 = smaller(w(2), w(3)), most2 = larger(w(2), w(3));
        auto p = larger(least, least2), q = smaller(most, most2);
        if constexpr (maskSize == 5) return median(p, q, w(4));
        // Two more take the places of those, and the same again.
        auto g = larger(smaller(least, least2), smaller(w(4), w(5)));
        auto h = smaller(larger(most, most2), larger(w(4), w(5)));
        return median(larger(smaller(h, q), smaller(g, p)), smaller(larger(g, p), larger(h, q)), w(6));
    }
}

// `history` has the maskSize - 1 elements before src[0]. The vector may be filtered in place, so the last results
// are stored first, and the first ones come from a copy of their windows: those that reach into the history, and as
// many more as leave whole registers to the others.
template <int maskSize, class T> void filterShort(const T* src, T* dst, int len, const T* history) {
    constexpr int N = lanes<T>, before = maskSize - 1;
    const int head = len < before ? len : before + (len - before) % N;
    T seam[before + before + N + N];
    memcpy(seam, history, before * sizeof(T));
    memcpy(seam + before, src, head * sizeof(T));
    memset(seam + before + head, 0, N * sizeof(T));

    auto medians = [](const T* window) __attribute__((always_inline)) {
        return medianOf<maskSize>([=](int k) __attribute__((always_inline)) { return load(window + k); });
    };
    for (int i = len - N; i >= head; i -= N) store(dst + i, medians(src + i - before));
    int i = 0;
    for (; i <= head - N; i += N) store(dst + i, medians(seam + i));
    if (i < head) storeFirst<N>(dst + i, medians(seam + i), head - i);
}

// ---- Long windows ------------------------------------------------------------------------------

// Windows of elements' keys.
template <class T> ZEQ_INLINE void putKey(T* p, Key<T> key) {
    if constexpr (std::is_integral_v<T>) put(p, key);
    else put((Key<T>*)p, turnedBelowZero<Key<T>>(key));
}

// Both kinds of long windows lie in the caller's buffer, of 16 bytes for each element and at any address. element(i)
// gives the elements that they begin with.

// A window in order, which one pass without a branch restores.
template <class K> class SortedWindow {
    static constexpr int N = lanes<K>, bytes = sizeof(K);

public:
    static constexpr int most = 512 / bytes;            // longer ones are faster as heaps

    template <class Element>
    SortedWindow(void* buffer, int size, Element element) : elements((Loose<K>*)buffer), size(size) {
        for (int i = 0; i < size; i++) elements[i].value = sorted[i] = element(i);
        std::sort(sorted, sorted + size);
        std::fill_n(sorted + size, 2 * N, highest<K>);
    }
    K median() const { return sorted[size / 2]; }

    // Without the old element, a place has its own element or the next. With the new one, it has the middle one of
    // that, the one before and the new one.
    void replace(int i, K element) {
        const Vec<K> removed = splat(elements[i].value), added = splat(element);
        elements[i].value = element;
        Vec<K> v = load(sorted), restBefore = splat(lowest<K>);
        for (int k = 0; k < size; k += N) {
            const Vec<K> behind = load(sorted + k + N);
            const Vec<K> rest = v < removed ? v : (Vec<K>)_mm_alignr_epi8((__m128i)behind, (__m128i)v, bytes);
            const Vec<K> before = (Vec<K>)_mm_alignr_epi8((__m128i)rest, (__m128i)restBefore, 16 - bytes);
            store(sorted + k, smaller(larger(before, added), rest));
            v = behind, restBefore = rest;
        }
    }

private:
    alignas(16) K sorted[most + 2 * N];                 // the highest number stands behind the window
    Loose<K>* const elements;                           // as they came
    const int size;
};

// Two heaps with the median between them, at place 0: the higher half from 1 on, the lower half from -1 on down. Place
// k stands between the median and places 2 k and 2 k + 1, or 2 k - 1 in the lower half.
template <class K> class HeapWindow {
    Loose<K>* const at;                 // the element at each place
    Loose<int> *const number, *const place;         // which one it is, and back
    const int half;

    void put(int k, K element, int i) { at[k].value = element, number[k].value = i, place[i].value = k; }
    void move(int from, int to) { put(to, at[from].value, number[from].value); }

public:
    template <class Element>
    HeapWindow(void* buffer, int size, Element element)
        : at((Loose<K>*)buffer + size / 2), number((Loose<int>*)((Loose<K>*)buffer + size) + size / 2),
          place(number - size / 2 + size), half(size / 2) {
        for (int i = 0; i < size; i++) put(i - half, element(0), i);
        for (int i = 1; i < size; i++) replace(i, element(i));
    }
    K median() const { return at[0].value; }

    void replace(int i, K element) {
        int k = place[i].value, side = k > 0 ? 1 : -1;
        auto isNearer = [&](K a, K b) { return side > 0 ? a < b : b < a; };
        for (; k != 0 && isNearer(element, at[k / 2].value); k /= 2) move(k / 2, k);
        if (k == 0) side = at[1].value < element ? 1 : -1;
        while (true) {
            int next = k == 0 ? side : 2 * k;
            if (next * side > half) break;
            if (k != 0 && next * side < half && isNearer(at[next + side].value, at[next].value)) next += side;
            if (!isNearer(at[next].value, element)) break;
            move(next, k);
            k = next;
        }
        put(k, element, i);
    }
};

// ---- Both --------------------------------------------------------------------------------------

// One array may serve as both delay lines, so the old one is read before the new one is written; and that comes
// before the results, which may replace the source.
template <int maskSize, class T>
void filterFixed(const T* src, T* dst, int len, const T* history, T* next) {
    T window[maskSize - 1];
    if (history) memcpy(window, (const void*)history, sizeof window);
    else std::fill_n(window, maskSize - 1, get(src));
    if (next) keepLast(next, window, maskSize - 1, src, len);
    filterShort<maskSize>(src, dst, len, window);
}

template <class Window, class T>
void filterLong(const T* src, T* dst, int len, int maskSize, const T* history, T* next, void* buffer) {
    Window window(buffer, maskSize, [=](int i) { return keyAt(history && i < maskSize - 1 ? history + i : src); });
    if (next && history) keepLast(next, history, maskSize - 1, src, len);
    else if (next) {
        std::fill_n((Loose<T>*)next, maskSize - 1, Loose<T>{get(src)});
        keepLast(next, next, maskSize - 1, src, len);
    }
    putKey(dst, window.median());
    for (int i = 1, oldest = 0; i < len; i++) {
        window.replace(oldest, keyAt(src + i));
        if (++oldest == maskSize) oldest = 0;
        putKey(dst + i, window.median());
    }
}

// The work buffer holds a long window in elements of up to 8 bytes, with two numbers for each.
constexpr int bytesPerElement = 16;
constexpr int oddMask(int maskSize) { return maskSize - (maskSize % 2 == 0); }
constexpr bool isMask(int maskSize) { return maskSize >= 1 && oddMask(maskSize) <= INT32_MAX / bytesPerElement; }
constexpr ZeqStatus statusOf(int maskSize) { return maskSize % 2 ? +ZEQ_OK : +ZEQ_WARN_EVEN_MASK; }

template <class T>
ZeqStatus filterMedian(const T* pSrc, T* pDst, int len, int maskSize, const T* pDlySrc, T* pDlyDst, Zeq8u* pBuffer) {
    ZEQ_REQUIRE_VECTORS(len, pSrc, pDst);
    ZEQ_REQUIRE(isMask(maskSize), ZEQ_ERR_MASK_SIZE);
    ZEQ_REQUIRE(notNull(pBuffer), ZEQ_ERR_NULL);
    const int size = oddMask(maskSize);
    switch (size) {
    case 1: if (pSrc != pDst) MoveBytes(pSrc, pDst, (size_t)len * sizeof(T)); break;
    case 3: filterFixed<3>(pSrc, pDst, len, pDlySrc, pDlyDst); break;
    case 5: filterFixed<5>(pSrc, pDst, len, pDlySrc, pDlyDst); break;
    case 7: filterFixed<7>(pSrc, pDst, len, pDlySrc, pDlyDst); break;
    case 9: filterFixed<9>(pSrc, pDst, len, pDlySrc, pDlyDst); break;
    default:
        if (size <= SortedWindow<Key<T>>::most)
            filterLong<SortedWindow<Key<T>>>(pSrc, pDst, len, size, pDlySrc, pDlyDst, pBuffer);
        else filterLong<HeapWindow<Key<T>>>(pSrc, pDst, len, size, pDlySrc, pDlyDst, pBuffer);
    }
    return statusOf(maskSize);
}

}  // namespace

ZeqStatus zeqsFilterMedianGetBufferSize(int maskSize, ZeqDataType dataType, int* pBufferSize) {
    ZEQ_REQUIRE(notNull(pBufferSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isMask(maskSize), ZEQ_ERR_MASK_SIZE);
    ZEQ_REQUIRE(dataType == ZEQ_TYPE_8U || dataType == ZEQ_TYPE_16S || dataType == ZEQ_TYPE_32S ||
                dataType == ZEQ_TYPE_32F || dataType == ZEQ_TYPE_64F, ZEQ_ERR_DATA_TYPE);
    *pBufferSize = oddMask(maskSize) * bytesPerElement;
    return statusOf(maskSize);
}

#define MEDIAN(T)                                                                                               \
    ZeqStatus zeqsFilterMedian_##T(const Zeq##T* pSrc, Zeq##T* pDst, int len, int maskSize,                      \
                                   const Zeq##T* pDlySrc, Zeq##T* pDlyDst, Zeq8u* pBuffer) {                     \
        return filterMedian(pSrc, pDst, len, maskSize, pDlySrc, pDlyDst, pBuffer);                               \
    }                                                                                                           \
    ZeqStatus zeqsFilterMedian_##T##_I(Zeq##T* pSrcDst, int len, int maskSize, const Zeq##T* pDlySrc,            \
                                       Zeq##T* pDlyDst, Zeq8u* pBuffer) {                                        \
        return filterMedian(pSrcDst, pSrcDst, len, maskSize, pDlySrc, pDlyDst, pBuffer);                         \
    }
MEDIAN(8u)
MEDIAN(16s)
MEDIAN(32s)
MEDIAN(32f)
MEDIAN(64f)
