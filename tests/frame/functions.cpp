#include "frame/functions.h"

#include <ctype.h>
#include <string.h>

#include <type_traits>
#include <utility>

std::vector<Function>& functions() {
    static std::vector<Function> all;
    return all;
}

namespace {

template <class T> T as(const Argument& argument) {
    if constexpr (std::is_pointer_v<T>) return (T)argument.pointer;
    else if constexpr (std::is_class_v<T>) return {as<decltype(T::re)>(argument), as<decltype(T::im)>(argument)};
    else return T(argument.number);
}

template <class T> constexpr unsigned elementSize = 1;
template <class T> requires requires(T* p) { sizeof(*p); }
constexpr unsigned elementSize<T*> = std::is_pointer_v<T> ? 1 : sizeof(T);
template <> constexpr unsigned elementSize<void*> = 1;

template <class Result, class... Arguments> int callAs(const void* function, const Argument* arguments) {
    __attribute__((stdcall)) Result (*entry)(Arguments...);
    memcpy(&entry, &function, sizeof entry);
    if constexpr (std::is_same_v<Result, int>)
        return [=]<size_t... i>(std::index_sequence<i...>) {
            return entry(as<Arguments>(arguments[i])...);
        }(std::index_sequence_for<Arguments...>());
    return 0;
}

// `text` is the declaration's "(type name, type name)".
bool learn(Function function, const char* text) {
    for (Parameter& parameter : function.parameters) {
        while (!isalnum(*text)) text++;
        for (; *text != ',' && *text != ')'; text++)
            if (isalnum(*text)) parameter.name += *text;
            else parameter.type += parameter.name + *text, parameter.name.clear();
    }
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

}  // namespace

// Here the public header registers each function that it declares.
#define ZEQAPI(result, name, arguments) \
    result ZEQCALL name arguments;      \
    static const bool known_##name = learn(#name, #arguments, name);

#include "zeqsp.h"
