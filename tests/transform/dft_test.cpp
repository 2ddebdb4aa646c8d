// Fourier transforms of any length: of complex data, side by side in one array and split into two, and of real
// data with half its spectrum in three formats.
#include <limits.h>
#include <math.h>

#include <complex>

#include "support.h"

namespace {

using Complex = std::complex<long double>;
using Bins = std::vector<Complex>;

// exp(-2 pi i k / n) for all k, made from one another.
Bins circle(int n) {
    // The braces make a list of one element with the value 1, the point for k = 0.
    Bins points = {1};
    while ((int)points.size() < n) {
        // Each round turns the points made so far by the angle of the next index, which doubles
        // their number. For n = 6 the count goes 1, 2, 4, 6, the last round adding just two. A
        // point is thus about log2(n) products from the start, not n, which keeps rounding errors
        // small.
        int made = points.size(), more = std::min(made, n - made);
        Complex turn = std::polar(1.0L, -2 * M_PIl * made / n);
        for (int i = 0; i < more; i++) points.push_back(points[i] * turn);
    }
    return points;
}

// The sizes of a kind of spec, its Init, and what it has in common with others for the tests: arrays for the
// data on each side, made from complex numbers and read as such.
struct Sizes { int spec = 0, init = 0, work = 0; };

// Interleaved and real data take one array, split data two: the real parts, then the imaginary
// ones.
template <class T> using Arrays = std::vector<Guarded<T>>;

// Gives a kind the members `sizes` and `init` under common names, so that the templates below can
// use them without knowing which library functions stand behind them.
#define SPEC(kind)                                                                          \
    static ZeqStatus sizes(int n, int flag, Sizes& s) {                                     \
        return zeqsDFTGetSize_##kind(n, flag, ZEQ_HINT_NONE, &s.spec, &s.init, &s.work);    \
    }                                                                                       \
    static constexpr auto init = zeqsDFTInit_##kind;

// The layout with real and imaginary parts in turn: n numbers make 2n parts in a single array.
template <class Part> struct SideBySide {
    using T = Part;
    static constexpr bool real = false;
    static Arrays<T> signal(const Bins& x, int offset) {
        std::vector<T> parts;
        for (Complex z : x) parts.push_back(z.real()), parts.push_back(z.imag());
        return {{parts, offset}};
    }
    static Bins numbers(const Arrays<T>& arrays) {
        std::vector<T> parts = arrays[0].values();
        Bins x(parts.size() / 2);
        for (size_t i = 0; i < x.size(); i++) x[i] = {parts[2 * i], parts[2 * i + 1]};
        return x;
    }
    static Arrays<T> spectrum(const Bins& x, int offset) { return signal(x, offset); }
    // The length is ignored here because the array itself tells it. Real spectra do need it, so
    // the signature is shared.
    static Bins bins(const Arrays<T>& arrays, int) { return numbers(arrays); }
};

template <class Part> struct TwoArrays {
    using T = Part;
    static constexpr bool real = false;
    static Arrays<T> signal(const Bins& x, int offset) {
        std::vector<T> re, im;
        for (Complex z : x) re.push_back(z.real()), im.push_back(z.imag());
        // The second array is moved 4 bytes further when there is an offset, so the two don't
        // share an alignment: 4 gives 4 and 8. At 0 both stay on the boundary.
        return {{re, offset}, {im, offset ? offset + 4 : 0}};
    }
    static Bins numbers(const Arrays<T>& arrays) {
        std::vector<T> re = arrays[0].values(), im = arrays[1].values();
        Bins x(re.size());
        for (size_t i = 0; i < x.size(); i++) x[i] = {re[i], im[i]};
        return x;
    }
    static Arrays<T> spectrum(const Bins& x, int offset) { return signal(x, offset); }
    static Bins bins(const Arrays<T>& arrays, int) { return numbers(arrays); }
};

enum Format { CCS, Pack, Perm };
// Real data of n numbers, with bins 0 to n / 2 of the spectrum, since the rest are conjugates of
// these. The format decides only where the parts of a bin lie.
template <class Part, Format format> struct Reals {
    using T = Part;
    static constexpr bool real = true;
    static Arrays<T> signal(const Bins& x, int offset) {
        std::vector<T> y;
        for (Complex z : x) y.push_back(z.real());
        if (format == CCS) y.resize(x.size() / 2 * 2 + 2, 7);       // in place, the spectrum needs more room
        return {{y, offset}};
    }
    // For CCS this also returns the padding after the n numbers. Callers compare no further than
    // the expected length.
    static Bins numbers(const Arrays<T>& arrays) {
        std::vector<T> y = arrays[0].values();
        return Bins(y.begin(), y.end());
    }
    // Where the parts of bin k are, -1 for none.
    static std::pair<int, int> places(int k, int n) {
        // True for bin 0 and, with n even, for bin n / 2, whose imaginary part is 0 for real data.
        // Pack and Perm don't store that part. For n = 6, Pack holds re0, re1, im1, re2, im2, re3,
        // and Perm holds re0, re3, re1, im1, re2, im2. With n odd the two are the same.
        bool single = 2 * k % n == 0;
        if (format == CCS) return {2 * k, 2 * k + 1};
        if (k == 0) return {0, -1};
        if (format == Perm && n % 2 == 0) return single ? std::pair(1, -1) : std::pair(2 * k, 2 * k + 1);
        return {2 * k - 1, single ? -1 : 2 * k};
    }
    // Only CCS has a place for the parts that must be 0. They are filled with NaN, which would
    // spread into the result of an inverse that read them. A forward transform gets the same array
    // as its destination and must replace the NaN by 0, as bins() checks.
    static Arrays<T> spectrum(const Bins& x, int offset) {
        int n = x.size();
        std::vector<T> y(format == CCS ? n / 2 * 2 + 2 : n);
        for (int k = 0; k <= n / 2; k++) {
            auto [re, im] = places(k, n);
            y[re] = x[k].real();
            // What can't be but 0 isn't read.
            if (im >= 0) y[im] = 2 * k % n ? T(x[k].imag()) : std::numeric_limits<T>::quiet_NaN();
        }
        return {{y, offset}};
    }
    // Rebuilds all n bins so that they can be compared like those of complex data. Each stored bin
    // k also fills n - k with its conjugate: for n = 5, bin 1 fills 4 and bin 2 fills 3. The
    // remainder sends bin 0 to itself.
    static Bins bins(const Arrays<T>& arrays, int n) {
        std::vector<T> y = arrays[0].values();
        Bins x(n);
        for (int k = 0; k <= n / 2; k++) {
            auto [re, im] = places(k, n);
            x[k] = {y[re], im < 0 ? 0 : y[im]};
            // Where the imaginary part must be 0, it has to be exactly that. A small rounding
            // error isn't accepted.
            EXPECT_TRUE(2 * k % n != 0 || x[k].imag() == 0);
            x[(n - k) % n] = std::conj(x[k]);
        }
        return x;
    }
};

// The arrays hold single parts, so the pointers are cast to the library's complex type, which has
// the two parts side by side.
#define SIDE_BY_SIDE(code)                                                                                  \
    struct SideBySide##code : SideBySide<Zeq##code> {                                                       \
        SPEC(C_##code##c)                                                                                   \
        static ZeqStatus run(bool forward, Arrays<T>& src, Arrays<T>& dst, Zeq8u* spec, Zeq8u* work) {      \
            auto call = forward ? zeqsDFTFwd_CToC_##code##c : zeqsDFTInv_CToC_##code##c;                    \
            return call((Zeq##code##c*)src[0].data(), (Zeq##code##c*)dst[0].data(), spec, work);            \
        }                                                                                                   \
    };
// Real and imaginary parts go in as separate pointers, source pair first, then destination pair.
#define TWO_ARRAYS(code)                                                                                    \
    struct TwoArrays##code : TwoArrays<Zeq##code> {                                                         \
        SPEC(C_##code)                                                                                      \
        static ZeqStatus run(bool forward, Arrays<T>& src, Arrays<T>& dst, Zeq8u* spec, Zeq8u* work) {      \
            auto call = forward ? zeqsDFTFwd_CToC_##code : zeqsDFTInv_CToC_##code;                          \
            return call(src[0], src[1], dst[0], dst[1], spec, work);                                        \
        }                                                                                                   \
    };
// The format serves twice: as the template argument that fixes the layout, and as a piece of the
// function names, as in RToPack and PackToR.
#define REALS(format, code)                                                                                 \
    struct Real##format##code : Reals<Zeq##code, format> {                                                  \
        SPEC(R_##code)                                                                                      \
        static ZeqStatus run(bool forward, Arrays<T>& src, Arrays<T>& dst, Zeq8u* spec, Zeq8u* work) {      \
            auto call = forward ? zeqsDFTFwd_RTo##format##_##code : zeqsDFTInv_##format##ToR_##code;        \
            return call(src[0], dst[0], spec, work);                                                        \
        }                                                                                                   \
    };
// Ten kinds in all: two interleaved, two split, and three real formats in each of two precisions.
SIDE_BY_SIDE(32f) SIDE_BY_SIDE(64f)
TWO_ARRAYS(32f) TWO_ARRAYS(64f)
REALS(CCS, 32f) REALS(Pack, 32f) REALS(Perm, 32f)
REALS(CCS, 64f) REALS(Pack, 64f) REALS(Perm, 64f)

// A spec with blocks of exactly the reported sizes.
template <class Kind> struct Ready {
    Sizes sizes;
    Guarded<Zeq8u> spec{0}, work{0};

    // Besides the length, the flag that sets the scaling goes into the spec, so both must be given
    // to getSize and Init alike. The buffer for Init is freed on return, and later runs have only
    // the spec and the work buffer.
    Ready(int n, int flag, int offset = 0) {
        EXPECT_EQ(Kind::sizes(n, flag, sizes), ZEQ_OK);
        spec = Guarded<Zeq8u>(sizes.spec, offset), work = Guarded<Zeq8u>(sizes.work, offset);
        Guarded<Zeq8u> buffer(sizes.init, offset);
        EXPECT_EQ(Kind::init(n, flag, ZEQ_HINT_NONE, spec, sizes.init ? buffer.data() : nullptr), ZEQ_OK);
        EXPECT_TRUE(buffer.intact());
    }
    // T is deduced from the arrays and must be the kind's own. A kind that reported no work size
    // is given null.
    template <class T> ZeqStatus run(bool forward, Arrays<T>& src, Arrays<T>& dst) {
        return Kind::run(forward, src, dst, spec, sizes.work ? work.data() : nullptr);
    }
    bool intact() const { return spec.intact() && work.intact(); }
};

// Checks the surroundings of each array, which for split data means both.
template <class T> bool intact(const Arrays<T>& arrays) {
    for (auto& array : arrays)
        if (!array.intact()) return false;
    return true;
}

// ---- The transforms --------------------------------------------------------------------------------

// A few impulses: the spectrum is known for any length, and soon computed.
struct Signal {
    Bins x, bins;

    // Adds five impulses, some of which may fall on the same place, where they sum up. Seeding
    // with n gives the same signal for a length in every run, and the standard fixes what mt19937
    // returns.
    Signal(int n, bool real) : x(n), bins(n) {
        std::mt19937 random(n);
        Bins points = circle(n);
        for (int at : {1, 0, n - 1, int(random() % n), int(random() % n)}) {
            Complex z = {random() / 4294967296.0f - 0.5f, random() / 4294967296.0f - 0.5f};
            if (real) z = z.real();
            // The remainder matters for n = 1, where the impulse meant for place 1 has to land on
            // 0.
            x[at % n] += z;
            // `place` is at * k modulo n, kept up by addition so that no large product arises. An
            // impulse z at `at` adds z * exp(-2 pi i at k / n) to bin k, so the whole spectrum
            // costs about 5n steps instead of n * n.
            for (int k = 0, place = 0; k < n; k++, place = (place + at) % n) bins[k] += z * points[place];
        }
    }
};

// The size of the difference beside that of the numbers. It may grow with the logarithm of the length, not
// faster.
template <class T> void expectNear(const Bins& expected, long double scale, const Bins& actual) {
    // Sums over the expected numbers only, so padding behind the actual ones is left out. `scale`
    // applies to the expected side, since the exact spectrum is unscaled.
    long double size = 0, difference = 0;
    for (size_t i = 0; i < expected.size(); i++)
        size += std::norm(expected[i] * scale), difference += std::norm(expected[i] * scale - actual[i]);
    // The limit is 2 epsilon for 16 numbers and 4 epsilon for 1024.
    double largest = (log2(expected.size()) + 2) / 3 * std::numeric_limits<T>::epsilon();
    // A failure here leaves only this function, and the caller goes on with its other checks.
    ASSERT_LE(sqrtl(difference / size), largest);
}

// Both directions, out of place and in place, from the exact numbers of each side.
template <class Kind> void expectTransforms(int n, int flag, Placement at) {
    using T = typename Kind::T;
    // Takes the two members of Signal in the order in which they are declared.
    auto [x, bins] = Signal(n, Kind::real);
    SCOPED_TRACE(testing::Message() << n << " numbers, flag " << flag << ", offsets " << at.src << ", " << at.dst);
    Ready<Kind> ready(n, flag, at.src);
    for (bool forward : {true, false}) {
        // Flag 4 divides by the root of n in both directions, 1 divides the forward transform by
        // n, 2 the inverse, and 8 neither.
        long double scale = flag == 4 ? 1 / sqrtl(n) : flag == (forward ? 1 : 2) ? 1.0L / n : 1;
        // `before` keeps a copy of the input, to show further down that the out-of-place run
        // leaves its source as it was.
        auto src = forward ? Kind::signal(x, at.src) : Kind::spectrum(bins, at.src), before = src;
        auto dst = forward ? Kind::spectrum(bins, at.dst) : Kind::signal(x, at.dst);
        ASSERT_EQ(ready.run(forward, src, dst), ZEQ_OK);
        // An inverse without scaling returns n times the signal, hence scale * n. With flag 2 the
        // two cancel, and x itself is expected.
        if (forward) expectNear<T>(bins, scale, Kind::bins(dst, n));
        else expectNear<T>(x, scale * n, Kind::numbers(dst));
        // The bits are compared because a CCS spectrum contains NaN, which is unequal to itself
        // under ==.
        for (size_t i = 0; i < src.size(); i++) ASSERT_TRUE(sameBits(before[i].values(), src[i].values()));
        // The in-place run comes last, as it destroys the source. The other direction makes its
        // arrays anew.
        ASSERT_EQ(ready.run(forward, src, src), ZEQ_OK);
        for (size_t i = 0; i < src.size(); i++) {
            std::vector<T> expected = dst[i].values(), actual = src[i].values();
            // After a real inverse only the first n numbers are results. In CCS the array is
            // longer, and what follows is leftover spectrum in one case and padding in the other.
            size_t count = Kind::real && !forward ? n : std::min(expected.size(), actual.size());
            expected.resize(count), actual.resize(count);
            ASSERT_TRUE(sameBits(expected, actual)) << "in place";
        }
        ASSERT_TRUE(intact(src) && intact(dst) && ready.intact());
    }
}

template <class Kind> class DFT : public testing::Test {};
using Kinds = testing::Types<SideBySide32f, SideBySide64f, TwoArrays32f, TwoArrays64f, RealCCS32f, RealPack32f,
                             RealPerm32f, RealCCS64f, RealPack64f, RealPerm64f>;
// Each TYPED_TEST of this suite runs once for every kind in the list.
TYPED_TEST_SUITE(DFT, Kinds);

TYPED_TEST(DFT, FollowsTheDefinition) {
    // The flag goes round with the length: 1, 2, 3 and 4 give 2, 4, 8 and 1, so each flag meets 50
    // of the 200 lengths. The placements go round as well.
    for (int n = 1; n <= 200; n++)
        expectTransforms<TypeParam>(n, 1 << n % 4, tellingPlacements[n % tellingPlacements.size()]);
}

// These reach every way: small factors, even and odd, large ones, primes, and what is left of them. 484 and 2662 begin
// with a pass of radix 2, as 2 11 11.
TYPED_TEST(DFT, KeepsItsPrecisionWhenLong) {
    // Flag 8 leaves out the scaling. Lengths like 44100 are affordable because the exact spectrum
    // comes from a few impulses.
    for (int n : {289, 484, 578, 1000, 1009, 1018, 1920, 2205, 2662, 2809, 2816, 4400, 4410, 5959, 10007, 12167, 20014,
                  44100})
        expectTransforms<TypeParam>(n, 8, {0, 0});
}

// ---- Specs -----------------------------------------------------------------------------------------

struct Kind {
    ZeqStatus (ZEQCALL *getSize)(int, int, ZeqHint, int*, int*, int*);
    ZeqStatus (ZEQCALL *init)(int, int, ZeqHint, Zeq8u*, Zeq8u*);
    int longest;            // that is no power of two
};
#define KIND(code, longest) {zeqsDFTGetSize_##code, zeqsDFTInit_##code, longest}
// The size table below refers to these entries by index, so their order matters: 0 to 2 are 32-bit
// interleaved, split and real, 3 to 5 the same in 64 bits.
const Kind kinds[] = {KIND(C_32fc, (1 << 27) - 1), KIND(C_32f, (1 << 27) - 1), KIND(R_32f, (1 << 27) - 1),
                      KIND(C_64fc, (1 << 26) - 1), KIND(C_64f, (1 << 26) - 1), KIND(R_64f, (1 << 26) - 1)};

// Programs lay out memory by these sizes. Split data has those of interleaved data.
TEST(DFTSpec, ReportsExactSizes) {
    // Sizes are in bytes, for flag 8. A row with 0 for init or work belongs to a length that needs
    // no such buffer.
    const struct { int kind, length, spec, init, work; } rows[] = {
        {0, 1, 640, 0, 0},            {0, 16, 640, 0, 0},             {0, 17, 960, 256, 256},
        {0, 32, 832, 0, 0},           {1, 45, 1216, 448, 576},        {0, 60, 1344, 576, 704},
        {1, 101, 6784, 6848, 6528},   {0, 106, 6848, 6976, 6528},     {2, 45, 1216, 448, 576},
        {2, 60, 1216, 576, 448},      {2, 101, 6784, 6848, 6528},     {2, 106, 4736, 4096, 3456},
        {3, 17, 1088, 384, 384},      {3, 45, 1728, 832, 960},        {4, 60, 1856, 1024, 1152},
        {3, 101, 11712, 13376, 12672}, {4, 106, 3712, 1792, 3584}};
    for (auto& row : rows) {
        int spec, init, work;
        ASSERT_EQ(kinds[row.kind].getSize(row.length, 8, ZEQ_HINT_FAST, &spec, &init, &work), ZEQ_OK);
        EXPECT_EQ(spec, row.spec) << "kind " << row.kind << ", length " << row.length;
        EXPECT_EQ(init, row.init) << "kind " << row.kind << ", length " << row.length;
        EXPECT_EQ(work, row.work) << "kind " << row.kind << ", length " << row.length;
    }
}

// Wherever the block begins. The transform of one impulse tells that nothing was written over.
TEST(DFTSpec, StaysWithinItsBlock) {
    // The step grows with the length: every length up to 50, then 52, 54 and so on, which keeps
    // the number of Inits moderate up to 3000.
    for (const Kind& kind : kinds)
        for (int n = 17; n < 3000; n += 1 + n / 50) {
            int spec, init, work;
            ASSERT_EQ(kind.getSize(n, 8, ZEQ_HINT_NONE, &spec, &init, &work), ZEQ_OK);
            // An offset of 1 puts both blocks at an odd address, so whatever Init does to align
            // its tables has to fit in the reported size.
            Guarded<Zeq8u> block(spec, 1), buffer(init, 1);
            ASSERT_EQ(kind.init(n, 8, ZEQ_HINT_NONE, block, init ? buffer.data() : nullptr), ZEQ_OK);
            ASSERT_TRUE(block.intact() && buffer.intact()) << n;
        }
}

TEST(DFTSpec, ChecksItsArguments) {
    constexpr int many = INT_MAX;
    for (const Kind& kind : kinds) {
        // Pointers, then the length, then the flag, which leaves the sizes of the shortest transforms.
        int spec = 7, init = 7, work = 7;
        // Several arguments are wrong at once, so the status tells which is checked first. The
        // value 7 shows whether a refused call wrote to its outputs.
        EXPECT_EQ(kind.getSize(0, 3, 0, &spec, &init, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(kind.getSize(0, 3, 0, &spec, &init, &work), ZEQ_ERR_LENGTH);
        EXPECT_EQ(spec, 7);
        // INT_MAX is too long as well, but the bad flag is reported, and this time the outputs are
        // written.
        EXPECT_EQ(kind.getSize(many, 3, 0, &spec, &init, &work), ZEQ_ERR_FFT_FLAG);
        EXPECT_EQ(spec, 640);
        EXPECT_EQ(init + work, 0);

        // What is too long: powers of two for the FFT, other lengths as such, or by their sizes.
        EXPECT_EQ(kind.getSize(1 << 30, 8, 0, &spec, &init, &work), ZEQ_ERR_FFT_ORDER);
        // For 32 bits this is 2^27 + 1. The length between, 2^27, is a power of two and falls
        // under the other rule.
        EXPECT_EQ(kind.getSize(kind.longest + 2, 8, 0, &spec, &init, &work), ZEQ_ERR_LENGTH);
        // For 32 bits this is 2^26 + 29, which is below `longest`, so it is refused for its sizes
        // and not for the length as such.
        EXPECT_EQ(kind.getSize(kind.longest / 2 + 1 + 29, 8, 0, &spec, &init, &work), ZEQ_ERR_LENGTH);
        EXPECT_EQ(kind.getSize(10000000, 8, 0, &spec, &init, &work), ZEQ_OK);

        // A failed Init leaves no spec behind, even where there was one: its first word is 0.
        ASSERT_EQ(kind.getSize(1000, 8, 0, &spec, &init, &work), ZEQ_OK);
        Guarded<Zeq8u> block(spec), buffer(init);
        // A reference into the block, so it shows the first word as each Init leaves it.
        int& id = *(int*)block.data();
        EXPECT_EQ(kind.init(0, 3, 0, nullptr, nullptr), ZEQ_ERR_NULL);
        // The order of checks shows in the rows: longest + 2 is a length error even without a
        // buffer, while the length that fails by its sizes reports the missing buffer first and
        // its length only when there is one.
        const struct { int length, flag; Zeq8u* buffer; ZeqStatus status; } failures[] = {
            {16, 3, nullptr, ZEQ_ERR_FFT_FLAG},
            {2048, 8, nullptr, ZEQ_ERR_NULL},
            {1 << 30, 8, nullptr, ZEQ_ERR_FFT_ORDER},
            {kind.longest + 2, 8, nullptr, ZEQ_ERR_LENGTH},
            {kind.longest / 2 + 1 + 29, 8, nullptr, ZEQ_ERR_NULL},
            {kind.longest / 2 + 1 + 29, 8, buffer, ZEQ_ERR_LENGTH},
            {30, 8, nullptr, ZEQ_ERR_NULL}};
        for (auto& [length, flag, pInitBuffer, status] : failures) {
            // A good spec is made again before every failure. Otherwise the 0 left by the previous
            // row would hide an Init that fails without clearing the word.
            ASSERT_EQ(kind.init(1000, 8, 0, block, buffer), ZEQ_OK);
            EXPECT_NE(id, 0);
            EXPECT_EQ(kind.init(length, flag, 0, block, pInitBuffer), status) << length;
            EXPECT_EQ(id, 0) << length;
        }
        // 16 needs no buffer for Init, so null is accepted, and its spec fits in the block sized
        // for 1000.
        EXPECT_EQ(kind.init(16, 8, 0, block, nullptr), ZEQ_OK);
        EXPECT_NE(id, 0);
        // Unlike the failures above, a length of 0 is refused before the block is touched, so the
        // spec of 16 stays.
        EXPECT_EQ(kind.init(0, 3, 0, block, nullptr), ZEQ_ERR_LENGTH);
        EXPECT_NE(id, 0);
    }
}

// The spec comes before the data, and the data before the work buffer.
TYPED_TEST(DFT, ChecksItsArguments) {
    using T = typename TypeParam::T;
    Bins x = Signal(17, TypeParam::real).x;
    Arrays<T> data = TypeParam::signal(x, 0);
    Ready<TypeParam> ready(17, 8);
    // A spec of some other kind: interleaved 32f for the rest, and interleaved 64f for interleaved
    // 32f itself.
    Ready<std::conditional_t<std::is_same_v<TypeParam, SideBySide32f>, SideBySide64f, SideBySide32f>> wrong(17, 8);
    for (bool forward : {true, false}) {
        EXPECT_EQ(TypeParam::run(forward, data, data, nullptr, nullptr), ZEQ_ERR_NULL);
        EXPECT_EQ(TypeParam::run(forward, data, data, wrong.spec, nullptr), ZEQ_ERR_SPEC);
        // 17 needs a work buffer, so with a good spec and good data the missing buffer is what
        // remains to be refused.
        EXPECT_EQ(TypeParam::run(forward, data, data, ready.spec, nullptr), ZEQ_ERR_NULL);
    }
    // Made afresh from the same numbers, to show that none of the refused calls changed the data.
    Arrays<T> before = TypeParam::signal(x, 0);
    for (size_t i = 0; i < data.size(); i++) EXPECT_TRUE(sameBits(before[i].values(), data[i].values()));
}

TEST(DFT, NeedsAllItsArrays) {
    Zeq32f x[16] = {};
    Zeq32fc z[16] = {};
    // These lengths run without a work buffer, so null is fine there, and each refusal below comes
    // from the arrays or the spec.
    Ready<SideBySide32f> one(16, 8);
    Ready<TwoArrays32f> two(16, 8);
    Ready<RealCCS32f> real(14, 8);
    EXPECT_EQ(zeqsDFTFwd_CToC_32fc(nullptr, z, one.spec, nullptr), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsDFTInv_CToC_32fc(z, nullptr, one.spec, nullptr), ZEQ_ERR_NULL);
    // The spec belongs to split data and both arrays are null. The status shows that the spec is
    // judged first.
    EXPECT_EQ(zeqsDFTFwd_CToC_32fc(nullptr, nullptr, two.spec, nullptr), ZEQ_ERR_SPEC);
    EXPECT_EQ(zeqsDFTFwd_CToC_32f(x, nullptr, x, x, two.spec, nullptr), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsDFTInv_CToC_32f(x, x, x, nullptr, two.spec, nullptr), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsDFTFwd_RToPack_32f(nullptr, x, real.spec, nullptr), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsDFTInv_PermToR_32f(x, nullptr, real.spec, nullptr), ZEQ_ERR_NULL);
}

// The way in which split data may be transformed in place that interleaved data has not.
TEST(DFT, TakesCrossedArrays) {
    for (int n : {8, 17, 45, 64, 1000, 1018}) {
        // `crossed` holds the same signal with the arrays exchanged: imaginary parts first, real
        // parts second.
        Arrays<Zeq32f> src = TwoArrays32f::signal(Signal(n, false).x, 0), dst = src, crossed = {src[1], src[0]};
        Ready<TwoArrays32f> ready(n, 8);
        ASSERT_EQ(ready.run(true, src, dst), ZEQ_OK);
        Zeq8u* work = ready.sizes.work ? ready.work.data() : nullptr;
        // The real output goes over the imaginary input and the imaginary output over the real
        // input. A transform that finished one output before reading the other input would lose
        // data, and the result has to match the ordinary run bit for bit.
        ASSERT_EQ(zeqsDFTFwd_CToC_32f(crossed[1], crossed[0], crossed[0], crossed[1], ready.spec, work), ZEQ_OK);
        for (int i : {0, 1}) EXPECT_TRUE(sameBits(dst[i].values(), crossed[i].values())) << n;
    }
}

// ---- Hilbert ---------------------------------------------------------------------------------------

// Of a sum of waves: the sines of the same phase. Bins 0 and N/2 have none.
TEST(Hilbert, GivesTheAnalyticSignal) {
    for (int n : {1, 2, 3, 4, 16, 31, 60, 101, 256, 1000, 1018}) {
        int specSize, bufferSize;
        ASSERT_EQ(zeqsHilbertGetSize_32f32fc(n, ZEQ_HINT_NONE, &specSize, &bufferSize), ZEQ_OK);
        // Odd offsets for the spec and the buffer, so the function has to find its own alignment
        // within the reported sizes. The same buffer serves Init and the transforms.
        Guarded<Zeq8u> spec(specSize, 1), buffer(bufferSize, 3);
        ASSERT_EQ(zeqsHilbertInit_32f32fc(n, ZEQ_HINT_NONE, spec, buffer), ZEQ_OK);

        std::vector<Zeq32f> x(n), sines(n);
        // The highest bin strictly below n / 2: 1 for n = 3 or 4, 29 for n = 60. For n = 1 and 2
        // it is 0, and the signal has no wave.
        int bin = (n - 1) / 2;
        for (int i = 0; i < n; i++) {
            // The integer remainder keeps the angle within one turn, and the phase of 1 makes the
            // wave neither a pure cosine nor a pure sine.
            double angle = 2 * M_PI * (i * bin % n) / n + 1;
            // The constant is bin 0, and the alternating quarter, present only for even n, is bin
            // n / 2. Neither adds to the expected imaginary part.
            x[i] = 0.5 + (n % 2 ? 0 : i % 2 ? -0.25 : 0.25);
            if (bin) x[i] += cos(angle), sines[i] = sin(angle);
        }
        // Out of place, and with the source at the start of the destination.
        Guarded<Zeq32f> src(x, 4);
        Guarded<Zeq32fc> dst(n, 1), inPlace(n, 4);
        // The n real numbers fill the first half of the complex array, so the transform must not
        // overwrite numbers that it has yet to read.
        memcpy((void*)inPlace.data(), x.data(), n * sizeof(Zeq32f));
        ASSERT_EQ(zeqsHilbert_32f32fc(src, dst, spec, buffer), ZEQ_OK);
        ASSERT_EQ(zeqsHilbert_32f32fc((Zeq32f*)inPlace.data(), inPlace, spec, buffer), ZEQ_OK);
        std::vector<Zeq32fc> y = dst.values();
        for (int i = 0; i < n; i++) {
            // The real part of the result is the input itself, constant and alternating parts
            // included.
            ASSERT_NEAR(y[i].re, x[i], 2e-6) << i << " of " << n;
            ASSERT_NEAR(y[i].im, sines[i], 2e-6) << i << " of " << n;
        }
        EXPECT_TRUE(sameBits(y, inPlace.values()));
        EXPECT_TRUE(src.intact() && dst.intact() && inPlace.intact() && spec.intact() && buffer.intact());
    }
}

TEST(Hilbert, ChecksItsArguments) {
    int specSize = 7, bufferSize = 7;
    EXPECT_EQ(zeqsHilbertGetSize_32f32fc(0, 0, &specSize, nullptr), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsHilbertGetSize_32f32fc(0, 0, &specSize, &bufferSize), ZEQ_ERR_LENGTH);
    EXPECT_EQ(zeqsHilbertGetSize_32f32fc(1 << 29, 0, &specSize, &bufferSize), ZEQ_ERR_FFT_ORDER);
    // Two specs that an int can tell, but not their sum.
    for (int n : {3 << 25, 66796849, 33398065})
        EXPECT_EQ(zeqsHilbertGetSize_32f32fc(n, 0, &specSize, &bufferSize), ZEQ_ERR_LENGTH);
    // None of the refused calls above wrote to the sizes.
    EXPECT_EQ(specSize, 7);
    EXPECT_EQ(bufferSize, 7);

    // The sizes of the two specs and their buffers, at whatever address.
    ASSERT_EQ(zeqsHilbertGetSize_32f32fc(60, 0, &specSize, &bufferSize), ZEQ_OK);
    // 1344 and 1216 are the specs of the complex and the real transform of 60 numbers, as in the
    // table of sizes above.
    EXPECT_EQ(specSize, 1344 + 1216 + 48);
    // 704 is the largest of what those two need for Init and for work: 576, 704, 576 and 448. One
    // buffer serves them in turn.
    EXPECT_EQ(bufferSize, 704 + 16);

    Guarded<Zeq8u> spec(specSize), buffer(bufferSize);
    Zeq32f x[60] = {};
    Zeq32fc z[60] = {};
    // The length is 0 as well, but the null pointer is reported first.
    EXPECT_EQ(zeqsHilbertInit_32f32fc(0, 0, spec, nullptr), ZEQ_ERR_NULL);
    ASSERT_EQ(zeqsHilbertInit_32f32fc(60, 0, spec, buffer), ZEQ_OK);
    EXPECT_EQ(zeqsHilbert_32f32fc(nullptr, z, spec, buffer), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsHilbert_32f32fc(x, nullptr, spec, buffer), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsHilbert_32f32fc(x, z, nullptr, buffer), ZEQ_ERR_NULL);
    EXPECT_EQ(zeqsHilbert_32f32fc(x, z, spec, nullptr), ZEQ_ERR_NULL);
    // The order counts: 0 is refused without harm to the spec, so the transform still runs. The
    // other two leave it unusable, and 0 after them would find no good spec.
    for (int n : {0, 1 << 29, 3 << 25}) {
        EXPECT_LT(zeqsHilbertInit_32f32fc(n, 0, spec, buffer), 0);
        EXPECT_EQ(zeqsHilbert_32f32fc(x, z, spec, buffer), n ? ZEQ_ERR_SPEC : ZEQ_OK);
    }
}

}  // namespace
