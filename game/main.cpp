/*
 * Starts the game from the command line and turns every outcome into an exit status. The arguments
 * are read first and may end the program at once, for help, the version or a mistake. Otherwise
 * they leave the server address and the development flag for the start-up, which checks the
 * assets, locks the save folder, opens screen and sound, connects, and runs the loop until the
 * game ends. Standard exceptions from either stage are printed as one line and give the failure
 * status.
 */
#include "engine/core/random.h"
#include "engine/io/audio.h"
#include "engine/io/backend.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/io/known_server.h"
#include "engine/render/screen.h"
#include "engine/scene/loop.h"
#include "engine/scene/scenes.h"
#include <filesystem>
#include <fmt/core.h>
#include <span>
#include "game/app/build_config.h"
#include "game/app/localization.h"
#include "game/online/backend/connection.h"
#include "game/records/preference_store.h"

using namespace engine;

namespace {

constexpr const char* title = "Lantern Road";
constexpr const char* usage = R"(Usage: lantern_road [--data DIR] [--server ADDRESS] [--dev]

  --data DIR        keep saves and settings in DIR
  --server ADDRESS  meet the other players of this lantern_server
  --dev             begin in the developers' scene, with an account of its own
  --version         show the version
  --help            show this

F11 fills the screen.
)";

// These are the exit codes of the process, since main returns them unchanged.
enum Status { Fine = 0, Failed = 1, WrongArgument = 2 };

std::string server;
bool isDevelopment = false;

Status Complain(Status status, std::string_view text) {
    fmt::print(stderr, "lantern_road: {}\n", text);
    return status;
}

// A status when the arguments end the program.
std::optional<Status> TakeArguments(std::span<char*> arguments) {
    // Starts at 1 to pass over the program's own name.
    for (std::size_t i = 1; i < arguments.size(); ++i) {
        std::string_view argument = arguments[i];
        if (argument == "--help") {
            fmt::print(usage);
            return Fine;
        }
        if (argument == "--version") {
            fmt::print("{} {}\n", title, device::Version());
            return Fine;
        }
        if (argument == "--dev") {
            isDevelopment = true;
            continue;
        }
        const bool isData = argument == "--data";
        if (!isData && argument != "--server")
            return Complain(WrongArgument, fmt::format("unknown argument {}; try --help", argument));
        // Steps on to the option's value; a missing value and an empty one are both refused.
        if (++i == arguments.size() || !*arguments[i])
            return Complain(WrongArgument, isData ? "--data needs a folder" : "--server needs an address");
        // Made absolute so that a later change of the working directory can't move the saves.
        if (isData) files::SetPersistent(std::filesystem::absolute(arguments[i]));
        else server = arguments[i];
        // Whoever has heard the server's digits may type them in groups, without the slash before them.
        while (!isData && i + 1 < arguments.size() && std::isdigit(*arguments[i + 1])) {
            // The slash is added only before the first group: "--server lan 12 34" gives lan/1234.
            if (server.ends_with(WithoutWord(server))) server += '/';
            server += arguments[++i];
        }
    }
    return {};
}

// Two games on one folder would overwrite each other's progress.
[[noreturn]] void RefuseSecondGame() {
    // The refusal comes before the usual start, so the language must be set here, or the text
    // below would be looked up without it.
    app::Localization::ApplyChangeLanguage(
        Preferences::GetString(player_data::PreferenceStore::CACHE_CHANGE_LANGUAGE, device::Language()));
    const std::string text = app::LocalizationText::GetString("GAME_ALREADY_RUNNING");
    device::Alert(title, text);
    Raise(ErrorKind::InvalidOperation, text);
}

void Play() {
    // Tested before any window opens, so a misplaced program ends with a plain message.
    if (!Assets::Exists("Pictures/Icon") || !Assets::Exists("Scenes/TitleScene"))
        Raise(ErrorKind::MissingKey, "the folders resources and assets must lie beside the program");
    if (isDevelopment) app::BuildConfig::BeginDevelopment();
    // Taken before the screen opens and before anything is loaded, so a second game ends without
    // showing a window.
    if (!files::LockPersistent()) RefuseSecondGame();
    Screen::Open(1280, 720, false, title);
    for (auto* path : {"Pictures/Title", "Pictures/TitleSign"})
        Assets::Load(path);  // unpacked while the rest is made ready
    device::ShowIcon(Assets::Load<Texture>("Pictures/Icon"));
    Audio::Open();
    gameRandom.Seed(Random().Seed());
    // Connects before the first scene loads, so the scene begins with the backend already chosen.
    online::ConnectBackend(server);
    Scenes::Load(0);
    Loop::Run();
    // Reached only when the loop returns normally; an exception goes straight to main and skips
    // these calls.
    Loop::End();
    backend::Close();
    Audio::Close();
}

}

int main(int argc, char** argv) try {
    if (auto status = TakeArguments({argv, std::size_t(argc)})) return *status;
    Play();
    return Fine;
} catch (const std::exception& error) {
    return Complain(Failed, error.what());
}
