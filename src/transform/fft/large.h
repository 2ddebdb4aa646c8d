// Transforms that outgrow the caches: cut into rows and columns that don't.
//
// The N = R M R numbers of a large transform are seen as R rows of M R numbers; each is a transform of its
// own, and then the columns across them are. First the numbers change places, so that a row holds every
// R-th: the two outer digits of their index are exchanged. That is its own reverse, so it can be done in
// place, and needs no other memory. M is 1 or a small power of two that makes up for R: where it is there, a
// row is M transforms of R numbers, joined as the rows are.
#pragma once

#include "transform/fft/engine.h"
#include "transform/fft/tables.h"

namespace zeq {

// `spec` holds the tables that FFTBuildCut made for this cut; otherwise as FFTComplex and FFTSplit.
template <Direction d, class T>
ZEQ_SHARED void FFTLarge(const FFTHeader<T>& spec, Cut cut, const T* src, T* dst, T* work, Result result);

template <class T>
ZEQ_SHARED void FFTLarge(const FFTHeader<T>& spec, Cut cut, const T* srcRe, const T* srcIm, T* dstRe, T* dstIm,
                         T* work, Result result);

}  // namespace zeq
