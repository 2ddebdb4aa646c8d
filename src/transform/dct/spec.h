// What a cosine transform knows before it sees data.
//
// The cosine transform of N points is the Fourier transform of the same points in another order, each
// bin turned by an angle of its own. So its ways differ in where that Fourier transform comes from.
#pragma once

#include "blocks/check.h"
#include "blocks/layout.h"
#include "transform/dft/cut.h"
#include "transform/exports.h"

namespace zeq {

enum class DCTWay {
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
    static constexpr int idOf(Direction d) { return (sizeof(T) == 4 ? 21 : 23) + d; }

    int id;                         // 0 in a block whose Init failed
    int len;
    DCTWay way;
    int fftLen;                     // chirp: points of the FFTs that carry out the convolution
    T first, others;                // what the first result and the others are multiplied by
    const T *cosines, *sines;       // of each bin's angle, scaled; direct: of 4 N angles, the whole circle
    const T *chirp, *chirpSpectrum; // complex numbers, as pairs
    const T* pairs;                 // what joins N / 2 pairs of points, see transform/formats.h
    union {                         // what belongs to the way
        FFTSpec* fft;
        Zeq8u* dft;
        const DFTCut<T>* cut;
    };
};

}  // namespace zeq
