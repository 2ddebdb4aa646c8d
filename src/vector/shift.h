// Registers of elements shifted by one count. Only where it brings copies of the sign may it reach their width.
#pragma once

#include "blocks/vec.h"

namespace zeq {

enum class Way { left, right };
template <Way way, class T> constexpr bool bringsSign = way == Way::right && std::is_signed_v<T>;

// Bytes are shifted in pairs. What they get from each other is masked out.
template <Way way, class T> auto shiftBy(int count) {
    const Zeq8u own = sizeof(T) > 1 ? 0 : way == Way::left ? 0xFF << count : 0xFF >> count;
    return [n = _mm_cvtsi32_si128(count), own = (__m128i)splat(own)](Vec<T> v) {
        __m128i x = (__m128i)v;
        if constexpr (way == Way::left) x = sizeof(T) == 4 ? _mm_sll_epi32(x, n) : _mm_sll_epi16(x, n);
        else if constexpr (bringsSign<way, T>) x = sizeof(T) == 4 ? _mm_sra_epi32(x, n) : _mm_sra_epi16(x, n);
        else x = _mm_srl_epi16(x, n);
        return (Vec<T>)(sizeof(T) == 1 ? x & own : x);
    };
}

}  // namespace zeq
