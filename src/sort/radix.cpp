// Sorts by one byte after the other, the lowest first: of elements, or of their places.
#include <stdlib.h>

#include <algorithm>
#include <type_traits>
#include <utility>

#include "blocks/bytes.h"
#include "blocks/map.h"
#include "sort/sort.h"

namespace {

using namespace zeq;

// The buffer holds a table of counters for each byte, then as many items as there are to sort.
using Table = Loose<Zeq32u>[256];

// Below zero, every bit but the sign is flipped, so that floats compare as signed integers do.
// -2.0f, 0xC0000000, becomes 0xBFFFFFFF, and -1.0f, 0xBF800000, becomes 0xC07FFFFF, which is now
// the larger one. The sign stays, so a second call restores the elements.
template <class Bits> void turnBelowZero(Bits* v, int len) {
    map(v, len, [](auto x) { return turnedBelowZero<Bits>(x); }, v);
}

// A byte of what an element becomes by that.
template <class T> ZEQ_INLINE Zeq8u digit(const Zeq8u* element, int place) {
    constexpr int highest = sizeof(T) - 1;
    if constexpr (!std::is_floating_point_v<T>) return element[place];
    // The highest byte keeps its sign bit, since that bit tells whether to flip: for -1.0f the
    // byte 0xBF becomes 0xC0. The last pass can then order floats like signed integers.
    const Zeq8u turned = place == highest ? 0x7F : 0xFF;
    return element[place] ^ ((Zeq8s)element[highest] >> 7 & turned);
}

// So few items are in their places, one by one, before the tables would be cleared and added up.
template <class T> constexpr int mostOneByOne = 10 * sizeof(T) + 4;
// Insertion from the left, without the buffer. Items before i are in order at the start of each
// round.
template <class T, class Item, class Find> void sortOneByOne(Item* items, int len, bool descending, Find elementOf) {
    for (int i = 1, place; i < len; i++) {
        const Item item = get(items + i);
        const Key<T> key = keyAt((const T*)elementOf(items + i));
        // Taken before anything moves: the item's own slot may be overwritten below, and
        // elementOf() may point right into it.
        for (place = i; place > 0; place--) {
            const Key<T> before = keyAt((const T*)elementOf(items + place - 1));
            // Stopping at an equal key as well keeps equal items in order, in both directions.
            if (descending ? before >= key : before <= key) break;
            put(items + place, get(items + place - 1));
        }
        put(items + place, item);
    }
}

// Stands alone, so that few items, which don't get here, have the registers to themselves.
template <class T, class Item, class Find>
__attribute__((noinline)) void sortByTables(Item* items, int len, Zeq8u* buffer, bool descending, Find elementOf) {
    constexpr int bytes = sizeof(T);
    auto* tables = (Table*)buffer;
    // The counters are added to from zero, and the caller's buffer may hold anything.
    zeqsZero_8u(buffer, bytes * sizeof(Table));
    for (int i = 0; i < len; i++) {
        const Zeq8u* element = elementOf(items + i);
#pragma GCC unroll 8
        // One run counts the digits for all passes, because moving items around doesn't change how
        // often a digit occurs.
        for (int place = 0; place < bytes; place++) tables[place][digit<T>(element, place)].value++;
    }

    // The items take turns between their own vector and the space behind the tables. `from` is the
    // side that holds the latest order.
    Item *from = items, *to = (Item*)(buffer + bytes * sizeof(Table));
    for (int place = 0; place < bytes; place++) {
        auto& next = tables[place];
        // Such a pass would only copy. Skipping it leaves `from` and `to` as they are, so the next
        // pass still reads the latest order.
        if ((int)next[digit<T>(elementOf(from), place)].value == len) continue;   // it is the same in all of them
        // From counts to the places of the first element with each digit, in the order of the digits.
        const int first = (std::is_signed_v<T> && place == bytes - 1 ? 0x80 : 0) ^ (descending ? 0xFF : 0);
        unsigned start = 0;
        // `i ^ first` runs through the digits in sorted order: from 0x00 for unsigned ascending,
        // from 0x80 for a signed highest byte, from 0xFF or 0x7F when these descend. Each count is
        // replaced by the sum of those before it: 3, 0, 2 become 0, 3, 3.
        for (int i = 0; i < 256; i++) start += std::exchange(next[i ^ first], {start}).value;
        // Going forward and filling each digit's range from its start keeps equal digits in order.
        // The passes before this one would be lost otherwise.
        for (int i = 0; i < len; i++) moveElement(from + i, to + next[digit<T>(elementOf(from + i), place)].value++);
        std::swap(from, to);
    }
    // After an odd number of moving passes the result is in the buffer. After an even number
    // `from` is `items` itself.
    MoveBytes(from, items, len * sizeof(Item));
}

// Sorts items by the elements of T that elementOf() finds for them. Equal ones stay in order.
template <class T, class Item, class Find>
ZEQ_INLINE void sortByBytes(Item* items, int len, Zeq8u* buffer, bool descending, Find elementOf) {
    // With 4-byte elements, 44 items still go one by one and 45 go through the tables.
    if (len <= mostOneByOne<T>) sortOneByOne<T>(items, len, descending, elementOf);
    else sortByTables<T>(items, len, buffer, descending, elementOf);
}

template <class T> ZeqStatus sort(T* v, int len, Zeq8u* buffer, bool descending) {
    ZEQ_REQUIRE_VECTORS(len, v, buffer);
    // Single bytes need no passes, and the buffer is left untouched.
    if constexpr (sizeof(T) == 1) return (descending ? zeqsSortDescend_8u_I : zeqsSortAscend_8u_I)(v, len);
    else sortByBytes<T>(v, len, buffer, descending, [](const T* x) { return (const Zeq8u*)x; });
    return ZEQ_OK;
}
template <class T> requires std::is_floating_point_v<T>
ZeqStatus sort(T* v, int len, Zeq8u* buffer, bool descending) {
    // Checked before the elements are turned, so that a refused call leaves them unchanged.
    ZEQ_REQUIRE_VECTORS(len, v, buffer);
    auto* keys = (Key<T>*)v;
    // The integer sort then decides by bits alone: -0 comes before 0 in ascending order, and NaNs
    // go to the ends according to their signs.
    turnBelowZero(keys, len);
    sort(keys, len, buffer, descending);
    turnBelowZero(keys, len);
    return ZEQ_OK;
}

// Only the places move, while src is read through them in each pass. Equal elements keep ascending
// places, even when sorting descending.
template <class T>
ZeqStatus sortIndex(const T* src, int stride, int* index, int len, Zeq8u* buffer, bool descending) {
    ZEQ_REQUIRE_VECTORS(len, src, index, buffer);
    // Widened first, because the lowest int has no positive counterpart in 32 bits. The next line
    // then refuses it.
    const Zeq64u step = std::abs((Zeq64s)stride);
    // Elements may not overlap, which rules out a stride of 0 too. The product matters where
    // size_t has 32 bits: 70000 elements 70000 bytes apart don't fit.
    ZEQ_REQUIRE(sizeof(T) <= step && step <= INT32_MAX && len * step <= SIZE_MAX, ZEQ_ERR_LENGTH);
    for (int i = 0; i < len; i++) put(index + i, i);
    sortByBytes<T>(index, len, buffer, descending, [=](const int* place) {
        // The product wraps around as unsigned and becomes negative again by the cast: place 3
        // with stride -8 gives -24.
        return (const Zeq8u*)src + (ptrdiff_t)((size_t)get(place) * stride);     // which may lead downward
    });
    return ZEQ_OK;
}

}  // namespace

