// Quotients of floating-point numbers. Of two vectors, the first holds the divisors.
#include <math.h>

#include "blocks/cast.h"
#include "blocks/forms.h"
#include "blocks/lanes.h"
#include "blocks/map.h"
#include "blocks/parts.h"

namespace {

using namespace zeq;

// ---- Real numbers ------------------------------------------------------------------------------

// n / d. A zero divisor, whatever its sign, gives an infinity with the sign of n, or a NaN for 0.
template <class T> ZEQ_INLINE Vec<T> realQuotient(Vec<T> n, Vec<T> d, bool* metZero) {
    auto zero = d == 0;
    if (any(zero)) [[unlikely]] {
        *metZero = true;
        Vec<T> infinite = withSignOf(n, splat(T(INFINITY))), undefined = splat(T(NAN));
        Vec<T> divisor = zero ? splat(T(1)) : d;
        __asm__("" : "+x"(divisor));    // or clang divides by zero after all, which raises an exception
        return zero ? (((n == 0) | (n != n)) ? undefined : infinite) : n / divisor;
    }
    return n / d;
}

// Never inlined, so that the loop over blocks of eight, below, has the registers to itself.
template <class T>
__attribute__((noinline)) ZeqStatus divideReal(const T* divisors, const T* dividends, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, divisors, dividends, dst);
    bool metZero = false;
    map(dst, len, [&](auto d, auto n) { return realQuotient<T>(n, d, &metZero); }, divisors, dividends);
    return metZero ? ZEQ_WARN_DIVISION_BY_ZERO : ZEQ_OK;
}

// Eight doubles take one division of two lanes: the reciprocal of the product of four divisors, times
// three of them, is that of the fourth. The quotient is then rounded to a multiple of four units in the
// last place, halves away from zero. False where a number is too large or too small for that, or zero.
ZEQ_INLINE bool divideEight(const Zeq64f* d, const Zeq64f* n, Zeq64f* dst) {
    auto upper = [](const Zeq64f* p) {
        return (__m128i)_mm_shuffle_ps((__m128)load(p), (__m128)load(p + 2), 0xDD);
    };
    // Divisors from 2^-127 to 2^129 have exponents of which these three bits are 0 after the subtraction.
    // The product of any four has a reciprocal, and that has all its digits.
    __m128i from = _mm_set1_epi32(896 << 20), exponentBits = _mm_set1_epi32(0x70000000);
    __m128i beyond = (_mm_sub_epi32(upper(d), from) | _mm_sub_epi32(upper(d + 4), from)) & exponentBits;
    // Dividends below 2^513, signs shifted out.
    __m128i greatest = _mm_max_epu32(_mm_slli_epi32(upper(n), 1), _mm_slli_epi32(upper(n + 4), 1));
    beyond |= _mm_subs_epu16(greatest, _mm_set1_epi32(0xBFFFFFFF));
    if (!_mm_testz_si128(beyond, beyond)) return false;

    Vec<Zeq64f> d0 = load(d), d2 = load(d + 2), d4 = load(d + 4), d6 = load(d + 6);
    Vec<Zeq64f> d04 = d0 * d4, d26 = d2 * d6, inverse = 1 / (d04 * d26);
    Vec<Zeq64f> inverse04 = d26 * inverse, inverse26 = d04 * inverse;
    auto quotients = [=](int i, Vec<Zeq64f> reciprocal) {
        store(dst + i, (Vec<Zeq64f>)(((Vec<Zeq64s>)(load(n + i) * reciprocal) + 2) & ~3));
    };
    quotients(0, d4 * inverse04), quotients(2, d6 * inverse26);
    quotients(4, d0 * inverse04), quotients(6, d2 * inverse26);
    return true;
}

// Blocks of eight start at the first 16-byte boundary; what is left over gets true quotients.
ZeqStatus divideDoubles(const Zeq64f* divisors, const Zeq64f* dividends, Zeq64f* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, divisors, dividends, dst);
    ZeqStatus status = ZEQ_OK;
    auto exactly = [&](int from, int count) {
        if (count > 0) status |= divideReal(divisors + from, dividends + from, dst + from, count);
    };
    int start = (uintptr_t)dst >> 3 & 1, i = start;
    exactly(0, start);
    for (; i <= len - 8; i += 8)
        if (!divideEight(divisors + i, dividends + i, dst + i)) exactly(i, 8);
    exactly(i, len - i);
    return status;
}

