#pragma once
#include "service/database.h"
#include "service/query.h"

namespace service {

std::string MakeWord();

// A server is for those who were invited: the address that they were told ends in a word, sixteen digits that nobody
// guesses. Whoever doesn't say it learns nothing but that. Only a device that was here before comes in without it,
// until the operator asks it for a new one.
class Door {
public:
    explicit Door(const std::filesystem::path& database);  // with a word from the first start on
    std::string Word();                                    // the operator may change it at any time

    struct Way {
        std::string target;  // behind the word
        std::string pass;    // opens the door to a device that was here before, if its player didn't say the word
    };
    std::optional<Way> In(std::string_view target);

private:
    Database database;
    const std::string seal = RandomId();  // of the passes, which end with their word
};

}
