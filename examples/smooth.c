// A slow curve under noise: a low-pass filter finds it again, without moving it in time.
#include <math.h>

#include "check.h"
#include "picture.h"
#include "zeqsp.h"

// Builds two slow sines under uniform noise, draws them, filters the same array in place and draws
// it again, so the first picture must be drawn before filtering. One drawn column stands for 20
// samples.
enum { samples = 20 * columns, order = 4 };

static void smooth(Zeq64f* signal) {
    int workSize, stateSize;
    CHECK(zeqsIIRGenGetBufferSize(order, &workSize));
    CHECK(zeqsIIRIIRGetStateSize_64f(order, &stateSize));
    Zeq8u *work = zeqsMalloc_8u(workSize), *block = zeqsMalloc_8u(stateSize);

    // Everything above 1/100 of the sampling rate is noise.
    Zeq64f taps[2 * (order + 1)];
    CHECK(zeqsIIRGenLowpass_64f(0.01, 0, order, taps, zeqDesignButterworth, work));
    IIRState* state;
    CHECK(zeqsIIRIIRInit_64f(&state, taps, order, NULL, block));
    CHECK(zeqsIIRIIR_64f_I(signal, samples, state));

    zeqsFree(work);
    zeqsFree(block);
}

static void show(const char* title, const Zeq64f* signal) {
    float bars[columns];
    // Takes every 20th sample, unaveraged; a value of 0 lands at 0.5 and 1 at 0.75.
    for (int c = 0; c < columns; c++) bars[c] = 0.5f + 0.25f * signal[20 * c];
    printf("%s\n\n", title);
    draw(bars, 6);
}

int main(void) {
    static Zeq64f signal[samples];
    unsigned random = 1;
    for (int i = 0; i < samples; i++) {
        random = random * 1664525 + 1013904223;
        // The quotient runs from 0 to just under 2, so the noise lies in [-1, 1).
        signal[i] = sin(0.009 * i) + 0.5 * sin(0.021 * i) + random / 2147483648.0 - 1;
    }
    show("What was measured:", signal);
    smooth(signal);
    show("\nWhat was there:", signal);
    return 0;
}
