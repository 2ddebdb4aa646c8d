// What every vector-math kernel has in common: argument checks, control words, the walk over the
// vector, the elements that leave the fast formula, the status of the last of them.
//
// A function is a class that states its formula, the elements that it serves, and what becomes of the rest:
//
//     struct Exp32f {
//         Vec<float> fast(Vec<float> x) const;          the formula; whatever it gives for other lanes is
//                                                       replaced afterwards
//         auto regular(Vec<float> x) const;             a comparison: the lanes that fast() serves
//         VmathStatus special(float x, float* y) const; any other element: stores *y, says what it met
//     };
//     const VmathUnary<Zeq32f> zeq::VmathExp_32f = VmathVariants<Exp32f>();
//
// and a row in vmath.h that declares the record. All members are ZEQ_INLINE. Without regular() and
// special(), fast() serves every float there is. A function with two results gives a struct of them from
// fast() and stores both in special(x, y1, y2). One that declares keepsFlags gives the caller's error flags
// back, which the others clear.
//
// Steps run in the order of the vector, N elements each, and an element's result never depends on where
// it stands: special() has to agree with fast() wherever both could serve.
#pragma once

#include "blocks/forms.h"
#include "blocks/fpenv.h"
#include "blocks/lanes.h"
#include "vmath/vmath.h"

namespace zeq {

// Masks the exceptions. Callers who had some unmasked get their word back with the flags of before. To the
// others the kernel leaves no error flag behind, in either unit, or those of before if it keeps flags.
template <bool keepsFlags> class VmathControl {
    static constexpr unsigned errorFlags = 0x1F;
    unsigned before = MxcsrSetMasked(allMasked, allMasked);

public:
    VmathControl() = default;
    ~VmathControl() {
        if constexpr (!keepsFlags) {
            unsigned short x87;
            __asm__ volatile("fnstsw %0" : "=a"(x87) : : "memory");
            if (x87 & allFlags) __asm__ volatile("fnclex");
        }
        unsigned after = before;
        if ((before & allMasked) == allMasked) {
            if constexpr (!keepsFlags) after &= ~errorFlags;
            if (!(before & inexactFlag)) after |= MxcsrGet() & inexactFlag;
        }
        MxcsrRestore(after);
    }
    VmathControl(const VmathControl&) = delete;
    void operator=(const VmathControl&) = delete;
};

template <class Function, class S, class... D>
__attribute__((noinline, cold)) VmathStatus vmathSpecials(const Function& f, const S* x, unsigned lanes,
                                                          VmathStatus status, D*... dst) {
    for (; lanes; lanes &= lanes - 1) {
        int i = __builtin_ctz(lanes);
        if (VmathStatus met = f.special(x[i], dst + i...)) status = met;
    }
    return status;
}

template <int N, class Function, class S, class... D>
ZEQ_INLINE VmathStatus vmathRun(const Function& f, int len, const S* src, D*... dst) {
    ZEQ_REQUIRE(isLength(len, src, dst...), ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(notNull(src, dst...), ZEQ_ERR_NULL);
    VmathControl<requires { Function::keepsFlags; }> control;
    VmathStatus status = 0;

    // The elements from i on that x holds, `count` of them.
    auto step = [&](int i, Group<S, N> x, int count) __attribute__((always_inline)) {
        auto to = [=]<class T>(T* p, Group<T, N> y) __attribute__((always_inline)) {
            if (count == N) storeGroup<N>(p + i, y);
            else storeFirst<N>(p + i, y, count);
        };
        if constexpr (sizeof...(D) == 1) {
            to(dst..., f.fast(x));
        } else {
            auto [first, second] = f.fast(x);
            [&](auto* p, auto* q) __attribute__((always_inline)) { to(p, first), to(q, second); }(dst...);
        }
        if constexpr (requires { f.regular(x); }) {
            constexpr unsigned all = (1 << N) - 1;
            unsigned lanes = ~laneBits(f.regular(x)) & all >> (N - count);
            if (lanes) [[unlikely]] {
                S inputs[N];
                storeGroup<N>(inputs, x);
                status = vmathSpecials(f, inputs, lanes, status, dst + i...);
            }
        }
    };
    int i = 0;
    for (; i <= len - N; i += N) step(i, loadGroup<N>(src + i), N);
    if (i < len) step(i, loadFirst<N>(src + i, len - i), len - i);
    return status;
}

// The most accurate variant of a function of floats: the formula for doubles, rounded once.
template <class Single, class Double> struct Widened : Single {
    ZEQ_INLINE Vec<float> fast(Vec<float> x) const {
        return narrow(eachPart(widen(x), [](Vec<double> x) { return Double().fast(x); }));
    }
};

// The record of a function whose variants are these, of whatever type is declared.
template <class LA, class HA = LA, class EP = LA> struct VmathVariants {
    template <class S, class... D> constexpr operator VmathFunctionRecord<const S*, D*...>() const {
        return {kernel<LA, S, D...>, kernel<HA, S, D...>, kernel<EP, S, D...>};
    }

private:
    template <class Function, class S, class... D>
    static VmathStatus kernel(const S* src, D*... dst, int len) {
        return vmathRun<lanes<Part<S>>>(Function(), len, src, dst...);
    }
};

// The exported form of a kernel: checks in the order of all exports, and a status for the caller, where
// `domain` is the warning for elements that have no result.
template <auto kernel, ZeqStatus domain = ZEQ_OK, class T>
ZeqStatus vmathExport(const T* src, T* dst, int len) {
    ZEQ_REQUIRE_VECTORS(len, src, dst);
    VmathStatus status = kernel(src, dst, len);
    return status == VMATH_DOMAIN ? domain : status == VMATH_SINGULARITY ? +ZEQ_WARN_LOG_OF_ZERO : status;
}

}  // namespace zeq
