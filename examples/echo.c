// A telephone that listens while it speaks. Its microphone hears the loudspeaker's echo from the walls; an adaptive
// filter learns the way that the sound takes, and what is left is the person in the room.
#include <math.h>

#include "check.h"
#include "picture.h"
#include "zeqsp.h"

enum { rate = 8000, block = rate / 20, tapsLen = 256 };

// From -50 dB to 0.
static float level(const Zeq32f* sound) {
    Zeq32f norm;
    CHECK(zeqsNorm_L2_32f(sound, block, &norm));
    return 1 + 0.4f * log10f(norm / sqrtf(block) + 1e-9f);
}

// Noise from the loudspeaker, its echoes from four walls, and between 2 and 2.6 seconds a voice.
static void hear(int blockNumber, Zeq32f* played, Zeq32f* heard) {
    static const struct { int delay; float gain; } walls[] = {{21, 0.5f}, {47, -0.4f}, {110, 0.3f}, {203, 0.2f}};
    static Zeq32f sound[tapsLen + block];
    static unsigned random = 1;
    CHECK(zeqsMove_32f(sound + block, sound, tapsLen));
    for (int i = 0; i < block; i++) {
        random = random * 1664525 + 1013904223;
        played[i] = sound[tapsLen + i] = random / 2147483648.0f - 1;
        double t = blockNumber / 20.0 + (double)i / rate;
        heard[i] = t > 2 && t < 2.6 ? 0.4 * sin(1500 * t) * sin(15 * t) : 0;
        for (int w = 0; w < 4; w++) heard[i] += walls[w].gain * sound[tapsLen + i - walls[w].delay];
    }
}

int main(void) {
    int size;
    CHECK(zeqsFIRLMSGetStateSize_32f(tapsLen, 0, &size));
    Zeq8u* memory = zeqsMalloc_8u(size);
    FIRLMSState* state;
    CHECK(zeqsFIRLMSInit_32f(&state, NULL, tapsLen, NULL, 0, memory));

    float before[columns], after[columns];
    for (int c = 0; c < columns; c++) {
        Zeq32f played[block], heard[block], echo[block], sent[block];
        hear(c, played, heard);
        // The larger the step, the faster the filter learns, and the more it is confused by the voice.
        CHECK(zeqsFIRLMS_32f(played, heard, echo, block, 0.001f, state));
        CHECK(zeqsSub_32f(echo, heard, sent, block));               // heard - echo
        before[c] = level(heard), after[c] = level(sent);
    }
    zeqsFree(memory);

    printf("How loud it is at the microphone, for %.1f seconds:\n\n", columns / 20.0);
    draw(before, 6);
    printf("\nThe same without the echo. Someone speaks after two seconds:\n\n");
    draw(after, 6);
    return 0;
}
