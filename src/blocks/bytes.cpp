#include "blocks/bytes.h"

#include <stdint.h>

#include "blocks/cache.h"
#include "blocks/vec.h"

namespace zeq {
namespace {

using Bytes = __m128i;

ZEQ_INLINE Bytes read(const char* p) { return _mm_loadu_si128((const Bytes*)p); }
ZEQ_INLINE void write(char* p, Bytes v) { _mm_storeu_si128((Bytes*)p, v); }
ZEQ_INLINE void writeAligned(char* p, Bytes v) { _mm_store_si128((Bytes*)p, v); }
ZEQ_INLINE void writePastCache(char* p, Bytes v) { _mm_stream_si128((Bytes*)p, v); }

// From here on the processor's own string instruction beats loops of 16-byte moves, but not where the
// destination lies less than a cache line past the source, counted within their pages: there some
// processors fall back to single bytes.
constexpr size_t stringMoveFrom = 1024;
bool stringMovePays(size_t distance) { return distance % 4096 == 0 || distance % 4096 >= 64; }

// Fills need longer for that, and a pattern that repeats every 4 bytes.
constexpr size_t stringFillFrom = 4096;

// From here on blocks of n bytes each can be too much for the cache, and the question costs little beside the work.
constexpr size_t askFrom = 8 << 20;
bool exceedCache(int blocks, size_t n) { return n >= askFrom && n >= CacheSizeLookup() / blocks; }

// Whether a pattern repeats every 4 bytes.
bool repeatsSoon(Bytes pattern) {
    return _mm_movemask_epi8(_mm_cmpeq_epi32(pattern, _mm_shuffle_epi32(pattern, 0))) == 0xFFFF;
}

// Registers that lie side by side in memory.
struct Two { Bytes a, b; };
struct Four { Bytes a, b, c, d; };

// The first and the last Word of n bytes, which cover them all: n is at most twice a Word.
template <class Word> ZEQ_INLINE void moveEnds(const char* src, char* dst, size_t n) {
    Word first = get((const Word*)src), last = get((const Word*)(src + n - sizeof(Word)));
    put((Word*)dst, first);
    put((Word*)(dst + n - sizeof(Word)), last);
}

// Four reads before four writes take a quarter less time than reads and writes by turns.
template <auto write> ZEQ_INLINE void moveFour(const char* src, char* dst) {
    Bytes a = read(src), b = read(src + 16), c = read(src + 32), d = read(src + 48);
    write(dst, a), write(dst + 16, b), write(dst + 32, c), write(dst + 48, d);
}

// Either way both ends are read before anything is written, and written last. So the part between them has no
// remainder and can keep to aligned stores.
//
// Downward nothing is overwritten before it is read where the destination lies above. It is the better way for
// blocks that are apart, too: upward, reads wait for the writes before them if the destination lies just past the
// source within their pages.
__attribute__((noinline, regparm(3))) void moveDownward(const char* src, char* dst, size_t n) {
    auto first = get((const Four*)src);
    Bytes last = read(src + n - 16);
    size_t i = n - (uintptr_t)(dst + n) % 16;
    for (; i > 64; i -= 64) moveFour<writeAligned>(src + i - 64, dst + i - 64);
    write(dst + n - 16, last);
    put((Four*)dst, first);
}

template <auto step> __attribute__((noinline, regparm(3))) void moveUpward(const char* src, char* dst, size_t n) {
    Bytes first = read(src);
    auto last = get((const Four*)(src + n - 64));
    size_t end = n - 64;
    for (size_t i = 16 - (uintptr_t)dst % 16; i < end; i += 64) step(src + i, dst + i);
    write(dst, first);
    put((Four*)(dst + end), last);
}

ZEQ_INLINE void movePastCache(const char* src, char* dst) {
    _mm_prefetch(src + 1024, _MM_HINT_NTA);
    moveFour<writePastCache>(src, dst);
}

// Blocks that may be worth another way than registers, the destination not within the source.
__attribute__((noinline, regparm(3))) void moveVeryLong(const char* src, char* dst, size_t n) {
    size_t ahead = dst - src, behind = src - dst;
    if (behind >= stringMoveFrom && stringMovePays(ahead)) {
        __asm__ volatile("rep movsb" : "+D"(dst), "+S"(src), "+c"(n) : : "memory");
        return;
    }
    if (behind < n) return moveUpward<moveFour<writeAligned>>(src, dst, n);
    if (!exceedCache(2, n)) return moveDownward(src, dst, n);
    moveUpward<movePastCache>(src, dst, n);
    _mm_sfence();
}

__attribute__((noinline, regparm(3))) void moveLong(const char* src, char* dst, size_t n) {
    size_t ahead = dst - src, behind = src - dst;
    if (ahead < n) return moveDownward(src, dst, n);
    if (n >= stringMoveFrom) return moveVeryLong(src, dst, n);
    if (behind < n) return moveUpward<moveFour<writeAligned>>(src, dst, n);
    moveDownward(src, dst, n);
}

// Fills with a pattern, of which n bytes hold a whole number. At a distance of k bytes it stands
// turned by k.
template <bool veryLong = false>
__attribute__((noinline, regparm(3))) void fillLong(Bytes pattern, char* dst, size_t n) {
    if (!veryLong && n >= stringFillFrom) return fillLong<true>(pattern, dst, n);
    size_t boundary = 16 - (uintptr_t)dst % 16;
    const Bytes lane = _mm_setr_epi8(0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15);
    Bytes middle = _mm_shuffle_epi8(pattern, _mm_add_epi8(lane, _mm_set1_epi8(boundary)));     // counts modulo 16
    char* end = dst + n - 64;
    write(dst, pattern);
    dst += boundary;
    if (veryLong && repeatsSoon(middle)) {
        size_t count = ((uintptr_t)end + 3 - (uintptr_t)dst) / 4;     // more than a signed number may hold
        __asm__ volatile("rep stosl" : "+D"(dst), "+c"(count) : "a"(_mm_cvtsi128_si32(middle)) : "memory");
    } else if (veryLong && exceedCache(1, n)) {
        for (; dst < end; dst += 16) writePastCache(dst, middle);
        _mm_sfence();
    }
    for (; dst < end; dst += 64)
        for (int k = 0; k < 64; k += 16) writeAligned(dst + k, middle);
    put((Four*)end, {pattern, pattern, pattern, pattern});
}

}  // namespace

void MoveBytes(const void* source, void* destination, size_t n) {
    const char* src = static_cast<const char*>(source);
    char* dst = static_cast<char*>(destination);
    if (src == dst) return;
    if (n > 128) return moveLong(src, dst, n);
    if (n > 64) return moveEnds<Four>(src, dst, n);
    if (n > 32) return moveEnds<Two>(src, dst, n);
    if (n >= 16) return moveEnds<Bytes>(src, dst, n);
    if (n >= 8) return moveEnds<Zeq64f>(src, dst, n);
    if (n >= 4) return moveEnds<Zeq32u>(src, dst, n);
    if (n >= 2) return moveEnds<Zeq16u>(src, dst, n);
    if (n == 1) *dst = *src;
}

void SetFill(__m128i pattern, void* destination, size_t n) {
    char* dst = static_cast<char*>(destination);
    if (n > 128) return fillLong(pattern, dst, n);
    if (n < 16) return n > 0 ? storeBytes(dst, pattern, n) : void();
    const Two pair = {pattern, pattern};
    if (n > 64) put((Two*)(dst + 32), pair), put((Two*)(dst + n - 64), pair);
    if (n > 32) put((Two*)dst, pair), put((Two*)(dst + n - 32), pair);
    else write(dst, pattern), write(dst + n - 16, pattern);
}

}  // namespace zeq

// The compiler, too, asks for copies and fills, by the names of the C library. Answered here, these calls don't leave
// the library, and the stack they come with is good enough. (The sanitizers have their own.)
#if defined(__i386__) && !defined(ZEQ_SANITIZE)
extern "C" {
void* memcpy(void* dst, const void* src, size_t n) noexcept { return zeq::MoveBytes(src, dst, n), dst; }
void* memmove(void* dst, const void* src, size_t n) noexcept { return zeq::MoveBytes(src, dst, n), dst; }
void* memset(void* dst, int value, size_t n) noexcept { return zeq::SetFill(_mm_set1_epi8(value), dst, n), dst; }
}
#endif
