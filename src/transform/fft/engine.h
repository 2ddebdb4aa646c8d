// The complex transform of 2^order numbers, for every order, as the exported transforms, the real ones
// and the DCT call it. For interleaved and for split data:
//
//     FFTComplex<forward>(spec, order, src, dst, work, Result::plain);
//     FFTSplit<forward>(spec, order, srcRe, srcIm, dstRe, dstIm, work, Result::plain);
//
// `spec` holds tables that FFTBuildTables made for this very order: in the spec of a real transform it
// is one less than spec.order. `work` is the 64-byte boundary that FFTEnter hands out; up to order 5 it
// may be null. A scaled result is the plain sum times spec.scale. A destination may be its source;
// otherwise the two lie apart, and the source stays as it is. Data lies at any address.
#pragma once

#include "transform/fft/spec.h"

namespace zeq {

enum class Result { plain, scaled };

template <Direction d, class T>
ZEQ_SHARED void FFTComplex(const FFTHeader<T>& spec, int order, const T* src, T* dst, void* work, Result result);

template <Direction d, class T>
ZEQ_SHARED void FFTSplit(const FFTHeader<T>& spec, int order, const T* srcRe, const T* srcIm, T* dstRe,
                         T* dstIm, void* work, Result result);

}  // namespace zeq
