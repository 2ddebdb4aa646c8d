// What holds for every function of the library, whatever it does: null pointers and impossible numbers
// are refused, without a crash and without a byte written.
#include <gtest/gtest.h>
#include <limits.h>
#include <string.h>

#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace {

struct Function {
    std::string name;
    std::function<void()> refusesBadArguments, refusesHugeLength;
};
std::vector<Function>& functions() {
    static std::vector<Function> all;
    return all;
}

// The address of each exported function.
std::map<const char*, std::string>& stubs() {
    static std::map<const char*, std::string> all;
    return all;
}

}  // namespace

// Here the public header registers each function that it declares.
#define ZEQAPI(result, name, arguments) \
    result ZEQCALL name arguments;      \
    static const bool known_##name = learn(#name, #arguments, name);

namespace {

template <class Result, class... Arguments>
bool learn(const char* name, const char* arguments, __attribute__((stdcall)) Result (*function)(Arguments...));

}  // namespace

#include "zeqsp.h"

namespace {

// Room for every vector, block and result that an argument can point to, all zeros.
constexpr int room = 1 << 14, mostArguments = 16;
alignas(64) unsigned char memory[mostArguments][room];

// Whether the function has left it so. Init may have begun with its block.
bool untouchedBy(const std::string& function) {
    bool untouched = true;
    for (auto& part : memory)
        for (unsigned char& byte : part) untouched &= byte == 0, byte = 0;
    return untouched || function.find("Init") < function.size();
}

// An argument that most functions can work with: a pointer to zeros, the number 1.
template <class T> T plausible(int position) {
    if constexpr (std::is_pointer_v<T>) return (T)memory[position];
    else if constexpr (requires(T x) { x.re; }) return T{1, 1};
    else return T(1);
}

// The same with one null pointer, or with numbers that are no length, order or option.
template <class T> T orNull(int position, int nullAt) {
    if constexpr (std::is_pointer_v<T>) return position == nullAt ? nullptr : plausible<T>(position);
    else return plausible<T>(position);
}
template <class T> T orImpossible(int position) {
    if constexpr (std::is_same_v<T, int>) return INT_MIN;
    if constexpr (std::is_same_v<T, unsigned>) return 0;
    return plausible<T>(position);
}

// Arguments that may be null: what came before a signal, and what some functions need or give and others don't.
bool mayBeNull(std::string_view function, std::string_view argument) {
    for (const char* name : {"pDlySrc", "pDlyDst", "pDlyLine", "pDlyLow", "pDlyHigh", "pInitBuffer", "pBuf", "pIndx"})
        if (argument == name) return true;
    if (function.find("RealToCplx") < function.size()) return argument.starts_with("pSrc");     // one of the two
    if (function.find("CrossCorr") < function.size()) return argument == "pBuffer";
    return function.find("LMSInit") < function.size() && argument == "pTaps";
}

// The names in a list of arguments.
std::vector<std::string> namesIn(const char* arguments) {
    std::vector<std::string> names(1);
    for (const char* p = arguments; *p != ')'; p++)
        if (*p == ',') names.emplace_back();
        else if (isalnum(*p)) names.back() += *p;
        else names.back().clear();
    return names;
}

// The same with a length in its place.
template <class T> T orLength(int position, int lengthAt, unsigned len) {
    if constexpr (std::is_same_v<T, int> || std::is_same_v<T, unsigned>)
        if (position == lengthAt) return T(len);
    return plausible<T>(position);
}

// The bytes of a vector's element. What rows of vectors hold, no type says.
template <class T> constexpr unsigned elementSize = 1;
template <class T> requires(!std::is_pointer_v<T> && requires { sizeof(T); })
constexpr unsigned elementSize<T*> = sizeof(T);

template <class Result, class... Arguments>
bool learn(const char* name, const char* arguments, __attribute__((stdcall)) Result (*function)(Arguments...)) {
    stubs()[(const char*)function] = name;
    if constexpr (std::is_same_v<Result, ZeqStatus>) {
        const std::vector<std::string> names = namesIn(arguments);
        constexpr bool isPointer[] = {std::is_pointer_v<Arguments>...};
        constexpr bool isNumber[] = {std::is_same_v<Arguments, int> || std::is_same_v<Arguments, unsigned>...};
        auto call = [=]<size_t... i>(std::index_sequence<i...>, auto argument) {
            return function(argument.template operator()<Arguments>(i)...);
        };
        auto positions = std::index_sequence_for<Arguments...>();
        functions().push_back({name, [=] {
            for (int nullAt = 0; nullAt < (int)names.size(); nullAt++)
                if (isPointer[nullAt] && !mayBeNull(name, names[nullAt])) {
                    ZeqStatus status = call(positions, [=]<class T>(int i) { return orNull<T>(i, nullAt); });
                    EXPECT_LT(status, 0) << names[nullAt] << " null";
                }
            bool hasNumber = false;
            for (size_t i = 0; i < names.size(); i++) hasNumber |= isNumber[i] && names[i] != "seed";
            if (hasNumber) {
                ZeqStatus status = call(positions, []<class T>(int i) { return orImpossible<T>(i); });
                EXPECT_LT(status, 0) << "impossible numbers";
            }
        }, [=] {
            // Vectors come before their length, single results behind it. The widest element counts.
            constexpr unsigned sizes[] = {elementSize<Arguments>...};
            const int lengthAt = std::find(names.begin(), names.end(), "len") - names.begin();
            unsigned widest = lengthAt > 0 ? *std::max_element(sizes, sizes + lengthAt) : 1;
            if (lengthAt == (int)names.size() || widest < 3) return;
            unsigned len = UINT_MAX / widest + 1;
            EXPECT_LT(call(positions, [=]<class T>(int i) { return orLength<T>(i, lengthAt, len); }), 0);
        }});
    }
    return true;
}

// Programs may reach a function by its number, so names and order are final.
TEST(EveryFunction, HasItsOrdinal) {
    EXPECT_EQ(stubs().size(), 1415u);
    const char* expected = stubs().begin()->first;
    unsigned hash = 2166136261;
    for (auto& [stub, name] : stubs()) {
        ASSERT_EQ(stub, expected) << name;
        expected += 32;
        for (unsigned char c : name + "\n") hash = (hash ^ c) * 16777619;
    }
    EXPECT_EQ(hash, 0x33644FE9u);
}

TEST(EveryFunction, RefusesBadArguments) {
    for (auto& function : functions()) {
        SCOPED_TRACE(function.name);
        function.refusesBadArguments();
        EXPECT_TRUE(untouchedBy(function.name));
    }
}

TEST(EveryFunction, RefusesLengthsThatNoMemoryHolds) {
    for (auto& function : functions()) {
        SCOPED_TRACE(function.name);
        function.refusesHugeLength();
        EXPECT_TRUE(untouchedBy(function.name));
    }
}

}  // namespace
