// Random numbers of a normal distribution.
#include "blocks/integers.h"
#include "blocks/parts.h"
#include "generate/random.h"
#include "vmath/ln.h"

namespace {

using namespace zeq;

// A point within the unit circle makes two normal numbers. Each is one of its coordinates times the factor and
// the standard deviation, plus the mean.
struct Point {
    double factor, u1, u2;
};

// What stands in the caller's block.
template <class T> struct State {
    int id;                     // published, one for each type
    Zeq32u seed;
    T mean, deviation;
    RandomWords<Zeq32u> words;
    int isSpent;                // 0 while the number of u1 is still to be given out
    alignas(8) Point last;
};
template <class T> constexpr int stateSize = sizeof(T) <= 2 ? 64 : sizeof(T) == 4 ? 72 : 80;

template <class T> ZeqStatus getSize(int* pSize) {
    static_assert(sizeof(State<T>) <= stateSize<T>);
    ZEQ_REQUIRE(notNull(pSize), ZEQ_ERR_NULL);
    put(pSize, stateSize<T>);
    return ZEQ_OK;
}

template <class T> ZeqStatus init(RandGaussState* pState, int id, T mean, T deviation, Zeq32u seed) {
    ZEQ_REQUIRE(notNull(pState), ZEQ_ERR_NULL);
    put((State<T>*)pState, {id, seed, mean, deviation, RandomWords<Zeq32u>::from(seed), 1, {}});
    return ZEQ_OK;
}

// So many points at a time.
struct Points {
    static constexpr int most = 128;
    alignas(16) double u[most + 1][2], square[most + 1], factor[most];

    // Never takes a word more than it needs, so that the sequence doesn't depend on the lengths of calls.
    void draw(RandomWords<Zeq32u>& words, int wanted) {
        for (int i = 0; i < wanted;) {
            const int x = words.next(), y = words.next();
            Vec<double> point = Vec<double>{(double)x, (double)y} * 0x1p-31, squares = point * point;
            store(u[i], point);
            square[i] = squares[0] + squares[1];
            i += square[i] > 0 && square[i] < 1;
        }
        mapOnce<2>(factor, wanted, [](auto square) { return root(logarithm(square).rounded() * -2 / square); }, square);
    }
};

template <class T> void convert(const double* numbers, T* dst, int len) {
    if constexpr (sizeof(T) == 8) map(dst, len, [](auto x) { return x; }, numbers);
    else mapBy<4>(dst, len, [](const auto& x) {
        if constexpr (sizeof(T) == 4) return narrow(x);
        else return saturated<T>(toIntegers(x));
    }, numbers);
}

template <class T> ZeqStatus generate(T* dst, int len, RandGaussState* pState, int id) {
    ZEQ_REQUIRE(notNull(dst, pState), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(len, dst), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(get((const int*)pState) == id, ZEQ_ERR_SPEC);
    State<T> state = get((const State<T>*)pState);
    auto normal = [mean = splat((double)state.mean), deviation = splat((double)state.deviation)]
                  (Vec<double> u, double factor) { return u * deviation * factor + mean; };
    Points points;
    int i = 0;
    if (!state.isSpent) {
        store(points.u[0], normal(splat(state.last.u1), state.last.factor));
        convert(points.u[0], dst, 1);
        state.isSpent = 1, i = 1;
    }
    while (i < len) {
        const int count = std::min(Points::most, (len - i - 1) / 2 + 1), numbers = std::min(2 * count, len - i);
        points.draw(state.words, count);
        state.last = {points.factor[count - 1], points.u[count - 1][0], points.u[count - 1][1]};
        state.isSpent = numbers % 2 == 0;
        for (int k = 0; k < count; k++)         // the second coordinate comes first
            store(points.u[k], normal(swapParts(load(points.u[k])), points.factor[k]));
        convert(points.u[0], dst + i, numbers);
        i += numbers;
    }
    put((State<T>*)pState, state);
    return ZEQ_OK;
}

}  // namespace

#define GAUSS(T, id)                                                                                            \
    ZeqStatus zeqsRandGaussGetSize_##T(int* pSize) { return getSize<Zeq##T>(pSize); }                           \
    ZeqStatus zeqsRandGaussInit_##T(RandGaussState* pState, Zeq##T mean, Zeq##T stdDev, Zeq32u seed) {          \
        return init(pState, id, mean, stdDev, seed);                                                            \
    }                                                                                                           \
    ZeqStatus zeqsRandGauss_##T(Zeq##T* pDst, int len, RandGaussState* pState) {                                \
        return generate(pDst, len, pState, id);                                                                 \
    }
GAUSS(8u, 39) GAUSS(16s, 40) GAUSS(32f, 41) GAUSS(64f, 42)
