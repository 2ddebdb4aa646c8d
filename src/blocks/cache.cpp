/*
 * Asks the processor for its cache descriptors and turns them into one size in bytes, that of the
 * largest cache listed. CacheSizeLookup runs cpuid and hands the raw answers to cacheSizeFrom,
 * which runs no cpuid itself and so gives the same result for the same words. Whatever can't be
 * read comes back as noCacheSize, which CacheSizeLookup replaces with the usual size.
 */
#include "blocks/cache.h"

#include <cpuid.h>
#include <string.h>

namespace zeq {
namespace {

// Descriptor bytes of leaf 2 for caches of 512 KiB and more, the largest first.
struct CacheDescriptor { Zeq8u byte; Zeq32u size; };
constexpr Zeq32u KiB = 1024, MiB = 1024 * KiB;
// Keep the sizes in descending order: cacheSizeFrom returns the first entry that matches.
constexpr CacheDescriptor CacheDescriptorTable[] = {
    {0xEC, 24 * MiB}, {0xEB, 18 * MiB}, {0x4D, 16 * MiB}, {0xEA, 12 * MiB}, {0x4C, 12 * MiB},
    {0xE4, 8 * MiB},  {0xDE, 8 * MiB},  {0x4B, 8 * MiB},  {0x47, 8 * MiB},  {0x4E, 6 * MiB},
    {0x4A, 6 * MiB},  {0xE3, 4 * MiB},  {0xDD, 4 * MiB},  {0xD8, 4 * MiB},  {0x49, 4 * MiB},
    {0x29, 4 * MiB},  {0x46, 4 * MiB},  {0x48, 3 * MiB},  {0xE2, 2 * MiB},  {0xDC, 2 * MiB},
    {0xD7, 2 * MiB},  {0xD2, 2 * MiB},  {0x25, 2 * MiB},  {0x7D, 2 * MiB},  {0x85, 2 * MiB},
    {0x45, 2 * MiB},  {0xD6, 1 * MiB},  {0xD1, 1 * MiB},  {0x23, 1 * MiB},  {0x87, 1 * MiB},
    {0x7C, 1 * MiB},  {0x78, 1 * MiB},  {0x84, 1 * MiB},  {0x44, 1 * MiB},  {0xD0, 512 * KiB},
    {0x22, 512 * KiB}, {0x7B, 512 * KiB}, {0x80, 512 * KiB}, {0x86, 512 * KiB}, {0x3E, 512 * KiB},
    {0x7F, 512 * KiB}, {0x83, 512 * KiB}, {0x43, 512 * KiB},
};

constexpr Zeq32u holdsNoDescriptors = 0x80000000;

}  // namespace

Zeq32u cacheSizeFrom(const CpuidWords& leaf0, const CpuidWords& leaf2) {
    // The text of leaf 0 runs through ebx, edx and ecx, in this order.
    const Zeq32u vendor[] = {leaf0.ebx, leaf0.edx, leaf0.ecx};
    if (memcmp(vendor, "GenuineVorex", sizeof vendor) != 0) return noCacheSize;

    // The low byte of eax is no descriptor: it says how often leaf 2 has to be asked.
    if ((leaf2.eax & 0xFF) != 1) return noCacheSize;
    Zeq32u words[] = {leaf2.eax & ~0xFFu, leaf2.ebx, leaf2.ecx, leaf2.edx};
    for (Zeq32u& word : words)
        if (word & holdsNoDescriptors) word = 0;

    // The table is the outer loop, so size decides and not the place of a byte. In 0x00EA2200 the
    // byte 0x22 comes first, but 0xEA stands earlier in the table, and the answer is 12 MiB.
    for (const CacheDescriptor& entry : CacheDescriptorTable)
        for (Zeq32u word : words)
            for (; word != 0; word >>= 8)
                if ((word & 0xFF) == entry.byte) return entry.size;
    return noCacheSize;
}

// Where leaf 2 doesn't exist its words stay 0, and cacheSizeFrom rejects them by their low byte.
Zeq32u CacheSizeLookup() {
    CpuidWords leaf0 = {}, leaf2 = {};
    __cpuid(0, leaf0.eax, leaf0.ebx, leaf0.ecx, leaf0.edx);
    if (leaf0.eax >= 2) __cpuid(2, leaf2.eax, leaf2.ebx, leaf2.ecx, leaf2.edx);
    Zeq32u size = cacheSizeFrom(leaf0, leaf2);
    return size == noCacheSize ? usualCacheSize : size;
}

}  // namespace zeq
