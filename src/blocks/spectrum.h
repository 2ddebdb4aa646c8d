// Half the spectrum of n real numbers says all of it. What stands where in the formats that hold it: R0 comes first,
// the bins from 1 on follow each other, and, if n is even, R(n/2) stands behind them or, in Perm, between. Only CCS has
// room for the imaginary parts that are 0.
#pragma once

namespace zeq {

enum Format { CCS, Pack, Perm };
constexpr int firstBin(Format format, int n) { return format == CCS || (format == Perm && n % 2 == 0) ? 2 : 1; }
constexpr int middle(Format format, int n) { return format == CCS ? n : format == Pack ? n - 1 : 1; }

}  // namespace zeq
