// The caller's control words in functions that set their own.
#pragma once

#include <xmmintrin.h>

#include "support.h"

// Whatever rounding mode, flushing of denormals and exceptions the caller has set in both units: nothing
// traps, and the settings come back.
inline void expectControlWordsKept(const std::vector<std::pair<const char*, void (*)()>>& calls) {
    const unsigned before = _mm_getcsr();
    unsigned short x87Before, x87After;
    __asm__ volatile("fnstcw %0" : "=m"(x87Before));
    for (auto [name, call] : calls)
        for (unsigned mode = 0; mode < 4; mode++)
            for (unsigned flush : {0, 0x8040})
                for (unsigned masks : {0x1F80, 0x0F80, 0}) {
                    unsigned word = mode << 13 | flush | masks, after;
                    unsigned short x87 = 0x0240 | mode << 10 | masks >> 7;
                    __asm__ volatile("fldcw %0" : : "m"(x87));
                    _mm_setcsr(word);
                    call();
                    after = _mm_getcsr();
                    _mm_setcsr(before);
                    __asm__ volatile("fnstcw %0" : "=m"(x87After));
                    __asm__ volatile("fldcw %0" : : "m"(x87Before));
                    // With all exceptions masked the flag for inexact results may stay.
                    ASSERT_EQ(masks == 0x1F80 ? after & ~0x20 : after, word) << name;
                    ASSERT_EQ(x87After, x87) << name;
                }
}
