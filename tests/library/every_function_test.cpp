// What holds for every function of the library, whatever it does: null pointers and impossible numbers
// are refused, without a crash and without a byte written.
#include <gtest/gtest.h>
#include <limits.h>

#include <algorithm>
#include <map>
#include <regex>
#include <string_view>

#include "library/functions.h"
#include "support.h"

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

// Arguments that most functions can work with: pointers to zeros, and the number 1.
std::vector<Argument> plausibleFor(const Function& function) {
    std::vector<Argument> arguments;
    for (size_t i = 0; i < function.parameters.size(); i++) arguments.push_back({memory[i], 1});
    return arguments;
}

// Arguments that may be null: what came before a signal, and what some functions need or give and others don't.
bool mayBeNull(std::string_view function, std::string_view argument) {
    for (const char* name :
         {"pDlySrc", "pDlyDst", "pDlyLine", "pDlyLow", "pDlyHigh", "pInitBuffer", "pBuf", "pIndx"})
        if (argument == name) return true;
    if (function.find("RealToCplx") < function.size()) return argument.starts_with("pSrc");     // one of the two
    if (function.find("CrossCorr") < function.size()) return argument == "pBuffer";
    return function.find("LMSInit") < function.size() && argument == "pTaps";
}

void refusesNull(const Function& function) {
    for (size_t i = 0; i < function.parameters.size(); i++) {
        auto& parameter = function.parameters[i];
        if (!parameter.isPointer || mayBeNull(function.name, parameter.name)) continue;
        auto arguments = plausibleFor(function);
        arguments[i].pointer = nullptr;
        EXPECT_LT(function(arguments), 0) << parameter.name << " null";
    }
}

// Numbers that are no length, order or option.
void refusesImpossibleNumbers(const Function& function) {
    auto arguments = plausibleFor(function);
    bool hasNumber = false;
    for (size_t i = 0; i < arguments.size(); i++) {
        auto& parameter = function.parameters[i];
        if (parameter.isInt) arguments[i].number = INT_MIN;
        if (parameter.isUnsigned) arguments[i].number = 0;
        hasNumber |= (parameter.isInt || parameter.isUnsigned) && parameter.name != "seed";
    }
    EXPECT_TRUE(!hasNumber || function(arguments) < 0) << "impossible numbers";
}

// Vectors come before their length, single results behind it. The widest element counts.
void refusesLengthsThatNoMemoryHolds(const Function& function) {
    unsigned widest = 1;
    for (size_t i = 0; i < function.parameters.size(); i++) {
        widest = std::max(widest, function.parameters[i].elementSize);
        if (function.parameters[i].name != "len") continue;
        auto arguments = plausibleFor(function);
        arguments[i].number = UINT_MAX / widest + 1;
        EXPECT_TRUE(widest < 3 || function(arguments) < 0) << "length " << arguments[i].number;
        return;
    }
}

TEST(EveryFunction, RefusesBadArguments) {
    for (auto refuses : {refusesNull, refusesImpossibleNumbers, refusesLengthsThatNoMemoryHolds})
        for (const Function& function : functions())
            if (function.hasStatus) {
                SCOPED_TRACE(function.name);
                refuses(function);
                EXPECT_TRUE(untouchedBy(function.name));
            }
}

// A destination may be equal to a source whose elements are as large. Headers name those that have to lie apart; of
// bit strings, the bits around them differ.
TEST(EveryFunction, MayWriteOntoASource) {
    const std::regex apart("zeqs(ConjFlip|Conv(olve|Biased)|AutoCorr|CrossCorr|WTHaarInv|Copy.E).*");
    const std::regex result("pDst.*|pMagnitudes|pPhases");
    const std::vector<unsigned char> bits = randomBits<unsigned char>(sizeof memory);
    int pairs = 0;
    auto check = [&](const Function& function, size_t from, size_t to) {
        auto resultsAt = [&](size_t place, int len) {
            memcpy(memory, bits.data(), sizeof memory);
            auto arguments = plausibleFor(function);
            for (size_t i = 0; i < arguments.size(); i++)
                if (function.parameters[i].name == "len") arguments[i].number = len;
            arguments[to].pointer = memory[place];
            if (function.name.find("Haar") < function.name.size()) len /= 2;       // in each band
            const size_t bytes = function(arguments) < 0 ? 0 : len * function.parameters[to].elementSize;
            return std::vector(memory[place], memory[place] + bytes);
        };
        pairs += !resultsAt(to, 100).empty();
        for (int len : tellingLengths)
            ASSERT_EQ(resultsAt(to, len), resultsAt(from, len)) << function.parameters[from].name << ", len " << len;
    };
    for (const Function& function : functions()) {
        if (!function.hasStatus || std::regex_match(function.name, apart)) continue;
        SCOPED_TRACE(function.name);
        for (size_t to = 0; to < function.parameters.size(); to++)
            for (size_t from = 0; from < to; from++) {
                auto &source = function.parameters[from], &destination = function.parameters[to];
                const bool isPair = source.type.starts_with("const") && !destination.type.starts_with("const");
                if (isPair && source.elementSize >= destination.elementSize &&
                    std::regex_match(destination.name, result)) check(function, from, to);
            }
    }
    EXPECT_GE(pairs, 300);
    memset(memory, 0, sizeof memory);
}

// Programs may run with unmasked exceptions, where each one is a signal. The bytes make ordinary numbers of every
// type: 3.004 and 32.5 for floats.
TEST(EveryFunction, RaisesNoExceptionOnOrdinaryNumbers) {
    constexpr unsigned grave = _MM_EXCEPT_INVALID | _MM_EXCEPT_DIV_ZERO | _MM_EXCEPT_OVERFLOW;
    for (const Function& function : functions()) {
        auto needs = [&](const char* what) {
            return std::ranges::any_of(function.parameters, [=](auto& p) { return p.name.find(what) < p.name.size(); });
        };
        if (!function.hasStatus || needs("Spec") || needs("State")) continue;
        auto arguments = plausibleFor(function);
        for (int len : tellingLengths) {
            for (size_t i = 0; i < arguments.size(); i++) {
                memset(memory[i], 0x40, 2 * 16 * tellingLengths.back());
                if (function.parameters[i].name == "len") arguments[i].number = len;
            }
            unsigned raised = withControlWord(0x1F80, [&] { return function(arguments), _mm_getcsr() & grave; });
            EXPECT_EQ(raised, 0u) << function.name << ", len " << len;
        }
    }
    memset(memory, 0, sizeof memory);
}

// Programs may reach a function by its number, so names and order are final.
TEST(EveryFunction, HasItsOrdinal) {
    std::map<const char*, std::string> stubs;
    for (const Function& function : functions()) stubs[function.address] = function.name;
    EXPECT_EQ(stubs.size(), 1415u);
    const char* expected = stubs.begin()->first;
    unsigned hash = 2166136261;
    for (auto& [stub, name] : stubs) {
        ASSERT_EQ(stub, expected) << name;
        expected += 32;
        for (unsigned char c : name + "\n") hash = (hash ^ c) * 16777619;
    }
    EXPECT_EQ(hash, 0x33644FE9u);
}

}  // namespace
