// Cosine transforms.
#include <math.h>

#include "numbers.h"
#include "support.h"

// One kind of transform: its functions, and its definition.
template <class T, class Spec> struct DCT {
    ZeqStatus (ZEQCALL *getSize)(int, ZeqHint, int*, int*, int*);
    ZeqStatus (ZEQCALL *init)(Spec**, int, ZeqHint, Zeq8u*, Zeq8u*);
    ZeqStatus (ZEQCALL *run)(const T*, T*, const Spec*, Zeq8u*);
    ZeqStatus (ZEQCALL *runInPlace)(T*, const Spec*, Zeq8u*);

    // Computes the transform straight from its definition, n * n terms in long double, as the
    // reference for the fast functions. The weights form an orthonormal matrix, so the inverse is
    // the same matrix with rows and columns swapped.
    static std::vector<long double> exactly(const std::vector<T>& x) {
        int n = x.size();
        std::vector<long double> y(n);
        for (int i = 0; i < n; i++)
            for (int k = 0; k < n; k++) {
                // The cosine repeats every 4n steps of this product, so the integer remainder is
                // taken first and the angle stays below 2 pi. With n = 4, i = 3 and k = 3, the
                // product 21 becomes 5 and the angle 5 pi / 8.
                long double angle = M_PIl * ((2 * i + 1) * k % (4 * n)) / (2 * n);
                long double w = sqrtl((k ? 2.0L : 1.0L) / n) * cosl(angle);
                // Both directions share the weight w. Forward gathers over the points i into bin
                // k, inverse gathers over the bins k into point i.
                if (std::is_same_v<Spec, DCTFwdSpec>) y[k] += w * x[i];
                else y[i] += w * x[k];
            }
        return y;
    }
};

// The macro shares its name with the template. It expands only where a parenthesis follows, so
// `DCT<` in its own body and the bare name in TEST(DCT, ...) are left alone.
#define DCT(direction, T) \
    DCT<Zeq##T, DCT##direction##Spec>{zeqsDCT##direction##GetSize_##T, zeqsDCT##direction##Init_##T, \
                                      zeqsDCT##direction##_##T, zeqsDCT##direction##_##T##_I}
// Each call has its own block, so that its trace ends before the next begins. The test must be
// generic, as it is instantiated for four different types.
template <class Test> void forEveryDCT(Test test) {
    { SCOPED_TRACE("forward, 32f"); test(DCT(Fwd, 32f)); }
    { SCOPED_TRACE("inverse, 32f"); test(DCT(Inv, 32f)); }
    { SCOPED_TRACE("forward, 64f"); test(DCT(Fwd, 64f)); }
    { SCOPED_TRACE("inverse, 64f"); test(DCT(Inv, 64f)); }
}

// A spec with blocks of exactly the reported sizes, `offset` bytes past a 64-byte boundary.
template <class T, class Spec> struct Ready {
    DCT<T, Spec> dct;
    int len, specSize = 0, initSize = 0, workSize = 0;
    Spec* spec = nullptr;
    Guarded<Zeq8u> block{0}, work{0};

    // The sizes are known only after getSize, so the blocks start empty and are replaced here. The
    // checks are EXPECT because gtest's ASSERT returns a value-less result, which a constructor
    // doesn't allow.
    Ready(DCT<T, Spec> dct, int len, int offset = 0) : dct(dct), len(len) {
        EXPECT_EQ(dct.getSize(len, 0, &specSize, &initSize, &workSize), ZEQ_OK);
        block = Guarded<Zeq8u>(specSize, offset), work = Guarded<Zeq8u>(workSize, offset);
        // This buffer dies with the constructor, so later runs also show that the spec doesn't
        // depend on it.
        Guarded<Zeq8u> initBuffer(initSize, offset);
        EXPECT_EQ(dct.init(&spec, len, 0, block, initSize ? initBuffer.data() : nullptr), ZEQ_OK);
        EXPECT_TRUE(initBuffer.intact());
    }
    // Equal pointers choose the in-place function. A transform that reported no work size is given
    // null, so it has to manage without a buffer.
    ZeqStatus run(const T* src, T* dst) {
        Zeq8u* buffer = workSize ? work.data() : nullptr;
        return src == dst ? dct.runInPlace(dst, spec, buffer) : dct.run(src, dst, spec, buffer);
    }
    bool intact() const { return block.intact() && work.intact(); }
};

// The root of the mean square of the difference, for values of about 1.
template <class A, class B> double distance(const std::vector<A>& a, const std::vector<B>& b) {
    double sum = 0;
    for (size_t i = 0; i < a.size(); i++) sum += (a[i] - b[i]) * (a[i] - b[i]);
    return sqrt(sum / a.size());
}

