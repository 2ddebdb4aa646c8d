// Bitwise operations between two vectors, and between a vector and a constant.
#include "blocks/bytes.h"
#include "blocks/forms.h"
#include "blocks/map.h"

namespace {

// Generic, so that the same operation works on registers in the loops and on plain integers at
// compile time, where combineWith probes it.
constexpr auto And = [](auto a, auto b) { return a & b; };
constexpr auto Or = [](auto a, auto b) { return a | b; };
constexpr auto Xor = [](auto a, auto b) { return a ^ b; };

template <auto op, class T>
ZeqStatus combine(const T* src1, const T* src2, T* dst, int len) {
    return zeq::apply(dst, len, op, src1, src2);
}

template <auto op, class T>
ZeqStatus combineWith(const T* src, T val, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    // Or and Xor give 1 here, so a zero constant leaves a copy of the source. And gives 0, so the
    // result is all zeros.
    constexpr bool zeroKeeps = op(1, 0) == 1;       // otherwise it clears, whatever the source holds
    // Only a constant other than 0 needs the loop; the two branches after it count in bytes, hence
    // the sizeof(T).
    if (val != 0) zeq::map(dst, len, [c = zeq::splat(val)](auto a) { return op(a, c); }, src);
    else if (zeroKeeps) zeq::MoveBytes(src, dst, len * sizeof(T));
    else zeq::SetFill(__m128i{}, dst, len * sizeof(T));
    return ZEQ_OK;
}

template <class T> ZeqStatus complement(const T* src, T* dst, int len) {
    // ~ promotes narrow elements to int, so the cast back is what yields 0xFF for 8u. This is
    // never 0, so combineWith always takes its loop.
    return combineWith<Xor>(src, T(~T(0)), dst, len);
}

}  // namespace

#define LOGIC(T)                                     \
    ZEQ_BINARY(zeqsAnd_##T, Zeq##T, combine<And>)    \
    ZEQ_BINARY(zeqsOr_##T, Zeq##T, combine<Or>)      \
    ZEQ_BINARY(zeqsXor_##T, Zeq##T, combine<Xor>)    \
    ZEQ_CONSTANT(zeqsAndC_##T, Zeq##T, combineWith<And>) \
    ZEQ_CONSTANT(zeqsOrC_##T, Zeq##T, combineWith<Or>)   \
    ZEQ_CONSTANT(zeqsXorC_##T, Zeq##T, combineWith<Xor>) \
    ZEQ_UNARY(zeqsNot_##T, Zeq##T, complement)

LOGIC(8u)
LOGIC(16u)
LOGIC(32u)
