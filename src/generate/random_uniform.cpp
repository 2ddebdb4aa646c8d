// Random numbers that are spread evenly between two bounds.
#include "blocks/integers.h"
#include "generate/random.h"

namespace {

using namespace zeq;

// What stands in the caller's block. A number is word * scale + mid.
template <class T> struct State {
    using Word = std::conditional_t<sizeof(T) == 8, Zeq64u, Zeq32u>;

    int id;                     // published, one for each type
    Zeq32u seed;
    T low, high;
    alignas(8) double mid, scale;
    RandomWords<Word> words;
};
static_assert(sizeof(State<Zeq8u>) == 56 && sizeof(State<Zeq16s>) == 56 && sizeof(State<Zeq32f>) == 56);
static_assert(sizeof(State<Zeq64f>) == 80);

template <class T> ZeqStatus getSize(int* pSize) {
    ZEQ_REQUIRE(notNull(pSize), ZEQ_ERR_NULL);
    put(pSize, (int)sizeof(State<T>));
    return ZEQ_OK;
}

// Bounds whose sum or difference leaves the range of floats are halved first. (Not every rounding mode makes such
// a sum infinite.)
template <class T> ZeqStatus init(RandUniformState* pState, int id, T low, T high, Zeq32u seed) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    constexpr double unit = sizeof(T) == 8 ? 0x1p-64 : 0x1p-32;
    auto isInRange = [](double x) { return std::abs(x) < highest<T>; };
    double sum = low + high, difference = high - low, mid = sum * 0.5, scale = difference * unit;
    if (!isInRange(sum)) mid = low * 0.5 + high * 0.5;
    if (!isInRange(difference)) scale = (high * 0.5 - low * 0.5) * (2 * unit);
    using Words = decltype(State<T>::words);
    put((State<T>*)pState, {id, seed, low, high, mid, scale, Words::from(seed)});
    return ZEQ_OK;
}

// word * scale, rounded once. A word has more digits than a double, so the product is the sum of several: that
// of the nearest double, what rounding took from it, and that of the rest of the word.
class LongScale {
    static constexpr Zeq64s upperHalf = ~0ll << 27;
    Vec<double> scale, high, low;

public:
    explicit LongScale(double x)
        : scale(splat(x)), high((Vec<double>)((Vec<Zeq64s>)scale & upperHalf)), low(scale - high) {}

    ZEQ_INLINE Vec<double> operator()(Vec<Zeq64s> word) const {
        // The halves of a word as doubles: a number whose last digit counts 1 takes 32 bits behind its first.
        constexpr double unit = 0x1p52, sign = 0x1p31;
        auto lower = (Vec<double>)((Vec<Zeq64u>)word % (1ull << 32) | bits<Zeq64u>(unit)) - unit;
        auto upper = (Vec<double>)((Vec<Zeq64u>)word >> 32 ^ bits<Zeq64u>(unit + sign)) - (unit + sign);
        upper *= 0x1p32;

        Vec<double> x = upper + lower, rest = upper - x + lower;
        auto xHigh = (Vec<double>)((Vec<Zeq64s>)x & upperHalf), xLow = x - xHigh, product = x * scale;
        Vec<double> lost = xHigh * high - product + xHigh * low + xLow * high + xLow * low;
        return product + (lost + rest * scale);
    }
};

template <class T> ZeqStatus generate(T* dst, int len, RandUniformState* pState, int id) {
    ZEQ_REQUIRE(notNull(dst, pState), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(len, dst), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(get((const int*)pState) == id, ZEQ_ERR_SPEC);
    State<T> state = get((const State<T>*)pState);
    const Vec<double> mid = splat(state.mid), scale = splat(state.scale);
    auto words = state.words;
    for (int i = 0; i < len;) {
        typename decltype(words)::Signed block[256];
        const int count = std::min(len - i, 256);
        words.fill(block, count);
        if constexpr (sizeof(T) == 8) {
            const LongScale scaled(state.scale);
            map(dst + i, count, [=](auto word) { return scaled(word) + mid; }, block);
        } else {
            mapBy<4>(dst + i, count, [=](Vec<Zeq32s> word) {
                auto number = eachPart(toDoubles(word), [=](auto x) { return x * scale + mid; });
                if constexpr (sizeof(T) == 4) return narrow(number);
                else return saturated<T>(toIntegers(number));
            }, block);
        }
        i += count;
    }
    // Nothing else in the state has changed.
    put((decltype(words)*)((char*)pState + offsetof(State<T>, words)), words);
    return ZEQ_OK;
}

}  // namespace

#define UNIFORM(T, id)                                                                                          \
    ZeqStatus zeqsRandUniformGetSize_##T(int* pSize) { return getSize<Zeq##T>(pSize); }                         \
    ZeqStatus zeqsRandUniformInit_##T(RandUniformState* pState, Zeq##T low, Zeq##T high, Zeq32u seed) {         \
        return init(pState, id, low, high, seed);                                                               \
    }                                                                                                           \
    ZeqStatus zeqsRandUniform_##T(Zeq##T* pDst, int len, RandUniformState* pState) {                            \
        return generate(pDst, len, pState, id);                                                                 \
    }
UNIFORM(8u, 35) UNIFORM(16s, 36) UNIFORM(32f, 37) UNIFORM(64f, 38)
