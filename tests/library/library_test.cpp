// The door of the library: exported names, memory, version, callers with any stack.
#include <dlfcn.h>

#include "support.h"

// Checks the built library from outside: the distance between its exported symbols, its
// allocators, its version record, and calls from unusual places. Constants that change nothing are
// applied to read-only memory, where a write would crash. callWithStackAt makes calls with a
// chosen stack alignment, and the tan defined here notices when a call reaches it with a stack
// that was not aligned again.
TEST(Exports, StandInTheOrderOfTheirOrdinals) {
    // The end of a name sorts after the digits and before letters and underscore.
    const char* const neighbours[][2] = {
        {"zeqsCopyBE_1u", "zeqsCopyLE_1u"}, {"zeqsCopyLE_1u", "zeqsCopy_16s"}, {"zeqsCopy_16s", "zeqsCopy_16sc"},
        {"zeqsNot_8u", "zeqsNot_8u_I"},     {"zeqsMalloc_8u", "zeqsMalloc_8u_L"},
    };
    void* library = dlopen("libzeqsp.so.1", RTLD_NOW);
    ASSERT_NE(library, nullptr) << dlerror();
    // Neighbours in ordinal order lie 32 bytes apart, so a name out of place shows as another
    // distance.
    for (auto& [name, next] : neighbours)
        EXPECT_EQ((char*)dlsym(library, next) - (char*)dlsym(library, name), 32) << name;
    EXPECT_EQ(dlsym(library, "DllMain"), nullptr);
    dlclose(library);
}

TEST(Memory, HoldsWhatWasAskedForOrIsNull) {
    // The unused first parameter only tells the type T, as the allocators are passed without one.
    auto check = []<class T>(T*, auto allocate, auto allocateL) {
        T *p = allocate(3), *q = allocateL(1000);
        ASSERT_NE(p, nullptr);
        ASSERT_NE(q, nullptr);
        // Both remainders are at least 0, so the sum is 0 only if both blocks lie on 64-byte
        // boundaries.
        EXPECT_EQ((size_t)p % 64 + (size_t)q % 64, 0u);
        memset((void*)p, 1, 3 * sizeof(T)), memset((void*)q, 1, 1000 * sizeof(T));
        zeqsFree(p), zeqsFree(q);
        for (int len : {0, -1, -2147483647 - 1}) EXPECT_TRUE(allocate(len) == nullptr && allocateL(len) == nullptr);
        if (sizeof(T) > 1) {
            // The product of length and size doesn't fit 32 bits, with and without its sign.
            int tooMany = (int)(0x80000000u / sizeof(T)), wraps = (int)(0x100000000ull / sizeof(T) + 1);
            // For elements of 4 bytes, tooMany is 0x20000000, whose size of 2^31 is negative as an
            // int. wraps is 0x40000001, whose size is cut to 4 bytes: an allocator that multiplied
            // in 32 bits would return a tiny block.
            for (int len : {tooMany, wraps}) EXPECT_TRUE(allocate(len) == nullptr && allocateL(len) == nullptr);
        }
    };
#define MALLOC(code) check((Zeq##code*)nullptr, zeqsMalloc_##code, zeqsMalloc_##code##_L)
    MALLOC(8u), MALLOC(16u), MALLOC(32u), MALLOC(8s), MALLOC(16s), MALLOC(32s), MALLOC(64s), MALLOC(32f), MALLOC(64f);
    MALLOC(8sc), MALLOC(16sc), MALLOC(32sc), MALLOC(64sc), MALLOC(32fc), MALLOC(64fc);
    zeqsFree(nullptr);
}

TEST(Version, NamesTheLibrary) {
    const LibVersionRecord* v = zeqsGetLibVersion();
    EXPECT_EQ(v, zeqsGetLibVersion());
    EXPECT_STREQ(v->nameText, "zeqSP SSE4.2 (q5)");
    // Four bytes take in the end of the string and the zero behind it.
    EXPECT_EQ(memcmp(v->cpuCode, "q5\0", 4), 0);
    char text[64];
    snprintf(text, sizeof text, "%d.%d.%d (r%d)", v->major, v->minor, v->update, v->buildNumber);
    EXPECT_STREQ(v->versionText, text);
    int day, year;
    char month[4];
    EXPECT_EQ(sscanf(v->buildDateText, "%3s %d %d", month, &day, &year), 3) << v->buildDateText;
}

