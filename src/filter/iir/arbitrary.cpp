#include "filter/iir/arbitrary.h"

#include <utility>

namespace zeq {
namespace {

// What a register's worth of inputs or outputs, each spread over its own register, adds to the sums of coming
// outputs, from index `from` on. The sums move on by a register.
template <class T, int... j>
ZEQ_INLINE void passOn(T* sums, const T* taps, int order, const Vec<T>* each, int from) {
    constexpr int N = lanes<T>;
    for (int k = from; k < order + N; k += N) {
        Vec<T> sum = load(sums + k);
        ((sum += multiplied<T>(load(taps + k - j), each[j])), ...);
        store(sums + k - N, sum);
    }
}

// Whole registers of outputs. An output goes into the next one last, after all that was known before: only that
// step is serial. Inputs are a register ahead, and what they add to outputs is ready when those are due.
template <class T, int... j>
int filterRegisters(const Taps<T>& taps, T* delay, const T* x, T* y, int len, std::integer_sequence<int, j...>) {
    constexpr int N = lanes<T>;
    const T *b = taps.forward + N, *a = taps.feedback + N;
    const Vec<T> first[N] = {everywhere(b + j)...};
    const int order = taps.order;
    T* sums = taps.sums;
    auto fromInputs = [=, &first](int i) __attribute__((always_inline)) {
        Vec<T> in = load(x + i), sum = load(delay);
        ((sum += multiplied<T>(first[j], raised<j, T>(in))), ...);
        __asm__("" : "+m"(sum));  // it isn't needed before the next register of outputs
        const Vec<T> each[N] = {spread<j, T>(in)...};
        passOn<T, j...>(delay, b, order, each, N);
        return sum;
    };

    if (len < N) return 0;
    for (int k = 0; k < order + 2 * N; k += N) store(sums + k, Vec<T>{});
    Vec<T> sum = fromInputs(0);
    int i = 0;
    for (; i <= len - N; i += N) {
        // The inputs' part comes first, while it has all registers.
        Vec<T> each[N], next = i <= len - 2 * N ? fromInputs(i + N) + load(sums + N) : load(sums + N);
        ((each[j] = spread<j, T>(sum), storeGroup<1>(y + i + j, each[j]),
          sum += multiplied<T>(load(a - j), each[j]), next += multiplied<T>(load(a + N - j), each[j])), ...);
        passOn<T, j...>(sums, a, order, each, 2 * N);
        sum = next;
    }
    store(sums, sum);
    for (int k = 0; k < order; k += N) store(delay + k, load(delay + k) + load(sums + k));
    return i;
}

}  // namespace

template <class T> void filterArbitrary(const Taps<T>& taps, T* delay, const T* x, T* y, int len) {
    constexpr int N = lanes<T>;
    const T *b = taps.forward + N, *a = taps.feedback + N;
    const int order = taps.order;
    int i = 0;
    if constexpr (N > 1) i = filterRegisters(taps, delay, x, y, len, std::make_integer_sequence<int, N>());
    for (; i < len; i++) {
        Vec<T> in = everywhere(x + i), out = spread<0, T>(multiplied<T>(everywhere(b), in) + load(delay));
        storeGroup<1>(y + i, out);
        for (int k = 0; k < order; k += N) {
            Vec<T> past = load(delay + k + 1), fromIn = tapTimes(b + k + 1, in), fromOut = tapTimes(a + k + 1, out);
            store(delay + k, N > 1 ? (fromIn + fromOut) + past : (fromIn + past) + fromOut);
        }
    }
    memset((void*)(delay + order), 0, 2 * N * sizeof(T));       // infinities leave NaNs there
}

#define ARBITRARY(T) template ZEQ_SHARED void filterArbitrary<T>(const Taps<T>&, T*, const T*, T*, int);
ARBITRARY(Zeq32f) ARBITRARY(Zeq64f) ARBITRARY(Zeq32fc) ARBITRARY(Zeq64fc)

}  // namespace zeq
