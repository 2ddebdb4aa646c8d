// zeqSP: signal-processing primitives for 32-bit x86 with SSE4.2, callable from C and C++.
//
// Names: zeqs, the operation, the element types, then the form. _I works in place; _Sfs and _ISfs
// take a scale factor, by which an integer result is divided by 2^scaleFactor, rounded and
// saturated; _L takes lengths of type ptrdiff_t. len counts elements. Vectors may lie at any
// address; a destination may be equal to a source, unless results take more room (zeqsAdd_16s32f,
// zeqsSampleUp_32f) or come from a resampler, but must not partly overlap it.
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
