// Sixteen bytes of elements in a register: types, loads, stores, constants.
//
// Vec<T> is a compiler vector, so rules read as they are meant: a & b, a < b ? x : y, -a. It converts
// to and from the intrinsics' types with a cast. The vector of a complex type is that of its parts.
//
// Nothing here touches an element's bits on the way: signalling NaNs and negative zeros survive. That
// takes always-inline functions, since a float that a function returns passes through the x87 unit.
#pragma once

#include <smmintrin.h>
#include <string.h>

#include <bit>
#include <type_traits>
#include <utility>

#include "blocks/api.h"

#define ZEQ_INLINE inline __attribute__((always_inline))

namespace zeq {

// The real type that an element of type T is made of: T itself or the type of its two parts.
template <class T> struct PartOf { using type = T; };
template <> struct PartOf<Zeq8sc> { using type = Zeq8s; };
template <> struct PartOf<Zeq16sc> { using type = Zeq16s; };
template <> struct PartOf<Zeq32sc> { using type = Zeq32s; };
template <> struct PartOf<Zeq64sc> { using type = Zeq64s; };
template <> struct PartOf<Zeq32fc> { using type = Zeq32f; };
template <> struct PartOf<Zeq64fc> { using type = Zeq64f; };
template <> struct PartOf<Zeq24u> { using type = Zeq8u; };
template <> struct PartOf<Zeq24s> { using type = Zeq8u; };
template <class T> using Part = typename PartOf<T>::type;
template <class T> constexpr bool isComplex = sizeof(Part<T>) != sizeof(T);
template <class T> constexpr int parts = sizeof(T) / sizeof(Part<T>);

// The complex type whose parts are of type P, 16-bit integers or floats.
template <class P> using ComplexOf =
    std::conditional_t<sizeof(P) == 2, Zeq16sc, std::conditional_t<sizeof(P) == 4, Zeq32fc, Zeq64fc>>;

template <class T> struct VecOf {
    typedef Part<T> type __attribute__((vector_size(16)));
    typedef Part<T> anywhere __attribute__((vector_size(16), aligned(1), may_alias));
};
template <class T> using Vec = typename VecOf<T>::type;

// What the vector V holds.
template <class V> using Lane = std::remove_cvref_t<decltype(std::declval<V&>()[0])>;

// How many elements of type T fill a register.
template <class T> constexpr int lanes = 16 / sizeof(T);

// body(0), body(1), ... body(n - 1), unrolled. The index is a constant, so an array can stay in registers.
template <int n, class Body> ZEQ_INLINE void each(Body body) {
    [&]<int... i>(std::integer_sequence<int, i...>) __attribute__((always_inline)) {
        (body(std::integral_constant<int, i>{}), ...);
    }(std::make_integer_sequence<int, n>{});
}

// One element, at any address.
template <class T> struct __attribute__((packed, may_alias)) Loose { T value; };
template <class T> ZEQ_INLINE T get(const T* p) {
    return reinterpret_cast<const Loose<T>*>(p)->value;
}
template <class T> ZEQ_INLINE void put(T* p, T x) { reinterpret_cast<Loose<T>*>(p)->value = x; }

// One element from one place to another. One of eight bytes goes as a double: otherwise it would take two registers.
template <class T> ZEQ_INLINE void moveElement(const T* src, T* dst) {
    using Whole = std::conditional_t<sizeof(T) == 8, Zeq64f, T>;
    put((Whole*)dst, get((const Whole*)src));
}

// The same bits as another type of the same size.
template <class To, class From> ZEQ_INLINE To bits(const From& from) {
    static_assert(sizeof(To) == sizeof(From));
    To to;
    memcpy(&to, &from, sizeof to);
    return to;
}

// A register of elements, at any address.
template <class T> ZEQ_INLINE Vec<T> load(const T* p) {
    Vec<T> v = *reinterpret_cast<const typename VecOf<T>::anywhere*>(p);
    __asm__("" : "+x"(v));  // one load, where the compiler would make one for every use
    return v;
}
template <class T> ZEQ_INLINE void store(T* p, Vec<T> v) {
    *reinterpret_cast<typename VecOf<T>::anywhere*>(p) = v;
}

// x in every lane. Nothing of 8 bytes but a double is loaded whole: 32-bit code writes integers and arguments as two
// words, for which such a load would have to wait.
template <class T> ZEQ_INLINE Vec<T> splat(T x) {
    // A single byte may go through memory, from where a register of more has to wait for it.
    if constexpr (sizeof(T) == 1) return (Vec<T>)_mm_set1_epi32(bits<Zeq8u>(x) * 0x01010101u);
    else if constexpr (sizeof(T) == 2) return (Vec<T>)_mm_set1_epi16(bits<short>(x));
    else if constexpr (sizeof(T) == 4) return (Vec<T>)_mm_set1_epi32(bits<int>(x));
    else if constexpr (std::is_same_v<T, Zeq64f>) return _mm_set1_pd(x);
    else if constexpr (std::is_same_v<T, Zeq32fc>) return _mm_set_ps(x.im, x.re, x.im, x.re);
    else if constexpr (std::is_same_v<T, Zeq64fc>) return _mm_set_pd(x.im, x.re);
    else if constexpr (std::is_same_v<T, Zeq64sc>)
        return (Vec<T>)_mm_unpacklo_epi64((__m128i)splat(x.re), (__m128i)splat(x.im));
    else {
        const auto both = bits<long long>(x);
        const int low = (int)both, high = (int)(both >> 32);
        return (Vec<T>)(sizeof(void*) == 4 ? _mm_set_epi32(high, low, high, low) : _mm_set1_epi64x(both));
    }
}

// x, an argument of an export. 32-bit callers may have written a double as two words, and so it is read.
template <class T> ZEQ_INLINE T pushed(const T& x) {
    if constexpr (std::is_same_v<T, Zeq64fc>) return {pushed(x.re), pushed(x.im)};
    else if constexpr (std::is_same_v<T, double>) {
        if (sizeof(void*) == 8) return x;
        const int* words = (const int*)&x;
        return ((__m128d)_mm_insert_epi32(_mm_cvtsi32_si128(get(words)), get(words + 1), 1))[0];
    } else return x;
}

// The element at p in every lane: from 4 bytes on by a load, so that it never passes through other registers.
template <class T> ZEQ_INLINE Vec<T> everywhere(const T* p) {
    if constexpr (sizeof(T) == 16) return load(p);
    else if constexpr (sizeof(T) == 8) return (Vec<T>)_mm_set1_pd(get((const double*)p));
    else if constexpr (sizeof(T) == 4) return (Vec<T>)_mm_set1_ps(get((const float*)p));
    else return splat(get(p));
}

// ---- N elements at once, whatever their size ---------------------------------------------------

// Where elements of different sizes meet, a step takes N of each: the low lanes of a register where
// they fill less than one, a few registers where they fill more.
template <class T, int registers> struct Wide { Vec<T> part[registers]; };
template <class T, int N> struct GroupOf { using type = Wide<T, N / lanes<T>>; };
template <class T, int N> requires (N <= lanes<T>) struct GroupOf<T, N> { using type = Vec<T>; };
template <class T, int N> using Group = typename GroupOf<T, N>::type;

template <int N, class T> ZEQ_INLINE Group<T, N> loadGroup(const T* p) {
    constexpr int bytes = N * sizeof(T);
    if constexpr (bytes > 16) {
        Group<T, N> group;
        for (const T* part = p; auto& v : group.part) v = load(part), part += lanes<T>;
        return group;
    }
    if constexpr (bytes == 16) return load(p);
    if constexpr (bytes == 12)
        return (Vec<T>)_mm_insert_epi32(_mm_loadl_epi64((const __m128i*)p), get((const int*)p + 2), 2);
    if constexpr (bytes == 8) return (Vec<T>)_mm_loadl_epi64((const __m128i*)p);
    if constexpr (bytes == 4) return (Vec<T>)_mm_cvtsi32_si128(get((const int*)p));
    if constexpr (bytes == 2) return (Vec<T>)_mm_cvtsi32_si128(get((const Zeq16u*)p));
    if constexpr (bytes == 1) return (Vec<T>)_mm_cvtsi32_si128(get((const Zeq8u*)p));
}

// The lower half of a register. (As integers, it would take the way through two others.)
template <class V> ZEQ_INLINE void storeHalf(void* p, V v) { put((double*)p, ((__m128d)v)[0]); }

template <int N, class T> ZEQ_INLINE void storeGroup(T* p, Group<T, N> group) {
    constexpr int bytes = N * sizeof(T);
    if constexpr (bytes > 16)
        for (const auto& v : group.part) store(p, v), p += lanes<T>;
    if constexpr (bytes == 16) store(p, group);
    if constexpr (bytes == 12) put((int*)p + 2, _mm_extract_epi32((__m128i)group, 2));
    if constexpr (bytes == 12 || bytes == 8) storeHalf(p, group);
    if constexpr (bytes == 4) put((int*)p, _mm_cvtsi128_si32((__m128i)group));
    if constexpr (bytes == 2) put((Zeq16u*)p, (Zeq16u)_mm_cvtsi128_si32((__m128i)group));
    if constexpr (bytes == 1) put((Zeq8u*)p, (Zeq8u)_mm_cvtsi128_si32((__m128i)group));
}

// ---- Less than a step --------------------------------------------------------------------------

// 1 to 15 bytes at p, as two words that overlap where the count is no power of two.
__attribute__((noinline, regparm(3))) inline __m128i loadBytes(const void* p, int n) {
    auto at = [=]<class Word>(int offset, Word) { return get((const Word*)((const char*)p + offset)); };
    if (n >= 8) {
        __m128i low = _mm_loadl_epi64((const __m128i*)p);
        __m128i high = _mm_loadl_epi64((const __m128i*)((const char*)p + n - 8));
        return _mm_unpacklo_epi64(low, _mm_srl_epi64(high, _mm_cvtsi32_si128(8 * (16 - n))));
    }
    if (n >= 4) {
        __m128i low = _mm_cvtsi32_si128(at(0, int{})), high = _mm_cvtsi32_si128(at(n - 4, int{}));
        return _mm_unpacklo_epi32(low, _mm_srl_epi32(high, _mm_cvtsi32_si128(8 * (8 - n))));
    }
    int first = at(0, Zeq8u{}), middle = at(n / 2, Zeq8u{}), last = at(n - 1, Zeq8u{});
    return _mm_cvtsi32_si128(first | middle << 8 * (n / 2) | last << 8 * (n - 1));
}

// The first n bytes of v to p, 1 to 15.
__attribute__((noinline, regparm(3))) inline void storeBytes(void* p, __m128i v, int n) {
    auto to = [=]<class Word>(int offset, Word x) { put((Word*)((char*)p + offset), x); };
    if (n >= 8) {
        __m128i count = _mm_cvtsi32_si128(8 * (n - 8)), rest = _mm_cvtsi32_si128(8 * (16 - n));
        __m128i end = _mm_or_si128(_mm_srl_epi64(v, count), _mm_sll_epi64(_mm_srli_si128(v, 8), rest));
        storeHalf(p, v);
        storeHalf((char*)p + n - 8, end);
    } else if (n >= 4) {
        __m128i end = _mm_srl_epi64(v, _mm_cvtsi32_si128(8 * (n - 4)));
        to(0, _mm_cvtsi128_si32(v));
        to(n - 4, _mm_cvtsi128_si32(end));
    } else {
        int word = _mm_cvtsi128_si32(v);
        to(0, (Zeq8u)word);
        to(n / 2, (Zeq8u)(word >> 8 * (n / 2)));
        to(n - 1, (Zeq8u)(word >> 8 * (n - 1)));
    }
}

// For each count of bytes, the shuffle that keeps them and repeats the first element behind them.
template <int elementSize> struct RepeatFirst {
    unsigned char lane[16][16];
    constexpr RepeatFirst() : lane() {
        for (int count = 0; count < 16; count++)
            for (int i = 0; i < 16; i++) lane[count][i] = i < count ? i : i % elementSize;
    }
};
template <int elementSize> alignas(16) inline constexpr RepeatFirst<elementSize> repeatFirst{};

// The first `count` elements at p, at least 1 and fewer than N; nothing beyond them is read. The
// other lanes repeat one of them, so that arithmetic on them raises no exception of its own.
template <int N, class T> ZEQ_INLINE Group<T, N> loadFirst(const T* p, int count) {
    if constexpr (N > lanes<T>) {
        Group<T, N> group{};
        for (auto& v : group.part) {
            v = count >= lanes<T> ? load(p) : count > 0 ? loadFirst<lanes<T>>(p, count) : group.part[0];
            p += lanes<T>, count -= lanes<T>;
        }
        return group;
    } else if constexpr (sizeof(T) == 8) {
        return everywhere(p);
    } else if constexpr (sizeof(T) == 4) {
        auto at = [=](int i) { return (__m128)_mm_cvtsi32_si128(get((const int*)p + i)); };
        return (Vec<T>)_mm_shuffle_ps(_mm_unpacklo_ps(at(0), at(count / 2)), at(count - 1), 0x04);
    } else {
        int bytes = count * sizeof(T);
        __m128i keep = _mm_load_si128((const __m128i*)repeatFirst<sizeof(T)>.lane[bytes]);
        return (Vec<T>)_mm_shuffle_epi8(loadBytes(p, bytes), keep);
    }
}

// Writes the first `count` elements of the group, at least 1 and fewer than N, and nothing beyond.
template <int N, class T> ZEQ_INLINE void storeFirst(T* p, Group<T, N> group, int count) {
    if constexpr (N > lanes<T>) {
        for (const auto& v : group.part) {
            if (count >= lanes<T>) store(p, v);
            else if (count > 0) storeFirst<lanes<T>>(p, v, count);
            p += lanes<T>, count -= lanes<T>;
        }
    } else if constexpr (sizeof(T) >= 4) {
        const bool single = sizeof(T) == 4 && count == 1;
        if (single) put((int*)p, _mm_cvtsi128_si32((__m128i)group));
        else storeHalf(p, group);
        if (sizeof(T) == 4 && count == 3) put((int*)p + 2, _mm_extract_epi32((__m128i)group, 2));
    } else {
        storeBytes(p, (__m128i)group, count * sizeof(T));
    }
}

// ---- The same from both ends -------------------------------------------------------------------

// Whether N elements, a power of two, have halves that fill bytes, words or registers.
template <class T, int N> constexpr bool hasEnds = N > 1 && std::has_single_bit(sizeof(T));

// A group from its halves, and the halves of a group.
template <int N, class T> ZEQ_INLINE Group<T, N> joined(const Group<T, N / 2>& low, const Group<T, N / 2>& high) {
    constexpr int bytes = N * sizeof(T);
    if constexpr (bytes > 32) {
        Group<T, N> group;
        constexpr int half = bytes / 32;
        for (int i = 0; i < half; i++) group.part[i] = low.part[i], group.part[half + i] = high.part[i];
        return group;
    } else if constexpr (bytes == 32) {
        return {{low, high}};
    } else {
        __m128i a = (__m128i)low, b = (__m128i)high;
        if constexpr (bytes == 16) return (Vec<T>)_mm_unpacklo_pd((__m128d)a, (__m128d)b);
        if constexpr (bytes == 8) return (Vec<T>)_mm_unpacklo_epi32(a, b);
        if constexpr (bytes == 4) return (Vec<T>)_mm_unpacklo_epi16(a, b);
        if constexpr (bytes == 2) return (Vec<T>)_mm_unpacklo_epi8(a, b);
    }
}
template <int N, class T, bool high> ZEQ_INLINE Group<T, N / 2> halfOf(const Group<T, N>& group) {
    constexpr int bytes = N * sizeof(T);
    if constexpr (bytes > 32) {
        Group<T, N / 2> half;
        for (int i = 0; i < bytes / 32; i++) half.part[i] = group.part[high * bytes / 32 + i];
        return half;
    }
    if constexpr (bytes == 32) return group.part[high];
    if constexpr (bytes <= 16 && !high) return group;
    if constexpr (bytes == 16 && high) return (Vec<T>)_mm_unpackhi_pd((__m128d)group, (__m128d)group);
    if constexpr (bytes < 16 && high) return (Vec<T>)_mm_srli_si128((__m128i)group, bytes / 2);
}

// 1 to N - 1 elements at p: the first and the last N / 2 of them, among which some may be the same. Where there are
// fewer, the group holds twice what it would hold for N / 2.
template <int N, class T> ZEQ_INLINE Group<T, N> loadEnds(const T* p, int count) {
    if constexpr (N > 2)
        if (count < N / 2) {
            auto few = loadEnds<N / 2>(p, count);
            return joined<N, T>(few, few);
        }
    const T* last = N == 2 ? p : p + count - N / 2;
    if constexpr (N * sizeof(T) == 16) return (Vec<T>)_mm_loadh_pd((__m128d)loadGroup<N / 2>(p), (const double*)last);
    else return joined<N, T>(loadGroup<N / 2>(p), loadGroup<N / 2>(last));
}

// Writes such a group back to where it was.
template <int N, class T> ZEQ_INLINE void storeEnds(T* p, const Group<T, N>& group, int count) {
    if constexpr (N > 2) {
        if (count < N / 2) return storeEnds<N / 2>(p, halfOf<N, T, false>(group), count);
        storeGroup<N / 2>(p + count - N / 2, halfOf<N, T, true>(group));
    }
    storeGroup<N / 2>(p, halfOf<N, T, false>(group));
}

}  // namespace zeq
