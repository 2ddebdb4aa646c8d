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
    // The next `count` of them.
    ZEQ_INLINE void fill(Signed* to, int count) {
        Signed* const end = to + count;
        // 64-bit integers take less time in vector registers than in pairs of others.
        if constexpr (sizeof(Word) > sizeof(size_t)) fillByPairs(to, count / 2), to += count & -2;
        // Of two at once, neither congruential word waits for the other.
        for (; to < end - 1; to += 2) {
            const Word before = x;
            x = before * (factor * factor) + added * (factor + 1);
            to[0] = nextDifference() + successor(before);
            to[1] = nextDifference() + x;
        }
        if (to < end) *to = next();
    }

private:
    ZEQ_INLINE void fillByPairs(Signed* to, int pairs) {
        using Pair = Vec<Word>;
        // Two congruential words, and the next two.
        Pair both = splat(x), ahead = both * Pair{factor, factor * factor} + Pair{added, added * (factor + 1)};
        // Each difference waits for the one before, and fills a register alone.
        Pair d1 = splat(s1), d2 = splat(s2), d3 = splat(s3), borrowed = splat((Word)borrow);
        auto next = [&]() __attribute__((always_inline)) {
            const Pair difference = d2 - d3 + borrowed;
            borrowed = (Pair)((Vec<Signed>)difference < 0);
            d3 = d2, d2 = d1, d1 = difference - (borrowed & 18);
            return (__m128i)d1;
        };
        for (; pairs > 0; pairs--, to += 2) {
            both = ahead, ahead = both * (factor * factor) + added * (factor + 1);
            const __m128i first = next(), second = next();
            store(to, (Vec<Signed>)((Pair)_mm_unpacklo_epi64(first, second) + both));
        }
        x = both[1], s1 = d1[0], s2 = d2[0], s3 = d3[0], borrow = borrowed[0];
    }
};

}  // namespace zeq
