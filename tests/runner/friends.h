#pragma once
#include <string>

// Several people can play in one run, one after the other. Each has a device and a save of his own; the clock and the
// service are those of all.
namespace runner {

inline std::string serverAddress;  // of a lantern_server; without one the service of the first player answers all

void HandOver(const std::string& player);  // he begins the next start of the game

}
