// The floating-point control words.
#include <gtest/gtest.h>

#include "blocks/fpenv.h"
#include "library/fpstate.h"

// Sets the SSE and x87 control words to known values, changes them through the zeq functions and
// compares the results bit for bit. The functions that set MXCSR return the word as it was before.
// Each test puts back the control word it found, so that later tests compute as before.
TEST(Mxcsr, ChangesWhatItIsToldAndComesBack) {
    const unsigned before = _mm_getcsr();
    _mm_setcsr(0x9FC0);
    EXPECT_EQ(zeq::MxcsrSetMasked(0x6000, 0xE000), 0x9FC0u);
    EXPECT_EQ(zeq::MxcsrGet(), 0x7FC0u);
    EXPECT_EQ(zeq::MxcsrSetRounding(zeq::roundToZero), 0x7FC0u);
    zeq::MxcsrRestore(0x9FC5);
    {
        zeq::MxcsrScope up(zeq::roundUp, zeq::roundingField);
        EXPECT_EQ(zeq::MxcsrGet(), 0xDFC5u);
        // The scope gives back the whole word, not just the rounding field, so this change has to
        // vanish too.
        _mm_setcsr(0x1F80);
    }
    EXPECT_EQ(zeq::MxcsrGet(), 0x9FC5u);
    _mm_setcsr(before);
    EXPECT_TRUE(zeq::MxcsrProbeDaz());
}

TEST(X87, SpeaksThePortableForm) {
    unsigned short word, before;
    __asm__ volatile("fnstcw %0" : "=m"(before));
    word = 0x037F;
    __asm__ volatile("fldcw %0" : : "m"(word));
    EXPECT_EQ(zeq::X87ControlPortable(0, 0), 0x8001Fu);
    __asm__ volatile("fnstcw %0" : "=m"(word));
    EXPECT_EQ(word & ~0x40, 0x033F);          // some processors keep bit 6 set
    // Under the mask, 0x300 becomes 0x0C00, rounding toward zero, and 0x10000 becomes 0x0200, a
    // precision of 53 bits.
    EXPECT_EQ(zeq::X87ControlPortable(0x10300, 0x30300), 0x9031Fu);
    __asm__ volatile("fnstcw %0" : "=m"(word));
    EXPECT_EQ(word & ~0x40, 0x0E3F);
    __asm__ volatile("fldcw %0" : : "m"(before));

    // Volatile keeps the division for run time, where it sets the flag.
    volatile long double zero = 0, quotient = 1 / zero;
    (void)quotient;
    EXPECT_EQ(zeq::X87StatusPortable() & zeq::fpZeroDivide, 8u);
    EXPECT_EQ(zeq::X87StatusClearPortable() & zeq::fpZeroDivide, 8u);
    EXPECT_EQ(zeq::X87StatusPortable(), 0u);
}
