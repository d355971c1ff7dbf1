#include <benchmark/benchmark.h>
#include <cstdio>
#include <map>

// Each comparison is a pair of benchmarks, "name/ours" and "name/peer". The run ends with one line for each.
class Ratios : public benchmark::ConsoleReporter {
public:
    void ReportRuns(const std::vector<Run>& runs) override {
        ConsoleReporter::ReportRuns(runs);
        for (auto& run : runs) times[run.benchmark_name()] = run.real_accumulated_time / double(run.iterations);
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
    benchmark::Initialize(&argc, argv);
    if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 1;
    Ratios ratios;
    benchmark::RunSpecifiedBenchmarks(&ratios);
}
