// A radio receiver's inner loop. Many stations reach the antenna. One of them is moved to frequency 0 and filtered out,
// at a twentieth of the rate; how fast its phase turns is the sound.
#include <math.h>

#include "check.h"
#include "picture.h"
#include "zeqsp.h"

enum { antennaRate = 960000, factor = 20, soundRate = antennaRate / factor };
enum { station = 150000, deviation = 5000 };        // where it sends, and how far its frequency follows the sound
enum { block = 480, tapsLen = 241 };

static const double turn = 6.283185307179586;

// What goes on from block to block.
typedef struct {
    FIRMRSpec* spec;
    Zeq8u* buffer;
    Zeq32fc delayLine[tapsLen];
    Zeq32fc carrier[1 + block];                     // after the last element of the block before
    Zeq32f phase;
} Receiver;

// A channel is 25 kHz wide: the filter lets half of that pass on either side of 0.
static void start(Receiver* receiver) {
    static Zeq64f designed[tapsLen];
    static Zeq32f real[tapsLen];
    static Zeq32fc taps[tapsLen];
    int specSize, bufferSize;
    CHECK(zeqsFIRGenGetBufferSize(tapsLen, &bufferSize));
    Zeq8u* work = zeqsMalloc_8u(bufferSize);
    CHECK(zeqsFIRGenLowpass_64f(12500.0 / antennaRate, designed, tapsLen, ZEQ_WIN_HAMMING, 1, work));
    CHECK(zeqsConvert_64f32f(designed, real, tapsLen));
    CHECK(zeqsRealToCplx_32f(real, NULL, taps, tapsLen));
    zeqsFree(work);

    CHECK(zeqsFIRMRGetSize(tapsLen, 1, factor, ZEQ_TYPE_32FC, &specSize, &bufferSize));
    *receiver = (Receiver){.spec = (FIRMRSpec*)zeqsMalloc_8u(specSize), .buffer = zeqsMalloc_8u(bufferSize)};
    CHECK(zeqsFIRMRInit_32fc(taps, tapsLen, 1, 0, factor, 0, receiver->spec));
}

static void receive(Receiver* receiver, const Zeq32fc* antenna, Zeq32f* sound) {
    static Zeq32fc moved[factor * block], steps[block];
    Zeq32fc* carrier = receiver->carrier;
    const float down = 1 - (float)station / antennaRate;            // a whole turn less is the same, and allowed
    CHECK(zeqsTone_32fc(moved, factor * block, 1, down, &receiver->phase, ZEQ_HINT_FAST));
    CHECK(zeqsMul_32fc_I(antenna, moved, factor * block));
    CHECK(zeqsFIRMR_32fc(moved, carrier + 1, block, receiver->spec, receiver->delayLine, receiver->delayLine,
                         receiver->buffer));

    // An element times the conjugate of the one before has the angle between both.
    CHECK(zeqsConj_32fc(carrier, steps, block));
    CHECK(zeqsMul_32fc_I(carrier + 1, steps, block));
    CHECK(zeqsPhase_32fc(steps, sound, block));
    CHECK(zeqsMulC_32f_I(soundRate / (turn * deviation), sound, block));
    carrier[0] = carrier[block];
}

static double speech(double t) { return sin(turn * 440 * t) * sin(turn * 50 * t); }
static double music(double t) { return 0.6 * sin(turn * 1300 * t) + 0.4 * sin(turn * 700 * t); }

// The station, another one next to it that is ten times as strong, and noise.
static void listen(Zeq32fc* antenna, int len) {
    static double t, ours, theirs;
    static unsigned random = 1;
    for (int i = 0; i < len; i++, t += 1.0 / antennaRate) {
        ours += turn * (station + deviation * speech(t)) / antennaRate;
        theirs += turn * (station + 50000 + deviation * music(t)) / antennaRate;
        random = random * 1664525 + 1013904223;
        double noise = random / 2147483648.0 - 1;
        antenna[i].re = cos(ours) + 10 * cos(theirs) + noise;
        antenna[i].im = sin(ours) + 10 * sin(theirs);
    }
}

int main(void) {
    static Zeq32fc antenna[factor * block];
    static Zeq32f sound[3 * block];
    static Receiver receiver;
    start(&receiver);
    for (int i = 0; i < 3; i++) {
        listen(antenna, factor * block);
        receive(&receiver, antenna, sound + i * block);
    }
    zeqsFree(receiver.spec);
    zeqsFree(receiver.buffer);

    float bars[columns];
    printf("What a weak station sends:\n\n");
    for (int c = 0; c < columns; c++) bars[c] = 0.5 + 0.5 * speech((block + 12.0 * c) / soundRate);
    draw(bars, 6);
    printf("\nWhat is heard, beside a neighbour ten times as strong:\n\n");
    for (int c = 0; c < columns; c++) bars[c] = 0.5f + 0.5f * sound[block + 12 * c];
    draw(bars, 6);
    return 0;
}
