#include "transform/fft/large.h"

namespace zeq {
namespace {

constexpr int cacheLine = 64;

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

// Exchanges the two outer digits of the index, for one square of rows after the other: when `row` is done,
// the rows from there on, as many as a side, are complete.
template <class Item> void exchange(const Item* src, Item* dst, Cut cut, size_t row) {
    size_t stride = size_t(1) << (cut.rows + cut.middle), digit = size_t(1) << cut.rows;
    Square<Item> a, b;
    for (size_t m = 0; m < stride; m += digit)
        for (size_t column = row; column < digit; column += a.side) {
            size_t here = row * stride + m + column, there = column * stride + m + row;
            a.take(src + there, stride), b.take(src + here, stride);
            a.give(dst + here, stride), b.give(dst + there, stride);
        }
}

// ---- The data, in place in the destination -----------------------------------------------------

template <class Part, Direction direction> struct InterleavedArray {
    using T = Part;
    using Item = std::conditional_t<sizeof(T) == 4, double, __m128d>;
    static constexpr Direction d = direction;
    static constexpr int side = Square<Item>::side;
    T* p;

    InterleavedArray from(size_t i) const { return {p + 2 * i}; }
    ZEQ_INLINE Vec<T> get(size_t i) const { return loadGroup<2>(p + 2 * i); }
    ZEQ_INLINE void put(size_t i, Vec<T> z) const { storeGroup<2>(p + 2 * i, z); }

    void exchangeRows(const T* src, Cut cut, size_t row) const { exchange((const Item*)src, (Item*)p, cut, row); }
    void transform(const FFTHeader<T>& spec, int order, T* work) const { FFTComplex<d>(spec, order, p, p, work, Result::plain); }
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
    void transform(const FFTHeader<T>& spec, int order, T* work) const {
        FFTSplit<d>(spec, order, re, im, re, im, work, Result::plain);
    }
};

// ---- Columns -----------------------------------------------------------------------------------

// Multiplies the numbers of a column by w^0, w^1, w^2 and so on, w the root of the column.
template <Direction d, class T> ZEQ_INLINE void turnColumn(T* z, int order, const T* powers) {
    int fine = 2 * finePowers(order);
    const T *coarse = powers + fine, *end = z + (2 << order);
    for (; z < end; coarse += 2) {
        Vec<T> step = loadGroup<2>(coarse);
        if constexpr (sizeof(T) == 4) step = _mm_movelh_ps(step, step);
        for (const T* w = powers; w < powers + fine; w += lanes<T>, z += lanes<T>)
            store(z, product<d>(load(z), product<forward>(step, load(w))));
    }
}

// Joins 2^order transforms of 2^length numbers each, one behind the other, into one of them all. A few
// columns at a time move into the work area, as many as make a cache line.
template <class Array, class T = typename Array::T>
void join(Array array, const FFTHeader<T>& spec, int order, int length, const T* powers, T* work, Result result) {
    // There they lie a little more than a power of two apart, so as not to compete for the same cache lines.
    constexpr int number = 2 * sizeof(T), line = cacheLine / number;
    int rows = 1 << order, apart = rows + line;
    int width = std::min(line, spec.workSize / number / apart - 1);
    T* scratch = work + 2 * width * apart;
    InterleavedArray<T, forward> tile = {work};

    for (size_t first = 0, stride = size_t(1) << length; first < stride; first += width) {
        width = std::min<size_t>(width, stride - first);
        for (int r = 0; r < rows; r++)
            for (int c = 0; c < width; c++) tile.put(c * apart + r, array.get(r * stride + first + c));
        for (int c = 0; c < width; c++, powers += 2 * powersEach(order)) {
            T* column = work + 2 * c * apart;
            turnColumn<Array::d>(column, order, powers);
            FFTComplex<Array::d>(spec, order, column, column, scratch, result);
        }
        for (int r = 0; r < rows; r++)
            for (int c = 0; c < width; c++) array.put(r * stride + first + c, tile.get(c * apart + r));
    }
}

// ---- The whole ---------------------------------------------------------------------------------

template <class Array, class T, class... Source>
void transform(Array array, const FFTHeader<T>& spec, Cut cut, T* work, Result result, Source... src) {
    int length = cut.rows + cut.middle;
    size_t row = size_t(1) << cut.rows, all = row << length;
    const T* middlePowers = spec.powers + 2 * ((size_t)powersEach(cut.rows) << length);
    for (size_t i = 0; i < all; i += row) {
        if (i % (array.side * (row << cut.middle)) == 0) array.exchangeRows(src..., cut, i >> length);
        array.from(i).transform(spec, cut.rows, work);
        if (cut.middle && (i / row + 1) % (size_t(1) << cut.middle) == 0)
            join(array.from(i + row - (row << cut.middle)), spec, cut.middle, cut.rows, middlePowers, work, Result::plain);
    }
    join(array, spec, cut.rows, length, spec.powers, work, result);
}

}  // namespace

template <Direction d, class T>
void FFTLarge(const FFTHeader<T>& spec, Cut cut, const T* src, T* dst, T* work, Result result) {
    transform(InterleavedArray<T, d>{dst}, spec, cut, work, result, src);
}

template <class T>
void FFTLarge(const FFTHeader<T>& spec, Cut cut, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, T* work,
              Result result) {
    transform(SplitArray<T>{dstRe, dstIm}, spec, cut, work, result, srcRe, srcIm);
}

#define LARGE(T)                                                                                        \
    template void FFTLarge<forward>(const FFTHeader<T>&, Cut, const T*, T*, T*, Result);                     \
    template void FFTLarge<inverse>(const FFTHeader<T>&, Cut, const T*, T*, T*, Result);                     \
    template void FFTLarge(const FFTHeader<T>&, Cut, const T*, const T*, T*, T*, T*, Result);
LARGE(float)
LARGE(double)

}  // namespace zeq
