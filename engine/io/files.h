#pragma once
#include <string>
#include <string_view>

// Whole files, above all in the game's private folder. What fails raises an error that names the path.
namespace engine::files {

const std::string& Persistent();         // the private folder, without a separator at its end
void SetPersistent(std::string folder);  // of tests and playtests

// Keeps every other process from locking the private folder until this one ends; false when another has it.
bool LockPersistent();

bool Exists(const std::string& path);     // and can be reached
bool IsMissing(const std::string& path);  // there is no such file; raises when that can't be told
std::string Read(const std::string& path);
std::string ReadText(const std::string& path);  // UTF-8 with or without its mark
// The file holds either its old content or all of the new one, whenever the process or the device stops. Makes the
// folders too.
void Write(const std::string& path, std::string_view content);
void Delete(const std::string& path);  // no such file: nothing to do
// Keeps a file that can't be read under a free name beside its own, and returns that name.
std::string MoveAside(const std::string& path);

// The frame around one text in a few small files.
std::string Frame(std::string_view text);
std::string Unframe(std::string_view bytes);

inline constexpr std::string_view mark = "\xEF\xBB\xBF";

}
