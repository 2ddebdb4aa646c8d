// The public header as the library's own code sees it. Each declaration names the implementation
// behind an export's entry stub, so the compiler checks every definition against the header, and one
// implementation calls another by its public name without passing through the stub. (A benchmark for
// 64 bits has no stubs.)
#pragma once

#ifdef __i386__
#define ZEQAPI(result, name, arguments) \
    __attribute__((visibility("hidden"))) result ZEQCALL name arguments __asm__(#name ".impl")
#endif

#include "zeqsp.h"

// A function that several of the library's files share: out of reach from outside, its first
// arguments in registers.
#define ZEQ_SHARED __attribute__((visibility("hidden"), regparm(3)))
