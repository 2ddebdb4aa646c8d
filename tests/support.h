// What the tests share: vectors between guard bytes at any address, and the lengths and placements at
// which a vector function can go wrong.
#pragma once

#include <gtest/gtest.h>
#include <limits.h>
#include <math.h>
#include <string.h>
#include <sys/mman.h>
#include <xmmintrin.h>

#include <algorithm>
#include <initializer_list>
#include <random>
#include <vector>

#include "zeqsp.h"

// `len` elements that start `offset` bytes past a 64-byte boundary, between guard bytes. Give it the
// values to hold, or use it as a destination; intact() says that nothing around it was written.
template <class T> class Guarded {
    static constexpr int guard = 64;
    std::vector<unsigned char> memory;
    size_t start, size;

public:
    explicit Guarded(int len, int offset = 0)
        : memory(len * sizeof(T) + 3 * guard + offset, 0xA5), size(len * sizeof(T)) {
        size_t boundary = (guard - (size_t)memory.data() % guard) % guard;
        start = boundary + guard + offset;
    }
    Guarded(const std::vector<T>& values, int offset = 0) : Guarded((int)values.size(), offset) {
        if (size) memcpy(memory.data() + start, values.data(), size);
    }

    T* data() { return reinterpret_cast<T*>(memory.data() + start); }
    operator T*() { return data(); }

    std::vector<T> values() const {
        std::vector<T> v(size / sizeof(T));
        if (size) memcpy((void*)v.data(), memory.data() + start, size);
        return v;
    }

    bool intact() const {
        for (size_t i = 0; i < memory.size(); i++)
            if ((i < start || i >= start + size) && memory[i] != 0xA5) return false;
        return true;
    }
};

// Memory between two pages that can't be touched: a vector at its start or its end shows every access
// beyond it by a crash, reads too.
class Fence {
    static constexpr size_t page = 4096;
    const size_t size;
    char* const memory;

public:
    explicit Fence(size_t room = 16 * page)
        : size((room + page - 1) / page * page),
          memory((char*)mmap(nullptr, size + 2 * page, PROT_NONE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0) + page) {
        mprotect(memory, size, PROT_READ | PROT_WRITE);
    }
    ~Fence() { munmap(memory - page, size + 2 * page); }
    Fence(const Fence&) = delete;

    template <class T> T* atStart() { return (T*)memory; }
    template <class T> T* atEnd(int len) { return (T*)(memory + size - len * sizeof(T)); }
};

// Whether an emulator stands in for the processor: it keeps the second of two NaNs, where a processor keeps
// the first. Long tests take a sample there.
inline bool emulated() {
    const Zeq32u nans[] = {0x7FC00001, 0x7FC00002};
    float sum, second;
    memcpy(&sum, &nans[0], 4), memcpy(&second, &nans[1], 4);
    __asm__ volatile("addss %1, %0" : "+x"(sum) : "x"(second));
    return memcmp(&sum, &second, 4) == 0;
}

// True where two vectors hold the same bits: -0.0 differs from 0.0, a NaN equals itself.
template <class T>
testing::AssertionResult sameBits(const std::vector<T>& expected, const std::vector<T>& actual) {
    if (expected.size() != actual.size()) return testing::AssertionFailure() << "lengths differ";
    for (size_t i = 0; i < expected.size(); i++)
        if (memcmp(&expected[i], &actual[i], sizeof(T)) != 0)
            return testing::AssertionFailure()
                   << "element " << i << " of " << expected.size() << " is "
                   << testing::PrintToString(actual[i]) << ", not " << testing::PrintToString(expected[i]);
    return testing::AssertionSuccess();
}

// Lengths around every step that a loop over registers can take.
inline const std::vector<int> tellingLengths = {1,  2,  3,  4,  5,  7,  8,  9,  12, 15,  16,  17,  23, 31,
                                                32, 33, 47, 48, 49, 63, 64, 65, 79, 100, 127, 128, 129, 300};

// Byte offsets of a source and a destination that matter: aligned, aligned to the element, odd.
struct Placement { int src, dst; };
inline const std::vector<Placement> tellingPlacements = {{0, 0}, {4, 0}, {0, 8}, {8, 8}, {1, 0}, {0, 3}, {5, 7}};

// Random bits: every value of an integer type, and among floats NaNs, infinities and denormals.
template <class T> std::vector<T> randomBits(int len, unsigned seed = 1) {
    std::mt19937 random(seed);
    std::vector<T> v(len);
    unsigned char* bytes = reinterpret_cast<unsigned char*>(v.data());
    for (size_t i = 0; i < len * sizeof(T); i++) bytes[i] = random();
    return v;
}

