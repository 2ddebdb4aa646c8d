// The small transforms, through their tables.
#include "transform/codelets/tables.h"

#include <math.h>

#include <complex>

#include "support.h"

using namespace zeq;
using Exact = std::complex<long double>;

static std::vector<Exact> transformed(const std::vector<Exact>& x, Direction d) {
    int n = x.size();
    std::vector<Exact> y(n);
    for (int k = 0; k < n; k++)
        for (int i = 0; i < n; i++)
            y[k] += x[i] * std::polar(1.0L, (d == forward ? -2 : 2) * M_PIl * (i * k % n) / n);
    return y;
}

// One member of the tables. Its data are plain numbers: all real parts and then all imaginary ones,
// pairs of both, or, in `real`, samples on one side and a spectrum in the Perm order on the other.
template <Numbers kind, class T, Direction d> struct Member {
    int n, scaled;
    int size() const { return kind == Numbers::real ? n : 2 * n; }

    void run(const T* src, T* dst, T s) const {
        auto rows = n <= 16 ? CodeletTableByLength<kind, T, d>::row[scaled] + n - 1
                            : CodeletTableByOrder<kind, T, d>::row[scaled] + 5;
        if constexpr (kind == Numbers::split) (*rows)(src, src + n, dst, dst + n, s);
        else if constexpr (kind == Numbers::real) (*rows)(src, dst, 2 - n % 2, 1, s);
        else (*rows)(src, dst, s);
    }
    std::vector<T> run(const std::vector<T>& x, T s = 1) const {
        std::vector<T> y(size());
        run(x.data(), y.data(), s);
        return y;
    }

    // The data as complex numbers, on either side.
    std::vector<Exact> read(const std::vector<T>& x, bool spectrum) const {
        std::vector<Exact> z(n);
        for (int k = 0; k < n; k++) {
            if (kind == Numbers::split) z[k] = Exact(x[k], x[n + k]);
            else if (kind == Numbers::interleaved) z[k] = Exact(x[2 * k], x[2 * k + 1]);
            else if (!spectrum || k == 0) z[k] = x[k];
            else if (2 * k == n) z[k] = x[1];
            else if (2 * k < n) z[k] = Exact(x[2 * k - n % 2], x[2 * k - n % 2 + 1]);
            else z[k] = conj(z[n - k]);
        }
        return z;
    }
};

// test(member) for every kind, precision and direction of the lengths 1 to 16 and 32.
template <class Test> void forAll(Test test) {
    auto lengths = [&]<Numbers kind, class T, Direction d>(Member<kind, T, d> member) {
        for (int n = 1; n <= 32; n += n == 16 ? 16 : 1)
            for (int scaled : {0, 1}) {
                SCOPED_TRACE(testing::Message() << "kind " << (int)kind << ", direction " << d << ", "
                                                << sizeof(T) << " bytes, length " << n << ", " << scaled);
                member.n = n, member.scaled = scaled;
                test(member);
            }
    };
    auto both = [&]<Numbers kind, class T>(std::integral_constant<Numbers, kind>, T) {
        lengths(Member<kind, T, forward>{});
        lengths(Member<kind, T, inverse>{});
    };
    auto types = [&](auto kind) { both(kind, 0.0f), both(kind, 0.0); };
    types(std::integral_constant<Numbers, Numbers::split>{});
    types(std::integral_constant<Numbers, Numbers::interleaved>{});
    types(std::integral_constant<Numbers, Numbers::real>{});
}

template <class T> std::vector<T> randomNumbers(int count) {
    std::mt19937 random(1);
    std::vector<T> x(count);
    for (T& v : x) v = std::uniform_real_distribution<T>(-1, 1)(random);
    return x;
}