TEST(InPlace, AConstantThatChangesNothingWritesNothing) {
    // `same` is the constant that leaves values alone, 0 for sums, bits and shifts and 1 for
    // products. The pack is a scale factor of 0 for the Sfs forms and empty for the others.
    auto check = []<class C, class T, class... Factor>(int same, ZeqStatus (ZEQCALL *call)(C, T*, int, Factor...)) {
        // Static and constant, the array lies in read-only memory. Its 32 bytes hold four elements
        // of the widest type used here.
        static const Zeq64s readOnly[] = {1, 2, 3, 4};
        EXPECT_EQ(call(C(same), (T*)readOnly, 4, Factor(0)...), ZEQ_OK);
    };
#define ADDITIVE(form) check(0, zeqsAddC_##form), check(0, zeqsSubC_##form)
    ADDITIVE(8u_ISfs), ADDITIVE(16u_ISfs), ADDITIVE(16s_ISfs), ADDITIVE(32s_ISfs);
    ADDITIVE(16s_I), ADDITIVE(32f_I), ADDITIVE(64f_I);
#define BITS(type) check(0, zeqsOrC_##type##_I), check(0, zeqsXorC_##type##_I)
    BITS(8u), BITS(16u), BITS(32u);
#define SHIFTS(type) check(0, zeqsLShiftC_##type##_I), check(0, zeqsRShiftC_##type##_I)
    SHIFTS(8u), SHIFTS(16u), SHIFTS(16s), SHIFTS(32s);
    check(1, zeqsMulC_32f_I), check(1, zeqsMulC_64f_I);
}

// Calls `function` with a stack pointer that lies `offset` bytes off a 16-byte boundary before the arguments.
template <class... Arguments> static int callWithStackAt(int offset, auto function, Arguments... arguments) {
    // The arguments as the 32-bit words that a caller pushes; a double gives two.
    std::vector<Zeq32u> words;
    auto add = [&](auto x) {
        Zeq32u parts[sizeof x / 4];
        memcpy(parts, &x, sizeof x);
        words.insert(words.end(), std::begin(parts), std::end(parts));
    };
    (add(arguments), ...);
    // The assembly reads these fields at offsets 0, 4, 8 and 12, so their order and 32-bit
    // pointers matter.
    struct { const Zeq32u* words; size_t count; int offset; void* function; } call =
        {words.data(), words.size(), offset, (void*)function};
    int result;
    // The words are pushed from last to first, so the first argument ends up lowest. The loop
    // tests its count at the end and needs at least one word. esi keeps the old stack pointer,
    // since the called function preserves that register; restoring from it works whoever removes
    // the arguments.
    __asm__ volatile(
        "mov %%esp, %%esi\n\t"
        "and $-16, %%esp\n\t"
        "sub 8(%%edi), %%esp\n\t"
        "mov (%%edi), %%edx\n\t"
        "mov 4(%%edi), %%ecx\n"
        "1:\tpush -4(%%edx, %%ecx, 4)\n\t"
        "dec %%ecx\n\t"
        "jnz 1b\n\t"
        "call *12(%%edi)\n\t"
        "mov %%esi, %%esp"
        : "=a"(result)
        : "D"(&call)
        : "esi", "ecx", "edx", "memory", "cc");
    return result;
}

// Stands before the mathematics library's own, which may keep vectors on its stack: its arguments have to lie on a
// 16-byte boundary.
extern "C" double tan(double x) noexcept {
    // The frame pointer has the saved one and the return address above it, 4 bytes each, so the
    // argument starts 8 bytes up.
    EXPECT_EQ(((size_t)__builtin_frame_address(0) + 8) % 16, 0u) << "called with a stack that is not aligned";
    // RTLD_NEXT looks behind this program for the next tan; the plain name would find this one
    // again.
    static const auto own = (double (*)(double))dlsym(RTLD_NEXT, "tan");
    return own(x);
}

// The four offsets are all that a stack aligned to 4 bytes can have relative to 16.
TEST(Stack, MayBeAlignedToFourBytesOnly) {
    Zeq16sc z[9] = {{3, 4}, {100, 100}}, out[9];
    Zeq32f x[9] = {1, 2, 3, 4, 5, 6, 7, 8, 9}, y[9];
    Zeq64f taps[6];
    std::vector<Zeq8u> work(16800);
    for (int offset : {0, 4, 8, 12}) {
        EXPECT_EQ(callWithStackAt(offset, zeqsFlip_32f, x, y, 9), ZEQ_OK);
        EXPECT_EQ(y[0], 9);
        EXPECT_EQ(callWithStackAt(offset, zeqsCopy_16sc, z, out, 9), ZEQ_OK);
        EXPECT_EQ(callWithStackAt(offset, zeqsNot_32u, x, y, 3), ZEQ_OK);
        // The types written here decide how many words are pushed: 0.0 gives the two that a double
        // needs, while a plain 0 would give one and shift all that follows.
        EXPECT_EQ(callWithStackAt(offset, zeqsIIRGenLowpass_64f, 0.25, 0.0, 2, taps, zeqDesignButterworth, work.data()),
                  ZEQ_OK);
    }
}