ZeqStatus divideReversed(const Zeq32f* src, Zeq32f val, Zeq32f* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    bool metZero = false;
    map(dst, len, [&, n = splat(val)](auto d) { return realQuotient<Zeq32f>(n, d, &metZero); }, src);
    return metZero ? ZEQ_WARN_DIVISION_BY_ZERO : ZEQ_OK;
}

// Multiplies by the rounded reciprocal, unless that is beyond the type: infinite, or the highest number where the
// caller rounds towards zero. 1 and 0 are `multiply`'s own cases.
template <auto multiply, class T> ZeqStatus divideRealBy(const T* src, T val, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    ZEQ_REQUIRE(val != 0, ZEQ_ERR_ZERO_DIVISOR);
    T reciprocal = 1 / val;
    if (reciprocal == 1 || reciprocal == 0) [[unlikely]] return multiply(src, reciprocal, dst, len);
    if (fabs(reciprocal) < highest<T>) map(dst, len, [r = splat(reciprocal)](auto n) { return n * r; }, src);
    else map(dst, len, [d = splat(val)](auto n) { return n / d; }, src);
    return ZEQ_OK;
}

// ---- Complex numbers ---------------------------------------------------------------------------

// n / d, whatever the size of their squares: both come in between 1 and 2 by a power of two. What is finite
// over what is not, is 0.
template <class C> __attribute__((noinline)) C wideQuotient(C n, C d) {
    using T = Part<C>;
    auto exponentOf = [](C z) {
        return (int)(bits<Zeq64u>(std::max<Zeq64f>(fabs(z.re), fabs(z.im))) >> 52) - 1023;
    };
    const int up = exponentOf(n), down = exponentOf(d);
    Vec<Zeq64f> x = ScaledBy<Zeq64f>(up)(Vec<Zeq64f>{n.re, n.im});
    Vec<Zeq64f> y = ScaledBy<Zeq64f>(down)(Vec<Zeq64f>{d.re, d.im});
    Vec<Zeq64f> size = y * y + swapParts(y * y);
    if (isinf(size[0]) && isfinite(n.re) && isfinite(n.im)) return {0, 0};
    Vec<Zeq64f> quotient = ScaledBy<Zeq64f>(down - up)(timesConjugate(x, y) / size);
    return {T(quotient[0]), T(quotient[1])};
}

// Products and quotients of numbers between 2^-limit and 2^limit are exact to their last digits.
template <class T> constexpr int limit = sizeof(T) == 4 ? 60 : 500;

// True where every `size`, and the greater part of every re + im * i, lies between them. Of a double, the
// upper half decides.
template <class T> ZEQ_INLINE bool ordinary(Vec<T> size, Vec<T> re, Vec<T> im) {
    constexpr bool single = sizeof(T) == 4;
    constexpr int one = single ? 127 << 23 : 1023 << 20, range = limit<T> << (single ? 23 : 20);
    // Moved so that the least of these numbers is the lowest integer, one comparison tells.
    __m128i toLowest = _mm_set1_epi32(int((1u << 31) - (one - range)));
    __m128i last = _mm_set1_epi32(lowest<Zeq32s> + 2 * range);
    __asm__("" : "+x"(last));       // or the compiler takes two steps for the comparison
    __m128i noSign = _mm_set1_epi32(highest<Zeq32s>);
    __m128i greater = _mm_max_epi32((__m128i)re & noSign, (__m128i)im & noSign);
    __m128i moved = _mm_max_epi32(_mm_add_epi32((__m128i)size, toLowest), _mm_add_epi32(greater, toLowest));
    __m128i beyond = _mm_cmpgt_epi32(moved, last);
    return (single ? _mm_movemask_ps((__m128)beyond) : _mm_movemask_pd((__m128d)beyond)) == 0;
}