TEST(Codelets, MatchTheDefinition) {
    forAll([]<Numbers kind, class T, Direction d>(Member<kind, T, d> codelet) {
        std::vector<T> x = randomNumbers<T>(codelet.size());
        T s = codelet.scaled ? T(0.37) : T(1);
        std::vector<Exact> y = codelet.read(codelet.run(x, s), d == forward);
        std::vector<Exact> exact = transformed(codelet.read(x, d == inverse), d);
        long double error = 0, power = 0;
        for (int k = 0; k < codelet.n; k++) {
            error += norm(y[k] - exact[k] * (long double)s);
            power += norm(exact[k] * (long double)s);
        }
        EXPECT_LT(sqrtl(error / power), std::numeric_limits<T>::epsilon());
    });
}

TEST(Codelets, WorkAnywhereAndInPlace) {
    forAll([]<Numbers kind, class T, Direction d>(Member<kind, T, d> codelet) {
        std::vector<T> x = randomNumbers<T>(codelet.size()), expected = codelet.run(x, T(0.37));
        for (Placement at : tellingPlacements) {
            Guarded<T> src(x, at.src), dst(codelet.size(), at.dst);
            codelet.run(src, dst, T(0.37));
            EXPECT_TRUE(sameBits(expected, dst.values()));
            EXPECT_TRUE(dst.intact());
            codelet.run(src, src, T(0.37));
            EXPECT_TRUE(sameBits(expected, src.values())) << "in place";
            EXPECT_TRUE(src.intact()) << "in place";
        }
    });
}

// A scale of 1 changes no bit. Only the lengths 10, 14 and 15 add in another order when scaled, unless
// the parts lie side by side.
TEST(Codelets, ScaleByOneExactly) {
    forAll([]<Numbers kind, class T, Direction d>(Member<kind, T, d> codelet) {
        int n = codelet.n;
        if (!codelet.scaled || (kind != Numbers::interleaved && (n == 10 || n == 14 || n == 15))) return;
        std::vector<T> x = randomNumbers<T>(codelet.size());
        EXPECT_TRUE(sameBits(Member<kind, T, d>{n, 0}.run(x), codelet.run(x)));
    });
}

// Results stay the same to the last bit, whatever compiler made them: here all of them become one number.
TEST(Codelets, KeepTheirBits) {
    Zeq32u bits = 0;
    forAll([&]<Numbers kind, class T, Direction d>(Member<kind, T, d> codelet) {
        std::vector<T> x(codelet.size());
        Zeq32u random = codelet.n;
        for (T& v : x) random = random * 1664525 + 1013904223, v = T((Zeq32s)random) / 3;
        for (T y : codelet.run(x, T(0.37))) {
            Zeq32u part[sizeof(T) / 4];
            memcpy(part, &y, sizeof y);
            for (Zeq32u p : part) bits = bits * 1664525 + p;
        }
    });
    EXPECT_EQ(bits, 2654132792u);
}

// Bins that cancel are zeros, not rests of rounding; in complex data, positive ones.
TEST(Codelets, CancelExactly) {
    forAll([]<Numbers kind, class T, Direction d>(Member<kind, T, d> codelet) {
        int n = codelet.n;
        if ((n & (n - 1)) != 0 || (kind == Numbers::real && d == inverse)) return;
        std::vector<T> ones(codelet.size(), 1), expected(codelet.size(), 0);
        expected[0] = n;
        if (kind != Numbers::real) expected[kind == Numbers::split ? n : 1] = n;
        if (kind == Numbers::real) EXPECT_EQ(expected, codelet.run(ones));
        else EXPECT_TRUE(sameBits(expected, codelet.run(ones)));
    });
}

// One point without a scale is a copy, whatever its bits.
TEST(Codelets, CopyOnePoint) {
    forAll([]<Numbers kind, class T, Direction d>(Member<kind, T, d> codelet) {
        if (codelet.n != 1 || codelet.scaled) return;
        for (unsigned seed = 1; seed < 100; seed++) {
            std::vector<T> x = randomBits<T>(codelet.size(), seed);
            reinterpret_cast<unsigned char*>(x.data())[sizeof(T) - 1] = 0x7F;   // a NaN of some kind
            reinterpret_cast<unsigned char*>(x.data())[sizeof(T) - 2] = 0xF0 | seed % 8;
            EXPECT_TRUE(sameBits(x, codelet.run(x)));
        }
    });
}
