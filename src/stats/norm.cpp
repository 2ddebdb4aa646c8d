// Norms of floating-point vectors and of the difference of two.
#include "stats/extrema.h"
#include "stats/sums.h"

namespace {

using namespace zeq;

// ---- What a norm takes of an element -----------------------------------------------------------

// Complex elements come in groups of two registers.
template <class T> using Pair = Wide<T, 2>;

// One vector gives its elements as they are and two give their differences, so a norm below is
// written once, for a pack of one or two vectors.
template <class V> ZEQ_INLINE V element(V a) { return a; }
template <class V> ZEQ_INLINE V element(V a, V b) { return a - b; }
template <class T> ZEQ_INLINE Pair<T> element(Pair<T> a, Pair<T> b) {
    return {a.part[0] - b.part[0], a.part[1] - b.part[1]};
}

template <class V> ZEQ_INLINE V square(V x) { return x * x; }
// Real and imaginary parts lie side by side, so the horizontal add gives one sum of squares per
// complex element, in order: 3+4i becomes 9 + 16 = 25. Two registers of elements shrink to one of
// reals.
ZEQ_INLINE Vec<float> square(Pair<Zeq32fc> z) { return _mm_hadd_ps(square(z.part[0]), square(z.part[1])); }
ZEQ_INLINE Vec<double> square(Pair<Zeq64fc> z) { return _mm_hadd_pd(square(z.part[0]), square(z.part[1])); }

using zeq::magnitude;
template <class T> ZEQ_INLINE auto magnitude(Pair<T> z) { return root(square(z)); }

// ---- The norms, in double precision ------------------------------------------------------------

// The largest magnitude. NaNs are passed over.
template <class T, class... S> ZEQ_INLINE double Inf(int len, const T* src, const S*... other) {
    using R = Part<T>;
    // `larger` gives its second argument where either is a NaN, so the maximum so far has to stand
    // second, or a NaN would replace it. The lanes start at 0, which is what a vector of nothing
    // but NaNs gives. Squares order complex elements as their magnitudes do, so one root at the
    // end is enough.
    auto most = fold<lanes<R>>(len, Vec<R>{}, [](Vec<R> most, auto... x) __attribute__((always_inline)) {
        if constexpr (isComplex<T>) return larger(square(element(x...)), most);
        else return larger(magnitude(element(x...)), most);
    }, Max, src, other...);
    R result = across(most, Max);
    return isComplex<T> ? root(splat(result))[0] : result;
}

template <class T, class... S> ZEQ_INLINE double L1(int len, const T* src, const S*... other) {
    // The group size is that of the real type: so many complex elements fill two registers, and
    // their magnitudes one.
    return sumOfMany<Part<T>, lanes<Part<T>>>(len, [](auto... x) __attribute__((always_inline)) {
        return magnitude(element(x...));
    }, src, other...)[0];
}

template <class T, class... S> ZEQ_INLINE double L2(int len, const T* src, const S*... other) {
    // A squared magnitude is the sum of the squares of both parts, and differences are taken part
    // by part, so twice as many reals give the same sum: 3+4i adds 9 and 16, with the root 5.
    if constexpr (isComplex<T>) return L2(2 * len, (const Part<T>*)src, (const Part<T>*)other...);
    else return root(sumOfMany<T>(len, [](auto... x) __attribute__((always_inline)) {
        return square(element(x...));
    }, src, other...))[0];
}

}  // namespace

// `norm` is both the function called and a piece of the export's name. The result is narrowed to R
// only here, after the whole norm is known.
#define NORM(norm, types, T, R)                                                                                  \
    ZeqStatus zeqsNorm_##norm##_##types(const Zeq##T* pSrc, int len, Zeq##R* pNorm) {                            \
        ZEQ_REQUIRE_VECTORS(len, pSrc, single(pNorm));                                                           \
        return put(pNorm, (Zeq##R)norm(len, pSrc)), ZEQ_OK;                                                      \
    }                                                                                                            \
    ZeqStatus zeqsNormDiff_##norm##_##types(const Zeq##T* pSrc1, const Zeq##T* pSrc2, int len, Zeq##R* pNorm) {  \
        ZEQ_REQUIRE_VECTORS(len, pSrc1, pSrc2, single(pNorm));                                                   \
        return put(pNorm, (Zeq##R)norm(len, pSrc1, pSrc2)), ZEQ_OK;                                              \
    }

NORM(Inf, 32f, 32f, 32f) NORM(Inf, 64f, 64f, 64f) NORM(Inf, 32fc32f, 32fc, 32f) NORM(Inf, 64fc64f, 64fc, 64f)
NORM(L1, 32f, 32f, 32f) NORM(L1, 64f, 64f, 64f) NORM(L1, 32fc64f, 32fc, 64f) NORM(L1, 64fc64f, 64fc, 64f)
NORM(L2, 32f, 32f, 32f) NORM(L2, 64f, 64f, 64f) NORM(L2, 32fc64f, 32fc, 64f) NORM(L2, 64fc64f, 64fc, 64f)
