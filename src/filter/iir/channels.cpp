// Recursive filtering of several channels, two at a time.
#include "filter/iir/filter.h"

namespace {

using namespace zeq;

// The caller's arrays of pointers, one entry per channel, viewed and not copied. filterChannels
// picks the form from the first state, and filterPairs takes the channels from here as Signals,
// one or two at a time.
template <class D> struct Channels {
    const D* const* ppSrc;
    D* const* ppDst;
    IIRState* const* ppState;
    const int* pScaleFactor;  // null for floats

    bool isGiven(int c) const { return notNull(ppState[c], ppSrc[c], ppDst[c]); }
    // filterSignals moves src and dst on as it goes; the Signal holds copies of them, so the
    // caller's arrays stay as they are.
    Signal<D> signal(int c) const {
        return {ppSrc[c], ppDst[c], ppState[c], pScaleFactor ? pScaleFactor[c] : 0};
    }
};

// After a pair of more than one sample, a channel's delay line has 0 for those last outputs that no feedback tap of the
// last stage will meet.
void forgetUnused(IIRState* pState) {
    // The type is fixed: the one caller that converts samples here has 64f taps.
    Recursive<Zeq64f>& state = stateOf<Zeq64f>(pState);
    constexpr int N = lanes<Zeq64f>;
    // The last stage's register and lane: with 5 stages and N = 2, register 2 and lane 0.
    Stages<Zeq64f>& last = state.stages[(state.count - 1) / N];
    int lane = (state.count - 1) % N;
    // With a2 in use both outputs stay, even if a1 is 0: the last output is the second last one a
    // sample later.
    if (last.a2[lane] != 0) return;
    last.delay[2][lane] = 0;
    if (last.a1[lane] == 0) last.delay[3][lane] = 0;
}

// All states are of the form of the first. A pair is checked when its turn comes, after those before it have been
// filtered.
template <class T, Form form, class D>
ZeqStatus filterPairs(const Channels<D>& channels, int len, int nChannels) {
    constexpr bool floats = std::is_same_v<T, D>;
    constexpr bool forgets = form == Form::DF1 && !floats;
    // Five biquad channels go as 0 and 1, 2 and 3, then 4 alone. Pairing gains nothing for
    // arbitrary order, which filterSignals runs channel by channel anyway.
    const int most = form == Form::arbitrary || (forgets && len == 1) ? 1 : 2;
    for (int c = 0, count; c < nChannels; c += count) {
        count = std::min(most, nChannels - c);
        int last = c + count - 1;
        for (int i = c; i <= last; i++) {  // for floats, both channels' pointers come before both kinds
            // If channel c has another form and channel c + 1 a null, floats return ZEQ_ERR_NULL,
            // integers ZEQ_ERR_SPEC.
            ZEQ_REQUIRE(channels.isGiven(i) && (!floats || channels.isGiven(last)), ZEQ_ERR_NULL);
            // filterSignals looks only at the first channel's stages to decide whether
            // filterStages runs for both, so a pair must not mix forms.
            ZEQ_REQUIRE((isKind<T, D, form>(channels.ppState[i])), ZEQ_ERR_SPEC);
        }
        if (count == 2) {
            Signal<D> pair[] = {channels.signal(c), channels.signal(last)};
            filterSignals<T>(pair, len);
            if (forgets)
                for (int i : {c, last}) forgetUnused(channels.ppState[i]);
        } else {
            // No forgetUnused here: the odd channel at the end keeps its last outputs.
            Signal<D> single[] = {channels.signal(c)};
            filterSignals<T>(single, len);
        }
    }
    return ZEQ_OK;
}

// Turns the form found at run time into a template argument. If the first state has none of the
// listed forms, the status stays ZEQ_ERR_SPEC.
template <class T, class D, Form... forms>
ZeqStatus filterChannels(const Channels<D>& channels, int len, int nChannels, ZeqStatus badCount) {
    ZEQ_REQUIRE(notNull(channels.ppState, channels.ppSrc, channels.ppDst), ZEQ_ERR_NULL);
    ZEQ_REQUIRE(isLength(len, (const D*)nullptr), ZEQ_ERR_LENGTH);
    // This comes before ppState[0] is read, since arrays for no channels need not have a first
    // entry.
    ZEQ_REQUIRE(nChannels >= 1, badCount);
    ZEQ_REQUIRE(notNull(channels.ppState[0]), ZEQ_ERR_NULL);
    ZeqStatus status = ZEQ_ERR_SPEC;
    auto tryForm = [&]<Form form>(std::integral_constant<Form, form>) {
        if (isKind<T, D, form>(channels.ppState[0])) status = filterPairs<T, form>(channels, len, nChannels);
    };
    (tryForm(std::integral_constant<Form, forms>()), ...);
    // The fold doesn't stop at a match, so the listed forms must exclude one another, or channels
    // would be filtered twice.
    return status;
}

}  // namespace

ZeqStatus zeqsIIR_32f_P(const Zeq32f* const* ppSrc, Zeq32f* const* ppDst, int len, int nChannels,
                        IIRState* const* ppState) {
    Channels<Zeq32f> channels = {ppSrc, ppDst, ppState, nullptr};
    return filterChannels<Zeq32f, Zeq32f, Form::biquad, Form::DF1>(channels, len, nChannels,
                                                                   ZEQ_ERR_CHANNEL_COUNT);
}
ZeqStatus zeqsIIR_32f_IP(Zeq32f* const* ppSrcDst, int len, int nChannels, IIRState* const* ppState) {
    return zeqsIIR_32f_P(ppSrcDst, ppSrcDst, len, nChannels, ppState);
}

ZeqStatus zeqsIIR64f_32s_PSfs(const Zeq32s* const* ppSrc, Zeq32s* const* ppDst, int len, int nChannels,
                              IIRState* const* ppState, const int* pScaleFactor) {
    // Has to be checked here: further on, a null means that there are no scale factors, and
    // signal() would take 0 for each channel.
    ZEQ_REQUIRE(notNull(pScaleFactor), ZEQ_ERR_NULL);
    Channels<Zeq32s> channels = {ppSrc, ppDst, ppState, pScaleFactor};
    return filterChannels<Zeq64f, Zeq32s, Form::arbitrary, Form::biquad, Form::DF1>(channels, len, nChannels,
                                                                                    ZEQ_ERR_CHANNELS);
}
ZeqStatus zeqsIIR64f_32s_IPSfs(Zeq32s* const* ppSrcDst, int len, int nChannels, IIRState* const* ppState,
                               const int* pScaleFactor) {
    return zeqsIIR64f_32s_PSfs(ppSrcDst, ppSrcDst, len, nChannels, ppState, pScaleFactor);
}
