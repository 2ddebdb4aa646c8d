// Argument checks. They run in the order in which they are written; the first that fails returns.
//
//     ZEQ_REQUIRE(notNull(pSrc, pDst), ZEQ_ERR_NULL);
//     ZEQ_REQUIRE(len >= 1, ZEQ_ERR_LENGTH);
//
// or, for these two, the commonest pair:
//
//     ZEQ_REQUIRE_VECTORS(len, pSrc, pDst);
//
// A pointer to a single result is marked there, since no length is too great for it:
//
//     ZEQ_REQUIRE_VECTORS(len, pSrc, single(pSum));
#pragma once

#include <algorithm>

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

// Vectors that no 32-bit address space holds have no length. Among several the widest elements count.
template <class... T>
constexpr bool isLength(int len, const T*...) {
    return len >= 1 && (size_t)len <= SIZE_MAX / std::max({sizeof(T)...});
}

// The same for vectors that are longer than the call's length.
template <class T> constexpr bool fitsMemory(Zeq64u elements) { return elements <= SIZE_MAX / sizeof(T); }

// A single result beside vectors: to isLength(), a vector of bytes.
template <class T> const char* single(const T* result) { return (const char*)result; }

}  // namespace zeq
