// Programs give a function exactly as much memory as its size query asks for. Here that ends, and then begins, at a
// page that can't be touched.
#include <signal.h>
#include <unistd.h>

#include <algorithm>
#include <map>
#include <memory>
#include <regex>
#include <set>

#include "library/functions.h"
#include "support.h"

namespace {

using Row = std::vector<double>;
using Numbers = std::map<std::string, double>;

// A family: what comes first on its way, which is an Init or, where there is none, the function itself; its size
// query; and rows of numbers for the arguments of these names, on both sides of what changes the method. An emulator
// takes the first of the large ones.
struct Family {
    // `first` has to match a whole name without its "zeqs", and `query` is the replacement that
    // makes the name of the query from it: FFTInit_C_32f leads to FFTGetSize_C_32f.
    const char *first, *query;
    std::vector<const char*> names;
    // The number at place i of a row belongs to the name at place i, so a row can't be longer than
    // `names`. A family without numbers still needs one empty row, or it would not be walked.
    std::vector<Row> rows, large = {};
};

// Order gives no precedence here: a function walks through each family that matches it. That is
// why the pattern for IIR orders has to exclude BiQuad by itself.
const Family families[] = {
    {"FFTInit(_\\w+)", "FFTGetSize$1", {"order"}, {{0}, {4}, {5}, {6}, {7}, {10}, {11}}, {{18}, {16}, {17}, {19}}},
    {"DFTInit(_\\w+)", "DFTGetSize$1", {"length"}, {{1}, {15}, {16}, {17}, {34}, {60}, {64}, {101}, {1009}},
     {{44100}, {65537}, {100003}}},
    {"HilbertInit(_\\w+)", "HilbertGetSize$1", {"length"}, {{1}, {15}, {16}, {17}, {64}, {101}}, {{44100}, {65537}}},
    {"DCT(Fwd|Inv)Init(_\\w+)", "DCT$1GetSize$2", {"len"}, {{1}, {8}, {15}, {16}, {18}, {35}, {45}, {46}, {47}, {101}},
     {{43691}, {87381}, {32769}, {65537}, {65538}, {100000}}},
    {"FIRSRInit\\w+", "FIRSRGetSize", {"tapsLen"}, {{1}, {16}, {31}, {32}, {33}, {100}, {1000}}, {{20000}}},
    {"FIRMRInit\\w+", "FIRMRGetSize", {"tapsLen", "upFactor", "downFactor"}, {{1, 1, 1}, {99, 3, 2}, {100, 2, 30}}},
    {"FIRLMSInit(\\w+)", "FIRLMSGetStateSize$1", {"tapsLen"}, {{1}, {15}, {100}}},
    {"FIRSparseInit(\\w+)", "FIRSparseGetStateSize$1", {"nzTapsLen", "order"}, {{1, 1}, {5, 4}, {7, 100}}},
    {"IIRInit(\\w*_BiQuad\\w+)", "IIRGetStateSize$1", {"numStages"}, {{1}, {2}, {3}, {4}, {5}, {8}, {9}}},
    {"((?:IIR)?IIR)Init((?!\\w*BiQuad)\\w+)", "$1GetStateSize$2", {"order"}, {{1}, {2}, {3}, {4}, {5}, {8}, {20}}},
    {"IIRSparseInit(_\\w+)", "IIRSparseGetStateSize$1", {"numTapCount", "fbTapCount", "numMaxPos", "fbMaxPos"},
     {{1, 1, 0, 1}, {3, 4, 20, 40}}},
    {"FIRGen\\w+", "FIRGenGetBufferSize", {"tapsLen"}, {{5}, {6}, {100}, {1001}}},
    {"IIRGen\\w+", "IIRGenGetBufferSize", {"order"}, {{1}, {2}, {11}, {12}}},
    {"Convolve\\w+", "ConvolveGetBufferSize", {"src1Len", "src2Len", "algType"},
     {{1, 1, 0}, {1000, 90, 0}, {1, 7, 2}, {900, 700, 2}}, {{50000, 20000, 2}}},
    {"AutoCorrNorm\\w+", "AutoCorrNormGetBufferSize", {"srcLen", "dstLen", "algType"},
     {{1, 1, 0}, {1000, 90, 0}, {1, 7, 2}, {900, 700, 2}}, {{50000, 20000, 2}}},
    {"CrossCorrNorm\\w+", "CrossCorrNormGetBufferSize", {"src1Len", "src2Len", "dstLen", "lowLag", "algType"},
     {{1, 1, 1, 0, 0}, {1000, 90, 700, -40, 0}, {900, 700, 900, -200, 2}}, {{50000, 20000, 60000, -9, 2}}},
    {"FilterMedian\\w+", "FilterMedianGetBufferSize", {"maskSize"}, {{1}, {3}, {9}, {11}, {101}}, {{3001}}},
    {"ResamplePolyphaseInit(_\\w+)", "ResamplePolyphaseGetSize$1", {"window", "nStep"}, {{2, 1}, {16, 20}, {51, 7}}},
    {"ResamplePolyphaseFixedInit(_\\w+)", "ResamplePolyphaseFixedGetSize$1", {"inRate", "outRate", "len"},
     {{1, 1, 1}, {2, 3, 5}, {480, 441, 32}}},
    {"WT(Fwd|Inv)Init\\w+", "WT$1GetSize", {"lenLow", "offsLow", "lenHigh", "offsHigh"}, {{1, 0, 1, 0}, {8, -1, 9, 7}}},
    {"SortRadix(Index)?(?:Asc|Desc)end_\\d+.(?:_I)?(_L)?", "SortRadix$1GetBufferSize$2", {"len"}, {{1}, {255}, {5000}},
     {{70000}}},
    {"Rand(Uniform|Gauss)Init(_\\w+)", "Rand$1GetSize$2", {}, {{}}},
};

// What other arguments get; 0, if they are not here.
const Numbers usual = {{"flag", 1},     {"len", 600},     {"numIters", 600}, {"srcLen", 600},    {"dstLen", 600},
                       {"rFreq", 0.2},  {"relFreq", 0.2}, {"rLowFreq", 0.1}, {"rHighFreq", 0.2}, {"ripple", 1},
                       {"rollf", 0.9},  {"alpha", 9},     {"factor", 1},     {"norm", 1},        {"strideBytes", 8},
                       {"high", 1},     {"nChannels", 1}};

// What arguments have to do with the memory: the block of a spec or state, and the pointer to it that Init hands out;
// buffers for Init and for the work; the sizes of all these; and what else a query tells or sparse filters need.
const std::pair<const char*, std::set<std::string>> roles[] = {
    {"spec", {"pSpecBlock", "pSpec", "pDFTSpec", "pState", "pSpecSize"}},
    {"made", {"ppSpec", "ppState"}},
    {"init", {"pInitBuffer", "pInitSize"}},
    {"work", {"pBuffer", "pBuf", "pDesignWork", "pWorkSize", "pBufSize", "pBufferSize"}},
    {"spec or work", {"pSize"}},
    {"height", {"pHeight"}},
    {"step", {"pLen"}},
    {"taps", {"pNZTapPos", "pSparsePos"}},
};
// Gives "" for a parameter that has nothing to do with memory. Each name stands under one role, so
// the order of the table doesn't matter.
std::string roleOf(const Parameter& parameter) {
    for (auto& [role, names] : roles)
        if (names.count(parameter.name)) return role;
    return "";
}

// Cuts off the four letters of "zeqs", which the patterns leave out.
std::string nameOf(const Function& function) { return function.name.substr(4); }
bool isInit(const Function& function) { return function.name.find("Init") < function.name.size(); }
bool isQuery(const Function& function) { return function.name.find("Size") < function.name.size(); }

// Of all functions, those that have to do with memory.
std::vector<const Function*> withMemory() {
    // The pointers stay valid because the list of functions no longer grows once tests run. They
    // also serve as identities in the sets below.
    std::vector<const Function*> found;
    for (const Function& function : functions())
        if (std::ranges::any_of(function.parameters, [](auto& parameter) { return roleOf(parameter) != ""; }))
            found.push_back(&function);
    return found;
}

// By the first type in a name that isn't 32f, if there is one.
int dataTypeOf(const std::string& name) {
    static const std::map<std::string, int> types = {
        {"8u", ZEQ_TYPE_8U},   {"16u", ZEQ_TYPE_16U},   {"16s", ZEQ_TYPE_16S}, {"32u", ZEQ_TYPE_32U},
        {"32s", ZEQ_TYPE_32S}, {"32f", ZEQ_TYPE_32F},   {"64u", ZEQ_TYPE_64U}, {"64s", ZEQ_TYPE_64S},
        {"64f", ZEQ_TYPE_64F}, {"32fc", ZEQ_TYPE_32FC}, {"64fc", ZEQ_TYPE_64FC}};
    // In "_32f16s" the optional part takes 32f and leaves 16s. In "_32f" or "_32fc" no digits
    // would follow it, so the match goes back and takes the type whole.
    static const std::regex type("_(?:32f)?(\\d+[a-z]+)");
    std::smatch match;
    std::regex_search(name, match, type);
    // A type that isn't in the table, such as 16sc, gives 0, and so does a name without a type.
    return types.count(match[1]) ? types.at(match[1]) : 0;
}

// A crash tells where it happened.
std::string place;
// Runs in the middle of a fault, so it uses only write and _exit, which are allowed in a signal
// handler, and a text that was finished before the call.
void tellPlace(int) {
    // Returning would run the faulting instruction again.
    if (write(2, place.data(), place.size())) _exit(1);
}

// Vectors with more than enough room: one of positive numbers to read and, for each argument, one to write.
class Vectors {
    // The margin leaves room in front of the pointers handed out, for functions that reach back
    // before the start of a vector.
    static constexpr size_t room = 32 << 20, margin = 1 << 16;
    std::vector<std::unique_ptr<Fence>> vectors;

public:
    Vectors() {
        for (int i = 0; i < 10; i++) vectors.push_back(std::make_unique<Fence>(room));
        // Fills both sides of the pointer. The byte 0x3F makes a positive number of every type:
        // 63, 16191, or about 0.747 as a 32-bit float.
        memset(read() - margin, 0x3F, 2 * margin);
    }
    char* read() { return vectors[0]->atStart<char>() + margin; }
    // There are nine vectors to write, so the index has to lie between 0 and 8. Only the first 64
    // bytes are cleared; what earlier calls wrote behind them stays.
    char* write(int argument) { return (char*)memset(vectors[argument + 1]->atStart<char>() + margin, 0, 64); }
};

// One way through a family, with memory of its own.
class Road {
    // Shared by all roads, since ten vectors of 32 MiB are too much to make anew for each.
    static inline Vectors vectors;
    Numbers numbers;
    const bool atEnd;
    // Owns the memory, by role. `blocks` points into it, and has one more entry, "made", for what
    // Init hands out.
    std::map<std::string, std::unique_ptr<Fence>> fences;
    std::map<std::string, void*> blocks;
    std::vector<int> taps;          // where those of sparse filters stand

