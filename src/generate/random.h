// The words behind all random numbers.
#pragma once

#include <type_traits>

#include "blocks/vec.h"

namespace zeq {

// Two generators whose words are added: a congruential one, and one that subtracts with borrow. Programs rely
// on the sequence that a seed gives. The fields are part of the state that a caller keeps.
template <class Word> struct RandomWords {
    using Signed = std::make_signed_t<Word>;
    static constexpr bool isLong = sizeof(Word) == 8;

    Word x;                     // the congruential word
    Word s1, s2, s3;            // the differences, the latest first
    Signed borrow;              // 0 or -1

    static constexpr Word factor = isLong ? Word(0x5851F42D4C957F2D) : 69069;
    static constexpr Word added = isLong ? Word(0x14057B7EF767814F) : 1013904243;
    static Word successor(Word x) { return x * factor + added; }
    static RandomWords from(Zeq32u seed) {
        return {1131199209, seed, successor(seed), successor(successor(seed)), -1};
    }

    // The differences count modulo 2^32 - 18, or 2^64 - 18.
    ZEQ_INLINE Word nextDifference() {
        Word difference = s2 - s3 + borrow;
        borrow = (Signed)difference >> (8 * sizeof(Word) - 1);
        s3 = s2, s2 = s1, s1 = difference + 18 * borrow;
        return s1;
    }
    ZEQ_INLINE Signed next() {
        x = successor(x);
        return nextDifference() + x;
    }
    // Two at once take less time: neither congruential word waits for the other.
    ZEQ_INLINE void nextTwo(Signed& first, Signed& second) {
        const Word before = x;
        x = before * (factor * factor) + added * (factor + 1);
        first = nextDifference() + successor(before);
        second = nextDifference() + x;
    }
};

}  // namespace zeq
