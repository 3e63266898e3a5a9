// What a benchmark adds to the table of bench/run, and how it compares times.
#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <ctime>
#include <map>
#include <string>
#include <vector>

// A line of the table; the ratio may be as large as the budget. Only such lines go to the standard output.
inline void PrintRatio(const std::string& what, double ratio, double budget) {
    std::printf("%s\t%.3g\t%g\n", what.c_str(), ratio, budget);
}

// Of this thread alone, so that a busy machine disturbs little.
inline double CpuSeconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// The best time of each of the tasks, which take turns: whatever else the machine does then disturbs them
// alike, and only ever adds time.
template <class... Tasks>
std::array<double, sizeof...(Tasks)> BestSeconds(int rounds, const Tasks&... tasks) {
    std::array<double, sizeof...(Tasks)> best;
    best.fill(1e9);
    const auto measure = [](const auto& task) {
        const double start = CpuSeconds();
        task();
        return CpuSeconds() - start;
    };
    for (int round = 0; round < rounds; ++round) {
        auto* next = best.data();
        ((*next = std::min(*next, measure(tasks)), ++next), ...);
    }
    return best;
}

inline double Median(std::vector<double> values) {
    const auto middle = values.begin() + static_cast<ptrdiff_t>(values.size() / 2);
    std::nth_element(values.begin(), middle, values.end());
    return *middle;
}

// How many times as long the one takes as the other, by the times that they return. Of neighbours in time: a
// machine may be twice as fast for a moment, and would be so for only one of their best.
template <class One, class Other>
double RatioInTurns(int rounds, const One& one, const Other& other) {
    std::vector<double> ratios;
    for (int round = 0; round < rounds; ++round) {
        const double time = one();
        ratios.push_back(time / other());
    }
    return Median(std::move(ratios));
}

// Compares benchmarks of Google's library that share their name up to the last "/": the one after it named
// "ours" must take no longer than each of the others.
class RatioReporter : public benchmark::BenchmarkReporter {
public:
    bool ReportContext(const Context&) override { return true; }

    // The best of all repetitions counts: whatever else the machine does only ever adds time.
    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            if (run.run_type != Run::RT_Iteration || run.error_occurred) continue;
            const std::string& name = run.run_name.function_name;
            const size_t slash = name.rfind('/');
            const double time = run.GetAdjustedCPUTime();
            const auto [place, isNew] = times[name.substr(0, slash)].emplace(name.substr(slash + 1), time);
            if (!isNew) place->second = std::min(place->second, time);
        }
    }

    void PrintRatios() const {
        for (const auto& [group, members] : times) {
            const auto ours = members.find("ours");
            if (ours == members.end()) continue;
            std::fprintf(stderr, "%-28s%8.0f ns\n", group.c_str(), ours->second);
            for (const auto& [name, time] : members) {
                if (name != "ours") PrintRatio(group + ", against " + name, ours->second / time, 1);
            }
        }
    }

private:
    std::map<std::string, std::map<std::string, double>> times;
};

inline int RunWithRatios(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
    RatioReporter reporter;
    benchmark::RunSpecifiedBenchmarks(&reporter);
    reporter.PrintRatios();
    return 0;
}