    // Gives each parameter both a pointer and a number, of which its type takes one. A number
    // comes by the parameter's name and is 0 if the name is unknown.
    int call(const Function& function) {
        std::vector<Argument> arguments;
        // Has its full size from the start, because `arguments` keeps addresses of its elements.
        std::vector<void*> targets(function.parameters.size());
        for (size_t i = 0; i < targets.size(); i++) {
            const Parameter& parameter = function.parameters[i];
            // A query writes sizes where others expect blocks, so all its pointers count as plain
            // vectors.
            const std::string role = isQuery(function) ? "" : roleOf(parameter);
            // Init gets the raw block, later functions what Init made of it. A work buffer without
            // a block of its own takes the "spec" one, where the answer of a query with pSize is
            // kept.
            if (role == "taps") targets[i] = taps.data();
            else if (role == "spec" || role == "made") targets[i] = isInit(function) ? blocks["spec"] : blocks["made"];
            else if (blocks.count(role)) targets[i] = blocks[role];
            else if (role == "work") targets[i] = blocks["spec"];
            else targets[i] = parameter.type.starts_with("const") ? vectors.read() : vectors.write(i);
            auto number = numbers.find(parameter.name);
            // Two stars mean that the function stores a pointer, so it gets the address of the
            // target instead of the target.
            const bool isIndirect = std::ranges::count(parameter.type, '*') == 2;
            arguments.push_back({isIndirect ? &targets[i] : targets[i], number == numbers.end() ? 0 : number->second});
        }
        // Has to be complete before the call, because the signal handler prints it if the call
        // crashes. Of the numbers, it tells only those that differ from the usual ones.
        place = function.name + (atEnd ? " at the end" : " at the start");
        for (auto& [name, number] : numbers)
            if (!usual.count(name) || number != usual.at(name)) place += ", " + name + " " + std::to_string(number);
        place += "\n";
        const int status = function(arguments);
        // An Init whose first parameter is ppSpec or ppState has just overwritten targets[0] with
        // its result. Otherwise the block itself is the spec or state.
        if (isInit(function)) blocks["made"] = roleOf(function.parameters[0]) == "made" ? targets[0] : blocks["spec"];
        if (isQuery(function)) readSizes(function, targets);
        return status;
    }

