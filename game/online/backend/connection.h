#pragma once
#include <string>

namespace online {

// Where the arena, the raid, accounts and gift codes are answered: by the server at this address, or else at that of
// the build's settings. Without either the game answers by itself, with the bots and codes of the resource
// "Service/Seed". Once, before the first question.
void ConnectBackend(const std::string& address = {});

}
