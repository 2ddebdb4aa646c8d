// Music from a disc, 44100 samples a second, for a device that takes 48000. It comes sector by sector, and all tones
// stay where they are.
#include <math.h>

#include "check.h"
#include "picture.h"
#include "zeqsp.h"

enum { inRate = 44100, outRate = 48000, sector = 588 };
enum { tapsLen = 80, margin = tapsLen / 2 };        // samples that a result needs before and after it
enum { order = 13, shown = 1 << order };            // of which the spectrum is drawn

// A stream keeps the samples that coming results need. The first `margin` of them come before the next result.
typedef struct {
    ResamplePolyphaseFixedSpec* spec;
    Zeq32f samples[2 * margin + sector];
    int len;
    Zeq64f time;                                    // of the next result, from samples[margin] on
} Stream;

// Begins in silence, with a filter that passes 92 % of what the lower rate can hold.
static void start(Stream* stream) {
    int size, rowLen, rows;
    CHECK(zeqsResamplePolyphaseFixedGetSize_32f(inRate, outRate, tapsLen, &size, &rowLen, &rows, ZEQ_HINT_FAST));
    *stream = (Stream){.spec = (ResamplePolyphaseFixedSpec*)zeqsMalloc_8u(size), .len = margin};
    CHECK(zeqsResamplePolyphaseFixedInit_32f(inRate, outRate, tapsLen, 0.92f, 9, stream->spec, ZEQ_HINT_FAST));
}

// Takes up to a sector, and makes the results for which there are samples enough. Returns their number.
static int resample(Stream* stream, const Zeq32f* src, int len, Zeq32f* dst) {
    CHECK(zeqsCopy_32f(src, stream->samples + stream->len, len));
    stream->len += len;
    int ready = stream->len - 2 * margin, written = 0;
    if (ready <= 0) return 0;
    CHECK(zeqsResamplePolyphaseFixed_32f(stream->samples + margin, ready, dst, 1, &stream->time, &written,
                                         stream->spec));

    // Go on by whole samples, and count the time from there.
    int passed = (int)stream->time;
    stream->time -= passed;
    stream->len -= passed;
    CHECK(zeqsMove_32f(stream->samples + passed, stream->samples, stream->len));
    return written;
}

// Magnitudes up to 24 kHz, in steps of a column, from -100 dB to 0.
static void drawSpectrum(const Zeq32f* signal, int rate) {
    static Zeq32f windowed[shown], magnitude[shown / 2 + 1];
    static Zeq32fc spectrum[shown / 2 + 1];
    int specSize, initSize, workSize;
    CHECK(zeqsFFTGetSize_R_32f(order, ZEQ_FFT_SCALE_FORWARD, ZEQ_HINT_NONE, &specSize, &initSize, &workSize));
    Zeq8u *block = zeqsMalloc_8u(specSize), *buffer = zeqsMalloc_8u(initSize + workSize);
    FFTSpec* spec;
    CHECK(zeqsFFTInit_R_32f(&spec, order, ZEQ_FFT_SCALE_FORWARD, ZEQ_HINT_NONE, block, buffer));
    CHECK(zeqsWinBlackmanStd_32f(signal, windowed, shown));
    CHECK(zeqsFFTFwd_RToCCS_32f(windowed, &spectrum[0].re, spec, buffer));
    CHECK(zeqsMagnitude_32fc(spectrum, magnitude, shown / 2 + 1));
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
    static Zeq32f disc[inRate], device[outRate + 1];
    for (int i = 0; i < inRate; i++) {
        double t = 6.283185307179586 * i / inRate;
        disc[i] = 0.5 * sin(997 * t) + 0.1 * sin(6000 * t) + 0.02 * sin(13000 * t) + 0.3 * sin(19500 * t);
    }
    static const Zeq32f silence[margin];            // the last samples need some after them
    static Stream stream;
    start(&stream);
    int written = 0;
    for (int i = 0; i < inRate; i += sector) written += resample(&stream, disc + i, sector, device + written);
    written += resample(&stream, silence, margin, device + written);
    zeqsFree(stream.spec);

    printf("A second of four tones, %d samples in sectors of %d:\n\n", inRate, sector);
    drawSpectrum(disc, inRate);
    printf("The same second, now %d samples:\n\n", written);
    drawSpectrum(device, outRate);
    return 0;
}
