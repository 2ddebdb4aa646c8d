// Argument checks. They run in the order in which they are written; the first that fails returns.
//
//     ZEQ_REQUIRE(notNull(pSrc, pDst), ZEQ_ERR_NULL);
//     ZEQ_REQUIRE(len >= 1, ZEQ_ERR_LENGTH);
//
// or, for these two, the commonest pair:
//
//     ZEQ_REQUIRE_VECTORS(len, pSrc, pDst);
#pragma once

#include "blocks/api.h"

#define ZEQ_REQUIRE(condition, status) \
    do {                               \
        if (!(condition)) return status; \
    } while (0)

#define ZEQ_REQUIRE_VECTORS(len, ...)                   \
    do {                                                \
        ZEQ_REQUIRE(zeq::notNull(__VA_ARGS__), ZEQ_ERR_NULL); \
        ZEQ_REQUIRE(zeq::isLength(len, __VA_ARGS__), ZEQ_ERR_LENGTH); \
    } while (0)

namespace zeq {

template <class... Pointers>
constexpr bool notNull(Pointers... p) {
    return ((p != nullptr) && ...);
}

// Vectors that no 32-bit address space holds have no length. The first pointer counts: the others may
// be for single results.
template <class T, class... Others>
constexpr bool isLength(int len, const T*, const Others*...) {
    return len >= 1 && (size_t)len <= SIZE_MAX / sizeof(T);
}

}  // namespace zeq
