// Interleaved doubles of orders 6 and 7, in two steps instead of three passes: the numbers form a rectangle
// of four rows, with a transform of each column and then of each row.
//
// A register holds one number here, as in the codelets, so that the transforms of a row multiply nothing by 1
// or i. Up to 32 numbers a row, that saves more than runs do.
#pragma once

#include "transform/circle.h"
#include "transform/codelets/codelets.h"
#include "transform/codelets/tables.h"
#include "transform/fft/runs.h"

namespace zeq {

// What turns the results of each column, all but the first, on their way to the rows: the real part twice,
// and the imaginary part with the signs that it needs beside swapped parts.
template <int columns, Direction d> struct RectangleTwiddles {
    Vec<double> of[columns][3][2];
    constexpr RectangleTwiddles() : of() {
        for (int column = 0; column < columns; column++)
            for (int row = 1; row < 4; row++) {
                auto [re, im] = circle<double>(row * column, __builtin_ctz(4 * columns));
                if (d == inverse) im = -im;
                of[column][row - 1][0] = Vec<double>{re, re};
                of[column][row - 1][1] = Vec<double>{-im, im};
            }
    }
};
template <int columns, Direction d> constexpr RectangleTwiddles<columns, d> rectangleTwiddles;

// All is read before the first result goes out, so dst may be src.
template <int columns, Direction d, bool scaled>
__attribute__((noinline)) ZEQ_CODELET void rectangle(const double* src, double* dst, double scale) {
    using Number = Packed<double, d>;
    Vec<double> rows[4][columns];
    for (int column = 0; column < columns; column++) {
        auto& w = rectangleTwiddles<columns, d>.of[column];
        dft<4>([&](auto row) { return Number{load(src + 2 * (columns * row + column))}; },
               [&](auto row, Number x) {
            if constexpr (row > 0) x.v = x.v * w[row - 1][0] + swapParts(x.v) * w[row - 1][1];
            rows[row][column] = x.v;
        });
    }
    for (int row = 0; row < 4; row++)
        dft<columns>([&](auto column) { return Number{held(rows[row][column])}; },
                     [&](auto k, Number x) { store(dst + 2 * (row + 4 * k), scaled ? x.v * scale : x.v); });
}

// By result, plain or scaled, and by order from 6 on.
template <Direction d> constexpr CodeletForm<Numbers::interleaved, double>::Routine rectangles[2][2] = {
    {rectangle<16, d, false>, rectangle<32, d, false>},
    {rectangle<16, d, true>, rectangle<32, d, true>},
};

}  // namespace zeq
