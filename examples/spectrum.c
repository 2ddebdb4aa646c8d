// Three notes hide in noise that is louder than they are. Their spectrum shows them.
#include <math.h>

#include "check.h"
#include "picture.h"
#include "zeqsp.h"

enum { order = 13, samples = 1 << order };      // one second of sound, so that bin k stands for k Hz
enum { hertzPerColumn = 14 };

static Zeq32f signal[samples];
static Zeq32fc spectrum[samples / 2 + 1];

// From signal to spectrum. The library says how much memory it needs, and you provide it. Init fills the
// spec, which then serves any number of transforms.
static void transform(void) {
    int specSize, initSize, workSize;
    CHECK(zeqsFFTGetSize_R_32f(order, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, &specSize, &initSize, &workSize));
    Zeq8u* specBlock = zeqsMalloc_8u(specSize);
    Zeq8u* initBuffer = zeqsMalloc_8u(initSize);
    Zeq8u* workBuffer = zeqsMalloc_8u(workSize);

    FFTSpec* spec;
    CHECK(zeqsFFTInit_R_32f(&spec, order, ZEQ_FFT_SCALE_NONE, ZEQ_HINT_NONE, specBlock, initBuffer));
    CHECK(zeqsFFTFwd_RToCCS_32f(signal, &spectrum[0].re, spec, workBuffer));

    zeqsFree(specBlock);
    zeqsFree(initBuffer);
    zeqsFree(workBuffer);
}

int main(void) {
    unsigned random = 1;
    for (int i = 0; i < samples; i++) {
        float t = 6.2831853f * i / samples;
        random = random * 1664525 + 1013904223;
        float noise = random / 2147483648.0f - 1;
        signal[i] = 0.10f * sinf(440 * t) + 0.07f * sinf(554 * t) + 0.08f * sinf(659 * t) + 0.75f * noise;
    }
    transform();

    float bars[columns];
    printf("An A major chord in noise. This is what the samples look like:\n\n");
    for (int c = 0; c < columns; c++) bars[c] = signal[c] / 2 + 0.5f;
    draw(bars, 3);

    // Each column shows its strongest bin; the ones that stand out get their frequency as a name.
    printf("\nAnd this is their spectrum, as zeqsFFTFwd_RToCCS_32f finds it:\n\n");
    int strongest[columns];
    for (int c = 0, at = 0; c < columns; c++) {
        bars[c] = 0;
        for (int k = c * hertzPerColumn; k < (c + 1) * hertzPerColumn; k++) {
            float magnitude = hypotf(spectrum[k].re, spectrum[k].im) / (0.05f * samples);
            if (magnitude > bars[c]) bars[c] = magnitude, strongest[c] = k;
        }
        if (bars[c] > 0.5f) at += printf("%*s%d Hz", c - 2 - at, "", strongest[c]);
    }
    printf("\n");
    draw(bars, 8);
    printf("0 Hz%*s\n", columns - 4, "1000 Hz");
    return 0;
}
