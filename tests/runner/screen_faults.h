#pragma once
#include <string>
#include <vector>

namespace runner {

// What a player would find wrong with the screen as it is now, a line for each: a bare key or an unfilled {0} in a
// label, text that leaves its frame or the screen, buttons that cover each other, a notice that covers what is
// read or tapped, a hand that covers the sign of its target, a figure that covers a popup. Text may lie anywhere below
// an object that follows a target or bears the tag "Loose", as numbers that fly off do.
std::vector<std::string> ScreenFaults();
std::vector<std::string> NoticeFaults();  // only what a notice covers

}
