// What the library says of itself, and what it does when it is loaded: nothing.
#include "blocks/api.h"
#include "library/entry.h"

#define TEXT_OF(x) #x
#define TEXT(x) TEXT_OF(x)

static constexpr LibVersionRecord version = {
    ZEQSP_MAJOR, ZEQSP_MINOR, ZEQSP_UPDATE, ZEQSP_BUILD, {'q', '5'},
    "zeqSP SSE4.2 (q5)",
    TEXT(ZEQSP_MAJOR) "." TEXT(ZEQSP_MINOR) "." TEXT(ZEQSP_UPDATE) " (r" TEXT(ZEQSP_BUILD) ")",
    __DATE__,
};

const LibVersionRecord* zeqsGetLibVersion(void) { return &version; }

int ZEQCALL DllMain(void*, unsigned, void*) { return 1; }
