#include "transform/fft/engine.h"

#include "transform/fft/roots.h"

namespace zeq {

template <class T> char* FFTBuildTables(FFTHeader<T>& spec, int order, char* place) {
    if (order <= 5) return place;
    T* table = (T*)place;
    spec.twiddleTable = table;
    spec.workSize = sizesOfTables<T>(order).work;
    for (Zeq32u k = 0; k < (1u << order) / 2; k++) {
        Point<T> w = circle<T>(k, order);
        *table++ = w.re, *table++ = w.im;
    }
    return (char*)up64((uintptr_t)table);
}

namespace {

// Plain radix 2, in place in the destination, on data in bit-reversed order.
template <Direction d, class T, class Data>
void transform(const T* twiddles, int order, Data data, T factor) {
    Zeq32u n = 1u << order;
    for (Zeq32u i = 0, j = 0; i < n; i++) {
        data.reorder(i, j);
        Zeq32u bit = n / 2;
        while (bit & j) j ^= bit, bit /= 2;
        j |= bit;
    }
    for (Zeq32u span = 1; span < n; span *= 2)
        for (Zeq32u k = 0; k < span; k++) {
            const T* w = twiddles + k * (n / span);
            for (Zeq32u i = k; i < n; i += 2 * span) {
                Planar<T> a = data.get(i), b = data.get(i + span);
                T sin = d == forward ? w[1] : -w[1];
                b = {b.re * w[0] - b.im * sin, b.im * w[0] + b.re * sin};
                data.put(i, a + b), data.put(i + span, a - b);
            }
        }
    for (Zeq32u i = 0; i < n; i++) data.put(i, data.get(i) * factor);
}

template <class T> struct Arrays {
    const T *srcRe, *srcIm;
    T *dstRe, *dstIm;
    int step;

    Planar<T> get(Zeq32u i) const { return {zeq::get(dstRe + i * step), zeq::get(dstIm + i * step)}; }
    void put(Zeq32u i, Planar<T> z) const { zeq::put(dstRe + i * step, z.re), zeq::put(dstIm + i * step, z.im); }
    static void move(const T* src, T* dst, Zeq32u i, Zeq32u j) {
        if (src == dst && i > j) return;
        T a = zeq::get(src + i), b = zeq::get(src + j);
        zeq::put(dst + j, a);
        if (src == dst) zeq::put(dst + i, b);
    }
    void reorder(Zeq32u i, Zeq32u j) const {
        move(srcRe, dstRe, i * step, j * step), move(srcIm, dstIm, i * step, j * step);
    }
};

}  // namespace

template <Direction d, class T>
void FFTComplex(const FFTHeader<T>& spec, int order, const T* src, T* dst, void*, T factor) {
    if (order <= 5) return CodeletTableByOrder<interleaved, T, d>::row[factor != 1][order](src, dst, factor);
    transform<d>(spec.twiddleTable, order, Arrays<T>{src, src + 1, dst, dst + 1, 2}, factor);
}

template <Direction d, class T>
void FFTSplit(const FFTHeader<T>& spec, int order, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, void*,
              T factor) {
    if (order <= 5)
        return CodeletTableByOrder<split, T, d>::row[factor != 1][order](srcRe, srcIm, dstRe, dstIm, factor);
    transform<d>(spec.twiddleTable, order, Arrays<T>{srcRe, srcIm, dstRe, dstIm, 1}, factor);
}

#define ENGINE(T)                                                                                           \
    template char* FFTBuildTables(FFTHeader<T>&, int, char*);                                               \
    template void FFTComplex<forward>(const FFTHeader<T>&, int, const T*, T*, void*, T);                    \
    template void FFTComplex<inverse>(const FFTHeader<T>&, int, const T*, T*, void*, T);                    \
    template void FFTSplit<forward>(const FFTHeader<T>&, int, const T*, const T*, T*, T*, void*, T);        \
    template void FFTSplit<inverse>(const FFTHeader<T>&, int, const T*, const T*, T*, T*, void*, T);
ENGINE(float)
ENGINE(double)

}  // namespace zeq
