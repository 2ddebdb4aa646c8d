// The argument lists of functions that take complex numbers in two forms, as complex elements or as
// vectors of their parts. A row defines both:
//
//     ZEQ_TWO_FORMS(zeqsPhase_32f, zeqsPhase_32fc, Zeq32fc, Zeq32f, phases)
//
// makes them of phases(pDst, len, pSrcRe, pSrcIm) and phases(pDst, len, pSrc).
#pragma once

#include "blocks/check.h"
#include "blocks/vec.h"

#define ZEQ_TWO_FORMS(ofParts, ofComplex, C, D, ...)                                                    \
    ZeqStatus ofParts(const zeq::Part<C>* pSrcRe, const zeq::Part<C>* pSrcIm, D* pDst, int len) {       \
        return __VA_ARGS__(pDst, len, pSrcRe, pSrcIm);                                                  \
    }                                                                                                   \
    ZeqStatus ofComplex(const C* pSrc, D* pDst, int len) { return __VA_ARGS__(pDst, len, pSrc); }

// With a scale factor behind len, for all three.
#define ZEQ_TWO_FORMS_SCALED(ofParts, ofComplex, C, D, ...)                                             \
    ZeqStatus ofParts(const zeq::Part<C>* pSrcRe, const zeq::Part<C>* pSrcIm, D* pDst, int len,         \
                      int scaleFactor) {                                                                \
        return __VA_ARGS__(pDst, len, scaleFactor, pSrcRe, pSrcIm);                                     \
    }                                                                                                   \
    ZeqStatus ofComplex(const C* pSrc, D* pDst, int len, int scaleFactor) {                             \
        return __VA_ARGS__(pDst, len, scaleFactor, pSrc);                                               \
    }
