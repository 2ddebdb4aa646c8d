// Memory, copying, filling, bits and thresholds.
#ifndef ZEQSP_VECTOR_H
#define ZEQSP_VECTOR_H

#include "zeqsp/types.h"

// Declares a C interface to work on plain arrays that the caller owns: getting and releasing
// memory, copying and filling, bitwise logic and shifts, and limiting values to a level. Data goes
// from pSrc, or pSrc1 and pSrc2, to pDst; a name ending in _I instead reads and writes the one
// vector pSrcDst. The name also carries the element type, and len counts elements of that type,
// not bytes, or bits in the two _1u functions. Apart from the version query, the Malloc functions
// and zeqsFree, each call reports through ZeqStatus, where a positive value still means finished
// work. The macro here opens a C linkage block in C++, which the one at the end closes.
ZEQ_DECLARATIONS

// ---- The library itself ------------------------------------------------------------------------

// Names the library and its version.
typedef struct {
    // Callers read these fields by their offsets, so their order and types are part of the binary
    // interface. With 4-byte int and pointers the record takes 32 bytes: 16 for the four numbers,
    // 4 for cpuCode and 12 for the three pointers.
    int major;
    int minor;
    int update;
    int buildNumber;
    // An array within the record, not a pointer like the texts below, so a copy of the record has
    // its own characters. Four bytes hold at most three characters and a terminating zero.
    char cpuCode[4];                // the processor level that the library is built for
    // Copying the record copies this pointer and the two after it, not the characters that they
    // point to.
    const char* nameText;
    const char* versionText;
    const char* buildDateText;
} LibVersionRecord;

// Hands out a pointer to a const record and no status, so the caller reads it in place. The void
// list makes this a full prototype in C too, where empty parentheses could leave the arguments
// unchecked.
ZEQAPI(const LibVersionRecord*, zeqsGetLibVersion, (void));

// ---- Memory ------------------------------------------------------------------------------------

// Room for len elements, on a 64-byte boundary; null where len is below 1 or memory runs out.
// zeqsFree releases it. Any other memory serves the library as well, at any alignment.
ZEQAPI(Zeq8u*, zeqsMalloc_8u, (int len));
// The _L forms take the length as ptrdiff_t. On 32-bit x86 that is a signed 32-bit type, just as
// int is, so they accept the same range of lengths there and differ in the declared type.
ZEQAPI(Zeq8u*, zeqsMalloc_8u_L, (ptrdiff_t len));
ZEQAPI(Zeq8s*, zeqsMalloc_8s, (int len));
ZEQAPI(Zeq8s*, zeqsMalloc_8s_L, (ptrdiff_t len));
ZEQAPI(Zeq16u*, zeqsMalloc_16u, (int len));
ZEQAPI(Zeq16u*, zeqsMalloc_16u_L, (ptrdiff_t len));
ZEQAPI(Zeq16s*, zeqsMalloc_16s, (int len));
ZEQAPI(Zeq16s*, zeqsMalloc_16s_L, (ptrdiff_t len));
ZEQAPI(Zeq32u*, zeqsMalloc_32u, (int len));
ZEQAPI(Zeq32u*, zeqsMalloc_32u_L, (ptrdiff_t len));
ZEQAPI(Zeq32s*, zeqsMalloc_32s, (int len));
ZEQAPI(Zeq32s*, zeqsMalloc_32s_L, (ptrdiff_t len));
// There is no form for Zeq64u, Zeq16f or the 24-bit types. As the boundary is the same for each
// form, zeqsMalloc_8u can give their room if the length is told in bytes: 100 elements of Zeq24u
// need a len of 300.
ZEQAPI(Zeq64s*, zeqsMalloc_64s, (int len));
ZEQAPI(Zeq64s*, zeqsMalloc_64s_L, (ptrdiff_t len));
ZEQAPI(Zeq32f*, zeqsMalloc_32f, (int len));
ZEQAPI(Zeq32f*, zeqsMalloc_32f_L, (ptrdiff_t len));
ZEQAPI(Zeq64f*, zeqsMalloc_64f, (int len));
ZEQAPI(Zeq64f*, zeqsMalloc_64f_L, (ptrdiff_t len));
ZEQAPI(Zeq8sc*, zeqsMalloc_8sc, (int len));
ZEQAPI(Zeq8sc*, zeqsMalloc_8sc_L, (ptrdiff_t len));
ZEQAPI(Zeq16sc*, zeqsMalloc_16sc, (int len));
ZEQAPI(Zeq16sc*, zeqsMalloc_16sc_L, (ptrdiff_t len));
ZEQAPI(Zeq32sc*, zeqsMalloc_32sc, (int len));
ZEQAPI(Zeq32sc*, zeqsMalloc_32sc_L, (ptrdiff_t len));
ZEQAPI(Zeq64sc*, zeqsMalloc_64sc, (int len));
ZEQAPI(Zeq64sc*, zeqsMalloc_64sc_L, (ptrdiff_t len));
ZEQAPI(Zeq32fc*, zeqsMalloc_32fc, (int len));
ZEQAPI(Zeq32fc*, zeqsMalloc_32fc_L, (ptrdiff_t len));
// The length is multiplied by the element's size, here 16 bytes, so a valid int can still ask for
// too much: 268435456 elements would be 4294967296 bytes, more than a 32-bit address space holds.
// The result must therefore be compared with null before use, whatever the length was.
ZEQAPI(Zeq64fc*, zeqsMalloc_64fc, (int len));
ZEQAPI(Zeq64fc*, zeqsMalloc_64fc_L, (ptrdiff_t len));
// Takes void*, to which any of the typed pointers above converts without a cast in C and C++. Pass
// the pointer as the Malloc function returned it, not one advanced into the block. There is no
// status to check.
ZEQAPI(void, zeqsFree, (void* ptr));

