#pragma once
#include <map>
#include <optional>
#include <string>

namespace runner {

// A command line of one plain word and options with a value each.
class Arguments {
public:
    Arguments(int count, char** words);

    const std::string& Subject() const { return subject; }
    std::optional<std::string> Take(const std::string& option);
    double TakeNumber(const std::string& option, double otherwise);
    void TakeOptionsOfTheGame();  // --out, --language, --notice, --screen and --seed, into runner::options

    bool AllUnderstood() const { return understood && !subject.empty() && values.empty(); }

private:
    std::string subject;
    std::map<std::string, std::string> values;
    bool understood = true;
};

}
