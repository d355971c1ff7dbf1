#pragma once
#include <filesystem>
#include <string>

namespace service {

// What the operator does to a server's database, best while it runs. Raises what went wrong.
void BackUp(const std::filesystem::path& database, const std::filesystem::path& file);
void Admit(const std::filesystem::path& database, const std::string& deviceAndKey);       // as the log writes them
std::string ChangeWord(const std::filesystem::path& database);                            // the new one (door.h)
std::string ShutOut(const std::filesystem::path& database, const std::string& heroName);  // asks whom; the new word
void ChangePassword(const std::filesystem::path& database, const std::string& player);    // asks for the new one

}
