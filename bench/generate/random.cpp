// Random numbers.
#include <gsl/gsl_randist.h>

#include <random>

#include "bench.h"
#include "zeqsp.h"

namespace {

// Times filling a vector with random numbers, uniform and normal, by zeqSP, GSL and the standard
// library. A helper for each contender allocates the vector, sets up a generator and returns a
// closure that refills the vector. Generators are not seeded again between runs, so a run
// continues the sequence of the last.
template <class T, class State>
Runner source(ZeqStatus (ZEQCALL *init)(State*, T, T, Zeq32u),
              ZeqStatus (ZEQCALL *generate)(T*, int, State*), int n) {
    auto* state = (State*)benchVector<Zeq8u>(80);
    T* d = benchVector<T>(n);
    init(state, 0, 1, 7);
    return {"zeqSP", [=] { generate(d, n, state); }};
}

template <class T> Runner plain(const char* name, int n, auto distribution) {
    T* d = benchVector<T>(n);
    // The engine and the distribution may change with each number, so the closure keeps its own
    // copies and is mutable.
    return {name, [=, random = std::minstd_rand()]() mutable {
        for (int i = 0; i < n; i++) d[i] = distribution(random);
    }};
}

Runner ziggurat(int n) {
    // Static, so all GSL runners draw from one generator.
    static gsl_rng* random = gsl_rng_alloc(gsl_rng_taus);       // the fastest that it has
    Zeq64f* d = benchVector<Zeq64f>(n);
    return {"GSL", [=] {
        for (int i = 0; i < n; i++) d[i] = gsl_ran_gaussian_ziggurat(random, 1);
    }};
}

}  // namespace

BENCH(Random) {
    // Ten numbers show the cost of a call, 1000 the cost of each number.
    for (int n : {10, 1000}) {
        race("RandUniform_32f", n, {source(zeqsRandUniformInit_32f, zeqsRandUniform_32f, n),
                                    plain<float>("minstd", n, std::uniform_real_distribution<float>())});
        race("RandUniform_64f", n, {source(zeqsRandUniformInit_64f, zeqsRandUniform_64f, n),
                                    plain<double>("minstd", n, std::uniform_real_distribution<double>())});
        race("RandUniform_16s", n, {source(zeqsRandUniformInit_16s, zeqsRandUniform_16s, n),
                                    plain<Zeq16s>("minstd", n, std::uniform_int_distribution<short>(0, 1))});
        race("RandGauss_32f", n, {source(zeqsRandGaussInit_32f, zeqsRandGauss_32f, n), ziggurat(n),
                                  plain<float>("minstd", n, std::normal_distribution<float>())});
        race("RandGauss_64f", n, {source(zeqsRandGaussInit_64f, zeqsRandGauss_64f, n), ziggurat(n),
                                  plain<double>("minstd", n, std::normal_distribution<double>())});
    }
}
