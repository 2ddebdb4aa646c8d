// The sizes of the blocks that callers provide.
//
// They are part of the interface: programs keep them in their own layouts and files, so they stay as they
// are, whatever Init needs of them. They follow a division of the length into factors, the table of roots for
// each, and the length of a convolution where the factors are too large. Every table begins on a 64-byte
// boundary, and every size includes the way to the first one.
#pragma once

#include <algorithm>

#include "blocks/check.h"
#include "blocks/layout.h"
#include "transform/codelets/codelets.h"
#include "transform/dft/plan.h"
#include "transform/exports.h"
#include "transform/fft/spec.h"

namespace zeq {

struct DFTSizes {
    Zeq64u spec, init, work;
    DFTSizes& operator+=(DFTSizes more) {
        spec += up64(more.spec), init += up64(more.init), work += up64(more.work);
        return *this;
    }
};

// The limits of a precision: of lengths, of those that have large factors, and of the factors.
template <class T> struct DFTLimits {
    static constexpr bool wide = sizeof(T) == 8;
    static constexpr int longest = (1 << (27 - wide)) - 1, longestChirp = longest / 2;
    static constexpr int factor = wide ? 90 : 50, lastFactor = 150;
};

// ---- Lengths with small factors --------------------------------------------------------------------

template <class T> struct DFTFactors {
    int factor[20] = {}, count = 0;     // none if one is too large, or if there is only one

    explicit constexpr DFTFactors(int n) {
        using Limits = DFTLimits<T>;
        int largestLast = n % (4 >> Limits::wide) ? Limits::factor : Limits::lastFactor, c = 0;
        for (; n % 4 == 0; n /= 4) factor[c++] = 4;
        if (n % 2 == 0) factor[c++] = factor[0], factor[0] = 2, n /= 2;
        for (int d = 3; n >= 9 && d * d <= n;) {
            if (n % d) {
                if ((d += 2) > Limits::factor) return;
                continue;
            }
            n /= d;
            if (d == 3 && factor[0] == 2 && factor[1] != 4) factor[0] = 6;
            else factor[c++] = d;
        }
        if (c == 0 || n > largestLast) return;
        factor[c++] = n;

        // Fours join what stands before them, and an even factor moves to the end.
        if (factor[1] == 4) {
            factor[0] *= 4, c--;
            for (int i = 1; i <= c; i++) factor[i] = factor[i + 1];
        }
        if (factor[0] % 2 == 0) std::swap(factor[0], factor[c - 1]);
        count = c;
    }
};

template <class T> constexpr DFTSizes sizesOfFactors(const DFTFactors<T>& factors, int n) {
    constexpr int number = 2 * sizeof(T), together = 16 / sizeof(T), longestRow = sizeof(T) == 4 ? 2000 : 500;
    Zeq64u spec = 0;
    int scratch = 0, withTable = 0, rows = 1, last = factors.count - 1;
    auto prime = [&](int r) {
        if (r < 14 || r % 2 == 0) return;
        scratch = std::max(scratch, r);
        if (r != withTable) spec += up64(r * (sizeof(T) == 4 ? 16 : 24));
        withTable = r;
    };
    for (int i = 0, rest = n; i < last; i++) {
        int r = factors.factor[i], length = rest;
        rest /= r;
        prime(r);
        if (r >= 14 && rest % together == 0) scratch = std::max(scratch, together * r);
        spec += up64(Zeq64u(number) * length);
        if (i < last - 1) rows = length <= longestRow ? rows * r : 1;
    }
    prime(factors.factor[last]);
    return {spec + up64(4 * rows), 0, Zeq64u(number) * (n + scratch) + 128};
}

// ---- Other lengths: a convolution ------------------------------------------------------------------

constexpr int sizedConvolution(int n) {
    int least = 2 * n - 1;
    if (least <= 128) return 128;
    for (int power = 128; power < 8192; power *= 2)
        for (int part : {36, 40, 48, 50, 64})       // of 32
            if (power * part / 32 >= least) return power * part / 32;
    return 1 << orderHolding(least);
}

template <class T> ZeqStatus addConvolution(int n, DFTSizes& sizes) {
    constexpr int number = 2 * sizeof(T);
    Zeq64u length = sizedConvolution(n);
    int spec, init, work;
    if (ZeqStatus status = DFTOf<ComplexOf<T>>::getSize(length, &spec, &init, &work)) return status;
    Zeq64u both = up64(work) + number * length + 64;
    sizes += {up64(number * n) + up64(number * length) + up64(spec), up64(2 * number * n) + up64(init) + both,
              up64(work) + both};
    return ZEQ_OK;
}

// ---- All lengths -----------------------------------------------------------------------------------

// Counts until all is there or something fails.
template <class Kind> ZeqStatus countBytes(int length, FFTNormFlag flag, DFTSizes& sizes) {
    using T = typename Kind::T;
    using Limits = DFTLimits<T>;
    constexpr int number = 2 * sizeof(T);
    ZEQ_REQUIRE(isNormFlag(flag), ZEQ_ERR_FFT_FLAG);
    if (length <= longestCodelet) return ZEQ_OK;
    if (isPowerOfTwo(length)) {
        int spec, init, work;
        ZeqStatus status = Kind::FFTGetSize(__builtin_ctz(length), flag, ZEQ_HINT_NONE, &spec, &init, &work);
        if (status == ZEQ_OK) sizes += {(Zeq64u)spec, (Zeq64u)init, (Zeq64u)work};
        return status;
    }
    ZEQ_REQUIRE(length <= Limits::longest, ZEQ_ERR_LENGTH);
    sizes += {0, Zeq64u(number) * length, 0};
    int n = length;
    if (Kind::real && n % 2 == 0) {
        sizes.spec += 2 * up64(number * ((n + 3) / 4) + (Limits::wide ? 16 : 0));
        n /= 2;
        if (n <= longestCodelet) return ZEQ_OK;
    }
    DFTFactors<T> factors(n);
    if (factors.count > 0) {
        sizes += sizesOfFactors(factors, n);
    } else if (n <= Limits::factor) {
        sizes += {Zeq64u(n) * (Limits::wide ? 24 : 16), 0, Zeq64u(n) * number >> (Kind::real && length % 2)};
    } else {
        ZEQ_REQUIRE(n <= Limits::longestChirp, ZEQ_ERR_LENGTH);
        return addConvolution<T>(n, sizes);
    }
    return ZEQ_OK;
}

}  // namespace zeq
