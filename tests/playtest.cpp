/*
 * Turns the command line into the game's options and plays one script. The exit code is 0 when the
 * script succeeds, 1 when it fails and 2 when the arguments are not understood or --out is
 * missing.
 */
#include "tests/runner/arguments.h"
#include "tests/runner/command.h"
#include "tests/runner/friends.h"
#include "tests/runner/game.h"
#include "tests/runner/script.h"
#include <cstdio>
#include <filesystem>

using namespace runner;

static void PrintUsage() {
    std::puts(
        "playtest SCRIPT --out DIR [--data DIR] [--language NAME] [--notice KEY] [--screen WxH] [--seed N]\n"
        "    [--server ADDRESS]\n"
        "Beside include FILE, account NAME, develop, restart, kill, player NAME and quit, a script knows:");
    ScriptCommand::PrintAll();
}

int main(int argc, char** argv) {
    Arguments arguments(argc, argv);
    arguments.TakeOptionsOfTheGame();
    auto data = arguments.Take("--data");
    serverAddress = arguments.Take("--server").value_or("");
    if (!arguments.AllUnderstood() || options.out.empty()) {
        PrintUsage();
        return 2;
    }
    options.data = data.value_or(options.out + "/data");
    // A folder named with --data keeps its save between runs; the default one under --out is
    // emptied first.
    options.keepData = data.has_value();
    if (!options.keepData) std::filesystem::remove_all(options.data);
    return PlayScript(arguments.Subject()) ? 0 : 1;
}
