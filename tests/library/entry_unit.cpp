// The entry routine.
#include <gtest/gtest.h>

#include "library/entry.h"

// DllMain has to answer 1 to reason 77 just as it does to 0 to 3.
TEST(Entry, EveryReasonSucceeds) {
    for (unsigned reason : {0u, 1u, 2u, 3u, 77u}) EXPECT_EQ(DllMain(nullptr, reason, nullptr), 1);
}
