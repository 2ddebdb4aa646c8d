// Elementary functions beside the public peers of the nearest accuracy.
#include "elementary.h"

BENCH(Exp) {
    raceElementary<float>("Exp_32f", -80, 80, zeqsExp_32f, Sleef_expf4_u10sse4, expf);
    raceElementary<double>("Exp_64f", -700, 700, zeqsExp_64f, Sleef_expd2_u10sse4, exp);
}
BENCH(Ln) {
    raceElementary<float>("Ln_32f", 0.01f, 100, zeqsLn_32f, Sleef_logf4_u10sse4, logf);
    raceElementary<float>("Ln_32f u35", 0.01f, 100, zeqsLn_32f, Sleef_logf4_u35sse4, logf);
    raceElementary<double>("Ln_64f", 0.01, 100, zeqsLn_64f, Sleef_logd2_u10sse4, log);
    raceElementary<double>("Ln_64f u35", 0.01, 100, zeqsLn_64f, Sleef_logd2_u35sse4, log);
}
BENCH(Root) {
    raceElementary<float>("Sqrt_32f", 0.01f, 100, zeqsSqrt_32f, Sleef_sqrtf4_sse4, sqrtf);
    raceElementary<double>("Sqrt_64f", 0.01, 100, zeqsSqrt_64f, Sleef_sqrtd2_sse4, sqrt);
    raceElementary<float>("Cubrt_32f", -100, 100, zeqsCubrt_32f, Sleef_cbrtf4_u35sse4, cbrtf);
}
