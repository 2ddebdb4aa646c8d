// Transforms that outgrow the caches: cut into rows and columns that don't.
//
// The N = R M R numbers are seen as R rows of M R numbers. Each row is a transform of its own, and then
// each column across them. First the numbers change places, so that a row holds every R-th: the two outer
// digits of their index are exchanged. That is its own reverse, so it can be done in place and needs no
// other memory.
//
// M makes up for odd orders, and for a work area too small for longer columns. The bits of its digit are
// reversed on the way, so that a row consists of M transforms of R numbers, which are joined two by two.
#pragma once

#include "transform/fft/engine.h"
#include "transform/fft/tables.h"

namespace zeq {

// `spec` holds the tables that FFTBuildCut made for this cut; otherwise as FFTComplex and FFTSplit.
template <Direction d, class T>
ZEQ_SHARED void FFTLarge(const FFTHeader<T>& spec, Cut cut, const T* src, T* dst, T* work, Result result);

template <class T>
ZEQ_SHARED void FFTLarge(const FFTHeader<T>& spec, Cut cut, const T* srcRe, const T* srcIm, T* dstRe,
                         T* dstIm, T* work, Result result);

}  // namespace zeq
