// The discrete cosine transform.
#ifndef ZEQSP_DCT_H
#define ZEQSP_DCT_H

#include "zeqsp/types.h"

ZEQ_DECLARATIONS

// Cosine transforms of any length, fastest for powers of two. The forward one is the orthonormal DCT-II,
//
//     dst[k] = w(k) sum of src[n] cos(pi (2 n + 1) k / 2 N), w(0) = sqrt(1 / N), else w(k) = sqrt(2 / N),
//
// the inverse one the orthonormal DCT-III, which gives the points back. The road to one:
//
//     int specSize, initSize, workSize;
//     zeqsDCTFwdGetSize_32f(len, ZEQ_HINT_NONE, &specSize, &initSize, &workSize);
//     ...memory for the three, at any address...
//     zeqsDCTFwdInit_32f(&spec, len, ZEQ_HINT_NONE, specBlock, initBuffer);
//     ...the init buffer is free again...
//     zeqsDCTFwd_32f(src, dst, spec, workBuffer);
//
// The spec may serve any number of transforms, also at the same time if each has a work buffer of its
// own. Its block stays where it is. Where a size is 0, the buffer may be null. The hint has no effect.
typedef struct DCTFwdSpec DCTFwdSpec;
typedef struct DCTInvSpec DCTInvSpec;

// ---- Sizes and specs -----------------------------------------------------------------------------

// The bytes that a spec, its Init and a transform need. Both directions need the same. Lengths go up to
// 2^27, those that are no powers of two to 2^25; for double precision, to half of that.
ZEQAPI(ZeqStatus, zeqsDCTFwdGetSize_32f, (int len, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                          int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsDCTFwdGetSize_64f, (int len, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                          int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsDCTInvGetSize_32f, (int len, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                          int* pWorkSize));
ZEQAPI(ZeqStatus, zeqsDCTInvGetSize_64f, (int len, ZeqHint hint, int* pSpecSize, int* pInitSize,
                                          int* pWorkSize));

// Makes a spec in the block and hands out its address.
ZEQAPI(ZeqStatus, zeqsDCTFwdInit_32f, (DCTFwdSpec** ppSpec, int len, ZeqHint hint, Zeq8u* pSpecBlock,
                                       Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsDCTFwdInit_64f, (DCTFwdSpec** ppSpec, int len, ZeqHint hint, Zeq8u* pSpecBlock,
                                       Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsDCTInvInit_32f, (DCTInvSpec** ppSpec, int len, ZeqHint hint, Zeq8u* pSpecBlock,
                                       Zeq8u* pInitBuffer));
ZEQAPI(ZeqStatus, zeqsDCTInvInit_64f, (DCTInvSpec** ppSpec, int len, ZeqHint hint, Zeq8u* pSpecBlock,
                                       Zeq8u* pInitBuffer));

// ---- Transforms ----------------------------------------------------------------------------------

// A destination may be its source.
ZEQAPI(ZeqStatus, zeqsDCTFwd_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const DCTFwdSpec* pSpec,
                                   Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDCTFwd_32f_I, (Zeq32f* pSrcDst, const DCTFwdSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDCTFwd_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const DCTFwdSpec* pSpec,
                                   Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDCTFwd_64f_I, (Zeq64f* pSrcDst, const DCTFwdSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDCTInv_32f, (const Zeq32f* pSrc, Zeq32f* pDst, const DCTInvSpec* pSpec,
                                   Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDCTInv_32f_I, (Zeq32f* pSrcDst, const DCTInvSpec* pSpec, Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDCTInv_64f, (const Zeq64f* pSrc, Zeq64f* pDst, const DCTInvSpec* pSpec,
                                   Zeq8u* pBuffer));
ZEQAPI(ZeqStatus, zeqsDCTInv_64f_I, (Zeq64f* pSrcDst, const DCTInvSpec* pSpec, Zeq8u* pBuffer));

ZEQ_DECLARATIONS_END

#endif
