// The one loop behind most functions: apply a rule to every element of one or more vectors.
//
//     map(pDst, len, [](auto a, auto b) { return a & b; }, pSrc1, pSrc2);
//
// The rule sees whole registers, so that any instruction can state it. The sources may be equal to the
// destination, any address and any length of 1 or more will do, and the result of an element never
// depends on where in the vector it stands. The rule may be applied to an element more than once, and
// in any order; it can note what it met by setting bits, but not count.
#pragma once

#include <algorithm>

#include "blocks/check.h"
#include "blocks/vec.h"

namespace zeq {

// N elements at a time, a power of two; where a type fills less or more than a register with them, the rule takes
// or gives a Group<T, N>.
template <int N, class D, class Rule, class... S>
ZEQ_INLINE void mapBy(D* dst, int len, Rule rule, const S*... src) {
    static_assert(std::has_single_bit((unsigned)N));
    if (len < N) {
        if constexpr (hasEnds<D, N> && (hasEnds<S, N> && ...))
            return storeEnds<N>(dst, (Group<D, N>)rule(loadEnds<N>(src, len)...), len);
        else return storeFirst<N>(dst, (Group<D, N>)rule(loadFirst<N>(src, len)...), len);
    }
    // The first and the last step are computed before anything is written and stored at the end. So
    // there is no remainder.
    Group<D, N> first = rule(loadGroup<N>(src)...);
    if (len == N) return storeGroup<N>(dst, first);
    Group<D, N> last = rule(loadGroup<N>(src + len - N)...);
    D* end = dst + len - N;
    if (len > 2 * N) {
        // One index counts up to zero at the last step.
        ((src += len - N), ...);
        auto storeAt = [=](ptrdiff_t i) __attribute__((always_inline)) {
            storeGroup<N>(end + i, (Group<D, N>)rule(loadGroup<N>(src + i)...));
        };
        constexpr unsigned step = std::min<unsigned>(16, N * sizeof(D));
        ptrdiff_t i = N - (len - N);
        // In long vectors every store between them falls on a 16-byte boundary. In short ones it costs more to write
        // across the first step: whoever reads the vector next has to wait.
        if (len >= 16 * N) i -= (uintptr_t)dst % step / sizeof(D);
        if (i & N) storeAt(i), i += N;          // an odd number of steps is left
        for (; i < -N; i += 2 * N) storeAt(i), storeAt(i + N);
    }
    storeGroup<N>(dst, first);
    storeGroup<N>(end, last);
}

// As many at a time as fill a register with the largest of the types.
template <class D, class Rule, class... S>
ZEQ_INLINE void map(D* dst, int len, Rule rule, const S*... src) {
    mapBy<16 / std::max({sizeof(D), sizeof(S)...})>(dst, len, rule, src...);
}

// The same, from the first element to the last, with a single copy of the rule in the loop's code: for
// rules that are long. A length of 0 will do as well.
template <int N, class D, class Rule, class... S>
ZEQ_INLINE void mapOnce(D* dst, int len, Rule rule, const S*... src) {
    for (int i = 0; i < len; i += N) {
        bool whole = len - i >= N;
        Group<D, N> y = rule(whole ? loadGroup<N>(src + i) : loadFirst<N>(src + i, len - i)...);
        if (whole) storeGroup<N>(dst + i, y);
        else storeFirst<N>(dst + i, y, len - i);
    }
}

// map() as a whole function, which checks its arguments first.
template <class D, class Rule, class... S>
ZEQ_INLINE ZeqStatus apply(D* dst, int len, Rule rule, const S*... src) {
    ZEQ_REQUIRE_VECTORS(len, src..., dst);
    map(dst, len, rule, src...);
    return ZEQ_OK;
}

}  // namespace zeq