    // Turns the answers of a query into fresh blocks of exactly these sizes, for the calls that
    // follow.
    void readSizes(const Function& query, const std::vector<void*>& targets) {
        for (size_t i = 0; i < targets.size(); i++) {
            const std::string role = roleOf(query.parameters[i]);
            if (role.empty()) continue;
            const int size = *(int*)targets[i];
            if (role == "height" || role == "step") {
                // These are numbers for later parameters of the same name and need no block. A
                // step gets 4 more than pLen tells: 32 becomes 36.
                numbers[role] = size + 4 * (role == "step");
                continue;
            }
            // pSize doesn't tell what the memory is for, so it goes under "spec", where `call`
            // also looks for a missing work buffer.
            const std::string name = role == "spec or work" ? "spec" : role;
            auto& fence = fences[name] = std::make_unique<Fence>(size);
            // For a size of 0 the function gets null, so that it can't use memory it did not ask
            // for. At the end, the first byte too many hits the forbidden page; at the start, the
            // first byte before the block does.
            blocks[name] = size == 0 ? nullptr : atEnd ? fence->atEnd<char>(size) : fence->atStart<char>();
        }
    }

public:
    Road(const Numbers& given, bool atEnd) : numbers(given), atEnd(atEnd) {
        // insert keeps what is already there, so a number from the row wins over the usual one: a
        // len of 5 stays 5.
        numbers.insert(usual.begin(), usual.end());
        // Adds as many positions as `count` says, one after another from `from`, but with the last
        // one at the given maximum: 7 taps and order 100 give 0 to 5 and then 100. The maximum may
        // not lie below the others, or they would no longer rise.
        auto rising = [&](int from, const char* count, const char* last) {
            for (int i = 1; i < numbers[count]; i++) taps.push_back(from++);
            taps.push_back(numbers[last]);
        };
        if (given.count("nzTapsLen")) rising(0, "nzTapsLen", "order");
        // Positions of both parts stand in one list, feedback last. Feedback starts at 1, since an
        // output can't depend on itself: 3, 4, 20, 40 give 0, 1, 20 and 1, 2, 3, 40.
        if (given.count("fbTapCount")) rising(0, "numTapCount", "numMaxPos"), rising(1, "fbTapCount", "fbMaxPos");
    }

