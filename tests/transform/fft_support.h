// What the tests of the FFT share.
#pragma once

#include <complex>

#include "support.h"

using Complex = std::complex<long double>;

// Of so many bins, each step-th is compared: all of them, but in an emulator only a sample of many.
inline int stepThrough(size_t bins) { return emulated() && bins > 4096 ? 61 : 1; }

// A spec and its work buffer between guard bytes. Kind::getSize and Kind::init are the exports that make it.
template <class Kind> struct Spec {
    int specSize = 0, initSize = 0, workSize = 0;
    FFTSpec* spec = nullptr;
    std::vector<Guarded<Zeq8u>> blocks;

    Spec(int order, int flag, int offset = 0) {
        EXPECT_EQ(Kind::getSize(order, flag, 0, &specSize, &initSize, &workSize), ZEQ_OK);
        for (int size : {specSize, workSize, initSize}) blocks.emplace_back(size, offset);
        EXPECT_EQ(Kind::init(&spec, order, flag, 0, blocks[0], initSize ? blocks[2].data() : nullptr), ZEQ_OK);
    }
    Zeq8u* work() { return workSize ? blocks[1].data() : nullptr; }
    bool intact() { return blocks[0].intact() && blocks[1].intact() && blocks[2].intact(); }
};
