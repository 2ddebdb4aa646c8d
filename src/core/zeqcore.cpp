/*
 * Hands out cache-line-aligned blocks through posix_memalign, whose results plain free can
 * release.
 */
#include "core/zeqcore.h"

#include <stdlib.h>

namespace zeqcore {

void* zeqMalloc(size_t bytes) {
    void* block;
    return posix_memalign(&block, alignment, bytes) == 0 ? block : nullptr;
}

void zeqFree(void* block) { free(block); }

}  // namespace zeqcore
