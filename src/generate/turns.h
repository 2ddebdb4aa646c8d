// Angles that grow by equal steps, for tones and for windows made of cosines.
//
// An angle is that of its block's first element, computed afresh, and one of a table that all blocks share.
// What is wanted of the sum takes two products a register, and no error can grow for longer than a block.
#pragma once

#include "generate/signal.h"
#include "vmath/vmath.h"

namespace zeq {

// An angle by its sine and by 1 - cosine: where it is small, both are as exact as elsewhere.
template <class V> struct Turn {
    V rise, sine;

    ZEQ_INLINE V cosine() const { return 1 - rise; }
    ZEQ_INLINE Turn by(const Turn& b) const {
        return {rise + (cosine() * b.rise + sine * b.sine), sine + (cosine() * b.sine - sine * b.rise)};
    }
};

// `rate` turns from one element to the next, for registers of W.
template <class W> class Turns {
    static constexpr int powers = 8, starts = 32;

public:
    static constexpr int block = 1 << powers;

    Turns(double rate, double phase, int len) : rate(rate), phase(phase), len(len) {
        // The table's angles are sums of a few, which stand behind those of the first blocks.
        const int count = std::min<int>(std::bit_width(len - 1u), powers), behind = halfAnglesFrom(0);
        for (int i = 0; i < count; i++) sine[behind + i] = turnsAt(rate, 1 << i) * (double)precise::pi;
        VmathSinCosHA_64f(sine, sine, cosine, behind + count);

        constexpr int least = 8;                // what a step may read, of a shorter vector too
        alignas(16) double rises[block + 1], sines[block + 1];
        std::fill_n(rises, least, 0), std::fill_n(sines, least, 0);
        for (int i = 0; i < count; i++) {
            const Turn<Vec<double>> ahead = {splat(at(behind + i).rise), splat(at(behind + i).sine)};
            for (int j = 0, k = 1 << i; j < 1 << i; j += 2, k += 2) {
                auto turn = ahead.by({load(rises + j), load(sines + j)});
                store<double>(rises + k, turn.rise), store<double>(sines + k, turn.sine);
            }
        }
        auto copy = [size = std::max(least, 1 << count)](const double* from, W* to) {
            if constexpr (sizeof(W) == 8) map(to, size, [](auto x) { return x; }, from);
            else mapBy<4>(to, size, [](auto x) { return narrow(x); }, from);
        };
        copy(rises, riseTable), copy(sines, sineTable);
    }

    // The angle of element n, with which a block begins. To be asked for one block after the other.
    ZEQ_INLINE Turn<double> from(int n) {
        const int i = n / block % starts;
        if (i == 0 && n > 0) VmathSinCosHA_64f(sine, sine, cosine, halfAnglesFrom(n));
        return at(i);
    }

    // From there to the elements that begin j further on.
    ZEQ_INLINE Turn<Vec<W>> ahead(int j) const { return {load(riseTable + j), load(sineTable + j)}; }

private:
    double rate, phase;
    int len;
    double sine[starts + powers], cosine[starts + powers];      // of half the angles
    alignas(16) W riseTable[block], sineTable[block];

    // Those of the next blocks; returns how many.
    int halfAnglesFrom(int n) {
        const int count = std::min(starts, (len - n - 1) / block + 1);
        for (int i = 0; i < count; i++) sine[i] = turnsAt(rate, n + i * block) * (double)precise::pi + phase / 2;
        return count;
    }
    ZEQ_INLINE Turn<double> at(int i) const { return {2 * sine[i] * sine[i], 2 * sine[i] * cosine[i]}; }
};

}  // namespace zeq
