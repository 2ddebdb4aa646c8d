// The argument lists that most exports share. A row defines a function and its in-place twin from one
// rule, a function that gets its arguments in the out-of-place order:
//
//     ZEQ_BINARY(zeqsXor_8u, Zeq8u, combine<Xor>)
//
// defines zeqsXor_8u and zeqsXor_8u_I through combine<Xor>(pSrc1, pSrc2, pDst, len). The compiler
// holds each against its declaration in the public header.
#pragma once

#include "blocks/check.h"
#include "blocks/vec.h"

// (pSrc, pDst, len) and (pSrcDst, len)
#define ZEQ_UNARY(name, T, ...)                                                             \
    ZeqStatus name(const T* pSrc, T* pDst, int len) { return __VA_ARGS__(pSrc, pDst, len); } \
    ZeqStatus name##_I(T* pSrcDst, int len) { return __VA_ARGS__(pSrcDst, pSrcDst, len); }

// (pSrc1, pSrc2, pDst, len) and (pSrc, pSrcDst, len)
#define ZEQ_BINARY(name, T, ...)                                   \
    ZeqStatus name(const T* pSrc1, const T* pSrc2, T* pDst, int len) { \
        return __VA_ARGS__(pSrc1, pSrc2, pDst, len);               \
    }                                                              \
    ZeqStatus name##_I(const T* pSrc, T* pSrcDst, int len) {       \
        return __VA_ARGS__(pSrc, pSrcDst, pSrcDst, len);           \
    }

// (pSrc, val, pDst, len) and (val, pSrcDst, len)
#define ZEQ_CONSTANT(name, T, ...)                                   \
    ZeqStatus name(const T* pSrc, T val, T* pDst, int len) {         \
        return __VA_ARGS__(pSrc, zeq::pushed(val), pDst, len);       \
    }                                                                \
    ZeqStatus name##_I(T val, T* pSrcDst, int len) {                 \
        return __VA_ARGS__(pSrcDst, zeq::pushed(val), pSrcDst, len); \
    }

// The same three with a scale factor behind len, for name_Sfs and name_ISfs.
#define ZEQ_UNARY_SCALED(name, T, ...)                                            \
    ZeqStatus name##_Sfs(const T* pSrc, T* pDst, int len, int scaleFactor) {      \
        return __VA_ARGS__(pSrc, pDst, len, scaleFactor);                         \
    }                                                                             \
    ZeqStatus name##_ISfs(T* pSrcDst, int len, int scaleFactor) {                 \
        return __VA_ARGS__(pSrcDst, pSrcDst, len, scaleFactor);                   \
    }

#define ZEQ_BINARY_SCALED(name, T, ...)                                                            \
    ZeqStatus name##_Sfs(const T* pSrc1, const T* pSrc2, T* pDst, int len, int scaleFactor) {      \
        return __VA_ARGS__(pSrc1, pSrc2, pDst, len, scaleFactor);                                  \
    }                                                                                              \
    ZeqStatus name##_ISfs(const T* pSrc, T* pSrcDst, int len, int scaleFactor) {                   \
        return __VA_ARGS__(pSrc, pSrcDst, pSrcDst, len, scaleFactor);                              \
    }

#define ZEQ_CONSTANT_SCALED(name, T, ...)                                          \
    ZeqStatus name##_Sfs(const T* pSrc, T val, T* pDst, int len, int scaleFactor) { \
        return __VA_ARGS__(pSrc, val, pDst, len, scaleFactor);                     \
    }                                                                              \
    ZeqStatus name##_ISfs(T val, T* pSrcDst, int len, int scaleFactor) {           \
        return __VA_ARGS__(pSrcDst, val, pSrcDst, len, scaleFactor);               \
    }
