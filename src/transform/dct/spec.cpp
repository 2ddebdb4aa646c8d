// Sizes and specs of the cosine transforms.
#include "transform/dct/spec.h"

#include <math.h>
#include <string.h>

#include <algorithm>

#include "transform/formats.h"

namespace {

using namespace zeq;

// The longest power of two. Of the lengths between, the size query takes those below a quarter of it, and
// Init, for those who lay out the memory themselves, those below half of it.
template <class T> constexpr int longest = sizeof(T) == 4 ? 1 << 27 : 1 << 26;

template <class T> DCTWay wayOf(int len) {
    if (isPowerOfTwo(len)) return len <= 8 ? DCTWay::small : DCTWay::fft;
    if (len >= (sizeof(T) == 4 ? 36 : 46)) return DCTWay::chirp;
    if (len > 8 && len < 16) return DCTWay::codelet;
    if (len > 16 && len % 2 && (len % 3 == 0 || len % 5 == 0)) return DCTWay::cut;
    return len > 16 && len <= 30 && len % 2 == 0 ? DCTWay::halfCodelet : DCTWay::direct;
}

// A chirp transform of N real points works on N / 2 pairs of them, or on N, if N is odd. FFTs hold the
// convolution, with room for the distance of any two points.
struct Chirp {
    int len, order;
    explicit Chirp(int points) : len(points % 2 ? points : points / 2), order(orderHolding(2 * len - 1)) {}
    Zeq32u fftLen() const { return 1u << order; }
    size_t tables() const { return 3 * (size_t)len + fftLen(); }   // room for them, in complex numbers
};

// The sizes are made for pointers of 4 bytes. Only benchmarks have wider ones.
constexpr int widerPointers = 6 * (sizeof(void*) - 4);

template <class T> ZeqStatus DCTGetSize(int len, int* pSpecSize, int* pInitSize, int* pWorkSize) {
    ZEQ_REQUIRE(len >= 1, ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(notNull(pSpecSize, pInitSize, pWorkSize), ZEQ_ERR_NULL);

    constexpr int size = sizeof(T);
    int spec = 0, init = 0, work = 0;
    switch (wayOf<T>(len)) {
    case DCTWay::small:
        *pSpecSize = (size == 4 ? 132 : 144) + widerPointers, *pInitSize = *pWorkSize = 0;
        return ZEQ_OK;
    case DCTWay::direct:
    case DCTWay::codelet:
    case DCTWay::halfCodelet:
    case DCTWay::cut:
        spec = 4 * len * size, work = len * size;
        break;
    case DCTWay::fft:
        ZEQ_REQUIRE(len <= longest<T>, ZEQ_ERR_LENGTH);
        if (ZeqStatus status = FFTOf<T>::getSize(__builtin_ctz(len), &spec, &init, &work)) return status;
        spec += len * size, work += len * size;
        break;
    case DCTWay::dft:
    case DCTWay::chirp:
        ZEQ_REQUIRE(len < longest<T> / 4, ZEQ_ERR_LENGTH);
        Chirp chirp(len);
        if (ZeqStatus status = FFTOf<ComplexOf<T>>::getSize(chirp.order, &spec, &init, &work)) return status;
        init = std::max(init, work);
        spec += 2 * size * chirp.tables(), work += 2 * size * chirp.fftLen();
    }
    *pSpecSize = spec + 192, *pInitSize = init ? init + 64 : 0, *pWorkSize = work + 64;
    return ZEQ_OK;
}

template <class T> class Builder {
    DCTHeader<T>& spec;
    const Direction d;
    T* place;                       // where the next table goes
    Zeq8u* const initBuffer;

    // Bins 1 to (N - 1) / 2 and their mirrors, each turned by the bin's share of a quarter turn. On the
    // way back, bins that have a mirror count twice.
    void turns(bool twice) {
        int n = spec.len, count = (n + 1) / 2;
        double scale = sqrt(2.0) / sqrt((double)n) * (twice ? 0.5 : 1);
        T *cosines = place, *sines = place + count;
        Circle circle(4.0 * n);
        for (int k = 1; k < count; k++) {
            auto [re, im] = circle.at(k);
            cosines[k] = scale * re, sines[k] = -scale * im;
        }
        spec.cosines = cosines, spec.sines = sines;
    }

    void pairs() {
        int count = spec.len / 2;
        buildPairTwiddles(place, count);
        spec.pairs = place, place += 2 * pairTwiddles(count);
    }

public:
    Builder(DCTHeader<T>& spec, Direction d, Zeq8u* initBuffer)
        : spec(spec), d(d), place((T*)((char*)&spec + 128)), initBuffer(initBuffer) {}

    void direct() {
        int n = spec.len;
        Circle circle(4 * n);
        for (int m = 0; m < 4 * n; m++) place[m] = circle.at(m).re;
        spec.cosines = place;
    }

    void codelet() {
        if (spec.way == DCTWay::halfCodelet) pairs();
        turns(d == inverse);
    }

    void cut() {
        turns(d == inverse);
        DFTCut<T>& cut = *new (place + (spec.len + 1) / 2 * 2) DFTCut<T>(DFTPlan<T>(spec.len, 0));
        Sections sections(&spec, (char*)(&cut + 1) - (char*)&spec);
        cut.list(sections, true);
        cut.build(true);
        spec.cut = &cut;
    }

    ZeqStatus fft() {
        turns(d == inverse);
        return FFTOf<T>::init(&spec.fft, __builtin_ctz(spec.len), place + spec.len, initBuffer);
    }

    // Chirp transforms are what the caller's memory is measured for. Where that has room for the spec of a DFT,
    // and for what that one asks for, it is faster.
    bool hasRoomForDFT() {
        int n = spec.len, own[3], dft[3], points = (n + 1) / 2 * 2 * sizeof(T);
        if (DCTGetSize<T>(n, &own[0], &own[1], &own[2]) != ZEQ_OK) return false;
        if (DFTOf<T>::getSize(n, &dft[0], &dft[1], &dft[2]) != ZEQ_OK) return false;
        return dft[0] + points + 192 <= own[0] && dft[1] <= own[1] && dft[2] + points + 64 <= own[2];
    }
    ZeqStatus dft() {
        turns(d == inverse);
        spec.dft = (Zeq8u*)(place + (spec.len + 1) / 2 * 2);
        return DFTOf<T>::init(spec.len, spec.dft, initBuffer);
    }

    ZeqStatus chirp() {
        using Complex = ComplexOf<T>;
        Chirp chirp(spec.len);
        Complex* fftMemory = (Complex*)place + chirp.tables();

        // Of an odd N, one side has only the bins up to the middle. That leaves fewer distances, and often
        // FFTs of half the length that the sizes are made for.
        int n = chirp.len, odd = spec.len % 2, middle = n / 2;
        int order = odd ? orderHolding(n + middle) : chirp.order, fftLen = 1 << order;
        spec.fftLen = fftLen;

        if (!odd) pairs();
        turns(d == inverse && !odd);
        place += (spec.len + 1) / 2 * 2;

        // On the way back, the conjugate of the chirp takes its place.
        Complex *wave = (Complex*)place, *spectrum = wave + n;
        memset(spectrum, 0, fftLen * sizeof(Complex));
        eachOfChirp<T>(n, [&](int k, Point<T> w) {
            auto [re, im] = w;
            if (d == inverse) im = -im;
            wave[k] = {re, im};
            Complex conjugate = {re / fftLen, -im / fftLen};
            bool far = odd && k > middle;
            if (!far || d == inverse) spectrum[k] = conjugate;
            if (!far || d == forward) spectrum[(fftLen - k) % fftLen] = conjugate;
        });
        spec.chirp = &wave->re, spec.chirpSpectrum = &spectrum->re;
        if (ZeqStatus status = FFTOf<Complex>::init(&spec.fft, order, fftMemory, initBuffer)) return status;

        // These may need a larger work area than the longer ones, but then the tables leave room for it.
        Zeq8u* work = order < chirp.order ? (Zeq8u*)(spectrum + fftLen) : initBuffer;
        return FFTOf<Complex>::forwards(spectrum, spectrum, spec.fft, work);
    }
};

template <class T, class Spec>
ZeqStatus DCTInit(Spec** ppSpec, int len, Zeq8u* pSpecBlock, Zeq8u* pInitBuffer) {
    ZEQ_REQUIRE(len >= 1, ZEQ_ERR_LENGTH);
    ZEQ_REQUIRE(notNull(ppSpec, pSpecBlock), ZEQ_ERR_NULL);

    DCTHeader<T>& spec = *atBoundary<DCTHeader<T>>(pSpecBlock);
    static_assert(sizeof spec <= (sizeof(T) == 4 ? 69 : 81) + widerPointers, "the sizes leave no more room");
    constexpr Direction d = std::is_same_v<Spec, DCTFwdSpec> ? forward : inverse;
    spec = {};
    spec.len = len, spec.way = wayOf<T>(len);
    spec.first = 1 / sqrt((double)len), spec.others = sqrt(2.0) / sqrt((double)len);

    Builder<T> build(spec, d, pInitBuffer);
    if (spec.way == DCTWay::chirp) {
        ZEQ_REQUIRE(len < longest<T> / 2, ZEQ_ERR_LENGTH);
        ZEQ_REQUIRE(notNull(pInitBuffer), ZEQ_ERR_NULL);
        if (build.hasRoomForDFT()) spec.way = DCTWay::dft;
    }
    ZeqStatus status = ZEQ_OK;
    switch (spec.way) {
    case DCTWay::small: break;
    case DCTWay::direct: build.direct(); break;
    case DCTWay::codelet:
    case DCTWay::halfCodelet: build.codelet(); break;
    case DCTWay::cut: build.cut(); break;
    case DCTWay::fft: status = len > longest<T> ? ZEQ_ERR_LENGTH : build.fft(); break;
    case DCTWay::dft: status = build.dft(); break;
    case DCTWay::chirp: status = build.chirp(); break;
    }
    if (status != ZEQ_OK) return status;
    spec.id = spec.idOf(d);
    *ppSpec = (Spec*)&spec;
    return ZEQ_OK;
}

}  // namespace

#define SPEC(direction, T)                                                                          \
    ZeqStatus zeqsDCT##direction##GetSize_##T(int len, ZeqHint, int* pSpecSize, int* pInitSize,     \
                                              int* pWorkSize) {                                     \
        return DCTGetSize<Zeq##T>(len, pSpecSize, pInitSize, pWorkSize);                            \
    }                                                                                               \
    ZeqStatus zeqsDCT##direction##Init_##T(DCT##direction##Spec** ppSpec, int len, ZeqHint,         \
                                           Zeq8u* pSpecBlock, Zeq8u* pInitBuffer) {                 \
        return DCTInit<Zeq##T>(ppSpec, len, pSpecBlock, pInitBuffer);                               \
    }
SPEC(Fwd, 32f)
SPEC(Fwd, 64f)
SPEC(Inv, 32f)
SPEC(Inv, 64f)