// Every way that a transform can go, even and odd lengths, and blocks and data at any address.
TEST(DCT, MatchesTheDefinition) {
    std::vector<int> lengths = {64, 74, 76, 99, 100, 101, 128, 250, 256};
    for (int n = 1; n <= 50; n++) lengths.push_back(n);
    forEveryDCT([&]<class T, class Spec>(DCT<T, Spec> dct) {
        for (int n : lengths) {
            SCOPED_TRACE(testing::Message() << n << " points");
            std::vector<T> x = noise<T>(n, n);
            std::vector<long double> exact = dct.exactly(x);
            std::vector<T> first;
            // The destination begins 64 - offset bytes past a boundary, so the offsets 4 and 33
            // pair with 60 and 31, and source and destination are aligned differently.
            for (int offset : {0, 4, 33}) {
                Ready<T, Spec> ready(dct, n, offset);
                Guarded<T> src(x, offset), dst(n, 64 - offset);
                ASSERT_EQ(ready.run(src, dst), ZEQ_OK);
                EXPECT_LT(distance(exact, dst.values()), 4 * std::numeric_limits<T>::epsilon());
                EXPECT_TRUE(dst.intact());
                // This must follow the run into dst, since it overwrites the input.
                ASSERT_EQ(ready.run(src, src), ZEQ_OK);
                EXPECT_TRUE(sameBits(dst.values(), src.values())) << "in place";
                EXPECT_TRUE(src.intact());
                EXPECT_TRUE(ready.intact());
                // Holds the result at offset 0. The later offsets must give the same bits, not
                // merely close values.
                if (first.empty()) first = dst.values();
                EXPECT_TRUE(sameBits(first, dst.values())) << "at another address";
            }
        }
    });
}

TEST(DCT, InverseGivesThePointsBack) {
    // T is deduced from both arguments, so the two directions must have the same precision.
    auto check = []<class T>(DCT<T, DCTFwdSpec> forward, DCT<T, DCTInvSpec> inverse) {
        for (int n : {1000, 1001, 2048, 4096, 5002, 1 << 16, 100000, 100001}) {
            SCOPED_TRACE(testing::Message() << n << " points");
            Ready<T, DCTFwdSpec> there(forward, n);
            Ready<T, DCTInvSpec> back(inverse, n);
            std::vector<T> x = noise<T>(n, n), y(n), z(n);
            ASSERT_EQ(there.run(x.data(), y.data()), ZEQ_OK);
            ASSERT_EQ(back.run(y.data(), z.data()), ZEQ_OK);
            EXPECT_LT(distance(x, z), 16 * std::numeric_limits<T>::epsilon());
            EXPECT_TRUE(there.intact() && back.intact());

            // A wave that the transform knows falls into one bin.
            long long bin = n / 3;
            // This is row `bin` of the forward matrix, a vector of length 1, so its own bin gets 1
            // and the others 0. The product needs the long long: for n = 100001 it reaches about
            // 6.7e9.
            for (int i = 0; i < n; i++)
                x[i] = sqrtl(2.0L / n) * cosl(M_PIl * ((2 * i + 1) * bin % (4 * n)) / (2 * n));
            ASSERT_EQ(there.run(x.data(), y.data()), ZEQ_OK);
            EXPECT_NEAR(y[bin], 1, 32 * std::numeric_limits<T>::epsilon());
            // With the peak cleared, the distance from a vector of zeros measures what leaked into
            // the other bins.
            y[bin] = 0;
            EXPECT_LT(distance(y, std::vector<T>(n)), std::numeric_limits<T>::epsilon());
        }
    };
    check(DCT(Fwd, 32f), DCT(Inv, 32f));
    check(DCT(Fwd, 64f), DCT(Inv, 64f));
}

// Programs lay out memory by these sizes.
TEST(DCT, ReportsItsSizes) {
    struct Row { int len, spec, init, work; };
    auto check = [](auto dct, std::vector<Row> rows) {
        for (Row row : rows) {
            int spec, init, work;
            ASSERT_EQ(dct.getSize(row.len, ZEQ_HINT_FAST, &spec, &init, &work), ZEQ_OK);
            EXPECT_EQ(spec, row.spec) << row.len;
            EXPECT_EQ(init, row.init) << row.len;
            EXPECT_EQ(work, row.work) << row.len;
        }
    };
    // Sizes are in bytes, and both directions share the rows. Length 36 is the one row that needs
    // a buffer for Init.
    std::vector<Row> rows32 = {{1, 132, 0, 0}, {8, 132, 0, 0}, {3, 240, 0, 76}, {10, 352, 0, 104},
                               {35, 752, 0, 204}, {16, 408, 0, 128}, {36, 2032, 640, 1152}};
    std::vector<Row> rows64 = {{4, 144, 0, 0}, {45, 1632, 0, 424}};
    check(DCT(Fwd, 32f), rows32), check(DCT(Inv, 32f), rows32);
    check(DCT(Fwd, 64f), rows64), check(DCT(Inv, 64f), rows64);
}

