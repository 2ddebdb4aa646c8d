// The exported Fourier transforms by element type, for code that is written once for all types. Real numbers have
// half a spectrum, in Perm order. Nothing in here scales.
#pragma once

#include <bit>

#include "blocks/vec.h"

namespace zeq {

// The order of the first power of two from n on.
constexpr int orderHolding(Zeq64u n) { return std::bit_width(n - 1); }

// Declared without a body, so only the four element types filled in below work; another type stops
// the compiler at the first use of a member. The order handed to init has to be the one getSize
// was asked about, since the block and buffers are sized for it. Here init gives the spec back
// through its first argument, while that of DFTOf takes only the block.
template <class T> struct FFTOf;    // of 2^order elements
// Takes a length where FFTOf takes an order: 1024 numbers are length 1024 here and order 10 there.
template <class T> struct DFTOf;    // of any number

// T is pasted both behind Zeq and onto the function names, so 32f with R, RToPerm and PermToR
// picks zeqsFFTFwd_RToPerm_32f, zeqsFFTInv_PermToR_32f and zeqsFFTGetSize_R_32f. The two
// directions are separate arguments because real transforms name them differently. With no scale
// either way, forwards and then inverse returns the input times its length, which the caller has
// to divide out.
#define ZEQ_TRANSFORMS_OF(T, kind, toSpectrum, fromSpectrum, product)                                          \
    template <> struct FFTOf<Zeq##T> {                                                                         \
        static constexpr auto forwards = zeqsFFTFwd_##toSpectrum##_##T, inverse = zeqsFFTInv_##fromSpectrum##_##T; \
        static constexpr auto multiply = product##_##T##_I;                                                    \
        static ZeqStatus getSize(int order, int* spec, int* init, int* work) {                                 \
            return zeqsFFTGetSize_##kind##_##T(order, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, spec, init, work);     \
        }                                                                                                      \
        static ZeqStatus init(FFTSpec** spec, int order, void* block, void* buffer) {                          \
            return zeqsFFTInit_##kind##_##T(spec, order, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, (Zeq8u*)block,      \
                                            (Zeq8u*)buffer);                                                   \
        }                                                                                                      \
    };                                                                                                         \
    template <> struct DFTOf<Zeq##T> {                                                                         \
        static constexpr auto forwards = zeqsDFTFwd_##toSpectrum##_##T, inverse = zeqsDFTInv_##fromSpectrum##_##T; \
        static constexpr auto multiply = product##_##T##_I;                                                    \
        static ZeqStatus getSize(int length, int* spec, int* init, int* work) {                                \
            return zeqsDFTGetSize_##kind##_##T(length, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, spec, init, work);    \
        }                                                                                                      \
        static ZeqStatus init(int length, Zeq8u* block, Zeq8u* buffer) {                                       \
            return zeqsDFTInit_##kind##_##T(length, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, block, buffer);          \
        }                                                                                                      \
    };
// Half a spectrum needs a product of its own: 8 real numbers have 5 distinct values, the first and
// last purely real, so the array isn't a plain row of complex pairs.
ZEQ_TRANSFORMS_OF(32f, R, RToPerm, PermToR, zeqsMulPerm)
ZEQ_TRANSFORMS_OF(64f, R, RToPerm, PermToR, zeqsMulPerm)
ZEQ_TRANSFORMS_OF(32fc, C, CToC, CToC, zeqsMul)
ZEQ_TRANSFORMS_OF(64fc, C, CToC, CToC, zeqsMul)
#undef ZEQ_TRANSFORMS_OF

}  // namespace zeq
