#pragma once
#include <functional>
#include <string>
#include <vector>

namespace runner {

// The words that follow a command's name. One that is lacking, or no number, fails the run.
class Words {
public:
    explicit Words(std::vector<std::string> words) : words(std::move(words)) {}

    bool Has(std::size_t index) const { return index < words.size(); }
    const std::string& operator[](std::size_t index) const;
    float Number(std::size_t index) const;
    float Number(std::size_t index, float otherwise) const { return Has(index) ? Number(index) : otherwise; }
    int Whole(std::size_t index) const;
    int Whole(std::size_t index, int otherwise) const { return Has(index) ? Whole(index) : otherwise; }

private:
    std::vector<std::string> words;
};

// A command of playtest scripts. A feature's commands stand in a file of their own below tests/runner/commands/:
//     const ScriptCommand give("give ITEM [COUNT]", "puts it into the bag", [](const Words& words) {
//         Give(words[0], words.Whole(1, 1));
//     });
// The usage names it and says how many words it takes; "..." allows any number.
class ScriptCommand {
public:
    using Action = std::function<void(const Words&)>;
    ScriptCommand(std::string usage, std::string help, Action action);

    static void Run(const std::vector<std::string>& line);  // the name, then its words
    static void PrintAll();

private:
    bool Takes(std::size_t words) const;

    std::string usage;
    std::string help;
    Action action;
};

}
