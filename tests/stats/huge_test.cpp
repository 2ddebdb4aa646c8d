// Vectors of more than 2 GB, which a 32-bit program can hold on a 64-bit kernel: places in them lie further
// apart than a signed number tells.
#include <sys/mman.h>
#include <unistd.h>

#include "support.h"

TEST(Huge, VectorsAreFilledAndSearchedToTheirEnds) {
#ifdef ZEQ_SANITIZE
    GTEST_SKIP() << "the sanitizer takes their length for an overflow";
#endif
    // They take little: most of their parts are the same memory, and only the last is its own.
    constexpr size_t part = 16 << 20, parts = 130, bytes = part * parts;
    auto map = [](void* at, size_t size, int flags, int file) {
        return (char*)mmap(at, size, PROT_READ | PROT_WRITE, flags | MAP_NORESERVE, file, 0);
    };
    char* memory = map(nullptr, bytes, MAP_PRIVATE | MAP_ANONYMOUS, -1);
    if (memory == MAP_FAILED) GTEST_SKIP() << "no address space for them";
    const int file = memfd_create("part", 0);
    ASSERT_EQ(ftruncate(file, part), 0);
    for (size_t i = 0; i < parts - 1; i++)
        ASSERT_NE(map(memory + i * part, part, MAP_SHARED | MAP_FIXED, file), MAP_FAILED);
    close(file);

    auto* integers = (Zeq16s*)memory;
    const int len = bytes / sizeof(Zeq16s) - 1;
    EXPECT_EQ(zeqsSet_16s(7, integers, len), ZEQ_OK);
    EXPECT_EQ(integers[len - 1], 7);
    EXPECT_EQ(integers[len], 0);

    auto* doubles = (Zeq64f*)memory;
    const int most = bytes / sizeof(Zeq64f) - 3;
    doubles[most] = 1;
    Zeq64f value;
    int place;
    EXPECT_EQ(zeqsMaxIndx_64f(doubles, most + 2, &value, &place), ZEQ_OK);
    EXPECT_EQ(place, most);
    munmap(memory, bytes);
}
