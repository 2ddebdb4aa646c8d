// What the tests of the single-rate and multi-rate filters share.
#pragma once

#include <algorithm>
#include <complex>

#include "support.h"

// The types of a filter's samples and taps, and its functions, whose forms every type shares.
template <class Sample, class Tap, class AnySpec> struct FIRKind {
    using S = Sample;
    using T = Tap;
    using Spec = AnySpec;
    ZeqDataType type;
    ZeqStatus (ZEQCALL *run)(const S*, S*, int, Spec*, const S*, S*, Zeq8u*);

    static constexpr bool integers = std::is_same_v<S, Zeq16s> || std::is_same_v<S, Zeq16sc>;
};

// Calls test(kind, init) for each of the six filters of a family.
#define FOR_EVERY_FILTER(family, test)                                                                     \
    do {                                                                                                   \
        FOR_A_FILTER(family, 32f, 32f, ZEQ_TYPE_32F, test);                                                \
        FOR_A_FILTER(family, 64f, 64f, ZEQ_TYPE_64F, test);                                                \
        FOR_A_FILTER(family, 32fc, 32fc, ZEQ_TYPE_32FC, test);                                             \
        FOR_A_FILTER(family, 64fc, 64fc, ZEQ_TYPE_64FC, test);                                             \
        FOR_A_FILTER(family, 16s, 32f, ZEQ_TYPE_32F, test);                                                \
        FOR_A_FILTER(family, 16sc, 32fc, ZEQ_TYPE_32FC, test);                                             \
    } while (0)
#define FOR_A_FILTER(family, S, T, type, test)                                                             \
    do {                                                                                                   \
        SCOPED_TRACE(#S);                                                                                  \
        test(FIRKind<Zeq##S, Zeq##T, family##Spec>{type, zeqs##family##_##S}, zeqs##family##Init_##T);     \
    } while (0)

// ---- Numbers -----------------------------------------------------------------------------------

using Exact = std::complex<double>;
template <class T> constexpr bool isComplexType = requires(T z) { z.re; };

template <class T> Exact exact(T x) {
    if constexpr (isComplexType<T>) return Exact(x.re, x.im);
    else return x;
}
inline bool isFinite(Exact z) { return std::isfinite(z.real()) && std::isfinite(z.imag()); }
template <class T> T from(double re, double im) {
    if constexpr (isComplexType<T>) return {decltype(T::re)(re), decltype(T::im)(im)};
    else return T(re);
}

// Random numbers that are multiples of `unit`, up to `most` of them.
template <class T> std::vector<T> multiples(int len, int most, double unit, unsigned seed) {
    std::mt19937 random(seed);
    auto next = [&] { return (int(random() % (2 * most + 1)) - most) * unit; };
    std::vector<T> v(len);
    for (T& x : v) x = from<T>(next(), next());
    return v;
}

// ---- The definition ----------------------------------------------------------------------------

// The samples with zeros between them, filtered, and one of `down` results kept.
struct Rates { int up = 1, upPhase = 0, down = 1, downPhase = 0; };

// The signal begins with `before` samples of the past.
template <class S, class T>
std::vector<Exact> filtered(const std::vector<S>& signal, int before, const std::vector<T>& taps, Rates r = {}) {
    std::vector<Exact> y((signal.size() - before) / r.down * r.up);
    for (size_t m = 0; m < y.size(); m++) {
        const int place = int(m) * r.down + r.downPhase - r.upPhase + before * r.up;
        for (int j = place % r.up, n = taps.size(); j < n && j <= place; j += r.up)
            y[m] += exact(taps[j]) * exact(signal[(place - j) / r.up]);
    }
    return y;
}

// A result as its type holds it: integers are rounded and saturated.
template <class S> S stored(Exact y) {
    constexpr bool integer = std::is_same_v<S, Zeq16s> || std::is_same_v<S, Zeq16sc>;
    auto part = [](double x) { return integer ? std::clamp(nearbyint(x), -32768.0, 32767.0) : x; };
    return from<S>(part(y.real()), part(y.imag()));
}

// True where two vectors hold the same numbers: -0.0 equals 0.0.
template <class S>
testing::AssertionResult sameValues(const std::vector<S>& expected, const std::vector<S>& actual) {
    if (expected.size() != actual.size()) return testing::AssertionFailure() << "lengths differ";
    for (size_t i = 0; i < expected.size(); i++)
        if (exact(expected[i]) != exact(actual[i]))
            return testing::AssertionFailure() << "element " << i << " of " << expected.size() << " is "
                                               << exact(actual[i]) << ", not " << exact(expected[i]);
    return testing::AssertionSuccess();
}

// ---- A stream ----------------------------------------------------------------------------------

// A filter with its blocks between guard bytes, at odd addresses, and the delay lines of a stream.
template <class Kind> struct FIRStream {
    using S = typename Kind::S;
    Kind kind;
    Rates rates;
    Guarded<Zeq8u> spec{0}, buffer{0};
    Guarded<S> delay[2] = {Guarded<S>(0), Guarded<S>(0)};

    // Delay lines of `before` samples, the first of which holds those that the signal begins with.
    void begin(const std::vector<S>& signal, int before) {
        delay[0] = Guarded<S>(before, 5), delay[1] = Guarded<S>(before, 3);
        memcpy((void*)delay[0].data(), signal.data(), before * sizeof(S));
    }

    // Filters what follows in pieces: the first two of `most` iterations, others shorter. In place and out of place
    // by turns, with one delay line and with two.
    std::vector<S> run(const std::vector<S>& signal, int before, int most) {
        begin(signal, before);
        const int iters = (signal.size() - before) / rates.down;
        std::vector<S> result;
        for (int i = 0, piece, way = 0; i < iters; i += piece, way++) {
            piece = std::min(way < 2 ? most : 1 + 37 * way % most, iters - i);
            auto from = signal.begin() + before + i * rates.down;
            std::vector<S> samples(from, from + piece * rates.down);
            const int longer = std::max(rates.up, rates.down) * piece, offset = way % 5;
            Guarded<S> src(samples, offset), dst(piece * rates.up, 7 - offset), both(longer, offset);
            memcpy((void*)both.data(), samples.data(), samples.size() * sizeof(S));
            const bool inPlace = way % 2, oneLine = way / 2 % 2;
            Guarded<S>&in = inPlace ? both : src, &out = inPlace ? both : dst;
            auto spec = (typename Kind::Spec*)this->spec.data();
            EXPECT_EQ(kind.run(in, out, piece, spec, delay[0], delay[!oneLine], buffer), ZEQ_OK);
            result.insert(result.end(), out.data(), out.data() + piece * rates.up);
            EXPECT_TRUE(in.intact() && out.intact() && delay[0].intact() && delay[1].intact() && buffer.intact());
            if (!oneLine) std::swap(delay[0], delay[1]);
        }
        EXPECT_TRUE(sameBits(std::vector<S>(signal.end() - before, signal.end()), delay[0].values()));
        return result;
    }
};
