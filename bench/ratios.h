// Runs the benchmarks of a program and ends with a table of ratios. Those that belong together share their
// name up to the last "/"; the one after it named "ours" is compared with each of the others.
#pragma once

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <map>
#include <string>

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
        std::printf("%-28s%12s  %s\n", "", "ours, ns", "as a share of the time that others take");
        for (const auto& [group, members] : times) {
            const auto ours = members.find("ours");
            if (ours == members.end()) continue;
            std::printf("%-28s%12.0f", group.c_str(), ours->second);
            for (const auto& [name, time] : members) {
                if (name != "ours") std::printf("  %s %.2f", name.c_str(), ours->second / time);
            }
            std::printf("\n");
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
