#include "service/program/door.h"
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

// Whoever has heard them may type them without the dashes, or with something else.
static std::string DigitsOf(std::string_view text) {
    std::string digits(text);
    std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
    return digits;
}

static bool IsSame(std::string_view said, const std::string& secret) {
    return said.size() == secret.size() && sodium_memcmp(said.data(), secret.data(), secret.size()) == 0;
}

// A former word may stand before that of today, or before the pass.
std::optional<Door::Way> Door::In(std::string_view target) {
    const std::string word = DigitsOf(Word()), pass = HashOf(seal + word);
    for (std::size_t at = 0; at < target.size();) {
        const std::size_t end = std::min(target.find('/', at + 1), target.size());
        const std::string_view said = target.substr(at + 1, end - at - 1);
        if (IsSame(DigitsOf(said), word)) return Way{std::string(target.substr(end)), ""};
        if (IsSame(said, pass)) return Way{std::string(target.substr(end)), pass};
        at = end;
    }
    if (target.ends_with("/token")) return Way{"/token", pass};
    return std::nullopt;
}

}
