/*
 * Splits the command line into one plain word and a map of options, which callers then take out
 * one by one. What is left in the map, or a value that can't be read, makes AllUnderstood false,
 * so that is to be asked last.
 */
#include "tests/runner/arguments.h"
#include "tests/runner/game.h"
#include <cstdio>
#include <cstdlib>

namespace runner {

Arguments::Arguments(int count, char** words) {
    for (int i = 1; i < count; ++i) {
        std::string word = words[i];
        bool isOption = word.starts_with("--");
        // In "--out --seed 5" the first option gets an empty value and the second gets 5.
        const bool hasValue = i + 1 < count && !std::string_view(words[i + 1]).starts_with("--");
        if (isOption) values[word] = hasValue ? words[++i] : "";
        else if (subject.empty()) subject = word;
        else understood = false;
    }
}

std::optional<std::string> Arguments::Take(const std::string& option) {
    auto entry = values.extract(option);
    if (!entry) return {};
    return entry.mapped();
}

double Arguments::TakeNumber(const std::string& option, double otherwise) {
    auto text = Take(option);
    if (!text) return otherwise;
    char* end = nullptr;
    double number = std::strtod(text->c_str(), &end);
    // The number must fill the whole text, so "5x" fails; the upper limit lets callers cast to
    // int.
    if (!text->empty() && !*end && number >= 0 && number <= INT32_MAX) return number;
    understood = false;
    return otherwise;
}

void Arguments::TakeOptionsOfTheGame() {
    options.out = Take("--out").value_or("");
    options.language = Take("--language").value_or("");
    options.notice = Take("--notice").value_or("");
    options.seed = int(TakeNumber("--seed", 0));
    if (auto size = Take("--screen")) {
        bool read = std::sscanf(size->c_str(), "%dx%d", &options.width, &options.height) == 2;
        if (!read || options.width <= 0 || options.height <= 0) understood = false;
    }
}

}
