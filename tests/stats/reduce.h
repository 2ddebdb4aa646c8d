// What tests of functions from vectors to a value share.
#pragma once

#include <tuple>

#include "support.h"

// A source and the place where its first elements lie: some bytes from the start of fenced memory, or, with
// a negative offset, at its end.
template <class T> struct Placed {
    const std::vector<T>& values;
    Fence fence{};
    T* data = nullptr;

    Placed(const std::vector<T>& values) : values(values) {}
    void place(int len, int offset) {
        data = offset < 0 ? fence.template atEnd<T>(len) : (T*)(fence.template atStart<char>() + offset);
        for (int i = 0; i < len; i++) memcpy((void*)(data + i), &values[i % values.size()], sizeof(T));
    }
};

// The bytes that make up a result; those between its members are 0.
template <class R> std::vector<int> bytesOf(R result) {
#if __has_builtin(__builtin_clear_padding)
    __builtin_clear_padding(&result);
#endif
    const unsigned char* bytes = (const unsigned char*)&result;
    return {bytes, bytes + sizeof result};
}

// Calls `call(src..., len)` for many lengths and with the sources at many places, where the result must have
// the same bits. `check(result, len)` compares it with what it should be.
template <class Call, class Check, class... S>
void expectReduced(Call call, Check check, const std::vector<S>&... source) {
    std::tuple<Placed<S>...> sources(source...);
    std::vector<int> lengths = tellingLengths;
    lengths.push_back(1001);
    for (int len : lengths) {
        auto resultAt = [&](int offset) {
            return std::apply([&](auto&... src) {
                int apart = 1;
                (src.place(len, offset * apart++), ...);
                return call((const S*)src.data..., len);
            }, sources);
        };
        auto result = resultAt(0);
        check(result, len);
        if (testing::Test::HasFatalFailure()) return;
        for (int offset : {-1, 1, 2, 4, 8, 12, 16})
            ASSERT_EQ(bytesOf(resultAt(offset)), bytesOf(result)) << "len " << len << ", at " << offset;
    }
}

// Numbers within 1 of the offset.
template <class T> std::vector<T> randomNumbers(int count, unsigned seed = 1, double offset = 0) {
    std::mt19937 random(seed);
    auto number = [&] { return offset + random() % 20001 / 1e4 - 1; };
    std::vector<T> v(count);
    for (T& x : v) {
        if constexpr (requires { x.re; }) x.re = number(), x.im = number();
        else x = number();
    }
    return v;
}
