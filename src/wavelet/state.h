// What a wavelet transform keeps from call to call: for each band its filter, and the end of the signal so far.
//
// A band's windows move over the signal, which comes in pieces. Behind the taps of a band stand the samples
// that it still needs, oldest first, with room for the first new ones: there every window lies whole that
// begins before a call. All others lie whole in what the caller passes. So nothing is pushed sample by sample,
// and a call may have any length.
#pragma once

#include <limits.h>
#include <string.h>

#include <algorithm>

#include "blocks/check.h"
#include "blocks/history.h"
#include "blocks/layout.h"

namespace zeq {

// ---- A band ------------------------------------------------------------------------------------

struct WTBand {
    int tapsLen, offset;            // as given to Init
    int kept;                       // samples that the next call needs of the signal so far

    float* taps() { return (float*)(this + 1); }
    float* seam() { return taps() + tapsLen; }
    const float* seam() const { return ((WTBand*)this)->seam(); }

    // Puts the first new samples behind the kept ones, up to the end of the last window that begins before them.
    void join(const float* src, int len, int windowLen) {
        memcpy(seam() + kept, src, std::min(len, windowLen - 1) * sizeof(float));
    }
    // Keeps the end of the signal, of which `len` samples are new.
    void keep(const float* src, int len) { keepLast(seam(), seam(), kept, src, len); }
};

// Windows that begin before the call are summed in double precision.
inline double WTExactSum(const float* taps, int tapsLen, const float* window) {
    double sum = 0;
    if (tapsLen > 12) zeqsDotProd_32f64f(taps, window, tapsLen, &sum);
    else for (int t = 0; t < tapsLen; t++) sum += (double)taps[t] * get(window + t);
    return sum;
}

// ---- The state ---------------------------------------------------------------------------------

// It begins the caller's block, at any address. Bands lie behind the first 64-byte boundary; their places are
// counted from the block's start, and 0 in a block whose Init failed.
struct __attribute__((packed)) WTHeader {
    int id;
    int low, high;
    int buffer, bufferLen;          // where integers are converted

    WTBand& band(int place) const { return *(WTBand*)((char*)this + place); }
    float* converted() const { return (float*)((char*)this + buffer); }
};

constexpr int WTBufferLen = 1024;

// The element types of a signal: their code in size queries, and their place among the ids of a direction.
template <class T> constexpr int WTKind = 0;
template <> inline constexpr int WTKind<Zeq8u> = 1;
template <> inline constexpr int WTKind<Zeq16u> = 3;
template <> inline constexpr int WTKind<Zeq16s> = 4;

// Sizes are part of the interface, with more room than the bands need.
struct WTForward {
    static constexpr int firstId = 43;
    static int kept(int tapsLen, int offset) { return std::max(tapsLen - 1 + offset, 0); }
    static Zeq64u bandSize(Zeq64u tapsLen, int offset) {
        Zeq64u filter = 16 + up16(4 * tapsLen) + 16 * ((tapsLen + 1) / 2), delay = offset > 0 ? offset : 0;
        return 64 + filter + up16(8 * tapsLen) + up16(4 * tapsLen) + (delay ? 16 + up16(8 * delay) : 0);
    }
};
struct WTInverse {
    static constexpr int firstId = 52;
    static int kept(int tapsLen, int offset) { return (tapsLen - 1 + (offset == -1 ? 1 : offset)) / 2; }
    static Zeq64u bandSize(Zeq64u tapsLen, int offset) {
        Zeq64u even = (tapsLen + 1) / 2, odd = tapsLen / 2, delay = offset / 2;
        Zeq64u filter = 16 + up16(4 * tapsLen) + 32 * even;
        return 64 + filter + up16(4 * even) + up16(4 * odd) + up16(8 * even) + (delay ? 16 + up16(8 * delay) : 0);
    }
};

// The bytes of a block, the same for the size query and Init. Where the lengths or offsets are wrong, it is what
// a block takes without bands.
struct WTSize {
    ZeqStatus status = ZEQ_OK;
    Zeq64u low = 0, high = 0, bytes;

