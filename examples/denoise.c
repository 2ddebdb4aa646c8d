// Steps under noise. A filter would wash them out; wavelets tell them from noise, since few coefficients hold them.
#include <math.h>

#include "check.h"
#include "picture.h"
#include "zeqsp.h"

// Daubechies' wavelet of four taps. The filters of the way back are those of the way there, in reverse.
enum { tapsLen = 4, levels = 5 };
static const Zeq32f low[] = {0.48296291f, 0.83651630f, 0.22414387f, -0.12940952f};
static const Zeq32f high[] = {-0.12940952f, -0.22414387f, 0.83651630f, -0.48296291f};
static const Zeq32f lowBack[] = {-0.12940952f, 0.22414387f, 0.83651630f, 0.48296291f};
static const Zeq32f highBack[] = {-0.48296291f, 0.83651630f, -0.22414387f, -0.12940952f};

// There and back, a signal comes tapsLen - 1 elements late, and twice as late as its low band does.
static int delayOf(int level) { return level == 0 ? 0 : 2 * delayOf(level - 1) + tapsLen - 1; }

// Takes the signal apart, removes from its high band what is no larger than noise, does the same to the low band, and
// puts both together. len is a multiple of 2^level.
static void denoise(Zeq32f* signal, int len, int level, Zeq32f noise) {
    if (level == 0) return;
    const int half = len / 2, delay = delayOf(level - 1);
    int thereSize, backSize;
    CHECK(zeqsWTFwdGetSize(ZEQ_TYPE_32F, tapsLen, 0, tapsLen, 0, &thereSize));
    CHECK(zeqsWTInvGetSize(ZEQ_TYPE_32F, tapsLen, 0, tapsLen, 0, &backSize));
    WTFwdState* there = (WTFwdState*)zeqsMalloc_8u(thereSize);
    WTInvState* back = (WTInvState*)zeqsMalloc_8u(backSize);
    Zeq32f *lows = zeqsMalloc_32f(half), *highs = zeqsMalloc_32f(delay + half);

    CHECK(zeqsWTFwdInit_32f(there, low, tapsLen, 0, high, tapsLen, 0));
    CHECK(zeqsWTFwd_32f(signal, lows, highs + delay, half, there));
    CHECK(zeqsThreshold_LTAbsVal_32f_I(highs + delay, half, 3 * noise, 0));
    denoise(lows, half, level - 1, noise);

    // The high band waits for the low one: zeros come first.
    if (delay > 0) CHECK(zeqsZero_32f(highs, delay));
    CHECK(zeqsWTInvInit_32f(back, lowBack, tapsLen, 0, highBack, tapsLen, 0));
    CHECK(zeqsWTInv_32f(lows, highs, half, signal, back));

    zeqsFree(there);
    zeqsFree(back);
    zeqsFree(lows);
    zeqsFree(highs);
}

static void show(const char* title, const Zeq32f* signal) {
    float bars[columns];
    for (int c = 0; c < columns; c++) bars[c] = signal[16 * c];
    printf("%s\n\n", title);
    draw(bars, 6);
}

int main(void) {
    enum { samples = 16 * columns, len = 1248 };      // with room for the delay
    static Zeq32f signal[len];
    unsigned random = 1;
    for (int i = 0; i < samples; i++) {
        random = random * 1664525 + 1013904223;
        int c = i / 16;
        float there = c < 11 ? 0.3f : c < 20 ? 0.8f : c < 38 ? 0.5f : c < 42 ? 0.9f : c < 60 ? 0.15f : 0.6f;
        signal[i] = there + 0.4f * (random / 4294967296.0f - 0.5f);
    }
    show("What was measured:", signal);
    denoise(signal, len, levels, 0.115f);           // the noise's standard deviation
    show("\nWhat was there:", signal + delayOf(levels));
    return 0;
}
