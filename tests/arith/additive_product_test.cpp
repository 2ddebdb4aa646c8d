// AddProduct and AddProductC.
#include <math.h>
#include <xmmintrin.h>

#include "scaled.h"
#include "support.h"

// A call that accumulates into its last vector, as a map from the old values of it to the new ones.
template <class S, class D, class Call, class Rule>
void expectAccumulated(const std::vector<D>& sums, const std::vector<S>& a, const std::vector<S>& b, Call call,
                       Rule rule) {
    // The call reads its last vector, so dst first gets the old sums. The factors are read from
    // index 0 on: a and b must be at least as long as sums.
    expectMap<D, D>(sums, [&](const D* src, D* dst, int len) {
        memmove((void*)dst, src, len * sizeof *src);
        return call(a.data(), b.data(), dst, len);
    }, [&](D c, int i) { return rule(a[i], b[i], c); });
}

// The null pointers come with length 0, which shows that pointers are checked before the length.
template <class S, class D, class Call> void expectStatuses(Call call) {
    S x[1] = {};
    D y[1] = {};
    EXPECT_EQ(call(nullptr, x, y, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(call(x, nullptr, y, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(call(x, x, nullptr, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(call(x, x, y, 0), ZEQ_ERR_LENGTH);
}

// ---- Integers ----------------------------------------------------------------------------------

template <class S, class D, class Rule>
void checkScaled(ZeqStatus (ZEQCALL *function)(const S*, const S*, D*, int, int), Rule rule) {
    constexpr S from = std::numeric_limits<S>::lowest(), to = std::numeric_limits<S>::max();
    std::vector<S> a = tellingIntegers<S>(), b(a.rbegin(), a.rend());
    std::vector<D> c = tellingIntegers<D>();
    int i = 0;
    // The combinations of these values take the first 4 * 3 * 4 = 48 places, so the vectors must
    // be at least that long.
    for (S x : {from, to, S(1), S(0)})
        for (S y : {from, to, S(-1)})
            for (D z : {std::numeric_limits<D>::lowest(), std::numeric_limits<D>::max(), D(0), D(1)})
                a[i] = x, b[i] = y, c[i] = z, i++;
    for (int factor : everyScaleFactor) {
        SCOPED_TRACE(testing::Message() << "scale factor " << factor);
        auto call = [=](auto... arguments) { return function(arguments..., factor); };
        std::vector<D> expected = c, actual = c;
        for (size_t i = 0; i < c.size(); i++) expected[i] = rule(a[i], b[i], c[i], factor);
        ASSERT_EQ(call(a.data(), b.data(), actual.data(), (int)c.size()), ZEQ_OK);
        ASSERT_TRUE(sameBits(expected, actual));
        if (factor == 0 || factor == 5 || factor == -3)
            expectAccumulated(c, a, b, call, [=](S x, S y, D z) { return rule(x, y, z, factor); });
        expectStatuses<S, D>(call);
    }
}

TEST(AddProduct, Integers) {
    auto exact = []<class S, class D>(S a, S b, D c, int factor) {
        // Two 32-bit factors fit as well: the largest sum is 2^62 + 2^31 - 1, below the limit of
        // 2^63.
        return scaled<D>((Zeq64s)a * b + c, factor);
    };
    checkScaled(zeqsAddProduct_16s_Sfs, exact);
    checkScaled(zeqsAddProduct_16s32s_Sfs, exact);

    // Two 32-bit factors: product and sum are rounded to double precision before they are scaled down.
    checkScaled(zeqsAddProduct_32s_Sfs, [=](Zeq32s a, Zeq32s b, Zeq32s c, int factor) -> Zeq32s {
        if (factor <= 0) return exact(a, b, c, factor);
        // At factor 63 the largest sum is just over one half, and rounding would make it 1, but 0
        // is expected from there on.
        if (factor > 62) return 0;
        // rint goes by the current rounding mode, hence toNearest around it. Without the minimum,
        // 2^62 at factor 1 would give 2^61, too large for the result type.
        return toNearest([=] { return std::min(rint(ldexp((Zeq64f)a * b + c, -factor)), 2147483647.0); });
    });
}

// The rounding of AddProduct_32s is its own, and the caller's is back afterwards.
TEST(AddProduct, Of32sRoundsToNearestInEveryMode) {
    unsigned before = _mm_getcsr();
    for (unsigned mode : {_MM_ROUND_NEAREST, _MM_ROUND_DOWN, _MM_ROUND_UP, _MM_ROUND_TOWARD_ZERO}) {
        _mm_setcsr((before & ~_MM_ROUND_MASK) | mode);
        Zeq32s a[3] = {INT32_MAX, 0, 0}, sums[1] = {INT32_MIN}, halves[2] = {3, 5};
        EXPECT_EQ(zeqsAddProduct_32s_Sfs(a, a, sums, 1, 32), ZEQ_OK);
        EXPECT_EQ(zeqsAddProduct_32s_Sfs(a + 1, a + 1, halves, 2, 1), ZEQ_OK);
        EXPECT_EQ(_mm_getcsr() & _MM_ROUND_MASK, mode);
        // The checks above are EXPECT, which go on after a failure; an ASSERT would leave the test
        // with the changed mode still set.
        _mm_setcsr(before);
        // The exact sum, 2^62 - 2^32 - 2^31 + 1, scales to just over 2^30 - 1.5 and would round to
        // 2^30 - 1. Double precision drops the 1 from the product, and the tie goes to the even
        // 2^30 - 2.
        EXPECT_EQ(sums[0], (1 << 30) - 2);  // one less than the exact value
        // 1.5 and 2.5 both become 2: rounding down would spoil the first, rounding up the second.
        EXPECT_EQ(halves[0], 2);
        EXPECT_EQ(halves[1], 2);
    }
}

// ---- Floats ------------------------------------------------------------------------------------

template <class T> std::vector<T> numbers(unsigned seed, int count = 600) {
    std::mt19937 random(seed);
    std::vector<T> v(count);
    // Exponents from -50 to 9 spread the sizes widely, so that a change in the order of summing
    // can show in the last bits.
    for (T& x : v) x = ldexp(T(random()) - T(1u << 31), int(random() % 60) - 50);
    return v;
}

TEST(AddProduct, Floats) {
    // Rounded twice, after the product and after the sum. Within one expression a compiler may
    // fuse both into one rounding.
    auto rule = [](auto a, auto b, auto c) { auto product = a * b; return product + c; };
    std::vector<Zeq32f> a = numbers<Zeq32f>(1), b = numbers<Zeq32f>(2);
    expectAccumulated(numbers<Zeq32f>(3), a, b, zeqsAddProduct_32f, rule);
    expectAccumulated(numbers<Zeq64f>(1), numbers<Zeq64f>(2), numbers<Zeq64f>(3), zeqsAddProduct_64f, rule);
    std::vector<Zeq32f> constant(600, 0.1f);
    expectAccumulated(numbers<Zeq32f>(3), a, constant, [](auto a, auto b, auto c, int len) {
        return zeqsAddProductC_32f(a, *b, c, len);
    }, rule);
    expectStatuses<Zeq32f, Zeq32f>(zeqsAddProduct_32f);
    expectStatuses<Zeq64f, Zeq64f>(zeqsAddProduct_64f);
    Zeq32f x = 1;
    EXPECT_EQ(zeqsAddProductC_32f(nullptr, x, &x, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsAddProductC_32f(&x, x, nullptr, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsAddProductC_32f(&x, x, &x, 0), ZEQ_ERR_LENGTH);

    // The product's NaN wins over that of the sum.
    auto nan = [](Zeq32u payload) { Zeq32f x; payload |= 0x7FC00000; memcpy(&x, &payload, 4); return x; };
    // Payloads 7 and 9 tell the two NaNs apart, and multiplying by 1 keeps the 7.
    std::vector<Zeq32f> ones(20, 1.0f), products(20, nan(7)), sums(20, nan(9));
    EXPECT_EQ(zeqsAddProduct_32f(ones.data(), products.data(), sums.data(), 20), ZEQ_OK);
    EXPECT_TRUE(emulated() || sameBits(products, sums));
}

// The last place of a complex result tells in which order it was summed: the accumulator first, or the
// products first, which is what blocks of four get that don't lie on 16-byte boundaries.
template <class T, class Part> T accumulatorFirst(T a, T b, T c) {
    Part re = c.re + a.re * b.re, im = c.im + a.im * b.re;
    return {re - a.im * b.im, im + a.re * b.im};
}
// With c.re = 1 and both products of the real part 2^30, this gives 0 + 1 = 1, where
// accumulatorFirst loses the 1 beside 2^30 and gives 0.
Zeq32fc productsFirst(Zeq32fc a, Zeq32fc b, Zeq32fc c) {
    Zeq32f re = a.re * b.re - a.im * b.im, im = a.im * b.re + a.re * b.im;
    return {c.re + re, c.im + im};
}
template <class T, class Part> std::vector<T> complexNumbers(unsigned seed) {
    std::vector<Part> parts = numbers<Part>(seed, 1200);
    std::vector<T> v(600);
    memcpy((void*)v.data(), parts.data(), 600 * sizeof(T));
    return v;
}

TEST(AddProduct, Complex64) {
    auto numbers = complexNumbers<Zeq64fc, Zeq64f>;
    expectAccumulated(numbers(3), numbers(1), numbers(2), zeqsAddProduct_64fc, accumulatorFirst<Zeq64fc, Zeq64f>);
    expectStatuses<Zeq64fc, Zeq64fc>(zeqsAddProduct_64fc);
}

TEST(AddProduct, Complex32) {
    std::vector<Zeq32fc> a = complexNumbers<Zeq32fc, Zeq32f>(1), b = complexNumbers<Zeq32fc, Zeq32f>(2),
                         c = complexNumbers<Zeq32fc, Zeq32f>(3);
    for (int len : {1, 2, 4, 5, 6, 7, 8, 9, 30, 101})
        for (int atA : {0, 8, 4})
            for (int atB : {0, 8})
                for (int atC : {0, 8, 4, 1}) {
                    Guarded<Zeq32fc> x({a.begin(), a.begin() + len}, atA), y({b.begin(), b.begin() + len}, atB),
                                     sums({c.begin(), c.begin() + len}, atC);
                    // An accumulator 8 bytes off a boundary reaches it after one element of 8
                    // bytes. From 4 or 1 no number of elements gets there.
                    int head = atC == 8;
                    auto onBoundary = [=](int at) { return (at + 8 * head) % 16 == 0; };
                    bool blocks = len >= 5 && !(onBoundary(atA) && onBoundary(atB) && onBoundary(atC));
                    // Length 8 with atC = 8 and atA = 0 gives head 1 and end 5: elements 1 to 4
                    // are summed products first, 0 and 5 to 7 accumulator first. Without blocks,
                    // end is 0 and the accumulator comes first throughout.
                    int end = blocks ? head + (len - head) / 4 * 4 : 0;
                    std::vector<Zeq32fc> expected(len);
                    for (int i = 0; i < len; i++) {
                        auto rule = head <= i && i < end ? productsFirst : accumulatorFirst<Zeq32fc, Zeq32f>;
                        expected[i] = rule(a[i], b[i], c[i]);
                    }
                    ASSERT_EQ(zeqsAddProduct_32fc(x, y, sums, len), ZEQ_OK);
                    ASSERT_TRUE(sameBits(expected, sums.values()))
                        << len << " at " << atA << ", " << atB << ", " << atC;
                    ASSERT_TRUE(sums.intact());
                }
    expectStatuses<Zeq32fc, Zeq32fc>(zeqsAddProduct_32fc);

    // In place: the old values are factors as well.
    std::vector<Zeq32fc> squares = {{1, 2}, {3, -1}, {0.5f, 4}};
    EXPECT_EQ(zeqsAddProduct_32fc(squares.data(), squares.data(), squares.data(), 3), ZEQ_OK);
    // The square of 1 + 2i is -3 + 4i, and with the old value -2 + 6i. These numbers are exact in
    // either order of summing, so the comparison tells whether a factor was overwritten too early.
    EXPECT_TRUE(sameBits({{-2, 6}, {11, -7}, {-15.25f, 8}}, squares));
}
