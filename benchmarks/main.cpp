#include <benchmark/benchmark.h>
#include <cstdio>
#include <map>
#include <vector>

// Each comparison is a pair of benchmarks, "name/ours" and "name/peer". The run ends with one line for each.
class Ratios : public benchmark::ConsoleReporter {
public:
    void ReportRuns(const std::vector<Run>& runs) override {
        ConsoleReporter::ReportRuns(runs);
        for (auto& run : runs) {
            if (run.run_type != Run::RT_Iteration || run.error_occurred) continue;
            double time = run.real_accumulated_time / double(run.iterations);
            auto [best, first] = times.emplace(run.run_name.function_name, time);
            if (!first) best->second = std::min(best->second, time);
        }
    }
    void Finalize() override {
        for (auto& [name, ours] : times)
            if (name.ends_with("/ours"))
                if (auto peer = times.find(name.substr(0, name.size() - 4) + "peer"); peer != times.end())
                    std::printf("ratio %s %.2f\n", name.substr(0, name.size() - 5).c_str(), peer->second / ours);
    }

private:
    std::map<std::string, double> times;
};

int main(int argc, char** argv) {
    // The best of several runs counts: other programs only ever slow them down.
    std::vector<char*> words{argv[0], const_cast<char*>("--benchmark_repetitions=3"),
                             const_cast<char*>("--benchmark_min_time=0.1")};
    words.insert(words.end(), argv + 1, argv + argc);
    argc = int(words.size());
    argv = words.data();
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
    Ratios ratios;
    benchmark::RunSpecifiedBenchmarks(&ratios);
}
