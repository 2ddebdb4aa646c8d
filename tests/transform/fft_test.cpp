// Transforms of complex data, side by side in one array and split into two, and the specs of all kinds.
#include <math.h>

#include "transform/fft_support.h"

namespace {

// ---- The four kinds, for one test ----------------------------------------------------------------

template <class T> using Numbers = std::vector<std::complex<T>>;

// What the kinds share: a call gives numbers and takes numbers.
#define SPEC(code)                                             \
    static constexpr auto getSize = zeqsFFTGetSize_C_##code;   \
    static constexpr auto init = zeqsFFTInit_C_##code;

// run takes one object passed twice to mean in place: when the two addresses agree it calls the
// export ending in _I, which has a single data argument, otherwise the one with two. Forward and
// inverse exports share a signature, so one line serves both directions.
#define INTERLEAVED(code)                                                                             \
    struct Interleaved##code {                                                                        \
        using T = Zeq##code;                                                                          \
        using Data = Guarded<std::complex<T>>;                                                        \
        SPEC(code##c)                                                                                 \
        static Data hold(const Numbers<T>& x, int offset) { return {x, offset}; }                     \
        static Numbers<T> values(const Data& x) { return x.values(); }                                \
        static ZeqStatus run(bool forward, Data& src, Data& dst, const FFTSpec* spec, Zeq8u* work) {  \
            auto in = (Zeq##code##c*)src.data(), out = (Zeq##code##c*)dst.data();                     \
            auto inPlace = forward ? zeqsFFTFwd_CToC_##code##c_I : zeqsFFTInv_CToC_##code##c_I;       \
            auto call = forward ? zeqsFFTFwd_CToC_##code##c : zeqsFFTInv_CToC_##code##c;              \
            return in == out ? inPlace(out, spec, work) : call(in, out, spec, work);                  \
        }                                                                                             \
    };
INTERLEAVED(32f)
INTERLEAVED(64f)

// Two arrays that lie differently.
template <class Part> struct TwoArrays {
    Guarded<Part> re, im;
    // Each part has guards of its own, so both have to be asked.
    bool intact() const { return re.intact() && im.intact(); }
};
// hold shifts the imaginary part by 4 more than the real one, unless the offset is 0: offset 5
// puts them at 5 and 9, so neither array can stand for the alignment of the other. run compares
// the addresses of the pairs, and in place it passes dst alone, which then is the source too.
#define SPLIT(code)                                                                                   \
    struct Split##code {                                                                              \
        using T = Zeq##code;                                                                          \
        using Data = TwoArrays<T>;                                                                    \
        SPEC(code)                                                                                    \
        static Data hold(const Numbers<T>& x, int offset) {                                           \
            std::vector<T> re, im;                                                                    \
            for (std::complex<T> z : x) re.push_back(z.real()), im.push_back(z.imag());               \
            return {{re, offset}, {im, offset ? offset + 4 : 0}};                                     \
        }                                                                                             \
        static Numbers<T> values(const Data& x) {                                                     \
            std::vector<T> re = x.re.values(), im = x.im.values();                                    \
            Numbers<T> z(re.size());                                                                  \
            for (size_t i = 0; i < z.size(); i++) z[i] = {re[i], im[i]};                              \
            return z;                                                                                 \
        }                                                                                             \
        static ZeqStatus run(bool forward, Data& src, Data& dst, const FFTSpec* spec, Zeq8u* work) {  \
            auto inPlace = forward ? zeqsFFTFwd_CToC_##code##_I : zeqsFFTInv_CToC_##code##_I;         \
            auto call = forward ? zeqsFFTFwd_CToC_##code : zeqsFFTInv_CToC_##code;                    \
            if (&src == &dst) return inPlace(dst.re, dst.im, spec, work);                             \
            return call(src.re, src.im, dst.re, dst.im, spec, work);                                  \
        }                                                                                             \
    };
SPLIT(32f)
SPLIT(64f)

// ---- One transform -------------------------------------------------------------------------------

using Bins = std::vector<Complex>;

// Measures the distance in the complex plane, squared on both sides to spare the root. A NaN fails
// the comparison. A failed ASSERT leaves only this function; the caller goes on to its next check.
template <class T>
void expectNear(const Bins& expected, long double scale, const Numbers<T>& actual, double largest) {
    // The step must be the one with which the caller filled the expected bins, since those in
    // between may have been left at 0.
    for (size_t i = 0; i < expected.size(); i += stepThrough(expected.size()))
        ASSERT_LT(std::norm(expected[i] * scale - Complex(actual[i])), largest * largest) << "number " << i;
}

// Both directions of one spec, out of place and in place. Errors may grow with the order, not faster.
template <class Kind, class T>
void expectTransforms(const Numbers<T>& x, const Bins& bins, int order, int flag, Placement at) {
    SCOPED_TRACE(testing::Message() << "order " << order << ", flag " << flag << ", offsets " << at.src
                                    << ", " << at.dst);
    Spec<Kind> spec(order, flag, at.src);
    // unit is half an epsilon of T, times order + 2: for order 10 in single precision 12 * 2^-24,
    // about 7e-7.
    double n = x.size(), size = 0, unit = (order + 2) * (sizeof(T) == 4 ? 0x1p-24 : 0x1p-53);
    // Flag 4 divides by sqrt(n) in each direction, flag 1 by n going forward, flag 2 by n going
    // back, and flag 8 not at all. gain is what remains after both directions: 1 for flags 1, 2
    // and 4, but n for flag 8, so 16 points come back 16 times as large.
    double scale = flag == 4 ? 1 / sqrt(n) : flag == 1 ? 1 / n : 1;
    double gain = n * scale * (flag == 4 ? 1 / sqrt(n) : flag == 2 ? 1 / n : 1);
    // size becomes the root of the sum of squares. Before scaling, it is also the root mean square
    // of the n bins, which makes it the measure for their errors.
    for (std::complex<T> z : x) size = hypot(size, std::abs(z));

    // result and inPlace lie at the same offset, so that their bits can be compared. result starts
    // out with x, which the first transform overwrites.
    auto source = Kind::hold(x, at.src), result = Kind::hold(x, at.dst), inPlace = Kind::hold(x, at.dst);
    ASSERT_EQ(Kind::run(true, source, result, spec.spec, spec.work()), ZEQ_OK);
    expectNear(bins, scale, Kind::values(result), size * scale * unit);
    // The transform out of place has to leave its source as it was.
    ASSERT_TRUE(sameBits(x, Kind::values(source)));
    ASSERT_EQ(Kind::run(true, inPlace, inPlace, spec.spec, spec.work()), ZEQ_OK);
    ASSERT_TRUE(sameBits(Kind::values(result), Kind::values(inPlace)));

    // The way back writes over source, so from here on x is the only copy of the input.
    ASSERT_EQ(Kind::run(false, result, source, spec.spec, spec.work()), ZEQ_OK);
    // Twice the bound, because the errors of two transforms add up.
    expectNear(Bins(x.begin(), x.end()), gain, Kind::values(source), 2 * size * gain * unit);
    // inPlace holds the same bits as result here, so both inverse transforms start from equal
    // input.
    ASSERT_EQ(Kind::run(false, inPlace, inPlace, spec.spec, spec.work()), ZEQ_OK);
    ASSERT_TRUE(sameBits(Kind::values(source), Kind::values(inPlace)));
    ASSERT_TRUE(source.intact() && result.intact() && inPlace.intact() && spec.intact());
}

// exp(-2 pi i k / 2^order)
Complex root(long long k, int order) {
    // The table has 2^21 roots, so order may be 21 at most; a larger one would make the shift in
    // the return statement negative.
    constexpr int largest = 21;
    // Built once, at the first call, by doubling: entry n + i is entry i times the root n steps
    // on. Each entry is thus a product of at most 21 turns, and rounding errors do not pile up
    // along the table.
    static const std::vector<Complex> roots = [] {
        std::vector<Complex> all = {1};
        for (size_t n = 1; n < 1 << largest; n *= 2) {      // n more, turned by as much as n steps
            Complex turn = std::polar(1.0L, -2 * M_PIl * n / (1 << largest));
            for (size_t i = 0; i < n; i++) all.push_back(all[i] * turn);
        }
        return all;
    }();
    // The shift binds tighter than the &, which then wraps k around the circle. For k = 5 and
    // order 2, 5 << 19 is 2621440, and the mask leaves 524288, a quarter of the table: -i, as for
    // k = 1.
    return roots[k << (largest - order) & (roots.size() - 1)];
}

// Empty, as the tests need no common state; the type parameter alone selects the exports, the
// layout and the precision.
template <class Kind> class FFT : public testing::Test {};
using Kinds = testing::Types<Interleaved32f, Split32f, Interleaved64f, Split64f>;
TYPED_TEST_SUITE(FFT, Kinds);

// The expected bins come from the defining sum, which takes n * n steps: about a million for order
// 10, the reason to stop there. Order 0 is the transform of a single number.
TYPED_TEST(FFT, FollowsTheDefinition) {
    std::mt19937 random(1);
    for (int order = 0; order <= 10; order++) {
        int n = 1 << order;
        Numbers<typename TypeParam::T> x(n);
        // Both precisions get numbers of float accuracy between -0.5 and 0.5, which a double holds
        // exactly.
        for (auto& z : x) z = {random() / 4294967296.0f - 0.5f, random() / 4294967296.0f - 0.5f};
        Bins bins(n);
        for (int k = 0; k < n; k++)
            for (int i = 0; i < n; i++) bins[k] += Complex(x[i]) * root(i * k, order);
        // All flags run without offsets; the offsets are then tried with flag 4 alone, which
        // scales in both directions.
        for (int flag : {1, 2, 4, 8}) expectTransforms<TypeParam>(x, bins, order, flag, {0, 0});
        for (Placement at : tellingPlacements) expectTransforms<TypeParam>(x, bins, order, 4, at);
    }
}

// Two impulses have a spectrum that is known for any length. The orders reach every way of running a
// transform: in the work area, in the destination, and, of split data, cut into rows and columns.
TYPED_TEST(FFT, KeepsItsPrecisionWhenLong) {
    for (int order : {12, 13, 17, 18, 19, 20, 21}) {
        // Takes 0 off for float and 1 for double, so doubles run with orders 11, 12 and 16 to 20,
        // and the same number of bytes as floats. Order 21 is also the limit of root.
        order -= sizeof(typename TypeParam::T) / 8;
        int n = 1 << order, late = n / 3;
        Numbers<typename TypeParam::T> x(n);
        x[1] = {0.5, 0}, x[late] = {0, 0.75};
        Bins bins(n);
        // Only the bins that expectNear will look at are filled. k is a long long because k * late
        // goes far beyond 32 bits at the larger orders.
        for (long long k = 0; k < n; k += stepThrough(n))
            bins[k] = 0.5L * root(k, order) + Complex(0, 0.75L) * root(k * late, order);
        // Orders divisible by 3 run with offsets: 12, 18 and 21 for floats, 12 and 18 for doubles.
        // The parity of the order chooses the flag, so both kinds of scaling are met without
        // running each length twice.
        Placement at = order % 3 ? Placement{0, 0} : Placement{5, 7};
        expectTransforms<TypeParam>(x, bins, order, order % 2 ? 2 : 4, at);
    }
}

// The results may go to the other part's source, or to one of the two, at any length.
TEST(SplitFFT, TakesCrossedArrays) {
    // The first argument only carries the type. Results in four separate arrays serve as
    // reference, and each crossed call has to repeat them exactly, not just nearly.
    auto check = []<class Kind, class Run>(Kind, Run run, std::initializer_list<int> orders) {
        using T = typename Kind::T;
        for (int order : orders) {
            int n = 1 << order;
            Spec<Kind> spec(order, 8);
            std::mt19937 random(order);
            std::vector<T> re(n), im(n), x(n), y(n);
            for (int i = 0; i < n; i++) re[i] = random() * 0x1p-32, im[i] = random() * 0x1p-32;
            auto transform = [&](const T* a, const T* b, T* c, T* d) {
                EXPECT_EQ(run(a, b, c, d, spec.spec, spec.work()), ZEQ_OK);
            };
            transform(re.data(), im.data(), x.data(), y.data());
            std::vector<T> a = re, b = im, c(n);
            // The real results go over the imaginary source and the imaginary results over the
            // real source, so an early write to either could destroy input still to be read.
            transform(a.data(), b.data(), b.data(), a.data());
            EXPECT_TRUE(b == x && a == y) << "both, order " << order;
            // Both sources were overwritten and are needed afresh.
            a = re, b = im;
            transform(a.data(), b.data(), b.data(), c.data());
            EXPECT_TRUE(b == x && c == y) << "real part, order " << order;
            // The call before wrote to b and c and only read a, so b alone is restored.
            b = im;
            transform(a.data(), b.data(), c.data(), a.data());
            EXPECT_TRUE(c == x && a == y) << "imaginary part, order " << order;
        }
    };
    check(Split32f(), zeqsFFTFwd_CToC_32f, {4, 10, 18}), check(Split32f(), zeqsFFTInv_CToC_32f, {18});
    check(Split64f(), zeqsFFTFwd_CToC_64f, {4, 10, 17});
}

// ---- Sizes and arguments -------------------------------------------------------------------------

struct Kind {
    // The three pointers of getSize receive the sizes of spec, init buffer and work buffer, in
    // this order. init takes the block for the spec, then the init buffer.
    ZeqStatus (ZEQCALL *getSize)(int, int, ZeqHint, int*, int*, int*);
    ZeqStatus (ZEQCALL *init)(FFTSpec**, int, int, ZeqHint, Zeq8u*, Zeq8u*);
    // The highest order that the kind accepts. For each entry of kinds it amounts to 2^31 bytes of
    // data: 2^28 complex floats of 8 bytes, or 2^28 real doubles of 8.
    int largest;
};
#define KIND(code, largest) {zeqsFFTGetSize_##code, zeqsFFTInit_##code, largest}
// The rows of ReportsExactSizes refer to these entries by position, so a new kind belongs at the
// end.
const Kind kinds[] = {KIND(C_32fc, 28), KIND(C_32f, 28), KIND(R_32f, 29),
                      KIND(C_64fc, 27), KIND(C_64f, 27), KIND(R_64f, 28)};

// The sizes are pinned to the byte. Where init is not 0 in these rows, it is 2^order + 128 for
// single precision and 2 * 2^order + 128 for double. The work size does not simply grow: kind 0
// needs 1048640 bytes at order 17 but 131136 at order 18.
TEST(FFTSpec, ReportsExactSizes) {
    // The sizes of split data are those of interleaved data.
    const struct { int kind, order, spec, init, work; } rows[] = {
        {0, 0, 152, 0, 0},                    {0, 5, 152, 0, 0},
        {0, 6, 896, 0, 576},                  {0, 10, 9536, 0, 8256},
        {1, 11, 18752, 2176, 16448},          {0, 17, 1179968, 131200, 1048640},
        {0, 18, 1442112, 262272, 131136},     {0, 19, 2364224, 524416, 262208},
        {1, 20, 4724032, 1048704, 524352},    {0, 21, 8460608, 2097280, 131136},
        {0, 26, 269685056, 67108992, 131136}, {0, 28, 1078726976, 268435584, 524352},
        {2, 4, 152, 0, 0},                    {2, 5, 320, 0, 0},
        {2, 6, 448, 0, 0},                    {2, 11, 17728, 2176, 8256},
        {2, 18, 2228544, 262272, 1048640},    {2, 19, 3539264, 524416, 131136},
        {2, 20, 2384704, 1048704, 262208},    {2, 29, 1080840512, 536871040, 524352},
        {3, 5, 160, 0, 0},                    {3, 6, 1408, 0, 1088},
        {4, 17, 1311040, 262272, 131136},     {3, 18, 2361664, 524416, 262208},
        {3, 20, 8656192, 2097280, 262208},    {3, 27, 1078986048, 268435584, 524352},
        {5, 5, 160, 0, 0},                    {5, 6, 704, 0, 0},
        {5, 18, 3408192, 524416, 131136},     {5, 19, 2386240, 1048704, 262208},
        {5, 28, 1083196736, 536871040, 524352}};
    for (auto& row : rows) {
        int spec, init, work;
        // An ASSERT, because after a failure the three sizes might be read without having been
        // set.
        ASSERT_EQ(kinds[row.kind].getSize(row.order, 8, 0, &spec, &init, &work), ZEQ_OK);
        EXPECT_EQ(spec, row.spec) << "kind " << row.kind << ", order " << row.order;
        EXPECT_EQ(init, row.init) << "kind " << row.kind << ", order " << row.order;
        EXPECT_EQ(work, row.work) << "kind " << row.kind << ", order " << row.order;
    }
}

// Wherever the block begins; the orders are those whose tables are cut to the room there is.
TEST(FFTSpec, StaysWithinItsBlock) {
    for (const Kind& kind : kinds)
        for (int order = 6; order <= 23; order++) {
            int size, initSize, workSize;
            ASSERT_EQ(kind.getSize(order, 8, 0, &size, &initSize, &workSize), ZEQ_OK);
            // The block starts one off, so any alignment of the tables inside must come out of the
            // size that was reported.
            Guarded<Zeq8u> block(size, 1), buffer(initSize);
            FFTSpec* spec;
            ASSERT_EQ(kind.init(&spec, order, 8, 0, block, buffer), ZEQ_OK);
            ASSERT_TRUE(block.intact() && buffer.intact()) << "order " << order;
        }
}

TEST(FFTSpec, ChecksItsArguments) {
    for (const Kind& kind : kinds) {
        // The order as such, then pointers, then the flag, then what the kind can do.
        int size = 7;
        // Each call breaks several rules at once, and the status tells which is checked first.
        // Order 30 passes as such although it is beyond every kind, so the missing pointer and
        // then the flag are reported before the limit of the kind.
        EXPECT_EQ(kind.getSize(-1, 3, 0, nullptr, &size, &size), ZEQ_ERR_FFT_ORDER);
        EXPECT_EQ(kind.getSize(31, 3, 0, nullptr, &size, &size), ZEQ_ERR_FFT_ORDER);
        EXPECT_EQ(kind.getSize(30, 3, 0, &size, &size, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.getSize(30, 3, 0, &size, &size, &size), ZEQ_ERR_FFT_FLAG);
        EXPECT_EQ(kind.getSize(kind.largest + 1, 8, 0, &size, &size, &size), ZEQ_ERR_FFT_ORDER);
        // None of the failed calls wrote a size.
        EXPECT_EQ(size, 7);
        EXPECT_EQ(kind.getSize(kind.largest, 8, 0, &size, &size, &size), ZEQ_OK);

        // Large enough for order 11 of each kind, the highest order that is built here.
        Guarded<Zeq8u> block(40000), buffer(8000);
        FFTSpec *spec = nullptr, *none = nullptr;
        EXPECT_EQ(kind.init(nullptr, 31, 3, 0, nullptr, nullptr), ZEQ_ERR_NULL);
        // Unlike getSize, init reports the limit of the kind before the flag, and before the
        // missing block.
        EXPECT_EQ(kind.init(&none, kind.largest + 1, 3, 0, nullptr, nullptr), ZEQ_ERR_FFT_ORDER);
        EXPECT_EQ(kind.init(&none, 11, 3, 0, nullptr, nullptr), ZEQ_ERR_NULL);

        // A failed Init leaves no spec behind, even where there was one: its first word is 0.
        const struct { int order, flag, status; } failures[] = {{11, 8, ZEQ_ERR_NULL},
                                                                {5, 3, ZEQ_ERR_FFT_FLAG}};
        // Order 11 needs an init buffer and fails for want of it; order 5 needs none, so the same
        // null pointer passes and the flag is what fails.
        for (auto [order, flag, status] : failures) {
            ASSERT_EQ(kind.init(&spec, 11, 8, 0, block, buffer), ZEQ_OK);
            EXPECT_EQ((Zeq8u*)spec, block.data());
            EXPECT_NE(*(int*)spec, 0);
            // The pointer goes to none, so that spec still points at the old block and its first
            // word can be read.
            EXPECT_EQ(kind.init(&none, order, flag, 0, block, nullptr), status);
            EXPECT_EQ(*(int*)spec, 0);
        }
        EXPECT_EQ(none, nullptr);
    }
}

TYPED_TEST(FFT, ChecksItsArguments) {
    using T = typename TypeParam::T;
    Numbers<T> x(64, {7, 7});
    auto data = TypeParam::hold(x, 0), other = TypeParam::hold(x, 0);
    Spec<TypeParam> spec(6, 8);
    // Another layout for the 32-bit kinds, and another precision for the 64-bit ones. Order 5
    // needs no work buffer.
    Spec<std::conditional_t<std::is_same_v<TypeParam, Split32f>, Interleaved32f, Split32f>> wrong(5, 8);
    for (bool forward : {false, true}) {
        EXPECT_EQ(TypeParam::run(forward, data, other, nullptr, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(TypeParam::run(forward, data, other, wrong.spec, nullptr), ZEQ_ERR_SPEC);
        // Order 6 is the first that needs a work buffer for complex data, so leaving it out is an
        // error here.
        EXPECT_EQ(TypeParam::run(forward, data, other, spec.spec, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(TypeParam::run(forward, data, data, spec.spec, nullptr), ZEQ_ERR_NULL);
    }
    EXPECT_EQ(TypeParam::values(data), x);
    EXPECT_EQ(TypeParam::values(other), x);

    // The spec comes before the data, and the data before the work buffer.
    Zeq32f part[1] = {};
    Zeq32fc number[1] = {};
    // Specs of order 0 need no work buffer, so ZEQ_ERR_NULL below can only be due to the data.
    Spec<Interleaved32f> one(0, 8);
    Spec<Split32f> two(0, 8);
    EXPECT_EQ(zeqsFFTFwd_CToC_32fc(nullptr, nullptr, two.spec, nullptr), ZEQ_ERR_SPEC);
    EXPECT_EQ(zeqsFFTFwd_CToC_32fc(nullptr, number, one.spec, nullptr), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsFFTFwd_CToC_32fc(number, nullptr, one.spec, nullptr), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsFFTInv_CToC_32fc_I(nullptr, one.spec, nullptr), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsFFTFwd_CToC_32f(part, nullptr, part, part, two.spec, nullptr), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsFFTFwd_CToC_32f(part, part, part, nullptr, two.spec, nullptr), ZEQ_ERR_NULL);
}

}  // namespace
