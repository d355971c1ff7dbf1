#pragma once
#include <string>

namespace runner {

// Plays a script, a command a line (docs/testing.md). False after a failure, which has then been printed.
bool PlayScript(const std::string& file);

void RunLines(const std::string& text);  // in the game that runs; they may fail it

}