    // The order matters: the query provides the blocks, `first` fills them or works in them, and
    // the takers use what it made, one after another on the same state. A failure of the first two
    // ends the road, one of a taker doesn't keep the next from running.
    void go(const Function& query, const Function& first, const std::vector<const Function*>& takers) {
        numbers["dataType"] = dataTypeOf(first.name);
        ASSERT_EQ(call(query), ZEQ_OK) << place;
        // From here on a positive status will do; only negative ones are errors.
        ASSERT_GE(call(first), 0) << place;
        for (const Function* taker : takers) EXPECT_GE(call(*taker), 0) << place;
    }
};

TEST(Sizes, AreEnough) {
    signal(SIGSEGV, tellPlace);
    const std::vector<const Function*> all = withMemory();
    // Compared at the end: a query in the header that no family leads to makes the test fail, so a
    // new one needs a row in `families`.
    std::set<const Function*> queries, asked;
    for (const Function* function : all)
        if (isQuery(*function)) queries.insert(function);

    for (const Family& family : families) {
        const std::regex firsts(family.first);
        for (const Function* first : all) {
            const std::string name = nameOf(*first);
            // Patterns such as FIRGen\w+ match the name of their query as well, which is no
            // function to walk through.
            if (isQuery(*first) || !std::regex_match(name, firsts)) continue;
            const std::string queryName = std::regex_replace(name, firsts, family.query);
            auto query = std::ranges::find_if(all, [&](auto* function) { return nameOf(*function) == queryName; });
            ASSERT_NE(query, all.end()) << queryName;
            asked.insert(*query);

            std::vector<const Function*> takers;
            // The empty pattern matches no name, so a function without an Init has no takers.
            const std::regex names(isInit(*first) ? takersOf(name) : "");
            for (const Function* function : all)
                if (std::regex_match(nameOf(*function), names)) takers.push_back(function);
            // Catches a pattern that finds no taker for an Init, which would otherwise go untested
            // in silence.
            EXPECT_EQ(takers.empty(), !isInit(*first)) << name;

            auto walk = [&](const Row& row, bool atEnd) {
                Numbers numbers;
                for (size_t i = 0; i < row.size(); i++) numbers[family.names[i]] = row[i];
                // Each row gets a new road, so no state or memory passes from one to the next.
                Road(numbers, atEnd).go(**query, *first, takers);
            };
            for (const Row& row : family.rows) walk(row, true), walk(row, false);
            // In an emulator one taker and the first large row have to do. Without the check for
            // empty, resize would add a null pointer that `go` then follows.
            if (emulated() && !takers.empty()) takers.resize(1);
            for (const Row& row : family.large)
                if (!emulated() || &row == &family.large[0]) walk(row, true);
        }
    }
    EXPECT_EQ(asked, queries);
}

}  // namespace
