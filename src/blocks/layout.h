// Sections of a spec, state or work block. The size query and Init walk the same layout, the first
// without memory, so that they can't disagree:
//
//     template <class T> void tablesIn(Layout& block, Tables<T>& t, int n) {
//         t.twiddles = block.section<T>(2 * n);
//         t.order = block.section<int>(n);
//     }
//     Layout query;                 tablesIn(query, t, n);  *pSize = query.sizeOr(...)
//     Layout block(pSpecBlock);     tablesIn(block, t, n);  // now the pointers are real
//
// Sections start on 64-byte boundaries, wherever the caller's block lies.
#pragma once

#include "zeqsp/types.h"

namespace zeq {

class Layout {
    static constexpr Zeq64u boundary = 64;
    Zeq64u start, end;
    static constexpr Zeq64u up(Zeq64u x) { return (x + boundary - 1) & ~(boundary - 1); }

public:
    explicit Layout(void* block = nullptr) : start(up((uintptr_t)block)), end(start) {}

    template <class T> T* section(Zeq64u count) {
        Zeq64u at = up(end);
        end = at + count * sizeof(T);
        return start ? (T*)(uintptr_t)at : nullptr;
    }

    // What a caller has to provide: the sections, and room to reach the first boundary.
    Zeq64u bytes() const { return end - start + boundary; }
    bool fits() const { return bytes() <= INT32_MAX; }
};

}  // namespace zeq
