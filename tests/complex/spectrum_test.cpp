// Conjugates, and real signals' spectra in their stored forms.
#include "numbers.h"
#include "support.h"

namespace {

// The conjugate as a change of bits, which a comparison of values would not see for 0 and NaN.
template <class C> C conjugate(C z) {
    // -32768 has no positive counterpart in 16 bits, so its negation saturates: {5, -32768}
    // becomes {5, 32767}.
    if constexpr (std::is_same_v<C, Zeq16sc>) return {z.re, Zeq16s(z.im == -32768 ? 32767 : -z.im)};
    else {
        // On a little-endian machine the last byte of the object holds the sign of the imaginary
        // part. Flipping that one bit turns 0 into -0 and keeps the payload of a NaN, where a
        // minus sign need not.
        reinterpret_cast<unsigned char*>(&z)[sizeof(C) - 1] ^= 0x80;
        return z;
    }
}

// Completes a real signal's spectrum from its first half.
template <class C> std::vector<C> completed(std::vector<C> half, int len) {
    // Elements past the middle may hold anything on entry, since the loop below overwrites them.
    half.resize(len);
    // The terms at zero and at half the sampling rate are their own mirror images, so a real
    // signal leaves them no imaginary part.
    half[0].im = 0;
    if (len % 2 == 0) half[len / 2].im = 0;
    // Stopping at k < len - k leaves the middle of an even length alone: len 5 fills 4 from 1 and
    // 3 from 2, len 4 fills only 3 from 1.
    for (int k = 1; k < len - k; k++) half[len - k] = conjugate(half[k]);
    return half;
}

// The forms differ in where the real middle term of an even length goes. For len 4, Pack is re0,
// re1, im1, re2 and Perm is re0, re2, re1, im1. For odd lengths they are the same.
enum Form { Pack, Perm };
// Gives exactly len reals. The zero imaginary parts and the mirrored half are dropped, so the
// spectrum must be symmetric, as completed() makes it.
template <class C> std::vector<Part<C>> packed(Form form, const std::vector<C>& spectrum) {
    std::vector<Part<C>> reals = {spectrum[0].re};
    int len = spectrum.size();
    if (form == Perm && len % 2 == 0) reals.push_back(spectrum[len / 2].re);
    for (int k = 1; k < len - k; k++) reals.push_back(spectrum[k].re), reals.push_back(spectrum[k].im);
    if (form == Pack && len % 2 == 0) reals.push_back(spectrum[len / 2].re);
    return reals;
}

// Checks a function that restores spectra from what store(spectrum) gives.
template <class C, class T, class Store>
void expectExpansion(ZeqStatus (ZEQCALL *call)(const T*, C*, int), ZeqStatus (ZEQCALL *inPlace)(C*, int),
                     Store store) {
    for (int len : tellingLengths)
        for (Placement at : tellingPlacements) {
            SCOPED_TRACE(testing::Message() << "len " << len << ", offsets " << at.src << ", " << at.dst);
            // Random bits can form NaNs, which never compare equal, so the results are compared
            // bit by bit.
            std::vector<C> spectrum = completed(randomBits<C>(len), len);
            std::vector<T> stored = store(spectrum);
            Guarded<T> src(stored, at.src);
            Guarded<C> dst(len, at.dst);
            ASSERT_EQ(call(src, dst, len), ZEQ_OK);
            ASSERT_TRUE(sameBits(spectrum, dst.values()));
            ASSERT_TRUE(dst.intact());
            // Expansion in place is reached in two ways: through the two-pointer function with
            // both pointers equal, and through the function that takes only one.
            for (bool equalPointers : {true, false}) {
                // The stored form goes to the front of the destination and always fits: len reals
                // take half of it, and len / 2 + 1 complex numbers are at most len. The call must
                // read each stored number before it writes over it.
                memcpy((void*)dst.data(), stored.data(), stored.size() * sizeof(T));
                ASSERT_EQ(equalPointers ? call((const T*)dst.data(), dst, len) : inPlace(dst, len), ZEQ_OK);
                ASSERT_TRUE(sameBits(spectrum, dst.values())) << "in place";
                ASSERT_TRUE(dst.intact()) << "in place";
            }
        }
    C z[1];
    // With a null pointer and a bad length together, the null is what gets reported.
    EXPECT_EQ(call(nullptr, nullptr, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(call((const T*)z, z, 0), ZEQ_ERR_LENGTH);
    EXPECT_EQ(inPlace(nullptr, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(inPlace(z, -1), ZEQ_ERR_LENGTH);
}

// Checks a product of packed spectra against that of the full ones. The numbers are small enough for
// every step to be exact.
template <class T> using Product = ZeqStatus ZEQCALL(const T*, const T*, T*, int);
// The second argument is both a source and the destination.
template <class T> using ProductInPlace = ZeqStatus ZEQCALL(const T*, T*, int);
// C is named by the caller, while T is deduced from the function pointers. With ofConjugate the
// second operand, the one overwritten in place, is conjugated.
template <class C, class T>
void expectProduct(Form form, Product<T>* call, ProductInPlace<T>* inPlace, bool ofConjugate = false) {
    for (int len : tellingLengths) {
        std::vector<C> a(len), b(len), product(len);
        // The fractions are halves and quarters, so the products need no more than eighths.
        for (int k = 0; k < len; k++) a[k] = {T(k + 1), T(k % 5 - 2.5)}, b[k] = {T(7 - k), T(k % 3 + 0.25)};
        a = completed(a, len), b = completed(b, len);
        for (int k = 0; k < len; k++) {
            C x = a[k], y = ofConjugate ? conjugate(b[k]) : b[k];
            product[k] = {x.re * y.re - x.im * y.im, x.re * y.im + x.im * y.re};
        }
        // The product of two symmetric spectra is symmetric too, so packing it loses nothing.
        std::vector<T> expected = packed(form, product), first = packed(form, a), second = packed(form, b);
        for (Placement at : tellingPlacements) {
            SCOPED_TRACE(testing::Message() << "len " << len << ", offsets " << at.src << ", " << at.dst);
            Guarded<T> src1(first, at.src), src2(second, at.dst), dst(len, at.dst);
            // The products with a conjugate exist here only in place, and their callers pass null
            // for this one.
            if (call) {
                ASSERT_EQ(call(src1, src2, dst, len), ZEQ_OK);
                ASSERT_EQ(expected, dst.values());
                ASSERT_TRUE(dst.intact());
                // The operands trade places so that the destination is the first source. The
                // product commutes, so the same result is expected.
                ASSERT_EQ(call(src2, src1, src2, len), ZEQ_OK);
                ASSERT_EQ(expected, src2.values()) << "onto the first source";
                // The call above wrote the product over src2, and the test in place needs the
                // second operand again.
                src2 = Guarded<T>(second, at.dst);
            }
            ASSERT_EQ(inPlace(src1, src2, len), ZEQ_OK);
            ASSERT_EQ(expected, src2.values()) << "in place";
            ASSERT_TRUE(src2.intact()) << "in place";
        }
    }
    T x[1] = {3};
    if (call) {
        EXPECT_EQ(call(x, nullptr, nullptr, 0), ZEQ_ERR_NULL);
        EXPECT_EQ(call(x, x, x, 0), ZEQ_ERR_LENGTH);
    }
    EXPECT_EQ(inPlace(nullptr, x, 0), ZEQ_ERR_NULL);
    EXPECT_EQ(inPlace(x, x, 0), ZEQ_ERR_LENGTH);
    // At length 1 there is only the real first term, so the source may be the destination as well
    // and 3 becomes 9, conjugated or not.
    EXPECT_EQ(inPlace(x, x, 1), ZEQ_OK);
    EXPECT_EQ(x[0], 9);
}

// The CCS form: the first len / 2 + 1 complex elements, which is 3 for both len 4 and len 5.
template <class C>
auto wholeHalf = [](const std::vector<C>& spectrum) {
    return std::vector<C>(spectrum.begin(), spectrum.begin() + spectrum.size() / 2 + 1);
};
template <Form form> auto asReals = [](const auto& spectrum) { return packed(form, spectrum); };

}  // namespace

TEST(Spectrum, Conj) {
    // The first argument only carries the type C.
    auto check = []<class C>(C, auto call, auto inPlace, auto flip) {
        std::vector<C> values = randomBits<C>(300);
        // For integers these are the edges: an imaginary -32768 has to saturate, while a real
        // -32768 has to stay. For floats the imaginary 0 has to become -0.
        values[0] = {5, -32768}, values[1] = {-32768, 0};
        expectMap<C, C>(values, bothForms(call, inPlace), conjugate<C>);
        for (int len : tellingLengths)
            for (Placement at : tellingPlacements) {
                std::vector<C> input(values.begin(), values.begin() + len), expected(len);
                // The flip conjugates and reverses: for len 3 the results come from elements 2, 1
                // and 0.
                for (int k = 0; k < len; k++) expected[k] = conjugate(input[len - 1 - k]);
                Guarded<C> src(input, at.src), dst(len, at.dst);
                ASSERT_EQ(flip(src, dst, len), ZEQ_OK);
                ASSERT_TRUE(sameBits(expected, dst.values())) << "len " << len;
                ASSERT_TRUE(dst.intact());
            }
        C* z = values.data();
        for (auto either : {call, flip}) {
            EXPECT_EQ(either(z, nullptr, 0), ZEQ_ERR_NULL);
            EXPECT_EQ(either(z, z, 0), ZEQ_ERR_LENGTH);
        }
    };
    check(Zeq16sc{}, zeqsConj_16sc, zeqsConj_16sc_I, zeqsConjFlip_16sc);
    check(Zeq32fc{}, zeqsConj_32fc, zeqsConj_32fc_I, zeqsConjFlip_32fc);
    check(Zeq64fc{}, zeqsConj_64fc, zeqsConj_64fc_I, zeqsConjFlip_64fc);
}

TEST(Spectrum, Expansion) {
    expectExpansion(zeqsConjCcs_32fc, zeqsConjCcs_32fc_I, wholeHalf<Zeq32fc>);
    expectExpansion(zeqsConjCcs_64fc, zeqsConjCcs_64fc_I, wholeHalf<Zeq64fc>);
    expectExpansion(zeqsConjPack_32fc, zeqsConjPack_32fc_I, asReals<Pack>);
    expectExpansion(zeqsConjPack_64fc, zeqsConjPack_64fc_I, asReals<Pack>);
    expectExpansion(zeqsConjPerm_32fc, zeqsConjPerm_32fc_I, asReals<Perm>);
    expectExpansion(zeqsConjPerm_64fc, zeqsConjPerm_64fc_I, asReals<Perm>);

    // The elements that ought to be real come from CCS as they are.
    Zeq32fc stored[] = {{1, 2}, {3, 4}}, full[2];
    // At length 2 both elements are of this kind. The round trips above can't show it, since
    // completed() clears these imaginary parts first.
    zeqsConjCcs_32fc(stored, full, 2);
    EXPECT_EQ(full[0].im, 2);
    EXPECT_EQ(full[1].im, 4);
}

TEST(Spectrum, Products) {
    expectProduct<Zeq32fc>(Pack, zeqsMulPack_32f, zeqsMulPack_32f_I);
    expectProduct<Zeq64fc>(Pack, zeqsMulPack_64f, zeqsMulPack_64f_I);
    expectProduct<Zeq32fc>(Perm, zeqsMulPerm_32f, zeqsMulPerm_32f_I);
    expectProduct<Zeq64fc>(Perm, zeqsMulPerm_64f, zeqsMulPerm_64f_I);
    // The null needs its cast, because T is deduced from this argument too.
    expectProduct<Zeq32fc>(Pack, (Product<Zeq32f>*)nullptr, zeqsMulPackConj_32f_I, true);
    expectProduct<Zeq64fc>(Pack, (Product<Zeq64f>*)nullptr, zeqsMulPackConj_64f_I, true);

    // A spectrum times its own conjugate is its power.
    Zeq32f x[] = {2, 0.1f, 0.3f, -3};
    // In Pack form x holds 2, then the pair (0.1, 0.3), then -3. The powers are 4, 0.1² + 0.3²
    // with an imaginary part of exactly 0, and 9.
    zeqsMulPackConj_32f_I(x, x, 4);
    EXPECT_EQ(std::vector<Zeq32f>(x, x + 4), (std::vector<Zeq32f>{4, 0.1f * 0.1f + 0.3f * 0.3f, 0, 9}));
}
