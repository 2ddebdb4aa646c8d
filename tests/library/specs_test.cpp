// Specs and states carry an id, by which a call tells a block that it can't use: zeros, one that another Init
// made, one whose Init failed. It returns ZEQ_ERR_SPEC then, follows no pointer in it and writes nothing.
#include <gtest/gtest.h>
#include <limits.h>
#include <string.h>

#include <algorithm>
#include <memory>
#include <numeric>
#include <regex>

#include "library/functions.h"
#include "support.h"
#include "zeqsp.h"

namespace {

const std::regex blockName("p+(DFT)?(Spec|State)");
const std::regex optionName("flag|hint|algType|nChannels|\\w+Phase|rollf|height");

// What arguments point to: those of an Init, then those of a call.
constexpr int room = 1 << 17, most = 9;
struct Memory { char inits[most][room], calls[most][room]; };
alignas(64) Memory memory;
alignas(64) char zeros[room];
int rising[64];                     // the places of sparse taps

// A function with arguments that will do: 1 for options, else a number, and pointers to values that aren't 0.
class Call {
    const Function& function;
    std::vector<void*> targets;         // what the arguments point to, in the end
    size_t blockAt = -1;

    bool isIndirect(size_t i) const { return std::ranges::count(function.parameters[i].type, '*') == 2; }

public:
    std::vector<Argument> arguments;

    Call(const Function& function, char (*places)[room], int number) : function(function) {
        for (const Parameter& parameter : function.parameters) {
            if (std::regex_match(parameter.name, blockName)) blockAt = targets.size();
            targets.push_back(parameter.name.ends_with("Pos") ? (void*)rising : *places);
            places++;
            const bool isOption = std::regex_match(parameter.name, optionName);
            arguments.push_back({targets.back(), isOption ? 1.0 : number});
        }
        for (size_t i = 0; i < targets.size(); i++)
            if (isIndirect(i)) arguments[i].pointer = &targets[i];
    }
    Call(const Call&) = delete;

    std::string name() const { return function.name.substr(4); }
    bool hasBlock() const { return blockAt < targets.size(); }
    bool isSource(size_t i) const { return function.parameters[i].type.starts_with("const") && !isIndirect(i); }

    int operator()() const { return function(arguments); }
    void*& spec() { return targets[blockAt]; }      // or state, that Init has handed out
    int operator()(void* block) {
        spec() = block;
        if (!isIndirect(blockAt)) arguments[blockAt].pointer = block;
        return (*this)();
    }
};

// All functions that make such blocks, and all that take them.
struct Specs : testing::Test {
    std::vector<std::unique_ptr<Call>> inits, users;

    Specs() {
        memset(&memory, 0x3F, sizeof memory);
        std::iota(std::begin(rising), std::end(rising), 0);
        for (const Function& function : functions()) {
            const bool isInit = function.name.find("Init") < function.name.size();
            auto call = std::make_unique<Call>(function, isInit ? memory.inits : memory.calls, isInit ? 11 : 40);
            if (call->hasBlock()) (isInit ? inits : users).push_back(std::move(call));
        }
    }

    // Those that take what this Init makes.
    std::vector<Call*> usersOf(const Call& init) {
        const std::regex names(takersOf(init.name()));
        std::vector<Call*> found;
        for (auto& user : users)
            if (std::regex_match(user->name(), names)) found.push_back(user.get());
        return found;
    }
};

TEST_F(Specs, OfAnotherKindAreRefused) {
    EXPECT_EQ(inits.size(), 78u);
    EXPECT_EQ(users.size(), 199u);
    for (auto& user : users) EXPECT_EQ((*user)(zeros), ZEQ_ERR_SPEC) << user->name() << " with zeros";
    for (auto& init : inits) {
        SCOPED_TRACE(init->name());
        ASSERT_EQ((*init)(), ZEQ_OK);
        const auto before = std::make_unique<Memory>(memory);
        const std::vector<Call*> takers = usersOf(*init);
        EXPECT_GE(takers.size(), 1u);
        for (auto& user : users)
            if (std::ranges::count(takers, user.get()) == 0) {
                EXPECT_EQ((*user)(init->spec()), ZEQ_ERR_SPEC) << user->name();
            }
        EXPECT_EQ(memcmp(&memory, before.get(), sizeof memory), 0);
        for (Call* taker : takers) EXPECT_EQ((*taker)(init->spec()), ZEQ_OK) << taker->name();
        memory = *before;
    }
}

// One of another kind may be shorter, and end where memory does: nothing beyond its id is read.
TEST_F(Specs, OfAnotherKindMayBeShorter) {
    const std::regex goesToBoundary("(DFT|FIRSR|FIRMR).*");     // and finds the id there
    Fence fence;
    for (auto& user : users) {
        SCOPED_TRACE(user->name());
        const int size = std::regex_match(user->name(), goesToBoundary) ? 64 : sizeof(int);
        EXPECT_EQ((*user)(fence.atEnd<char>(size)), ZEQ_ERR_SPEC);
    }
}

// Each argument is wrong in turn. An Init that notices leaves the block as it was, or one that no call takes.
TEST_F(Specs, OfFailedInitsAreRefused) {
    int begun = 0;
    for (auto& init : inits) {
        ASSERT_EQ((*init)(), ZEQ_OK);
        const auto before = std::make_unique<Memory>(memory);
        const std::vector<Argument> right = init->arguments;
        for (size_t i = 0; i < right.size(); i++)
            for (Argument wrong : {Argument{nullptr, 0}, {init->isSource(i) ? zeros : nullptr, INT_MAX}}) {
                SCOPED_TRACE(testing::Message() << init->name() << ", argument " << i << ", " << wrong.number);
                init->arguments[i] = wrong;
                const bool fails = (*init)() < 0;
                init->arguments = right;
                if (fails && memcmp(memory.inits, before->inits, sizeof memory.inits) != 0) {
                    begun++;
                    for (Call* user : usersOf(*init))
                        EXPECT_EQ((*user)(init->spec()), ZEQ_ERR_SPEC) << user->name();
                }
                memory = *before;
            }
    }
    EXPECT_GE(begun, 100);
}

}  // namespace
