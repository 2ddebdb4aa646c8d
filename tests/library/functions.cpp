/*
 * Builds the list of functions by including the public header with ZEQAPI defined so that each
 * declaration also initializes a static with a call of learn. The compiler supplies sizes and
 * kinds of the parameters, the text of the declaration their types and names. callAs hides each
 * signature behind one common form of call. The list is filled during static initialization and
 * keeps the order of the header.
 */
#include "library/functions.h"

#include <ctype.h>
#include <string.h>

#include <regex>
#include <type_traits>
#include <utility>

// A static inside the function is made at the first call, so it exists however early a
// registration runs.
std::vector<Function>& functions() {
    static std::vector<Function> all;
    return all;
}

namespace {

// A complex type takes the number for both parts: 1 becomes 1 + 1i. Integers and enumerations go
// through int, so a fraction is cut off.
template <class T> T as(const Argument& argument) {
    if constexpr (std::is_pointer_v<T>) return (T)argument.pointer;
    else if constexpr (std::is_class_v<T>) return {as<decltype(T::re)>(argument), as<decltype(T::im)>(argument)};
    else if constexpr (std::is_floating_point_v<T>) return T(argument.number);
    else return T((int)argument.number);
}

template <class T> constexpr unsigned elementSize = 1;
// Pointers to incomplete types, such as an opaque spec, fail this constraint and keep the 1 from
// above.
template <class T> requires requires(T* p) { sizeof(*p); }
constexpr unsigned elementSize<T*> = std::is_pointer_v<T> ? 1 : sizeof(T);
template <> constexpr unsigned elementSize<void*> = 1;

// The signature lives on only in the template arguments. `arguments` needs one entry for each
// parameter, and a function that doesn't return int isn't called at all: the result is then 0.
template <class Result, class... Arguments> int callAs(const void* function, const Argument* arguments) {
    __attribute__((stdcall)) Result (*entry)(Arguments...);
    memcpy(&entry, &function, sizeof entry);
    if constexpr (std::is_same_v<Result, int>)
        return [=, entry = entry]<size_t... i>(std::index_sequence<i...>) {     // or gcc 14 forgets its convention
            return entry(as<Arguments>(arguments[i])...);
        }(std::index_sequence_for<Arguments...>());
    return 0;
}

// `text` is the declaration's "(type name, type name)".
bool learn(Function function, const char* text) {
    for (Parameter& parameter : function.parameters) {
        while (!isalnum(*text)) text++;
        // A word counts as the name until something else follows it; then it moves to the type.
        // From "const Zeq16s* pSrc", "const " and "Zeq16s*" move in turn, and pSrc is left as the
        // name.
        for (; *text != ',' && *text != ')'; text++)
            if (isalnum(*text)) parameter.name += *text;
            else parameter.type += parameter.name + *text, parameter.name.clear();
    }
    // This may move all elements, so pointers into the list hold only once registration is over.
    functions().push_back(std::move(function));
    return true;
}

template <class Result, class... Arguments>
bool learn(const char* name, const char* text, __attribute__((stdcall)) Result (*function)(Arguments...)) {
    return learn({name, (const char*)function, std::is_same_v<Result, int>,
                  {{"", "", elementSize<Arguments>, std::is_pointer_v<Arguments>, std::is_same_v<Arguments, int>,
                    std::is_same_v<Arguments, unsigned>}...},
                  callAs<Result, Arguments...>}, text);
}

// The first row that matches an Init's name holds.
const struct { const char *init, *takers; } kinds[] = {
    {"([FD]FT)Init_C(_\\w+)", "$1(Fwd|Inv)_CToC$2(_I)?"},
    {"([FD]FT)Init_R(_\\w+)", "$1(Fwd_RTo|Inv_)(CCS|Pack|Perm)(ToR)?$2(_I)?"},
    {"FIRSRInit_32f(c?)", "FIR[SM]R_(32f|16s)$1"},
    {"FIRSRInit_64f(c?)", "FIR[SM]R_64f$1"},
    {"FIRMRInit_32f(c?)", "FIRMR_(32f|16s)$1"},
    {"IIRInit64f_BiQuad_DF1_32s", "IIR([GS]etDlyLine64f_DF1_32s|64f_32s_I?P?Sfs)"},
    {"IIRInit(\\w*)_BiQuad(_DF1)?(_\\w+)", "IIR([GS]etDlyLine)?$1$3(_I?P?(Sfs)?)?"},
    {"IIRInit(\\w+)", "IIR((IIR)?[GS]etDlyLine)?$1(_I?(P?Sfs)?)?"},
    {"IIRIIRInit(\\w+)", "IIR(IIR)?([GS]etDlyLine)?$1(_I)?"},
    {"ResamplePolyphaseInit_\\w+", "ResamplePolyphase_\\w+"},
    {"ResamplePolyphaseFixedInit_16s", "ResamplePolyphase(Fixed_16s|[GS]etFixedFilter_\\w+)"},
    {"ResamplePolyphaseFixedInit_32f", "ResamplePolyphase(Fixed|[GS]etFixedFilter)_\\w+"},
    {"(\\w+)Init(\\w+)", "$1([GS]etDlyLine|GetTaps)?$2(_I)?"},
};

}  // namespace

// Turns "FFTInit_C_32f" into "FFT(Fwd|Inv)_CToC_32f(_I)?". The name needs "Init" with word
// characters on both sides: the last row takes all such names, and nothing else ends the search.
std::string takersOf(const std::string& init) {
    auto kind = kinds;
    while (!std::regex_match(init, std::regex(kind->init))) kind++;
    return std::regex_replace(init, std::regex(kind->init), kind->takers);
}

// Here the public header registers each function that it declares.
#define ZEQAPI(result, name, arguments) \
    result ZEQCALL name arguments;      \
    static const bool known_##name = learn(#name, #arguments, name);

#include "zeqsp.h"
