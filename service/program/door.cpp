#include "service/program/door.h"
#include "service/query.h"
#include <sodium.h>

namespace service {

// Four groups of four, which people read to each other as they do the number of a card.
std::string MakeWord() {
    std::string word;
    for (int digit = 0; digit < 16; ++digit) {
        if (digit && digit % 4 == 0) word += '-';
        word += char('0' + randombytes_uniform(10));
    }
    return word;
}

Door::Door(const std::filesystem::path& file) : database(file) {
    database.Do("INSERT OR IGNORE INTO facts (name, value) VALUES ('word', ?)", MakeWord());
}

std::string Door::Word() { return database.Text("SELECT value FROM facts WHERE name = 'word'").value(); }

// Whoever has heard the digits may type them without dashes, or with something else between them.
static std::string DigitsOf(std::string_view text) {
    std::string digits(text);
    std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
    return digits;
}

std::optional<std::string> Door::Behind(std::string_view target) {
    const std::size_t end = std::min(target.find('/', 1), target.size());
    const std::string said = DigitsOf(PercentDecoded(target.substr(0, end))), word = DigitsOf(Word());
    const bool isInvited = said.size() == word.size() && sodium_memcmp(said.data(), word.data(), word.size()) == 0;
    return isInvited ? std::optional(std::string(target.substr(end))) : std::nullopt;
}

}
