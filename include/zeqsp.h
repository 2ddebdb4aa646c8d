// zeqSP: signal-processing primitives for 32-bit x86 with SSE4.2, callable from C and C++.
//
// Names: zeqs, the operation, the element types, then the form. _I works in place; _Sfs and _ISfs
// take a scale factor; _L takes lengths of type ptrdiff_t. len counts elements.
//
// Vectors may lie at any address. A destination may be equal to a source, but must not partly
// overlap it; it lies apart where results take more room (zeqsAdd_16s32f) or a header says so.
//
// A scale factor divides an integer result by 2^scaleFactor, before that is rounded and saturated.
// Any int will do, and a negative one multiplies. Integers are rounded to nearest, halves to the
// even neighbour, unless a header says otherwise. The caller's rounding mode, where one speaks of
// it, is what fesetround sets.
#ifndef ZEQSP_H
#define ZEQSP_H

#include "zeqsp/types.h"

#include "zeqsp/vector.h"
#include "zeqsp/additive.h"
#include "zeqsp/multiplicative.h"
#include "zeqsp/vmath.h"
#include "zeqsp/convert.h"
#include "zeqsp/complex.h"
#include "zeqsp/fft.h"
#include "zeqsp/dct.h"
#include "zeqsp/dft.h"
#include "zeqsp/statistics.h"
#include "zeqsp/sorting.h"
#include "zeqsp/generators.h"
#include "zeqsp/windows.h"
#include "zeqsp/fir.h"
#include "zeqsp/resample.h"
#include "zeqsp/correlate.h"
#include "zeqsp/median.h"
#include "zeqsp/goertzel.h"
#include "zeqsp/iir.h"
#include "zeqsp/wavelet.h"

#endif
