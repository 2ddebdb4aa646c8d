// Bitwise operations.
#include "support.h"

// Tests the bitwise operations on unsigned elements of three widths, with a second vector or a
// constant, in place and out of place. A macro fills the struct with the functions of one
// operation and width, and its method runs them against a rule for single elements, then checks
// which error comes first.
template <class T> struct Logic {
    ZeqStatus (ZEQCALL *vectors)(const T*, const T*, T*, int);
    ZeqStatus (ZEQCALL *vectorsInPlace)(const T*, T*, int);
    ZeqStatus (ZEQCALL *constant)(const T*, T, T*, int);
    ZeqStatus (ZEQCALL *constantInPlace)(T, T*, int);

    template <class Rule> void follows(Rule rule) const {
        std::vector<T> values = randomBits<T>(300), others = randomBits<T>(300, 2);
        expectMap<T, T>(values, [&](const T* src, T* dst, int len) {
            // Equal pointers are the sign that expectMap wants the in-place form.
            return src == dst ? vectorsInPlace(others.data(), dst, len) : vectors(src, others.data(), dst, len);
        }, [&](T x, int i) { return T(rule(x, others[i])); });
        // No bits, all bits and a mixed pattern, cut to the type: the last is 0x1E in 8 bits and
        // 0x961E in 16.
        for (T c : {T(0), T(~T(0)), T(0x5AC3961E)})
            expectMap<T, T>(values, [&](const T* src, T* dst, int len) {
                return src == dst ? constantInPlace(c, dst, len) : constant(src, c, dst, len);
            }, [&](T x) { return T(rule(x, c)); });

        // Whatever the constant, a null pointer comes before a bad length.
        T x[1] = {7};
        // With 0 the result may be known without reading the source, and even then the arguments
        // have to be checked first.
        for (T c : {T(0), T(1)}) {
            EXPECT_EQ(constant(nullptr, c, x, 0), ZEQ_ERR_NULL);
            EXPECT_EQ(constant(x, c, nullptr, 0), ZEQ_ERR_NULL);
            EXPECT_EQ(constant(x, c, x, 0), ZEQ_ERR_LENGTH);
            EXPECT_EQ(constantInPlace(c, nullptr, 0), ZEQ_ERR_NULL);
            EXPECT_EQ(constantInPlace(c, x, -1), ZEQ_ERR_LENGTH);
        }
        EXPECT_EQ(vectors(x, nullptr, x, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(vectors(x, x, x, 0), ZEQ_ERR_LENGTH);
        EXPECT_EQ(vectorsInPlace(nullptr, x, 1), ZEQ_ERR_NULL);
        EXPECT_EQ(x[0], 7);
    }
};

#define LOGIC(op, code) \
    Logic<Zeq##code>{zeqs##op##_##code, zeqs##op##_##code##_I, zeqs##op##C_##code, zeqs##op##C_##code##_I}
#define EVERY_WIDTH(op, rule) LOGIC(op, 8u).follows(rule), LOGIC(op, 16u).follows(rule), LOGIC(op, 32u).follows(rule)

TEST(Logic, And) { EVERY_WIDTH(And, [](auto a, auto b) { return a & b; }); }
TEST(Logic, Or) { EVERY_WIDTH(Or, [](auto a, auto b) { return a | b; }); }
TEST(Logic, Xor) { EVERY_WIDTH(Xor, [](auto a, auto b) { return a ^ b; }); }

TEST(Logic, Not) {
    // The first argument only carries the type T to the lambda. The cast in the rule is needed
    // because ~ works on int: ~0x0F has to become 0xF0 again for 8 bits.
    auto check = []<class T>(T, auto outOfPlace, auto inPlace) {
        expectMap<T, T>(randomBits<T>(300), bothForms(outOfPlace, inPlace), [](T x) { return T(~x); });
    };
    check(Zeq8u{}, zeqsNot_8u, zeqsNot_8u_I);
    check(Zeq16u{}, zeqsNot_16u, zeqsNot_16u_I);
    check(Zeq32u{}, zeqsNot_32u, zeqsNot_32u_I);
}
