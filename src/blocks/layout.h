// Where things lie in the blocks that callers provide: on 64-byte boundaries, wherever a block begins.
//
// A spec or state lists its sections in one place, in the order in which they stand:
//
//     struct Filter {
//         int id, tapsLen;
//         float *taps, *history;
//         void list(Sections& sections) {
//             sections(taps, tapsLen), sections(history, 2 * tapsLen);
//         }
//     };
//
// The list gives each section its place or, without a block, tells how much room all of them take. What callers
// provide is another matter: those sizes are published, and stay as they are.
#pragma once

#include <stddef.h>
#include <stdint.h>

#include "zeqsp/types.h"

namespace zeq {

// x, or the next multiple of the step above it: sizes are computed in 64 bits, where none can wrap.
constexpr Zeq64u upTo(Zeq64u step, Zeq64u x) { return (x + step - 1) / step * step; }
constexpr Zeq64u up16(Zeq64u x) { return upTo(16, x); }
constexpr Zeq64u up64(Zeq64u x) { return upTo(64, x); }

// The first boundary from `place` on.
template <class T, int boundary = 64> T* atBoundary(const void* place) {
    return (T*)(((uintptr_t)place + boundary - 1) & -boundary);
}

class Sections {
    char* const start;
    Zeq64u end;

public:
    // Behind a header of so many bytes. Without a start, the sections are only measured.
    Sections(void* start, size_t header) : start((char*)start), end(header) {}

    // The next section: `count` elements from the next boundary on.
    template <class T> void operator()(T*& section, Zeq64u count) {
        Zeq64u place = up64(end);
        section = start ? (T*)(start + place) : nullptr;
        end = place + count * sizeof(T);
    }
    Zeq64u bytes() const { return end; }
};

}  // namespace zeq
