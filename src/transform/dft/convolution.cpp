#include "transform/dft/convolution.h"

#include "transform/circle.h"

namespace zeq {
namespace {

bool isPrime(int n) {
    for (int p = 2; p * p <= n; p++)
        if (n % p == 0) return false;
    return true;
}

// base^exponent, modulo a prime.
Zeq64u power(Zeq64u base, int exponent, int prime) {
    Zeq64u result = 1;
    for (; exponent; exponent /= 2, base = base * base % prime)
        if (exponent % 2) result = result * base % prime;
    return result;
}

// The least number whose powers run through all numbers below the prime: no part of their count leads back to 1.
int generator(int prime) {
    for (int g = 2;; g++) {
        bool all = true;
        for (int p = 2, rest = prime - 1; rest > 1; p++) {
            if (p * p > rest) p = rest;
            if (rest % p) continue;
            while (rest % p == 0) rest /= p;
            all &= power(g, (prime - 1) / p, prime) != 1;
        }
        if (all) return g;
    }
}

// Whether a convolution of this length finds room.
template <class T> bool fits(DFTConvolution<T>& convolution, int length, DFTSizes room) {
    int *size = &convolution.innerSize, init, work;
    if (DFTOf<ComplexOf<T>>::getSize(length, size, &init, &work) != ZEQ_OK) return false;
    Sections sections(nullptr, 0);
    convolution.length = length;
    convolution.list(sections);
    return sections.bytes() <= room.spec && (Zeq64u)std::max(init, work) <= room.init &&
           up64(2 * sizeof(T) * length) + work <= room.work;
}

}  // namespace

template <class T> DFTConvolution<T>::DFTConvolution(int n, DFTSizes room) : n(n) {
    if (isPrime(n) && DFTHasSmallFactors(n - 1) && fits(*this, n - 1, room)) return;

    // The sizes are made for one of these lengths, and often a shorter one does as well.
    for (int power = 1;; power *= 2)
        for (int part : {32, 36, 40, 45, 48, 50, 54, 60})
            if (power * part >= 2 * n - 1 && fits(*this, power * part, room)) return;
}

template <class T> void DFTConvolution<T>::build(Zeq8u* initBuffer) const {
    DFT::init(length, inner, initBuffer);
    double scale = 1.0 / length;
    if (length == n - 1) {
        Circle circle(n);
        Zeq64u g = generator(n), next = 1;
        for (int i = 0; i < length; i++, next = next * g % n) {
            powers[i] = next;
            Point<double> w = circle.at(next);
            kernel[i ? length - i : 0] = {T(w.re * scale), T(w.im * scale)};
        }
    } else {
        memset(kernel, 0, length * sizeof *kernel);
        eachOfChirp<double>(n, [&](int k, Point<double> w) {
            chirp[k] = {T(w.re), T(w.im)};
            kernel[k] = kernel[k ? length - k : 0] = {T(w.re * scale), T(-w.im * scale)};
        });
    }
    DFT::forwards(kernel, kernel, inner, initBuffer);
}

template struct DFTConvolution<float>;
template struct DFTConvolution<double>;

}  // namespace zeq