    template <class Direction>
    WTSize(Direction, bool converts, int lenLow, int offsLow, int lenHigh, int offsHigh) {
        const Zeq64u buffer = converts ? WTBufferLen * sizeof(float) : 0;
        auto whole = [=](Zeq64u low, Zeq64u high) { return buffer + up64(low + high + 32) + 64; };
        auto of = [](int len, int offset) { return Direction::bandSize(len, offset); };
        bytes = buffer + 64;
        if (lenLow < 1 || lenHigh < 1 || whole(of(lenLow, 0), of(lenHigh, 0)) > INT_MAX) status = ZEQ_ERR_LENGTH;
        else if (offsLow < -1 || offsHigh < -1) status = ZEQ_ERR_WAVELET_OFFSET;
        else {
            low = of(lenLow, offsLow), high = of(lenHigh, offsHigh);
            if (whole(low, high) > INT_MAX) status = ZEQ_ERR_WAVELET_OFFSET;
            else bytes = whole(low, high);
        }
    }
};

template <class Direction>
ZeqStatus WTGetSize(ZeqDataType dataType, int lenLow, int offsLow, int lenHigh, int offsHigh, int* pSize) {
    ZEQ_REQUIRE(notNull(pSize), ZEQ_ERR_NULL);
    bool integer = dataType == ZEQ_TYPE_8U || dataType == ZEQ_TYPE_16U || dataType == ZEQ_TYPE_16S;
    ZEQ_REQUIRE(integer || dataType == ZEQ_TYPE_32F, ZEQ_ERR_DATA_TYPE);
    WTSize size(Direction(), integer, lenLow, offsLow, lenHigh, offsHigh);
    *pSize = size.bytes;
    return size.status;
}

// `place` puts a band's taps into the order in which its transform reads them.
template <class Direction, class T, class Place>
ZeqStatus WTInit(void* pState, const float* pTapsLow, int lenLow, int offsLow, const float* pTapsHigh,
                 int lenHigh, int offsHigh, Place place) {
    ZEQ_REQUIRE(notNull(pState, pTapsLow, pTapsHigh), ZEQ_ERR_NULL);
    constexpr bool converts = WTKind<T> != 0;
    WTHeader& state = *(WTHeader*)pState;
    state = {Direction::firstId + WTKind<T>, 0, 0, 0, converts ? WTBufferLen : 0};
    WTSize size(Direction(), converts, lenLow, offsLow, lenHigh, offsHigh);
    ZEQ_REQUIRE(size.status == ZEQ_OK, size.status);

    int low = atBoundary<char>(pState) + 32 - (char*)pState, high = low + size.low;
    auto build = [&](WTBand& band, const float* taps, int tapsLen, int offset) {
        band = {tapsLen, offset, Direction::kept(tapsLen, offset)};
        place(band.taps(), taps, tapsLen);
        std::fill_n(band.seam(), band.kept, 0.0f);
    };
    build(state.band(low), pTapsLow, lenLow, offsLow);
    build(state.band(high), pTapsHigh, lenHigh, offsHigh);
    if (converts) state.buffer = high + size.high;
    state.low = low, state.high = high;
    return ZEQ_OK;
}

template <class Direction, class T> bool isWTState(const void* pState) {
    const WTHeader& state = *(const WTHeader*)pState;
    return state.id == Direction::firstId + WTKind<T> && state.low != 0;
}

// Whether memory can hold two bands of floats and the signal of twice their length.
template <class T> constexpr bool isWTLength(int len) {
    return len >= 1 && (Zeq64u)len * std::max(2 * sizeof(T), sizeof(float)) <= SIZE_MAX;
}

// ---- The delay lines ---------------------------------------------------------------------------

template <class Direction, class T>
ZeqStatus WTGetDlyLine(const void* pState, float* pDlyLow, float* pDlyHigh) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    ZEQ_REQUIRE((isWTState<Direction, T>(pState)), ZEQ_ERR_SPEC);
    ZEQ_REQUIRE(notNull(pDlyLow, pDlyHigh), ZEQ_ERR_NULL);
    const WTHeader& state = *(const WTHeader*)pState;
    const WTBand &low = state.band(state.low), &high = state.band(state.high);
    memcpy((void*)pDlyLow, low.seam(), low.kept * sizeof(float));
    memcpy((void*)pDlyHigh, high.seam(), high.kept * sizeof(float));
    return ZEQ_OK;
}

template <class Direction, class T>
ZeqStatus WTSetDlyLine(void* pState, const float* pDlyLow, const float* pDlyHigh) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    ZEQ_REQUIRE((isWTState<Direction, T>(pState)), ZEQ_ERR_SPEC);
    ZEQ_REQUIRE(notNull(pDlyLow, pDlyHigh), ZEQ_ERR_NULL);
    WTHeader& state = *(WTHeader*)pState;
    WTBand &low = state.band(state.low), &high = state.band(state.high);
    memcpy(low.seam(), (const void*)pDlyLow, low.kept * sizeof(float));
    memcpy(high.seam(), (const void*)pDlyHigh, high.kept * sizeof(float));
    return ZEQ_OK;
}

}  // namespace zeq

// The exports that all forms of a direction share: a type's Init and its delay lines.
#define ZEQ_WAVELET_STATE(direction, Direction, code, T)                                                          \
    ZeqStatus zeqsWT##direction##Init_##code(WT##direction##State* pState, const Zeq32f* pTapsLow, int lenLow,    \
                                             int offsLow, const Zeq32f* pTapsHigh, int lenHigh, int offsHigh) {   \
        return zeq::WTInit<zeq::Direction, T>(pState, pTapsLow, lenLow, offsLow, pTapsHigh, lenHigh, offsHigh,    \
                                              placeTaps);                                                         \
    }                                                                                                             \
    ZeqStatus zeqsWT##direction##GetDlyLine_##code(const WT##direction##State* pState, Zeq32f* pDlyLow,           \
                                                   Zeq32f* pDlyHigh) {                                            \
        return zeq::WTGetDlyLine<zeq::Direction, T>(pState, pDlyLow, pDlyHigh);                                   \
    }                                                                                                             \
    ZeqStatus zeqsWT##direction##SetDlyLine_##code(WT##direction##State* pState, const Zeq32f* pDlyLow,           \
                                                   const Zeq32f* pDlyHigh) {                                      \
        return zeq::WTSetDlyLine<zeq::Direction, T>(pState, pDlyLow, pDlyHigh);                                   \
    }
