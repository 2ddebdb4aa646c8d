// Strings of bits that start anywhere in a byte.
//
// A string runs through its bytes in order; within a byte it starts at the least significant bit or at
// the most significant one. Everything else is the same for both, with the shifts exchanged.
#include <algorithm>

#include "blocks/check.h"
#include "blocks/scale.h"

namespace {

using namespace zeq;

enum class FirstBit { lowest, highest };

// Bits moved by `count` places, toward the start of the string or toward its end.
template <FirstBit first> Zeq8u toStart(Zeq8u bits, int count) {
    return first == FirstBit::lowest ? bits >> count : bits << count;
}
template <FirstBit first> Zeq8u toEnd(Zeq8u bits, int count) {
    return first == FirstBit::lowest ? bits << count : bits >> count;
}

// Up to 8 bits from bit s on to bit d on, within one destination byte; its other bits stay.
template <FirstBit first> void copyWithinByte(const Zeq8u* src, int s, Zeq8u* dst, int d, int count) {
    if (count == 0) return;
    Zeq8u bits = toStart<first>(src[0], s);
    if (s + count > 8) bits |= toEnd<first>(src[1], 8 - s);
    Zeq8u mask = toEnd<first>(~toEnd<first>(0xFF, count), d);
    *dst = (*dst & ~mask) | (toEnd<first>(bits, d) & mask);
}

template <FirstBit first>
ZeqStatus copyBits(const Zeq8u* src, int srcOffset, Zeq8u* dst, int dstOffset, int len) {
    ZEQ_REQUIRE(notNull(src, dst), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(len >= 1 && srcOffset >= 0 && dstOffset >= 0, ZEQ_ERR_LENGTH);
    int s = srcOffset % 8, d = dstOffset % 8;
    if (d != 0) {
        int head = std::min(len, 8 - d);
        copyWithinByte<first>(src, s, dst, d, head);
        src += (s + head) / 8, s = (s + head) % 8;
        dst++, len -= head;
    }
    // From here on every destination byte is made of two neighbours of the source.
    constexpr bool up = first == FirstBit::lowest;
    using ToStart = std::conditional_t<up, ShiftRight<Zeq8u>, ShiftLeft<Zeq8u>>;
    using ToEnd = std::conditional_t<up, ShiftLeft<Zeq8u>, ShiftRight<Zeq8u>>;
    int whole = len / 8;
    if (whole > 0 && s == 0) zeqsCopy_8u(src, dst, whole);
    if (whole > 0 && s != 0)
        map(dst, whole, [toStart = ToStart(s), toEnd = ToEnd(8 - s)](auto a, auto b) {
            return toStart(a) | toEnd(b);
        }, src, src + 1);
    copyWithinByte<first>(src + whole, s, dst + whole, 0, len % 8);
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsCopyBE_1u(const Zeq8u* pSrc, int srcBitOffset, Zeq8u* pDst, int dstBitOffset, int len) {
    return copyBits<FirstBit::lowest>(pSrc, srcBitOffset, pDst, dstBitOffset, len);
}

ZeqStatus zeqsCopyLE_1u(const Zeq8u* pSrc, int srcBitOffset, Zeq8u* pDst, int dstBitOffset, int len) {
    return copyBits<FirstBit::highest>(pSrc, srcBitOffset, pDst, dstBitOffset, len);
}
