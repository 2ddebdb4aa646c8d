#include "frame/block.h"

#include <stdint.h>

#include "blocks/vec.h"
#include "frame/cache.h"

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
bool stringMovePays(size_t distance, size_t bytes) {
    return bytes >= stringMoveFrom && (distance % 4096 == 0 || distance % 4096 >= 64);
}

// From here on a block can be too large for the cache, and the question costs little beside the work.
constexpr size_t askFrom = 8 << 20;
bool exceedsCache(size_t bytes) { return bytes >= askFrom && bytes >= CacheSizeLookup(); }

// Four registers at a time while there is room for them, then one: everything from `i` on that starts
// below `end`.
template <class Step> ZEQ_INLINE void upward(size_t i, size_t end, Step step) {
    for (; i + 48 < end; i += 64) step.template operator()<4>(i);
    for (; i < end; i += 16) step.template operator()<1>(i);
}

struct TwoRegisters { Bytes first, second; };

// The first and the last Word of n bytes, which cover them all: n is at most twice a Word.
template <class Word> ZEQ_INLINE void moveEnds(const char* src, char* dst, size_t n) {
    Word first = get((const Word*)src), last = get((const Word*)(src + n - sizeof(Word)));
    put((Word*)dst, first);
    put((Word*)(dst + n - sizeof(Word)), last);
}

// Both ends are read before anything is written, and written last. So the part between them has no
// remainder and can keep to aligned stores.
__attribute__((noinline, regparm(3))) void moveLong(const char* src, char* dst, size_t n) {
    size_t end = n - 16, boundary = 16 - (uintptr_t)dst % 16;
    Bytes first = read(src), last = read(src + end);
    size_t ahead = dst - src;
    if (ahead >= n && -ahead >= n && exceedsCache(n)) {
        for (size_t i = boundary; i < end; i += 16) writePastCache(dst + i, read(src + i));
        _mm_sfence();
    } else if (ahead >= n && -ahead >= n && stringMovePays(ahead, n)) {
        __asm__ volatile("rep movsb" : "+D"(dst), "+S"(src), "+c"(n) : : "memory");
        return;
    } else if (ahead >= n) {
        upward(boundary, end, [=]<int count>(size_t i) {
            Bytes v[count];
            for (int k = 0; k < count; k++) v[k] = read(src + i + 16 * k);
            for (int k = 0; k < count; k++) writeAligned(dst + i + 16 * k, v[k]);
        });
    } else {
        // The destination overlaps the source from above: downward, so that nothing is overwritten
        // before it is read.
        size_t i = n - (uintptr_t)(dst + n) % 16;
        for (; i >= boundary + 64; i -= 64) {
            Bytes v[4];
            for (int k = 0; k < 4; k++) v[k] = read(src + i - 16 * (k + 1));
            for (int k = 0; k < 4; k++) writeAligned(dst + i - 16 * (k + 1), v[k]);
        }
        for (; i > boundary; i -= 16) writeAligned(dst + i - 16, read(src + i - 16));
    }
    write(dst, first);
    write(dst + end, last);
}

// The same for a pattern, of which n bytes hold a whole number. At a distance of k bytes it stands
// turned by k.
__attribute__((noinline, regparm(3))) void fillLong(Bytes pattern, char* dst, size_t n) {
    size_t end = n - 16, boundary = 16 - (uintptr_t)dst % 16;
    const Bytes lane = _mm_setr_epi8(0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15);
    Bytes turn = _mm_and_si128(_mm_add_epi8(lane, _mm_set1_epi8(boundary)), _mm_set1_epi8(15));
    Bytes middle = _mm_shuffle_epi8(pattern, turn);
    write(dst, pattern);
    if (exceedsCache(n)) {
        for (size_t i = boundary; i < end; i += 16) writePastCache(dst + i, middle);
        _mm_sfence();
    } else {
        upward(boundary, end, [=]<int count>(size_t i) {
            for (int k = 0; k < count; k++) writeAligned(dst + i + 16 * k, middle);
        });
    }
    write(dst + end, pattern);
}

}  // namespace

void MoveBytes(const void* source, void* destination, size_t n) {
    const char* src = static_cast<const char*>(source);
    char* dst = static_cast<char*>(destination);
    if (src == dst) return;
    if (n > 64) return moveLong(src, dst, n);
    if (n > 32) return moveEnds<TwoRegisters>(src, dst, n);
    if (n >= 16) return moveEnds<Bytes>(src, dst, n);
    if (n >= 8) return moveEnds<Zeq64f>(src, dst, n);
    if (n >= 4) return moveEnds<Zeq32u>(src, dst, n);
    if (n >= 2) return moveEnds<Zeq16u>(src, dst, n);
    if (n == 1) *dst = *src;
}

void SetFill(__m128i pattern, void* destination, size_t n) {
    char* dst = static_cast<char*>(destination);
    if (n > 64) return fillLong(pattern, dst, n);
    if (n < 16) return n > 0 ? storeBytes(dst, pattern, n) : void();
    write(dst, pattern);
    if (n > 32) write(dst + 16, pattern), write(dst + n - 32, pattern);
    write(dst + n - 16, pattern);
}

}  // namespace zeq
