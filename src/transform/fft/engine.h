// The complex transform of 2^order numbers, for every order, as the exported transforms and the real ones
// call it. For interleaved and for split data:
//
//     FFTComplex<forward>(spec, order, src, dst, work, Result::plain);
//     FFTSplit<forward>(spec, order, srcRe, srcIm, dstRe, dstIm, work, Result::plain);
//
// `spec` holds tables that FFTBuildTables made for this very order: in the spec of a real transform it is
// one less than spec.order. `work` is the 64-byte boundary that FFTEnter hands out; up to order 5 it may be
// null. A scaled result is the plain sum times spec.scale. A destination may be its source; otherwise the
// two lie apart, and the source stays as it is. Data lies at any address, and the result doesn't depend on
// it.
//
// The book of the FFT begins with runs.h, first_pass.h and passes.h. complex.cpp has the order of the passes,
// tables.h what they read, large.h the transforms that outgrow the caches, and rectangle.h a shorter way for
// short ones of doubles.
#pragma once

#include "transform/fft/spec.h"

namespace zeq {

enum class Result { plain, scaled };

template <Direction d, class T>
ZEQ_SHARED void FFTComplex(const FFTHeader<T>& spec, int order, const T* src, T* dst, void* work,
                           Result result);

template <Direction d, class T>
ZEQ_SHARED void FFTSplit(const FFTHeader<T>& spec, int order, const T* srcRe, const T* srcIm, T* dstRe,
                         T* dstIm, void* work, Result result);

}  // namespace zeq
