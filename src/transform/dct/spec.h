// What a cosine transform knows before it sees data.
//
// The cosine transform of N points is the Fourier transform of the same points in another order, each
// bin turned by an angle of its own. So its ways differ in where that Fourier transform comes from.
#pragma once

#include "blocks/check.h"
#include "blocks/layout.h"
#include "transform/dft/cut.h"

namespace zeq {

enum class Way {
    small,       // 1, 2, 4 and 8 points: fixed formulas
    direct,      // other short lengths: a sum for each result
    codelet,     // from 9 to 15 points, a small transform
    halfCodelet, // from 18 to 30, if even: one of half as many complex points
    cut,         // odd ones from 21 on with small factors: columns and rows, see transform/dft/cut.h
    fft,         // powers of two from 16 on
    dft,         // other long lengths, where the block has room for its spec
    chirp,       // the rest: a convolution, by FFTs of a power of two
};

// It lies at the first 64-byte boundary of the caller's block, with its tables behind it. T is the type
// of the data, float or double. Transforms only read it.
template <class T> struct DCTHeader {
    static constexpr int forwardId = sizeof(T) == 4 ? 21 : 23, inverseId = forwardId + 1;

    int id;                         // 0 in a block whose Init failed
    int len;
    Way way;
    int workSize;                   // bytes that a transform needs from the first 64-byte boundary on
    int fftLen;                     // chirp: points of the FFTs that carry out the convolution
    T first, others;                // what the first result and the others are multiplied by
    const T *cosines, *sines;       // of each bin's angle, scaled; direct: of 4 N angles, the whole circle
    const T *chirp, *chirpSpectrum; // complex numbers, as pairs
    const T* splits;                // take the spectrum of N / 2 pairs of points apart
    union {                         // what belongs to the way
        FFTSpec* fft;
        Zeq8u* dft;
        const DFTCut<T>* cut;
    };
};

// The exported Fourier transforms, by type. Nothing in here scales.
template <class T> struct FFTOf;
#define ZEQ_FFT_OF(T, R, C)                                                                         \
    template <> struct FFTOf<T> {                                                                   \
        using Complex = Zeq##C;                                                                     \
        static constexpr auto toPerm = zeqsFFTFwd_RToPerm_##R##_I;                                  \
        static constexpr auto fromPerm = zeqsFFTInv_PermToR_##R##_I;                                \
        static constexpr auto dftToPerm = zeqsDFTFwd_RToPerm_##R;                                   \
        static constexpr auto dftFromPerm = zeqsDFTInv_PermToR_##R;                                 \
        static constexpr auto forwards = zeqsFFTFwd_CToC_##C##_I;                                   \
        static constexpr auto backwards = zeqsFFTInv_CToC_##C##_I;                                  \
        static constexpr auto multiply = zeqsMul_##C##_I;                                           \
        static ZeqStatus realSize(int order, int* spec, int* init, int* work) {                     \
            return zeqsFFTGetSize_R_##R(order, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, spec, init, work); \
        }                                                                                           \
        static ZeqStatus dftSize(int len, int* spec, int* init, int* work) {                        \
            return zeqsDFTGetSize_R_##R(len, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, spec, init, work);  \
        }                                                                                           \
        static ZeqStatus dftInit(int len, Zeq8u* spec, Zeq8u* buffer) {                             \
            return zeqsDFTInit_R_##R(len, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, spec, buffer);         \
        }                                                                                           \
        static ZeqStatus complexSize(int order, int* spec, int* init, int* work) {                  \
            return zeqsFFTGetSize_C_##C(order, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, spec, init, work); \
        }                                                                                           \
        static ZeqStatus realInit(FFTSpec** spec, int order, void* block, Zeq8u* buffer) {          \
            return zeqsFFTInit_R_##R(spec, order, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, (Zeq8u*)block, buffer); \
        }                                                                                           \
        static ZeqStatus complexInit(FFTSpec** spec, int order, void* block, Zeq8u* buffer) {       \
            return zeqsFFTInit_C_##C(spec, order, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, (Zeq8u*)block, buffer); \
        }                                                                                           \
    };
ZEQ_FFT_OF(float, 32f, 32fc)
ZEQ_FFT_OF(double, 64f, 64fc)
#undef ZEQ_FFT_OF

}  // namespace zeq
