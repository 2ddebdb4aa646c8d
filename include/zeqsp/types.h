// Element types, status codes and option values of zeqSP.
#ifndef ZEQSP_TYPES_H
#define ZEQSP_TYPES_H

#include <stddef.h>
#include <stdint.h>

// Every function takes its arguments on the stack and removes them itself. A pointer to one is best declared as
// ZeqStatus (ZEQCALL *f)(...): with ZEQCALL first, gcc 14 and later forget it where a template's lambda captures f.
#ifdef __i386__
#define ZEQCALL __attribute__((stdcall))
#elif !defined(ZEQCALL)     // as only the library's own benchmark does, to measure where nothing else runs
#define ZEQCALL
#error "zeqSP serves 32-bit programs: compile and link with -m32"
#endif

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

// What a function returns: ZEQ_OK, a positive warning (the work was done) or a negative error (there is
// no result; but a block that Init refused must be filled again, and of several channels the first may be
// done).
typedef int ZeqStatus;

enum {
    ZEQ_OK = 0,

    ZEQ_WARN_DIVISION_BY_ZERO = 2,
    ZEQ_WARN_ROOT_OF_NEGATIVE = 3,
    ZEQ_WARN_INVERSE_OF_ZERO = 4,
    ZEQ_WARN_EVEN_MASK = 5,         // a median of an even number of elements: one fewer was taken
    ZEQ_WARN_LOG_OF_ZERO = 7,
    ZEQ_WARN_LOG_OF_NEGATIVE = 8,
    ZEQ_WARN_NOT_FINITE = 9,        // an infinity or a NaN, where a largest magnitude was sought
    ZEQ_WARN_OVERFLOW = 12,
    ZEQ_WARN_UNDERFLOW = 17,

    ZEQ_ERR_SIZE = -4,              // more bytes than the size's type can tell
    ZEQ_ERR_VALUE = -5,             // an argument has a value that it must not have
    ZEQ_ERR_LENGTH = -6,            // a length below 1, or more than memory can hold
    ZEQ_ERR_OPTION = -7,            // an option without a name
    ZEQ_ERR_NULL = -8,              // a null pointer
    ZEQ_ERR_RATE_PRODUCT = -9,      // a multi-rate filter's factors are too large together
    ZEQ_ERR_ZERO_DIVISOR = -10,     // or a zero leading coefficient
    ZEQ_ERR_SPEC = -13,             // a spec or state block that its Init function did not fill
    ZEQ_ERR_FFT_ORDER = -17,
    ZEQ_ERR_FFT_FLAG = -18,
    ZEQ_ERR_LEVEL_ORDER = -19,      // the lower level lies above the upper one
    ZEQ_ERR_NEGATIVE_LEVEL = -20,   // of magnitudes or absolute values
    ZEQ_ERR_FILTER_ORDER = -25,
    ZEQ_ERR_TAPS_LENGTH = -26,
    ZEQ_ERR_FREQUENCY = -27,        // relative to the sampling rate, outside its range
    ZEQ_ERR_RATE_PHASE = -28,       // of a multi-rate filter
    ZEQ_ERR_RATE_FACTOR = -29,
    ZEQ_ERR_SAMPLE_PHASE = -30,     // of SampleUp and SampleDown
    ZEQ_ERR_SAMPLE_FACTOR = -31,
    ZEQ_ERR_NEGATIVE_SHIFT = -32,
    ZEQ_ERR_MASK_SIZE = -33,
    ZEQ_ERR_WAVELET_OFFSET = -35,
    ZEQ_ERR_NEGATIVE_MAGNITUDE = -38,
    ZEQ_ERR_KAISER_ALPHA = -39,
    ZEQ_ERR_TRIANGLE_ASYMMETRY = -40,
    ZEQ_ERR_TRIANGLE_PHASE = -41,
    ZEQ_ERR_TRIANGLE_FREQUENCY = -42,
    ZEQ_ERR_TRIANGLE_MAGNITUDE = -43,
    ZEQ_ERR_TONE_PHASE = -44,
    ZEQ_ERR_TONE_FREQUENCY = -45,
    ZEQ_ERR_TONE_MAGNITUDE = -46,
    ZEQ_ERR_CHANNELS = -47,         // a channel count below 1; some functions give the next
    ZEQ_ERR_CHANNEL_COUNT = -53,
    ZEQ_ERR_DATA_TYPE = -59,        // an element type that a function doesn't serve
    ZEQ_ERR_SPARSE_POSITIONS = -194,
    ZEQ_ERR_DESIGN_ORDER = -206,
    ZEQ_ERR_DESIGN_FREQUENCY = -208,
    ZEQ_ERR_DESIGN_RIPPLE = -209,
    ZEQ_ERR_ROUND_MODE = -213,
    ZEQ_ERR_ALGORITHM = -228,
    ZEQ_ERR_SHORT_INPUT = -234      // no more elements than three times the filter's order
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

// The way in which a filter, convolution or correlation is computed, and, added to it, what a correlation
// is divided by.
typedef int ZeqAlgType;
enum {
    ZEQ_ALG_AUTO = 0,               // whichever is faster
    ZEQ_ALG_DIRECT = 1,             // as it is defined
    ZEQ_ALG_FFT = 2,                // through the fast Fourier transform

    ZEQ_NORM_NONE = 0,
    ZEQ_NORM_BIASED = 0x100,        // the number of elements
    ZEQ_NORM_UNBIASED = 0x200       // the number of products in each sum
};

// An element type, where one size query serves several.
typedef int ZeqDataType;
enum {
    ZEQ_TYPE_8U = 1, ZEQ_TYPE_16U = 5, ZEQ_TYPE_16S = 7, ZEQ_TYPE_32U = 9, ZEQ_TYPE_32S = 11,
    ZEQ_TYPE_32F = 13, ZEQ_TYPE_32FC = 14, ZEQ_TYPE_64U = 15, ZEQ_TYPE_64S = 17, ZEQ_TYPE_64F = 19,
    ZEQ_TYPE_64FC = 20
};

#endif
