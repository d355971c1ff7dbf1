#pragma once
#include "engine/core/ref.h"
#include <string>

// What the game asks of the machine it runs on.
namespace engine {
class Texture;
}

namespace engine::device {

const std::string& Identifier();  // 32 lower-case hexadecimal digits, the same on every start
const std::string& Version();     // of the application: four numbers with dots
const std::string& Package();
std::string Language();  // the system's, by its English name: "Vietnamese"
int FreeStorage();       // in the private folder, in MB

bool IsInstalled(std::string_view package);  // another application, by the name of its desktop entry

bool IsInFront();                         // whether the window gets the keys
void ShowIcon(const Ref<Texture>& icon);  // on the window and wherever the system lists it
void KeepAwake(bool on);                  // on: the screen doesn't go dark by itself
bool IsKeptAwake();

void Copy(const std::string& text);     // to the clipboard
void Open(const std::string& address);  // a page or another application; nothing happens when that is impossible
// A box that waits for a click; none when a terminal, pipe or file takes the game's words.
void Alert(const std::string& title, const std::string& text);
void Quit();  // asks the game to end in its next frame

// For tests and playtests: a fixed identifier, and nothing outside the game is touched.
void Simulate(const std::string& identifier);
void SimulateInFront(bool on);

}
