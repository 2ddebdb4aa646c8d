// Values counted, looked up and replaced.
#include <limits>

#include "blocks/fold.h"
#include "blocks/order.h"

namespace {

using namespace zeq;

// ---- The nearest entry of a table --------------------------------------------------------------

// Where the table is cut in halves also decides what one that is out of order gives.
ZEQ_INLINE int nearest(int value, const Zeq16u* table, int len) {
    if (value <= get(table)) return 0;
    if (value >= get(table + len - 1)) return len - 1;
    int first = 0;                          // the value lies between this entry and the one `rest` further on
    for (int rest = len - 1; rest > 1;) {
        int half = rest / 2;
        bool below = value < get(table + first + half);
        rest = below ? half : rest - half;
        first = below ? first : first + half;
    }
    return value - get(table + first) <= get(table + first + 1) - value ? first : first + 1;
}

// ---- NaNs --------------------------------------------------------------------------------------

// Told by their bits, which raises no exception, and written only where they are.
template <class Bits, class T> ZeqStatus replaceNaNs(T* srcDst, int len, T value) {
    ZEQ_REQUIRE_VECTORS(len, srcDst);
    constexpr int N = lanes<T>, atOnce = 4 * N, lower = 8 * sizeof(T) - 32;
    constexpr Bits magnitude = std::numeric_limits<Bits>::max();
    const Bits by = bits<Bits>(value), infinity = bits<Bits>(std::numeric_limits<T>::infinity());
    auto isNaN = [=](auto x) { return (x & magnitude) > infinity; };

    // The upper words alone say at once where there is neither a NaN nor an infinity.
    const Vec<Zeq32s> upper = (Vec<Zeq32s>)splat(Bits(magnitude >> lower << lower));
    Bits* v = (Bits*)srcDst;
    int i = 0;
    for (; i <= len - atOnce; i += atOnce) {
        Vec<Bits> x[4];
        Vec<Zeq32s> most{};
        for (int k = 0; k < 4; k++) x[k] = load(v + i + k * N), most = larger(most, (Vec<Zeq32s>)x[k] & upper);
        if (any(most >= Zeq32s(infinity >> lower)))
            for (int k = 0; k < 4; k++)
                if (Vec<Bits> found = isNaN(x[k]); any(found)) store(v + i + k * N, found ? splat(by) : x[k]);
    }
    for (; i < len; i++)
        if (isNaN(get(v + i))) put(v + i, by);
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsCountInRange_32s(const Zeq32s* pSrc, int len, int* pCount, Zeq32s lower, Zeq32s upper) {
    ZEQ_REQUIRE_VECTORS(len, pSrc, single(pCount));
    // Moved so that the first value within the range is the lowest of all, they take one comparison.
    const Zeq32u width = upper > lower ? (Zeq32u)upper - lower - 1 : 0, lowest = 0x80000000;
    const Vec<Zeq32u> shift = splat(lowest + 1 + lower);
    const Vec<Zeq32s> end = splat(Zeq32s(width + lowest));
    const int whole = len / 4 * 4;          // elements that fill registers
    int count = -across(fold<4>(whole, Vec<Zeq32s>{}, [=](auto sum, auto x) {
        return sum + ((Vec<Zeq32s>)((Vec<Zeq32u>)x - shift) < end);
    }, plus, pSrc), plus);
    for (int i = whole; i < len; i++) count += lower < get(pSrc + i) && get(pSrc + i) < upper;
    *pCount = count;
    return ZEQ_OK;
}

ZeqStatus zeqsFindNearestOne_16u(Zeq16u value, Zeq16u* pNearest, int* pIndex, const Zeq16u* pTable, int tableLen) {
    return zeqsFindNearest_16u(&value, pNearest, pIndex, 1, pTable, tableLen);
}

ZeqStatus zeqsFindNearest_16u(const Zeq16u* pSrc, Zeq16u* pNearest, int* pIndex, int len, const Zeq16u* pTable,
                              int tableLen) {
    ZEQ_REQUIRE(notNull(pSrc, pNearest, pIndex, pTable), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(len, pSrc, pNearest, pIndex) && isLength(tableLen, pTable), ZEQ_ERR_LENGTH);
    for (int i = 0; i < len; i++) {
        int index = nearest(get(pSrc + i), pTable, tableLen);
        put(pNearest + i, get(pTable + index));
        put(pIndex + i, index);
    }
    return ZEQ_OK;
}

ZeqStatus zeqsReplaceNAN_32f_I(Zeq32f* pSrcDst, int len, Zeq32f value) {
    return replaceNaNs<Zeq32s>(pSrcDst, len, value);
}
ZeqStatus zeqsReplaceNAN_64f_I(Zeq64f* pSrcDst, int len, Zeq64f value) {
    return replaceNaNs<Zeq64s>(pSrcDst, len, value);
}
