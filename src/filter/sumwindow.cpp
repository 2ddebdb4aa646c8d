// Sums over a window that slides over integers.
#include "blocks/cast.h"
#include "blocks/fold.h"
#include "blocks/lanes.h"
#include "blocks/map.h"
#include "blocks/scale.h"

namespace {

using namespace zeq;

// Up to this length every sum is a number of 32 bits.
template <class T> constexpr int shortMask = INT32_MAX / (isSigned<T> ? 32768 : 255);

template <class T> int sumOf(int len, const T* src) {
    return across(fold<4>(len, Vec<Zeq32s>{}, [](auto sum, auto x) { return sum + widened<Zeq32s, T>(x); }, plus, src),
                  plus);
}

// The change from one sum to the next is the element that enters less the one that leaves. The changes of a register
// are added up within it.
template <class T> void sumShort(const T* src, float* dst, int len, int maskSize) {
    Vec<Zeq32s> sum = splat(sumOf(maskSize, src));
    put(dst, (float)sum[0]);
    auto step = [&](auto entering, auto leaving) __attribute__((always_inline)) {
        Vec<Zeq32s> change = widened<Zeq32s, T>(entering) - widened<Zeq32s, T>(leaving);
        change += (Vec<Zeq32s>)_mm_slli_si128((__m128i)change, 4);
        change += (Vec<Zeq32s>)_mm_slli_si128((__m128i)change, 8);
        Vec<Zeq32s> sums = sum + change;
        sum = (Vec<Zeq32s>)_mm_shuffle_epi32((__m128i)sums, 0xFF);
        return toFloats(sums);
    };
    mapOnce<4>(dst + 1, len - 1, step, src + maskSize, src);
}

// Longer windows have sums that doubles hold, exactly as well.
template <class T> void sumLong(const T* src, float* dst, int len, int maskSize) {
    double sum = 0;
    inParts<shortMask<T>>(maskSize, [&](int count, const T* part) { sum += sumOf(count, part); }, src);
    put(dst, (float)sum);
    for (int i = 1; i < len; i++) {
        sum += get(src + i + maskSize - 1) - get(src + i - 1);
        put(dst + i, (float)sum);
    }
}

template <class T> ZeqStatus sumWindow(const T* pSrc, float* pDst, int len, int maskSize) {
    ZEQ_REQUIRE_VECTORS(len, pSrc, pDst);
    ZEQ_REQUIRE(maskSize >= 1 && fitsMemory<T>((Zeq64u)len + maskSize - 1), ZEQ_ERR_MASK_SIZE);
    (maskSize <= shortMask<T> ? sumShort<T> : sumLong<T>)(pSrc, pDst, len, maskSize);
    return ZEQ_OK;
}

}  // namespace

ZeqStatus zeqsSumWindow_8u32f(const Zeq8u* pSrc, Zeq32f* pDst, int len, int maskSize) {
    return sumWindow(pSrc, pDst, len, maskSize);
}
ZeqStatus zeqsSumWindow_16s32f(const Zeq16s* pSrc, Zeq32f* pDst, int len, int maskSize) {
    return sumWindow(pSrc, pDst, len, maskSize);
}
