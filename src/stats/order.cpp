// The binary order of the largest magnitude: the bits that it takes, or for floats the power of two above it.
#include <bit>

#include "blocks/fpenv.h"
#include "stats/extrema.h"

namespace {

using namespace zeq;

template <class T> ZeqStatus maxOrder(const T* src, int len, int* order) {
    ZEQ_REQUIRE(isLength(len, src), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(notNull(src, order), ZEQ_ERR_NULL);
    using U = std::make_unsigned_t<T>;
    auto either = [](auto a, auto b) { return a | b; };
    U bits = across(fold<lanes<T>>(len, Vec<U>{}, [](Vec<U> bits, auto x) {
        return bits | (Vec<U>)(sizeof(T) == 2 ? _mm_abs_epi16((__m128i)x) : _mm_abs_epi32((__m128i)x));
    }, either, src), either);
    put(order, (int)std::bit_width(bits));
    return ZEQ_OK;
}

// ---- Floats, as integers: the order of magnitudes is that of their upper words -----------------

template <class F> using Words = std::conditional_t<sizeof(F) == 4, Zeq32u, Zeq64u>;
template <class F> constexpr int exponentBit = (std::numeric_limits<F>::digits - 1) % 32;
template <class F>
constexpr Zeq32s lastFinite = (std::numeric_limits<F>::max_exponent * 2 - 1 << exponentBit<F>) - 1;

// The largest upper word, and one below it that is 0 only if all are. Elements that aren't finite may count as 0.
template <class F, bool finiteOnly> Words<F> mostOf(const F* src, int len) {
    Vec<Zeq32u> most = fold<lanes<F>>(len, Vec<Zeq32u>{}, [](Vec<Zeq32u> most, Vec<F> x) {
        Vec<Zeq32s> words = (Vec<Zeq32s>)absolute(x);
        if constexpr (finiteOnly) {
            __m128i beyond = (__m128i)(words > lastFinite<F>);
            words &= ~(Vec<Zeq32s>)(sizeof(F) == 4 ? beyond : _mm_shuffle_epi32(beyond, 0xF5));
        }
        return larger(most, (Vec<Zeq32u>)words);
    }, Max, src);
    most = larger(most, (Vec<Zeq32u>)_mm_shuffle_epi32((__m128i)most, 0x4E));
    if constexpr (sizeof(F) == 4) most = larger(most, (Vec<Zeq32u>)_mm_shuffle_epi32((__m128i)most, 0xB1));
    return ((Vec<Words<F>>)most)[0];
}

template <class F> requires std::is_floating_point_v<F> ZeqStatus maxOrder(const F* src, int len, int* order) {
    ZEQ_REQUIRE(isLength(len, src), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(notNull(src, order), ZEQ_ERR_NULL);
    constexpr int upper = 8 * sizeof(F) - 32;
    ZeqStatus status = ZEQ_OK;
    Words<F> most = mostOf<F, false>(src, len);
    if ((Zeq32s)(most >> upper) > lastFinite<F>) {
        most = mostOf<F, true>(src, len);
        status = ZEQ_WARN_NOT_FINITE;
    }
    constexpr int ofOne = std::numeric_limits<F>::max_exponent - 2;
    put(order, most == 0 ? 0 : (int)(most >> upper >> exponentBit<F>) - ofOne);

    // Callers find the flag of invalid operations clear, whoever set it.
    MxcsrSetMasked(0, invalidFlag);
    return status;
}

}  // namespace

#define MAX_ORDER(T) \
    ZeqStatus zeqsMaxOrder_##T(const Zeq##T* pSrc, int len, int* pOrder) { return maxOrder(pSrc, len, pOrder); }

MAX_ORDER(16s) MAX_ORDER(32s) MAX_ORDER(32f) MAX_ORDER(64f)
