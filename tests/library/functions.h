// Every function of the library, learned from its public header: its parameters, and a way to call it with any
// arguments.
#pragma once

#include <string>
#include <vector>

// An argument of any type. Each type takes what it needs of it.
struct Argument { void* pointer; double number; };

struct Parameter {
    std::string type, name;
    unsigned elementSize;           // of what a pointer points to, 1 where no type says
    bool isPointer, isInt, isUnsigned;
};

struct Function {
    std::string name;
    const char* address;
    bool hasStatus;                 // others can't be called
    std::vector<Parameter> parameters;
    int (*callIt)(const void* function, const Argument* arguments);

    int operator()(const std::vector<Argument>& arguments) const { return callIt(address, arguments.data()); }
};

std::vector<Function>& functions();

// The functions that take what an Init makes, as a pattern for their names. (No name here begins with "zeqs".)
std::string takersOf(const std::string& init);
