#pragma once
#include "engine/core/log.h"
#include "engine/render/screen.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>
#include <ctime>
#include <filesystem>
#include <unistd.h>

// Measurements inside the real game. It starts once in a process, so each has its own; and they come first of all
// benchmarks, since a process that has drawn can't be forked.

inline void RegisterSeconds(const std::string& name, std::function<double(benchmark::State&)> measure) {
    auto run = [measure](benchmark::State& state) {
        for (auto _ : state) state.SetIterationTime(measure(state));
    };
    benchmark::RegisterBenchmark(name.c_str(), run)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
}

// `play` returns the seconds that count.
inline bool RegisterPlayed(const std::string& name, const std::string& account, std::function<double()> play) {
    RegisterSeconds(name, [=](benchmark::State& state) {
        using namespace runner;
        static double& seconds = Shared<double>();
        engine::LogStream::Enable(engine::LogLevel::Information, false);
        options.out = std::filesystem::temp_directory_path() / ("played-benchmark-" + std::to_string(getpid()));
        options.data = options.out + "/data";
        if (!PrepareAccount(account) || !PlayInOwnProcess([&] { seconds = play(); }))
            state.SkipWithError("the game has failed");
        std::filesystem::remove_all(options.out);
        return seconds;
    });
    return true;
}

// Of all threads: without a graphics card they fill the pixels.
inline double ProcessorSecondsForAPicture() {
    constexpr int pictures = 240;
    const auto now = [] {
        timespec time;
        clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
        return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
    };
    engine::Screen::drawFrames = true;
    runner::Pass(0.5);
    glFinish();
    const double start = now();
    runner::Pass(pictures * runner::frameTime);
    glFinish();
    return (now() - start) / pictures;
}

inline bool ComparePlayed(const std::string& name, const std::string& account, std::function<double()> play,
                          double secondsAllowed) {
    RegisterPlayed(name + "/ours", account, std::move(play));
    RegisterSeconds(name + "/peer", [=](benchmark::State&) { return secondsAllowed; });
    return true;
}
