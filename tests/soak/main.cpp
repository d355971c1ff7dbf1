/*
 * Runs the one soak that the command line names and reports whether it held. Kind objects register
 * themselves by name, and main looks the name up after it has taken the options, then runs it
 * through Play. The exit code is 0 if it held, 1 if it failed and 2 if the command line wasn't
 * understood.
 */
#include "tests/runner/arguments.h"
#include "tests/runner/game.h"
#include "tests/runner/registry.h"
#include "tests/soak/soak.h"
#include <filesystem>
#include <fmt/ranges.h>
#include <span>
#include <unistd.h>

using namespace runner;
using Kinds = Registry<const soak::Kind*>;

soak::Kind::Kind(const std::string& name, std::string help, Run run) : help(std::move(help)), run(run) {
    Kinds::Add(name, this);
}

static void PrintUsage() {
    std::puts(
        "soak WHAT [--seed N] [--minutes M] [--hero GROUP] [--all] [--from PART] [--dodges] [--language NAME] "
        "[--screen WxH] [--out DIR]");
    for (auto& [name, kind] : Kinds::All()) fmt::print("  {:12} {}\n", name, kind->help);
}

// An exception becomes a failed result, so main still prints how to repeat the run.
static soak::Result Play(const soak::Kind& kind, double minutes) try {
    return kind.run(minutes);
} catch (const std::exception& error) {  // such as an earlier run's save that isn't there
    return {false, error.what()};
}

static void PrintHowToRepeat(std::span<char*> commandLine) {
    fmt::print("The last picture and the save are in {}. This repeats it:\n", options.out);
    fmt::print("    {}\n", fmt::join(commandLine, " "));
}

int main(int argc, char** argv) {
    Arguments arguments(argc, argv);
    arguments.TakeOptionsOfTheGame();
    double minutes = arguments.TakeNumber("--minutes", 5);
    soak::onlyHero = int(arguments.TakeNumber("--hero", 0));
    // A flag counts only when it is given without a value.
    soak::playsAll = arguments.Take("--all") == "";
    soak::dodges = arguments.Take("--dodges") == "";
    soak::from = arguments.Take("--from").value_or("");
    auto& name = arguments.Subject();
    const bool isKnown = Kinds::All().contains(name);
    if (!arguments.AllUnderstood() || !isKnown) {
        if (!isKnown && !name.empty()) fmt::print("No soak is called \"{}\".\n", name);
        PrintUsage();
        return 2;
    }
    // Only a directory chosen here is removed, and only after success; one given with --out stays.
    // The process id keeps runs at the same time apart.
    bool isTemporary = options.out.empty();
    if (isTemporary) options.out = std::filesystem::temp_directory_path() / fmt::format("soak-{}-{}", name, getpid());
    options.data = options.out + "/data";
    // Data left in a reused directory would otherwise carry over into this run.
    std::filesystem::remove_all(options.data);

    SetPlace(name);
    auto result = Play(*Kinds::All().at(name), minutes);
    if (!result.held) PrintHowToRepeat({argv, std::size_t(argc)});
    else if (isTemporary) std::filesystem::remove_all(options.out);
    fmt::print("{} {}: {}\n", name, result.held ? "held" : "FAILED", result.figures);
    return result.held ? 0 : 1;
}