// ---- The SSE control word ------------------------------------------------------------------------

// What work() gives with this word. Compilers know nothing of the word: the barriers keep the work within.
template <class Work> auto withControlWord(unsigned word, Work work) {
    const unsigned before = _mm_getcsr();
    auto barrier = [](const void* p) { __asm__ volatile("" : : "r"(p) : "memory"); };
    _mm_setcsr(word);
    barrier(&work);
    auto result = work();
    barrier(&result);
    _mm_setcsr(before);
    return result;
}

// What a formula gives that rounds to nearest, whatever the word.
template <class Formula> auto toNearest(Formula formula) { return withControlWord(0x1F80, formula); }

// x as the integer that the word makes of it. (Long doubles have a control word of their own.)
inline long double roundedAsTold(long double x) {
    switch (_MM_GET_ROUNDING_MODE()) {
    case _MM_ROUND_DOWN: return floorl(x);
    case _MM_ROUND_UP: return ceill(x);
    case _MM_ROUND_TOWARD_ZERO: return truncl(x);
    default: return rintl(x);
    }
}

// Runs the check with every word that can make a difference: each rounding mode, and denormals that are
// flushed to zero, taken for it, or both. What the check computes follows the word too, so that a plain
// formula of floats still tells what a function gives that follows it.
template <class Check> void forEveryControlWord(Check check) {
    for (unsigned bits : {0x0000, 0x2000, 0x4000, 0x6000, 0x8000, 0x0040, 0x8040}) {
        const unsigned word = 0x1F80 | bits;
        SCOPED_TRACE(testing::Message() << "control word " << std::hex << word);
        unsigned after = withControlWord(word, [&] { return check(), _mm_getcsr() & ~0x3Fu; });
        ASSERT_EQ(after, word);
        if (testing::Test::HasFatalFailure()) return;
    }
}

// ---- Element-wise functions ----------------------------------------------------------------------

// Both forms of a function as one: in place where the destination is the source.
auto bothForms(auto outOfPlace, auto inPlace) {
    return [=](auto* src, auto* dst, int len) { return src == dst ? inPlace(dst, len) : outOfPlace(src, dst, len); };
}

// Checks an element-wise function against its rule: `call` gets (src, dst, len) and runs the function
// once out of place and once with dst equal to src. The rule gets the element, and its index if it
// takes one. A few runs have other control words than the usual one; the rule has the same then.
template <class S, class D, class Call, class Rule>
void expectMap(const std::vector<S>& source, Call call, Rule rule) {
    Fence srcFence, dstFence;
    auto expectLength = [&](int len, const std::vector<Placement>& placements) {
        std::vector<S> input(len);
        for (int i = 0; i < len; i++) input[i] = source[i % source.size()];
        std::vector<D> expected(len);
        for (int i = 0; i < len; i++) {
            if constexpr (std::is_invocable_v<Rule, S, int>) expected[i] = rule(input[i], i);
            else expected[i] = rule(input[i]);
        }
        for (bool atEnd : {false, true}) {
            S* src = atEnd ? srcFence.atEnd<S>(len) : srcFence.atStart<S>();
            D* dst = atEnd ? dstFence.atEnd<D>(len) : dstFence.atStart<D>();
            memcpy((void*)src, input.data(), len * sizeof(S));
            ASSERT_EQ(call(src, dst, len), ZEQ_OK);
            ASSERT_TRUE(sameBits(expected, {dst, dst + len})) << "len " << len;
        }
        for (Placement at : placements) {
            SCOPED_TRACE(testing::Message() << "len " << len << ", offsets " << at.src << ", " << at.dst);
            Guarded<S> src(input, at.src);
            Guarded<D> dst(len, at.dst);
            ASSERT_EQ(call(src.data(), dst.data(), len), ZEQ_OK);
            ASSERT_TRUE(sameBits(expected, dst.values()));
            ASSERT_TRUE(dst.intact());
            ASSERT_TRUE(sameBits(input, src.values()));
            if constexpr (std::is_same_v<S, D>) {
                ASSERT_EQ(call(src.data(), src.data(), len), ZEQ_OK);
                ASSERT_TRUE(sameBits(expected, src.values())) << "in place";
                ASSERT_TRUE(src.intact()) << "in place";
            }
        }
    };
    for (int len : tellingLengths) {
        expectLength(len, tellingPlacements);
        if (testing::Test::HasFatalFailure()) return;
    }
    forEveryControlWord([&] { expectLength(300, {{0, 0}}); });
}
