// Recursive filtering of one channel.
#include "filter/iir/filter.h"

namespace {

using namespace zeq;

// T is the type of the taps and has to be named by the caller; D follows from the pointers.
// Exports without a scale factor leave it at 0, which changes nothing for float samples.
template <class T, class D>
ZeqStatus filter(const D* src, D* dst, int len, IIRState* pState, int scaleFactor = 0) {
    ZEQ_REQUIRE(notNull(pState, src, dst), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(len, src), ZEQ_ERR_LENGTH);
    // Any of the three forms will do, as filterSignals branches on the form itself. The null check
    // has to come first, since this one looks into the state.
    ZEQ_REQUIRE((isKind<T, D, Form::arbitrary, Form::biquad, Form::DF1>(pState)), ZEQ_ERR_SPEC);
    // An array of one, because filterSignals takes the number of channels from the array's size.
    Signal<D> signal[] = {{src, dst, pState, scaleFactor}};
    filterSignals<T>(signal, len);
    return ZEQ_OK;
}

}  // namespace

// FILTER(64f_32f, 64f, 32f) makes zeqsIIR64f_32f and its in-place twin zeqsIIR64f_32f_I, with 64f
// taps and 32f samples.
#define FILTER(name, T, D)                                                                       \
    ZeqStatus zeqsIIR##name(const Zeq##D* pSrc, Zeq##D* pDst, int len, IIRState* pState) {       \
        return filter<Zeq##T>(pSrc, pDst, len, pState);                                          \
    }                                                                                            \
    ZeqStatus zeqsIIR##name##_I(Zeq##D* pSrcDst, int len, IIRState* pState) {                    \
        return filter<Zeq##T>(pSrcDst, pSrcDst, len, pState);                                    \
    }
// Where both types are the same, blocks go from source to destination without the state's buffer.
FILTER(_32f, 32f, 32f)
FILTER(_64f, 64f, 64f)
FILTER(_32fc, 32fc, 32fc)
FILTER(_64fc, 64fc, 64fc)
FILTER(64f_32f, 64f, 32f)
FILTER(64fc_32fc, 64fc, 32fc)

#define FILTER_SCALED(name, T, D)                                                                \
    ZeqStatus zeqsIIR##name##_Sfs(const Zeq##D* pSrc, Zeq##D* pDst, int len, IIRState* pState,   \
                                  int scaleFactor) {                                             \
        return filter<Zeq##T>(pSrc, pDst, len, pState, scaleFactor);                             \
    }                                                                                            \
    ZeqStatus zeqsIIR##name##_ISfs(Zeq##D* pSrcDst, int len, IIRState* pState, int scaleFactor) { \
        return filter<Zeq##T>(pSrcDst, pSrcDst, len, pState, scaleFactor);                       \
    }
FILTER_SCALED(32f_16s, 32f, 16s)
FILTER_SCALED(64f_16s, 64f, 16s)
FILTER_SCALED(64f_32s, 64f, 32s)
FILTER_SCALED(32fc_16sc, 32fc, 16sc)
FILTER_SCALED(64fc_16sc, 64fc, 16sc)
FILTER_SCALED(64fc_32sc, 64fc, 32sc)
