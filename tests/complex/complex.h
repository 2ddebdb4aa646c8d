// Checks of functions that come in two forms: of complex elements and of separate parts.
#pragma once

#include <algorithm>

#include "support.h"

// Runs the check with every length and placement.
template <class Check> void everywhere(Check check) {
    for (int len : tellingLengths)
        for (Placement at : tellingPlacements) {
            SCOPED_TRACE(testing::Message() << "len " << len << ", offsets " << at.src << ", " << at.dst);
            check(len, at);
            if (testing::Test::HasFatalFailure()) return;
        }
}

// Checks both forms against one rule.
template <class C, class D, class Complex, class Separate, class Rule>
void expectForms(const std::vector<C>& values, Complex ofComplex, Separate ofParts, Rule rule) {
    using T = decltype(C::re);
    expectMap<C, D>(values, ofComplex, rule);
    everywhere([&](int len, Placement at) {
        std::vector<T> reals, imaginaries;
        std::vector<D> expected;
        for (int i = 0; i < len; i++) {
            C z = values[i % values.size()];
            reals.push_back(z.re), imaginaries.push_back(z.im), expected.push_back(rule(z));
        }
        Guarded<T> re(reals, at.src), im(imaginaries, at.dst);
        Guarded<D> dst(len, at.dst);
        ASSERT_EQ(ofParts(re, im, dst, len), ZEQ_OK);
        ASSERT_TRUE(sameBits(expected, dst.values()));
        ASSERT_TRUE(dst.intact());
    });
}

inline std::vector<Zeq16sc> tellingParts() {
    std::vector<Zeq16sc> values = randomBits<Zeq16sc>(100);
    for (Zeq16sc z : {Zeq16sc{-32768, -32768},
                      {32767, 32767},
                      {0, 0},
                      {1, 0},
                      {0, 1},
                      {1, 1},
                      {3, 4},
                      {200, 0},
                      {128, 0},
                      {181, 4}})
        values.push_back(z);
    for (int i = 0; i < 50; i++)
        values.push_back({Zeq16s(values[i].re >> i % 16), Zeq16s(values[i].im >> i % 16)});
    return values;
}
