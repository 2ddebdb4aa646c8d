// Transforms of lengths with a large prime factor: a convolution does it, through transforms of another length.
//
// If the length n is a prime, the powers of some g run through all numbers from 1 to n - 1. Taken in this
// order, the data and the bins of those numbers are a circular convolution with points of the circle, n - 1
// long.
//
// Where that has large factors too, or n is no prime, a chirp leads to another one, see circle.h. With zeros behind the
// data, that takes any length from 2 n - 1 on.
#pragma once

#include <string.h>

#include "transform/dft/data.h"
#include "transform/dft/sizes.h"

namespace zeq {

template <class T> struct DFTConvolution {
    using Number = ComplexOf<T>;
    using DFT = DFTOf<Number>;

    int n, length;          // of the data and of the convolution
    Number* kernel = {};    // the spectrum of what the data is convolved with
    int* powers = {};       // of g, if that is the way...
    Number* chirp = {};     // ...or else the chirp
    Zeq8u* inner = {};      // the spec of the transforms
    int innerSize;

    // `room` are the sizes that a caller provides for it.
    DFTConvolution() = default;
    DFTConvolution(int n, DFTSizes room);
    void list(Sections& sections) {
        sections(kernel, length);
        if (length == n - 1) sections(powers, length);
        else sections(chirp, n);
        sections(inner, innerSize);
    }
    void build(Zeq8u* initBuffer) const;

    // Of any data that data.h describes.
    template <class Data> void run(Data data, Zeq8u* work) const {
        T *z = (T*)work, *points = (T*)chirp;
        work += up64(length * sizeof(Number));
        if (length == n - 1) {
            Vec<T> first = data.get(0);
            for (int i = 0; i < length; i++) storeGroup<2>(z + 2 * i, data.get(powers[i]));
            DFT::forwards((Number*)z, (Number*)z, inner, work);
            data.put(0, first + loadGroup<2>(z));
            DFT::multiply(kernel, (Number*)z, length);
            storeGroup<2>(z, loadGroup<2>(z) + first);      // which is a part of every bin
            DFT::inverse((Number*)z, (Number*)z, inner, work);
            data.put(1, loadGroup<2>(z));
            for (int i = 1; i < length; i++) data.put(powers[length - i], loadGroup<2>(z + 2 * i));
            return;
        }
        auto turned = [&](Vec<T> number, int i) { return turnedBy<forward>(number, loadGroup<2>(points + 2 * i)); };
        for (int i = 0; i < n; i++) storeGroup<2>(z + 2 * i, turned(data.get(i), i));
        memset(z + 2 * n, 0, (length - n) * sizeof(Number));
        DFT::forwards((Number*)z, (Number*)z, inner, work);
        DFT::multiply(kernel, (Number*)z, length);
        DFT::inverse((Number*)z, (Number*)z, inner, work);
        for (int i = 0; i < n; i++) data.put(i, turned(loadGroup<2>(z + 2 * i), i));
    }
};

}  // namespace zeq
