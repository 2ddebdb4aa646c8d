// Memory for vectors.
#include <stdlib.h>

#include "blocks/api.h"

namespace {

constexpr size_t alignment = 64;        // a cache line

// Null where there is nothing to hold, or more than a signed 32-bit count of bytes can say.
template <class T> T* allocate(ptrdiff_t len) {
    if (len < 1 || len > INT32_MAX / (ptrdiff_t)sizeof(T)) return nullptr;
    void* block;
    return posix_memalign(&block, alignment, len * sizeof(T)) == 0 ? (T*)block : nullptr;
}

}  // namespace

#define MALLOC(code)                                                                         \
    Zeq##code* zeqsMalloc_##code(int len) { return allocate<Zeq##code>(len); }       \
    Zeq##code* zeqsMalloc_##code##_L(ptrdiff_t len) { return allocate<Zeq##code>(len); }

MALLOC(8u) MALLOC(16u) MALLOC(32u)
MALLOC(8s) MALLOC(16s) MALLOC(32s) MALLOC(64s)
MALLOC(32f) MALLOC(64f)
MALLOC(8sc) MALLOC(16sc) MALLOC(32sc) MALLOC(64sc) MALLOC(32fc) MALLOC(64fc)

void zeqsFree(void* ptr) { free(ptr); }
