// Pi for the compiler: what the constants and tables of angles are made of, to any precision. Nothing here
// runs in the library.
#pragma once

#include <initializer_list>

#include "blocks/api.h"
#include "vmath/precise.h"

namespace zeq::precise {

// A number from 0 to 1 in 1344 binary digits, the first word the most significant one.
struct Fraction {
    static constexpr int words = 42;
    Zeq32u word[words] = {};

    consteval Fraction() = default;
    // (whole + x) / divisor
    consteval Fraction(unsigned whole, const Fraction& x, unsigned divisor) {
        Zeq64u rest = whole;
        for (int i = 0; i < words; i++, rest %= divisor)
            rest = rest << 32 | x.word[i], word[i] = rest / divisor;
    }
    // *this + x or *this - x, modulo 1.
    consteval Fraction plus(const Fraction& x, bool negative = false) const {
        Fraction sum;
        Zeq64u carry = negative;
        for (int i = words; i-- > 0; carry >>= 32)
            carry += (Zeq64u)word[i] + (negative ? ~x.word[i] : x.word[i]), sum.word[i] = carry;
        return sum;
    }
    // What `count` digits behind the first `skip` are worth.
    consteval Real digits(int skip, int count) const {
        Real sum = 0, worth = 1;
        for (int i = 0; i < skip + count; i++) {
            worth /= 2;
            if (i >= skip && word[i / 32] << i % 32 >> 31) sum += worth;
        }
        return sum;
    }
};

// 2 atan(1/5) - atan(1/239)/2
consteval Fraction eighthOfPi() {
    Fraction sum;
    for (unsigned n : {5, 239}) {
        Fraction power(n == 5 ? 4 : 1, {}, 2 * n);
        for (int i = 1; i < 600; i += 2) {
            sum = sum.plus(Fraction(0, power, i), (n == 5) == (i / 2 % 2));
            power = Fraction(0, power, n * n);
        }
    }
    return sum;
}
constexpr Fraction pi8 = eighthOfPi();
constexpr Real pi = 8 * pi8.digits(0, 112);

// 1/(2 pi) behind 96 zeros, by long division.
consteval Fraction inverseTurn() {
    Fraction quotient, rest(1, {}, 16);
    for (int digit = 96; digit < 32 * Fraction::words; digit++) {
        rest = rest.plus(rest);
        Fraction less = rest.plus(pi8, true);
        if (less.word[0] >> 31) continue;       // below 0
        rest = less;
        quotient.word[digit / 32] |= 0x80000000 >> digit % 32;
    }
    return quotient;
}

// pi times a power of 2 as a sum. All parts but the last have so few digits that their products with an
// integer of the remaining ones are exact.
template <class T, int count> struct PiParts {
    T part[count];
    consteval PiParts(Real factor, int digits) : part() {
        for (int i = 0; i < count; i++)
            part[i] = (T)(8 * factor * pi8.digits(1 + i * digits, i < count - 1 ? digits : 64));
    }
    constexpr T operator[](int i) const { return part[i]; }
};

// The sine of j/steps of a turn, where steps is a multiple of 8; exact at the quarters.
consteval Real sineOfTurn(int j, int steps) {
    if (2 * j >= steps) return -sineOfTurn(j - steps / 2, steps);
    if (4 * j > steps) return sineOfTurn(steps / 2 - j, steps);
    // Up to an eighth the series of the sine, beyond it that of the cosine of the rest to the quarter.
    bool cosine = 8 * j > steps;
    Real x = 2 * pi * (cosine ? steps / 4 - j : j) / steps, term = cosine ? 1 : x, sum = 0;
    for (int i = cosine ? 1 : 2; i < 40; i += 2) sum += term, term *= -x * x / (i * (i + 1));
    return sum;
}

}  // namespace zeq::precise
