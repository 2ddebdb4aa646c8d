// Elementary functions beside the public peers of the nearest accuracy.
#include "elementary.h"

BENCH(Exp) {
    raceElementary<float>("Exp_32f", -80, 80, zeqsExp_32f, Sleef_expf4_u10sse4, expf);
    raceElementary<double>("Exp_64f", -700, 700, zeqsExp_64f, Sleef_expd2_u10sse4, exp);
}
