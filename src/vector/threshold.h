// The argument lists that thresholds on real and on complex elements share. The level is real either
// way; each row defines a function and its in-place twin.
#pragma once

#include "blocks/check.h"
#include "blocks/vec.h"

// The implementation comes last and variadic, so that commas in its template arguments do not
// split it. The twin passes one pointer as source and destination, so an implementation has to
// work when both are equal.
#define ZEQ_LEVEL(name, T, ...)                                           \
    ZeqStatus name(const T* pSrc, T* pDst, int len, zeq::Part<T> level) { \
        return __VA_ARGS__(pSrc, pDst, len, zeq::pushed(level));          \
    }                                                                     \
    ZeqStatus name##_I(T* pSrcDst, int len, zeq::Part<T> level) {         \
        return __VA_ARGS__(pSrcDst, pSrcDst, len, zeq::pushed(level));    \
    }

// The relation is handed on unchecked; it is up to the implementation to turn down what it does
// not support, as `beyond` does with ZEQ_ERR_VALUE.
#define ZEQ_LEVEL_RELATION(name, T, ...)                                                  \
    ZeqStatus name(const T* pSrc, T* pDst, int len, zeq::Part<T> level, ZeqCmpOp relOp) { \
        return __VA_ARGS__(pSrc, pDst, len, zeq::pushed(level), relOp);                   \
    }                                                                                     \
    ZeqStatus name##_I(T* pSrcDst, int len, zeq::Part<T> level, ZeqCmpOp relOp) {         \
        return __VA_ARGS__(pSrcDst, pSrcDst, len, zeq::pushed(level), relOp);             \
    }

// The value has the full element type while the level is only a part: for Zeq16sc a complex value
// goes with a Zeq16s level.
#define ZEQ_LEVEL_VALUE(name, T, ...)                                                      \
    ZeqStatus name(const T* pSrc, T* pDst, int len, zeq::Part<T> level, T value) {         \
        return __VA_ARGS__(pSrc, pDst, len, zeq::pushed(level), zeq::pushed(value));       \
    }                                                                                      \
    ZeqStatus name##_I(T* pSrcDst, int len, zeq::Part<T> level, T value) {                 \
        return __VA_ARGS__(pSrcDst, pSrcDst, len, zeq::pushed(level), zeq::pushed(value)); \
    }
