#include "transform/fft/large.h"

#include "blocks/bytes.h"
#include "transform/circle.h"

namespace zeq {
namespace {

constexpr int cacheLine = 64;
template <class T> constexpr int line = cacheLine / (2 * sizeof(T));    // in numbers

// ---- Moving between rows and columns -----------------------------------------------------------

// A square with as many items a side as a cache line holds, taken from memory by columns and given back by
// rows. `stride` is the distance of its rows in the array.
template <class Item> struct Square {
    static constexpr int side = cacheLine / sizeof(Item);
    Item item[side][side];

    ZEQ_INLINE void take(const Item* p, size_t stride) {
        for (int i = 0; i < side; i++, p += stride)
            for (int j = 0; j < side; j++) item[j][i] = get(p + j);
    }
    ZEQ_INLINE void give(Item* p, size_t stride) const {
        for (int i = 0; i < side; i++, p += stride)
            for (int j = 0; j < side; j++) put(p + j, item[i][j]);
    }
};

// Exchanges the outer digits of the index and reverses the middle one. It does so for as many rows as a
// square has, from `row` on; they are complete if those before them are.
template <class Item> void exchange(const Item* src, Item* dst, Cut cut, size_t row) {
    size_t length = size_t(1) << cut.length(), digit = size_t(1) << cut.rows;
    Square<Item> a, b;
    for (int m = 0; m < 1 << cut.middle; m++) {
        int partner = reversed(m, cut.middle);
        for (size_t column = row; column < digit; column += a.side) {
            if (column == row && partner < m) continue;
            size_t here = row * length + m * digit + column, there = column * length + partner * digit + row;
            a.take(src + there, length), b.take(src + here, length);
            a.give(dst + here, length), b.give(dst + there, length);
        }
    }
}

// ---- The data, in place in the destination -----------------------------------------------------

template <class Part, Direction direction> struct InterleavedArray {
    using T = Part;
    using Item = std::conditional_t<sizeof(T) == 4, double, Vec<double>>;
    static constexpr Direction d = direction;
    static constexpr int side = Square<Item>::side;
    T* p;

    InterleavedArray from(size_t i) const { return {p + 2 * i}; }
    ZEQ_INLINE Vec<T> get(size_t i) const { return loadGroup<2>(p + 2 * i); }
    ZEQ_INLINE void put(size_t i, Vec<T> z) const { storeGroup<2>(p + 2 * i, z); }

    void exchangeRows(const T* src, Cut cut, size_t row) const {
        exchange((const Item*)src, (Item*)p, cut, row);
    }
    void toColumns(size_t i, size_t length, T* column, int apart) const {
        Square<Item> a;
        a.take((const Item*)(p + 2 * i), length), a.give((Item*)column, apart);
    }
    void fromColumns(size_t i, size_t length, const T* column, int apart) const {
        Square<Item> a;
        a.take((const Item*)column, apart), a.give((Item*)(p + 2 * i), length);
    }
    void transform(const FFTHeader<T>& spec, int order, T* work) const {
        FFTComplex<d>(spec, order, p, p, work, Result::plain);
    }

    // Joins two transforms of n numbers each into one, w the powers of its root.
    void joinHalves(size_t n, const T* w) const {
        for (size_t i = 0; i < 2 * n; i += lanes<T>) {
            Vec<T> a = load(p + i), b = turnedBy<d>(load(p + 2 * n + i), load(w + i));
            store(p + i, a + b), store(p + 2 * n + i, a - b);
        }
    }
};

template <class Part> struct SplitArray {
    using T = Part;
    static constexpr Direction d = forward;
    static constexpr int side = Square<T>::side;
    T *re, *im;

    SplitArray from(size_t i) const { return {re + i, im + i}; }
    ZEQ_INLINE Vec<T> get(size_t i) const { return Vec<T>{zeq::get(re + i), zeq::get(im + i)}; }
    ZEQ_INLINE void put(size_t i, Vec<T> z) const { zeq::put(re + i, z[0]), zeq::put(im + i, z[1]); }

    void exchangeRows(const T* srcRe, const T* srcIm, Cut cut, size_t row) const {
        exchange(srcRe, re, cut, row), exchange(srcIm, im, cut, row);
    }
    void toColumns(size_t i, size_t length, T* column, int apart) const {
        for (int r = 0; r < line<T>; r++)
            for (int c = 0; c < line<T>; c++)
                storeGroup<2>(column + 2 * (c * apart + r), get(i + r * length + c));
    }
    void fromColumns(size_t i, size_t length, const T* column, int apart) const {
        for (int r = 0; r < line<T>; r++)
            for (int c = 0; c < line<T>; c++)
                put(i + r * length + c, loadGroup<2>(column + 2 * (c * apart + r)));
    }
    void transform(const FFTHeader<T>& spec, int order, T* work) const {
        FFTSplit<d>(spec, order, re, im, re, im, work, Result::plain);
    }
    void joinHalves(size_t n, const T* w) const {
        for (size_t i = 0; i < n; i++, w += 2) {
            Vec<T> a = get(i), b = turnedBy<d>(get(n + i), loadGroup<2>(w));
            put(i, a + b), put(n + i, a - b);
        }
    }
};

// ---- Columns -----------------------------------------------------------------------------------

// Multiplies the numbers of column k by w^0, w^k, w^2k and so on, w the root of the whole transform. Few of
// these powers are computed: those of a short stretch, and one for each such stretch.
template <Direction d, class T> ZEQ_INLINE void turnColumn(T* z, size_t k, Cut cut) {
    int order = cut.rows + cut.length(), fine = 1 << (cut.rows + 1) / 2;
    alignas(16) T powers[2 << 7];
    for (int r = 0; r < fine; r++) {
        Point<T> w = circle<T>(k * r, order);
        powers[2 * r] = w.re, powers[2 * r + 1] = w.im;
    }
    for (int r = 0; r < 1 << cut.rows; r += fine) {
        Point<T> w = circle<T>(k * r, order);
        Vec<T> first = splatNumber(w.re, w.im);
        for (const T* p = powers; p < powers + 2 * fine; p += lanes<T>, z += lanes<T>)
            store(z, turnedBy<d>(load(z), turnedBy<forward>(first, part(p))));
    }
}

// The transforms of the columns. Those of a cache line at a time move into the work area.
template <class Array, class T = typename Array::T>
void transformColumns(Array array, const FFTHeader<T>& spec, Cut cut, T* work, Result result) {
    // There they lie a little more than a power of two apart, so as not to compete for places in the cache.
    int rows = 1 << cut.rows, apart = rows + line<T>;
    size_t length = size_t(1) << cut.length();
    T* scratch = work + 2 * line<T> * apart;
    for (size_t first = 0; first < length; first += line<T>) {
        for (int r = 0; r < rows; r += line<T>)
            array.toColumns(r * length + first, length, work + 2 * r, apart);
        for (int c = 0; c < line<T>; c++) {
            T* column = work + 2 * c * apart;
            turnColumn<Array::d>(column, first + c, cut);
            FFTComplex<Array::d>(spec, cut.rows, column, column, scratch, result);
        }
        for (int r = 0; r < rows; r += line<T>)
            array.fromColumns(r * length + first, length, work + 2 * r, apart);
    }
}

// ---- The whole ---------------------------------------------------------------------------------

template <class Array, class T, class... Source>
void transform(Array array, FFTHeader<T> spec, Cut cut, T* work, Result result, Source... src) {
    spec.visits = spec.rowVisits;
    size_t part = size_t(1) << cut.rows, length = size_t(1) << cut.length();
    for (size_t row = 0; row < part; row++) {
        if (row % array.side == 0) array.exchangeRows(src..., cut, row);
        Array all = array.from(row * length);
        for (size_t i = 0; i < length; i += part) all.from(i).transform(spec, cut.rows, work);
        const T* w = spec.halves;
        for (size_t n = part; n < length; w += 2 * n, n *= 2)
            for (size_t i = 0; i < length; i += 2 * n) all.from(i).joinHalves(n, w);
    }
    transformColumns(array, spec, cut, work, result);
}

}  // namespace

template <Direction d, class T>
void FFTLarge(const FFTHeader<T>& spec, Cut cut, const T* src, T* dst, T* work, Result result) {
    transform(InterleavedArray<T, d>{dst}, spec, cut, work, result, src);
}

template <class T>
void FFTLarge(const FFTHeader<T>& spec, Cut cut, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, T* work,
              Result result) {
    // Numbers change places within an array. What a destination shares with the other source goes over first.
    size_t n = size_t(1) << (cut.rows + cut.length());
    if (dstRe == srcIm && dstIm == srcRe) {
        for (size_t i = 0; i < n; i += lanes<T>) {
            Vec<T> re = load(srcRe + i);
            store(dstIm + i, load(srcIm + i)), store(dstRe + i, re);
        }
        srcRe = dstRe, srcIm = dstIm;
    } else if (dstRe == srcIm) {
        MoveBytes(srcIm, dstIm, n * sizeof(T)), srcIm = dstIm;
    } else if (dstIm == srcRe) {
        MoveBytes(srcRe, dstRe, n * sizeof(T)), srcRe = dstRe;
    }
    transform(SplitArray<T>{dstRe, dstIm}, spec, cut, work, result, srcRe, srcIm);
}

#define LARGE(T)                                                                                    \
    template ZEQ_SHARED void FFTLarge<forward>(const FFTHeader<T>&, Cut, const T*, T*, T*, Result); \
    template ZEQ_SHARED void FFTLarge<inverse>(const FFTHeader<T>&, Cut, const T*, T*, T*, Result); \
    template ZEQ_SHARED void FFTLarge(const FFTHeader<T>&, Cut, const T*, const T*, T*, T*, T*, Result);
LARGE(float)
LARGE(double)

}  // namespace zeq
