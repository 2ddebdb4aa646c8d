// Angles that grow by equal steps, for tones and for windows made of cosines.
//
// An angle is that of its block's first element, computed afresh, and one of a table that all blocks share.
// What is wanted of the sum takes two products a register, and no error can grow for longer than a block.
#pragma once

#include "generate/signal.h"
#include "vmath/vmath.h"

namespace zeq {

// An angle by its cosine and sine.
template <class V> struct Turn {
    static constexpr double part = 1;           // of the angle, the sine and cosine of which of() takes
    V cosine, sine;

    ZEQ_INLINE static Turn of(V sine, V cosine) { return {cosine, sine}; }
    ZEQ_INLINE Turn by(const Turn& b) const {
        return {cosine * b.cosine - sine * b.sine, sine * b.cosine + cosine * b.sine};
    }
};

// By 1 - cosine, which is as exact for small angles as for others, and the sine.
template <class V> struct Rise {
    static constexpr double part = 0.5;
    V rise, sine;

    ZEQ_INLINE static Rise of(V sine, V cosine) { return {2 * sine * sine, 2 * sine * cosine}; }
    ZEQ_INLINE V cosine() const { return 1 - rise; }
    ZEQ_INLINE Rise by(const Rise& b) const {
        return {rise + (cosine() * b.rise + sine * b.sine), sine + (cosine() * b.sine - sine * b.rise)};
    }
};

// `rate` turns from one element to the next, for registers of W. Angle is one of the two above.
template <class W, template <class> class Angle> class Turns {
    static constexpr int rowLen = 4 * sizeof(W), rows = 16;     // of the table
    static constexpr int starts = 32;                           // of blocks, whose angles are computed together

public:
    static constexpr int block = rowLen * rows;

    Turns(double rate, double phase, int len) : rate(rate), phase(phase), len(len) {
        // An angle of the table is that of its row and one of the first row. These are computed together with
        // those of the first blocks. Few elements need few of the first row, but whole steps.
        constexpr int step = 2 * lanes<W>;
        const int used = (std::min(len, block) - 1) / rowLen + 1, place = startsFrom(0);
        const int inRow = (std::min(len, rowLen) + step - 1) & -step;
        prepare(place, inRow, 0, 1, 0);
        prepare(place + inRow, used, 0, rowLen, 0);
        sinesAndCosines(place + inRow + used);

        alignas(16) W first[rowLen], second[rowLen];
        for (int i = 0; i < inRow; i++) {
            auto [a, b] = Angle<double>::of(sine[place + i], cosine[place + i]);
            first[i] = a, second[i] = b;
        }
        for (int i = inRow; i < rowLen; i++) first[i] = second[i] = 0;      // nothing that could raise an exception
        constexpr int registers = rowLen / lanes<W>;
        for (int i = 0; i < used; i++) {
            auto [a, b] = Angle<double>::of(sine[place + inRow + i], cosine[place + inRow + i]);
            const Angle<Vec<W>> row = {splat((W)a), splat((W)b)};
#pragma GCC unroll 8
            for (int j = 0; j < registers; j++)
                table[i * registers + j] = row.by({load(first + j * lanes<W>), load(second + j * lanes<W>)});
        }
    }

    // The angle of element n, with which a block begins. To be asked for one block after the other.
    ZEQ_INLINE Angle<double> from(int n) {
        const int i = n / block % starts;
        if (i == 0 && n > 0) sinesAndCosines(startsFrom(n));
        return Angle<double>::of(sine[i], cosine[i]);
    }

    // From there to the elements of each register in the block.
    ZEQ_INLINE const Angle<Vec<W>>* ahead() const { return table; }

private:
    double rate, phase;
    int len;
    double sine[starts + rowLen + rows + 1], cosine[starts + rowLen + rows];
    alignas(64) Angle<Vec<W>> table[block / lanes<W>];          // two registers in one cache line

    // The angles of elements n, n + apart, and so on, where their sines will be. An odd count writes one more.
    ZEQ_INLINE void prepare(int place, int count, double n, double apart, double offset) {
        Vec<double> at = {n, n + apart};
        for (int i = 0; i < count; i += 2, at += 2 * apart)
            store<double>(sine + place + i, (turnsAt(rate, at) * fullTurn + offset) * Angle<W>::part);
    }
    // Those of the next blocks; returns how many.
    int startsFrom(int n) {
        const int count = std::min(starts, (len - n - 1) / block + 1);
        prepare(0, count, n, block, phase);
        return count;
    }
    void sinesAndCosines(int count) {
        if (sizeof(W) == 4) VmathSinCosLA_64f(sine, sine, cosine, count);
        else VmathSinCosHA_64f(sine, sine, cosine, count);
    }
};

}  // namespace zeq
