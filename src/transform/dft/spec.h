// What a transform knows before it sees data. The six kinds of spec differ by their traits; the rest is written
// once.
#pragma once

#include "blocks/check.h"
#include "transform/dft/convolution.h"
#include "transform/dft/cut.h"

namespace zeq {

enum class DFTWay {
    codelet,        // up to 16 numbers
    fft,            // powers of two
    passes,         // complex numbers side by side, or a prime number of any others
    cut,            // other data
    convolution,    // large factors
};

// It lies at the first 64-byte boundary of the caller's block, with its tables behind it. T is the type of the
// data's parts. Transforms only read it.
template <class T> struct DFTHeader {
    int id;                         // the kind; 0 in a block whose Init failed
    int length;                     // of the data
    int fwdScaled, invScaled;       // whether a direction multiplies by the scale
    T scale;
    int needsWork;                  // whether a transform needs a work buffer
    DFTWay way;                     // of all numbers or, of an even number of real ones, of half as many
    T* pairs;                       // what joins these, see transform/formats.h
    FFTSpec* fft;
    DFTPlan<T> plan;                // of the numbers or, where these are cut, of a row
    DFTCut<T> cut;
    DFTConvolution<T> convolution;

    // What a transform in this direction multiplies its result by.
    bool scaled(Direction d) const { return d == forward ? fwdScaled : invScaled; }
    T factor(Direction d) const { return scaled(d) ? scale : T(1); }
};
constexpr int headerSize = 576;     // as it counts in the sizes

// ---- The kinds -------------------------------------------------------------------------------------

template <class Part, int kindId, bool isReal, bool isSplit> struct DFTKind {
    using T = Part;
    static constexpr int id = kindId;
    static constexpr bool real = isReal, split = isSplit;
};
#define ZEQ_DFT_KIND(kind, T, ...)                                                          \
    struct DFT_##kind : DFTKind<T, __VA_ARGS__> {                                           \
        static constexpr auto FFTGetSize = zeqsFFTGetSize_##kind;                           \
        static constexpr auto FFTInit = zeqsFFTInit_##kind;                                 \
    };
ZEQ_DFT_KIND(C_32fc, float, 13, false, false)
ZEQ_DFT_KIND(C_32f, float, 14, false, true)
ZEQ_DFT_KIND(R_32f, float, 15, true, false)
ZEQ_DFT_KIND(C_64fc, double, 16, false, false)
ZEQ_DFT_KIND(C_64f, double, 17, false, true)
ZEQ_DFT_KIND(R_64f, double, 18, true, false)
#undef ZEQ_DFT_KIND

// ---- The way into a transform ----------------------------------------------------------------------

// The checks that every transform makes, data pointers in argument order.
template <class Kind, class... Data>
ZEQ_INLINE ZeqStatus DFTEnter(const DFTHeader<typename Kind::T>* spec, const Zeq8u* pBuffer, Data... data) {
    ZEQ_REQUIRE(notNull(spec), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(spec->id == Kind::id, ZEQ_ERR_SPEC);
    ZEQ_REQUIRE(notNull(data...), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(!spec->needsWork || notNull(pBuffer), ZEQ_ERR_NULL);
    return ZEQ_OK;
}

}  // namespace zeq
