#include "bench.h"

#include <benchmark/benchmark.h>
#include <immintrin.h>
#include <stdio.h>
#include <stdlib.h>

#include <algorithm>
#include <map>

namespace {

std::vector<void (*)()>& benches() {
    static std::vector<void (*)()> all;
    return all;
}

struct Job {
    std::string name;
    long elements;
    std::vector<std::string> runners;
};
std::vector<Job> jobs;

std::string label(const Job& job, const std::string& runner) {
    return job.name + "/" + std::to_string(job.elements) + "/" + runner;
}

// Keeps the best time of each runner and closes with the table of ratios.
class Ratios : public benchmark::BenchmarkReporter {
    std::map<std::string, double> best;

    bool ReportContext(const Context&) override { return true; }

    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            if (run.run_type != Run::RT_Iteration) continue;
            double ns = run.GetAdjustedCPUTime();
            std::string name = run.run_name.function_name;
            auto [at, isNew] = best.try_emplace(name, ns);
            if (!isNew) at->second = std::min(at->second, ns);
        }
    }

    void Finalize() override {
        printf("%-28s %10s %12s   others' time as a multiple of it\n", "job", "elements", "zeqSP ns");
        for (const Job& job : jobs) {
            auto own = best.find(label(job, job.runners[0]));
            if (own == best.end()) continue;
            printf("%-28s %10ld %12.1f  ", job.name.c_str(), job.elements, own->second);
            for (size_t i = 1; i < job.runners.size(); i++) {
                auto other = best.find(label(job, job.runners[i]));
                if (other != best.end())
                    printf(" %s %.2f", job.runners[i].c_str(), other->second / own->second);
            }
            printf("\n");
        }
    }
};

// Where a peer has used AVX, SSE code can run at a third of its speed until the next change of process: in a
// 32-bit program, vzeroupper reaches only half of the registers. This gives all of them back as new.
void forgetWideRegisters() {
    alignas(64) unsigned fresh[256] = {};
    fresh[6] = _mm_getcsr();        // which comes along
    constexpr int wideHalves = 4;
    if (__builtin_cpu_supports("avx")) __asm__ volatile("xrstor %0" : : "m"(fresh), "a"(wideHalves), "d"(0));
}

}  // namespace

int addBench(void (*define)()) {
    benches().push_back(define);
    return 0;
}

void* benchMemory(size_t bytes) {
    void* p = nullptr;
    if (posix_memalign(&p, 64, bytes) != 0) abort();
    return p;
}

void race(const std::string& job, long elements, std::vector<Runner> runners) {
    jobs.push_back({job, elements, {}});
    for (Runner& runner : runners) {
        jobs.back().runners.push_back(runner.name);
        benchmark::RegisterBenchmark(label(jobs.back(), runner.name).c_str(),
                                     [work = runner.work](benchmark::State& state) {
                                         work();    // the first call warms up, and may prepare
                                         forgetWideRegisters();
                                         for (auto _ : state) work();
                                     })->MinTime(0.02);
    }
}

// Each runner runs several times, mixed with the others, so that a slow moment of the machine hits
// them alike.
int main(int argc, char** argv) {
    std::vector<char*> args = {argv[0], (char*)"--benchmark_repetitions=7",
                               (char*)"--benchmark_enable_random_interleaving=true"};
    args.insert(args.end(), argv + 1, argv + argc);
    int count = args.size();
    if (sizeof(void*) == 8)
        printf("Built for 64 bits, with the registers of 32-bit code: this machine runs no 32-bit programs.\n");
    for (auto define : benches()) define();
    benchmark::Initialize(&count, args.data());
    Ratios ratios;
    benchmark::RunSpecifiedBenchmarks(&ratios);
    return 0;
}
