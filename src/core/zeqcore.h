// Aligned memory.
#pragma once

#include <stddef.h>

namespace zeqcore {

// Blocks lie on this boundary, a cache line.
constexpr size_t alignment = 64;

// A block of at least `bytes` bytes, or null where memory runs out.
void* zeqMalloc(size_t bytes);

// Releases a block that zeqMalloc returned; null is allowed.
void zeqFree(void* block);

// p, or the next address above it that is a multiple of `boundary`, a power of two.
template <class T> T* zeqAlignPtr(T* p, size_t boundary) {
    return (T*)(((size_t)p + boundary - 1) & ~(boundary - 1));
}

}  // namespace zeqcore
