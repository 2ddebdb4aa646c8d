// Elements left out and zeros put in, beside plain loops. And resamplers from 44.1 to 48 kHz beside libsoxr and
// libsamplerate: each is set to reject some 100 dB and to pass about nine tenths of the band; what it really does is
// measured before the race, and printed.
#include <math.h>
#include <samplerate.h>
#include <soxr.h>
#include <stdio.h>

#include <algorithm>

#include "bench.h"
#include "zeqsp.h"

namespace {

// Times dropping samples and inserting zeros against plain loops, and resampling by 480/441
// against soxr and libsamplerate. The resamplers share one signature, so the same routine can feed
// sines to each and find its pass band and image. margin leaves samples on either side of the
// input, and most has room for the roughly 21769 results of 20000 samples.
constexpr int inRate = 441, outRate = 480, len = 20000, margin = 200, most = len * 12 / 10;
using Resample = std::function<int(const float* src, float* dst)>;    // returns how many results there are

// The amplitude of a frequency, relative to the new rate.
double amplitude(const float* x, int n, double frequency) {
    // Correlates x with a cosine and a sine at one frequency. The window falls to zero at the ends
    // (0.36 - 0.49 + 0.14 - 0.01 = 0), which keeps a strong tone from leaking into a weak image.
    double re = 0, im = 0, weight = 0;
    for (int i = 0; i < n; i++) {
        double window = 0.36 - 0.49 * cos(2 * M_PI * i / n) + 0.14 * cos(4 * M_PI * i / n) - 0.01 * cos(6 * M_PI * i / n);
        re += window * x[i] * cos(2 * M_PI * frequency * i), im += window * x[i] * sin(2 * M_PI * frequency * i), weight += window;
    }
    // Dividing by weight undoes the window, and the 2 makes up for the half of a real sine that
    // lies at the negative frequency: a sine of amplitude 1 gives about 1.
    return 2 * hypot(re, im) / weight;
}

// How far up it passes (-1 dB), and how strong the mirror image of a frequency near the end of that band is.
void measure(const char* name, Resample resample) {
    static float x[len + 2 * margin], y[most];
    // `frequency` is what goes in and `at` is what to look for, both in cycles per input sample;
    // the factor inRate / outRate turns `at` into cycles per result.
    auto gain = [&](double frequency, double at) {
        for (int i = 0; i < len + 2 * margin; i++) x[i] = sin(2 * M_PI * frequency * i);
        int n = resample(x + margin, y);
        // Leaves out 1000 results at each end, where the filter's start or the tone of the
        // previous call may still show. The 1e-9 keeps log10 from zero and sets a floor of -180
        // dB.
        return 20 * log10(amplitude(y + 1000, n - 2000, at * inRate / outRate) + 1e-9);
    };
    // Rises in steps of 0.005 until the gain falls to -1 dB or the frequency comes near half the
    // rate. Printing 200 * pass gives percent of that half: 0.45 is 90 %.
    double pass = 0.3;
    while (pass < 0.499 && gain(pass, pass) > -1) pass += 0.005;
    // An input at 0.445 has its image at 0.555, mirrored about half the old rate.
    printf("%s passes %.0f %% of the band; the image of its end has %.0f dB\n", name, 200 * pass, gain(pass - 0.005, 1 - pass + 0.005));
}

}  // namespace

BENCH(Sample) {
    for (int factor : {1, 2, 3, 8}) {
        constexpr int n = 1000;
        float *x = benchVector<float>(n * factor), *y = benchVector<float>(n * factor);
        race("SampleDown_32f by " + std::to_string(factor), n, {{"zeqSP", [=] {
            int phase = 0, count;
            zeqsSampleDown_32f(x, n * factor, y, &count, factor, &phase);
        }}, {"plain", [=] {
            for (int i = 0; i < n; i++) y[i] = x[i * factor];
            written(y);
        }}});
        race("SampleUp_32f by " + std::to_string(factor), n, {{"zeqSP", [=] {
            int phase = 0, count;
            zeqsSampleUp_32f(x, n, y, &count, factor, &phase);
        }}, {"plain", [=] {
            for (int i = 0; i < n; i++)
                for (int k = 0; k < factor; k++) y[i * factor + k] = k == 0 ? x[i] : 0;
            written(y);
        }}});
    }
}

