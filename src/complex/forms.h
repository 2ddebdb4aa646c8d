// The argument lists of functions that take complex numbers in two forms, as complex elements or as
// vectors of their parts. A row defines both:
//
//     ZEQ_TWO_FORMS(zeqsPhase_32f, zeqsPhase_32fc, Zeq32fc, Zeq32f, phases)
//
// makes them of phases(pDst, len, pSrcRe, pSrcIm) and phases(pDst, len, pSrc). A name behind the rule is
// that of one more parameter, an int that stands behind len in all four.
#pragma once

#include "blocks/check.h"
#include "blocks/vec.h"

#define ZEQ_TWO_FORMS(ofParts, ofComplex, C, D, rule, ...)                                              \
    ZeqStatus ofParts(const zeq::Part<C>* pSrcRe, const zeq::Part<C>* pSrcIm, D* pDst,                  \
                      int len __VA_OPT__(, int __VA_ARGS__)) {                                          \
        return rule(pDst, len __VA_OPT__(, __VA_ARGS__), pSrcRe, pSrcIm);                               \
    }                                                                                                   \
    ZeqStatus ofComplex(const C* pSrc, D* pDst, int len __VA_OPT__(, int __VA_ARGS__)) {                \
        return rule(pDst, len __VA_OPT__(, __VA_ARGS__), pSrc);                                         \
    }
