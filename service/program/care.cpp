#include "service/program/care.h"
#include "service/callers.h"
#include "service/program/door.h"
#include "service/query.h"
#include <iostream>
#include <unistd.h>

namespace service {

static std::filesystem::path Existing(const std::filesystem::path& database) {
    if (!std::filesystem::exists(database)) throw StorageError("there is no " + database.string());
    return database;
}

// A busy server on a slow disk leaves few moments to write in.
static Database Open(const std::filesystem::path& database) {
    return Database(Existing(database), std::chrono::minutes(1));
}

void BackUp(const std::filesystem::path& database, const std::filesystem::path& file) {
    if (std::filesystem::exists(file) && std::filesystem::equivalent(Existing(database), file))
        throw StorageError("a backup needs a file of its own");
    Open(database).BackUp(file);
}

void Admit(const std::filesystem::path& database, const std::string& deviceAndKey) {
    const std::size_t middle = deviceAndKey.find(':');
    const std::string key = deviceAndKey.substr(middle + 1);
    const bool isWhole = middle != deviceAndKey.npos && key.size() == HashOf("").size() &&
                         key.find_first_not_of("0123456789abcdef") == key.npos;
    if (!isWhole) throw StorageError("the log tells what must stand behind --admit");
    Database opened = Open(database);
    if (!Callers(opened, "", {}).Admit(deviceAndKey.substr(0, middle), key))
        throw StorageError("this device was never here");
}

std::string ChangeWord(const std::filesystem::path& database) {
    const std::string word = MakeWord();
    Open(database).Do("INSERT OR REPLACE INTO facts (name, value) VALUES ('word', ?)", word);
    return word;
}

std::string ShutOut(const std::filesystem::path& database, const std::string& heroName) {
    Database opened = Open(database);
    Callers callers(opened, "", {});
    const std::vector<Callers::Shown> heroes = callers.HeroesCalled(heroName);
    if (heroes.empty()) throw StorageError("there are no heroes yet");
    for (std::size_t i = 0; const Callers::Shown& hero : heroes)
        std::cout << ++i << ": " << hero.name << ", " << hero.details << "\n";
    std::cout << "Which player shall go? " << std::flush;
    std::size_t number = 0;
    std::cin >> number;
    if (number < 1 || number > heroes.size()) throw StorageError("nobody was shut out");
    const std::string word = ChangeWord(database);  // for that player knows the old one
    callers.ShutOut(heroes[number - 1].device);
    return word;
}

void ChangePassword(const std::filesystem::path& database, const std::string& player) {
    Database opened = Open(database);
    const std::string password = getpass("New password: ");
    if (password.empty()) throw StorageError("a password has at least one letter");
    if (!Callers(opened, "", {}).ChangePassword(player, password)) throw StorageError("nobody signs in as " + player);
}

}
