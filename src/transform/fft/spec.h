// What a transform knows before it sees data: its spec, the sizes that callers provide for one, and how
// it is made. The six kinds of spec differ by their traits; the rest is written once.
#pragma once

#include <string.h>

#include <algorithm>

#include "blocks/check.h"
#include "blocks/layout.h"
#include "transform/codelets/tables.h"

namespace zeq {

// ---- The spec ----------------------------------------------------------------------------------

// It lies at the first 64-byte boundary of the caller's block, with its tables behind it. T is the type
// of the data's parts. Transforms only read it.
template <class T> struct FFTHeader {
    int id;                         // the kind; 0 in a block whose Init failed
    int order;                      // of the whole transform, also where the data is real
    int fwdScaled, invScaled;       // whether a direction multiplies by the scale
    T scale;                        // twice the usual one where pairs of real numbers are transformed
    const struct Visit* visits;     // of the complex transform's first pass, see tables.h
    const T* twiddles;              // of its other passes
    const struct Visit* rowVisits;  // of its rows, where it is cut into such
    const T* halves;                // what joins the halves of these
    const T* realTable;             // real data only, for both directions, see real_passes.h

    int scaled(Direction d) const { return d == forward ? fwdScaled : invScaled; }
};

// ---- The kinds ---------------------------------------------------------------------------------

// A real transform of N numbers runs as a complex one of N / 2, of `complexOrder`.
template <class Part, int kindId, int maxOrder, bool isReal = false> struct FFTKind {
    using T = Part;
    static constexpr int id = kindId, largestOrder = maxOrder;
    static constexpr bool real = isReal;
    static constexpr int complexOrder(int order) { return order - real; }

    // Up to this order codelets do the work, and there are no tables. Real data of single precision
    // has no codelet of 32.
    static constexpr int lastCodelet = real && sizeof(T) == 4 ? 4 : 5;

    // Others need a work area, except real ones that a complex codelet serves.
    static constexpr bool needsWork(int order) { return complexOrder(order) > 5; }
};
using FFT_C_32fc = FFTKind<float, 4, 28>;
using FFT_C_32f = FFTKind<float, 5, 28>;
using FFT_R_32f = FFTKind<float, 6, 29, true>;
using FFT_C_64fc = FFTKind<double, 7, 27>;
using FFT_C_64f = FFTKind<double, 8, 27>;
using FFT_R_64f = FFTKind<double, 9, 28, true>;

// ---- The scale ---------------------------------------------------------------------------------

// Whether a transform in this direction is scaled.
constexpr bool scales(FFTNormFlag flag, Direction d) {
    return flag == ZEQ_FFT_SCALE_BOTH || flag == (d == forward ? ZEQ_FFT_SCALE_FORWARD : ZEQ_FFT_SCALE_INVERSE);
}
constexpr bool isNormFlag(FFTNormFlag flag) {
    return scales(flag, forward) || scales(flag, inverse) || flag == ZEQ_FFT_SCALE_NONE;
}

// ---- Sizes -------------------------------------------------------------------------------------

// The sizes are part of the interface: programs keep them in their own layouts and files, so they stay
// as they are, whatever Init needs of them. They include the way to the first 64-byte boundary.
struct FFTSizes { Zeq64u spec, init, work; };

// Up to this order the work area holds all numbers of a transform.
template <class T> constexpr int largestInWork = sizeof(T) == 4 ? 17 : 16;

// Beyond, the sizes are those of rows that it does hold, and of the tables that join them.
template <class T> constexpr FFTSizes sizesOfTables(int order) {
    constexpr int element = 2 * sizeof(T), wide = element == 16, tileBits = 6 - wide;
    Zeq64u n = Zeq64u(1) << order, reorder = up64(n + 4);
    if (order <= largestInWork<T>) return {up64(element * n + element) + reorder, 0, up64(element * n)};

    FFTSizes sizes = {};
    int rows = order;
    while (rows > largestInWork<T>) {
        int outer = rows > 20 ? 8 : wide && rows == 20 ? 6 : 4;
        int tile = rows > 20 ? 14 - wide : wide && rows == 20 ? 12 : 10;
        sizes.spec += Zeq64u(element / 2) << rows;
        sizes.work = std::max(sizes.work, Zeq64u(element) << tile);
        rows -= outer;
    }
    sizes.spec += up64((Zeq64u(element) << rows) + element);
    sizes.work = std::max(sizes.work, Zeq64u(element) << rows);
    if (order == largestInWork<T> + 1) {
        sizes.spec += reorder;
    } else {
        sizes.spec += (Zeq64u(4) << (order - 2 * tileBits)) + up64((Zeq64u(1) << 2 * tileBits) + 4);
        sizes.work = std::max(sizes.work, Zeq64u(2 * element) << 2 * tileBits);
    }
    return sizes;
}

// Room for each of the two tables of a real transform. From this order on they come in two levels.
template <class T> constexpr int twoLevelOrder = 21 - sizeof(T) / 4;
template <class T> constexpr Zeq64u sizeOfRealTable(int order) {
    constexpr int element = 2 * sizeof(T), fineBytes = 8192;
    Zeq64u quarter = (Zeq64u(1) << order) / 4;
    if (order < twoLevelOrder<T>) return up64(quarter * element);
    return up64(fineBytes + quarter * element / (fineBytes / element));
}

template <class Kind> constexpr FFTSizes sizesOf(int order) {
    using T = typename Kind::T;
    if (order <= Kind::lastCodelet) return {sizeof(T) == 4 ? 152u : 160u, 0, 0};
    FFTSizes sizes = {};
    if (Kind::needsWork(order)) sizes = sizesOfTables<T>(Kind::complexOrder(order));
    if (Kind::real) sizes.spec += 2 * sizeOfRealTable<T>(order);
    sizes.spec += 192;
    if (order > 10) sizes.init = up64(((Zeq64u(1) << order) / 4 + 1) * sizeof(T)) + 64;
    if (sizes.work) sizes.work += 64;
    return sizes;
}

template <class Kind>
ZeqStatus FFTGetSize(int order, FFTNormFlag flag, int* pSpecSize, int* pInitSize, int* pWorkSize) {
    ZEQ_REQUIRE(order >= 0 && order <= 30, ZEQ_ERR_FFT_ORDER);
    ZEQ_REQUIRE(notNull(pSpecSize, pInitSize, pWorkSize), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isNormFlag(flag), ZEQ_ERR_FFT_FLAG);
    ZEQ_REQUIRE(order <= Kind::largestOrder, ZEQ_ERR_FFT_ORDER);
    FFTSizes sizes = sizesOf<Kind>(order);
    *pSpecSize = sizes.spec, *pInitSize = sizes.init, *pWorkSize = sizes.work;
    return ZEQ_OK;
}

// ---- Init --------------------------------------------------------------------------------------

// The tables of a complex transform of this order, from `place` on; returns the 64-byte boundary behind
// them. Orders up to 5 have none. (See tables.h.)
template <class T> ZEQ_SHARED char* FFTBuildTables(FFTHeader<T>& spec, int order, char* place);

// The tables of a real transform of this order, from `place` on: up to twice sizeOfRealTable bytes.
template <class T> ZEQ_SHARED void FFTBuildRealTables(FFTHeader<T>& spec, int order, char* place);

template <class Kind>
ZeqStatus FFTInit(FFTSpec** ppSpec, int order, FFTNormFlag flag, Zeq8u* pSpecBlock, Zeq8u* pInitBuffer) {
    using T = typename Kind::T;
    ZEQ_REQUIRE(notNull(ppSpec), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(order >= 0 && order <= Kind::largestOrder, ZEQ_ERR_FFT_ORDER);
    ZEQ_REQUIRE(notNull(pSpecBlock), ZEQ_ERR_NULL);

    // Until all stands, the id is 0 and no transform accepts the block, not even if it held a spec.
    FFTHeader<T>& spec = *atBoundary<FFTHeader<T>>(pSpecBlock);
    static_assert(sizeof spec <= 88, "the sizes leave no more room");
    memset(&spec, 0, sizeof spec);
    spec.order = order;
    ZEQ_REQUIRE(isNormFlag(flag), ZEQ_ERR_FFT_FLAG);
    ZEQ_REQUIRE(order <= 10 || notNull(pInitBuffer), ZEQ_ERR_NULL);

    double n = Zeq32u(1) << order;
    spec.fwdScaled = scales(flag, forward), spec.invScaled = scales(flag, inverse);
    spec.scale = flag == ZEQ_FFT_SCALE_BOTH ? 1 / __builtin_sqrt(n) : 1 / n;
    if (order > Kind::lastCodelet) {
        if (Kind::real) spec.scale *= 2;
        char* place = atBoundary<char>(&spec + 1);
        place = FFTBuildTables(spec, Kind::complexOrder(order), place);
        if constexpr (Kind::real) FFTBuildRealTables(spec, order, place);
    }
    spec.id = Kind::id;
    *ppSpec = (FFTSpec*)&spec;
    return ZEQ_OK;
}

// The two exports of a kind.
#define ZEQ_FFT_SPEC(kind)                                                                                     \
    ZeqStatus zeqsFFTGetSize_##kind(int order, FFTNormFlag flag, ZeqHint, int* pSpecSize, int* pInitSize,      \
                                    int* pWorkSize) {                                                          \
        return zeq::FFTGetSize<zeq::FFT_##kind>(order, flag, pSpecSize, pInitSize, pWorkSize);                 \
    }                                                                                                          \
    ZeqStatus zeqsFFTInit_##kind(FFTSpec** ppSpec, int order, FFTNormFlag flag, ZeqHint, Zeq8u* pSpecBlock,    \
                                 Zeq8u* pInitBuffer) {                                                         \
        return zeq::FFTInit<zeq::FFT_##kind>(ppSpec, order, flag, pSpecBlock, pInitBuffer);                    \
    }

// ---- The way into a transform ------------------------------------------------------------------

// The checks that every transform makes, data pointers in argument order. On ZEQ_OK, `work` is the work
// area: the first 64-byte boundary of the caller's buffer.
template <class Kind, class... Data>
ZEQ_INLINE ZeqStatus FFTEnter(const FFTSpec* pSpec, Zeq8u* pBuffer, void*& work, Data... data) {
    auto spec = (const FFTHeader<typename Kind::T>*)pSpec;
    ZEQ_REQUIRE(notNull(spec), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(spec->id == Kind::id, ZEQ_ERR_SPEC);
    ZEQ_REQUIRE(notNull(data...), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(!Kind::needsWork(spec->order) || notNull(pBuffer), ZEQ_ERR_NULL);
    work = atBoundary<void>(pBuffer);
    return ZEQ_OK;
}

}  // namespace zeq
