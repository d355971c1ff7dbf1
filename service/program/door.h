#pragma once
#include "service/database.h"

namespace service {

std::string MakeWord();

// A server is for those who were invited: the address that they were told ends in a word, sixteen digits that nobody
// guesses. Whoever doesn't say it learns nothing but that.
class Door {
public:
    explicit Door(const std::filesystem::path& database);        // with a word from the first start on
    std::string Word();                                          // the operator may change it at any time
    std::optional<std::string> Behind(std::string_view target);  // what follows the word, if that is said

private:
    Database database;
};

}
