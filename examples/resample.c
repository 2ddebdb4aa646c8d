// Music from a disc, 44100 samples a second, for a device that takes 48000. All tones stay where they are.
#include <math.h>

#include "picture.h"
#include "zeqsp.h"

enum { inRate = 44100, outRate = 48000 };
enum { tapsLen = 80, margin = tapsLen / 2 };        // samples that a result needs before and behind it
enum { order = 13, shown = 1 << order };            // of which the spectrum is drawn

// The spec is designed once, for a filter that passes 92 % of what the lower rate can hold.
static int resample(const Zeq32f* src, int len, Zeq32f* dst) {
    int size, rowLen, rows, written;
    zeqsResamplePolyphaseFixedGetSize_32f(inRate, outRate, tapsLen, &size, &rowLen, &rows, ZEQ_HINT_FAST);
    ResamplePolyphaseFixedSpec* spec = (ResamplePolyphaseFixedSpec*)zeqsMalloc_8u(size);
    zeqsResamplePolyphaseFixedInit_32f(inRate, outRate, tapsLen, 0.92f, 9, spec, ZEQ_HINT_FAST);

    // The time tells where the next result stands. With it, a signal can be resampled piece by piece.
    Zeq64f time = 0;
    zeqsResamplePolyphaseFixed_32f(src, len, dst, 1, &time, &written, spec);
    zeqsFree(spec);
    return written;
}

// Magnitudes up to 24 kHz, in steps of a column, from -100 dB to 0.
static void drawSpectrum(const Zeq32f* signal, int rate) {
    static Zeq32f windowed[shown], magnitude[shown / 2 + 1];
    static Zeq32fc spectrum[shown / 2 + 1];
    int specSize, initSize, workSize;
    zeqsFFTGetSize_R_32f(order, ZEQ_FFT_SCALE_FORWARD, ZEQ_HINT_NONE, &specSize, &initSize, &workSize);
    Zeq8u *block = zeqsMalloc_8u(specSize), *buffer = zeqsMalloc_8u(initSize + workSize);
    FFTSpec* spec;
    zeqsFFTInit_R_32f(&spec, order, ZEQ_FFT_SCALE_FORWARD, ZEQ_HINT_NONE, block, buffer);
    zeqsWinBlackmanStd_32f(signal, windowed, shown);
    zeqsFFTFwd_RToCCS_32f(windowed, &spectrum[0].re, spec, buffer);
    zeqsMagnitude_32fc(spectrum, magnitude, shown / 2 + 1);
    zeqsFree(block);
    zeqsFree(buffer);

    float bars[columns] = {0};
    for (int k = 0; k <= shown / 2; k++) {
        int c = (int)((float)k * rate / shown / 24000 * (columns - 1));
        float height = 1 + log10f(magnitude[k] * 4.8f + 1e-9f) / 5;
        if (height > bars[c]) bars[c] = height;
    }
    draw(bars, 6);
    printf("0 kHz%*s\n\n", columns - 5, "24 kHz");
}

int main(void) {
    static Zeq32f disc[margin + inRate + margin], device[outRate + 1];
    for (int i = 0; i < inRate + 2 * margin; i++) {
        float t = 6.2831853f * i / inRate;
        disc[i] = 0.5f * sinf(997 * t) + 0.1f * sinf(6000 * t) + 0.02f * sinf(13000 * t) + 0.3f * sinf(19500 * t);
    }
    int written = resample(disc + margin, inRate, device);
    printf("A second of four tones, %d samples:\n\n", inRate);
    drawSpectrum(disc + margin, inRate);
    printf("The same second, now %d samples:\n\n", written);
    drawSpectrum(device, outRate);
    return 0;
}
