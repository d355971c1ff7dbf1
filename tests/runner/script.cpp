/*
 * Plays a text script as a chain of game sessions. ReadScript flattens the file and its includes
 * into lines and cuts these into sittings; PlayScript plays them in order and stops at the first
 * that fails. Each line keeps its place in the file, which is set before it runs so that a failure
 * can name it. RunLines skips all this and feeds commands straight to ScriptCommand.
 */
#include "tests/runner/script.h"
#include "tests/runner/account.h"
#include "tests/runner/command.h"
#include "tests/runner/friends.h"
#include "tests/runner/game.h"
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <iomanip>
#include <sstream>

namespace runner {
namespace {

constexpr int deepestInclude = 16;

struct Line {
    std::string place;  // file, number and text
    std::vector<std::string> words;
};

// What is played between a start of the game and its end.
struct Sitting {
    std::string player;  // "": the last one goes on
    std::optional<Line> account;
    bool isDevelopment = false;
    std::vector<Line> lines;
    bool endsKilled = false;

    bool IsEmpty() const { return lines.empty() && !account; }
};

// Words are divided by blanks; one with blanks stands in quotes.
std::vector<std::string> WordsOf(const std::string& text) {
    std::vector<std::string> words;
    std::istringstream in(text);
    for (std::string word; in >> std::quoted(word);) words.push_back(word);
    return words;
}

void ReadLines(const std::filesystem::path& file, std::vector<Line>& lines, int depth = 0) {
    std::ifstream in(file);
    if (!in) Fail(file.string() + " cannot be read");
    // The first file has depth 0, so sixteen nested includes are read and the seventeenth fails.
    // Without the limit a file that includes itself would recurse until the stack is gone.
    if (depth > deepestInclude) Fail(file.string() + " includes itself");
    int number = 0;
    for (std::string text; std::getline(in, text);) {
        // Blank lines and those with # are counted too, so the number is the one an editor shows.
        Line line{fmt::format("{}:{}: {}", file.string(), ++number, text), WordsOf(text)};
        if (line.words.empty() || line.words[0].starts_with('#')) continue;
        // The path is taken from the folder of the including file, not from the working folder.
        if (line.words[0] == "include" && line.words.size() == 2)
            ReadLines(file.parent_path() / line.words[1], lines, depth + 1);
        else lines.push_back(std::move(line));
    }
}

std::vector<Sitting> ReadScript(const std::string& file) {
    std::vector<Line> lines;
    ReadLines(file, lines);
    std::vector<Sitting> sittings(1);
    for (auto& line : lines) {
        auto& name = line.words[0];
        // Includes are already flattened, so a quit in an included file also ends the script that
        // includes it.
        if (name == "quit") break;
        if (name == "restart" || name == "kill") {
            sittings.back().endsKilled = name == "kill";
            sittings.emplace_back();
        } else if (name == "player" && line.words.size() == 2) {
            // An account already given starts a new sitting here, but a player already given
            // doesn't at account: Play hands over the player before it prepares the account, so
            // only that order fits one sitting.
            if (!sittings.back().IsEmpty()) sittings.emplace_back();
            sittings.back().player = line.words[1];
        } else if (name == "develop") {
            if (!sittings.back().lines.empty()) sittings.emplace_back();
            sittings.back().isDevelopment = true;
        } else if (name == "account" && line.words.size() == 2) {
            if (!sittings.back().lines.empty()) sittings.emplace_back();
            sittings.back().account = line;
        } else {
            sittings.back().lines.push_back(line);
        }
    }
    return sittings;
}

void Run(const std::vector<Line>& lines) {
    for (auto& line : lines) {
        SetPlace(line.place);
        if (HasEnded() && line.words[0] != "ended") Fail("the game has ended");
        ScriptCommand::Run(line.words);
    }
}

bool Play(const Sitting& sitting, bool isLast) {
    options.isDevelopment = false;
    if (!sitting.player.empty()) HandOver(sitting.player);
    if (sitting.account) {
        SetPlace(sitting.account->place);
        if (!PrepareAccount(sitting.account->words[1])) return false;
    }
    options.isDevelopment = sitting.isDevelopment;
    auto run = [&] { Run(sitting.lines); };
    // A killed sitting is never the last, since ReadScript opens another after kill.
    if (sitting.endsKilled) return PlayUntilKilled(run);
    return isLast ? PlayInThisProcess(run) : PlayInOwnProcess(run);
}

}

void RunLines(const std::string& text) {
    std::istringstream in(text);
    for (std::string line; std::getline(in, line);)
        if (auto words = WordsOf(line); !words.empty()) ScriptCommand::Run(words);
}

bool PlayScript(const std::string& file) {
    std::vector<Sitting> sittings;
    try {
        sittings = ReadScript(file);
    } catch (const Failure& failure) {
        std::printf("%s\n", failure.reason.c_str());
        return false;
    }
    SetPlace(file);
    return std::ranges::all_of(sittings, [&](auto& sitting) { return Play(sitting, &sitting == &sittings.back()); });
}

}