// ---- Copying and filling -----------------------------------------------------------------------

// Copy takes vectors that are equal or apart, Move takes any overlap.
ZEQAPI(ZeqStatus, zeqsCopy_8u, (const Zeq8u* pSrc, Zeq8u* pDst, int len));
// The copying families have no form for 16u, 32u or 64u. The signed form of the same width has
// elements of the same size, so len stays the same: 10 elements are 20 bytes in either type.
ZEQAPI(ZeqStatus, zeqsCopy_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsCopy_32s, (const Zeq32s* pSrc, Zeq32s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsCopy_64s, (const Zeq64s* pSrc, Zeq64s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsCopy_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsCopy_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsCopy_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsCopy_32sc, (const Zeq32sc* pSrc, Zeq32sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsCopy_64sc, (const Zeq64sc* pSrc, Zeq64sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsCopy_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsCopy_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));

// Needed where source and destination share some elements but don't start at the same one. To drop
// the first 3 of 10 elements, 7 are moved from index 3 to index 0; indices 3 to 6 are then both
// read and written, which Copy doesn't allow.
ZEQAPI(ZeqStatus, zeqsMove_8u, (const Zeq8u* pSrc, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMove_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMove_32s, (const Zeq32s* pSrc, Zeq32s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMove_64s, (const Zeq64s* pSrc, Zeq64s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMove_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMove_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMove_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMove_32sc, (const Zeq32sc* pSrc, Zeq32sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMove_64sc, (const Zeq64sc* pSrc, Zeq64sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMove_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsMove_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));

// The value comes first, before the vector. It is converted to the element type by the language
// before the call, so an int that doesn't fit is reduced silently: 300 arrives here as 44, which
// is 300 - 256.
ZEQAPI(ZeqStatus, zeqsSet_8u, (Zeq8u val, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSet_16s, (Zeq16s val, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSet_32s, (Zeq32s val, Zeq32s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSet_64s, (Zeq64s val, Zeq64s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSet_32f, (Zeq32f val, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSet_64f, (Zeq64f val, Zeq64f* pDst, int len));
// A complex value is passed as a whole structure, so the two parts may differ and each element
// receives the same pair. A plain number doesn't convert to it; a real value needs im set to 0.
ZEQAPI(ZeqStatus, zeqsSet_16sc, (Zeq16sc val, Zeq16sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSet_32sc, (Zeq32sc val, Zeq32sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSet_64sc, (Zeq64sc val, Zeq64sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSet_32fc, (Zeq32fc val, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSet_64fc, (Zeq64fc val, Zeq64fc* pDst, int len));

// With one-byte elements len is a byte count, so this form can clear memory of any layout. In the
// wider forms below len must stay an element count: 8 elements of Zeq64fc are 128 bytes.
ZEQAPI(ZeqStatus, zeqsZero_8u, (Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsZero_16s, (Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsZero_32s, (Zeq32s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsZero_64s, (Zeq64s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsZero_32f, (Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsZero_64f, (Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsZero_16sc, (Zeq16sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsZero_32sc, (Zeq32sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsZero_64sc, (Zeq64sc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsZero_32fc, (Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsZero_64fc, (Zeq64fc* pDst, int len));

// Copy len bits, starting offset mod 8 bits into the first byte; the bits around them stay.
// BE counts the bits of a byte from the least significant one, LE from the most significant one.
ZEQAPI(ZeqStatus, zeqsCopyBE_1u, (const Zeq8u* pSrc, int srcBitOffset, Zeq8u* pDst, int dstBitOffset, int len));
// With offset 3 and len 7, five bits come from the first byte and two from the next. Here those
// are the masks 0x1F and 0xC0, while zeqsCopyBE_1u would take 0xF8 and 0x03. Since an offset
// counts mod 8, an offset of 11 also starts at bit 3 of the first byte: the caller must advance
// the pointer by whole bytes itself.
ZEQAPI(ZeqStatus, zeqsCopyLE_1u, (const Zeq8u* pSrc, int srcBitOffset, Zeq8u* pDst, int dstBitOffset, int len));

// Last element first.
ZEQAPI(ZeqStatus, zeqsFlip_8u, (const Zeq8u* pSrc, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsFlip_8u_I, (Zeq8u* pSrcDst, int len));
// Elements change places, but the bytes within each one keep their order: 0x0102, 0x0304 becomes
// 0x0304, 0x0102. Swapping bytes instead, as the next family does, would give 0x0201, 0x0403.
ZEQAPI(ZeqStatus, zeqsFlip_16u, (const Zeq16u* pSrc, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsFlip_16u_I, (Zeq16u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsFlip_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsFlip_32f_I, (Zeq32f* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsFlip_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len));
ZEQAPI(ZeqStatus, zeqsFlip_64f_I, (Zeq64f* pSrcDst, int len));
// A complex element moves as one unit, so the real part stays first: (1, 2), (3, 4) becomes (3,
// 4), (1, 2). Flipping the same memory as twice as many real elements would exchange the parts as
// well.
ZEQAPI(ZeqStatus, zeqsFlip_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsFlip_32fc_I, (Zeq32fc* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsFlip_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len));
ZEQAPI(ZeqStatus, zeqsFlip_64fc_I, (Zeq64fc* pSrcDst, int len));

// Reverses the bytes of each element: from little-endian to big-endian and back.
ZEQAPI(ZeqStatus, zeqsSwapBytes_16u, (const Zeq16u* pSrc, Zeq16u* pDst, int len));
// The operation is its own inverse: 0x1234 becomes 0x3412, and a second call restores it. Nothing
// in the data records which order it is in, so the caller must keep track of it.
ZEQAPI(ZeqStatus, zeqsSwapBytes_16u_I, (Zeq16u* pSrcDst, int len));
// Of three bytes the outer two change places and the middle one stays. The structure consists of
// bytes alone and has no padding, so the elements lie 3 bytes apart and a len of 4 covers 12
// bytes.
ZEQAPI(ZeqStatus, zeqsSwapBytes_24u, (const Zeq24u* pSrc, Zeq24u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSwapBytes_24u_I, (Zeq24u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsSwapBytes_32u, (const Zeq32u* pSrc, Zeq32u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSwapBytes_32u_I, (Zeq32u* pSrcDst, int len));
// The element's width matters: 0x0102030405060708 becomes 0x0807060504030201 here. Treating the
// same memory as two 32-bit elements would reverse the bytes within each half but leave the halves
// where they are.
ZEQAPI(ZeqStatus, zeqsSwapBytes_64u, (const Zeq64u* pSrc, Zeq64u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsSwapBytes_64u_I, (Zeq64u* pSrcDst, int len));

// ---- Bits --------------------------------------------------------------------------------------

// Element by element, of two vectors or of a vector and a constant.
ZEQAPI(ZeqStatus, zeqsAnd_8u, (const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq8u* pDst, int len));
// pSrc is only read; pSrcDst supplies the other operand and receives the result. Both are pointers
// to the same element type, so exchanging them can compile and would overwrite the wrong vector.
ZEQAPI(ZeqStatus, zeqsAnd_8u_I, (const Zeq8u* pSrc, Zeq8u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAnd_16u, (const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAnd_16u_I, (const Zeq16u* pSrc, Zeq16u* pSrcDst, int len));
// Bits of one element never affect another, so between two vectors the width sets nothing but the
// unit of len: 5 elements here give the same bits as 20 elements of the 8u form. In the forms with
// a constant the width also sets how often val repeats.
ZEQAPI(ZeqStatus, zeqsAnd_32u, (const Zeq32u* pSrc1, const Zeq32u* pSrc2, Zeq32u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAnd_32u_I, (const Zeq32u* pSrc, Zeq32u* pSrcDst, int len));
// Clears the bits that are 0 in val and keeps the others: with val 0x0F, 0xA7 becomes 0x07. The
// constant stands after the source here, but comes first in the in-place form.
ZEQAPI(ZeqStatus, zeqsAndC_8u, (const Zeq8u* pSrc, Zeq8u val, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAndC_8u_I, (Zeq8u val, Zeq8u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAndC_16u, (const Zeq16u* pSrc, Zeq16u val, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAndC_16u_I, (Zeq16u val, Zeq16u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsAndC_32u, (const Zeq32u* pSrc, Zeq32u val, Zeq32u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsAndC_32u_I, (Zeq32u val, Zeq32u* pSrcDst, int len));

ZEQAPI(ZeqStatus, zeqsOr_8u, (const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsOr_8u_I, (const Zeq8u* pSrc, Zeq8u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsOr_16u, (const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsOr_16u_I, (const Zeq16u* pSrc, Zeq16u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsOr_32u, (const Zeq32u* pSrc1, const Zeq32u* pSrc2, Zeq32u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsOr_32u_I, (const Zeq32u* pSrc, Zeq32u* pSrcDst, int len));
// Sets the bits that are 1 in val and leaves the others: with val 0x80, 0x05 becomes 0x85. A val
// of 0 changes nothing.
ZEQAPI(ZeqStatus, zeqsOrC_8u, (const Zeq8u* pSrc, Zeq8u val, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsOrC_8u_I, (Zeq8u val, Zeq8u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsOrC_16u, (const Zeq16u* pSrc, Zeq16u val, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsOrC_16u_I, (Zeq16u val, Zeq16u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsOrC_32u, (const Zeq32u* pSrc, Zeq32u val, Zeq32u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsOrC_32u_I, (Zeq32u val, Zeq32u* pSrcDst, int len));

// Applying the same second vector again restores the first: 0x5A with 0xFF gives 0xA5, and 0xA5
// with 0xFF gives 0x5A. Equal elements give 0.
ZEQAPI(ZeqStatus, zeqsXor_8u, (const Zeq8u* pSrc1, const Zeq8u* pSrc2, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsXor_8u_I, (const Zeq8u* pSrc, Zeq8u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsXor_16u, (const Zeq16u* pSrc1, const Zeq16u* pSrc2, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsXor_16u_I, (const Zeq16u* pSrc, Zeq16u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsXor_32u, (const Zeq32u* pSrc1, const Zeq32u* pSrc2, Zeq32u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsXor_32u_I, (const Zeq32u* pSrc, Zeq32u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsXorC_8u, (const Zeq8u* pSrc, Zeq8u val, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsXorC_8u_I, (Zeq8u val, Zeq8u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsXorC_16u, (const Zeq16u* pSrc, Zeq16u val, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsXorC_16u_I, (Zeq16u val, Zeq16u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsXorC_32u, (const Zeq32u* pSrc, Zeq32u val, Zeq32u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsXorC_32u_I, (Zeq32u val, Zeq32u* pSrcDst, int len));

// Inverts each bit over the full width of the element, so the same number gives different results
// by type: 0x0F becomes 0xF0 here, but 0xFFF0 as a Zeq16u. It equals XorC with a constant of all
// ones.
ZEQAPI(ZeqStatus, zeqsNot_8u, (const Zeq8u* pSrc, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsNot_8u_I, (Zeq8u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsNot_16u, (const Zeq16u* pSrc, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsNot_16u_I, (Zeq16u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsNot_32u, (const Zeq32u* pSrc, Zeq32u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsNot_32u_I, (Zeq32u* pSrcDst, int len));

// Shifts by a constant count of 0 or more. Signed elements keep their sign on the way right;
// bits that leave an element are lost.
ZEQAPI(ZeqStatus, zeqsLShiftC_8u, (const Zeq8u* pSrc, int shift, Zeq8u* pDst, int len));
// The count comes before the vector and the length after it. Both are int, so exchanging them
// compiles without complaint. A negative count has a status of its own, ZEQ_ERR_NEGATIVE_SHIFT.
// Shifting 0x81 left by 1 gives 0x02, as the top bit is lost.
ZEQAPI(ZeqStatus, zeqsLShiftC_8u_I, (int shift, Zeq8u* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsLShiftC_16u, (const Zeq16u* pSrc, int shift, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsLShiftC_16u_I, (int shift, Zeq16u* pSrcDst, int len));
// Nothing is held at the type's limits on the way left, and a bit can move into the sign: 16384
// shifted by 1 becomes -32768.
ZEQAPI(ZeqStatus, zeqsLShiftC_16s, (const Zeq16s* pSrc, int shift, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsLShiftC_16s_I, (int shift, Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsLShiftC_32s, (const Zeq32s* pSrc, int shift, Zeq32s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsLShiftC_32s_I, (int shift, Zeq32s* pSrcDst, int len));

ZEQAPI(ZeqStatus, zeqsRShiftC_8u, (const Zeq8u* pSrc, int shift, Zeq8u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsRShiftC_8u_I, (int shift, Zeq8u* pSrcDst, int len));
// Zeros enter from the left in unsigned elements: 0x8000 shifted by 15 gives 1. The same bits as a
// Zeq16s are negative and give -1, so the choice of form matters here.
ZEQAPI(ZeqStatus, zeqsRShiftC_16u, (const Zeq16u* pSrc, int shift, Zeq16u* pDst, int len));
ZEQAPI(ZeqStatus, zeqsRShiftC_16u_I, (int shift, Zeq16u* pSrcDst, int len));
// Keeping the sign means rounding down, not toward zero: -5 shifted by 1 gives -3, where a
// division by 2 in C gives -2.
ZEQAPI(ZeqStatus, zeqsRShiftC_16s, (const Zeq16s* pSrc, int shift, Zeq16s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsRShiftC_16s_I, (int shift, Zeq16s* pSrcDst, int len));
ZEQAPI(ZeqStatus, zeqsRShiftC_32s, (const Zeq32s* pSrc, int shift, Zeq32s* pDst, int len));
ZEQAPI(ZeqStatus, zeqsRShiftC_32s_I, (int shift, Zeq32s* pSrcDst, int len));

// ---- Thresholds --------------------------------------------------------------------------------

// Replace the elements below (LT) or above (GT) a level by the level. Complex elements are
// compared by magnitude and keep their phase; a zero below the level becomes (level, 0). A NaN
// becomes the level, too, but stays among complex elements.
ZEQAPI(ZeqStatus, zeqsThreshold_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len, Zeq16s level, ZeqCmpOp relOp));
// relOp selects the side at run time: with level 10, the elements 3, 10, 25 become 10, 10, 25
// under ZEQ_CMP_LESS and 3, 10, 10 under ZEQ_CMP_GREATER. ZeqCmpOp is a plain int, so the compiler
// accepts other numbers too; ZEQ_ERR_OPTION is the status for an option without a name.
ZEQAPI(ZeqStatus, zeqsThreshold_16s_I, (Zeq16s* pSrcDst, int len, Zeq16s level, ZeqCmpOp relOp));
ZEQAPI(ZeqStatus, zeqsThreshold_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f level, ZeqCmpOp relOp));
ZEQAPI(ZeqStatus, zeqsThreshold_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f level, ZeqCmpOp relOp));
ZEQAPI(ZeqStatus, zeqsThreshold_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f level, ZeqCmpOp relOp));
ZEQAPI(ZeqStatus, zeqsThreshold_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f level, ZeqCmpOp relOp));
// The level is one real number, as it is compared with a magnitude, and must not be negative
// (ZEQ_ERR_NEGATIVE_LEVEL). Both parts are scaled alike to keep the phase: (3, 4) has magnitude 5,
// and raising it to level 10 gives (6, 8).
ZEQAPI(ZeqStatus, zeqsThreshold_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len, Zeq16s level, ZeqCmpOp relOp));
ZEQAPI(ZeqStatus, zeqsThreshold_16sc_I, (Zeq16sc* pSrcDst, int len, Zeq16s level, ZeqCmpOp relOp));
ZEQAPI(ZeqStatus, zeqsThreshold_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len, Zeq32f level, ZeqCmpOp relOp));
ZEQAPI(ZeqStatus, zeqsThreshold_32fc_I, (Zeq32fc* pSrcDst, int len, Zeq32f level, ZeqCmpOp relOp));
ZEQAPI(ZeqStatus, zeqsThreshold_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len, Zeq64f level, ZeqCmpOp relOp));
ZEQAPI(ZeqStatus, zeqsThreshold_64fc_I, (Zeq64fc* pSrcDst, int len, Zeq64f level, ZeqCmpOp relOp));

ZEQAPI(ZeqStatus, zeqsThreshold_LT_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len, Zeq16s level));
ZEQAPI(ZeqStatus, zeqsThreshold_LT_16s_I, (Zeq16s* pSrcDst, int len, Zeq16s level));
// A lower bound, with the side fixed by the name instead of a relOp. Followed by the GT form it
// limits a vector to a range: -5, 30, 300 with LT at 0 and GT at 255 becomes 0, 30, 255. The
// general function above has no 32s form, but LT and GT do.
ZEQAPI(ZeqStatus, zeqsThreshold_LT_32s, (const Zeq32s* pSrc, Zeq32s* pDst, int len, Zeq32s level));
ZEQAPI(ZeqStatus, zeqsThreshold_LT_32s_I, (Zeq32s* pSrcDst, int len, Zeq32s level));
ZEQAPI(ZeqStatus, zeqsThreshold_LT_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LT_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LT_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LT_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LT_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len, Zeq16s level));
ZEQAPI(ZeqStatus, zeqsThreshold_LT_16sc_I, (Zeq16sc* pSrcDst, int len, Zeq16s level));
ZEQAPI(ZeqStatus, zeqsThreshold_LT_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LT_32fc_I, (Zeq32fc* pSrcDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LT_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len, Zeq64f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LT_64fc_I, (Zeq64fc* pSrcDst, int len, Zeq64f level));

ZEQAPI(ZeqStatus, zeqsThreshold_GT_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len, Zeq16s level));
ZEQAPI(ZeqStatus, zeqsThreshold_GT_16s_I, (Zeq16s* pSrcDst, int len, Zeq16s level));
ZEQAPI(ZeqStatus, zeqsThreshold_GT_32s, (const Zeq32s* pSrc, Zeq32s* pDst, int len, Zeq32s level));
ZEQAPI(ZeqStatus, zeqsThreshold_GT_32s_I, (Zeq32s* pSrcDst, int len, Zeq32s level));
// A NaN becomes the level here as well as in the LT form, so real elements come out without NaNs
// as long as the level is a number itself.
ZEQAPI(ZeqStatus, zeqsThreshold_GT_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_GT_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_GT_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f level));
ZEQAPI(ZeqStatus, zeqsThreshold_GT_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f level));
ZEQAPI(ZeqStatus, zeqsThreshold_GT_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len, Zeq16s level));
ZEQAPI(ZeqStatus, zeqsThreshold_GT_16sc_I, (Zeq16sc* pSrcDst, int len, Zeq16s level));
ZEQAPI(ZeqStatus, zeqsThreshold_GT_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_GT_32fc_I, (Zeq32fc* pSrcDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_GT_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len, Zeq64f level));
ZEQAPI(ZeqStatus, zeqsThreshold_GT_64fc_I, (Zeq64fc* pSrcDst, int len, Zeq64f level));

// Replace the elements below or above a level, or both, by a value. A NaN counts as below, but
// stays among complex elements.
ZEQAPI(ZeqStatus, zeqsThreshold_LTVal_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len, Zeq16s level,
                                            Zeq16s value));
// An element equal to the level stays: with level 5 and value 0, the elements 3, 5, 7 become 0, 5,
// 7. Level and value have the same type, so the compiler can't notice if they are exchanged.
ZEQAPI(ZeqStatus, zeqsThreshold_LTVal_16s_I, (Zeq16s* pSrcDst, int len, Zeq16s level, Zeq16s value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTVal_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f level,
                                            Zeq32f value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTVal_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f level, Zeq32f value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTVal_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f level,
                                            Zeq64f value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTVal_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f level, Zeq64f value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTVal_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len, Zeq16s level,
                                             Zeq16sc value));
// The level is a real magnitude but the value is complex, and it replaces both parts, so the
// element's phase is lost, unlike in the forms that move an element to the level.
ZEQAPI(ZeqStatus, zeqsThreshold_LTVal_16sc_I, (Zeq16sc* pSrcDst, int len, Zeq16s level, Zeq16sc value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTVal_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len, Zeq32f level,
                                             Zeq32fc value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTVal_32fc_I, (Zeq32fc* pSrcDst, int len, Zeq32f level, Zeq32fc value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTVal_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len, Zeq64f level,
                                             Zeq64fc value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTVal_64fc_I, (Zeq64fc* pSrcDst, int len, Zeq64f level, Zeq64fc value));

ZEQAPI(ZeqStatus, zeqsThreshold_GTVal_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len, Zeq16s level,
                                            Zeq16s value));
ZEQAPI(ZeqStatus, zeqsThreshold_GTVal_16s_I, (Zeq16s* pSrcDst, int len, Zeq16s level, Zeq16s value));
// As a NaN counts as below the level, this form leaves it in place, whereas the LTVal form
// replaces it.
ZEQAPI(ZeqStatus, zeqsThreshold_GTVal_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f level,
                                            Zeq32f value));
ZEQAPI(ZeqStatus, zeqsThreshold_GTVal_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f level, Zeq32f value));
ZEQAPI(ZeqStatus, zeqsThreshold_GTVal_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f level,
                                            Zeq64f value));
ZEQAPI(ZeqStatus, zeqsThreshold_GTVal_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f level, Zeq64f value));
ZEQAPI(ZeqStatus, zeqsThreshold_GTVal_16sc, (const Zeq16sc* pSrc, Zeq16sc* pDst, int len, Zeq16s level,
                                             Zeq16sc value));
ZEQAPI(ZeqStatus, zeqsThreshold_GTVal_16sc_I, (Zeq16sc* pSrcDst, int len, Zeq16s level, Zeq16sc value));
ZEQAPI(ZeqStatus, zeqsThreshold_GTVal_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len, Zeq32f level,
                                             Zeq32fc value));
ZEQAPI(ZeqStatus, zeqsThreshold_GTVal_32fc_I, (Zeq32fc* pSrcDst, int len, Zeq32f level, Zeq32fc value));
ZEQAPI(ZeqStatus, zeqsThreshold_GTVal_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len, Zeq64f level,
                                             Zeq64fc value));
ZEQAPI(ZeqStatus, zeqsThreshold_GTVal_64fc_I, (Zeq64fc* pSrcDst, int len, Zeq64f level, Zeq64fc value));

// With levels 0 and 100 and values -1 and 101, the elements -7, 50, 200 become -1, 50, 101.
// levelLT must not lie above levelGT (ZEQ_ERR_LEVEL_ORDER). Separate LTVal and GTVal calls are no
// full substitute: the second would test what the first wrote, so a valueLT of 500 would be
// replaced again with a levelGT of 100.
ZEQAPI(ZeqStatus, zeqsThreshold_LTValGTVal_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len, Zeq16s levelLT,
                                                 Zeq16s valueLT, Zeq16s levelGT, Zeq16s valueGT));
ZEQAPI(ZeqStatus, zeqsThreshold_LTValGTVal_16s_I, (Zeq16s* pSrcDst, int len, Zeq16s levelLT, Zeq16s valueLT,
                                                   Zeq16s levelGT, Zeq16s valueGT));
ZEQAPI(ZeqStatus, zeqsThreshold_LTValGTVal_32s, (const Zeq32s* pSrc, Zeq32s* pDst, int len, Zeq32s levelLT,
                                                 Zeq32s valueLT, Zeq32s levelGT, Zeq32s valueGT));
ZEQAPI(ZeqStatus, zeqsThreshold_LTValGTVal_32s_I, (Zeq32s* pSrcDst, int len, Zeq32s levelLT, Zeq32s valueLT,
                                                   Zeq32s levelGT, Zeq32s valueGT));
// A NaN counts as below, so it receives valueLT.
ZEQAPI(ZeqStatus, zeqsThreshold_LTValGTVal_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f levelLT,
                                                 Zeq32f valueLT, Zeq32f levelGT, Zeq32f valueGT));
ZEQAPI(ZeqStatus, zeqsThreshold_LTValGTVal_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f levelLT, Zeq32f valueLT,
                                                   Zeq32f levelGT, Zeq32f valueGT));
ZEQAPI(ZeqStatus, zeqsThreshold_LTValGTVal_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f levelLT,
                                                 Zeq64f valueLT, Zeq64f levelGT, Zeq64f valueGT));
ZEQAPI(ZeqStatus, zeqsThreshold_LTValGTVal_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f levelLT, Zeq64f valueLT,
                                                   Zeq64f levelGT, Zeq64f valueGT));

// Compare absolute values: elements nearer to zero (LT) or farther from it (GT) move to the level,
// on their own side of zero, or are replaced by a value. NaNs move to the level, but no value
// replaces them.
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbs_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len, Zeq16s level));
// Pushes elements away from zero: with level 10, the elements -3, 4, -20 become -10, 10, -20. The
// level is compared with absolute values and so must not be negative.
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbs_16s_I, (Zeq16s* pSrcDst, int len, Zeq16s level));
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbs_32s, (const Zeq32s* pSrc, Zeq32s* pDst, int len, Zeq32s level));
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbs_32s_I, (Zeq32s* pSrcDst, int len, Zeq32s level));
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbs_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbs_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbs_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbs_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f level));

// Limits a vector to the range from -level to level in one call: with level 10, the elements -30,
// 5, 12 become -10, 5, 10.
ZEQAPI(ZeqStatus, zeqsThreshold_GTAbs_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len, Zeq16s level));
ZEQAPI(ZeqStatus, zeqsThreshold_GTAbs_16s_I, (Zeq16s* pSrcDst, int len, Zeq16s level));
ZEQAPI(ZeqStatus, zeqsThreshold_GTAbs_32s, (const Zeq32s* pSrc, Zeq32s* pDst, int len, Zeq32s level));
ZEQAPI(ZeqStatus, zeqsThreshold_GTAbs_32s_I, (Zeq32s* pSrcDst, int len, Zeq32s level));
ZEQAPI(ZeqStatus, zeqsThreshold_GTAbs_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_GTAbs_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_GTAbs_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f level));
ZEQAPI(ZeqStatus, zeqsThreshold_GTAbs_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f level));

// The value is written as given, without the element's sign: with level 5 and value 1, both -3 and
// 3 become 1. With value 0 this silences small elements, so that -3, 8, -20 becomes 0, 8, -20.
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbsVal_16s, (const Zeq16s* pSrc, Zeq16s* pDst, int len, Zeq16s level,
                                               Zeq16s value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbsVal_16s_I, (Zeq16s* pSrcDst, int len, Zeq16s level, Zeq16s value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbsVal_32s, (const Zeq32s* pSrc, Zeq32s* pDst, int len, Zeq32s level,
                                               Zeq32s value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbsVal_32s_I, (Zeq32s* pSrcDst, int len, Zeq32s level, Zeq32s value));
// NaNs pass through this form unchanged, while zeqsThreshold_LTVal_32f replaces them.
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbsVal_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f level,
                                               Zeq32f value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbsVal_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f level, Zeq32f value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbsVal_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f level,
                                               Zeq64f value));
ZEQAPI(ZeqStatus, zeqsThreshold_LTAbsVal_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f level, Zeq64f value));

// Raise small magnitudes to the level, then take the reciprocal of every element. With level 0 a
// zero element gives infinity, and the call returns ZEQ_WARN_INVERSE_OF_ZERO.
ZEQAPI(ZeqStatus, zeqsThreshold_LTInv_32f, (const Zeq32f* pSrc, Zeq32f* pDst, int len, Zeq32f level));
// Raising first bounds the result: no number comes out larger in magnitude than 1 / level. With
// level 0.5, 0.25 is raised to 0.5 and gives 2, while -4 is left alone and gives -0.25. The
// warning for level 0 is positive, so the output is complete; a caller that takes any status but
// ZEQ_OK for a failure would discard it.
ZEQAPI(ZeqStatus, zeqsThreshold_LTInv_32f_I, (Zeq32f* pSrcDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LTInv_64f, (const Zeq64f* pSrc, Zeq64f* pDst, int len, Zeq64f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LTInv_64f_I, (Zeq64f* pSrcDst, int len, Zeq64f level));
// The reciprocal of a complex element has the opposite phase. With level 10, (3, 4) is first
// raised to (6, 8) and then gives (0.06, -0.08); with level 0 it gives (0.12, -0.16).
ZEQAPI(ZeqStatus, zeqsThreshold_LTInv_32fc, (const Zeq32fc* pSrc, Zeq32fc* pDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LTInv_32fc_I, (Zeq32fc* pSrcDst, int len, Zeq32f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LTInv_64fc, (const Zeq64fc* pSrc, Zeq64fc* pDst, int len, Zeq64f level));
ZEQAPI(ZeqStatus, zeqsThreshold_LTInv_64fc_I, (Zeq64fc* pSrcDst, int len, Zeq64f level));

// Closes the brace that ZEQ_DECLARATIONS opened in C++; in C both macros are empty. New
// declarations belong above this line, or C++ callers would look for them under C++ names.
ZEQ_DECLARATIONS_END

#endif
