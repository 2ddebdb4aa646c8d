/*
 * Translates x87 control and status words between the processor's layout and the portable one, and
 * finds out whether MXCSR supports denormals as zero. One table of exceptions serves both
 * directions. A change of settings reads the control word, merges the new bits in portable form
 * and loads the result back.
 */
#include "library/fpstate.h"

#include <string.h>

#include "blocks/fpenv.h"

namespace zeq {
namespace {

// The six exceptions in the order of the processor's bits, in its control and its status word.
constexpr unsigned exceptions[] = {fpInvalid, fpDenormal, fpZeroDivide, fpOverflow, fpUnderflow, fpInexact};

// Bits above the lowest six are ignored: 0x05 gives 0x18, invalid and zero divide.
unsigned exceptionsFrom(unsigned word) {
    unsigned portable = 0;
    for (int i = 0; i < 6; i++)
        if (word >> i & 1) portable |= exceptions[i];
    return portable;
}

// For example, 0x37F becomes 0x8001F.
unsigned portableFrom(unsigned control) {
    constexpr unsigned precision[] = {0x20000, 0, 0x10000, 0};
    return exceptionsFrom(control) | (control >> 10 & 3) << 8 | precision[control >> 8 & 3] |
           (control & 0x1000 ? +fpInfinityControl : 0);
}

unsigned controlFrom(unsigned portable) {
    constexpr unsigned precision[] = {0x300, 0x200, 0, 0};
    unsigned control = (portable & fpRounding) << 2 | precision[portable >> 16 & 3] |
                       (portable & fpInfinityControl ? 0x1000 : 0);
    for (int i = 0; i < 6; i++)
        if (portable & exceptions[i]) control |= 1 << i;
    return control;
}

}  // namespace

unsigned X87ControlPortable(unsigned bits, unsigned mask) {
    unsigned short word;
    __asm__ volatile("fnstcw %0" : "=m"(word));
    unsigned portable = (portableFrom(word) & ~mask) | (bits & mask);
    word = controlFrom(portable);
    __asm__ volatile("fldcw %0" : : "m"(word));
    return portable;
}

unsigned X87StatusPortable() {
    unsigned short word;
    __asm__ volatile("fstsw %0" : "=m"(word));
    return exceptionsFrom(word);
}

unsigned X87StatusClearPortable() {
    unsigned short word;
    // Stored first, since clearing loses the flags.
    __asm__ volatile("fnstsw %0\n\tfnclex" : "=m"(word));
    return exceptionsFrom(word);
}

bool MxcsrProbeDaz() {
    // fxsave needs 512 bytes, aligned to 16.
    alignas(16) unsigned char state[512] = {};
    __asm__ volatile("fxsave %0" : "=m"(state));
    unsigned supported;
    // Bytes 28 to 31 hold the mask of supported MXCSR bits.
    memcpy(&supported, state + 28, sizeof supported);
    return supported & denormalsAreZero;
}

}  // namespace zeq
