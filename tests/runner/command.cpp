/*
 * Keeps script commands in a registry under their first word and runs one line at a time. The
 * usage text yields both that name and the limit on words; lacking words show up when an action
 * asks for them.
 */
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/registry.h"
#include <algorithm>
#include <charconv>

namespace runner {

using Commands = Registry<const ScriptCommand*>;

template <class T>
static T Parse(const std::string& word) {
    T number{};
    auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), number);
    // The number must fill the word and fit its type, so "3x" fails as well as a value too large
    // for int.
    if (error != std::errc() || end != word.data() + word.size()) Fail("\"" + word + "\" is no fitting number");
    return number;
}

const std::string& Words::operator[](std::size_t index) const {
    if (!Has(index)) Fail("the command lacks a word");
    return words[index];
}
float Words::Number(std::size_t index) const { return Parse<float>((*this)[index]); }
int Words::Whole(std::size_t index) const { return Parse<int>((*this)[index]); }

ScriptCommand::ScriptCommand(std::string usage, std::string help, Action action)
    : usage(std::move(usage)), help(std::move(help)), action(std::move(action)) {
    // Read through this, because the parameter of the same name has been moved from.
    Commands::Add(this->usage.substr(0, this->usage.find(' ')), this);
}

bool ScriptCommand::Takes(std::size_t words) const {
    // "give ITEM [COUNT]" has two spaces, so it takes up to two words.
    return usage.find("...") != usage.npos || words <= std::size_t(std::ranges::count(usage, ' '));
}

// The line must hold at least the name.
void ScriptCommand::Run(const std::vector<std::string>& line) {
    auto found = Commands::All().find(line.front());
    if (found == Commands::All().end()) Fail("there is no such command");
    auto& command = *found->second;
    if (!command.Takes(line.size() - 1)) Fail("too many words for: " + command.usage);
    command.action(Words({line.begin() + 1, line.end()}));
}

void ScriptCommand::PrintAll() {
    for (auto& [name, command] : Commands::All())
        std::printf("  %-38s %s\n", command->usage.c_str(), command->help.c_str());
}

}
