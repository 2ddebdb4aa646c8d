// How large the processor's largest cache is, so that larger blocks can be written past it.
#pragma once

#include "blocks/api.h"

namespace zeq {

// What the cpuid instruction answers for one leaf.
struct CpuidWords { Zeq32u eax, ebx, ecx, edx; };

constexpr Zeq32u noCacheSize = 0xFFFFFFFF;

// The size in bytes that the answers for leaves 0 and 2 tell, or noCacheSize. Only one maker's
// processors describe their caches in leaf 2.
ZEQ_SHARED Zeq32u cacheSizeFrom(const CpuidWords& leaf0, const CpuidWords& leaf2);

// The same for the processor at hand, or the usual size where it doesn't tell. Nothing is kept: every call asks again.
constexpr Zeq32u usualCacheSize = 32 << 20;
ZEQ_SHARED Zeq32u CacheSizeLookup();

}  // namespace zeq
