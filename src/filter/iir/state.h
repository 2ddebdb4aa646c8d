// The state of a recursive filter: which kinds there are, their sizes, and what lies in one.
#pragma once

#include <type_traits>

#include "blocks/check.h"
#include "blocks/layout.h"
#include "filter/iir/arbitrary.h"
#include "filter/iir/stages.h"

namespace zeq {

// A filter of arbitrary order, or a cascade of stages of order 2. A cascade's delay line holds two values a
// stage, in the transposed direct form II, or the stage's last two inputs and outputs: direct form I.
enum class Form { arbitrary, biquad, DF1 };

// The kinds: number, form, type of the taps, type of the data, and how the names of their functions end. The
// published size of a state has room for its taps and its delay line, and beside them so many bytes for each
// order or stage, and so many once.
#define ZEQ_IIR_KINDS(KIND)                                           \
    KIND( 1, arbitrary, 32f,  32f,  _32f,                 32,  4328) \
    KIND( 2, biquad,    32f,  32f,  _BiQuad_32f,         288,  4288) \
    KIND( 3, arbitrary, 32fc, 32fc, _32fc,               128,  8688) \
    KIND( 4, biquad,    32fc, 32fc, _BiQuad_32fc,       1184,  8384) \
    KIND( 5, arbitrary, 32f,  16s,  32f_16s,              32,  8424) \
    KIND( 6, biquad,    32f,  16s,  32f_BiQuad_16s,      160,  8360) \
    KIND( 7, arbitrary, 32fc, 16sc, 32fc_16sc,           128, 16880) \
    KIND( 8, biquad,    32fc, 16sc, 32fc_BiQuad_16sc,   1184, 16576) \
    KIND(13, arbitrary, 64f,  64f,  _64f,                 48,  8432) \
    KIND(14, biquad,    64f,  64f,  _BiQuad_64f,         256,  8320) \
    KIND(15, arbitrary, 64fc, 64fc, _64fc,               240, 16656) \
    KIND(16, biquad,    64fc, 64fc, _BiQuad_64fc,       1024, 16496) \
    KIND(17, arbitrary, 64f,  32f,  64f_32f,              48, 16624) \
    KIND(18, biquad,    64f,  32f,  64f_BiQuad_32f,      256, 16512) \
    KIND(19, arbitrary, 64fc, 32fc, 64fc_32fc,           256, 33040) \
    KIND(20, biquad,    64fc, 32fc, 64fc_BiQuad_32fc,   1024, 32880) \
    KIND(21, arbitrary, 64f,  32s,  64f_32s,              48, 16624) \
    KIND(22, biquad,    64f,  32s,  64f_BiQuad_32s,      256, 16512) \
    KIND(23, arbitrary, 64fc, 32sc, 64fc_32sc,           256, 33040) \
    KIND(24, biquad,    64fc, 32sc, 64fc_BiQuad_32sc,   1024, 32880) \
    KIND(25, arbitrary, 64f,  16s,  64f_16s,              48, 16624) \
    KIND(26, biquad,    64f,  16s,  64f_BiQuad_16s,      256, 16512) \
    KIND(27, arbitrary, 64fc, 16sc, 64fc_16sc,           256, 33040) \
    KIND(28, biquad,    64fc, 16sc, 64fc_BiQuad_16sc,   1024, 32880) \
    KIND(29, DF1,       32f,  32f,  _BiQuad_DF1_32f,     128,   128) \
    KIND(30, DF1,       64f,  32s,  64f_BiQuad_DF1_32s,  272, 16432)

struct Kind {
    int number;
    Form form;
    bool converts;  // whether the data have another type than the taps
    int bytesEach, bytesOnce;

    // "II" and two digits. No state has the number 0, which stands for kinds that don't exist.
    constexpr Zeq32u id() const { return 0x49493030 + (number / 10 << 8) + number % 10; }
};
template <Form form, class T, class D> constexpr Kind kindOf = {};
#define ZEQ_IIR_KIND(number, form, T, D, name, each, once)                  \
    template <> inline constexpr Kind kindOf<Form::form, Zeq##T, Zeq##D> = { \
        number, Form::form, !std::is_same_v<Zeq##T, Zeq##D>, each, once};
ZEQ_IIR_KINDS(ZEQ_IIR_KIND)

// Whether a state is of one of these forms, for these types.
template <class T, class D, Form... forms> bool isKind(const IIRState* state) {
    Zeq32u id = *(const Zeq32u*)state;
    return ((kindOf<forms, T, D>.number != 0 && id == kindOf<forms, T, D>.id()) || ...);
}

// ---- What lies in a state ----------------------------------------------------------------------

// Filters work on blocks of so many samples, which stay in the cache between their steps.
constexpr int blockLen = 1024;

// It begins at the first 32-byte boundary of the caller's block. T is the type of the taps, in which a filter
// also calculates and keeps its delay line.
template <class T> struct Recursive {
    Zeq32u id;              // of the kind; 0 where Init failed
    Form form;
    int count;              // the order, or the number of stages
    bool converts;          // whether the data have another type than the taps

    Taps<T> taps;           // arbitrary order
    T* delay;               // and its delay line
    Stages<T>* stages;      // cascades: a register's worth of stages in each
    T* buffer;              // a block of converted data
    const T* steady;        // zero-phase filtering: the delay line that a constant 1 leaves; null elsewhere

    void list(Sections& sections) {
        if (form == Form::arbitrary) {
            Zeq64u room = roomFor<T>(count);
            sections(taps.forward, room), sections(taps.feedback, room);
            sections(delay, room), sections(taps.sums, room);
        } else {
            sections(stages, ((Zeq64u)count + lanes<T> - 1) / lanes<T>);
        }
        if (converts) sections(buffer, blockLen);
    }
};
template <class T> Recursive<T>& stateOf(IIRState* state) { return *(Recursive<T>*)state; }
template <class T> const Recursive<T>& stateOf(const IIRState* state) { return *(const Recursive<T>*)state; }

}  // namespace zeq
