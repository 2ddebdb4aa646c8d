// The complex transform of 2^order numbers, for every order, as the exported transforms, the real ones
// and the DCT call it. For interleaved and for split data:
//
//     FFTComplex<forward>(spec, order, src, dst, work, factor);
//     FFTSplit<forward>(spec, order, srcRe, srcIm, dstRe, dstIm, work, factor);
//
// `spec` holds tables that FFTBuildTables made for this very order: in the spec of a real transform it
// is one less than spec.order. `work` is the 64-byte boundary that FFTEnter hands out; up to order 5 it
// may be null. Every number of the result is multiplied by `factor` once: spec.factor(direction), or 1
// for the plain sum. A destination may be its source; otherwise the two lie apart, and the source stays
// as it is. Data lies at any address.
#pragma once

#include "transform/fft/spec.h"

namespace zeq {

template <Direction d, class T>
ZEQ_SHARED void FFTComplex(const FFTHeader<T>& spec, int order, const T* src, T* dst, void* work, T factor);

template <Direction d, class T>
ZEQ_SHARED void FFTSplit(const FFTHeader<T>& spec, int order, const T* srcRe, const T* srcIm, T* dstRe,
                         T* dstIm, void* work, T factor);

}  // namespace zeq
