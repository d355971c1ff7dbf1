/*
 * Carries out the operator's commands on a database that a running server may have open too. Each
 * command opens it for itself, and arguments that don't fit end in a StorageError. ChangeWord and
 * ShutOut return the new word and leave it to their caller to show it.
 */
#include "service/program/care.h"
#include "service/callers.h"
#include "service/program/door.h"
#include "service/query.h"
#include <algorithm>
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
    // Compares the files and not their names, so that a link to the database is refused too. A
    // file that doesn't exist yet can't be the same one, and comparing it would raise.
    const bool isTaken = std::filesystem::exists(file) && std::filesystem::equivalent(Existing(database), file);
    if (isTaken || std::filesystem::is_directory(file)) throw StorageError("a backup needs a file of its own");
    Open(database).BackUp(file);
    std::cout << "Everything until now is in " << std::filesystem::absolute(file).string() << "\n";
}

void Admit(const std::filesystem::path& database, const std::string& deviceAndKey) {
    const std::size_t middle = deviceAndKey.find(':');
    // Without a colon, `middle` is the largest value and adding 1 gives 0: the key is then the
    // whole text, and the check below refuses it.
    const std::string key = deviceAndKey.substr(middle + 1);
    const bool isWhole = middle != deviceAndKey.npos && key.size() == HashOf("").size() &&
                         key.find_first_not_of("0123456789abcdef") == key.npos;
    if (!isWhole) throw StorageError("the log tells what must stand behind --admit");
    Database opened = Open(database);
    if (!Callers(opened, "", {}).Admit(deviceAndKey.substr(0, middle), key))
        throw StorageError("this device was never here");
    std::cout << "From now on, this device is let in\n";
}

std::string ChangeWord(const std::filesystem::path& database) {
    const std::string word = MakeWord();
    // Door reads this row anew for each address it checks, so a running server asks for the new
    // word at once.
    Open(database).Do("INSERT OR REPLACE INTO facts (name, value) VALUES ('word', ?)", word);
    return word;
}

std::string ShutOut(const std::filesystem::path& database, const std::string& heroName) {
    Database opened = Open(database);
    Callers callers(opened, "", {});
    const std::vector<Callers::Shown> heroes = callers.HeroesCalled(heroName);
    if (heroes.empty()) throw StorageError("there are no heroes yet");
    if (heroes.front().name != heroName) std::cout << "Nobody's name is exactly " << heroName << ". These are all:\n";
    for (std::size_t i = 0; const Callers::Shown& hero : heroes)
        std::cout << ++i << ": " << hero.name << ", " << hero.details << "\n";
    std::cout << "Which player shall go? " << std::flush;
    std::size_t number = 0;
    std::cin >> number;
    // Input that is no number leaves 0, which is refused like a number beyond the list.
    if (number < 1 || number > heroes.size()) throw StorageError("nobody was shut out");
    // Comes before the ban, so that no player is shut out while the old word still holds.
    const std::string word = ChangeWord(database);  // for that player knows the old one
    callers.ShutOut(heroes[number - 1].device);
    std::cout << heroes[number - 1].name << " is shut out\n";
    return word;
}

// The game's page for signing in takes no other.
static bool IsPassword(std::string_view text) {
    // Counts the bytes that don't continue a UTF-8 letter: é is C3 A9, of which only C3 counts.
    const auto letters = std::ranges::count_if(text, [](char c) { return (c & 0xc0) != 0x80; });
    return letters >= 6 && letters <= 40;
}

void ChangePassword(const std::filesystem::path& database, const std::string& player) {
    Database opened = Open(database);
    Callers callers(opened, "", {});
    if (!callers.HasPlayer(player)) throw StorageError("nobody signs in as " + player + "; capitals count");
    // Copied into a string, as getpass reuses its buffer and the second call overwrites what the
    // first returned.
    const std::string password = getpass("New password: ");
    if (!IsPassword(password)) throw StorageError("a password has 6 to 40 letters");
    if (getpass("The same again: ") != password) throw StorageError("these were two, so the old password still holds");
    callers.ChangePassword(player, password);
    std::cout << "From now on, " << player << " signs in by the new password\n";
}

}
