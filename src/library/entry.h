// The entry routine for loaders that call one when a library comes, goes, or a thread does. The loaders of Linux don't:
// there, only the tests do.
#pragma once

#include "zeqsp/types.h"

// The library has nothing to set up or release, so the answer to every reason is success.
extern "C" int ZEQCALL DllMain(void* module, unsigned reason, void* reserved);
