// How a filter goes through a signal that comes in pieces.
//
// In front of the work buffer stand the last samples so far, with room for new ones behind them: the seam. What
// a filter needs of a call before it can read the caller's source itself is joined to them. A call that must not
// read its source while it writes, since both are one array or the types differ, goes in blocks that are joined
// whole. So a result never depends on how a signal is split, nor on where it lies.
#pragma once

#include <string.h>

#include <algorithm>

#include "blocks/integers.h"

namespace zeq {

// ---- Samples of one type, computed in another --------------------------------------------------

// 16-bit samples are filtered as floats. Results are rounded to nearest, halves to the even neighbour, and
// saturated.
ZEQ_INLINE void convert(const Zeq16s* src, Zeq32f* dst, int len) {
    if (len > 0) zeqsConvert_16s32f(src, dst, len);
}
ZEQ_INLINE void convert(const Zeq32f* src, Zeq16s* dst, int len) {
    if (len > 0) zeqsConvert_32f16s_Sfs(src, dst, len, ZEQ_ROUND_NEAR, 0);
}
ZEQ_INLINE void convert(const Zeq16sc* src, Zeq32fc* dst, int len) {
    convert((const Zeq16s*)src, (Zeq32f*)dst, 2 * len);
}
ZEQ_INLINE void convert(const Zeq32fc* src, Zeq16sc* dst, int len) {
    convert((const Zeq32f*)src, (Zeq16s*)dst, 2 * len);
}
template <class T> ZEQ_INLINE void convert(const T* src, T* dst, int len) {
    memmove((void*)dst, (const void*)src, len * sizeof(T));
}

// Samples that were converted as they came: they are whole, so that no rounding mode matters.
ZEQ_INLINE void giveBack(const Zeq32f* src, Zeq16s* dst, int len) {
    if (len > 0) map(dst, len, [](auto x) { return saturated<Zeq16s>(toIntegers(x)); }, src);
}
ZEQ_INLINE void giveBack(const Zeq32fc* src, Zeq16sc* dst, int len) {
    giveBack((const Zeq32f*)src, (Zeq16s*)dst, 2 * len);
}
template <class T> ZEQ_INLINE void giveBack(const T* src, T* dst, int len) { convert(src, dst, len); }

// ---- The stream --------------------------------------------------------------------------------

// A filter knows
//
//     kept                         how many of the last samples it needs
//     up, down                     how many results and samples an iteration has
//     atSeam                       how many iterations need the seam, if a call is longer
//     atOnce                       how many iterations a block may have that is joined whole
//     run(dst, iters, src, work)   makes the results of so many iterations; the last samples lie before src, and
//                                  `work` is the rest of the buffer
//
// The arguments are those of its exports, behind their checks.
template <class T, class Filter, class S>
void filterStream(const Filter& filter, const S* src, S* dst, int numIters, const S* dlySrc, S* dlyDst, void* buf) {
    constexpr bool converts = !std::is_same_v<S, T>;
    const bool apart = !converts && (const void*)src != dst;
    const int kept = filter.kept, up = filter.up, down = filter.down;
    T *seam = (T*)buf, *joined = seam + kept;
    if (dlySrc) convert(dlySrc, seam, kept);
    else memset((void*)seam, 0, kept * sizeof(T));

    // In place, results that are more than the samples would overtake them: let these wait at the array's end.
    if (src == dst && up > down) {
        src = dst + (up - down) * numIters;
        memmove((void*)src, dst, down * numIters * sizeof(S));
    }
    for (int iters; numIters > 0; numIters -= iters) {
        iters = apart ? numIters : std::min(numIters, filter.atOnce);
        const int first = apart ? std::min(iters, filter.atSeam) : iters, len = first * down;
        convert(src, joined, len);
        const T* last = joined + len - kept;
        if constexpr (converts) {
            T* results = joined + len;
            filter.run(results, iters, joined, results + iters * up);
            convert(results, dst, iters * up);
        } else {
            filter.run(dst, first, joined, joined + len);
            if (first < iters) {
                filter.run(dst + first * up, iters - first, src + len, joined + len);
                last = src + iters * down - kept;
            }
        }
        if (iters < numIters) convert(last, seam, kept);
        else if (dlyDst) giveBack(last, dlyDst, kept);
        src += iters * down, dst += iters * up;
    }
}

}  // namespace zeq