// A step with elements that are not ordinary. Each comes out as it would beside any others.
template <class C, int N, class T>
__attribute__((noinline)) Group<C, N> oneByOne(Group<C, N> divisor, Group<C, N> dividend, bool* metZero) {
    C ds[N], ns[N];
    storeGroup<N>(ds, divisor), storeGroup<N>(ns, dividend);
    for (int i = 0; i < N; i++) {
        C d = ds[i], n = ns[i];
        Vec<T> size = splat(d.re * d.re + d.im * d.im);
        T re = d.re * n.re + d.im * n.im, im = d.re * n.im - d.im * n.re;
        if (ordinary<T>(size, splat(re), splat(im))) ns[i] = {re * (1 / size[0]), im * (1 / size[0])};
        else if (size[0] != 0) ns[i] = wideQuotient(n, d);
        else ns[i] = {T(NAN), T(NAN)}, *metZero = true;
    }
    return loadGroup<N>(ns);
}

// A step of quotients, where `others` gives those of elements that are not ordinary.
template <int N, class C, class Others>
ZEQ_INLINE Group<C, N> quotients(const Group<C, N>& divisor, const Group<C, N>& dividend, Others others) {
    using T = Part<C>;
    auto d = split(divisor), n = split(dividend);
    Vec<T> size = d.re * d.re + d.im * d.im;
    Vec<T> re = d.re * n.re + d.im * n.im, im = d.re * n.im - d.im * n.re;
    if (!__builtin_expect(ordinary<T>(size, re, im), 1)) return others();
    Vec<T> inverse = 1 / size;
    return join(re * inverse, im * inverse);
}

template <class C> ZeqStatus divideComplex(const C* divisors, const C* dividends, C* dst, int len) {
    using T = Part<C>;
    ZEQ_REQUIRE_VECTORS(len, divisors, dividends, dst);
    constexpr int N = 2 * lanes<C>;
    bool metZero = false;
    int i = 0;
    // Elements that are not ordinary are read again: there are no registers to keep them all the while.
    for (; i <= len - N; i += N) {
        auto d = divisors + i, n = dividends + i;
        storeGroup<N>(dst + i, quotients<N, C>(loadGroup<N>(d), loadGroup<N>(n), [&] {
            return oneByOne<C, N, T>(loadGroup<N>(d), loadGroup<N>(n), &metZero);
        }));
    }
    if (i < len) mapBy<N>(dst + i, len - i, [&](const auto& d, const auto& n) {
        return quotients<N, C>(d, n, [&] { return oneByOne<C, N, T>(d, n, &metZero); });
    }, divisors + i, dividends + i);
    return metZero ? ZEQ_WARN_DIVISION_BY_ZERO : ZEQ_OK;
}

// Multiplies by the conjugate over the squared magnitude.
template <auto multiply, class C> ZeqStatus divideComplexBy(const C* src, C val, C* dst, int len) {
    using T = Part<C>;
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    T size = val.re * val.re + val.im * val.im;
    ZEQ_REQUIRE(size != 0, ZEQ_ERR_ZERO_DIVISOR);
    T inverse = 1 / size, most = powerOfTwo<T>(limit<T>)[0];
    C reciprocal = {val.re * inverse, -(val.im * inverse)};
    if (!(size >= 1 / most && size <= most)) reciprocal = wideQuotient(C{1, 0}, val);
    return multiply(src, reciprocal, dst, len);
}

}  // namespace

ZEQ_BINARY(zeqsDiv_32f, Zeq32f, divideReal)
ZEQ_BINARY(zeqsDiv_64f, Zeq64f, divideDoubles)
ZEQ_BINARY(zeqsDiv_32fc, Zeq32fc, divideComplex)
ZEQ_BINARY(zeqsDiv_64fc, Zeq64fc, divideComplex)

ZEQ_CONSTANT(zeqsDivC_32f, Zeq32f, divideRealBy<zeqsMulC_32f>)
ZEQ_CONSTANT(zeqsDivC_64f, Zeq64f, divideRealBy<zeqsMulC_64f>)
ZEQ_CONSTANT(zeqsDivC_32fc, Zeq32fc, divideComplexBy<zeqsMulC_32fc>)
ZEQ_CONSTANT(zeqsDivC_64fc, Zeq64fc, divideComplexBy<zeqsMulC_64fc>)

ZEQ_CONSTANT(zeqsDivCRev_32f, Zeq32f, divideReversed)