TEST(DCT, RefusesBadArguments) {
    forEveryDCT([]<class T, class Spec>(DCT<T, Spec> dct) {
        // The longest power of two, and the longest other length.
        constexpr int longest = sizeof(T) == 4 ? 1 << 27 : 1 << 26;
        int a, b, c;
        // The length is judged before the pointers, so 0 with three nulls is a length error.
        EXPECT_EQ(dct.getSize(0, 0, nullptr, nullptr, nullptr), ZEQ_ERR_LENGTH);
        EXPECT_EQ(dct.getSize(4, 0, &a, nullptr, &c), ZEQ_ERR_NULL);
        EXPECT_EQ(dct.getSize(longest, 0, &a, &b, &c), ZEQ_OK);
        EXPECT_EQ(dct.getSize(2 * longest, 0, &a, &b, &c), ZEQ_ERR_LENGTH);
        // For 32f this is 33554431, two below the first refused odd length, while powers of two go
        // on to 1 << 27.
        EXPECT_EQ(dct.getSize(longest / 4 - 1, 0, &a, &b, &c), ZEQ_OK);
        EXPECT_EQ(dct.getSize(longest / 4 + 1, 0, &a, &b, &c), ZEQ_ERR_LENGTH);

        Spec* spec = nullptr;
        EXPECT_EQ(dct.init(nullptr, 0, 0, nullptr, nullptr), ZEQ_ERR_LENGTH);
        EXPECT_EQ(dct.init(&spec, 8, 0, nullptr, nullptr), ZEQ_ERR_NULL);

        Ready<T, Spec> ready(dct, 100);
        T x[100] = {};
        Zeq8u* work = ready.work;
        EXPECT_EQ(dct.run(x, x, nullptr, work), ZEQ_ERR_NULL);
        EXPECT_EQ(dct.run(nullptr, x, ready.spec, work), ZEQ_ERR_NULL);
        EXPECT_EQ(dct.run(x, nullptr, ready.spec, work), ZEQ_ERR_NULL);
        EXPECT_EQ(dct.runInPlace(x, ready.spec, nullptr), ZEQ_ERR_NULL);
        forEveryDCT([&]<class U, class Other>(DCT<U, Other> other) {
            // Leaves out the matching pair, whose spec would be accepted. The return ends only
            // this inner call, and the other kinds still run.
            if (std::is_same_v<T, U> && std::is_same_v<Spec, Other>) return;
            U y[100] = {};
            // The work buffer is null too, so the expected status shows that the spec is checked
            // first.
            EXPECT_EQ(other.runInPlace(y, (Other*)ready.spec, nullptr), ZEQ_ERR_SPEC);
        });

        // An Init that fails leaves a spec that no transform accepts, even where a good one stood.
        Spec* before = ready.spec;
        // 100 is the length that the block already holds a good spec for, so the refusal must
        // spoil that one as well.
        for (int len : {71, 100}) EXPECT_EQ(dct.init(&ready.spec, len, 0, ready.block, nullptr), ZEQ_ERR_NULL) << len;
        EXPECT_EQ(ready.spec, before);
        EXPECT_EQ(dct.runInPlace(x, before, work), ZEQ_ERR_SPEC);
        // The buffer is null here too, yet the length error is the one reported.
        EXPECT_EQ(dct.init(&ready.spec, 2 * longest, 0, ready.block, nullptr), ZEQ_ERR_LENGTH);
        EXPECT_EQ(dct.init(&ready.spec, longest / 2 + 1, 0, ready.block, nullptr), ZEQ_ERR_LENGTH);
    });
}

// The tables owe nothing to the x87 unit, whose precision the caller may have reduced.
TEST(DCT, DependsOnNoX87Precision) {
    unsigned short before, single;
    __asm__ volatile("fnstcw %0" : "=m"(before));
    // Bits 8 and 9 of the control word choose the precision, and clearing both selects 24 bits:
    // 0x37f becomes 0x7f.
    single = before & ~0x300;
    for (int n : {7, 14, 64, 100}) {
        Ready<Zeq64f, DCTFwdSpec> usual(DCT(Fwd, 64f), n);
        __asm__ volatile("fldcw %0" : : "m"(single));
        // Only this setup runs with reduced precision. The control word is restored before the
        // data is made and before either transform runs, so a difference can come only from what
        // Init stored.
        Ready<Zeq64f, DCTFwdSpec> reduced(DCT(Fwd, 64f), n);
        __asm__ volatile("fldcw %0" : : "m"(before));
        std::vector<Zeq64f> x = noise<Zeq64f>(n, n), y(n), z(n);
        usual.run(x.data(), y.data()), reduced.run(x.data(), z.data());
        EXPECT_TRUE(sameBits(y, z)) << n << " points";
    }
}
