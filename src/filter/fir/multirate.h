// The spec of a multi-rate filter, and how large callers provide it.
#pragma once

#include "filter/fir/singlerate.h"

namespace zeq {

// Which sample is the newest that a result meets, and which tap it meets there. Older samples meet every up-th tap
// from that on.
struct FIRPlace {
    int up, whole, rest, tap, newest;

    FIRPlace(int up, int upPhase, int down, int downPhase) : up(up), whole(down / up), rest(down % up) {
        newest = (downPhase - upPhase) / up, tap = (downPhase - upPhase) % up;
        if (tap < 0) tap += up, newest--;
    }
    void next() {
        newest += whole, tap += rest;
        if (tap >= up) tap -= up, newest++;
    }
};

// Where a result's window begins, counted from the first sample of an iteration; and which lanes of its first
// register are its own, a byte for each.
struct FIRWindow { int start, lanes; };

// It lies at the first 64-byte boundary of the caller's block, with its tables behind it. Filters only read it.
template <class T> struct FIRMRHeader {
    int id;                         // 0 where Init failed
    int tapsLen, up, upPhase, down, downPhase;
    int kept;                       // the most samples that a result meets
    const T* taps;                  // as they came, where each result meets few
    const FIRWindow* windows;       // else of each result of an iteration
    const Vec<T>* table;            // and a row of their taps

    // How a window fills registers. The first one may reach into the second: only the lanes before that count.
    // Each part of a complex tap has a register of its own, as in slide().
    int firstLen() const { return (kept - 1) % lanes<T> + 1; }
    int rowLen() const { return (kept + lanes<T> - 1) / lanes<T> * parts<T>; }
};

// The sizes are part of the interface: programs keep them in their own layouts, so they stay as they are. They
// were made for other tables, with room for these.
template <class T> struct FIRMRSizes {
    ZeqStatus status = ZEQ_ERR_TAPS_LENGTH;     // where no block is that large
    Zeq64u spec, buffer;

    FIRMRSizes(Zeq64u tapsLen, Zeq64u up, Zeq64u down) {
        constexpr bool isFloat = std::is_same_v<T, Zeq32f>;
        constexpr Zeq64u size = sizeof(T);
        const Zeq64u kept = (tapsLen + up - 1) / up, span = upTo(up, 3 * down + tapsLen);
        const bool isDense = !isComplex<T> && (up == 1 ? tapsLen > 3 * down : 7 * tapsLen + isFloat > 9 * down);
        const Zeq64u steps = (kept + down - 1) / down, meets = isDense ? span / up : kept;
        const Zeq64u staged = (meets / (4 * down) + 1) * 4 * down + 1 + down * (upTo(4, steps) - steps);
        const Zeq64u places = isComplex<T> ? std::max(up * upTo(2, kept), span) : span;

        const bool isDouble = size == 16 || (size == 8 && !isComplex<T> && !isDense);
        const Zeq64u header = isFloat && isDense ? 128 : isDouble ? 127 : 112;
        const Zeq64u inner = header + upTo(16, size * tapsLen) + upTo(16, (isDense ? 4 : 16) * up + 4) +
                             (isComplex<T> ? 8 : 4) * size * places +
                             std::max((isFloat && isDense ? 16 : 32) * places, 4096 * size) +
                             upTo(16, size * (kept + staged + 1));
        spec = up64(inner) + up64(size * tapsLen) + 127;
        buffer = upTo(128, 32 * kept) + up64(16 * (staged + kept + 1)) + 65599;
        if (spec <= INT_MAX && buffer <= INT_MAX) status = ZEQ_OK;
    }
};

}  // namespace zeq
