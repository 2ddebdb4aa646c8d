// Fourier transforms of any length: of complex data, side by side in one array and split into two, and of real data
// with half its spectrum in three formats.
#include <math.h>

#include <complex>

#include "support.h"

namespace {

using Complex = std::complex<long double>;
using Bins = std::vector<Complex>;

// exp(-2 pi i k / n) for all k.
Bins circle(int n) {
    Bins points(n);
    for (int k = 0; k < n; k++) points[k] = std::polar(1.0L, -2 * M_PIl * k / n);
    return points;
}

// The sizes of a kind of spec, its Init, and what it has in common with others for the tests: arrays for the data on
// each side, made from complex numbers and read as such.
struct Sizes { int spec = 0, init = 0, work = 0; };

template <class T> using Arrays = std::vector<Guarded<T>>;

#define SPEC(kind)                                                                          \
    static ZeqStatus sizes(int n, int flag, Sizes& s) {                                     \
        return zeqsDFTGetSize_##kind(n, flag, ZEQ_HINT_NONE, &s.spec, &s.init, &s.work);    \
    }                                                                                       \
    static constexpr auto init = zeqsDFTInit_##kind;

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
    static Bins bins(const Arrays<T>& arrays, int) { return numbers(arrays); }
};

template <class Part> struct TwoArrays {
    using T = Part;
    static constexpr bool real = false;
    static Arrays<T> signal(const Bins& x, int offset) {
        std::vector<T> re, im;
        for (Complex z : x) re.push_back(z.real()), im.push_back(z.imag());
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
template <class Part, Format format> struct Reals {
    using T = Part;
    static constexpr bool real = true;
    static Arrays<T> signal(const Bins& x, int offset) {
        std::vector<T> y;
        for (Complex z : x) y.push_back(z.real());
        if (format == CCS) y.resize(x.size() / 2 * 2 + 2, 7);       // in place, the spectrum needs more room
        return {{y, offset}};
    }
    static Bins numbers(const Arrays<T>& arrays) {
        std::vector<T> y = arrays[0].values();
        return Bins(y.begin(), y.end());
    }
    // Where the parts of bin k are, -1 for none.
    static std::pair<int, int> places(int k, int n) {
        bool single = 2 * k % n == 0;
        if (format == CCS) return {2 * k, 2 * k + 1};
        if (k == 0) return {0, -1};
        if (format == Perm && n % 2 == 0) return single ? std::pair(1, -1) : std::pair(2 * k, 2 * k + 1);
        return {2 * k - 1, single ? -1 : 2 * k};
    }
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
    static Bins bins(const Arrays<T>& arrays, int n) {
        std::vector<T> y = arrays[0].values();
        Bins x(n);
        for (int k = 0; k <= n / 2; k++) {
            auto [re, im] = places(k, n);
            x[k] = {y[re], im < 0 ? 0 : y[im]};
            EXPECT_TRUE(2 * k % n != 0 || x[k].imag() == 0);
            x[(n - k) % n] = std::conj(x[k]);
        }
        return x;
    }
};

#define SIDE_BY_SIDE(code)                                                                                  \
    struct SideBySide##code : SideBySide<Zeq##code> {                                                       \
        SPEC(C_##code##c)                                                                                   \
        static ZeqStatus run(bool forward, Arrays<T>& src, Arrays<T>& dst, Zeq8u* spec, Zeq8u* work) {      \
            auto call = forward ? zeqsDFTFwd_CToC_##code##c : zeqsDFTInv_CToC_##code##c;                    \
            return call((Zeq##code##c*)src[0].data(), (Zeq##code##c*)dst[0].data(), spec, work);            \
        }                                                                                                   \
    };
#define TWO_ARRAYS(code)                                                                                    \
    struct TwoArrays##code : TwoArrays<Zeq##code> {                                                         \
        SPEC(C_##code)                                                                                      \
        static ZeqStatus run(bool forward, Arrays<T>& src, Arrays<T>& dst, Zeq8u* spec, Zeq8u* work) {      \
            auto call = forward ? zeqsDFTFwd_CToC_##code : zeqsDFTInv_CToC_##code;                          \
            return call(src[0], src[1], dst[0], dst[1], spec, work);                                        \
        }                                                                                                   \
    };
#define REALS(format, code)                                                                                 \
    struct Real##format##code : Reals<Zeq##code, format> {                                                  \
        SPEC(R_##code)                                                                                      \
        static ZeqStatus run(bool forward, Arrays<T>& src, Arrays<T>& dst, Zeq8u* spec, Zeq8u* work) {      \
            auto call = forward ? zeqsDFTFwd_RTo##format##_##code : zeqsDFTInv_##format##ToR_##code;        \
            return call(src[0], dst[0], spec, work);                                                        \
        }                                                                                                   \
    };
SIDE_BY_SIDE(32f) SIDE_BY_SIDE(64f)
TWO_ARRAYS(32f) TWO_ARRAYS(64f)
REALS(CCS, 32f) REALS(Pack, 32f) REALS(Perm, 32f)
REALS(CCS, 64f) REALS(Pack, 64f) REALS(Perm, 64f)

// A spec with blocks of exactly the reported sizes.
template <class Kind> struct Ready {
    Sizes sizes;
    Guarded<Zeq8u> spec{0}, work{0};

    Ready(int n, int flag, int offset = 0) {
        EXPECT_EQ(Kind::sizes(n, flag, sizes), ZEQ_OK);
        spec = Guarded<Zeq8u>(sizes.spec, offset), work = Guarded<Zeq8u>(sizes.work, offset);
        Guarded<Zeq8u> buffer(sizes.init, offset);
        EXPECT_EQ(Kind::init(n, flag, ZEQ_HINT_NONE, spec, sizes.init ? buffer.data() : nullptr), ZEQ_OK);
        EXPECT_TRUE(buffer.intact());
    }
    template <class T> ZeqStatus run(bool forward, Arrays<T>& src, Arrays<T>& dst) {
        return Kind::run(forward, src, dst, spec, sizes.work ? work.data() : nullptr);
    }
    bool intact() const { return spec.intact() && work.intact(); }
};

template <class T> bool intact(const Arrays<T>& arrays) {
    for (auto& array : arrays)
        if (!array.intact()) return false;
    return true;
}

// ---- The transforms --------------------------------------------------------------------------------

template <class Kind> Bins noise(int n) {
    std::mt19937 random(n);
    Bins x(n);
    for (Complex& z : x) {
        z = {random() / 4294967296.0f - 0.5f, random() / 4294967296.0f - 0.5f};
        if (Kind::real) z = z.real();
    }
    return x;
}

// The size of the difference beside that of the numbers. It may grow with the logarithm of the length, not faster.
template <class T> void expectNear(const Bins& expected, long double scale, const Bins& actual) {
    long double size = 0, difference = 0;
    for (size_t i = 0; i < expected.size(); i++)
        size += std::norm(expected[i] * scale), difference += std::norm(expected[i] * scale - actual[i]);
    double largest = (log2(expected.size()) + 2) / 3 * std::numeric_limits<T>::epsilon();
    ASSERT_LE(sqrtl(difference / size), largest);
}

// Both directions, out of place and in place, from the exact numbers of each side.
template <class Kind> void expectTransforms(const Bins& x, const Bins& bins, int flag, Placement at) {
    using T = typename Kind::T;
    int n = x.size();
    SCOPED_TRACE(testing::Message() << n << " numbers, flag " << flag << ", offsets " << at.src << ", " << at.dst);
    Ready<Kind> ready(n, flag, at.src);
    for (bool forward : {true, false}) {
        long double scale = flag == 4 ? 1 / sqrtl(n) : flag == (forward ? 1 : 2) ? 1.0L / n : 1;
        auto src = forward ? Kind::signal(x, at.src) : Kind::spectrum(bins, at.src), before = src;
        auto dst = forward ? Kind::spectrum(bins, at.dst) : Kind::signal(x, at.dst);
        ASSERT_EQ(ready.run(forward, src, dst), ZEQ_OK);
        if (forward) expectNear<T>(bins, scale, Kind::bins(dst, n));
        else expectNear<T>(x, scale * n, Kind::numbers(dst));
        for (size_t i = 0; i < src.size(); i++) ASSERT_TRUE(sameBits(before[i].values(), src[i].values()));
        ASSERT_EQ(ready.run(forward, src, src), ZEQ_OK);
        for (size_t i = 0; i < src.size(); i++) {
            std::vector<T> expected = dst[i].values(), actual = src[i].values();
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
TYPED_TEST_SUITE(DFT, Kinds);

TYPED_TEST(DFT, FollowsTheDefinition) {
    for (int n = 1; n <= 200; n++) {
        Bins x = noise<TypeParam>(n), bins(n), points = circle(n);
        for (int k = 0; k < n; k++)
            for (int i = 0; i < n; i++) bins[k] += x[i] * points[i * k % n];
        Placement at = tellingPlacements[n % tellingPlacements.size()];
        expectTransforms<TypeParam>(x, bins, 1 << n % 4, at);
    }
}

// Three impulses have a spectrum that is known for any length. The lengths reach every way: small factors, even and odd,
// large ones, primes, and what is left of them.
TYPED_TEST(DFT, KeepsItsPrecisionWhenLong) {
    for (int n : {289, 323, 1000, 1009, 1018, 1920, 2205, 2809, 3375, 4410, 5959, 10007, 12167, 20014, 44100, 100003}) {
        Bins x(n), bins(n), points = circle(n);
        const struct { int at; Complex z; } impulses[] = {{1, 0.5}, {n / 3, {0.25, 0.75}}, {n - 2, {-0.5, 0.25}}};
        for (auto [at, z] : impulses) {
            if (TypeParam::real) z = z.real();
            x[at] = z;
            for (long long k = 0; k < n; k++) bins[k] += z * points[k * at % n];
        }
        expectTransforms<TypeParam>(x, bins, 8, {0, 0});
    }
}

// ---- Specs -----------------------------------------------------------------------------------------

struct Kind {
    ZeqStatus ZEQCALL (*getSize)(int, int, ZeqHint, int*, int*, int*);
    ZeqStatus ZEQCALL (*init)(int, int, ZeqHint, Zeq8u*, Zeq8u*);
    int longest;            // that is no power of two
};
#define KIND(code, longest) {zeqsDFTGetSize_##code, zeqsDFTInit_##code, longest}
const Kind kinds[] = {KIND(C_32fc, (1 << 27) - 1), KIND(C_32f, (1 << 27) - 1), KIND(R_32f, (1 << 27) - 1),
                      KIND(C_64fc, (1 << 26) - 1), KIND(C_64f, (1 << 26) - 1), KIND(R_64f, (1 << 26) - 1)};

// Programs lay out memory by these sizes. Split data has those of interleaved data.
TEST(DFTSpec, ReportsExactSizes) {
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
}  // namespace