BENCH(Resample) {
    int size, rowLen, rows;
    const int tapsLen = 80;
    zeqsResamplePolyphaseFixedGetSize_32f(inRate, outRate, tapsLen, &size, &rowLen, &rows, ZEQ_HINT_FAST);
    auto spec = (ResamplePolyphaseFixedSpec*)benchMemory(size);
    zeqsResamplePolyphaseFixedInit_32f(inRate, outRate, tapsLen, 0.95f, 9.5f, spec, ZEQ_HINT_FAST);
    // time starts at 0 in each call, so each run does the same work.
    Resample own = [=](const float* src, float* dst) {
        double time = 0;
        int written;
        zeqsResamplePolyphaseFixed_32f(src, len, dst, 1, &time, &written, spec);
        return written;
    };
    soxr_quality_spec_t quality = soxr_quality_spec(SOXR_16_BITQ, 0);
    soxr_io_spec_t io = soxr_io_spec(SOXR_FLOAT32_I, SOXR_FLOAT32_I);
    soxr_runtime_spec_t runtime = soxr_runtime_spec(1);
    soxr_t soxr = soxr_create(inRate, outRate, 1, nullptr, &io, &quality, &runtime);
    // soxr keeps samples between calls, so the number of results can differ from call to call and
    // is returned.
    Resample withSoxr = [=](const float* src, float* dst) {
        size_t used, written;
        soxr_process(soxr, src, len, &used, dst, most, &written);
        return (int)written;
    };
    auto withSamplerate = [](int converter) -> Resample {
        int error;
        SRC_STATE* state = src_new(converter, 1, &error);
        return [=](const float* src, float* dst) {
            // Zeroing leaves end_of_input at 0, so libsamplerate treats the calls as one
            // continuing stream.
            SRC_DATA data = {};
            data.data_in = src, data.data_out = dst, data.input_frames = len, data.output_frames = most;
            data.src_ratio = (double)outRate / inRate;
            src_process(state, &data);
            return (int)data.output_frames_gen;
        };
    };
    Resample medium = withSamplerate(SRC_SINC_MEDIUM_QUALITY), fastest = withSamplerate(SRC_SINC_FASTEST);
    auto x = benchVector<float>(len + 2 * margin) + margin, y = benchVector<float>(most);
    auto measureOnce = [=, done = false]() mutable {
        if (done) return;
        done = true;
        measure("zeqSP", own), measure("soxr", withSoxr);
        measure("samplerate, medium", medium), measure("samplerate, fastest", fastest);
    };
    race("ResamplePolyphaseFixed_32f", len, {{"zeqSP", [=]() mutable { measureOnce(), own(x, y); }},
                                             {"soxr", [=] { withSoxr(x, y); }},
                                             {"samplerate, medium", [=] { medium(x, y); }},
                                             {"samplerate, fastest", [=] { fastest(x, y); }}});

    zeqsResamplePolyphaseFixedGetSize_16s(inRate, outRate, tapsLen, &size, &rowLen, &rows, ZEQ_HINT_FAST);
    auto shortSpec = (ResamplePolyphaseFixedSpec*)benchMemory(size);
    zeqsResamplePolyphaseFixedInit_16s(inRate, outRate, tapsLen, 0.95f, 9.5f, shortSpec, ZEQ_HINT_FAST);
    // Dither would add noise and work to the integer results.
    io = soxr_io_spec(SOXR_INT16_I, SOXR_INT16_I), io.flags = SOXR_NO_DITHER;
    soxr_t shortSoxr = soxr_create(inRate, outRate, 1, nullptr, &io, &quality, &runtime);
    auto a = benchVector<Zeq16s>(len + 2 * margin) + margin, b = benchVector<Zeq16s>(most);
    race("ResamplePolyphaseFixed_16s", len, {{"zeqSP", [=] {
        double time = 0;
        int written;
        zeqsResamplePolyphaseFixed_16s(a, len, b, 1, &time, &written, shortSpec);
    }}, {"soxr", [=] {
        size_t used, written;
        soxr_process(shortSoxr, a, len, &used, b, most, &written);
    }}});
}
