// How cache sizes are read from the processor's answers.
#include <gtest/gtest.h>
#include <string.h>

#include "blocks/cache.h"

TEST(CacheSize, ComesFromTheLargestKnownDescriptor) {
    auto leaf0 = [](const char* vendor) {
        zeq::CpuidWords words = {2, 0, 0, 0};
        memcpy(&words.ebx, vendor, 4), memcpy(&words.edx, vendor + 4, 4), memcpy(&words.ecx, vendor + 8, 4);
        return words;
    };
    constexpr Zeq32u MiB = 1 << 20, none = zeq::noCacheSize, empty = 0x80000000;
    struct { Zeq32u eax, ebx, ecx, edx, size; } const cases[] = {
        {0x00004901, 0, 0, 0, 4 * MiB},
        {0x2C004901, empty, empty, 0xEC, 24 * MiB},
        {0x00004902, 0, 0, 0, none},                // would have to be asked twice
        {0x00000001, empty | 0xEC, 0, 0, none},     // a word without descriptors
        {empty | 1, 0x4D, 0, 0, 16 * MiB},
        {0x00FF0001, 0, 0xFF, 0, none},
        {0x4300EC01, 0, 0, 0x80, 24 * MiB},
        {0x00000001, 0, 0x43000000, 0, MiB / 2},
    };
    for (auto& c : cases)
        EXPECT_EQ(zeq::cacheSizeFrom(leaf0("GenuineVorex"), {c.eax, c.ebx, c.ecx, c.edx}), c.size) << std::hex << c.eax;
    EXPECT_EQ(zeq::cacheSizeFrom(leaf0("SomeoneElse!"), {0x4901, 0, 0, 0}), none);
}