// ---- The exports -------------------------------------------------------------------------------

#define SORT(T, L, Length)                                                                          \
    ZeqStatus zeqsSortRadixAscend_##T##_I##L(Zeq##T* pSrcDst, Length len, Zeq8u* pBuffer) {         \
        return sort(pSrcDst, len, pBuffer, false);                                                  \
    }                                                                                               \
    ZeqStatus zeqsSortRadixDescend_##T##_I##L(Zeq##T* pSrcDst, Length len, Zeq8u* pBuffer) {        \
        return sort(pSrcDst, len, pBuffer, true);                                                   \
    }

SORT(8u, , int) SORT(16u, , int) SORT(16s, , int)
SORT(32u, , int) SORT(32s, , int) SORT(32f, , int) SORT(64f, , int)
SORT(32s, _L, ptrdiff_t) SORT(32f, _L, ptrdiff_t)
SORT(64s, _L, ptrdiff_t) SORT(64u, _L, ptrdiff_t) SORT(64f, _L, ptrdiff_t)

#define SORT_INDEX(T, L, Length)                                                                    \
    ZeqStatus zeqsSortRadixIndexAscend_##T##L(const Zeq##T* pSrc, int strideBytes, int* pDstIndx,   \
                                              Length len, Zeq8u* pBuffer) {                         \
        return sortIndex(pSrc, strideBytes, pDstIndx, len, pBuffer, false);                         \
    }                                                                                               \
    ZeqStatus zeqsSortRadixIndexDescend_##T##L(const Zeq##T* pSrc, int strideBytes, int* pDstIndx,  \
                                               Length len, Zeq8u* pBuffer) {                        \
        return sortIndex(pSrc, strideBytes, pDstIndx, len, pBuffer, true);                          \
    }

