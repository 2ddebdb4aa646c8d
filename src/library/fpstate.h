// The x87 unit's control and status words in a portable form, in which each setting has a bit of its
// own, wherever the processor keeps it. Nothing in the library asks for it: it is here for those who debug what a
// caller's control words do to results, and the tests keep it right.
#pragma once

namespace zeq {

enum PortableFpState : unsigned {
    fpInvalid = 0x10,           // in a control word: the exception is masked; in a status word: it has
    fpDenormal = 0x80000,       // occurred
    fpZeroDivide = 0x8,
    fpOverflow = 0x4,
    fpUnderflow = 0x2,
    fpInexact = 0x1,
    fpRounding = 0x300,         // 0 to nearest, 0x100 down, 0x200 up, 0x300 toward zero
    fpPrecision = 0x30000,      // 0 for 64 bits, 0x10000 for 53, 0x20000 for 24
    fpInfinityControl = 0x40000,
};

// Puts the bits under the mask into the control word and returns the word that results. What the
// portable form does not name becomes 0 in the processor's word.
unsigned X87ControlPortable(unsigned bits, unsigned mask);

// The exceptions that have occurred.
unsigned X87StatusPortable();

// The same, and forgets them.
unsigned X87StatusClearPortable();

// Whether the processor can treat denormals as zero.
bool MxcsrProbeDaz();

}  // namespace zeq
