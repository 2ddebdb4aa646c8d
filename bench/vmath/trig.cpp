// Arctangents beside the public peers.
#include "elementary.h"

// Times the arctangent from -5 to 5 in both precisions, against SLEEF's more accurate and faster
// variants and the C library.
BENCH(Arctan) {
    raceElementary<float>("Arctan_32f", -5, 5, zeqsArctan_32f, Sleef_atanf4_u10sse4, atanf);
    raceElementary<float>("Arctan_32f u35", -5, 5, zeqsArctan_32f, Sleef_atanf4_u35sse4, atanf);
    raceElementary<double>("Arctan_64f", -5, 5, zeqsArctan_64f, Sleef_atand2_u10sse4, atan);
    raceElementary<double>("Arctan_64f u35", -5, 5, zeqsArctan_64f, Sleef_atand2_u35sse4, atan);
}
