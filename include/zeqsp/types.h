// Element types, status codes and option values of zeqSP.
#ifndef ZEQSP_TYPES_H
#define ZEQSP_TYPES_H

#include <stddef.h>
#include <stdint.h>

// Every function takes its arguments on the stack and removes them itself.
#define ZEQCALL __attribute__((stdcall))

// Declares one function of the library: ZEQAPI(result, name, (arguments)).
#ifndef ZEQAPI
#define ZEQAPI(result, name, arguments) result ZEQCALL name arguments
#endif

#ifdef __cplusplus
#define ZEQ_DECLARATIONS extern "C" {
#define ZEQ_DECLARATIONS_END }
#else
#define ZEQ_DECLARATIONS
#define ZEQ_DECLARATIONS_END
#endif

// Real element types: the width in bits, then u (unsigned), s (signed) or f (floating point).
typedef uint8_t Zeq8u;
typedef int8_t Zeq8s;
typedef uint16_t Zeq16u;
typedef int16_t Zeq16s;
typedef uint32_t Zeq32u;
typedef int32_t Zeq32s;
typedef uint64_t Zeq64u;
typedef int64_t Zeq64s;
typedef float Zeq32f;
typedef double Zeq64f;

typedef uint16_t Zeq16f;                       // IEEE half precision, as its bits
typedef struct { Zeq8u bytes[3]; } Zeq24u;     // three bytes, lowest first
typedef struct { Zeq8u bytes[3]; } Zeq24s;

// Complex element types: real part first.
typedef struct { Zeq8s re, im; } Zeq8sc;
typedef struct { Zeq16s re, im; } Zeq16sc;
typedef struct { Zeq32s re, im; } Zeq32sc;
typedef struct { Zeq64s re, im; } Zeq64sc;
typedef struct { Zeq32f re, im; } Zeq32fc;
typedef struct { Zeq64f re, im; } Zeq64fc;

// What a function returns: ZEQ_OK, a positive warning (the work was done) or a negative error
// (nothing was done).
typedef int ZeqStatus;

enum {
    ZEQ_OK = 0,

    ZEQ_WARN_DIVISION_BY_ZERO = 2,
    ZEQ_WARN_ROOT_OF_NEGATIVE = 3,
    ZEQ_WARN_INVERSE_OF_ZERO = 4,
    ZEQ_WARN_LOG_OF_ZERO = 7,
    ZEQ_WARN_LOG_OF_NEGATIVE = 8,
    ZEQ_WARN_OVERFLOW = 12,
    ZEQ_WARN_UNDERFLOW = 17,

    ZEQ_ERR_VALUE = -5,             // an argument has a value that it must not have
    ZEQ_ERR_LENGTH = -6,            // a length below 1, or more than memory can hold
    ZEQ_ERR_NULL = -8,              // a null pointer
    ZEQ_ERR_ZERO_DIVISOR = -10,
    ZEQ_ERR_SPEC = -13,             // a spec or state block that its Init function did not fill
    ZEQ_ERR_FFT_ORDER = -17,
    ZEQ_ERR_FFT_FLAG = -18,
    ZEQ_ERR_LEVEL_ORDER = -19,      // the lower level lies above the upper one
    ZEQ_ERR_NEGATIVE_LEVEL = -20,
    ZEQ_ERR_NEGATIVE_SHIFT = -32,
    ZEQ_ERR_ROUND_MODE = -213
};

// Which elements a Threshold function replaces.
typedef int ZeqCmpOp;
enum { ZEQ_CMP_LESS = 0, ZEQ_CMP_GREATER = 4 };

// How a result that lies between two values of its type is rounded.
typedef int ZeqRoundMode;
enum {
    ZEQ_ROUND_ZERO = 0,             // toward zero
    ZEQ_ROUND_NEAR = 1,             // to nearest, halves to the even neighbour
    ZEQ_ROUND_AWAY = 2              // to nearest, halves away from zero
};

// Which of two algorithms a function prefers.
typedef int ZeqHint;
enum { ZEQ_HINT_NONE = 0, ZEQ_HINT_FAST = 1, ZEQ_HINT_ACCURATE = 2 };

#endif