SORT_INDEX(8u, , int) SORT_INDEX(16u, , int) SORT_INDEX(16s, , int)
SORT_INDEX(32u, , int) SORT_INDEX(32s, , int) SORT_INDEX(32f, , int)
SORT_INDEX(64s, _L, ptrdiff_t) SORT_INDEX(64u, _L, ptrdiff_t)

// ---- Sizes of the buffer -----------------------------------------------------------------------

namespace {

// What callers are told to provide for the tables, more than they take.
struct Type { int bytes, tables; };
// One table takes 1024 bytes, so types of one and two bytes get exactly what they need. The
// default is reached by 64-bit types alone, as bufferSize() turns away what isn't served first.
constexpr Type typeOf(ZeqDataType type) {
    switch (type) {
    case ZEQ_TYPE_8U: return {1, 1024};
    case ZEQ_TYPE_16U: case ZEQ_TYPE_16S: return {2, 2048};
    case ZEQ_TYPE_32U: case ZEQ_TYPE_32S: case ZEQ_TYPE_32F: return {4, 20480};
    default: return {8, 40960};
    }
}

template <class Size>
ZeqStatus bufferSize(Size len, ZeqDataType type, std::initializer_list<ZeqDataType> served, Size* pSize,
                     bool places = false) {
    ZEQ_REQUIRE(notNull(pSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(len >= 1, ZEQ_ERR_LENGTH);
    // An unserved type sets the size to 0, whereas the other errors leave it unwritten.
    if (std::find(served.begin(), served.end(), type) == served.end()) return *pSize = 0, ZEQ_ERR_DATA_TYPE;
    const auto [bytes, tables] = typeOf(type);
    // An index sort moves ints, whatever the elements are: 1000 places of 64-bit elements take
    // 4000 + 40960 bytes, the elements themselves 8000 + 40960.
    Zeq64s size = (Zeq64s)len * (places ? sizeof(int) : bytes) + tables;
    // This limit holds for the ptrdiff_t variants as well.
    ZEQ_REQUIRE(size <= INT32_MAX, ZEQ_ERR_SIZE);
    *pSize = size;
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsSortRadixGetBufferSize(int len, ZeqDataType dataType, int* pSize) {
    return bufferSize(len, dataType, {ZEQ_TYPE_8U, ZEQ_TYPE_16U, ZEQ_TYPE_16S, ZEQ_TYPE_32U, ZEQ_TYPE_32S,
                                      ZEQ_TYPE_32F, ZEQ_TYPE_64F}, pSize);
}
ZeqStatus zeqsSortRadixGetBufferSize_L(ptrdiff_t len, ZeqDataType dataType, ptrdiff_t* pSize) {
    return bufferSize(len, dataType, {ZEQ_TYPE_32S, ZEQ_TYPE_32F, ZEQ_TYPE_64U, ZEQ_TYPE_64S, ZEQ_TYPE_64F}, pSize);
}
ZeqStatus zeqsSortRadixIndexGetBufferSize(int len, ZeqDataType dataType, int* pSize) {
    return bufferSize(len, dataType, {ZEQ_TYPE_8U, ZEQ_TYPE_16U, ZEQ_TYPE_16S, ZEQ_TYPE_32U, ZEQ_TYPE_32S,
                                      ZEQ_TYPE_32F}, pSize, true);
}
ZeqStatus zeqsSortRadixIndexGetBufferSize_L(ptrdiff_t len, ZeqDataType dataType, ptrdiff_t* pSize) {
    return bufferSize(len, dataType, {ZEQ_TYPE_64U, ZEQ_TYPE_64S}, pSize, true);
}
